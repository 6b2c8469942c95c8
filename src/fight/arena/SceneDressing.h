#pragma once
#include <functional>
#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <string>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

namespace engine {
class Material;
class MeshRenderer;
}  // namespace engine

// Small parts that scenes carry to look alive at little cost. They run by themselves.

// Steps through the cells of a picture. Both axes move at each step: a sheet of one row runs through its columns.
class SheetAnimation : public Component {
public:
    float _SwitchSpeedInSeconds = 0.25f;
    int _NumRows = 1, _NumColumns = 1;
    glm::vec2 m_Offset{0, 0}, m_Tiling{1, 1};
    Ptr<engine::Material> m_Material;

    void UpdateSpriteOffset();

protected:
    void Run();  // the first step at once
    virtual bool ScalesPicture() const { return false; }
};

// One material for a whole crowd of cards.
class CrowdSpriteAnimation : public SheetAnimation {
public:
    Ptr<engine::Material> m_SourceMaterial;
    std::vector<Ref<engine::MeshRenderer>> m_Renderers;
    void Start() override;
};

class SpriteAnimation : public SheetAnimation {
public:
    Ref<engine::MeshRenderer> m_Renderer;
    void Start() override;

private:
    bool ScalesPicture() const override { return true; }
};

// A picture that runs sideways.
class UVAnimation : public Component {
public:
    float _OffsetSpeed = 5;
    glm::vec2 m_Offset{1, 1};
    Ref<engine::MeshRenderer> m_Renderer;
    Ptr<engine::Material> m_Material;
    void Start() override;
    void Update() override;
};

// Fills places with figures, a few a frame.
class MeshSpawner : public Component {
public:
    using Template = std::function<SceneObject*()>;  // makes one figure
    std::vector<Template> prefabs;
    std::vector<Ref<SceneObject>> spawnPositions;  // none: this object's children
    int numberToSpawn = 100, maxSpawnedPerFrame = 5;
    bool spawnInstantly = false, randomizeAnimation = true, randomSpawnPositions = true;
    void Start() override;

private:
    Routine Spawn();
    void SpawnOne();
    std::size_t next_ = 0;
};

// Values that shaders of shadows and reflections read.
class BlobShadow : public Component {
public:
    float groundPlane = 0.01f;
    void Start() override;
};
class ShadowLocation : public Component {
public:
    void Start() override;
};
// What smooth surfaces reflect, by its name.
class CustomReflectionCube : public Component {
public:
    std::string m_reflectionSource;
    void Start() override;
};

// Where a solid's baked light stands, for scenes that have some.
class LightMapData : public Component {
public:
    struct RendererInfo {
        Ref<engine::MeshRenderer> renderer;
        int lightmapIndex = -1;
        glm::vec4 lightmapOffsetScale{1, 1, 0, 0};
    };
    RendererInfo m_RendererInfo;
    void GetInfo();
};
struct LightMapDataContainerObject {
    std::vector<int> lightmapIndexes;
    std::vector<glm::vec4> lightmapOffsetScales;
};
