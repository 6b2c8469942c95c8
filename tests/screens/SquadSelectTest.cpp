#include "core/BoostTypes.h"
#include "progression/mapfight/ProposedTeam.h"
#include "screens/squadselect/PanelMenuSquadSelectEvents.h"

#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "core/MatchTypes.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "fight/match/Fight.h"
#include "fight/match/FightForm.h"
#include "fight/match/FightSetup.h"
#include "fight/menu/MenuManagerEvents.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "hub/GameManager.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/Team.h"
#include "player/TeamSystem.h"
#include "player/items/Boosts.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedItem.h"
#include "player/items/PlayerWallet.h"
#include "player/items/Warehouse.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/MatchUp.h"
#include "progression/NodeFight.h"
#include "progression/RepairKits.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/InMenu.h"
#include "screens/frame/MainButton.h"
#include "screens/frame/UIManager.h"
#include "screens/items/PanelMenuFilterObject.h"
#include "screens/nodemap/MapFight.h"
#include "screens/squad/PanelMenuSquadCardObject.h"
#include "screens/squadselect/PanelMenuSquadSelectObject.h"
#include "screens/squadselect/PanelMenuSquadSelectTeamObject.h"
#include "screens/squadselect/PanelMenuSquadSelectVersusObject.h"
#include "screens/squadselect/TeamRequest.h"
#include "ui/FreePlace.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuSquadInfoEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/PanelTooltipEvents.h"

class SquadSelect : public InMenu {
protected:
    static StoryModeProgressionData& GoToTagFight() {
        auto& story = *StoryModeProgressionData::Current();
        while (MapFight(&story).IsReward() ||
               story.GetCurrentNode()->m_nodeFightList[0]->m_fightType != eFightType::FIGHT_TAG)
            story.HandleStoryModeProgression();
        HearOfLevels();
        return story;
    }
    bool LookElsewhere() {  // opens the objectives and the messages, and returns
        using State = UIManager::MenuState;
        for (State page : {State::OBJECTIVES, State::SOCIAL}) {
            UIManager::OnMenuUITransitionEvent(page);
            engine::RunFrames(90);
            if (ui.Find("PanelMenuSquadSelect")) return false;
            UIManager::OnMenuUITransitionEvent(UIManager::StateMenuPrev());
            if (!ComesIn("PanelMenuSquadSelect")) return false;
        }
        return true;
    }
};
class SquadComparison : public InMenu {
protected:
    ~SquadComparison() override { AllianceBoostBase::InFights = ofAlliance_; }

private:
    AllianceBoostBase::List (*const ofAlliance_)() = AllianceBoostBase::InFights;
};
class WeakTeam : public InMenu {};
class TeamProposal : public InMenu {};
class NewRobot : public InMenu {};
class ManyDefenders : public InMenu {};

TEST_F(SquadSelect, TheSelectedRobotFights) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    auto team = PlayerData::Instance->CurrentTeam()->GetCharacters();
    ASSERT_TRUE(team.size() > 1 && team[0] && team[1]);

    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(ShownWithin("PanelMenuHome", 10)) << "the back key leaves the page";
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    for (int robot : {1, 0}) {
        ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
        PanelMenuSquadSelectEvents::OnSquadSelectEvent(robot);
    }
    ASSERT_TRUE(LookElsewhere());
    ASSERT_TRUE(EnterFight());
    auto fighters = Fight::Current().teams.PlayerTagTeam()->PlayerDetails();
    ASSERT_EQ(fighters.size(), 1u);
    EXPECT_EQ(fighters[0], team[0]);
    EXPECT_TRUE(Fight::Current().setup.isArenaNew) << "no fight has taken place there yet";
}

TEST_F(SquadSelect, ARobotAppearsOnTheStageOnceAndNotAgainAfterABoost) {
    ASSERT_TRUE(Start());
    struct : engine::Tracked {
        std::vector<std::string> seen;
    } stage;
    for (auto* preview : {&MenuManagerEvents::OnUnitPlayerPreviewEvent, &MenuManagerEvents::OnUnitOpponentPreviewEvent})
        preview->Add(&stage, [](auto&, auto, auto shown) { shown(nullptr); });
    MenuManagerEvents::OnStageAnimEvent.Add(&stage, [&](auto& name) { stage.seen.push_back(name); });
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight") && ComesIn("PanelMenuSquadSelect"));
    PlayerInventory::OnBoostsChangedEvent();
    EXPECT_EQ(stage.seen, (std::vector<std::string>{"Entry"}));
    for (int robot : {1, 0}) PanelMenuSquadSelectEvents::OnSquadSelectEvent(robot);
    PlayerInventory::OnBoostsChangedEvent();
    EXPECT_EQ(stage.seen.back(), "PlayerSlideIn");
}

TEST_F(SquadSelect, ArrowKeysLeadFromEachRobotToTheFightButton) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight") && ComesIn("PanelMenuSquadSelect"));
    int robots = 0;
    for (auto* touch : engine::FindAll<engine::UICollider>()) {
        if (!touch->Object().GetInParents<PanelMenuSquadSelectObject>() || !touch->CanTouch()) continue;
        EXPECT_EQ(MainButton::Next(touch, touch->Center(), {0, 1}), MainButton::Find());
        ++robots;
    }
    EXPECT_GT(robots, 1);
}

TEST_F(SquadSelect, TheOpponentStaysDamagedWhileTheTeamIsChanged) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    auto opponent = MapPosition::Current().m_currentFight->GetAllOpponents().at(0);
    opponent->SetCurrentHealth(100);
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_Team"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(ShownWithin("PanelMenuSquadSelect", 10));
    EXPECT_EQ(opponent->CurrentHealth(), 100);
}

TEST_F(SquadSelect, ARobotThatMayNotFightSaysWhy) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    bool isMale = PlayerData::Instance->CurrentTeam()->GetCharacters().at(0)->m_IsMale;
    MapPosition::Current().m_episodeNode->m_entryEligibility.moveGender = {isMale ? eMoveGender::FEMALE_ONLY
                                                                                  : eMoveGender::MALE_ONLY};
    PanelMenuSquadSelectEvents::OnSquadSelectEvent(0);
    std::string why = isMale ? "Female robots only" : "Male robots only";
    EXPECT_TRUE(RunUntil([&] { return ui.Text("PanelNotificationTextObject", "labelText") == why; }, 3));
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent();
    EXPECT_EQ(ui.Text("PanelMenuSquadSelect", "labelFightInvalid"), why) << "no robot of the team may fight";
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_Team") && ComesIn("PanelMenuSquadSelectTeam"));
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(ShownWithin("PanelMenuSquadSelect", 5));
    engine::RunFrames(90);
    UIManager::Instance->OnInput_Back();
    EXPECT_TRUE(ShownWithin("PanelMenuNavigation", 5)) << "the player can leave";
}

TEST_F(SquadSelect, NotificationsWaitUntilThePlayerHasLeftThePage) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ShownWithin("PanelMenuSquadSelect", 10));
    PanelNotificationEvents::AddMessage("news", "The rival has won", 2, 20);
    engine::RunFrames(180);
    EXPECT_EQ(PanelNotificationEvents::GetNotificationsWithTag("news").size(), 1u);
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(ShownWithin("PanelMenuNavigation", 10));
    EXPECT_TRUE(RunUntil([] { return PanelNotificationEvents::GetNotificationsWithTag("news").empty(); }, 10));
}

TEST_F(SquadSelect, PagesOpenedFromItHaveTheirTabs) {
    using State = UIManager::MenuState;
    ASSERT_TRUE(Start());
    auto open = [&] {
        return Press("PanelMenuHome", "OnButton_Fight") && ShownWithin("PanelMenuSquadSelect", 10) &&
               RunUntil([&] { return !ui.Find("PanelMenuNavigation"); }, 2);
    };
    ASSERT_TRUE(open());
    UIManager::OnMenuUITransitionEvent(State::STORE);
    ASSERT_TRUE(ShownWithin("PanelMenuStore", 10) && ShownWithin("PanelMenuNavigation", 2));
    UIManager::OnMenuUITransitionEvent(UIManager::StateMenuPrev());
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_Team"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    UIManager::OnMenuUITransitionEvent(State::LOOT);
    ASSERT_TRUE(ShownWithin("PanelMenuLoot", 10));
    EXPECT_TRUE(ShownWithin("PanelMenuNavigation", 2));
}

TEST_F(SquadSelect, ATeamWithoutAFitRobotIsOfferedRepairs) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    EXPECT_FALSE(ui.Find("PanelPopupRepair"));
    Team& team = *PlayerData::Instance->CurrentTeam();
    for (auto& robot : team.GetCharacterListForTeam()) robot->SetCurrentHealth(0);
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_Team"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(ShownWithin("PanelPopupRepair", 10));
    for (auto& robot : team.GetCharacterListForTeam()) robot->SetCurrentHealth(robot->m_Health);
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Close"));
    EXPECT_FALSE(ShownWithin("PanelNotificationTextObject", 2))
        << "the warning disappears, because the robots were repaired";
}

TEST_F(WeakTeam, IsWarnedOnlyIfThereIsABetterRobot) {
    ASSERT_TRUE(Start());
    auto& story = *StoryModeProgressionData::Current();
    PlayerData& player = *PlayerData::Instance;
    auto robots = player.m_ownedCharacters;
    // Advances the story so far that this team is too weak.
    for (int i = 0; i < 60; ++i) story.HandleStoryModeProgression();
    player.m_ownedCharacters = robots;
    UIManager::Instance->ShowSquadSelectTeam({.mode = eGameMode::STORY_MODE, .episode = story.GetCurrentEpisode()});
    auto isToldToChange = [&] {
        EXPECT_TRUE(ComesIn("PanelMenuSquadSelectTeam") && Press("PanelMenuSquadSelectTeam", "OnButton_SelectTeam"));
        EXPECT_TRUE(ShownWithin("PanelPopupRatingWarning", 5));
        std::string told = ui.Text("PanelPopupRatingWarning", "labelLeft");
        EXPECT_TRUE(PutAway());
        return told == Localize("k_UI_EDIT_TEAM");
    };
    EXPECT_FALSE(isToldToChange());
    player.AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_4, 1);
    EXPECT_TRUE(isToldToChange());
    auto better = player.GetOwnedCharacterDetails(eCharacterNames::Tavro, eRarity::STAR_4);
    player.m_teamSystem->m_pvpRivalDefenseTeam.SetCharacterForSlot(better, 0);
    EXPECT_TRUE(isToldToChange()) << "a robot of the versus defence can fight on maps as well";
}

TEST_F(WeakTeam, TheRatingIncludesRobotsThatMayFightAtAnyNodeOfTheMap) {
    ASSERT_TRUE(Start());
    auto map = StoryModeProgressionData::Current()->GetCurrentEpisode();
    auto& places = map->GetDifficulty(0).Nodes;
    auto shown = [&] {
        UIManager::Instance->ShowSquadSelectTeam({.mode = eGameMode::STORY_MODE, .episode = map});
        EXPECT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
        std::string total = engine::Replace(ui.Text("PanelMenuSquadSelectTeam", "labelRatingTotal"), ",", "");
        UIManager::Instance->OnInput_Back();
        engine::RunFrames(60);
        return float(ParseInt(total));
    };
    const float whole = shown();
    auto team = PlayerData::Instance->m_teamSystem->m_storyModeTeam.GetCharacterListForTeam();
    ASSERT_GT(team.size(), 1u);
    for (auto& place : places) place->m_entryEligibility.characterList = {team[0]->m_eNames};
    EXPECT_EQ(shown(), CharacterDetails::GetTeamRating({team[0]}, team, eGameMode::STORY_MODE));
    auto open = std::ranges::find_if(places, [](auto& place) { return place->HasFight(); });
    (*open)->m_entryEligibility = {};
    EXPECT_EQ(shown(), whole);
}

// The page first shows the robots with their damage, so that the player sees the repair.
TEST_F(SquadSelect, IfNobodyCanFightAllRobotsAreVisiblyRepaired) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    for (auto& robot : player.GetTopCharacters(99)) robot->SetCurrentHealth(0);
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ShownWithin("PanelMenuSquadSelect", 10));
    auto says = [&] { return ui.Text("PanelMenuSquadCardObject", "labelHealth"); };
    EXPECT_EQ(says(), Localize("k_INGAME_KO"));
    EXPECT_FALSE(ui.CanPress("PanelMenuSquadSelect", "OnButton_Fight"));
    PopupManager::Tell("Level 5", "Your rewards");
    engine::RunFrames(150);
    EXPECT_FALSE(PanelTooltipEvents::IsActive()) << "the hint would cover the popup";
    EXPECT_EQ(says(), Localize("k_INGAME_KO")) << "the player doesn't see the robots now";
    ASSERT_TRUE(PutAway());
    EXPECT_TRUE(RunUntil([&] { return says().empty(); }, 3));
    EXPECT_TRUE(PanelTooltipEvents::IsActive());
    EXPECT_TRUE(EnterFight());
}

TEST_F(SquadSelect, AChosenRobotKeepsItsPositionAfterARepairAndALookAtAnotherPage) {
    ASSERT_TRUE(Start());
    PlayerData::Instance->AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_1, 1);
    auto& story = GoToTagFight();
    ASSERT_EQ(MapFight(&story).Begin(0, {}), true);
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    auto team = PlayerData::Instance->CurrentTeam()->GetCharacters();
    ASSERT_TRUE(team.size() > 2 && team[2]);
    const MatchUp match(*story.GetCurrentNode(), 0);
    EXPECT_EQ(match.DefaultSelection(team).front(), match.DefaultSelection_1v1(team)) << "the best robot begins";
    PanelMenuSquadSelectEvents::OnSquadSelectEvent(2);
    PanelMenuSquadSelectEvents::OnSquadSelectTagEvent(1);
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent();
    ASSERT_TRUE(LookElsewhere());
    ASSERT_TRUE(EnterFight());
    EXPECT_EQ(Fight::Current().teams.PlayerTagTeam()->PlayerDetails().at(1), team[2]);
}

TEST_F(SquadSelect, TheChosenRobotBeginsEvenIfTheTeamIsIncomplete) {
    ASSERT_TRUE(Start());
    auto& story = GoToTagFight();
    NodeFight& fight = *story.GetCurrentNode()->m_nodeFightList[0];
    fight.m_fightType = eFightType::FIGHT_3v3_TAG;
    fight.m_opponentList.push_back(Clone(fight.m_opponentList[0]));
    Team& team = PlayerData::Instance->m_teamSystem->m_storyModeTeam;
    const auto best = PlayerData::Instance->GetTopCharacters(2);
    for (int i = 0; i < team.Count(); ++i) team.SetCharacterForSlot(i < 2 ? best.at(std::size_t(i)) : nullptr, i);
    team.m_id = Team::PlayersChoice;
    ASSERT_TRUE(MapFight(&story).Begin(0, {}));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    const int second = MatchUp(*story.GetCurrentNode(), 0).DefaultSelection(team.GetCharacters()).at(1);
    PanelMenuSquadSelectEvents::OnSquadSelectEvent(second);
    PanelMenuSquadSelectEvents::OnSquadSelectTagEvent(0);
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent();
    ASSERT_TRUE(EnterFight());
    const auto fighters = Fight::Current().teams.PlayerTagTeam()->PlayerDetails();
    ASSERT_EQ(fighters.size(), 2u);
    EXPECT_EQ(fighters[0], best[std::size_t(second)]);
    fight.m_fightType = eFightType::FIGHT_TAG;
    fight.m_opponentList.pop_back();
    team.m_id.clear();
}

TEST_F(SquadSelect, ARobotThatFightsTwoOpponentsStandsBetweenThem) {
    ASSERT_TRUE(Start());
    auto& story = GoToTagFight();
    NodeFight& fight = *story.GetCurrentNode()->m_nodeFightList[0];
    fight.m_fightType = eFightType::FIGHT_HANDICAP;
    ASSERT_TRUE(MapFight(&story).Begin(0, {}) && ComesIn("PanelMenuSquadSelect"));
    float own = 0, others = 0;
    for (auto* card : engine::FindAll<PanelMenuSquadCardObject>()) {
        if (!card->Object().IsActiveInScene() || card->State() != eSquadState::INFO_TAG) continue;
        const float height = card->transform().Position().y;
        (card->Owned() ? own : others) += height;
    }
    EXPECT_NEAR(own, others / 2, 0.01f);
    fight.m_fightType = eFightType::FIGHT_TAG;
}

TEST_F(SquadSelect, AnOfferBeforeATitleFightComesBackWhenThePlayerHasBoughtGold) {
    ASSERT_TRUE(Start());
    auto& story = *StoryModeProgressionData::Current();
    while (MapFight(&story).IsReward() ||
           !FightForm::GetFightTitle(story.GetCurrentNode()->m_nodeFightList[0]->m_fightType))
        story.HandleStoryModeProgression();
    HearOfLevels();
    ASSERT_TRUE(MapFight(&story).Begin(0, {}));
    PlayerData::Instance->m_wallet->m_Currencies[eCurrency::Gold] = 0;
    ASSERT_TRUE(PressFight());
    ASSERT_TRUE(Press("PanelPopupUpgradeOffer", "OnButton_Store"));
    ASSERT_TRUE(ComesIn("PanelMenuStore"));
    PlayerData::Instance->m_wallet->AttemptCredit(eCurrency::Gold, 500);
    UIManager::OnMenuUITransitionEvent(UIManager::StateMenuPrev());
    ASSERT_TRUE(ShownWithin("PanelMenuSquadSelect", 10));
    EXPECT_TRUE(Press("PanelPopupUpgradeOffer", "OnButton_Purchase")) << "without another press on the fight's button";
}

TEST_F(SquadSelect, AMixedPairHasOneRobotOfEachGender) {
    ASSERT_TRUE(Start());
    PlayerData::Instance->UnlockAutoFight();  // otherwise the popup about automatic fights may come here
    for (auto name : {eCharacterNames::Tavro, eCharacterNames::Cudgel, eCharacterNames::Zada})
        PlayerData::Instance->AddedCharactersToOwnedList(name, eRarity::STAR_3, 1);
    auto& story = GoToTagFight();
    ASSERT_TRUE(MapFight(&story).Begin(0, {}));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    engine::RunFrames(60);
    if (ui.Find("PanelPopupStoreItemInfo")) PutAway();  // an offer for the completed season
    // Makes all robots strong enough for any opponent.
    for (auto& robot : PlayerData::Instance->AllCharacters()) robot->m_CharRating = 9999;
    NodeFight& fight = *story.GetCurrentNode()->m_nodeFightList[0];
    fight.m_fightType = eFightType::FIGHT_2v2_MIX_TAG, fight.isForAll = false;
    story.m_currentSeasonIndex = 1;  // in the first season the gender doesn't matter
    PlayerInventory::OnBoostsChangedEvent();
    const auto team = PlayerData::Instance->CurrentTeam()->GetCharacters();
    auto place = [&](int slot, eCharacterNames name) {
        auto robot = std::ranges::find_if(team, [=](auto& one) { return one && one->m_eNames == name; });
        ASSERT_TRUE(robot != team.end());
        PanelMenuSquadSelectEvents::OnSquadSelectEvent(int(robot - team.begin()));
        PanelMenuSquadSelectEvents::OnSquadSelectTagEvent(slot);
    };
    place(0, eCharacterNames::Tavro), place(1, eCharacterNames::Cudgel);
    EXPECT_FALSE(ui.CanPress("PanelMenuSquadSelect", "OnButton_Fight"));
    place(1, eCharacterNames::Zada);
    EXPECT_TRUE(ui.CanPress("PanelMenuSquadSelect", "OnButton_Fight"));
    fight.m_fightType = eFightType::FIGHT_TAG;
    story.m_currentSeasonIndex = 0;
}

TEST_F(SquadSelect, AFitRobotReplacesAStrongerOneThatIsBadlyDamaged) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    for (auto name : {eCharacterNames::Tavro, eCharacterNames::Krillo})
        player.AddedCharactersToOwnedList(name, eRarity::STAR_4, 1);
    for (auto& robot : player.GetTopCharacters(2)) robot->SetCurrentHealth(robot->m_Health / 5);
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    ASSERT_TRUE(EnterFight());
    EXPECT_TRUE(Fight::Current().teams.PlayerTagTeam()->PlayerDetails().at(0)->IsFit());
}

TEST_F(SquadSelect, TheListOfPrizesNamesItsFight) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight") && ComesIn("PanelMenuSquadSelect"));
    const auto& story = *StoryModeProgressionData::Current();
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_Rewards") && ComesIn("PanelPopupRewards"));
    EXPECT_EQ(ui.Text("PanelPopupRewards", "labelTitle"),
              Localize("k_EPISODE_MATCH_LABEL", story.m_currentEpisodeIndex + 1, story.m_currentNodeIndex + 1));
}

TEST_F(TeamProposal, StandsInTheSameOrderWhateverItsDamage) {
    ASSERT_TRUE(Start());
    const MapFight fight(StoryModeProgressionData::Current());
    fight.Approach();
    ProposedTeam::Gather(fight);
    Team& team = *PlayerData::Instance->CurrentTeam();
    const auto before = team.GetCharacters();
    ASSERT_TRUE(before.size() > 1 && before[1]);
    before[0]->SetCurrentHealth(before[0]->m_Health / 2);
    ProposedTeam::Gather(fight);
    EXPECT_EQ(team.GetCharacters(), before);
}

// Apart from their classes, the robots are nearly equal.
TEST_F(TeamProposal, BeginsWithTheRobotWhoseClassWins) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    for (const auto& robot : CharMasterCollection::Instance().m_CharCollection)
        if (robot->m_characterRarity == eRarity::STAR_1)
            player.AddedCharactersToOwnedList(robot->m_eNames, eRarity::STAR_1, 1);
    auto& story = *StoryModeProgressionData::Current();
    while (MapFight(&story).IsReward() ||
           !FightForm::GetFightSingle(story.GetCurrentNode()->m_nodeFightList[0]->m_fightType))
        story.HandleStoryModeProgression();
    MapFight(&story).Approach();
    const EpisodeNode& node = *story.GetCurrentNode();
    const MatchUp match(node, 0);
    auto opponent = node.m_nodeFightList[0]->m_fight->GetAllOpponents().at(0);
    auto withClass = [&](int bonus, float strength) {
        for (auto& robot : player.AllCharacters()) {
            if (CharacterDetails::checkClassBonus(robot->m_characterColors, opponent->m_characterColors) != bonus)
                continue;
            robot->SetCurrentHealth(strength / robot->m_CharRating);
            if (match.GetEligible(robot) && robot->CurrentHealth() < robot->m_Health) return robot;
        }
        return Ptr<CharacterDetails>();
    };
    float strength = 0.6f * opponent->m_Health * opponent->m_CharRating;
    MatchUp::Robots team{withClass(-1, strength), withClass(0, 0.9f * strength)};
    ASSERT_TRUE(team[0] && team[1]);
    EXPECT_EQ(match.DefaultSelection_1v1(team), 1);
    team.push_back(withClass(1, 0.8f * strength));
    ASSERT_TRUE(team[2]);
    EXPECT_EQ(match.DefaultSelection_1v1(team), 2);

    for (auto& robot : player.AllCharacters()) robot->MakeWhole();
    const auto all = player.AllCharacters();
    const auto best = all[std::size_t(match.DefaultSelection_1v1(all))];
    const int places = player.CurrentTeam()->GetUnlockedSlotCount();
    for (auto& robot : all)
        if (robot != best) robot->m_CharRating = best->m_CharRating + 1;
    ASSERT_GT(std::ssize(all), places);
    ProposedTeam::Gather(MapPlace(&story));
    EXPECT_TRUE(player.CurrentTeam()->Holds(best->Info())) << "though all other robots are a little stronger";
}

TEST_F(SquadSelect, RepairsAreOfferedForARobotThatIsLeftOutBecauseOfItsDamage) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    player.AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_4, 1);
    auto best = player.GetTopCharacters(1).at(0);
    best->SetCurrentHealth(best->m_Health / 10);
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    auto present = player.CurrentTeam()->GetCharacterListForTeam();
    ASSERT_FALSE(std::ranges::count(present, best));
    for (auto& robot : present) robot->SetCurrentHealth(robot->m_Health * 0.8f);
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_Heal"));
    ASSERT_TRUE(ShownWithin("PanelPopupRepair", 5));
    EXPECT_EQ(ui.Text("PanelPopupRepair", "labelTitle"), engine::ToUpper(best->GetNameDisplay()));
    for (auto& robot : present) {
        auto offered = RepairKits::Squad(robot);  // must contain the same robots, whichever of them is selected
        EXPECT_EQ(offered.at(0), best);
        for (auto& other : present) EXPECT_TRUE(std::ranges::count(offered, other)) << other->GetNameDisplay();
    }
    for (int i = 0; i < 5; ++i)
        player.m_PlayerInventory->m_ItemsInventory->Add({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT_3XL});
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_All"));
    ASSERT_TRUE(RunUntil([&] { return !best->IsHurt(); }, 10));
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Close"));
    ASSERT_TRUE(EnterFight());
    EXPECT_EQ(Fight::Current().teams.PlayerTagTeam()->PlayerDetails().at(0), best)
        << "the repaired robot can fight now";
}

TEST_F(TeamProposal, TakesARepairedRobotBack) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    player.AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_4, 1);
    for (auto name : {eCharacterNames::Krillo, eCharacterNames::Zada, eCharacterNames::Cudgel})
        player.AddedCharactersToOwnedList(name, eRarity::STAR_1, 1);
    auto best = player.GetTopCharacters(1).at(0);
    best->SetCurrentHealth(best->m_Health / 10);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_2") && ComesIn("PanelMenuNodeSelect"));
    ASSERT_TRUE(Press("00_Node", "OnButton_Select") && ComesIn("PanelMenuSquadSelect"));
    auto present = player.CurrentTeam()->GetCharacterListForTeam();
    ASSERT_FALSE(std::ranges::count(present, best));
    PanelMenuSquadSelectEvents::OnSquadSelectEvent(int(present.size()) - 1);
    for (int i = 0; i < 5; ++i)
        player.m_PlayerInventory->m_ItemsInventory->Add({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT_3XL});
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_Heal") && ComesIn("PanelPopupRepair"));
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_All"));
    ASSERT_TRUE(RunUntil([&] { return !best->IsHurt(); }, 10));
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Close"));
    engine::RunFrames(60);
    auto isInFront = [&] {
        return ui.Text("SelectVersusInfoSingle", "labelName") == engine::ToUpper(best->GetNameDisplay());
    };
    EXPECT_TRUE(isInFront());

    best->SetCurrentHealth(best->m_Health / 10);
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent();
    ASSERT_FALSE(isInFront());
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_Upgrade") && ComesIn("PanelMenuSquadInfo"));
    best->SetCurrentHealth(best->m_Health);  // as if a repair kit had been used on the robot's page
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent();
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back") && ComesIn("PanelMenuSquadSelect"));
    EXPECT_TRUE(isInFront()) << "also after a look at a robot's page";
}

TEST_F(NewRobot, ReplacesAnotherAndThePlayerIsToldOnce) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    auto looksIn = [&] { return Press("PanelMenuHome", "OnButton_Fight") && ComesIn("PanelMenuSquadSelect"); };
    auto leaves = [&] {
        UIManager::Instance->OnInput_Back();
        if (!ShownWithin("PanelMenuHome", 10)) return false;
        engine::RunFrames(120);
        PopupManager::Instance->AttemptClosePopup();  // closes the question that may have opened
        engine::RunFrames(60);
        return true;
    };
    ASSERT_TRUE(looksIn());
    const auto before = player.CurrentTeam()->GetCharacterListForTeam();
    ASSERT_EQ(std::ssize(before), player.CurrentTeam()->GetUnlockedSlotCount());
    ASSERT_TRUE(leaves());
    player.AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_4, 1);
    const auto newcomer = player.GetTopCharacters(1).at(0);
    auto isTold = [&] {
        const auto now = player.CurrentTeam()->GetCharacterListForTeam();
        auto left = std::ranges::find_if(before, [&](auto& robot) { return !std::ranges::count(now, robot); });
        return left != before.end() && ui.Find("PanelTooltip") &&
               ui.Text("PanelTooltip", "labelTooltip") ==
                   Localize("k_UI_NEW_IN_TEAM", newcomer->GetNameDisplay(), (*left)->GetNameDisplay());
    };
    ASSERT_TRUE(looksIn());
    EXPECT_TRUE(RunUntil(isTold, 3));
    ASSERT_TRUE(leaves() && looksIn());
    EXPECT_FALSE(RunUntil(isTold, 3));
}

TEST_F(SquadSelect, NoKitIsUsedForARobotThatMayNotEnterTheFight) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    for (auto name : {eCharacterNames::Tavro, eCharacterNames::Zada, eCharacterNames::Krillo})
        player.AddedCharactersToOwnedList(name, eRarity::STAR_4, 1);
    for (int i = 0; i < 20; ++i)
        player.m_PlayerInventory->m_ItemsInventory->Add({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT_3XL});
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    for (bool isMale : {true, false}) {
        SCOPED_TRACE(isMale);
        MapPosition::Current().m_episodeNode->m_entryEligibility.moveGender = {isMale ? eMoveGender::MALE_ONLY
                                                                                      : eMoveGender::FEMALE_ONLY};
        for (auto& robot : player.AllCharacters()) robot->SetCurrentHealth(0.4f * robot->m_Health);
        PanelMenuSquadInfoEvents::OnItemsRefreshEvent();
        ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_Heal"));
        ASSERT_TRUE(ComesIn("PanelPopupRepair"));
        ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_All"));
        engine::RunFrames(5);
        int repaired = 0;
        for (auto& robot : player.AllCharacters()) {
            if (robot->IsHurt()) continue;
            EXPECT_EQ(robot->m_IsMale, isMale) << robot->GetNameDisplay();
            ++repaired;
        }
        EXPECT_GT(repaired, 0);
        ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Close"));
        engine::RunFrames(60);
    }
}

TEST_F(SquadSelect, AHintCoversNoButton) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    for (auto name : {eCharacterNames::Tavro, eCharacterNames::Zada})
        player.AddedCharactersToOwnedList(name, eRarity::STAR_4, 1);
    auto strongest = player.GetTopCharacters(2);
    for (auto& robot : strongest) robot->SetCurrentHealth(robot->m_Health / 10);
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_Heal"));
    ASSERT_TRUE(ComesIn("PanelPopupRepair"));
    strongest[0]->SetCurrentHealth(strongest[0]->m_Health);
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent();
    PopupManager::Instance->AttemptClosePopup();
    engine::RunFrames(30);
    EXPECT_FALSE(PanelTooltipEvents::IsActive() &&
                 ui.Text("PanelTooltip", "labelTooltip") == Localize("k_VS_TEAM_HURT"))
        << "with this robot the fight is certainly won, even if others are damaged";
    PanelTooltipEvents::ShowHint(*ui.Find("PanelMenuSquadSelect")->Object().FindChild("buttonHeal"),
                                 Localize("k_VS_TEAM_HURT"));
    engine::RunFrames(30);
    engine::SceneObject& screen = engine::UIRoot::Get().Object();
    auto& hint = ui.Find("PanelTooltip")->Object();
    auto hidden = [&] {
        return HiddenBy(hint.FindChild("spriteBorder")->Get<engine::UIWidget>()->RectIn(screen), hint);
    };
    EXPECT_LT(hidden(), 0.05f);
    PanelTooltipEvents::ShowHint(ui.Find("PanelMenuSquadSelectObject")->Object(),
                                 Localize("k_UI_STRONGER_AT_HOME", "KARVANTH"));
    engine::RunFrames(60);
    EXPECT_LT(hidden(), 0.05f);
}

TEST_F(SquadSelect, ALongMessageCoversNothingImportant) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    PanelNotificationTextEvents::AttemptShowText("Needs: KRILLO / BULWARK / MARSHAL 410 / ZADA", 3);
    ASSERT_TRUE(ShownWithin("PanelNotificationTextObject", 3));
    engine::RunFrames(10);
    auto& remark = ui.Find("PanelNotificationTextObject")->Object();
    auto* box = remark.FindChild("spriteBox")->Get<engine::UIWidget>();
    EXPECT_LT(HiddenBy(box->RectIn(engine::UIRoot::Get().Object()), remark), 0.1f);
}

TEST_F(SquadSelect, TheFilterCoversNoChosenRobot) {
    ASSERT_TRUE(Start());
    UIManager::Instance->ShowSquadSelectTeam({.mode = eGameMode::STORY_MODE, .slot = 0});
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    auto* first = ui.Find("PanelMenuSquadSelectTeamListObject");
    ASSERT_TRUE(first);
    float before = first->transform().Position().x;
    for (bool isOpen : {true, false}) {
        ASSERT_TRUE(Press("PanelMenuFilterObject", "OnButton_FilterToggle"));
        engine::RunFrames(60);
        float x = first->transform().Position().x, half = 70;
        if (isOpen) EXPECT_GT(x - half, PanelMenuFilterObject::WIDTH_FILTER - engine::UIRoot::Screen().x / 2);
        else EXPECT_FLOAT_EQ(x, before);
    }
}

TEST_F(ManyDefenders, HaveReadableRatingsOnANarrowScreen) {
    engine::UIRoot::SetScreen(1440, 1080);
    ASSERT_TRUE(Start());
    Reach(40);
    UIManager::Instance->ShowSquadSelectTeam({.mode = eGameMode::PVP_DEFENSE, .slot = 0, .places = 8});
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    SceneObject& builder = ui.Find("PanelMenuSquadSelectTeam")->Object();
    builder.GetAllInChildren<PanelMenuSquadSelectListObject>().at(0)->OnButton_Select();
    engine::RunFrames(30);
    auto* first = ui.Find("PanelMenuSquadSelectTeamListObject");
    ASSERT_TRUE(first);
    for (const std::string& warning : engine::Layout::Warnings(first->Object(), true)) ADD_FAILURE() << warning;
    engine::UIRoot::SetScreen(1920, 1080);
}

TEST_F(SquadSelect, ChosenDefendersAreKeptWhileThePlayerLooksForMoreRobots) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    for (auto name : {eCharacterNames::Tavro, eCharacterNames::Zada, eCharacterNames::Bulwark})
        player.AddedCharactersToOwnedList(name, eRarity::STAR_3, 1);
    UIManager::Instance->ShowSquadSelectTeam({.mode = eGameMode::PVP_DEFENSE, .slot = 0, .places = 2});
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    auto picked = [this] {
        std::vector<SquadInfo> robots;
        auto& builder = ui.Find("PanelMenuSquadSelectTeam")->Object();
        for (auto* place : builder.GetAllInChildren<PanelMenuSquadSelectTeamListObject>())
            robots.push_back(place->Info());
        return robots;
    };
    auto cells = ui.Find("PanelMenuSquadSelectTeam")->Object().GetAllInChildren<PanelMenuSquadSelectListObject>();
    auto isMore = [](auto* cell) { return !cell->Info().Valid(); };
    cells[0]->OnButton_Select();
    const std::vector<SquadInfo> before = picked();
    ASSERT_TRUE(before.at(0).Valid());
    (*std::ranges::find_if(cells, isMore))->OnButton_Select();
    ASSERT_TRUE(ComesIn("PanelMenuStore"));
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    EXPECT_EQ(picked(), before);
    EXPECT_EQ(player.RivalDefenseTeam().GetNonEmptySlotCount(), 0) << "the player hasn't confirmed the defence team";
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectList"));
    EXPECT_TRUE(player.RivalDefenseTeam().Holds(before[0]));
}

TEST_F(SquadSelect, TheLastDefenderCannotBeRemoved) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    const Ptr<CharacterDetails> guard = player.AllCharacters().at(0);
    player.RivalDefenseTeam().SetCharacterForSlot(guard, 0);
    UIManager::Instance->ShowSquadSelectTeam({.mode = eGameMode::PVP_DEFENSE, .slot = 0, .places = 2});
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    auto& builder = ui.Find("PanelMenuSquadSelectTeam")->Object();
    for (auto* cell : builder.GetAllInChildren<PanelMenuSquadSelectListObject>())
        if (cell->Info() == guard->Info()) cell->OnButton_Select();
    for (auto* place : builder.GetAllInChildren<PanelMenuSquadSelectTeamListObject>())
        ASSERT_FALSE(place->Info().Valid());
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectList"));
    EXPECT_TRUE(player.RivalDefenseTeam().Holds(guard->Info()));
}

TEST_F(SquadSelect, ADefenderTakesASlotForItsClassUnlessThePlayerChoosesAnother) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    for (auto name : {eCharacterNames::UNIT_K7R, eCharacterNames::Krillo})
        player.AddedCharactersToOwnedList(name, eRarity::STAR_3, 1);
    const Team& team = *player.m_teamSystem->GetTeam(eGameMode::ALLIANCE_DEFENSE);
    UIManager::Instance->ShowSquadSelectTeam({.mode = eGameMode::ALLIANCE_DEFENSE, .slot = 0, .places = 5});
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    auto& builder = ui.Find("PanelMenuSquadSelectTeam")->Object();
    auto places = builder.GetAllInChildren<PanelMenuSquadSelectTeamListObject>();
    auto press = [&](eCharacterNames name) {
        for (auto* cell : builder.GetAllInChildren<PanelMenuSquadSelectListObject>())
            if (cell->Info() == SquadInfo(name, eRarity::STAR_3)) return cell->OnButton_Select();
    };
    auto placeOf = [&](eCharacterNames name) {
        auto stands = [=](auto* place) { return place->Info() == SquadInfo(name, eRarity::STAR_3); };
        return int(std::ranges::find_if(places, stands) - places.begin());
    };
    for (auto name : {eCharacterNames::UNIT_K7R, eCharacterNames::Krillo}) {
        const auto robot = player.GetOwnedCharacterDetails(name, eRarity::STAR_3);
        ASSERT_NE(team.GetSlotColor(0), robot->m_characterColors);
        press(name);
        EXPECT_EQ(team.GetSlotColor(placeOf(name)), robot->m_characterColors);
        press(name);  // removes the robot again
        places[0]->OnButton_Select();
        press(name);
        EXPECT_EQ(placeOf(name), 0);
        press(name);
    }
}

TEST_F(SquadSelect, ThePageWarnsIfTheTeamLacksAGenderThatTheMapNeeds) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    player.AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_3, 1);  // a male robot
    player.AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_3, 1);   // and a female one
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_Team"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    bool isMale = MapPosition::Current().m_currentFight->GetAllOpponents().at(0)->m_IsMale;
    Team& team = *player.CurrentTeam();
    auto send = [&](bool male) {
        for (int i = 0; i < team.Count(); ++i) team.SetCharacterForSlot(nullptr, i);
        auto name = male ? eCharacterNames::Tavro : eCharacterNames::Zada;
        team.SetCharacterForSlot(player.GetOwnedCharacterDetails(name, eRarity::STAR_3), 0);
        return Press("PanelMenuSquadSelectTeam", "OnButton_SelectTeam");
    };
    int& season = StoryModeProgressionData::Current()->m_currentSeasonIndex;
    season = 1;
    team.m_id = Team::PlayersChoice;
    ASSERT_TRUE(send(!isMale));
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 5));
    ASSERT_TRUE(PutAway());
    engine::RunFrames(60);
    EXPECT_FALSE(ui.Find("PanelMenuSquadSelect"));
    season = 0;
    ASSERT_TRUE(send(!isMale));
    EXPECT_TRUE(ComesIn("PanelMenuSquadSelect")) << "in the first season the gender doesn't matter";
}

TEST_F(SquadComparison, ShowsTheStatsInTurnAndTheAbilitiesThatTheMapNodeEnhances) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    EXPECT_FALSE(ui.CanPress("PanelMenuSquadSelectVersusObject", "OnButton_AbilityPlayer"));
    MapPosition::Current().m_episodeNode->m_enhancement = {eEnhancementType::ENHANCE_ABIL_PARAM, 1.5f,
                                                           eEnhancementPlayer::PLAYER};
    auto robot = PlayerData::Instance->CurrentTeam()->GetCharacters().at(1);
    robot->m_CritPercent = 0.125f, robot->m_CritDamage = 1.5f, robot->m_EnergyGain = 0.25f;
    PanelMenuSquadSelectEvents::OnSquadSelectEvent(0);
    PanelMenuSquadSelectEvents::OnSquadSelectEvent(1);
    auto isTold = [this](const char* value) {
        return RunUntil([&] { return ui.Text("SelectVersusInfoSingle", "labelStatValue") == value; }, 6);
    };
    for (const char* value : {"1/6", "1/2", "12.5%"}) EXPECT_TRUE(isTold(value)) << value;
    for (int other : {0, 1}) PanelMenuSquadSelectEvents::OnSquadSelectEvent(other);
    EXPECT_EQ(ui.Text("SelectVersusInfoSingle", "labelStatValue"), "12.5%")
        << "the same stat stays visible for the comparison";
    for (const char* value : {"x1.75", "x1.25", "1/6"}) EXPECT_TRUE(isTold(value)) << value;
    ASSERT_TRUE(Press("PanelMenuSquadSelectVersusObject", "OnButton_AbilityPlayer"));
    EXPECT_TRUE(ShownWithin("PanelPopUpAbility", 5));
}

TEST_F(SquadComparison, ABoostsIconSaysWhoseBoostItIs) {
    ASSERT_TRUE(Start());
    ItemInventory& items = *PlayerData::Instance->m_PlayerInventory->m_ItemsInventory;
    items.Add({eItemCategory::BOOSTS, eBoostID::ATK_BOOST_1});
    auto boost = items.Equip({eItemCategory::BOOSTS, eBoostID::ATK_BOOST_1});
    boost->Activate();
    items.AddBoostToActiveCollection(boost);
    AllianceBoostBase::InFights = [] {
        const AllianceBoostCollection& all = *Warehouse::Instance().AllianceBoostMasterCollection;
        return AllianceBoostBase::List{all.GetBoostByKey(eAllianceBoostID::ALLIANCE_ATK_BOOST_XL_1),
                                       all.GetBoostByKey(eAllianceBoostID::ALLIANCE_HP_BOOST_1)};
    };
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight") && ComesIn("PanelMenuSquadSelect"));
    std::vector<std::string> told;
    for (auto* sign : engine::FindAll<PanelMenuSquadSelectVersusBonusObject>()) {
        sign->OnButton_Select();
        told.push_back(ui.Text("PanelTooltip", "labelTooltip"));
    }
    told.resize(2);  // without the icons of the map node, which may follow
    EXPECT_EQ(told, (std::vector<std::string>{"Attack Boost is active\nYour alliance's Big Attack Boost is active",
                                              "Your alliance's Health Boost is active"}));
}
