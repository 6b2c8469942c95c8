#include "screens/squad/PanelPopupSynergy.h"

#include "config/Localization.h"
#include "core/GameTypes.h"
#include "core/ShowTypes.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "fight/match/FightNames.h"
#include "player/PlayerData.h"
#include "progression/MapPosition.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "robots/RobotTexts.h"
#include "robots/SynergyCollection.h"
#include "screens/squad/SquadLook.h"
#include "ui/events/PanelTooltipEvents.h"

LAYOUT_CLASS(PanelPopupSynergy);
LAYOUT_CLASS(PanelPopupSynergyObject);
LAYOUT_CLASS(PanelPopupSynergyTeamObject);
LAYOUT_CLASS(PanelPopupSynergyCharacterObject);

static float ScaleOf(const CharacterDetails& robot) {
    return CharacterDetails::getRarityLerpSynergyValue(robot.m_characterRarity);
}

void PanelPopupSynergyCharacterObject::EnableCharacter(eCharacterNames id, bool active) {
    const auto& catalogue = CharMasterCollection::Instance();
    auto robot = PlayerData::Instance->GetOwnedCharOfHighestRarityForSynergy(id);
    spriteLocked->SetActive(!robot);
    if (!robot) robot = catalogue.GetCharacterOfLowestRarityForSynergy(id, true);
    bool known = bool(robot);
    if (!known && !catalogue.GetCharacterOfLowestRarityForSynergy(id, false)) return DisableCharacter();
    _id = known ? id : eCharacterNames::None;
    Object().SetActive(true);
    labelName->SetText(known ? ToUpper(robot->GetNameDisplay()) : "");
    textureCharacter->SetPicture(
        SquadLook::Portrait(known ? robot->GetCharacterTexture() : CharacterDetails::GetDisabledCharacterTexture()));
    textureCharacter->SetColor(active ? Color::White : Color{0.25f, 0.25f, 0.25f, 1});
    if (!known) return;
    spriteFrame->SetSprite(SquadLook::GetCharacterFrame(robot->m_characterRarity, false));
    spriteFrame->SetColor(SquadLook::GetCharacterFrameColor(robot->m_characterRarity, !active));
}

void PanelPopupSynergyCharacterObject::DisableCharacter() {
    _id = eCharacterNames::None;
    Object().SetActive(false);
}

void PanelPopupSynergyCharacterObject::OnButton_Select() {
    auto robot = CharMasterCollection::Instance().GetCharacterOfLowestRarity(_id, false, true);
    if (robot) PanelTooltipEvents::AttemptShowTooltip(&Object(), 1, robot->GetNameDisplay(), 128, 304, 0.5f, 2);
}

void PanelPopupSynergyObject::EnableSynergy(const SynergyConfig& synergy, const CharacterDetails& details,
                                            const Team* team, eGameMode mode) {
    const SynergyData& data = *synergy.m_SynergyData;
    _count = team ? HelpersOf(details, synergy, *team, mode) : 0, _id = synergy.m_eSynergyID;
    bool lit = LoadCharacters(synergy.m_Requirements.m_eEnablingCharName, team,
                              !SynergyCollection::IsThisCharacterClassSpecificSynergy(_id));
    labelTitle->SetAlpha(lit ? 1 : 0.5f);
    labelDescription->SetAlpha(lit ? 1 : 0.5f);
    labelTitle->SetText(RobotTexts::GetSynergyName(_id));
    labelDescription->SetText(
        Description(data, StatRange{data.m_fStatBoost, data.m_fStatBoostMax}.At(ScaleOf(details))));
}

std::string PanelPopupSynergyObject::Description(const SynergyData& data, float value) {
    std::string scope = !data.m_eAffectedCharacters.empty() ? Localize("k_SYNERGY_SPECIFIC")
                        : data.m_eReqClassType != eCharacterColors::TRANSPERENT
                            ? RobotTexts::GetClassName(data.m_eReqClassType)
                        : data.m_eReqShowType == eShowType::NONE ? Localize("k_SYNERGY_ALL")
                                                                 : RobotTexts::GetShowTypeName(data.m_eReqShowType);
    std::string text = FormatText(RobotTexts::GetSynergyDesc(data.m_eStatType), scope, FormatText("{0:0.#}", value));
    if (data.m_eReqGameMode != eGameMode::NONE)
        text = fmt::format("[FF6100]{}:[-] {}", FightNames::GetModeName(data.m_eReqGameMode), text);
    std::vector<std::string> names;
    for (eCharacterNames id : data.m_eAffectedCharacters)
        if (auto robot = CharMasterCollection::Instance().GetCharacterByCharacterName(id))
            names.push_back("[00FF00]" + robot->GetNameDisplay() + "[-]");
    if (!names.empty()) text += " " + Localize("k_SYNERGY_SPECIFIC_CHAR") + " " + Join(names, ", ") + ".";
    return text;
}

// Shows the portraits of the robots `ids`. Those in the team are bright; without a team, all are. Returns false if none
// of them is in the team.
bool PanelPopupSynergyObject::LoadCharacters(const std::vector<eCharacterNames>& ids, const Team* team,
                                             bool useActualChar) {
    bool any = !team;
    for (eCharacterNames id : ids) {
        if (!IsDefined(id) || id == eCharacterNames::None) continue;
        bool present = !team || std::ranges::any_of(*team, [&](auto& robot) {
            return robot && (useActualChar ? robot->m_IsActualChar : robot->m_eNames) == id;
        });
        Layout::Make<PanelPopupSynergyCharacterObject>(*gridCharacters).EnableCharacter(id, present);
        any = any || present;
    }
    gridCharacters->Reposition();
    return any;
}

void PanelPopupSynergyTeamObject::EnableSynergy() {
    std::string name = "[00FFFF]" + RobotTexts::GetSynergyName(_id) + "[-]";
    labelTitle->SetText(_count > 1 ? fmt::format("{} x{}", name, _count) : name);
    auto data = SynergyCollection::Instance().GetSynergy(_id, false);
    labelDescription->SetText(data ? FormatText(RobotTexts::GetSynergyDescShort(data->m_eStatType),
                                                "[00FF00]" + FormatText("{0:0.#}", _value) + "[-]")
                                   : "N/A");
}

void PanelPopupSynergy::ShowPopup(const Ptr<CharacterDetails>& details) { ShowPopup(eGameMode::MAX, details, nullptr); }

void PanelPopupSynergy::ShowPopup(eGameMode mode, const Ptr<CharacterDetails>& details, const Team* team) {
    if (!details) return ClosePopup(true);
    bool showsTeam =
        // Synergies don't count in sponsored versus events.
        team && !(mode == eGameMode::PVP_EVENT && MapPosition::Current().isSponsored);
    objTeam->SetActive(showsTeam);
    if (showsTeam) LoadTeamSynergies(mode, *details, *team);
    LoadSynergies(mode, *details, team);
    objTeam->Get<UITable>()->Reposition();  // arranged before the table around it, which needs its size
    tableContent->Reposition();
    scrollView->ResetPosition();
}

PanelPopupSynergyTeamObject* PanelPopupSynergy::GetTeamObject(eSynergyID id) {
    for (auto& row : teamObjects)
        if (row->ID() == id) return row.Get();
    auto& row = Layout::Make<PanelPopupSynergyTeamObject>(*gridTeamSynergy);
    row.InitSynergy(id);
    teamObjects.push_back(&row);
    return &row;
}

void PanelPopupSynergy::LoadTeamSynergies(eGameMode mode, const CharacterDetails& details, const Team& team) {
    float scale = ScaleOf(details), rating = 0;
    for (auto& mate : team) {
        if (!mate) continue;
        for (const SynergyConfig& synergy : mate->m_SynergyList) {
            const int helpers = HelpersOf(*mate, synergy, team, mode);
            if (helpers < 1 || !synergy.Valid(details)) continue;
            const SynergyData& data = *synergy.m_SynergyData;
            float count = float(helpers);
            rating += StatRange{data.m_fRatingBoost, data.m_fRatingBoostMax}.At(scale) * count;
            if (auto* row = GetTeamObject(synergy.m_eSynergyID))
                row->Add(helpers, StatRange{data.m_fStatBoost, data.m_fStatBoostMax}.At(scale) * count);
        }
    }
    labelTeamRatingBoost->SetText(
        Localize("k_POP_SYNERGY_TEAM_RATING", FormatText("{0:0.#}", std::nearbyint(rating * 10) / 10)));
    SetActive(labelTeamRatingBoost, !teamObjects.empty()), SetActive(labelTeamNone, teamObjects.empty());
    for (auto& row : teamObjects) row->EnableSynergy();
    gridTeamSynergy->Reposition();
}

void PanelPopupSynergy::LoadSynergies(eGameMode mode, const CharacterDetails& details, const Team* team) {
    labelSynergyTitle->SetText(ToUpper(details.GetNameDisplay()) + " " + Localize("k_SYNERGIES_LABEL"));
    for (const SynergyConfig& synergy : details.m_SynergyList) {
        if (!synergy.Valid(mode)) continue;
        Layout::Make<PanelPopupSynergyObject>(*gridSynergy).EnableSynergy(synergy, details, team, mode);
    }
    gridSynergy->before = [](SceneObject* a, SceneObject* b) {
        auto rank = [](SceneObject* object) {
            auto* row = object->Get<PanelPopupSynergyObject>();
            return std::pair(row->Active(), SynergyCollection::GetSynergyOrder(row->ID()));
        };
        return rank(a) > rank(b);
    };
    SetActive(labelSynergyEmpty, gridSynergy->Object().ChildCount() == 0);
    gridSynergy->Reposition();
}
