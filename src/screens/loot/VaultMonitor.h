#pragma once
#include <vector>

#include "engine/base/Event.h"
#include "engine/widgets/Widgets.h"
#include "player/items/Gacha.h"

class PanelMenuItemObject;

// The wall above a case that is being opened. Pictures of what the case can hold run over it.
class VaultMonitor : public engine::UIView {
public:
    static constexpr float Step = 256;  // distance between two pictures

    void InitMonitor();
    void LoadMonitor(std::vector<VaultItem> order);  // an empty list keeps the old pictures
    void SpinScreen();
    void StopScreen(const VaultItem& item);  // stops at `item`, after some other pictures have passed
    void Hurry() { _pace = 6; }
    void ResetMonitor();
    Callback<> onTick;  // for each picture that passes the middle while the wall slows down
    bool SpinActive() const { return _spinActive; }

    static int ClampIndex(int index, int add, int count) { return ((index + add) % count + count) % count; }

private:
    WIDGET(UIWidget, objItems);
    WIDGET(UISprite, spriteBackground);
    WIDGET(UISprite, spriteBorder);
    WIDGET(SceneObject, objArrows);
    VALUE(float, monitorScrollSpeed, 2600);
    VALUE(float, monitorScrollStartTime, 0.6f);
    VALUE(Color, colorMonitorDefault, 0.23f, 0.29f, 0.39f, 1);
    VALUE(Color, colorMonitorStop, 1, 0.77f, 0.2f, 1);
    VALUE(Color, colorBackgroundOff, 0.45f, 0.45f, 0.5f, 1);
    VALUE(Color, colorBackgroundOn, 1, 1, 1, 1);

    void ShowPicture(std::size_t tile, int index);
    void ScrollMonitor(float scroll);
    void Tick();
    void ShowStopped();
    Routine DelayedSpinScreen();
    Routine DelayedStopMonitor(int count, float time);

    std::vector<Ref<PanelMenuItemObject>> itemObjects;
    std::vector<VaultItem> itemOrder;
    int indexItem = 0;
    float _pace = 1;
    bool _spinActive = false, _stopActive = false;
};
