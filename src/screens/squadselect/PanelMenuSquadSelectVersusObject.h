#pragma once
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"
#include "progression/PlayedMap.h"
#include "robots/RobotStats.h"

class CharacterDetails;
class EnhancementData;
class PanelMenuSquadCardObject;
enum class eEnhancementPlayer : int;

// Something that makes one side stronger or weaker in this fight; a press says what.
class PanelMenuSquadSelectVersusBonusObject : public engine::UIView {
public:
    void EnableBadge(const std::string& icon, const std::string& tip, bool isBonus);
    HANDLER(OnButton_Select);

private:
    WIDGET(UISprite, spriteBkg);
    WIDGET(UISprite, spriteIcon);

    std::string _title;
    bool _isBonus = true;
};

// One side of the comparison: who he is, how strong, how healthy, and in turn his other stats.
class SelectVersusInfoSingle : public engine::UIView {
public:
    // As strong as his team makes him, and as he is against the other one.
    void SetInfo(const CharacterDetails& details, const RobotStats& inTeam, const RobotStats& now);
    // The boosts that work for the player, or how the opponent differs from the book, and what the place does to this
    // side.
    void ToggleBadges(const CharacterDetails& details, bool player, const EnhancementData* enhancement);
    const RobotStats& Stats() const { return stats; }
    int ByTeam() const { return byTeam; }  // how much more he is rated here than on his own page
    // Both sides tell the same at the same time: what a team adds, if either has something of it.
    void ToggleStat(const CharacterDetails& details, bool next, bool hasSynergy);
    void BeginStats();  // with the first one
    void FadeStat(float alpha, float seconds);

private:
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
    WIDGET(UIGrid, gridBonus);
    WIDGETS(PanelMenuSquadSelectVersusBonusObject, bonusObjects);

    void AddBadge(const std::string& icon, const std::string& tip, bool isBonus);
    void AddBoosts(const CharacterDetails& details);

    // First what a team adds: it is in the rating above, and no other stat would explain it.
    MEMBER_ENUM(eStatState, SYNERGY, LEVEL, RANK, CRIT_CHANCE, CRIT_DAMAGE, SPECIAL, COUNT)
    eStatState statState = eStatState::SYNERGY;
    std::size_t badges = 0;  // that are shown
    int byTeam = 0;
    RobotStats stats;
};

// The player's robot against the opponent's.
class PanelMenuSquadSelectVersusObject : public engine::UIView {
public:
    // Both are known. While nobody of the player may fight there is nothing to compare, and the page hides all of it.
    void EnableVersus(const Ptr<CharacterDetails>& player, const Ptr<CharacterDetails>& opponent);
    void Enabled() override;
    void LateUpdate() override;

    HANDLER(OnButton_AbilityPlayer);
    HANDLER(OnButton_AbilityOpponent);
    HANDLER(OnButton_SynergyPlayer);
    HANDLER(OnButton_SynergyOpponent) { ShowSynergies(oppDetails, PlayedMap::MatesOfOther()); }

private:
    WIDGET(SelectVersusInfoSingle, infoPlayer);
    WIDGET(SelectVersusInfoSingle, infoOpponent);
    WIDGET(SceneObject, buttonAbilityPlayer);  // where the place changes abilities
    WIDGET(SceneObject, buttonAbilityOpponent);

    using Robots = std::vector<Ptr<CharacterDetails>>;
    static constexpr float TIME_STAT = 4, TIME_FADE = 0.5f;
    static const EnhancementData* Enhancement();
    static void ShowAbilities(const Ptr<CharacterDetails>& robot, const RobotStats& stats, eEnhancementPlayer side);
    static void ShowSynergies(const Ptr<CharacterDetails>& robot, const Robots& team);
    Routine DelayedToggleStat();
    void ToggleStats(bool next);

    float statTimer = TIME_STAT;
    Ptr<CharacterDetails> playerDetails, oppDetails;
};

// A place in a team fight: an opponent, and the robot that the player sends against him.
class PanelMenuSquadSelectVersusTagObject : public engine::UIView {
public:
    void InitTag(int index);
    void EnableTag(const Ptr<CharacterDetails>& opponent);
    void DisableTag() { indexTeam = -1, Object().SetActive(false); }
    void EnablePlayer(const Ptr<CharacterDetails>& details);  // none: the place is free
    void DisablePlayer() { objPlayer->SetActive(false); }     // nobody of his stands there
    void LowerPlayer(float height);                           // than the opponent
    void HighlightPlayer(bool highlight);

    int indexTeam = -1;  // who of the team stands there; -1: nobody

    HANDLER(OnButton_Select);

private:
    WIDGET(SceneObject, objOpponent);
    WIDGET(SceneObject, objPlayer);
    WIDGET(SceneObject, objSquad);
    WIDGET(SceneObject, objAdd);
    WIDGET(UISprite, spriteHighlight);

    int _index = 0;
    Ref<PanelMenuSquadCardObject> squadPlayer, squadOpponent;
};
