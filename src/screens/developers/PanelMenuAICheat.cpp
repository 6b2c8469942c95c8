#include "config/GameVariables.h"
#include "core/CharacterTypes.h"
#include "core/MatchTypes.h"
#include "fight/ai/NewAIController.h"
#include "player/PlayerData.h"
#include "player/items/PlayerWallet.h"
#include "progression/EpisodeNode.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/story/NextStoryFight.h"
#include "ui/PanelBase.h"
#include "ui/PopUp.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/UIManagerEvents.h"

// The developers' page, shown if settings.json contains "developer": true.
class PanelMenuAICheat : public PanelBase {
public:
    HANDLER(OnButton_Open);
    HANDLER(AssignSelectedCharacter);
    HANDLER(OnAIToggle) { NewAIController::m_player2_AI = m_AIEnableDisable; }
    HANDLER(ShowPopUp) { PopUp::Show(PopUp::Yes_NO, "A sample popup", &PanelMenuAICheat::OnCommand); }
    HANDLER(OnButton_TestFight) { UIManagerEvents::OnLoadLevelEvent("TestFight"); }

private:
    void InitializePanel() override { NewAIController::m_player2_AI = true; }

    VALUE(bool, isOpen, false);
    VALUE(bool, m_toggleCharacterSelect, false);  // replaces the story's opponent by the developer's choice
    VALUE(bool, m_toggleAIBehaviour, false);
    VALUE(bool, m_toggleAIDifficulty, false);
    VALUE(eCharacterNames, m_charType, eCharacterNames::None);
    VALUE(eRarity, m_rarity, eRarity::STAR_1);
    VALUE(eAiBalanceInfo, m_aiBehaviour, eAiBalanceInfo::NONE);
    VALUE(int, m_difficulty, 0);  // percent
    VALUE(bool, m_AIEnableDisable, true);
    VALUE(std::string, opponent);
    VALUE(std::string, money);
    VALUE(std::string, experiment);

    void Tell();
    static void OnCommand(const std::string& command);
};

LAYOUT_CLASS(PanelMenuAICheat);

namespace {

Ptr<OpponentData> NextOpponent() {
    NextStoryFight next;
    return next.IsThere() && !next.IsReward() ? next.Node()->GetOpponent(0, 0) : nullptr;
}

std::string Sum(const char* name, std::int64_t came, std::int64_t went, std::int64_t left) {
    return fmt::format("{}: {} came, {} went, {} left{}", name, came, went, left,
                       came - went == left ? "" : fmt::format(" ({} unexplained)", left - came + went));
}

}  // namespace

void PanelMenuAICheat::OnButton_Open() {
    isOpen = !isOpen;
    if (isOpen) Tell();
}

void PanelMenuAICheat::Tell() {
    auto next = NextOpponent();
    opponent = next ? fmt::format("Next: {} {}, {}, skill {} %", NameOf(next->m_eName), NameOf(next->m_eRarityType),
                                  NameOf(next->m_aiBehaviour), next->m_aiDifficulty)
                    : "Next: no fight";
    if (next && !m_toggleCharacterSelect) m_charType = next->m_eName, m_rarity = next->m_eRarityType;
    if (next && !m_toggleAIBehaviour) m_aiBehaviour = next->m_aiBehaviour;
    if (next && !m_toggleAIDifficulty) m_difficulty = next->m_aiDifficulty;
    const PlayerData& player = *PlayerData::Instance;
    money = Sum("Gold", player.GoldCredit, player.GoldDebit, player.m_wallet->Gold()) + "\n" +
            Sum("Cash", player.CashCredit, player.CashDebit, player.m_wallet->Cash());
    const std::string& name = GameVariables::Instance().m_Experiment;
    experiment = "Experiment: " + (name.empty() ? "none" : name);
}

// A robot chosen here is made as strong as the opponent that it replaces.
void PanelMenuAICheat::AssignSelectedCharacter() {
    auto next = NextOpponent();
    if (!next) return;
    bool exists = CharMasterCollection::Instance().GetCharacterValid(m_charType, m_rarity);
    if (m_toggleCharacterSelect && exists && (next->m_eName != m_charType || next->m_eRarityType != m_rarity)) {
        float rating = next->m_characterDetails ? next->m_characterDetails->m_CharRating : 0;
        next->Replace(m_charType, m_rarity);
        next->MatchRating(rating);
    }
    if (m_toggleAIBehaviour && m_aiBehaviour != eAiBalanceInfo::NONE && m_aiBehaviour != eAiBalanceInfo::MAX)
        next->m_aiBehaviour = m_aiBehaviour;
    if (m_toggleAIDifficulty) next->m_aiDifficulty = std::clamp(m_difficulty, 0, 100);
    Tell();
}

// Shows the answer in the notification banner.
void PanelMenuAICheat::OnCommand(const std::string& command) {
    PanelNotificationEvents::AddMessage("sample", "Received Command = " + command, 3, 0);
}
