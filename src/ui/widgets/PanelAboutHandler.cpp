#include <string>

#include "engine/base/Text.h"
#include "engine/widgets/Widgets.h"

// A slide show. Each picture has a dot that opens it.
class PanelAboutHandler : public engine::UIView {
public:
    HANDLER(OnImageButtonClick) { RestartRoutine("ChangeSprite", ChangeSprite(false)); }
    void Enabled() override;

private:
    WIDGET(UITexture, sprite);
    WIDGET(UIGrid, markerGrid);
    VALUE(std::string, textures, "");  // names below TexturesUI, separated by commas
    VALUE(float, autoImageScrollTime, 2);
    VALUE(float, imageFadeTime, 0.2f);

    void Mark();
    Routine ChangeSprite(bool atOnce);
    std::size_t currIndex = 0;
};

LAYOUT_CLASS(PanelAboutHandler);

void PanelAboutHandler::Enabled() {
    std::size_t count = Split(textures, ',').size();
    while (markerGrid->Object().ChildCount() < count) {
        auto* dot = SceneObject::New("marker", &markerGrid->Object())->Add<UISprite>();
        dot->SetSprite("Dot");
        dot->SetSize({18, 18});
        auto* touch = dot->Object().Add<engine::UICollider>();
        touch->SetArea({-13, -24, 13, 24});
        touch->handler = "Choose";
        touch->OnClick.Add(this, [this, place = markerGrid->Object().ChildCount() - 1] {
            currIndex = place;
            RestartRoutine("ChangeSprite", ChangeSprite(true));
        });
    }
    markerGrid->Reposition();
    currIndex = 0;
    RestartRoutine("ChangeSprite", ChangeSprite(true));
}

void PanelAboutHandler::Mark() {
    for (std::size_t i = 0; i < markerGrid->Object().ChildCount(); ++i)
        markerGrid->Object().Child(i)->Get<UISprite>()->SetAlpha(i == currIndex ? 1 : 0.25f);
}

Routine PanelAboutHandler::ChangeSprite(bool atOnce) {
    std::vector<std::string> names = Split(textures, ',');
    for (;; co_await Seconds(autoImageScrollTime)) {
        if (!std::exchange(atOnce, false)) {
            currIndex = (currIndex + 1) % names.size();
            TweenAlpha::Begin(&sprite->Object(), imageFadeTime, 0);
            co_await Seconds(imageFadeTime);
        }
        sprite->SetPicture("03_UI_Assets/TexturesUI/" + names[currIndex]);
        TweenAlpha::Begin(&sprite->Object(), imageFadeTime, 1);
        Mark();
    }
}
