#include "online/frontend/MachineSign.h"

#include "config/Localization.h"
#include "engine/render/Font.h"
#include "engine/widgets/UILabel.h"
#include "online/frontend/PlayerNames.h"
#include "online/frontend/RegexCheck.h"
#include "online/records/QV_User.h"
#include "ui/PopupManager.h"

std::string MachineSign::Letter() { return "[3DF0E5]" + Font::Icon("chip") + "[-]"; }

std::string MachineSign::Name(const std::string& name, bool isBot) {
    // The blank doesn't break, so the mark never stands alone on a line.
    return UILabel::Plain(name) + (isBot ? "\u00a0" + Letter() : "");
}

std::string MachineSign::Name(const QV_User& user) { return Name(PlayerNames::GetUserName(user), user.bIsBot); }
std::string MachineSign::NameOf(const std::string& userName, const std::string& heard) {
    return Name(PlayerNames::Of(userName, heard), IsOn(userName));
}
std::string MachineSign::InText(const std::string& userName, const std::string& heard) {
    return PlayerNames::Of(userName, heard) + (IsOn(userName) ? "\u00a0" + Font::Icon("chip") : "");
}
std::string MachineSign::InText(const QV_User& user) { return InText(user.userName, PlayerNames::GetUserName(user)); }

bool MachineSign::IsOn(std::string_view userName) { return RegexCheck::IsBotUserName(userName); }

void MachineSign::Explain(const std::string& name) {
    PopupManager::Ask("PanelPopupOk", "",
                      {.title = Localize("k_MACHINE_TITLE"),
                       .body = Localize("k_MACHINE_INFO", UILabel::Plain(name)),
                       .inFront = true});
}
