#pragma once
#include <cstdint>
#include <string>

#include "engine/net/Http.h"

// What came with a reply.
class ResponseHeader {
public:
    HttpFields headers;
    std::int64_t statusCode = 0;  // 0: no request was sent, or nothing came back
    double elaspedTimeInSec = 0;
    std::string error;

    ResponseHeader() = default;
    explicit ResponseHeader(const HttpReply& reply)
        : headers(reply.headers), statusCode(reply.status), elaspedTimeInSec(reply.seconds), error(reply.error) {}

    bool IsSuccess() const { return statusCode == 200; }
    bool IsError() const { return !error.empty(); }
    const std::string& Error() const { return error; }
    std::string Header(std::string_view name) const;
};
