#include <algorithm>
#include <functional>
#include <set>

#include "alliance/AllianceMessage.h"
#include "alliance/war/AllianceWarManager.h"
#include "alliance/war/SharedWar.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/SaveChanges.h"
#include "engine/base/Random.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_League.h"
#include "online/records/QV_User.h"
#include "player/PlayerData.h"
#include "player/items/InboxMessage.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "ui/events/PanelNotificationEvents.h"

using namespace SharedWar;
using MemberScore = AllianceWarManager::MemberScore;

// Number of rewarded wars to remember, for a player who often changes the alliance.
static constexpr std::ptrdiff_t MostPaid = 10 * WarPersistentData::Kept;

static int PointsOf(const MemberList& members, const std::vector<WarPlace>& places) {
    return AllianceWarScoreInfo::Instance().PointsOf(members, places);
}

int AllianceWarManager::Points() const { return PointsOf(m_ActiveMemberInfoList, MapData.Places); }
int AllianceWarManager::RivalPoints() const {
    return rival_ ? PointsOf(rival_->m_ActiveMemberInfoList, rival_->Places) : 0;
}
std::vector<MemberScore> AllianceWarManager::MemberScores() const {
    return AllianceWarScoreInfo::Instance().ScoresOf(m_ActiveMemberInfoList, MapData.Places);
}
int AllianceWarManager::DefenderPoints() const {
    return AllianceWarScoreInfo::Instance().PointsOfKinds(m_ActiveMemberInfoList);
}
// The war's id is the seed for random rewards, so that they are the same each time.
static std::vector<RewardItem> PrizesOf(const std::string& leagueId, const AllianceTierInfo& tier, bool isWon,
                                        bool hasFought) {
    const Random before = std::exchange(Random::Game, Random(std::uint32_t(std::hash<std::string>()(leagueId))));
    std::vector<RewardItem> prizes = AllianceWarRewards::Instance().Of(tier, isWon, hasFought);
    Random::Game = before;
    return prizes;
}

// A war is rewarded by the rating before it. Its result changes the rating for the next war.
std::vector<RewardItem> AllianceWarManager::Rewards(bool isWon) const {
    const std::string id = _eventData ? _eventData->LeagueID() : "";
    auto counted = std::ranges::find(data_.History, id, &PastWar::LeagueID);
    double rating = counted == data_.History.end() ? data_.Rating() : counted->WarRating;
    return PrizesOf(id, AllianceWarScoreInfo::Instance().TierOf(rating), isWon, true);
}

static bool IsShown(const std::string& leagueId) {
    auto is = [&](const Ptr<EventData>& war) { return war && war->LeagueID() == leagueId; };
    return is(AllianceWarManager::Instance->CurrentEventData()) ||
           std::ranges::any_of(AllianceWarManager::Running(), is);
}

bool AllianceWarManager::IsCounted(Text leagueId) const { return data_.Has(leagueId); }

static bool IsOn(const std::string& leagueId) {
    Ptr<EventData> war = EventManager::Instance->GetEventWRTLeagueID(leagueId);
    return war && GameClock::Seconds() <= AllianceWarProgressionData(*war->league).EndOf(eAllianceWarStates::BATTLE);
}

bool AllianceWarManager::IsUncounted(const QV_Clan& clan, const WarPersistentData& wars, Text leagueId) const {
    return ReadShared<Json>(clan, KeyOf(leagueId, StatusWord))["status"].Text() == "1" && !wars.Has(leagueId) &&
           !refused_.contains(leagueId) && !IsOn(leagueId);
}

// Finds an older war whose result was never counted, perhaps because no member was playing when it ended.
void AllianceWarManager::FindUncounted(const QV_Clan& clan) {
    const std::string before = std::exchange(uncounted_, "");
    const std::string end = KeyOf("", StatusWord);
    for (auto& [key, text] : clan.savedData) {
        if (!key.ends_with(end)) continue;
        std::string id = key.substr(0, key.size() - end.size());
        bool isWaiting = id != _eventData->LeagueID() && IsUncounted(clan, data_, id);
        if (isWaiting && (uncounted_.empty() || id < uncounted_)) uncounted_ = id;
    }
    if (!uncounted_.empty() && uncounted_ != before) nextRival_ = 0;
}

// Tells the service the result of a war. The first member who plays after the war does this for all. This also deletes
// the data of older wars.
void AllianceWarManager::Count(const RivalInfo& rival, std::int64_t endedAt) {
    if (IsCounted(rival.EventID)) return;
    auto count = [this, rival, endedAt](const QV_Clan& clan, TextMap& write) {
        const bool isDamaged = IsDamaged<WarPersistentData>(clan, PersistantDataKey);
        if (isDamaged) write[PersistantDataKey + std::string("-Unread")] = *clan.savedData.Find(PersistantDataKey);
        auto data = isDamaged ? data_ : ReadShared<WarPersistentData>(clan, PersistantDataKey);
        if (data.Has(rival.EventID)) return;
        MemberList members = ReadMembers(clan, KeyOf(rival.EventID, MembersWord));
        auto places = ReadShared<std::vector<WarPlace>>(clan, KeyOf(rival.EventID, MapWord));
        AllianceWarScoreInfo::Instance().Count(data, rival, members, places, endedAt);
        write[PersistantDataKey] = engine::PrintJson(data);
        for (auto& [key, text] : clan.savedData)
            for (const char* word : {StatusWord, MapWord, MembersWord, FighterWord})
                if (std::size_t end = key.find(KeyOf("", word)); end != key.npos)
                    // Keeps the data of wars that aren't over. Such a war may have been counted while the clock was
                    // wrong, and the service refuses to delete the data of a war that is still to come.
                    if (std::string id = key.substr(0, end);
                        id <= rival.EventID && !IsShown(id) && !IsUncounted(clan, data, id))
                        write[key] = "";
    };
    QV_AsyncClanData::Instance->Change({.lock = "|<WAR>|-|<WarData>|-",
                                        .keys = {},
                                        .change = {this, count},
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
    // If two members share the first place, none is named.
    bool isAlone = war->Members.size() < 2 || std::next(best)->second < best->second;
    if (best != war->Members.end() && best->second > 0 && isAlone)
        if (auto member = OwnClan()->GetMember(best->first))
            message.fields.push_back(MachineSign::InText(*member)),
                message.fields.push_back(std::to_string(best->second));
    message.Post();
}

// Sends the rewards of past wars to the player's inbox, once for each.
void AllianceWarManager::GiveRewards(const WarPersistentData& wars) {
    PlayerData* player = PlayerData::Instance;
    if (!player) return;
    std::vector<std::string> paid = Split(player->m_paidWars, ",");
    // Older saves only name the last war that was rewarded. All wars before it were rewarded, too.
    if (std::string last = std::exchange(player->m_lastPaidWar, ""); !last.empty())
        for (const PastWar& war : wars.History)
            if (war.LeagueID <= last) paid.push_back(war.LeagueID);
    // A war that is still on was rewarded only because the clock was wrong. So it will be rewarded again at its end.
    std::erase_if(paid, [](auto& id) { return id.empty() || IsOn(id); });
    for (const PastWar& war : wars.History) {
        const int* points = war.Members.Find(QV_SignedIn::userName);
        if (!points || IsOn(war.LeagueID) || std::ranges::count(paid, war.LeagueID)) continue;
        paid.push_back(war.LeagueID);
        SaveChanges::Changed(SaveChanges::MY_PLAYER);
        const AllianceTierInfo& tier = AllianceWarScoreInfo::Instance().TierOf(war.WarRating);
        const std::string result = Localize("k_WAR_" + std::string(NameOf(war.Result())), war.RivalName);
        InboxMessage::Push(result, Localize("k_WAR_REWARD_TEXT", war.Points, war.RivalPoints, *points),
                           PrizesOf(war.LeagueID, tier, war.Result() == eWarResult::WON, *points > 0), 0,
                           war.LeagueID + "WAR");
        PanelNotificationEvents::AddSettled(Localize("k_WAR_PAID", result));
        OnWarOverEvent(war);
    }
    if (std::ssize(paid) > MostPaid) paid.erase(paid.begin(), paid.end() - MostPaid);
    player->m_paidWars = engine::Join(paid, ",");
}

// The alliance that has removed the player may still owe the reward of a past war.
void AllianceWarManager::PayAfterRemoval() {
    AskService(GetClanSavedData{std::exchange(removedFrom_, ""), QV_SignedIn::Me(), {PersistantDataKey}},
               {this, [this](auto& now) {
                    if (now && !now->empty() && _eventData)
                        GiveRewards(engine::FromJson<WarPersistentData>(now->front().value).Or({}));
                }});
}
