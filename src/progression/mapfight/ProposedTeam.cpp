#include "progression/mapfight/ProposedTeam.h"

#include <algorithm>
#include <functional>
#include <ranges>
#include <tuple>

#include "core/PerRun.h"
#include "engine/base/Sort.h"
#include "fight/match/Fight.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "player/items/RewardItem.h"
#include "progression/EntryEligibilty.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/MatchUp.h"
#include "progression/PlayedMap.h"
#include "progression/mapfight/FreeRepair.h"
#include "progression/mapfight/MapPlace.h"
#include "progression/versus/VersusBout.h"
#include "robots/CharacterDetails.h"

void ProposedTeam::Gather(const MapPlace& place) {
    if (place.ProposesTeam() && place.IsFightKnown()) Gather(*place.Progress(), MatchUp(*place.Node(), 0));
}

// Moves the robots that do best against these opponents to the front.
static void PutForward(ProposedTeam::Robots& robots, const MatchUp& match, bool areMended) {
    ProposedTeam::Robots able = robots;
    std::erase_if(able, [&](auto& robot) { return !areMended && VersusBout::IsBadlyHurt(*robot); });
    for (int place : match.DefaultSelection(able)) {
        if (place < 0) continue;
        auto at = std::ranges::find(robots, able[std::size_t(place)]);
        std::rotate(robots.begin(), at, at + 1);
    }
}

static float StrengthTogether(const ProposedTeam::Robots& robots, eGameMode mode) {
    float sum = 0;
    for (auto& robot : robots) sum += StatsOf(*robot, robots, mode).rating;
    return sum;
}

// Whether the present team stays. It must be as large as the new one, stronger together, and include the robots that
// would fight. All its robots must be allowed in the fight, and none badly damaged.
static bool StaysTogether(const ProposedTeam::Robots& present, const ProposedTeam::Robots& best, const MatchUp& match,
                          eGameMode mode) {
    auto isThere = [&](auto& robot) { return std::ranges::count(present, robot) > 0; };
    auto mayStay = [&](auto& robot) { return match.GetEligible(robot) && !VersusBout::IsBadlyHurt(*robot); };
    return present.size() == best.size() && std::ranges::all_of(present, mayStay) &&
           std::ranges::all_of(best | std::views::take(match.PlayerCount()), isThere) &&
           StrengthTogether(present, mode) > StrengthTogether(best, mode);
}

struct LastChange {
    ProposedTeam::Change change;
    SquadInfo lastToJoin;  // a robot that leaves the team and comes back isn't reported as new
};
static PerRun<LastChange> last;
[[maybe_unused]] static const bool forgetsChange = (Fight::OnEnded.Add([](Fight&) { last.change = {}; }), true);

ProposedTeam::Change ProposedTeam::TakeChange() { return std::exchange(last.change, {}); }

static void NoteChange(const ProposedTeam::Robots& before, const ProposedTeam::Robots& now, const MatchUp& match) {
    // Compares by name and rarity, because the proposed team may hold another copy of the same robot.
    auto isIn = [](auto& robots, auto& robot) {
        return std::ranges::any_of(robots, [&](auto& one) { return one->Info() == robot->Info(); });
    };
    Ptr<CharacterDetails> newest;
    for (auto& [key, owned] : PlayerData::Instance->m_ownedCharacters)
        if (isIn(before, owned->m_character) || isIn(now, owned->m_character)) newest = owned->m_character;
    auto goes = std::ranges::find_if(before, [&](auto& robot) {
        return !isIn(now, robot) && match.GetEligible(robot) && !VersusBout::IsBadlyHurt(*robot);
    });
    if (goes == before.end() || isIn(before, newest)) return;
    if (std::exchange(last.lastToJoin, newest->Info()) != newest->Info()) last.change = {newest, *goes};
}

static int PlacesOf(const Team& team, const MapProgress* map) {
    const int open = team.GetUnlockedSlotCount(), most = map ? map->TeamPlaces() : 0;
    return most > 0 ? std::min(open, most) : open;
}

// A team that the player has built stays, as long as one of its robots may fight. Otherwise the best robots are chosen.
void ProposedTeam::Gather(MapProgress& map, const MatchUp& match) {
    Team& team = *PlayerData::Instance->m_teamSystem->GetTeam(map.Mode());
    const EntryEligibilty* rules = map.EntryRules();
    const bool hasPlace = rules && rules->SendHome(team);
    const int places = PlacesOf(team, &map);
    auto mayFight = [&](auto& robot) { return match.GetEligible(robot); };
    const bool isOwn = team.m_id == Team::PlayersChoice && std::ranges::any_of(team.GetCharacters(), mayFight);
    if (isOwn && !hasPlace && team.GetNonEmptySlotCount() <= places) return;
    const Robots chosen = isOwn ? team.GetCharacterListForTeam() : Robots();
    Robots robots = PlayerData::Instance->AllCharacters();
    std::erase_if(robots, [rules](auto& robot) { return rules && !rules->GetEligible(robot); });
    const bool areMended = FreeRepair::IsDue(match);
    StableSort(robots, std::greater(), [&](auto& robot) {
        bool isAsGood = areMended || !VersusBout::IsBadlyHurt(*robot);
        return std::tuple(std::ranges::count(chosen, robot) > 0, mayFight(robot), areMended || robot->IsFit(),
                          robot->m_CharRating * (isAsGood ? 1 : robot->HealthFactor()));
    });
    if (!isOwn) PutForward(robots, match, areMended);
    robots.resize(std::min(robots.size(), std::size_t(places)));
    const Robots before = team.GetCharacterListForTeam();
    if (StaysTogether(before, robots, match, map.Mode())) return;
    NoteChange(before, robots, match);
    std::vector<SquadInfo> infos;
    // Takes the robots in an order that doesn't depend on their damage, so that all pages show the same one.
    for (auto& robot : PlayerData::Instance->AllCharacters())
        if (std::ranges::count(robots, robot)) infos.push_back(robot->Info());
    team.SetCharactersForSlots(map.Mode(), infos, isOwn ? Team::PlayersChoice : "");
}

static ProposedTeam::Robots StrongestFirst() {
    return PlayerData::Instance->GetTopCharacters(int(PlayerData::Instance->AllCharacters().size()));
}

// Null if the team itself has a badly damaged robot, because then there are too few others.
Ptr<CharacterDetails> ProposedTeam::WhoIsMissing(const MatchUp& match, const Robots& present) {
    const Team* team = PlayerData::Instance->CurrentTeam();
    if (!team || team->m_id == Team::PlayersChoice) return nullptr;
    auto isHurt = [](auto& robot) { return robot && VersusBout::IsBadlyHurt(*robot); };
    if (std::ranges::any_of(present, isHurt)) return nullptr;
    Robots strongest = StrongestFirst();
    std::erase_if(strongest, [&](auto& robot) { return !match.GetEligible(robot); });
    strongest.resize(std::min(strongest.size(), std::size_t(PlacesOf(*team, PlayedMap::Progress()))));
    std::erase_if(strongest,
                  [&](auto& robot) { return !VersusBout::IsBadlyHurt(*robot) || std::ranges::count(present, robot); });
    auto hasFought = [](auto& robot) { return std::ranges::count(MapPosition::Current().fighters, robot->Info()) > 0; };
    auto latest = std::ranges::find_if(strongest, hasFought);
    return latest != strongest.end() ? *latest : strongest.empty() ? nullptr : strongest.front();
}
Ptr<CharacterDetails> ProposedTeam::WhoSitsOut(const MatchUp& match, const Robots& team) {
    auto goes = [&](auto& robot) {
        const auto places = match.DefaultSelection(team);
        return std::ranges::any_of(places, [&](int i) { return i >= 0 && team[std::size_t(i)] == robot; });
    };
    Ptr<CharacterDetails> strongest;
    for (auto& robot : team) {
        if (!robot || !VersusBout::IsBadlyHurt(*robot) || goes(robot)) continue;
        if (strongest && strongest->m_CharRating >= robot->m_CharRating) continue;
        FreeRepair::Healths whole{{robot, robot->FullHealth()}};
        FreeRepair::Exchange(whole);
        if (goes(robot)) strongest = robot;
        FreeRepair::Exchange(whole);
    }
    return strongest;
}
Ptr<CharacterDetails> ProposedTeam::WhoStaysAtHome(const MatchUp& match, const Robots& present) {
    const Team* team = PlayerData::Instance->CurrentTeam();
    auto isIdle = [&](auto& robot) { return robot && !match.GetEligible(robot); };
    if (!team || team->m_id != Team::PlayersChoice || std::ranges::none_of(present, isIdle)) return nullptr;
    Robots strongest = StrongestFirst();
    auto best = std::ranges::find_if(
        strongest, [&](auto& robot) { return match.GetEligible(robot) && !VersusBout::IsBadlyHurt(*robot); });
    return best == strongest.end() || std::ranges::count(present, *best) ? nullptr : *best;
}
Ptr<CharacterDetails> ProposedTeam::WhoIsMissing(const MapPlace& place) {
    return place.HasOwnTeam() && place.IsFightKnown()
               ? WhoIsMissing(MatchUp(*place.Node(), 0), PlayerData::Instance->CurrentTeam()->GetCharacters())
               : nullptr;
}
