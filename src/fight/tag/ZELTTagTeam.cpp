#include "fight/tag/ZELTTagTeam.h"

#include <algorithm>

#include "fight/FightTypes.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/NormalRobotConfig.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "robots/CharacterDetails.h"

ZELTTagTeam::ZELTTagTeam() = default;
ZELTTagTeam::~ZELTTagTeam() = default;

void ZELTTagTeam::Init(const std::vector<Ptr<Contender>>& robots, const std::string& a_charId) {
    m_contenders = robots;
    m_CharDetailsList.clear();
    m_healthBefore.clear();
    for (const auto& one : robots) {
        m_CharDetailsList.push_back(one->robot);
        m_healthBefore.push_back(one->robot->CurrentHealth());
    }
    m_playerList.clear();
    m_characterIdentifier = a_charId;
    m_playerTeamSize = PlayerCount();
}

void ZELTTagTeam::CreateCharacters(SceneObject& a_gameObj, bool a_isPlayer) {
    m_playerList.clear();
    m_currentPlayerIndex = 0;
    for (int i = 0; i < PlayerCount(); ++i) {
        std::string holderName = m_characterIdentifier + std::to_string(i);
        SceneObject* holder = FindObject("Game/" + holderName);
        if (!holder) holder = SceneObject::New(holderName, &a_gameObj);

        ZELTTagPlayer& member = *m_playerList.emplace_back(std::make_unique<ZELTTagPlayer>());
        member.m_isPlayer = a_isPlayer;
        member.index = i;
        member.PreInitialiaze(m_contenders[std::size_t(i)]);
        member.m_playerObject->SetParent(holder);
        member.m_goPlayerSPCam->SetParent(holder);
        member.m_playerObject->layer = LayerCharacter;
        member.m_controlScript->myMoveSet->SetDefaultMove(member.m_charInfo->m_CurrentDeck);
    }
}

ZELTTagPlayer* ZELTTagTeam::Member(int a_index) const {
    return a_index >= 0 && std::size_t(a_index) < m_playerList.size() ? m_playerList[std::size_t(a_index)].get()
                                                                      : nullptr;
}
AnimationController* ZELTTagTeam::GetPlayerAtIndex(int a_index) const {
    ZELTTagPlayer* member = Member(a_index);
    return member ? member->ControlScript() : nullptr;
}
SceneObject* ZELTTagTeam::GetPlayerObjectAtIndex(int a_index) const {
    ZELTTagPlayer* member = Member(a_index);
    return member ? member->GetGameObject() : nullptr;
}
Ptr<CharacterDetails> ZELTTagTeam::GetPlayerDetails(int index) const {
    return index >= 0 && index < PlayerCount() ? m_CharDetailsList[std::size_t(index)] : Ptr<CharacterDetails>();
}
Ptr<CharacterDetails> ZELTTagTeam::OnFloor() const { return GetPlayerDetails(std::max(0, m_currentPlayerIndex)); }

const Ptr<Contender>& ZELTTagTeam::FightsOnFloor() const {
    return m_contenders.at(std::size_t(std::max(0, m_currentPlayerIndex)));
}

float ZELTTagTeam::HealthLeft(int index) const {
    const ZELTTagPlayer* robot = Member(index);
    return robot ? robot->HealthMgr()->FactorHealth() : GetPlayerDetails(index)->HealthFactor();
}
void ZELTTagTeam::KeepHealth() {
    for (int i = 0; i < PlayerCount(); ++i) {
        CharacterDetails& robot = *GetPlayerDetails(i);
        robot.SetCurrentHealth(HealthLeft(i) * robot.FullHealth());
    }
}

void ZELTTagTeam::ForgetWounds() {
    for (int i = 0; i < PlayerCount(); ++i) {
        CharacterDetails& robot = *GetPlayerDetails(i);
        robot.SetCurrentHealth(std::max(robot.CurrentHealth(), m_healthBefore.at(std::size_t(i))));
    }
}

void ZELTTagTeam::DisableNonPlaying() {
    for (auto& member : m_playerList)
        if (member->index != m_currentPlayerIndex) member->SetPlayerObjectState(false);
}

void ZELTTagTeam::LoadUniqueReactions(const ZELTTagTeam& oppTeam) {
    for (auto& member : m_playerList) member->LoadUniqueReactions(oppTeam);
}

void ZELTTagTeam::Clear() {
    m_CharDetailsList.clear();
    m_contenders.clear();
    for (auto& member : m_playerList) member->Clear();
    m_playerList.clear();
}
