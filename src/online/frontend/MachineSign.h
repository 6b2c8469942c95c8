#pragma once
#include <string>
#include <string_view>

class QV_User;

// The sign of the players whom the game itself plays. It stands behind their names wherever a label shows them, so that
// nobody takes them for people. Only the service's record says who they are.
namespace MachineSign {

std::string Letter();                                   // for any label
std::string Name(const std::string& name, bool isBot);  // as labels show it
std::string Name(const QV_User& user);
std::string NameOf(const std::string& userName, const std::string& heard);  // as he is called now: PlayerNames::Of
// In a text that labels show as it stands, such as a mail.
std::string InText(const std::string& userName, const std::string& heard);
std::string InText(const QV_User& user);
bool IsOn(std::string_view userName);   // for who is known by that name only: people can't have names like "Bot_07"
void Explain(const std::string& name);  // a popup: what it means for this one

}  // namespace MachineSign
