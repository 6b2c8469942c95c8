/*
 * Keeps the record of an alliance and of its members. ReadFrom fills a record from one answer of
 * the service and notes what the answer contained; CopyFrom merges such a record into a lasting
 * one, and FindYou then settles the player's own entry and role. CopyMembersFrom and AddMember
 * both add through TakeIn, which keeps memberCount, the owner's mark, `you` and the join requests
 * in step with the list.
 */
#include "online/clan/QV_Clan.h"

#include <algorithm>

#include "core/GameClock.h"
#include "online/backend/QV_SignedIn.h"
#include "online/backend/ReadTold.h"
#include "online/backend/WireText.h"
#include "online/clan/QV_ClanActivities.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/clan/QV_ClanLocks.h"
#include "online/clan/QV_ClanPerformanceRewards.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/clan/QV_ClanWallet.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/records/ScoreFields.h"
#include "online/records/ScoreValues.h"

QV_Clan::QV_Clan()
    : profileScores(Make<QV_ClanProfileScores>()),
      wallet(Make<QV_ClanWallet>()),
      requests(Make<QV_ClanJoinRequests>()),
      activities(Make<QV_ClanActivities>(*this)),
      locks(Make<QV_ClanLocks>()),
      rewards(Make<QV_ClanPerformanceRewards>()) {}
QV_Clan::~QV_Clan() { rewards->Clear(); }

void QV_Clan::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    const Json told = node.Copy();
    id = GuidDigits(told["id"].Text());
    if (id.empty()) return reader.Misfit(node, "an alliance");
    ReadTold(told, static_cast<ClanDetails&>(*this));
    ReadTold(told, "profile_scores", toldScores, "wallet.currencies", wallet->currencies, "role.name", tellersRole);
    // Quotes go first and spaces second, so that spaces inside the quotes are trimmed too: `"
    // Foxes "` becomes `Foxes`.
    for (std::string* text : {&name, &description, &picUrl}) *text = Trim(engine::Replace(*text, "\"", ""));
    privacy = profile::Named(Trim(told["membership"].Text()), privacy);
    creationTime = DateTime::FromUnixSeconds(WireSeconds(told["creation_time"]));
    ReadAttributes(told["attributes"]);
    // Comes after the name has been tidied, because the owner gets a copy of it.
    if (owner) owner->clanId = id, owner->clanName = name, owner->clanRole = ::ClanRole::owner;
    CopyScoreFields(toldScores, *profileScores);
}

void QV_Clan::ReadAttributes(const Json& attributes) {
    country = attributes["country"].Text();
    tellsAttributes = !attributes.Members().empty();
    tellsCountry = attributes.Has("country");
    // This attribute is JSON written as a text, so it is parsed a second time. If that fails,
    // tellsEvents is false and CopyFrom keeps the known progress.
    auto events = engine::FromJson<TextMap>(attributes["existingEventsData"].Text());
    tellsEvents = bool(events);
    if (events) existingEventsData = *std::move(events);
    for (auto& [name, value] : attributes.Members())
        if (std::string own = profile::After(name, "_custom_"); !own.empty()) customAttributes[own] = value.Text();
}

void QV_Clan::CopyFrom(const QV_Clan& told) {
    // Only the ClanDetails part is taken over, with its flags, toldScores and tellersRole; the
    // members and the feed stay. `known` holds the old values for the lines below.
    const ClanDetails known = std::exchange(static_cast<ClanDetails&>(*this), told);
    engine::FillGaps(static_cast<ClanDetails&>(*this), known);
    // The fields from here on aren't in the FIELDS_SOME list, so each has its own sign of having
    // been left out. The country needs a flag because an empty one can be a real answer.
    if (creationTime.UnixSeconds() == 0) creationTime = known.creationTime;
    if (privacy == ::ClanPrivacy::none) privacy = known.privacy;
    if (!told.tellsCountry) country = known.country;
    if (!told.tellsEvents) existingEventsData = known.existingEventsData;
    if (!told.tellsAttributes) customAttributes = known.customAttributes;
    CopyScoreFields(toldScores, *profileScores);
    wallet->Take(told.wallet->currencies);
    // Must come last, since it reads the merged name, owner and tellersRole.
    FindYou();
}

void QV_Clan::FindYou() {
    Ptr<QV_Player> player = QV_SignedIn::Player();
    // As long as no members' list has brought an entry for the player, his own alliance gets a
    // provisional one, with the role of a plain member until something better is known.
    if (!you && player && player->clan.Get() == this) {
        you = QV_User::Create(QV_SignedIn::userName, QV_Login_Type::UserName);
        if (!you) return;
        you->clanId = id, you->clanName = name, you->clanRole = ::ClanRole::member;
    }
    if (you && tellersRole != ::ClanRole::none) you->clanRole = tellersRole;
    // The comparison with the owner comes after tellersRole, so it has the last word on the role.
    if (!you || !owner || owner->userName.empty()) return;
    you->bIsClanOwner = you->IsMatched(owner->userName);
    if (you->bIsClanOwner) you->clanRole = ::ClanRole::owner;
}

void QV_Clan::Clear() {
    static_cast<ClanDetails&>(*this) = {};
    savedData.clear(), members.clear(), isDataKnown = false;
    you = nullptr;
    MembersRefreshTimestamp = 0;
    *profileScores = {}, wallet->currencies.clear();
    requests->Empty(), activities->Clear(), locks->Clear(), rewards->Clear();
}

// The role in a member's own profile. It can't make the member the owner: only the service decides who that is.
static ::ClanRole NotedRole(const QV_User& member) {
    const std::string noted = profile::Text(member.clanMiscData, "clan_role");
    // No note gives `none`, which keeps the entry out in CopyMembersFrom. A text that isn't a
    // known role falls back to a plain member.
    return noted.empty() || noted == "owner" ? ::ClanRole::none : engine::ParseEnum(noted, ::ClanRole::member);
}

void QV_Clan::CopyMembersFrom(const List<QV_User>& list) {
    if (list.empty()) return;
    constexpr std::size_t MaxMembers = 100;  // an upper limit, because screens make a row for each member
    members.clear();
    auto leader = std::ranges::find(list, ::ClanRole::owner, [](auto& member) { return member->clanRole; });
    // Set before the loop, because TakeIn compares each member with `owner`.
    if (leader != list.end()) owner = *leader;  // the entry has the owner's current name
    for (auto& member : list) {
        member->clanId = id, member->clanName = name;
        if (member->clanRole == ::ClanRole::none) member->clanRole = NotedRole(*member);
        // An entry without a role is left out. Of 130 entries with a role, the first 100 get in
        // and memberCount ends at 100.
        if (member->clanRole != ::ClanRole::none && members.size() < MaxMembers) TakeIn(member);
    }
    // The feed takes most changes up to this second as already contained in the list.
    MembersRefreshTimestamp = GameClock::Seconds();
}

void QV_Clan::AddMember(Ptr<QV_User> user, ::ClanRole role) {
    if (!user || user->userName.empty() || HasMember(user->userName)) return;
    if (role != ::ClanRole::none) user->clanRole = role, user->clanId = id, user->clanName = name;
    TakeIn(user);
}

void QV_Clan::TakeIn(const Ptr<QV_User>& member) {
    members.push_back(member);
    memberCount = int(members.size());
    if (owner && !owner->userName.empty()) {
        member->bIsClanOwner = member->IsMatched(owner->userName);
        if (member->bIsClanOwner) member->clanRole = ::ClanRole::owner;
    }
    if (member->IsMatched(QV_SignedIn::userName)) {
        // The same object as in the list, so a role set in one place shows in both;
        // QV_ClanActivities::ChangeRole relies on this.
        you = member;
        // The player's latest scores, which the members' list may not have yet.
        if (Ptr<QV_Player> player = QV_SignedIn::Player(); player && player->profileScores)
            member->profileScores = player->profileScores;
    }
    requests->RemoveRequests(member->userName);
}

void QV_Clan::RemoveMember(const std::string& userName) {
    if (auto member = GetMember(userName)) {
        std::erase(members, member);
        memberCount = int(members.size());
    }
}
Ptr<QV_User> QV_Clan::GetMember(const std::string& userName) const {
    if (userName.empty()) return nullptr;
    auto found =
        std::find_if(members.begin(), members.end(), [&](auto& member) { return member->IsMatched(userName); });
    return found == members.end() ? nullptr : *found;
}
Ptr<QV_User> QV_Clan::Recall(const std::string& userName) const {
    if (auto member = GetMember(userName)) return member;
    // Only the `user` of an entry is searched, not `about` or `by`.
    for (auto& activity : activities->Activities())
        if (activity->user && activity->user->IsMatched(userName)) return activity->user;
    return nullptr;
}
int QV_Clan::GetCount(::ClanRole role) const {
    return int(std::count_if(members.begin(), members.end(), [&](auto& member) { return member->clanRole == role; }));
}

bool QV_Clan::IsLockedByYou(const std::string& key) const { return locks->IsLockedByYou(key); }
Ptr<QV_ClanLock> QV_Clan::GetLock(const std::string& key) const { return locks->GetLock(key); }
