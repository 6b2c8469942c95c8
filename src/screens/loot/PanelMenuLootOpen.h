#pragma once
#include "screens/loot/PanelMenuLootEvents.h"
#include "screens/loot/VaultMonitor.h"
#include "ui/PanelBase.h"

// Over everything while a case is opened: the running pictures, what to do, and the card of a new robot. A touch
// anywhere goes on.
class PanelMenuLootOpen : public PanelBase {
public:
    static constexpr float WIDTH_MIN = 512;  // of the line below his name

    VaultMonitor& Monitor() const { return *monitor; }
    void ShowHint(const char* key);  // null: none
    void LootOpened(const Ptr<GachaItem>& item);
    void LootOpenedReset();

    HANDLER(OnButton_Skip);     // to the next part
    HANDLER(OnButton_SkipAll);  // to what came out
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
    WIDGET(UIWidget, widgetRating);  // his class and his rating, side by side
    WIDGET(UILabel, labelRating);
    WIDGET(UISprite, spriteClass);
    WIDGET(UIGrid, gridStars);
    WIDGETS(UISprite, spriteStars);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;

private:
    bool _isFirstFrame = false;
};

// After a case that allows it: keep what came, or give it back and draw again.
class PanelMenuLootReroll : public PanelBase {
public:
    using Answer = Callback<bool /*again*/>;
    void EnableReroll(Answer callback);  // answered once

    HANDLER(OnButton_Continue) { Finish(false); }
    HANDLER(OnButton_Reroll);

private:
    WIDGET(UILabel, labelRerolls);
    void RegisterListeners() override;
    void UnRegisterListeners() override;

    void LoadRerolls();  // without any left it answers no
    void Finish(bool again);
    Answer _callback;
};
