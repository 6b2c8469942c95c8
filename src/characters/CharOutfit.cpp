#include "characters/CharOutfit.h"

#include "engine/base/Text.h"
#include "engine/resources/RecordAsset.h"

RECORD_ASSET(CharOutFitCollection)

CharOutfit::CharOutfit() : StoreItem(eItemCategory::CHAR_OUTFIT) {}

void CharOutfit::InitItem() { m_ItemKey = "char_outfit." + ToLower(NameOf(m_eOutFitID)); }
