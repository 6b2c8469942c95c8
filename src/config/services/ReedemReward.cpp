#include "config/services/ReedemReward.h"

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "platform/internet/AskWebService.h"
#include "platform/manager/ProjectManager.h"
#include "platform/native/DeviceInfoManager.h"
#include "platform/prefs/QVPlayerPref.h"

namespace {

std::string KeyFor(const std::string& id, const char* suffix) { return "qv_" + id + suffix; }

HttpRequest Question(const std::string& id, const char* type = nullptr) {
    Json question = Json::Object({{"uniqueId", DeviceInfoManager::GetDeviceUniqueIdentifier()},
                                  {"gameId", ProjectManager::GetInstance().GameId()},
                                  {"redeemId", id}});
    if (type) question.Set("requestType", type);
    return HttpRequest::PostJson("/qvgamesapi/redeemReward", question.Print());
}

}  // namespace

std::string ReedemRewardData::Description(Error error) {
    switch (error) {
        case Error::E000:
            return "Error in Network Connection";
        case Error::E001:
            return "Invalid Request, Parameter missing";
        case Error::E002:
            return "Entry Not Present In Database";
        case Error::E003:
            return "Reward Already Claimed";
        default:
            return {};
    }
}

ReedemRewardData::ReedemRewardData(std::string code)
    : id(std::move(code)),
      developerData(QVPlayerPref::GetString(KeyFor(id, "_RedeemReward_DeveloperData"))),
      errorCode(Error(QVPlayerPref::GetInt(KeyFor(id, "_ErrorCode")))),
      isCollected(QVPlayerPref::GetBool(KeyFor(id, "_RedeemReward_IsCollected"))),
      didSendAckToServer(QVPlayerPref::GetBool(KeyFor(id, "_RedeemReward_DidSendAckToServer"))) {
    errorDesc = Description(errorCode);
}

void ReedemRewardData::SetErrorCode(Error error) {
    errorCode = error;
    isError = true;
    if (errorDesc.empty()) errorDesc = Description(error);
}
bool ReedemRewardData::WasClaimedBefore() const { return isCollected || errorCode == Error::E003; }

void ReedemRewardData::Save() const {
    QVPlayerPref::SetString("qv_" + id, id);
    QVPlayerPref::SetString(KeyFor(id, "_RedeemReward_DeveloperData"), developerData);
    QVPlayerPref::SetInt(KeyFor(id, "_ErrorCode"), Number(errorCode));
    QVPlayerPref::SetBool(KeyFor(id, "_RedeemReward_IsError"), isError);
    QVPlayerPref::SetBool(KeyFor(id, "_RedeemReward_IsCollected"), isCollected);
    QVPlayerPref::SetBool(KeyFor(id, "_RedeemReward_DidSendAckToServer"), didSendAckToServer);
}

void ReedemReward::Reedem(const std::string& id, ReedemRewardDelegate callback) {
    if (ReedemRewardData known(id); known.WasClaimedBefore()) return Refuse(std::move(known), callback);
    AskWebService(Question(id, "reedemReward"), [id, callback](const std::string& told) {
        ReedemRewardData result(id);
        // If the code was sent twice at the same time, the first answer has already given the reward.
        if (result.WasClaimedBefore()) return Refuse(std::move(result), callback);
        result.errorDesc.clear();
        ParseServerResponse(told, result);
        result.isCollected = !result.isError;  // saved before the reward is given, so that no code can be used twice
        result.Save();
        callback(result);
        if (!result.isError && !result.isCollected) result.Save();
        SendAckToServer(result);
    });
}

void ReedemReward::Refuse(ReedemRewardData known, const ReedemRewardDelegate& callback) {
    known.errorDesc.clear();
    known.developerData.clear();
    known.SetErrorCode(ReedemRewardData::Error::E003);
    known.Save();
    SendAckToServer(known);
    callback(known);
}

void ReedemReward::ParseServerResponse(const std::string& told, ReedemRewardData& result) {
    Json reply = Json::Parse(told).Or({});
    std::string status = ToLower(reply["status"].Text());
    if (status == "ok") {
        result.isError = false;
        result.errorCode = ReedemRewardData::Error::None;
        result.developerData = reply["developerData"].Text();
    } else if (status == "error") {
        result.errorDesc = reply["message"].Text();
        using enum ReedemRewardData::Error;
        const std::string code = reply["code"].Text();
        auto error = ParseEnum(code, E000);
        // Error codes that this version of the game doesn't know become E000.
        result.SetErrorCode(IsDefined(error) && error != None ? error : E000);
        // If the answer has no error code, its message explains the error.
        if (code.empty() && !result.errorDesc.empty()) result.errorCode = None;
    } else {  // it is unknown whether the gift code was used, so the player may try again
        result.SetErrorCode(ReedemRewardData::Error::E000);
    }
}

void ReedemReward::SendAckToServer(ReedemRewardData result) {
    if (!result.isCollected || result.didSendAckToServer) return;
    AskWebService(Question(result.id), [result](const std::string& told) mutable {
        result.didSendAckToServer = Json::Parse(ToLower(told)).Or({})["status"].Text() == "ok";
        if (result.didSendAckToServer) result.Save();
    });
}
