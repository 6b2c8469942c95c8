#include <cmath>
#include <functional>
#include <set>

#include "OnService.h"
#include "core/BoostTypes.h"
#include "core/CharacterTypes.h"
#include "core/GachaTypes.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UIScrollView.h"
#include "online/Asked.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/records/ActivityCalls.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/HealReviveKits.h"
#include "player/items/ItemInventory.h"
#include "player/items/RewardAnalyser.h"
#include "player/offers/OfferDay.h"
#include "player/offers/OfferSaveData.h"
#include "player/store/StoreRecords.h"
#include "progression/EntryEligibilty.h"
#include "progression/EpisodeData.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "robots/CharacterDetails.h"
#include "screens/frame/UIManager.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/squad/PanelPopupRepair.h"
#include "screens/squadselect/TeamRequest.h"
#include "screens/story/NextStoryFight.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuVersusEvents.h"

namespace {

using Menu = UIManager::MenuState;
using enum eItemCategory;

class OpenPage : public OnService {
protected:
    struct Case {
        const char *name, *label;  // `label`: name of the texts or pictures that change on the page
        std::function<void()> open, happens, before = [] {};
    };
    static void Go(Menu page) { UIManager::OnMenuUITransitionEvent(page), engine::RunFrames(90); }
    std::function<void()> Tab(Menu page, const char* tab) {
        return [=, this] { Go(page), Press("PanelMenuSubNavigation", tab); };
    }
    static std::function<void()> Given(RewardItem item) {
        return [=] { RewardAnalyser::ProcessRewardList({item}); };
    }
    void LetPass(std::int64_t seconds) {
        now += seconds;
        ASSERT_TRUE(RunUntil([&] { return GameClock::Seconds() >= now - 5; }, 400));
        engine::RunFrames(300);
    }
    void SeeBoosts() {
        auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupRepair>("PanelPopupRepair", "", {});
        popup->ShowPopup(First(), eItemsState::HEAL_REVIVE, eSquadState::ALL);
        Press("PanelPopupRepair", "OnButton_Page");
    }
    static Ptr<CharacterDetails> First() { return PlayerData::Instance->AllCharacters().front(); }
    static std::vector<UILabel*> All(std::string_view label) {
        engine::RunFrames(90);
        auto all = UIRoot::Get().Object().GetAllInChildren<UILabel>();
        std::erase_if(all, [label](UILabel* one) { return one->Object().name != label || !one->IsRunning(); });
        return all;
    }
    static std::multiset<std::string> Read(std::string_view label) {
        std::multiset<std::string> texts;
        for (UILabel* each : All(label)) texts.insert(each->Text());
        for (UITexture* each : UIRoot::Get().Object().GetAllInChildren<UITexture>())
            if (each->Object().name == label && each->IsRunning()) texts.insert(each->Picture());
        return texts;
    }
    static std::multiset<int> Places(std::string_view label) {
        std::multiset<int> places;
        for (UILabel* each : All(label)) places.insert(int(std::lround(each->transform().Position().x)));
        return places;
    }
};

}  // namespace

// An open page shows the same as one that is opened a moment later.
TEST_F(OpenPage, IsUpdatedWhenSomethingChanges) {
    ASSERT_TRUE(OpenEvents(20));
    auto& items = *PlayerData::Instance->m_PlayerInventory->m_ItemsInventory;
    auto hurt = [] {
        for (auto& robot : PlayerData::Instance->AllCharacters()) robot->SetCurrentHealth(0);
    };
    auto night = [this] { LetPass(86400 - GameClock::Seconds() % 86400 + 20); };
    auto robot = [](eCharacterNames name) { return Given({CHARACTERS, Number(name), Number(eRarity::STAR_2), 1}); };
    auto squad = [] { Go(Menu::SQUAD); };
    auto team = [] { UIManager::Instance->ShowSquadSelectTeam({.mode = eGameMode::STORY_MODE, .slot = 0}); };
    auto buyAllOffers = [this] {
        LetPass(4 * 86400);  // until all offers have ended, of which one runs for three days
        StoreRecords::Instance->m_OfferData->m_dailyOfferPurchaseDate = OfferDay::IdOf(GameClock::Seconds());
    };
    auto boostAgain = [&] {
        Press("PanelPopupRepair", "OnButton_Use"), Press("PanelPopupRepair", "OnButton_Use");
        Press("PanelPopupYesNo", "OnButton_Right");
    };
    auto best = [] {
        SquadInfo robot = PlayerData::Instance->GetTopCharacters(1).at(0)->Info();
        return PlayerData::Instance->GetOwnedCharacter(robot.ID, robot.Rarity);
    };
    auto bestRests = [best] { best()->StartPVPCoolDown(); };
    auto itsRest = [this, best] { LetPass(best()->m_PVPCoolDownTimer.UpdateTime() + 60); };
    auto duel = [] { Go(Menu::VERSUS), PanelMenuVersusEvents::OnVersusEventSelectEvent({}); };
    auto next = [] { return NextStoryFight().Opponents(); };
    auto unowned = [=] {  // goes on to an opponent without an outfit
        while (next().empty() || next()[0]->m_eAppliedOutFit != eCharOutFitIDs())
            StoryModeProgressionData::Current()->HandleStoryModeProgression();
    };
    auto hisLike = [=] { robot(next().at(0)->m_eNames)(); };
    for (int i = 0; i < 3; ++i) items.Add({BOOSTS, eBoostID::ATK_BOOST_1});
    for (const Case& one : std::vector<Case>{
             {"shelf", "labelCount", Tab(Menu::LOOT, "Tab_2"),
              Given({HEAL_REVIVE_KIT, Number(eHealKitType::HEAL_KIT), -1, 1})},
             {"cases", "labelQuantity", Tab(Menu::LOOT, "Tab_0"), Given({GACHA, Number(GachaType::ITEMS), -1, 1})},
             {"shards", "labelShards", Tab(Menu::LOOT, "Tab_1"),
              Given({GACHA_SHARDS, Number(GachaType::STORY_SHARDS), -1, 7})},
             {"achievements", "labelProgress", Tab(Menu::OBJECTIVES, "Tab_2"), robot(eCharacterNames::Tavro)},
             {"squad", "labelName", squad, robot(eCharacterNames::Krillo)},
             {"squad at midnight", "labelKnockedOut", squad, night, hurt},
             {"robot", "labelCount", [] { PanelMenuSquadInfo::ShowSquad(First()); },
              Given({CHAR_LEVELUP_MATERIAL, 1, Number(eCharacterColors::TRANSPERENT), 2})},
             {"team", "labelName", team, robot(eCharacterNames::Zada)},
             {"team at midnight", "labelKnockedOut", team, night, hurt},
             {"guards' points", "labelTag", [] { Go(Menu::VERSUS); }, [this] { LetPass(6 * 3600); },
              [] { PvPRivalProgressionData::Current().Income.Intiate(5); }},
             {"boosts", "labelCount", [this] { SeeBoosts(); }, boostAgain},
             {"deeds", "labelsDeedTime", [this] { Press("PanelMenuPlayer", "OnButton_PlayerProfile"); },
              [this] { LetPass(3 * 3600); }},
             {"latest deed", "labelsDeed", [this] { Press("PanelMenuPlayer", "OnButton_PlayerProfile"); },
              [] {
                  EXPECT_TRUE(Asked(PostActivity::Own("LEVEL_REACHED", {{"level", "99"}})));
                  engine::RunFrames(400);
              }},
             {"next opponent", "textureCharacter", [] { Go(Menu::HOME); }, hisLike, unowned},
             {"offer of the day", "labelOffer", [] { Go(Menu::HOME); }, [this] { LetPass(86400); }, buyAllOffers},
             {"versus after a rest", "textureRobots", [] { Go(Menu::VERSUS); }, itsRest, bestRests},
             {"choice after a rest", "textureCharacter", duel, itsRest, bestRests}}) {
        SCOPED_TRACE(one.name);
        one.before();
        one.open();
        const auto first = Read(one.label);
        one.happens();
        const auto seen = Read(one.label);
        EXPECT_NE(seen, first);
        PopupManager::Instance->AttemptClosePopup();
        Go(Menu::SETTINGS);
        one.open();
        EXPECT_EQ(seen, Read(one.label));
        PopupManager::Instance->AttemptClosePopup();
        Go(Menu::SETTINGS);
    }
}

// After the change, an open page looks as if it had been opened in a window of the new shape.
TEST_F(OpenPage, FitsAWindowThatChangesItsShape) {
    ASSERT_TRUE(OpenEvents(20));
    ASSERT_TRUE(Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "invite"}})));
    for (auto [page, label] : {std::pair(Menu::EVENTS, "labelName"), std::pair(Menu::VERSUS, "labelName"),
                               std::pair(Menu::LOOT, "labelName"), std::pair(Menu::STORE, "labelTitle"),
                               std::pair(Menu::SQUAD, "labelName"), std::pair(Menu::ALLIANCE, "labelDeselected")}) {
        SCOPED_TRACE(NameOf(page));
        Go(page);
        const auto wide = Places(label);
        for (auto* list : UIRoot::Get().Object().GetAllInChildren<UIScrollView>())
            if (list->IsRunning()) list->SetDragAmount(1, 0);
        UIRoot::SetScreen(1440, 1080);
        const auto narrow = Places(label);
        Go(Menu::SETTINGS), Go(page);
        EXPECT_EQ(narrow, Places(label));
        UIRoot::SetScreen(1920, 1080);
        EXPECT_EQ(Places(label), wide);
    }
}
