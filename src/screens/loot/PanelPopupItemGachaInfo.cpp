#include "screens/loot/PanelPopupItemGachaInfo.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/widgets/Layout.h"
#include "screens/items/PanelMenuItemObject.h"

LAYOUT_CLASS(PanelPopupItemGachaInfo);
LAYOUT_CLASS(PanelPopupItemGachaInfoObject);

void PanelPopupItemGachaInfo::ShowPopup(const Gacha& gacha) {
    labelTitle->SetText(Localize("k_LOOT_" + std::string(NameOf(gacha.m_eGachaCollectionType))));
    objHidden->SetActive(gacha.HideRates);
    auto groups = gacha.HideRates ? std::vector<GachaItemInfoGroup>() : gacha.GetGachaProbabilityInfo();
    std::ranges::stable_sort(groups, GachaItemInfoGroup::Before);
    int index = 0;
    for (const GachaItemInfoGroup& group : groups) {
        if (group.Info.empty()) continue;
        Layout::Make<PanelPopupItemGachaInfoObject>(*gridContents).InitInfo(index++, group);
    }
    gridContents->Reposition();
    scrollContents->ResetPosition();
}

void PanelPopupItemGachaInfoObject::InitInfo(int index, const GachaItemInfoGroup& info) {
    _info = info;
    objTitleDefault->SetActive(!info.Featured);
    objTitleFeatured->SetActive(info.Featured);
    const ItemInfo& first = info.Info.front().Info;
    bool robots = first.IsRobot();
    labelTitle->SetText(GameVariables::GetItemCatName(first.Item, robots ? -1 : first.Subtype1,
                                                      robots ? info.Subtype2Shared() : first.Subtype2));
    labelProbability->SetText(FormatText("{0}%", info.Probability));
    contentIndexMax = int((info.Info.size() + INIT_ITEMS - 1) / INIT_ITEMS);
    for (std::size_t i = 0; i < INIT_ITEMS; ++i) {
        auto& tile = Layout::Make<PanelMenuItemObject>(*gridItems);
        tile.ToggleInput(false);
        itemObjects.push_back(&tile);
    }
    ShowPage(0);
    if (contentIndexMax > 1) StartRoutine("DelayedUpdateContents", DelayedUpdateContents(index));
}

void PanelPopupItemGachaInfoObject::ShowPage(int page) {
    bool withChance = _info.Featured || _info.ShowItemProbability;
    for (std::size_t i = 0; i < INIT_ITEMS; ++i) {
        std::size_t at = i + INIT_ITEMS * std::size_t(page);
        bool shown = at < _info.Info.size();
        if (shown) itemObjects[i]->EnableItem(_info.Info[at].Info);
        else itemObjects[i]->DisableItem();
        if (i < labelItems.size())
            labelItems[i]->SetText(shown && withChance ? FormatText("{0:0.##}%", _info.Info[at].Probability) : "");
    }
    labelPageNo->SetText(contentIndexMax > 1 ? FormatText("{0}/{1}", page + 1, contentIndexMax) : "");
}

// The rows turn their pages one after another.
Routine PanelPopupItemGachaInfoObject::DelayedUpdateContents(int index) {
    co_await Seconds(float(index) * 0.75f);
    for (int page = 1;; page = (page + 1) % contentIndexMax) {
        co_await Seconds(TIME_TOGGLE);
        ShowPage(page);
    }
}
