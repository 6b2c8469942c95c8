#include "progression/events/CooperativeTargets.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <iterator>

#include "config/Localization.h"
#include "core/TextRecord.h"
#include "engine/base/Json.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/RwdData.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventRewards.h"
#include "robots/CharacterDetails.h"

CooperativeTargets::CooperativeTargets(EventData& event, const Json& plan) : event_(event) {
    for (const Json& target : plan.Items())
        targets_.push_back({CoopGroup::TargetId(target, targets_.size()), RwdCondition(target["cond"].Text())});
    auto stands = [](auto& target) { return target.Limit() > 0; };
    for (auto& target : targets_)
        if (!stands(target)) fallen_.push_back(target.id);
    std::erase_if(targets_, std::not_fn(stands));
}
bool CooperativeTargets::IsAchieved(std::string_view id) const {
    const CooperativeTarget* target = GetTarget(id);
    return target ? target->IsAchieved() : std::ranges::count(fallen_, id) > 0;
}

void CooperativeTargets::FindPlaces() {
    const List<RwdData>& prizes = event_.Role(EventBoard::Fight).rewards;
    for (CooperativeTarget& target : targets_) {
        auto own = std::ranges::find(prizes, target.id, &RwdData::coop_id);
        if (own != prizes.end()) target.fightIndex = (*own)->Fight(int(own - prizes.begin()));
    }
}

const CooperativeTarget* CooperativeTargets::GetTarget(std::string_view id) const {
    auto found = std::ranges::find(targets_, id, &CooperativeTarget::id);
    return found == targets_.end() ? nullptr : &*found;
}
const CooperativeTarget* CooperativeTargets::GetTargetByFightIndex(int fightIndex) const {
    auto found = std::ranges::find(targets_, fightIndex, &CooperativeTarget::fightIndex);
    return fightIndex < 0 || found == targets_.end() ? nullptr : &*found;
}
const CooperativeTarget* CooperativeTargets::Played(int fightIndex) {
    const Ptr<EventData>& event = MapPosition::Current().m_PvEEvent;
    bool isTogether = MapPosition::Mode() == eGameMode::PVE_EVENT && event && event->IsCoopBased();
    return isTogether ? event->coopTargets->GetTargetByFightIndex(fightIndex) : nullptr;
}
const CooperativeTarget* CooperativeTargets::CurrentTarget() const {
    // Leaves out shared opponents without a node on the map.
    auto stands = [](auto& target) { return target.fightIndex >= 0 && !target.IsAchieved(); };
    auto found = std::ranges::find_if(targets_, stands);
    return found == targets_.end() ? nullptr : &*found;
}

std::string CooperativeTargets::HowFar() const {
    const PvEProgressionData& way = *event_.m_PvEMode;
    const EpisodeDifficulty& map = event_.m_episodeData->GetDifficulty(way.m_currentDifficultyIndex);
    return Localize("k_COOP_HOW_FAR", map.GetCurrentFightNodeIndex(way.m_currentNodeIndex), map.GetTotalFights());
}
std::string CooperativeTargets::NameOf(const CooperativeTarget& target) const {
    const EpisodeNode* place = event_.m_episodeData ? event_.m_episodeData->GetNode(0, target.fightIndex) : nullptr;
    auto opponent = place ? place->GetOpponent(0, 0) : nullptr;
    return opponent ? opponent->m_characterDetails->GetNameDisplay() : Localize("k_COOP_TARGET", target.id);
}

const std::string& CooperativeTargets::Me() { return QV_SignedIn::Player()->userName; }

// The claim to the opponent's reward is saved under this key until the opponent has fallen.
std::string CooperativeTargets::ClaimKey(const CooperativeTarget& target) const {
    return event_.LeagueID() + ":target:" + target.id;
}

void CooperativeTargets::UpdateScore(int fightIndex, double damage) {
    for (CooperativeTarget& target : targets_) {
        if (target.fightIndex != fightIndex) continue;
        // Other players may have beaten the opponent during this fight. If the player had fought it before, the reward
        // has been given meanwhile.
        bool isPaid =
            target.IsAchieved() && target.yourScore > 0 && !event_.CurrentRewards->HasReward(ClaimKey(target));
        target.yourScore += std::max(1.0, std::ceil(damage));
        target.group.Strike(Me(), target.yourScore, target.Limit());
        if (!isPaid) event_.CurrentRewards->Add({ClaimKey(target), event_.LeagueID(), 0, target.id});
    }
}

void CooperativeTargets::Settle() {
    if (std::ranges::any_of(targets_, [this](auto& one) { return event_.CurrentRewards->HasReward(ClaimKey(one)); }))
        Refresh();
}

void CooperativeTargets::Refresh() {
    if (!QV_SignedIn::isPlayerValid()) return;
    if (isAsking_) return void(hasNews_ = true);
    isAsking_ = true;
    PlayTogether call{event_.LeagueID(), QV_SignedIn::Me()};
    if (event_.m_PvEMode) call.fight = event_.m_PvEMode->m_currentNodeIndex;
    for (const CooperativeTarget& target : targets_)
        if (target.yourScore > 0) call.damage[target.id] = target.yourScore;
    AskService(call, {this, [this](auto& now) {
                          isAsking_ = false;
                          if (now) Follow(*now);
                          // The service refuses players who have no group yet. This counts as an answer: nobody has hit
                          // their opponents.
                          else if (now.IsRefused()) isKnown_ = true;
                          if (std::exchange(hasNews_, false)) Refresh();
                      }});
}

// The player may have fought on since the request, so the player's own damage stays.
void CooperativeTargets::Follow(const CoopGroup& now) {
    isKnown_ = true;
    fights_ = now.fights;
    for (CooperativeTarget& target : targets_) {
        const SharedOpponent* told = now.targets.Find(target.id);
        target.group = told ? *told : SharedOpponent();
        if (target.yourScore > 0) target.group.Strike(Me(), target.yourScore, target.Limit());
        if (target.IsAchieved() && event_.CurrentRewards->ConsumeReward(ClaimKey(target))) Pay(target);
    }
    if (event_.m_PvEMode) event_.m_PvEMode->UpdateSharedHealth();
    OnChanged(event_);
}

// A player who is still at this opponent also gets the reward for winning the fight.
std::vector<RewardItem> CooperativeTargets::PrizeOfFight(const CooperativeTarget& target) const {
    if (!event_.m_PvEMode) return {};
    const PvEProgressionData& map = *event_.m_PvEMode;
    if (!map.IsUnderWay() || map.m_currentNodeIndex != target.fightIndex || !map.GetCurrentNode()->HasFight())
        return {};
    return map.PrizeOf(*map.GetCurrentNode()->m_nodeFightList.front());
}

void CooperativeTargets::Pay(const CooperativeTarget& target) {
    const std::string story = Localize("k_COOP_TARGET_DOWN_INFO", event_.league->name);
    for (auto& prize : event_.Role(EventBoard::Fight).rewards) {
        if (prize->coop_id != target.id) continue;
        std::vector<RewardItem> rewards = prize->rewards;
        std::ranges::copy(PrizeOfFight(target), std::back_inserter(rewards));
        RewardAnalyser::ProcessRewardList(rewards);
        RewardAnalyser::CacheRewards(eGameMode::QUEST, Localize("k_COOP_TARGET_DOWN", NameOf(target)), story, rewards);
    }
    event_.SaveProgress();
    OnTargetDown(event_);
}

std::vector<CoopPlayerStats> CooperativeTargets::GetTotalPlayerList() const {
    std::vector<const SharedOpponent*> opponents;
    for (const CooperativeTarget& target : targets_) opponents.push_back(&target.group);
    std::vector<CoopPlayerStats> players = CoopPlayerStats::Of(opponents);
    for (auto& [name, place] : fights_)
        if (!std::ranges::count(players, name, &CoopPlayerStats::userName)) players.push_back({.userName = name});
    return players;
}

std::vector<std::string> CooperativeTargets::GetPlayersAt(int fightIndex) const {
    std::vector<std::string> players;
    for (auto& [name, place] : fights_)
        if (place == fightIndex && name != Me()) players.push_back(name);
    return players;
}

std::vector<CoopPlayerStats> CooperativeTargets::GetPlayerListAt(int fightIndex) const {
    std::vector<CoopPlayerStats> players = GetTotalPlayerList();
    const std::vector<std::string> here = GetPlayersAt(fightIndex);
    std::erase_if(players, [&](auto& player) { return !std::ranges::count(here, player.userName); });
    return players;
}

struct OwnDamage {
    std::string target;
    double damage = 0;
    FIELDS(target, damage)
};
std::string CooperativeTargets::Pack() const {
    std::vector<OwnDamage> own;
    for (const CooperativeTarget& target : targets_)
        if (target.yourScore > 0) own.push_back({target.id, target.yourScore});
    return TextRecord::PackList(own, ",", ":");
}
void CooperativeTargets::Load(std::string_view text) {
    std::vector<OwnDamage> saved;
    TextRecord::LoadList(text, saved, ",", ":");
    for (const OwnDamage& own : saved)
        for (CooperativeTarget& target : targets_)
            if (target.id == own.target) target.yourScore = std::max(target.yourScore, own.damage);
}
