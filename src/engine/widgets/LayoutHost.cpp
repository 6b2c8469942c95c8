/*
 * Keeps the game's answers to layouts in one shared object. The setters replace a callback and the
 * other functions call it. Each works without one: a text falls back to its key, a depth to no
 * value, and opening a popup does nothing.
 */
#include "engine/widgets/LayoutHost.h"

namespace engine {
namespace {

struct Answers {
    std::function<std::string(std::string_view)> translate;
    std::function<std::optional<int>(std::string_view)> depthOf;
    std::function<void(const std::string&)> open;
};
Answers& Game() {  // made when first used, because other sources may set the answers before main begins
    static Answers answers;
    return answers;
}

}  // namespace

void LayoutHost::SetTranslator(std::function<std::string(std::string_view)> translate) {
    Game().translate = std::move(translate);
}
std::string LayoutHost::Translate(std::string_view key) {
    std::string text = Game().translate ? Game().translate(key) : std::string();
    return text.empty() ? std::string(key) : text;
}
// Without a translator every key counts as having a text. With one, an empty answer means that
// there is none.
bool LayoutHost::HasText(std::string_view key) { return !Game().translate || !Game().translate(key).empty(); }

void LayoutHost::SetDepths(std::function<std::optional<int>(std::string_view)> depthOf) {
    Game().depthOf = std::move(depthOf);
}
std::optional<int> LayoutHost::DepthOf(std::string_view name) {
    return Game().depthOf ? Game().depthOf(name) : std::nullopt;
}

void LayoutHost::SetOpener(std::function<void(const std::string&)> open) { Game().open = std::move(open); }
void LayoutHost::Open(const std::string& popup) {
    if (Game().open) Game().open(popup);
}

}  // namespace engine
