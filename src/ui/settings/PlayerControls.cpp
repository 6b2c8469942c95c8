#include "ui/settings/PlayerControls.h"

#include <algorithm>
#include <map>
#include <optional>

#include "core/PerRun.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"

namespace PlayerControls {

Event<> OnChange;

namespace {

constexpr const char *KeysSetting = "keys", *SteeringSetting = "steering";

bool IsButton(Key key) { return key >= Key::PadSouth; }
bool IsFree(Key key) {
    return (key >= Key::PadSouth && key <= Key::PadNorth) || key >= Key::PadShoulderLeft ||
           (key >= Key::A && key <= Key::Num9) || key == Key::Space || key == Key::Tab || key == Key::Shift ||
           key == Key::Control || key == Key::Comma || key == Key::Period;
}

using Keys = std::map<Key, Key>;  // default key and its replacement

Keys Read() {
    Keys keys;
    for (const std::string& pair : Split(Settings::GetText(KeysSetting), ",")) {
        auto names = Split(pair, "=");
        Key usual = names.size() == 2 ? ParseEnum(names[0], Key::None) : Key::None;
        if (usual != Key::None) keys[usual] = ParseEnum(names[1], usual);
    }
    return keys;
}

Keys& Changed() {
    static PerRun<std::optional<Keys>> keys;
    if (!keys) keys = Read();
    return *keys;
}

void Keep() {
    std::string text;
    for (auto [usual, key] : Changed())
        if (usual != key) text += fmt::format("{}{}={}", text.empty() ? "" : ",", NameOf(usual), NameOf(key));
    Settings::SetText(KeysSetting, text);
    OnChange();
}

}  // namespace

Key Chosen(Key usual) {
    auto found = Changed().find(usual);
    return found == Changed().end() ? usual : found->second;
}

Key Meant(Key pressed) {
    for (auto [usual, key] : Changed())
        if (key == pressed) return usual;
    return pressed;
}

bool IsHeld(Key usual) { return Input::IsHeld(Chosen(usual)); }

bool MayChoose(Key usual, Key key) { return IsButton(usual) == IsButton(key) && IsFree(usual) && IsFree(key); }

void Choose(Key usual, Key key) {
    if (!MayChoose(usual, key)) return;
    Key other = Meant(key), before = Chosen(usual);
    Changed()[other] = before, Changed()[usual] = key;
    Keep();
}

Key ButtonFor(Key usual) {
    static const std::map<Key, Key> buttons{{Key::J, Key::PadWest},
                                            {Key::K, Key::PadNorth},
                                            {Key::L, Key::PadShoulderRight},
                                            {Key::Space, Key::PadSouth},
                                            {Key::Tab, Key::PadShoulderLeft},
                                            {Key::U, Key::PadTriggerLeft},
                                            {Key::O, Key::PadEast},
                                            {Key::I, Key::PadTriggerRight},
                                            {Key::A, Key::PadLeft},
                                            {Key::D, Key::PadRight},
                                            {Key::W, Key::PadUp},
                                            {Key::S, Key::PadDown},
                                            {Key::Escape, Key::PadStart}};
    auto found = buttons.find(usual);
    return found == buttons.end() ? Key::None : found->second;
}

static std::string UsualCap(Key key) {
    static const std::map<Key, const char*> names{{Key::PadSouth, "A"},
                                                  {Key::PadEast, "B"},
                                                  {Key::PadWest, "X"},
                                                  {Key::PadNorth, "Y"},
                                                  {Key::PadLeft, "←"},
                                                  {Key::PadRight, "→"},
                                                  {Key::PadUp, "↑"},
                                                  {Key::PadDown, "↓"},
                                                  {Key::PadShoulderLeft, "LB"},
                                                  {Key::PadShoulderRight, "RB"},
                                                  {Key::PadTriggerLeft, "LT"},
                                                  {Key::PadTriggerRight, "RT"},
                                                  {Key::PadStickLeft, "LS"},
                                                  {Key::PadStickRight, "RS"},
                                                  {Key::Comma, ","},
                                                  {Key::Period, "."},
                                                  {Key::Control, "CTRL"},
                                                  {Key::Escape, "ESC"}};
    if (auto found = names.find(key); found != names.end()) return found->second;
    std::string name = ToUpper(NameOf(key));
    return name.starts_with("NUM") || name.starts_with("PAD") ? name.substr(3) : name;
}

std::string NameOnCap(Key key) {
    const std::string label = Input::Label(key);
    return label.empty() ? UsualCap(key) : label;
}

Key OnCap(const std::string& name, bool isOfPad) {
    for (Key one : engine::EnumValues<Key>())
        if (IsButton(one) == isOfPad && UsualCap(one) == name) return one;
    return Key::None;
}

Steering GetSteering() { return Steering(std::clamp(Settings::GetInt(SteeringSetting), 0, 2)); }
void SetSteering(Steering steering) {
    Settings::SetInt(SteeringSetting, Number(steering));
    OnChange();
}

void ResetKeys() {
    Changed().clear();
    Keep();
}

}  // namespace PlayerControls
