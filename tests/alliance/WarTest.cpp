// Tests wars between alliances, from enlisting to the reward.
#include <algorithm>
#include <atomic>
#include <functional>
#include <map>
#include <numeric>
#include <optional>
#include <set>

#include "alliance/AllianceManager.h"
#include "alliance/AllianceMessage.h"
#include "alliance/AllianceTexts.h"
#include "alliance/war/AllianceSquadData.h"
#include "alliance/war/AllianceWarAPI.h"
#include "alliance/war/AllianceWarManager.h"
#include "alliance/war/AllianceWarRules.h"
#include "alliance/war/SharedWar.h"
#include "config/GameVariableAPI.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "config/inbox/Inbox.h"
#include "core/CharacterTypes.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/widgets/UIRoot.h"
#include "fight/fighter/Contender.h"
#include "localservice/Calendar.h"
#include "localservice/ChatRooms.h"
#include "localservice/ClanEvents.h"
#include "localservice/ClanLife.h"
#include "localservice/ClanPoints.h"
#include "localservice/ClanWars.h"
#include "localservice/Clans.h"
#include "online/Asked.h"
#include "online/Line.h"
#include "online/backend/OBManager.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivities.h"
#include "online/clan/QV_ClanActivity.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_League.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "platform/internet/Online.h"
#include "player/PlayerData.h"
#include "player/PlayerModeEnergy.h"
#include "player/ProfileSelectData.h"
#include "player/SquadUpgrade.h"
#include "player/TeamSystem.h"
#include "player/items/EconomyEvents.h"
#include "player/items/InboxMessage.h"
#include "player/items/ItemInfo.h"
#include "player/items/PlayerWallet.h"
#include "progression/EpisodeData.h"
#include "progression/MapEvents.h"
#include "progression/MapPosition.h"
#include "progression/NodeFight.h"
#include "progression/PlayedMap.h"
#include "progression/PlayerProfileData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/ModeData.h"
#include "robots/CharacterDetails.h"
#include "robots/WholeRating.h"
#include "screens/OnService.h"
#include "screens/alliance/AllianceActions.h"
#include "screens/alliance/AllianceBadges.h"
#include "ui/events/PanelNotificationEvents.h"

namespace {

using S = QV_AsyncMultiplayer;
using enum eAllianceWarStates;

// Plays a war in the running game, step by step. Tests usually call Enter, then Join or Found,
// then BeginNextWar, and move through the phases with GoTo. War() looks up the manager at the
// moment of the call, so the helpers still work after StartAgain; don't keep a reference to the
// manager across a restart.
class Wars : public OnService, public engine::Tracked {
protected:
    // Some tests register listeners with the fixture as their owner, and those listeners capture
    // the test's local variables. The body of this destructor runs before the base classes are
    // destroyed, so the mark has expired before the rest is taken down.
    ~Wars() override { ExpireMark(); }
    static AllianceWarManager& War() { return *AllianceWarManager::Instance; }
    // Waits for the running requests, then lets one more second pass (60 frames), so that the game
    // can react to the last answer. Use it before checking that something has not changed, because
    // RunUntil can't wait for nothing to happen.
    static void Settle() {
        EXPECT_TRUE(RunUntil([] { return !S::IsBusy(); }, 20));
        engine::RunFrames(60);
    }
    // Must succeed before the other helpers are used: they dereference CurrentEventData without
    // checking it, and it stays empty until the events have been loaded.
    bool Enter() {
        return OpenEvents() && RunUntil([] { return bool(War().CurrentEventData()); }, 20);
    }
    bool Join() {  // joins an alliance of bots
        auto found = Asked(SearchClans::Where({{"membership", "open"}}));
        // Chooses an alliance with room for more players, because other players join it in some tests.
        auto hasRoom = [](auto& clan) { return clan->memberMax - clan->memberCount > 5; };
        // Six free places are the least that counts as room: an alliance with 24 of 30 members is
        // taken, one with 25 is not. If none fits, the check against the end comes before the
        // dereference, and Join returns false.
        auto own = std::ranges::find_if(found->clans, hasRoom);
        return own != found->clans.end() && Asked(JoinClan::Own(**own)) &&
               RunUntil([] { return AllianceManager::IsInAlliance() && War().IsEnlisted(); }, 20);
    }
    // Founds an alliance that the player owns. In contrast to Join, it waits for CanParticipate
    // and not for IsEnlisted, because a new alliance isn't enlisted yet. Tests that need a rival
    // call AttemptEnlist afterwards.
    bool Found() {
        return Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "open"}})) &&
               RunUntil([] { return AllianceManager::IsInAlliance() && War().CanParticipate(); }, 20);
    }
    // Sets the clock to a moment of the war, and waits until the war has this status in the game.
    bool GoTo(std::int64_t moment, eAllianceWarStates status) {
        // The clock must be set before the service is asked for the time, because the game takes
        // over the new moment from that answer. A false result means that the answer or the status
        // didn't come within the time limit.
        now = moment;
        return Comes(S::OnCurrentTimeSuccessEvent, [] { S::Instance->GetCurrentTime(); }) &&
               RunUntil([=] { return War().WarStatus() == status; }, 30);
    }
    // The history begins with the newest war, so the entry at 0 is compared. The check for an
    // empty history must come first, because this also runs as a condition while the history is
    // still loading.
    static bool IsCounted() {
        return !War().History().empty() && War().History()[0].LeagueID == War().CurrentEventData()->LeagueID();
    }
    // Counts the war rewards in the whole inbox, whichever war they are for. Tests therefore
    // compare totals: after one rewarded war, the number must still be 1 when the next war has
    // begun.
    static long Prizes() {
        return std::ranges::count_if(Inbox::GetAllRewardList(),
                                     [](auto& message) { return message->uniqueIdForDev.ends_with("WAR"); });
    }
    // Keeps the old war's id as a copy, since the event data are looked up anew after the restart.
    // The clock goes to one hour after the old war's end. Waiting for a different id comes first,
    // because until then the status could still be that of the old war.
    bool BeginNextWar() {
        std::string last = War().CurrentEventData()->LeagueID();
        now = War().CurrentEventData()->league->endTimeStamp + 3600;
        return StartAgain() &&
               RunUntil([&] { return War().CurrentEventData() && War().CurrentEventData()->LeagueID() != last; }, 30) &&
               RunUntil([] { return War().WarStatus() == ENLISTING; }, 30);
    }
    // Turns a call that answers through a callback into a plain result. The optional tells "no
    // answer yet" from "answered with false", so the wait also ends early on a refusal. False
    // therefore stands for a refusal or for no answer within the limit.
    template <class Act>
    bool Succeeds(Act act) {
        std::optional<bool> result;
        act(Callback<bool>([&](bool success) { result = success; }));
        return RunUntil([&] { return result.has_value(); }, 20) && *result;
    }
    // Puts the player's strongest robots into the team for this war, here in the game. Some tests
    // then send the defenders with UpdateActiveMemberData, others wait until the game has sent
    // them on its own.
    void FillTeam(eGameMode mode, int robots) {
        Team& team = *PlayerData::Instance->m_teamSystem->GetTeam(mode);
        std::vector<SquadInfo> squad;
        for (auto& robot : PlayerData::Instance->GetTopCharacters(robots)) squad.push_back(robot->Info());
        team.SetCharactersForSlots(mode, squad, War().CurrentEventData()->LeagueID());
    }
    // Wins at a node without playing the fight: reserve the node, let time pass, finish the node
    // and save. An ASSERT in here ends only this function, so a test that must not go on after a
    // failure wraps the call in ASSERT_NO_FATAL_FAILURE.
    void WinAt(int node) {
        MapPosition::Current() = {{.m_gameMode = eGameMode::ALLIANCE_WAR}};
        ASSERT_TRUE(Succeeds([&](auto done) { War().TryGetFightAccessLock(node, done); }));
        EXPECT_TRUE(War().HasFightLock(node));
        now += 20;  // the service doesn't believe in shorter fights
        // FinishNode has no parameter and works on the current node, so the index must be set
        // first. SaveProgress comes last, because it sends what FinishNode has changed and leads
        // to the release of the node.
        War().MapData.m_currentNodeIndex = node;
        War().MapData.FinishNode();
        War().MapData.SaveProgress();
        ASSERT_TRUE(RunUntil([&] { return !War().HasFightLock(node); }, 20)) << "the place is released after the fight";
    }
    // Lets another member fight at a place. The service believes in no shorter fight.
    void FightAt(int node, const std::string& clan, const UserId& member) {
        // The text must be the same as that of the game's own lock, or the service wouldn't
        // connect it with the node. For node 3 it is the fixed beginning, the war's id and ":3".
        const std::string lock =
            fmt::format("|<WAR>|-|<FightAccess>|-:{}:{}", War().CurrentEventData()->LeagueID(), node);
        ASSERT_TRUE(Asked(Elsewhere<AcquireClanLock>{{clan, member, lock, 60}}));
        ASSERT_TRUE(Asked(Elsewhere<ReleaseClanLock>{{clan, member, lock}}));
        // The clock moves on after the release, but before the caller writes the shared map. The
        // service compares the report of a captured node with the start of the fight, so the time
        // must pass between these two steps.
        now += 20;
    }
    // Loses a fight after taking half of the opponent's health. The player must get half of the reward, and the other
    // half must be left for the next member.
    static void LoseHalfwayAt(int node) {
        WarMapData& map = War().MapData;
        map.m_currentNodeIndex = node;
        // Looks up the cash in the current prize of the node's first fight. It is asked again
        // after the fight, because the prize shrinks by the part that has been paid.
        auto prize = [&] {
            for (auto& item : map.PrizeOf(*map.GetCurrentNode()->m_nodeFightList[0]))
                if (item.IsMoney(eCurrency::Cash)) return item.m_quantity;
            return 0;
        };
        auto cash = [] { return int(PlayerData::Instance->m_wallet->Balance(eCurrency::Cash)); };
        // Both values must be read before the opponent's health changes. Afterwards, the prize is
        // already reduced and the starting point would be lost.
        const int whole = prize(), before = cash();
        map.SetOpponentHealthAfterFight(0, node, 0, 0, float(map.GetCurrentNode()->GetOpponent(0, 0)->m_health) / 2);
        map.ResetWinStreak(), map.SaveProgress();
        // The reward may differ from one half by 1 and by two percent of the whole, for rounding.
        // With a prize of 200, the player must get between 95 and 105. The next check has no
        // tolerance: what was paid and what is left must add up to the whole prize exactly.
        EXPECT_NEAR(cash() - before, whole / 2, 1 + whole / 50);
        EXPECT_EQ(prize(), whole - (cash() - before));
    }
    // The alliance's news about captured nodes and maps: only the player's own, or only those of the other members.
    static std::vector<std::string> NewsOfPlaces(bool ofPlayer) {
        std::vector<std::string> texts;
        for (auto& one : AllianceTexts::News(S::Instance->Clan()->activities->Activities())) {
            // The kind of news is in the tag alone, so the text can stay empty here. Other news,
            // such as that about the war's end, is dropped before the texts are made.
            auto state = AllianceMessage::Read(one->tag, "").state;
            bool isPlace = state == eAllianceActivityCustomMessageState::WAR_PLACE ||
                           state == eAllianceActivityCustomMessageState::WAR_MAP;
            if (isPlace && one->IsCreatedByMe() == ofPlayer) texts.push_back(AllianceTexts::Activity(*one));
        }
        // Sorted, so that tests can compare with a sorted list of expected texts and don't depend
        // on the order in which the news arrived.
        std::ranges::sort(texts);
        return texts;
    }
};

// Adds a second war on the same days to the event calendar.
struct SecondWar {
    // Reads the shipped calendar, copies the plans of type 30, which are the wars, and adds the
    // copies as type 29. A list of types 30 and 31 becomes 30, 31, 29. The loop runs over the
    // plans as read and not over the growing list. The path has its initializer in the class, so
    // it is ready when this body runs.
    SecondWar() {
        const Json plans = *Json::Parse(*Files::Read(Files::ContentFolder() + "/localservice/events.json"));
        Json all = plans["events"];
        for (Json plan : plans["events"].Items())
            if (plan["type_id"].Text() == "30") plan.Set("type_id", "29"), all.Add(plan);
        EXPECT_TRUE(Files::Keep(path, Json::Object({{"events", all}}).Print()));
    }
    ~SecondWar() { Files::Remove(path); }
    const std::string path = TestFolder() + "/offered/events.json";
};
// SecondWar must stay the first base. Bases are built in this order and destroyed in reverse, so
// the changed calendar exists before the game of the Wars fixture starts, and is removed after
// that game has ended.
class WarsAtOnce : SecondWar, public Wars {
protected:
    // Makes one of the running wars the current one. After that, War() answers for this war,
    // including its map and points. It waits for a rival as well, so it can succeed only once the
    // rivals are known, and the league must be one of an existing event.
    static bool LookAt(const std::string& league) {
        AllianceWarManager::LookAt(*EventManager::Instance->GetEventWRTLeagueID(league));
        return RunUntil([&] { return War().CurrentEventData()->LeagueID() == league && War().Rival(); }, 60);
    }
};

// Both wars come from the same plan, so they run on the same days, and one set of times moves the
// two through their phases. The defender is put into the team once and must appear in both wars.
TEST_F(WarsAtOnce, EachWarHasItsOwnMapAndReward) {
    ASSERT_TRUE(Enter() && Join() && BeginNextWar());
    std::vector<std::string> wars;
    for (auto& war : AllianceWarManager::Running()) wars.push_back(war->LeagueID());
    ASSERT_EQ(wars.size(), 2u);
    const AllianceWarProgressionData times = War().WarProgressionData();
    FillTeam(eGameMode::ALLIANCE_DEFENSE, 1);
    ASSERT_TRUE(GoTo(times.match_end_ts - 600, DEFENSE));
    for (const std::string& war : wars) {
        ASSERT_TRUE(LookAt(war));
        EXPECT_TRUE(RunUntil([] { return War().GetActiveMemberInfo(S::userName); }, 60))
            << "the player's defender is in both wars";
    }
    ASSERT_TRUE(GoTo(times.defense_end_ts + 60, BATTLE));
    // Reads the map at the time of the call, so the answer belongs to the war that was chosen last
    // with LookAt. That's why node 0 is free again in the second round of the loop, though the
    // player has just taken it in the first war.
    auto isMine = [](int node) { return War().MapData.Places.at(std::size_t(node)).CapturedBy == S::userName; };
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(LookAt(wars[std::size_t(i)]));
        ASSERT_TRUE(RunUntil([] { return War().CanAttack(); }, 60));
        EXPECT_FALSE(isMine(0));
        ASSERT_NO_FATAL_FAILURE(WinAt(0));
    }
    ASSERT_TRUE(LookAt(wars[0]));
    EXPECT_TRUE(RunUntil([&] { return isMine(0); }, 60)) << "the taken place is still known";
    ASSERT_TRUE(GoTo(times.war_end_ts + 60, RESULT));
    // Two wars were fought, so two rewards must arrive. The same number is checked again after the
    // next restart, where a war that was paid twice would show as 3.
    EXPECT_TRUE(RunUntil([] { return Prizes() == 2; }, 300)) << Prizes();
    ASSERT_TRUE(LookAt(wars[1]));
    EXPECT_GT(War().Points(), 0) << "the result can still be read";
    ASSERT_TRUE(BeginNextWar());
    Settle();
    EXPECT_EQ(Prizes(), 2);
}

// Changes a setting in the shipped variables themselves, which outlive the test. The destructor
// must switch it on again, or the tests that run later in this process would have no wars.
struct SwitchOff {
    SwitchOff() { IsOn() = false; }
    ~SwitchOff() { IsOn() = true; }
    static bool& IsOn() {
        return const_cast<GameVariables&>(GameVariables::Shipped()).m_AllianceWarConstants.EnableWarTab;
    }
};
// The switch is the first base, so the wars are already off when the fixture starts the game, and
// go on again after the fixture is destroyed.
class WarsSwitchedOff : SwitchOff, public Wars {};

TEST_F(WarsSwitchedOff, NoBadgeInvitesThePlayerToWars) {
    // The alliance is created by hand here, because Found waits for CanParticipate, and this stays
    // false while wars are switched off.
    ASSERT_TRUE(OpenEvents() && Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}})));
    ASSERT_TRUE(RunUntil([] { return AllianceManager::IsInAlliance(); }, 20));
    Settle();
    // Proves that a war is running. Without this check, the test could pass simply because there
    // is no war a badge could point to.
    ASSERT_FALSE(EventManager::Instance->GetEvents(eGameMode::ALLIANCE_WAR, QV_LeagueStatus::Started).empty());
    EXPECT_FALSE(War().CanParticipate());
    EXPECT_EQ(AllianceBadges::War(), 0);
}

// Follows one member through a whole war: defending, moving the defender, attacking, the result
// and the reward, and then the start of the next war. The later steps build on the earlier ones,
// for example the number of attempts and the nodes that are open.
TEST_F(Wars, AMemberWhoDefendsAndAttacksIsRewardedOnce) {
    ASSERT_TRUE(Enter());
    ASSERT_TRUE(Join());
    ASSERT_TRUE(BeginNextWar());
    // A copy, so that these moments stay those of this war. After the next BeginNextWar, the times
    // must be read again, as is done at the end of the test.
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts - 600, DEFENSE)) << "the phase begins as soon as a rival is known";
    ASSERT_TRUE(War().Rival());
    EXPECT_TRUE(War().Rival()->m_ActiveMemberInfoList.empty()) << "the rival's defenders aren't visible yet";
    EXPECT_FALSE(War().CanAttack());

    FillTeam(eGameMode::ALLIANCE_DEFENSE, 1);
    CharacterSlot& slot = PlayerData::Instance->m_teamSystem->m_allianceDefenseTeam.m_characterSlots[0];
    slot.m_SlotColor = slot.GetCharacter()->m_characterColors;
    ASSERT_TRUE(Succeeds([](auto done) { War().UpdateActiveMemberData(done); }));
    const ActiveMemberInfo* own = War().GetActiveMemberInfo(S::userName);
    ASSERT_TRUE(own && own->m_ListOfDefendingCharacters.size() == 1);
    int place = own->m_ListOfDefendingCharacters[0].m_NodeID;
    EXPECT_EQ(place, 0) << "all robots of the map are stronger than a beginner's";
    EXPECT_EQ(War().DefenseMap.episodeData->GetNode(0, place)->GetOpponent(0, 0)->m_eName,
              own->m_ListOfDefendingCharacters[0].m_eName);
    // This call comes before the lock is taken, so it must change nothing. It fails quietly, which
    // is why the defender's node is checked afterwards and not a result.
    War().PlaceDefender(0, 3);
    EXPECT_EQ(own->m_ListOfDefendingCharacters[0].m_NodeID, place) << "moving needs the lock";
    std::size_t known = War().Members().size();
    now = times.defense_end_ts - 3600;
    ASSERT_TRUE(Succeeds([](auto done) { War().TryGetEditAccessLock(done); }));
    EXPECT_GT(War().Members().size(), known) << "taking the lock loads the other members' defenders";
    // Moves the defender in the game only, as SaveDefence isn't called. After 400 seconds the move
    // must be undone, and the lock has to be taken again before the second move.
    War().SwapDefenders(place, 9);
    ASSERT_TRUE(GoTo(now + 400, DEFENSE));
    // Looks up the member's data at each call. The list of members is loaded again while the test
    // waits, so a pointer from before might no longer fit.
    auto placeOfOwn = [] { return War().GetActiveMemberInfo(S::userName)->m_ListOfDefendingCharacters[0].m_NodeID; };
    EXPECT_TRUE(RunUntil([&] { return placeOfOwn() == place; }, 20)) << "the move wasn't saved in time";
    ASSERT_TRUE(Succeeds([](auto done) { War().TryGetEditAccessLock(done); }));
    War().SwapDefenders(place, 10);
    ASSERT_TRUE(Succeeds([](auto done) { War().SaveDefence(done); }));
    EXPECT_EQ(placeOfOwn(), 10);
    // The opponent that attackers meet at the node is compared with the player's robot. A robot
    // rated 200 must stand there with about 220, give or take 1.
    float strength = War().DefenseMap.episodeData->GetNode(0, 10)->GetOpponent(0, 0)->m_characterDetails->m_CharRating;
    EXPECT_NEAR(strength, slot.GetCharacter()->m_CharRating * 1.1f, 1) << "with the bonus of its place";

    ASSERT_TRUE(GoTo(times.defense_end_ts + 60, BATTLE));
    // The rival's defenders were hidden during the defense phase. The attacks below start when
    // they have arrived, so that the map is complete.
    ASSERT_TRUE(RunUntil([] { return !War().Rival()->m_ActiveMemberInfoList.empty(); }, 20));
    EXPECT_FALSE(War().MapData.GetNodePlayable(1));
    WinAt(0);
    EXPECT_TRUE(War().MapData.GetNodePlayable(1)) << "a taken place opens the next ones";
    WinAt(1);
    WarMapData& map = War().MapData;
    // WinAt changes the map data directly and raises no events of a played fight. The test
    // therefore enters the node and raises them itself, in the order of a real fight: first the
    // end, then the settled result, which the analytics read.
    PlayedMap::Enter(eGameMode::ALLIANCE_WAR, map.episodeData, *map.episodeData->GetNode(0, 1));
    MapEvents::OnFightEnds(), MapEvents::OnFightSettled({.won = true});
    EXPECT_TRUE(IsTold("Alliance_Event_Fight_Rewards_Currency"))
        << "analytics tell the developers which reward a place has given";
    EXPECT_EQ(Files::Read(Files::DataFolder() + "/analytics.txt")->find("ALLIANCE_SHARDS"), std::string::npos)
        << "a place gives no shards";
    EXPECT_EQ(War().MemberScores()[0].userName, S::userName);
    EXPECT_EQ(War().MemberScores()[0].places, 2);
    // Two nodes have been taken. The test of the service's own count further down gets 140 points
    // for one node that was won at the first attempt, and 2 * 140 is 280.
    EXPECT_GE(War().Points(), 280);
    auto counted = [] { return War().CurrentEventData()->Score(); };
    EXPECT_TRUE(RunUntil([&] { return counted() == War().MemberScores()[0].points; }, 20))
        << "points on the leaderboard: " << counted();
    auto robot = PlayerData::Instance->GetTopCharacters(1)[0];
    // Two kits are used in one step, so the shared count must go from 0 to 2. The count is kept in
    // the same record as the defenders. Sending the defenders again afterwards must not set it
    // back.
    EconomyEvents::OnKitUsed(*robot, ItemInfo(eItemCategory::HEAL_REVIVE_KIT, 0), 0, 2);
    auto kits = [] { return War().GetActiveMemberInfo(S::userName)->KitsUsed; };
    EXPECT_TRUE(RunUntil([&] { return kits() == 2; }, 20)) << "the other members see it";
    ASSERT_TRUE(Succeeds([](auto done) { War().UpdateActiveMemberData(done); }));
    EXPECT_EQ(kits(), 2) << "sending other robots doesn't change it";
    // Counts the abilities of the opponent at node 8. SetFights must run before each count,
    // because it works out what other nodes lend. The count is 1 while node 3 is undefeated and 0
    // once it has been won.
    auto lent = [] {
        EpisodeNode& node = *War().MapData.episodeData->GetNode(0, 8);
        PlayedMap::SetFights(node);
        return Contender(node.GetOpponent(0, 0)->m_characterDetails).GetDynamicAbilities().size();
    };
    EXPECT_EQ(lent(), 1u) << "an undefeated place lends its ability";
    WinAt(3);
    EXPECT_EQ(lent(), 0u);
    // Node 2 is still free here. The lost fight counts as an attempt, too, which matters for the
    // sum of attempts further down.
    LoseHalfwayAt(2);

    auto pays = [](bool isWon) { return War().Rewards(isWon).at(0).m_quantity; };
    // Kept from before the end of the war, to compare with the same two values afterwards. The
    // result may change the alliance's rating, but the reward that was promised for this war must
    // stay.
    const std::pair promised(pays(true), pays(false));
    // As if the player had opened another event of the alliance since the last fight.
    PlayerData::Instance->m_lastAllianceLeagueId = "310001";
    ASSERT_TRUE(GoTo(times.war_end_ts + 60, RESULT));
    ASSERT_TRUE(RunUntil(IsCounted, 120));
    const PastWar& past = War().History()[0];
    EXPECT_EQ(past.Points, War().Points());
    // The points of the war consist of the points for defenders and those of the members who
    // attacked. If one part were counted twice or left out, this sum would differ from the total
    // in the history.
    int sum = War().DefenderPoints();
    for (auto& [name, points] : past.Members) sum += points;
    EXPECT_EQ(sum, past.Points);
    EXPECT_EQ(promised, std::pair(pays(true), pays(false))) << "the result changes only the rewards of the next war";
    // Adds up the attempts at the nodes of the map. The player has made four: wins at 0, 1 and 3
    // and the lost fight at 2. Only a sum above 4 proves that other members have attacked.
    auto tries = [] {
        return std::accumulate(War().MapData.Places.begin(), War().MapData.Places.end(), 0,
                               [](int sum, const WarPlace& place) { return sum + place.Attempts; });
    };
    EXPECT_TRUE(RunUntil([&] { return tries() > 4; }, 30)) << "the other members have fought, too";
    EXPECT_TRUE(RunUntil([] { return NewsOfPlaces(false).size() == 1; }, 30))
        << "of the bots' news, only the latest is shown";
    EXPECT_GT(past.RivalPoints, 0);
    EXPECT_EQ(Prizes(), 1);
    // The restart reads the history and the inbox again. The finished war is still the newest in
    // the history then, and must not be paid a second time.
    ASSERT_TRUE(BeginNextWar());
    Settle();
    EXPECT_EQ(Prizes(), 1);
    // Reads the times again, since a new war has begun. No team is filled here: the defenders from
    // the last war must be sent again without the player's help.
    ASSERT_TRUE(GoTo(War().WarProgressionData().match_end_ts - 600, DEFENSE));
    EXPECT_TRUE(RunUntil([] { return War().GetActiveMemberInfo(S::userName); }, 20))
        << "the player's defenders take part again";
}

// Replaces the second node of the shipped map with one that has no robot. Such a node keeps its
// index, but must be treated as passed when the nodes behind it open, and must not count when the
// map is checked for completeness.
TEST_F(Wars, ANodeWithoutARobotIsSkipped) {
    ASSERT_TRUE(Enter());
    const std::string name = std::string(EpisodeData::AssetPath) + "Event_AllianceWar.txt";
    std::string text = GameVariableAPI::GetLocalFileData(name);
    // The inner search finds the first node; the outer one starts one character later and finds
    // the second, which is the node with index 1. The replacement ends before the line break, so
    // that the rest of the file keeps its form.
    const std::size_t second = text.find("{\"m_nodeType\"", text.find("{\"m_nodeType\"") + 1);
    text.replace(second, text.find('\n', second) - second, "{\"m_nodeType\": \"PLACEMENT_NODE\"},");
    // The changed map must be listed and stored before the map data are built below, since
    // Initialize reads the asset.
    GameVariableAPI::Current()->files.emplace_back(Json::Object({{"name", name}}));
    ASSERT_TRUE(Files::Keep(GameVariableAPI::GetFilePath(name), text));
    WarMapData map(eGameMode::ALLIANCE_WAR);
    map.Initialize(*War().CurrentEventData());
    ASSERT_EQ(map.Places.size(), 12u);
    // This defender claims node 1, where no robot can stand. PlaceDefenders must get along with
    // such a record, because it can come from other members' data.
    ActiveMemberInfo lost{.UserName = "Ana", .m_ListOfDefendingCharacters = {DefendingCharacterData()}};
    lost.m_ListOfDefendingCharacters[0].m_NodeID = 1;
    map.PlaceDefenders({lost});
    EXPECT_FALSE(map.GetNodePlayable(1));
    EXPECT_FALSE(map.GetNodePlayable(3)) << "the place can't be reached yet";
    // The list has one entry and the map has 12 places, so a shorter record must be accepted.
    // Ben's capture of node 0 opens node 3, though nothing can be taken at node 1 between them.
    map.MergePlaces({{.CapturedBy = "Ben"}});
    EXPECT_FALSE(map.GetNodePlayable(1)) << "there is nothing to take";
    EXPECT_TRUE(map.GetNodePlayable(3)) << "the place behind it is open";
    // Eleven places are taken, and the one without a robot is left empty. The map must still count
    // as complete, or it could not be finished.
    std::vector<WarPlace> all(12, {.CapturedBy = "Ben"});
    all[1] = {};
    map.MergePlaces(all);
    EXPECT_TRUE(map.IsAllTaken());
}

// In this test, the war's map comes from the event's plan, and is one path without branches.
TEST_F(Wars, AMemberWhoOpensThePathGetsTheRewardsOnIt) {
    // Builds a map of four nodes: fights at 0 and 3, and between them 7 gold at node 1 and a box
    // at node 2. These two can't be fought for, so winning at node 0 must pass over them and open
    // node 3.
    ASSERT_TRUE(Enter());
    const Ptr<EpisodeData> plan = EpisodeData::FromAsset("Event_AllianceWar");
    auto& places = plan->GetDifficulty(0).Nodes;
    places.resize(4);
    places[1]->m_nodeType = eNodeType::REWARD_ONLY;
    places[1]->m_nodeReward = Reward({{eCurrency::Gold, 7}});
    places[2]->m_nodeType = eNodeType::REWARD_BOX;
    places[2]->m_nodeReward = Reward({{eItemCategory::REWARD_BOX, Number(eRewardBoxTier::REWARD_BOX_1), -1, 1}});
    // A new event on the same league gets the changed plan in packed form. Initialize must prefer
    // this plan to the shipped map: the check for 4 places below would see 12 otherwise.
    EventData war(War().CurrentEventData()->league);
    war.missionData = plan->Pack();
    WarMapData map(eGameMode::ALLIANCE_WAR);
    map.Initialize(war);
    ASSERT_EQ(map.Places.size(), 4u);
    EXPECT_FALSE(map.GetNodePlayable(3)) << "without branches, places open one after the other";
    auto gold = [] { return PlayerData::Instance->m_wallet->Gold(); };
    int boxes = 0;
    // The listener belongs to the fixture and counts in a local variable of the test. The gold is
    // paid as soon as the path passes it, while the box waits, so the two are checked at different
    // times.
    MapEvents::OnBoxOpened.Add(this, [&](auto&&...) { ++boxes; });
    const std::int64_t before = gold();
    // The result tells whether the path goes on: true after node 0, because node 3 has opened, and
    // false after node 3, the last one.
    EXPECT_TRUE(map.FinishNode());
    EXPECT_EQ(gold(), before + 7);
    EXPECT_TRUE(map.GetNodePlayable(3));
    EXPECT_EQ(boxes, 0);
    map.m_currentNodeIndex = 3;
    EXPECT_FALSE(map.FinishNode());
    EXPECT_EQ(boxes, 1) << "boxes are opened with the last place";
}

// The rules are added to the event itself and so are the same for both modes. The first check,
// before there are any, shows that the rules seen later come from the added data and not from the
// shipped event.
TEST_F(Wars, OnlyAttackersMustMeetTheEntryRules) {
    ASSERT_TRUE(Enter());
    EXPECT_FALSE(WarMapData(eGameMode::ALLIANCE_WAR).EntryRules());
    War().CurrentEventData()->modeData = Make<ModeData>();
    War().CurrentEventData()->modeData->moveGender = {eMoveGender::FEMALE_ONLY};
    EXPECT_TRUE(WarMapData(eGameMode::ALLIANCE_WAR).EntryRules());
    EXPECT_FALSE(WarMapData(eGameMode::ALLIANCE_DEFENSE).EntryRules()) << "defenders have no rules";
}

TEST_F(Wars, ADefenderIsAsStrongAsOnItsOwnersProfile) {
    ASSERT_TRUE(Enter() && Join() && BeginNextWar());
    AllianceWarProgressionData times = War().WarProgressionData();
    // The clock stops in the defense phase first and then goes on to the battle. The rival is
    // known from the first step on, and the second one makes its defenders visible.
    ASSERT_TRUE(GoTo(times.match_end_ts - 600, DEFENSE) && GoTo(times.defense_end_ts + 60, BATTLE));
    ASSERT_TRUE(RunUntil([] { return War().Rival()->m_ActiveMemberInfoList.size() > 3; }, 20));
    // Compares the robot on the war map with the one on the owner's profile, which is a separate
    // record on the service. Both must name the same robot, rating and rank, because players look
    // at profiles to judge a rival.
    for (const ActiveMemberInfo& member : War().Rival()->m_ActiveMemberInfoList) {
        auto owner = Asked(GetProfile::Of(member.UserName));
        ASSERT_TRUE(owner);
        const PlayerProfileData page = PlayerProfileData::Of(**owner);
        const int node = member.m_ListOfDefendingCharacters.at(0).m_NodeID;
        auto met = War().MapData.episodeData->GetNode(0, node)->GetOpponent(0, 0)->m_characterDetails;
        // Asks for as many top robots as the profile has. Entries of this list can be empty, so
        // the search below checks them before it looks at the name.
        auto robots = page.GetTopCharacters(page.totalNumberOfHeroes);
        auto best =
            std::ranges::find_if(robots, [&](auto& one) { return one && one->m_character->m_eNames == met->m_eNames; });
        ASSERT_NE(best, robots.end()) << NameOf(met->m_eNames);
        const CharacterDetails& shown = *(*best)->m_character;
        EXPECT_EQ(met->Info(), shown.Info());
        EXPECT_EQ(WholeRating(met->m_CharRating), WholeRating(shown.m_CharRating)) << met->Info().Text();
        EXPECT_EQ(met->m_currentRank, shown.m_currentRank) << met->Info().Text();
    }
}

TEST_F(Wars, OtherMembersSeeTheCurrentAttackers) {
    ASSERT_TRUE(Enter() && Join() && BeginNextWar());
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts - 600, DEFENSE) && GoTo(times.defense_end_ts + 60, BATTLE));
    // The second round uses a larger team. If the shared list were extended and not replaced, it
    // would have three attackers after the second round and not two.
    for (int robots : {1, 2}) {
        FillTeam(eGameMode::ALLIANCE_WAR, robots);
        War().MapData.OnFirstBlow();
        EXPECT_TRUE(RunUntil(
            [=] {
                const ActiveMemberInfo* own = War().GetActiveMemberInfo(S::userName);
                return own && own->m_ListOfAttackingCharaters.size() == std::size_t(robots);
            },
            20));
    }
}

// The service handles the request with the used kits, but the game doesn't get a readable answer
// and must ask again. The count must still be right: two kits stay 2 and don't become 4.
TEST_F(Wars, RepairKitsUsedInAWarAreCountedOnceEvenIfAnswersAreLost) {
    ASSERT_TRUE(Enter() && Join() && BeginNextWar());
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts - 600, DEFENSE) && GoTo(times.defense_end_ts + 60, BATTLE));
    MapPosition::Current() = {{.m_gameMode = eGameMode::ALLIANCE_WAR}};
    Settle();
    const std::string address = OBManager::BaseURL();
    // As many answers are spoiled as one request has retries, so that the game gives up for now.
    // With a retry count of 3, three answers are broken and the next one gets through.
    const int most = OBManager::instance->connectionSettings.retryCount;
    std::atomic<int> lost = 0, answered = 0;
    // Stands between the game and the service. Requests that don't mention the kits pass
    // unchanged. The spoiled answer is a JSON text that ends after its first character, so the
    // game can't tell whether the kits have been counted.
    Line line(address, [&](auto& asked, auto& reply) {
        if (asked.body.find("KitsUsed") == std::string::npos) return;
        if (lost == most) ++answered;
        else ++lost, reply.set_content("{", "application/json");
    });
    // From here on, the game talks to the service through the line. The old address is set again
    // at the end of the test, before the line is destroyed together with the other local
    // variables.
    OBManager::SetBaseUrl(OBManager::instance->env, line.Address());
    auto use = [robot = PlayerData::Instance->GetTopCharacters(1)[0]](int kits) {
        EconomyEvents::OnKitUsed(*robot, ItemInfo(eItemCategory::HEAL_REVIVE_KIT, 0), 0, kits);
    };
    auto told = [] {
        const ActiveMemberInfo* own = War().GetActiveMemberInfo(S::userName);
        return own ? own->KitsUsed : 0;
    };
    use(2);
    ASSERT_TRUE(RunUntil([&] { return lost == most; }, 60));
    Settle();
    // Ten seconds later, the game must repeat the request on its own, since nothing in the test
    // asks for it. The total is checked after that, when the service has seen the same two kits
    // several times.
    ASSERT_TRUE(GoTo(now + 10, BATTLE));
    ASSERT_TRUE(RunUntil([&] { return answered > 0; }, 20)) << "the request is repeated";
    Settle();
    EXPECT_EQ(told(), 2);
    // One more kit after the repeated request must add exactly 1. This shows that recognizing a
    // repetition doesn't swallow new kits.
    use(1);
    ASSERT_TRUE(GoTo(now + 10, BATTLE));
    EXPECT_TRUE(RunUntil([&] { return told() == 3; }, 20)) << told();
    OBManager::SetBaseUrl(OBManager::instance->env, address);
    Settle();
}

// Collects the different ratings of the defender that the shared data go through while the robot
// is upgraded four times in a row.
TEST_F(Wars, UpgradesOfADefenderAreSentTogether) {
    ASSERT_TRUE(Enter() && Join() && BeginNextWar());
    ASSERT_TRUE(GoTo(War().WarProgressionData().match_end_ts - 600, DEFENSE));
    FillTeam(eGameMode::ALLIANCE_DEFENSE, 1);
    ASSERT_TRUE(Succeeds([](auto done) { War().UpdateActiveMemberData(done); }));
    Settle();
    std::set<int> heard;
    // Keeps whole numbers in a set, so a refresh that brings the same rating adds nothing. The
    // first call below, before the upgrades, puts the old rating in.
    auto listen = [&] {
        heard.insert(int(War().GetActiveMemberInfo(S::userName)->m_ListOfDefendingCharacters.at(0).m_rating));
    };
    AllianceWarManager::OnRefreshMemsInfoEvent.Add(this, listen);
    listen();
    auto guard = PlayerData::Instance->m_teamSystem->m_allianceDefenseTeam.GetCharacterForSlot(0);
    const float before = guard->m_CharRating;
    // Four upgrades, 90 frames or one and a half seconds apart. Each asks for the XP that is
    // missing to the next level at that moment. The pauses are short enough that the game must
    // still wait for the next upgrade before it sends anything.
    for (int i = 0; i < 4; ++i) {
        SquadUpgrade::NextLevels(*guard, guard->GetRequiredXPToLevelFromCurrent(guard->m_currentLevel + 1));
        engine::RunFrames(90);
    }
    // If the rating grew by less than 1, the old and the new value could be the same whole number,
    // and the count of two values below would prove nothing.
    ASSERT_GT(guard->m_CharRating, before + 2);
    EXPECT_TRUE(RunUntil([&] { return heard.contains(int(guard->m_CharRating)); }, 8));
    EXPECT_EQ(heard.size(), 2u) << "all upgrades are sent together";
    // The outfit is changed directly in the robot, without a call that reports it. The game must
    // notice the difference by itself and send the defender again.
    const auto worn = guard->m_eAppliedOutFit = eCharOutFitIDs(1);
    auto isDressed = [&] {
        return War().GetActiveMemberInfo(S::userName)->m_ListOfDefendingCharacters.at(0).m_eOutFit == worn;
    };
    EXPECT_TRUE(RunUntil(isDressed, 8));
}

// Wins a node for one alliance, moves to another one in the same war and tries to attack there,
// then returns. The service must refuse the attack for the second alliance only.
TEST_F(Wars, AMemberAttacksForOnlyOneAllianceInAWar) {
    ASSERT_TRUE(Enter() && Join() && BeginNextWar());
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts - 600, DEFENSE) && GoTo(times.defense_end_ts + 60, BATTLE));
    ASSERT_TRUE(RunUntil([] { return !War().Rival()->m_ActiveMemberInfoList.empty(); }, 20));
    WinAt(0);
    auto open = Asked(SearchClans::Where({{"membership", "open"}}));
    // Keeps the first alliance's id by value, because S::ClanId() changes with each move and would
    // otherwise mean the current alliance.
    auto isFirst = [id = S::ClanId()](auto& clan) { return clan->id == id; };
    auto first = std::ranges::find_if(open->clans, isFirst);
    ASSERT_TRUE(first != open->clans.end());
    // Moves the player and waits until the game follows: the old rival must be gone before
    // joining, and the new one must be there afterwards. Without the first wait, the old rival
    // could be mistaken for the new one. It returns false for an alliance that gets no rival.
    auto moveTo = [](const QV_Clan& clan) {
        return Asked(LeaveClan{ClanCall::Own()}) && RunUntil([] { return !War().Rival(); }, 20) &&
               Asked(JoinClan::Own(clan)) && RunUntil([&] { return S::ClanId() == clan.id && War().Rival(); }, 60) &&
               RunUntil([] { return War().WarStatus() == BATTLE; }, 20);
    };
    // The search has a side effect: for each candidate with room, it moves the player there. It
    // ends with the first alliance that is in the war, so the player stays in this one. After a
    // candidate without a rival, the next attempt leaves it again.
    auto takesPart = [&](auto& clan) { return !isFirst(clan) && !clan->IsFull() && moveTo(*clan); };
    ASSERT_TRUE(std::ranges::any_of(open->clans, takesPart)) << "most alliances are in the war";
    EXPECT_EQ(War().OtherSide(), (*first)->name);
    EXPECT_FALSE(Succeeds([](auto done) { War().TryGetFightAccessLock(0, done); }));
    ASSERT_TRUE(moveTo(**first));
    // Node 0 was won before the move, so the next node is reserved here.
    EXPECT_TRUE(Succeeds([](auto done) { War().TryGetFightAccessLock(1, done); }))
        << "the player may attack for the first alliance again";
}

// The warning depends on what the player would lose. With only a defender, it names the prize that
// can be kept by returning; after an attack, a second sentence follows. Then the player leaves,
// returns and must still be rewarded.
TEST_F(Wars, LeavingDuringABattleWarnsAboutTheReward) {
    ASSERT_TRUE(Enter() && Join() && BeginNextWar());
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts - 600, DEFENSE));
    FillTeam(eGameMode::ALLIANCE_DEFENSE, 1);
    ASSERT_TRUE(Succeeds([](auto done) { War().UpdateActiveMemberData(done); }));
    ASSERT_TRUE(GoTo(times.defense_end_ts + 60, BATTLE));
    ASSERT_TRUE(RunUntil([] { return !War().Rival()->m_ActiveMemberInfoList.empty(); }, 20));
    // Opens the question whether to leave, compares the end of its text and answers with the left
    // button, which keeps the player in the alliance. Because the end is compared, the first check
    // also shows that the second sentence isn't there yet.
    auto reads = [&](const std::string& loss) {
        AllianceActions::Leave();
        return ShownWithin("PanelPopupYesNo", 5) && ui.Text("PanelPopupYesNo", "labelInfo").ends_with(" " + loss) &&
               Press("PanelPopupYesNo", "OnButton_Left");
    };
    const std::string prize = Localize("k_WAR_LEAVE_PRIZE_BACK");
    EXPECT_TRUE(reads(prize));
    WinAt(0);
    EXPECT_TRUE(reads(prize + " " + Localize("k_WAR_LEAVE")));

    // Looked up before leaving, while S::ClanId() still gives the alliance to which the player
    // will return.
    auto open = Asked(SearchClans::Where({{"membership", "open"}}));
    auto own = std::ranges::find(open->clans, S::ClanId(), [](auto& clan) { return clan->id; });
    ASSERT_TRUE(own != open->clans.end());
    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}) && RunUntil([] { return !War().Rival(); }, 20));
    now += 60;
    ASSERT_TRUE(Asked(JoinClan::Own(**own)) && RunUntil([] { return War().WarStatus() == BATTLE; }, 60));
    ASSERT_TRUE(GoTo(times.war_end_ts + 60, RESULT));
    EXPECT_TRUE(RunUntil([] { return Prizes() == 1; }, 120));
}

TEST_F(Wars, TheLockForMovingDefendersEndsWithTheMembership) {
    ASSERT_TRUE(Enter() && Join() && BeginNextWar());
    ASSERT_TRUE(GoTo(War().WarProgressionData().match_end_ts - 600, DEFENSE));
    ASSERT_TRUE(Succeeds([](auto done) { War().TryGetEditAccessLock(done); }));
    ASSERT_TRUE(War().HasEditLock());
    auto open = Asked(SearchClans::Where({{"membership", "open"}}));
    // Keeps the id by value, since it is compared with the alliances in the list while the
    // player's own id is about to change. Full alliances are left out, as they can't be joined.
    auto isOther = [id = S::ClanId()](auto& clan) { return clan->id != id && !clan->IsFull(); };
    auto other = std::ranges::find_if(open->clans, isOther);
    ASSERT_TRUE(other != open->clans.end());
    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}) && Asked(JoinClan::Own(**other)));
    ASSERT_TRUE(RunUntil([&] { return S::ClanId() == (*other)->id; }, 60));
    engine::RunFrames(12 * 60);  // 12 seconds; a game that wanted to keep the lock would renew it in this time
    EXPECT_FALSE(War().HasEditLock());
}

// The founded alliance has no other members, so the defenders on the map are exactly those that
// this test writes. With a robot on each node, the player's own defender must replace one of them.
TEST_F(Wars, ADefenderReplacesAWeakerRobotOfABotIfNoNodeIsFree) {
    ASSERT_TRUE(Enter() && BeginNextWar() && Found());
    ASSERT_TRUE(Succeeds([](auto done) { War().AttemptEnlist(true, done); }));
    ASSERT_TRUE(GoTo(War().WarProgressionData().match_end_ts - 600, DEFENSE));
    // The beginning of the keys under which the members' defenders are shared. The member's name
    // is added to it, which gives one record for each member.
    const std::string key = SharedWar::KeyOf(War().CurrentEventData()->LeagueID(), SharedWar::MembersWord);
    TextMap guards;
    for (int place = 0; place < int(War().DefenseMap.Places.size()); ++place) {
        // The rating grows with the node: 10 at node 0, 11 at node 1, and so on. The weakest robot
        // is therefore at node 0, where the player's defender is expected.
        DefendingCharacterData krillo(eCharacterNames::Krillo, eRarity::STAR_1, 0, 0, float(10 + place), 0);
        krillo.m_NodeID = place;
        const std::string name = fmt::format("Bot_X{}", place);
        guards[key + name] =
            engine::PrintJson(ActiveMemberInfo{.UserName = name, .m_ListOfDefendingCharacters = {krillo}});
    }
    ASSERT_TRUE(Asked(UpdateClanSavedData::Own(guards)));
    FillTeam(eGameMode::ALLIANCE_DEFENSE, 1);
    ASSERT_TRUE(Succeeds([](auto done) { War().UpdateActiveMemberData(done); }));
    const ActiveMemberInfo* own = War().GetActiveMemberInfo(S::userName);
    ASSERT_TRUE(own && own->m_ListOfDefendingCharacters.size() == 1);
    EXPECT_EQ(own->m_ListOfDefendingCharacters[0].m_NodeID, 0) << "the place of the weakest robot";
}

TEST_F(Wars, NewDefendersReplaceTheMapsOwnRobotsAndMoveNoOtherDefender) {
    ASSERT_TRUE(Enter() && Join() && BeginNextWar());
    ASSERT_TRUE(GoTo(War().WarProgressionData().match_end_ts - 600, DEFENSE));
    // The order of the nodes is kept, so two results can be compared position by position. The
    // ratings are those of the robots that an attacker would meet, whether they are members'
    // defenders or the map's own.
    auto line = [] {  // ratings of the defenders, from the first node to the last
        std::vector<float> ratings;
        for (int place = 0; place < int(War().DefenseMap.Places.size()); ++place) {
            auto& guard = *War().DefenseMap.episodeData->GetNode(0, place)->GetOpponent(0, 0);
            ratings.push_back(guard.m_characterDetails->m_CharRating);
        }
        return ratings;
    };
    // Counts the nodes whose rating differs from before. With 10, 20, 30 before and 10, 25, 30
    // now, the result is 1. Both lists come from the same map and so have the same length.
    auto changed = [&](const std::vector<float>& before) {
        const auto stands = line();
        return std::transform_reduce(before.begin(), before.end(), stands.begin(), 0, std::plus(), std::not_equal_to());
    };
    const auto house = line();
    // One million XP makes the strongest robot much stronger, so that it belongs at the far end of
    // the map. The second robot stays weak and belongs at the other end.
    SquadUpgrade::NextLevels(*PlayerData::Instance->GetTopCharacters(1).at(0), 1'000'000);
    for (int guards : {1, 2}) {  // 1: only a strong defender; 2: also one that is weaker than all others
        SCOPED_TRACE(guards);
        FillTeam(eGameMode::ALLIANCE_DEFENSE, guards);
        ASSERT_TRUE(Succeeds([](auto done) { War().UpdateActiveMemberData(done); }));
        EXPECT_TRUE(std::ranges::is_sorted(line()));
        // The number of changes must equal the number of guards. If a new defender shifted the
        // robots after it by one node, many more nodes would differ, though the ratings would
        // still be sorted.
        EXPECT_EQ(changed(house), guards);
    }
    ASSERT_TRUE(Succeeds([](auto done) { War().TryGetEditAccessLock(done); }));
    const auto before = line();
    War().PlaceDefender(1, 5);
    EXPECT_EQ(changed(before), 2) << "only its old and its new place change";
}

// Two members change the defense at the same time. The player has moved a defender to node 5
// without saving it yet, while ana sends one for the same node. Saving must join both: the moved
// robot stays, and the other gets a free node.
TEST_F(Wars, ADefenderGetsAFreeNodeIfAnotherWasMovedToItsNode) {
    ASSERT_TRUE(Enter() && BeginNextWar() && Found());
    ASSERT_TRUE(Succeeds([](auto done) { War().AttemptEnlist(true, done); }));
    ASSERT_TRUE(GoTo(War().WarProgressionData().match_end_ts - 600, DEFENSE));
    FillTeam(eGameMode::ALLIANCE_DEFENSE, 1);
    ASSERT_TRUE(Succeeds([](auto done) { War().UpdateActiveMemberData(done); }));
    ASSERT_TRUE(Succeeds([](auto done) { War().TryGetEditAccessLock(done); }));
    // Gives -1 for a member who isn't known, which is also the node of a robot without a place.
    // The last check thus covers both: ana's record has arrived, and her robot stands somewhere.
    auto placeOf = [](const std::string& member) {
        const ActiveMemberInfo* info = War().GetActiveMemberInfo(member);
        return info ? info->m_ListOfDefendingCharacters.at(0).m_NodeID : -1;
    };
    constexpr int Wanted = 5;
    War().SwapDefenders(placeOf(S::userName), Wanted);
    DefendingCharacterData krillo(eCharacterNames::Krillo, eRarity::STAR_1, 0, 0, 50, 0);
    krillo.m_NodeID = Wanted;
    const ActiveMemberInfo ana{.UserName = "ana", .m_ListOfDefendingCharacters = {krillo}};
    const std::string key = SharedWar::KeyOf(War().CurrentEventData()->LeagueID(), SharedWar::MembersWord) + "ana";
    // The request doesn't go through the game's own alliance data, as if ana had sent it from her
    // machine. The game learns of it when it saves the defense.
    ASSERT_TRUE(Asked(Elsewhere<UpdateClanSavedData>{UpdateClanSavedData::Own({{key, engine::PrintJson(ana)}})}));
    ASSERT_TRUE(Succeeds([](auto done) { War().SaveDefence(done); }));
    EXPECT_EQ(placeOf(S::userName), Wanted);
    EXPECT_GE(placeOf("ana"), 0);
}

TEST_F(Wars, AnUnsentWinIsSentAtTheNextStart) {
    ASSERT_TRUE(Enter() && Join() && BeginNextWar());
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts - 600, DEFENSE) && GoTo(times.defense_end_ts + 60, BATTLE));
    ASSERT_TRUE(Succeeds([](auto done) { War().TryGetFightAccessLock(0, done); }));
    now += 20;  // the service believes in no shorter fight
    War().MapData.m_currentNodeIndex = 0;
    War().MapData.FinishNode(), War().MapData.SaveProgress();
    // The restart follows directly, without waiting for a frame in which the win could be sent.
    // The game must have stored it on the machine before.
    ASSERT_TRUE(StartAgain());
    auto isTold = [] {
        // This runs while the game is starting, so the service, the alliance and the event may all
        // be missing. Each one is checked before it is used. The player's name in the shared map
        // proves that the capture has arrived.
        Ptr<QV_Clan> clan = S::IsInitialized() ? S::Instance->Clan() : nullptr;
        const std::string* map = clan && War().CurrentEventData()
                                     ? clan->savedData.Find(War().CurrentEventData()->LeagueID() + ":_WarMap")
                                     : nullptr;
        return map && map->find(S::userName) != map->npos;
    };
    EXPECT_TRUE(RunUntil(isTold, 30));
}

// A captured node is sent in two steps, the shared map and then the points. The test cuts the
// connection between them, and the points must follow later, once and in full.
TEST_F(Wars, PointsForACapturedNodeAreSentOnceTheConnectionReturns) {
    ASSERT_TRUE(Enter() && Join() && BeginNextWar());
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts - 600, DEFENSE) && GoTo(times.defense_end_ts + 60, BATTLE));
    ASSERT_TRUE(Succeeds([](auto done) { War().TryGetFightAccessLock(0, done); }));
    now += 20;  // the service believes in no shorter fight
    EventData& war = *War().CurrentEventData();
    const std::string key = SharedWar::KeyOf(war.LeagueID(), SharedWar::MapWord);
    // Goes offline at the very moment when the shared map with the player's name comes back, so
    // the map is saved but the points aren't. The listener uses a local variable of the test, and
    // its owner outlives the test, so it must be removed by hand below.
    QV_Clan::OnSavedDataEvent.Add(&engine::UIRoot::Get(), [&](const QV_Clan& clan) {
        const std::string* map = clan.savedData.Find(key);
        if (map && map->find(S::userName) != map->npos) SetOnlineForTests(false);
    });
    War().MapData.m_currentNodeIndex = 0;
    War().MapData.FinishNode(), War().MapData.SaveProgress();
    EXPECT_TRUE(RunUntil([] { return !Online(); }, 20)) << "the other members know the taken place";
    QV_Clan::OnSavedDataEvent.RemoveAll(&engine::UIRoot::Get());
    Settle();
    EXPECT_LE(war.Score(), 0);
    SetOnlineForTests(true);
    // Asks for the leaderboard again in each round and gives the answer half a second. Comparing
    // for equality, and not for "more than 0", also finds points that were sent twice.
    auto isCounted = [&] {
        EventManager::Instance->GetLeaderboards(war);
        engine::RunFrames(30);
        return war.Score() == War().MapData.OwnPointsAt(0);
    };
    EXPECT_TRUE(RunUntil(isCounted, 60)) << war.Score();
}

// Wins at all nodes in their order, which works because each win opens what comes next. In the
// news, the last capture must be reported as that of the whole map.
TEST_F(Wars, TheNewsTellsAllMembersWhichRobotsThePlayerHasBeaten) {
    ASSERT_TRUE(Enter() && Join() && BeginNextWar());
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts - 600, DEFENSE) && GoTo(times.defense_end_ts + 60, BATTLE));
    ASSERT_TRUE(RunUntil([] { return !War().Rival()->m_ActiveMemberInfoList.empty(); }, 20));
    std::vector<std::string> expected;
    CharacterDetails& fighter = *PlayerData::Instance->AllCharacters().front();
    for (int i = 0; i < int(War().MapData.Places.size()); ++i) {
        std::string robot =
            War().MapData.episodeData->GetNode(0, i)->GetOpponent(0, 0)->m_characterDetails->GetNameDisplay();
        expected.push_back("You beat " + robot + " in the war");
        // The robot is hurt again before each win. It must stay at half its health while nodes are
        // left, and be repaired when the map is complete.
        fighter.SetHealthFactor(0.5f, eGameMode::ALLIANCE_WAR);
        WinAt(i);
        EXPECT_EQ(fighter.HealthFactor(eGameMode::ALLIANCE_WAR), War().MapData.IsAllTaken() ? 1 : 0.5f);
    }
    ASSERT_TRUE(War().MapData.IsAllTaken());
    // The last win has its own text and replaces the usual one for that node, so the number of
    // texts stays the number of nodes. The list is sorted for the comparison, as the news is.
    expected.back() = "You took the last place of " + War().Rival()->ClanName + ": the map is ours!";
    std::ranges::sort(expected);
    EXPECT_TRUE(RunUntil([&] { return NewsOfPlaces(true) == expected; }, 30)) << NewsOfPlaces(true).size();
}

TEST_F(Wars, AWinAfterTheWarsEndCapturesNoNodeAndIsReportedAsTooLateOnce) {
    ASSERT_TRUE(Enter() && Join() && BeginNextWar());
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts - 600, DEFENSE) && GoTo(times.defense_end_ts + 60, BATTLE));
    ASSERT_TRUE(Succeeds([](auto done) { War().TryGetFightAccessLock(0, done); }));
    WarMapData& map = War().MapData;
    map.m_currentNodeIndex = 0;
    // GoTo isn't used here, because it would wait until the game shows the result phase. The game
    // only learns the new time, as if the war had ended during the fight.
    now = times.war_end_ts + 60;
    ASSERT_TRUE(Comes(S::OnCurrentTimeSuccessEvent, [] { S::Instance->GetCurrentTime(); }));
    map.FinishNode(), map.SaveProgress();
    EXPECT_FALSE(map.Places[0].CapturedBy == S::userName);
    EXPECT_TRUE(map.TakeLateWin());
    EXPECT_FALSE(map.TakeLateWin()) << "it is reported only once";
}

// As if the computer had slept during the fight, and another member had captured the node.
TEST_F(Wars, AWinGivesNoPointsIfAnotherMemberHasCapturedTheNodeDuringTheFight) {
    ASSERT_TRUE(Enter() && Join());
    const UserId ana{"username", "ana"};
    // Ana becomes a member before the war begins, so that she may fight in it.
    ASSERT_TRUE(Asked(CreateProfile{ana, {}}) && Asked(Elsewhere<JoinClan>{{S::ClanId(), ana}}));
    ASSERT_TRUE(BeginNextWar());
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts - 600, DEFENSE) && GoTo(times.defense_end_ts + 60, BATTLE));
    // The service must have seen ana fight at node 0, or it wouldn't accept her capture below. Her
    // lock is released again, so the player can still reserve the node.
    ASSERT_NO_FATAL_FAILURE(FightAt(0, S::ClanId(), ana));
    ASSERT_TRUE(Succeeds([](auto done) { War().TryGetFightAccessLock(0, done); }));
    WarMapData& map = War().MapData;
    std::vector<WarPlace> taken(map.Places.size());
    taken[0] = {.CapturedBy = "ana", .Attempts = 1};
    const std::string key = SharedWar::KeyOf(War().CurrentEventData()->LeagueID(), SharedWar::MapWord);
    // Ana's capture is written on the service without telling the game. The player then finishes
    // the same node, and only saving shows that it is already taken.
    ASSERT_TRUE(Asked(
        Elsewhere<UpdateClanSavedData>{UpdateClanSavedData(S::ClanId(), ana, {{key, engine::PrintJson(taken)}})}));
    map.m_currentNodeIndex = 0;
    map.FinishNode(), map.SaveProgress();
    ASSERT_TRUE(RunUntil([&] { return map.Places[0].CapturedBy == "ana" && !War().HasFightLock(0); }, 20));
    // A second win, at a node nobody else has taken. It makes sure that points do arrive, so that
    // the comparison below isn't one of two zeros. The leaderboard must have the points for node 1
    // only.
    WinAt(1);
    auto counted = [] { return War().CurrentEventData()->Score(); };
    ASSERT_TRUE(RunUntil([&] { return counted() > 0; }, 20));
    Settle();
    int points = 0;
    for (auto& member : War().MemberScores()) points += member.userName == S::userName ? member.points : 0;
    EXPECT_EQ(counted(), points);
    // Finishes node 0 once more as a played fight, now that its capture by ana is known. Nothing
    // may be paid, so the list for the result screen must be empty.
    PlayedMap::Enter(eGameMode::ALLIANCE_WAR, map.episodeData, *map.episodeData->GetNode(0, 0));
    map.m_currentNodeIndex = 0;
    map.FinishNode();
    EXPECT_TRUE(PlayedMap::PrizeWon(0).own.empty()) << "the result screen shows no reward";
}

// Another member holds the lock that is needed to write the defenders. The game must not give up
// but try again until the lock is free.
TEST_F(Wars, DefendersThatCouldNotBeSentAreSentLater) {
    ASSERT_TRUE(Enter() && Join());
    const UserId zoe{"username", "Zoe"};  // joins before the war, while the alliance has room
    ASSERT_TRUE(Asked(CreateProfile{zoe, {}}) && Asked(Elsewhere<JoinClan>{{S::ClanId(), zoe}}));
    ASSERT_TRUE(BeginNextWar());
    FillTeam(eGameMode::ALLIANCE_DEFENSE, 1);
    // The clock moves before Zoe takes the lock, so that its 3600 seconds begin at the new time.
    // Otherwise the jump in time could end the lock at once.
    now = War().WarProgressionData().match_end_ts - 600;
    const std::string key = "|<WAR>|-|<MemsInfo>|-";
    ASSERT_TRUE(Asked(AcquireClanLock{S::ClanId(), zoe, key, 3600}))
        << "as if Zoe's game had been closed while it held the lock";
    ASSERT_TRUE(GoTo(now, DEFENSE));
    // In these 20 seconds, the game must have failed to send the defenders. This shows that the
    // lock really blocks it and that the success below comes from a later attempt.
    engine::RunFrames(20 * 60);
    EXPECT_FALSE(War().GetActiveMemberInfo(S::userName));
    ASSERT_TRUE(Asked(ReleaseClanLock{S::ClanId(), zoe, key}));
    EXPECT_TRUE(RunUntil([] { return War().GetActiveMemberInfo(S::userName); }, 60));
}

// Members who only play every other day may miss the day between the end of enlisting and the battle, so they must be
// able to send defenders earlier.
TEST_F(Wars, DefendersSentBeforeTheAllianceEnlistsStandInTheBattle) {
    // A founded alliance isn't enlisted at first, which is what this test needs; Join would find
    // one that already is.
    ASSERT_TRUE(Enter() && BeginNextWar() && Found());
    ASSERT_FALSE(War().IsEnlisted());
    FillTeam(eGameMode::ALLIANCE_DEFENSE, 2);
    ASSERT_TRUE(RunUntil([] { return War().GetActiveMemberInfo(S::userName); }, 60));
    ASSERT_TRUE(Succeeds([](auto done) { War().AttemptEnlist(true, done); }));
    // Jumps over the whole defense phase, with a restart. The defenders must have got their nodes
    // without the player having opened the game in between: a robot without a place would still
    // have a negative number.
    now = War().WarProgressionData().defense_end_ts + 3600;
    ASSERT_TRUE(StartAgain() && RunUntil([] { return War().WarStatus() == BATTLE && War().Rival(); }, 60));
    for (const DefendingCharacterData& robot : War().GetActiveMemberInfo(S::userName)->m_ListOfDefendingCharacters)
        EXPECT_GE(robot.m_NodeID, 0);
    EXPECT_GT(War().DefenderPoints(), 0);
}

// The fight at node 0 is begun but not finished when the game restarts. The mark of the fighter,
// shared with the other members, must disappear, or the node would look occupied.
TEST_F(Wars, ARestartReleasesTheNodeOfAnInterruptedFight) {
    ASSERT_TRUE(Enter() && Join() && BeginNextWar());
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts - 600, DEFENSE) && GoTo(times.defense_end_ts + 60, BATTLE));
    ASSERT_TRUE(Succeeds([](auto done) { War().TryGetFightAccessLock(0, done); }));
    std::string fighter = War().CurrentEventData()->LeagueID() + ":_Fighter-0";
    ASSERT_TRUE(S::Instance->Clan()->savedData.contains(fighter));
    ASSERT_TRUE(StartAgain());
    ASSERT_TRUE(RunUntil([] { return S::IsInitialized() && War().CurrentEventData() && War().IsKnown(); }, 30));
    EXPECT_TRUE(RunUntil([&] { return !S::Instance->Clan()->savedData.contains(fighter); }, 10));
    // The game's own copy of the shared data is loaded again from the service. Before this, the
    // missing mark could have been a change in the game alone.
    ASSERT_TRUE(Asked(GetClanSavedData::Own()));
    EXPECT_FALSE(S::Instance->Clan()->savedData.contains(fighter)) << "on the service, too";
}

// Until the service has told the time, the game uses the machine's clock, which is wrong in this test.
TEST_F(Wars, AWrongClockAtTheStartDoesNotFillTheEnergy) {
    ASSERT_TRUE(Enter());
    // Looks the energy up anew each time, because the player's data are loaded again at the
    // restart.
    auto energy = [] {
        return PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::ALLIANCE_WAR);
    };
    // Worked out before 3 units are used. After the restart the level must be exactly this one,
    // and the waiting time for the next unit must still be running.
    int left = energy()->EnergyLevel() - 3;
    ASSERT_TRUE(energy()->AttemptConsumeEnergy(3));
    ASSERT_TRUE(StartAgain());
    ASSERT_TRUE(RunUntil([] { return S::IsInitialized(); }, 30));
    Settle();
    EXPECT_EQ(energy()->EnergyLevel(), left);
    EXPECT_GT(energy()->m_waitSec, 0);
}

TEST_F(Wars, TheRivalsFinalPointsArriveEvenIfAnotherMemberHasReportedTheResult) {
    ASSERT_TRUE(Enter() && Join() && BeginNextWar());
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts - 600, DEFENSE) && GoTo(times.defense_end_ts + 60, BATTLE));
    ASSERT_TRUE(RunUntil([] { return !War().Rival()->m_ActiveMemberInfoList.empty(); }, 20));
    // Stands for the report of another member: the history names this war, so the player's game
    // finds it counted and doesn't work out the result itself. The rival's final points must be
    // loaded all the same.
    WarPersistentData counted;
    counted.History.push_back({.LeagueID = War().CurrentEventData()->LeagueID()});
    now = times.war_end_ts + 60;
    ASSERT_TRUE(Asked(UpdateClanSavedData::Own({{PersistantDataKey, engine::PrintJson(counted)}})));
    // The game must know the report before it sees the result phase. In the other order, it could
    // count the war itself, and the test would check the usual case.
    ASSERT_TRUE(RunUntil(IsCounted, 20));
    ASSERT_TRUE(GoTo(now, RESULT));
    auto end = Asked(GetMatchMakeInfo(*S::Instance->Clan(), War().CurrentEventData()->LeagueID()));
    ASSERT_TRUE(end);
    // Compares the rival's nodes in the game with those the service gives for the finished war,
    // both as text, so that each field of the places takes part.
    auto isAsAtTheEnd = [&] { return engine::PrintJson(War().Rival()->Places) == engine::PrintJson(end->Places); };
    EXPECT_TRUE(RunUntil(isAsAtTheEnd, 20));
}

TEST_F(Wars, EqualPointsAreADrawWhichIsRewardedLikeADefeat) {
    ASSERT_TRUE(Enter() && Join() && BeginNextWar());
    PastWar war{.LeagueID = War().CurrentEventData()->LeagueID(), .RivalName = "Red Line", .WarRating = 1000};
    war.Points = war.RivalPoints = 1270;
    war.Members[S::userName] = 130;
    const WarPersistentData counted{.LastCompletedRating = 1000, .History = {war}};
    ASSERT_TRUE(GoTo(War().WarProgressionData().war_end_ts + 60, RESULT));
    // Applies an answer to the game as if the service had sent it, without asking the service.
    // This is needed because the service works out a war's result itself and would not accept an
    // invented draw.
    const OBAppStateEntry answer{PersistantDataKey, engine::PrintJson(counted)};
    UpdateClanSavedData::Own({{answer.key, answer.value}}).Keep({.updated_states = {answer}});
    ASSERT_TRUE(RunUntil([] { return Prizes() == 1; }, 20));
    Inbox::Rewards inbox = Inbox::GetAllRewardList();
    auto letter = std::ranges::find_if(inbox, [](auto& one) { return one->uniqueIdForDev.ends_with("WAR"); });
    EXPECT_EQ((*letter)->rewardName, Localize("k_WAR_DRAWN", "Red Line"));
    const auto told = PanelNotificationEvents::GetNotificationsWithTag("Settled");
    ASSERT_EQ(told.size(), 1u);
    EXPECT_EQ(told[0].Message, Localize("k_WAR_PAID", (*letter)->rewardName));
    // The amount in the letter must be the one for a war that wasn't won. The title has its own
    // text for a draw.
    EXPECT_EQ(InboxMessage::ReadRewards((*letter)->rewardData).at(0).m_quantity, War().Rewards(false).at(0).m_quantity);
    QV_ClanActivity news;
    AllianceMessage over{eAllianceActivityCustomMessageState::WAR_OVER, war.LeagueID, {"Red Line", "1270", "1270"}};
    news.activityType = ActivityType::CLAN_CUSTOM_MSG, news.tag = over.Tag(), news.message = over.Text();
    EXPECT_EQ(AllianceTexts::Activity(news), Localize("k_ALLIANCE_ACTIVITY_WAR_DRAWN", "Red Line", 1270, 1270));
    // With equal ratings, a draw changes nothing. A rating of 1000 against 1200 must go up,
    // because a draw was more than could be expected.
    WarScores even = WarScores::Of(1000, 1000), worse = WarScores::Of(1000, 1200);
    EXPECT_EQ(even.DeltaRating(eWarResult::DRAWN), 0);
    EXPECT_GT(worse.DeltaRating(eWarResult::DRAWN), 0) << "against a stronger rival, a draw raises the rating";
}

// The member defends in the first war and then doesn't play until the second one is over. Both
// wars must be counted at the next start, but only the first one gives this member a reward.
TEST_F(Wars, AMemberWhoReturnsAfterTwoWarsIsRewardedForTheFirst) {
    ASSERT_TRUE(Enter());
    ASSERT_TRUE(Join());
    ASSERT_TRUE(BeginNextWar());
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts - 600, DEFENSE));
    FillTeam(eGameMode::ALLIANCE_DEFENSE, 1);
    ASSERT_TRUE(Succeeds([](auto done) { War().UpdateActiveMemberData(done); }));
    std::string first = War().CurrentEventData()->LeagueID();
    ASSERT_TRUE(Asked(UpdateClanSavedData::Own({{first + ":_Fighter-0", "{}"}})))
        << "left by a game that was closed during a fight";
    const QV_League& league = *War().CurrentEventData()->league;
    // Sixty seconds after the first war's end, plus the length of one league: this is the same
    // moment of the next war, so that one has just ended, too.
    now = times.war_end_ts + 60 + league.endTimeStamp - league.startTimeStamp;
    ASSERT_TRUE(StartAgain());
    ASSERT_TRUE(RunUntil([] { return War().WarStatus() == RESULT && IsCounted(); }, 120));
    ASSERT_GE(War().History().size(), 2u);
    // The newest war is at 0, so the first one is at 1.
    EXPECT_EQ(War().History()[1].LeagueID, first);
    EXPECT_TRUE(War().History()[1].Members.Find(S::userName));
    // The keys of a war's shared data begin with its id. The mark of the fighter that was written
    // above must be gone as well, though no fight has released it.
    auto isLeft = [&](auto& shared) { return shared.first.starts_with(first); };
    EXPECT_TRUE(std::ranges::none_of(S::Instance->Clan()->savedData, isLeft)) << "the old war's shared data is deleted";
    EXPECT_EQ(Prizes(), 1);
    std::int64_t toldAs = 0;
    auto isTold = [&] {
        auto news = Asked(GetClanActivities{S::ClanId(), now - 3600, 0, 100});
        // If the request fails, an empty reply takes its place, and the wait goes on with the next
        // attempt. The time of the news is kept for the check below.
        for (auto& one : news ? *news : GetClanActivities::Reply())
            if (AllianceMessage about = AllianceMessage::Read(one->tag, "");
                about.state == eAllianceActivityCustomMessageState::WAR_OVER &&
                about.league == War().History()[0].LeagueID)
                toldAs = one->creationTimeStamp;
        return toldAs > 0;
    };
    EXPECT_TRUE(RunUntil(isTold, 5));
    EXPECT_EQ(toldAs, War().History()[0].Time) << "the news has the time of the war's end";
}

// The player is away for three weeks. Wars take four days, so 21 / 4 gives at least 5 wars that
// the game must add to the history at the next start.
TEST_F(Wars, WarsDuringThePlayersAbsenceAreInTheHistory) {
    constexpr int Weeks = 3, DaysOfWar = 4;
    ASSERT_TRUE(Enter() && Join());
    const std::int64_t left = now;
    now += Weeks * 7 * 86400;
    ASSERT_TRUE(StartAgain());
    ASSERT_TRUE(RunUntil([] { return War().History().size() >= Weeks * 7 / DaysOfWar; }, 60));
    // Goes back from the present through the history, newest war first. Between one end and the
    // next there may be at most the four days of a war and one more; a larger gap means that a war
    // is missing. After the loop, the oldest war is compared with the day of leaving.
    std::int64_t next = now;
    for (const PastWar& war : War().History()) {
        EXPECT_LT(next - war.Time, (DaysOfWar + 1) * 86400) << "a war is missing";
        next = war.Time;
    }
    EXPECT_LT(next - left, (DaysOfWar + 1) * 86400);
    // The duels are kept in a shared record of their own. There must be at least one for each week
    // of absence, and none from before it.
    const auto duels = SharedWar::ReadShared<std::vector<PastWar>>(*S::Instance->Clan(), PastDuelsKey);
    EXPECT_GE(duels.size(), std::size_t(Weeks));
    EXPECT_TRUE(std::ranges::all_of(duels, [=](auto& duel) { return duel.Time > left && duel.Points > 0; }));
}

TEST_F(Wars, AMemberWhoIsRemovedAfterAWarIsStillRewarded) {
    ASSERT_TRUE(Enter() && BeginNextWar() && Found());
    ASSERT_TRUE(Succeeds([](auto done) { War().AttemptEnlist(true, done); }));
    FillTeam(eGameMode::ALLIANCE_DEFENSE, 1);
    ASSERT_TRUE(Succeeds([](auto done) { War().UpdateActiveMemberData(done); }));
    // The ids are kept before the player is removed, since S::ClanId() can't give the old alliance
    // afterwards.
    const UserId zoe{"username", "Zoe"}, own = S::Me();
    const std::string clan = S::ClanId();
    ASSERT_TRUE(Asked(CreateProfile{zoe, {}}) && Asked(Elsewhere<JoinClan>{{clan, zoe}}));
    // Zoe becomes the owner, so that she can remove the player, who has founded the alliance.
    ASSERT_TRUE(Asked(TransferClanOwnership{{ClanCall::Own(), {zoe}}}));
    const PastWar war{.LeagueID = War().CurrentEventData()->LeagueID()};
    const std::string counted = engine::PrintJson(WarPersistentData{.History = {war}});
    now = War().WarProgressionData().war_end_ts + 60;
    // Zoe's game reports the result and then removes the player, before the player's own game has
    // seen the end of the war. At the next start, the reward must be found although the player is
    // no longer a member.
    ASSERT_TRUE(Asked(Elsewhere<UpdateClanSavedData>{UpdateClanSavedData(clan, zoe, {{PersistantDataKey, counted}})}));
    ASSERT_TRUE(Asked(Elsewhere<RemoveClanMember>{{{{clan, zoe}, {own}}}}));
    EXPECT_EQ(Prizes(), 0);
    ASSERT_TRUE(StartAgain());
    EXPECT_TRUE(RunUntil([] { return Prizes() == 1; }, 60));
}

TEST_F(Wars, AWarIsRewardedEvenIfTheClockWasAheadBeforeTheWar) {
    ASSERT_TRUE(Enter() && Join());
    const std::int64_t today = now;
    const QV_League& league = *War().CurrentEventData()->league;
    // Fifty wars ahead of the real date. The game counts a war there, so its records contain one
    // from the future. When the clock is right again, wars with earlier dates must still be
    // rewarded.
    now = War().WarProgressionData().war_end_ts + 60 + 50 * (league.endTimeStamp - league.startTimeStamp);
    ASSERT_TRUE(StartAgain() && RunUntil([] { return War().WarStatus() == RESULT && IsCounted(); }, 120));
    now = today;
    // Waits for the event data first, because BeginNextWar reads the current war at once.
    ASSERT_TRUE(StartAgain() && RunUntil([] { return bool(War().CurrentEventData()); }, 30) && BeginNextWar());
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts - 600, DEFENSE));
    FillTeam(eGameMode::ALLIANCE_DEFENSE, 1);
    ASSERT_TRUE(Succeeds([](auto done) { War().UpdateActiveMemberData(done); }));
    ASSERT_TRUE(GoTo(times.war_end_ts + 60, RESULT));
    EXPECT_TRUE(RunUntil([] { return Prizes() == 1; }, 60));
}

TEST_F(Wars, TheFounderOfAnAllianceCanEnlistItForAWar) {
    ASSERT_TRUE(Enter());
    ASSERT_TRUE(BeginNextWar());
    ASSERT_TRUE(Found());
    EXPECT_FALSE(War().IsEnlisted());
    // Enlists, withdraws and enlists again, so the alliance is in the war at the end. The wait
    // compares with the wanted state, so both directions are tested.
    for (bool enlists : {true, false, true}) {
        ASSERT_TRUE(Succeeds([&](auto done) { War().AttemptEnlist(enlists, done); }));
        EXPECT_TRUE(RunUntil([&] { return War().IsEnlisted() == enlists; }, 5));
    }
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.enlist_end_ts + 60, DEFENSE)) << "the phase begins when the news name the rival";
    EXPECT_FALSE(Succeeds([&](auto done) { War().AttemptEnlist(false, done); })) << "too late";
    ASSERT_TRUE(GoTo(times.defense_end_ts + 60, BATTLE));
    ASSERT_TRUE(RunUntil([] { return !War().Rival()->m_ActiveMemberInfoList.empty(); }, 20));
    ASSERT_TRUE(GoTo(times.war_end_ts + 60, RESULT));
    ASSERT_TRUE(RunUntil(IsCounted, 120));
    EXPECT_GT(War().History()[0].RivalPoints, 0) << "an alliance that doesn't fight is attacked as well";
}

TEST_F(Wars, RequestsAboutAWarNameTheAllianceAndItsLeaderboards) {
    ASSERT_TRUE(Enter());
    ASSERT_TRUE(BeginNextWar());
    ASSERT_TRUE(Found());
    QV_League& league = *War().CurrentEventData()->league;
    // Invented leaderboards with known ids: the first is that of the alliances, the second that of
    // the members. The name of the score is cut out of the field, so scores['sum_x11'] must give
    // x11.
    const Json block = Json::Object({{"lb_id", "7"}, {"lb_target", "groups:clan"}, {"lb_field", "scores['sum_x11']"}});
    league.leaderboardConfigs = {Make<QV_LeaderboardConfig>(block),
                                 Make<QV_LeaderboardConfig>(Json::Object({{"lb_id", "8"}}))};
    const Ptr<QV_Clan> clan = S::Instance->Clan();
    const Json asker = AllianceWarAPI(*clan, league.id).asker;
    EXPECT_EQ(asker["lbId"].Text() + " " + asker["memberLbId"].Text(), "7 8");
    EXPECT_EQ(asker["scoreParam"].Text() + " " + asker["scoreField"].Text(), "x11 scores['sum_x11']");
    EXPECT_EQ(asker["clanName"].Text(), clan->name);
    EXPECT_EQ(asker["clanOwner"].Text(), S::userName);
    EXPECT_TRUE(asker["clanProfileScore"].Has("x20"));
    EXPECT_EQ(asker["clanProfileScore"].Size(), 44u) << "with the alliance's name and id";
    EXPECT_EQ(asker["clanProfileScore"]["name"].Text(), clan->name);
    // For a league that doesn't exist, the request can still be built, with an empty leaderboard
    // id.
    EXPECT_EQ(AllianceWarAPI(*clan, "gone").asker["lbId"].Text(), "");
    EXPECT_TRUE(GetMatchMakeInfo::HasNoOpponent({.err_code = 1013}));
    // An answer counts only if it names the same alliance, league and player. The checks below
    // change the league once and leave all fields out once.
    const Json record = Json::Object({{"clanId", clan->id}, {"leagueId", league.id}, {"userName", S::userName}});
    EXPECT_TRUE(UpdateParticipation(*clan, league.id).IsAnsweredBy(record));
    EXPECT_FALSE(UpdateParticipation(*clan, "gone").IsAnsweredBy(record));
    EXPECT_FALSE(UpdateParticipation(*clan, league.id).IsAnsweredBy(Json::Object())) << "an empty record is no answer";
}

TEST_F(Wars, AnAllianceThatDoesNotEnlistHasNoRival) {
    ASSERT_TRUE(Enter());
    ASSERT_TRUE(BeginNextWar());
    ASSERT_TRUE(Found());
    ASSERT_TRUE(GoTo(War().WarProgressionData().match_end_ts + 60, BYE_CONDITION));
    EXPECT_FALSE(War().CanPerformDefence());
}

// The player's alliance meets one founded by ben, who takes all nodes and then dissolves it. The
// service gives a new rival in the middle of the battle, and the captures by the old one must not
// stay on the map.
TEST_F(Wars, ARivalThatReplacesADissolvedOneStartsWithoutCapturedNodes) {
    ASSERT_TRUE(Enter());
    ASSERT_TRUE(BeginNextWar());
    ASSERT_TRUE(Found());
    const UserId ben{"username", "ben"};
    ASSERT_TRUE(Asked(CreateProfile{ben, {}}));
    Elsewhere<CreateClan> founds{CreateClan::Own({{"name", "Day Shift"}, {"tag", "DAY"}, {"membership", "invite"}})};
    // Ben replaces the player as the owner. The request is sent from elsewhere, so the player's
    // game still has its own alliance. The request to enlist gets ben's name in the same way.
    founds.owner = ben;
    Ptr<QV_Clan> other = *Asked(founds);
    UpdateParticipation enlists(*other, War().CurrentEventData()->LeagueID());
    enlists.asker.Set("userName", ben.id), enlists.status = "1";
    ASSERT_TRUE(Asked(enlists));
    ASSERT_TRUE(Succeeds([&](auto done) { War().AttemptEnlist(true, done); }));
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.enlist_end_ts + 60, DEFENSE));
    ASSERT_EQ(War().Rival()->ClanName, "Day Shift");
    ASSERT_TRUE(GoTo(times.defense_end_ts + 60, BATTLE));
    std::vector<WarPlace> taken(War().DefenseMap.Places.size(), {.CapturedBy = "ben"});
    // The service accepts a captured node only after a fight, so ben fights at each node before
    // the map is written with all captures at once.
    for (int node = 0; node < int(taken.size()); ++node) ASSERT_NO_FATAL_FAILURE(FightAt(node, other->id, ben));
    const std::string map = War().CurrentEventData()->LeagueID() + ":_WarMap";
    ASSERT_TRUE(
        Asked(Elsewhere<UpdateClanSavedData>{UpdateClanSavedData(other->id, ben, {{map, engine::PrintJson(taken)}})}));
    ASSERT_TRUE(RunUntil([] { return War().DefenseMap.IsAllTaken(); }, 120));
    ASSERT_TRUE(Asked(Elsewhere<DeleteClan>{{{other->id, ben}}}));
    // Five minutes later, the game must ask for the rival again. The status is still that of the
    // battle, as the phase doesn't change with the rival.
    ASSERT_TRUE(GoTo(now + 300, BATTLE));
    EXPECT_TRUE(RunUntil([] { return War().Rival()->ClanName != "Day Shift"; }, 120));
    EXPECT_EQ(War().WarStatus(), BATTLE);
    EXPECT_FALSE(War().DefenseMap.IsAllTaken());
}

// While the first win waits to be saved, the player reserves another node. When the first win gets
// through, its node is released, and this must not release the new one.
TEST_F(Wars, TheNextNodeStaysReservedWhileTheLastWinIsStillBeingSaved) {
    ASSERT_TRUE(Enter() && Join());
    const UserId zoe{"username", "Zoe"};
    ASSERT_TRUE(Asked(CreateProfile{zoe, {}}) && Asked(Elsewhere<JoinClan>{{S::ClanId(), zoe}}));
    ASSERT_TRUE(BeginNextWar());
    AllianceWarProgressionData times = War().WarProgressionData();
    ASSERT_TRUE(GoTo(times.match_end_ts - 600, DEFENSE) && GoTo(times.defense_end_ts + 60, BATTLE));
    WinAt(0);
    Settle();
    WarMapData& map = War().MapData;
    // After node 0 is taken, several nodes are open. Two are needed: one to win, and one to
    // reserve while the win is still waiting.
    std::vector<int> open;
    for (int i = 0; i < int(map.Places.size()); ++i)
        if (map.GetNodePlayable(i)) open.push_back(i);
    ASSERT_GE(open.size(), 2u);
    ASSERT_TRUE(Succeeds([&](auto done) { War().TryGetFightAccessLock(open[0], done); }));
    const std::string key = "|<WAR>|-|<WarMapData>|-";
    // As long as Zoe holds this lock, the game can't write the shared map. That keeps the win in
    // the state between "finished" and "saved".
    ASSERT_TRUE(Asked(AcquireClanLock{S::ClanId(), zoe, key, 60})) << "Zoe is writing the shared map";
    map.m_currentNodeIndex = open[0];
    map.FinishNode(), map.SaveProgress();
    engine::RunFrames(120);
    // Not done with Succeeds, because that would wait for the answer right away, and the lock that
    // may delay the answer is released only afterwards.
    std::optional<bool> isHis;
    War().TryGetFightAccessLock(open[1], Callback<bool>([&](bool is) { isHis = is; }));
    engine::RunFrames(120);
    ASSERT_TRUE(Asked(ReleaseClanLock{S::ClanId(), zoe, key}));
    ASSERT_TRUE(RunUntil([&] { return isHis.has_value(); }, 30) && *isHis);
    // Another 20 seconds give the first win time to be saved and its node to be released. The
    // check then asks for the second node.
    engine::RunFrames(60 * 20);
    EXPECT_TRUE(War().HasFightLock(open[1]));
    War().ReleaseFightLock();
}

// Ana and ben have an alliance each. The tests call the local service's functions for wars directly.
class WarCalls : public testing::Test {
protected:
    // Builds a small service with two alliances, each named after its owner, and finds the war
    // that runs at the chosen time. The member variables have their initial values before this
    // body runs. The service reads the time through the function set here, so a test moves it by
    // changing now.
    WarCalls() {
        state.now = [this] { return now; };
        state.events = localservice::EventPlans("");
        for (const char* name : {"ana", "ben"}) {
            std::string player = state.NewAccount(name, Json::Object({{"username", name}}), false);
            Json clan = Json::Object({{"name", name}, {"attributes", Json::Object()}, {"max_member_count", 10}});
            clans[name] = localservice::Clan::Found(state, player, clan).id;
        }
        // With the same moment as start and end, this gives the events that run right now. Type 30
        // is the war, as in the calendar of SecondWar.
        for (const localservice::Turn& turn : localservice::TurnsBetween(state, now, now))
            if (turn.plan["type_id"].Text() == "30") war = turn;
        now = war.start + 60;
    }
    // Calls the handler of a route directly, as a request would reach it. A refusal comes to the
    // test as an exception. The alliance is given by its name in the map of ids, so tests can add
    // further names to it.
    Json Ask(std::string_view path, const std::string& user, const std::string& clan, const char* status = "1") {
        localservice::Call call;
        call.body =
            Json::Object({{"leagueId", war.Id()}, {"userName", user}, {"clanId", clans[clan]}, {"status", status}})
                .Print();
        for (const localservice::Route& route : localservice::WarRoutes())
            if (route.path.ends_with(path)) return route.handler(state, call)["data"];
        return {};
    }
    std::int64_t now = 1'800'000'000;
    localservice::State state{""};
    std::map<std::string, std::string> clans;
    localservice::Turn war;
};

// Walks through the limits of the service: rivals are matched 20 hours after the start, and the
// battle begins after 46. The moments 21 and 47 lie one hour behind these limits.
TEST_F(WarCalls, TwoAlliancesSeeEachOthersDefendersOnlyInTheBattle) {
    EXPECT_THROW(Ask("update", "ben", "ana"), localservice::Refusal) << "only members may enlist an alliance";
    for (const char* name : {"ana", "ben"}) EXPECT_EQ(Ask("update", name, name)["status"].Text(), "1");
    EXPECT_THROW(Ask("fetchOpponentInfo", "ana", "ana"), localservice::Refusal) << "other alliances may still enlist";
    now = war.start + 21 * 3600;
    EXPECT_EQ(Ask("fetchOpponentInfo", "ana", "ana")["clanId"].Text(), clans["ben"]);
    Json told = Ask("fetchOpponentInfo", "ben", "ben");
    EXPECT_EQ(told["clanId"].Text(), clans["ana"]);
    EXPECT_FALSE(told.Has("members"));
    EXPECT_THROW(Ask("update", "ana", "ana", "0"), localservice::Refusal) << "too late";
    // Written directly to the store, in place of a member's request. The rival must be told about
    // this defender at 47 hours; at 21 hours, the answer had no members at all.
    state.store.Put("clandata/" + clans["ana"] + "/" + war.Id() + ":_MemInfo-ana",
                    Json::Object({{"value", R"({"UserName": "ana"})"}}));
    now = war.start + 47 * 3600;
    EXPECT_EQ(Ask("fetchOpponentInfo", "ben", "ben")["members"][0]["UserName"].Text(), "ana");
}

// The service must keep what is needed for a result until both sides have asked. Ana's alliance
// asks at once and deletes its data; a member of the rival asks three weeks later.
TEST_F(WarCalls, BothAlliancesGetTheSameResultEvenIfOneAsksForItWeeksLater) {
    // Brings in the bots and their alliances, from which ana's alliance gets its rival.
    localservice::SeedAccounts(state), localservice::SeedClans(state);
    Ask("update", "ana", "ana");
    now = war.start + 50 * 3600;
    // Stored under a name of its own, so that Ask can also be used for the rival further down.
    clans["rival"] = Ask("fetchOpponentInfo", "ana", "ana")["clanId"].Text();
    const std::string own = "clandata/" + clans["ana"] + "/" + war.Id();
    state.store.Put(own + ":_WarMap", Json::Object({{"value", R"([{"CapturedBy":"ana","Attempts":1}])"}}));
    now = war.end + 60;
    const Json places = Ask("fetchOpponentInfo", "ana", "ana")["places"];
    // Deletes the war's data of ana's alliance, as if it had worked out the result and no longer needed them.
    for (auto& [key, shared] : state.store.Below(own)) state.store.Remove(key);

    now += 21 * 86400;
    const std::string eve = state.NewAccount("eve", Json::Object({{"username", "eve"}}), false);
    localservice::Clan rival = localservice::Clan::Find(state, clans["rival"]);
    // Only members may ask for an alliance, so the test needs one in the rival.
    rival.TakeIn(eve, "member", rival.Owner());
    const std::string shared = "clandata/" + clans["rival"] + "/" + war.Id();
    EXPECT_TRUE(state.store.Find(shared + ":_Status"))
        << "without this record, the rival's members wouldn't count the war";
    EXPECT_EQ(Ask("fetchOpponentInfo", "eve", "rival")["places"][0]["CapturedBy"].Text(), "ana");
    // Ana's alliance was told these places right after the war. The rival's own map must still
    // show the same ones, although weeks have passed.
    EXPECT_EQ(Json::Parse(state.store.Get(shared + ":_WarMap")["value"].Text()).Or({}), places);
}

TEST_F(WarCalls, TheServiceWorksOutAWarsResultItselfWhateverAMemberReports) {
    const std::string ana = state.FindAccount("username", "ana"), clan = clans["ana"];
    // The check gets the entry by reference and can change it, so the value that is stored and
    // returned is what the service has made of the report, not what was sent.
    auto write = [&](const std::string& key, const std::string& value) {
        OBAppStateEntry entry{key, value};
        EXPECT_TRUE(localservice::CheckWarRecord(state, clan, ana, entry));
        localservice::Clan::Find(state, clan).Share(key, entry.value);
        return entry.value;
    };
    // A minus sign before the key asks for its deletion. The answer tells only whether the service
    // allows it; nothing is removed here.
    auto mayDelete = [&](const std::string& key) {
        OBAppStateEntry entry{"-" + key, ""};
        return localservice::CheckWarRecord(state, clan, ana, entry);
    };
    for (const char* name : {"ana", "ben"}) Ask("update", name, name);
    const std::string map = war.Id() + ":_WarMap";
    // Ana reports two captures, one for herself and one for ben. The same text is sent before and
    // during the battle, and the service must keep a different part of it each time.
    const char* taken = R"([{"CapturedBy": "ana", "Attempts": 1}, {"CapturedBy": "ben", "Attempts": 1}])";
    now = war.start + 21 * 3600;
    Ask("fetchOpponentInfo", "ana", "ana");
    EXPECT_EQ(write(map, taken).find("ana"), std::string::npos) << "the battle hasn't begun";
    now = war.start + 47 * 3600;
    // Lets the service know that ana has begun a fight at node 0. Together with the minute that
    // passes, this makes her capture believable.
    localservice::BeginWarFight(state, clan, ana, "|<WAR>|-|<FightAccess>|-:" + war.Id() + ":0");
    now += 60;
    EXPECT_EQ(write(map, taken).find("ben"), std::string::npos) << "members take places only for themselves";
    // An empty map is joined with the stored one and doesn't replace it, so a member can't undo a
    // capture.
    EXPECT_NE(write(map, "[]").find("ana"), std::string::npos);
    EXPECT_FALSE(mayDelete(map));

    now = war.end + 60;
    EXPECT_FALSE(mayDelete(map)) << "the war isn't counted yet";
    // The report claims 99,999 points for a player who took no part. The service must ignore this
    // and put in its own count: one node taken by ana, with 140 points.
    const PastWar forged{.LeagueID = war.Id(), .Points = 99'999, .Members = {{"eve", 99'999}}};
    const std::string report = engine::PrintJson(WarPersistentData{9e9, {forged}});
    auto wars = engine::FromJson<WarPersistentData>(write(PersistantDataKey, report)).Or({});
    ASSERT_EQ(wars.History.size(), 1u);
    EXPECT_EQ(wars.History[0].Points, 140);
    EXPECT_EQ(engine::PrintJson(wars.History[0].Members), R"({"ana":140})");
    EXPECT_EQ(wars.LastCompletedRating, 1020);
    // An empty report comes back as the stored record. After the war has been counted, its map is
    // no longer needed, so the same deletion that was refused twice is allowed now.
    EXPECT_EQ(write(PersistantDataKey, "{}"), engine::PrintJson(wars)) << "nobody can delete the past wars";
    EXPECT_FALSE(mayDelete(PersistantDataKey));
    EXPECT_TRUE(mayDelete(map));
}

TEST_F(WarCalls, ABotLeaderEnlistsTheAllianceOnlyBeforeRivalsAreMatched) {
    localservice::SeedAccounts(state), localservice::SeedClans(state);
    // Each case has its own alliance, or the enlistment from the first round would still be there
    // in the second.
    for (int hours : {10, 30}) {  // hours since the war began; the alliances are matched after 20
        localservice::Clan own = localservice::Clan::Find(state, clans[hours < 20 ? "ana" : "ben"]);
        const std::string leader = state.NewAccount("Bot", Json::Object({{"username", "Bot"}}), true);
        // The clock is set before the bot becomes a leader, because the service must see at what
        // time that happened. It is asked much later, at 50 hours, and must decide by the earlier
        // moment.
        now = war.start + hours * 3600;
        own.TakeIn(leader, "member", own.Owner());
        own.HandOver(leader, "co_leader", own.Owner());
        now = war.start + 50 * 3600;
        localservice::PlayEvents(state, own.id);
        EXPECT_EQ(state.store.Find("clandata/" + own.id + "/" + war.Id() + ":_Status") != nullptr, hours < 20);
    }
}

// The rival dissolves during the battle. The new one must have its defenders ready at once, and
// the news must tell of the battle and not of a phase for setting up guards.
TEST_F(WarCalls, ADissolvedRivalIsReplacedByAnotherOne) {
    localservice::SeedAccounts(state), localservice::SeedClans(state);
    for (const char* name : {"ana", "ben"}) Ask("update", name, name);
    now = war.start + 21 * 3600;
    ASSERT_EQ(Ask("fetchOpponentInfo", "ana", "ana")["clanId"].Text(), clans["ben"]);
    now = war.start + 50 * 3600;
    localservice::Clan::Find(state, clans["ben"]).Dissolve();
    const Json told = Ask("fetchOpponentInfo", "ana", "ana");
    EXPECT_NE(told["clanId"].Text(), clans["ben"]);
    EXPECT_GT(told["members"].Size(), 3u);
    const Json latest = localservice::Clan::Find(state, clans["ana"]).Activities(now, 0, 1)[0];
    EXPECT_EQ(AllianceMessage::Read(latest["extra_data"]["tag"].Text(), "").state,
              eAllianceActivityCustomMessageState::WAR_BATTLE)
        << "the members can't set up guards any more";
}

TEST_F(WarCalls, AMemberKeepsAllRecordsAfterANameChange) {
    // The records have the name in different places: in the key, in a field, as a key in a list of
    // points, and in a text with separators. Each of them must be found.
    std::string folder = "clandata/" + clans["ana"] + "/" + war.Id() + ":_";
    auto share = [&](const std::string& key, const char* text) {
        state.store.Put(folder + key, Json::Object({{"value", text}}));
    };
    share("MemInfo-ana", R"({"UserName":"ana","KitsUsed":2})");
    share("WarMap", R"([{"CapturedBy":"ana"},{"CapturedBy":"ben"}])");
    // Here ana is also the name of an alliance and of an unrelated entry. Only the points in
    // Members belong to the player, so the other two must keep the old name.
    share("Data", R"({"ana":1,"History":[{"RivalName":"ana","Members":{"ana":420,"ben":1}}]})");
    share("Reward", R"(007|<|5|<|{"m_UserName":"ana"}|<|multiplier|<|)");
    localservice::FollowNewName(state, state.FindAccount("username", "ana"), "ana", "eva");
    auto shared = [&](const char* key) { return state.store.Get(folder + key)["value"].Text(); };
    EXPECT_EQ(shared("MemInfo-ana"), "");
    EXPECT_EQ(shared("MemInfo-eva"), R"({"UserName":"eva","KitsUsed":2})");
    EXPECT_EQ(shared("WarMap"), R"([{"CapturedBy":"eva"},{"CapturedBy":"ben"}])");
    EXPECT_EQ(shared("Data"), R"({"ana":1,"History":[{"RivalName":"ana","Members":{"eva":420,"ben":1}}]})");
    EXPECT_EQ(shared("Reward"), R"(007|<|5|<|{"m_UserName":"eva"}|<|multiplier|<|)")
        << "a multiplier still belongs to its owner";
}

// Otherwise a member who joins the rival next would have defenders on both sides.
TEST_F(WarCalls, AMemberWhoLeavesBeforeTheBattleTakesTheDefendersAlong) {
    const std::string eve = state.NewAccount("eve", Json::Object({{"username", "eve"}}), false);
    localservice::Clan::Find(state, clans["ana"]).TakeIn(eve, "member", state.FindAccount("username", "ana"));
    const std::string path = "clandata/" + clans["ana"] + "/" + war.Id() + ":_MemInfo-eve";
    // The record is written anew in each round, because the second one deletes it. At 60 hours the
    // battle is on and the defenders stay; at 30 hours they leave with the member.
    for (int hours : {60, 30}) {  // hours since the war began; the battle begins after 46
        now = war.start + hours * 3600;
        state.store.Put(path, Json::Object({{"value", R"({"UserName":"eve","KitsUsed":2,)"
                                                      R"("m_ListOfDefendingCharacters":[{"m_NodeID":3}]})"}}));
        localservice::Clan own = localservice::Clan::Find(state, clans["ana"]);
        localservice::RemoveDefendersOf(state, own, eve);
        EXPECT_EQ(bool(state.store.Get(path)), hours > 46) << hours;
    }
}

TEST_F(WarCalls, BotsDoNotAttackANodeThatAnotherMemberFightsFor) {
    localservice::SeedAccounts(state), localservice::SeedClans(state);
    Ask("update", "ana", "ana");
    now = war.start + 46 * 3600 + 1;  // the battle has just begun, so nobody has fought yet
    std::string rival = Ask("fetchOpponentInfo", "ana", "ana")["clanId"].Text();
    // The lock is put into the store directly and lasts 12 hours. The checks one second before and
    // one second after its end show that it is the lock that holds the bots back. The earlier one
    // has given them almost 12 hours to attack.
    std::int64_t end = now + 12 * 3600;
    state.store.Put("clanlock/" + rival + "/key/|<WAR>|-|<FightAccess>|-:" + war.Id() + ":0",
                    Json::Object({{"end", end}}));
    auto attempts = [&] { return Ask("fetchOpponentInfo", "ana", "ana")["places"][0]["Attempts"].Int(); };
    now = end - 1;
    EXPECT_EQ(attempts(), 0);
    now = end + 1;
    EXPECT_GT(attempts(), 0);
}

TEST_F(WarCalls, ABotAttacksForOnlyOneAllianceInAWar) {
    localservice::SeedAccounts(state), localservice::SeedClans(state);
    for (const char* name : {"ana", "ben"}) Ask("update", name, name);
    now = war.start + 21 * 3600;
    ASSERT_EQ(Ask("fetchOpponentInfo", "ana", "ana")["clanId"].Text(), clans["ben"]);
    localservice::Clan own = localservice::Clan::Find(state, clans["ana"]);
    std::vector<std::string> bots;
    // The keys consist of "account/", which has 8 characters, and the account's number. The first
    // two bots without an alliance join ana's.
    for (auto& [key, account] : state.store.Below("account/"))
        if (std::string bot = key.substr(8);
            bots.size() < 2 && state.IsBot(bot) && localservice::AllianceOf(state, bot).empty())
            own.TakeIn(bot, "member", own.Owner()), bots.push_back(state.Record(bot).UserName());
    // The first bot has already won a node for ben's alliance in this war. When the attacks of
    // ana's alliance are worked out, it must not take part.
    std::vector<WarPlace> wonForBen{{.CapturedBy = bots.at(0)}};
    state.store.Put("clandata/" + clans["ben"] + "/" + war.Id() + ":_WarMap",
                    Json::Object({{"value", engine::PrintJson(wonForBen)}}));
    now = war.start + 92 * 3600;  // the battle's last moment
    int attacks = 0;
    // Ben's side asks, so these are the nodes that ana's alliance has attacked.
    const Json places = Ask("fetchOpponentInfo", "ben", "ben")["places"];
    for (const Json& place : places.Items()) {
        EXPECT_NE(place["CapturedBy"].Text(), bots[0]);
        attacks += place["Attempts"].Int();
    }
    EXPECT_EQ(attacks, 4) << "the other bot attacks instead";
}

TEST_F(WarCalls, MembersWhoJoinDuringABattleCauseNoFurtherAttacks) {
    localservice::SeedAccounts(state), localservice::SeedClans(state);
    Ask("update", "ana", "ana");
    now = war.start + 70 * 3600;
    auto attacks = [&] {
        int sum = 0;
        const Json places = Ask("fetchOpponentInfo", "ana", "ana")["places"];
        for (const Json& place : places.Items()) sum += place["Attempts"].Int();
        return sum;
    };
    const int before = attacks();
    EXPECT_GT(before, 0);
    localservice::Clan own = localservice::Clan::Find(state, clans["ana"]);
    // Fills ana's alliance up with free accounts. The attacks are worked out from the past when
    // someone asks, so members who joined later must not change a sum that was already told.
    for (auto& [key, account] : state.store.Below("account/"))
        if (localservice::AllianceOf(state, key.substr(8)).empty() && !own.IsFull())
            own.TakeIn(key.substr(8), "member", own.Owner());
    EXPECT_TRUE(own.IsFull());
    EXPECT_EQ(attacks(), before);
}

TEST_F(WarCalls, BotsDefendersAreAboutAsStrongAsThePlayersRobots) {
    std::string ana = state.FindAccount("username", "ana");
    localservice::PlayerRecord record = state.Record(ana);
    ProfileSelectData shown;
    // Ana's profile shows five robots with an average rating of 400. It must be stored before the
    // bots are made, because their strength follows it.
    shown.m_numCharactersUsedForPrestige = 5, shown.m_sumCharacterRatingForPrestige = 5 * 400;
    record.attribs.Set("customData", shown.Pack());
    state.Keep(ana, record);
    localservice::SeedAccounts(state), localservice::SeedClans(state);
    Ask("update", "ana", "ana");
    now = war.start + 47 * 3600;
    Json members = Ask("fetchOpponentInfo", "ana", "ana")["members"];
    ASSERT_GT(members.Size(), 3u);
    for (const Json& member : members.Items()) {
        double rating = member["m_ListOfDefendingCharacters"][0]["m_rating"].Double();
        EXPECT_TRUE(rating >= 200 && rating <= 500) << rating;
        PlayerProfileData page;
        page.Load(state.Record(state.FindAccount("username", member["UserName"].Text())).attribs["extras"].Text());
        ASSERT_TRUE(page.GetTopCharacters(1)[0]) << member["UserName"].Text();
        // The profile's best robot must have at least 95 percent of the defender's rating. For a
        // defender of 300, that is 285.
        EXPECT_GE(page.GetTopCharacters(1)[0]->CharacterRating(), 0.95 * rating)
            << "the bot's profile has the robot that defends";
    }
    localservice::Clan rival = localservice::Clan::Find(state, Ask("fetchOpponentInfo", "ana", "ana")["clanId"].Text());
    double together = 0;
    // Adds up the members' own scores, to compare them with the sum that is stored for the
    // alliance. New robots for the war change both, and they must not drift apart.
    for (auto& [number, member] : rival.Members().Members())
        together += state.Record(number).profile_scores["hp"].Double();
    EXPECT_EQ(rival.record["scores"]["hp"].Double(), together)
        << "the alliance's rating includes the new robots at once";
    for (auto& [key, account] : state.store.Below("account/"))
        if (localservice::AllianceOf(state, key.substr(8)).empty() && !rival.IsFull())
            rival.TakeIn(key.substr(8), "member", rival.Owner());
    EXPECT_EQ(Ask("fetchOpponentInfo", "ana", "ana")["members"].Size(), members.Size())
        << "later members have no defenders";
}

TEST_F(WarCalls, TheLastNodeOfAWarMapIsAlwaysDefendedByAMember) {
    localservice::SeedAccounts(state), localservice::SeedClans(state);
    now = war.start + 50 * 3600;
    std::size_t enlisted = 0;
    // Goes through the alliances and finds the highest node with a member's defender. It stays at
    // -1 for an alliance that isn't in the war, and this one is skipped. The nodes of the 12
    // places go from 0 to 11.
    for (const std::string& id : localservice::Clan::All(state)) {
        localservice::PlayEvents(state, id);
        int last = -1;
        for (auto& [key, guard] : state.store.Below("clandata/" + id + "/" + war.Id() + ":_MemInfo-")) {
            auto member = engine::FromJson<ActiveMemberInfo>((*guard)["value"].Text());
            for (auto& robot : member->m_ListOfDefendingCharacters) last = std::max(last, robot.m_NodeID);
        }
        if (last < 0) continue;
        EXPECT_EQ(last, 11) << localservice::Clan::Find(state, id).Members().Size() << " members";
        ++enlisted;
    }
    // Without this, the test would also pass if no alliance took part.
    EXPECT_GT(enlisted, 5u);
}

TEST_F(WarCalls, SettingUpDefendersHardlyChangesAnAlliancesRating) {
    localservice::SeedAccounts(state), localservice::SeedClans(state);
    now = war.start + 50 * 3600;
    auto strength = [this](const std::string& id) {
        return localservice::Clan::Find(state, id).record["scores"]["hp"].Double();
    };
    const std::vector<std::string> all = localservice::Clan::All(state);
    // Takes the strongest alliance, where new robots for the war should matter least. CatchUp
    // comes before the first reading, so that changes which were due anyway aren't put down to the
    // war.
    const std::string id = *std::ranges::max_element(all, {}, strength);
    localservice::CatchUp(state, id);
    const double before = strength(id);
    localservice::PlayEvents(state, id);
    EXPECT_FALSE(state.store.Below("clandata/" + id + "/" + war.Id() + ":_MemInfo-").empty());
    // One percent is allowed: for a rating of 50,000, the change must stay within 500.
    EXPECT_NEAR(strength(id), before, before / 100) << "for members with few robots, the rating may rise a little";
}

TEST_F(WarCalls, PointsWonOnTheSameDaysAreEqualInADuelAndInASeason) {
    localservice::SeedAccounts(state);
    localservice::Turn duel, season;
    // Moves on day by day until both kinds of events have been found. The clock has then run past
    // the days that matter, so it is set to the last minute of the duel afterwards.
    for (; duel.plan["name"].Text().empty() || season.plan["name"].Text().empty(); now += 86400)
        for (const localservice::Turn& turn : localservice::TurnsBetween(state, now, now)) {
            if (localservice::ModeOf(turn.plan) == "ALLIANCE_RIVAL") duel = turn;
            if (localservice::ModeOf(turn.plan) == "ALLIANCE_SEASONS") season = turn;
        }
    now = duel.end - 60;
    // Works out a member's points in an event as if the member had joined at the given moment.
    auto won = [&](const localservice::Turn& turn, const std::string& number, std::int64_t since) {
        return localservice::MemberScore(state, turn, localservice::BoardsOf(turn).at(1), clans["ana"], number,
                                         Json::Object({{"since", since}}));
    };
    double all = 0;
    for (const std::string& number : state.Accounts()) {
        // Counted from the same moment, one hour after the duel's start, both events must give the
        // same. Counted from the season's start, the season may have more, since it also covers
        // days without this duel.
        double points = won(duel, number, duel.start + 3600);
        EXPECT_EQ(points, won(season, number, duel.start + 3600)) << "points count from the day of joining";
        EXPECT_LE(won(duel, number, season.start), won(season, number, season.start));
        all += points;
    }
    EXPECT_GT(all, 0);
}

TEST(WarRewards, AShareOfZeroPercentGivesNothing) {
    AllianceWarRewards rewards;
    TierAllianceWarReward& row = rewards.m_AllianceWarRewardsList.emplace_back();
    RewardItemOption cash;
    cash.m_rewardItem = {eCurrency::Cash, 10};
    // Both lists give 10 cash, so a member who won and took part gets 20. Then participation falls
    // to 0 percent, which leaves 10, and victory to 1 percent: a tenth of a coin, raised to 1.
    // With a multiplier of 0, even this smallest share is gone.
    for (RewardList* list : {&row.m_VictoryRewardList, &row.m_ParticipationRewardList})
        list->m_rewardItemOptionList = {cash};
    AllianceTierInfo tier;
    auto won = [&] {
        int sum = 0;
        for (const RewardItem& item : rewards.Of(tier, true, true)) sum += item.m_quantity;
        return sum;
    };
    EXPECT_EQ(won(), 20);
    row.ParticipationFullRwdExporationPercentage = 0;
    EXPECT_EQ(won(), 10);
    row.VictoryFullRwdExporationPercentage = 1;
    EXPECT_EQ(won(), 1) << "the smallest share is one item";
    tier.MuliplierVal = 0;
    EXPECT_EQ(won(), 0);
}

TEST(WarRecords, RobotsInReserveMakeTheCaptainStronger) {
    auto at = [](int place, float rating) {
        DefendingCharacterData robot(eCharacterNames::Zada, eRarity::STAR_1, 0, 0, rating, 0);
        robot.m_NodeID = place;
        return robot;
    };
    // The number 11 is the last node, and -1 is a robot without a node. Ana's robot at 11 is the
    // captain. Ben has two robots in reserve, cai has one and a defender elsewhere, and dee has no
    // reserve.
    std::vector<ActiveMemberInfo> members{{"ana", {}, {at(11, 100), at(-1, 90)}},
                                          {"ben", {}, {at(-1, 500), at(-1, 50)}},
                                          {"cai", {}, {at(-1, 10), at(3, 400)}},
                                          {"dee", {}, {at(4, 80)}}};
    SlotData captain = AllianceSquadData::Captain(members, 11);
    EXPECT_EQ(captain.ownedby, "ana");
    // Ben's two robots add 20 together, as the rating is 140 with ben and 120 after ben is erased.
    // Their own ratings of 500 and 50 don't matter. The strength is the rating divided by the
    // captain's own 100.
    EXPECT_EQ(captain.resultantCharacter.CombatRating, 140) << "each member counts once";
    EXPECT_FLOAT_EQ(AllianceSquadData::Strength(captain), 1.4f);
    EXPECT_TRUE(AllianceSquadData::Captain(members, 5).ownedby.empty());
    members.erase(members.begin() + 1);
    EXPECT_EQ(AllianceSquadData::Captain(members, 11).resultantCharacter.CombatRating, 120)
        << "a member who has left no longer helps";
    // Without ana, nobody defends node 11, so the result has no owner. The same is true above for
    // node 5, where no robot stands.
    members.erase(members.begin());
    EXPECT_TRUE(AllianceSquadData::Captain(members, 11).ownedby.empty());
}

TEST(WarRecords, MergingTwoRecordsOfANodeLosesNoProgress) {
    // The first merge brings the capture and the lower health of 120, and keeps the higher number
    // of attempts, 2. Ben's record comes after the capture, so neither his 5 attempts nor his
    // health of -1 is taken over.
    WarPlace one{"", 2, 300}, other{"ana", 1, 120}, late{"ben", 5, -1};
    one.Merge(other), one.Merge(late);
    EXPECT_EQ(one.CapturedBy, "ana") << "the first member keeps the place";
    EXPECT_EQ(one.Attempts, 2);
    EXPECT_EQ(one.Health, 120);
}

}  // namespace
