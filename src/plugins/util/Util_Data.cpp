#include "engine/base/Compress.h"
#include "engine/base/Crypto.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "plugins/manager/QVPluginsLogs.h"
#include "plugins/util/Util.h"

// ---- packing and digests ----

std::string Util::CompressToBytes(std::string_view text) {
    return text.empty() ? std::string() : Compress::Deflate(text);
}
std::string Util::CompressToString(std::string_view text) { return Crypto::Base64(CompressToBytes(text)); }

std::string Util::DecompressBytes(std::string_view bytes) {
    if (bytes.empty()) return {};
    Result<std::string> text = Compress::Inflate(bytes);
    if (!text) QVPluginsLogs::Log("DecompressBytes->>Exception: {0}", text.Error());
    return text.Or({});
}
std::string Util::DecompressToString(std::string_view base64) {
    return DecompressBytes(Crypto::FromBase64(base64).value_or(std::string()));
}

std::string Util::GenerateMD5FromString(std::string_view text) {
    std::string plain;  // a sign that is no ASCII counts as "?", as in the names of files that are there already
    for (char32_t c : Utf8::Decode(text)) plain.append(c > 0xFFFF ? 2 : 1, c < 128 ? char(c) : '?');
    return Crypto::Hex(Crypto::Md5(plain));
}

// ---- conversions ----

bool Util::GetBoolFromJson(const Json& json, std::string_view key, bool fallback) {
    return json[key].Type() == Json::Kind::Bool ? json[key].Bool() : fallback;
}
