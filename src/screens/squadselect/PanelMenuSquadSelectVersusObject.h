#pragma once
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"

class CharacterDetails;

// One side of the comparison: who he is, how strong, how healthy, and in turn his other stats.
class SelectVersusInfoSingle : public engine::UIView {
public:
    void SetInfo(const CharacterDetails& details, int advantage);  // of its class: above 0 it beats the other one
    void ToggleStat(const CharacterDetails& details, bool next);
    void FadeStat(float alpha, float seconds);

protected:
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelRating);
    WIDGET(UISprite, spriteClass);
    WIDGET(UISprite, spriteAdvantageUp);
    WIDGET(UISprite, spriteAdvantageDown);
    WIDGET(UIGrid, gridStars);
    WIDGETS(UISprite, spriteStars);
    WIDGET(UISprite, spriteHero);
    WIDGET(UIProgressBar, barHealth);
    WIDGET(UILabel, labelHealth);
    WIDGET(UILabel, labelPower);
    WIDGET(UIWidget, widgetStat);
    WIDGET(UILabel, labelStat);
    WIDGET(UILabel, labelStatValue);

private:
    MEMBER_ENUM(eStatState, LEVEL, RANK, CRIT_CHANCE, CRIT_DAMAGE, SPECIAL, COUNT)
    eStatState statState = eStatState::LEVEL;
};

// The player's robot against the opponent's.
class PanelMenuSquadSelectVersusObject : public engine::UIView {
public:
    void EnableVersus(const Ptr<CharacterDetails>& player, const Ptr<CharacterDetails>& opponent);
    void LateUpdate() override;

    HANDLER(OnButton_SynergyPlayer);
    HANDLER(OnButton_SynergyOpponent);

protected:
    WIDGET(SelectVersusInfoSingle, infoPlayer);
    WIDGET(SelectVersusInfoSingle, infoOpponent);

private:
    using Robots = std::vector<Ptr<CharacterDetails>>;
    static constexpr float TIME_STAT = 4, TIME_FADE = 0.5f;
    static void ShowSynergies(const Ptr<CharacterDetails>& robot, const Robots& team);
    Routine DelayedToggleStat();
    void ToggleStats(bool next);

    float statTimer = TIME_STAT;
    Ptr<CharacterDetails> playerDetails, oppDetails;
};
