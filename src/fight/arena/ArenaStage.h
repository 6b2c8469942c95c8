#pragma once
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

// What an arena looks like: floor, ropes or walls, lights, crowd and screens, built from content/arenas/NAME.txt;
// docs/bodies.md tells its words. Rules need none of it.
class ArenaStage : public Component {
public:
    static ArenaStage* Current();  // or null

    explicit ArenaStage(const std::string& arena);
    ~ArenaStage() override;
    void Furnish(const std::string& file);  // with what this kind of match needs: it comes down from the roof
    void TakeBelt();                        // somebody has it in his hands: it no longer hangs there

    // 0 to 1: how loud the crowd is. It calms down by itself.
    void Excite(float amount);
    void Celebrate() { calm_ = 1; }                 // from now on
    void TouchRopes(glm::vec3 ball, float radius);  // every frame that somebody is there
    void ShakeRopes(float metres);
    const std::vector<Ref<ArenaScreen>>& Screens() const { return screens_; }
    std::vector<Ref<SceneObject>> GetDockTransforms(eVFXArenaDocks a_dock) const;  // where effects of that place play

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

    Ref<ArenaStage> before_;  // the present one again when this one has gone
    PaintBox paints_;
    ArenaDepth depth_;
    std::vector<Ref<ArenaCrowd>> crowds_;
    std::vector<Ref<ArenaScreen>> screens_;
    std::vector<Ref<ArenaRope>> ropes_;
    std::vector<std::pair<eVFXArenaDocks, Ref<SceneObject>>> docks_;
    // All of one paint are one solid; where no chip draws them, the arena's two ends are others, and seldom seen.
    std::vector<SolidPart> floors_;  // of plain pictures, until all lines are read
    std::map<std::pair<const engine::Material*, int>, Ptr<engine::Mesh>> solids_;
    Ref<SceneObject> furniture_;
    float excitement_ = 0.25f, calm_ = 0.22f;  // of the crowd: now, and when nothing happens
};
