#include "fight/body/PartTemplate.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/render/Mesh.h"
#include "engine/resources/Resources.h"
#include "engine/widgets/LineText.h"
#include "fight/body/PaintBox.h"
#include "fight/body/PartClips.h"
#include "fight/body/RobotPiece.h"
#include "fight/body/SolidPart.h"
#include "fight/body/WeaponScript.h"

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
