#pragma once
#include <string>

#include "player/items/OwnedItem.h"
#include "robots/CharacterDetails.h"

class OverDriveMaterial;
struct Thing;
enum class eCharacterNames : int;
enum class eCurrency : int;
enum class eRarity : int;

// An entry of the player's roster. Copies beyond the first give the robot overdrive.
class COwnedCharacter : public OwnedItem {
public:
    COwnedCharacter();
    explicit COwnedCharacter(Ptr<CharacterDetails> robot, int quantity = 1);

    Ptr<CharacterDetails> m_character;
    eCharacterNames m_CharacterName;  // kept when the catalogue has lost the robot
    eRarity m_RarityType;
    QVAsyncTimer m_PVPCoolDownTimer;  // its end is -1 while the robot is rested

    float CharacterRating() const;
    std::string Key() const { return CharacterKey(m_CharacterName, m_RarityType); }

    int OverDriveWith(int copies) const;
    void UpdateOverDrive();  // after the number of copies or materials has changed
    void ApplyOverDriveMatOnOwnedChar(const Ptr<OverDriveMaterial>& material);
    bool ApplySkillMatOnOwnedChar(const Thing& chip);  // false for one that doesn't fit, or when it is full

    bool OnCoolDown() const;
    int WholeRest() const;  // seconds after a versus fight
    void StartPVPCoolDown();
    void RestSince(std::int64_t fight);
    void UpdatePVPCoolDown();  // every second
    eCurrency GetCooldownCurrency() const;
    int CalculateCoolDownCost() const;
    void ResetPVPCoolDownTimer();

    ItemInfo Info() const override;
};
