#include "screens/squad/PanelPopupTeamInfo.h"

#include <cmath>

#include "characters/CharacterDetails.h"
#include "characters/CharacterTypes.h"
#include "characters/PlayerInventory.h"
#include "engine/base/Text.h"
#include "progression/NightlyRepair.h"
#include "progression/RepairKits.h"
#include "screens/squad/RobotHead.h"
#include "ui/SquadLook.h"

LAYOUT_CLASS(PanelPopupTeamInfo);

void PanelPopupTeamInfo::ShowPopup(const Ptr<CharacterDetails>& details) {
    LoadCharacter(*details);
    NightlyRepair::OnRepaired.RemoveAll(this);
    NightlyRepair::OnRepaired.Add(this, [=, this] { LoadCharacter(*details); });
}

void PanelPopupTeamInfo::ShowPopup(eGameMode mode, const Ptr<CharacterDetails>& details, bool teamSelect) {
    auto judge = [=] { CharacterDetails::CalculatePlayerClassBonusStat_1v1({details}, nullptr); };  // without a rival
    judge();
    ShowPopup(details);
    PlayerInventory::OnBoostsChangedEvent.RemoveAll(this);
    PlayerInventory::OnBoostsChangedEvent.Add(this, [=, this] { judge(), LoadCharacter(*details); });
    SetActive(buttonSwap, teamSelect);
    SetActive(buttonHeal, !teamSelect && RepairKits::AreAllowed(mode));
    gridButtons->Reposition();
}

void PanelPopupTeamInfo::LoadCharacter(const CharacterDetails& details) {
    eRarity rarity = details.m_characterRarity;
    labelTitle->SetText(ToUpper(details.GetNameDisplay()));
    spriteFrame->SetSprite(SquadLook::GetCharacterFrame(rarity, true));
    spriteFrame->SetColor(SquadLook::GetCharacterFrameColor(rarity, false));
    spriteFrame->SetSheen(SquadLook::HasFrameSheen(rarity));
    textureCharacter->SetPicture(SquadLook::Portrait(details.GetCharacterTexture()));
    RobotHead::ShowStars(details, *gridStars, spriteStars, *spriteHero);
    if (rarity == eRarity::STAR_5 || rarity == eRarity::STAR_6)
        objCharacterOffset->transform.SetLocalPosition({0, -14, 0});
    if (rarity == eRarity::RISING_STAR) objCharacterOffset->transform.SetLocalPosition({0, -16, 0});
    labelRating->SetNumber(SquadLook::GetRating(details, details.m_CharRatingClassBonus));
    spriteClass->SetSprite(SquadLook::GetTypeSprite(details.m_characterColors));
    spriteClass->SizeToSprite();

    int full = int(std::ceil(details.m_HealthClassBonus));
    int current = details.HealthLeft(details.m_HealthClassBonus);
    if (barHealth) barHealth->SetValue(full > 0 ? float(current) / float(full) : 0);
    labelHealth->SetText(barHealth ? FormatText("{0} / {1}", current, full) : FormatText("{0}", full));
    labelPower->SetText(RobotHead::Power(details));
}
