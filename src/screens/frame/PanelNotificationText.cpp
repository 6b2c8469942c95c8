#include "screens/frame/PanelNotificationText.h"

#include <algorithm>
#include <vector>

#include "engine/base/Sort.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "ui/FreePlace.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/ScreenOrder.h"
#include "ui/events/UIManagerEvents.h"

LAYOUT_CLASS(PanelNotificationText);
LAYOUT_CLASS(PanelNotificationTextObject);

Ref<PanelNotificationText> PanelNotificationText::Instance;

[[maybe_unused]] static const bool remarks = HasAttention(
    eLayer::LESSON, [] { return PanelNotificationText::Instance && PanelNotificationText::Instance->Active(); });

void PanelNotificationTextObject::ResetToBeginning() {
    for (UITween* tween : Object().GetAll<UITween>()) tween->ResetToBeginning();
}

void PanelNotificationTextObject::EnableText(const std::string& text, const Color& color, float duration) {
    if (text.empty()) return DisableText();
    labelText->SetText(text);
    labelText->SetColor(color);
    Fold(false);
    _active = true;
    RestartRoutine("DelayedEnableText", DelayedEnableText(duration));
}

void PanelNotificationTextObject::Fold(bool isFolded) {
    _widest = std::max(_widest, labelText->Width());
    labelText->SetWidth(_widest);
    if (isFolded) labelText->SetWidth(0.6f * labelText->PrintedSize().x);
    spriteBox->SetSize(labelText->PrintedSize() + glm::vec2(100, 46));
}

Routine PanelNotificationTextObject::DelayedEnableText(float duration) {
    ResetToBeginning();
    labelText->Object().SetActive(true), spriteBox->Object().SetActive(true);
    for (UITween* tween : Object().GetAll<UITween>()) {
        tween->duration = duration;
        tween->PlayForward();
    }
    co_await Seconds(duration);
    DisableText();
    PanelNotificationText::AttemptHideText();
}

void PanelNotificationTextObject::DisableText() {
    ResetToBeginning();
    _active = false;
    labelText->Object().SetActive(false), spriteBox->Object().SetActive(false);
    StopAllRoutines();
}

void PanelNotificationText::InitializePanel() {
    if (Instance && Instance != this) return Destroy(&Object());
    Instance = this;
    textObject = &Layout::Make<PanelNotificationTextObject>(*objText);
    if (!textObject) return;
    textObject->DisableText();
    PopupManager::OnPopupEnableEvent.Add(this, [this] { ForgetSaid(0); });
    // When the screen changes, older lines disappear. Lines of the last half second stay, because one press may both
    // show a line and change the screen.
    UIManagerEvents::OnMenuSubstateChangeEvent.Add(this, [this](int) { ForgetSaid(0.5); });
    PanelMenuNavigationEvents::OnScreenShownEvent.Add(this, [this] { ForgetSaid(0.5); });
}

// Removes lines that are older than `secondsAgo`.
void PanelNotificationText::ForgetSaid(double secondsAgo) {
    double before = Time::Unscaled() - secondsAgo;
    std::erase_if(pendingNotifications, [=](auto& text) { return text.since <= before; });
    if (textObject->Active() && saidAt <= before) textObject->DisableText(), HideText();
}

void PanelNotificationTextEvents::AttemptShowText(const std::string& text, const Color& color, float duration,
                                                  std::function<bool()> isTrue) {
    constexpr float Readable = 0.7f;  // share of its time in which the line can be read, before it fades
    PanelNotificationText* panel = PanelNotificationText::Instance.Get();
    if (!panel) return;
    duration = std::max(duration, SecondsToRead(text) / Readable);
    const bool isFading = panel->textTime <= 0 || Time::Unscaled() > panel->textTime;
    if (panel->coming == text || (!isFading && panel->textObject && panel->textObject->Says(text))) return;
    std::erase_if(panel->pendingNotifications, [&](auto& waiting) { return waiting.Text == text; });
    NotificationText said{text, color, duration, Time::Unscaled(), std::move(isTrue)};
    if (!isFading || !panel->coming.empty()) panel->pendingNotifications.push_back(std::move(said));
    else panel->ShowText(std::move(said));
}

void PanelNotificationTextEvents::FlushPendingNotifications() {
    if (PanelNotificationText::Instance) PanelNotificationText::Instance->pendingNotifications.clear();
}

void PanelNotificationText::ShowText(NotificationText text) {
    if (!textObject || text.Text.empty()) return;
    saidAt = text.since;
    if (!textObject->Active()) ++textActiveCount;
    if (!Active()) Enable(true);
    RestartRoutine("Show", ShowOnceStill(std::move(text)));
}

static bool IsPopupOpen() { return PopupManager::Instance && PopupManager::Instance->PopupActive(); }
static bool IsMoving() {
    return std::ranges::any_of(FindAll<PanelBase>(), [](PanelBase* panel) { return panel->InTransition(); });
}

// Waits until no panel moves, but for a second at most, because only then is it clear where there is room for the line.
// Also waits until a popup that has opened meanwhile is closed. After ten seconds, the line is dropped.
Routine PanelNotificationText::ShowOnceStill(NotificationText text) {
    constexpr double LongestTransition = 1, LongestReading = 10;
    const bool isOfPopup = IsPopupOpen();
    auto waited = [this] { return Time::Unscaled() - saidAt; };
    coming = text.Text;
    do co_await NextFrame();
    while ((waited() < LongestTransition && IsMoving()) || (waited() < LongestReading && !isOfPopup && IsPopupOpen()));
    coming.clear();
    if (waited() >= LongestReading || !text.IsTrue()) co_return HideText();
    textTime = Time::Unscaled() + text.Duration * 0.75f;
    textObject->EnableText(text.Text, text.Color, text.Duration);
    Place();
    while (textObject->Active() && text.IsTrue()) co_await NextFrame();
    if (textObject->Active()) textObject->DisableText(), HideText();
}

// How far a box of this width can move to the side within the open popup, or else within the screen.
static float RoomAside(float width) {
    const UIRoot& root = UIRoot::Get();
    PopUpBase* popup = IsPopupOpen() ? PopupManager::Instance->ActivePopup() : nullptr;
    auto* window = popup ? popup->Object().Get<UIWidget>() : nullptr;
    float whole = window ? std::min(window->RectIn(root.Object()).Width(), UIRoot::Screen().x) : 0;
    return std::max(((whole > width ? whole : UIRoot::Screen().x) - width) / 2 - 24, 0.0f);
}

static constexpr float Negligible = 0.1f;

// Looks for a position where the line hides as little as possible.
PanelNotificationText::Room PanelNotificationText::FindRoom() const {
    constexpr float Rises = 60, Step = 20, Up = 320, Down = -400;
    constexpr glm::vec2 Usual(0, 80);
    const glm::vec2 half = textObject->BoxSize() / 2.0f;
    const float aside = RoomAside(2 * half.x);
    std::vector<glm::vec2> places;
    for (float y = Down; y <= Up; y += Step)
        for (float share : {0.0f, -0.1f, 0.1f, -0.25f, 0.25f, -0.5f, 0.5f, -1.0f, 1.0f})
            places.emplace_back(share * aside, y);
    StableSort(places, {}, [=](glm::vec2 place) { return glm::distance(place, Usual); });
    Room best{Usual, 1000};
    for (glm::vec2 at : places) {
        float hidden = HiddenBy({at.x - half.x, at.y - half.y, at.x + half.x, at.y + half.y + Rises}, Object());
        if (hidden < best.hidden - Negligible) best = {at, hidden};
        if (best.hidden < Negligible) break;
    }
    return best;
}

// If a long line would hide something everywhere, it is folded into two lines when that helps.
void PanelNotificationText::Place() {
    Room room = FindRoom();
    if (room.hidden >= Negligible) {
        textObject->Fold(true);
        if (const Room folded = FindRoom(); folded.hidden < room.hidden) room = folded;
        else textObject->Fold(false);
    }
    objText->transform.SetLocalPosition({room.at, 0});
}

void PanelNotificationText::AttemptHideText() {
    if (Instance) Instance->HideText();
}

void PanelNotificationText::HideText() {
    textActiveCount = std::max(textActiveCount - 1, 0);
    if (!coming.empty()) return;
    textTime = 0;
    if (textActiveCount == 0 && Active()) Disable(true);
    auto isOld = [](auto& text) { return Time::Unscaled() > text.since + 5; };
    std::erase_if(pendingNotifications, isOld);
    if (pendingNotifications.empty()) return;
    NotificationText next = pendingNotifications.front();
    pendingNotifications.erase(pendingNotifications.begin());
    AttemptShowText(next.Text, next.Color, next.Duration, next.isTrue);
}
