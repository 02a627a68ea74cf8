/*
 * Cuts a name out of an address, splits it into lowercase words to compare with known ones, and
 * hashes text reproducibly; nothing here keeps state.
 */
#include "Engine/Base/AddressWords.h"

namespace Engine {

std::string_view NameInAddress(std::string_view address) {
    // Without a separator find_last_of gives npos, and npos + 1 wraps to 0, so nothing is cut.
    address.remove_prefix(std::min(address.find_last_of("/\\[") + 1, address.size()));
    return address.substr(0, address.find_first_of(".]"));
}

std::vector<std::string> WordsInName(std::string_view name) {
    std::vector<std::string> words(1);
    bool small = false;
    for (char c : name) {
        auto byte = static_cast<unsigned char>(c);
        bool letter = std::isalpha(byte), capital = std::isupper(byte);
        // The check for an empty last word keeps a run such as "02_" from adding several empty
        // words.
        if ((!letter || (capital && small)) && !words.back().empty()) words.emplace_back();
        if (letter) words.back() += static_cast<char>(std::tolower(byte));
        small = letter && !capital;
    }
    if (words.back().empty()) words.pop_back();
    return words;
}

bool Mentions(std::span<const std::string> words, std::string_view known) {
    return std::any_of(words.begin(), words.end(), [&](const std::string& word) {
        if (known.size() > 4) return word.find(known) != std::string::npos;
        // Allows a plural: "orcs" mentions "orc".
        return word == known || (word.size() == known.size() + 1 && word.starts_with(known) && word.back() == 's');
    });
}

uint32_t StableHash(std::string_view text) {
    uint32_t hash = 2166136261u;
    for (char c : text) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
    return hash ^ (hash >> 15);
}

} // namespace Engine
