#pragma once
#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "GameScenes.h"
#include "alliance/AllianceManager.h"
#include "alliance/AllianceSeason.h"
#include "alliance/economy/AllianceWallet.h"
#include "alliance/economy/DonationRequestData.h"
#include "alliance/events/AllianceEventProgressionData.h"
#include "alliance/war/AllianceWarManager.h"
#include "config/Localization.h"
#include "config/inbox/Inbox.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "core/MatchTypes.h"
#include "core/VersusMode.h"
#include "engine/base/Crypto.h"
#include "engine/base/Dates.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Worker.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scenes.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIInput.h"
#include "engine/widgets/UIScrollView.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightForm.h"
#include "fight/match/MatchKinds.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "hub/RateUsManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/AsyncSocialLogin.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Player.h"
#include "online/records/SavedDataCalls.h"
#include "online/service/AsyncErrorHandler.h"
#include "online/service/QV_AsyncNotices.h"
#include "online/service/QV_AsyncSavedData.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/Team.h"
#include "player/TeamSystem.h"
#include "player/TutorialProgressionData.h"
#include "player/items/BeltBonus.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/XpLevels.h"
#include "player/offers/OfferManager.h"
#include "player/offers/OfferTypes.h"
#include "progression/EpisodeData.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/NodeFight.h"
#include "progression/PlayedMap.h"
#include "progression/PlayerProgressionData.h"
#include "progression/PvEProgressionData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventSides.h"
#include "progression/events/ModeData.h"
#include "progression/tutorial/LessonEvents.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "progression/versus/VersusBout.h"
#include "save/PlayerSaveData.h"
#include "save/SyncInfo.h"
#include "screens/alliance/AllianceActions.h"
#include "screens/alliance/AllianceBadges.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupMoreGames.h"
#include "screens/home/PanelPopupPlayerProfile.h"
#include "screens/menu/PanelMenuNavigation.h"
#include "screens/squadselect/TeamRequest.h"
#include "screens/story/StoryTitles.h"
#include "tester/Walkthrough.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuEventsEvents.h"
#include "ui/events/PanelMenuVersusEvents.h"

// Errands lead a player to pages that random presses hardly ever reach.
namespace {

inline bool HasName() { return QV_SignedIn::isPlayerValid() && !GameManager::IsLocalProfile; }
inline bool SavesAtService() { return HasName() && TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1); }
inline bool MayFightOthers() { return HasName() && XpLevels::IsModeOpen(eGameMode::PVP_EVENT); }
inline bool Leads() { return HasName() && AllianceWallet::MaySpend(); }
inline bool Owns() { return HasName() && QV_SignedIn::Player()->bIsClanOwner; }

class Guide {
public:
    using Page = PanelMenuNavigation::NavigationState;
    std::function<void()> onStop = [] { engine::RunFrames(60); };
    std::function<void(int hours)> onSleep = [](int) {};
    std::string why;         // why it failed
    bool isPossible = true;  // false if this player can't reach the page at all, which is no fault

    bool Needs(bool what) { return isPossible = isPossible && what; }
    template <class Condition>
    bool Until(Condition condition, float seconds = 10) {
        for (int left = int(seconds * 60); left > 0; --left, engine::Frame())
            if (condition()) return true;
        return false;
    }
    static bool IsShown(std::string_view panel) {
        auto isIt = [=](const std::string& layout) { return layout.substr(layout.rfind('/') + 1) == panel; };
        return Walkthrough::Find(panel) || std::ranges::any_of(engine::Layout::Shown(), isIt);
    }
    bool Sees(std::string_view panel, float seconds = 10) {
        if (!SeesLast(panel, seconds)) return Fails(fmt::format("{} didn't come", panel));
        onStop();
        return true;
    }
    // Presses a button that opens the panel `wanted`. Presses again if nothing happened, because the page may just have
    // moved or shown some news.
    bool PressFor(
        std::string_view wanted, std::string_view panel, std::string_view button,
        bool (*isOver)() = [] { return false; }) {
        for (int tries = 3; tries > 0 && !IsShown(wanted) && !isOver(); --tries)
            if (!Press(panel, button)) return false;
        return true;
    }
    // Lets days pass until an event is running for which `fits` is true. Null if none comes within ten days.
    Ptr<EventData> Waits(eGameMode mode, const std::function<bool(EventData&)>& fits) {
        for (int visit = 0; visit < 12; ++visit, onSleep(23))
            for (auto& event : EventManager::Instance->GetEvents(mode, QV_LeagueStatus::Started))
                if (fits(*event)) return event;
        return nullptr;
    }
    bool Press(std::string_view panel, std::string_view button) {
        std::string reason;
        auto isPressed = [&, frames = 0]() mutable {
            reason = Walkthrough::Press(panel, button);
            if (++frames % 90 == 0 && !IsPartOfPopup(panel)) PutAway();
            return reason.empty();
        };
        if (!Until(isPressed, 20)) return Fails(reason);
        onStop();
        return true;
    }
    // Scrolls to the button first if it is outside of the visible part of a list.
    bool PressInList(std::string_view panel, std::string_view button) {
        auto isSeen = [=] {
            glm::vec2 place;
            engine::UIView* view = Walkthrough::Find(panel);
            if (!view || Walkthrough::Reach(panel, button, place).empty()) return bool(view);
            for (auto* touch : view->Object().GetAllInChildren<engine::UICollider>())
                if (auto* list = touch->Object().GetInParents<engine::UIScrollView>();
                    list && touch->handler == button) {
                    list->MoveRelative({0, list->Get<engine::UICollider>()->Center().y - touch->Center().y});
                    return list->RestrictWithinBounds(true), false;
                }
            return false;
        };
        Until(isSeen);
        return Press(panel, button);
    }
    static bool IsPartOfPopup(std::string_view panel) {
        engine::UIView* view = Walkthrough::Find(panel);
        return view && view->Object().GetInParents<PopUpBase>();
    }
    static void PutAway() {
        PopUpBase* popup = PopupManager::Instance->ActivePopup();
        if (popup && popup->restrictBackbutton) Walkthrough::Hold(engine::Key::Return);
        else if (popup) PopupManager::Instance->AttemptClosePopup();
    }
    static std::string TabOf(std::string_view title) {
        for (int i = 0; i < 9; ++i) {
            std::string name = fmt::format("Tab_{}", i);
            engine::UIView* tab = Walkthrough::Find(name);
            SceneObject* label = tab ? tab->Object().FindChild("labelSelected") : nullptr;
            if (label && label->Get<UILabel>()->Text() == title) return name;
        }
        return "";
    }
    bool Tab(std::string_view title) {
        std::string name = TabOf(title);
        return name.empty() ? Fails(fmt::format("there is no tab {}", title)) : Press("PanelMenuSubNavigation", name);
    }
    bool SeesLast(std::string_view panel, float seconds = 60) {
        return Until(
            [=, frames = 0]() mutable {
                if (!IsShown(panel) && ++frames % 120 == 0) PutAway();
                return IsShown(panel);
            },
            seconds);
    }
    // Opens a main page. Tries it up to three times, because nothing happens while the service doesn't answer.
    bool Goes(Page to) {
        auto isThere = [=] { return PanelMenuNavigation::GetNavigationState(UIManager::StateMenu()) == to; };
        std::string tab = fmt::format("Nav_{}", Number(to));
        for (int left = 3; left > 0; --left)
            if (!Press("PanelMenuNavigation", tab)) return false;
            else if (Until(isThere, 1)) return true;
        return Fails(fmt::format("{} didn't open", NameOf(to)));
    }
    bool Map() { return Goes(Page::HOME) && Goes(Page::STORY) && GoesOnTo("PanelMenuNodeSelect"); }
    bool Versus() {
        if (!Goes(Page::VERSUS)) return false;
        auto isThere = [] { return IsShown("PanelMenuVersusModeObject"); };
        for (int left = 3; left > 0 && !Until(isThere, 2); --left) {
            if (!Press("PanelMenuPlayer", "OnButton_Back")) return false;
            if (IsShown("PanelPopupYesNo")) Press("PanelPopupYesNo", "OnButton_Right");
        }
        return true;
    }
    bool OneAgainstOne() {
        if (!Versus()) return false;
        PanelMenuVersusEvents::OnVersusEventSelectEvent({});
        return Sees("PanelMenuSquadSelectTeam");
    }
    bool Alliance(const char* tab) {
        std::string title = Localize(tab);
        if (!Goes(Page::ALLIANCE) || !Needs(!IsShown("PanelMenuLocked")) || !BackToTab(title)) return false;
        for (int left = 3; left > 0 && !IsOnTab(title); --left)
            if (!Tab(title) || !BackToTab(title)) return false;
        return true;
    }
    static bool IsOnTab(std::string_view title) {
        engine::UIView* tab = Walkthrough::Find(TabOf(title));
        SceneObject* label = tab ? tab->Object().FindChild("labelSelected") : nullptr;
        return label && label->IsActiveInScene();
    }
    bool BackToTab(const std::string& title) {
        auto isThere = [=] { return !TabOf(title).empty(); };
        for (int left = 4; left > 0 && !Until(isThere, 2); --left)
            if (Walkthrough::Find("PanelMenuAllianceProgress")) Press("PanelMenuAllianceProgress", "OnButton_Close");
            else if (!Press("PanelMenuPlayer", "OnButton_Back")) return false;
        return true;
    }
    bool ToSiege() {
        auto event = Waits(eGameMode::ALLIANCE_EVENT, [](auto& one) { return one.IsAllianceEventSet(); });
        if (!Needs(bool(event)) || !Alliance("k_ALLIANCE_AL_EVENTS")) return false;
        PanelMenuEventsEvents::OnSelectEventEvent(event);
        return Sees("PanelMenuBattleGroupSelect");
    }
    bool Sponsor() {
        auto event = Waits(eGameMode::PVP_EVENT, [](auto& one) { return one.IsSponsored() && !one.bIsSelected; });
        if (!Needs(MayFightOthers() && event) || !Versus()) return false;
        PanelMenuVersusEvents::OnVersusEventSelectEvent(event);
        return Sees("PanelPopupSponsorDetails");
    }
    // Whether the player may fight in an alliance event. Those who joined the alliance too late can only watch, and the
    // battle groups may be full.
    static bool IsLetIn() {
        auto events = EventManager::Instance->GetEvents(eGameMode::ALLIANCE_EVENT, QV_LeagueStatus::Started);
        return std::ranges::any_of(events, [](auto& event) {
            auto* sets = AllianceEventProgressionData::Of(event);
            return sets && (sets->CurrentBattleGroup() || sets->MayJoinGroup());
        });
    }
    // Leads to the map of the siege, an alliance event. If the alliance hasn't chosen a map for it yet, the player
    // does.
    bool Siege() {
        if (!Needs(AllianceWallet::MaySpend()) || !ToSiege()) return false;
        auto isOpen = [] { return Walkthrough::Find("PanelMenuBattleGroupSelectObject"); };
        bool isPlanned = isOpen() || (Press("PanelMenuBattleGroupSelect", "OnButton_1") &&
                                      Press("PanelMenuMapSelectObject", "OnButton_Select") &&
                                      Press("PanelMenuBattleGroupSelect", "OnButton_Next"));
        if (!isPlanned && !isOpen()) return Needs(AllianceWallet::MaySpend()) && false;
        why.clear();
        engine::RunFrames(120);
        bool isTooLate = IsShown("PanelPopupOk");
        return Needs(!isTooLate && IsLetIn()) && Press("PanelMenuBattleGroupSelectObject", "OnButton_Select") &&
               Sees("PanelMenuNodeSelect");
    }
    bool Story(const std::function<bool(const EpisodeNode&)>& fits) {
        StoryModeManager& stories = StoryModeManager::Instance();
        auto& story = *StoryModeProgressionData::Current();
        auto isThere = [&] { return story.GetCurrentNode() && fits(*story.GetCurrentNode()); };
        for (int left = 300; left > 0 && !stories.m_isTourOver && !isThere(); --left)
            story.HandleStoryModeProgression();
        RewardAnalyser::ClearQueues();
        return Needs(!stories.m_isTourOver && isThere()) && Map();
    }
    static bool Offers(const EpisodeNode& node, bool (*isSuch)(eFightType)) {
        return node.HasFight() && !node.m_nodeFightList.empty() && isSuch(node.m_nodeFightList[0]->m_fightType);
    }
    bool GoesOnTo(std::string_view panel) {
        for (int left = 25; left > 0 && !Until([=] { return IsShown(panel); }, 0.75f); --left)
            if (panel == "PanelMenuNodeSelect" && IsShown("PanelMenuSquadSelect"))
                Press("PanelMenuPlayer", "OnButton_Back");  // the key Return would begin a fight here
            else Walkthrough::Hold(engine::Key::Return);
        return Sees(panel);
    }
    bool Event(Ptr<EventData> event) {
        if (!Needs(event && event->IsPlayerLevelEligible()) || !Goes(Page::EVENTS)) return false;
        auto isAtRest = [] { return std::ranges::none_of(engine::FindAll<PanelBase>(), &PanelBase::InTransition); };
        // An event's card can't be pressed while it moves.
        if (!Until(isAtRest)) return Fails("the events never come to rest");
        PanelMenuEventsEvents::OnSelectEventEvent(event);
        return true;
    }
    bool GoesOn() {
        auto isBack = [] {
            Walkthrough::Press("PanelGameResults", "OnButton_Continue");
            return GameManager::State() == eGameState::MENU;
        };
        if (!Until(isBack, 60)) return Fails("the results stay");
        engine::RunFrames(60);
        return Needs(!IsShown("PanelMenuSquadInfo"));
    }
    // Starts the next fight, as this kind of match if one is given. The first fights, which are guided, have a fixed
    // kind.
    bool Fights(eMatchType match = eMatchType::NONE) {
        const bool isGuided = !TutorialProgressionData::HasLearnt(eTutorial::GAMEPLAY_3);
        if (match != eMatchType::NONE && !Needs(!isGuided)) return false;
        auto isThere = [] { return GameManager::State() == eGameState::GAME && ::Fight::Current().IsGoingOn(); };
        for (int left = 25; left > 0 && !isThere(); --left) {
            const auto& fight = MapPosition::Current().m_currentFight;
            if (fight && match != eMatchType::NONE) fight->m_matchType = match;
            Walkthrough::Hold(engine::Key::Return), engine::RunFrames(45);
        }
        return isThere() || Fails("no fight began");
    }
    void Faint() {  // leaves the opponents 1 point of health, and heals the player's robots
        for (auto* robot : FindAll<AnimationController>()) {
            ZELTHealthManager& health = *robot->m_HealthManager;
            if (!health.WillDie()) health.SetCurrentHealth(robot->IsUserRobot() ? health.FullHealth() : 1);
        }
    }
    bool Wins() {
        for (int second = 0; second < 60; ++second) {
            Faint();
            if (!Walkthrough::Fight(1)) continue;
            auto stands = [](auto* robot) { return robot->IsUserRobot() && !robot->m_HealthManager->WillDie(); };
            // The player's robots may all have fallen, too, and then the player has lost.
            bool hasWon = std::ranges::any_of(FindAll<AnimationController>(), stands);
            return onStop(), Needs(hasWon);
        }
        return Fails("the fight doesn't end");
    }
    bool Fails(std::string reason) {
        if (why.empty()) why = std::move(reason);
        return false;
    }
};

struct Errand {
    const char* panel;
    std::function<bool(Guide&)> lead;
    bool isEnd = false;  // only a restart leads away from this page
};

inline PlayerData& Owner() { return *PlayerData::Instance; }
inline void Give(eItemCategory category, int type, int subType, int count = 1) {
    RewardAnalyser::ProcessItem({category, type, subType}, count);
}

const std::vector<Errand> Errands{
    {"PanelPopupFame",
     [](Guide& to) {
         return to.Needs(MayFightOthers()) && to.Versus() &&
                to.Press("PanelMenuVersusModeObject", "OnButton_Leaderboard");
     }},
    {"PanelPopupSponsorDetails", [](Guide& to) { return to.Sponsor(); }},
    {"PanelPopupOkScroll",
     [](Guide& to) { return to.Sponsor() && to.Press("PanelPopupSponsorDetails", "OnButton_Info"); }},
    {"PanelPopupVsWeightWarning",
     [](Guide& to) {
         auto event = to.Waits(eGameMode::PVP_EVENT, [](auto& one) { return !one.IsSponsored(); });
         if (!to.Needs(MayFightOthers() && event) || !to.Versus()) return false;
         PlayerProgressionData::Instance->m_PvPProgressionData->m_EventSpecificDataHandler.Of(*event).m_Winsteak = 30;
         PanelMenuVersusEvents::OnVersusEventSelectEvent(event);
         engine::RunFrames(60);
         if (!to.Needs(!Guide::IsShown("PanelPopupOk") && !Guide::IsShown("PanelPopupStoreItemInfo"))) return false;
         if (!to.Sees("PanelMenuSquadSelectTeam")) return false;
         Team& team = *Owner().m_teamSystem->GetTeam(eVersusMode::TAG);
         if (!to.Needs(bool(team.GetCharacterForSlot(0)))) return false;
         PlayerData::Robots weakest = Owner().GetTopCharacters(99);
         std::erase_if(weakest, [&](auto& one) { return one->m_IsMale != team.GetCharacterForSlot(0)->m_IsMale; });
         bool isWhole = std::ssize(weakest) >= event->m_TagPlayerCount;
         for (int i = 0; isWhole && i < event->m_TagPlayerCount; ++i)
             team.SetCharacterForSlot(weakest[weakest.size() - 1 - std::size_t(i)], i);
         if (!isWhole || !VersusBout::Current().Weight().IsTooLight())
             return to.Press("PanelMenuPlayer", "OnButton_Back"), to.Needs(false);
         return to.Press("PanelMenuSquadSelectTeam", "OnButton_SelectTeam");
     }},
    {"PanelPopupCooldown",
     [](Guide& to) {
         if (!to.Needs(MayFightOthers())) return false;
         for (auto& robot : Owner().GetOwnedCharacters()) robot->StartPVPCoolDown();
         if (!to.OneAgainstOne()) return false;
         // If the list has no robots, its only tile leads to the store.
         auto isElsewhere = [] { return UIManager::StateMenu() == UIManager::MenuState::STORE; };
         bool isPressed =
             to.PressFor("PanelPopupCooldown", "PanelMenuSquadSelectListObject", "OnButton_Select", isElsewhere);
         // Otherwise PanelPopupOk says that the robot already fights in another team, and this player can't reach the
         // page.
         return isPressed && to.Needs(!isElsewhere() && !Guide::IsShown("PanelPopupOk"));
     }},
    {"PanelMenuVersusRevengeObject",
     [](Guide& to) {
         if (!to.Needs(MayFightOthers())) return false;
         auto& line = Owner().RivalDefenseTeam();
         for (auto& robot : Owner().GetTopCharacters(30))
             if (robot->m_IsMale && line.GetNonEmptySlotCount() == 0) line.SetCharacterForSlot(robot, 0);
         if (!to.Needs(line.GetNonEmptySlotCount() > 0)) return false;
         PlayerSaveData::Instance->Save(SaveTo::ServiceNow);
         for (int visit = 0; visit < 40 && PvPRivalProgressionData::Revenges().empty(); ++visit) to.onSleep(9);
         return to.Needs(!PvPRivalProgressionData::Revenges().empty()) && to.Versus() &&
                (PanelMenuVersusEvents::OnVersusRivalsSelectEvent(), to.Press("PanelMenuSubNavigation", "Tab_1"));
     }},
    {"PanelMenuEnergyObject",
     [](Guide& to) {
         to.onSleep(0);
         for (eEnergyMode shown : {eEnergyMode::DEFAULT, eEnergyMode::ALLIANCE_EVENTS}) {
             Give(eItemCategory::ENERGY_REFILLS, Number(eEnergyRefillsTypes::ENERGY_REFILLS_UNITS), Number(shown));
             ModeSpecificEnergy& energy = *Owner().m_PlayerModeEnergy->GetModeSpecificEnergy(shown);
             energy.SetEnergyLevel(energy.GetMaxEnergy() - 2);
         }
         return to.PressFor("PanelMenuEnergyObject", "PanelMenuPlayer", "OnButton_Energy");
     }},
    {"PanelPopupPlayerAchievements",
     [](Guide& to) {
         if (!to.Needs(HasName())) return false;
         PlayerSaveData::Instance->Save(SaveTo::ServiceNow), to.onSleep(1);
         PanelPopupPlayerProfile::Open(QV_SignedIn::userName);  // the player's own profile, as other players see it
         return to.Press("PanelPopupPlayerProfile", "OnButton_Achievements");
     }},
    {"PanelMenuLootReroll",
     [](Guide& to) {
         Give(eItemCategory::GACHA, Number(GachaType::PREMIUM), 0), Give(eItemCategory::GACHA_REROLL, 0, 0, 2);
         bool mayDrawAgain = Owner().m_PlayerInventory->m_ItemsInventory->GetGachaRerollCountTotal() > 0;
         // Rerolls of loot cases belong to a season, so there are none between two seasons.
         if (!to.Needs(mayDrawAgain) || !to.Goes(Guide::Page::LOOT)) return false;
         UIManager::Instance->ShowLootClaim(GachaType::PREMIUM);
         if (!to.Press("PanelMenuLoot", "OnButton_GachaOpen")) return false;
         return to.Until(
             [frames = 0]() mutable {
                 if (!Guide::IsShown("PanelMenuLootReroll") && ++frames % 60 == 0 &&
                     !Walkthrough::Press("PanelMenuLootOpen", "OnButton_Skip").empty() &&
                     !Walkthrough::Press("PanelMenuLoot", "OnButton_GachaOpen").empty())
                     Guide::PutAway();
                 return Guide::IsShown("PanelMenuLootReroll");
             },
             40);
     }},
    {"PanelPopupBoxReward",
     [](Guide& to) {
         auto hasBoxes = [](EventData& one) {
             EventManager::Instance->LoadPVE_EventEpisodeData(one);
             return one.m_PvEMode && one.m_episodeData &&
                    std::ranges::any_of(one.m_episodeData->GetDifficulty(0).Nodes,
                                        [](auto& node) { return node->m_nodeType == eNodeType::REWARD_BOX; });
         };
         auto event = to.Waits(eGameMode::PVE_EVENT, hasBoxes);
         if (!to.Needs(event && event->IsPlayerLevelEligible())) return false;
         if (!to.Needs(EventManager::Instance->SelectEvent(event))) return false;
         event->m_PvEMode->EnterDifficulty(0);
         for (int left = 50; left > 0 && event->m_PvEMode->FinishNode(); --left)
             for (int i = 0; i < event->m_PvEMode->GetDifficultyData()->NodesCount(); ++i)
                 if (event->m_PvEMode->GetNodePlayable(i)) event->m_PvEMode->m_currentNodeIndex = i;
         UIManager::Instance->GetMenuTutorialActive();
         return to.SeesLast("PanelPopupBoxReward");
     }},
    {"PanelPopupAllianceBoostObject",
     [](Guide& to) {
         return to.Needs(Leads()) && to.Alliance("k_TREASURY") &&
                to.Press("PanelMenuAllianceTreasury", "OnButton_Boosts");
     }},
    {"PanelPopupAllianceStoreMemberObject",
     [](Guide& to) {
         if (!to.Needs(Leads())) return false;
         Give(eItemCategory::ALLIANCE_HEAL_REVIVE_KIT, 0, -1, 3);
         return to.Alliance("k_TREASURY") && to.Press("PanelMenuAllianceTreasury", "OnButton_Store") &&
                to.Press("PanelPopupAllianceStore", "OnButton_PutIn") &&
                to.Press("PanelPopupAllianceStore", "OnButton_Give");
     }},
    {"PanelPopupMultiplierObject",
     [](Guide& to) {
         if (!to.Needs(AllianceManager::IsInAlliance())) return false;
         Give(eItemCategory::ALLIANCE_POINT_MULTIPLIER, 0, 0);
         return to.Alliance("k_TREASURY") &&
                to.PressFor("PanelPopupMultiplierObject", "PanelMenuAllianceTreasury", "OnButton_Multipliers");
     }},
    {"PanelPopupAllianceWarParticipantObject",
     [](Guide& to) {
         auto hasFighters = [] { return !AllianceWarManager::Instance->MemberScores().empty(); };
         if (!to.Needs(AllianceManager::IsInAlliance())) return false;
         for (int visit = 0; visit < 30 && !hasFighters(); ++visit) to.onSleep(7);
         return to.Needs(hasFighters()) && to.Alliance("k_WAR_TAB") &&
                to.Press("PanelMenuAllianceWarEventObject", "OnButton_Members");
     }},
    {"PanelMenuBattleGroupSelect", [](Guide& to) { return to.Needs(AllianceManager::IsInAlliance()) && to.ToSiege(); }},
    {"PanelMenuNodeSelectChat",
     [](Guide& to) { return to.Siege() && to.Press("PanelMenuAllianceEvents", "OnButton_Chat"); }},
    {"PanelMenuAlliancePointsObject", [](Guide& to) { return to.Siege() && to.Fights() && to.Wins() && to.GoesOn(); }},
    {"PanelPopupNodePlayerObject",
     [](Guide& to) {
         if (!to.Siege() || !to.Fights()) return false;
         std::string place = fmt::format("{:02}_Node", PlayedMap::NodeIndex());
         return to.Wins() && to.GoesOn() && to.Press("PanelMenuAllianceProgress", "OnButton_Close") &&
                to.Press(place, "OnButton_Select");
     }},
    {"PanelMenuBattleGroupHistoryObject",
     [](Guide& to) {
         for (int left = 3; left > 0 && !Guide::IsShown("PanelMenuBattleGroupHistoryObject"); --left) {
             if (!to.Siege()) return false;
             to.onSleep(26);
             to.Until([] { return Guide::PutAway(), false; }, 3);
             if (!Guide::IsShown("PanelMenuBattleGroupSelect") && !to.ToSiege()) return false;
             if (!to.Press("PanelMenuBattleGroupSelect", "OnButton_History")) return false;
         }
         return true;
     }},
    {"PanelMenuBattlegroupStatObject",
     [](Guide& to) {
         if (!to.Siege()) return false;
         to.onSleep(2);
         engine::RunFrames(120);
         return to.Needs(Guide::IsShown("PanelMenuNodeSelect")) &&
                to.Press("PanelMenuAllianceEvents", "OnButton_Completions") &&
                to.Needs(Guide::IsShown("PanelMenuBattlegroupStatObject"));
     }},
    {"PanelPopupAllianceDonatedMembers",
     [](Guide& to) {
         if (!to.Needs(AllianceManager::IsInAlliance())) return false;
         AllianceActions::AskFor(DonationRequestData::Get().ItemRequestData.at(0).ItemRequests.at(0));
         to.Until([] { return Guide::PutAway(), false; }, 5);
         return to.Alliance("k_ALLIANCE_AL_CHAT") && to.PressInList("PanelMenuAllianceChat", "OnButton_DonateInfo");
     }},
    {"PanelMenuAllianceRequestObject",  // is shown when another player wants to join the alliance
     [](Guide& to) {
         if (!to.Needs(Owns())) return false;
         AllianceActions::Edit({{"membership", "closed"}}, {});
         auto isAsked = [] { return AllianceBadges::Requests() > 0; };
         for (int visit = 0; visit < 30 && !isAsked(); ++visit) to.onSleep(23);
         return to.Needs(isAsked()) && to.Alliance("k_ALLIANCE_AL_MEMBERS");
     }},
    {"PanelMenuAllianceSeasonCompleteObject",
     [](Guide& to) {
         if (!to.Needs(AllianceManager::IsInAlliance())) return false;
         for (int visit = 0; visit < 40 && AllianceSeason::Active(); ++visit) to.onSleep(20);
         return to.Needs(!AllianceSeason::Active() && AllianceSeason::Previous()) &&
                to.Alliance("k_ALLIANCE_AL_EVENTS");
     }},
    {"PanelMenuAllianceSelectDefense",
     [](Guide& to) {
         if (!to.Needs(AllianceManager::IsInAlliance())) return false;
         auto& war = *AllianceWarManager::Instance;
         for (int visit = 0; visit < 30 && !war.CanPerformDefence(); ++visit) to.onSleep(7);
         return to.Needs(war.CanPerformDefence()) && to.Alliance("k_WAR_TAB") &&
                to.Press("PanelMenuAllianceWarEventObject", "OnButton_Select");
     }},
    {"TreasuryDetailDonorItem",
     [](Guide& to) {
         return to.Needs(AllianceManager::IsInAlliance()) && to.Alliance("k_TREASURY") &&
                to.Press("TreasuryCurrencyObject", "OnButton_Donate") &&
                to.Press("DonationAmountObject", "OnButton_Increment") &&
                to.Press("PanelPopupAllianceDonate", "OnButton_Donate");
     }},
    {"PanelPopupFeaturedHeadliner",
     [](Guide& to) {
         return to.Needs(AllianceManager::IsInAlliance() && AllianceSeason::Active()) &&
                to.Alliance("k_ALLIANCE_AL_EVENTS") &&
                to.Press("PanelMenuAllianceSeasonObject", "OnButton_FeaturedCharacter");
     }},
    {"PanelPopupAllianceIconSelect",
     [](Guide& to) {
         return to.Needs(Owns()) && to.Alliance("k_ALLIANCE_AL_ALLIANCE_TITLE") &&
                to.Press("PanelMenuAllianceHome", "OnButton_Edit") &&
                to.Press("PanelPopupAllianceEdit", "OnButton_Icon");
     }},
    {"PanelPopupCountrySelect",
     [](Guide& to) {
         return to.Needs(Owns()) && to.Alliance("k_ALLIANCE_AL_ALLIANCE_TITLE") &&
                to.Press("PanelMenuAllianceHome", "OnButton_Edit") &&
                to.Press("PanelPopupAllianceEdit", "OnButton_FlagSelect");
     }},
    {"PanelPopupTitleShot",
     [](Guide& to) {
         auto isBefore = [](const EpisodeNode& node) {
             auto& story = *StoryModeProgressionData::Current();
             const EpisodeNode* next =
                 story.GetCurrentEpisode()->GetNode(story.m_currentDifficultyIndex, story.m_currentNodeIndex + 1);
             return next && !story.GetCurrentEpisode()->m_IsBranchNode && node.m_nodeFightList.size() == 1 &&
                    Guide::Offers(*next, FightForm::GetFightTitle) && Guide::Offers(node, FightForm::GetFightSingle);
         };
         return to.Needs(TutorialProgressionData::HasLearnt(eTutorial::STORY_3)) && to.Story(isBefore) && to.Fights() &&
                to.Wins() && to.GoesOn() && to.SeesLast("PanelPopupTitleShot");
     }},
    {"PanelPopupRatingWarning",
     [](Guide& to) {
         if (!to.Needs(TutorialProgressionData::HasLearnt(eTutorial::GAMEPLAY_3)) || !to.Map()) return false;
         Team& team = *Owner().m_teamSystem->GetTeam(eGameMode::STORY_MODE);
         for (int i = 0; i < team.Count(); ++i) team.SetCharacterForSlot(nullptr, i);
         for (auto& robot : Owner().GetTopCharacters(99)) team.SetCharacterForSlot(robot, robot->m_IsMale);
         auto& story = *StoryModeProgressionData::Current();
         UIManager::Instance->ShowSquadSelectTeam({.mode = eGameMode::STORY_MODE,
                                                   .episode = story.GetCurrentEpisode(),
                                                   .difficulty = eDifficulty(story.m_currentDifficultyIndex)});
         return to.Press("PanelMenuSquadSelectTeam", "OnButton_SelectTeam") &&
                to.Needs(Guide::IsShown("PanelPopupRatingWarning"));
     }},
    {"PanelPopupTitleOffer",
     [](Guide& to) {
         if (!to.Needs(TutorialProgressionData::HasLearnt(eTutorial::STORY_3))) return false;
         // -1 is the story; on a tour, the next fight may be on another branch.
         StoryModeManager::Instance().m_storyIndex = -1;
         if (SeasonProgressionData* season = StoryModeProgressionData::Current()->GetSeasonData(-1))
             season->m_titleOfferItem.clear();
         return to.Story([](auto& node) { return Guide::Offers(node, FightForm::GetFightTitle); }) &&
                to.GoesOnTo("PanelPopupTitleOffer");
     }},
    {"PanelMenuSquadTagObject",
     [](Guide& to) {
         return to.Story([](auto& node) { return Guide::Offers(node, FightForm::GetFightTagAny); }) &&
                to.GoesOnTo("PanelMenuSquadTagObject");
     }},
    {"PanelPopupNodeChoiceMatch",
     [](Guide& to) {
         return to.Story([](auto& node) {
             return node.m_nodeType == eNodeType::CHOICE_NODE &&
                    std::ranges::any_of(node.m_nodeFightList, [](auto& fight) {
                        return fight->m_matchType != eMatchType::STANDARD && fight->m_matchType != eMatchType::NONE;
                    });
         }) && to.GoesOnTo("PanelPopupNodeChoiceMatch");
     }},
    {"PanelPopupSurpriseFight",
     [](Guide& to) {
         return to.Story([](auto& node) {
             return Guide::Offers(node, [](eFightType type) { return type == eFightType::FIGHT_SURPRISE; });
         }) && to.GoesOnTo("PanelPopupSurpriseFight");
     }},
    {"PanelPopUpEnhancementChoicesObject",
     [](Guide& to) {
         return to.Story([](auto& node) { return node.GetEnhancementChoicesValid(); }) &&
                to.GoesOnTo("PanelPopUpEnhancementChoicesObject");
     }},
    {"PanelPopupAbilityNode",
     [](Guide& to) {
         if (!to.Story([](auto& node) { return node.GetAbilityValid() && !node.GetEligibility(); })) return false;
         int place = StoryModeProgressionData::Current()->m_currentNodeIndex;
         return to.Press(fmt::format("{:02}_Node", place), "OnButton_AbilityBadge");
     }},
    {"PanelPopupAlliancePlayerBonus",
     [](Guide& to) {
         auto event = to.Waits(eGameMode::PVE_EVENT, [](auto& one) {
             return one.EnableDifficultyScaling && (!one.modeData || one.modeData->GetUnmetRule().empty()) &&
                    EventSides::Of(one).empty() &&  // in an event with sides, the player must choose a side first
                    !(one.m_PvEMode && (one.m_PvEMode->IsCompleted() || one.m_PvEMode->IsUnderWay()));
         });
         return to.Event(event) && to.Press("PanelMenuDifficultyObject", "OnButton_Select") &&
                to.Press("PanelMenuEvents", "OnButton_Completions");
     }},
    {"PanelPopupBeltBonus",
     [](Guide& to) {
         Owner().m_activeBeltBonusList->Win(eGameMode::STORY_MODE, 1.2f, 3600);
         return to.Map() && to.Press("PanelMenuNodeSelectBeltObject", "OnButton_Info");
     }},
    {"PanelPopupSeasonRewards",
     [](Guide& to) {
         const std::string tour = StoryTitles::Story(0);
         return to.Needs(Owner().m_XpLevels->m_CurrentXpLevel >= 20) && to.Goes(Guide::Page::STORY) &&
                to.BackToTab(tour) && to.Tab(tour) && to.Press("PanelMenuStory", "OnButton_Rewards");
     }},
    {"PanelPopupSideChoice",
     [](Guide& to) {
         return to.Event(to.Waits(eGameMode::PVE_EVENT,
                                  [](auto& one) { return one.selectedGroup.empty() && !EventSides::Of(one).empty(); }));
     }},
    {"PanelPopupMoreGames",
     [](Guide& to) { return to.Needs(!ButtonMoreGames::feeds.empty()) && (PanelPopupMoreGames::Open(0), true); }},
    {"PanelPopupRateUs",
     [](Guide& to) {
         static RateUsManager asks;  // the game asks for a rating after many victories
         for (int i = 0; i < 20; ++i) asks.CountFight(true);
         return to.Needs(asks.ShowPopup());
     }},
    {"PanelPopupOverdriveReward",
     [](Guide& to) {
         Give(eItemCategory::CHARACTERS, 10, 2, 2);
         return to.Needs(RewardAnalyser::DisplayOverdriveRewards({}));
     }},
    {"PanelPopupLevelUp",
     [](Guide&) {
         XpLevels& levels = *Owner().m_XpLevels;
         levels.AddXp(int(levels.GetXpRequired(levels.m_CurrentXpLevel, levels.m_CurrentXpLevel + 1)));
         UIManager::Instance->GetMenuTutorialActive();
         return true;
     }},
    {"PanelMenuLootStashObject",
     [](Guide& to) {
         Give(eItemCategory::CHAR_LEVELUP_MATERIAL, 1, 1, 300);
         return to.Goes(Guide::Page::LOOT) && to.Press("PanelMenuSubNavigation", "Tab_3");
     }},
    {"PanelPopupStoreBundleChoice",
     [](Guide& to) { return to.Needs(OfferManager::Instance().AttemptOffer(eIngameOfferPlacement::HOME_SCREEN)); }},
    {"PanelMenuVersusStatObject",
     [](Guide& to) {
         if (!to.Needs(MayFightOthers())) return false;
         for (auto& robot : Owner().GetOwnedCharacters()) robot->ResetPVPCoolDownTimer();
         Owner().m_teamSystem->GetTeam(eVersusMode::SINGLE)->SetCharacterForSlot(Owner().GetTopCharacters(1).at(0), 0);
         if (!to.OneAgainstOne() || !to.Press("PanelMenuSquadSelectTeam", "OnButton_SelectList")) return false;
         return to.Needs(!Guide::IsShown("PanelPopupOk")) && to.Press("PanelMenuVersusMatch", "OnButton_Accept") &&
                to.Fights() && to.Wins() && to.GoesOn();
     }},
    {"PanelPopupSaveEarlier",
     [](Guide& to) {
         if (!to.Needs(SavesAtService())) return false;
         std::string today = engine::DateTime::FromUnixSeconds(GameClock::Seconds()).Text("yyyy-MM-dd");
         PlayerSaveData::Instance->Save(SaveTo::ServiceNow), engine::Worker::Wait();
         engine::RunFrames(60), to.onSleep(25);
         PlayerSaveData::Instance->OfferEarlier(today, {});
         return to.SeesLast("PanelPopupSaveEarlier");
     }},
    {"PanelPopupSaveSelect",
     [](Guide& to) {
         if (!to.Needs(SavesAtService())) return false;
         PlayerSaveData::Instance->Save(SaveTo::ServiceNow), engine::Worker::Wait(), engine::RunFrames(60);
         struct Asker : engine::Tracked {
             ~Asker() { ExpireMark(); }
         } asker;
         TextMap saved;
         AskService(GetSavedData{{"username", QV_SignedIn::userName}, {"gameData", "compressed", "JsonSave"}},
                    {&asker, [&](auto& now) {
                         if (now)
                             for (auto& entry : now->states) saved[entry.key] = entry.value;
                     }});
         if (!to.Until([&] { return saved.contains("gameData"); }, 60)) return to.Fails("the service has no save");
         auto other =
             PlayerSaveData::GetDictionary(saved["gameData"], saved["compressed"] == "1", saved["JsonSave"] == "1");
         if (!other) return to.Fails("the service's save can't be read");
         if (auto own = PlayerSaveData::Instance->GetLocalSyncInfo())
             own->played = {{"elsewhere", 1}}, own->progression += 1, other->Set("syncInfo", own->Pack());
         QV_AsyncSavedData::OnGetUserSavedDataSuccessEvent(
             {{"gameData", Crypto::Base64(other->Print())}, {"compressed", "0"}, {"JsonSave", "1"}});
         return to.SeesLast("PanelPopupSaveSelect");
     }},
    {"PanelPopupProfileSelect",
     [](Guide& to) {
         if (!to.Needs(HasName())) return false;
         auto other = ::Make<QV_Login>();
         other->userName = "Earlier";
         AskService(CreateProfile{{"username", other->userName}, {}}), engine::RunFrames(60);
         AsyncGameManager::Instance->SyncSocialAccount(other);
         return true;
     }},
    {"PanelLogo",
     [](Guide&) {
         AsyncErrorHandler::OnAsyncNetworkErrorEvent(AsyncErrorHandler::AsyncErrorTypes::ServerMaintiance, "");
         return true;
     },
     true},
    {"PanelTutorialProgress",
     [](Guide& to) {
         Owner().m_ownedCharacters.clear();
         PlayerProgressionData::Instance->m_tutorial->ResetTutorial(eTutorial::LOOT_1);
         LessonEvents::OnStartLesson(eTutorial::LOOT_1);
         return to.GoesOnTo("PanelTutorialProgress");
     }},
    {"PanelGameSpecialObject", [](Guide& to) { return to.Map() && to.Fights(eMatchType::SUBMISSION); }},
    {"PanelPopupFightKeys",
     [](Guide& to) {
         return to.Map() && to.Fights(eMatchType::STANDARD) && to.Press("PanelGamePlayer", "OnButton_Pause") &&
                to.Press("PanelGamePauseNew", "OnButton_Keys");
     }},
    {"PanelGameRoundEnd",
     [](Guide& to) {
         if (!to.Map() || !to.Fights(eMatchType::BestOf3Rounds)) return false;
         for (int second = 0; second < 30 && !Walkthrough::Find("PanelGameRoundEnd"); ++second)
             to.Faint(), Walkthrough::Fight(1);
         return true;
     }},
};

}  // namespace
