#include <algorithm>
#include <set>

#include "InMenu.h"
#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/Widgets.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/items/HealReviveKits.h"
#include "player/items/InboxMessage.h"
#include "player/items/ItemLists.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/XpLevels.h"
#include "player/offers/OfferWarehouse.h"
#include "progression/EpisodeNode.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharacterDetails.h"
#include "screens/fight/KeyCap.h"
#include "screens/frame/MainButton.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupLevelUp.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/menu/PanelMenuSubNavigation.h"
#include "screens/squad/PanelPopupRepair.h"
#include "screens/store/PanelMenuStore.h"
#include "screens/store/PanelPopupUpgradeOffer.h"
#include "screens/story/PanelMenuNarration.h"
#include "tester/Walkthrough.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelTooltipEvents.h"
#include "ui/panels/PanelPopupInfoList.h"

class Keys : public InMenu {
protected:
    static const SceneObject* Frame() {
        for (auto* sprite : FindAll<UISprite>())
            if (sprite->Object().name == "_chosen") return &sprite->Object();
        return nullptr;
    }
};

class KeyChoice : public Keys {};  // as a suite of its own, it begins with a new player
class KeysInTalk : public Keys {};

TEST_F(Keys, TheGamepadsStickMovesLikeTheArrowKeysAndBothRepeatWhileTheyAreHeld) {
    ASSERT_TRUE(Start());
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::SETTINGS);
    engine::RunFrames(150);
    auto stepsIn = [](int frames) {
        int steps = 0;
        for (const SceneObject* before = Frame(); frames > 0; --frames, engine::RunFrames(1))
            steps += std::exchange(before, Frame()) != Frame();
        return steps;
    };
    for (bool isStick : {false, true}) {
        auto push = [&](bool isOn) {
            if (isStick) Input::FeedStick(0, {0.2f, isOn ? -0.9f : 0});
            else Input::FeedKey(engine::Key::Down, isOn);
        };
        Walkthrough::Hold(engine::Key::Up);
        push(true);
        EXPECT_EQ(stepsIn(15), 1) << isStick;
        EXPECT_GE(stepsIn(40), 2) << isStick;
        push(false);
        engine::RunFrames(2);
        EXPECT_EQ(stepsIn(40), 0) << isStick;
        for (int i = 0; i < 9; ++i) Walkthrough::Hold(engine::Key::Up);
    }
}

TEST_F(Keys, LeftAndRightMoveAChosenSlider) {
    ASSERT_TRUE(Start());
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::SETTINGS);
    engine::RunFrames(150);
    engine::UIProgressBar* slider = nullptr;
    for (int i = 0; i < 60 && !slider; ++i) {
        Walkthrough::Hold(engine::Key::Tab);
        if (Frame()) slider = Frame()->Parent()->Get<engine::UIProgressBar>();
    }
    ASSERT_TRUE(slider);
    const float before = slider->Value();
    Walkthrough::Hold(engine::Key::PadLeft);
    EXPECT_LT(slider->Value(), before);
    EXPECT_EQ(Frame()->Parent(), &slider->Object());
    Walkthrough::Hold(engine::Key::PadRight);
    EXPECT_NEAR(slider->Value(), before, 0.01f);
}

TEST_F(Keys, SpendNothingInAPopupByThemselves) {
    ASSERT_TRUE(Start());
    PlayerInventory& things = *PlayerData::Instance->m_PlayerInventory;
    auto count = [&] { return things.Count({eItemCategory::ENERGY_REFILLS, eEnergyRefillsTypes::ENERGY_REFILLS_MAX}); };
    RewardAnalyser::ProcessItem(
        ItemInfo(eItemCategory::ENERGY_REFILLS, int(eEnergyRefillsTypes::ENERGY_REFILLS_MAX), 0), 1);
    PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT)->AttemptConsumeEnergy(5);
    int held = count();
    ASSERT_GT(held, 0);
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Energy"));
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("maxObj", "OnButton_Select"); }, 3));
    Walkthrough::Hold(engine::Key::Return);
    EXPECT_TRUE(RunUntil([&] { return !ui.Find("PanelPopupEnergyInfo"); }, 2)) << "the popup closes instead";
    EXPECT_EQ(count(), held);

    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Energy") && Press("maxObj", "OnButton_Select"));
    EXPECT_EQ(count(), held - 1);
    EXPECT_TRUE(RunUntil([&] { return !ui.Find("PanelPopupEnergyInfo"); }, 2))
        << "the popup closes because energy is full";
}

TEST_F(KeyChoice, KeysBuyNoKitForAPlayerWhoOnlyLooksAtTheDamage) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    for (eCurrency money : {eCurrency::Cash, eCurrency::Gold}) player.m_wallet->AttemptCredit(money, 5000);
    auto best = player.GetTopCharacters(1).at(0);
    best->SetCurrentHealth(1);
    UIManager::Instance->ShowItems(best, eItemsState::HEAL_REVIVE);
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelPopupRepair", "OnButton_Buy"); }, 5));
    const auto cash = player.m_wallet->Cash(), gold = player.m_wallet->Gold();
    for (int press = 0; press < 4 && ui.Find("PanelPopupRepair"); ++press, engine::RunFrames(60))
        Walkthrough::Hold(engine::Key::Return);
    EXPECT_EQ(player.m_wallet->Cash(), cash);
    EXPECT_EQ(player.m_wallet->Gold(), gold);
}

TEST_F(Keys, HighlightAnUnmarkedAnswerBeforeTheyChooseIt) {
    ASSERT_TRUE(Start());
    PopupManager::Ask("PanelPopupYesNo", "", {.title = "Leave them?"});
    ASSERT_TRUE(ComesIn("PanelPopupYesNo"));
    Walkthrough::Hold(engine::Key::Return);
    engine::RunFrames(30);
    ASSERT_TRUE(ui.Find("PanelPopupYesNo") && Frame());
    EXPECT_EQ(Frame()->Parent()->Get<engine::UICollider>()->handler, "OnButton_Left");
    Walkthrough::Hold(engine::Key::Return);
    EXPECT_TRUE(RunUntil([&] { return !ui.Find("PanelPopupYesNo"); }, 2));
}

TEST_F(Keys, TurnAllPagesBeforeTheyCloseAPopup) {
    ASSERT_TRUE(Start());
    auto& book = PopupManager::Open<PanelPopupInfoList>();
    book.ShowPopup("The season", {"k_BUTTON_YES", "k_BUTTON_MAYBE", "k_BUTTON_YES"}, {"", "", ""}, false);
    ASSERT_TRUE(ComesIn("PanelPopupInfoList"));
    for (int page = 0; page < 3; ++page) {
        EXPECT_EQ(book.Page(), page);
        engine::RunFrames(60);
        Walkthrough::Hold(engine::Key::Return);
    }
    EXPECT_TRUE(RunUntil([&] { return !ui.Find("PanelPopupInfoList"); }, 2));
}

TEST_F(KeyChoice, EscapeOnlyEndsTheWaitForANewKey) {
    ASSERT_TRUE(Start());
    PopupManager::Instance->ActivatePopUp("PanelPopupFightKeys", "", {});
    engine::RunFrames(60);
    auto caps = PopupManager::Instance->ActivePopup()->Object().GetAllInChildren<KeyCap>();
    auto cap = std::ranges::find_if(caps, [](KeyCap* one) { return one->Get<UIButton>() != nullptr; });
    ASSERT_NE(cap, caps.end());
    auto* label = (*cap)->Object().FindChild("labelKey")->Get<UILabel>();
    const std::string before = label->Text();
    (*cap)->Get<UIButton>()->OnClick();
    ASSERT_EQ(label->Text(), "?");
    Walkthrough::Hold(engine::Key::Escape);
    engine::RunFrames(30);
    ASSERT_TRUE(ui.Find("PanelPopupFightKeys"));
    EXPECT_EQ(label->Text(), before);
    Walkthrough::Hold(engine::Key::Escape);
    EXPECT_TRUE(RunUntil([&] { return !ui.Find("PanelPopupFightKeys"); }, 2));
}

TEST_F(KeysInTalk, EachPressOfEscapeDuringADialogueShowsANotice) {
    ASSERT_TRUE(Start());
    auto& story = *StoryModeProgressionData::Current();
    while (story.GetCurrentNode()->m_nodeType != eNodeType::CHOICE_NODE) story.HandleStoryModeProgression();
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ComesIn("PanelMenuNarration"));
    const SceneObject& bar = ui.Find("PanelMenuPlayer")->Object();
    EXPECT_FALSE(bar.FindChild("backButton")->IsActive()) << "a click on the arrow would only skip the line";
    for (int time : {1, 2, 3}) {
        Walkthrough::Hold(engine::Key::Escape);
        engine::RunFrames(60);
        EXPECT_TRUE(ui.Find("PanelNotificationTextObject")) << time;
        engine::RunFrames(45);  // now the notice fades out
    }
}

TEST_F(KeysInTalk, AKeyThatClosesAPopupSkipsNoDialogueBehindIt) {
    ASSERT_TRUE(Start());
    PanelMenuNarration::ShowNarration({{"HostVesper", "k_UI_FIGHT", "X"}, {"HostVesper", "k_UI_CHOOSE", "X"}}, [] {});
    ASSERT_TRUE(ComesIn("PanelMenuNarration"));
    PopupManager::Tell("The disk is full", "");
    ASSERT_TRUE(ComesIn("PanelPopupOk"));
    Walkthrough::Hold(engine::Key::Return);
    engine::RunFrames(60);
    ASSERT_FALSE(ui.Find("PanelPopupOk"));
    EXPECT_EQ(ui.Text("PanelMenuNarration", "labelDialogue"), Localize("k_UI_FIGHT"));
    Walkthrough::Hold(engine::Key::Return);
    engine::RunFrames(60);
    EXPECT_EQ(ui.Text("PanelMenuNarration", "labelDialogue"), Localize("k_UI_CHOOSE"));
}

// First the offer's items are revealed. Then Return highlights the button that closes the offer, and presses it.
TEST_F(Keys, LeadOutOfAnOfferWithHiddenItems) {
    ASSERT_TRUE(Start());
    std::int64_t gold = PlayerData::Instance->m_wallet->Gold();
    PopupManager::Tell("The run is over", "");
    ASSERT_TRUE(ComesIn("PanelPopupOk"));
    Walkthrough::Hold(engine::Key::Return);
    ASSERT_TRUE(PanelPopupUpgradeOffer::Open(OfferWarehouse::Instance().m_Upgrade_OfferData->Draw(3, 9)));
    ASSERT_TRUE(ComesIn("PanelPopupUpgradeOffer"));
    EXPECT_TRUE(RunUntil([this] { return ui.CanPress("PanelPopupUpgradeOffer", "OnButton_Close"); }, 20));
    for (int i = 0; i < 4 && ui.Find("PanelPopupUpgradeOffer"); ++i)
        Walkthrough::Hold(engine::Key::Return), engine::RunFrames(200);
    EXPECT_FALSE(ui.Find("PanelPopupUpgradeOffer"));
    EXPECT_EQ(PlayerData::Instance->m_wallet->Gold(), gold);
}

TEST_F(Keys, DoNotLeadToAnEmptyText) {
    ASSERT_TRUE(Start());
    auto& label = *ui.Find("PanelMenuHome")->Object().FindChild("labelEpisode")->Get<UILabel>();
    auto& touch = *label.Object().Add<engine::UICollider>();
    touch.handler = "OnButton_Select";
    auto leadsThere = [&] { return MainButton::Next(nullptr, touch.Center() + glm::vec2(0, 30), {0, -1}) == &touch; };
    EXPECT_TRUE(leadsThere());
    label.SetText("");
    EXPECT_FALSE(leadsThere());
}

// A frame shows what would be pressed, on several screens, and back on the first one.
TEST_F(Keys, AlwaysShowWhatTheyWouldPress) {
    ASSERT_TRUE(Start());
    Walkthrough::Hold(engine::Key::Down);
    for (auto screen : {"SQUAD", "STORY", "EVENTS", "LOOT", "SETTINGS", "HOME"}) {
        UIManager::OnMenuUITransitionEvent(ParseEnum<UIManager::MenuState>(screen));
        engine::RunFrames(120);
        ASSERT_TRUE(RunUntil([] { return Frame() != nullptr; }, 2)) << screen;
        for (auto key : {engine::Key::Up, engine::Key::Left, engine::Key::Down, engine::Key::Right}) {
            Walkthrough::Hold(key);
            EXPECT_TRUE(RunUntil([] { return Frame() != nullptr; }, 1)) << screen;
        }
    }
}

// On most screens, and in some popups, the arrow keys reach everything that a finger can press.
TEST_F(Keys, ReachEverythingThatCanBePressed) {
    ASSERT_TRUE(Start());
    for (auto screen :
         {"SQUAD", "STORY", "VERSUS", "EVENTS", "LOOT", "STORE", "SETTINGS", "SOCIAL", "OBJECTIVES", "HOME"}) {
        UIManager::OnMenuUITransitionEvent(ParseEnum<UIManager::MenuState>(screen));
        engine::RunFrames(150);
        EXPECT_EQ(ui.Unreached(), "") << screen;
    }
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_DailyRewards"));
    ASSERT_TRUE(ComesIn("PanelPopupDailyRewards"));
    EXPECT_EQ(ui.Unreached(), "");
    Walkthrough::Hold(engine::Key::PadEast);
    engine::RunFrames(60);
    EXPECT_TRUE(ui.Find("PanelPopupDailyRewardsClaim")) << "the arrow keys don't skip waiting rewards";
    ASSERT_TRUE(Press("PanelPopupDailyRewardsClaim", "OnButton_Claim"));
    for (auto [panel, button] : {std::pair("PanelMenuHome", "OnButton_DailyRewards"),
                                 {"PanelMenuPlayer", "OnButton_Energy"},
                                 {"PanelMenuPlayer", "OnButton_CurrencySoft"},
                                 {"PanelMenuPlayer", "OnButton_PlayerProfile"}}) {
        ASSERT_TRUE(Press(panel, button));
        ASSERT_TRUE(RunUntil([] { return PopupManager::Instance->PopupActive(); }, 3)) << button;
        engine::RunFrames(60);
        EXPECT_EQ(ui.Unreached(), "") << button;
        Walkthrough::Hold(engine::Key::PadEast);
        ASSERT_TRUE(RunUntil([] { return !PopupManager::Instance->PopupActive(); }, 3)) << button;
        engine::RunFrames(30);
    }
}

TEST_F(Keys, TabReachesEverythingInTheSettings) {
    ASSERT_TRUE(Start());
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::SETTINGS);
    engine::RunFrames(150);
    std::set<const SceneObject*> chosen;
    for (;;) {
        Walkthrough::Hold(engine::Key::Tab);
        ASSERT_TRUE(Frame());
        if (!chosen.insert(Frame()->Parent()).second) break;
    }
    int all = 0;
    for (auto* touch : FindAll<engine::UICollider>()) all += touch->CanTouch() && touch->Get<UIButton>();
    EXPECT_GE(int(chosen.size()), all);
}

TEST_F(Keys, KeepTheirFrameOnInnerPagesAndInThePause) {
    ASSERT_TRUE(Start());
    auto check = [this](std::string_view where) {
        ASSERT_TRUE(ShownWithin(where, 60)) << where;
        engine::RunFrames(120);
        EXPECT_EQ(ui.Unreached(), "") << where;
        for (auto key : {engine::Key::Down, engine::Key::Left, engine::Key::Up, engine::Key::Right}) {
            Walkthrough::Hold(key);
            EXPECT_TRUE(RunUntil([] { return Frame() != nullptr; }, 2)) << where;
        }
    };
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Character"));
    check("PanelMenuSquadInfoDetails");
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back"));
    ASSERT_TRUE(ComesIn("PanelMenuHome"));
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    check("PanelMenuSquadSelect");
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_Fight"));
    ASSERT_TRUE(Walkthrough::EnterFight(60));
    Walkthrough::Hold(engine::Key::Escape);
    check("PanelGamePauseNew");
}

// The main tabs are nearer than the next offer, of which only the edge is visible.
// After an upgrade, one press too many only shows what the next upgrade costs. On a later visit that isn't needed.
TEST_F(Keys, ShowTheMainButtonAtOnceWhenThePlayerComesBack) {
    ASSERT_TRUE(Start());
    Walkthrough::Hold(engine::Key::Down);
    SceneObject* fight = ui.Find("PanelMenuHome")->Object().FindChild("buttonFight");
    MainButton::ShowFirst(*fight);
    for (auto screen : {UIManager::MenuState::SQUAD, UIManager::MenuState::HOME}) {
        UIManager::OnMenuUITransitionEvent(screen);
        engine::RunFrames(120);
    }
    ASSERT_TRUE(Frame());
    EXPECT_EQ(Frame()->Parent(), fight);
}

TEST_F(Keys, LeadFromOneOfferToTheNext) {
    ASSERT_TRUE(Start() && Press("PanelMenuNavigation", "Nav_7") && ShownWithin("PanelMenuStore", 5));
    ASSERT_TRUE(Press("PanelMenuStore", "Section_0"));
    engine::RunFrames(120);
    auto offer = [] {
        const SceneObject* chosen = Frame() ? Frame()->Parent() : nullptr;
        bool isOffer = chosen && chosen->GetInParents<engine::UIScrollView>();
        return isOffer ? chosen : nullptr;
    };
    std::set<const SceneObject*> seen;
    for (auto key : {engine::Key::Down, engine::Key::Right, engine::Key::Right}) {
        Walkthrough::Hold(key);
        engine::RunFrames(30);
        EXPECT_TRUE(offer() && seen.insert(offer()).second) << seen.size();
    }
}

// The golden button of a loot case is nearer than the next tab. Still the arrow keys must lead from tab to tab.
TEST_F(Keys, LeadFromOneTabToTheNext) {
    ASSERT_TRUE(Start() && Press("PanelMenuNavigation", "Nav_6") && ShownWithin("PanelMenuLoot", 5));
    engine::RunFrames(120);
    auto tab = [this](int i) {
        auto* bar = ui.Find("PanelMenuNavigation")->Object().FindChild("Nav_" + std::to_string(i));
        return bar->GetInChildren<engine::UICollider>();
    };
    for (int i = 0; i < 7; ++i) EXPECT_EQ(MainButton::Next(tab(i), tab(i)->Center(), {1, 0}), tab(i + 1)) << i;
}

// As when the choice of a difficulty stands beside the main button, which is then further to the right.
TEST_F(Keys, LeadAlongTheRowBelowTheMainButton) {
    ASSERT_TRUE(Start());
    auto touch = [this](const char* name) {
        return ui.Find("PanelMenuHome")->Object().FindChild(name)->Get<engine::UICollider>();
    };
    auto* main = touch("buttonFight")->Get<engine::UIWidget>();
    auto* daily = touch("widgetHomeDailyReward");
    main->SetPlace({86, main->Place().y});
    EXPECT_EQ(MainButton::Next(daily, daily->Center(), {1, 0}), touch("widgetHomeOffer"));
    EXPECT_EQ(MainButton::Next(daily, daily->Center(), {0, 1}), touch("buttonFight"));
}

TEST_F(Keys, TurnToTheNextTabOfAPageAndThenToTheNextPage) {
    ASSERT_TRUE(Start() && Press("PanelMenuNavigation", "Nav_5"));
    engine::RunFrames(120);
    auto turn = [](engine::Key key) { Walkthrough::Hold(key), engine::RunFrames(90); };
    auto tab = [this] { return ui.Find("PanelMenuSubNavigation")->Get<PanelMenuSubNavigation>()->Index(); };
    for (int i = 0; i < 9 && UIManager::StateMenu() == UIManager::MenuState::ALLIANCE; ++i)
        turn(engine::Key::PadShoulderRight);
    ASSERT_EQ(UIManager::StateMenu(), UIManager::MenuState::LOOT);
    const int first = tab();
    turn(engine::Key::PageDown);
    EXPECT_EQ(tab(), first + 1);
    turn(engine::Key::PageUp);
    EXPECT_EQ(tab(), first);
    for (int i = first; i >= 0; --i) turn(engine::Key::PadShoulderLeft);
    EXPECT_EQ(UIManager::StateMenu(), UIManager::MenuState::ALLIANCE);
}

TEST_F(Keys, EachOfSeveralQuickPressesTurnsOneTabFurther) {
    using enum UIManager::MenuState;
    ASSERT_TRUE(Start());
    auto turn = [](engine::Key key, int times) {
        for (; times > 0; --times) Walkthrough::Hold(key, 2);
        engine::RunFrames(180);
        return UIManager::StateMenu();
    };
    EXPECT_EQ(turn(engine::Key::PageDown, 4), EVENTS);
    EXPECT_EQ(turn(engine::Key::PadShoulderLeft, 3), SQUAD);
    EXPECT_EQ(turn(engine::Key::PageUp, 3), HOME) << "there is nothing before the first tab";
    EXPECT_EQ(turn(engine::Key::PageDown, 1), SQUAD) << "presses without an effect are forgotten";
}

TEST_F(Keys, TurnTheSectionsOfTheStore) {
    ASSERT_TRUE(Start() && Press("PanelMenuNavigation", "Nav_7") && ShownWithin("PanelMenuStore", 5));
    engine::RunFrames(120);
    auto section = [this] { return dynamic_cast<PanelMenuStore*>(ui.Find("PanelMenuStore"))->State(); };
    const int first = section();
    Walkthrough::Hold(engine::Key::PageDown);
    EXPECT_GT(section(), first);
    engine::RunFrames(60);
    Walkthrough::Hold(engine::Key::PadShoulderLeft);
    EXPECT_EQ(section(), first);
}

TEST_F(Keys, LeadUpFromTheFirstMessageToTheTabsOfItsPage) {
    ASSERT_TRUE(Start());
    for (const char* title : {"A gift", "Another"}) InboxMessage::Push(title, "Well done");
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Inbox") && ShownWithin("PanelMenuSocialInboxObject", 5));
    engine::RunFrames(60);
    auto messages = ui.Find("PanelMenuSocial")->Object().GetAllInChildren<engine::UICollider>();
    std::erase_if(messages, [](auto* touch) { return touch->handler != "OnButton_Select" || !touch->CanTouch(); });
    ASSERT_EQ(messages.size(), 2u);
    auto* first = std::ranges::max(messages, {}, [](auto* touch) { return touch->Center().y; });
    auto* above = MainButton::Next(first, first->Center(), {0, 1});
    ASSERT_TRUE(above);
    EXPECT_TRUE(above->Object().IsBelow(&ui.Find("PanelMenuSubNavigation")->Object())) << above->Object().Path();
}

TEST_F(Keys, EscapeClosesAHintBeforeTheWindowBehindIt) {
    ASSERT_TRUE(Start());
    PanelTooltipEvents::ShowHint(ui.Find("PanelMenuHome")->Object(), "?");
    engine::RunFrames(30);
    Walkthrough::Hold(engine::Key::Escape);
    engine::RunFrames(30);
    EXPECT_FALSE(PanelTooltipEvents::IsActive());
    EXPECT_FALSE(PopupManager::Instance->PopupActive());
    Walkthrough::Hold(engine::Key::Escape);
    EXPECT_TRUE(ShownWithin("PanelPopupYesNo", 3)) << "the question whether to close the game";
}

// The player presses Return while the popup has no button yet. That must not select anything on the next page, here in
// the store.
TEST_F(Keys, SelectNothingInTheStoreAfterTheyHaveClosedAPopup) {
    ASSERT_TRUE(Start());
    XpLevels& levels = *PlayerData::Instance->m_XpLevels;
    levels.AddXp(int(levels.GetXpRequired(levels.m_CurrentXpLevel, levels.m_CurrentXpLevel + 1)));
    ASSERT_TRUE(PanelPopupLevelUp::ShowLevelUp({}));
    for (int i = 0; i < 20 && PopupManager::Instance->PopupActive(); ++i) {
        Walkthrough::Hold(engine::Key::Return);
        engine::RunFrames(45);
    }
    ASSERT_FALSE(PopupManager::Instance->PopupActive());
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::STORE);
    engine::RunFrames(180);
    EXPECT_EQ(Frame(), nullptr) << "the store has no main button";
}

TEST_F(Keys, ContinueOnThePageWhoseTabTheyHavePressed) {
    ASSERT_TRUE(Start());
    auto isOn = [](std::string_view tab) { return Frame() && Frame()->Path().find(tab) != std::string::npos; };
    for (auto page : {UIManager::MenuState::SQUAD, UIManager::MenuState::HOME}) {
        UIManager::OnMenuUITransitionEvent(page);
        engine::RunFrames(120);
        for (int i = 0; i < 200 && !isOn("Nav_2"); ++i) Walkthrough::Hold(engine::Key::Tab);
        ASSERT_TRUE(isOn("Nav_2"));
        Walkthrough::Hold(engine::Key::Return);
        engine::RunFrames(120);
        ASSERT_TRUE(Frame());
        EXPECT_EQ(Frame()->Parent()->Get<engine::UICollider>(), MainButton::Find()) << int(page);
    }
}

TEST_F(Keys, OneExtraPressOnAPopupBeginsNoFight) {
    ASSERT_TRUE(Start());
    PopupManager::Tell("A prize", "It is yours");
    ASSERT_TRUE(ComesIn("PanelPopupOk"));
    for (int presses = 0; presses < 40 && PopupManager::Instance->PopupActive(); ++presses)
        Walkthrough::Hold(engine::Key::Return, 2);
    Walkthrough::Hold(engine::Key::Return, 2);
    engine::RunFrames(60);
    EXPECT_TRUE(ui.CanPress("PanelMenuHome", "OnButton_Fight"));
}

// The player may still be closing the result of the last fight with the same key.
TEST_F(Keys, BeginNoFightWhileTheyArePressedRepeatedly) {
    ASSERT_TRUE(Start());
    auto isAsked = [this] { return ui.CanPress("PanelMenuSquadSelect", "OnButton_Fight"); };
    for (int presses = 0; presses < 100; ++presses) Walkthrough::Hold(engine::Key::Return, 3), engine::RunFrames(9);
    ASSERT_TRUE(isAsked());
    engine::RunFrames(60);
    Walkthrough::Hold(engine::Key::Return);
    EXPECT_TRUE(RunUntil([&] { return !isAsked(); }, 10)) << "a single press begins the fight";
}

TEST_F(Keys, SeveralLevelsAtOnceShowAllTheirRewards) {
    ASSERT_TRUE(Start());
    XpLevels& levels = *PlayerData::Instance->m_XpLevels;
    levels.AddXp(int(levels.GetXpRequired(levels.m_CurrentXpLevel, levels.m_CurrentXpLevel + 6)));
    std::vector<ItemInfo> given = ItemLists::Merge({levels.levelUpRewards.begin(), levels.levelUpRewards.end()});
    ASSERT_GT(given.size(), 3u);
    ASSERT_TRUE(PanelPopupLevelUp::ShowLevelUp({}));
    engine::RunFrames(600);
    long shown = std::ranges::count_if(FindAll<PanelMenuItemObject>(), [](PanelMenuItemObject* tile) {
        return tile->Object().GetInParents<PanelPopupLevelUp>() && tile->Object().IsActiveInScene();
    });
    EXPECT_EQ(shown, long(given.size()));
}
