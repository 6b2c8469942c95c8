#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// What layouts ask of the game that uses them: texts in the player's language, names of panel depths, and popups.
class LayoutHost {
public:
    // `translate` returns the text for a localisation key, or an empty text.
    static void SetTranslator(std::function<std::string(std::string_view key)> translate);
    static std::string Translate(std::string_view key);  // returns the key itself if there is no text
    static bool HasText(std::string_view key);

    static void SetDepths(std::function<std::optional<int>(std::string_view name)> depthOf);
    static std::optional<int> DepthOf(std::string_view name);

    // `open` is called when a layout names a popup instead of a handler ("press=PanelPopupCredits").
    static void SetOpener(std::function<void(const std::string& popup)> open);
    static void Open(const std::string& popup);
};

}  // namespace engine

using engine::LayoutHost;
