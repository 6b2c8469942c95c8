#include "screens/menu/PanelMenuPlayer.h"

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "config/inbox/Inbox.h"
#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "hub/GameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanMembership.h"
#include "online/frontend/AsyncMessageManager.h"
#include "online/records/QV_Friends.h"
#include "online/service/AsyncErrorHandler.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/items/InboxMessage.h"
#include "player/items/SeasonPass.h"
#include "player/items/XpLevels.h"
#include "player/store/StoreDataManager.h"
#include "progression/GoalEvents.h"
#include "progression/MapEvents.h"
#include "progression/PlayerProfileData.h"
#include "progression/quests/QuestSystemManager.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"
#include "screens/alliance/AllianceBadges.h"
#include "screens/frame/PanelNetworkServerErrorPopUp.h"
#include "screens/home/PanelPopupCurrencyInfo.h"
#include "screens/home/PanelPopupEnergyInfo.h"
#include "screens/home/PanelPopupPlayerProfile.h"
#include "screens/social/FriendCard.h"
#include "screens/social/PanelMenuSocial.h"
#include "screens/squad/SquadLook.h"
#include "screens/story/PanelMenuNarration.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelMenuObjectivesEvents.h"
#include "ui/events/PanelMenuSocialEvents.h"
#include "ui/events/TutorialEvents.h"

LAYOUT_CLASS(PanelMenuPlayer);

bool PanelMenuPlayer::_offerTapped = false;

void PanelMenuPlayer::InitializePanel() {
    OnCharacterBestEvent.Add(this, [this](auto&&...) { ShowFace(); });
    OnFaceChangedEvent.Add(this, &PanelMenuPlayer::ShowFace);
    OnExperienceToggleEvent.Add(this, &PanelMenuPlayer::OnExperienceToggle);
    OnEnergyEffectEvent.Add(this, &PanelMenuPlayer::OnEnergyEffect);
    OnEnergyShownEvent.Add(this, &PanelMenuPlayer::ShowEnergyOf);
    OnEnergyConsumeEvent.Add(this, &PanelMenuPlayer::OnEnergyConsume);
    OnInboxRefreshEvent.Add(this, &PanelMenuPlayer::OnInboxRefresh);
    Inbox::OnArrived.Add(this, [this] { CountInbox(), RefreshInbox(); });
    ClanMembership::OnPlayerJoinedClanEvent.Add(this, [this](const Ptr<QV_Clan>&, bool) { RefreshInbox(); });
    QV_Friends::OnChangedEvent.Add(this, &PanelMenuPlayer::CountInbox);
    PanelMenuNavigationEvents::OnRefreshNavigationEvent.Add(this, [this](auto state) {
        if (state == PanelMenuNavigationEvents::NavigationState::ALLIANCE) CountInbox();
    });
    OnObjectivesRefreshEvent.Add(this, &PanelMenuPlayer::OnObjectivesRefresh);
    PanelMenuObjectivesEvents::OnQuestRefreshEvent.Add(this, &PanelMenuPlayer::OnObjectivesRefresh);
    PanelMenuNavigationEvents::OnScreenShownEvent.Add(this, &PanelMenuPlayer::OnObjectivesRefresh);
    GoalEvents::OnTaskProgress.Add(this, [this](auto&, auto&, int) { OnObjectivesRefresh(); });
    UIManager::OnExperienceChangeEvent.Add(this, [this](int) {
        if (displayTally) ShowLevel();
        SetEnergy(inSlot);
    });
    UIManager::OnMenuSubstateChangeEvent.Add(this, &PanelMenuPlayer::OnMenuSubstateChange);
    PanelMenuNarration::OnTalkEvent.Add(this, [this](bool begins) { isTalking_ = begins, ShowWayBack(); });
    UIManager::OnScreenChangeEvent.Add(this,
                                       [this](UIManager::MenuState, UIManager::MenuState) { OnStoreOffer(false); });
    MapEvents::OnFightBeginsByItself.Add(this, &PanelMenuPlayer::KeepSeen);
    UIManager::OnMenuUITransitionEvent.Add(this, [this](UIManager::MenuState) {
        if (!displayTally) OnToggleTallyEvent(true);
    });
    ModeSpecificEnergy::OnPlayerEnergyChangeEvent.Add(this, &PanelMenuPlayer::OnEnergyChange);
    PlayerInventory::OnSeasonPassChangedEvent.Add(this, &PanelMenuPlayer::OnSeasonPassChanged);
    AsyncMessageManager::AsyncUserNameEvent.Add(this, [this](const std::string& name) {
        labelPlayer->SetText(UILabel::Plain(name));
        PlayerSaveData::Instance->SetUpdateProfile(true);
    });
    ListenToConnection();
    ListenToMoney();
    InitPlayer();
}

void PanelMenuPlayer::DestroyPanel() { KeepSeen(); }
void PanelMenuPlayer::KeepSeen() {
    if (!lastSeen) lastSeen.emplace();
    for (eCurrency currency : Currencies::All) (*lastSeen)[currency] = Of(currency).total;
}

void PanelMenuPlayer::PrepareEnablePanel(bool) {
    togglePaused = false;
    OnCurrencyBadge();
    OnObjectivesRefresh();
    isInboxAsked = false;
    RefreshInbox();
    RestartRoutine("DelayedCountInbox", DelayedCountInbox());
    RefreshCurrencies();
    ValidateEnergyTimer();
    StopRoutine("DelayedToggleCharacter");
    if (PlayerData::Instance->m_PlayerInventory->GetSeasonPassOwned())
        RestartRoutine("DelayedToggleCharacter", DelayedToggleCharacter());
    RestartRoutine("DelayedToggleUpdate", DelayedToggleUpdate());
    RestartRoutine("DelayedUpdateHint", DelayedUpdateHint());
}

void PanelMenuPlayer::CompleteEnablePanel() {
    if (lastSeen) RestartRoutine("DelayedCountFromLastSeen", DelayedCountFromLastSeen());
}

void PanelMenuPlayer::ShowFace() {
    const SquadInfo face = PlayerProfileData::Face();
    auto robot = PlayerData::Instance->GetOwnedCharacterDetails(face.ID, face.Rarity);
    if (!robot) robot = PlayerData::Instance->GetUpgradedCharacter();
    if (robot) OnCharacterBest(robot->GetCharacterIcon(), robot->m_characterRarity);
    else OnCharacterBest(CharacterDetails::GetNoneCharacterTexture(), eRarity::STAR_1);
}

void PanelMenuPlayer::InitPlayer() {
    ShowFace();
    labelPlayer->SetText(UILabel::Plain(UIManager::GetUserName()));
    ShowLevel();
    SetEnergy(eCurrency::Cash);
    RefreshCurrencies();
}

void PanelMenuPlayer::ShowLevel() {
    const XpLevels& levels = *PlayerData::Instance->m_XpLevels;
    labelExperienceLevel->SetText(Localize("k_LEVEL_LABEL", levels.GetCurrentXpLevel()));
    if (levels.GetCurrentXpLevel() >= levels.GetXpLevelMax()) labelExperience->SetText(Localize("k_MAX"));
    else labelExperience->SetText(FormatText("{0} / {1}", levels.m_CurrentXp, levels.GetNextXpLevel()));
    barExperience->SetValue(levels.GetCurrentXpFactor());
}

void PanelMenuPlayer::OnExperienceToggle(bool label, bool tally) {
    if (label) {
        barExperience->transform().SetLocalScale(glm::vec3(1.1f));
        TweenScale::Begin(&barExperience->Object(), 0.125f, 1);
    }
    if (tally) ShowLevel();
}

static bool ChatNotConnected() {
    if (!GameManager::Instance || GameManager::IsLocalProfile || !GameSwitches::Now().IsHintChatStatusEnabled)
        return false;
    return !QV_AsyncMultiplayer::IsInitialized() || (QV_SignedIn::Clan() && !QV_AsyncChat::IsConnected());
}

// After a server error, shows the level in brackets until the service answers again.
void PanelMenuPlayer::ListenToConnection() {
    AsyncErrorHandler::OnAsyncNetworkErrorEvent.Add(
        this, [this](AsyncErrorHandler::AsyncErrorTypes type, const std::string&) {
            using enum AsyncErrorHandler::AsyncErrorTypes;
            if (UIManager::InitializationComplete && (type == serverError || type == Online) &&
                GameSwitches::Now().IsHintServerErrorEnabled)
                UpdateHintText(type == serverError, ChatNotConnected());
        });
    QV_AsyncMultiplayer::OnSuccessEvent.Add(this, [this] {
        if (std::exchange(PanelNetworkServerErrorPopUp::bServerError, false)) UpdateHintText(false, ChatNotConnected());
    });
}

void PanelMenuPlayer::UpdateHintText(bool bServerError, bool bChatNotConnected) {
    const std::string level = NumberText(PlayerData::Instance->m_XpLevels->GetCurrentXpLevel());
    std::string text = Localize("k_LEVEL_LABEL", bChatNotConnected ? "- " + level : level);
    if (bServerError) text = "[" + text + "]";
    labelExperienceLevel->SetText(UILabel::Plain(text));
}

Routine PanelMenuPlayer::DelayedUpdateHint() {
    while (GameSwitches::Now().IsHintChatStatusEnabled) {
        if (displayTally) UpdateHintText(PanelNetworkServerErrorPopUp::bServerError, ChatNotConnected());
        co_await Seconds(2);
    }
}

void PanelMenuPlayer::OnCharacterBest(const std::string& character, eRarity rarity) {
    if (!displayTally) return;  // the bar must not reveal the robot before the opening of its case does
    SetActive(spriteNobody, character == CharacterDetails::GetNoneCharacterTexture());
    textureCharacter->SetPicture(SquadLook::Portrait(character));
    spriteCharacterFrame->SetSprite(SquadLook::GetCharacterFrame(rarity, false));
    spriteCharacterFrame->SetColor(SquadLook::GetCharacterFrameColor(rarity, false));
}

// If the player owns a season pass, the bar shows the pass's badge and the player's robot in turn.
void PanelMenuPlayer::OnSeasonPassChanged(bool active, bool owned) {
    StopRoutine("DelayedToggleCharacter");
    if (active && owned) RestartRoutine("DelayedToggleCharacter", DelayedToggleCharacter());
    else TweenAlpha::Begin(&objCharacter->Object(), 0, 1), TweenAlpha::Begin(&objSeasonPass->Object(), 0, 0);
    OnObjectivesRefresh();
}

Routine PanelMenuPlayer::DelayedToggleCharacter() {
    for (bool robot = true;; robot = !robot) {
        co_await Seconds(TIME_TOGGLE_CHAR);
        auto &off = robot ? objCharacter : objSeasonPass, &on = robot ? objSeasonPass : objCharacter;
        TweenAlpha::Begin(&off->Object(), TIME_TOGGLE, 0)->With(Ease::InOut, 0);
        TweenAlpha::Begin(&on->Object(), TIME_TOGGLE, 1)->With(Ease::InOut, TIME_TOGGLE);
    }
}

void PanelMenuPlayer::OnObjectivesRefresh() {
    const auto& quests = QuestSystemManager::Instance;
    const bool isShown = quests && UIManager::StateMenu() != UIManager::MenuState::HOME;
    badgeObjectives->Show(
        isShown ? NewsBadge::Of(quests->GetRewardCount(SeasonPass::IsOwned()), quests->GetBadgeCount()) : 0);
}
void PanelMenuPlayer::RefreshInbox() {
    if (std::exchange(isInboxAsked, true)) return;
    auto arrived = [this](const Inbox::Rewards&, bool) {
        isInboxAsked = false;
        CountInbox();
    };
    Inbox::RefreshServerInboxData({this, arrived}, Localization::CurrentLanguage());
}
static int CountOthers() { return FriendCard::Waiting() + AllianceBadges::Private(); }
int PanelMenuPlayer::CountNews() {
    return NewsBadge::Of(InboxMessage::CountGifts(), InboxMessage::CountUnread() + CountOthers());
}
// Counts the messages every few seconds, because some expire. When a new day begins, asks the service for new ones.
Routine PanelMenuPlayer::DelayedCountInbox() {
    const auto today = [] { return GameClock::Seconds() / 86400; };
    for (std::int64_t day = today();; co_await Seconds(5)) {
        const std::int64_t before = std::exchange(day, today());
        if (day != before) RefreshInbox();
        CountInbox();
    }
}
void PanelMenuPlayer::CountInbox() { OnInboxRefresh(InboxMessage::CountUnread(), 0); }
void PanelMenuPlayer::OnInboxRefresh(int inbox, int invites) {
    badgeInbox->Show(NewsBadge::Of(InboxMessage::CountGifts(), inbox + invites + CountOthers()));
}

// `state` is 0 on a screen's first page, above 0 on the pages inside it, and below 0 if the bar shows neither the back
// button nor the settings button.
void PanelMenuPlayer::OnMenuSubstateChange(int state) {
    substate_ = state;
    ShowWayBack();
}
void PanelMenuPlayer::ShowWayBack() {
    backButton->SetActive(substate_ > 0 && !isTalking_);
    settingButton->SetActive(substate_ == 0 && !isTalking_);
}

// During a tutorial the first "back" only ends the tutorial, so the button sends a second one to leave the page.
void PanelMenuPlayer::OnButton_Back() {
    if (!UIManager::Instance) return;
    const bool isTaught = TutorialEvents::IsInMenuLesson();
    const auto page = UIManager::StateMenu();
    UIManager::Instance->OnInput_Back();
    bool isStillThere = UIManager::StateMenu() == page && !PopupManager::Instance->PopupActive();
    if (isTaught && !TutorialEvents::Active() && isStillThere) UIManager::Instance->OnInput_Back();
}
void PanelMenuPlayer::OnButton_Settings() { UIManager::OnMenuUITransitionEvent(UIManager::MenuState::SETTINGS); }
// Opens the season's page if it has rewards to collect or is new, or else the page that was shown last.
void PanelMenuPlayer::OnButton_Objectives() {
    int rewards = QuestSystemManager::Instance->GetSeasonQuestBadgeCount(SeasonPass::IsOwned());
    UIManager::Instance->ShowObjectives(rewards > 0 ? eObjectivesState::SEASON : eObjectivesState::NONE);
}
void PanelMenuPlayer::OnButton_Store() { UIManager::OnMenuUITransitionEvent(UIManager::MenuState::STORE); }
// If gold isn't for sale, a popup offers to show where it can be earned.
void PanelMenuPlayer::OnButton_CurrencyHard() {
    ItemInfo gold(eCurrency::Gold);
    if (StoreDataManager::Instance->GetStoreDataItemValid(gold))
        UIManager::Instance->ShowStoreCategory(gold.Item, gold.Subtype1, false);
    else AskForGold("k_ITEM_CURRENCY_GOLD");
}
void PanelMenuPlayer::OnButton_CurrencySoft() {
    std::vector<eCurrency> inPlay{inSlot};  // the currency that was pressed comes first
    for (eCurrency currency : Currencies::All)
        if (currency != inSlot && IsInPlay(currency)) inPlay.push_back(currency);
    PanelPopupCurrencyInfo::Open(inPlay);
}
void PanelMenuPlayer::OnButton_Energy() { PanelPopupEnergyInfo::Open(EnergyOf(inSlot)); }
void PanelMenuPlayer::OnButton_Inbox() { UIManager::Instance->ShowSocial(PanelMenuSocial::WaitingPage()); }
void PanelMenuPlayer::OnButton_Offer() {
    _offerTapped = true;
    Ptr<StoreDataItem> offer = StoreDataManager::Instance->GetStoreDataItemVARDO();
    if (offer) UIManager::Instance->ShowStoreProduct(offer->m_ItemID, true);
    else OnButton_Store();
}
void PanelMenuPlayer::OnButton_PlayerProfile() { PanelPopupPlayerProfile::Open(); }
