#include "screens/squad/RobotOrder.h"

#include <algorithm>

#include "robots/CharacterDetails.h"

bool RobotOrder::Passes(const FilterChoices& filters, const CharacterDetails& robot) {
    auto listed = [&](eFilterType type, int value) {
        const std::vector<int>* chosen = filters.Find(type);
        return !chosen || std::ranges::count(*chosen, value) > 0;
    };
    return listed(eFilterType::CLASS, Number(robot.m_characterColors)) &&
           listed(eFilterType::TIER, Number(robot.m_characterRarity)) &&
           listed(eFilterType::TYPE, Number(robot.m_ShowType)) && listed(eFilterType::GENDER, robot.m_IsMale ? 0 : 1);
}

static float ValueOf(eFilterSort key, const CharacterDetails& robot) {
    switch (key) {
        case eFilterSort::LEVEL:
            return float(robot.m_currentLevel);
        case eFilterSort::RANK:
            return float(robot.m_currentRank);
        case eFilterSort::RATING:
            return robot.m_CharRating;
        case eFilterSort::TIER:
            return float(Number(robot.m_characterRarity));
        default:
            return 0;
    }
}

bool RobotOrder::IsBefore(const FilterSorts& sorts, const CharacterDetails& a, const CharacterDetails& b) {
    eFilterSort key = eFilterSort::RATING;
    int direction = 1;
    for (auto& [sort, info] : sorts)
        if (info.Active) {
            key = sort, direction = info.Direction;
            break;
        }
    float first = ValueOf(key, a), second = ValueOf(key, b);
    if (first == second) return a.m_CharRating > b.m_CharRating;
    return direction < 0 ? first < second : first > second;
}
