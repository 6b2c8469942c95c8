#pragma once
#include "screens/squad/PanelMenuSquadObject.h"

enum class eGameMode : int;

// The large robot card for lists.
class PanelMenuSquadListObject : public PanelMenuSquadObject {
public:
    static bool CanRankUp(const CharacterDetails& robot);  // the player has the materials and the cash for it
    bool SquadLarge() const override { return true; }
    void RefreshSquad(const Ptr<COwnedCharacter>& owned) override;
    void RefreshSquad(const Ptr<CharacterDetails>& details) override;

    // In versus modes, shows icons of the squads that the robot is in.
    void ToggleBadges(eGameMode mode, eCharacterNames id, eRarity rarity);
    void ResetBadges();
    void ToggleCooldown(eGameMode mode);

private:
    // Hides the health bar at full health.
    void ShowHealth(const CharacterDetails* robot);
    WIDGET(UIProgressBar, barHealth);
    WIDGET(UILabel, labelKnockedOut);
    WIDGET(UIWidget, widgetUpgrade);
    WIDGET(SceneObject, objUpgradeMaxed);
    WIDGET(SceneObject, objUpgradeAvailable);
    WIDGET(SceneObject, objUpgradeUnavailable);
    WIDGET(UIWidget, widgetCooldown);
    WIDGET(UIWidget, widgetDefense);
    WIDGET(UIWidget, widgetRivals);
    WIDGET(UIWidget, widgetNewBadge);

    // A tooltip with the remaining time of rest. Null: the robot isn't resting.
    void TellRest(const Ptr<COwnedCharacter>& resting);
    Routine DelayedUpdateSquad(Ptr<COwnedCharacter> owned);
};
