#include "config/services/QV_API_REQUEST.h"

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/net/Http.h"
#include "engine/scene/Component.h"

engine::Event<const Json&, QV_API, const std::string&> QV_API_REQUEST::OnSuccessResponse;
engine::Event<const QV_API_Exception&, QV_API, const std::string&> QV_API_REQUEST::OnFailureResponse;

std::string QV_API_Exception::ToString() const {
    return FormatText("QV_Exception(code: {0}, err_str: {1}, err_msg: {2}, api: {3}, tag :{4})", err_code, err_str,
                      err_msg, NameOf(api), tag);
}
QV_API_Exception QV_API_Exception::GetException_ServerError(QV_API api, const std::string& tag) {
    return {-20, "Invalid JSON in output", "E_SERVER_ERROR", api, tag};
}
QV_API_Exception QV_API_Exception::GetException_NetworkError(QV_API api, const std::string& tag) {
    return {-10, "No Network Available", "E_NETWORK_ERROR", api, tag};
}

QV_API_REQUEST::QV_API_REQUEST(engine::Component* owner, std::string url, std::string postData, QV_API api,
                               std::string tag)
    : owner_(owner),
      alive_(owner->AliveMark()),
      url_(std::move(url)),
      postData_(std::move(postData)),
      tag_(std::move(tag)),
      api_(api) {}

void QV_API_REQUEST::Execute() {
    if (busy_ || alive_.expired()) return;
    busy_ = true;
    HttpRequest request = postData_.empty() ? HttpRequest::Get(url_) : HttpRequest::PostJson(url_, postData_);
    request.deadline = 60;
    engine::Http::Send(std::move(request), {owner_, [api = api_, tag = tag_](const HttpReply& reply) {
                                                ParseResponse(reply.Ok() ? reply.body : reply.error, api, tag);
                                            }});
}

void QV_API_REQUEST::ParseResponse(const std::string& output, QV_API api, const std::string& tag) {
    const Json reply = Json::Parse(output).Or({});
    const Json& error = reply["error"];
    if (reply["status"].Text() == "ok" && reply["data"].IsObject()) OnSuccessResponse(reply["data"], api, tag);
    else if (reply["status"].Text() == "error" && error.Has("code"))
        OnFailureResponse({error["code"].Int(), error["code_str"].Text(), error["message"].Text(), api, tag}, api, tag);
    else OnFailureResponse(QV_API_Exception::GetException_ServerError(api, tag), api, tag);
}
