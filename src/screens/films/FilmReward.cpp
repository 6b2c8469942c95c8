#include "screens/films/FilmReward.h"

#include "config/Localization.h"
#include "core/SaveChanges.h"
#include "engine/base/Text.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/items/RewardAnalyser.h"
#include "player/store/StoreDataItem.h"
#include "shop/FilmProducts.h"
#include "shop/adverts/Adverts.h"
#include "ui/PopUpBase.h"
#include "ui/events/PanelMenuPlayerEvents.h"

static void Save() {
    SaveChanges::Changed(SaveChanges::MY_PLAYER | SaveChanges::MY_CHARACTERS | SaveChanges::PROGRESSION, true);
}

void FilmReward::Given(const RewardItem& what, const std::string& won, Kind kind) {
    OnGiven(what, kind);
    Save();
    PopupManager::Ask("PanelPopupOk", "FilmReward",
                      {.title = ToUpper(Localize("k_AdReward")), .body = won, .inFront = true});
}

void FilmReward::GivenTime(const RewardItem& what, std::int64_t seconds) {
    Given(what, Localize("k_FILM_TIME", QVAsyncTimer::ToldTime(seconds)), Kind::Time);
}

void FilmReward::Give(const std::vector<RewardItem>& rewards, Kind kind) {
    PanelMenuPlayerEvents::OnToggleTallyEvent(false);
    for (const RewardItem& reward : rewards) RewardAnalyser::ProcessRewardList({reward}), OnGiven(reward, kind);
    Save();
    if (!PopupManager::Instance) return;
    RewardAnalyser::OnShowCachedReward({.Title = ToUpper(Localize("k_AdReward")), .Rewards = rewards}, {});
    if (PopupManager::Instance->Queue().empty()) return;
    PopupManager::Instance->BringForward(*PopupManager::Instance->Queue().back());
}

// A film is not a purchase: it neither uses up a purchase limit nor raises the price.
void FilmReward::Earn(const StoreDataItem& product, Callback<> answered) {
    std::string placement = GetItemAdPlacement(product);
    ItemInfo info(product);
    RewardItem reward(info.Item, info.Subtype1, info.Subtype2, Adverts::Offer(placement));
    Adverts::ShowVideoRewardAd(placement, [=](bool seen) {
        std::vector<RewardItem> rewards{reward};
        if (seen && placement == Adverts::PLACEMENT_FREE_GOLD && Adverts::CountForWeek())
            rewards.emplace_back(eCurrency::Gold, Adverts::ThisWeek().gold);
        if (seen) Give(rewards);
        answered();
    });
}
