#pragma once
// The text of templates and scenes, as words on lines with a depth. Only this module includes it.

namespace Engine {

struct TreeWord {
    std::string Key; // of "key=value"; empty for a word alone
    std::string Text;
    bool Quoted = false;
};

struct TreeLine {
    int Number = 0;
    size_t Depth = 0; // the columns before the first word
    std::vector<TreeWord> Words;
};

// Mistakes in one file, told in one line of the log when it has been read.
class Mistakes {
public:
    explicit Mistakes(std::string_view file) : file(file) {}
    ~Mistakes();
    void Add(int line, std::string_view message);

private:
    std::string file, first;
    int count = 0;
};

std::vector<TreeLine> SplitTree(std::string_view text, Mistakes& mistakes);

} // namespace Engine
