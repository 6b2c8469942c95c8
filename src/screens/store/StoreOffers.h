#pragma once
#include <optional>
#include <utility>
#include <vector>

#include "core/PerRun.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "player/offers/OfferTypes.h"
#include "player/offers/UpgradeOffer.h"
#include "ui/events/UIManagerEvents.h"

class CharacterDetails;
class GachaItem;
enum class eGameMode : int;

// Decides when an offer appears. It waits until the player isn't busy with a popup, a tutorial or an animation. It
// exists as long as the menu.
class StoreOffers : public Component {
public:
    static void Suggest(eIngameOfferPlacement moment, const IngameOfferCondition& condition = {});
    static void SuggestFor(const GachaItem& found);  // suggests an offer for a robot that was in a loot case
    // Called when the player leaves the page of a robot. Suggests what it lacks for the next rank, or for an overdrive
    // or skill if `overdrive` is true.
    static void SuggestUpgrade(const CharacterDetails& robot, bool overdrive);

    // Offers help before a title fight, but only once for each title. Returns true if the offer is shown, and then
    // calls `fight` when the player continues.
    static bool AttemptTitleOffer(eGameMode mode, const Callback<>& fight);
    // The player wants the offer, but has to get gold first. It is shown again when the player comes back to the same
    // page, or to the title fight.
    static void KeepForLater(const UpgradeOfferItem& offer, bool isForTitle);
    static bool IsTitleOfferLeft();  // the player has left to get gold for the offer before a title fight
    static void SuggestStart(eGameMode mode, int difficulty);  // the player has chosen a team for an episode or event

    void Destroyed() override;
    void Update() override;

private:
    bool IsFree() const;
    bool ShowAgain();  // shows the offer again for which the player has left to get gold

    // State that is kept when the menu is unloaded.
    struct Kept {
        std::vector<std::pair<eIngameOfferPlacement, IngameOfferCondition>> moments;
        std::optional<UpgradeOfferItem> forLater;  // the offer for which the player is getting gold
        UIManagerEvents::MenuState leftOn{};       // the page where `forLater` was shown
        double nextFrom = 0;                       // no offer appears by itself before this moment of Time::Unscaled
        bool hasLostFight = false;                 // the player has lost a fight, and may be offered help
        int lostAt = -1;                           // place of the last fight on the map
        float quiet = 0;                           // seconds since the player was last busy
    };
    static PerRun<Kept> kept;
    static const bool hears;
    static bool Shown(bool isShown);
};
