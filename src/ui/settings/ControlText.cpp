#include "ui/settings/ControlText.h"

#include "config/Localization.h"
#include "engine/input/Input.h"
#include "ui/settings/PlayerControls.h"

static std::string WithChosenKeys(std::string text, bool isOfPad) {
    for (std::size_t from = 0; (from = text.find('{', from)) != std::string::npos; ++from) {
        std::size_t to = text.find('}', from);
        if (to == std::string::npos) break;
        const bool isOfMenu = text[from + 1] == '=';
        const std::size_t name = from + (isOfMenu ? 2 : 1);
        const Key usual = PlayerControls::OnCap(text.substr(name, to - name), isOfPad);
        const Key key = isOfMenu ? usual : PlayerControls::Chosen(usual);
        if (usual != Key::None) text.replace(from, to - from + 1, PlayerControls::NameOnCap(key));
    }
    return text;
}

std::string ControlText(const std::string& key) {
    if (Input::UsesPad() && Localization::Has(key + "_PAD")) return WithChosenKeys(Localize(key + "_PAD"), true);
    bool keys = !Input::HasTouch() && Localization::Has(key + "_KEYS");
    return keys ? WithChosenKeys(Localize(key + "_KEYS"), false) : Localize(key);
}
