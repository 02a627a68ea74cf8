/*
 * Cuts a text into lines and words that are views into the caller's text, which must therefore
 * outlive the reader and those views. Next has to be called first, since rest is empty until then.
 * Afterwards rest is empty or starts with a word, which Skip restores after each word taken.
 */
#include "Engine/Base/LineReader.h"
#include <charconv>

namespace Engine {

namespace {
bool Blank(char c) { return c == ' ' || c == '\t' || c == '\r'; }
} // namespace

bool LineReader::Next() {
    rest = {};
    while (rest.empty() && !text.empty()) {
        size_t end = std::min(text.find('\n'), text.size());
        rest = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        // Empty lines and comments count too, so that errors name the line an editor shows.
        ++number;
        for (size_t i = 0; i < rest.size(); ++i) {
            // "size 2 # big" is cut to "size 2 ", while "#ff0000" stays a word.
            bool alone = (i == 0 || Blank(rest[i - 1])) && (i + 1 == rest.size() || Blank(rest[i + 1]));
            if (rest[i] == '#' && alone) rest = rest.substr(0, i);
        }
        Skip();
    }
    return !rest.empty();
}

void LineReader::Skip() {
    while (!rest.empty() && Blank(rest.front())) rest.remove_prefix(1);
}

std::string_view LineReader::Peek() const {
    size_t end = 0;
    while (end < rest.size() && !Blank(rest[end])) ++end;
    return rest.substr(0, end);
}

std::string_view LineReader::Word() {
    std::string_view word = Peek();
    if (word.empty()) Fail("something is missing at the end");
    rest.remove_prefix(word.size());
    Skip();
    return word;
}

bool LineReader::Take(std::string_view word) {
    if (Peek() != word) return false;
    Word();
    return true;
}

float LineReader::ToNumber(std::string_view word) const {
    float value = 0;
    auto [end, failure] = std::from_chars(word.data(), word.data() + word.size(), value);
    // The whole word must be used up, so "3px" fails; from_chars itself would accept "inf" and
    // "nan".
    if (failure != std::errc() || end != word.data() + word.size() || !std::isfinite(value))
        Fail("\"{0}\" is no number", word);
    return value;
}

std::vector<std::string> LineReader::Words() {
    std::vector<std::string> words;
    while (!AtEnd()) words.emplace_back(Word());
    return words;
}

void LineReader::FailWith(const std::string& what) const { throw Error("{0}, line {1}: {2}", file, number, what); }

} // namespace Engine
