#include "characters/CharOutfit.h"

#include "engine/base/Text.h"
#include "engine/resources/RecordAsset.h"

RECORD_ASSET(CharOutFitCollection)

CharOutfit::CharOutfit() : StoreItem(eItemCategory::CHAR_OUTFIT) {}

void CharOutfit::InitItem() { m_ItemKey = "char_outfit." + ToLower(NameOf(m_eOutFitID)); }

Ptr<CharOutfit> CharOutFitCollection::GetOutfit(eCharOutFitIDs id) const {
    for (const Ptr<CharOutfit>& outfit : m_CharOutFitCollection)
        if (outfit->m_eOutFitID == id) return outfit;
    return {};
}
