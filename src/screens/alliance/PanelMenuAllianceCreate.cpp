#include "screens/alliance/PanelMenuAllianceCreate.h"

#include "alliance/AllianceManager.h"
#include "config/ClanRulesData.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/ClanMembership.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_Player.h"
#include "player/PlayerData.h"
#include "player/items/PlayerWallet.h"
#include "screens/alliance/AllianceActions.h"
#include "screens/items/ItemLook.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelMenuPlayerEvents.h"

LAYOUT_CLASS(PanelMenuAllianceCreate);

static const ClanRulesData& CreateRules() { return ClanRulesData::Instance(); }

static void Refuse(const char* text, const char* title = "k_POP_ALLIANCE_AL_CREATE_TITLE") {
    PopupManager::Tell(Localize(title), Localize(text));
}

void PanelMenuAllianceCreate::InitializePanel() {
    ClanMembership::OnPlayerJoinedClanEvent.Add(this, [this](auto&&...) { isBegun_ = false; });
    form->OnChanged.Add(this, [this] {
        const AsyncClanCreatsettings& rules = AsyncGameManager::Instance->clancreateSettings;
        std::string fault = form->FirstFault().text;
        labelMax->SetText(form->Name().empty()
                              ? Localize("k_ALLIANCE_AL_MEMBERS_MAX", rules.clanName.minimumCharacters,
                                         rules.clanTag.minimumCharacters, rules.clanDescription.minimumCharacters)
                              : fault);
        buttonCost->SetAlpha(fault.empty() ? 1 : 0.5f);
    });
}

void PanelMenuAllianceCreate::PrepareEnablePanel(bool) {
    labelCost->SetText(FormatText("{0:N0}", CreateRules().cost));
    spriteCost->SetSprite(ItemLook::GetCurrencyIcon(CreateRules().costType, true));
    if (!std::exchange(isBegun_, true)) form->Reset(QV_SignedIn::Player()->country);
    PanelMenuPlayerEvents::OnPriceShownEvent(CreateRules().costType);
}
void PanelMenuAllianceCreate::PrepareDisablePanel(bool) {
    isBegun_ = isBegun_ && !AllianceManager::IsInAlliance();
    PanelMenuPlayerEvents::OnPriceShownEvent(eCurrency::None);
}

void PanelMenuAllianceCreate::OnButton_Create() {
    if (!form->Check()) return;
    // Doesn't search for alliances with the same tag, because that would find the one that is being founded.
    if (AllianceActions::IsFounding()) return Found({});
    const PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    wallet.Ensure(CreateRules().costType, CreateRules().cost, {this, [this](bool isThere) {
                                                                   if (isThere) FoundUnlessTaken();
                                                               }});
}

// Founds the alliance if no other one has its tag. If another player takes the tag at the same moment, the service
// refuses.
void PanelMenuAllianceCreate::FoundUnlessTaken() {
    PanelConnectingEvents::ShowWaiting();  // also keeps the player from spending the money elsewhere
    AskService(SearchClans::Where({{"attributes.tag", "=" + form->Tag()}}),
               {this, [this](auto& found) {
                    PanelConnectingEvents::OnHideConnectEvent();
                    if (!Object().IsActiveInScene()) return;
                    if (found) Found(found->clans);
                    else Refuse("k_ALLIANCE_CREATE_SEARCH_FAILURE", "k_ALLIANCE_CREATE_SEARCH_FAILURE_TITLE");
                }});
}

void PanelMenuAllianceCreate::Found(const List<QV_Clan>& clans) {
    for (auto& clan : clans) {
        if (clan->name == form->Name()) return Refuse("k_POP_ALLIANCE_AL_ERROR_NAME");
        if (clan->tag == form->Tag()) return Refuse("k_POP_ALLIANCE_AL_ERROR_TAG");
    }
    TextMap attributes = form->Attributes();
    attributes["max_member_count"] = std::to_string(CreateRules().createRules.clanMaxMembers);
    attributes["min_member_count"] = std::to_string(CreateRules().createRules.clanMinMembers);
    AllianceActions::Found(attributes);
}
