#pragma once
#include <memory>
#include <vector>

#include "engine/base/Tracked.h"
#include "engine/net/Http.h"
#include "online/backend/BaseRequest.h"

struct OBException;

class RequestRun : public engine::Tracked, public std::enable_shared_from_this<RequestRun> {
public:
    static void Begin(BaseRequest call, BaseRequest::Answered answered, BaseRequest::Unanswered failed);
    static void StartDueAttempts();
    ~RequestRun();

private:
    RequestRun(BaseRequest call, BaseRequest::Answered answered, BaseRequest::Unanswered failed);
    bool WaitsForEarlier() const;
    void StartAttempt();
    void OnReply(const engine::HttpReply& reply, double asked);
    void End();
    void ReadReply(const engine::Json& reply);
    void NoteFailure(const engine::HttpReply& reply);
    OBException Broken(int code, const std::string& why) const;
    OBException Failed() const;

    BaseRequest call_;
    BaseRequest::Answered answered_;
    BaseRequest::Unanswered failed_;
    std::vector<engine::Http::Id> attempts_;
    int open_ = 0;
    double lastStart_ = -1e9;
    std::string lastError_;
    std::shared_ptr<const engine::Json> firstFailure_;
    bool ended_ = false;
};
