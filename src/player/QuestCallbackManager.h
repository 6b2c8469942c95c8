#pragma once
#include <vector>

#include "engine/base/Enum.h"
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

// The kinds of quests in live events. The tasks of a quest of kind NONE can be repeated.
ENUM(eQuestType, NONE, SEASON_PASS_QUEST, SINGLE_OBJ_QUEST, MAX)

// What a task asks the player to do. The texts of quests contain these numbers.
ENUM(eQuestTaskTypes, NONE = -1, FIGHT_WIN_AGAINST_OPP, FIGHT_WIN_FIGHT_TYPE, CHAR_LVL_UP, CHAR_RANK_UP, OPEN_LOOTCASE,
     USE_ITEM, OVERDRIVE_CHAR, GIFT_ITEM, EPISODE_COMPLETION, PERFORM_SPECIALS, INFLICT_DAMAGE,
     COMPLETE_SP_STORY_EPISODE, MAX)

class QuestCallbackManager {
public:
    static QuestCallbackManager& Instance() {
        static QuestCallbackManager quests;
        return quests;
    }
    void Initialize() {}

    // The player has won. The first event is about the beaten robot, the second about the player's own robot.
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
