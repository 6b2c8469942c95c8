#include "hub/Permission.h"

#include "config/Localization.h"
#include "engine/resources/Settings.h"
#include "ui/PopupManager.h"

namespace Permission {
namespace {

std::string KeyOf(Kind kind) { return "Permission." + std::string(NameOf(kind)); }

}  // namespace

bool IsGranted(Kind kind) { return Settings::GetBool(KeyOf(kind)); }
bool WasAsked(Kind kind) { return Settings::Has(KeyOf(kind)); }
void Set(Kind kind, bool granted) { Settings::SetBool(KeyOf(kind), granted); }

void Ask(Kind kind, Callback<bool> answer) {
    if (WasAsked(kind)) return answer(IsGranted(kind));
    std::string key = "k_PERMISSION_" + ToUpper(NameOf(kind));
    PopupManager::Ask(
        "PanelPopupYesNo", KeyOf(kind),
        {.title = Localize(key + "_TITLE"), .body = Localize(key), .tellsBackKey = true, .enterSaysYes = true},
        [kind, answer](const std::string&, PopupButtonClick button, PopUpBase* popup) {
            Set(kind, button == PopupButtonClick::RightButtonClick);
            PopupManager::Instance->DeactivatePopup(popup);
            if (answer) answer(IsGranted(kind));
        });
}

}  // namespace Permission
