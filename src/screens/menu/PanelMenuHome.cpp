#include "screens/menu/PanelMenuHome.h"

#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/UIRoot.h"
#include "fight/match/MatchKinds.h"
#include "fight/menu/MenuCharacterController.h"
#include "fight/menu/MenuManager.h"
#include "hub/GameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/FriendCalls.h"
#include "online/records/QV_Friends.h"
#include "online/service/QV_AsyncChat.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/TutorialProgressionData.h"
#include "player/items/ItemInfo.h"
#include "player/items/ItemLists.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/NodeFight.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"
#include "screens/fight/PanelGamePauseNew.h"
#include "screens/frame/UIManager.h"
#include "screens/home/SessionStart.h"
#include "screens/home/UIFeedController.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/social/FriendCard.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/squad/RobotHead.h"
#include "screens/squad/SquadLook.h"
#include "screens/store/StoreCounter.h"
#include "screens/story/NextStoryFight.h"
#include "screens/story/PanelMenuStory.h"
#include "screens/story/PanelPopupNodeChoice.h"
#include "screens/story/PanelPopupRivalChoice.h"
#include "shop/adverts/Adverts.h"
#include "ui/Gains.h"
#include "ui/TileList.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelMenuObjectivesEvents.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/ScreenBackEvents.h"
#include "ui/events/ScreenOrder.h"
#include "ui/events/TutorialEvents.h"

LAYOUT_CLASS(PanelMenuHome);

using Home = PanelMenuHomeEvents;
Event<eCharacterNames, eRarity, const Home::Feed&> Home::OnCharacterFeatureEvent;
Event<const Home::Feed&> Home::OnFeedSelectEvent;
Event<int, bool> Home::OnFeedNextEvent;
Event<const std::vector<Home::Feed>&> Home::OnFeedRefreshEvent;

bool PanelMenuHome::sessionInit = false;
static void BeginSession() {
    if (std::exchange(Home::sessionRelaunch, false)) SessionStart::GoOn();
    else PanelMenuHome::ResetSessionInitFlag();
}
[[maybe_unused]] static const bool homeResets = (engine::OnReset(&BeginSession), true);

void PanelMenuHome::InitializePanel() {
    posLeftOn = widgetCharacter->transform().LocalPosition();
    posRightOn = panelRight->transform.LocalPosition();
    posExtraOn = gridExtra->transform().LocalPosition();
    for (int i = 0; i < 3; ++i) AddTile(opponents, *gridOpponents);
    for (int i = 0; i < 4; ++i) AddTile(rewards, *gridRewards);
    areaRobot->Object().GetOrAdd<engine::UICollider>()->OnDrag.Add(this, &PanelMenuHome::TurnRobot);
    ScreenBackEvents::OnHomeBackEvent.Add(this, [this] {
        if (!widgetGameServices->CloseServices()) UIManager::OnMenuQuitPopupEvent();
    });
    OnFeedSelectEvent.Add(this, &PanelMenuHome::OnFeedSelect);
    OnFeedNextEvent.Add(this, &PanelMenuHome::OnFeedNext);
    OnFeedRefreshEvent.Add(this, [this](const std::vector<Feed>& feeds) {
        featureNews->LoadFeed(feeds);
        OnGoalsRefresh();
    });
    OnCharacterFeatureEvent.Add(this, &PanelMenuHome::OnCharacterFeature);
    PanelMenuPlayerEvents::OnCharacterBestEvent.Add(this, [this](const std::string&, eRarity) {
        if (IsShown()) ShowCharacter();
    });
    PlayerInventory::OnBoostsChangedEvent.Add(this, [this] {
        if (IsShown()) ShowNextFight();  // a boost may change the prizes
    });
    PlayerInventory::OnInventoryChangedEvent.Add(this, [this] {
        if (IsShown()) ShowNextFight();  // an opponent that copies the player's robot may now wear another outfit
    });
    PlayerInventory::OnSeasonPassChangedEvent.Add(this, [this](bool, bool) { OnGoalsRefresh(); });
    QV_Friends::OnChangedEvent.Add(this, &PanelMenuHome::OnGoalsRefresh);
    PanelMenuObjectivesEvents::OnQuestRefreshEvent.Add(this, &PanelMenuHome::OnGoalsRefresh);
    QV_AsyncChat::OnChatChannelsRefreshedEvent.Add(this, [this](auto&) {
        if (Object().IsActiveInScene()) widgetHomeFriends->EnableFriends();
    });
    feedController = Object().GetOrAdd<UIFeedController>();
    feedController->Init();
}

void PanelMenuHome::TurnRobot(glm::vec2 way) {
    auto* robot = MenuManager::Instance() ? MenuManager::Instance()->UnitPlayer() : nullptr;
    if (robot) robot->transform().SetLocalAngles(robot->transform().LocalAngles() - glm::vec3(0, way.x * 0.3f, 0));
}

void PanelMenuHome::PrepareEnablePanel(bool instant) {
    PanelMenuSubNavigationEvents::HideTabs();
    UIManager::OnMenuSubstateChangeEvent(0);
    ShowNextFight();
    widgetGameServices->ResetServices();
    feedController->Enable();
    OnWidgetRefresh();
    PlaceBlocks(true, instant);
    RestartRoutine("DelayedSeeWhoIsHere", DelayedSeeWhoIsHere());
}

Routine PanelMenuHome::DelayedSeeWhoIsHere() {
    for (;; co_await RealSeconds(5)) {
        FriendCard::SeeWhoIsHere();
        if (QV_SignedIn::IsInitialized()) GetFriendList::RefreshAll();
        if (auto robot = ShownRobot(); robot && robot->HealthFactor() != _shownHealth) ShowCharacter();
        if (!widgetHomeDailyReward->Object().IsActive()) widgetHomeDailyReward->EnableRewards();
        if (!widgetHomeOffer->Object().IsActive()) widgetHomeOffer->EnableOffers();
        gridWidgets->Reposition();
    }
}

void PanelMenuHome::PrepareDisablePanel(bool instant) {
    StopRoutine("DelayedSeeWhoIsHere");
    feedController->Disable();
    TellSeenNews();
    PlaceBlocks(false, instant);
}

void PanelMenuHome::TellSeenNews() {
    if (int count = featureNews->TakeTrackingCount(); count > 0 && GameSwitches::Now().m_trackNewsFeedID > 0)
        OnFeedSeen(GameSwitches::Now().m_trackNewsFeedID, count);
}

void PanelMenuHome::ResetSessionInitFlag() {
    sessionInit = false;
    SessionStart::Begin();
}

// While the player stays on the home page, shows the popups that wait for it, such as offers, one after the other.
Routine PanelMenuHome::DelayedSubscriptionCheck() {
    auto isBusy = [this] {  // a popup, a page that is just opening, or a message holds up the next popup
        return InTransition() || PanelConnectingEvents::isActive || !MayShow(eLayer::OFFER) ||
               PanelNotificationEvents::TellsAboutPlayer();
    };
    while (isBusy()) co_await NextFrame();
    while (TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1) &&
           (sessionInit ? SessionStart::ShowLater() : SessionStart::ShowNext())) {
        co_await NextFrame();
        while (isBusy()) co_await NextFrame();
    }
    StoreCounter::Greet(!sessionInit && SessionStart::MayOffer());
    while (isBusy()) co_await NextFrame();
    if (!std::exchange(sessionInit, true) && !SessionStart::wasLedOn)
        Adverts::ShowInterstitialAd_Delay("home_screen", 1);
}

void PanelMenuHome::OnWidgetRefresh() {
    widgetHomeTimedGacha->EnableGacha();
    widgetHomeDailyReward->EnableRewards();
    widgetHomeOffer->EnableOffers();
    gridWidgets->Reposition();
    OnGoalsRefresh();
}

void PanelMenuHome::OnGoalsRefresh() {
    widgetHomeObjectives->EnableObjectives();
    widgetHomeQuest->EnableQuest();
    widgetHomeFriends->EnableFriends();
    bool isWanted = GameSwitches::Now().m_MoreGamesAtHome;
    if (isWanted) moreGames->UpdateTextures();
    else moreGames->Object().SetActive(false);
    widgetGameServices->Object().SetActive(!isWanted);
    gridExtra->Reposition();
}

void PanelMenuHome::OnFeedSelect(const Feed& feed) {
    if (!InTransition()) feedController->OnFeedClick(feed);
}

void PanelMenuHome::OnFeedNext(int dir, bool automatic) {
    featureNews->NextNews(dir);
    if (!automatic) feedController->ResetScroll();
}

void PanelMenuHome::OnCharacterFeature(eCharacterNames name, eRarity rarity, const Feed& feed) {
    characterFeed = feed;
    featuredRobot = feed ? Clone(CharMasterCollection::Instance().GetCharacter(name, rarity)) : nullptr;
    if (featuredRobot) featuredRobot->InitCharacterDetailsForRankAndLevel(0, 0, 1, 0);
    ShowCharacter();
}

void PanelMenuHome::PlaceBlocks(bool shown, bool instant) {
    const float out = UIRoot::Screen().x / 2 + 900, time = instant ? 0 : shown ? delayOn : delayOff;
    auto move = [&](SceneObject& block, glm::vec3 place) {
        TweenPosition::Begin(&block, time, place)->With(shown ? Ease::Out : Ease::In);
    };
    move(widgetCharacter->Object(), shown ? posLeftOn : glm::vec3(-out, posLeftOn.y, 0));
    move(gridExtra->Object(), posExtraOn - glm::vec3(shown ? 0 : 400, 0, 0));
    move(*panelRight, shown ? posRightOn : glm::vec3(out, posRightOn.y, 0));
}

Ptr<CharacterDetails> PanelMenuHome::ShownRobot() const {
    if (featuredRobot) return featuredRobot;
    PlayerData& player = *PlayerData::Instance;
    auto robot = player.GetOwnedCharacterDetails(player.m_bestCharacter.ID, player.m_bestCharacter.Rarity);
    if (!robot) robot = player.GetUpgradedCharacter();
    return robot ? robot : LentRobot();
}

// The robot that was lent to the player for the first fight.
Ptr<CharacterDetails> PanelMenuHome::LentRobot() {
    const TUTORIAL_DATA& lesson = GameVariables::Instance().TutorialData;
    auto robot =
        Clone(CharMasterCollection::Instance().GetCharacter(lesson.TutorialChar_1, lesson.Tutorial_CharRarity_1));
    if (robot) robot->InitCharacterDetailsForRankAndLevel(0, 0, 1, 0);
    return robot;
}

void PanelMenuHome::ShowCharacter() {
    auto robot = ShownRobot();
    SetActive(widgetCharacter, bool(robot));
    if (!robot) return;
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::HOME);
    _shownHealth = robot->HealthFactor();
    const bool hangs = robot->CurrentHealth() <= 0, isDamaged = _shownHealth < 0.5f;
    MenuManagerEvents::OnUnitPlayerPreviewEvent(robot->Info(), eMenuView::HOME,
                                                MenuManagerEvents::Stands(_shownHealth));
    objPicture->SetActive(!MenuManager::Instance());
    textureCharacter->SetPicture(SquadLook::Portrait(robot->GetCharacterTexture()));
    labelName->SetText(ToUpper(robot->GetNameDisplay()));
    labelRating->SetNumber(SquadLook::GetRating(robot->m_CharRating));
    const CharacterRank* last = robot->RankAt(robot->MaxRank());
    float most = last ? robot->RatingAt(robot->MaxRank(), last->MaxLevel()) : robot->m_MaxCharRating;
    labelRatingOutOff->SetText(hangs       ? "[FF6B5C]" + Localize("k_INGAME_KO")
                               : isDamaged ? "[FF6B5C]" + Localize("k_HOME_DAMAGED")
                                           : FormatText("/ {0}", SquadLook::GetRating(most)));
    SetActive(labelRatingInfo, !hangs && !isDamaged);
    const float end =
        labelRating->transform().LocalPosition().x - labelRating->Width() / 2 + labelRating->PrintedSize().x;
    labelRatingOutOff->SetPlace(
        {end + 14 + labelRatingOutOff->Width() / 2, labelRatingOutOff->transform().LocalPosition().y});
    spriteClass->SetSprite(SquadLook::GetTypeSprite(robot->m_characterColors));
    RobotHead::ShowStars(*robot, *gridStars, spriteStars, *spriteHero);
}

void PanelMenuHome::ShowCost() {
    int energy = NextStoryFight().EnergyCost();
    objCost->SetActive(energy > 0);
    labelCost->SetNumber(energy);
}

void PanelMenuHome::ShowNextFight() {
    StoryModeManager::Instance().LeaveFinishedTour();
    NextStoryFight next;
    labelSeason->SetText(next.Season());
    labelEpisode->SetText(next.IsThere() ? next.Title() : Localize("k_UI_STORY_DONE"));
    auto [won, all] = next.Fights();
    labelNode->SetText(next.IsThere() ? FormatText("{0} / {1}", won, all) : "");
    barNode->SetValue(all > 0 ? float(won) / float(all) : 0);
    beltBonus->InitBelt(eGameMode::STORY_MODE);
    buttonFight->SetActive(next.IsThere());
    labelFight->SetText(Localize(next.IsLeftToMap() || next.IsChoice() ? "k_UI_CHOOSE"
                                 : next.IsReward()                     ? "k_UI_COLLECT"
                                                                       : "k_UI_FIGHT"));
    ShowCost();

    buttonDifficulty->SetActive(next.CanChangeDifficulty());
    bool isShared = buttonDifficulty->IsActive();
    buttonFight->Get<UIWidget>()->SetWidth(isShared ? 712 : 540);
    buttonFight->Get<UIWidget>()->SetPlace({isShared ? 86 : 0, buttonFight->Get<UIWidget>()->Place().y});
    labelDifficulty->SetText(next.Difficulty());
    auto rival = next.Rival();
    buttonRival->SetActive(bool(rival));
    if (rival) textureRival->SetPicture(SquadLook::Portrait(rival->GetCharacterTexture()));

    auto robots = next.Opponents();
    // The opponents in a melee stay secret, as on the map.
    auto isMelee = [](auto& fight) { return fight->m_matchType == eMatchType::MELEE; };
    ShowOpponents(robots,
                  next.IsThere() && !next.IsChoice() && std::ranges::any_of(next.Node()->m_nodeFightList, isMelee));
    SetActive(labelNothing, next.IsThere() && robots.empty());
    ShowRewards(next, rewards.size() + 1 - std::max<std::size_t>(robots.size(), 1));
}

void PanelMenuHome::ShowOpponents(const std::vector<Ptr<CharacterDetails>>& robots, bool areHidden) {
    for (std::size_t i = 0; i < opponents.size(); ++i) {
        if (i < robots.size() && robots[i]) opponents[i]->EnableTeam(false, -1, *robots[i]);
        else opponents[i]->DisableTeam();
        if (areHidden) opponents[i]->HideFace();
    }
    gridOpponents->Reposition();
}

void PanelMenuHome::ShowRewards(const NextStoryFight& next, std::size_t room) {
    std::vector<RewardItem> items;
    // The page shows no prizes at a choice of fights or paths, since each has its own.
    if (next.IsThere() && !next.IsChoice() && !next.IsParting()) {
        auto& fights = next.Node()->m_nodeFightList;
        items = next.Node()->HasFight() && !fights.empty()
                    ? StoryModeProgressionData::Current()->PrizeWithBelt(*fights[0])
                    : next.Node()->m_nodeReward.CertainItems();
    }
    auto infos = ItemLists::Certain(items);                            // the prizes that are certain, as on the map
    infos.resize(std::min({infos.size(), rewards.size(), room + 1}));  // one more prize fits if all are drawn small
    const bool isTight = infos.size() > room;
    PanelMenuItemObject::ShowSmallItems(*gridSmallRewards, isTight ? infos : std::vector<ItemInfo>());
    for (std::size_t i = 0; i < rewards.size(); ++i) {
        if (i < infos.size() && !isTight) rewards[i]->EnableItem(infos[i]);
        else rewards[i]->DisableItem();
    }
    gridRewards->Reposition();
}

void PanelMenuHome::OnButton_Fight() {
    if (PanelPopupRivalChoice::Offer(Callback<>(this, &PanelMenuHome::ShowNextFight))) return;
    NextStoryFight next;
    if (next.IsLeftToMap()) return PanelMenuStory::OpenMap();
    if (next.IsReward()) {
        if (!next.PayEntry()) return;
        PanelMenuPlayerEvents::OnToggleTallyEvent(false);
        next.CollectRewards();
        PlayerSaveData::Instance->Save(SaveTo::Disk);
        ShowGains();
        if (!PopupManager::Instance->TellsOfGains()) PanelMenuPlayerEvents::OnToggleTallyEvent(true);
        return ShowNextFight();
    }
    if (!next.IsChoice()) return PrepareFight(0);
    next.Introduce(false, Callback<>(this, [this] {
                       PanelPopupNodeChoice::Ask(*NextStoryFight().Node(),
                                                 Callback<int>(this, &PanelMenuHome::PrepareFight));
                   }));
}

void PanelMenuHome::PrepareFight(int fight) {
    bool begins = NextStoryFight().Begin(fight, Callback<>(this, [this] { StartRoutine("EnterFight", EnterFight()); }));
    if (begins) buttonFight->SetActive(false);
    else ShowNextFight();
}

Routine PanelMenuHome::EnterFight() {
    PlaceBlocks(false, false);
    co_await Seconds(0.3f);
    TellSeenNews();
    GameManager::Instance->AttemptChangeState(eGameState::GAME);
}

void PanelMenuHome::OnButton_Character() {
    auto robot = ShownRobot();
    if (featuredRobot) OnRobotPressed(*featuredRobot);
    if (characterFeed) return feedController->OnFeedClick(characterFeed);
    if (robot) PanelMenuSquadInfo::ShowSquad(robot);
}
void PanelMenuHome::OnButton_Story() { UIManager::OnMenuUITransitionEvent(UIManager::MenuState::STORY); }
void PanelMenuHome::OnButton_Rival() {
    if (NextStoryFight().Rival()) PanelPopupRivalInfo::Show(false);
}
void PanelMenuHome::OnButton_Difficulty() {
    NextStoryFight().ChangeDifficulty();
    ShowNextFight();
}
