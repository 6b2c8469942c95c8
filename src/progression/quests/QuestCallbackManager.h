#pragma once
#include <vector>

#include "engine/base/Event.h"

enum class GachaType : int;
enum class eCardTier : int;
enum class eCharacterColors : int;
enum class eCharacterNames : int;
enum class eFightType : int;
enum class eGameMode : int;
enum class eItemCategory : int;
enum class eMatchType : int;
enum class eRarity : int;
enum class eShowType : int;

// What happens in the game, for the quests that count it. Raising without listeners does nothing.
class QuestCallbackManager {
public:
    void Initialize() {}

    // The player won: against that opponent robot, and with that robot of the player's.
    Event<eCharacterNames, eRarity, eCharacterColors, eGameMode, eShowType> m_OnP1WinAgainst;
    Event<eCharacterNames, eRarity, eCharacterColors, eGameMode, eFightType, eShowType, eMatchType> m_OnP1Win;
    Event<eCharacterNames, eRarity, eCharacterColors, eShowType, int /*old*/, int /*new*/> m_OnLevelUpFromTo;
    Event<eCharacterNames, eRarity, eCharacterColors, eShowType, int /*new*/> m_OnRankUp;
    Event<const std::vector<GachaType>&> m_OnGachaOpen;
    Event<eItemCategory, int> m_OnUseItem;
    Event<eCharacterNames, eRarity, int /*steps gained*/> m_OnCharOverdrive;
    Event<eGameMode> m_onEpisodeComplete;
    Event<int, int, int> m_StoryEpisodeCompleted;  // story, season, episode
    Event<eCardTier, bool, eGameMode, eCharacterNames, eRarity> m_OnSpecialDone;
    Event<float, eGameMode, eCharacterNames, eRarity> m_OnDamageDone;
};
