#pragma once
#include <string>
#include <string_view>

class QV_User;

// A mark behind the names of bots, so that nobody takes them for people.
namespace MachineSign {

std::string Letter();
std::string Name(const std::string& name, bool isBot);
std::string Name(const QV_User& user);
// The user's present name, with the mark for a bot. `heard` is used if the name isn't known.
std::string NameOf(const std::string& userName, const std::string& heard);
// A user's present name for a text that labels show as it stands, such as a mail. Bots have the mark.
std::string InText(const std::string& userName, const std::string& heard);
std::string InText(const QV_User& user);
// Judges by the user name alone. People can't have names like "Bot_07".
bool IsOn(std::string_view userName);
void Explain(const std::string& name);

}  // namespace MachineSign
