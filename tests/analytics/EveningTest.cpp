#include <functional>
#include <regex>
#include <span>

#include "alliance/events/AllianceEventProgressionData.h"
#include "config/GameVariables.h"
#include "core/BoostTypes.h"
#include "core/CharacterTypes.h"
#include "core/ItemCategory.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/widgets/UIInput.h"
#include "engine/widgets/UIRoot.h"
#include "fight/FightTypes.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightInfo.h"
#include "fight/match/InitBaseGame.h"
#include "fight/match/MatchKinds.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "hub/GameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/TutorialProgressionData.h"
#include "player/items/BeltBonus.h"
#include "player/items/Boosts.h"
#include "player/items/EconomyEvents.h"
#include "player/items/InboxMessage.h"
#include "player/items/PlayerWallet.h"
#include "player/items/XpLevels.h"
#include "player/offers/OfferManager.h"
#include "player/offers/OfferWarehouse.h"
#include "progression/EpisodeNode.h"
#include "progression/GoalEvents.h"
#include "progression/MapEvents.h"
#include "progression/MapPosition.h"
#include "progression/PlayedMap.h"
#include "progression/PlayerProgressionData.h"
#include "progression/PvEProgressionData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/ModeData.h"
#include "progression/versus/PvPSeasons.h"
#include "progression/versus/VersusBout.h"
#include "robots/CharacterDetails.h"
#include "robots/RobotStats.h"
#include "robots/SynergyConfig.h"
#include "screens/OnService.h"
#include "screens/frame/UIManager.h"
#include "screens/home/UIFeed.h"
#include "screens/squad/PanelPopupRepair.h"
#include "screens/squadselect/PanelMenuSquadSelectTeamEvents.h"
#include "shop/ItemShop.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuEventsEvents.h"
#include "ui/events/PanelMenuHomeEvents.h"
#include "ui/events/PanelMenuSocialEvents.h"
#include "ui/events/PanelMenuSquadInfoEvents.h"
#include "ui/events/PanelMenuStoreEvents.h"
#include "ui/events/PanelMenuVersusEvents.h"

namespace {

// Does what a player may do in an evening, and reads the reports about it from the analytics file.
class Evening : public OnService {
protected:
    struct Moment {
        const char* name;
        std::function<bool()> happens;
        std::vector<const char*> lines;  // expected reports in this order; others may come between them
    };

    std::vector<std::string> News() {  // the reports since the last call, without their times
        std::vector<std::string> lines =
            engine::Split(Files::Read(Files::DataFolder() + "/analytics.txt").Or({}), '\n');
        lines.erase(lines.begin(), lines.begin() + std::ptrdiff_t(std::exchange(known_, lines.size() - 1)));
        lines.pop_back();
        for (std::string& line : lines) line = line.substr(line.find('\t') + 1);
        return lines;
    }
    bool Go(std::string_view tab, std::string_view panel) {  // opens a page, and closes popups on the way
        auto isThere = [&] {
            if (ui.Find(panel)) return true;
            PopupManager::Instance->AttemptClosePopup();
            if (ui.CanPress("PanelMenuNavigation", tab)) ui.Press("PanelMenuNavigation", tab);
            return false;
        };
        bool isShown = RunUntil(isThere, 20);
        engine::RunFrames(60);
        return isShown;
    }
    bool Fight() {  // chooses the robots, and wins the fight
        if (!EnterFight()) return false;
        engine::RunFrames(120);
        Fight::Current().End(true);
        GameManager::Instance->AttemptChangeState(eGameState::MENU);
        return RunUntil([] { return UIManager::State() == UIManager::UIState::MENU; }, 60);
    }
    bool PlayStory() { return Press("PanelMenuHome", "OnButton_Fight") && Fight(); }
    bool Upgrade() {
        PlayerData::Instance->m_wallet->AttemptCredit(eCurrency::Cash, 1000);
        PlayerData::Instance->m_PlayerInventory->Add({eItemCategory::CHAR_LEVELUP_MATERIAL, eTierType::TIER_2});
        if (!Go("Nav_1", "PanelMenuSquadInfoSelect") || !Press("PanelMenuSquadInfoSelectObject", "OnButton_Select"))
            return false;
        engine::RunFrames(60);
        bool isDone = Press("PanelMenuSquadInfoUpgradeObject", "OnButton_Select") &&
                      Press("PanelMenuSquadInfoDetails", "OnButton_Upgrade") &&
                      ShownWithin("PanelMenuSquadInfoLevelUp", 5) &&
                      RunUntil([this] { return ui.CanPress("PanelMenuSquadInfoDetails", "OnButton_Moves"); }, 15);
        UIManager::Instance->OnInput_Back();
        return isDone;
    }
    bool Buy() {
        return Go("Nav_7", "PanelMenuStore") && Press("PanelMenuStore", "Section_4") &&
               Press("PanelMenuStore", "zelt2.heal_revive_kit.heal_kit") &&
               Press("PanelPopupStoreItemInfo", "OnButton_Purchase") && TakeRewards();
    }
    bool PlayEvent() {
        if (!OpenMap(true)) return false;
        engine::RunFrames(60);
        return Press("00_Node", "OnButton_Select") && Fight();
    }
    bool OpenVersus() {
        Reach(8);
        if (!Go("Nav_3", "PanelPopupLogin")) return false;
        UIInput::Selected()->Type("Rusty");
        return Press("PanelPopupLogin", "OnButton_Create") && ShownWithin("PanelMenuVersusModeObject", 30);
    }
    bool PlayVersus() {
        if (!Go("Nav_3", "PanelMenuVersusModeObject") || !Press("PanelMenuVersusModeObject", "OnButton_Select") ||
            !ShownWithin("PanelMenuSquadSelectTeam", 10))
            return false;
        engine::RunFrames(60);
        return Press("PanelMenuSquadSelectTeam", "OnButton_SelectList") && ShownWithin("PanelMenuVersusMatch", 30) &&
               Press("PanelMenuVersusMatch", "OnButton_Accept") && Fight();
    }
    void Live(std::span<const Moment> evening) {
        for (const Moment& moment : evening) {
            ASSERT_TRUE(moment.happens()) << moment.name;
            std::vector<std::string> told = News();
            auto line = told.begin();
            for (const char* wanted : moment.lines) {
                std::regex pattern(wanted);
                line = std::find_if(line, told.end(), [&](auto& text) { return std::regex_match(text, pattern); });
                ASSERT_NE(line, told.end()) << moment.name << ": " << wanted << "\n" << engine::Join(told, "\n");
            }
        }
    }

private:
    std::size_t known_ = 0;
};

}  // namespace

TEST_F(Evening, AnalyticsReportItsMainMomentsInOrder) {
    const Moment evening[] = {
        {"he starts the game",
         [this] { return Start(); },
         {"GameLoadingQVComplete\t[0-9.]+", "SERVER_BASE_URL\thttp://127.0.0.1:[0-9]+", "Session_Start\t1;0;20;.*",
          "Gold_Bal_Init\t100", "EULA\tContinue", "Robot_Added\tGourd_Helm;Unowned;.*"}},
        {"he wins a fight of the story",
         [this] { return PlayStory(); },
         {"PVE_Begin_Episode\tSEO0_EP0_NODE0[^;]*;(?!Empty|Locked).*", "PVE_Fight_Start\tSEO0_EP0_NODE0\\|EASY\\|.*",
          "Wallet_Update\t.*;Source\t1\t[0-9]+\t[0-9]+",
          "PVE_Fight_End\tSEO0_EP0_NODE0.*;1;Win;.*;Source\t1\t[0-9]+\t[0-9]+", "PVE_Fight_Level_Up_Rewards\t.*",
          "PVE_Episode_End\tSEO0_EP0\\|EASY;Reward;.*"}},
        {"a robot gets stronger",
         [this] { return Upgrade(); },
         {"Wallet_Update\t.*;Sink\t1\t75\t[0-9]+", "Robot_Upgrade\t[A-Za-z0-9_]+;Level_Up;1;.*;Sink\t1\t75\t[0-9]+"}},
        {"he buys a kit",
         [this] { return Buy(); },
         {"Store\tk_STORE_SUPPLIES\\|4;;.*", "Store\tk_STORE_SUPPLIES\\|4;zelt2.heal_revive_kit.heal_kit;;.*",
          "Store\tk_STORE_SUPPLIES\\|4;zelt2.heal_revive_kit.heal_kit;Successful;HEAL_KIT;1;.*\t1\t60\t[0-9]+"}},
        {"he comes to the other players",
         [this] { return OpenVersus(); },
         {"Player_Level_Achieved\t8;.*", "LOGIN_CREATED\tRusty;.*", "Profile_Selection\tCreate_New", "User_Id\t.+",
          "LOGIN_SUCCESSFULL\tRusty;.*", "Login\t.*;Rusty;.*"}},
        {"he fights another player's robots",
         [this] { return PlayVersus(); },
         {"PvP1_Enter\t1V1;.*", "PvP1_Add_Robot\t1V1;[A-Z].*", "PvP1_Find_Match\t1V1;.*;Sink\t1\t10\t[0-9]+",
          "PvP1_Fight_Start\t1V1;.*", "PvP1_Fight_End\t1v1;[A-Z].*;Win;1\\|1\\|0\\|1;.*"}},
        {"he goes from there to the store",
         [this] { return Go("Nav_7", "PanelMenuStore"); },
         {"Store\t[^;]*;;;;;;[0-9]+;;VERSUS;;;SINGLE;0_1_1V1;;;.*"}},
        {"and back to it from his messages",
         [] {
             for (auto screen : {UIManager::MenuState::SOCIAL, UIManager::MenuState::STORE}) {
                 UIManager::OnMenuUITransitionEvent(screen);
                 engine::RunFrames(60);
             }
             return true;
         },
         {"Store\t[^;]*;;;;;;[0-9]+;;SOCIAL;;;;.*"}},
        {"he reaches the second milestone of the season, which was 2000 points long",
         [] { return PvPSeasons::Active()->UpdateProgress(-1, 3005); },
         {"PvP_Global_Milestone\t[^;]*;[0-9]+;2\\|7;3005\\|2000;.*;Source\t0\t32\t[0-9]+"}},
    };
    Live(evening);
}

TEST_F(Evening, AnalyticsReportALiveEvent) {
    const Moment evening[] = {
        {"he sees the events", [this] { return OpenEvents(); }, {"Session_Start\t.*", "Login\t.*;Rusty;.*"}},
        {"he plays one",
         [this] { return PlayEvent(); },
         {"Events_Begin\tEV.*;YES;;.*", "Events_Node_Selection\t.*NODE0.*", "Events_Begin\tEV.*;YES;;(YES ;0;.*|NO)",
          "Events_Fight_Start\t.*NODE0.*", "Events_Fight_End\t.*NODE0.*;Win;.*"}},
        {"he takes an advantage where there is a choice",
         [] {
             PvEProgressionData& map = *MapPosition::Current().m_PvEEvent->m_PvEMode;
             EpisodeNode& node = *map.GetCurrentNode();
             node.SetUserChosenEnhancement({eEnhancementType::ENHANCE_HEALTH, 1.5f, eEnhancementPlayer::PLAYER});
             MapEvents::OnNodeEntered(map, node);
             return true;
         },
         {"Events_Node_Selection_Enhancements\t.*;ENHANCE_HEALTH\\|1.5;.*;Player;.*"}},
        {"he takes another name",
         [] {
             AskService(UpdateUserName("Dusty"));
             return RunUntil([] { return QV_SignedIn::Player()->userName == "Dusty"; }, 10);
         },
         {"USERNAME_CHANGED\tDusty;Dusty;;", "Login\t.*;Dusty;.*"}},
        {"he goes to the store when his next fight asks for robots",
         [this] {
             if (!Press("01_Node", "OnButton_Select") || !ShownWithin("PanelMenuSquadSelect", 10)) return false;
             engine::RunFrames(60);
             UIManager::OnMenuUITransitionEvent(UIManager::MenuState::STORE);
             engine::RunFrames(60);
             return true;
         },
         {"Store\t[^;]*;;;;;;[0-9]+;;EVENTS;;;SELECT_SQUAD;EV[0-9]+_NODE1_.*"}},
    };
    Live(evening);
}

// This test needs a suite of its own, because the variables.json that it writes would also affect the other tests.
class SilentEvening : public Evening {};
TEST_F(SilentEvening, AnalyticsReportAlmostNothingWhenSwitchedOff) {
    ASSERT_TRUE(Files::WriteWhole(offered + "/variables.json", R"({"BLOCK_ALL_QVA": "1"})"));
    struct : engine::Tracked {
    } save;
    UIManagerEvents::OnContentReadyEvent.Add(&save, [] { EconomyEvents::OnStashCleared(7); });
    ASSERT_TRUE(Start());
    EXPECT_TRUE(IsTold("Session_Start_Balances")) << "this report is always written";
    for (const std::string& line : News())
        EXPECT_TRUE(line.starts_with("Session_Start_Balances\t") || line.starts_with("Player_Data\t")) << line;
}

// At the end of a map, all robots are repaired. The report must contain their health before that.
TEST_F(Evening, AnalyticsReportTheRobotsHealthAtTheEndOfAFight) {
    ASSERT_TRUE(Start() && Press("PanelMenuHome", "OnButton_Fight") && EnterFight());
    engine::RunFrames(120);
    ZELTHealthManager& health = *Fight::Current().teams.PlayerTagTeam()->Member(0)->HealthMgr();
    const std::string half =
        engine::NumberText(Fight::Current().teams.PlayerTagTeam()->GetPlayerDetails(0)->FullHealth() / 2);
    const std::string wanted = "PVE_Fight_End\t[^;]*;[^;|]*\\|[^;|]*\\|" + half + ";.*;Win;.*";
    auto win = [&health] {
        health.SetCurrentHealth(health.FullHealth() / 2);
        Fight::Current().End(true);
        return true;
    };
    const Moment end[] = {{"he wins the only fight of an episode", win, {wanted.c_str(), "PVE_Episode_End\t.*"}}};
    Live(end);
}

// A title belt multiplies the reward. What the player pays between two rounds must not be subtracted from it.
TEST_F(Evening, AnalyticsReportTheRewardsThatAFightHasReallyGiven) {
    ASSERT_TRUE(Start() && Press("PanelMenuHome", "OnButton_Fight") && EnterFight());
    engine::RunFrames(120);
    PlayerData& player = *PlayerData::Instance;
    player.m_activeBeltBonusList->Win(eGameMode::STORY_MODE, 1.5f, 1000);
    player.m_wallet->AttemptCredit(eCurrency::Cash, 1000);
    auto& fight = const_cast<NodeFight&>(*PlayedMap::NodesFight());
    fight.m_reward = Reward({{eCurrency::Cash, 50}, {eItemCategory::XP, 0, -1, 30}});
    fight.m_beltBonusReward = Reward({{eCurrency::Cash, 20}});
    InitBaseGame::OnRoundOver(eRobotType::NONE);
    player.m_wallet->AttemptDebit(eCurrency::Cash, 100, "Test");
    const std::string wanted =
        fmt::format("PVE_Fight_End\\t.*;Win;[^;]*;[0-9]+\\|45\\|.*;Source\\t1\\t95\\t{}", player.m_wallet->Cash() + 95);
    auto win = [] {
        Fight::Current().End(true);
        return true;
    };
    const Moment end[] = {{"he wins with a belt", win, {wanted.c_str()}}};
    Live(end);
}

// Some robots are stronger in a team with certain others. The report must contain this bonus, although the squad is
// already empty when the fight is reported.
TEST_F(Evening, AnalyticsReportRatingsWithTheTeamsBonus) {
    ASSERT_TRUE(Start() && OpenVersus());
    auto events = [] { return EventManager::Instance->GetEvents(eGameMode::PVP_EVENT, QV_LeagueStatus::Started); };
    ASSERT_TRUE(RunUntil([&] { return !events().empty(); }, 20));
    engine::RunFrames(60);
    PanelMenuVersusEvents::OnVersusEventSelectEvent(events().front());
    ASSERT_TRUE(ShownWithin("PanelMenuSquadSelectTeam", 10));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectTeam") && ShownWithin("PanelMenuVersusMatch", 30));
    const auto squad = VersusBout::Current().Squad();
    ASSERT_EQ(squad.size(), 2u);
    auto data = Make<SynergyData>();
    data->m_fRatingBoost = data->m_fRatingBoostMax = 50;
    SynergyConfig& synergy = squad[0]->m_SynergyList.emplace_back();
    synergy.m_SynergyData = data;
    synergy.m_Requirements.m_eEnablingCharName = {squad[1]->m_IsActualChar};
    const float together = StatsOf(*squad[0], squad, eGameMode::PVP_EVENT).rating;
    ASSERT_GT(together, StatsOf(*squad[0]).rating);
    // The report must name the robots in the order of the squad, not in the order in which they fight.
    const std::string wanted =
        fmt::format("PvP_Fight_End\\t[^;]*;{}\\|[^;|]*\\|[0-9]+\\|{}\\|[^;|]*\\|\\|{}\\|.*", NameOf(squad[0]->m_eNames),
                    engine::NumberText(together), NameOf(squad[1]->m_eNames));
    auto fight = [this] { return Press("PanelMenuVersusMatch", "OnButton_Accept") && Fight(); };
    const Moment end[] = {{"he wins with both", fight, {wanted.c_str()}}};
    Live(end);
}

TEST_F(Evening, AnalyticsReportARivalsDisplayName) {
    ASSERT_TRUE(Start());
    VersusBout& bout = VersusBout::Current();
    bout.Choose(eVersusMode::RIVALS, {});
    bout.opponent = Make<PvPOpponentUserData>();
    bout.opponent->m_username = "Bot_07", bout.opponent->m_oppDisplayName = "Nora";
    auto begin = [] {
        PanelMenuVersusEvents::OnRunBegun();
        return true;
    };
    const Moment moments[] = {
        {"he goes behind her line", begin, {"Rival_Fight_Begin\t(?:[^;]*;){7}[^;|]*\\|Nora;[^;]*;\\d+\\|\\d+;Find"}}};
    Live(moments);
}

TEST_F(Evening, AnalyticsReportUnreadMessagesOnlyOnThePageOfMessages) {
    ASSERT_TRUE(Start());
    InboxMessage::Push("Hello", "", {RewardItem(eCurrency::Gold, 5)});
    std::vector<std::string> told;
    for (eSocialState page : {eSocialState::INBOX, eSocialState::FRIENDS}) {
        UIManager::Instance->ShowSocial(page);
        engine::RunFrames(60);
        for (std::string& line : News())
            if (line.starts_with("Social\t")) told.push_back(std::move(line));
    }
    EXPECT_EQ(told, std::vector<std::string>{"Social\tMESSAGES;UNREAD;Inbox"});
}

// Before a fight, the player can buy repair kits and boosts without opening the store.
TEST_F(Evening, AnalyticsReportItemsBoughtOutsideTheStore) {
    ASSERT_TRUE(Start());
    Reach(10);
    for (eCurrency currency : {eCurrency::Cash, eCurrency::MatchChips})
        PlayerData::Instance->m_wallet->AttemptCredit(currency, 100'000);
    auto buy = [](eItemCategory kind, int which) {
        return [=] {
            ItemShop::Buy(ItemInfo(kind, which), {});
            engine::RunFrames(30);
            return true;
        };
    };
    const Moment help[] = {
        {"a kit", buy(eItemCategory::HEAL_REVIVE_KIT, 4), {"Revive\t;Buy;[^;]*;REVIVE_KIT;[0-9]+\\|1;.*;Sink\t.*"}},
        {"a boost", buy(eItemCategory::VERSUS_BOOST, 1), {"Boost\t;Buy;[^;]*;[A-Z_0-9]+;0\\|1;.*;Sink\t.*"}},
        {"one for the robot that he looks at",
         [] {
             UIManager::Instance->ShowItems(PlayerData::Instance->AllCharacters().front(), eItemsState::BOOST);
             BoostCollection::GetBoostByKey(eBoostID(9))->Activate();
             return true;
         },
         {"Boost\tUNIT_K7R\\|.*;Use;.*"}},
    };
    Live(help);
}

// The reported balance is the one between the conversion and the payment.
TEST_F(Evening, AnalyticsReportMoneyThatIsConvertedForAPurchase) {
    ASSERT_TRUE(Start());
    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    wallet.AttemptCredit(eCurrency::Gold, 1000);
    const int price = int(wallet.Cash()) + 50;
    const std::string cash = "Currency_Conversion\t.*;Source\t1\t50\t" + std::to_string(price);
    auto pay = [&] {
        wallet.AttemptDebit(eCurrency::Cash, price, "Test", [](bool) {});
        return Press("PanelPopupYesNo", "OnButton_Right") && wallet.Cash() == 0;
    };
    const Moment exchange[] = {
        {"he lacks some cash", pay, {"Currency_Conversion\t.*;Sink\t0\t[0-9]+\t[0-9]+", cash.c_str()}}};
    Live(exchange);
}

TEST_F(Evening, AnalyticsReportAChoiceOfTwoProductsAsOneOffer) {
    ASSERT_TRUE(Start());
    IngameOfferItem& offer = *OfferWarehouse::Instance().m_IngameOfferCollection->m_IngameOfferItemList.front();
    Ptr<StoreDataItem> one = Clone(offer.m_lstStoreDataItem.front()), other = Clone(one);
    one->m_OfferTag = other->m_OfferTag = offer.Tag();
    one->m_ItemID = "a", other->m_ItemID = "b";
    offer.m_lstStoreDataItem = {one, other};
    auto choose = [&] {
        PanelMenuStoreEvents::OnStoreBundleChoiceEvent(one, other, "");
        return true;
    };
    const Moment choice[] = {{"he may have one", choose, {"InGame_Offers_Dual\t[^;]*;a\\|b;;.*"}}};
    Live(choice);
}

TEST_F(Evening, AnalyticsReportTheProductOfABannerAsAnOffer) {
    ASSERT_TRUE(Start());
    Ptr<StoreDataItem> item = Clone(
        OfferWarehouse::Instance().m_IngameOfferCollection->m_IngameOfferItemList.front()->m_lstStoreDataItem.front());
    item->m_ItemID = "a", item->m_OfferTag = "";
    auto banner = Make<UIFeed>();
    banner->category = UIFeedCategory::OFFER, banner->packname = "a";
    auto look = [&] {
        PanelMenuHomeEvents::OnFeedOpened(banner);
        PanelMenuStoreEvents::OnStoreAttemptInfoEvent(item, true, "");
        return true;
    };
    const Moment seen[] = {{"he presses it", look, {"InGame_Offers\t[^;]*;a;;.*_BANNER_OFFER_newsfeed;.*"}}};
    Live(seen);
}

TEST_F(Evening, AnalyticsReportWhichBannerWasPressed) {
    ASSERT_TRUE(Start());
    std::vector<Ptr<UIFeed>> banners;
    PanelMenuHomeEvents::OnFeedRefreshEvent.Add(&UIRoot::Get(), [&](const auto& shown) { banners = shown; });
    for (auto page : {UIManager::MenuState::SQUAD, UIManager::MenuState::HOME})
        UIManager::OnMenuUITransitionEvent(page), engine::RunFrames(120);
    const Ptr<StoreDataItem> daily = OfferManager::Instance().GetDailyOffer();
    ASSERT_TRUE(daily);
    auto banner = std::ranges::find(banners, daily->m_ItemID, &UIFeed::packname);
    ASSERT_NE(banner, banners.end());
    auto press = [&] { return PanelMenuHomeEvents::OnFeedOpened(*banner), true; };
    const Moment pressed[] = {{"that of the day's offer", press, {"News_Feed\tBanner;0;daily"}}};
    Live(pressed);
}

// The report must name the event in which the multiplier was won, whichever map the player was on before.
TEST_F(Evening, AnalyticsReportWhereAPointMultiplierWasWon) {
    ASSERT_TRUE(Start());
    auto event = Make<EventData>();
    event->league = Make<QV_League>();
    event->league->id = "77";
    MapPosition::Current().m_AllianceEvent = event;
    AllianceEventProgressionData map(*event);
    auto win = [&map] {
        MapEvents::OnEndReached(map, MapEnd::Episode, {{eItemCategory::ALLIANCE_POINT_MULTIPLIER, 0, -1, 2}});
        return true;
    };
    const Moment end[] = {{"he comes to its end", win, {"Alliance_PM_Gained\tALLIANCE_EVENT;77;2;.*"}}};
    Live(end);
}

// The player doesn't need to own the robot.
TEST_F(Evening, AnalyticsReportTheRobotThatThePlayerLooksAt) {
    ASSERT_TRUE(Start() && Go("Nav_1", "PanelMenuSquadInfoSelect"));
    auto look = [this] {
        const auto robot = PlayerData::Instance->GetUnownedCharacters().front();
        PanelMenuSquadInfoEvents::OnSquadInfoSelectEvent(robot->m_eNames, robot->m_characterRarity, false);
        engine::RunFrames(60);
        return Press("PanelMenuSquadInfoDetails", "OnButton_Moves");
    };
    const Moment page[] = {{"he reads its moves", look, {"Robots\tRobot_Info;[^;]+;[^;]*;Moves;.*"}}};
    Live(page);
}

// Each event may have a special currency of its own.
TEST_F(Evening, AnalyticsReportAnEventsSpecialCurrency) {
    ASSERT_TRUE(Start());
    auto& rules = const_cast<GameVariables&>(GameVariables::Instance());
    rules.m_SpecialCurrency.currencyId = 12;
    auto event = Make<EventData>();
    event->mode = eGameMode::PVE_EVENT;
    event->league = Make<QV_League>();
    event->league->id = "77";
    event->modeData = Make<ModeData>();
    event->modeData->costType = eCurrency::Special, event->modeData->cost = 40;
    auto enter = [&event] {
        PanelMenuEventsEvents::OnEventEntered(*event, true);
        return true;
    };
    auto place = [&event] {
        GoalEvents::OnPlaceRewarded(*event, {"", 900, 3}, {{eItemCategory::HEAL_REVIVE_KIT, 0, -1, 1}});
        return true;
    };
    const Moment entry[] = {{"he pays", enter, {"Events_Begin\tEV77_;.*;YES;Sink;NO\t12\t40\t[0-9]+"}},
                            {"his place brings no money", place, {"Events_Rank_Reward\t;;;3;.*;Source\t-1\t-1\t0"}}};
    Live(entry);
}

TEST_F(Evening, AnalyticsReportOnlySuccessfulEntriesIntoAnAlliancesEvent) {
    ASSERT_TRUE(Start());
    auto event = Make<EventData>();
    event->mode = eGameMode::ALLIANCE_EVENT;
    event->league = Make<QV_League>();
    PanelMenuEventsEvents::OnEventEntered(*event, false);
    EXPECT_FALSE(IsTold("Alliance_Event_Enter"));
    PanelMenuEventsEvents::OnEventChosen(*event);
    EXPECT_TRUE(IsTold("Alliance_Event_Enter"));
}

// The lesson that leads the player to the tour ends before the fight begins. The fight must still be reported as one of
// its steps.
TEST_F(Evening, AnalyticsReportTheStepsOfTheFirstTourOnlyOnce) {
    ASSERT_TRUE(Start());
    StoryModeManager::Instance().Play(0);
    MapPosition::Current().m_gameMode = eGameMode::STORY_MODE;
    TutorialProgressionData& lessons = *PlayerProgressionData::Instance->m_tutorial;
    lessons.ResetTutorial(eTutorial::STORY_3);
    StoryModeProgressionData& tour = *StoryModeProgressionData::Current();
    auto fight = [&] {
        MapEvents::OnNodeEntered(tour, *tour.GetCurrentNode());
        lessons.SetTutorialComplete(eTutorial::STORY_3);
        MapEvents::OnFightBeginsByItself();
        MapEvents::OnFightSettled({.won = true, .byItself = true});
        return true;
    };
    auto end = [&tour] {
        tour.m_prevEpisodeIndex = 2,
        // Difficulty of the episode that has ended; the player is already in another one.
            tour.m_prevDifficultyIndex = 1;
        MapEvents::OnEndReached(tour, MapEnd::Story, {});
        return true;
    };
    const Moment moments[] = {{"he is led to its first fight",
                               fight,
                               {"FTUE\tSelect_Node_1;.*", "FTUE\tBegin_Episode_1;.*", "FTUE\tIntro_Fight4_Begin;.*",
                                "FTUE\tIntro_Fight4_Complete;.*"}},
                              {"he comes to its end", end, {"SPVE_Tour_End\tT0_ACT0_EP2\\|MEDIUM;.*"}}};
    Live(moments);
    tour.GetEpisodeData(0, 0)->GetDifficulty(0)->m_CapturedNodes.push_back(0);
    fight();
    for (const std::string& line : News())
        EXPECT_FALSE(line.starts_with("FTUE\t")) << "must be reported only once: " << line;
}

TEST_F(Evening, AnalyticsReportTimedRoundsOfTheFirstStoryLikeThoseOfATour) {
    ASSERT_TRUE(Start());
    MapPosition::Current().m_gameMode = eGameMode::STORY_MODE;
    auto begin = [] {
        Fight::Current().rounds.info = {eMatchType::RoundBaseFights, 3, 30};
        InitBaseGame::OnRoundStarts(false);
        return true;
    };
    const Moment round[] = {{"the first one", begin, {"SPVE_Fight_Start\tTDefault_ACT0_EP0_NODE0\\|EASY\\|.*"}}};
    Live(round);
}

// If there are few robots to choose from, the player may be offered the same rival twice.
TEST_F(Evening, AnalyticsReportTheRivalsThatWereNotChosen) {
    ASSERT_TRUE(Start());
    StoryModeProgressionData& story = *StoryModeProgressionData::Current();
    const SquadInfo cudgel{eCharacterNames::Cudgel, eRarity::STAR_2},
        helm{eCharacterNames::Gourd_Helm, eRarity::STAR_2};
    auto choose = [&](std::vector<SquadInfo> choices) {
        return [&story, &cudgel, choices] {
            story.m_currentRivalData.Choices = choices;
            story.m_currentRivalCharacter = cudgel.ID, story.m_currentRivalRarity = cudgel.Rarity;
            MapEvents::OnRivalChosen(story);
            return true;
        };
    };
    const Moment rivals[] = {
        {"he takes one of three",
         choose({helm, cudgel, cudgel}),
         {"PVE_Select_Rival\t[^;]*;Cudgel\\|STAR_2;.*;Gourd_Helm\\|STAR_2;Cudgel\\|STAR_2;"}},
        {"he had no choice", choose({}), {"PVE_Select_Rival\t[^;]*;Cudgel\\|STAR_2;;;;;[0-9]+;;;;"}},
    };
    Live(rivals);
}
