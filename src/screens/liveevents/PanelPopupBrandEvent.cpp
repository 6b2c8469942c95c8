#include "screens/liveevents/PanelPopupBrandEvent.h"

#include <ranges>

#include "config/Localization.h"
#include "engine/widgets/Layout.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerTeamSystem.h"
#include "robots/RobotTexts.h"
#include "screens/frame/UIManager.h"
#include "screens/squad/PanelMenuSquadListObject.h"
#include "screens/squad/SquadLook.h"

LAYOUT_CLASS(PanelPopupBrandEventObject);
LAYOUT_CLASS(PanelPopupBrandEvent);

static constexpr const char* INFO_KEYS[] = {"k_POP_BRAND_EV_INFO_1", "k_POP_BRAND_EV_INFO_2", "k_POP_BRAND_EV_INFO_3",
                                            "k_POP_BRAND_EV_INFO_4", "k_POP_BRAND_EV_INFO_5"};
static constexpr const char* INFO_TEXTURES[] = {"NavAlliance", "IconRank", "NavSquad", "IconGift", "IconClock"};

void PanelPopupBrandEventObject::LoadHeadliners(eShowType show, Callback<> select) {
    _select = std::move(select);
    spriteShow->SetSprite(SquadLook::GetShowSprite(show));
    labelShow->SetText(RobotTexts::GetShowTypeName(show));
    auto robots = PlayerData::Instance->GetOwnedCharOfShow(show);  // the best first
    labelHeadliners->SetText(Localize("k_POP_BRAND_EV_OWNED", robots.size()));
    auto others = PlayerData::Instance->GetUnownedCharacters();
    auto other = std::ranges::find(others, show, &CharacterDetails::m_ShowType);
    if (robots.empty() && other == others.end()) return;
    const Ptr<CharacterDetails>& shown = robots.empty() ? *other : robots.front()->m_character;
    auto& card = Layout::Make<PanelMenuSquadListObject>(*objCharacters);
    card.InitSquad(shown, !robots.empty());
    if (robots.empty()) card.EnableSquadDefeated(shown);  // shows a robot in grey that the player doesn't own
    else card.EnableSquadAll();
}

void PanelPopupBrandEvent::InitializePanel() {
    PopUpBase::InitializePanel();
    if (auto* shows = PlayerData::Instance->m_PlayerTeamSystem->GetMyActiveShowTypeList())
        for (eShowType show : *shows | std::views::take(2)) {  // the player chooses between two shows
            Layout::Make<PanelPopupBrandEventObject>(*gridShows).LoadHeadliners(show, {this, [this, show] {
                                                                                           Choose(show);
                                                                                       }});
        }
    gridShows->Reposition();
    ChangeInfo(0);
}

void PanelPopupBrandEvent::ChangeInfo(int newIndex) {
    constexpr int pages = int(std::size(INFO_KEYS));
    infoIndex = std::clamp(newIndex, 0, pages);
    bool isChoice = infoIndex == pages;
    objInfo->SetActive(!isChoice);
    objSelect->SetActive(isChoice);
    buttonPrev->SetActive(infoIndex > 0);
    buttonNext->SetActive(!isChoice);
    if (!isChoice) {
        labelInfo->SetText(Localize(INFO_KEYS[infoIndex]));
        spriteEvent->SetSprite(INFO_TEXTURES[infoIndex]);
    }
    labelPage->SetText(FormatText("{0} / {1}", infoIndex + 1, pages + 1));
}

void PanelPopupBrandEvent::Choose(eShowType show) {
    PlayerData::Instance->m_PlayerTeamSystem->SelectTeamShowType(show, true);
    UIManager::Instance->ResetTheme(true);
    ClosePopup(true);
}
