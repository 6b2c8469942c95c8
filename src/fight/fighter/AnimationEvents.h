#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include <glm/vec3.hpp>

#include "engine/scene/Component.h"
#include "fight/FightTypes.h"

class AnimationController;
class GameCamera;
enum class eRobotSize : int;
struct AnimationEventDetail;
struct FightEffect;
struct StateInfo;

// What a robot's clips call at certain moments, such as effects, sounds, and the damage of special moves.
class AnimationEvents : public Component {
public:
    static constexpr float SLOW_MO_VAL = 0.1f, fadeFactor = 0.033f;

    // An operation that move data can name.
    using Operation = std::function<void(AnimationEvents&, const std::string& text)>;
    static bool AddOperation(std::string_view name, Operation operation);
    static std::vector<std::string> OperationNames();

    void SetUiHandles(GameCamera* camera);
    void GetHandles();  // finds the parts of the robot at which effects appear; a robot that isn't drawn has none
    void InitSparkingEffectPartsOfReactant();

    void CreateAnimationEventCommonMoves();
    // Call this again for a new opponent, whose special moves decide some of the clips.
    void CreateAnimationEventsUniqueMoves();
    void AddEvent(const StateInfo& info);
    void AddEvent(const std::string& clipName, const AnimationEventDetail& event);

    glm::vec3 GetSpartEffectPos(SparkingPartReactant part) const;  // zero if the robot lacks the part
    SceneObject* GetTransformForSparkEffect(SparkingPartReactant part) const;
    glm::vec3 GetPosition(SparkingPartReactant part, float scaleFactor) const;

    // Effects are written as "effect|part".
    void PlayNormalVfx(const std::string& text);
    void PlayNormalVfxOnSelf(const std::string& text);
    void PlayNormalVfxWithOutSound(const std::string& text);
    void PlayMirrorVfx(const std::string& text);
    void PlayVfxWithIdentityRotation(const std::string& text);
    void PlayUniqueVfx(const std::string& text);
    void PlayTrailEffects(const std::string& text);
    void StartSlowMotionEffect(const std::string& scale);
    void EndSlowMotionEffect();
    void FadeInToSlowMotion();
    void FadeOutFromSlowMotion();
    void SlowMotionEffectFor(const std::string& seconds);  // `seconds`: of real time
    void SlowMotionFor(float factor, float realSeconds);
    void StartSlowMotion();
    void StopSlowMotion();
    void SpecialMoveDamage(const std::string& percent);

    void PlaySoundEffect(eVfxNames effect);
    void PlaySoundEffectForNonAttackMove(eVfxNames effect);
    void StopInitAudioOnReaction(eRobotSize size);

    void Update() override;
    void Disabled() override;

    Ref<AnimationController> Opponent() const;

    Ref<AnimationController> animController;
    Ref<GameCamera> gc;
    Ref<SceneObject> Head, Neck, MiddleBody, LeftKnee, RightKnee, LeftHand, RightHand, LeftFoot, RightFoot, L_Clavicle,
        R_Clavicle;

private:
    bool PlayEffect(const std::string& text, FightEffect& effect);  // false if the text names no effect
    void SetSlowMotion(float factor);

    std::vector<eZELTMoveName> served_;
    float slowMotion_ = 1;
    double slowMotionTill = 0;  // game time; 0: no end set
    bool slowMotionFadeIn = false, slowMotionFadeOut = false;
};
