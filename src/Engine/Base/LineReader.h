#pragma once
// Tokeniser for hand-written text files with one entry per line: figures, sounds, animation tracks.
//
//     LineReader line(text, "Wolf.figure");
//     while (line.Next()) {
//         if (line.Take("unit")) unit = line.Number();
//         else line.Fail("\"{0}\" is not known here", line.Peek());
//     }
//
// A # between blanks begins a comment.

#include "Engine/Base/Error.h"

namespace Engine {

class LineReader {
public:
    LineReader(std::string_view text, std::string_view file) : text(text), file(file) {}

    bool Next(); // moves to the next line that isn't empty; false at the end
    bool AtEnd() const { return rest.empty(); }
    std::string_view Peek() const; // the next word, without taking it; empty at the end of the line
    std::string_view Rest() const { return rest; }
    std::string_view Word(); // takes the next word; an Error at the end of the line
    bool Take(std::string_view word);
    float Number() { return ToNumber(Word()); }
    float ToNumber(std::string_view word) const;
    std::vector<std::string> Words(); // takes the rest of the line

    template<class... Args> [[noreturn]] void Fail(std::string_view format, const Args&... args) const {
        FailWith(Format(format, args...));
    }

private:
    [[noreturn]] void FailWith(const std::string& what) const;
    void Skip();

    std::string_view text, file, rest;
    int number = 0;
};

// Calls f for each part of "a,b,c".
template<class F> void SplitText(std::string_view text, char between, F&& f) {
    while (!text.empty()) {
        size_t end = std::min(text.find(between), text.size());
        if (end > 0) f(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
}

} // namespace Engine
