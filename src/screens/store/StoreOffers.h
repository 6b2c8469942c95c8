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

// Decides when an offer of the store appears by itself.
class StoreOffers : public Component {
public:
    static void Suggest(eIngameOfferPlacement moment, const IngameOfferCondition& condition = {});
    static void SuggestFor(const GachaItem& found);
    // Suggests an offer of what the robot lacks for the next rank, or for an overdrive or skill if `overdrive` is true.
    static void SuggestUpgrade(const CharacterDetails& robot, bool overdrive);

    // Offers help before a title fight. For the same fight, it does so again only if the player has left to get gold
    // for the offer.
    static bool AttemptTitleOffer(eGameMode mode, const Callback<>& fight);
    // Keeps an offer that the player wants but can't pay yet, until the player has got gold.
    static void KeepForLater(const UpgradeOfferItem& offer, bool isForTitle);
    static bool IsTitleOfferLeft();  // the player has left to get gold for the offer before a title fight
    static void SuggestStart(eGameMode mode, int difficulty);
    static void ForgetDefeat();  // offers no help after the last fight, although the player has lost it

    void Destroyed() override;
    void Update() override;

private:
    bool IsFree() const;
    bool ShowAgain();

    struct Kept {
        std::vector<std::pair<eIngameOfferPlacement, IngameOfferCondition>> moments;
        std::optional<UpgradeOfferItem> forLater;  // the player is getting gold for this offer
        UIManagerEvents::MenuState leftOn{};       // the page where `forLater` was shown
        double nextFrom = 0;                       // no offer appears by itself before this moment of Time::Unscaled
        bool hasLostFight = false;                 // the player has lost a fight, and may be offered help
        int lostAt = -1;                           // index of the map node where the last fight was
        float quiet = 0;                           // seconds since the player was last busy
    };
    static PerRun<Kept> kept;
    static const bool hears;
    static bool Shown(bool isShown);
};
