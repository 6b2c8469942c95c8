#include "shop/adverts/SponsorFilm.h"

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Time.h"
#include "engine/widgets/LineText.h"
#include "fight/arena/ArenaCrowd.h"
#include "fight/arena/ArenaStage.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotDebris.h"
#include "fight/body/RobotLook.h"
#include "fight/body/RobotMotion.h"

namespace {

// Reads the named numbers and texts of a line. Stops at the first name that is unknown or has no valid value.
struct Words {
    std::vector<std::pair<std::string_view, std::pair<float*, int>>> numbers;
    std::vector<std::pair<std::string_view, std::string*>> texts;

    bool Read(const engine::TextLine& line, std::string& wrong) const {
        for (auto& [key, value] : line.values) {
            bool good = false;
            for (auto& [name, place] : numbers)
                if (name == key) good = engine::ReadNumbers(value, place.first, place.second);
            for (auto& [name, place] : texts)
                if (name == key) *place = value, good = true;
            if (!good) return wrong = key + "=" + value, false;
        }
        return true;
    }
};

// "LUpperArm" means the joint "Robot L UpperArm", and "Head" means "Robot Head".
int JointOf(const std::string& word) {
    bool isSided = word.size() > 1 && (word[0] == 'L' || word[0] == 'R') && std::isupper(word[1]);
    std::string name = isSided ? fmt::format("Robot {} {}", word[0], word.substr(1)) : "Robot " + word;
    for (int bone = 0; bone < RobotSkeleton::BoneCount; ++bone)
        if (RobotSkeleton::Name(bone) == name) return bone;
    return RobotSkeleton::None;
}

void FallOff(SceneObject& film, RobotBody& body, const std::string& joints, glm::vec3 push) {
    for (const std::string& word : Split(joints, ",")) {
        SceneObject* joint = JointOf(word) < 0 ? nullptr : body.Joint(JointOf(word));
        if (!joint) continue;
        for (auto* piece : joint->GetAllInChildren<RobotPiece>())
            if (!std::exchange(piece->isLost, true)) RobotDebris::Throw(*piece, push)->Object().SetParent(&film);
    }
}

}  // namespace

SponsorFilm::SponsorFilm(const std::string& name) : name_(name) {}

void SponsorFilm::Created() {
    start_ = Time::Now();
    before_ = Renderer::Look();
    camera_ = SceneObject::New("Camera", &Object())->Add<engine::Camera>();
    camera_->order = 100;
    camera_->stage = &Object();
    for (const engine::TextLine& line : engine::ReadLines(Resources::Text("sponsors/" + name_)))
        if (std::string wrong = line.Word(0); !Read(line, wrong))
            Log::Error("Sponsors", "{}.txt, line {}: {}", name_, line.number, wrong);
}

void SponsorFilm::Destroyed() { Renderer::Look() = before_; }

bool SponsorFilm::Read(const engine::TextLine& line, std::string& wrong) {
    std::string first = line.Word(0);
    if (first == "film") {
        std::string arena;
        if (!Words{{{"seconds", {&length_, 1}}}, {{"arena", &arena}, {"sponsor", &sponsor_}, {"music", &music_}}}.Read(
                line, wrong))
            return false;
        SceneObject* stage = SceneObject::New("Stage", &Object());
        stage->Add<ArenaStage>(arena);
        if (line.Word(1) == "alone")
            for (auto* crowd : stage->GetAllInChildren<ArenaCrowd>()) Destroy(crowd);
        return true;
    }
    if (first == "robot") {
        SceneObject* robot = SceneObject::New(line.Word(1), &Object());
        auto* body = robot->Add<RobotBody>(line.Word(2));
        body->Show("Portrait", 0);
        actors_.push_back({line.Word(1), body, {}, -1, {}, {}});
        return true;
    }
    if (first == "shot") {
        Shot shot;
        shot.at = ParseFloat(line.Word(1), 0);
        bool good = Words{{{"from", {&shot.from.x, 3}},
                           {"to", {&shot.to.x, 3}},
                           {"aim", {&shot.aim.x, 3}},
                           {"aimto", {&shot.aimTo.x, 3}},
                           {"lens", {&shot.lens, 1}}},
                          {{"text", &shot.text}}}
                        .Read(line, wrong);
        if (!line.Value("to")) shot.to = shot.from;
        if (!line.Value("aimto")) shot.aimTo = shot.aim;
        shots_.push_back(shot);
        return good;
    }
    for (Actor& actor : actors_)
        if (actor.name == first) return ReadAct(actor, line, wrong);
    return false;
}

// Reads what a robot of the film does next (its next "act"). Place, turn, head, push and swing stay as in the previous
// act if the line doesn't name them.
bool SponsorFilm::ReadAct(Actor& actor, const engine::TextLine& line, std::string& wrong) {
    Act act = actor.acts.empty() ? Act() : actor.acts.back();
    float at = ParseFloat(line.Word(1), 0);
    act.swung += act.swing * (at - act.at);
    act.at = at, act.move = line.Word(2), act.lose.clear(), act.rate = 1, act.fade = 0.3f;
    bool good = Words{{{"at", {&act.place.x, 3}},
                       {"turn", {&act.turn, 1}},
                       {"head", {&act.head.x, 3}},
                       {"push", {&act.push.x, 3}},
                       {"fade", {&act.fade, 1}},
                       {"swing", {&act.swing, 1}},
                       {"rate", {&act.rate, 1}}},
                      {{"lose", &act.lose}}}
                    .Read(line, wrong);
    actor.acts.push_back(act);
    return good;
}

float SponsorFilm::Seconds() const { return float(Time::Now() - start_); }

const std::string& SponsorFilm::Sentence() const {
    static const std::string none;
    const std::string* text = &none;
    for (const Shot& shot : shots_)
        if (shot.at <= Seconds()) text = &shot.text;
    return *text;
}

void SponsorFilm::LateUpdate() {
    float time = Seconds();
    for (Actor& actor : actors_)
        if (actor.body && !actor.acts.empty()) Play(actor, time);
    if (camera_ && !shots_.empty()) LookOn(time);
}

void SponsorFilm::Play(Actor& actor, float time) {
    int now = 0;
    while (now + 1 < int(actor.acts.size()) && actor.acts[std::size_t(now) + 1].at <= time) ++now;
    const Act& act = actor.acts[std::size_t(now)];
    RobotBody& body = *actor.body;
    const Pose* still = PoseBook::Get().FindPose(act.move);
    Pose pose = still ? *still : RobotMotion::At(act.move, (time - act.at) * act.rate, 0, body.Look(), false);
    if (still) pose.Add(body.Look().temper, pose.Get(Pose::Extra).x);
    pose.Set(Pose::Head, pose.Get(Pose::Head) + act.head);
    if (now != actor.now) {
        actor.rest = actor.now < 0 ? pose : actor.shown;
        actor.rest.Add(pose, -1);
        actor.now = now;
        FallOff(Object(), body, act.lose, act.push);
    }
    float swung = act.swung + act.swing * (time - act.at);
    body.Object().transform.SetPosition(glm::angleAxis(glm::radians(swung), glm::vec3(0, 1, 0)) * act.place);
    body.Object().transform.SetAngles({0, act.turn + swung, 0});
    if (time - act.at < act.fade) pose.Add(actor.rest, 1 - glm::smoothstep(0.0f, act.fade, time - act.at));
    actor.shown = pose;
    RobotMotion::Breathe(pose, time, body.Look());
    body.SetPose(pose);
}

void SponsorFilm::LookOn(float time) {
    std::size_t now = 0;
    while (now + 1 < shots_.size() && shots_[now + 1].at <= time) ++now;
    const Shot& shot = shots_[now];
    float end = now + 1 < shots_.size() ? shots_[now + 1].at : length_;
    float part = glm::smoothstep(shot.at, end, time);
    camera_->fieldOfView = 2 * glm::degrees(std::atan(std::tan(glm::radians(shot.lens) / 2) / frame_));
    camera_->transform().SetPosition(glm::mix(shot.from, shot.to, part));
    camera_->transform().LookAt(glm::mix(shot.aim, shot.aimTo, part));
}
