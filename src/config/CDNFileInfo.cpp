#include "config/CDNFileInfo.h"

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "platform/manager/QVZuvioManager.h"
#include "platform/prefs/QVPlayerPref.h"
#include "platform/util/CryptoUtil.h"

namespace {
bool Says(const Json& value, std::string_view word) { return ToLower(Trim(value.Text())) == word; }
}  // namespace

CDNFileInfo::CDNFileInfo(const Json& entry)
    : name(entry["name"].Text()),
      cdnUrl(entry["cdnUrl"].Text()),
      md5(entry["md5"].Text()),
      isEncrypted(Says(entry["isEncrypted"], "yes")),
      isCompressed(Says(entry["isCompressed"], "yes")),
      isContentInBytes(entry["isContentInBytes"].Bool()),
      isRequiredOnLaunch(Says(entry["isRequiredOnLaunch"], "1")) {
    isFileDownloaded = IsFileExist() && GetLocalMD5(name) == md5;
    isFileChangedOnServer = !isFileDownloaded;
}

std::string CDNFileInfo::LocalPath(const std::string& name) {
    return Files::Below(QVZuvioManager::GetQVPluginsDataFolderPath() + "/CDN_Files", name).Or({});
}
std::string CDNFileInfo::LocalPath() const { return LocalPath(name); }
bool CDNFileInfo::IsFileExist() const { return !Files::Read(LocalPath()).Or({}).empty(); }

std::string CDNFileInfo::GetLocalMD5(const std::string& name) { return QVPlayerPref::GetString(name + "_local_md5"); }
void CDNFileInfo::UpdateLocalMD5(const std::string& name, const std::string& md5) {
    QVPlayerPref::SetString(name + "_local_md5", md5);
}

// If the content can't be read as bytes, tries Base64 as well.
std::string CDNFileInfo::Unpack(const std::string& body) const {
    if (!isEncrypted && !isCompressed) return body;
    auto unpack = [this](const std::string& bytes) {
        std::string plain = isEncrypted ? CryptoUtil::DecryptBytes(bytes) : bytes;
        return isCompressed ? CryptoUtil::DecompressBytes(plain) : plain;
    };
    std::string decoded = Crypto::FromBase64(body).value_or(std::string());
    std::string content = unpack(isContentInBytes ? body : decoded);
    return content.empty() && isContentInBytes ? unpack(decoded) : content;
}

bool CDNFileInfo::Save(const std::string& content) {
    isFileDownloaded = !content.empty() && !LocalPath().empty() && Files::Keep(LocalPath(), content);
    if (isFileDownloaded) UpdateLocalMD5(name, md5);
    return isFileDownloaded;
}
