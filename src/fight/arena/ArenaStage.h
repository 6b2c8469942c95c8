#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/render/Renderer.h"
#include "engine/scene/Component.h"
#include "fight/arena/ArenaFile.h"
#include "fight/body/PaintBox.h"

class ArenaCrowd;
class ArenaRope;
class ArenaScreen;
struct SolidPart;
enum class eVFXArenaDocks : int;
namespace engine {
class Mesh;
}

// What an arena looks like. It is built from content/arenas/NAME.txt; see docs/bodies.md.
class ArenaStage : public Component {
public:
    static ArenaStage* Current();  // null if no arena is drawn

    explicit ArenaStage(const std::string& arena);
    ~ArenaStage() override;
    void Furnish(const std::string& file);       // adds the objects in this file, which come down from above
    void TakeBelt();                             // hides the belt that hangs above the ring
    std::optional<glm::vec3> TopOfBelt() const;  // none if no belt hangs above the ring

    // Makes the crowd more excited, by 0 to 1. It calms down by itself.
    void Excite(float amount);
    void Celebrate() { calm_ = 1; }
    // Pushes the ropes aside where this ball touches them. Call it in each frame.
    void TouchRopes(glm::vec3 ball, float radius);
    void ShakeRopes(float metres);
    const std::vector<Ref<ArenaScreen>>& Screens() const { return screens_; }
    std::vector<Ref<SceneObject>> GetDockTransforms(eVFXArenaDocks a_dock) const;

    void Enabled() override { engine::Renderer::ForgetPlace(); }
    void Update() override;

private:
    void Build(const std::string& file);
    bool ReadLine(const engine::TextLine& line, std::string& wrong);
    bool ReadLook(const engine::TextLine& line, std::string& wrong);
    bool ReadLamp(const engine::TextLine& line, std::string& wrong);
    bool ReadCrowd(const engine::TextLine& line, std::string& wrong);
    bool ReadRope(const engine::TextLine& line, std::string& wrong);
    bool ReadScreen(const engine::TextLine& line, std::string& wrong);
    bool ReadDock(const engine::TextLine& line, std::string& wrong);
    bool ReadEffect(const engine::TextLine& line, std::string& wrong);
    void AddSolid(const engine::TextLine& line, std::string& wrong);

    Ref<ArenaStage> before_;  // becomes the current stage again when this one ends
    PaintBox paints_;
    ArenaDepth depth_;
    std::vector<Ref<ArenaCrowd>> crowds_;
    std::vector<Ref<ArenaScreen>> screens_;
    std::vector<Ref<ArenaRope>> ropes_;
    std::vector<std::pair<eVFXArenaDocks, Ref<SceneObject>>> docks_;
    std::vector<SolidPart> floors_;  // only at low quality: floors that are built when all lines have been read
    // Parts with the same paint are one mesh. At low quality, the background and the arena's two ends have separate
    // meshes.
    std::map<std::pair<const engine::Material*, int>, Ptr<engine::Mesh>> solids_;
    Ref<SceneObject> furniture_;
    float excitement_ = 0.25f, calm_ = 0.22f;  // how excited the crowd is, and the value to which this returns
};
