#pragma once

#include <map>
#include <memory>
#include <string_view>

#include "foundation/singleton.h"
#include "net/net_const.h"

namespace Tessar {

using Network::Bytes;

// A message cipher. Callable from every thread.
class IEncryption {
public:
    virtual ~IEncryption() = default;
    virtual Bytes Encrypt(Bytes buf, size_t offset, size_t length) const = 0;
    virtual Bytes Decrypt(Bytes buf, size_t offset, size_t length) const = 0;

    Bytes ExtraData; // for ciphers that need some; none does so far
};

// Leaves everything as it is, whatever offset and length say.
class Encryption0 : public IEncryption {
public:
    Bytes Encrypt(Bytes buf, size_t, size_t) const override { return buf; }
    Bytes Decrypt(Bytes buf, size_t, size_t) const override { return buf; }
};

// Combines the bytes with a key that repeats from the block's start. This hides nothing from anybody who has the game.
class Encryption1 : public IEncryption {
public:
    explicit Encryption1(std::string_view string_code); // throws when it is empty
    Bytes Encrypt(Bytes buf, size_t offset, size_t length) const override;
    Bytes Decrypt(Bytes buf, size_t offset, size_t length) const override {
        return Encrypt(std::move(buf), offset, length);
    }

private:
    Bytes bytes_code;
};

// The ciphers by the id that frames carry.
class EncryptionFactory : public Singleton<EncryptionFactory> {
public:
    void Init();                                    // before the first connection
    const IEncryption* GetEncryption(int id) const; // null when there is none

private:
    std::map<int, std::unique_ptr<IEncryption>> encryptions_;
};

} // namespace Tessar
