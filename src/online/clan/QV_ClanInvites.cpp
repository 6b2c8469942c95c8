#include "online/clan/QV_ClanInvites.h"

#include <algorithm>

#include "core/GameClock.h"
#include "online/backend/OBClan.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncMultiplayer.h"

void QV_ClanInvite::CopyFrom(const OBGroupInvite& invite) {
    id = invite.clan->id, inviteID = invite.id;
    role = engine::ParseEnum<::ClanRole>(invite.role, ::ClanRole::member);
    sentTimestamp = invite.sent_on, expiresAt = invite.expires_on;
    if (clan) clan->CopyFrom(*invite.clan);
    else clan = QV_Clan::Create(*invite.clan);
    timeRemaining = std::max(double(expiresAt - GameClock::Seconds()), 0.0);
    bExpired = bExpired || (expiresAt && timeRemaining <= 0);
}

Ptr<QV_ClanInvite> QV_ClanInvites::AddInviteRequest(const OBGroupInvite& invite) {
    if (!invite.clan || invite.id.empty()) return nullptr;
    auto entry = GetInvite(invite.id);
    if (!entry && !seen_.insert(invite.id).second) return nullptr;
    if (!entry) entry = inviteList.emplace_back(Make<QV_ClanInvite>());
    entry->CopyFrom(invite);
    entry->IsRecent = false;
    return entry;
}

int QV_ClanInvites::PendingReplies() const {
    return int(std::count_if(inviteList.begin(), inviteList.end(), [](auto& invite) { return !invite->bReplied; }));
}
Ptr<QV_ClanInvite> QV_ClanInvites::GetInvite(const std::string& inviteID) const {
    for (auto& invite : inviteList)
        if (invite->inviteID == inviteID) return invite;
    return nullptr;
}
List<QV_ClanInvite> QV_ClanInvites::GetClanInvites(const std::string& clanId) const {
    List<QV_ClanInvite> found;
    for (auto& invite : inviteList)
        if (invite->id == clanId) found.push_back(invite);
    return found;
}
void QV_ClanInvites::SetAccepted(const std::string& clanId) {
    for (auto& invite : GetClanInvites(clanId)) invite->bAccepted = invite->bReplied = true;
}
void QV_ClanInvites::RemoveClanInvites(const std::string& clanId) {
    SetAccepted(clanId);
    std::erase_if(inviteList, [&](auto& invite) { return invite->id == clanId; });
}

void QV_ClanInvites::RefreshLatestInviteTimestamp() {
    auto* service = QV_AsyncMultiplayer::Instance.Get();
    std::int64_t seen = std::max(LatestInviteTimestamp, service && service->player ? service->player->loggedInOn : 0);
    for (auto& invite : inviteList) {
        invite->IsRecent = invite->sentTimestamp > seen;
        if (invite->IsRecent) LatestInviteTimestamp = std::max(LatestInviteTimestamp, invite->sentTimestamp);
    }
}
void QV_ClanInvites::Update(double seconds) {
    for (auto& invite : inviteList) {
        if (!invite->IsValid() || !invite->expiresAt) continue;
        invite->timeRemaining = std::max(invite->timeRemaining - seconds, 0.0);
        invite->bExpired = invite->timeRemaining <= 0;
    }
}
