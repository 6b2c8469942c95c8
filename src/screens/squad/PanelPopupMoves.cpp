#include "screens/squad/PanelPopupMoves.h"

#include <algorithm>
#include <iterator>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "engine/base/Text.h"
#include "engine/resources/Resources.h"
#include "engine/widgets/Layout.h"
#include "fight/fighter/Contender.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/moves/ZELTDeck.h"
#include "fight/moves/ZELTMoveData.h"
#include "fight/ring/Card.h"
#include "fight/ring/RingKind.h"
#include "robots/CharacterDetails.h"
#include "screens/settings/FightKeys.h"

LAYOUT_CLASS(PanelPopupMoves);
LAYOUT_CLASS(PanelPopupMovesObjectZELT);

void PanelPopupMovesObjectZELT::EnableMove(const ZELTDeckObject& card, float damage, bool bIsUnlock, const char* info) {
    const StateInfo& move = card.m_StateInfo;
    spriteIcon->SetSprite(move.m_State == CharacterState::SpecialMove3   ? "button_sp_3"
                          : move.m_State == CharacterState::SpecialMove2 ? "button_sp_2"
                                                                         : "button_sp_1");
    float alpha = bIsUnlock ? 1 : 0.6f;
    for (UIWidget* widget :
         std::initializer_list<UIWidget*>{spriteIcon.Get(), spriteDamageIcon.Get(), labelDamage.Get()})
        widget->SetAlpha(alpha);
    spriteBG->SetAlpha(alpha);
    ZELTMoveData name;
    name.moveName = move.m_MoveName;
    labelName->SetText(name.GetLocalizedMoveName(move.m_eLocalizationAltName));
    labelName->SetColor(bIsUnlock ? Color::White : Color{0.5f, 0.5f, 0.5f, 1});
    labelDamage->SetNumber(int(damage));
    SetActive(infoMessage, info);
    if (info) infoMessage->SetKey(info);
    labelName->SetPlace({labelName->Place().x, info ? 16.f : 0.f});
}

void PanelPopupMoves::ShowPopup(const CharacterDetails& details, float power) {
    LoadMoves(details, [&](CharacterState move) -> std::optional<Row> {
        const eSP_LEVEL level = move == CharacterState::SpecialMove3   ? eSP_LEVEL::LEVEL_3
                                : move == CharacterState::SpecialMove2 ? eSP_LEVEL::LEVEL_2
                                                                       : eSP_LEVEL::LEVEL_1;
        if (details.GetSPMaxLevel() < level) return {};
        const bool isOpen = details.m_eSpecialUnlockLevel >= level;
        const float factor = GameVariables::Instance().GetSpecialMoveDamageMultiplier(move);
        return Row{factor * details.SkillFactor(move) * power, isOpen, isOpen ? nullptr : "k_UI_MOVE_LOCKED"};
    });
    ShowBlows();
}

void PanelPopupMoves::ShowPopupInRing(const Contender& robot, const Contender& opponent) {
    const eMatchType match = Fight::Current().setup.matchType;
    const Deck deck = Deck::Of(robot, opponent, match);
    SetActive(objBlows, false);
    LoadMoves(*robot.robot, [&](CharacterState move) -> std::optional<Row> {
        auto card = std::ranges::find_if(
            deck.m_cards, [&](const Card& card) { return card.m_state == move && !card.isStolenSignature; });
        if (card == deck.m_cards.end()) return {};
        const bool isHold = RingKind::Of(match).hasSubmissions && card->IsSubmission();
        const Card::Part part = isHold ? Card::Part::Hold : Card::Part::Move;
        const float damage = card->GetDamage(part, robot) * robot.robot->SkillFactor(move) * robot.damage;
        return Row{damage, true,
                   !isHold                  ? nullptr
                   : card->m_loopDamageMove ? "k_UI_MOVE_EACH_TWIST"
                                            : "k_UI_MOVE_EACH_SECOND"};
    });
}

void PanelPopupMoves::LoadMoves(const CharacterDetails& details,
                                const std::function<std::optional<Row>(CharacterState move)>& rowOf) {
    labelTitle->SetText(ToUpper(details.GetNameDisplay()) + " " + Localize("k_MOVES"));
    auto deck = Resources::Load<ZELTDeck>(ZELTDeck::RobotsFolder + details.m_currentDeckKey);
    auto add = [&](CharacterState move, UIGrid& grid) {
        const std::optional<Row> shown = rowOf(move);
        if (!shown || !deck || deck->m_characterDeckCollection.empty()) return;
        for (const ZELTDeckObject& card : deck->m_characterDeckCollection[0].m_playerDeckList) {
            if (card.m_StateInfo.m_State != move) continue;
            auto* row = Layout::Create<PanelPopupMovesObjectZELT>("03_UI_Assets/Prefabs/Popup/PanelPopupMovesObject",
                                                                  &grid.Object());
            if (row) row->EnableMove(card, shown->damage, shown->isOpen, shown->info);
        }
    };
    add(CharacterState::SpecialMove3, *gridSignature);
    add(CharacterState::SpecialMove1, *gridSpecial);
    add(CharacterState::SpecialMove2, *gridSpecial);
    for (auto& [label, grid] : {std::pair(labelSignature, gridSignature), std::pair(labelSpecial, gridSpecial)}) {
        SetActive(label, grid->Object().ChildCount() > 0);
        SetActive(grid, grid->Object().ChildCount() > 0);
        grid->Reposition();
    }
    tableContent->Reposition();
    scrollView->ResetPosition();
}

void PanelPopupMoves::ShowBlows() {
    std::vector<std::string> blows = FightKeys::LightBlows(), keys = FightKeys::KeysOfBlows();
    std::ranges::move(FightKeys::HeavyBlows(), std::back_inserter(blows));
    for (std::size_t i = 0; i < std::min(blows.size(), labelsBlow.size()); ++i)
        labelsBlow[i]->SetText(blows[i]), labelsKey[i]->SetText(keys[i]);
}
