#include "analytics/Fights.h"

#include "core/MatchTypes.h"
#include "engine/scene/Loop.h"
#include "fight/events/FightFaultEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/Fight.h"
#include "fight/match/InitBaseGame.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "player/PlayerData.h"
#include "player/items/BeltBonus.h"
#include "player/items/Gacha.h"
#include "player/items/PlayerWallet.h"
#include "progression/EpisodeData.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/PlayedMap.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "progression/versus/VersusBout.h"
#include "robots/CharacterDetails.h"

namespace QVA {
namespace {

FightBefore before;
bool isFighting = false;
std::vector<std::function<void()>> later;

// The mode of the fight. NONE if the player has pressed two buttons at the same time, and so has opened the events page
// while another kind of fight begins.
eGameMode Mode() {
    const MapPosition& place = MapPosition::Current();
    return MapPosition::Mode() == eGameMode::PVE_EVENT && !place.m_PvEEvent ? eGameMode::NONE : MapPosition::Mode();
}

const NodeFight* NodesFight() { return PlayedMap::NodesFight(); }

void ReadBelts() {
    const BeltBonusList& belts = *PlayerData::Instance->m_activeBeltBonusList;
    before.hasBelt = belts.HasValidBelt(Mode());
    before.ofBelt = before.hasBelt ? before.withBelt : Rewards();
}

// If many players fight one opponent together, a win is only rewarded for the damage that this player has done, and a
// belt multiplies the reward.
void KeepPaidPart() {
    const MapProgress* map = PlayedMap::Progress();
    const PartTaken part = map ? map->TakenPart().PaidIfWon() : PartTaken();
    const float byBelt = map ? map->GetActiveBeltMultiplier() : 1;
    before.certain = part.Of(before.certain), before.ofBelt = part.Of(before.ofBelt);
    for (RewardItem& item : before.certain) item.m_quantity = int(float(item.m_quantity) * byBelt);
    for (Rewards* rewards : {&before.certain, &before.ofBelt})
        std::erase_if(*rewards, [](const RewardItem& item) { return item.m_quantity < 1; });
    before.shards = part.Of(before.shards);
}

Robots AsLeft(const ZELTTagTeam* team) {
    Robots robots;
    for (int i = 0; team && i < team->PlayerCount(); ++i) {
        robots.push_back(team->GetPlayerDetails(i)->Copy());
        robots.back()->SetCurrentHealth(team->HealthLeft(i) * robots.back()->FullHealth());
    }
    return robots;
}

void RememberTeams() {
    before.mine = AsLeft(Fight::Current().teams.PlayerTagTeam());
    before.theirs = AsLeft(Fight::Current().teams.OpponentTagTeam());
}

void Remember() {
    const PlayerData& player = *PlayerData::Instance;
    before = {.place = StoryPlace::Now(), .gold = player.m_wallet->Gold(), .cash = player.m_wallet->Cash()};
    if (const NodeFight* fight = NodesFight())
        before.certain = fight->m_reward.CertainItems(), before.withBelt = fight->m_beltBonusReward.CertainItems();
    ReadBelts();
    if (const MapProgress* map = Mode() == eGameMode::PVE_EVENT ? PlayedMap::Progress() : nullptr)
        before.eventNode = map->m_currentNodeIndex, before.eventDifficulty = map->m_currentDifficultyIndex;
    before.harmDone = HarmDone();
    before.avenges = PvPRivalProgressionData::Current().m_activeSessionId;
    if (const MapProgress* map = PlayedMap::Progress()) before.shards = std::max(0, map->ShardsOfWin().m_quantity);
    isFighting = true;
}

void TellStart(bool byItself) {
    if (Mode() == eGameMode::STORY_MODE)
        TellEpisodeBegin(), TellLessonFightStart(), TellStoryFightStart(byItself), TellFirstTourFightStart();
    if (Mode() == eGameMode::PVE_EVENT) TellEventFightStart(byItself);
    if (Mode() == eGameMode::PVP_EVENT) TellVersusFightStart();
    if (Mode() == eGameMode::PVP_RIVAL) TellRivalFightStart();
    if (IsForAlliance(Mode())) TellAllianceFightStart();
}

void TellEnd(const FightResult& result) {
    if (Mode() == eGameMode::STORY_MODE)
        TellLessonFightEnd(result), TellStoryFightEnd(result), TellFirstTourFightEnd(result);
    if (Mode() == eGameMode::PVE_EVENT) TellEventFightEnd(result);
    if (Mode() == eGameMode::PVP_EVENT) TellVersusFightEnd(result);
    if (Mode() == eGameMode::PVP_RIVAL) TellRivalFightEnd(result);
    if (IsForAlliance(Mode())) TellAllianceFightEnd(result);
}

void UpdateMatchCountStats() {
    eVersusMode versus = VersusBout::Current().mode;
    if (Mode() == eGameMode::PVP_RIVAL) ++PvP_Rival_FightCount;
    if (Mode() == eGameMode::PVP_EVENT && versus == eVersusMode::SINGLE) ++PvP_Single_FightCount;
    if (Mode() == eGameMode::PVP_EVENT && versus == eVersusMode::TAG && PlayedEvent()) ++PvP_Tag_FightCount;
}

template <class Text>
std::string OfOpponents(Text text) {
    std::vector<std::string> texts;
    const NodeFight* fight = NodesFight();
    std::size_t count = std::clamp<std::size_t>(TheirTeam().size(), 1, 2);
    for (std::size_t i = 0; fight && i < std::min(count, fight->m_opponentList.size()); ++i)
        texts.push_back(text(*fight->m_opponentList[i]).Text());
    return Join(texts, "|");
}

int AmountOf(eCurrency currency) {
    auto first = [currency](const Rewards& rewards) {
        auto found =
            std::ranges::find_if(rewards, [currency](const RewardItem& item) { return item.IsMoney(currency); });
        return found == rewards.end() ? 0 : found->m_quantity;
    };
    return first(before.certain) + first(before.ofBelt);
}

void OnGameplay_Errors(const std::string& what, const AnimationController* of) {
    if (!of) return SendText("Gameplay_Errors", what);
    const CharacterDetails& robot = *of->CharacterDetailsRef();
    Send("Gameplay_Errors", {{0, what},
                             {1, of->IsUserRobot() ? "Player" : "AI"},
                             {2, "NULL"},
                             {3, Value(robot.m_eNames).Text() + "/" + Value(robot.m_characterRarity).Text()}});
}

void TellWhatWaits() {
    isFighting = false;
    for (auto& tell : std::exchange(later, {})) tell();
}

const Topic fights([] {
    engine::OnReset([] {
        isFighting = false, later.clear();
        PvP_Single_FightCount = PvP_Tag_FightCount = PvP_Rival_FightCount = 0;
    });
    When(InitBaseGame::OnRoundBegins, [](int) { TellStart(false); });
    When(InitBaseGame::OnRoundStarts, TellRoundStart);
    When(InitBaseGame::OnRoundOver, [](eRobotType winner) {
        Remember();
        RememberTeams();
        TellRoundEnd(winner);
    });
    When(FightFaultEvents::OnFault, OnGameplay_Errors);
    When(MapEvents::OnFightBeginsByItself, [] {
        Remember();
        TellStart(true);
    });
    When(
        MapEvents::OnFightEnds,
        [] {
            Remember();  // again, because the player may have paid for something between two rounds
            RememberTeams();
        },
        true);
    When(
        MapEvents::OnFightSettled,
        [](const FightResult& result) {
            ReadBelts();
            if (result.won) KeepPaidPart();
            if (!BlockAllQVA) TellEnd(result);
        },
        true);
    When(
        MapEvents::OnFightSettled,
        [](const FightResult&) {
            UpdateMatchCountStats();
            TellWhatWaits();
        },
        true);
    When(MapEvents::OnFightForgotten, TellWhatWaits, true);
});

}  // namespace

const FightBefore& Before() { return before; }

// During a fight, holds a report back until the fight itself has been reported. The balances are stored with it,
// because one fight may bring money several times.
void AfterFight(std::function<void()> tell) {
    if (!isFighting) return tell();
    later.push_back([tell, gold = Money::BalanceOf(eCurrency::Gold), cash = Money::BalanceOf(eCurrency::Cash)] {
        const Money::AsItWas then(gold, cash);
        tell();
    });
}

std::string OpponentsMinds() {
    return OfOpponents([](const OpponentData& opponent) { return Value(opponent.m_aiBehaviour); });
}
std::string OpponentsSkills() {
    return OfOpponents([](const OpponentData& opponent) { return Value(opponent.m_aiDifficulty); });
}
std::string BeltsHeld() {
    const auto& belts = PlayerData::Instance->m_activeBeltBonusList->m_beltBonusList;
    return Bars(std::ranges::count_if(belts, &BeltBonus::IsActive), BoolEvaluator(before.hasBelt));
}
Rewards FightRewards() {
    Rewards all = before.certain;
    all.insert(all.end(), before.ofBelt.begin(), before.ofBelt.end());
    return all;
}
int FightXp() { return XpOf(FightRewards()); }
std::string MinutesFought() { return NumberText(Fight::Current().m_fightTime / 60); }

void SendFightEnd(std::string_view name, const Places& places, bool won) {
    int gold = won ? AmountOf(eCurrency::Gold) : 0, cash = won ? AmountOf(eCurrency::Cash) : 0;
    if (gold > 0) Send(name, places, {eCurrency::Gold, gold, "Source", before.gold + gold});
    if (cash > 0) Send(name, places, {eCurrency::Cash, cash, "Source", before.cash + cash});
    if (gold < 1 && cash < 1) Send(name, places);
}

}  // namespace QVA
