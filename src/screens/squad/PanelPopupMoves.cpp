#include "screens/squad/PanelPopupMoves.h"

#include <algorithm>
#include <iterator>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "engine/base/Text.h"
#include "engine/resources/Resources.h"
#include "engine/widgets/Layout.h"
#include "fight/moves/ZELTDeck.h"
#include "fight/moves/ZELTMoveData.h"
#include "robots/CharacterDetails.h"
#include "screens/settings/FightKeys.h"

LAYOUT_CLASS(PanelPopupMoves);
LAYOUT_CLASS(PanelPopupMovesObjectZELT);

void PanelPopupMovesObjectZELT::EnableMove(const CharacterDetails& details, float power, const ZELTDeckObject& card,
                                           bool bIsUnlock) {
    const StateInfo& move = card.m_StateInfo;
    spriteIcon->SetSprite(move.m_State == CharacterState::SpecialMove3   ? "button_sp_3"
                          : move.m_State == CharacterState::SpecialMove2 ? "button_sp_2"
                                                                         : "button_sp_1");
    float alpha = bIsUnlock ? 1 : 0.6f;
    for (UIWidget* widget :
         std::initializer_list<UIWidget*>{spriteIcon.Get(), spriteDamageIcon.Get(), labelDamage.Get()})
        widget->SetAlpha(alpha);
    spriteBG->SetAlpha(alpha);  // keeps the colour that all rows in popups have
    ZELTMoveData name;
    name.moveName = move.m_MoveName;
    labelName->SetText(name.GetLocalizedMoveName(move.m_eLocalizationAltName));
    labelName->SetColor(bIsUnlock ? Color::White : Color{0.5f, 0.5f, 0.5f, 1});
    const float factor = GameVariables::Instance().GetSpecialMoveDamageMultiplier(move.m_State);
    labelDamage->SetNumber(int(factor * details.SkillFactor(move.m_State) * power));
    infoMessage->SetActive(!bIsUnlock);
    labelName->SetPlace({labelName->Place().x, bIsUnlock ? 0.f : 16.f});
}

void PanelPopupMoves::ShowPopup(const CharacterDetails& details, float power) {
    labelTitle->SetText(ToUpper(details.GetNameDisplay()) + " " + Localize("k_MOVES"));
    LoadMoves(details, power);
}

void PanelPopupMoves::LoadMoves(const CharacterDetails& details, float power) {
    auto deck = Resources::Load<ZELTDeck>(ZELTDeck::RobotsFolder + details.m_currentDeckKey);
    eSP_LEVEL limit = details.GetSPMaxLevel(), open = details.m_eSpecialUnlockLevel;
    auto add = [&](CharacterState state, eSP_LEVEL level, UIGrid& grid) {
        if (!deck || deck->m_characterDeckCollection.empty() || limit < level) return;
        for (const ZELTDeckObject& card : deck->m_characterDeckCollection[0].m_playerDeckList) {
            if (card.m_StateInfo.m_State != state) continue;
            auto* row = Layout::Create<PanelPopupMovesObjectZELT>("03_UI_Assets/Prefabs/Popup/PanelPopupMovesObject",
                                                                  &grid.Object());
            if (row) row->EnableMove(details, power, card, open >= level);
        }
    };
    add(CharacterState::SpecialMove3, eSP_LEVEL::LEVEL_3, *gridSignature);
    add(CharacterState::SpecialMove1, eSP_LEVEL::LEVEL_1, *gridSpecial);
    add(CharacterState::SpecialMove2, eSP_LEVEL::LEVEL_2, *gridSpecial);
    for (auto& [label, grid] : {std::pair(labelSignature, gridSignature), std::pair(labelSpecial, gridSpecial)}) {
        SetActive(label, grid->Object().ChildCount() > 0);
        SetActive(grid, grid->Object().ChildCount() > 0);
        grid->Reposition();
    }
    std::vector<std::string> blows = FightKeys::LightBlows(), keys = FightKeys::KeysOfBlows();
    std::ranges::move(FightKeys::HeavyBlows(), std::back_inserter(blows));
    for (std::size_t i = 0; i < std::min(blows.size(), labelsBlow.size()); ++i)
        labelsBlow[i]->SetText(blows[i]), labelsKey[i]->SetText(keys[i]);
    tableContent->Reposition();
    scrollView->ResetPosition();
}
