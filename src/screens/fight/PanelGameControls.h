#pragma once
#include <array>
#include <optional>

#include "fight/events/PanelGameControlsEvents.h"
#include "screens/fight/SceneTaps.h"
#include "ui/PanelBase.h"

class ActionButton;

// The buttons that fight: light and heavy punch, block, special moves. Keys and a game pad press them as well. What
// leads the robot, a stick or a direction pad, is the JoystickController's.
class PanelGameControls : public PanelBase, public PanelGameControlsEvents {
public:
    void Update() override;

private:
    WIDGET(SceneObject, m_controlsObj);
    WIDGET(SceneObject, m_objAllControl);
    // The tutorial finds them by these names below the controls.
    WIDGET(SceneObject, LeftPunchButton);
    WIDGET(SceneObject, RightPunchButton);
    WIDGET(SceneObject, BlockButton);
    WIDGET(SceneObject, SPButton);
    WIDGET(UISprite, m_objSpProgress);
    WIDGET(UISprite, m_objSpButton);
    WIDGET(UISprite, m_spEffectSprite);
    WIDGETS(SceneObject, objKey, Optional);  // the keys, shown on a desktop
    WIDGET(SceneObject, objMoves);           // what the keys do, for who sees no buttons
    WIDGET(UIWidget, widgetKeys);
    WIDGET(UILabel, labelBreaks);
    VALUE(std::vector<Color>, spColor);

    void InitializePanel() override;
    void DestroyPanel() override;

    ActionButton* MakeButton(SceneObject& node, int index);
    void OnKey(int key, bool down);
    void ShowButtons(bool show);
    void PlaceButtons(float seconds);
    void OnControlEnable(bool enable);
    void OnSPEnable(bool enable, int level);
    void OnSetUiHandles();
    void SetSpButtonSprite(int iSPVal);
    void OnTutorialSpEnabled();
    void OnTutorialDpadEnable(bool value);
    void OnBattleMeterInit(bool player, bool sp1Locked, bool sp2Locked, float points);
    void OnUpdateBattleMeter(bool player, float fill);
    Color ColorOf(int level) const;

    std::array<Ref<ActionButton>, 4> buttons;  // light, heavy, block, special
    std::string _striteName;
    std::optional<glm::vec3> posSpecial;  // among the other buttons
    int spLevel = 0;                      // 1 to 3; 0: the gauge has none
    bool showsButtons = true, isInScene = false, isNotNow = false, isOtherLying = false;
    int blows = 0;           // that the player has asked for by keys
    bool hidesKeys = false;  // their list: he knows them until one breaks a guard, or his robot lies behind it
    SceneTaps taps;          // of the special move's key
};
