#pragma once
#include <functional>
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "plugins/internet/ResponseHeader.h"

ENUM(HTTPMethod, POST, GET)

// Requests to the makers' services. Every callback comes exactly once, on the main thread; without a network, an
// address or an answer it gets an empty body and a header with the error.
class NetworkUtil {
public:
    static constexpr const char* CONTENT_JSON = "application/json";
    static constexpr const char* CONTENT_X_FORM = "application/x-www-form-urlencoded";
    static constexpr const char* CONTENT_PLAIN_TEXT = "text/plain";
    using Answer = engine::Callback<const std::string&, const ResponseHeader&>;

    // A GET asks for `url` with `data` behind it, "?a=b". Below a second the time-out is 20 seconds.
    static void WebRequest(const std::string& url, const std::string& data, int timeoutInSec, Answer callback,
                           HTTPMethod method = HTTPMethod::POST, const std::string& logPrefix = {},
                           const std::string& contentType = CONTENT_JSON);
    static void WebRequest_Post(const std::string& url, const std::string& data, int timeoutInSec, Answer callback,
                                const std::string& logPrefix = {}, const std::string& contentType = CONTENT_JSON) {
        WebRequest(url, data, timeoutInSec, std::move(callback), HTTPMethod::POST, logPrefix, contentType);
    }
    static void WebRequest_Post_With_Bytes(const std::string& url, const std::string& data, int timeoutInSec,
                                           Answer callback, const std::string& logPrefix = {},
                                           const std::string& contentType = CONTENT_JSON) {
        WebRequest(url, data, timeoutInSec, std::move(callback), HTTPMethod::POST, logPrefix, contentType);
    }

    static void HeadRequest(const std::string& url, engine::Callback<const ResponseHeader&> callback);
    static std::string GetServerETag(const ResponseHeader& header);  // its letters and digits
};
