#include "player/AsyncProfileScores.h"

#include <cmath>

#include "config/GameVariables.h"
#include "engine/base/Text.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "online/records/ScoreCalls.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncSavedData.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/Team.h"
#include "player/items/ItemInventory.h"
#include "player/items/XpLevels.h"

using S = QV_AsyncMultiplayer;

AsyncProfileScores::AsyncProfileScores() {
    QV_AsyncSavedData::OnUpdatePlayerSavedDataSuccessEvent.Add(this, &AsyncProfileScores::SendSquad);
}

std::string AsyncProfileScores::GetProfileScoreVarForAvgRarity(eRarity rarity, bool isMale) {
    switch (rarity) {
        case eRarity::STAR_1:
            return isMale ? "x1" : "x16";
        case eRarity::STAR_2:
            return isMale ? "x2" : "x17";
        case eRarity::STAR_3:
            return isMale ? "x3" : "x18";
        case eRarity::STAR_4:
        case eRarity::HERO:
            return isMale ? "x4" : "x19";
        case eRarity::STAR_5:
        case eRarity::STAR_6:
        case eRarity::RISING_STAR:
            return isMale ? "x5" : "x20";
        default:
            return isMale ? "rp" : "x15";
    }
}

void AsyncProfileScores::SendSquad() {
    if (!S::IsInitialized() || !PlayerData::Instance) return;
    PlayerData& player = *PlayerData::Instance;
    TextMap scores{{"level", NumberText(player.m_XpLevels->GetCurrentXpLevel())},
                   {"xp", NumberText(player.m_XpLevels->m_CurrentTotalXp)},
                   {"x9", NumberText(player.m_PlayerInventory->m_ItemsInventory->GetIconicPoints())}};
    for (eRarity rarity : {eRarity::STAR_1, eRarity::STAR_2, eRarity::STAR_3, eRarity::STAR_4, eRarity::STAR_5})
        for (bool isMale : {true, false})
            scores[GetProfileScoreVarForAvgRarity(rarity, isMale)] =
                NumberText(player.GetAverageCharacterRating(rarity, isMale));
    // The score x6 is the player's strength in attack, and x7 in defence.
    Team& line = player.RivalDefenseTeam();
    const float attack = player.GetTotalTopCharacterRating(line.GetUnlockedSlotCount());
    const int defense = line.StrengthInDefense();
    scores["x6"] = NumberText(std::round(attack));
    scores["x7"] = defense > 0 ? NumberText(defense) : scores["x6"];
    const QV_ProfileScores& known = *S::Instance->player->profileScores;
    int fewest = GameVariables::Instance().PlayerData.MIN_TROPHIES;
    if (known.rank < fewest) scores["rank"] = NumberText(fewest);
    for (auto& [name, value] : TextMap(scores))
        if (known.Find(name) == ParseDouble(value)) scores.erase(name);
    if (!scores.empty()) SendProfileScores(scores);
}
