/*
 * Loads text files into memory and scans C++ code roughly, without a parser. ReadSources maps
 * paths to texts, and CodeOnly overwrites comments and literals in place, so the length, the line
 * breaks and thus all positions stay those of the original. Matching counts brackets and knows
 * nothing of literals, so it belongs on the output of CodeOnly, where a bracket in a string can't
 * mislead it.
 */
#pragma once
// The project's sources as text, for tests that check them statically.

#include <filesystem>
#include <fstream>
#include <sstream>

namespace Engine {

inline std::string ReadText(const std::filesystem::path& path) {
    std::ifstream file(path);
    // A file that can't be opened gives an empty text, not an error.
    return {std::istreambuf_iterator<char>(file), {}};
}

// All files of some types in some folders, by path. Default: the sources.
inline std::map<std::string, std::string> ReadSources(std::initializer_list<const char*> roots,
                                                      std::string_view types = ".cpp .h") {
    std::map<std::string, std::string> sources;
    for (const char* root : roots) {
        if (!std::filesystem::exists(root)) continue;
        for (auto& entry : std::filesystem::recursive_directory_iterator(root)) {
            std::string type = entry.path().extension();
            // The empty test is needed because find reports a hit at 0 for an empty string, which
            // would let in files without an extension.
            if (!type.empty() && types.find(type) != types.npos) sources[entry.path()] = ReadText(entry.path());
        }
    }
    return sources;
}

// Replaces comments and literals by blanks.
inline std::string CodeOnly(std::string text) {
    for (size_t i = 0; i < text.size(); ++i) {
        std::string_view rest = std::string_view(text).substr(i);
        size_t end = i;
        char blank = ' ';
        if (rest.starts_with("//")) {
            end = text.find('\n', i);
        } else if (rest.starts_with("/*")) {
            end = text.find("*/", i);
        } else if (rest.starts_with("R\"")) {
            end = text.find(")" + text.substr(i + 2, text.find('(', i) - i - 2) + "\"", i);
            blank = '0';
        } else if (text[i] == '"' || (text[i] == '\'' && (i == 0 || !std::isdigit(text[i - 1])))) {
            // A backslash takes the next character with it, so an escaped quote doesn't end the
            // literal.
            for (++end; end < text.size() && text[end] != text[i] && text[end] != '\n'; ++end) end += text[end] == '\\';
            blank = '0';
            ++end;
        }
        if (end == i) continue;
        // A comment that nothing closes leaves npos in `end`, so it is blanked up to the end of
        // the text.
        for (end = std::min(end, text.size()); i < end; ++i) {
            if (text[i] != '\n') text[i] = blank;
        }
        --i;
    }
    return text;
}

inline bool IsWord(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

// Position of the bracket that closes the one at `open`.
inline size_t Matching(std::string_view code, size_t open) {
    int depth = 0;
    for (size_t i = open; i < code.size(); ++i) {
        if (code[i] == '(' || code[i] == '[' || code[i] == '{') ++depth;
        if ((code[i] == ')' || code[i] == ']' || code[i] == '}') && --depth == 0) return i;
    }
    return code.size();
}

} // namespace Engine
