#pragma once
#include "screens/squad/PanelMenuSquadObject.h"

enum class eCharacterNames : int;
enum class eGameMode : int;
enum class eRarity : int;

// The large card of lists, with badges: new, ready for its next rank, resting after versus, in another squad.
class PanelMenuSquadListObject : public PanelMenuSquadObject {
public:
    static bool CanRankUp(const CharacterDetails& robot);  // now: gear and cash are there
    bool SquadLarge() const override { return true; }
    void RefreshSquad(const Ptr<COwnedCharacter>& owned) override;
    void RefreshSquad(const Ptr<CharacterDetails>& details) override;

    void ToggleBadges(eGameMode mode, eCharacterNames id, eRarity rarity);  // in which versus squads it stands
    void ResetBadges();
    void ToggleCooldown(eGameMode mode);

private:
    void ShowHealth(const CharacterDetails* robot);  // that it takes into the next fight; a whole one shows nothing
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

    void TellRest(const Ptr<COwnedCharacter>& resting);  // how long; null: it doesn't rest
    Routine DelayedUpdateSquad(Ptr<COwnedCharacter> owned);
};
