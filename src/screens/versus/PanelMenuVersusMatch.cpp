#include "screens/versus/PanelMenuVersusMatch.h"

#include "characters/CharacterDetails.h"
#include "characters/GameParts.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "online/frontend/AsyncGameManager.h"
#include "online/frontend/MachineSign.h"
#include "progression/versus/VersusBout.h"
#include "progression/versus/VersusResult.h"
#include "screens/items/ItemLook.h"
#include "screens/squad/PanelMenuSquadObject.h"
#include "ui/TileList.h"

LAYOUT_CLASS(PanelMenuVersusSide);
LAYOUT_CLASS(PanelMenuVersusMatch);

void PanelMenuVersusSide::Show(const std::string& name, int level, const VersusRecord& record,
                               const std::vector<Ptr<CharacterDetails>>& robots) {
    labelName->SetText(name);
    labelLevel->SetText(Localize("k_LEVEL_LABEL", level));
    labelWinStreakBest->SetNumber(record.best);
    labelWinStreak->SetNumber(record.streak);
    labelWinRate->SetText(fmt::format("{} - {}", record.won, record.lost));
    labelRating->SetNumber(int(CharacterDetails::GetTeamRating(robots)));
    while (squadObjects.size() < robots.size())
        if (!AddTile(squadObjects, "03_UI_Assets/Prefabs/Menu/PanelMenuSquadObject", *gridSquad)) return;
    for (std::size_t i = 0; i < squadObjects.size(); ++i) {
        squadObjects[i]->Object().SetActive(i < robots.size());
        if (i >= robots.size()) continue;
        squadObjects[i]->InitSquad(robots[i], false);
        squadObjects[i]->EnableSquadInfo(robots[i]);
    }
    constexpr float fitting = 3.2f;  // cards side by side
    gridSquad->transform().SetLocalScale(glm::vec3(std::min(1.0f, fitting / float(std::max(robots.size(), 1ul)))));
    gridSquad->Reposition();
}

void PanelMenuVersusMatch::EnableMatch() {
    const VersusBout& bout = VersusBout::Current();
    Object().SetActive(true);
    objPlayer->Show(UILabel::Plain(AsyncGameManager::GetUserName()), GameParts::AccountLevel(),
                    VersusProgressDisplay::Now(bout.mode, bout.event.Get()).record, bout.Squad());
    objOpponent->Show(MachineSign::Name(bout.opponent->m_oppDisplayName, bout.opponent->m_bIsBot),
                      bout.opponent->XpLevel, bout.opponent->record, bout.opponent->GetTeamDetails());
    buttonFindNew->SetActive(bout.wanted.empty());
    Currency cost = bout.SearchCost(true);
    spriteFindCost->SetSprite(ItemLook::GetCurrencyIcon(cost.Type, true));
    labelFindCost->SetNumber(int(cost.Amount));
    labelPoints->SetText(Localize("k_VS_WIN_POINTS", VersusResult::PointsOfWin(bout)));
    auto& opponent = objOpponent->Object();
    if (!posOpponentOn) posOpponentOn = opponent.transform.LocalPosition();
    opponent.transform.SetLocalPosition(*posOpponentOn + glm::vec3(900, 0, 0));
    engine::TweenPosition::Begin(&opponent, 0.35f, *posOpponentOn)->With(engine::Ease::Out);
}

void PanelMenuVersusMatch::OnButton_Accept() { OnAccept(); }
void PanelMenuVersusMatch::OnButton_FindNew() { OnFindNew(); }
