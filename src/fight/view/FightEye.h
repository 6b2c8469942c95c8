#pragma once
#include <glm/vec3.hpp>
#include <initializer_list>
#include <memory>
#include <string_view>

#include "engine/scene/Component.h"
#include "fight/body/RobotPose.h"
#include "fight/camera/BodiesSeen.h"
#include "fight/camera/FinisherLens.h"
#include "fight/view/FightLens.h"

class AnimationController;
class ArenaSpecialCamera;
class RobotBody;
class GameCamera;
class SpecialCamera;

// The camera that draws a fight. It stands where FightLens finds both robots seen best, shakes with heavy blows, and
// takes a path of its own for intros, special moves and victories.
class FightEye : public Component {
public:
    static FightEye* Current();

    void Shake(float strength);  // metres at first; it dies away fast
    void Punch(float degrees);   // looks closer for a moment
    // The blow that decides the fight, from where it is seen best, for that long in real time.
    void ShowLastBlow(RobotBody& winner, RobotBody& beaten, std::string_view kind, float seconds);
    // Where words of that size cover no robot, in units of the screen, and how much smaller they are there.
    glm::vec3 RoomFor(glm::vec2 size);
    void Distort(float amount, float seconds);  // colours shake apart, and find together again
    void SetMoment(bool isOn, bool isGray);     // a special move has colours of its own, filmed or not
    // One robot alone: the winner at the left, beside what he has won; or a beaten one below the words. Null: both.
    void MakeRoomBeside(SceneObject* winner) { portrait_ = {.robot = winner}; }
    void LayBeside(AnimationController& beaten);  // him, and at once: there is nothing else at the right
    void ShowBeaten(SceneObject* robot) { portrait_ = {.robot = robot, .isWinner = false}; }
    void Created() override;
    void LateUpdate() override;

private:
    void Follow(GameCamera& camera);
    void LookAtBlow();
    bool Stage(SpecialCamera& camera);  // false when it can't see its robots
    bool StageWinner(SpecialCamera& camera, const AnimationController& winner);
    bool ShowFallen(const GameCamera& game);
    void Frame(const RobotBody& winner, const RobotBody* beaten, float edge);
    void SetFinish(bool isSpecial);  // special moves have colours of their own
    void DrainColours(bool isGray);
    void UpdateLens();
    float FocusOn(const GameCamera& game) const;  // metres to the robots in the picture
    void FlyThroughArena(const ArenaSpecialCamera& flight);
    bool StageShot(SpecialCamera& camera, const GameCamera& game);  // as the special move's own clip says
    bool StageFinisher(SpecialCamera& camera, const AnimationController& own, const PoseTrack::Shot& shot);
    void StepBack(std::initializer_list<const AnimationController*> robots, float view, bool isCut,
                  bool isForHeads = false, bool isHold = false);
    void StayBetweenRopes(glm::vec3 aim);
    void Portray(const SceneObject& robot);

    float shake_ = 0, punch_ = 0;
    float distortion_ = 0, distortionFade_ = 1, blur_ = 0;  // the second: how much is lost in a second
    bool isMoment_ = false, isGray_ = false;
    std::optional<float> colours_;  // of the place, while a special move is shown without them
    FightLens lens_;

    // The last blow
    BodiesSeen::Lens blow_;  // as from the place of who takes it
    Ref<SceneObject> beaten_;
    double blowTill_ = 0;

    // Whoever has won or lies there
    std::unique_ptr<BodiesSeen> frame_;  // of these two
    std::pair<Ref<const RobotBody>, Ref<const RobotBody>> framed_;
    float framedFor_ = 0;

    // A scene
    const SpecialCamera* staged_ = nullptr;
    int stagedState_ = 0;
    float stagedFor_ = 0;  // seconds of the path
    float looksAt_ = 1;    // how high
    float stepped_ = 0;    // metres that it has gone back
    float shotAt_ = -1;    // when the shot that is shown began
    float further_ = 0;    // degrees around, from where a shot has it
    glm::vec3 aim_{0, 0, 0};
    FinisherLens finisher_;

    // One robot alone
    struct Portrait {
        Ref<SceneObject> robot{};
        bool isWinner = true;
        float done = 0;        // of the way to him
        float above = 0.85f;   // how high the lens is, by the height of what it looks at
        glm::vec2 size{0, 0};  // of him
        float age = 0;         // seconds: a beaten one comes closer at first
    };
    Portrait portrait_;
};
