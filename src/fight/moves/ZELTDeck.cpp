#include "fight/moves/ZELTDeck.h"

#include <algorithm>

#include "core/CharacterTypes.h"
#include "engine/resources/RecordAsset.h"

RECORD_ASSET(ZELTDeck)

const ZELTDeckObject* ZELTDeckObjectCollection::Find(CharacterState action) const {
    auto found = std::ranges::find(m_playerDeckList, action,
                                   [](const ZELTDeckObject& move) { return move.m_StateInfo.m_State; });
    return found == m_playerDeckList.end() ? nullptr : &*found;
}
