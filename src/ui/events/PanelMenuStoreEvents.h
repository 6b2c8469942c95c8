#pragma once
#include <string>

#include "core/StoreTypes.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "ui/events/ScreenBackEvents.h"

class StoreDataItem;
enum class eItemCategory : int;

struct PanelMenuStoreEvents {
    using Item = Ptr<StoreDataItem>;
    static constexpr const Event<>& OnStoreBackEvent = ScreenBackEvents::OnStoreBackEvent;

    static Event<eItemCategory, int /*subType1, -1: any*/, bool /*instant*/, bool /*popup*/>
        OnStoreCategoryNavigationEvent;
    static Event<const std::string& /*product*/, bool /*instant*/, bool /*popup*/, bool /*the player asked for it*/,
                 int /*packs*/>
        OnStoreProductNavigationEvent;
    static Event<int /*section*/, eStoreDisplay, bool /*instant*/> OnStoreSubNavigationEvent;

    static Event<const Item&, bool /*instant*/, const std::string& /*title*/> OnStoreAttemptInfoEvent;
    static Event<const Item&, int /*packs*/> OnStoreAttemptPurchaseEvent;
    // The player chooses one of two items.
    static Event<const Item&, const Item&, const std::string& /*title*/> OnStoreBundleChoiceEvent;

    static Event<> OnStoreRefreshEvent;  // the products, their prices or their limits may have changed
    static Event<const Item&, int /*packs*/, int /*choice*/> OnStoreItemPurchaseSuccessEvent;
};
