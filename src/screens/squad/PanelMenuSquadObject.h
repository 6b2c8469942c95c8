#pragma once
#include <optional>

#include "core/CharacterTypes.h"
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"
#include "robots/RobotStats.h"
#include "screens/squad/SquadLook.h"

class CharacterDetails;
class COwnedCharacter;

// The card of a robot.
class PanelMenuSquadObject : public engine::UIView, public SquadLook {
public:
    virtual bool SquadLarge() const { return false; }

    void InitSquad(eCharacterNames id, eRarity rarity, bool owned);  // sets the robot, but draws nothing yet
    void InitSquad(const Ptr<CharacterDetails>& details, bool owned);
    void ChangeState(eSquadState newState);
    // Without `stats`, the card shows the robot's own.
    void Show(eSquadState state, const Ptr<CharacterDetails>& details);
    void Show(eSquadState state, const Ptr<CharacterDetails>& details, const RobotStats& stats);
    void DisableSquad() { ChangeState(eSquadState::NONE); }
    void EnableSquadAll();
    void EnableSquadInfo(const Ptr<CharacterDetails>& details, const RobotStats& stats) {
        Show(eSquadState::INFO, details, stats);
    }
    void EnableSquadInfoTag(const Ptr<CharacterDetails>& details, const RobotStats& stats) {
        Show(eSquadState::INFO_TAG, details, stats);
    }
    void EnableSquadHidden(const Ptr<CharacterDetails>& details) { Show(eSquadState::HIDDEN, details); }
    void EnableSquadDefeated(const Ptr<CharacterDetails>& details) { Show(eSquadState::INACTIVE, details); }
    void EnableSquadSelect(const Ptr<CharacterDetails>& details, const RobotStats& stats) {
        Show(eSquadState::SELECT, details, stats);
    }

    virtual void RefreshSquad(const Ptr<COwnedCharacter>& owned);
    virtual void RefreshSquad(const Ptr<CharacterDetails>& details);
    virtual void ShowClassAdvantageOnPreFight(int /*classBonus*/) {}
    virtual void EnableSquadInactive(bool inactive);  // shows in grey that the robot can't be chosen; the state stays
    virtual void UpdateHeal(float /*share*/) {}

    eRarity Rarity() const { return _rarity; }
    bool Owned() const { return _owned; }
    int Rating() const { return _rating; }
    // Replaces the rating, for stats that depend on where the robot fights.
    void ShowRating(int rating) { labelRating->SetNumber(_rating = rating); }
    eSquadState State() const { return _state; }

protected:
    WIDGET(UISprite, spriteFrame);
    WIDGET(UISprite, spriteFrameOverlay, Optional);
    WIDGET(UITexture, textureCharacter);
    WIDGET(SceneObject, widgetInfo, Optional);
    WIDGET(UISprite, spriteInfoBkg, Optional);
    WIDGET(UILabel, labelRating);
    WIDGET(UISprite, spriteType);
    WIDGET(UIGrid, gridStars);
    WIDGETS(UISprite, spriteStars);
    WIDGET(UISprite, spriteHero);
    WIDGET(UILabel, labelName, Optional);
    WIDGET(SceneObject, widgetHidden, Optional);

    // The stats that the card shows; null: the robot's own.
    const RobotStats* Stats() const { return _stats ? &*_stats : nullptr; }

private:
    void ColourByState(eRarity rarity);

    eCharacterNames _id = eCharacterNames::None;
    eRarity _rarity = eRarity::NONE;
    bool _owned = false;
    int _rating = 0;
    std::optional<RobotStats> _stats;
    eSquadState _state = eSquadState::NONE;
};
