#include "platform/util/CryptoUtil.h"

#include "engine/base/Compress.h"
#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "platform/manager/ProjectManager.h"

namespace {

std::string Checked(Result<std::string> result, const char* during) {
    if (!result) Log::Debug("CryptoUtil", "{}: {}", during, result.Error());
    return std::move(result).Or({});
}
const std::string& Key() { return ProjectManager::GetInstance().contentKey; }
const std::string& Vector() { return ProjectManager::GetInstance().contentIV; }

// Whether the text can be read as it is. Encrypted bytes may begin with the same characters, but aren't valid text.
bool IsPlain(const std::string& text) {
    return (text.starts_with('{') || text.starts_with('[') || text.starts_with('"')) && Utf8::IsValid(text);
}

}  // namespace

std::string CryptoUtil::EncryptData(std::string_view text) {
    return text.empty() ? std::string() : Crypto::Base64(EncryptBytes(Trim(text)));
}
std::string CryptoUtil::EncryptBytes(std::string_view bytes) {
    return Checked(Crypto::Encrypt(bytes, Key(), Vector()), "Encryption");
}
std::string CryptoUtil::DecryptBytes(std::string_view bytes) {
    return Checked(Crypto::Decrypt(bytes, Key(), Vector()), "Decryption");
}

std::string CryptoUtil::PlainText(std::string_view text) {
    std::string bare(Utf8::WithoutMark(Trim(text)));
    if (bare.empty() || IsPlain(bare)) return bare;
    std::string bytes = Crypto::FromBase64(bare).value_or(std::string(text));
    if (Result<std::string> packed = Compress::Inflate(bytes)) return *std::move(packed);
    std::string plain = DecryptBytes(bytes);
    return std::string(Utf8::WithoutMark(Compress::Inflate(plain).Or(plain)));
}

std::string CryptoUtil::PlainFile(const std::string& path) {
    Result<std::string> text = Files::Read(path);
    if (!text && Files::Exists(path)) Log::Warn("CryptoUtil", "{}", text.Error());
    std::string plain = text ? PlainText(*text) : "";
    if (text && !text->empty() && plain.empty()) Log::Warn("CryptoUtil", "{} can't be decrypted", path);
    return plain;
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
    // Replaces everything but ASCII by "?", because existing files were named like this.
    std::string plain;
    for (char32_t c : Utf8::Decode(text)) plain.append(c > 0xFFFF ? 2 : 1, c < 128 ? char(c) : '?');
    return Crypto::Hex(Crypto::Md5(plain));
}
