#include "alliance/AllianceManager.h"

#include <algorithm>

#include "app/GameManager.h"
#include "config/ClanRulesData.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "save/PlayerSaveData.h"

namespace {

std::int64_t GameNow() { return GameManager::Instance ? GameManager::Instance->TimeInSeconds() : 0; }
const ClanRulesData& Rules() { return GameManager::Instance->ClanRules(); }
void AllianceChanged() { PlayerSaveData::Changed(PlayerSaveData::ALLIANCE); }

}  // namespace

AllianceManager::AllianceManager() = default;
AllianceManager::~AllianceManager() { ExpireMark(); }

// ---- What is kept ----

void AllianceManager::Load(const std::string& saved) { data_ = engine::FromJson<AllianceData>(saved).Or({}); }
std::string AllianceManager::Pack() const { return engine::PrintJson(data_); }

bool AllianceManager::IsInAlliance() {
    auto* service = QV_AsyncMultiplayer::Instance.Get();
    return service && service->player && service->player->HasJoinedClan();
}
bool AllianceManager::HasViewedAlliance() {
    return GameManager::Instance && (";" + GameManager::Instance->ModesUnlocked + ";").find(";8;") != std::string::npos;
}

std::string AllianceManager::GetLockedProfileUsername(std::string_view errorMsg) {
    constexpr std::string_view before = "'username'='";
    std::size_t at = errorMsg.find(before), end = errorMsg.rfind('\'');
    if (at == errorMsg.npos || end < at + before.size()) return {};
    return std::string(Trim(errorMsg.substr(at + before.size(), end - at - before.size())));
}

bool AllianceManager::AllianceChatNotify() { return Settings::GetBool("ChatNotify", true); }
void AllianceManager::SetAllianceChatNotify(bool heard) { Settings::SetBool("ChatNotify", heard); }

// ---- Whom the player has asked ----

bool AllianceManager::GetJoinRequestExpired(Text clanId) const {
    const std::int64_t* end = data_.requests.Find(clanId);
    return end && GameNow() >= *end;
}
void AllianceManager::AttemptAddJoinRequest(Text clanId) {
    data_.requests[clanId] = GameNow() + Rules().requestExpiryTimeInSeconds;
    AllianceChanged();
}
bool AllianceManager::AttemptRemoveJoinRequest(Text clanId) {
    if (!data_.requests.erase(clanId)) return false;
    AllianceChanged();
    return true;
}
void AllianceManager::ResetRequestsInvites() {
    data_.requests.clear(), data_.invites.clear();
    AllianceChanged();
}

// ---- Whom he has invited, and who invites him ----

bool AllianceManager::GetAddInviteValid(Text userName) const {
    const std::int64_t* end = data_.invites.Find(userName);
    return !end || GameNow() >= *end;
}
void AllianceManager::AttemptAddInvite(Text userName) {
    data_.invites[userName] = GameNow() + Rules().inviteExpiryTimeInSeconds;
    AllianceChanged();
}
bool AllianceManager::AttemptRemoveInvite(Text userName) {
    if (!data_.invites.erase(userName)) return false;
    AllianceChanged();
    return true;
}

void AllianceManager::AddInvalidInvite(Text inviteId) {
    if (!IsInvalidInvite(inviteId)) data_.invalidInvites.push_back(inviteId), AllianceChanged();
}
void AllianceManager::RemoveInvalidInvite(Text inviteId) {
    if (std::erase(data_.invalidInvites, inviteId)) AllianceChanged();
}
bool AllianceManager::IsInvalidInvite(Text inviteId) const {
    return std::find(data_.invalidInvites.begin(), data_.invalidInvites.end(), inviteId) != data_.invalidInvites.end();
}

void AllianceManager::Update(std::int64_t) {}
std::int64_t AllianceManager::ReceiveInviteToggleRemainingTime() const { return -1; }
