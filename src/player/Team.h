#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/CharacterTypes.h"
#include "robots/SquadInfo.h"

class CharacterDetails;
enum class eGameMode : int;

class CharacterSlot {
public:
    int m_unlocklevel = 0;  // account level that unlocks the slot
    eCharacterColors m_SlotColor = eCharacterColors::TRANSPERENT;
    float m_SlotBonus = 0;  // extra strength of a defending robot of the slot's class, as a fraction
    FIELDS_SOME(m_unlocklevel, m_SlotColor, m_SlotBonus)

    bool IsUnlocked() const;
    Ptr<CharacterDetails> GetCharacter() const;  // null when the slot is locked or empty
    float ClassBonus() const;
    SquadInfo Key() const { return key_; }
    void SetCharacter(const Ptr<CharacterDetails>& robot);
    void SetKey(SquadInfo key);  // puts a robot of the player's roster into the slot

private:
    Ptr<CharacterDetails> GetOwned() const;
    SquadInfo key_;
    Ptr<CharacterDetails> guest_;
};

class Team {
public:
    using Robots = std::vector<Ptr<CharacterDetails>>;

    std::vector<CharacterSlot> m_characterSlots;
    std::string m_id;  // PlayersChoice once the player has changed the squad that the game proposed
    static constexpr const char* PlayersChoice = "own";
    bool m_bTeamEditOptionEnabled = true;
    bool TeamEditable() const { return m_bTeamEditOptionEnabled; }
    void SetTeamEditable(bool editable) { m_bTeamEditOptionEnabled = editable; }

    void InitializeCharacterSlots(const std::string& layout);
    int Count() const { return int(m_characterSlots.size()); }
    int GetUnlockedSlotCount() const;
    int GetNonEmptySlotCount() const;
    bool IsSlotUnlocked(int index) const;
    int GetSlotUnlock(int index) const;  // account level that unlocks the slot; 999 if there is no such slot
    // The class whose robots defend better in this slot; TRANSPERENT if there is none.
    eCharacterColors GetSlotColor(int index) const;

    Robots GetCharacters() const;  // one for each slot, null for locked and empty slots
    Robots GetCharacterListForTeam() const;
    Ptr<CharacterDetails> GetCharacterForSlot(int index) const;
    void SetCharacterForSlot(const Ptr<CharacterDetails>& robot, int index);
    void SetCharactersForSlots(eGameMode mode, const std::vector<SquadInfo>& squad, const std::string& id);

    void ResetCharacters(eGameMode mode);  // keeps the robots, repairs them, and lets the player change the squad again
    void Reset();
    void ResetAllPlayerSelections();
    void ResetPvPCharacters(eGameMode mode, int count, bool takesBusy);
    void RemoveCharacter(SquadInfo robot);
    bool Holds(SquadInfo robot) const;

    bool IsCharacterInTeam(eCharacterNames name, eRarity rarity, bool teamLocked) const;
    float GetTotalRating(bool forDefenseTeam);
    int StrengthInDefense() const;  // includes the bonuses that the robots give each other

    std::string Pack() const;
    void Load(std::string_view text);

private:
    CharacterSlot* SlotAt(int index);
    const CharacterSlot* SlotAt(int index) const;
};
