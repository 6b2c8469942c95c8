#include <algorithm>
#include <set>

#include "alliance/AllianceMessage.h"
#include "alliance/AllianceNews.h"
#include "alliance/war/AllianceWarManager.h"
#include "alliance/war/SharedWar.h"
#include "config/Localization.h"
#include "economy/InboxMessage.h"
#include "engine/base/Sort.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_User.h"
#include "online/service/Ask.h"
#include "online/service/QV_SignedIn.h"
#include "progression/events/EventData.h"
#include "save/PlayerData.h"
#include "save/PlayerSaveData.h"
#include "ui/events/PanelNotificationEvents.h"

// Points, and what a war leaves: the alliance's rating, its past wars, and rewards.

using namespace SharedWar;
using MemberScore = AllianceWarManager::MemberScore;

static constexpr std::size_t KeptWars = 10;
static constexpr double FirstRating = 1000;

static double RatingOf(const WarPersistentData& data) {
    return data.LastCompletedRating > 0 ? data.LastCompletedRating : FirstRating;
}

// ---- Points ----

static std::vector<MemberScore> ScoresOf(const MemberList& members, const std::vector<WarPlace>& places) {
    std::vector<MemberScore> scores;
    auto of = [&](const std::string& name) -> MemberScore& {
        auto found = std::ranges::find(scores, name, &MemberScore::userName);
        return found == scores.end() ? scores.emplace_back(MemberScore{name}) : *found;
    };
    for (const ActiveMemberInfo& member : members) of(member.UserName);
    for (const WarPlace& place : places)
        if (place.IsTaken()) {
            MemberScore& score = of(place.CapturedBy);
            score.points += AllianceWarScoreInfo::Instance().PointsFor(place.Attempts), ++score.places;
        }
    StableSort(scores, std::greater(), &MemberScore::points);
    return scores;
}

// A little for defenders of many kinds.
static int PointsOfKinds(const MemberList& members) {
    std::set<eCharacterNames> kinds;
    for (const ActiveMemberInfo& member : members)
        for (const DefendingCharacterData& robot : member.m_ListOfDefendingCharacters)
            if (robot.m_NodeID >= 0) kinds.insert(robot.m_eName);
    return int(kinds.size()) * AllianceWarScoreInfo::Instance().DefenderDiversityValue;
}

static int PointsOf(const MemberList& members, const std::vector<WarPlace>& places) {
    int points = PointsOfKinds(members);
    for (const MemberScore& score : ScoresOf(members, places)) points += score.points;
    return points;
}

int AllianceWarManager::Points() const { return PointsOf(m_ActiveMemberInfoList, MapData.Places); }
int AllianceWarManager::RivalPoints() const {
    return rival_ ? PointsOf(rival_->m_ActiveMemberInfoList, rival_->Places) : 0;
}
std::vector<MemberScore> AllianceWarManager::MemberScores() const {
    return ScoresOf(m_ActiveMemberInfoList, MapData.Places);
}
int AllianceWarManager::DefenderPoints() const { return PointsOfKinds(m_ActiveMemberInfoList); }
WarScores AllianceWarManager::Scores() const {
    return WarScores::Of(RatingOf(data_), rival_ ? rival_->WarRating : RatingOf(data_));
}
// Its result changes the rating for the next one; this one pays by what it was before.
std::vector<RewardItem> AllianceWarManager::Rewards(bool isWon) const {
    const std::string id = _eventData ? _eventData->LeagueID() : "";
    auto counted = std::ranges::find(data_.History, id, &PastWar::LeagueID);
    double rating = counted == data_.History.end() ? RatingOf(data_) : counted->WarRating;
    return AllianceWarRewards::Instance().Of(AllianceWarScoreInfo::Instance().TierOf(rating), isWon, true);
}

// ---- A war is over ----

bool AllianceWarManager::IsCounted(Text leagueId) const {
    return std::ranges::count(data_.History, leagueId, &PastWar::LeagueID) > 0;
}

// Perhaps nobody was there when the last ones ended. The oldest comes first.
void AllianceWarManager::FindUncounted(const QV_Clan& clan) {
    const std::string before = std::exchange(uncounted_, "");
    const std::string end = KeyOf("", StatusWord);
    for (auto& [key, text] : clan.savedData) {
        if (!key.ends_with(end) || ReadShared<Json>(clan, key)["status"].Text() != "1") continue;
        std::string id = key.substr(0, key.size() - end.size());
        bool isOpen = id < _eventData->LeagueID() && id > refused_ && !IsCounted(id);
        if (isOpen && (uncounted_.empty() || id < uncounted_)) uncounted_ = id;
    }
    if (!uncounted_.empty() && uncounted_ != before) nextRival_ = 0;  // one after the other, without a pause
}

// The first member who comes by does it for all. What older wars have left goes at the same time.
void AllianceWarManager::Count(const RivalInfo& rival, std::int64_t endedAt) {
    if (IsCounted(rival.EventID)) return;
    auto count = [rival, endedAt, current = _eventData->LeagueID()](const QV_Clan& clan, TextMap& write) {
        auto data = ReadShared<WarPersistentData>(clan, PersistantDataKey);
        if (std::ranges::count(data.History, rival.EventID, &PastWar::LeagueID)) return;
        MemberList members = ReadMembers(clan, KeyOf(rival.EventID, MembersWord));
        auto places = ReadShared<std::vector<WarPlace>>(clan, KeyOf(rival.EventID, MapWord));
        PastWar war{.LeagueID = rival.EventID,
                    .RivalName = rival.ClanName,
                    .RivalTag = rival.ClanTag,
                    .Time = endedAt,
                    .Points = PointsOf(members, places),
                    .RivalPoints = PointsOf(rival.m_ActiveMemberInfoList, rival.Places),
                    .WarRating = RatingOf(data)};
        for (const MemberScore& score : ScoresOf(members, places)) war.Members[score.userName] = score.points;
        WarScores scores = WarScores::Of(war.WarRating, rival.WarRating);
        data.LastCompletedRating = std::max(1.0, war.WarRating + scores.DeltaRating(war.Result()));
        data.History.insert(data.History.begin(), war);
        data.History.resize(std::min(data.History.size(), KeptWars));
        write[PersistantDataKey] = engine::PrintJson(data);
        for (auto& [key, text] : clan.savedData)
            for (const char* word : {StatusWord, MapWord, MembersWord, FighterWord})
                if (std::size_t end = key.find(KeyOf("", word)); end != key.npos)
                    if (std::string id = key.substr(0, end); id != current && id <= rival.EventID) write[key] = "";
    };
    QV_AsyncClanData::Instance->Change({.lock = "|<WAR>|-|<WarData>|-",
                                        .keys = {},
                                        .change = count,
                                        .done = {this, [this, id = rival.EventID](ClanChange::Outcome outcome) {
                                                     if (outcome == ClanChange::Written) TellResult(id);
                                                 }}});
}

void AllianceWarManager::TellResult(Text leagueId) const {
    auto war = std::ranges::find(data_.History, leagueId, &PastWar::LeagueID);
    if (war == data_.History.end()) return;
    AllianceMessage message{eAllianceActivityCustomMessageState::WAR_OVER,
                            leagueId,
                            {war->RivalName, std::to_string(war->Points), std::to_string(war->RivalPoints)}};
    auto best = war->Members.begin();
    bool isAlone = war->Members.size() < 2 || std::next(best)->second < best->second;  // else nobody brought most
    if (best != war->Members.end() && best->second > 0 && isAlone)
        if (auto member = OwnClan()->GetMember(best->first))
            message.fields.push_back(MachineSign::InText(*member)),
                message.fields.push_back(std::to_string(best->second));
    AllianceNews::Post(message);
}

static std::string LastCounted(const WarPersistentData& data, const std::string& now) {
    std::string last;
    for (const PastWar& war : data.History)
        if (war.LeagueID <= now) last = std::max(last, war.LeagueID);
    return last;
}

// Into the inbox, once: whoever stood or fought in a war gets his part of it, however late he comes. The ids grow from
// war to war, so that nobody is paid again who comes back to an alliance.
void AllianceWarManager::GiveRewards(const WarPersistentData& wars) {
    PlayerData* player = PlayerData::Instance;
    if (!player) return;
    const std::string &now = _eventData->LeagueID(), last = LastCounted(wars, now);
    std::string& lastPaid = player->m_lastPaidWar;
    const bool wasAhead = lastPaid > now;  // the clock
    if (last <= lastPaid && !wasAhead) return;
    const std::string paid = std::exchange(lastPaid, last);
    for (const PastWar& war : wars.History) {
        const int* points = war.Members.Find(QV_SignedIn::userName);
        if (!points || war.LeagueID <= paid || war.LeagueID > last) continue;
        const AllianceTierInfo& tier = AllianceWarScoreInfo::Instance().TierOf(war.WarRating);
        const std::string result = Localize("k_WAR_" + std::string(NameOf(war.Result())), war.RivalName);
        InboxMessage::Push(result, Localize("k_WAR_REWARD_TEXT", war.Points, war.RivalPoints, *points),
                           AllianceWarRewards::Instance().Of(tier, war.Result() == eWarResult::WON, *points > 0), 0,
                           war.LeagueID + "WAR");
        PanelNotificationEvents::AddSettled(Localize("k_WAR_PAID", result));
        OnWarOverEvent(war);
    }
    PlayerSaveData::Changed(PlayerSaveData::MY_PLAYER);
}

// It may have happened while he was away.
void AllianceWarManager::PayWhoWasRemoved() {
    AskService(GetClanSavedData{std::exchange(removedFrom_, ""), QV_SignedIn::Me(), {PersistantDataKey}},
               {this, [this](auto& now) {
                    if (now && !now->empty() && _eventData)
                        GiveRewards(engine::FromJson<WarPersistentData>(now->front().value).Or({}));
                }});
}
