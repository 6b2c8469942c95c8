#pragma once
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"
#include "progression/PlayedMap.h"
#include "robots/RobotStats.h"

class CharacterDetails;
class EnhancementData;
class PanelMenuSquadCardObject;
enum class eEnhancementPlayer : int;

// An icon for something that makes one side stronger or weaker in this fight.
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

// One side of the comparison of two robots.
class SelectVersusInfoSingle : public engine::UIView {
public:
    // `inTeam`: the robot's stats with the effects of its team; `now`: its stats with the effects of the opponent, too.
    void SetInfo(const CharacterDetails& details, const RobotStats& inTeam, const RobotStats& now);
    void ToggleBadges(const CharacterDetails& details, bool player, const EnhancementData* enhancement);
    const RobotStats& Stats() const { return stats; }
    int ByTeam() const { return byTeam; }  // how much the team raises the rating
    // The robot's stats are shown in turn. Shows the current one, or with `next` the one that follows.
    void ToggleStat(const CharacterDetails& details, bool next, bool hasSynergy);
    void BeginStats();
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

    MEMBER_ENUM(eStatState, SYNERGY, LEVEL, RANK, CRIT_CHANCE, CRIT_DAMAGE, SPECIAL, COUNT)
    eStatState statState = eStatState::SYNERGY;
    std::size_t badges = 0;
    int byTeam = 0;
    RobotStats stats;
};

// Compares the player's robot with the opponent.
class PanelMenuSquadSelectVersusObject : public engine::UIView {
public:
    // Neither robot may be null.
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
    WIDGET(SceneObject, buttonAbilityPlayer);  // shown if an enhancement applies at this map node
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

// A slot in a team fight, with an opponent and the robot that the player sends against it.
class PanelMenuSquadSelectVersusTagObject : public engine::UIView {
public:
    void InitTag(int index);
    void EnableTag(const Ptr<CharacterDetails>& opponent);
    void DisableTag() { indexTeam = -1, Object().SetActive(false); }
    void EnablePlayer(const Ptr<CharacterDetails>& details);  // null: the slot is empty
    void DisablePlayer() { objPlayer->SetActive(false); }     // for a slot in which no robot of the player fights
    void LowerPlayer(float height);
    void HighlightPlayer(bool highlight);

    int indexTeam = -1;  // position of the player's robot in the team; -1: none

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
