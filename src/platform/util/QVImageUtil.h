#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

namespace engine {
class Texture;
struct HttpReply;
}  // namespace engine

// Pictures from web addresses, kept on this machine. A caller gets the copy that is there at once; whether the server
// has a newer one is asked beside it, and the newer one shows the next time, or at once to who waits for it. What
// nobody used for some days goes.
class QVImageUtil {
public:
    using OnImage = engine::Callback<const Ptr<engine::Texture>&>;

    static std::string GetImagePath(const std::string& url);  // empty for an empty address
    static bool IsImageDownloaded(const std::string& url);
    static Ptr<engine::Texture> GetImageFromUrl(const std::string& url);  // the copy that is there, or none
    // `callback` comes once, with none after a failure; `renewed` when the server had a newer one than the kept copy.
    static void GetImageFromUrl(const std::string& url, OnImage callback, OnImage renewed = {});
    static void DownloadImagesFromUrl(const std::string& url, engine::Callback<int> callback) {
        DownloadImagesFromUrl(std::vector<std::string>{url}, std::move(callback));
    }
    static void DownloadImagesFromUrl(std::vector<std::string> urls,
                                      engine::Callback<int> callback);  // how many are there
    // Comes when the newest one is there, or the one that was, while the server doesn't answer.
    static void Renew(const std::string& url, engine::Callback<bool /*one is there*/> callback);
    static void FetchAhead(std::vector<std::string> names);  // those that are addresses: then no screen waits for them
    static void DeleteImage(const std::string& url);
    static void DeleteOldImages(int days);  // that nobody has used for so long

private:
    static void Download(const std::string& url, engine::Callback<bool> callback);
    static bool IsFileChangedOnServer(const std::string& url, const engine::HttpReply& reply);
};
