#include "alliance/AllianceManager.h"

#include "app/GameManager.h"
#include "engine/base/Text.h"

bool AllianceManager::IsMultipleConnectionDetected = false;
std::string AllianceManager::AllianceChatNotify = "false";

bool AllianceManager::HasViewedAlliance() {
    return GameManager::Instance && (";" + GameManager::Instance->ModesUnlocked + ";").find(";8;") != std::string::npos;
}

std::string AllianceManager::GetLockedProfileUsername(std::string_view errorMsg) {
    constexpr std::string_view before = "'username'='";
    std::size_t at = errorMsg.find(before), end = errorMsg.rfind('\'');
    if (at == errorMsg.npos || end < at + before.size()) return {};
    return std::string(Trim(errorMsg.substr(at + before.size(), end - at - before.size())));
}
