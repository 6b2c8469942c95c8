#include "screens/home/PanelMenuHomeCards.h"

#include <algorithm>

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/NextSecond.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Theme.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "online/frontend/AsyncSocialLogin.h"
#include "online/records/QV_League.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/SeasonPass.h"
#include "player/items/TimedGachaManager.h"
#include "player/offers/OfferManager.h"
#include "player/store/StoreDataManager.h"
#include "progression/events/EventData.h"
#include "progression/quests/Quest.h"
#include "progression/quests/QuestSystemManager.h"
#include "screens/frame/UIManager.h"
#include "screens/home/ScreenTarget.h"
#include "screens/items/ItemLook.h"
#include "screens/loot/PanelMenuLootEvents.h"
#include "screens/social/FriendCard.h"
#include "screens/social/PanelMenuSocialFriends.h"
#include "screens/squad/SquadLook.h"
#include "screens/store/PanelMenuStoreItem.h"
#include "screens/store/StoreLook.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuHomeEvents.h"
#include "ui/events/PanelMenuObjectivesEvents.h"
#include "ui/events/PanelMenuSocialEvents.h"
#include "ui/events/PanelTooltipEvents.h"

void LeaveRow(SceneObject& card) {
    card.SetActive(false);
    if (auto* row = card.Parent()->Get<engine::UIGrid>()) row->RepositionLater();
}

LAYOUT_CLASS(PanelMenuHomeFriends);

void PanelMenuHomeFriends::EnableFriends() {
    const std::vector<FriendCard> friends = FriendCard::All();
    const bool isAlone = friends.empty();
    Object().SetActive(!isAlone || (QV_SignedIn::isPlayerValid() && !GameManager::IsLocalProfile));
    for (SceneObject* face : {&spriteFrame->Object(), &textureRobot->Object()}) face->SetActive(!isAlone);
    spriteNobody->SetActive(isAlone);
    _shown = isAlone ? "" : friends[0].userName;
    if (isAlone) return labelFriends->SetText(Localize("k_HOME_FRIENDS_NONE")), widgetBadge->Show(0);
    int waiting = FriendCard::Waiting(), here = int(std::ranges::count(friends, true, &FriendCard::isOnline));
    spriteFrame->SetSprite(SquadLook::GetCharacterFrame(friends[0].robot.Rarity, false));
    textureRobot->SetPicture(FriendCard::Face(friends[0].robot));
    int all = int(std::ranges::count(friends, true, &FriendCard::isFriend));
    labelFriends->SetText(waiting    ? UILabel::Plain(friends[0].name)
                          : here     ? Localize("k_HOME_FRIENDS_HERE", here)
                          : all == 0 ? Localize("k_HOME_FRIENDS_DUEL")
                          : all == 1 ? Localize("k_HOME_FRIENDS_ONE")
                                     : Localize("k_HOME_FRIENDS_COUNT", all));
    widgetBadge->Show(NewsBadge::Of(0, waiting));
}

void PanelMenuHomeFriends::OnButton_Friends() {
    PanelMenuSocialFriends::BeginWith(_shown);
    UIManager::Instance->ShowSocial(eSocialState::FRIENDS);
}

LAYOUT_CLASS(PanelMenuHomeGameServices);

void PanelMenuHomeGameServices::ResetServices() {
    StopAllRoutines();
    TweenScale::Begin(&widgetToggle->Object(), 0, 0.1f);
    TweenAlpha::Begin(&widgetToggle->Object(), 0, 0);
    SetActive(widgetToggle, false);
}

bool PanelMenuHomeGameServices::CloseServices() {
    bool isOpen = widgetToggle->Object().IsActive();
    if (isOpen) ResetServices();
    return isOpen;
}

Routine PanelMenuHomeGameServices::DelayedToggleServices() {
    constexpr float FoldSeconds = 0.3f, OpenSeconds = 6;
    SetActive(widgetToggle, true);
    TweenScale::Begin(&widgetToggle->Object(), FoldSeconds, 1.1f)->With(Ease::Out);
    TweenAlpha::Begin(&widgetToggle->Object(), FoldSeconds, 1);
    co_await RealSeconds(FoldSeconds);
    TweenScale::Begin(&widgetToggle->Object(), FoldSeconds, 1)->With(Ease::InOut);
    co_await RealSeconds(OpenSeconds);
    TweenScale::Begin(&widgetToggle->Object(), FoldSeconds, 0.1f);
    TweenAlpha::Begin(&widgetToggle->Object(), FoldSeconds, 0);
    co_await RealSeconds(FoldSeconds);
    SetActive(widgetToggle, false);
}

void PanelMenuHomeGameServices::OnButton_GameServices() {
    if (!AsyncGameManager::Instance || !AsyncGameManager::CheckNetworkAvailable()) return;
    UISounds::Play("Button");
    if (AsyncSocialLogin::IsLinked()) RestartRoutine("DelayedToggleServices", DelayedToggleServices());
    else AsyncGameManager::Instance->SocialLogin().Begin();
}
void PanelMenuHomeGameServices::OnButton_Achievements() {
    UIManager::Instance->ShowObjectives(eObjectivesState::ACHIEVEMENTS);
}
void PanelMenuHomeGameServices::OnButton_LogOut() { AsyncGameManager::Instance->SocialLogin().Begin(); }

LAYOUT_CLASS(PanelMenuHomeObjectives);
LAYOUT_CLASS(PanelMenuHomeQuest);

void PanelMenuHomeObjectives::EnableObjectives() {
    const QuestSystemManager& quests = *QuestSystemManager::Instance;
    Object().SetActive(quests.GetValidSeasonQuest() && Quest::AreShown());
    const bool hasPass = SeasonPass::IsOwned();
    widgetBadge->Show(NewsBadge::Of(quests.GetRewardCount(hasPass), quests.GetSeasonQuestBadgeCount(hasPass)));
    RestartRoutine("DelayedUpdateObjectives", DelayedUpdateObjectives());
}

Routine PanelMenuHomeObjectives::DelayedUpdateObjectives() {
    while (Quest* season = QuestSystemManager::Instance->GetValidSeasonQuest()) {
        labelTimer->SetText(QVAsyncTimer::FormattedTime(season->SecondsLeft()));
        co_await Seconds(0.25f);
    }
    LeaveRow(Object());
}

// The season page also opens without a season pass: some rewards are free, and the pass is offered there.
void PanelMenuHomeObjectives::OnButton_Season() { UIManager::Instance->ShowObjectives(eObjectivesState::SEASON); }

void PanelMenuHomeQuest::EnableQuest() {
    const QuestSystemManager& quests = *QuestSystemManager::Instance;
    const List<EventData> all = quests.GetAllValidQuests();
    auto open = std::ranges::count_if(all, [](auto& event) { return !event->m_ThisEventQuest->IsDone(); });
    Object().SetActive(!all.empty() && Quest::AreShown());
    labelQuests->SetText(open > 0 ? Localize("k_HOME_QUESTS", open) : Localize("k_HOME_QUESTS_DONE"));
    widgetBadge->Show(NewsBadge::Of(0, quests.GetNewQuestCount()));
}

void PanelMenuHomeQuest::OnButton_Quests() { UIManager::Instance->ShowObjectives(eObjectivesState::QUEST); }

LAYOUT_CLASS(PanelMenuHomeOffer);

static std::vector<Ptr<StoreDataItem>> Offered() {
    std::vector<Ptr<StoreDataItem>> offers = OfferManager::Instance().GetOffers();
    for (const auto& product : StoreDataManager::Instance->GetAllStoreDataItemVARDO()) offers.push_back(product);
    return offers;
}

void PanelMenuHomeOffer::EnableOffers() {
    bool isOn = GameSwitches::Now().m_OffersAtHome;
    Object().SetActive(isOn && !Offered().empty());
    if (Object().IsActive()) RestartRoutine("DelayedCycleOffers", DelayedCycleOffers());
}

Routine PanelMenuHomeOffer::DelayedCycleOffers() {
    for (std::size_t shown = 0;; ++shown) {
        std::vector<Ptr<StoreDataItem>> offers;
        for (float time = 0; time <= TIME_CYCLE; ++time) {
            if (time > 0) co_await NextSecond();
            offers = Offered();
            if (offers.empty()) {
                LeaveRow(Object());
                co_return;
            }
            SetOffer(shown % offers.size(), offers);
        }
    }
}

void PanelMenuHomeOffer::ShowPicture(const StoreDataItem& offer) {
    _pictures = Theme::Version();
    ItemLook::Show(ItemInfo(offer), *spriteOffer, *spriteMark, *textureCharacter);
    const std::string own = PanelMenuStoreItem::PictureOf(offer, "");
    if (!own.empty()) ItemLook::ShowLoot(*spriteOffer, spriteMark.Get(), LootPicture{own});
}

void PanelMenuHomeOffer::SetOffer(std::size_t index, const std::vector<Ptr<StoreDataItem>>& offers) {
    const StoreDataItem& offer = *offers[index];
    StoreLook look = StoreLook::Of(offer);
    if (std::exchange(offerCurrent, offer.m_ItemID) != offer.m_ItemID || _pictures != Theme::Version())
        ShowPicture(offer);
    labelOffer->SetText(look.title);
    labelTag->SetText(look.tag);
    SetActive(spriteTag, !look.tag.empty());
    labelTimer->SetText(look.ends);
    for (std::size_t i = 0; i < spriteMarkers.size(); ++i) {
        SetActive(spriteMarkers[i], offers.size() > 1 && i < offers.size());
        spriteMarkers[i]->SetAlpha(i == std::min(index, spriteMarkers.size() - 1) ? 1 : 0.3f);
    }
    gridMarkers->Reposition();
}

void PanelMenuHomeOffer::OnButton_Offer() {
    if (auto offer = StoreDataManager::Instance->SearchStoreDataItem(offerCurrent))
        PanelMenuHomeEvents::OnOfferPressed(*offer);
    ScreenTarget{UIFeedNavigation::STORE_OFFERS, offerCurrent}.Open();
}

LAYOUT_CLASS(PanelMenuHomeTimedGacha);

static Ptr<TimedGacha> Case(GachaType type) {
    return PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->GetTimedGacha(type);
}

void PanelMenuHomeTimedGacha::EnableGacha() {
    bool there = Case(GachaType::DAILY) && Case(GachaType::HOURLY);
    Object().SetActive(there);
    if (!there) return;
    RestartRoutine("DelayedUpdateBothGacha", DelayedUpdateBothGacha());
}

void PanelMenuHomeTimedGacha::UpdateGachaObjects() {
    TimedGachaManager::UpdateTimeGacha();
    auto shown = Case(Shown());
    ItemLook::ShowLoot(*spriteGacha, spriteMark.Get(), shown->m_GachaRef->Picture());
    labelName->SetText(Localize("k_LOOT_" + std::string(NameOf(Shown()))));
    bool collect = shown->Quantity() > 0;
    objCollect->SetActive(collect);
    std::int64_t left = std::max<std::int64_t>(shown->m_Timer.TimeInSeconds() - GameClock::Seconds(), 0);
    bool isHeld = TimedGachaManager::WaitsForLesson(*shown);
    objTimer->SetActive(isHeld || (!collect && left > 0));
    labelTimer->SetText(isHeld ? Localize("k_LOOT_STORY_FIRST") : ItemLook::GetTimer(left));
}

Routine PanelMenuHomeTimedGacha::DelayedUpdateBothGacha() {
    TimedGachaManager::UpdateTimeGacha();
    stateDaily = Case(GachaType::DAILY)->Quantity() > 0 || Case(GachaType::HOURLY)->Quantity() < 1;
    for (;;) {
        for (float shown = 0; shown < TIME_CYCLE; ++shown) {
            UpdateGachaObjects();
            co_await NextSecond();
        }
        stateDaily = !stateDaily;
    }
}

void PanelMenuHomeTimedGacha::OnButton_ClaimGacha() {
    PanelMenuHomeEvents::OnFreeLootPressed();
    if (Case(Shown())->Quantity() > 0) return UIManager::Instance->ShowLootClaim(Shown());
    if (TimedGachaManager::WaitsForLesson(*Case(Shown())))
        return PanelTooltipEvents::ShowHint(Object(), Localize("k_LOOT_STORY_FIRST_INFO"));
    const bool isOfShards = Case(Shown())->m_GachaRef->m_eGachaTab == eGachaTabType::SHARDS;
    UIManager::Instance->ShowLoot(isOfShards ? eLootState::GACHA_SHARDS : eLootState::GACHA);
}
