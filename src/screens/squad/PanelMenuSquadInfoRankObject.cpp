#include "screens/squad/PanelMenuSquadInfoRankObject.h"

#include "characters/CharacterDetails.h"
#include "characters/PlayerInventory.h"
#include "economy/ItemCategory.h"
#include "engine/base/Text.h"
#include "save/PlayerData.h"
#include "screens/items/ItemLook.h"
#include "screens/items/PanelPopupItemInfo.h"

LAYOUT_CLASS(PanelMenuSquadInfoRankObject);

void PanelMenuSquadInfoRankObject::EnableRank(const CharacterRankUp& rank, const CharacterDetails& character) {
    eRankUpMaterialTypes type = rank.MaterialFor(character.m_characterColors);
    int owned =
        PlayerData::Instance->m_PlayerInventory->Count({eItemCategory::CHAR_RANKUP_MATERIAL, rank.m_tier, type});
    bool valid = owned >= rank.m_quantity;
    _info = ItemInfo(eItemCategory::CHAR_RANKUP_MATERIAL, Number(rank.m_tier), Number(type), 0, Number(rank.m_tier));
    spriteIcon->SetSprite(ItemLook::GetIcon(_info));
    spriteIcon->SetColor(ItemLook::GetIconColor(_info));
    spriteIconOverlay->SetSprite(ItemLook::GetIconOverlay(_info));
    labelName->SetText(ToUpper(ItemLook::GetTitle(_info)));
    labelAmount->SetText(fmt::format("{}{}[-] / {}", valid ? "[1EF348]" : "[FF3030]", owned, rank.m_quantity));
    objValid->SetActive(valid);
    objInvalid->SetActive(!valid);
    Object().SetActive(true);
}

void PanelMenuSquadInfoRankObject::OnButton_Select() { PanelPopupItemInfo::Open(_info); }
