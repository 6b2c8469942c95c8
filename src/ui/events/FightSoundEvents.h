#pragma once
#include <glm/vec3.hpp>
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

class AnimationController;
enum class eRobotSize : int;

// The files of the sound groups use these names.
ENUM(eAudioSource, NONE = -1, ENEMY, ENEMY_STATE, PLAYER, PLAYER_STATE, ENVIRONMENT, MUSIC, AMBIENT, UI, UI_STATE,
     VOICE, VOICE_COMM1, VOICE_COMM2, CROWD, PROP1, PROP2, SFX, FEMALE, LIGHT_WEIGHT, MIDDLE_WEIGHT, HEAVY_WEIGHT, MAX)
ENUM(eVOAudioSource, VOICE_COMM1, VOICE_COMM2)
ENUM(eMusicLayers, ArenaIntro, MenuIntro, MenuLoop, MenuTransition, ArenaLoop, ArenaTransition, ArenaBuildUp)
ENUM(eCommentryTriggerConditions, PlayerIntro, CountDownFinish, ActionBlocked, SpeicalMiss, SpecialBlocked, Stun,
     CounterHit, TagIn, Knocked_out, Tagteam_NoTag, SpecialSucess, RipOffSucess, RipoffFail, Dash, Toe_To_Toe_Generic,
     First_Attack, T2T_Out_of_Nowhere, T2T_More_Interesting, T2T_Combo, T2T_Hands_Up, T2T_Weakness,
     T2T_RoundLossCatastrophic, T2T_FTUE_COMBO_SUCESS)

struct FightSoundEvents {
    static inline Event<eAudioSource, const std::string& /*key*/, bool /*loop*/, float /*delay*/> OnPlayAudio;
    static inline Event<eAudioSource> OnStopAudio;
    static inline Event<eMusicLayers> OnPlayMusic;  // an arena's or menu's intro leads on to its loop
    static inline Event<eMusicLayers> OnStopMusic;
    static inline Event<float /*seconds*/> OnFadeMusic;
    static inline Event<eMusicLayers, const std::string& /*key*/> OnLoadMusic;
    static inline Event<const std::string& /*path*/> OnLoadAudioGroups;
    static inline Event<> OnUnloadAudio;
    static inline Event<bool /*paused*/> OnPauseAudio;
    static inline Event<const std::string& /*name*/> OnSetVoiceSnapshot;  // the echo of an arena
    static inline Event<bool /*on*/, float /*seconds*/> OnSpecialAudio, OnRipOffAudio, OnRoundEndAudio, OnPinAudio;
    static inline Event<eCommentryTriggerConditions, int /*player it is about, or 0*/> OnCommentary;
    static inline Event<const std::string& /*key*/, float /*delay*/> OnPlayVO;
    static inline Event<const std::string& /*key*/, float /*wait*/> OnPlayNextVO;
    static inline Event<AnimationController* /*winner*/, float /*delay*/> OnMatchEndCommentary;
    // The number is the player (1 or 2), and the text is the sound's key.
    static inline Event<int, const std::string&, glm::vec3> OnPlaySoundAt;
    static inline Event<int, eRobotSize, const std::string&, glm::vec3> OnPlayHitSound;
    static inline Event<int, eRobotSize, const std::string&> OnStopHitSound;
    static inline Event<bool /*on*/, float /*seconds*/> OnSlowMotionAudio;
};
