#include "alliance/AllianceMessage.h"
#include "alliance/AllianceSeason.h"
#include "alliance/UnsentResults.h"
#include "alliance/events/AllianceEventProgressionData.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GachaTypes.h"
#include "core/ItemCategory.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/resources/Settings.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanLocks.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_League.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "player/items/RewardAnalyser.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/PlayerProgressionData.h"
#include "progression/events/EventCommonData.h"
#include "progression/events/EventData.h"
#include "robots/CharacterDetails.h"

using eAllianceActivityCustomMessageState::FIGHT_START, eAllianceActivityCustomMessageState::FIGHT_END,
    eAllianceActivityCustomMessageState::TARGET_BEATEN;

void AllianceEventProgressionData::Load(std::string_view data) {
    PvEProgressionData::Load(data);
    Follow();
    PayAfterRemoval();
}

void AllianceEventProgressionData::FollowMap() {
    const BattleGroupData* group = CurrentBattleGroup();
    DifficultyProgressionData* map = group ? GetDifficultyData(group->m_mapIndex) : nullptr;
    if (!map) return;
    const BattleMap& places = Maps()[std::size_t(group->m_mapIndex)];
    for (int i = 0; i < map->NodesCount() && std::size_t(i) < group->nodes.size(); ++i) {
        const BattleGroupNodeData& shared = group->nodes[std::size_t(i)];
        eStatus& status = map->GetNode(i)->m_status;
        if (shared.IsCaptured()) status = eStatus::COMPLETED;
        else if (!group->IsOpen(places, i)) status = eStatus::LOCKED;
        else if (status != eStatus::ACTIVE) status = eStatus::UNLOCKED;
        double left = places.places[std::size_t(i)].health - shared.TotalScore();
        SetOpponentHealthAfterFight(group->m_mapIndex, i, 0, 0, float(left));
    }
}

// Whether other members have left so little of the opponent's health that a fight would pay only a quarter.
static bool IsNearlyBeaten(const BattleGroupNodeData& opponent, double health) {
    constexpr double Little = 0.1;
    return opponent.TotalScore() > (1 - Little) * health;
}

int AllianceEventProgressionData::NextNode() const {
    const BattleGroupData* group = CurrentBattleGroup();
    if (!group) return m_currentNodeIndex;
    const BattleMap& map = Maps()[std::size_t(group->m_mapIndex)];
    if (group->IsOpen(map, m_currentNodeIndex)) return m_currentNodeIndex;
    std::vector<int> open = map.places[std::size_t(m_currentNodeIndex)].next;
    for (int i = 0; std::size_t(i) < map.places.size(); ++i) open.push_back(i);
    std::erase_if(open, [&](int node) { return !group->IsOpen(map, node); });
    auto next = std::ranges::find_if(open, [&](int node) {
        return !IsNearlyBeaten(group->nodes[std::size_t(node)], map.places[std::size_t(node)].health);
    });
    return next != open.end() ? *next : open.empty() ? m_currentNodeIndex : open.front();
}

void AllianceEventProgressionData::BeginMap() {
    m_currentDifficultyIndex = CurrentBattleGroup()->m_mapIndex;
    m_currentNodeIndex = 0;
    GetDifficultyData()->ResetDifficultyProgression();
    GetDifficultyData()->GetNode(0)->m_status = eStatus::LOCKED;  // the player hasn't paid to enter yet
    FollowMap();
    m_currentNodeIndex = NextNode();
    SaveProgress();
}

void AllianceEventProgressionData::EnterDifficulty(int difficulty) {
    if (!HasSets()) {
        PvEProgressionData::EnterDifficulty(difficulty);
        return FollowTargets();
    }
    const BattleGroupData* group = CurrentBattleGroup();
    if (!group || group->m_mapIndex != difficulty) return;
    if (m_currentDifficultyIndex != difficulty) return BeginMap();
    m_currentNodeIndex = NextNode();
}

void AllianceEventProgressionData::ResetProgression() {
    if (!HasSets()) PvEProgressionData::ResetProgression();
}

MapProgress::Streaks AllianceEventProgressionData::GetStreaks() {
    const PlayerProgressionData* player = PlayerProgressionData::Instance;
    if (!player) return PvEProgressionData::GetStreaks();
    EventCommonData& all = *player->m_allianceEventCommonData;
    return {all.m_pveEventWinStreak, all.m_pveEventHighestWinStreak, all.m_pveEventLosingStreak,
            all.m_pveEventHighestLosingStreak};
}

float AllianceEventProgressionData::CalculateOpponentMultiplier(int difficulty) const {
    return PlayerProgressionData::Instance ? AllianceSeason::CalculateOpponentMultiplier(difficulty) : 1;
}

std::int64_t AllianceEventProgressionData::TimeRemaining() const {
    const EventSetData* set = ActiveEventSet();
    return set ? set->TimeRemaining() : PvEProgressionData::TimeRemaining();
}

// Fields for news about a fight: the place, the time now, and the latest end of the fight.
static std::vector<std::string> PlaceOf(int node, std::int64_t seconds = 0) {
    std::int64_t now = GameClock::Seconds();
    return {std::to_string(node), NumberText(now), NumberText(now + seconds)};
}

const BattleGroupNodeData* AllianceEventProgressionData::GetNodeData(int node) const {
    if (!HasSets())
        return IsTarget(node) && std::size_t(node) < targets_.size() ? &targets_[std::size_t(node)] : nullptr;
    const BattleGroupData* group = CurrentBattleGroup();
    return group && node >= 0 && std::size_t(node) < group->nodes.size() ? &group->nodes[std::size_t(node)] : nullptr;
}

std::string AllianceEventProgressionData::OtherAt(int node) const {
    const BattleGroupNodeData* place = GetNodeData(node);
    bool isOther = place && place->IsFought() && !QV_SignedIn::IsMatched(place->activeUserName, QV_SignedIn::userName);
    return isOther ? place->activeUserName : "";
}

// Tells the other members who has taken this opponent's place, and until when at most.
static Callback<const QV_Clan&, TextMap&> Enter(const std::string& who, const std::string& key, std::int64_t seconds) {
    return [who, key, until = GameClock::Seconds() + seconds](const QV_Clan& clan, TextMap& data) {
        BattleGroupNodeData now = BattleGroupNodeData::Read(clan.savedData, key);
        if (now.IsCaptured()) return;
        now.activeUserName = who, now.activeUserEndTime = until;
        data[key] = engine::PrintJson(now);
    };
}

// If another member has taken the opponent first, shows this at once, before the alliance's data arrive.
static void NoteHolder(QV_Clan& clan, const std::string& key, std::int64_t seconds) {
    Ptr<QV_ClanLock> lock = clan.locks->GetLock(key);
    if (lock && BattleGroupNodeData::Read(clan.savedData, key).activeUserName != lock->userName())
        Enter(lock->userName(), key, seconds)(clan, clan.savedData);
}

static eNodeRefusal RefusalOf(ClanChange::Outcome outcome) {
    return outcome == ClanChange::Written    ? eNodeRefusal::None
           : outcome == ClanChange::Unneeded ? eNodeRefusal::Closed
           : outcome == ClanChange::Taken    ? eNodeRefusal::Taken
                                             : eNodeRefusal::Failed;
}

void AllianceEventProgressionData::AcquireLockForFight(int node, Callback<eNodeRefusal> done) {
    const BattleGroupData* group = CurrentBattleGroup();
    if (!group || !group->IsOpen(Maps()[std::size_t(group->m_mapIndex)], node)) return done(eNodeRefusal::Closed);
    const int patience = GameVariables::Instance().m_AllianceBGConstants.PrefightLockDurationInSeconds;
    std::string key = EventSets::NodeKey(_eventData.LeagueID(), ActiveEventSet()->id, group->id, node);
    if (key == heldKey_ && *TimeToBegin() > 0) return done(eNodeRefusal::None);
    ReleaseLock();
    ClanChange change;
    change.lock = key;
    change.keys = {key};
    change.seconds = patience;
    change.keeps = true;
    change.change = Enter(Me(), key, patience);
    const std::int64_t until = change.asked + patience;
    change.done = {this, [=, this](ClanChange::Outcome outcome) {
                       if (outcome == ClanChange::Written) heldKey_ = key, heldNode_ = node, heldUntil_ = until;
                       if (outcome == ClanChange::Unneeded) QV_AsyncClanData::ReleaseLock(key);
                       if (Ptr<QV_Clan> clan = OwnClan(); clan && outcome == ClanChange::Taken)
                           NoteHolder(*clan, key, patience);
                       Follow();
                       done(RefusalOf(outcome));
                   }};
    QV_AsyncClanData::Instance->Change(std::move(change));
}

static ClanChange Leave(const std::string& key) {
    return {.lock = key,
            .keys = {key},
            .change =
                [key](const QV_Clan& clan, TextMap& data) {
                    BattleGroupNodeData now = BattleGroupNodeData::Read(clan.savedData, key);
                    if (now.activeUserName.empty()) return;
                    now.activeUserName.clear(), now.activeUserEndTime = 0;
                    data[key] = now.IsUntouched() ? "" : engine::PrintJson(now);
                },
            .yields = true};
}

void AllianceEventProgressionData::ReleaseLock() {
    if (!heldKey_.empty()) QV_AsyncClanData::Instance->Change(Leave(std::exchange(heldKey_, "")));
}

// Releases the places of members whose games were closed during a fight. If a member is still fighting there, the lock
// is refused, and nothing changes.
void AllianceEventProgressionData::FreeDeserted() const {
    const BattleGroupData* group = HasSets() ? CurrentBattleGroup() : nullptr;
    for (std::size_t i = 0; group && i < group->nodes.size(); ++i) {
        std::string key = EventSets::NodeKey(_eventData.LeagueID(), ActiveEventSet()->id, group->id, int(i));
        if (!group->nodes[i].IsFought() || key == heldKey_) continue;
        QV_AsyncClanData::Instance->Change(Leave(key));
    }
}

std::optional<std::int64_t> AllianceEventProgressionData::TimeToBegin() const {
    if (heldKey_.empty()) return {};
    return std::max<std::int64_t>(0, heldUntil_ - GameClock::Seconds());
}

void AllianceEventProgressionData::BeginFight(Callback<eNodeRefusal> done) {
    if (heldKey_.empty()) return done(eNodeRefusal::None);
    std::int64_t seconds = GameVariables::Instance().m_AllianceBGConstants.MaxFightDurationInSeconds + 30;
    auto answer = [=, this](ClanChange::Outcome outcome) {
        eNodeRefusal refusal = RefusalOf(outcome);
        // If the place can't be reserved, for example without a connection, the player may fight all the same.
        if (refusal == eNodeRefusal::Failed) refusal = eNodeRefusal::None;
        if (refusal != eNodeRefusal::None) heldKey_.clear(), Follow();
        else if (const BattleGroupData* group = CurrentBattleGroup())
            PostNewsOfFighter(FIGHT_START, group->id, PlaceOf(heldNode_, seconds));
        done(refusal);
    };
    QV_AsyncClanData::Instance->Change({.lock = heldKey_,
                                        .keys = {heldKey_},
                                        .change = Enter(Me(), heldKey_, seconds),
                                        .done = {this, answer},
                                        .seconds = seconds,
                                        .keeps = true});
}

bool AllianceEventProgressionData::IsTarget(int node) const {
    const EpisodeNode* at = _eventData.m_episodeData->GetNode(m_currentDifficultyIndex, node);
    return !HasSets() && at && at->m_nodeType == eNodeType::ALLIANCE_COOP_NODE;
}

void AllianceEventProgressionData::FollowTargets() {
    Ptr<QV_Clan> clan = OwnClan();
    DifficultyProgressionData* map = GetDifficultyData();
    targets_.clear();
    if (!map || !clan) return;
    targets_.resize(std::size_t(map->NodesCount()));
    for (int i = 0; i < map->NodesCount(); ++i) {
        if (!IsTarget(i)) continue;
        std::string key = EventSets::TargetKey(_eventData.LeagueID(), map->m_id, i, map->m_replayIterationIndex);
        BattleGroupNodeData& target = targets_[std::size_t(i)] = BattleGroupNodeData::Read(clan->savedData, key);
        for (const Blow& blow : blows_)
            if (blow.node == key) target.Merge(blow.result);
        double left = Maps()[std::size_t(map->m_id)].places[std::size_t(i)].health - target.TotalScore();
        SetOpponentHealthAfterFight(map->m_id, i, 0, 0, float(left));
    }
}

// Moves the player past opponents that other members have beaten, and gives the player their rewards. False if the map
// has ended with one of them.
bool AllianceEventProgressionData::PassBeatenTargets() {
    while (IsTarget(m_currentNodeIndex) && GetNodePlayable(m_currentNodeIndex)) {
        const BattleGroupNodeData* target = GetNodeData(m_currentNodeIndex);
        if (!target || !target->IsCaptured()) break;
        const Reward prize(PrizeOf(*GetCurrentNode()->m_nodeFightList.front()));
        int node = m_currentNodeIndex;
        bool goesOn = PvEProgressionData::FinishNode();
        FollowTargets();
        Tell(prize, Localize("k_AE_TARGET_BEATEN"), "k_AE_TARGET_BEATEN_INFO");
        if (!goesOn) return false;
        if (m_currentNodeIndex == node) break;
    }
    return true;
}

void AllianceEventProgressionData::FollowOthers() {
    if (HasSets() || !IsUnderWay()) return;
    FollowTargets();
    const int difficulty = m_currentDifficultyIndex;
    if (!PassBeatenTargets()) AllianceSeason::FinishMap(difficulty);
}

bool AllianceEventProgressionData::FinishNode() {
    if (!HasSets()) {
        EndFight(true);
        const int difficulty = m_currentDifficultyIndex;
        // If the map ends with a fight, it isn't counted here, but together with the fight's points.
        const bool isFight = GetCurrentNode() && GetCurrentNode()->HasFight();
        const bool goesOn = PvEProgressionData::FinishNode() && PassBeatenTargets();
        if (!goesOn && !isFight) AllianceSeason::FinishMap(difficulty);
        return goesOn;
    }
    // Moves on if another member has captured the place, which can happen if the computer slept during the fight.
    if (const BattleGroupNodeData* place = GetNodeData(m_currentNodeIndex); place && place->IsCaptured()) {
        PayNothing();
        m_currentNodeIndex = NextNode();
        return true;
    }
    if (!GetCurrentNode() || !GetNodePlayable(m_currentNodeIndex)) {
        Log::Error("Alliance", "place {} is not open", m_currentNodeIndex);
        return true;
    }
    WinBelt();
    HandleNodeReward();
    EndFight(true);
    TellOfCapture();
    CountTakenMaps();
    return !IsMapTaken();
}

PartTaken AllianceEventProgressionData::PartLeft(const NodeFight& fight) const {
    const BattleGroupData* group = HasSets() ? CurrentBattleGroup() : nullptr;
    const int node = group ? NodeOf(fight) : -1;
    if (node < 0 || std::size_t(node) >= group->nodes.size()) return {};
    return {group->nodes[std::size_t(node)].TotalScore() /
            Maps()[std::size_t(group->m_mapIndex)].places[std::size_t(node)].health};
}

// Names the member who has beaten the map's last opponent, if it wasn't the player.
std::string AllianceEventProgressionData::EndPrizeText() const {
    const BattleGroupNodeData* last = IsTarget(m_currentNodeIndex) ? GetNodeData(m_currentNodeIndex) : nullptr;
    if (!last || !last->IsCaptured() || last->capturedBy == Me()) return PvEProgressionData::EndPrizeText();
    return Localize("k_AE_TARGET_BEATEN_END",
                    MachineSign::NameOf(last->capturedBy, Localize("k_ALLIANCE_FORMER_MEMBER")));
}

bool AllianceEventProgressionData::IsMapTaken() const {
    const BattleGroupData* group = CurrentBattleGroup();
    return group && group->PercentageCompletion >= 100;
}

bool AllianceEventProgressionData::TellOfCapture() const {
    if (!IsMapTaken()) return false;
    const EventSetData& set = *ActiveEventSet();
    const std::string told = "Captured " + QV_SignedIn::OB_ID();  // by id, because a name may change
    if (!HasScoredIn(set) || Settings::GetText(told) == ClaimKey(set.id)) return false;
    Settings::SetText(told, ClaimKey(set.id));
    RepairRobots();
    RewardAnalyser::CachePromise(Localize("k_AE_MAP_CAPTURED"),
                                 Localize("k_AE_MAP_CAPTURED_INFO", _eventData.league->name),
                                 SetRewards::Of(set, *_eventData.m_episodeData).All());
    return true;
}

void AllianceEventProgressionData::ResetWinStreak() {
    PvEProgressionData::ResetWinStreak();
    EndFight(false);
}

// Adds the player's damage to the opponent's record. A member who has done no damage isn't added, because each member
// in the record is shown with a share of at least 1 %.
double AllianceEventProgressionData::Hit(Blow& blow, const BattleGroupNodeData& before, double left) {
    double damage = std::max(0.0, blow.health - before.TotalScore() - left);
    const double* own = before.userContribution.Find(Me());
    if (own || damage > 0) blow.result.userContribution[Me()] = (own ? *own : 0) + damage;
    return damage;
}

AllianceEventProgressionData::Blow AllianceEventProgressionData::TargetBlow() {
    const DifficultyProgressionData& map = *GetDifficultyData();
    Blow blow{EventSets::TargetKey(_eventData.LeagueID(), map.m_id, m_currentNodeIndex, map.m_replayIterationIndex)};
    blow.set = map.m_replayIterationIndex, blow.group = map.m_id;
    blow.health = Maps()[std::size_t(map.m_id)].places[std::size_t(m_currentNodeIndex)].health;
    return blow;
}

AllianceEventProgressionData::Blow AllianceEventProgressionData::GroupBlow(const EventSetData& set, int index) {
    const std::string& league = _eventData.LeagueID();
    const BattleGroupData& group = set.m_BattleGroupList[std::size_t(index)];
    Blow blow{EventSets::NodeKey(league, set.id, index, m_currentNodeIndex),
              EventSets::StatsKey(league, set.id, index, Me()),
              {},
              group.userStatsData.at(Me()),
              set.id,
              index,
              m_currentNodeIndex};
    blow.health = Maps()[std::size_t(group.m_mapIndex)].places[std::size_t(m_currentNodeIndex)].health;
    return blow;
}

void AllianceEventProgressionData::SaveDamageDuringFight(double left) {
    const EventSetData* set = HasSets() ? PlayedSet() : nullptr;
    const int index = set && !set->IsOver() ? set->GroupOf(Me()) : -1;
    const BattleGroupNodeData* before = GetNodeData(m_currentNodeIndex);
    if (!before || before->IsCaptured() || (HasSets() && index < 0)) return;
    Blow blow = HasSets() ? GroupBlow(*set, index) : TargetBlow();
    const double damage = Hit(blow, *before, left);
    if (damage <= 0) return;
    if (HasSets()) blow.own.Points += PointsFor(*set, index, damage);
    std::vector<Blow> all = blows_;
    all.push_back(std::move(blow));
    UnsentResults::Keep(UnsentResults::Key(clanId_, _eventData.LeagueID()), all);
}

double AllianceEventProgressionData::HealthLeft(bool isWon) {
    return isWon ? 0 : GetOpponentHealth(m_currentNodeIndex, 0, 0);
}

double AllianceEventProgressionData::PointsFor(const EventSetData& set, int group, double damage) const {
    const BattleMap& map = Maps()[std::size_t(set.m_BattleGroupList[std::size_t(group)].m_mapIndex)];
    return EventSetScoring::GetPoints(set.Scoring.GetDifficultyMultiplier(map.baseDifficulty), damage);
}

void AllianceEventProgressionData::EndFight(bool isWon) {
    if (HasSets()) return EndGroupFight(isWon);
    const BattleGroupNodeData* before = GetNodeData(m_currentNodeIndex);
    if (!before || before->IsCaptured()) return;
    Blow blow = TargetBlow();
    const double health = blow.health, damage = Hit(blow, *before, HealthLeft(isWon));
    if (isWon) blow.result.capturedBy = Me();
    blows_.push_back(std::move(blow));
    KeepBlows();
    if (!isWon && damage > 0 && OwnClan()) PayForTarget(damage / health);
    Follow();
}

// An opponent of the whole alliance is meant for many fights. So the damage of a lost fight is rewarded, too.
void AllianceEventProgressionData::PayForTarget(double share) const {
    AllianceSeason::AddDamage(MapPosition::Current().m_AllianceEvent, share);
    constexpr double ShardsForAll = 1000;
    Reward reward(
        {{eItemCategory::GACHA_SHARDS, Number(GachaType::ALLIANCE_SHARDS), -1, int(std::ceil(share * ShardsForAll))}});
    Give(reward);
    Tell(reward, Localize("k_AE_TARGET_HURT"), "k_AE_TARGET_HURT_INFO");
}

static std::vector<MemberRobot> TeamNow() {
    std::vector<MemberRobot> robots;
    if (!PlayerData::Instance) return robots;
    for (auto& robot : PlayerData::Instance->m_teamSystem->GetTeam(eGameMode::ALLIANCE_EVENT)->GetCharacters())
        if (robot) robots.push_back({robot->Info(), robot->HealthFactor(eGameMode::ALLIANCE_EVENT)});
    return robots;
}

// Damage to the opponent gives points. A fight that goes on after the end of the set still counts, for as long as a
// fight may last. Later, as when the computer has slept, only a victory counts, and only for the player's reward.
void AllianceEventProgressionData::EndGroupFight(bool isWon) {
    const EventSetData* set = PlayedSet();
    if (set && set->IsOver()) return isWon ? ClaimReward(*set) : void();
    int index = set ? set->GroupOf(Me()) : -1;
    if (index < 0) return;
    const BattleGroupNodeData& place =
        set->m_BattleGroupList[std::size_t(index)].nodes[std::size_t(m_currentNodeIndex)];
    Blow blow = GroupBlow(*set, index);
    const double before = place.TotalScore(), damage = Hit(blow, place, HealthLeft(isWon));
    if (isWon) blow.result.capturedBy = Me();
    if (const PartTaken part{before / blow.health, (before + damage) / blow.health}; !isWon) {
        PayForDamage(part);
        AllianceSeason::AddPart(MapPosition::Current().m_AllianceEvent, part);
    }
    const auto points = PointsFor(*set, index, damage);
    Log::Debug("Alliance", "{} points for the fight", points);
    blow.own.Points += points;
    blow.own.Wins += isWon;
    blow.own.CharacterList = TeamNow();
    std::vector<std::string> told = PlaceOf(m_currentNodeIndex);
    told.push_back(isWon ? "1" : "0");
    PostNewsOfFighter(FIGHT_END, index, told);
    if (blow.own.Points > 0) ClaimReward(*set);
    blows_.push_back(std::move(blow));
    KeepBlows();
    Follow();
    m_currentNodeIndex = NextNode();
}

const UserStats* AllianceEventProgressionData::OwnStats() const {
    const BattleGroupData* group = CurrentBattleGroup();
    return group ? group->userStatsData.Find(Me()) : nullptr;
}

const EventSetItemsUsage::Used* AllianceEventProgressionData::ItemsUsed() const {
    const UserStats* own = OwnStats();
    return own ? &own->ItemsUsed : nullptr;
}
void AllianceEventProgressionData::CountItems(const std::string& key, int count) {
    ChangeOwnStats([&](UserStats& own) { own.ItemsUsed[key] += count, own.CharacterList = TeamNow(); });
}
void AllianceEventProgressionData::TellTeam() {
    ChangeOwnStats([](UserStats& own) { own.CharacterList = TeamNow(); });
}

void AllianceEventProgressionData::ChangeOwnStats(const std::function<void(UserStats&)>& change) {
    const BattleGroupData* group = CurrentBattleGroup();
    if (!group) return;
    int set = ActiveEventSet()->id;
    Blow use{"", EventSets::StatsKey(_eventData.LeagueID(), set, group->id, Me()), {}, *OwnStats(), set, group->id, 0};
    change(use.own);
    blows_.push_back(std::move(use));
    KeepBlows();
    Follow();
}

void AllianceEventProgressionData::KeepBlows() const {
    std::string key = UnsentResults::Key(clanId_, _eventData.LeagueID());
    blows_.empty() ? Settings::Delete(key) : UnsentResults::Keep(key, blows_);
}

// Two members may have beaten the opponent at the same time. Only the one whom the alliance's record names tells the
// others.
void AllianceEventProgressionData::TellOfBeatenOpponent(const Blow& blow) const {
    Ptr<QV_Clan> clan = OwnClan();
    if (HasSets() || !clan || BattleGroupNodeData::Read(clan->savedData, blow.node).capturedBy != Me()) return;
    AllianceMessage{TARGET_BEATEN,
                    _eventData.LeagueID(),
                    {_eventData.league->name, std::to_string(blow.group), std::to_string(blow.set)}}
        .Post();
}

void AllianceEventProgressionData::SendBlow() {
    if (blows_.empty() || isSending_) return;
    isSending_ = true;
    ClanChange change;
    const Blow& first = blows_.front();
    change.lock = first.node.empty() ? first.stats : first.node;
    if (!HasSets()) change.keys = {change.lock};
    change.change = {this, [this, blow = blows_.front()](const QV_Clan& clan, TextMap& data) {
                         EventSets sets = ReadSets(clan);
                         // If the set is closed by now, the result of the fight can't be added any more.
                         if (HasSets() && !Group(sets, blow.set, blow.group)) return;
                         if (!blow.stats.empty()) data[blow.stats] = engine::PrintJson(blow.own);
                         if (blow.node.empty()) return;
                         BattleGroupNodeData now = BattleGroupNodeData::Read(clan.savedData, blow.node);
                         now.Merge(blow.result);
                         // Checks whether the opponent has fallen, because two members may have hit it at the same
                         // time.
                         if (blow.health > 0) now.FallTo(Me(), blow.health);
                         now.activeUserName.clear(), now.activeUserEndTime = 0;
                         data[blow.node] = engine::PrintJson(now);
                         if (!_eventData.league->IsEndless())
                             EventSets::NoteEnd(_eventData.LeagueID(), _eventData.league->endTimeStamp, clan.savedData,
                                                data);
                     }};
    change.done = {this, [this, node = change.lock](ClanChange::Outcome outcome) {
                       isSending_ = false;
                       if (outcome != ClanChange::Written && outcome != ClanChange::Unneeded)
                           return;  // the result is sent again later
                       if (heldKey_ == node) heldKey_.clear();
                       bool isSent = !blows_.empty() && (blows_.front().node == node || blows_.front().stats == node);
                       if (isSent) TellOfBeatenOpponent(blows_.front()), blows_.erase(blows_.begin()), KeepBlows();
                       Follow();
                   }};
    QV_AsyncClanData::Instance->Change(std::move(change));
}
