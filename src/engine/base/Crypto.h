#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Result.h"

namespace engine::Crypto {

enum class Padding { Pkcs7, Zeros, None };

// AES in CBC mode. The key has 16, 24 or 32 bytes, the initialisation vector 16.
Result<std::string> Encrypt(std::string_view plain, std::string_view key, std::string_view vector,
                            Padding padding = Padding::Pkcs7);
Result<std::string> Decrypt(std::string_view secret, std::string_view key, std::string_view vector,
                            // After decrypting, zeros used as padding are still at the end.
                            Padding padding = Padding::Pkcs7);

// Digests are raw bytes. For a readable one, write Hex(Md5(text)).
std::string Sha1(std::string_view bytes);
std::string Sha256(std::string_view bytes);
std::string Md5(std::string_view bytes);
std::string HmacSha256(std::string_view bytes, std::string_view key);

std::string Hex(std::string_view bytes);  // lower case
std::string Base64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);  // ignores white space; null if the text is not Base64
std::string RandomBytes(std::size_t count);

}  // namespace engine::Crypto

namespace Crypto = engine::Crypto;
