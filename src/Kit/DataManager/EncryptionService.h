#pragma once
// Authenticated encryption (XChaCha20-Poly1305) and checksums (BLAKE2b) for saves.

namespace Kit {

class EncryptionService {
public:
    // Secrets come from the game's settings. An empty secret disables encryption; former secrets are used for reading
    // only.
    explicit EncryptionService(std::string_view secret, std::span<const std::string> formerSecrets = {});

    bool HasKey() const { return !keys.empty() && !keys[0].Bytes.empty(); }
    // Public id of the key, stored beside the encrypted text. Empty without a key.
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

    std::vector<Key> keys; // the first one is used for writing
};

} // namespace Kit
