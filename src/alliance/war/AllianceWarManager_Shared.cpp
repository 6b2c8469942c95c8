#include <algorithm>
#include <set>

#include "alliance/AllianceMessage.h"
#include "alliance/UnsentResults.h"
#include "alliance/war/AllianceWarManager.h"
#include "alliance/war/SharedWar.h"
#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "engine/base/Sort.h"
#include "engine/scene/Time.h"
#include "online/backend/Ask.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanLocks.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_LeagueConfigs.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "progression/EpisodeData.h"
#include "progression/OpponentData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/Seasons.h"
#include "robots/CharacterDetails.h"

using S = QV_AsyncMultiplayer;
using namespace SharedWar;

namespace {

constexpr const char *MembersLock = "|<WAR>|-|<MemsInfo>|-", *EditLock = "|<WAR>|-|<EditAccess>|-",
                     *MapLock = "|<WAR>|-|<WarMapData>|-", *FightLock = "|<WAR>|-|<FightAccess>|-";
constexpr std::int64_t FighterSeconds = 300;

ActiveMemberInfo* Find(MemberList& members, const std::string& userName) {
    auto found = std::ranges::find_if(members, [&](auto& member) { return S::IsMatched(member.UserName, userName); });
    return found == members.end() ? nullptr : &*found;
}

DefendingCharacterData* DefenderAt(MemberList& members, int node) {
    for (ActiveMemberInfo& member : members)
        for (DefendingCharacterData& robot : member.m_ListOfDefendingCharacters)
            if (robot.m_NodeID == node) return &robot;
    return nullptr;
}

bool IsSameRobot(const CharacterDataSummary& one, const CharacterDataSummary& other) {
    return one.m_eName == other.m_eName && one.m_eRarityType == other.m_eRarityType;
}
// Whether this is the same robot, with the same outfit and nearly the same rating.
bool IsAsStrong(const CharacterDataSummary& one, const CharacterDataSummary& other) {
    return IsSameRobot(one, other) && std::abs(one.m_rating - other.m_rating) <= 1 && one.m_eOutFit == other.m_eOutFit;
}

const DefendingCharacterData* Find(const ActiveMemberInfo* member, const DefendingCharacterData& robot) {
    if (!member) return nullptr;
    for (const DefendingCharacterData& one : member->m_ListOfDefendingCharacters)
        if (IsSameRobot(one, robot)) return &one;
    return nullptr;
}

void TakePlacesFrom(const ActiveMemberInfo& moved, ActiveMemberInfo& member) {
    for (DefendingCharacterData& robot : member.m_ListOfDefendingCharacters)
        if (auto* from = Find(&moved, robot)) robot.m_NodeID = from->m_NodeID;
}

DefendingCharacterData* WeakestOfMachines(MemberList& members) {
    DefendingCharacterData* weakest = nullptr;
    for (ActiveMemberInfo& member : members)
        for (DefendingCharacterData& robot : member.m_ListOfDefendingCharacters)
            if (MachineSign::IsOn(member.UserName) && robot.m_NodeID >= 0 &&
                (!weakest || robot.m_rating < weakest->m_rating))
                weakest = &robot;
    return weakest;
}

// Gives free places to the waiting robots, the strongest robots the last places. If all places are taken, the waiting
// robots replace weaker robots that belong to bots.
void GivePlaces(std::vector<DefendingCharacterData*> waiting, MemberList& members, const std::vector<float>& house) {
    StableSort(waiting, {}, [](auto* robot) { return robot->m_rating; });
    std::vector<int> free;
    for (int node = 0; node < std::ssize(house); ++node)
        if (house[std::size_t(node)] > 0 && !DefenderAt(members, node)) free.push_back(node);
    std::set<int> given;
    for (auto robot = waiting.rbegin(); robot != waiting.rend() && !free.empty(); ++robot) {
        auto weaker =
            std::ranges::count_if(free, [&](int node) { return house[std::size_t(node)] < (*robot)->m_rating; });
        auto place = free.begin() + std::max<std::ptrdiff_t>(weaker - 1, 0);
        given.insert(*place), free.erase(place);
    }
    for (auto place = given.rbegin(); place != given.rend(); ++place, waiting.pop_back())
        waiting.back()->m_NodeID = *place;
    for (; !waiting.empty(); waiting.pop_back()) {
        DefendingCharacterData* weakest = WeakestOfMachines(members);
        if (!weakest || weakest->m_rating >= waiting.back()->m_rating) return;
        waiting.back()->m_NodeID = std::exchange(weakest->m_NodeID, -1);
    }
}

// If two robots have the same place, the one that has come while the other was being moved there gets another place.
void PartThoseOnOnePlace(MemberList& members, MemberList& moved, const std::vector<float>& house) {
    std::set<int> taken;
    std::vector<DefendingCharacterData*> waiting;
    for (bool wasSeen : {true, false})
        for (ActiveMemberInfo& member : members)
            for (DefendingCharacterData& robot : member.m_ListOfDefendingCharacters)
                if (robot.m_NodeID >= 0 && wasSeen == bool(Find(Find(moved, member.UserName), robot)) &&
                    !taken.insert(robot.m_NodeID).second)
                    robot.m_NodeID = -1, waiting.push_back(&robot);
    GivePlaces(waiting, members, house);
}

void WriteChanged(const MemberList& before, MemberList& members, const std::string& key, TextMap& data) {
    for (const ActiveMemberInfo& one : before) {
        const ActiveMemberInfo* now = Find(members, one.UserName);
        if (std::string text = now ? engine::PrintJson(*now) : ""; now && text != engine::PrintJson(one))
            data[key + one.UserName] = text;
    }
}

// The member's robots keep their places, and new ones get free places.
void GivePlaces(ActiveMemberInfo& own, MemberList& members, const std::vector<float>& house) {
    auto& robots = own.m_ListOfDefendingCharacters;
    if (const ActiveMemberInfo* before = Find(members, own.UserName)) TakePlacesFrom(*before, own);
    std::vector<DefendingCharacterData*> waiting;
    for (DefendingCharacterData& robot : robots)
        if (robot.m_NodeID < 0) waiting.push_back(&robot);
    std::erase_if(members, [&](auto& member) { return S::IsMatched(member.UserName, own.UserName); });
    members.push_back(own);
    GivePlaces(waiting, members, house);
}

}  // namespace

std::string AllianceWarManager::Key(Text word) const { return _eventData->LeagueID() + ":_" + word; }

void AllianceWarManager::LoadShared(const QV_Clan& clan) {
    if (clan.id != clanId_ || !_eventData) return;
    bool wasEnlisted = std::exchange(isEnlisted_, HasEnlisted(_eventData->LeagueID()));
    const bool wasAllTaken = MapData.IsAllTaken();
    MapData.MergePlaces(ReadShared<std::vector<WarPlace>>(clan, Key(MapWord)));
    if (MapData.IsAllTaken() && !wasAllTaken) FreeFighters();
    isMoving_ = isMoving_ && HasEditLock();  // changes of the map that weren't saved in time are lost
    if (!isMoving_) {
        m_ActiveMemberInfoList = ReadMembers(clan, Key(MembersWord));
        DefenseMap.PlaceDefenders(m_ActiveMemberInfoList);
    }
    if (!IsDamaged<WarPersistentData>(clan, PersistantDataKey))  // if the data is damaged, the last known data stays
        data_ = ReadShared<WarPersistentData>(clan, PersistantDataKey);
    FindUncounted(clan);
    GiveRewards(data_);
    if (wasEnlisted != isEnlisted_) OnRefreshEnlistStatusEvent(isEnlisted_);
    OnRefreshMemsInfoEvent();
}

const ActiveMemberInfo* AllianceWarManager::GetActiveMemberInfo(Text userName) const {
    return Find(const_cast<MemberList&>(m_ActiveMemberInfoList), userName);
}

bool AllianceWarManager::IsInReserve() const {
    const ActiveMemberInfo* own = GetActiveMemberInfo(S::userName);
    return own && !own->m_ListOfDefendingCharacters.empty() &&
           std::ranges::all_of(own->m_ListOfDefendingCharacters, [](auto& robot) { return robot.m_NodeID < 0; });
}

template <class Summary>
static std::vector<Summary> SquadFor(eGameMode mode) {
    std::vector<Summary> squad;
    for (const CharacterSlot& slot : PlayerData::Instance->m_teamSystem->GetTeam(mode)->m_characterSlots)
        if (auto robot = slot.GetCharacter()) squad.emplace_back(*robot);
    return squad;
}

// The player's defenders. Their strength includes the team's synergies and the class bonus of their places.
static std::vector<DefendingCharacterData> Defenders() {
    const Team& team = *PlayerData::Instance->m_teamSystem->GetTeam(eGameMode::ALLIANCE_DEFENSE);
    const Team::Robots robots = team.GetCharacters();
    std::vector<DefendingCharacterData> line;
    for (std::size_t i = 0; i < robots.size(); ++i)
        if (const auto& robot = robots[i]) {
            float byMates = StatsOf(*robot, robots, eGameMode::ALLIANCE_WAR).rating / robot->m_CharRating;
            line.emplace_back(*robot).m_classBonusMultiplier =
                byMates * (1 + team.m_characterSlots[i].ClassBonus()) - 1;
        }
    return line;
}

// Lets the player's points count in the war's league.
static void TakePart(const Ptr<EventData>& war) {
    if (!war->bIsSelected) EventManager::Instance->SelectEvent(war);
}

void AllianceWarManager::UpdateActiveMemberData(Done done) {
    if (!TakesGuards() && !CanAttack()) return done(false);
    if (isEnlisted_) TakePart(_eventData);
    ActiveMemberInfo own{S::userName, SquadFor<CharacterDataSummary>(eGameMode::ALLIANCE_WAR), Defenders()};
    bool isSettingUp = TakesGuards();  // during the battle, the defenders stay as they are
    QV_AsyncClanData::Instance->Change(
        {.lock = MembersLock,
         .keys = {},
         .change =
             [own, isSettingUp, key = Key(MembersWord), house = DefenseMap.OwnRobotRatings()](const QV_Clan& clan,
                                                                                              TextMap& data) mutable {
                 const MemberList stood = ReadMembers(clan, key);
                 MemberList members = stood;
                 const ActiveMemberInfo* before = Find(members, own.UserName);
                 if (before) own.KitsUsed = before->KitsUsed;
                 if (isSettingUp) GivePlaces(own, members, house);
                 else
                     own.m_ListOfDefendingCharacters =
                         before ? before->m_ListOfDefendingCharacters : std::vector<DefendingCharacterData>();
                 WriteChanged(stood, members, key, data);
                 data[key + own.UserName] = engine::PrintJson(own);
             },
         .done = {this, [this, done](ClanChange::Outcome outcome) {
                      hasSentGuards_ &= outcome == ClanChange::Written;
                      done(outcome == ClanChange::Written);
                  }}});
}

// Sends the defenders that the player has chosen before the rival was known, or for the previous war.
void AllianceWarManager::SendGuards() {
    hasSentGuards_ = true;
    Team& team = *PlayerData::Instance->m_teamSystem->GetTeam(eGameMode::ALLIANCE_DEFENSE);
    if (team.GetNonEmptySlotCount() > 0 && !GetActiveMemberInfo(S::userName)) UpdateActiveMemberData({});
}

void AllianceWarManager::SendGrownGuards() {
    const ActiveMemberInfo* sent = CanPerformDefence() ? GetActiveMemberInfo(S::userName) : nullptr;
    if (sent && !std::ranges::equal(Defenders(), sent->m_ListOfDefendingCharacters, IsAsStrong))
        UpdateActiveMemberData({});
}

// Sends the player's current team, so that a member who only attacks takes part as well.
void AllianceWarManager::SendAttackers() {
    const ActiveMemberInfo* sent = GetActiveMemberInfo(S::userName);
    auto team = SquadFor<CharacterDataSummary>(eGameMode::ALLIANCE_WAR);
    if (!sent || !std::ranges::equal(team, sent->m_ListOfAttackingCharaters, IsAsStrong)) UpdateActiveMemberData({});
}

// Notices upgrades of the player's defenders. Several upgrades in a row are sent together, shortly after the last one.
void AllianceWarManager::WatchGuards() {
    constexpr double AfterTheLast = 3, UntilNextTry = 30;
    auto guards = SquadFor<DefendingCharacterData>(eGameMode::ALLIANCE_DEFENSE);
    if (!std::ranges::equal(guards, guards_, IsAsStrong)) nextGuards_ = Time::Unscaled() + AfterTheLast;
    guards_ = std::move(guards);
    if (nextGuards_ > Time::Unscaled()) return;
    nextGuards_ = Time::Unscaled() + UntilNextTry;
    const ActiveMemberInfo* sent = GetActiveMemberInfo(S::userName);
    if (sent && std::ranges::equal(guards_, sent->m_ListOfDefendingCharacters, IsSameRobot)) SendGrownGuards();
}

// Sends how many repair kits the player has used in the whole war, and not only the latest ones: the data is written
// twice if an answer is lost.
void AllianceWarManager::SendKitsUsed() {
    areKitsUntold_ = false;
    auto raise = [used = kitsUsed_, key = Key(MembersWord)](const QV_Clan& clan, TextMap& data) {
        MemberList members = ReadMembers(clan, key);
        const ActiveMemberInfo* before = Find(members, S::userName);
        ActiveMemberInfo own = before ? *before : ActiveMemberInfo{S::userName};
        own.KitsUsed = std::max(own.KitsUsed, used);
        data[key + own.UserName] = engine::PrintJson(own);
    };
    auto done = [this](ClanChange::Outcome outcome) {
        if (outcome != ClanChange::Written) areKitsUntold_ = kitsUsed_ > 0;  // sent again, unless another war has begun
    };
    QV_AsyncClanData::Instance->Change({.lock = MembersLock, .keys = {}, .change = raise, .done = {this, done}});
}

// Takes a lock that the player keeps for up to 5 minutes, or until it is given back. The other members get what is in
// `tells`.
static void TakeLock(const std::string& key, const TextMap& tells, AllianceWarManager::Done done) {
    auto answer = [done](ClanChange::Outcome o) { done(o == ClanChange::Unneeded || o == ClanChange::Written); };
    QV_AsyncClanData::Instance->Change({.lock = key,
                                        .keys = {},
                                        .change = [tells](const QV_Clan&, TextMap& data) { data = tells; },
                                        .done = answer,
                                        .seconds = FighterSeconds,
                                        .keeps = true});
}
static bool Holds(const std::string& key) { return OwnClan() && OwnClan()->IsLockedByYou(key); }
// Another member who holds the lock; or empty.
static std::string HolderOfLock(const std::string& key) {
    auto lock = OwnClan() ? OwnClan()->GetLock(key) : Ptr<QV_ClanLock>();
    return lock && lock->IsValid() && !Holds(key) ? lock->userName() : "";
}

void AllianceWarManager::TryGetEditAccessLock(Done done) {
    if (!CanPerformDefence()) return done(false);
    if (!HasEditLock()) isMoving_ = false;
    TakeLock(EditLock, {}, std::move(done));
}
bool AllianceWarManager::HasEditLock() const {  // false until the other members' latest changes have arrived
    return Holds(EditLock) && QV_AsyncClanData::Instance->KeptUntil(EditLock) > 0;
}
std::string AllianceWarManager::MoverOfDefenders() const { return HolderOfLock(EditLock); }
std::int64_t AllianceWarManager::EditTimeRemaining() const {
    return HasEditLock() ? QV_AsyncClanData::Instance->KeptUntil(EditLock) - GameClock::Seconds() : 0;
}

void AllianceWarManager::PlaceDefender(int defender, int node) {
    ActiveMemberInfo* own = Find(m_ActiveMemberInfoList, S::userName);
    if (!HasEditLock() || !own || std::size_t(defender) >= own->m_ListOfDefendingCharacters.size()) return;
    DefendingCharacterData& robot = own->m_ListOfDefendingCharacters[std::size_t(defender)];
    if (robot.m_NodeID == node) return;
    if (DefendingCharacterData* other = DefenderAt(m_ActiveMemberInfoList, node)) other->m_NodeID = -1;
    robot.m_NodeID = node;
    isMoving_ = true;
    DefenseMap.PlaceDefenders(m_ActiveMemberInfoList);
}

void AllianceWarManager::SwapDefenders(int node, int otherNode) {
    if (!HasEditLock()) return;
    DefendingCharacterData *one = DefenderAt(m_ActiveMemberInfoList, node),
                           *other = DefenderAt(m_ActiveMemberInfoList, otherNode);
    if (one) one->m_NodeID = otherNode;
    if (other) other->m_NodeID = node;
    isMoving_ = true;
    DefenseMap.PlaceDefenders(m_ActiveMemberInfoList);
}

// Saves only the places, because members may have chosen other robots meanwhile.
void AllianceWarManager::SaveDefence(Done done) {
    auto ended = [this, done](ClanChange::Outcome outcome) {
        isMoving_ = false;
        if (Ptr<QV_Clan> clan = OwnClan()) {
            if (clan->IsLockedByYou(EditLock)) QV_AsyncClanData::ReleaseLock(EditLock);
            LoadShared(*clan);
        }
        done(outcome == ClanChange::Written || outcome == ClanChange::Unneeded);
    };
    QV_AsyncClanData::Instance->Change(
        {.lock = MembersLock,
         .keys = {},
         .change =
             [moved = m_ActiveMemberInfoList, key = Key(MembersWord), house = DefenseMap.OwnRobotRatings()](
                 const QV_Clan& clan, TextMap& data) mutable {
                 const MemberList before = ReadMembers(clan, key);
                 MemberList members = before;
                 for (ActiveMemberInfo& member : members)
                     if (const ActiveMemberInfo* now = Find(moved, member.UserName)) TakePlacesFrom(*now, member);
                 PartThoseOnOnePlace(members, moved, house);
                 WriteChanged(before, members, key, data);
             },
         .done = {this, ended}});
}

std::string AllianceWarManager::FightKey(int node) const {
    return fmt::format("{}:{}:{}", FightLock, _eventData->LeagueID(), node);
}
void AllianceWarManager::TryGetFightAccessLock(int node, Done done) {
    if (!CanAttack() || !MapData.GetNodePlayable(node)) return done(false);
    TakePart(_eventData);
    ReleaseFightLock();
    fightAccessNodeIndex = node, isFightOver_ = false;
    TextMap fights{
        {FighterKey(node), engine::PrintJson(WarFighter{S::userName, GameClock::Seconds() + FighterSeconds})}};
    TakeLock(FightKey(node), fights, {this, [this, node, done](bool isFree) {
                                          bool isOpen = isFree && CanAttack() && MapData.GetNodePlayable(node);
                                          if (isFree && !isOpen) ReleaseFightLock();
                                          done(isOpen);
                                      }});
}
bool AllianceWarManager::HasFightLock(int node) const { return _eventData && Holds(FightKey(node)); }
std::int64_t AllianceWarManager::TimeToFight(int node) const {
    return HasFightLock(node) ? QV_AsyncClanData::Instance->KeptUntil(FightKey(node)) - GameClock::Seconds() : 0;
}
std::string AllianceWarManager::FighterKey(int node) const { return Key(FighterWord) + std::to_string(node); }
WarFighter AllianceWarManager::FighterAt(int node) const {
    if (!OwnClan() || !_eventData) return {};
    WarFighter fighter = ReadShared<WarFighter>(*OwnClan(), FighterKey(node));
    bool isOther = fighter.Until > GameClock::Seconds() && !S::IsMatched(fighter.UserName, S::userName) &&
                   OwnClan()->HasMember(fighter.UserName);  // a removed member no longer holds the place
    return isOther ? fighter : WarFighter();
}
std::string AllianceWarManager::HolderOf(int node) const { return _eventData ? HolderOfLock(FightKey(node)) : ""; }
void AllianceWarManager::ReleaseFightLock() {
    int node = std::exchange(fightAccessNodeIndex, -1);
    if (node < 0 || !HasFightLock(node)) return;
    AskService(UpdateClanSavedData::Own({{FighterKey(node), ""}}));
    QV_AsyncClanData::ReleaseLock(FightKey(node));
}

// Tells the other members that the player no longer fights at a node. The game may have been closed during a fight, and
// then they would still see the player there.
void AllianceWarManager::LeaveLastFight(const QV_Clan& clan) {
    if (clan.id != clanId_ || !_eventData) return;
    for (int node = 0; node < int(MapData.Places.size()); ++node) {
        std::string key = FighterKey(node);
        WarFighter fighter = ReadShared<WarFighter>(clan, key);
        if (node == fightAccessNodeIndex || !S::IsMatched(fighter.UserName, S::userName)) continue;
        QV_AsyncClanData::Instance->Change({.lock = FightKey(node),
                                            .keys = {key},
                                            .change = [key](const QV_Clan&, TextMap& data) { data[key] = ""; },
                                            .yields = true});
    }
}

void AllianceWarManager::SaveFight(int points) {
    unsentPoints_ += int(_eventData->ValidateDeltaScore(points));
    isFightOver_ = true;
    SavePlaces();
    if (MapData.IsAllTaken()) FreeFighters();
    if (points > 0 && rival_) TellOfPlace();
}

void AllianceWarManager::TellOfPlace() const {
    using enum eAllianceActivityCustomMessageState;
    const std::string& league = _eventData->LeagueID();
    if (MapData.IsAllTaken()) return AllianceMessage{WAR_MAP, league, {rival_->ClanName}}.Post();
    auto beaten = MapData.episodeData->GetNode(0, MapData.m_currentNodeIndex)->GetOpponent(0, 0);
    AllianceMessage{WAR_PLACE, league, {std::to_string(Number(beaten->m_eName))}}.Post();
}

struct UntoldFights {
    std::vector<WarPlace> places;
    int points = 0;
    FIELDS(places, points)
};

// Restores fights of which the other members weren't told before the game was closed.
void AllianceWarManager::RememberFight() {
    auto untold = UnsentResults::Read<UntoldFights>(UnsentResults::Key(clanId_, _eventData->LeagueID()));
    if (untold.places.empty()) return;
    MapData.MergePlaces(untold.places);
    isUnsaved_ = true, unsentPoints_ = untold.points;
}

// Tells the other members that the player attacks this place. The attempt is also kept on this device, in case the game
// is closed before it is sent.
void AllianceWarManager::SaveAttempt(int node) {
    UnsentResults::Keep(UnsentResults::Key(clanId_, _eventData->LeagueID()),
                        UntoldFights{MapData.Places, unsentPoints_});
    auto count = [place = std::size_t(node), tried = MapData.Places, key = Key(MapWord)](const QV_Clan& clan,
                                                                                         TextMap& data) {
        auto places = ReadShared<std::vector<WarPlace>>(clan, key);
        places.resize(tried.size());
        places[place].Merge(tried[place]);
        data[key] = engine::PrintJson(places);
    };
    QV_AsyncClanData::Instance->Change({.lock = MapLock, .keys = {Key(MapWord)}, .change = count});
}

// Tells the other members which places are taken, and how damaged the other defenders are. If that fails, the game
// tries again later.
void AllianceWarManager::SavePlaces() {
    isUnsaved_ = isSaving_ = true;
    const std::string untold = UnsentResults::Key(clanId_, _eventData->LeagueID());
    UnsentResults::Keep(untold, UntoldFights{MapData.Places, unsentPoints_});
    auto merge = [this, own = MapData.Places, key = Key(MapWord)](const QV_Clan& clan, TextMap& data) {
        auto places = ReadShared<std::vector<WarPlace>>(clan, key);
        places.resize(own.size());
        for (std::size_t i = 0; i < own.size(); ++i) {
            places[i].Merge(own[i]);
            // Another member took this place first.
            if (own[i].CapturedBy == S::userName && places[i].CapturedBy != S::userName)
                unsentPoints_ -= AllianceWarScoreInfo::Instance().PointsFor(own[i].Attempts);
        }
        data[key] = engine::PrintJson(places);
    };
    auto ended = [this, untold](ClanChange::Outcome outcome) {
        isSaving_ = false;
        isUnsaved_ = outcome != ClanChange::Written;
        if (isUnsaved_) return;
        Settings::Delete(untold);
        const int points = std::exchange(unsentPoints_, 0);
        auto board = Seasons::OwnBoard(*_eventData);
        if (points != 0 && board) EventManager::Instance->SendPoints(_eventData, *board, points);
        if (isFightOver_) ReleaseFightLock();
    };
    QV_AsyncClanData::Instance->Change(
        {.lock = MapLock, .keys = {Key(MapWord)}, .change = {this, merge}, .done = {this, ended}});
}
