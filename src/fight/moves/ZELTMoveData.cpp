#include "fight/moves/ZELTMoveData.h"

#include <algorithm>

#include "config/Localization.h"
#include "config/iCDNZuvioJSON.h"

std::string ZELTMoveData::GetLocalizedMoveName(eZELTMoveNameLocalizationAlt m_eLocalizationAltName) const {
    std::string key = "k_" + std::string(NameOf(moveName));
    if (m_eLocalizationAltName != eZELTMoveNameLocalizationAlt::None)
        key += "_" + std::string(NameOf(m_eLocalizationAltName));
    return Localize(key);
}

void ZELTMoveDataCollection::Load() { iCDNZuvioJSON::ReadInto("MoveDataCollection/MoveDataCollection.json", *this); }
const ZELTMoveData* ZELTMoveDataCollection::GetMoveDataByName(eZELTMoveName moveName) const {
    auto found = std::ranges::find(m_MoveDataList, moveName, &ZELTMoveData::moveName);
    return found == m_MoveDataList.end() ? nullptr : &*found;
}
