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
class EpisodeNode;
class GachaItem;
enum class eGameMode : int;

// The moments at which an offer may come. It comes when the player has nothing else before him: no popup, no lesson, no
// fireworks. It is there while the menu is.
class StoreOffers : public Component {
public:
    static void Suggest(eIngameOfferPlacement moment, const IngameOfferCondition& condition = {});
    static void SuggestFor(const GachaItem& found);  // a robot out of a case
    // The player leaves a robot, and lacks what it needs: for its next rank, or on the other page for its overdrive.
    static void SuggestUpgrade(const CharacterDetails& robot, bool overdrive);

    // What helps before a title fight, once for each title: whoever tries again after a defeat wants to fight. True
    // when it is shown; then `fight` comes when the player goes on.
    static bool AttemptTitleOffer(eGameMode mode, const Callback<>& fight);
    // The player wants it, and goes for gold: it comes again when he is back where it came, or before the next title
    // fight.
    static void KeepForLater(const UpgradeOfferItem& offer, bool isForTitle);
    static bool IsTitleOfferLeft() { return kept.forTitle.has_value(); }
    static void SuggestStart(eGameMode mode, int difficulty);  // he has chosen his team

    void Destroyed() override;
    void Update() override;

private:
    bool IsFree() const;
    bool ShowAgain();  // what the player has left for the store, once he is back on that page

    // What outlives the menu, and with it this.
    struct Kept {
        std::vector<std::pair<eIngameOfferPlacement, IngameOfferCondition>> moments;
        std::optional<UpgradeOfferItem> forLater, forTitle;  // the player has gone for gold
        UIManagerEvents::MenuState leftOn{};                 // the page of the first
        double nextFrom = 0;                                 // Time::Unscaled; until then none comes by itself
        bool hasLostFight = false;                           // of any kind; it counts once he has seen how it ended
        int lostAt = -1;                                     // the place on the map
        float quiet = 0;                                     // seconds in which nothing else wanted his attention
    };
    static PerRun<Kept> kept;
    static const bool hearsFights;
    static bool Shown(bool isShown);
};
