#include "fight/match/FightForm.h"

#include "core/MatchTypes.h"

bool FightForm::GetFightSingle(eFightType type) {
    switch (type) {
        case eFightType::FIGHT_1v1:
        case eFightType::FIGHT_1v1_TITLE:
        case eFightType::FIGHT_1v1_MODIFIED:
        case eFightType::FIGHT_TITLE_MODIFIED:
        case eFightType::FIGHT_SURPRISE:
            return true;
        default:
            return false;
    }
}

bool FightForm::GetFightTag(eFightType type) {
    switch (type) {
        case eFightType::FIGHT_TAG:
        case eFightType::FIGHT_TAG_TITLE:
        case eFightType::FIGHT_HANDICAP:
        case eFightType::FIGHT_2v2_MIX_TAG:
            return true;
        default:
            return false;
    }
}

bool FightForm::GetFightTag3v3(eFightType type) {
    return type >= eFightType::FIGHT_3v3_TAG && type <= eFightType::FIGHT_2v3_HANDICAP;
}

int FightForm::OpponentsIn(eFightType type) { return GetFightTag3v3(type) ? 3 : GetFightTag(type) ? 2 : 1; }

float FightForm::GrowthIn(eFightType type, float growth) { return type == eFightType::FIGHT_SURPRISE ? 1 : growth; }

bool FightForm::GetFightTagMix(eFightType type) { return type == eFightType::FIGHT_2v2_MIX_TAG; }
bool FightForm::GetFightTitle(eFightType type) {
    switch (type) {
        case eFightType::FIGHT_1v1_TITLE:
        case eFightType::FIGHT_TAG_TITLE:
        case eFightType::FIGHT_TITLE_MODIFIED:
        case eFightType::FIGHT_3v3_TAG_TITLE:
            return true;
        default:
            return false;
    }
}

int FightForm::GetFightPlayers(eFightType type, int opponentCount) {
    if (type == eFightType::FIGHT_HANDICAP || type == eFightType::FIGHT_1v3_HANDICAP) return 1;
    return type == eFightType::FIGHT_2v3_HANDICAP ? 2 : opponentCount;
}
