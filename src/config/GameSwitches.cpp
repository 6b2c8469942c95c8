#include "config/GameSwitches.h"

#include "config/PluginsManager.h"
#include "engine/base/Text.h"

const GameSwitches& GameSwitches::Now() {
    static const GameSwitches withoutGame;
    return switches_ ? *switches_ : withoutGame;
}

std::string GameSwitches::Text(const char* variable) { return PluginsManager::GetVariableValue(variable); }
bool GameSwitches::Flag(const char* variable, bool otherwise) {
    std::string text = Text(variable);
    return text.empty() ? otherwise : text == "1";
}
bool GameSwitches::IsOne(const char* variable, int otherwise) { return Number(variable, otherwise) == 1; }
bool GameSwitches::IsTrue(const char* variable) {
    std::string text = Text(variable);
    return text == "1" || engine::EqualsIgnoreCase(text, "true");
}
bool GameSwitches::IsFalse(const char* variable) { return engine::EqualsIgnoreCase(Trim(Text(variable)), "false"); }
int GameSwitches::Number(const char* variable, int otherwise) { return ParseInt(Text(variable), otherwise); }
std::int64_t GameSwitches::Long(const char* variable, std::int64_t otherwise) {
    return ParseLong(Text(variable), otherwise);
}
float GameSwitches::Decimal(const char* variable, float otherwise) { return ParseFloat(Text(variable), otherwise); }
