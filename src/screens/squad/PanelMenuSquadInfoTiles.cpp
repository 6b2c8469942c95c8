#include "screens/squad/PanelMenuSquadInfoTiles.h"

#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "engine/base/Text.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Wardrobe.h"
#include "robots/CharacterDetails.h"
#include "robots/RobotTexts.h"
#include "screens/items/ItemLook.h"
#include "screens/items/PanelPopupItemInfo.h"
#include "screens/squad/SquadLook.h"
#include "ui/events/PanelMenuSquadInfoEvents.h"

LAYOUT_CLASS(PanelMenuSquadInfoItemObject);

using Category = eItemCategory;

void PanelMenuSquadInfoItemObject::EnableItem(const CharacterDetails& details, const ItemInfo& info) {
    _info = info;
    LoadItem(details, PlayerData::Instance->m_PlayerInventory->Count(info), 1);
}

void PanelMenuSquadInfoItemObject::LoadItem(const CharacterDetails& details, int amount, int required) {
    Object().SetActive(true);
    spriteIcon->SetSprite(ItemLook::GetIcon(_info));
    spriteIcon->SetColor(ItemLook::GetIconColor(_info));
    spriteIconOverlay->SetSprite(ItemLook::GetIconOverlay(_info));
    labelName->SetText(ToUpper(ItemLook::GetTitle(_info)));
    labelTier->SetText(ToUpper(RobotTexts::GetRarityName(eRarity(_info.Subtype1))));
    bool limited = ShowLimit(details), valid = amount >= required;
    objActive->SetActive(limited);
    objInactive->SetActive(!limited);
    objValid->SetActive(valid);
    objInvalid->SetActive(!valid);
    labelAmount->SetText(FormatText("{0}{1}[-] / {2}", valid ? "[1EF348]" : "[FF3030]", amount, required));
}

// Says why the robot can't take this material. Returns false if the robot can take it.
bool PanelMenuSquadInfoItemObject::ShowLimit(const CharacterDetails& details) {
    bool overdrive = _info.Item == Category::OVERDRIVE_MATERIAL, asleep = !overdrive && details.m_OverDriveLevel == 0;
    bool isFull = overdrive ? details.RoomForCores() < 1 : details.Skill(_info.Item).IsFull();
    labelActive->SetText(asleep ? "[FF3030]" + Localize("k_NO_OVERDRIVE")
                                : "[1EF348]" + Localize("k_POP_ITEMUSE_OD_MAXED"));
    return asleep || isFull;
}

void PanelMenuSquadInfoItemObject::OnButton_Select() { PanelMenuSquadInfoEvents::OnItemSelectEvent(_info); }

LAYOUT_CLASS(PanelMenuSquadInfoOutfitObject);

void PanelMenuSquadInfoOutfitObject::EnableOutfit(const CharacterDetails& robot, eCharOutFitIDs outfit, bool locked,
                                                  bool active) {
    Object().SetActive(true);
    _id = outfit;
    labelName->SetText(Localize(Wardrobe::NameKey(outfit)));
    textureRobot->SetPicture(SquadLook::Portrait(robot.PictureIn(outfit)));
    textureRobot->SetColor(locked ? Color{0.5f, 0.5f, 0.5f, 1} : Color::White);
    SetActive(spriteActive, active);
    objSelected->SetActive(robot.m_eAppliedOutFit == outfit);
    objLocked->SetActive(locked);
}

LAYOUT_CLASS(PanelMenuSquadInfoRankObject);

void PanelMenuSquadInfoRankObject::EnableRank(const CharacterRankUp& rank, const CharacterDetails& character) {
    eRankUpMaterialTypes type = rank.MaterialFor(character.m_characterColors);
    int owned =
        PlayerData::Instance->m_PlayerInventory->Count({eItemCategory::CHAR_RANKUP_MATERIAL, rank.m_tier, type});
    bool valid = owned >= rank.m_quantity;
    _missing = rank.m_quantity - owned;
    _info = ItemInfo(eItemCategory::CHAR_RANKUP_MATERIAL, Number(rank.m_tier), Number(type), 0, Number(rank.m_tier));
    spriteIcon->SetSprite(ItemLook::GetIcon(_info));
    spriteIcon->SetColor(ItemLook::GetIconColor(_info));
    spriteIconOverlay->SetSprite(ItemLook::GetIconOverlay(_info));
    labelName->SetText(ToUpper(ItemLook::GetTitle(_info)));
    labelAmount->SetText(FormatText("{0}{1}[-] / {2}", valid ? "[1EF348]" : "[FF3030]", owned, rank.m_quantity));
    objValid->SetActive(valid);
    objInvalid->SetActive(!valid);
    Object().SetActive(true);
}

void PanelMenuSquadInfoRankObject::OnButton_Select() { PanelPopupItemInfo::Open(_info); }

void PanelMenuSquadInfoRankObject::Get() {
    if (!PanelPopupItemInfo::ShowInStore(_info, _missing)) OnButton_Select();
}
