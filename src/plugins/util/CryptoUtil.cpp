#include "plugins/util/CryptoUtil.h"

#include "engine/base/Compress.h"
#include "engine/base/Crypto.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "plugins/manager/ProjectManager.h"

namespace {

std::string Checked(Result<std::string> result, const char* during) {
    if (!result) Log::Debug("CryptoUtil", "{}: {}", during, result.Error());
    return std::move(result).Or({});
}
const std::string& Key() { return ProjectManager::GetInstance().contentKey; }
const std::string& Vector() { return ProjectManager::GetInstance().contentIV; }

}  // namespace

std::string CryptoUtil::EncryptData(std::string_view text) {
    return text.empty() ? std::string() : EncryptData(Trim(text), Key(), Vector());
}
std::string CryptoUtil::DecryptData(std::string_view base64) {
    return base64.empty() ? std::string() : DecryptData(base64, Key(), Vector());
}
std::string CryptoUtil::EncryptData(std::string_view text, std::string_view key, std::string_view vector) {
    return Crypto::Base64(Checked(Crypto::Encrypt(text, key, vector), "Encryption"));
}
std::string CryptoUtil::DecryptData(std::string_view base64, std::string_view key, std::string_view vector) {
    auto bytes = Crypto::FromBase64(base64);
    if (!bytes) return Checked(Fail("the text is no Base64"), "Decryption");
    std::string text = Checked(Crypto::Decrypt(*bytes, key, vector), "Decryption");
    return text.starts_with("\xEF\xBB\xBF") ? text.substr(3) : text;
}
std::string CryptoUtil::EncryptBytes(std::string_view bytes) {
    return Checked(Crypto::Encrypt(bytes, Key(), Vector()), "Encryption");
}
std::string CryptoUtil::DecryptBytes(std::string_view bytes) {
    return Checked(Crypto::Decrypt(bytes, Key(), Vector()), "Decryption");
}

std::string CryptoUtil::PlainText(std::string_view text) {
    std::string bare = Trim(text);
    return bare.starts_with('{') || bare.starts_with('[') ? bare : DecryptData(bare);
}

std::string CryptoUtil::CompressToBytes(std::string_view text) {
    return text.empty() ? std::string() : Compress::Deflate(text);
}
std::string CryptoUtil::CompressToString(std::string_view text) { return Crypto::Base64(CompressToBytes(text)); }

std::string CryptoUtil::DecompressBytes(std::string_view bytes) {
    if (bytes.empty()) return {};
    Result<std::string> text = Compress::Inflate(bytes);
    if (!text) Log::Debug("CryptoUtil", "{}", text.Error());
    return text.Or({});
}
std::string CryptoUtil::DecompressToString(std::string_view base64) {
    return DecompressBytes(Crypto::FromBase64(base64).value_or(std::string()));
}

std::string CryptoUtil::GenerateMD5FromString(std::string_view text) {
    std::string plain;  // a sign that is no ASCII counts as "?", as in the names of files that are there already
    for (char32_t c : Utf8::Decode(text)) plain.append(c > 0xFFFF ? 2 : 1, c < 128 ? char(c) : '?');
    return Crypto::Hex(Crypto::Md5(plain));
}
