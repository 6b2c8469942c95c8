#include "engine/base/Crypto.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

#include <memory>
#include <stdexcept>

namespace engine::Crypto {
namespace {

const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }
unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

Result<std::string> Cipher(std::string_view input, std::string_view key, std::string_view vector, bool pad,
                           bool encrypt) {
    const EVP_CIPHER* kind = key.size() == 16   ? EVP_aes_128_cbc()
                             : key.size() == 24 ? EVP_aes_192_cbc()
                             : key.size() == 32 ? EVP_aes_256_cbc()
                                                : nullptr;
    if (!kind || vector.size() != 16) return Fail("the cipher's key or start vector has a wrong length");
    std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    std::string output(input.size() + 32, '\0');
    int size = 0, rest = 0;
    bool good = EVP_CipherInit_ex(context.get(), kind, nullptr, Bytes(key), Bytes(vector), encrypt) == 1 &&
                EVP_CIPHER_CTX_set_padding(context.get(), pad) == 1 &&
                EVP_CipherUpdate(context.get(), Bytes(output), &size, Bytes(input), int(input.size())) == 1 &&
                EVP_CipherFinal_ex(context.get(), Bytes(output) + size, &rest) == 1;
    if (!good) return Fail("the text could not be {}", encrypt ? "encrypted" : "decrypted");
    output.resize(std::size_t(size + rest));
    return output;
}

std::string Digest(const EVP_MD* kind, std::string_view bytes) {
    std::string digest(EVP_MAX_MD_SIZE, '\0');
    unsigned size = 0;
    if (EVP_Digest(bytes.data(), bytes.size(), Bytes(digest), &size, kind, nullptr) != 1)
        throw std::runtime_error("this machine's library refuses the digest");
    digest.resize(size);
    return digest;
}

std::string Hmac(const EVP_MD* kind, std::string_view bytes, std::string_view key) {
    std::string digest(EVP_MAX_MD_SIZE, '\0');
    unsigned size = 0;
    HMAC(kind, key.data(), int(key.size()), Bytes(bytes), bytes.size(), Bytes(digest), &size);
    digest.resize(size);
    return digest;
}

}  // namespace

Result<std::string> Encrypt(std::string_view plain, std::string_view key, std::string_view vector, Padding padding) {
    if (padding != Padding::Zeros || plain.size() % 16 == 0)
        return Cipher(plain, key, vector, padding == Padding::Pkcs7, true);
    std::string padded(plain);
    padded.resize((plain.size() / 16 + 1) * 16, '\0');
    return Cipher(padded, key, vector, false, true);
}

Result<std::string> Decrypt(std::string_view secret, std::string_view key, std::string_view vector, Padding padding) {
    return Cipher(secret, key, vector, padding == Padding::Pkcs7, false);
}

std::string Sha1(std::string_view bytes) { return Digest(EVP_sha1(), bytes); }
std::string Sha256(std::string_view bytes) { return Digest(EVP_sha256(), bytes); }
std::string Md5(std::string_view bytes) { return Digest(EVP_md5(), bytes); }
std::string HmacSha256(std::string_view bytes, std::string_view key) { return Hmac(EVP_sha256(), bytes, key); }

std::string Hex(std::string_view bytes) {
    std::string text;
    for (unsigned char byte : bytes) text += fmt::format("{:02x}", byte);
    return text;
}

std::string Base64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    text.resize(std::size_t(EVP_EncodeBlock(Bytes(text), Bytes(bytes), int(bytes.size()))));
    return text;
}

std::optional<std::string> FromBase64(std::string_view given) {
    std::string text;
    for (char c : given)
        if (c != ' ' && c != '\n' && c != '\r' && c != '\t') text += c;
    std::size_t end = std::min(text.find('='), text.size());
    if (text.size() % 4 != 0 || text.size() - end > 2 || text.find_first_not_of('=', end) != text.npos) return {};
    std::string bytes(text.size() / 4 * 3, '\0');
    if (!text.empty() && EVP_DecodeBlock(Bytes(bytes), Bytes(text), int(text.size())) < 0) return {};
    bytes.resize(bytes.size() - (text.size() - end));
    return bytes;
}

std::string RandomBytes(std::size_t count) {
    std::string bytes(count, '\0');
    if (RAND_bytes(Bytes(bytes), int(count)) != 1) throw std::runtime_error("no random bytes from this machine");
    return bytes;
}

}  // namespace engine::Crypto
