#include "ui/UITheme.h"

#include "engine/resources/RecordAsset.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/UISprite.h"

RECORD_ASSET(UIConfig);
LAYOUT_CLASS(UIThemeColor);

namespace {

const UITheme* current = nullptr;

}  // namespace

Color UITheme::GetColor(UIThemeType type) const {
    const Color* colors[] = {&ColorMenu,       &ColorNav,        &ColorSubnav,    &ColorLED, &ColorLoot,
                             &ColorPopupOuter, &ColorPopupInner, &ColorPopupGlow, &ColorTab};
    return Number(type) >= 0 && Number(type) < 9 ? *colors[Number(type)] : Color::Clear;
}

Ptr<const UIConfig> UIConfig::Get() { return Resources::Load<UIConfig>(ASSET_PATH); }

void UIThemeColor::Refresh(const UITheme* theme) {
    if (auto* sprite = Get<UISprite>(); theme && sprite) sprite->SetColor(theme->GetColor(Type));
}

void SetCurrentTheme(const UITheme* theme) {
    static bool registered = (engine::OnReset([] { current = nullptr; }), true);
    (void)registered;
    current = theme;
}
const UITheme* CurrentTheme() { return current; }

void RefreshTheme(engine::SceneObject& object) {
    for (UIThemeColor* color : object.GetAllInChildren<UIThemeColor>(true)) color->Refresh(current);
}
