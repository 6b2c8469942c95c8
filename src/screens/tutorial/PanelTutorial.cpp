#include "screens/tutorial/PanelTutorial.h"

#include <algorithm>

#include "engine/widgets/UIPin.h"
#include "engine/widgets/UIRoot.h"
#include "hub/GameManager.h"
#include "ui/UISounds.h"
#include "ui/events/ScreenOrder.h"
#include "ui/settings/ControlText.h"

LAYOUT_CLASS(PanelTutorial);

#define DEFINE(NAME) decltype(PanelTutorialEvents::NAME) PanelTutorialEvents::NAME
DEFINE(OnTutorialEnableEvent);
DEFINE(OnTutorialHeightEvent);
DEFINE(OnTutorialInputEvent);
DEFINE(OnTutorialWidgetEvent);
DEFINE(OnTutorialHideEvent);
DEFINE(OnTutorialTextEvent);
DEFINE(OnTutorialTextTypeEvent);
DEFINE(OnTutorialBlockEvent);
DEFINE(OnTutorialContinueEvent);
DEFINE(OnTutorialLeaveEvent);
DEFINE(OnChangePanelDepth);
#undef DEFINE

void PanelTutorial::InitializePanel() {
    // How far the text box reaches below the screen's lower edge, so that it covers the main tabs completely.
    constexpr float Sunk = 28;
    boxHeight = objText->Height();
    bannerMenu = GameManager::State() == eGameState::MENU;
    bannerOffset = (boxHeight - engine::UIRoot::Screen().y) / 2 - Sunk;
    posTextOn = {0, bannerOffset, 0};
    objText->transform().SetLocalPosition(posTextOff);
    ResetText("");
    SetBlocks(false);
    animInput->Object().SetActive(false);
    widgetHighlight->SetAlpha(0);
    OnTutorialEnableEvent.Add(this, &PanelTutorial::OnTutorialEnable);
    OnTutorialHeightEvent.Add(this, &PanelTutorial::OnTutorialHeight);
    OnTutorialInputEvent.Add(this, &PanelTutorial::OnTutorialInput);
    OnTutorialWidgetEvent.Add(this, &PanelTutorial::OnTutorialWidget);
    OnTutorialHideEvent.Add(this, &PanelTutorial::OnTutorialHide);
    OnTutorialTextEvent.Add(this, &PanelTutorial::OnTutorialText);
    OnTutorialTextTypeEvent.Add(this, &PanelTutorial::OnTutorialTextType);
    OnTutorialBlockEvent.Add(this, [this](bool block) {
        SetBlocks(block);
        if (!block) TweenAlpha::Begin(&spriteBackground->Object(), 0.25f, 0);
    });
    OnTutorialContinueEvent.Add(this, [this](bool enabled) { textContinue = enabled; });
    OnChangePanelDepth.Add(
        this, [this](bool high) { objInput->SetDepth(DepthOf(high ? eLayer::POPUP : eLayer::LESSON) + 2); });
}

void PanelTutorial::SetBlocks(bool blocks) {
    objSkip->SetActive(blocks);
    objCover->SetActive(!blocks && !isHidden_);
    IsAside = !blocks && isHidden_;
}

void PanelTutorial::OnButton_Later() { OnTutorialLeaveEvent(); }

void PanelTutorial::PrepareEnablePanel(bool instant) {
    TweenPosition::Begin(&objText->Object(), instant ? 0 : delayOn, posTextOn);
    labelTutorial->SetAlpha(0);
    ResetText("");
}

void PanelTutorial::PrepareDisablePanel(bool instant) {
    StopAllRoutines();
    for (const Lifted& one : std::exchange(lifted_, {})) PutBack(one);
    TweenAlpha::Begin(&labelTutorial->Object(), instant ? 0 : delayOff / 2, 0);
    TweenPosition::Begin(&objText->Object(), instant ? 0 : delayOff, posTextOff);
}

void PanelTutorial::OnTutorialEnable(bool enable, bool raised, bool instant) {
    if (!enable) return Disable(instant);
    posTextOn.y = bannerOffset + (raised ? 256.0f : 0.0f);
    SetBoxHeight(boxHeight);
    if (!bannerMenu || !Active() || !IsShown()) return Enable(instant);  // opens the panel, which may just be closing
    labelTutorial->SetAlpha(0);
    ResetText("");
}

void PanelTutorial::OnTutorialHeight(float place, float height) {
    posTextOn.y = place;
    SetBoxHeight(height);
    TweenPosition::Begin(&objText->Object(), 0, posTextOn);
}

// Sets the height of the text box, and fits the host's portrait to it.
void PanelTutorial::SetBoxHeight(float height) {
    const bool isBelowBar = posTextOn.y > 0, coversTabs = posTextOn.y <= bannerOffset;
    spriteBanner->Get<engine::UIPin>()->rest.y = coversTabs ? 0 : -30;
    objText->Get<engine::UIPin>()->rest.y = height;
    spriteCharacter->Get<engine::UIPin>()->at.y = isBelowBar ? 0 : 20;
    spriteCharacter->transform().SetLocalScale(glm::vec3(height / 250 * (isBelowBar ? 0.8f : 1)));
    engine::UIPin::ResolveBelow(objText->Object());
}

void PanelTutorial::OnTutorialInput(const std::string& anim, glm::vec3 pos, bool local) {
    SceneObject* hand = &animInput->Object();
    hand->SetActive(!anim.empty());
    if (anim.empty()) return;
    if (local) objInput->transform().SetLocalPosition(pos);
    else objInput->transform().SetPosition(pos);
    bool drags = anim == "Drag";
    glm::vec3 place(0, -78, 0);  // below the middle of the button at which the hand points, whose text stays readable
    bool isAtFoot = objInput->transform().LocalPosition().y + place.y < 60 - engine::UIRoot::Screen().y / 2;
    if (isAtFoot) place = {130, -20, 0};
    TweenPosition::Begin(hand, 0, place);
    TweenScale::Begin(hand, 0, 1);
    if (drags) TweenPosition::Begin(hand, 0.9f, place + glm::vec3(500, 0, 0))->With(Ease::InOut, 0, TweenStyle::Loop);
    else TweenScale::Begin(hand, 0.4f, 0.8f)->With(Ease::InOut, 0, TweenStyle::PingPong);
}

void PanelTutorial::AnswerTouch() {
    if (!animInput->Object().IsActive()) return;
    UISounds::Play("Toggle");
    TweenScale::Begin(&objInput->Object(), 0, 1.6f);
    TweenScale::Begin(&objInput->Object(), 0.3f, 1);
}

void PanelTutorial::OnTutorialWidget(SceneObject* obj, bool set, bool highlight) {
    if (!obj) return;
    auto* widget = obj->Get<UIWidget>();
    widgetHighlight->SetAlpha(set && highlight && widget ? 1 : 0);
    if (auto known = std::ranges::find(lifted_, obj, [](auto& one) { return one.widget.Get(); });
        known != lifted_.end()) {
        PutBack(*known);
        lifted_.erase(known);
    }
    if (!set) return;
    lifted_.push_back({obj, obj->Parent(), obj->transform.LocalPosition()});
    obj->SetParent(&Object());
    if (!highlight || !widget) return;
    engine::UIRect around = widget->RectIn(Object());
    widgetHighlight->SetPlace(around.Center());
    widgetHighlight->SetSize(glm::vec2(around.Width(), around.Height()) + 24.0f);
}

void PanelTutorial::PutBack(const Lifted& lifted) {
    if (!lifted.widget || !lifted.parent) return;
    lifted.widget->SetParent(lifted.parent.Get());
    lifted.widget->transform.SetLocalPosition(lifted.place);
}

void PanelTutorial::OnTutorialHide(bool hide, bool darken, bool instant) {
    isHidden_ = hide;
    SetBlocks(objSkip->IsActive());
    float seconds = instant ? 0 : 0.25f;
    TweenAlpha::Begin(&spriteBackground->Object(), seconds, hide && !darken ? 0 : ALPHA_DARKEN);
    TweenAlpha::Begin(&objText->Object(), seconds, hide ? 0 : 1);
}

void PanelTutorial::OnTutorialTextType(eTutorialTextType type) {
    static constexpr const char* faces[] = {"HostTalking", "HostSmirk", "HostAngry",  "HostSerious",
                                            "HostTalking", "HostSmirk", "HostSerious"};
    if (std::size_t(type) < std::size(faces)) spriteCharacter->SetSprite(faces[std::size_t(type)]);
}

void PanelTutorial::OnTutorialText(const std::vector<std::string>& text, bool block, TutorialTextCallback callback) {
    StopAllRoutines();
    ResetText("");
    _callback = std::move(callback);
    if (!text.empty() || _callback) StartRoutine(DelayedUpdateTutorial(text, block));
}

Routine PanelTutorial::DelayedUpdateTutorial(std::vector<std::string> text, bool block) {
    TweenAlpha::Begin(&labelTutorial->Object(), delayOn, 1);
    SetBlocks(block);
    co_await RealSeconds(delayOn);
    while (InTransition()) co_await NextFrame();
    for (const std::string& key : text) {
        std::string said = ControlText(key);
        co_await DelayedUpdateText(said);
        if (block) co_await DelayedTextDelay();
    }
    std::exchange(_callback, nullptr)();
    if (!bannerMenu && block) SetBlocks(false);
}
