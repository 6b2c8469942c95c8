#include "screens/alliance/PanelMenuAllianceClanSearch.h"

#include <algorithm>
#include <tuple>

#include "alliance/AllianceManager.h"
#include "alliance/AllianceMembership.h"
#include "alliance/AllianceTexts.h"
#include "config/ClanRulesData.h"
#include "config/Localization.h"
#include "core/GameTypes.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/widgets/Theme.h"
#include "fight/menu/MenuManagerEvents.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "player/items/InboxMessage.h"
#include "screens/alliance/AllianceActions.h"
#include "screens/alliance/PanelPopupAllianceClanInfo.h"
#include "screens/alliance/PanelPopupCountrySelect.h"
#include "screens/alliance/chat/ChatInput.h"
#include "ui/PopupManager.h"
#include "ui/TileList.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuAllianceTabEvents.h"

LAYOUT_CLASS(PanelMenuAllianceClanObject);

static const QV_ClanInvites* Invites() {
    const bool takes = InboxMessage::TakesInvites() && !AllianceManager::IsInAlliance();
    Ptr<QV_Player> player = takes ? QV_SignedIn::Player() : nullptr;
    return player ? player->clanInvites.Get() : nullptr;
}

void PanelMenuAllianceClanObject::EnableClan(Ptr<QV_Clan> clan) {
    _clan = clan;
    Ptr<QV_ClanInvite> invite = Invites() ? Invites()->OpenFrom(clan->id) : nullptr;
    _invite = invite ? invite->inviteID : "";
    Object().SetActive(true);
    sign->Show(*clan);
    labelName->SetText(UILabel::Plain(clan->name));
    labelTag->SetText(UILabel::Plain("[" + clan->tag + "]"));
    labelMembers->SetText(FormatText("{0}/{1}", clan->memberCount, clan->memberMax));
    labelTrophy->SetText(FormatText("{0:N0}", std::int64_t(clan->profileScores->hp)));
    const std::string wait = AllianceActions::TellWait(*clan);
    labelType->SetText(!wait.empty()                                ? wait
                       : invite                                     ? Localize("k_ALLIANCE_INVITES_YOU")
                       : AllianceManager::Instance->WaitsFor(*clan) ? Localize("k_ALLIANCE_BUTTON_REQUEST_PENDING")
                                                                    : AllianceTexts::Admission(clan->privacy));
    labelType->SetColor(Theme::GetColor(invite && wait.empty() ? "gold" : "dim"));
    SetActive(buttonJoin, wait.empty() && !AllianceManager::IsInAlliance());
}

void PanelMenuAllianceClanObject::Bound() {
    PanelMenuAllianceTabEvents::OnAllianceLearnt.Add(this, [this](const QV_Clan& clan) {
        if (&clan == _clan.Get() && Object().IsActive()) EnableClan(_clan);
    });
    AsyncAlliance::OnAllianceChangedEvent.Add(this, [this] {
        if (_clan && Object().IsActive()) EnableClan(_clan);
    });
}

void PanelMenuAllianceClanObject::OnButton_Select() { PanelPopupAllianceClanInfo::Open(_clan, _invite); }

void PanelMenuAllianceClanObject::OnButton_Join() { AllianceActions::Join(_clan, _invite); }

LAYOUT_CLASS(PanelMenuAllianceClanSearch);

static int MostMembers() { return ClanRulesData::Instance().createRules.clanMaxMembers; }

// The alliances that have invited the player, the latest invitation first. Alliances that are full, or that the player
// has left too recently, are left out.
static List<QV_Clan> Inviting() {
    List<QV_Clan> clans;
    if (!Invites()) return clans;
    for (auto& invite : Invites()->inviteList)
        if (Invites()->OpenFrom(invite->id) == invite && !invite->clan->IsFull() &&
            AllianceMembership::MayReturnTo(*invite->clan))
            clans.insert(clans.begin(), invite->clan);
    return clans;
}

void PanelMenuAllianceClanSearch::InitializePanel() {
    PanelMenuAllianceTabEvents::OnAllianceGone.Add(this, [this](const std::string& id) {
        if (std::erase_if(_found, [&](auto& clan) { return clan->id == id; }) > 0) ShowClans();
    });
    QV_ClanInvites::OnInvitesEvent.Add(this, [this](auto&&) {
        bool isNews = !std::ranges::equal(Inviting(), _inviting, {}, &QV_Clan::id, &QV_Clan::id);
        if (isNews && IsShown()) ShowClans();
    });
}

void PanelMenuAllianceClanSearch::PrepareEnablePanel(bool) {
    for (auto& input : {inputName, inputTag, inputMembers}) input->SetText("", false);
    _filter = ::ClanPrivacy::none, selectedCountryCode.clear();
    labelPrivacy->SetKey("k_ALLIANCE_AL_SORT_ANY");
    labelCountryCode->SetKey("k_ALLIANCE_AL_SORT_ANY");
    objFirst->SetActive(true), objSearch->SetActive(false);
    plate->ShowBest(eGameMode::ALLIANCE_EVENT);
    for (auto& card : clanCards) card->Object().SetActive(false);
    RestartRoutine("DelayedLookAgain", DelayedLookAgain());
}

// Repeats the search regularly, because alliances change and a service that has failed may answer again.
Routine PanelMenuAllianceClanSearch::DelayedLookAgain() {
    constexpr int SecondsBetweenCalls = 20;
    for (;;) {
        co_await RealSeconds(SecondsBetweenCalls);
        if (!IsShown() || PopupManager::Instance->PopupActive()) continue;
        AskService(SearchClans::Where(_queries), {this, [this, search = _searches](auto& found) {
                                                      if (found && search == _searches) LoadClans(found->clans, true);
                                                  }});
    }
}

void PanelMenuAllianceClanSearch::OnButton_OpenSearch() {
    objFirst->SetActive(false), objSearch->SetActive(true);
    inputName->Select(true);
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::FIGHT);
}

bool PanelMenuAllianceClanSearch::CloseSearch() {
    if (!IsShown() || !objSearch->IsActive()) return false;
    PrepareEnablePanel(false);
    AttemptFetchRecommendedAlliances();
    return true;
}

void PanelMenuAllianceClanSearch::SendSearch(const TextMap& queries) {
    TellResult("k_CONNECT_FETCH");
    _found.clear(), _queries = queries;
    for (auto& row : clanObjects) row->Object().SetActive(false);
    AskService(SearchClans::Where(queries), {this, [this, search = ++_searches](auto& found) {
                                                 if (search != _searches) return;
                                                 if (found) LoadClans(found->clans);
                                                 else TellResult("k_ALLIANCE_SERVER_ERROR");
                                             }});
}

void PanelMenuAllianceClanSearch::AttemptFetchRecommendedAlliances() {
    isRecommended = true;
    for (UILabel* title : {labelTitle.Get(), labelFirst.Get()})
        title->SetKey(AllianceManager::IsInAlliance() ? "k_ALLIANCE_OTHERS" : "k_ALLIANCE_RECOMMENDED");
    SendSearch({{"membership", "open"}, {"member_count", fmt::format("<{}", MostMembers())}});
}

// Allows any letters, because some of the service's alliances have names that players can't choose.
void PanelMenuAllianceClanSearch::OnClanNameChange() { ChatInput::Clean(*inputName, RegexPatternType::None); }
void PanelMenuAllianceClanSearch::OnClanTagChange() {
    ChatInput::Clean(*inputTag, AsyncGameManager::Instance->clancreateSettings.clanTag.patternType);
}

void PanelMenuAllianceClanSearch::OnButton_Filter() {
    using enum ::ClanPrivacy;
    UISounds::Play("Toggle");
    _filter = _filter == none ? open : _filter == open ? closed : none;
    labelPrivacy->SetKey(_filter == none     ? "k_ALLIANCE_AL_SORT_ANY"
                         : _filter == closed ? "k_ALLIANCE_AL_SORT_CLOSED"
                                             : "k_ALLIANCE_AL_SORT_OPEN");
}

void PanelMenuAllianceClanSearch::OnButton_FlagSelect() {
    PanelPopupCountrySelect::Open({this,
                                   [this](const std::string& code) {
                                       selectedCountryCode = code;
                                       if (code.empty()) labelCountryCode->SetKey("k_ALLIANCE_AL_SORT_ANY");
                                       else labelCountryCode->SetText(AllianceTexts::Country(code));
                                   }},
                                  true);
}

bool PanelMenuAllianceClanSearch::CheckCriteria() {
    const AsyncClanCreatsettings& rules = AsyncGameManager::Instance->clancreateSettings;
    auto isShort = [](const std::string& text, const AsyncSetting& rule, const char* what) {
        if (text.empty() || !rule.IsLessthanMinChar(text)) return false;
        PopupManager::Tell(Localize("k_POP_ALLIANCE_AL_SEARCH_TITLE"),
                           Localize("k_ALLIANCE_SEARCH_ERROR", rule.minimumCharacters, Localize(what)));
        return true;
    };
    return !isShort(Trim(inputName->Text()), rules.clanName, "k_NAME") &&
           !isShort(Trim(inputTag->Text()), rules.clanTag, "k_ALLIANCE_AL_TAG_TITLE");
}

void PanelMenuAllianceClanSearch::OnButton_Search() {
    // Ends typing, so that the back key leaves the screen and not only the text field.
    for (auto& input : {inputName, inputTag, inputMembers}) input->Select(false);
    std::string name = Trim(inputName->Text()), tag = Trim(inputTag->Text());
    PanelMenuAllianceTabEvents::OnAllianceSearched({name, tag, inputMembers->Text(), selectedCountryCode, _filter});
    if (!CheckCriteria()) return;
    int members = ParseInt(inputMembers->Text(), 0);
    if (!inputMembers->Text().empty() && members < 1)
        return PopupManager::Tell(Localize("k_POP_ALLIANCE_AL_SEARCH_F_TITLE"), Localize("k_POP_ALLIANCE_AL_SEARCH_F"));
    TextMap queries;
    if (!name.empty()) queries["name"] = "~=" + name;
    if (!tag.empty()) queries["attributes.tag"] = "~=" + tag;
    // Leaves out full alliances unless the player has entered a name, a tag or a number of members.
    bool isNamed = !name.empty() || !tag.empty();
    queries["member_count"] = members > 0 ? fmt::format("<={}", std::min(members, MostMembers()))
                                          : fmt::format("{}{}", isNamed ? "<=" : "<", MostMembers());
    if (_filter != ::ClanPrivacy::none) queries["membership"] = _filter == ::ClanPrivacy::open ? "open" : "closed";
    if (!selectedCountryCode.empty()) queries["attributes.country"] = selectedCountryCode;
    isRecommended = false;
    labelTitle->SetKey("k_ALLIANCE_FOUND");
    SendSearch(queries);
}

// Sorts the found alliances by their number of members, and equally large ones by strength. Alliances led by players
// come before those of bots.
void PanelMenuAllianceClanSearch::LoadClans(List<QV_Clan> clans, bool isSameSearch) {
    std::erase_if(clans, [this](auto& clan) {
        return clan->bIsBot || clan->name == "COOP_" + clan->tag || clan->memberCount < 1 ||
               clan->memberCount > clan->memberMax ||
               (isRecommended &&
                (clan->IsFull() || clan->id == QV_SignedIn::ClanId() || !AllianceMembership::MayReturnTo(*clan)));
    });
    StableSort(clans, std::greater(), [](auto& clan) {
        const bool isLedByPlayer = clan->owner && !clan->owner->bIsBot;
        return std::tuple(isLedByPlayer, clan->memberCount, clan->profileScores->hp);
    });
    _found = std::move(clans);
    ShowClans();
    if (!isSameSearch) scrollClans->ResetPosition();
}

// In the recommended list, alliances that have invited the player come first.
void PanelMenuAllianceClanSearch::ShowClans() {
    _inviting = Inviting();
    List<QV_Clan> clans = isRecommended ? _inviting : List<QV_Clan>();
    for (auto& clan : _found)
        if (!std::ranges::count(clans, clan->id, &QV_Clan::id)) clans.push_back(clan);
    ShowTiles(clanObjects, *gridClans, clans.size(), [&](auto& row, std::size_t i) { row.EnableClan(clans[i]); });
    if (isRecommended) ShowFirst(clans);
    TellResult(!clans.empty() ? "" : isRecommended ? "k_ALLIANCE_NONE_RECOMMENDED" : "k_POP_ALLIANCE_AL_SEARCH_F");
}

void PanelMenuAllianceClanSearch::ShowFirst(const List<QV_Clan>& clans) {
    for (std::size_t i = 0; i < clanCards.size(); ++i) {
        clanCards[i]->Object().SetActive(i < clans.size());
        if (i < clans.size()) clanCards[i]->EnableClan(clans[i]);
    }
    gridFirst->Reposition();
}

void PanelMenuAllianceClanSearch::TellResult(const std::string& key) {
    for (UILabel* label : {labelResult.Get(), labelNone.Get()}) label->SetText(key.empty() ? "" : Localize(key));
}
