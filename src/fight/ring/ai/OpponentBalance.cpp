#include "fight/ring/ai/OpponentBalance.h"

#include <fmt/format.h>

#include <algorithm>

#include "config/iCDNZuvioJSON.h"

std::string OpponentBalanceInfo::getMatrixName(eAICounterMatrix matrix, const char* kind) {
    constexpr const char* names[] = {"ai_Normal_{}Easy",
                                     "ai_Normal_{}Hard",
                                     "ai_Aggro_{}Easy",
                                     "ai_Aggro_{}Hard",
                                     "ai_Defensive_{}Easy",
                                     "ai_Defensive_{}Hard",
                                     "ai_Wild_{}Easy",
                                     "ai_Wild_{}Hard",
                                     "ai_Perfect{}",
                                     "ai_Perfect{}",
                                     "ai_Test{}",
                                     "ai_FTUE_{}Easy",
                                     "ai_FTUE_{}Hard",
                                     "ai_FTUE_2_{}Easy",
                                     "ai_FTUE_2_{}Hard",
                                     "ai_Class_Brawler_{}",
                                     "ai_Class_Wildcard_{}",
                                     "ai_Class_Technician_{}",
                                     "ai_Class_Ironback_{}",
                                     "ai_Class_SkyLeaper_{}",
                                     "ai_Class_Dazzler_{}"};
    bool isKnown = std::size_t(matrix) < std::size(names);
    return fmt::format(fmt::runtime(names[isKnown ? std::size_t(matrix) : 0]), kind);
}

OpponentBalanceInfo OpponentBalanceManager::GetBalanceInfo(eAiBalanceInfo key) {
    OpponentBalanceManager all;
    iCDNZuvioJSON::ReadInto("AI_Configs/Behaviour_Info/OpponentBalanceInfo.txt", all,
                            "04_AI_Configs/Behaviour_Info/OpponentBalanceInfo");
    for (eAiBalanceInfo one : {key, eAiBalanceInfo::B1_Normal})
        if (auto found = std::ranges::find(all.m_OppBalInfoList, one, &OpponentBalanceInfo::m_key);
            found != all.m_OppBalInfoList.end())
            return *found;
    return {};
}
