#include "fight/ControlText.h"

#include "config/Localization.h"
#include "engine/input/Input.h"

std::string ControlText(const std::string& key) {
    if (Input::UsesPad() && Localization::Has(key + "_PAD")) return Localize(key + "_PAD");
    bool keys = !Input::HasTouch() && Localization::Has(key + "_KEYS");
    return Localize(keys ? key + "_KEYS" : key);
}
