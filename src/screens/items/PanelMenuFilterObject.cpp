#include "screens/items/PanelMenuFilterObject.h"

#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIPin.h"
#include "engine/widgets/UIRoot.h"
#include "hub/GameManager.h"
#include "robots/RobotTexts.h"
#include "screens/items/ItemLook.h"
#include "screens/squad/SquadLook.h"
#include "ui/UIGridWrap.h"
#include "ui/UISounds.h"

// A button for one sort key. Pressing the active one again reverses the order.
class PanelMenuFilterSortObject : public engine::UIView {
public:
    void EnableSort(eFilterSort sort, const std::string& text);
    void ToggleSort(const FilterSortInfo& info);
    void DisableSort() { Object().SetActive(false); }
    eFilterSort Sort() const { return _sort; }
    HANDLER(OnButton_Select);

private:
    WIDGET(UILabel, labelSort);
    WIDGET(UISprite, spriteSort);
    WIDGET(UISprite, spriteBorder);

    eFilterSort _sort = eFilterSort::RATING;
};

class PanelMenuFilterTypeObject : public engine::UIView {
public:
    VALUE(eFilterType, type, eFilterType::NONE);
    VALUE(int, typeIndex, 0);
    void InitFilter(eFilterMode mode);
    void ToggleFilter(bool toggle);
    HANDLER(OnButton_Select);

protected:
    WIDGET(UISprite, spriteBorder);
    WIDGET(UISprite, spriteFilter);
    WIDGET(UILabel, labelFilter);
};

LAYOUT_CLASS(PanelMenuFilterObject);
LAYOUT_CLASS(PanelMenuFilterSortObject);
LAYOUT_CLASS(PanelMenuFilterTypeObject);

void PanelMenuFilterSortObject::EnableSort(eFilterSort sort, const std::string& text) {
    _sort = sort;
    labelSort->SetText(text);
    Object().SetActive(true);
}

void PanelMenuFilterSortObject::ToggleSort(const FilterSortInfo& info) {
    spriteSort->transform().SetLocalAngles({0, 0, info.Direction == 1 ? 180 : 0});
    spriteSort->SetAlpha(info.Active ? 1 : 0.3f);
    spriteBorder->SetSprite(info.Active ? "SubTabOn" : "SubTabOff");
    labelSort->SetColor(info.Active ? Color::Black : Color::White);
}

void PanelMenuFilterSortObject::OnButton_Select() {
    if (auto* filter = Object().GetInParents<PanelMenuFilterObject>()) filter->FilterSort(*this, _sort);
}

void PanelMenuFilterTypeObject::InitFilter(eFilterMode mode) {
    bool items = mode == eFilterMode::INVENTORY;
    std::string text;
    if (type == eFilterType::CLASS) text = RobotTexts::GetClassName(eCharacterColors(typeIndex));
    if (type == eFilterType::TIER)
        text = items ? ItemLook::GetTier(eTierType(typeIndex)) : RobotTexts::GetRarityName(eRarity(typeIndex));
    std::string kind = "k_FILTER_" + std::string(NameOf(eItemCategory(typeIndex)));
    if (type == eFilterType::TYPE && !items) text = RobotTexts::GetShowTypeName(eShowType(typeIndex));
    else if (type == eFilterType::TYPE && Localization::Has(kind)) text = Localize(kind);
    labelFilter->SetText(text);
    bool classes = type == eFilterType::CLASS, shows = type == eFilterType::TYPE && !items;
    spriteFilter->SetSprite(classes ? SquadLook::GetTypeSprite(eCharacterColors(typeIndex))
                            : shows ? SquadLook::GetShowSprite(eShowType(typeIndex))
                                    : "");
    if (classes || shows) return;
    labelFilter->SetPlace({0, labelFilter->Place().y});
    labelFilter->SetAlign(0);
}

void PanelMenuFilterTypeObject::ToggleFilter(bool toggle) {
    spriteBorder->SetSprite(toggle ? "ButtonBlue" : "SubTabOff");
}

void PanelMenuFilterTypeObject::OnButton_Select() {
    if (auto* filter = Object().GetInParents<PanelMenuFilterObject>()) filter->FilterType(*this, type, typeIndex);
}

void PanelMenuFilterObject::InitFilters(eFilterMode mode, FilterSorts& sorts, FilterChoices& filters, UIGridWrap* grid,
                                        UIGridWrap* gridAlt, OnFilterToggle toggle, OnFilterCallback callback) {
    _mode = mode, _sort = &sorts, _filter = &filters, _grid = grid, _gridAlt = gridAlt;
    posGrid = grid->transform().LocalPosition();
    if (gridAlt) posGridAlt = gridAlt->transform().LocalPosition();
    posEmpty = labelFilterEmpty->transform().LocalPosition();
    bool items = mode == eFilterMode::INVENTORY;
    labelFilterEmpty->SetText(Localize(items ? "k_FILTER_EMPTY_ITEM" : "k_FILTER_EMPTY_SQUAD"));
    for (auto& group : {objClassBasic, objFilterTier, objFilterType}) group->SetActive(items);
    for (auto& group : {objFilterRarity, objFilterShow}) group->SetActive(!items);
    GameManager* hub = GameManager::Instance.Get();
    objFilterRarityStar5->SetActive(hub && hub->m_EnableFiveStarRating);
    objFilterRarityStar6->SetActive(hub && hub->m_EnableSixStarRating);
    InitSort();
    RefreshFilters();
    for (auto* button : tableContent->Object().GetAllInChildren<PanelMenuFilterTypeObject>(true))
        button->InitFilter(mode);
    for (UIGrid* each : tableContent->Object().GetAllInChildren<UIGrid>()) each->Reposition();
    auto tables = tableContent->Object().GetAllInChildren<UITable>();
    for (auto table = tables.rbegin(); table != tables.rend(); ++table) (*table)->Reposition();
    panelScroll->ResetPosition();
    Slide(0);
    objScroll->SetActive(false), buttonFilterReset->Object().SetActive(false);
    UIRoot::OnResize.Add(this, [this] { Slide(0); });
    _callbackToggle = std::move(toggle);
    _callback = std::move(callback);
}

void PanelMenuFilterObject::LowerButtons(float by) {
    for (SceneObject* button : {buttonFilterToggle.Get(), &buttonFilterReset->Object()}) {
        button->Get<engine::UIPin>()->at.y -= by;
        engine::UIPin::ResolveBelow(*button);
    }
}

void PanelMenuFilterObject::InitSort() {
    for (int i = 0; i < 4; ++i) {
        auto& button = Layout::Make<PanelMenuFilterSortObject>(*gridSort);
        button.Object().name = std::to_string(i) + "_Sort";
        button.DisableSort();
        sortObjects.push_back(&button);
    }
    if (_mode == eFilterMode::INVENTORY) {
        LoadSort(0, eFilterSort::TYPE, Localize("k_TYPE"));
        LoadSort(1, eFilterSort::TIER, Localize("k_TIER"));
    } else {
        LoadSort(0, eFilterSort::RATING, Localize("k_RATING"));
        LoadSort(1, eFilterSort::TIER, Localize("k_RARITY"));
        LoadSort(2, eFilterSort::RANK, Localize("k_RANK"));
        LoadSort(3, eFilterSort::LEVEL, Localize("k_LEVEL"));
    }
    gridSort->Reposition();
}

void PanelMenuFilterObject::LoadSort(int index, eFilterSort sort, const std::string& text) {
    sortObjects[std::size_t(index)]->EnableSort(sort, text);
}

void PanelMenuFilterObject::RefreshFilters() {
    for (auto& button : sortObjects) {
        const FilterSortInfo* info = _sort->Find(button->Sort());
        button->ToggleSort(info ? *info : FilterSortInfo());
    }
    for (auto* button : tableContent->Object().GetAllInChildren<PanelMenuFilterTypeObject>(true)) {
        const std::vector<int>* chosen = _filter->Find(button->type);
        button->ToggleFilter(chosen && std::ranges::count(*chosen, button->typeIndex) > 0);
    }
    const FilterSortInfo* usual = _sort->Find(DefaultSort());
    bool isUsual = _filter->empty() && usual && usual->Active && usual->Direction == 1;
    buttonFilterReset->Get<UIButton>()->SetEnabled(!isUsual);
}

eFilterSort PanelMenuFilterObject::DefaultSort() const {
    return _mode == eFilterMode::INVENTORY ? eFilterSort::TYPE : eFilterSort::RATING;
}

void PanelMenuFilterObject::FilterSort(PanelMenuFilterSortObject&, eFilterSort sort) {
    if (!_sort) return;
    FilterSortInfo* chosen = _sort->Find(sort);
    if (chosen && chosen->Active) chosen->Direction = -chosen->Direction;
    for (auto& [key, info] : *_sort) info.Active = false;
    (*_sort)[sort].Active = true;
    RefreshFilters();
    _callback();
}

void PanelMenuFilterObject::FilterType(PanelMenuFilterTypeObject&, eFilterType type, int index) {
    if (!_filter) return;
    std::vector<int>& chosen = (*_filter)[type];
    if (!std::erase(chosen, index)) chosen.push_back(index);
    if (chosen.empty()) _filter->erase(_filter->find(type));
    RefreshFilters();
    _callback();
}

void PanelMenuFilterObject::FilterReset() {
    if (!_sort) return;
    for (auto& [key, info] : *_sort) info = {key == DefaultSort(), 1};
    (*_sort)[DefaultSort()].Active = true;
    _filter->clear();
    RefreshFilters();
    _callback();
}

void PanelMenuFilterObject::FilterTotal(int total, int totalAlt, int emptyCount) {
    _total = total, _totalAlt = totalAlt;
    SetActive(labelFilterEmpty, total + totalAlt <= emptyCount);
}

void PanelMenuFilterObject::DestroyFilters() {
    _callbackToggle = {};
    _callback = {};
    if (_sort) _sort->clear();
    if (_filter) _filter->clear();
    _sort = nullptr, _filter = nullptr;
    sortObjects.clear();
}

void PanelMenuFilterObject::OnButton_FilterToggle() {
    UISounds::Play("Toggle");
    FilterToggle(false);
}

void PanelMenuFilterObject::FilterToggle(bool instant) {
    if (!_grid) return;
    _active = !_active;
    labelFilter->SetText(Localize(_active ? "k_BUTTON_CLOSE" : "k_FILTER"));
    spriteFilterButton->SetSprite(_active ? "IconClose" : "Filter");
    StopRoutine("DelayedToggleFilter");
    StartRoutine("DelayedToggleFilter", DelayedToggleFilter(instant));
}

int PanelMenuFilterObject::Columns() const {
    float width = UIRoot::Screen().x - WidthLeft();
    return std::max(1, int(width / _grid->cellWidth));
}

void PanelMenuFilterObject::Slide(float seconds) {
    if (!_grid) return;
    float half = WidthLeft() / 2, x = half - _grid->cellWidth * float(Columns() - 1) / 2;
    float edge = -UIRoot::Screen().x / 2;
    TweenPosition::Begin(objScroll.Get(), seconds,
                         {edge + WIDTH_FILTER * (_active ? 0.5f : -1), objScroll->transform.LocalPosition().y, 0});
    labelFilterEmpty->SetWidth(UIRoot::Screen().x - WIDTH_FILTER);
    TweenPosition::Begin(&_grid->Object(), seconds, {x, posGrid.y, 0});
    if (_gridAlt) TweenPosition::Begin(&_gridAlt->Object(), seconds, {x, posGridAlt.y, 0});
    TweenPosition::Begin(&labelFilterEmpty->Object(), seconds, posEmpty + glm::vec3(half, 0, 0));
    TweenAlpha::Begin(&buttonFilterReset->Object(), seconds, _active ? 1 : 0);
}

void PanelMenuFilterObject::Widen(int columns) {
    _grid->maxPerLine = columns;
    _grid->Reposition(_total, 0);
}

Routine PanelMenuFilterObject::DelayedToggleFilter(bool instant) {
    float seconds = instant ? 0 : TIME_TOGGLE;
    int before = _grid->maxPerLine, columns = Columns();
    objScroll->SetActive(true), buttonFilterReset->Object().SetActive(true);
    _callbackToggle(_active, columns, seconds);
    Slide(seconds);
    for (float left = seconds; left > 0 && !_gridAlt; left -= Time::UnscaledDelta()) {
        int now = before + int(float(columns - before) * (1 - left / seconds));
        if (now != _grid->maxPerLine) Widen(now);
        co_await NextFrame();
    }
    Widen(columns);
    if (_gridAlt) {
        _gridAlt->maxPerLine = columns;
        _gridAlt->Reposition(_totalAlt, 0);
    }
    _callback();
    if (_active) co_return;
    co_await RealSeconds(seconds);
    objScroll->SetActive(false), buttonFilterReset->Object().SetActive(false);
}
