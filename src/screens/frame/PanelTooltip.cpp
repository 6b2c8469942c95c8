#include <glm/geometric.hpp>

#include "engine/widgets/UIRoot.h"
#include "screens/frame/UIManager.h"
#include "ui/FreePlace.h"
#include "ui/PanelBase.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelTooltipEvents.h"
#include "ui/events/ScreenOrder.h"

class PanelTooltip : public PanelBase, public PanelTooltipEvents {
public:
    static Ref<PanelTooltip> Instance;
    static constexpr float OFFSET_ARROW = 26, OFFSET_LABEL_TOP = 64, OFFSET_LABEL_BOTTOM = 56, OFFSET_ABOVE = 292,
                           TIME_TWEEN = 0.25f;
    static constexpr glm::vec2 FRAME{56, 44};

    void ShowTooltip(SceneObject* target, int follow, const std::string& text, float offset, float width, float hue,
                     float time, bool isHint = false);
    bool IsAt(const SceneObject& target) const { return Active() && _target == &target; }

private:
    WIDGET(UIWidget, widgetTooltip);
    WIDGET(UIWidget, widgetArrow);
    WIDGET(UILabel, labelTooltip);
    WIDGET(UISprite, spriteBorder);
    WIDGET(UISprite, spriteArrow);
    WIDGET(UISprite, spriteArrowInner);
    VALUE(Color, colorBorder, 1, 0.77f, 0.2f, 1);

    void InitializePanel() override;
    void PrepareDisablePanel(bool instant) override;
    void CompleteDisablePanel() override { StopAllRoutines(); }

    void Wrap(float width);
    void Place(SceneObject& target, float offset);
    float Hidden(const UIWidget& part, glm::vec2 middle) const;
    float Hidden(glm::vec2 middle) const { return Hidden(*spriteBorder, middle); }
    void LeanAside();
    void KeepArrow();
    void GoAside(SceneObject& target);
    Routine DelayedShowTooltip(Ref<SceneObject> target, int follow, bool isHint);
    Routine DelayedLeave(float time);
    Routine DelayedFollow(Ref<SceneObject> target, bool hides);
    Ref<SceneObject> _target;
};

LAYOUT_CLASS(PanelTooltip);

Ref<PanelTooltip> PanelTooltip::Instance;

// Popups that open by themselves wait while the player reads a tooltip. Those that the player opens don't.
[[maybe_unused]] static const bool advises = HasAttention(eLayer::POPUP, &PanelTooltipEvents::IsActive);

static Color WithHue(const Color& color, float hue) {
    float high = std::max({color.r, color.g, color.b}), low = std::min({color.r, color.g, color.b});
    float six = std::clamp(hue, 0.0f, 1.0f) * 6;
    auto part = [&](float at) {
        float way = std::clamp(std::abs(std::fmod(six + at, 6.0f) - 3) - 1, 0.0f, 1.0f);
        return low + (high - low) * way;
    };
    return {part(0), part(4), part(2), color.a};
}

void PanelTooltipEvents::AttemptShowTooltip(engine::SceneObject* target, int follow, const std::string& text,
                                            float offset, float width, float hue, float time) {
    if (PanelTooltip::Instance && target)
        PanelTooltip::Instance->ShowTooltip(target, follow, text, offset, width, hue, time);
}
void PanelTooltipEvents::ShowHint(engine::SceneObject& target, const std::string& text) {
    bool isBehind = PopupManager::Instance->PopupActive() && !target.GetInParents<PopUpBase>();
    if (PanelTooltip::Instance && !isBehind)
        PanelTooltip::Instance->ShowTooltip(&target, 1, text, 64, 300, 0.33f, 5, true);
}
void PanelTooltipEvents::Forget(const engine::SceneObject& target) {
    if (PanelTooltip::Instance && PanelTooltip::Instance->IsAt(target)) Leave(true);
}
bool PanelTooltipEvents::Leave(bool isAtOnce) {
    bool isThere = IsActive() && (isAtOnce || !PanelTooltip::Instance->IsLeaving());
    if (isThere) PanelTooltip::Instance->Disable(isAtOnce);
    return isThere;
}
bool PanelTooltipEvents::IsActive() { return PanelTooltip::Instance && PanelTooltip::Instance->Active(); }

void PanelTooltip::InitializePanel() {
    Instance = this;
    PanelMenuNavigationEvents::OnScreenShownEvent.Add(this, [] { Leave(true); });
    PopupManager::OnPopupCloseEvent.Add(this, [] { Leave(); });
    PopupManager::OnPopupDisableEvent.Add(this, [] { Leave(); });
}

void PanelTooltip::ShowTooltip(SceneObject* target, int follow, const std::string& text, float offset, float width,
                               float hue, float time, bool isHint) {
    constexpr float Appears = 2 * TIME_TWEEN;
    const float stays = Appears + std::max(time, SecondsToRead(text));
    const bool isThere = IsShown() && _target == target && labelTooltip->Text() == text;
    if (isThere) return void(RestartRoutine("DelayedLeave", DelayedLeave(stays)));
    _target = target;
    if (!IsShown()) Enable(true);
    Color border = WithHue(colorBorder, hue);
    spriteBorder->SetColor(border);
    spriteArrow->SetColor(border);
    StopAllRoutines();
    labelTooltip->SetText(text);
    Wrap(width);
    Place(*target, offset);
    StartRoutine("DelayedShowTooltip", DelayedShowTooltip(target, follow, isHint));
    StartRoutine("DelayedLeave", DelayedLeave(stays));
}

void PanelTooltip::Wrap(float width) {
    labelTooltip->SetWidth(std::ceil(width));
    labelTooltip->SetWidth(std::ceil(labelTooltip->PrintedSize().x));
    labelTooltip->SetHeight(std::ceil(labelTooltip->PrintedSize().y));
    spriteBorder->SetSize(labelTooltip->Size() + FRAME);
}

static constexpr float Edge = 24;

// Places the tooltip above its target, or below it near the upper edge of the screen.
void PanelTooltip::Place(SceneObject& target, float offset) {
    glm::vec2 at(transform().ToLocal(target.transform.Position()));
    bool below = at.y >= engine::UIRoot::Screen().y / 2 - OFFSET_ABOVE;
    labelTooltip->SetPivot(below ? Pivot::Top : Pivot::Bottom);
    float room = std::max(engine::UIRoot::Screen().x / 2 - spriteBorder->Width() / 2 - Edge, 0.0f);
    float aside = std::clamp(at.x, -room, room) - at.x;
    labelTooltip->SetPlace({aside, below ? -OFFSET_LABEL_BOTTOM : OFFSET_LABEL_TOP});
    widgetArrow->transform().SetLocalAngles({0, 0, below ? 180 : 0});
    widgetArrow->SetPlace({0, below ? -OFFSET_ARROW : OFFSET_ARROW});
    float middle = labelTooltip->Place().y + (below ? -1 : 1) * labelTooltip->Height() / 2;
    spriteBorder->SetPlace({aside, middle});
    widgetTooltip->SetPlace({at.x, at.y + (below ? -offset : offset)});
    KeepArrow();
}

void PanelTooltip::KeepArrow() {
    constexpr float Corner = 44;
    const float box = spriteBorder->Place().x, half = std::max(spriteBorder->Width() / 2 - Corner, 0.0f);
    widgetArrow->SetPlace({std::clamp(0.0f, box - half, box + half), widgetArrow->Place().y});
}

float PanelTooltip::Hidden(const UIWidget& part, glm::vec2 middle) const {
    glm::vec2 half = part.Size() / 2.0f;
    return HiddenBy({middle.x - half.x, middle.y - half.y, middle.x + half.x, middle.y + half.y}, Object());
}

// Moves the text to the left or right of the arrow if it hides less there.
void PanelTooltip::LeanAside() {
    const float arrow = 60, most = std::max(spriteBorder->Width() / 2 - arrow, 0.0f);
    const float room = engine::UIRoot::Screen().x / 2 - spriteBorder->Width() / 2 - Edge;
    const glm::vec2 middle = widgetTooltip->Place() + spriteBorder->Place();
    float best = 0, least = Hidden(middle);
    for (float way : {most / 2, -most / 2, most, -most}) {
        float hidden = std::abs(middle.x + way) < room ? Hidden(middle + glm::vec2(way, 0)) : least;
        if (hidden < least - 0.02f) best = way, least = hidden;
    }
    for (UIWidget* part : {static_cast<UIWidget*>(labelTooltip.Get()), static_cast<UIWidget*>(spriteBorder.Get())})
        part->SetPlace(part->Place() + glm::vec2(best, 0));
    KeepArrow();
}

// Places the tooltip beside its target if it hides less there.
void PanelTooltip::GoAside(SceneObject& target) {
    constexpr float Gap = 12;
    auto* widget = target.Get<UIWidget>();
    const glm::vec2 at(transform().ToLocal(target.transform.Position()));
    const float edge = OFFSET_ARROW + (widget ? widget->Width() / 2 : 0), wide = labelTooltip->Width();
    auto aside = [&](float way) { return glm::vec2(way * (edge + Gap + spriteBorder->Width() / 2), 0); };
    const glm::vec2 above = widgetTooltip->Place();
    float least = Hidden(above + spriteBorder->Place()) + Hidden(*widgetArrow, above + widgetArrow->Place());
    float best = 0, side = 0;
    for (float way : {-1.0f, 1.0f})
        for (float width : {wide, wide * 0.8f}) {
            Wrap(width);
            float end = std::abs(at.x + aside(way).x) + spriteBorder->Width() / 2, hidden = Hidden(at + aside(way));
            if (end <= engine::UIRoot::Screen().x / 2 && hidden < least) least = hidden, best = width, side = way;
        }
    Wrap(best > 0 ? best : wide);
    if (best == 0) return;
    widgetTooltip->SetPlace(at);
    labelTooltip->SetPivot(Pivot::Center);
    labelTooltip->SetPlace(aside(side)), spriteBorder->SetPlace(aside(side));
    widgetArrow->transform().SetLocalAngles({0, 0, side * -90});
    widgetArrow->SetPlace({side * edge, 0});
}

// Waits a frame, because a popup that is just closing would count as something that the tooltip hides.
Routine PanelTooltip::DelayedShowTooltip(Ref<SceneObject> target, int follow, bool isHint) {
    SceneObject* bubble = &widgetTooltip->Object();
    bubble->transform.SetLocalScale({0.1f, 0.1f, 1});
    widgetTooltip->SetAlpha(0);
    co_await NextFrame();
    if (!target) co_return Disable(true);
    LeanAside();
    if (isHint) GoAside(*target);
    if (follow > 0) StartRoutine("DelayedFollow", DelayedFollow(target, follow == 1));
    TweenScale::Begin(bubble, TIME_TWEEN, 1.1f)->With(Ease::Out);
    TweenAlpha::Begin(bubble, TIME_TWEEN, 1);
    co_await RealSeconds(TIME_TWEEN);
    TweenScale::Begin(bubble, TIME_TWEEN, 1);
}

Routine PanelTooltip::DelayedLeave(float time) {
    co_await RealSeconds(time);
    Disable(false);
}

static bool IsCutOff(SceneObject& target) {
    const glm::vec3 at = target.transform.Position();
    for (SceneObject* one = &target; one; one = one->Parent()) {
        auto* list = one->Get<UIPanel>();
        if (list && list->IsClipping() && !list->ClipRect().Contains(list->transform().ToLocal(at))) return true;
    }
    return false;
}

Routine PanelTooltip::DelayedFollow(Ref<SceneObject> target, bool hides) {
    if (!target) co_return;
    glm::vec3 first = target->transform.Position(), offset = widgetTooltip->transform().Position() - first;
    while (target && target->IsActiveInScene() && !IsCutOff(*target)) {
        glm::vec3 way = target->transform.Position() - first;
        if (hides && glm::dot(way, way) >= 0.001f) break;
        widgetTooltip->transform().SetPosition(target->transform.Position() + offset);
        co_await NextFrame();
    }
    Disable(true);  // the tooltip would no longer point at its target
}

void PanelTooltip::PrepareDisablePanel(bool instant) {
    StopAllRoutines();
    float time = instant ? 0 : TIME_TWEEN;
    TweenScale::Begin(&widgetTooltip->Object(), time, 0.1f);
    TweenAlpha::Begin(&widgetTooltip->Object(), time, 0);
}
