#include <fmt/format.h>

#include "OnService.h"
#include "alliance/AllianceTexts.h"
#include "alliance/war/AllianceWarAPI.h"
#include "alliance/war/AllianceWarManager.h"
#include "alliance/war/SharedWar.h"
#include "config/Localization.h"
#include "core/GameTypes.h"
#include "engine/base/Json.h"
#include "engine/net/Http.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "fight/match/GameStateMachine.h"
#include "hub/GameManager.h"
#include "online/Asked.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_League.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "player/PlayerData.h"
#include "player/PlayerModeEnergy.h"
#include "progression/EpisodeData.h"
#include "progression/OpponentData.h"
#include "progression/PlayedFight.h"
#include "progression/PlayedMap.h"
#include "progression/events/EventData.h"
#include "progression/events/ModeData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/alliance/MemberName.h"
#include "screens/alliance/PanelMenuAllianceClanSearch.h"
#include "screens/alliance/war/PanelPopupAllianceWarParticipants.h"
#include "screens/alliance/war/WhyNot.h"
#include "screens/frame/UIManager.h"
#include "screens/squad/SquadLook.h"
#include "ui/PopupManager.h"

namespace {

using S = QV_AsyncMultiplayer;
using enum eAllianceWarStates;

class AllianceWarScreen : public OnService {
protected:
    static AllianceWarManager& War() { return *AllianceWarManager::Instance; }
    bool JoinAndOpen() {  // joins an alliance of the service, and opens the page of its wars
        if (!OpenEvents() || !Press("PanelMenuNavigation", "Nav_5") || !ShownWithin("PanelMenuAllianceClanObject", 10))
            return false;
        engine::RunFrames(60);
        // The number of members; the smallest alliance has room for one more, who joins later.
        auto members = [](PanelMenuAllianceClanObject* row) {
            return ParseInt(Split(row->Object().FindChild("labelMembers")->Get<UILabel>()->Text(), '/').at(0));
        };
        std::ranges::min(engine::FindAll<PanelMenuAllianceClanObject>(), {}, members)->OnButton_Select();
        engine::RunFrames(60);
        if (!Press("PanelPopupAllianceClanInfo", "OnButton_Join") || !ShownWithin("PanelPopupYesNo", 10)) return false;
        engine::RunFrames(30);
        if (!Press("PanelPopupYesNo", "OnButton_Right") || !ShownWithin("PanelMenuAllianceHome", 10)) return false;
        engine::RunFrames(60);
        return OpenTab("Wars") && ShownWithin("PanelMenuAllianceWars", 5);
    }
    bool OpensNextWar() {  // opens the next war, for which the player's alliance has signed up
        if (!JoinAndOpen()) return false;
        now = War().CurrentEventData()->league->endTimeStamp + 3600;
        return StartAgain() && Press("PanelMenuNavigation", "Nav_5") && ComesIn("PanelMenuAllianceHome") &&
               OpenTab("Wars") && ComesIn("PanelMenuAllianceWarEventObject") &&
               RunUntil([] { return War().CanParticipate() && War().IsEnlisted(); }, 30);
    }
    // Opens the next war of an alliance that the player leads.
    bool FoundAndOpen() {
        if (!OpenEvents() || !RunUntil([] { return bool(War().CurrentEventData()); }, 20)) return false;
        now = War().CurrentEventData()->league->endTimeStamp + 3600;
        std::optional<bool> isEnlisted;
        return StartAgain() &&
               RunUntil([] { return War().CurrentEventData() && War().WarStatus() == ENLISTING; }, 30) &&
               Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "open"}})) &&
               RunUntil([] { return War().CanParticipate(); }, 30) &&
               (War().AttemptEnlist(true, [&](bool done) { isEnlisted = done; }),
                RunUntil([&] { return isEnlisted.has_value(); }, 20)) &&
               Press("PanelMenuNavigation", "Nav_5") && ComesIn("PanelMenuAllianceHome") && OpenTab("Wars") &&
               ComesIn("PanelMenuAllianceWarEventObject");
    }
    bool GoTo(std::int64_t moment, eAllianceWarStates status) {
        now = moment;
        S::Instance->GetCurrentTime();
        bool isThere = RunUntil([=] { return War().WarStatus() == status && War().Rival(); }, 60);
        engine::RunFrames(120);
        return isThere;
    }
    bool PressNode(int node) { return Press(fmt::format("{:02}_Node", node), "OnButton_Select"); }
    bool IsTold(const char* key) {
        return ui.Find("PanelNotificationTextObject") &&
               ui.Text("PanelNotificationTextObject", "labelText") == Localize(key);
    }
    bool IsToldAt(std::int64_t moment, const char* key) {
        now = moment;
        S::Instance->GetCurrentTime();
        return RunUntil([=, this] { return IsTold(key); }, 20);
    }
    static std::string OwnerAt(int node) {
        const ActiveMemberInfo* owner = War().DefenseMap.DefenderOf(node, War().Members());
        return owner ? owner->UserName : "";
    }
    static int PlaceOfOwn() {
        const ActiveMemberInfo* own = War().GetActiveMemberInfo(S::userName);
        return own && !own->m_ListOfDefendingCharacters.empty() ? own->m_ListOfDefendingCharacters[0].m_NodeID : -1;
    }
};

TEST_F(AllianceWarScreen, AMemberSendsDefendersAndCapturesANode) {
    ASSERT_TRUE(JoinAndOpen());
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts + 60, DEFENSE));
    auto robot = PlayerData::Instance->AllCharacters().at(0);
    robot->SetHealthFactor(0, eGameMode::STORY_MODE);
    ASSERT_TRUE(Press("PanelMenuAllianceWarEventObject", "OnButton_Select"));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuVersusDefenseObject", "OnButton_Select"));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuSquadSelectListObject", "OnButton_Select"));
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectList"));
    ASSERT_TRUE(RunUntil([] { return PlaceOfOwn() >= 0; }, 20)) << "the robot gets a place on the map";
    EXPECT_TRUE(ShownWithin("PanelMenuNavigation", 5)) << "the other screens can be reached again";
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5"));
    ASSERT_TRUE(ComesIn("PanelMenuAllianceWars")) << "the tab leads back to the war's first page";
    ASSERT_TRUE(Press("PanelMenuAllianceWarEventObject", "OnButton_Select"));

    ASSERT_TRUE(Press("PanelMenuAllianceSelectDefense", "OnButton_DefenseSelect"));
    engine::RunFrames(60);
    ASSERT_TRUE(PressNode(0));
    ASSERT_TRUE(RunUntil([] { return War().HasEditLock(); }, 20))
        << "the first press asks for the right to edit the map";
    for (const std::string& fault : Layout::Warnings(UIRoot::Get().Object(), true))
        EXPECT_EQ(fault.find("lie over one another"), fault.npos) << fault;
    int first = PlaceOfOwn();
    ASSERT_TRUE(Press("PanelMenuNodeSelectTeamObject", "OnButton_Select"));
    ASSERT_TRUE(PressNode(0));
    EXPECT_EQ(PlaceOfOwn(), 0);
    EXPECT_EQ(robot->HealthFactor(), 1) << "robots on the map have the health that they have in the war";
    EXPECT_NE(OwnerAt(first), S::userName);
    engine::Http::SetFrameWait(0);  // frames no longer wait for the service, so its answer comes late
    ASSERT_TRUE(Press("WarPlacement", "OnButton_EditWarTeam"));
    engine::RunFrames(60);
    engine::Http::SetFrameWait(5);
    ASSERT_TRUE(RunUntil([] { return !War().HasEditLock(); }, 20));
    EXPECT_EQ(PlaceOfOwn(), 0) << "other members see the new place";
    EXPECT_FALSE(RunUntil([this] { return IsTold("k_WAR_EDIT_LOST"); }, 5));

    const UserId ben{"username", "ben"};
    const std::string clan = QV_SignedIn::ClanId(), moving = "|<WAR>|-|<EditAccess>|-";
    Elsewhere<JoinClan> joins{JoinClan::Own(*QV_SignedIn::Clan())};
    joins.user = ben;
    ASSERT_TRUE(Asked(CreateProfile{ben, {}}) && Asked(joins));
    ASSERT_TRUE(Asked(AcquireClanLock{clan, ben, moving, 60}));
    ASSERT_TRUE(Press("WarPlacement", "OnButton_EditWarTeam"));
    ASSERT_TRUE(ShownWithin("PanelTooltip", 2));
    EXPECT_EQ(ui.Text("PanelTooltip", "labelTooltip"),
              Localize("k_WAR_EDIT_BUSY", Localize("k_ALLIANCE_OTHER_MEMBER")));
    ASSERT_TRUE(Asked(ReleaseClanLock{clan, ben, moving}));
    ASSERT_TRUE(PressNode(1)) << "a stand-in defends this place";
    ASSERT_TRUE(RunUntil([] { return War().HasEditLock(); }, 20));
    ASSERT_TRUE(PressNode(0)) << "the first place is already chosen";
    for (int seconds = 0; seconds < 296; seconds += 4) {
        EXPECT_TRUE(War().HasEditLock() || seconds > 285) << "he thinks for " << seconds << " seconds";
        now += 4, engine::RunFrames(4 * 60);
    }
    EXPECT_FALSE(War().HasEditLock());
    EXPECT_EQ(PlaceOfOwn(), 1) << "saved just before the time ran out";

    EXPECT_TRUE(IsToldAt(times.defense_end_ts + 60, "k_WAR_SET_UP_OVER"));
    ASSERT_TRUE(GoTo(now, BATTLE));
    EXPECT_FALSE(ui.Find("WarPlacement")) << "no robots can be moved any more";
    if (ui.CanPress("PanelMenuAllianceWarEventObject", "OnButton_Select"))
        Press("PanelMenuAllianceWarEventObject", "OnButton_Select"), engine::RunFrames(60);
    std::vector<WarPlace> heldOut = War().MapData.Places;
    heldOut[0].Attempts = 2;
    War().MapData.MergePlaces(heldOut);
    engine::RunFrames(90);
    EXPECT_EQ(ui.Text("00_Node", "labelUserName"), "Try 3: 110 points")
        << "explains why this place brings fewer points";
    auto* energy = PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eGameMode::ALLIANCE_WAR);
    const int before = energy->EnergyLevel();
    energy->SetEnergyLevel(0);
    ASSERT_TRUE(PressNode(0));
    ASSERT_TRUE(ShownWithin("PanelPopupEnergyInfo", 5));
    EXPECT_FALSE(War().HasFightLock(0)) << "other members can still fight there";
    PopupManager::Instance->AttemptClosePopup();
    energy->SetEnergyLevel(before);
    for (int node : {0, 0}) {
        ASSERT_TRUE(PressNode(node));
        ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
        EXPECT_LT(energy->EnergyLevel(), before) << "each attack costs energy";
        UIManager::Instance->OnInput_Back();
        ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
        EXPECT_EQ(energy->EnergyLevel(), before) << "the energy is returned, because another member may take the place";
    }
    ASSERT_TRUE(PressNode(0));
    ASSERT_TRUE(ShownWithin("PanelMenuSquadSelect", 10));
    EXPECT_TRUE(RunUntil([this] { return !ui.Text("PanelMenuSquadSelect", "labelClock").empty(); }, 10));
    auto isFighting = [] { return UIManager::State() == UIManager::UIState::GAME; };
    ASSERT_TRUE(PressFight() && RunUntil(isFighting, 60));
    EXPECT_TRUE(War().HasFightLock(0));
    EXPECT_EQ(AllianceTexts::PointsOfWarFight(), "");
    War().MapData.FinishNode();
    War().MapData.SaveProgress();
    EXPECT_EQ(AllianceTexts::PointsOfWarFight(), "110 points for your alliance")
        << "the number that the map has promised";
    GameManager::Instance->AttemptChangeState(eGameState::MENU);
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 30)) << "the player returns to the map";
    EXPECT_TRUE(MapStays());
    EXPECT_TRUE(ShownWithin("PanelMenuNavigation", 20)) << "the player can go on";
    EXPECT_EQ(War().MapData.Places[0].CapturedBy, S::userName);
    EXPECT_GT(War().Points(), 100);

    auto goesOn = [this] {
        PopupManager::Instance->AttemptClosePopup();
        for (int node : {1, 2})
            if (!War().MapData.IsTaken(node) && ui.CanPress(fmt::format("{:02}_Node", node), "OnButton_Select"))
                PressNode(node);
        return ui.CanPress("PanelMenuSquadSelect", "OnButton_Fight");
    };
    ASSERT_TRUE(RunUntil(goesOn, 30));
    std::vector<WarPlace> others = War().MapData.Places;
    others[std::size_t(PlayedMap::NodeIndex())].CapturedBy = "ben";
    War().MapData.MergePlaces(others);
    EXPECT_TRUE(ComesIn("PanelMenuNodeSelect")) << "another member has captured the place first";
    ASSERT_TRUE(RunUntil(goesOn, 30));
    ASSERT_TRUE(GoTo(times.war_end_ts + 60, RESULT)) << "the war ends while the player chooses his robots";
    EXPECT_TRUE(ShownWithin("PanelMenuAllianceWarEventObject", 10)) << "the page shows the result, and not the map";
    EXPECT_FALSE(ShownWithin("PanelPopupOk", 2)) << "no popup covers the result";
    EXPECT_EQ(UIManager::State(), UIManager::UIState::MENU);
}

TEST_F(AllianceWarScreen, AfterTheLastNodeIsCapturedTheWarsPageShowsTheResult) {
    ASSERT_TRUE(JoinAndOpen());
    const AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts + 60, DEFENSE) && GoTo(times.defense_end_ts + 60, BATTLE));
    std::vector<WarPlace> taken = War().MapData.Places;
    for (std::size_t i = 1; i < taken.size(); ++i) taken[i].CapturedBy = "ben";
    War().MapData.MergePlaces(taken);
    ASSERT_TRUE(Press("PanelMenuAllianceWarEventObject", "OnButton_Select") && ComesIn("PanelMenuNodeSelect"));
    ASSERT_TRUE(PressNode(0) && ComesIn("PanelMenuSquadSelect") && PressFight());
    ASSERT_TRUE(RunUntil([] { return UIManager::State() == UIManager::UIState::GAME; }, 60));
    EXPECT_FALSE(War().MapData.FinishNode());
    War().MapData.SaveProgress();
    GameManager::Instance->AttemptChangeState(eGameState::MENU);
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 30)) << "first the map shows the captured place";
    auto isBack = [this] {
        PopupManager::Instance->AttemptClosePopup();
        return ui.CanPress("PanelMenuAllianceWarEventObject", "OnButton_Select");
    };
    ASSERT_TRUE(RunUntil(isBack, 60));
    EXPECT_EQ(ui.Text("PanelMenuAllianceWarEventObject", "labelEnter"), Localize("k_WAR_DO_TAKEN"));
}

TEST_F(AllianceWarScreen, ClosingTheProgramCountsAsAnAttemptOnlyDuringAFight) {
    ASSERT_TRUE(JoinAndOpen());
    const AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts + 60, DEFENSE) && GoTo(times.defense_end_ts + 60, BATTLE));
    auto energy = [] {
        return PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eGameMode::ALLIANCE_WAR);
    };
    const int before = energy()->GetMaxEnergy() - 1;
    energy()->SetEnergyLevel(before);
    auto standsBeforeFight = [&] {
        return Press("PanelMenuAllianceWarEventObject", "OnButton_Select") && ComesIn("PanelMenuNodeSelect") &&
               PressNode(0) && ComesIn("PanelMenuSquadSelect");
    };
    ASSERT_TRUE(standsBeforeFight());
    ASSERT_LT(energy()->EnergyLevel(), before);
    for (const char* start : {"the next one", "and the one after it"}) {
        ASSERT_TRUE(StartAgain());
        EXPECT_EQ(energy()->EnergyLevel(), before) << start;
    }
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5") && ComesIn("PanelMenuAllianceHome") && OpenTab("Wars"));
    ASSERT_TRUE(ComesIn("PanelMenuAllianceWarEventObject") && standsBeforeFight());
    const int paid = energy()->EnergyLevel();
    ASSERT_LT(paid, before);
    EXPECT_EQ(War().MapData.Places.at(0).Attempts, 0);
    ASSERT_TRUE(PressFight());
    ASSERT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
    auto othersRead = [key = SharedWar::KeyOf(War().CurrentEventData()->LeagueID(), SharedWar::MapWord)] {
        auto places = SharedWar::ReadShared<std::vector<WarPlace>>(*SharedWar::OwnClan(), key);
        return places.empty() ? 0 : places[0].Attempts;
    };
    EXPECT_TRUE(RunUntil([&] { return othersRead() == 1; }, 20)) << "while the fight still runs";
    EXPECT_TRUE(War().HasFightLock(0));
    // The service doesn't believe in fights of a few seconds.
    ASSERT_TRUE(StartAgain() && GoTo(now + 15, BATTLE));
    EXPECT_EQ(energy()->EnergyLevel(), paid);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5") && ComesIn("PanelMenuAllianceHome") && OpenTab("Wars"));
    ASSERT_TRUE(ComesIn("PanelMenuAllianceWarEventObject") && standsBeforeFight());
    EXPECT_EQ(War().MapData.Places.at(0).Attempts, 1);
    ASSERT_TRUE(PressFight());
    ASSERT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
    PlayedFight::Leave();
    EXPECT_TRUE(RunUntil([&] { return othersRead() == 2 && !War().HasFightLock(0); }, 20))
        << "a fight that is given up counts, too";
    EXPECT_EQ(War().MapData.Places.at(0).Attempts, 2) << "counted once";
}

TEST_F(AllianceWarScreen, ACapturedNodeNamesItsCaptorOrAFormerMemberAfterHeHasLeft) {
    ASSERT_TRUE(JoinAndOpen());
    const UserId ben{"username", "ben"};
    const std::string clan = QV_SignedIn::ClanId();
    ASSERT_TRUE(GoTo(War().WarProgressionData().defense_end_ts + 60, BATTLE));
    ASSERT_TRUE(Asked(CreateProfile{ben, {}}) && Asked(Elsewhere<JoinClan>{{clan, ben}}));
    ASSERT_TRUE(RunUntil([] { return QV_SignedIn::Clan()->HasMember("ben"); }, 30));
    ASSERT_TRUE(Asked(Elsewhere<LeaveClan>{{{clan, ben}}}));
    ASSERT_TRUE(RunUntil([] { return !QV_SignedIn::Clan()->HasMember("ben"); }, 30));
    if (!ui.Find("PanelMenuNodeSelect")) Press("PanelMenuAllianceWarEventObject", "OnButton_Select");
    ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
    std::vector<WarPlace> taken = War().MapData.Places;
    taken[0].CapturedBy = "ben", taken[1].CapturedBy = "who left long ago";
    War().MapData.MergePlaces(taken);
    for (int node : {0, 1}) {
        const std::string name = node == 0 ? "ben" : Localize("k_ALLIANCE_FORMER_MEMBER");
        const std::string place = fmt::format("{:02}_Node", node);
        EXPECT_TRUE(RunUntil([&] { return ui.Text(place, "labelUserName") == name; }, 5))
            << ui.Text(place, "labelUserName");
        EXPECT_EQ(WhyNotFightAt(node), Localize("k_WAR_PLACE_FALLEN", name));
    }
}

TEST_F(AllianceWarScreen, ThePlayerIsToldWhoHasWithdrawnTheAllianceFromAWar) {
    ASSERT_TRUE(OpensNextWar());
    ASSERT_TRUE(Press("PanelMenuAllianceWarEventObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuAllianceSelectDefense"));
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    const std::string other = clan->owner->userName;
    const std::string league = War().CurrentEventData()->LeagueID(), key = league + ":_Status";
    ASSERT_TRUE(Asked(UpdateParticipation(*clan, league)));
    UpdateClanSavedData change =
        UpdateClanSavedData::Own({{key, R"({"status": "0", "userName": ")" + other + R"("})"}});
    ASSERT_TRUE(Asked(change) && Asked(GetClanSavedData::Own()));
    EXPECT_TRUE(ComesIn("PanelMenuAllianceWarEventObject"));
    EXPECT_EQ(ui.Text("PanelNotificationTextObject", "labelText"),
              Localize("k_ALLIANCE_ACTIVITY_WAR_CALLED_OFF", MemberName(other)));
}

TEST_F(AllianceWarScreen, APlayerWithoutAllowedRobotsCannotEnterTheWar) {
    ASSERT_TRUE(OpensNextWar());
    EventData& war = *War().CurrentEventData();
    if (!war.modeData) war.modeData = engine::Make<ModeData>();
    war.modeData->characterList = {eCharacterNames::Hopsy};
    ASSERT_TRUE(Press("PanelMenuAllianceWarEventObject", "OnButton_Select") && ComesIn("PanelPopupOk"));
    EXPECT_FALSE(ui.Find("PanelMenuAllianceSelectDefense"));
    EXPECT_TRUE(OnService::IsTold("Events_Begin"));
    EXPECT_FALSE(OnService::IsTold("Alliance_Event_Enter"));
}

TEST_F(AllianceWarScreen, TheQuestionAboutWithdrawingClosesWhenTheWarBegins) {
    ASSERT_TRUE(OpensNextWar());
    ASSERT_TRUE(Press("PanelMenuAllianceWarEventObject", "OnButton_Withdraw") && ComesIn("PanelPopupYesNo"));
    ASSERT_TRUE(GoTo(War().WarProgressionData().match_end_ts + 60, DEFENSE));
    EXPECT_FALSE(ui.Find("PanelPopupYesNo"));
}

TEST_F(AllianceWarScreen, ChoosingDefendersEndsWhenTheAttackBegins) {
    ASSERT_TRUE(JoinAndOpen());
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts + 60, DEFENSE));
    ASSERT_TRUE(Press("PanelMenuAllianceWarEventObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuVersusDefenseObject") && Press("PanelMenuVersusDefenseObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    ASSERT_TRUE(GoTo(times.defense_end_ts + 1, BATTLE));
    EXPECT_TRUE(ShownWithin("PanelMenuAllianceWarEventObject", 5));
    EXPECT_EQ(ui.Text("PanelNotificationTextObject", "labelText"), Localize("k_WAR_SET_UP_OVER"));
}

TEST_F(AllianceWarScreen, MovedDefendersAreSavedWhenTheAttackBegins) {
    ASSERT_TRUE(JoinAndOpen());
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.defense_end_ts - 10, DEFENSE));
    ASSERT_TRUE(Press("PanelMenuAllianceWarEventObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuAllianceSelectDefense"));
    ASSERT_TRUE(Press("PanelMenuAllianceSelectDefense", "OnButton_DefenseSelect") && ComesIn("WarPlacement"));
    ASSERT_TRUE(PressNode(0) && RunUntil([] { return War().HasEditLock(); }, 20));
    const std::string first = OwnerAt(0), second = OwnerAt(1);
    ASSERT_NE(first, second);
    ASSERT_TRUE(PressNode(1));
    ASSERT_EQ(OwnerAt(0), second);
    EXPECT_TRUE(IsToldAt(times.defense_end_ts + 1, "k_WAR_EDIT_SAVED_LAST"));
    EXPECT_TRUE(ui.Find("PanelMenuAllianceWarEventObject"));
    ASSERT_TRUE(Asked(GetClanSavedData::Own()));
    EXPECT_EQ(OwnerAt(0), second);
    EXPECT_EQ(OwnerAt(1), first);
}

TEST_F(AllianceWarScreen, DefendersWithoutANodeWaitInReserve) {
    ASSERT_TRUE(FoundAndOpen());
    ASSERT_TRUE(GoTo(War().WarProgressionData().match_end_ts + 60, DEFENSE));
    TextMap strong;
    for (int node = 0; node < int(War().DefenseMap.Places.size()); ++node) {
        ActiveMemberInfo member{.UserName = fmt::format("0ben{}", node)};  // the first in alphabetical order
        member.m_ListOfDefendingCharacters.emplace_back(eCharacterNames::Krillo, eRarity::STAR_1, 0, 0, 9000, 0)
            .m_NodeID = node;
        strong[War().CurrentEventData()->LeagueID() + ":_MemInfo-" + member.UserName] = engine::PrintJson(member);
    }
    ASSERT_TRUE(Asked(UpdateClanSavedData::Own(strong)) && Asked(GetClanSavedData::Own()));
    ASSERT_TRUE(Press("PanelMenuAllianceWarEventObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuVersusDefenseObject") && Press("PanelMenuVersusDefenseObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam") && Press("PanelMenuSquadSelectListObject", "OnButton_Select"));
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectList"));
    EXPECT_TRUE(RunUntil([this] { return IsTold("k_WAR_DEFENDERS_WAIT"); }, 20));
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5") && ComesIn("PanelMenuAllianceWarEventObject"));
    EXPECT_EQ(ui.Text("PanelMenuAllianceWarEventObject", "labelDesc"), Localize("k_WAR_INFO_RESERVE"));
}

TEST_F(AllianceWarScreen, ARobotHasTheSameRarityInTheListOfMembersAsOnTheMap) {
    ASSERT_TRUE(JoinAndOpen());
    ASSERT_TRUE(GoTo(War().WarProgressionData().match_end_ts + 60, DEFENSE));
    DefendingCharacterData krillo(eCharacterNames::Krillo, eRarity::STAR_1, 0, 0, 1140, 0);
    krillo.m_NodeID = 0;
    ActiveMemberInfo maya{.UserName = "maya", .m_ListOfDefendingCharacters = {krillo}};
    War().DefenseMap.PlaceDefenders({maya});
    auto& guard = War().DefenseMap.episodeData->GetNode(0, 0)->m_nodeFightList[0]->m_opponentList[0];
    eRarity rarity = guard->m_characterDetails->m_characterRarity;
    EXPECT_GT(rarity, eRarity::STAR_1) << "robots with one star are never that strong";
    auto& row = Layout::Make<PanelPopupAllianceWarParticipantObject>(UIRoot::Get().Object());
    row.EnableParticipant(maya.UserName, 0, 0, &maya);
    auto* frame = row.Object().FindChild("spritesCharacterFrame")->Get<engine::UISprite>();
    EXPECT_EQ(frame->SpriteName(), SquadLook::GetCharacterFrame(rarity, false));
}

}  // namespace
