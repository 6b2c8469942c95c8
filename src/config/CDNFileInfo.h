#pragma once
#include <string>

namespace engine {
class Json;
}

// One content file that the service offers. Its tag is kept beside the local copy once that is written, so that a file
// counts as current only when it is there, whole. Until then the older copy is read, which is newer than the shipped
// one (another version of the game begins without any).
struct CDNFileInfo {
    std::string name;    // with its ending, maybe with folders before it
    std::string cdnUrl;  // where it is fetched from
    std::string md5;     // its version's tag, compared as a text
    bool isEncrypted = false, isCompressed = false;
    bool isContentInBytes = false;  // else it comes as Base64
    bool isRequiredOnLaunch = false;
    bool isFileDownloaded = false;       // the local copy is this version
    bool isOnItsWay = false;             // it is being fetched
    bool isFileChangedOnServer = false;  // the local copy was missing or older when the list came

    explicit CDNFileInfo(const engine::Json& entry);
    bool ShouldDownloadFile() const { return !isFileDownloaded; }
    bool IsFileExist() const;
    std::string LocalPath() const;                      // empty for a name that leads out of the folder
    std::string Unpack(const std::string& body) const;  // empty when it can't be
    bool Save(const std::string& content);              // the copy first, then its tag

    static std::string LocalPath(const std::string& name);
    static std::string GetLocalMD5(const std::string& name);
    static void UpdateLocalMD5(const std::string& name, const std::string& md5);
};
