/*
 * Derives keys from secrets and encrypts, decrypts and hashes texts with libsodium. A key is the
 * hash of its secret, and its mark a hash of that key, by which Decrypt picks the right one among
 * present and former keys.
 */
#include "Kit/DataManager/EncryptionService.h"

#include "Engine/Base/Error.h"

#include <sodium.h>

namespace Kit {

namespace {

const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }
unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

std::string Hash(std::string_view text, size_t size) {
    std::string hash(size, 0);
    crypto_generichash(Bytes(hash), size, Bytes(text), text.size(), nullptr, 0);
    return hash;
}

std::string Hex(std::string_view bytes) {
    // sodium_bin2hex also writes a closing zero, so the buffer has one more character, removed
    // below.
    std::string text(bytes.size() * 2 + 1, 0);
    sodium_bin2hex(text.data(), text.size(), Bytes(bytes), bytes.size());
    text.pop_back();
    return text;
}

constexpr size_t NonceSize = crypto_aead_xchacha20poly1305_ietf_NPUBBYTES;
constexpr size_t TagSize = crypto_aead_xchacha20poly1305_ietf_ABYTES;

} // namespace

EncryptionService::EncryptionService(std::string_view secret, std::span<const std::string> formerSecrets) {
    if (sodium_init() < 0) throw Error("Encryption is not available");
    auto add = [this](std::string_view text) {
        std::string key = Hash(text, crypto_aead_xchacha20poly1305_ietf_KEYBYTES);
        // The mark is 8 digits of a hash of the key, so it can be stored openly without showing
        // the key itself.
        keys.push_back({key, Hex(Hash(key, crypto_generichash_BYTES_MIN)).substr(0, 8)});
    };
    // Without a secret, an empty entry takes the first place: KeyMark() and HasKey() read keys[0],
    // and a former secret must not become the writing key.
    secret.empty() ? void(keys.emplace_back()) : add(secret);
    for (const std::string& former : formerSecrets) add(former);
}

const EncryptionService::Key* EncryptionService::Find(std::string_view mark) const {
    for (const Key& key : keys) {
        // The empty entry has an empty mark and must not match a text stored without one.
        if (!key.Bytes.empty() && key.Mark == mark) return &key;
    }
    return nullptr;
}

std::string EncryptionService::Encrypt(std::string_view text) const {
    // Layout: nonce, ciphertext, tag. With 24 and 16 bytes for nonce and tag, a text of 100 bytes
    // gives 140. The caller checks HasKey() first.
    std::string bytes(NonceSize + text.size() + TagSize, 0);
    randombytes_buf(bytes.data(), NonceSize);
    crypto_aead_xchacha20poly1305_ietf_encrypt(Bytes(bytes) + NonceSize, nullptr, Bytes(text), text.size(), nullptr, 0,
                                               nullptr, Bytes(bytes), Bytes(keys[0].Bytes));
    return bytes;
}

std::optional<std::string> EncryptionService::Decrypt(std::string_view bytes, std::string_view mark) const {
    const Key* key = Find(mark);
    // Shorter input can't hold nonce and tag, and the size below would wrap around.
    if (!key || bytes.size() < NonceSize + TagSize) return std::nullopt;
    std::string text(bytes.size() - NonceSize - TagSize, 0);
    if (crypto_aead_xchacha20poly1305_ietf_decrypt(Bytes(text), nullptr, nullptr, Bytes(bytes) + NonceSize,
                                                   bytes.size() - NonceSize, nullptr, 0, Bytes(bytes),
                                                   Bytes(key->Bytes)) != 0) {
        return std::nullopt;
    }
    return text;
}

std::string EncryptionService::Checksum(std::string_view text) { return Hex(Hash(text, crypto_generichash_BYTES_MIN)); }

} // namespace Kit
