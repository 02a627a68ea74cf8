#pragma once
// Internal to this module. Tokeniser for template and scene files: lines of words with their indentation.

namespace Engine {

struct TreeWord {
    std::string Key; // of "key=value"; empty for a single word
    std::string Text;
    bool Quoted = false;
};

struct TreeLine {
    int Number = 0;
    size_t Depth = 0; // columns of indentation
    std::vector<TreeWord> Words;
};

// Collects the errors of one file and logs them in one line.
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
