#pragma once
// Short text files that people write by hand, a thing in each line: figures, sounds, motions.
//
//     LineReader line(text, "Wolf.figure");
//     while (line.Next()) {
//         if (line.Take("unit")) unit = line.Number();
//         else line.Fail("\"{0}\" is not known here", line.Peek());
//     }
//
// A # with blanks around it begins a comment.

#include "Engine/Base/Error.h"

namespace Engine {

class LineReader {
public:
    LineReader(std::string_view text, std::string_view file) : text(text), file(file) {}

    bool Next(); // to the next line that holds something
    bool AtEnd() const { return rest.empty(); }
    std::string_view Peek() const; // the word that comes next, or nothing
    std::string_view Rest() const { return rest; }
    std::string_view Word(); // an error at the end of the line
    bool Take(std::string_view word);
    float Number() { return ToNumber(Word()); }
    float ToNumber(std::string_view word) const;
    std::vector<std::string> Words(); // all that are left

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
