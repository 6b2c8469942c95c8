#include "online/clan/QV_ClanProfileScores.h"

#include "online/backend/OBClan.h"
#include "online/records/ScoreFields.h"

void QV_ClanProfileScores::CopyFrom(const OBClan& clan) {
    id = clan.id, name = clan.name;
    if (const std::string* value = clan.attributes.Find("tag")) tag = *value;
    if (const std::string* value = clan.attributes.Find("country")) country = *value;
    CopyScoreFields(clan.scores, *this);
}
