#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

namespace engine {
class Texture;
struct HttpReply;
}  // namespace engine

// Downloads pictures from the web and caches them on this machine.
class QVImageUtil {
public:
    using OnImage = engine::Callback<const Ptr<engine::Texture>&>;

    static std::string GetImagePath(const std::string& url);  // empty if the address is empty
    static bool IsImageDownloaded(const std::string& url);
    static Ptr<engine::Texture> GetImageFromUrl(const std::string& url);  // the cached copy, or null
    // `callback` gets null after a failure. `renewed` is called if the server had a newer picture than the cached one.
    static void GetImageFromUrl(const std::string& url, OnImage callback, OnImage renewed = {});
    static void DownloadImagesFromUrl(const std::string& url, engine::Callback<int> callback) {
        DownloadImagesFromUrl(std::vector<std::string>{url}, std::move(callback));
    }
    // `callback` gets the number of available pictures.
    static void DownloadImagesFromUrl(std::vector<std::string> urls, engine::Callback<int> callback);
    // Gets the newest picture from the server, if it answers.
    static void Renew(const std::string& url, engine::Callback<bool /*a picture is available*/> callback);
    static void FetchAhead(std::vector<std::string> names);
    static void DeleteImage(const std::string& url);
    static void DeleteOldImages(int days);  // deletes pictures that weren't used for `days`, once a server has answered

private:
    static void Download(const std::string& url, engine::Callback<bool> callback);
    static bool IsFileChangedOnServer(const std::string& url, const engine::HttpReply& reply);
};
