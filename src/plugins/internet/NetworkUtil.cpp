/*
 * Builds GET, POST and HEAD requests and answers each with a ResponseHeader made from the reply.
 * Obstacles known beforehand are answered inside the call itself, so a callback may run before the
 * method that took it has returned. An empty callback is allowed.
 */
#include "plugins/internet/NetworkUtil.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "plugins/internet/Online.h"

// The first field with that name wins. A missing field and an empty one both give an empty string.
std::string ResponseHeader::Header(std::string_view name) const {
    for (const auto& [key, value] : headers)
        if (engine::EqualsIgnoreCase(key, name)) return value;
    return {};
}

namespace {

// Why a request can't even be sent.
std::string Obstacle(const std::string& url) {
    // The network is asked about first, so offline even an empty address is reported as a missing
    // network.
    if (!Online()) return "Network is Not Available";
    return url.empty() ? "Url is null or empty" : "";
}

HttpRequest Request(const std::string& url, const std::string& data, HTTPMethod method,
                    const std::string& contentType) {
    // The data is joined to the address before both are escaped, so the caller has to bring the
    // "?". A GET has no body, and contentType goes unused.
    if (method == HTTPMethod::GET) return HttpRequest::Get(engine::Http::EscapeAddress(url + data));
    HttpRequest request;
    request.method = HttpRequest::Method::Post;
    request.url = url;
    request.body = data;
    request.headers = {{"Content-Type", contentType}};
    return request;
}

}  // namespace

void NetworkUtil::WebRequest(const std::string& url, const std::string& data, int timeoutInSec, Answer callback,
                             HTTPMethod method, const std::string& logPrefix, const std::string& contentType) {
    ResponseHeader nothing;
    // The status code stays 0 here, and an empty obstacle means that the request can go out.
    nothing.error = Obstacle(url);
    if (nothing.IsError()) {
        Log::Debug("Network", "{}{}", logPrefix, nothing.error);
        if (callback) callback({}, nothing);
        return;
    }
    HttpRequest request = Request(url, data, method, contentType);
    request.deadline = timeoutInSec < 1 ? 20 : timeoutInSec;
    engine::Http::Send(std::move(request), [callback, logPrefix](const HttpReply& reply) {
        ResponseHeader header(reply);
        if (header.IsError()) Log::Debug("Network", "{}{}", logPrefix, header.error);
        // Failure is judged by the error text, not by the status code. A body that came along with
        // an error is dropped, so the callback has to look at the header.
        if (callback) callback(header.IsError() ? std::string() : reply.body, header);
    });
}

void NetworkUtil::HeadRequest(const std::string& url, engine::Callback<const ResponseHeader&> callback) {
    if (url.empty()) {
        ResponseHeader nothing;
        nothing.error = "Url is null or empty";
        if (callback) callback(nothing);
        return;
    }
    HttpRequest request = HttpRequest::Head(url);
    request.deadline = 20;
    engine::Http::Send(std::move(request), [callback](const HttpReply& reply) {
        if (callback) callback(ResponseHeader(reply));
    });
}

std::string NetworkUtil::GetServerETag(const ResponseHeader& header) {
    std::string tag;
    // Quotes and punctuation fall away: W/"5f-3a" becomes W5f3a. The cast is needed because
    // isalnum() is undefined for negative char values.
    for (char c : header.Header("ETag"))
        if (std::isalnum(static_cast<unsigned char>(c))) tag += c;
    return tag;
}
