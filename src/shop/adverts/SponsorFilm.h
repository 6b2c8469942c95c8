#pragma once
#include <glm/vec3.hpp>
#include <string>
#include <vector>

#include "engine/render/Renderer.h"
#include "engine/scene/Component.h"
#include "fight/body/RobotPose.h"

class RobotBody;
namespace engine {
class Camera;
struct TextLine;
}  // namespace engine

// A sponsor's short film, played by robots in an arena. It is read from content/sponsors/NAME.txt; murmelund.txt there
// explains the words.
class SponsorFilm : public Component {
public:
    explicit SponsorFilm(const std::string& name);

    float Seconds() const;
    float Length() const { return length_; }
    const std::string& Sentence() const;  // text key for the current shot
    const std::string& Sponsor() const { return sponsor_; }
    const std::string& Music() const { return music_; }
    void SetFrame(float share) { frame_ = share; }  // visible part of the picture's height, in the middle

    void Created() override;
    void LateUpdate() override;
    void Destroyed() override;

private:
    struct Shot {
        float at = 0, lens = 40;
        std::string text;
        glm::vec3 from{0, 1.5f, -6}, to{0, 1.5f, -6}, aim{0, 1.2f, 0}, aimTo{0, 1.2f, 0};
    };
    struct Act {
        float at = 0, turn = 0, fade = 0.3f, rate = 1, swing = 0;
        float swung = 0;         // degrees that the robot has swung in the previous acts
        std::string move, lose;  // a clip or a pose; joints that fall off with everything that hangs on them
        glm::vec3 place{0, 0, 0}, head{0, 0, 0}, push{0, 0, 0};
    };
    struct Actor {
        std::string name;
        Ref<RobotBody> body;
        std::vector<Act> acts;
        int now = -1;
        Pose shown, rest;  // the current pose; what is left of the pose before this act, and fades out
    };

    bool Read(const engine::TextLine& line, std::string& wrong);
    bool ReadAct(Actor& actor, const engine::TextLine& line, std::string& wrong);
    void Play(Actor& actor, float time);
    void LookOn(float time);

    std::string name_, sponsor_, music_;
    engine::SceneLook before_;
    float length_ = 12, frame_ = 1;
    double start_ = 0;
    std::vector<Shot> shots_;
    std::vector<Actor> actors_;
    Ref<engine::Camera> camera_;
};
