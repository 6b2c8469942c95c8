#pragma once
#include "screens/loot/PanelMenuLootEvents.h"
#include "screens/loot/VaultMonitor.h"
#include "ui/PanelBase.h"

// The layer in front of the vault while a case is opened: the wall of pictures, a hint what to press, and the card of a
// new robot.
class PanelMenuLootOpen : public PanelBase {
public:
    static constexpr float WIDTH_MIN = 512;  // minimum width of the line below the robot's name

    VaultMonitor& Monitor() const { return *monitor; }
    void ShowHint(const char* key);  // null: no hint
    void LootOpened(const Ptr<GachaItem>& item);
    void LootOpenedReset();

    HANDLER(OnButton_Skip);
    HANDLER(OnButton_SkipAll);
    void Update() override;

protected:
    WIDGET(VaultMonitor, monitor);
    WIDGET(UILabel, labelHint);
    WIDGET(SceneObject, buttonGoOn);
    WIDGET(SceneObject, buttonSkipAll);
    WIDGET(UIWidget, widgetCharacter);
    WIDGET(UILabel, labelMeaning);
    WIDGET(UISprite, spriteInlay);
    WIDGET(UILabel, labelName);
    WIDGET(UIWidget, widgetRating);
    WIDGET(UILabel, labelRating);
    WIDGET(UISprite, spriteClass);
    WIDGET(UIGrid, gridStars);
    WIDGETS(UISprite, spriteStars);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;

private:
    bool _isFirstFrame = false;
};

// Asks whether the player keeps the result or returns it and draws again.
class PanelMenuLootReroll : public PanelBase {
public:
    using Answer = Callback<bool /*again*/>;
    void EnableReroll(Answer callback);  // `callback` isn't called if the player leaves the screen

    HANDLER(OnButton_Continue) { Finish(false); }
    HANDLER(OnButton_Reroll);

private:
    WIDGET(UILabel, labelRerolls);
    void RegisterListeners() override;
    void UnRegisterListeners() override;

    void LoadRerolls();  // shows how many second draws the player has left; without any, answers "no"
    void Finish(bool again);
    Answer _callback;
};
