#include "screens/squad/PanelPopupTeamInfo.h"

#include <cmath>

#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "core/GameTypes.h"
#include "engine/base/Text.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/TeamSystem.h"
#include "progression/NightlyRepair.h"
#include "progression/RepairKits.h"
#include "robots/CharacterDetails.h"
#include "screens/squad/RobotHead.h"
#include "screens/squad/SquadLook.h"

LAYOUT_CLASS(PanelPopupTeamInfo);

void PanelPopupTeamInfo::ShowPopup(const Ptr<CharacterDetails>& details, const RobotStats& inTeam,
                                   const RobotStats& now) {
    LoadCharacter(*details, inTeam, now);
}

void PanelPopupTeamInfo::ShowPopup(eGameMode mode, const Ptr<CharacterDetails>& details, bool teamSelect) {
    auto load = [=, this] {
        const RobotStats stats = PlayerData::Instance->m_teamSystem->StatsIn(mode, *details);
        LoadCharacter(*details, stats, stats);
    };
    load();
    for (auto* event : {&PlayerInventory::OnBoostsChangedEvent, &NightlyRepair::OnRepaired}) {
        event->RemoveAll(this);
        event->Add(this, load);
    }
    SetActive(buttonSwap, teamSelect);
    SetActive(buttonHeal, !teamSelect && RepairKits::AreAllowed(mode));
    gridButtons->Reposition();
}

void PanelPopupTeamInfo::LoadCharacter(const CharacterDetails& details, const RobotStats& inTeam,
                                       const RobotStats& now) {
    eRarity rarity = details.m_characterRarity;
    labelTitle->SetText(ToUpper(details.GetNameDisplay()));
    spriteFrame->SetSprite(SquadLook::GetCharacterFrame(rarity, true));
    spriteFrame->SetColor(SquadLook::GetCharacterFrameColor(rarity, false));
    spriteFrame->SetSheen(SquadLook::HasFrameSheen(rarity));
    textureCharacter->SetPicture(SquadLook::Portrait(details.GetCharacterTexture()));
    RobotHead::ShowStars(details, *gridStars, spriteStars, *spriteHero);
    labelRating->SetNumber(SquadLook::GetRating(details, now.rating));
    spriteClass->SetSprite(SquadLook::GetTypeSprite(details.m_characterColors));
    spriteClass->SizeToSprite();

    // Whether the robot's health in the current game mode differs from its health elsewhere.
    const bool isHurtApart = details.HealthFactor() != details.HealthFactor(eGameMode::NONE);
    if (labelHealthOf) labelHealthOf->SetText(Localize(barHealth && isHurtApart ? "k_UI_HEALTH_HERE" : "k_UI_HEALTH"));
    int full = int(std::ceil(now.health));
    int current = details.HealthFactor() < 1 ? details.HealthLeft(now.health) : full;
    if (barHealth) barHealth->SetValue(full > 0 ? float(current) / float(full) : 0);
    labelHealth->SetText(barHealth ? FormatText("{0} / {1}", current, full) : FormatText("{0}", full));
    labelPower->SetText(RobotHead::Power(inTeam, now));
}
