#include "screens/items/PanelPopupItemReward.h"

#include <algorithm>
#include <utility>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/items/Gacha.h"
#include "player/items/ItemLists.h"
#include "player/items/RewardItem.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "robots/RobotTexts.h"
#include "screens/frame/MainButton.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/items/RewardFlight.h"
#include "screens/squad/RobotHead.h"
#include "screens/squad/RobotPlate.h"
#include "screens/squad/SquadLook.h"
#include "ui/TileList.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuPlayerEvents.h"

LAYOUT_CLASS(PanelPopupItemReward);

using Category = eItemCategory;

namespace {

// The robot, if the player didn't own it before this reward. Otherwise null, also for other items.
Ptr<CharacterDetails> NewRobot(const ItemInfo& item) {
    auto owned = item.IsRobot()
                     ? PlayerData::Instance->GetOwnedCharacter(eCharacterNames(item.Subtype1), eRarity(item.Subtype2))
                     : nullptr;
    return owned && owned->Quantity() <= item.Quantity ? owned->m_character : nullptr;
}

// The player's best robot or, before the player owns any, the one that was lent for the first fight.
SquadInfo WhoHasWon() {
    const SquadInfo& best = PlayerData::Instance->m_bestCharacter;
    const TUTORIAL_DATA& lesson = GameVariables::Instance().TutorialData;
    return best.Valid() ? best : SquadInfo(lesson.TutorialChar_1, lesson.Tutorial_CharRarity_1);
}

}  // namespace

void PanelPopupItemReward::ShowPopup(const std::string& title, const std::string& info, std::vector<ItemInfo> items) {
    labelTitle->SetText(title);
    ShowInfo(info);
    SetTimeInfo("");
    if (textureBest) textureBest->SetPicture(SquadLook::Portrait(WhoHasWon()));
    std::erase_if(items, [](const ItemInfo& item) { return item.Item == Category::NONE; });
    if (_sorts) ItemLists::Sort(items);
    for (const ItemInfo& item : items)
        if (auto robot = widgetRobot ? NewRobot(item) : nullptr) _robots.push_back(robot);
    _isOneRobot = items.size() == 1 && _robots.size() == 1;
    _items = std::move(items);
    LoadPage();
    Filled();
}

void PanelPopupItemReward::ShowPopup(const std::string& title, const std::string& info,
                                     const std::vector<Ptr<GachaItem>>& items) {
    std::vector<ItemInfo> infos;
    for (const Ptr<GachaItem>& item : items)
        if (item) infos.emplace_back(*item);
    ShowPopup(title, info, ItemLists::Merge(std::move(infos)));
}

void PanelPopupItemReward::ShowPopup(const std::string& title, const std::string& info,
                                     const std::vector<RewardItem>& items) {
    ShowPopup(title, info, ItemLists::Merge({items.begin(), items.end()}));
}

// The width beside the picture of the player's best robot, up to a margin at the edge of the screen.
static float WidthBeside() { return UIRoot::Screen().x - RobotPlate::Room() - 120; }

// Shows why the player gets the reward, with one reason a line. If not all lines fit, the last one says how many are
// missing.
static void ShowReasons(UILabel& label, std::string reasons) {
    constexpr int MostLines = 4;
    label.SetText(reasons);
    for (int left = 1; label.LineCount() > MostLines && reasons.find('\n') != std::string::npos; ++left) {
        reasons.erase(reasons.rfind('\n'));
        label.SetText(reasons + "\n" + Localize("k_REWARD_MORE_REASONS", left));
    }
}

void PanelPopupItemReward::ShowInfo(const std::string& info) {
    if (textureBest) labelTitle->SetWidth(WidthBeside()), labelInfo->SetWidth(WidthBeside());
    const float height = labelInfo->Height();
    labelInfo->SetHeight(1000);
    ShowReasons(*labelInfo, info);
    const int further = std::max(labelInfo->LineCount() - 1, 0);
    const float more = float(further) * labelInfo->LineHeight();
    if (further > 1) fullRows = 2.3f;
    labelInfo->SetHeight(height + more);
    labelInfo->SetPlace(labelInfo->Place() + glm::vec2(0, more / 2));
    labelTitle->SetPlace(labelTitle->Place() + glm::vec2(0, more));
}

void PanelPopupItemReward::SetTimeInfo(const std::string& text) {
    if (labelTime) labelTime->SetText(text);
}

// Chooses the rows and the size of the items. If there are few, they stand beside the picture of the player's best
// robot.
void PanelPopupItemReward::Arrange(int count) {
    const int beside = textureBest ? int(WidthBeside() / cell.x) : 0, full = int(fullRows);
    const int wide = textureBest ? std::max(columns, int((UIRoot::Screen().x - 120) / cell.x)) : columns;
    const int inLine = count <= beside * full ? beside : count <= columns * full ? columns : wide;
    rows = (count + inLine - 1) / std::max(inLine, 1);
    gridItems->maxPerLine = (count + rows - 1) / std::max(rows, 1);
    tileScale = count == 1 ? 1.4f : std::min(1.0f, fullRows / float(std::max(rows, 1)));
    gridItems->cellWidth = cell.x * tileScale, gridItems->cellHeight = cell.y * tileScale;
}

void PanelPopupItemReward::LoadPage() {
    if (columns == 0)
        columns = std::max(gridItems->maxPerLine, 1), cell = {gridItems->cellWidth, gridItems->cellHeight};
    auto most = std::size_t(columns * Rows), count = std::min(_items.size(), most);
    Arrange(int(count));
    for (std::size_t i = itemObjects.size(); i < count; ++i)
        AddTile(itemObjects, *gridItems).Object().name = fmt::format("{:02}_Reward", i);
    for (std::size_t i = 0; i < itemObjects.size(); ++i) {
        PanelMenuItemObject& tile = *itemObjects[i];
        if (i >= count) {
            tile.DisableItem();
            continue;
        }
        tile.EnableItem(_items[i]);
        tile.TellNamePointed();
        tile.ToggleInput(false);
        TweenScale::Begin(&tile.Object(), 0, tileScale);
        TweenAlpha::Begin(&tile.Object(), 0, 1);
    }
    _items.erase(_items.begin(), _items.begin() + std::ptrdiff_t(count));
    gridItems->Reposition();
    PlaceAround();
}

void PanelPopupItemReward::PlaceAround() {
    const float width = float(gridItems->maxPerLine) * gridItems->cellWidth;
    const bool isBeside = textureBest && width < WidthBeside();
    const float x = isBeside ? RobotPlate::Room() / 2 : 0;
    if (textureBest) SetActive(textureBest, isBeside);
    const glm::vec3 at = gridItems->transform().LocalPosition();
    gridItems->transform().SetLocalPosition({textureBest ? x : at.x, at.y, 0});
    float half = float(rows) * gridItems->cellHeight / 2, middle = gridItems->transform().LocalPosition().y;
    if (spriteBand) spriteBand->SetSize({spriteBand->Width(), 2 * half + 92});
    if (objTitle) objTitle->transform.SetLocalPosition({x, middle + half + 20, 0});
    if (buttonContinue) buttonContinue->transform.SetLocalPosition({x, middle - half - 90, 0});
}

// Called when the popup opens, and again when it comes back after it was hidden. Then it goes on with the same new
// robot, or shows all items at once without their animation.
void PanelPopupItemReward::Appear() {
    constexpr double IgnoredSeconds = 0.6;
    _seenAt = Time::Unscaled() + IgnoredSeconds;
    MainButton::Rest(IgnoredSeconds);
    if (buttonContinue) buttonContinue->SetActive(false);
    if (widgetRobot) SetActive(widgetRobot, false);
    if (_stage == eStage::WAIT || _stage == eStage::ROBOTS) return NextRobot();
    ForceLoadItems();
}

void PanelPopupItemReward::NextRobot() {
    bool any = !_robots.empty();
    if (!any && _isOneRobot) return Finish();
    if (widgetContent) TweenAlpha::Begin(&widgetContent->Object(), any ? 0 : 0.25f, any ? 0 : 1);
    if (widgetRobot) SetActive(widgetRobot, any), SetActive(gridItems, !any);
    if (buttonContinue) buttonContinue->SetActive(any);
    if (!any) {
        PlaceAround();
        return Reveal();
    }
    _stage = eStage::ROBOTS;
    if (buttonContinue) buttonContinue->transform.SetLocalPosition({0, -462, 0});
    ShowRobot(*_robots.front());
}

void PanelPopupItemReward::ShowRobot(const CharacterDetails& robot) {
    textureRobot->SetPicture(SquadLook::Portrait(robot.GetCharacterTexture()));
    labelRobot->SetText(ToUpper(robot.GetNameDisplay()));
    const std::string& info = labelInfo->Text();
    labelRobotReason->SetText(labelTitle->Text() + (_isOneRobot && !info.empty() ? "\n" + info : ""));
    labelRobotClass->SetText(RobotTexts::GetClassName(robot.m_characterColors));
    spriteRobotClass->SetSprite(SquadLook::GetTypeSprite(robot.m_characterColors));
    labelRobotRating->SetNumber(SquadLook::GetRating(robot.m_CharRating));
    RobotHead::ShowStars(robot, *gridRobotStars, spriteRobotStars, *spriteRobotHero);
    TweenScale::Begin(&widgetRobot->Object(), 0, 0.6f);
    TweenScale::Begin(&widgetRobot->Object(), 0.35f, 1)->With(Ease::Back);
    TweenAlpha::Begin(&widgetRobot->Object(), 0, 0);
    TweenAlpha::Begin(&widgetRobot->Object(), 0.2f, 1);
    UISounds::Play("Vault_Reward");
    if (vfxClaim) vfxClaim->PlayParticle(widgetRobot->transform().Position());
}

std::vector<Ref<PanelMenuItemObject>> PanelPopupItemReward::Shown() const {
    std::vector<Ref<PanelMenuItemObject>> shown;
    for (auto& tile : itemObjects)
        if (tile && tile->Object().IsActive()) shown.push_back(tile);
    return shown;
}

Routine PanelPopupItemReward::DelayedLoadItems() {
    _stage = eStage::REVEAL;
    for (auto& tile : Shown()) {
        StartRoutine(DelayedLoadItem(tile));
        co_await RealSeconds(0.075);
    }
    co_await RealSeconds(0.175);
    ForceLoadItems();
}

Routine PanelPopupItemReward::DelayedLoadItem(Ref<PanelMenuItemObject> tile) {
    TweenScale::Begin(&tile->Object(), 0.125f, 1.2f * tileScale);
    co_await RealSeconds(0.125);
    TweenScale::Begin(&tile->Object(), 0.125f, tileScale);
}

void PanelPopupItemReward::ForceLoadItems() {
    _stage = eStage::SHOWN;
    StopAllRoutines();
    for (auto& tile : Shown()) {
        TweenScale::Begin(&tile->Object(), 0, tileScale);
        TweenAlpha::Begin(&tile->Object(), 0, 1);
        tile->ToggleInput(true);
    }
    if (buttonContinue) buttonContinue->SetActive(true);
}

// Whether a press is ignored because it comes just after the popup has appeared. The player probably meant the page
// behind the popup.
bool PanelPopupItemReward::IsMeantForPage() {
    const bool isEarly = Time::Unscaled() < std::exchange(_seenAt, 0);
    return isEarly && _stage == eStage::SHOWN;
}

void PanelPopupItemReward::OnButton_Skip() {
    if (!IsMeantForPage()) OnButton_Center();
}

void PanelPopupItemReward::OnButton_Center() {
    switch (_stage) {
        case eStage::ROBOTS:
            _robots.erase(_robots.begin());
            return NextRobot();
        case eStage::REVEAL:
            return ForceLoadItems();
        case eStage::SHOWN:
            return Continue();
        default:
            return;
    }
}

bool PanelPopupItemReward::EscapeKeyHandler() {
    if (IsMeantForPage()) return false;
    if (HasMore()) OnButton_Center();
    else Finish();
    return false;
}

void PanelPopupItemReward::Continue() {
    RewardFlight::Begin(Shown(), _items.empty());
    itemObjects.clear();
    if (_items.empty()) {
        _stage = eStage::DONE;
        return PopUpBase::OnButton_Close();
    }
    if (buttonContinue) buttonContinue->SetActive(false);
    LoadPage();
    Reveal();
}

void PanelPopupItemReward::Finish() {
    if (_stage == eStage::DONE) return;
    StopAllRoutines();
    LetBarCount();
    PopUpBase::OnButton_Close();
}

void PanelPopupItemReward::LetBarCount() {
    if (_stage == eStage::DONE) return;
    _stage = eStage::DONE;
    PanelMenuPlayerEvents::OnToggleTallyEvent(true);
}

void PanelPopupItemReward::DestroyPanel() {
    LetBarCount();
    PopUpBase::DestroyPanel();
}
