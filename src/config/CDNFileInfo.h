#pragma once
#include <string>

#include "engine/base/JsonForward.h"

// A content file that the service offers. Until a new version has arrived, the old copy is used.
struct CDNFileInfo {
    std::string name;  // with its ending, and folders if any
    std::string cdnUrl;
    std::string md5;  // version tag, compared as text
    bool isEncrypted = false, isCompressed = false;
    bool isContentInBytes = false;  // false if the content is sent as Base64
    bool isRequiredOnLaunch = false;
    bool isFileDownloaded = false;  // the local copy has this version
    bool isOnItsWay = false;
    bool isFileChangedOnServer = false;  // the local copy was missing or had another version when the list arrived

    explicit CDNFileInfo(const engine::Json& entry);
    bool ShouldDownloadFile() const { return !isFileDownloaded; }
    bool IsFileExist() const;
    std::string LocalPath() const;                      // empty if the name leads out of the folder
    std::string Unpack(const std::string& body) const;  // empty after a failure
    bool Save(const std::string& content);              // saves the copy first, then its version tag

    static std::string LocalPath(const std::string& name);
    static std::string GetLocalMD5(const std::string& name);
    static void UpdateLocalMD5(const std::string& name, const std::string& md5);
};
