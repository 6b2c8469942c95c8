#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/CharacterTypes.h"
#include "robots/SquadInfo.h"

class CharacterDetails;
enum class eGameMode : int;

// A place in a squad. It holds the robot's key; the robot itself belongs to the roster, or to the slot when the player
// does not own it.
class CharacterSlot {
public:
    int m_unlocklevel = 0;  // the account level that opens it
    eCharacterColors m_SlotColor = eCharacterColors::TRANSPERENT;
    float m_SlotBonus = 0;  // for a defender of its colour, as a fraction
    FIELDS_SOME(m_unlocklevel, m_SlotColor, m_SlotBonus)

    bool IsUnlocked() const;
    Ptr<CharacterDetails> GetCharacter() const;  // none when locked or empty
    float ClassBonus() const;                    // by how much it makes its defender stronger, as a fraction
    SquadInfo Key() const { return key_; }
    void SetCharacter(const Ptr<CharacterDetails>& robot);
    void SetKey(SquadInfo key);  // of a robot of the roster

private:
    Ptr<CharacterDetails> GetOwned() const;
    SquadInfo key_;
    Ptr<CharacterDetails> guest_;  // a robot that the player does not own
};

// The squad of one game mode.
class Team {
public:
    using Robots = std::vector<Ptr<CharacterDetails>>;

    std::vector<CharacterSlot> m_characterSlots;
    std::string m_id;  // PlayersChoice: no longer the proposal of the game
    static constexpr const char* PlayersChoice = "own";
    bool m_bTeamEditOptionEnabled = true;
    bool TeamEditable() const { return m_bTeamEditOptionEnabled; }
    void SetTeamEditable(bool editable) { m_bTeamEditOptionEnabled = editable; }

    void InitializeCharacterSlots(const std::string& layout);
    int Count() const { return int(m_characterSlots.size()); }
    int GetUnlockedSlotCount() const;
    int GetNonEmptySlotCount() const;
    bool IsSlotUnlocked(int index) const;
    int GetSlotUnlock(int index) const;              // the level; 999 past the last slot
    eCharacterColors GetSlotColor(int index) const;  // whose robots defend better there; mostly none

    Robots GetCharacters() const;  // one for each slot, none for a locked or empty one
    Robots GetCharacterListForTeam() const;
    Ptr<CharacterDetails> GetCharacterForSlot(int index) const;
    void SetCharacterForSlot(const Ptr<CharacterDetails>& robot, int index);
    void SetCharactersForSlots(eGameMode mode, const std::vector<SquadInfo>& squad, const std::string& id);

    void ResetCharacters(eGameMode mode);  // the same robots, fit again
    void Reset();                          // no robots
    void ResetAllPlayerSelections();
    void ResetPvPCharacters(eGameMode mode, int count, bool takesBusy);
    void RemoveCharacter(SquadInfo robot);  // it has left the roster
    bool Holds(SquadInfo robot) const;

    bool IsCharacterInTeam(eCharacterNames name, eRarity rarity, bool teamLocked) const;
    float GetTotalRating(bool forDefenseTeam);
    int StrengthInDefense() const;  // with what the robots do for each other, as their cards show it

    std::string Pack() const;
    void Load(std::string_view text);

private:
    CharacterSlot* SlotAt(int index);
    const CharacterSlot* SlotAt(int index) const;
};
