#include "platform/util/QVImageUtil.h"

#include <sys/stat.h>

#include <algorithm>
#include <cctype>
#include <ctime>
#include <memory>

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/net/Http.h"
#include "engine/render/Texture.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/RemotePictures.h"
#include "platform/manager/QVZuvioManager.h"
#include "platform/util/CryptoUtil.h"

namespace {

std::string ImageFolder() { return Files::DataFolder() + "/GameImages"; }

std::string RecordsPath() { return QVZuvioManager::GetQVPluginsDataFolderPath() + "/ImageDownloadedCache.json"; }

using Tags = OrderedMap<std::string, std::string>;

Tags ReadRecords() {
    Tags records;
    const Result<Tags> kept = FromJson<Tags>(Files::Read(RecordsPath()).Or("{}"));
    if (!kept) Log::Debug("Pictures", "{}: {}", RecordsPath(), kept.Error());
    for (auto& [key, value] : kept.Or({}))
        // Earlier versions stored key and value the other way round.
        if (RemotePictures::IsAddress(value)) records[value] = key;
        else records[key] = value;
    return records;
}

// The server's version tag (ETag) by address, and not the address by tag, because pictures may have the same tag.
Tags& Records() {
    static Tags records = ReadRecords();
    return records;
}

std::string ServerTag(const HttpReply& reply) {
    std::string tag(reply.Header("ETag"));
    std::erase_if(tag, [](unsigned char c) { return !std::isalnum(c); });
    return tag;
}

// The callbacks that wait for each picture, so that it is downloaded only once.
OrderedMap<std::string, std::vector<engine::Callback<bool>>> waiting;
[[maybe_unused]] const bool forgets = (engine::OnReset([] { waiting.clear(); }), true);

void Serve(const std::string& url, RemotePictures::Answer answer) { QVImageUtil::GetImageFromUrl(url, answer, answer); }
[[maybe_unused]] const bool serves = (RemotePictures::SetSource(Serve), true);

}  // namespace

std::string QVImageUtil::GetImagePath(const std::string& url) {
    return url.empty() ? std::string() : ImageFolder() + "/" + CryptoUtil::GenerateMD5FromString(url);
}
// Empty files count as missing.
bool QVImageUtil::IsImageDownloaded(const std::string& url) {
    struct stat info {};
    return !url.empty() && stat(GetImagePath(url).c_str(), &info) == 0 && info.st_size > 0;
}

Ptr<Texture> QVImageUtil::GetImageFromUrl(const std::string& url) {
    if (!IsImageDownloaded(url)) return {};
    Result<Ptr<Texture>> texture = Texture::Decode(Files::Read(GetImagePath(url)).Or({}));
    // Not a picture, but for example a Wi-Fi login page. The next caller downloads it again.
    if (!texture) {
        Log::Debug("Pictures", "{}: {}", url, texture.Error());
        DeleteImage(url);
    }
    return texture.Or({});
}

void QVImageUtil::GetImageFromUrl(const std::string& url, OnImage callback, OnImage renewed) {
    if (!IsImageDownloaded(url)) {
        return Download(url, [url, callback](bool) {
            if (callback) callback(GetImageFromUrl(url));
        });
    }
    if (callback) callback(GetImageFromUrl(url));
    Http::Send(HttpRequest::Head(Http::EscapeAddress(url), 20), [url, renewed](const HttpReply& reply) {
        if (!IsFileChangedOnServer(url, reply)) return;
        Download(url, [url, renewed](bool isKept) {
            if (isKept && renewed) renewed(GetImageFromUrl(url));
        });
    });
}

static std::optional<int> keptDays;

// Deletes the old pictures only after a server has answered: a player without a connection keeps them all.
static void SweepOldImages() {
    const std::optional<int> days = std::exchange(keptDays, std::nullopt);
    for (const std::string& name : days ? Files::List(ImageFolder()) : std::vector<std::string>()) {
        struct stat info {};
        std::string path = ImageFolder() + "/" + name;
        if (stat(path.c_str(), &info) == 0 && (std::time(nullptr) - info.st_atime) / 86400 > *days) Files::Remove(path);
    }
}

// True if the server sends a tag that isn't the one known for this picture.
bool QVImageUtil::IsFileChangedOnServer(const std::string& url, const HttpReply& reply) {
    const bool isTagged = reply.Ok() && !reply.Header("ETag").empty();
    if (isTagged) SweepOldImages();
    const std::string tag = ServerTag(reply), *known = Records().Find(url);
    const bool isNew = isTagged && (!known || (!tag.empty() && *known != tag));
    Log::Debug("Pictures", "{}: {}, {}", url, isTagged ? "tag " + tag : "no tag", isNew ? "new" : "unchanged");
    return isNew;
}

void QVImageUtil::Renew(const std::string& url, engine::Callback<bool> callback) {
    if (!IsImageDownloaded(url)) return Download(url, std::move(callback));
    Http::Send(HttpRequest::Head(Http::EscapeAddress(url), 20), [url, callback](const HttpReply& reply) {
        const bool isKnown = reply.Ok() && !reply.Header("ETag").empty();
        if (isKnown && !IsFileChangedOnServer(url, reply) && IsImageDownloaded(url)) return callback(true);
        Download(url, [callback](bool) { callback(true); });  // if this fails, the cached copy stays
    });
}

void QVImageUtil::Download(const std::string& url, engine::Callback<bool> callback) {
    waiting[url].push_back(std::move(callback));
    if (waiting[url].size() > 1) return;
    Log::Debug("Pictures", "{} is fetched", url);
    // Without a timeout, a dead connection would keep everybody waiting for this picture.
    Http::Send(HttpRequest::Get(Http::EscapeAddress(url), 60), [url](const HttpReply& reply) {
        const bool isKept = reply.status == 200 && !reply.body.empty() && Files::Keep(GetImagePath(url), reply.body);
        Log::Debug("Pictures", "{}: status {} {}", url, reply.status, reply.error);
        if (isKept) {
            SweepOldImages();
            std::string tag = ServerTag(reply);
            if (tag.empty()) tag = CryptoUtil::GenerateMD5FromString(url);
            Records()[url] = tag, Files::Keep(RecordsPath(), PrintJson(Records()));
        }
        const auto answered = std::exchange(waiting[url], {});
        waiting.erase(url);
        for (auto& callback : answered)
            if (callback) callback(isKept);
    });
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
    done(false);  // counts as one more download, so that an empty list gets an answer too
}

void QVImageUtil::FetchAhead(std::vector<std::string> names) {
    std::erase_if(names, [](const std::string& name) { return !RemotePictures::IsAddress(name); });
    if (!names.empty()) DownloadImagesFromUrl(std::move(names), {});
}

void QVImageUtil::DeleteImage(const std::string& url) {
    if (!url.empty()) Files::Remove(GetImagePath(url));
}

void QVImageUtil::DeleteOldImages(int days) { keptDays = days; }
