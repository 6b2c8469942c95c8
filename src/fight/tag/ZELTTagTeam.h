#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/scene/SceneObject.h"

class AnimationController;
class CharacterDetails;
class Contender;
class ZELTTagPlayer;

// One to three robots, of which one fights at a time.
class ZELTTagTeam {
public:
    ZELTTagTeam();
    virtual ~ZELTTagTeam();

    virtual void Init(const std::vector<Ptr<Contender>>& robots, const std::string& a_charId);
    virtual void CreateCharacters(SceneObject& a_gameObj, bool a_isPlayer);
    void Clear();

    const std::vector<std::unique_ptr<ZELTTagPlayer>>& PlayerList() const { return m_playerList; }
    const std::vector<Ptr<CharacterDetails>>& PlayerDetails() const { return m_CharDetailsList; }
    int PlayerCount() const { return int(m_CharDetailsList.size()); }
    int GetSize() const { return m_playerTeamSize; }
    ZELTTagPlayer* GetActiveTagPlayer() const { return Member(m_currentPlayerIndex); }
    AnimationController* GetActivePlayer() const { return GetPlayerAtIndex(m_currentPlayerIndex); }
    ZELTTagPlayer* Member(int a_index) const;  // null for an unknown index
    AnimationController* GetPlayerAtIndex(int a_index) const;
    SceneObject* GetPlayerObjectAtIndex(int a_index) const;
    Ptr<CharacterDetails> GetPlayerDetails(int index) const;  // null for an unknown index
    Ptr<CharacterDetails> OnFloor() const;  // the robot that fights or has fought last; before that, the first one
    const std::vector<Ptr<Contender>>& InFight() const { return m_contenders; }
    const Ptr<Contender>& FightsOnFloor() const;

    int GetPlayerIndex() const { return m_currentPlayerIndex; }
    void SetPlayerIndex(int index) { m_currentPlayerIndex = index; }
    int GetPreviousPlayerIndex() const { return m_previousPlayerIndex; }
    void SetPreviousPlayerIndex(int index) { m_previousPlayerIndex = index; }
    void SetPlayerToBeTaggedIn(int index) { m_playerToBeTaggedIn = index; }

    // During a fight this is the current share of a robot's health, otherwise the stored one.
    float HealthLeft(int index) const;
    void KeepHealth();  // stores the robots' health for the next round or fight
    // Restores the health from before the fight. Repairs between the rounds stay.
    void ForgetWounds();

    void DisableNonPlaying();
    void LoadUniqueReactions(const ZELTTagTeam& oppTeam);

    std::vector<Ptr<CharacterDetails>> m_CharDetailsList;  // in team order; a copy of the squad's list
    std::vector<Ptr<Contender>> m_contenders;
    std::vector<float> m_healthBefore;
    int m_playerTeamSize = 4;
    int m_currentPlayerIndex = -1, m_previousPlayerIndex = -1, m_playerToBeTaggedIn = 0;
    std::vector<std::unique_ptr<ZELTTagPlayer>> m_playerList;
    std::string m_characterIdentifier;  // "Player1" the player's team, "Player2" the opponent's
};
