#include "screens/frame/PanelNotification.h"

#include <algorithm>
#include <utility>

#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/base/Sort.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UISteady.h"
#include "hub/AsyncGameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "online/frontend/MachineSign.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/QV_Friends.h"
#include "player/PlayerData.h"
#include "player/items/RewardItem.h"
#include "player/items/SeasonPass.h"
#include "player/items/TimedGachaManager.h"
#include "progression/MapEvents.h"
#include "progression/daily/QV_DailyReward.h"
#include "progression/quests/QuestSystemManager.h"
#include "screens/alliance/AllianceBadges.h"
#include "screens/alliance/chat/PanelMenuNodeSelectChat.h"
#include "screens/alliance/chat/PanelPopupAlliancePrivateChat.h"
#include "screens/frame/UIManager.h"
#include "screens/items/ItemLook.h"
#include "screens/loot/PanelMenuLootEvents.h"
#include "screens/social/PanelMenuSocial.h"
#include "screens/squad/RobotHead.h"
#include "screens/squad/SquadLook.h"
#include "screens/versus/PanelMenuVersusRivals.h"
#include "ui/events/PanelMenuAllianceTabEvents.h"
#include "ui/events/PanelMenuObjectivesEvents.h"
#include "ui/events/ScreenOrder.h"

LAYOUT_CLASS(PanelNotification);

namespace {

constexpr float SlideIn = 0.75f, SlideOut = 0.5f;
constexpr float RunsIn = 0.75f;  // additional seconds for the end of a text that has scrolled
constexpr float Glance = 0.4f;   // seconds after which the player knows what the message is about

[[maybe_unused]] const bool tellsMore = HasAttention(eLayer::OFFER, [] { return NotificationPause::Count > 0; });

bool IsAtRest() { return !UIManager::Instance || UIManager::Instance->IsAtRest(); }

UIManager& Screens() { return *UIManager::Instance; }

int RewardsOfGoals() {
    return QuestSystemManager::Instance ? QuestSystemManager::Instance->GetRewardCount(SeasonPass::IsOwned()) : 0;
}

using Page = UIManager::MenuState;
template <Page... pages>
bool IsOn() {
    return UIManager::State() == UIManager::UIState::MENU && ((UIManager::StateMenu() == pages) || ...);
}
template <eSocialState page>
bool IsReading() {
    return IsOn<Page::SOCIAL>() && PanelMenuSocial::Shown() == page;
}
bool IsAtRevenges() { return IsOn<Page::VERSUS>() && PanelMenuVersusRivals::ShowsRevenges(); }

bool IsDayDue() { return PlayerData::Instance && !QV_DailyReward::Instance().Waiting().empty(); }
bool IsCaseDue() { return TimedGachaManager::CountReady() > 0; }
bool IsChallengeDue() {
    return QV_SignedIn::IsInitialized() &&
           std::ranges::any_of(QV_Friends::Own().challenges, [](auto& one) { return one->Waits(); });
}
template <eSocialState page>
bool IsUnread() {
    return QV_SignedIn::IsInitialized() && PanelMenuSocial::Waiting()[page] > 0;
}
bool IsAllianceChatUnread() { return AllianceBadges::Texts() > 0; }
bool IsMember() { return QV_SignedIn::Clan() != nullptr; }

// What a press on a message opens. `tag` is the message's tag, or its type.
struct Door {
    std::string_view tag;
    void (*open)();
    bool (*isSeen)() = nullptr;  // the player already sees what the message announces
    bool (*isDue)() = nullptr;
};
constexpr Door doors[] = {
    {"ACHIEVEMENT", [] { Screens().ShowObjectives(eObjectivesState::ACHIEVEMENTS); },
     [] { return IsOn<Page::OBJECTIVES>() || IsReading<eSocialState::INBOX>(); }},
    {"QUEST",
     [] { Screens().ShowObjectives(RewardsOfGoals() > 0 ? eObjectivesState::SEASON : eObjectivesState::QUEST); },
     IsOn<Page::OBJECTIVES>},
    {"NoName", [] { AsyncGameManager::Instance->ShowLoginPopUp(false); }},
    {"Friend", [] { Screens().ShowSocial(eSocialState::FRIENDS); }, IsReading<eSocialState::FRIENDS>},
    {"Challenge", [] { Screens().ShowSocial(eSocialState::FRIENDS); }, IsReading<eSocialState::FRIENDS>,
     IsChallengeDue},
    {"UnReadUserChatMsg", [] { Screens().ShowSocial(eSocialState::CHAT); }, IsReading<eSocialState::CHAT>,
     IsUnread<eSocialState::CHAT>},
    {"Invite", [] { Screens().ShowSocial(eSocialState::INVITES); }, IsReading<eSocialState::INVITES>,
     IsUnread<eSocialState::INVITES>},
    {"Gift", [] { Screens().ShowSocial(eSocialState::INBOX); }, IsReading<eSocialState::INBOX>,
     IsUnread<eSocialState::INBOX>},
    {"InboxReward", [] { Screens().ShowSocial(eSocialState::INBOX); }, IsReading<eSocialState::INBOX>,
     IsUnread<eSocialState::INBOX>},
    {"Settled", [] { Screens().ShowSocial(eSocialState::INBOX); }, IsReading<eSocialState::INBOX>,
     IsUnread<eSocialState::INBOX>},
    {"Raid", [] { Screens().ShowRivals(); }, IsAtRevenges},
    {"HeldRaid", [] { Screens().ShowRivals(); }, IsAtRevenges},
    {"JoinRequest", [] { Screens().ShowAlliance(eAlliancePage::MEMBERS); }, nullptr,
     [] { return AllianceBadges::Requests() > 0; }},
    {"Alliance", [] { Screens().ShowAlliance(eAlliancePage::HOME); }},
    {"Joined", [] { Screens().ShowAlliance(eAlliancePage::HOME); }, nullptr, IsMember},
    {"AllianceEvent", [] { Screens().ShowAlliance(eAlliancePage::EVENTS); }, nullptr, IsMember},
    {"AllianceChat", [] { Screens().ShowAlliance(eAlliancePage::CHAT); }, nullptr, IsAllianceChatUnread},
    {"EventChat", [] { Screens().ShowAlliance(eAlliancePage::EVENTS), PanelMenuNodeSelectChat::OnWanted(); }, nullptr,
     PanelMenuNodeSelectChat::HasNews},
    {"AllianceWar", [] { Screens().ShowAlliance(eAlliancePage::WAR); }, nullptr, IsMember},
    {"k_DUE_DAY", [] { Screens().OnMenuUITransition(Page::HOME); }, IsOn<Page::HOME>, IsDayDue},
    {"k_DUE_CASE", [] { Screens().ShowLoot(eLootState::GACHA); }, IsOn<Page::HOME, Page::LOOT>, IsCaseDue},
};

bool IsDeed(const NotificationMessage& message) {
    return message.Type == eNotificationType::ACHIEVEMENT || message.Type == eNotificationType::QUEST;
}
const Door* DoorOf(const NotificationMessage& message) {
    const std::string_view tag = IsDeed(message) ? NameOf(message.Type) : message.Tag;
    auto* door = std::ranges::find(doors, tag, &Door::tag);
    return door == std::end(doors) ? nullptr : door;
}
bool IsAboutPlayer(const NotificationMessage& message) { return message.Tag == "NoName"; }

// The results screen only reports goals. Other messages wait for the menu.
bool MayTell(const NotificationMessage& message) {
    if (IsAboutPlayer(message) && !IsOn<Page::HOME>()) return false;
    return MayShow(eLayer::NEWS) &&
           (IsAtRest() || (message.Type == eNotificationType::QUEST && UIManager::IsOnResults()));
}
bool IsOver(const NotificationMessage& message) {
    const Door* door = DoorOf(message);
    return (door && door->isSeen && door->isSeen()) || (door && door->isDue && !door->isDue()) ||
           (message.isNews && !message.isNews());
}

class Screen : public BannerHost {
public:
    bool MayTell(const NotificationMessage& message) const override { return ::MayTell(message); }
    bool IsOver(const NotificationMessage& message) const override { return ::IsOver(message); }
    int RewardsOfGoals() const override { return ::RewardsOfGoals(); }
    std::string NameOf(const std::string& writer, const std::string& writersName) const override {
        return MachineSign::Name(PlayerNames::Of(writer, writersName), MachineSign::IsOn(writer));
    }
    std::string TitleOf(const RewardItem& gift) const override {
        return fmt::format("{}x {}", gift.m_quantity, ItemLook::GetTitle(ItemInfo(gift)));
    }
    const NotificationMessage* Told() const override { return panel() ? panel()->Told() : nullptr; }
    void ShowNext() override {
        if (panel()) panel()->ShowNotification();
    }
    void CutShort(const std::string& tag) override {
        if (panel()) panel()->CutShort(tag);
    }

private:
    static PanelNotification* panel() { return PanelNotification::Instance.Get(); }
} screen;
[[maybe_unused]] const bool answers = (PanelNotificationEvents::Host = &screen, true);

}  // namespace

Ref<PanelNotification> PanelNotification::Instance;
void PanelNotification::InitializePanel() {
    Instance = this;
    MapEvents::OnFightEnds.Add(this, [] { ForgetCutOff(); });
    posContentOn = widgetContent->transform().LocalPosition();
}

void PanelNotification::PrepareDisablePanel(bool) { activeDisplay = false; }

void PanelNotification::ShowNotification() {
    if (InTransition() || activeDisplay) return;
    if (queuedMessages.empty()) {
        if (Active()) Disable(true);
        return;
    }
    if (!Active()) Enable(true);
    RestartRoutine("DelayedShowNotification", DelayedShowNotification());
}

Routine PanelNotification::DelayedShowNotification() {
    activeDisplay = true;
    while (HasNext()) {
        NotificationMessage message = TakeNext();
        SetMessage(message);
        _shown = message, _isCutShort = false;
        // On the results of a fight, the message comes from below, so that the winner's head stays visible.
        const bool isBelow = UIManager::IsOnResults();
        const glm::vec3 place = ShapeBox(IsAboutPlayer(message)) + glm::vec3(0, isBelow ? ToBottom() : 0, 0),
                        outside = place + glm::vec3(0, isBelow ? -240 : 240, 0);
        UISteady::Comes(widgetContent->Object());
        widgetContent->transform().SetLocalPosition(outside);
        TweenPosition::Begin(&widgetContent->Object(), SlideIn, place);
        const bool isFree = message.Type == eNotificationType::DEFAULT && labelMessageDefault->GetFit() == Fit::Free;
        float width = isFree ? labelMessageDefault->PrintedSize().x : 0;
        float left = message.Duration + SlideIn;
        if (width > WIDTH_DEFAULT) {
            RestartRoutine("RunPast", RunPast(width, message.Duration));
            left += RunsIn;
        }
        for (; left > 0 && MayTell(message) && !IsOver(message) && !_isCutShort; left -= Time::UnscaledDelta())
            co_await NextFrame();
        if (left <= 0 && message.whenRead) message.whenRead();
        else if (ComesAgain(message, left)) QueueAgain(message);
        TweenPosition::Begin(&widgetContent->Object(), SlideOut, outside);
        co_await RealSeconds(SlideOut);
    }
    Disable(true);
}

bool PanelNotification::ComesAgain(NotificationMessage& message, float left) const {
    if (_isCutShort) return false;
    const bool isSeen = left <= message.Duration - Glance;
    if (message.whenRead) return message.wasCutOff |= isSeen, true;
    return !isSeen && !std::exchange(message.wasCutOff, true);
}

float PanelNotification::ToBottom() const {
    constexpr float Margin = 44;
    return Margin - UIRoot::Screen().y - 2 * posContentOn.y;
}

// Sets the size of the message's box and returns its position.
glm::vec3 PanelNotification::ShapeBox(bool isAboutPlayer) {
    constexpr glm::vec2 Usual{474, 118}, Low{620, 48}, Frame{16, 16};
    glm::vec2 size = isAboutPlayer ? Low : Usual;
    touchBox->Get<UISprite>()->SetSize(size + Frame);
    touchBox->SetArea({-size.x / 2, -size.y / 2, size.x / 2, size.y / 2});
    panelWindow->SetWidth(isAboutPlayer ? Low.x : WIDTH_DEFAULT);
    if (!isAboutPlayer) return posContentOn;
    labelMessageDefault->SetFit(Fit::Shrink);
    labelMessageDefault->SetSize({Low.x - 30, Low.y});
    return posContentOn + glm::vec3((Low.x - Usual.x) / 2 + 44, -126, 0);
}

void PanelNotification::CutShort(const std::string& tag) {
    if (activeDisplay && tag == _shown.Tag) _isCutShort = true;
}

void PanelNotification::OnButton_Open() {
    _isCutShort = true;
    if (auto* door = DoorOf(_shown)) door->open();
    if (!_shown.writer.empty()) PanelPopupAlliancePrivateChat::Open(_shown.writer, _shown.writersName);
}

Routine PanelNotification::RunPast(float width, float duration) {
    labelMessageDefault->SetPivot(Pivot::Left);
    labelMessageDefault->SetPlace({-WIDTH_DEFAULT / 2, 0});
    co_await RealSeconds(duration * 0.25f + SlideIn);
    glm::vec3 end(-WIDTH_DEFAULT / 2 - (width - WIDTH_DEFAULT), 0, 0);
    TweenPosition::Begin(&labelMessageDefault->Object(), duration * 0.65f, end)->With(Ease::Linear);
}

void PanelNotification::SetMessage(const NotificationMessage& message) {
    SetType(message.Type);
    const bool leadsOn = IsAtRest() && DoorOf(message);
    touchBox->SetEnabled(leadsOn);
    switch (message.Type) {
        case eNotificationType::ACHIEVEMENT:
            labelTitleAchievement->SetText(message.Title);
            labelMessageAchievement->SetText(message.Message);
            break;
        case eNotificationType::QUEST:
            labelTitleQuest->SetText(message.Title);
            labelProgressQuest->SetText(message.Message);
            labelTitleQuest->SetPlace({36, message.Message.empty() ? 0 : 20});
            break;
        case eNotificationType::ANNOUNCEMENT:
            SetAnnouncement(message);
            break;
        default:
            SetPlain(message.Message);
    }
}

// Fits a text into the box, with slightly smaller letters if necessary. A longer one scrolls.
void PanelNotification::SetPlain(const std::string& text) {
    constexpr float SmallestScale = 0.85f;
    StopRoutine("RunPast");
    TweenPosition::Begin(&labelMessageDefault->Object(), 0, {0, 0, 0});
    labelMessageDefault->SetText(text);
    labelMessageDefault->SetPivot(Pivot::Center);
    labelMessageDefault->SetFit(Fit::Shrink);
    labelMessageDefault->SetSize({WIDTH_DEFAULT, HEIGHT_DEFAULT});
    if (labelMessageDefault->FittedLetterSize() < SmallestScale * labelMessageDefault->UsualSize())
        labelMessageDefault->SetFit(Fit::Free);
}

void PanelNotification::SetAnnouncement(const NotificationMessage& message) {
    labelMessageAnnouncement->SetText(message.Message);
    spriteFrame->SetSprite(SquadLook::GetCharacterFrame(message.rarity, false));
    spriteFrame->SetColor(SquadLook::GetCharacterFrameColor(message.rarity, false));
    textureCharacter->SetPicture(SquadLook::Portrait(message.picture));
    int stars = SquadLook::GetStars(message.rarity);
    objHero->SetActive(message.rarity == eRarity::HERO);
    RobotHead::ShowStars(stars, *gridStars, spriteStars);
}

const Ref<SceneObject>& PanelNotification::ContentOf(eNotificationType type) const {
    switch (type) {
        case eNotificationType::ACHIEVEMENT:
            return objAchievement;
        case eNotificationType::QUEST:
            return objQuest;
        case eNotificationType::ANNOUNCEMENT:
            return objAnnouncement;
        default:
            return objDefault;
    }
}

void PanelNotification::SetType(eNotificationType type) {
    if (type == typeContent) return;
    ContentOf(typeContent)->SetActive(false);
    ContentOf(type)->SetActive(true);
    typeContent = type;
}
