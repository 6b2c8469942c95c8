#pragma once
#include <string>

#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"
#include "fight/view/PostProcessSettings.h"

// Finishes the picture of the camera beside it by a settings asset: glow, light and colours, on top of the scene's
// look.
class PostProcessingScriptable : public Component {
public:
    static constexpr const char* NormalPath = "PostProcessSettings/PostProcessSettings";
    static constexpr const char* SpecialPath = "PostProcessSettings/PostProcessSettings_Special";
    static constexpr const char* GrayPath = "PostProcessSettings/PostProcessSettings_Gray";

    std::string m_PPSettingsPath;  // empty: the settings that the scene gave
    Ptr<const PostProcessSettings> m_PPSettings;

    void RefreshAssets();  // after the path has changed; without its asset the component switches itself off
    void Refresh();        // the same settings anew
    void TakeScene();      // after the scene has set its look anew

    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;

private:
    friend class PostProcessingRegistry;
    struct Look {
        float exposure = 1, saturation = 1, bloom = 0.6f, contrast = 1, glowFrom = 0.85f;
    };
    Look scene_, shown_;  // as it was before, and as this has made it
    bool m_bIsRegistered = false, isApplied_ = false;
};

// All of them, to be switched together: for the pause and by the quality setting.
class PostProcessingRegistry {
public:
    static void Register(PostProcessingScriptable* pp);
    static void Unregister(PostProcessingScriptable* pp);
    static void EnableAllPPs() { SetAll(true); }
    static void DisableAllPPs() { SetAll(false); }
    static std::size_t Count();

private:
    static void SetAll(bool enabled);
};
