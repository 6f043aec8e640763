/*
 * Ciphers are looked up by id, 0 for none and 1 for a repeating XOR key, in a map that Init fills
 * once and that is read without a lock.
 */
#include "net/encryption.h"

#include <stdexcept>

#include "build_settings.h"

namespace Tessar {

Encryption1::Encryption1(std::string_view string_code) : bytes_code(string_code.begin(), string_code.end()) {
    if (bytes_code.empty()) throw std::invalid_argument("the cipher key is empty");
}

Bytes Encryption1::Encrypt(Bytes buf, size_t offset, size_t length) const {
    Bytes result(buf.begin() + offset, buf.begin() + offset + length);
    // XOR undoes itself, which is why Decrypt can call this. With a key of 3 bytes, byte 4 of the
    // block meets key byte 1.
    for (size_t i = 0; i < length; ++i) result[i] ^= bytes_code[i % bytes_code.size()];
    return result;
}

void EncryptionFactory::Init() {
    if (!encryptions_.empty()) return; // other threads may be reading
    encryptions_[0] = std::make_unique<Encryption0>();
    encryptions_[1] = std::make_unique<Encryption1>(BuildSettings::CipherKey);
}

const IEncryption* EncryptionFactory::GetEncryption(int id) const {
    auto found = encryptions_.find(id);
    return found == encryptions_.end() ? nullptr : found->second.get();
}

} // namespace Tessar
