#pragma once
#include "characters/CharacterTypes.h"
#include "progression/MatchTypes.h"
#include "ui/PanelBase.h"

// The makers' page, behind "developer": true in settings.json: who waits at the next fight of the story and how well he
// fights, and what the game knows that players don't see. Its layout reads and sets the values by itself.
class PanelMenuAICheat : public PanelBase {
public:
    HANDLER(OnButton_Open);  // and closes it again
    HANDLER(AssignSelectedCharacter);
    HANDLER(OnAIToggle);
    HANDLER(ShowPopUp);
    HANDLER(OnButton_TestFight);

protected:
    VALUE(bool, isOpen, false);
    VALUE(bool, m_toggleCharacterSelect, false);  // the player's own choice, in place of the story's
    VALUE(bool, m_toggleAIBehaviour, false);
    VALUE(bool, m_toggleAIDifficulty, false);
    VALUE(eCharacterNames, m_charType, eCharacterNames::None);
    VALUE(eRarity, m_rarity, eRarity::STAR_1);
    VALUE(eAiBalanceInfo, m_aiBehaviour, eAiBalanceInfo::NONE);
    VALUE(int, m_difficulty, 0);  // percent
    VALUE(bool, m_AIEnableDisable, true);
    VALUE(std::string, opponent);
    VALUE(std::string, money);
    VALUE(std::string, experiment);

private:
    void Tell();
    static void OnCommand(const std::string& command);
};
