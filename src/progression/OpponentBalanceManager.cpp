#include "progression/OpponentBalanceManager.h"

#include "config/iCDNZuvioJSON.h"

namespace {

constexpr std::string_view Classes[] = {"Brawler", "Wildcard", "Technician", "Ironback", "SkyLeaper", "Dazzler"};

std::string FileOf(std::string name, int number, const char* kind) {
    int first = Number(eAICounterMatrix::AI_Class_Zaduzod);
    if (number >= first && number < Number(eAICounterMatrix::MAX))
        return fmt::format("ai_Class_{}_{}", Classes[std::size_t(number - first)], kind);
    if (name == "Test") return fmt::format("ai_Test{}", kind);
    if (name.starts_with("Perfect")) return fmt::format("ai_Perfect{}", kind);
    if (name.empty() || name == "MAX") name = "Normal_Easy";
    if (name.starts_with("AI_")) name = name.substr(3);
    std::size_t end = name.rfind('_');
    return fmt::format("ai_{}_{}{}", name.substr(0, end), kind, name.substr(end + 1));
}

}  // namespace

std::string OpponentBalanceInfo::getMatrixName(eAICounterMatrix matrix) {
    return FileOf(std::string(NameOf(matrix)), Number(matrix), "Counter");
}
std::string OpponentBalanceInfo::getMatrixName(eAIDecisionMatrix matrix) {
    return FileOf(std::string(NameOf(matrix)), Number(matrix), "Decision");
}

void OpponentBalanceManager::Initialize() {
    iCDNZuvioJSON::ReadInto("AI_Configs/Behaviour_Info/OpponentBalanceInfo.txt", *this);
}

const OpponentBalanceInfo* OpponentBalanceManager::GetBalanceInfo(eAiBalanceInfo key) const {
    auto found = std::ranges::find(m_OppBalInfoList, key, &OpponentBalanceInfo::m_key);
    return found == m_OppBalInfoList.end() ? nullptr : &*found;
}
