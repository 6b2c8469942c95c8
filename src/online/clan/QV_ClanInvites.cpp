#include "online/clan/QV_ClanInvites.h"

#include <algorithm>

#include "core/GameClock.h"
#include "online/backend/ReadTold.h"
#include "online/backend/WireText.h"
#include "online/clan/QV_Clan.h"
#include "online/records/ProfileText.h"

void QV_ClanInvite::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    const Json told = node.Copy();
    ReadTold(told, "clan", clan, "sender", sender, "sender_name", senderName);
    inviteID = GuidDigits(told["id"].Text());
    if (inviteID.empty()) return reader.Misfit(node, "an invitation");
    if (!clan) return;
    id = clan->id;
    role = profile::Named(told["role"].Text(), ::ClanRole::member);
    expiresAt = WireSeconds(told["expiry_time"]);
    timeRemaining = std::max(double(expiresAt - GameClock::Seconds()), 0.0);
    bExpired = expiresAt && timeRemaining <= 0;
}

List<QV_ClanInvite> QV_ClanInvites::Follow(const List<QV_ClanInvite>& told) {
    std::erase_if(inviteList, [&](auto& known) {
        bool isGone = std::ranges::none_of(told, [&](auto& invite) { return invite->inviteID == known->inviteID; });
        // The service's answer may be too old to contain this invitation. Then the next answer brings it back.
        if (isGone) seen_.erase(known->inviteID);
        return isGone;
    });
    List<QV_ClanInvite> open;
    for (auto& invite : told) {
        if (!invite->clan) continue;
        auto known = std::ranges::find(inviteList, invite->inviteID, [](auto& entry) { return entry->inviteID; });
        bool isKnown = known != inviteList.end();
        if (!isKnown && !seen_.insert(invite->inviteID).second) continue;
        if (isKnown) invite->bAccepted = (*known)->bAccepted, invite->bReplied = (*known)->bReplied, *known = invite;
        else inviteList.push_back(invite);
        open.push_back(invite);
    }
    return open;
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
Ptr<QV_ClanInvite> QV_ClanInvites::OpenFrom(const std::string& clanId) const {
    List<QV_ClanInvite> all = GetClanInvites(clanId);
    return !all.empty() && all.back()->IsValid() && all.back()->clan ? all.back() : nullptr;
}
void QV_ClanInvites::SetAccepted(const std::string& clanId) {
    for (auto& invite : GetClanInvites(clanId)) invite->bAccepted = invite->bReplied = true;
}
void QV_ClanInvites::RemoveClanInvites(const std::string& clanId) {
    SetAccepted(clanId);
    std::erase_if(inviteList, [&](auto& invite) { return invite->id == clanId; });
}

void QV_ClanInvites::Update(double seconds) {
    for (auto& invite : inviteList) {
        if (!invite->IsValid() || !invite->expiresAt) continue;
        invite->timeRemaining = std::max(invite->timeRemaining - seconds, 0.0);
        invite->bExpired = invite->timeRemaining <= 0;
    }
}
