#include "alliance/war/WarMapData.h"

#include <algorithm>

#include "alliance/war/AllianceSquadData.h"
#include "alliance/war/AllianceWarManager.h"
#include "config/Localization.h"
#include "core/MatchTypes.h"
#include "engine/base/Json.h"
#include "engine/base/Sort.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_League.h"
#include "player/QuestCallbackManager.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeLists.h"
#include "progression/PlayerProgressionData.h"
#include "progression/events/EventChance.h"
#include "progression/events/EventCommonData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventMap.h"
#include "progression/events/ModeData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

void WarPlace::Merge(const WarPlace& other) {
    if (!IsTaken()) CapturedBy = other.CapturedBy, Attempts = std::max(Attempts, other.Attempts);
    if (other.Health >= 0) Health = Health < 0 ? other.Health : std::min(Health, other.Health);
}

static float RatingOfRobot(const Ptr<OpponentData>& robot) { return robot ? robot->MakeDetails()->m_CharRating : 0; }

// Takes the map's own robots, and sorts them from the weakest on. Nodes with a robot become single fights, because the
// members share the health of one opponent there.
static std::vector<Ptr<OpponentData>> TakeOwnRobots(EpisodeDifficulty& map) {
    std::vector<Ptr<OpponentData>> robots, house;
    for (auto& node : map.Nodes)
        if (auto robot = node->GetOpponent(0, 0)) robots.push_back(robot);
    StableSort(robots, {}, RatingOfRobot);
    for (auto next = robots.begin(); auto& node : map.Nodes) {
        const bool isHeld = bool(node->GetOpponent(0, 0));
        if (isHeld || node->HasFight()) node->m_nodeType = isHeld ? eNodeType::FIGHT_REWARD : eNodeType::EMPTY_NODE;
        house.push_back(isHeld ? *next++ : Ptr<OpponentData>());
    }
    return house;
}

void WarMapData::Initialize(const EventData& event) {
    Clear();
    EventChance chance(event.league);
    episodeData = ReadMapOf(event);
    if (!episodeData || !episodeData->IsDifficultyValid(0)) return void(episodeData.Reset());
    title_ = event.league ? event.league->name : "";
    ownRobots_ = TakeOwnRobots(episodeData->GetDifficulty(0));
    m_episodeProgressionData.m_status = eStatus::ACTIVE;
    EventChance ofPrizes(event.league);
    // Fights give the same rewards as in live events.
    m_episodeProgressionData.InitFromSO(*episodeData, eGameMode::PVE_EVENT);
    GetDifficultyData()->GetNode(0)->m_status = eStatus::LOCKED;  // the player hasn't paid to enter yet
    Places.resize(ownRobots_.size()), guards_.resize(ownRobots_.size());
    PlaceDefenders({});
}

void WarMapData::FollowLevel() {
    if (!episodeData) return;
    EventChance chance(AllianceWarManager::Instance->CurrentEventData()->league);
    EpisodeProgressionData::FollowLevel(*episodeData, eGameMode::PVE_EVENT);
}

void WarMapData::Clear() {
    episodeData.Reset();
    m_episodeProgressionData = {};
    Places.clear(), ownRobots_.clear(), guards_.clear();
    m_currentNodeIndex = 0;
    isCounted_ = isFought_ = hasWonTooLate_ = false;
}

std::string WarMapData::Title() const { return title_; }

const EntryEligibilty* WarMapData::EntryRules() const {
    const Ptr<EventData>& war = AllianceWarManager::Instance->CurrentEventData();
    return war && mode_ == eGameMode::ALLIANCE_WAR ? EntryEligibilty::Of(war->modeData.Get()) : nullptr;
}

DifficultyProgressionData* WarMapData::GetDifficultyData(int difficulty) {
    return m_episodeProgressionData.GetDifficulty(difficulty);
}

// Whether only the robot's rating is known. Then it gets the lowest rarity that reaches this rating.
static bool IsEstimated(const CharacterDataSummary& robot) {
    return robot.m_rank == 0 && robot.m_level == 0 && robot.m_classBonusMultiplier == 0;
}

Ptr<CharacterDetails> WarMapData::Known(const CharacterDataSummary& robot) {
    Ptr<CharacterDetails> best;
    for (int rarity = Number(robot.m_eRarityType); rarity <= Number(eRarity::STAR_6); ++rarity) {
        auto known = CharMasterCollection::Instance().GetCharacter(robot.m_eName, eRarity(rarity));
        if (!known) continue;
        best = known;
        if (!IsEstimated(robot) || known->m_MaxCharRating >= robot.m_rating) break;
    }
    return best;
}

// Turns a member's robot into an opponent. Its AI is as good as that of the map's own robot whose place it takes.
static Ptr<OpponentData> Guard(DefendingCharacterData robot, float strength, const OpponentData& house) {
    robot.m_eRarityType = WarMapData::Known(robot)->m_characterRarity;
    auto guard = Make<OpponentData>(robot, true, eAiBalanceInfo::NONE, house.m_aiDifficulty);
    if (IsEstimated(robot)) guard->MatchRating(robot.m_rating);
    guard->m_statMultiplier *= strength;
    return guard;
}

const ActiveMemberInfo* WarMapData::DefenderOf(int node, const std::vector<ActiveMemberInfo>& members) {
    for (const ActiveMemberInfo& member : members)
        if (std::ranges::count(member.m_ListOfDefendingCharacters, node, &DefendingCharacterData::m_NodeID))
            return &member;
    return nullptr;
}

static const DefendingCharacterData* DefenderAt(int node, const std::vector<ActiveMemberInfo>& members) {
    const ActiveMemberInfo* owner = WarMapData::DefenderOf(node, members);
    return owner ? &*std::ranges::find(owner->m_ListOfDefendingCharacters, node, &DefendingCharacterData::m_NodeID)
                 : nullptr;
}

std::vector<float> WarMapData::OwnRobotRatings() const {
    std::vector<float> ratings;
    std::ranges::transform(ownRobots_, std::back_inserter(ratings), RatingOfRobot);
    return ratings;
}

// A robot that stays on its place keeps its damage, and a fight against it goes on.
void WarMapData::PlaceDefenders(const std::vector<ActiveMemberInfo>& members) {
    int last = int(ownRobots_.size()) - 1;
    for (int i = 0; i <= last; ++i) {
        if (!ownRobots_[std::size_t(i)]) continue;
        const DefendingCharacterData* defender = DefenderAt(i, members);
        if (defender && !Known(*defender)) defender = nullptr;
        float strength =
            i == last && defender ? AllianceSquadData::Strength(AllianceSquadData::Captain(members, i)) : 1;
        std::string who = defender ? fmt::format("{} {}", engine::PrintJson(*defender), strength) : "house";
        if (std::exchange(guards_[std::size_t(i)], who) == who) continue;
        const EpisodeNode& node = *episodeData->GetNode(0, i);
        const Ptr<OpponentData>& house = ownRobots_[std::size_t(i)];
        node.m_nodeFightList[0]->m_opponentList = {defender ? Guard(*defender, strength, *house) : house};
        GetDifficultyData()->GetNode(i)->CalculateOpponentStats(node, 1);
    }
    if (episodeData) OpenPlaces();
}

// Places without an opponent count, too, because there is nothing to take.
int WarMapData::CountTaken() const {
    int count = 0;
    for (std::size_t i = 0; i < Places.size(); ++i) count += Places[i].IsTaken() || !ownRobots_[i];
    return count;
}

void WarMapData::MergePlaces(const std::vector<WarPlace>& places) {
    for (std::size_t i = 0; i < std::min(Places.size(), places.size()); ++i) {
        Places[i].Merge(places[i]);
        if (places[i].IsTaken()) Places[i].CapturedBy = places[i].CapturedBy;  // the member may have a new name
    }
    if (episodeData) OpenPlaces();
}

void WarMapData::OpenPlaces() {
    auto isPassed = [this](int place) {
        return IsTaken(place) ||
               (!ownRobots_[std::size_t(place)] && GetDifficultyData()->GetNode(place)->m_status == eStatus::COMPLETED);
    };
    for (int i = 0; i < int(Places.size()); ++i) {
        std::vector<int> before = episodeData->GetNode(0, i)->m_parentID;
        if (!episodeData->m_IsBranchNode && i > 0) before = {i - 1};
        const WarPlace& place = Places[std::size_t(i)];
        NodeProgressionData& node = *GetDifficultyData()->GetNode(i);
        const bool isOpen = before.empty() || std::ranges::any_of(before, isPassed);
        if (place.IsTaken() || (isOpen && !ownRobots_[std::size_t(i)])) node.m_status = eStatus::COMPLETED;
        else if (!isOpen) node.m_status = eStatus::LOCKED;
        else if (node.m_status != eStatus::ACTIVE) node.m_status = eStatus::UNLOCKED;
        if (place.Health >= 0) SetOpponentHealthAfterFight(0, i, 0, 0, float(place.Health));
    }
}

void WarMapData::GoToOpenPlace() {
    for (int i = 0; i < int(Places.size()) && !GetNodePlayable(m_currentNodeIndex); ++i)
        if (GetNodePlayable(i)) m_currentNodeIndex = i;
}

MapProgress::Streaks WarMapData::GetStreaks() {
    EventCommonData& all = *PlayerProgressionData::Instance->m_pveCommonData;
    return {all.m_pveEventWinStreak, all.m_pveEventHighestWinStreak, all.m_pveEventLosingStreak,
            all.m_pveEventHighestLosingStreak};
}

void WarMapData::CountAttempt() {
    WarPlace& place = Places.at(std::size_t(m_currentNodeIndex));
    if (!std::exchange(isCounted_, true) && !place.IsTaken()) ++place.Attempts;
}

bool WarMapData::IsOver() const { return mode_ == eGameMode::ALLIANCE_WAR && AllianceWarManager::Instance->HasEnded(); }

void WarMapData::OnFirstBlow() {
    CountAttempt();
    AllianceWarManager::Instance->SaveAttempt(m_currentNodeIndex);
    AllianceWarManager::Instance->SendAttackers();
}

PartTaken WarMapData::PartLeft(const NodeFight& fight) const { return PartLeftAt(NodeOf(fight)); }
PartTaken WarMapData::PartLeftAt(int node) const {
    const double left = node < 0 ? -1 : Places.at(std::size_t(node)).Health;
    return left < 0 ? PartTaken() : PartTaken{1 - left / episodeData->GetNode(0, node)->GetOpponent(0, 0)->m_health};
}

// Wins in a war count for the streak of live events, so a defeat ends that streak.
void WarMapData::ResetWinStreak() {
    MapProgress::ResetWinStreak();
    const int node = m_currentNodeIndex;
    const double left = GetOpponentHealth(node, 0, 0), whole = GetCurrentNode()->GetOpponent(0, 0)->m_health;
    if (!IsTaken(node)) PayForDamage({PartLeftAt(node).before, 1 - left / whole});
    CountAttempt();
    isFought_ = true;
}

static std::vector<int> ClosedFinds(WarMapData& map) {
    std::vector<int> finds;
    for (int i = 0; i < int(map.Places.size()); ++i)
        if (!map.IsNodeBeaten(i) && map.episodeData->GetNode(0, i)->m_nodeType == eNodeType::REWARD_ONLY)
            finds.push_back(i);
    return finds;
}

// Another member may have been faster. Then there is nothing left to win. After the war's end, a win is rewarded as a
// fight, but the place stays as it was.
bool WarMapData::FinishNode() {
    WarPlace& place = Places.at(std::size_t(m_currentNodeIndex));
    if (place.IsTaken()) return PayNothing(), !IsAllTaken();
    HandleNodeReward();
    hasWonTooLate_ = AllianceWarManager::Instance->HasEnded();
    if (hasWonTooLate_) return true;
    CountAttempt();
    place.CapturedBy = QV_SignedIn::userName, place.Health = 0;
    isFought_ = true;
    const std::vector<int> finds = ClosedFinds(*this);
    OpenPlaces();
    for (int node : finds) {  // the player who opens the path gets these rewards
        if (!IsNodeBeaten(node)) continue;
        const Reward& find = episodeData->GetNode(0, node)->m_nodeReward;
        Give(find);
        Tell(find, Localize("k_PATH_REWARD"), "k_UI_NODE_REWARD_INFO");
    }
    if (!IsAllTaken()) return true;
    const EpisodeDifficulty& map = episodeData->GetDifficulty(0);
    // Nobody plays this map a second time, so all rewards are given now.
    for (auto& [reward, title] : {std::pair(&map.m_difficultyReward, "k_WAR_ALL_TAKEN"),
                                  std::pair(&map.m_completionReward, "k_POP_REWARDS_COMPLETION_TITLE")}) {
        Give(*reward);
        Tell(*reward, Localize(title), "k_WAR_ALL_TAKEN_INFO");
    }
    DifficultyProgressionData passed;  // the members have passed every node together
    for (int i = 0; i < int(Places.size()); ++i) passed.UpdateCurrentPath(i);
    HandleRewardBoxRewards(int(Places.size()), passed);
    QuestCallbackManager::Instance().m_onEpisodeComplete(Mode());
    return false;
}

void WarMapData::SaveProgress() {
    isCounted_ = false;
    if (!std::exchange(isFought_, false)) return;
    WarPlace& place = Places.at(std::size_t(m_currentNodeIndex));
    place.Health = GetOpponentHealth(m_currentNodeIndex, 0, 0);
    OpenPlaces();
    AllianceWarManager::Instance->SaveFight(OwnPointsAt(m_currentNodeIndex));
}

int WarMapData::OwnPointsAt(int node) const {
    const WarPlace& place = Places.at(std::size_t(node));
    return place.CapturedBy == QV_SignedIn::userName ? AllianceWarScoreInfo::Instance().PointsFor(place.Attempts) : 0;
}
