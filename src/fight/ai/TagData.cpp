#include "fight/ai/TagData.h"

#include "core/CharacterTypes.h"
#include "engine/base/Text.h"
#include "fight/FightNumbers.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/tag/ZELTTagPlayer.h"

bool TagData::ReadParameters(const std::vector<std::string>& tagging_params) {
    bool found = false;
    for (const std::string& line : tagging_params) {
        if (line.starts_with('#')) continue;
        auto fields = Split(Trim(line), ',');
        if (fields.size() < 5 || fields[0] != NameOf(typeInitial)) continue;
        tagOutFac_1 = ConvertToFloat(fields[1]);
        tagOutFac_2 = ConvertToFloat(fields[2]);
        tagInNormalFac = ConvertToFloat(fields[3]);
        tagInForcedFac = ConvertToFloat(fields[4]);
        found = true;
    }
    return found;
}

void TagData::TagIn() {
    bIsPlaying = true;
    bNeedsToTagIn = bNeedsToTagOut = false;
    tagInHealth = player->HealthMgr()->m_CurrentHealth;
    tagInSPP = player->BattleGague()->m_fBattleGaugePoints;
    bSpecialPending = player->BattleGague()->IsInSpecial();
    SetTagInCount(tagInCount + 1);
}

void TagData::TagOut() {
    bIsPlaying = bNeedsToTagIn = bNeedsToTagOut = bSpecialPending = false;
    ++tagOutCount;
}

void TagData::SetTagInCount(int count) {
    tagInCount = count;
    SetMode(count < 2 ? AI_TagMode::TAG_1 : count == 2 ? AI_TagMode::TAG_2 : AI_TagMode::TAG_3);
}

void TagData::SetMode(AI_TagMode toMode) {
    if (toMode == AI_TagMode::NONE || !IsDefined(toMode)) return;
    mode = toMode;
    type = mode == AI_TagMode::TAG_1 ? typeInitial : mode == AI_TagMode::TAG_2 ? typeAfter : AI_Type::NIGHT_WATCHMAN;
}

void TagData::Reset() {
    bIsPlaying = bNeedsToTagIn = bNeedsToTagOut = bSpecialPending = false;
    tagInCount = tagOutCount = 0;
    tagOutFac_1 = tagOutFac_2 = tagInNormalFac = tagInForcedFac = tagInHealth = tagInSPP = 0;
}

void TagData::Update(const TagData& playingData) {
    const ZELTHealthManager& health = *player->HealthMgr();
    eSP_LEVEL special = player->BattleGague()->mCurrentSplevel;
    float current = health.m_CurrentHealth, full = health.m_FullHealth;
    switch (type) {
        case AI_Type::TANK:
            if (bIsPlaying) bNeedsToTagOut |= current <= full * tagOutFac_1;
            else if (special == eSP_LEVEL::LEVEL_3) bNeedsToTagIn = true;
            else if (special >= eSP_LEVEL::LEVEL_2) {
                const ZELTHealthManager& onFloor = *playingData.player->HealthMgr();
                bNeedsToTagIn |= onFloor.m_CurrentHealth <= onFloor.m_FullHealth * tagInForcedFac;
            }
            break;
        case AI_Type::DPS:
            if (bIsPlaying)
                bNeedsToTagOut |=
                    current <= full * tagOutFac_2 || (special >= eSP_LEVEL::LEVEL_2 && current <= full * tagOutFac_1);
            else bNeedsToTagIn |= special >= eSP_LEVEL::LEVEL_2;
            break;
        case AI_Type::NIGHT_WATCHMAN:
            bNeedsToTagOut |= bIsPlaying && health.WillDie();
            break;
        case AI_Type::NORMAL:
            bNeedsToTagOut |= bIsPlaying && current <= tagInHealth * tagOutFac_1;
            break;
        case AI_Type::NONE:
            break;
    }
}
