#pragma once
#include <string>

#include "engine/base/Color.h"
#include "engine/base/Enum.h"
#include "engine/base/Ptr.h"
#include "engine/widgets/UIView.h"

// The tints of one season's look. Everything else about the look stands in the theme files of the layouts. Some wait
// for sprites that take them: the screens keep one gold.
struct UITheme {
    MEMBER_ENUM(UIThemeType, NONE = -1, MENU, NAV, SUBNAV, LED, LOOT, POPUP_OUTER, POPUP_INNER, POPUP_GLOW, TAB)

    Color ColorMenu, ColorNav, ColorSubnav, ColorLED, ColorLoot, ColorPopupOuter, ColorPopupInner, ColorPopupGlow,
        ColorTab;
    std::string TextureLoading;
    FIELDS(ColorMenu, ColorNav, ColorSubnav, ColorLED, ColorLoot, ColorPopupOuter, ColorPopupInner, ColorPopupGlow,
           ColorTab, TextureLoading)

    Color GetColor(UIThemeType type) const;  // fully transparent for NONE
};

struct UIConfig {
    static constexpr const char* ASSET_PATH = "03_UI_Assets/Configs/UIConfig";
    UITheme ThemeDefault, ThemeDuvizirud, ThemeVedezaduz, ThemeHoliday;
    FIELDS(ThemeDefault, ThemeDuvizirud, ThemeVedezaduz, ThemeHoliday)

    static Ptr<const UIConfig> Get();
};

// On a sprite that takes a colour of the season's look.
class UIThemeColor : public engine::UIView {
public:
    VALUE(UITheme::UIThemeType, Type, UITheme::UIThemeType::NONE);
    void Refresh(const UITheme* theme);
};

// The look that holds now; none until one is chosen.
void SetCurrentTheme(const UITheme* theme);  // not a copy: one of the configuration's
const UITheme* CurrentTheme();
void RefreshTheme(engine::SceneObject& object);  // gives it to all sprites at and below the object
