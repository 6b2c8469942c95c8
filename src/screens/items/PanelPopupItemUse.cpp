#include "screens/items/PanelPopupItemUse.h"

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "robots/CharacterDetails.h"
#include "screens/items/PanelMenuItemObject.h"

LAYOUT_CLASS(PanelPopupItemUse);

void PanelPopupItemUse::ShowPopup(const ItemInfo& info, const CharacterDetails& character, int count,
                                  Callback<const ItemInfo&> use) {
    _info = info;
    _info.QuantityMax = 0;
    _use = std::move(use);
    auto& tile = Layout::Make<PanelMenuItemObject>(*objItem);
    tile.EnableItem(_info), tile.ToggleInput(false);
    labelTitle->SetText(ToUpper(ItemLook::GetTitle(_info)));
    std::string reason =
        info.Item == eItemCategory::OVERDRIVE_MATERIAL ? ShowOverdrive(character) : ShowSkill(character);
    if (reason.empty() && count < 1) reason = "k_POP_ITEMUSE_NONE";
    objValid->SetActive(reason.empty());
    SetActive(labelInvalid, !reason.empty());
    if (!reason.empty()) labelInvalid->SetText(Localize(reason));
}

// Shows how much material for overdrive the robot has taken. Returns the text key that says why it can't take more, or
// an empty text if it can.
std::string PanelPopupItemUse::ShowOverdrive(const CharacterDetails& robot) {
    int applied = robot.AppliedODMats(), most = GameVariables::Instance().CharData.MAX_OVERDRIVE_ITEM_COUNT;
    labelRequirement->SetText(Localize("k_POP_ITEMUSE_OD_TOTAL", applied, most));
    labelDesc->SetText(ItemLook::GetDesc(_info));
    tableExtra->SetActive(false);
    return robot.RoomForCores() < 1 ? "k_POP_ITEMUSE_OD_MAX" : "";
}

std::string PanelPopupItemUse::ShowSkill(const CharacterDetails& robot) {
    RobotSkill skill = robot.Skill(_info.Item);
    bool isAwake = robot.m_OverDriveLevel > 0, hasBonus = isAwake && skill.applied > 0 && !skill.IsFull();
    labelRequirement->SetText(isAwake ? Localize("k_POP_ITEMUSE_SKILL_TOTAL", skill.applied, skill.most)
                                      : Localize("k_POP_ITEMUSE_OD_REQ"));
    labelDesc->SetText(ItemLook::GetDesc(_info, hasBonus));
    tableExtra->SetActive(hasBonus);
    labelExtra1->SetText(FormatText("{0:0.#}%", skill.Bonus() * 100));
    labelExtra2->SetText(FormatText("{0:0.#}%", skill.Bonus(1) * 100));
    return !isAwake ? "k_POP_ITEMUSE_OD_INVALID" : skill.IsFull() ? "k_POP_ITEMUSE_SKILL_MAX" : "";
}

void PanelPopupItemUse::OnButton_UseItem() {
    auto use = std::exchange(_use, {});
    ItemInfo info = _info;
    OnButton_Close();  // closes first, so that the player sees the effect on the robot's page
    use(info);
}
