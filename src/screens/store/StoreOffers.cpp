#include "screens/store/StoreOffers.h"

#include <algorithm>
#include <array>
#include <optional>

#include "core/ItemCategory.h"
#include "core/MatchTypes.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/SquadUpgrade.h"
#include "player/TutorialProgressionData.h"
#include "player/items/Gacha.h"
#include "player/offers/OfferManager.h"
#include "player/offers/OfferWarehouse.h"
#include "progression/EpisodeNode.h"
#include "progression/MapEvents.h"
#include "progression/MapPosition.h"
#include "progression/NodeFight.h"
#include "progression/PlayedMap.h"
#include "progression/PlayerProgressionData.h"
#include "progression/PvEProgressionData.h"
#include "progression/RepairKits.h"
#include "progression/SeasonData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventCommonData.h"
#include "progression/events/EventData.h"
#include "progression/mapfight/FreeRepair.h"
#include "progression/mapfight/MapPlace.h"
#include "progression/versus/VersusBout.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupLevelUp.h"
#include "screens/store/PanelPopupUpgradeOffer.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/ScreenOrder.h"
#include "ui/events/TutorialEvents.h"

using Moment = eIngameOfferPlacement;

PerRun<StoreOffers::Kept> StoreOffers::kept;

// Returns `isShown`. If an offer was shown, the pause before the next one starts.
bool StoreOffers::Shown(bool isShown) {
    constexpr double Pause = 15;  // minutes between two offers that appear by themselves
    if (isShown) kept.nextFrom = Time::Unscaled() + 60 * Pause;
    return isShown;
}

// Whether offers of this kind are still useful later, on the home page.
static bool CanWait(Moment moment) { return moment == Moment::STORY_END || moment == Moment::LEVEL_UP; }

void StoreOffers::Destroyed() {
    std::erase_if(kept.moments, [](auto& it) { return !CanWait(it.first); });
}

void StoreOffers::Suggest(Moment moment, const IngameOfferCondition& condition) {
    // Begins the offer now, because the program may be closed before it is shown.
    if (CanWait(moment)) OfferManager::Instance().Begin(moment, condition);
    kept.moments.emplace_back(moment, condition);
}

void StoreOffers::SuggestFor(const GachaItem& found) {
    auto robot =
        PlayerData::Instance->GetOwnedCharacterDetails(eCharacterNames(found.m_subType1), eRarity(found.m_subType2));
    if (robot) Suggest(Moment::VAULT, VaultOfferCondition{found.m_subType2, Number(robot->m_characterColors)});
}

// Whether the robot can take another overdrive core, and the player has none that fits.
static bool LacksOverdrive(const CharacterDetails& robot) {
    auto held = [&](eCharacterColors kind) {
        return PlayerData::Instance->m_PlayerInventory->Count(
            {eItemCategory::OVERDRIVE_MATERIAL, robot.m_characterRarity, kind});
    };
    return robot.RoomForCores() > 0 && held(eCharacterColors::TRANSPERENT) + held(robot.m_characterColors) < 1;
}

// Whether the robot can improve a skill, and the player has no chip for it.
static bool LacksSkill(const CharacterDetails& robot) {
    return robot.m_OverDriveLevel > 0 &&
           std::ranges::any_of(std::array{eItemCategory::SKILL_MATERIAL_SMASH, eItemCategory::SKILL_MATERIAL_STEAL},
                               [&](eItemCategory chips) {
                                   Thing chip(chips, robot.m_characterRarity, robot.m_characterColors);
                                   return !robot.Skill(chips).IsFull() &&
                                          PlayerData::Instance->m_PlayerInventory->Count(chip) < 1;
                               });
}

void StoreOffers::SuggestUpgrade(const CharacterDetails& robot, bool overdrive) {
    int rarity = Number(robot.m_characterRarity), kind = Number(robot.m_characterColors);
    const bool isCommon = robot.m_characterRarity >= eRarity::STAR_2 && robot.m_characterRarity <= eRarity::STAR_4;
    if (overdrive && isCommon && LacksOverdrive(robot))
        Suggest(Moment::CHARACTER_OVERDRIVE, CharacterOverdriveAndSkillCondition{rarity, kind});
    if (overdrive && LacksSkill(robot))
        Suggest(Moment::CHARACTER_SKILL, CharacterOverdriveAndSkillCondition{rarity, kind});
    if (!overdrive && robot.IsRankUpAvailable() && !SquadUpgrade::HasParts(robot))
        Suggest(Moment::CHARACTER_RANKUP, CharacterRankUpCondition{rarity, kind, robot.m_currentRank + 2});
}

static void SuggestLentRobot() {
    const NodeFight* fight = MapPosition::Mode() == eGameMode::STORY_MODE ? PlayedMap::NodesFight() : nullptr;
    if (fight && fight->m_fightType == eFightType::FIGHT_SURPRISE)
        StoreOffers::Suggest(Moment::SURPRISE_FIGHT,
                             SurpriseFightOfferCondition{fight->m_surpriseID, Number(fight->m_surpriseRarity)});
}

// Suggests an offer after an episode or season of the main story. The additional stories (tours) have no such offers.
static void SuggestStoryEnd(MapProgress& progress, MapEnd end) {
    auto* story = dynamic_cast<StoryModeProgressionData*>(&progress);
    if (!story || StoryModeManager::Instance().IsExtendedStory() || (end != MapEnd::Episode && end != MapEnd::Season))
        return;
    StoreOffers::Suggest(Moment::STORY_END, StoryOfferCondition{story->m_currentSeasonIndex,
                                                                story->m_currentEpisodeIndex, end == MapEnd::Season});
}

// Where the offer before the present title fight is stored. Null in modes without title fights.
static std::string* TitleOfferOf(eGameMode mode) {
    auto* story = mode == eGameMode::STORY_MODE ? StoryModeProgressionData::Current() : nullptr;
    if (SeasonProgressionData* season = story ? story->GetSeasonData(-1) : nullptr) return &season->m_titleOfferItem;
    const Ptr<EventData>& event = MapPosition::Current().m_PvEEvent;
    return mode == eGameMode::PVE_EVENT && event && event->m_PvEMode ? &event->m_PvEMode->m_titleOfferItem : nullptr;
}

// Marks an offer for which the player is getting gold. Saves of older versions also contain offers without this mark,
// which the player has declined.
static constexpr std::string_view Left = "left ";
static TitleMatchOfferItem Read(std::string_view saved) {
    TitleMatchOfferItem offer;
    if (saved.starts_with(Left)) offer.Load(saved.substr(Left.size()));
    return offer;
}

bool StoreOffers::IsTitleOfferLeft() {
    const std::string* saved = TitleOfferOf(MapPosition::Mode());
    return saved && Read(*saved).Valid();
}

static void KeepTitleOffer(eGameMode mode, const std::string& offer) {
    std::string* saved = TitleOfferOf(mode);
    if (!saved) return;
    *saved = offer;
    if (mode == eGameMode::PVE_EVENT) MapPosition::Current().m_PvEEvent->m_PvEMode->SaveProgress();
    else PlayerSaveData::Changed(PlayerSaveData::PROGRESSION);
}

bool StoreOffers::AttemptTitleOffer(eGameMode mode, const Callback<>& fight) {
    std::string* saved = TitleOfferOf(mode);
    TitleOfferData table = *OfferWarehouse::Instance().m_Title_Match_OfferData;
    if (!RepairKits::AreAllowed(mode)) table.LeaveOutKits();
    if (!saved || !table.isTitleOfferEnable || !TutorialProgressionData::HasLearnt(eTutorial::STORY_3)) return false;
    // The offer is created only now, so that its items fit the player's present robots.
    TitleMatchOfferItem offer = saved->empty() ? table.GenerateTitleOffer(3) : Read(*saved);
    if (!offer.Valid()) return false;
    // Without the mark `Left`, the saved offer counts as declined. KeepForLater() adds the mark.
    KeepTitleOffer(mode, offer.Pack());
    auto answer = [=](const std::string&, PopupButtonClick button, PopUpBase* popup) {
        if (button == PopupButtonClick::CloseButtonClick) return;
        popup->ClosePopup(true);
        if (button == PopupButtonClick::LeftButtonClick) fight();
    };
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupUpgradeOffer>("PanelPopupTitleOffer", "", answer);
    if (!popup) return false;
    popup->ShowPopup(offer);
    return Shown(true);
}

void StoreOffers::SuggestStart(eGameMode mode, int difficulty) {
    const auto* story = StoryModeProgressionData::Current();
    const Ptr<EventData>& event = MapPosition::Current().m_PvEEvent;
    if (mode == eGameMode::STORY_MODE && story)
        Suggest(Moment::STORY_START,
                StoryStartOfferCondition{story->m_currentSeasonIndex, story->m_currentEpisodeIndex});
    if (mode == eGameMode::PVE_EVENT && event)
        Suggest(Moment::EVENT_START, EventStartOfferCondition{event->LeagueID(), difficulty});
}

const bool StoreOffers::hears =
    (MapEvents::OnFightSettled.Add([](auto& fight) {
        kept.hasLostFight |= !fight.won && !VersusBout::IsByPoints();  // no offer after a duel
        kept.lostAt = PlayedMap::NodeIndex();
        kept.quiet = 0;
        if (fight.won) SuggestLentRobot();
    }),
     MapEvents::OnEndReached.Add(
         [](MapProgress& progress, MapEnd end, const MapEvents::Rewards&) { SuggestStoryEnd(progress, end); }),
     PanelPopupLevelUp::OnLevelReached.Add([](int level) { Suggest(Moment::LEVEL_UP, LevelUpOfferCondition{level}); }),
     UIManager::OnMenuLoadedEvent.Add([](SceneObject& menu) { menu.GetOrAdd<StoreOffers>(); }), true);

void StoreOffers::KeepForLater(const UpgradeOfferItem& offer, bool isForTitle) {
    if (isForTitle) return KeepTitleOffer(MapPosition::Mode(), std::string(Left) + offer.Pack());
    kept.forLater = offer;
    kept.leftOn = UIManager::StateMenu();
}
void StoreOffers::ForgetDefeat() { kept.hasLostFight = false; }
bool StoreOffers::ShowAgain() {
    bool isBack = kept.forLater && UIManager::StateMenu() == kept.leftOn;
    return isBack && PanelPopupUpgradeOffer::Open(*std::exchange(kept.forLater, std::nullopt));
}

bool StoreOffers::IsFree() const {
    return UIManager::Instance && UIManager::State() == UIManager::UIState::MENU && MayShow(eLayer::OFFER) &&
           !PanelNotificationEvents::TellsAboutPlayer() && UIManager::StateMenu() != UIManager::MenuState::RESULTS;
}

static bool IsBeatenTogether(int place) {
    const CooperativeTarget* target = CooperativeTargets::Played(place);
    return target && target->IsAchieved();
}

// Whether offers of help make sense after a defeat. If too few robots can fight, all of them are repaired for free, so
// no repair kits are offered.
static bool IsHelpOfUse(int lostAt) {
    return TutorialProgressionData::HasLearnt(eTutorial::STORY_3) && !PlayedMap::IsOver() &&
           !IsBeatenTogether(lostAt) &&
           std::ranges::any_of(PlayerData::Instance->AllCharacters(), [](auto& robot) { return robot->IsFit(); }) &&
           !FreeRepair::IsDue(MapPlace());
}

void StoreOffers::Update() {
    if (TutorialEvents::Active()) kept.hasLostFight = false;
    kept.quiet = IsFree() ? kept.quiet + Time::UnscaledDelta() : 0;
    if (kept.quiet < 0.5f) return;
    if (ShowAgain()) return;
    const bool isTooSoon = Time::Unscaled() < kept.nextFrom;
    // On the page of the robots no help is offered, because the player is already improving them.
    bool strengthens = UIManager::StateMenu() == UIManager::MenuState::SQUAD;
    if (!strengthens && std::exchange(kept.hasLostFight, false) && !isTooSoon && IsHelpOfUse(kept.lostAt) &&
        Shown(PanelPopupUpgradeOffer::AttemptOffer()))
        return;
    if (isTooSoon) return void(std::erase_if(kept.moments, [](auto& it) { return !CanWait(it.first); }));
    // Pages without the main tabs are steps towards a fight, for example. Only offers that belong there may appear.
    const bool isOnWay = !UIManager::Instance->NavigationActive(),
               isHome = UIManager::StateMenu() == UIManager::MenuState::HOME,
               isInVault = UIManager::StateMenu() == UIManager::MenuState::LOOT;
    auto next = std::ranges::find_if(kept.moments, [=](auto& it) {
        const bool isOfTeam = it.first == Moment::STORY_START || it.first == Moment::EVENT_START;
        if (it.first == Moment::VAULT && isInVault) return true;
        return isOnWay ? isOfTeam : isHome || !CanWait(it.first);
    });
    if (next == kept.moments.end()) return;
    auto [moment, condition] = *next;
    kept.moments.erase(next);
    Shown(OfferManager::Instance().AttemptOffer(moment, condition));  // a pause follows only if the offer was shown
}
