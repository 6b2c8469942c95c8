#pragma once
#include <array>
#include <functional>
#include <glm/vec4.hpp>
#include <string>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"
#include "fight/vfx/VFXTypes.h"

enum class eCardTier : int;
class PartClips;
namespace engine {
class Light;
class Material;
class MeshRenderer;
class Particles;
class Texture;
}  // namespace engine

// Where an arena's effects play.
struct ArenaVfxDockObject {
    eVFXArenaDocks m_vfxDock{};
    std::vector<Ref<SceneObject>> m_dockObjects;
};
class ArensVfxDock : public Component {
public:
    std::vector<ArenaVfxDockObject> m_dockList;
    std::vector<Ref<SceneObject>> GetDockTransforms(eVFXArenaDocks a_dock) const;
};

// A switch for one effect.
class ParticlesTrigger : public Component {
public:
    std::string id;
    Ref<engine::Particles> particleSystem;
    bool isPlaying = false;
    void Play();
    void Stop();
    void Start() override;
};

// The stage of the older fight engine: its light, the big screen above the ring, and the moment of a special move. The
// fight speaks to it through its events.
class ArenaManager : public Component {
public:
    MEMBER_ENUM(BigScreenState, NONE, DEFAULT, PLAYER1_0, PLAYER1_1, PLAYER1_2, PLAYER2_0, PLAYER2_1, PLAYER2_2,
                REVERSAL1, REVERSAL2, TANDEMTAG, LADDER)
    using Picture = Ptr<engine::Material>;

    static Event<int> OnSetBigScreenCountEvent;
    static Event<const std::string&, const Color&, float /*delay*/, float /*length*/> OnSetBigScreenTextEvent;
    static Event<BigScreenState, bool /*force*/> OnSetBigScreenEvent;
    static Event<bool /*enable*/, bool /*star5*/, eCardTier> OnSetSPMomentEvent;
    static Event<bool> OnBigScreenShatterEvent;
    static Event<const std::string& /*clip*/> OnAnimateModifierEvent;

    // The ladder's picture stays until the default one is asked for, or a change is forced.
    void OnSetBigScreen(BigScreenState newState, bool force);
    void OnSetBigScreenCount(int count);
    void OnSetBigScreenText(const std::string& text, const Color& color, float delay, float length);
    void OnSetSPMoment(bool enable, bool star5, eCardTier tier);
    void OnBigScreenShatter(bool);
    void OnAnimateModifier(const std::string& a_animName);
    void OnSetGrayscale(bool enable);
    void SetBigScreenTextFade(float alpha);
    void SetBigScreenFade(float alpha);
    void AddGlow(const Picture& mat);
    void AttachCharacterLight();
    void PlayModifierIntro();
    void SetAmbientLighting();

    BigScreenState State() const { return m_bigScreenState; }
    Picture ScreenPicture() const;

    void Start() override;
    void Destroyed() override;

    // --- set by the arena's scene
    Ref<engine::MeshRenderer> m_mainScreen, m_matRenderer;  // the big screen, and the ring's floor
    Ref<SceneObject> m_mainScreenGlow;
    Ref<engine::Light> m_characterLight;
    Ref<ArensVfxDock> m_arenaVFXDocks;
    Ref<engine::Particles> m_SpecialMomentVFX;
    Picture m_matMaterialSP, m_screenDefault;
    Ptr<const engine::Texture> m_MainScreenShatterTexture;
    std::vector<Ptr<const engine::Texture>> m_pinCountTex;
    std::vector<Ref<SceneObject>> m_turnOffOnLow;
    float m_LeftBoundry = 0, m_rightBoundry = 0;
    glm::vec3 m_cameraOffset{0, 0, 0};
    Color m_topColor, m_midColor, m_bottomColor;

    // --- pictures of the robots: the player's three, then the opponent's; set when the teams are known
    std::array<Picture, 6> ScreenMats;
    bool isFirstRobotFemale = false;  // of the player's team: some pictures and props have a form for her

private:
    void SetDefaultJumbotron();
    void LoadArenaModifier();
    void Show(const Picture& picture);
    void Tween(const std::string& name, float seconds, float (*ease)(float), std::function<void(float)> step);
    Routine RunTween(float seconds, float (*ease)(float), std::function<void(float)> step);
    void ScaleFrom(glm::vec4 from, glm::vec4 to, float seconds, float (*ease)(float));
    Routine DelayedSetBigScreenText(std::string text, Color color, float delay, float length);
    Routine DelayedSetBigScreenTextFade(float duration);

    Picture m_screenReversalP1, m_screenReversalP2, m_screenTandemTag, m_screenLadder, m_matMaterial;
    Ptr<const engine::Texture> m_screenDefaultTex;
    glm::vec4 m_screenDefaultScale{1, 1, 0, 0};
    Ref<PartClips> m_modifierAnim;
    std::string m_modifierIntroAnim;
    bool m_isStar5 = false;
    BigScreenState m_bigScreenState = BigScreenState::NONE;
};
