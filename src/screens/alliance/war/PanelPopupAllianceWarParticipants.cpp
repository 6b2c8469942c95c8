#include "screens/alliance/war/PanelPopupAllianceWarParticipants.h"

#include "alliance/war/AllianceWarManager.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "robots/CharacterDetails.h"
#include "screens/alliance/AllianceActions.h"
#include "screens/alliance/MemberName.h"
#include "screens/home/PanelPopupPlayerProfile.h"
#include "screens/squad/SquadLook.h"
#include "ui/PopupManager.h"
#include "ui/TileList.h"

LAYOUT_CLASS(PanelPopupAllianceWarParticipantObject);
LAYOUT_CLASS(PanelPopupAllianceWarParticipants);

// A member's defenders or, without any, the attackers.
static std::vector<CharacterDataSummary> RobotsOf(const ActiveMemberInfo* member) {
    if (!member) return {};
    auto& guards = member->m_ListOfDefendingCharacters;
    return guards.empty() ? member->m_ListOfAttackingCharaters
                          : std::vector<CharacterDataSummary>(guards.begin(), guards.end());
}

void PanelPopupAllianceWarParticipantObject::EnableParticipant(const std::string& userName, int points, int places,
                                                               const ActiveMemberInfo* member) {
    _userName = userName;
    bool isPlayer = userName == QV_AsyncMultiplayer::userName;
    spriteItemsBkg->SetSprite(isPlayer ? "ButtonBlue" : "ButtonMetalBlack");
    labelPlayerName->SetText(MemberName(userName));
    bool mayStill = !AllianceWarManager::Instance->IsBattleOver();
    std::string done = places > 0 ? Localize("k_WAR_PLACES_TAKEN", places)
                                  : Localize(mayStill ? "k_WAR_PLACES_NONE" : "k_WAR_PLACES_NONE_LEFT");
    bool hasRepaired = member && member->KitsUsed > 0;
    labelPlayerStats->SetText(hasRepaired ? done + " · " + Localize("k_WAR_KITS_USED", member->KitsUsed) : done);
    labelPoints->SetNumber(points);
    std::vector<CharacterDataSummary> robots = RobotsOf(member);
    for (std::size_t i = 0; i < texturesCharacter.size(); ++i) {
        auto robot = i < robots.size() ? WarMapData::Known(robots[i]) : nullptr;
        SetActive(spritesCharacterFrame[i], bool(robot));
        if (!robot) continue;
        spritesCharacterFrame[i]->SetSprite(SquadLook::GetCharacterFrame(robot->m_characterRarity, false));
        texturesCharacter[i]->SetPicture(SquadLook::Portrait(robot->PictureIn(robots[i].m_eOutFit)));
    }
}

void PanelPopupAllianceWarParticipantObject::OnButton_Profile() {
    if (_userName == QV_AsyncMultiplayer::userName) PanelPopupPlayerProfile::Open();
    else PanelPopupPlayerProfile::Open(_userName);
}

void PanelPopupAllianceWarParticipants::Open() {
    auto& popup = PopupManager::Open<PanelPopupAllianceWarParticipants>();
    popup.ShowPopup();
}

void PanelPopupAllianceWarParticipants::ShowPopup() {
    AllianceWarManager::OnRefreshMemsInfoEvent.Add(this, &PanelPopupAllianceWarParticipants::ShowMembers);
    ShowMembers();
    AllianceActions::CloseWithAlliance(*this);
}

static const char* WhyNobody(const AllianceWarManager& war) {
    if (war.Rival() && !war.IsBattleOver()) return "k_WAR_MEMBERS_NONE";
    const bool isAwaited =
        war.CanParticipate() || (war.IsEnlisted() && war.WarStatus() == eAllianceWarStates::MATCHMAKING);
    return isAwaited ? "k_WAR_MEMBERS_EARLY" : "k_WAR_MEMBERS_OUT";
}

void PanelPopupAllianceWarParticipants::ShowMembers() {
    const AllianceWarManager& war = *AllianceWarManager::Instance;
    labelTitle->SetKey(war.IsBattleOver() ? "k_WAR_DO_WON" : "k_WAR_MEMBERS");
    auto members = war.MemberScores();
    bool isFirst = participantObjects.empty();
    ShowTiles(participantObjects, *gridInfo, members.size(), [&](auto& row, std::size_t i) {
        auto& member = members[i];
        row.EnableParticipant(member.userName, member.points, member.places, war.GetActiveMemberInfo(member.userName));
    });
    int more = war.Rival() ? war.DefenderPoints() : 0;
    labelDefenders->SetText(more > 0 ? Localize("k_WAR_DEFENDER_POINTS", more) : "");
    SetActive(labelEmpty, members.empty());
    labelEmpty->SetKey(WhyNobody(war));
    if (isFirst) panelInfo->ResetPosition();
}
