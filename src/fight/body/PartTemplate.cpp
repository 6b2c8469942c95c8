#include "fight/body/PartTemplate.h"

#include <algorithm>
#include <glm/common.hpp>

#include "engine/base/Log.h"
#include "engine/render/Mesh.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Time.h"
#include "engine/widgets/LineText.h"
#include "fight/body/PaintBox.h"
#include "fight/body/RobotBody.h"
#include "fight/body/SolidPart.h"
#include "fight/body/WeaponScript.h"

const PartClips::Clip* PartClips::Find(std::string_view name) const {
    for (const Clip& clip : clips)
        if (clip.name == name) return &clip;
    return nullptr;
}

bool PartClips::Play(std::string_view name) {
    const Clip* clip = Find(name);
    if (clip) playing_ = clip, time_ = 0;
    return clip;
}

void PartClips::Sample(std::string_view name, float seconds) {
    const Clip* clip = Find(name);
    if (!clip || clip->keys.empty()) return;
    std::size_t next = 0;
    while (next < clip->keys.size() && clip->keys[next].time <= seconds) ++next;
    const Key& from = clip->keys[next ? next - 1 : 0];
    const Key& to = clip->keys[std::min(next, clip->keys.size() - 1)];
    float part = to.time > from.time ? (seconds - from.time) / (to.time - from.time) : 0;
    transform().SetLocalPosition(glm::mix(from.at, to.at, part) * glm::vec3(1, height, 1));
    transform().SetLocalAngles(glm::mix(from.turn, to.turn, part));
    float fallen = std::clamp(2 * seconds / clip->length, 0.0f, 1.0f);
    transform().SetLocalRotation(transform().LocalRotation() * glm::slerp(glm::quat(1, 0, 0, 0), lying, fallen));
}

void PartClips::Update() {
    if (!playing_) return;
    time_ += Time::Delta();
    Sample(playing_->name, std::min(time_, playing_->length));
    if (time_ >= playing_->length) playing_ = nullptr;
}

namespace {

struct Reader {
    SceneObject *root, *moved, *point;  // point: the object to which the next solids belong
    PaintBox paints;
    PartClips* clips;

    bool ReadPlace(const engine::TextLine& line, PartClips::Key& key) const {
        for (auto& [word, value] : line.values)
            if (word != "length" && !engine::ReadNumbers(value, word == "turn" ? &key.turn.x : &key.at.x, 3))
                return false;
        return true;
    }
    bool AddSolid(const engine::TextLine& line, std::string& wrong) {
        SolidPart part;
        if (!part.Read(line, 0, wrong)) return false;
        auto* piece = point->GetOrAdd<RobotPiece>();
        return part.Each(
            glm::mat4(1), part.paint.empty() ? "main" : part.paint,
            [&](const Mesh& solid, const glm::mat4& at, const std::string& paint, const std::string& text) {
                auto mesh = Make<Mesh>();
                mesh->Add(solid, at);
                piece->solids.push_back({mesh, paints.Find(paint, text)});
            });
    }
    bool ReadWeapon(const engine::TextLine& line) const {
        const std::string *own = line.Value("hang"), *other = line.Value("opponent");
        if (!own) return false;
        auto* weapon = root->GetOrAdd<WeaponScript>();
        weapon->m_boneName = *own, weapon->m_oppBone = other ? *other : *own;
        weapon->m_allowMirror = std::ranges::count(line.words, "mirrored") > 0;
        weapon->isPlayingOnReactTant = std::ranges::count(line.words, "turned") > 0;
        return true;
    }
    bool Read(const engine::TextLine& line, std::string& wrong) {
        std::string first = line.Word(0);
        PartClips::Key place;
        if (first == "paint") return paints.Read(line, wrong);
        if (first == "weapon") return ReadWeapon(line);
        if (first == "point") {
            point = SceneObject::New(line.Word(1), moved);
            if (!ReadPlace(line, place)) return false;
            point->transform.SetLocalPosition(place.at);
            point->transform.SetLocalAngles(place.turn);
        } else if (first == "clip") {
            clips->clips.push_back({line.Word(1), 1, {}});
            if (auto* length = line.Value("length"))
                return engine::ReadNumbers(*length, &clips->clips.back().length, 1);
        } else if (!clips->clips.empty() && engine::ReadNumbers(first, &place.time, 1)) {
            if (!ReadPlace(line, place)) return false;
            clips->clips.back().keys.push_back(place);
        } else {
            return AddSolid(line, wrong);
        }
        return true;
    }
};

}  // namespace

SceneObject* PartTemplate::Build(std::string_view path, SceneObject* parent) {
    if (!Resources::Has<Resources::TextAsset>(path)) return nullptr;
    SceneObject* root = SceneObject::New(std::string(path.substr(path.rfind('/') + 1)), parent);
    SceneObject* moved = SceneObject::New("Moved", root);
    Reader reader{root, moved, moved, PaintBox(root->name), moved->Add<PartClips>()};
    reader.paints.Add("main", {0.55f, 0.56f, 0.6f}, 0.9f, 0.35f);
    for (const engine::TextLine& line : engine::ReadLines(Resources::Text(path)))
        if (std::string wrong = line.Word(0); !reader.Read(line, wrong))
            Log::Error("Parts", "{}, line {}: {}", path, line.number, wrong);
    return root;
}
