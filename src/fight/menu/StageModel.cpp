#include "fight/menu/StageModel.h"

#include "engine/base/Log.h"
#include "engine/render/Drawable.h"
#include "engine/render/Mesh.h"
#include "engine/resources/Resources.h"
#include "engine/widgets/LineText.h"
#include "fight/body/SolidPart.h"

StageModel::StageModel(const std::string& file) : paints_(file) {
    for (const engine::TextLine& line : engine::ReadLines(Resources::Text("stage/" + file))) {
        std::string wrong = line.Word(0);
        bool good = false;
        if (line.Word(0) == "paint") {
            good = paints_.Read(line, wrong);
        } else if (line.Word(0) == "part") {
            glm::vec3 at(0);
            const std::string* place = line.Value("at");
            good = !place || engine::ReadNumbers(*place, &at.x, 3);
            SceneObject* part = SceneObject::New(line.Word(1), &Object());
            part->transform.SetLocalPosition(at);
            parts_[line.Word(1)] = part;
        } else if (SceneObject* part = Part(line.Word(0))) {
            good = AddSolid(line, *part, wrong);
        }
        if (!good) Log::Error("Stage", "{}.txt, line {}: {}", file, line.number, wrong);
    }
}

SceneObject* StageModel::Part(std::string_view name) const {
    auto found = parts_.find(name);
    return found == parts_.end() ? nullptr : found->second.Get();
}

Ptr<engine::Material> StageModel::Paint(std::string_view name) const {
    auto found = paints_.All().find(name);
    return found == paints_.All().end() ? Ptr<engine::Material>() : found->second;
}

bool StageModel::AddSolid(const engine::TextLine& line, SceneObject& part, std::string& wrong) {
    SolidPart solid;
    if (!solid.Read(line, 1, wrong)) return false;
    auto take = [&](const Mesh& mesh, const glm::mat4& at, const std::string& paint, const std::string& text) {
        auto placed = Make<Mesh>();
        placed->Add(mesh, at);
        SceneObject::New(paint, &part)->Add<engine::MeshRenderer>(placed, paints_.Find(paint, text));
    };
    glm::mat4 mirror(1);
    mirror[0][0] = -1;
    bool known = solid.Each(glm::mat4(1), solid.paint, take);
    if (solid.isBoth) solid.Each(mirror, solid.paint, take);
    if (!known) wrong = solid.shape;
    return known;
}
