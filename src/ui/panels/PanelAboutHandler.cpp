#include "ui/panels/PanelAboutHandler.h"

#include "engine/base/Text.h"

LAYOUT_CLASS(PanelAboutHandler);

void PanelAboutHandler::Enabled() {
    if (textures.empty()) return;
    for (std::size_t i = markerGrid->Object().ChildCount(); i < textures.size(); ++i) {
        SceneObject* marker = SceneObject::New(std::to_string(i), &markerGrid->Object());
        auto* dot = marker->Add<UISprite>();
        dot->SetSprite("Dot");
        dot->SizeToSprite();
        auto* touch = marker->Add<UICollider>();
        touch->SetArea({-32, -32, 32, 32});
        touch->OnClick.Add(this, [this, marker] { UITouch::Send(marker, [this] { OnButtonClick(); }); });
    }
    markerGrid->Reposition();
    currIndex = 0;
    sprite->SetSprite(textures[0]);
    ChangeMarkerStausColor(0);
    CallLater("ChangeSquential", autoImageScrollTime, [this] { ChangeSquential(); });
}

void PanelAboutHandler::Disabled() {
    CancelCall("ChangeSquential");
    StopAllRoutines();
}

void PanelAboutHandler::ChangeSquential() {
    if (textures.empty()) return;
    currIndex = (currIndex + 1) % int(textures.size());
    RestartRoutine("ChangeSprite", ChangeSprite());
}

void PanelAboutHandler::OnImageButtonClick() { ChangeSquential(); }
void PanelAboutHandler::OnButtonClick() {
    if (SceneObject* marker = UITouch::Sender()) currIndex = ParseInt(marker->name, currIndex);
    currIndex = std::clamp(currIndex, 0, std::max(int(textures.size()) - 1, 0));
    RestartRoutine("ChangeSprite", ChangeSprite());
}

Routine PanelAboutHandler::ChangeSprite() {
    CancelCall("ChangeSquential");
    TweenAlpha::Begin(&sprite->Object(), imageFadeTime, 0);
    co_await Seconds(imageFadeTime);
    sprite->SetSprite(textures[std::size_t(currIndex)]);
    TweenAlpha::Begin(&sprite->Object(), imageFadeTime, 1);
    ChangeMarkerStausColor(currIndex);
    CallLater("ChangeSquential", autoImageScrollTime, [this] { ChangeSquential(); });
}

void PanelAboutHandler::ChangeMarkerStausColor(int activeIndex) {
    for (std::size_t i = 0; i < markerGrid->Object().ChildCount(); ++i)
        markerGrid->Object().Child(i)->Get<UISprite>()->SetColor(int(i) == activeIndex ? activeMarker : inActiveMarker);
}
