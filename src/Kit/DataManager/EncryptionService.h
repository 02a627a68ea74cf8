#pragma once
// Keeps saved texts from being read and changed by others, and tells damaged ones from whole ones.

namespace Kit {

class EncryptionService {
public:
    // The secrets come from the game's settings. Without one nothing is encrypted; former ones are for reading only.
    explicit EncryptionService(std::string_view secret, std::span<const std::string> formerSecrets = {});

    bool HasKey() const { return !keys.empty() && !keys[0].Bytes.empty(); }
    // Tells keys apart without giving them away. Empty when there is none.
    const std::string& KeyMark() const { return keys[0].Mark; }
    bool KnowsKey(std::string_view mark) const { return Find(mark) != nullptr; }

    std::string Encrypt(std::string_view text) const;
    // None when the bytes were changed.
    std::optional<std::string> Decrypt(std::string_view bytes, std::string_view mark) const;
    std::optional<std::string> Decrypt(std::string_view bytes) const { return Decrypt(bytes, KeyMark()); }

    static std::string Checksum(std::string_view text); // 32 hexadecimal digits

private:
    struct Key {
        std::string Bytes, Mark;
    };
    const Key* Find(std::string_view mark) const;

    std::vector<Key> keys; // the first one is for writing
};

} // namespace Kit
