#include "plugins/util/QVImageUtil.h"

#include <sys/stat.h>

#include <ctime>
#include <memory>

#include "engine/base/Dates.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/render/Texture.h"
#include "plugins/internet/NetworkUtil.h"
#include "plugins/manager/PluginsManager.h"
#include "plugins/prefs/QVPref.h"
#include "plugins/util/CryptoUtil.h"

namespace {

std::string ImageFolder() { return Files::DataFolder() + "/GameImages"; }

// By the server's tag of each picture: the address that it came from.
QVPref& Records() {
    static QVPref records(PluginsManager::GetQVPluginsDataFolderPath() + "/ImageDownloadedCache.json");
    static const bool swept = (QVImageUtil::DeleteOldImages(), true);
    (void)swept;
    return records;
}

}  // namespace

std::string QVImageUtil::GetImagePath(const std::string& url) {
    return url.empty() ? std::string() : ImageFolder() + "/" + CryptoUtil::GenerateMD5FromString(url);
}
bool QVImageUtil::IsImageDownloaded(const std::string& url) { return !url.empty() && Files::Exists(GetImagePath(url)); }

Ptr<Texture> QVImageUtil::GetImageFromUrl(const std::string& url) {
    if (!IsImageDownloaded(url)) return {};
    Result<Ptr<Texture>> texture = Texture::Decode(Files::Read(GetImagePath(url)).Or({}));
    if (!texture) Log::Debug("Pictures", "{}: {}", url, texture.Error());
    return texture.Or({});
}

void QVImageUtil::GetImageFromUrl(const std::string& url, OnImage callback) {
    if (!IsImageDownloaded(url)) {
        return Download(url, [url, callback](bool) {
            if (callback) callback(GetImageFromUrl(url));
        });
    }
    if (callback) callback(GetImageFromUrl(url));
    NetworkUtil::HeadRequest(url, [url](const ResponseHeader& head) {
        if (IsFileChangedOnServer(url, head)) Download(url, {});
    });
}

// Only a sign of a new version leads to a download: an error or a missing tag keeps the copy.
bool QVImageUtil::IsFileChangedOnServer(const std::string& url, const ResponseHeader& head) {
    if (head.IsError() || head.Header("ETag").empty()) return false;
    std::string tag = NetworkUtil::GetServerETag(head);
    if (!tag.empty()) return !Records().HasKey(tag);
    for (const auto& [key, value] : Records().GetDictionary())
        if (value == ObjectStream::Value(url)) return false;
    return true;
}

void QVImageUtil::Download(const std::string& url, engine::Callback<bool> callback) {
    NetworkUtil::WebRequest(
        url, {}, 60,
        [url, callback](const std::string& body, const ResponseHeader& header) {
            if (header.IsSuccess() && !body.empty()) {
                std::string tag = NetworkUtil::GetServerETag(header);
                if (tag.empty()) tag = std::to_string(DateTime::Now().UnixMilliseconds());
                if (Files::Keep(GetImagePath(url), body)) Records().SetString(tag, url);
            }
            if (callback) callback(header.IsSuccess());
        },
        HTTPMethod::GET, "QVImageUtil->>");
}

void QVImageUtil::DownloadImagesFromUrl(std::vector<std::string> urls, engine::Callback<int> callback) {
    std::erase(urls, std::string());
    struct Counter {
        std::size_t left;
        int there = 0;
    };
    auto counter = std::make_shared<Counter>(Counter{urls.size() + 1});
    auto done = [counter, callback](bool there) {
        counter->there += there;
        if (--counter->left == 0 && callback) callback(counter->there);
    };
    for (const std::string& url : urls) {
        if (IsImageDownloaded(url)) done(true);
        else Download(url, done);
    }
    done(false);  // the list's own end: an empty one is answered too
}

void QVImageUtil::DeleteImage(const std::string& url) {
    if (!url.empty()) Files::Remove(GetImagePath(url));
}

void QVImageUtil::DeleteOldImages() {
    int days = ParseInt(PluginsManager::GetVariableValue("QV_IMAGE_DAYS_DIFF_TO_DELETE"), 15);
    if (days < 1) days = 15;
    for (const std::string& name : Files::List(ImageFolder())) {
        struct stat info {};
        std::string path = ImageFolder() + "/" + name;
        if (stat(path.c_str(), &info) == 0 && (std::time(nullptr) - info.st_atime) / 86400 > days) Files::Remove(path);
    }
}
