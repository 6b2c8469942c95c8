#pragma once
#include <string>

#include "engine/base/Color.h"
#include "engine/base/Enum.h"
#include "engine/base/Ptr.h"
#include "engine/widgets/UIView.h"

// The colours of a theme, and its picture for the loading screen.
struct UITheme {
    MEMBER_ENUM(UIThemeType, NONE = -1, MENU, NAV, SUBNAV, LED, LOOT, POPUP_OUTER, POPUP_INNER, POPUP_GLOW, TAB)

    Color ColorMenu, ColorNav, ColorSubnav, ColorLED, ColorLoot, ColorPopupOuter, ColorPopupInner, ColorPopupGlow,
        ColorTab;
    std::string TextureLoading;
    FIELDS(ColorMenu, ColorNav, ColorSubnav, ColorLED, ColorLoot, ColorPopupOuter, ColorPopupInner, ColorPopupGlow,
           ColorTab, TextureLoading)

    Color GetColor(UIThemeType type) const;  // transparent for NONE
};

struct UIConfig {
    static constexpr const char* ASSET_PATH = "03_UI_Assets/Configs/UIConfig";
    UITheme ThemeDefault, ThemeDuvizirud, ThemeVedezaduz, ThemeHoliday;
    FIELDS(ThemeDefault, ThemeDuvizirud, ThemeVedezaduz, ThemeHoliday)

    static Ptr<const UIConfig> Get();
};

// Gives its sprite a colour of the current theme.
class UIThemeColor : public engine::UIView {
public:
    VALUE(UITheme::UIThemeType, Type, UITheme::UIThemeType::NONE);
    void Refresh(const UITheme* theme);
};

// The current theme is null until one has been chosen.
void SetCurrentTheme(const UITheme* theme);  // keeps the pointer, so the theme must belong to `UIConfig`
const UITheme* CurrentTheme();
void RefreshTheme(engine::SceneObject& object);
