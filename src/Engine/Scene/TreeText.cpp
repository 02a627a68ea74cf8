/*
 * Cuts the text of a template or scene file into lines of words and collects the mistakes found on
 * the way. SplitTree measures the indentation of a line and then lets a WordReader take words off
 * its front until the line or its code part ends. The words are copied out of the text, so the
 * result doesn't depend on it. Mistakes is shared with the later stages of reading and writes its
 * log entry when it is destroyed.
 */
#include "Engine/Scene/TreeText.h"

#include "Engine/Base/Log.h"

namespace Engine {

Mistakes::~Mistakes() {
    if (count == 1) Log::Error("{0}", first);
    if (count > 1) Log::Error("{0} (and {1} more)", first, count - 1);
}

// Only the first message is kept, the others are counted: three mistakes are logged as the first
// "(and 2 more)".
void Mistakes::Add(int line, std::string_view message) {
    if (count++ == 0) first = Format("{0}:{1}: {2}", file, line, message);
}

namespace {

// The carriage return counts as a blank, so files with Windows line ends give the same words.
bool IsSpace(char c) { return c == ' ' || c == '\t' || c == '\r'; }

// Takes one word off the beginning of a line.
struct WordReader {
    std::string_view Rest;
    int Line;
    Mistakes& Wrong;

    // Must have returned true before AtComment or Next is called, as both read Rest[0] unchecked.
    bool SkipSpaces() {
        while (!Rest.empty() && IsSpace(Rest[0])) Rest.remove_prefix(1);
        return !Rest.empty();
    }

    // A # followed by a blank.
    bool AtComment() const { return Rest[0] == '#' && (Rest.size() == 1 || IsSpace(Rest[1])); }

    TreeWord Next() {
        TreeWord word;
        if (Rest[0] != '"') {
            // Reads up to a blank or "=". In `size=54` this first takes `size` as Text, and the
            // swap below makes it the Key and leaves Text empty for the value.
            size_t end = 0;
            while (end < Rest.size() && !IsSpace(Rest[end]) && Rest[end] != '=') ++end;
            word.Text = Rest.substr(0, end);
            Rest.remove_prefix(end);
            if (Rest.empty() || Rest[0] != '=') return word;
            Rest.remove_prefix(1);
            std::swap(word.Key, word.Text);
            if (word.Key.empty()) Wrong.Add(Line, "\"=\" needs a name before it");
        }
        // `name=` before a blank is a valid value: the empty text.
        if (Rest.empty() || IsSpace(Rest[0])) return word;
        if (Rest[0] == '"')
            ReadQuoted(word);
        else if (Rest[0] == '[' || Rest[0] == '{')
            ReadJson(word);
        else {
            // An unquoted value ends only at a blank, so it may contain "#" and "=", as in
            // `color=#ffcc00`.
            size_t end = std::min(Rest.find_first_of(" \t\r"), Rest.size());
            word.Text = Rest.substr(0, end);
            Rest.remove_prefix(end);
        }
        return word;
    }

    void ReadQuoted(TreeWord& word) {
        word.Quoted = true;
        size_t at = 1;
        for (; at < Rest.size() && Rest[at] != '"'; ++at) {
            // `\n` becomes a line break; any other escaped character stands for itself, which
            // allows `\"` and `\\`. A backslash at the very end of the line is kept.
            bool escaped = Rest[at] == '\\' && at + 1 < Rest.size();
            if (escaped) ++at;
            word.Text += escaped && Rest[at] == 'n' ? '\n' : Rest[at];
        }
        if (at >= Rest.size()) Wrong.Add(Line, "a text has no closing quote");
        Rest.remove_prefix(std::min(at + 1, Rest.size()));
    }

    // Reads up to the closing bracket.
    void ReadJson(TreeWord& word) {
        // Both kinds of brackets share one count, and brackets inside strings are ignored:
        // `[{"a":"]"}]` goes 1, 2, 1, 0 and ends at the last character. Whether the kinds match is
        // left to the JSON parser.
        int depth = 0;
        bool inText = false;
        size_t at = 0;
        for (; at < Rest.size(); ++at) {
            char c = Rest[at];
            if (inText) {
                if (c == '\\')
                    ++at;
                else if (c == '"')
                    inText = false;
            } else if (c == '"') {
                inText = true;
            } else if (c == '[' || c == '{') {
                ++depth;
            } else if ((c == ']' || c == '}') && --depth == 0) {
                ++at;
                break;
            }
        }
        // An escape at the end of the line can move `at` past the end.
        at = std::min(at, Rest.size());
        if (depth != 0) Wrong.Add(Line, "a bracket is not closed");
        word.Text = Rest.substr(0, at);
        Rest.remove_prefix(at);
    }
};

} // namespace

std::vector<TreeLine> SplitTree(std::string_view text, Mistakes& mistakes) {
    std::vector<TreeLine> lines;
    // Skips the UTF-8 byte order mark, which would otherwise become part of the first name.
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    for (int number = 1; !text.empty(); ++number) {
        std::string_view content = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(content.size() + 1, text.size()));
        // A tab counts as one column, like a space.
        TreeLine line{number, 0, {}};
        while (line.Depth < content.size() && IsSpace(content[line.Depth])) ++line.Depth;
        WordReader reader{content.substr(line.Depth), number, mistakes};
        // At the beginning of a line "#" needs no blank after it; further on it does, because
        // `#ffcc00` is a value.
        if (reader.Rest.starts_with('#')) continue;
        while (reader.SkipSpaces() && !reader.AtComment()) line.Words.push_back(reader.Next());
        // Lines without words are dropped but still numbered. TreeReader relies on this when it
        // reads Words[0].
        if (!line.Words.empty()) lines.push_back(std::move(line));
    }
    return lines;
}

} // namespace Engine
