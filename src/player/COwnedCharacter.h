#pragma once
#include <string>

#include "player/items/OwnedItem.h"
#include "robots/CharacterDetails.h"

class OverDriveMaterial;
enum class eCharacterNames : int;
enum class eCurrency : int;
enum class eRarity : int;

// An entry of the player's roster. Copies beyond the first give the robot overdrive.
class COwnedCharacter : public OwnedItem {
public:
    COwnedCharacter();
    explicit COwnedCharacter(Ptr<CharacterDetails> robot, int quantity = 1);

    Ptr<CharacterDetails> m_character;
    eCharacterNames m_CharacterName;  // stays even if the catalogue no longer has the robot
    eRarity m_RarityType;
    QVAsyncTimer m_PVPCoolDownTimer;  // cooldown after a versus fight; its end is -1 while there is none

    float CharacterRating() const;
    std::string Key() const { return CharacterKey(m_CharacterName, m_RarityType); }

    int OverDriveWith(int copies) const;
    void UpdateOverDrive();
    void ApplyOverDriveMatOnOwnedChar(const Ptr<OverDriveMaterial>& material);
    // False if the chip doesn't fit the robot, if the skill is full, or if the robot has no overdrive.
    bool ApplySkillMatOnOwnedChar(const Thing& chip);

    bool OnCoolDown() const;
    int WholeRest() const;
    void StartPVPCoolDown();
    void RestSince(std::int64_t fight);
    void UpdatePVPCoolDown();  // call every second
    eCurrency GetCooldownCurrency() const;
    int CalculateCoolDownCost() const;
    void ResetPVPCoolDownTimer();

    ItemInfo Info() const override;
};
