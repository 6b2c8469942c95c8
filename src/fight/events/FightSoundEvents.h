#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

class AnimationController;
enum class eRobotSize : int;

// What plays a sound. The numbers are keys of the sound groups.
ENUM(eAudioSource, NONE = -1, ENEMY, ENEMY_STATE, PLAYER, PLAYER_STATE, ENVIRONMENT, MUSIC, AMBIENT, UI, UI_STATE,
     VOICE, VOICE_COMM1, VOICE_COMM2, CROWD, PROP1, PROP2, SFX, FEMALE, LIGHT_WEIGHT, MIDDLE_WEIGHT, HEAVY_WEIGHT, MAX)
ENUM(eVOAudioSource, VOICE_COMM1, VOICE_COMM2)
ENUM(eMusicLayers, ArenaIntro, MenuIntro, MenuLoop, MenuTransition, ArenaLoop, ArenaTransition, ArenaBuildUp)
// What the commentators may speak about.
ENUM(eCommentryTriggerConditions, PlayerIntro, CountDownFinish, ActionBlocked, SpeicalMiss, SpecialBlocked, Stun,
     CounterHit, TagIn, Knocked_out, Tagteam_NoTag, SpecialSucess, RipOffSucess, RipoffFail, Dash, Toe_To_Toe_Generic,
     First_Attack, T2T_Out_of_Nowhere, T2T_More_Interesting, T2T_Combo, T2T_Hands_Up, T2T_Weakness,
     T2T_RoundLossCatastrophic, T2T_FTUE_COMBO_SUCESS)

// What a fight wants to be heard. The audio service subscribes; a headless fight is silent.
struct FightSoundEvents {
    static inline Event<eAudioSource, const std::string& /*key*/, bool /*loop*/, float /*delay*/> OnPlayAudio;
    static inline Event<eAudioSource> OnStopAudio;
    static inline Event<eMusicLayers> OnPlayMusic;  // from the next bar on
    static inline Event<eMusicLayers> OnStopMusic;
    static inline Event<float /*seconds*/> OnFadeMusic;
    static inline Event<eMusicLayers, const std::string& /*key*/> OnLoadMusic;
    static inline Event<const std::string& /*path*/> OnLoadAudioGroups;
    static inline Event<> OnUnloadAudio;  // the fight is over
    static inline Event<bool /*paused*/> OnPauseAudio;
    static inline Event<const std::string& /*name*/> OnSetVoiceSnapshot;  // an arena's echo
    static inline Event<bool /*on*/, float /*seconds*/> OnSpecialAudio, OnRipOffAudio, OnRoundEndAudio, OnPinAudio;
    static inline Event<eCommentryTriggerConditions, int /*player concerned, 0 none*/> OnCommentary;
    static inline Event<const std::string& /*key*/, float /*delay*/> OnPlayVO;  // a spoken line
    static inline Event<const std::string& /*key*/, float /*wait*/>
        OnPlayNextVO;  // then, once the line that plays has ended
    static inline Event<AnimationController* /*winner*/, float /*delay*/>
        OnMatchEndCommentary;  // after the line that plays
    // Blows, by the size of the robot that they sound on, and the player whose it is.
    static inline Event<int, eRobotSize, const std::string& /*key*/> OnPlayHitSound, OnStopHitSound;
    static inline Event<bool /*on*/, float /*seconds*/> OnSlowMotionAudio;
};
