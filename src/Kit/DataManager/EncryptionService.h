#pragma once
// Keeps saved texts from being read and changed by others, and tells damaged ones from whole ones.

namespace Kit {

class EncryptionService {
public:
    // The secret comes from the game's settings. Without one nothing is encrypted.
    explicit EncryptionService(std::string_view secret);

    bool HasKey() const { return !mark.empty(); }
    const std::string& KeyMark() const { return mark; } // tells keys apart without giving them away

    std::string Encrypt(std::string_view text) const;
    std::optional<std::string> Decrypt(std::string_view bytes) const; // none when they were changed

    static std::string Checksum(std::string_view text); // 32 hexadecimal digits

private:
    std::string key, mark;
};

} // namespace Kit
