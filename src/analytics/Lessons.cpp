#include "analytics/Fights.h"
#include "core/ItemCategory.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/TeamSystem.h"
#include "player/TutorialProgressionData.h"
#include "player/items/EconomyEvents.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/UpgradeMaterials.h"
#include "progression/EpisodeNode.h"
#include "progression/MapPosition.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/tutorial/LessonEvents.h"
#include "robots/CharacterDetails.h"
#include "ui/events/PanelMenuSquadInfoEvents.h"
#include "ui/events/PanelMenuStoryEvents.h"
#include "ui/events/TutorialEvents.h"

// Reports about a new player's first hours. All of them are named "FTUE".

namespace QVA {
namespace {

using Step = eTutorial;

void Tell(const std::string& text) { SendText("FTUE", text); }

int NumberOfFight() {
    Step step = TutorialEvents::Tutorial();
    return step == Step::GAMEPLAY_1 ? 1 : step == Step::GAMEPLAY_2 ? 2 : step == Step::GAMEPLAY_3 ? 3 : 0;
}

std::string Shards(int won) {
    const ItemInventory& items = *PlayerData::Instance->m_PlayerInventory->m_ItemsInventory;
    return Bars("STORY", won, items.GetGachaShards(GachaType::STORY_SHARDS));
}

// Reports what the player does in the first fight, if the developers have switched on reports about single steps.
void OnFTUE_Intro_Fight1(eTutorialControlState state) {
    using enum eTutorialControlState;
    if (BlockGameQVA) return;
    if (state == BLOCKBUTTON) Tell("Intro_Fight1;Tap_Hold_Left");
    else if (state == SPBUTTON1_PLAY || state == SPBUTTON3_PLAY) Tell("Intro_Fight1;Use_SP");
    else if (state == LPBUTTON) Tell("Intro_Fight1;Tap_Right1");
    else if (state == HPBUTTON) Tell("Intro_Fight1;Swipe_Right2");
}

void SendPrize(const Places& places) {
    std::int64_t gold = Before().gold, cash = Before().cash;
    bool isPaid = false;
    for (const RewardItem& item : Before().certain) {
        if (!item.IsMoney()) continue;
        Money sum = Source(eCurrency(item.m_subType1), item.m_quantity);
        if (item.IsMoney(eCurrency::Gold)) sum.balance = gold += item.m_quantity;
        if (item.IsMoney(eCurrency::Cash)) sum.balance = cash += item.m_quantity;
        Send("FTUE", places, sum);
        isPaid = true;
    }
    if (!isPaid) Send("FTUE", places);
}

void On_FTUE_Intro_Fight_Complete(int fight) {
    Robots mine = MyTeam(), others;
    for (const auto& robot : PlayerData::Instance->m_teamSystem->m_storyModeTeam.GetCharacterListForTeam())
        if (!mine.empty() && robot && robot->m_eNames != mine[0]->m_eNames) others.push_back(robot);
    std::string number = std::to_string(fight);
    Places places{{0, "Intro_Fight" + number + "_Complete"},
                  {1, "Complete" + number},
                  {2, GetCharacterInfo1(At(mine, 0))},
                  {3, GetCharacterInfo1(At(TheirTeam(), 0))},
                  {4, fight > 1 ? GetCharacterInfo1(At(others, 0)) : ""},
                  {6, GetXPStatus(LastXpOf(Before().certain))},
                  {fight == 3 ? 8 : 9, Shards(Before().shards)}};
    SendPrize(places);
    Tell(fmt::format("Intro_Fight{0}_Reward;Fight{0}_Reward_Collect;{1}", fight,
                     GetParamList_RewardAll_FTUE(Before().certain)));
}

void On_FTUE_Lootcase_Open(const GachaItem& item, int number) {
    auto robot =
        PlayerData::Instance->GetOwnedCharacterDetails(eCharacterNames(item.m_subType1), eRarity(item.m_subType2));
    if (!item.IsRobot() || !robot) return Tell("");
    std::string info = GetCharacterInfo(robot.Get());
    Send("FTUE", {{0, fmt::format("Lootcase_Open{}", number)},
                  {1, fmt::format("Lootcase_Type{}", number)},
                  {2, fmt::format("Lootcase_FTUE{}", number)},
                  {3, item.m_ItemCategory},
                  {4, info},
                  {5, 1},
                  {6, "Unowned"},
                  {8, GetXPLevel()}});
    Tell(fmt::format("Loot_Reward{0};Character_Added{0};{1}", number, info));
}

std::string UnitOf(const LevelUpMaterial& material) { return Bars(material.m_color, material.m_tier, 1); }

void On_FTUE_Upgrade_LevelUp(const CharacterDetails& robot, const EconomyEvents::Upgrade& upgrade) {
    Robots others;
    for (const auto& other : PlayerData::Instance->GetOwnedCharacters())
        if (other->m_character && other->m_character->m_eNames != robot.m_eNames) others.push_back(other->m_character);
    std::string material = upgrade.first ? UnitOf(*upgrade.first) : "";
    Send("FTUE",
         {{0, "Robots_Upgrade"},
          {1, "Level_Up"},
          {2, material},
          {3, GetCharacterInfo1(&robot)},
          {4, GetCharacterInfo1(At(others, 0))}},
         Sink(eCurrency::Cash, upgrade.cost));
}

void OnFirstEnd(MapEnd end, const Rewards& rewards) {
    std::string what = end == MapEnd::Season ? "Season1" : "Episode1";
    SendForMoney("FTUE", {{0, what + "_Complete"}, {1, what + "_Complete"}}, rewards, Purses::All);
    std::string list = GetParamList_RewardAll_FTUE(rewards);
    std::string head = end == MapEnd::Season ? "Season1_Complete_Rewards" : "Episode1_Reward";
    if (!list.empty()) Tell(head + ";" + what + "_Reward_Collect;" + list);
}

// The player is on the way to the tour's first fight, or in it.
bool isInFirstFight = false;

// True until the player makes progress in the first episode of the first tour.
bool IsTourNew() {
    const auto* episode =
        StoryModeProgressionData::Of(0) ? StoryModeProgressionData::Of(0)->GetEpisodeData(0, 0) : nullptr;
    return episode && episode->GetProgressTotal() == 0;
}
bool IsAtFirstFight() {
    const StoryPlace place = StoryPlace::Now();
    return StoryModeManager::Instance().m_storyIndex == 0 && IsTourNew() && place.season == 0 && place.episode == 0 &&
           place.node == 0;
}

Places TourStep(const char* step) {
    const Team* team = PlayerData::Instance->CurrentTeam();
    auto robot = [&](std::size_t i) -> std::string {
        if (!team || i >= team->m_characterSlots.size()) return "NA";
        return GetCharacterInfo1(team->m_characterSlots[i].GetCharacter().Get());
    };
    return Places({{0, step}, {2, robot(0)}, {3, robot(1)}}, Places::Record);
}
void TellTourStep(const char* step, int place, const std::string& value) {
    if (isInFirstFight) Send("FTUE", TourStep(step).Set(place, value));
}

void TellLook(int story, const char* step) {
    if (story == 0 && IsTourNew()) Send("FTUE", Places({{0, step}, {8, GetXPLevel()}}, Places::Record));
}

// `seconds`: how long the player has read the explanation of robot classes.
void On_FTUE_Extn_ClassBonus_PopUp(double seconds) {
    Send("FTUE", TourStep("Class_Bonus_Pop_Up").Set(6, float(seconds)).Set(8, GetXPLevel()));
}

Places TourFight(const char* step, std::string (*info)(Robot), int count = Places::Record) {
    Team* team = PlayerData::Instance->CurrentTeam();
    Robots squad = team ? team->GetCharacterListForTeam() : MyTeam();
    auto robot = [info](const Robots& from, std::size_t i) { return At(from, i) ? info(At(from, i)) : "NA"; };
    return Places({{0, step}, {2, robot(squad, 0)}, {3, robot(TheirTeam(), 0)}, {4, robot(squad, 1)}}, count);
}

const Topic lessons([] {
    When(LessonEvents::OnMoveDone, OnFTUE_Intro_Fight1);
    When(LessonEvents::OnLessonBegins, [](Step step) {
        if (step == Step::LOOT_1 && PlayerData::Instance->m_ownedCharacters.empty())
            Tell("Episode2_Available;Episode2_Available");
    });
    When(LessonEvents::OnRobotsShown, [] { Tell("Robots;View & Upgrade;"); });
    When(LessonEvents::OnCaseWaits, [](GachaType type) {
        const int number = type == GachaType::FTUE1 ? 1 : 2;
        Tell(fmt::format("Loot{0};Drag_Lootcase{0}", number));
    });
    static double readsSince = 0;
    engine::OnReset([] { readsSince = 0, isInFirstFight = false; });
    When(LessonEvents::OnFightWaits, [](Step step) {
        if (step == Step::STORY_1) Tell("Intro_Fight2;Fight2_Node_Select");
        if (step == Step::STORY_2) Tell("Intro_Fight3;Fight3_Node_Select");
        if (step == Step::STORY_3) readsSince = engine::Time::Unscaled();
    });
    When(LessonEvents::OnLessonEnds, [](Step) {
        if (const double since = std::exchange(readsSince, 0); since > 0)
            On_FTUE_Extn_ClassBonus_PopUp(engine::Time::Unscaled() - since);
    });
    When(LessonEvents::OnMaterialChosen, [](const LevelUpMaterial& material) {
        if (TutorialEvents::Tutorial() == Step::UPGRADE_1)
            Tell("Robots_Upgrade;Use_Protein_Shakes;" + UnitOf(material));
    });
    When(PanelMenuSquadInfoEvents::OnRobotShown, [](const CharacterDetails& robot) {
        if (TutorialEvents::Tutorial() == Step::UPGRADE_1)
            Tell("Robots_Upgrade;Tap_Wrestler_Upgrade;" + robot.GetNameDisplay());
    });
    When(MapEvents::OnEndReached, [](MapProgress& progress, MapEnd end, const Rewards& rewards) {
        if (progress.Mode() != eGameMode::STORY_MODE || StoryModeManager::Instance().IsExtendedStory()) return;
        StoryPlace place = StoryPlace::Now();
        if (place.season == 0 && (end == MapEnd::Season || place.episode == 0))
            AfterFight([end, rewards] { OnFirstEnd(end, rewards); });
    });
    When(PanelMenuStoryEvents::OnStoryShown, [](int story) { TellLook(story, "Begin_Tour_1"); });
    When(MapEvents::OnStoryChosen, [](const StoryModeProgressionData& story) {
        if (story.m_currentSeasonIndex == 0) TellLook(StoryModeManager::Instance().m_storyIndex, "Begin_Chapter_1");
    });
    When(MapEvents::OnPrizesShown, [](int story, int season, int episode) {
        if (season < 0) TellLook(story, "Tour_1_Rewards");
        else if (season == 0 && episode == 0) TellLook(story, "Episode_1_Reward");
    });
});

}  // namespace

void TellLessonFightStart() {
    if (int fight = NumberOfFight(); fight > 1) Tell(fmt::format("Intro_Fight{0};Fight{0}_Start", fight));
}
void TellLessonFightEnd(const FightResult& result) {
    if (int fight = NumberOfFight(); fight > 0 && result.won) On_FTUE_Intro_Fight_Complete(fight);
}

void TellLessonCase(const GachaItem& item, GachaType type) {
    if (type == GachaType::FTUE1) On_FTUE_Lootcase_Open(item, 1);
    if (type == GachaType::FTUE2) On_FTUE_Lootcase_Open(item, 2);
}
void TellLessonUpgrade(const CharacterDetails& robot, const EconomyEvents::Upgrade& upgrade) {
    if (TutorialEvents::Tutorial() == Step::UPGRADE_1) On_FTUE_Upgrade_LevelUp(robot, upgrade);
}

void TellFirstTourBegin() { TellTourStep("Begin_Episode_1", 6, GetXPStatus()); }
void TellFirstTourNode() {
    isInFirstFight = IsAtFirstFight();
    TellTourStep("Select_Node_1", 8, GetXPLevel());
}
void TellFirstTourFightStart() {
    if (isInFirstFight) Send("FTUE", TourFight("Intro_Fight4_Begin", GetCharacterInfo1).Set(8, GetXPLevel()));
}

void TellFirstTourFightEnd(const FightResult& result) {
    if (!std::exchange(isInFirstFight, false)) return;
    if (result.quit) return Send("FTUE", TourFight("Intro_Fight4_Quit", GetCharacterInfo).Set(8, GetXPLevel()));
    Places places = TourFight("Intro_Fight4_Complete", GetCharacterInfo1, 11);
    places.Set(6, GetXPStatus(result.won ? FightXp() : 0)).Set(9, Shards(result.won ? Before().shards : 0));
    SendFightEnd("FTUE", places, result.won);
}

}  // namespace QVA
