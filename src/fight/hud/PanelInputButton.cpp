#include "fight/hud/PanelInputButton.h"

#include "ui/UISounds.h"

LAYOUT_CLASS(PanelInputButton);
LAYOUT_CLASS(PanelInputButtonScale);
LAYOUT_CLASS(PanelInputButtonSwipe);
LAYOUT_CLASS(PanelInputButtonPress);
LAYOUT_CLASS(PanelInputButtonDrag);
LAYOUT_CLASS(PanelInputScrollMulti);

namespace {

void CallByName(SceneObject& target, SceneObject& sender, const std::string& function) {
    if (function.empty()) return;
    for (engine::UIView* view : target.GetAll<engine::UIView>())
        if (auto* handler = view->FindHandler(function)) UITouch::Send(&sender, *handler);
}

}  // namespace

void PanelInputButton::Created() {
    auto* touch = Object().GetOrAdd<UICollider>();
    touch->OnClick.Add(this, [this] { OnClick(); });
    touch->OnPress.Add(this, [this](bool down) { OnPress(down); });
    touch->OnDrag.Add(this, [this](glm::vec2 movement) { OnDrag(movement); });
}

void PanelInputButton::Forward(const std::string& function) {
    if (!inputTarget) inputTarget = &Object();
    CallByName(*inputTarget, Object(), function);
}

void PanelInputButton::OnClick() {
    if (IsEnabled()) Send();
}
void PanelInputButton::Send() {
    if (inputFunction.empty()) return;
    Forward(inputFunction);
    UISounds::Play(inputSFX);
}

void PanelInputButtonScale::Created() {
    PanelInputButton::Created();
    if (!scaleTarget) scaleTarget = &Object();
    scaleInit = scaleTarget->transform.LocalScale();
}

void PanelInputButtonScale::OnPress(bool press) {
    if (scaleTarget) TweenScale::Begin(scaleTarget.Get(), scaleTime, press ? scale : scaleInit);
    scaleActive = press;
}

void PanelInputButtonScale::OnDrag(glm::vec2) {
    if (!dragCancel || !scaleActive || !scaleTarget) return;
    TweenScale::Begin(scaleTarget.Get(), 0.25f, scaleInit);
    scaleActive = false;
}

void PanelInputButtonScale::ShowScaleCTA() {
    if (scaleTarget) RestartRoutine("ShowScaleCTA", PulseOnce());
}
Routine PanelInputButtonScale::PulseOnce() {
    TweenScale::Begin(scaleTarget.Get(), scaleTime, scale * 2.0f);
    co_await Seconds(scaleTime);
    TweenScale::Begin(scaleTarget.Get(), scaleTime, scaleInit);
}

void PanelInputButtonSwipe::OnPress(bool press) {
    PanelInputButtonScale::OnPress(press);
    swipeActive = press;
    if (press) swipeDist = 0;
}

void PanelInputButtonSwipe::OnDrag(glm::vec2 movement) {
    if (!swipeActive) return;
    swipeDist += movement.x;
    if (std::abs(swipeDist) < swipeThreshold) return;
    swipeActive = false;
    SendSwipe(swipeDist > 0 ? 1 : -1);
}

void PanelInputButtonSwipe::SendSwipe(int dir) {
    lastSwipe = dir;
    Forward(swipeFunction);
}

void PanelInputButtonPress::Created() {
    Object().GetOrAdd<UICollider>()->OnPress.Add(this, [this](bool down) { OnPress(down); });
}
void PanelInputButtonPress::Forward(const std::string& function) {
    if (!inputTarget) inputTarget = &Object();
    CallByName(*inputTarget, Object(), function);
}
void PanelInputButtonPress::OnPress(bool press) {
    if (IsEnabled()) Send(press);
}
void PanelInputButtonPress::Send(bool press) { Forward(press ? inputFunction : inputFunctionRelease); }

void PanelInputButtonDrag::Created() {
    PanelInputButtonPress::Created();
    Get<UICollider>()->OnDrag.Add(this, [this](glm::vec2 movement) {
        lastMovement = movement;
        Forward(inputFunctionDrag);
    });
}

void PanelInputScrollMulti::Created() {
    auto* touch = Object().GetOrAdd<UICollider>();
    touch->OnPress.Add(this, &PanelInputScrollMulti::Press);
    touch->OnDrag.Add(this, &PanelInputScrollMulti::Drag);
}

void PanelInputScrollMulti::Press(bool down) {
    if (!IsRunning()) return;
    mPressed = down;
    for (auto& view : {scrollViewHorizontal, scrollViewVertical})
        if (view && (down || !mScroll || view == mScroll)) view->Press(down);
    if (!down) mScroll = nullptr;
}

void PanelInputScrollMulti::Drag(glm::vec2 movement) {
    if (!IsRunning() || !mPressed) return;
    if (mScroll) return mScroll->Drag(movement);
    glm::vec2 way = UITouch::Current().position - UITouch::Current().start;
    bool sideways = std::abs(way.x) >= std::abs(way.y);
    mScroll = sideways ? scrollViewHorizontal : scrollViewVertical;
    if (auto& other = sideways ? scrollViewVertical : scrollViewHorizontal) other->Press(false);
}

void PanelInputScrollMulti::Disabled() {
    if (std::exchange(mPressed, false))
        for (auto& view : {scrollViewHorizontal, scrollViewVertical})
            if (view) view->Press(false);
    mScroll = nullptr;
}
