#pragma once
#include <cstdint>

#include "economy/Currency.h"
#include "engine/widgets/Widgets.h"
#include "ui/PanelBase.h"

class ZELTTagPlayer;

// Between two rounds: counts down to the next one, and sells a stronger arm and a full repair for it.
class PanelGameRoundEnd : public PanelBase {
public:
    static constexpr int MAX_DISPLAY = 999999;
    static constexpr float TIME_TALLY = 1;

    void AttemptBoostDamage();
    void AttemptBoostHealth();
    void AttemptNextRound(bool forceNext);
    HANDLER(OnButton_Health);
    HANDLER(OnButton_Boost);
    HANDLER(OnButton_Back);
    HANDLER(OnButton_Next);

protected:
    WIDGET(SceneObject, objCurrency);
    WIDGET(UILabel, labelCurrencySoft);
    WIDGET(UILabel, labelCurrencyHard);
    WIDGET(UIGrid, gridBoosts);
    WIDGET(SceneObject, objButtonBoostHealth);
    WIDGET(UILabel, labelBoostHealthCost);
    WIDGET(UISprite, spriteBoostHealthCost);
    WIDGET(SceneObject, objButtonBoostDamage);
    WIDGET(UILabel, labelBoostDamageCost);
    WIDGET(UISprite, spriteBoostDamageCost);
    WIDGET(SceneObject, objRoundTimer);
    WIDGET(UILabel, labelRoundTimer);

    void RegisterListeners() override;
    void UnRegisterListeners() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

private:
    struct Balance {  // as it is shown: it runs towards the true one
        double shown = 0;
        std::int64_t total = 0;
    };
    void LoadTimer();
    void LoadBoosts(bool init);
    void LoadCurrency(bool boostsValid);
    void ShowPrice(const Currency& price, UILabel& label, UISprite& icon);
    Routine DelayedTimer();
    void StartTally(bool soft, std::int64_t total);
    Routine DelayedTally(bool soft);
    void Pay(const Currency& price, const std::string& sink);
    static ZELTTagPlayer* ActiveRobot();

    float timerToNextRound = 0;
    Balance soft, hard;
    bool _boostDamageActive = false, _boostHealthActive = false;
    Currency _costBoostDamage, _costBoostHealth;
};
