#pragma once
#include <array>
#include <optional>

#include "fight/events/PanelGameControlsEvents.h"
#include "screens/fight/SceneTaps.h"
#include "ui/PanelBase.h"

class ActionButton;

// The buttons of a fight: light punch, heavy punch, guard and special move.
class PanelGameControls : public PanelBase, public PanelGameControlsEvents {
public:
    void Update() override;

private:
    WIDGET(SceneObject, m_controlsObj);
    WIDGET(SceneObject, m_objAllControl);
    // The lesson finds these objects by their names.
    WIDGET(SceneObject, LeftPunchButton);
    WIDGET(SceneObject, RightPunchButton);
    WIDGET(SceneObject, BlockButton);
    WIDGET(SceneObject, SPButton);
    WIDGET(UISprite, m_objSpProgress);
    WIDGET(UISprite, m_objSpButton);
    WIDGET(UISprite, m_spEffectSprite);
    WIDGETS(SceneObject, objKey, Optional);
    WIDGET(SceneObject, objMoves);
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

    std::array<Ref<ActionButton>, 4> buttons;  // light punch, heavy punch, guard, special move
    std::string _striteName;
    std::optional<glm::vec3> posSpecial;
    int spLevel = 0;  // highest special move for which the player has the energy: 1 to 3; 0: none
    bool showsButtons = true, isInScene = false, isNotNow = false, isOtherLying = false;
    int blows = 0;  // presses of the attack keys
    bool hidesKeys = false;
    SceneTaps taps;
};
