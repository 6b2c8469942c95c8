#include "progression/quests/AchivementManager.h"

#include <algorithm>

#include "core/CharacterTypes.h"
#include "core/Currency.h"
#include "core/GameTypes.h"
#include "core/SaveChanges.h"
#include "engine/base/Json.h"
#include "engine/base/Sort.h"
#include "engine/resources/Resources.h"
#include "player/PlayerData.h"
#include "player/QuestCallbackManager.h"
#include "player/items/InboxMessage.h"
#include "progression/GoalEvents.h"
#include "progression/quests/AchivementBase.h"
#include "ui/events/PanelNotificationEvents.h"

using engine::Json;

namespace {

constexpr std::string_view AchKeyStart = "Ach_";

void MarkAchievementsChanged() { SaveChanges::Changed(SaveChanges::ACHIEVEMENT); }

}  // namespace

AchivementManager::AchivementManager() = default;
AchivementManager::~AchivementManager() = default;

void AchivementManager::Initialize() {
    m_achListWithProgress.clear();
    auto configured = engine::Resources::Load<AchievementList>(AchievementList::AssetPath);
    if (!configured) return;
    for (const AchData& data : configured->m_lstAchievements)
        m_achListWithProgress.emplace_back(data, int(m_achListWithProgress.size()));
}

void AchivementManager::InitializeAchievementsHandlers() {
    using What = eAchievementCounts;
    m_onEpisodeComplete.Add(this, [this](eGameMode mode) {
        if (mode == eGameMode::STORY_MODE) CountOneMore(What::EPISODES);
    });
    QuestCallbackManager::Instance().m_OnSpecialDone.Add(
        this, [this](eCardTier, bool, eGameMode, eCharacterNames, eRarity) {
            ChangeCounts(What::SPECIALS, eRarity::NONE, [](AchivementBase& achievement) { ++achievement.Count; });
        });
    m_BoostUsed.Add(this, [this](const BoostBase&) { CountOneMore(What::BOOSTS); });
    m_OnCharOwnedForRarity.Add(this, [this](eRarity rarity, int count) { Count(What::OWNED, rarity, count); });
    m_OnCharMaxedOut.Add(this, [this](eRarity rarity, int count) { Count(What::MAXED_OUT, rarity, count); });
    auto listen = [this](Event<int>& event, What what) {
        event.Add(this, [this, what](int count) { Count(what, eRarity::NONE, count); });
    };
    listen(m_OnTourAccomplish, What::TOURS);
    listen(m_OnTour100Accomplish, What::TOURS_100);
    listen(m_OnSeasonAccomplish, What::SEASONS);
    listen(m_OnSeason100Accomplish, What::SEASONS_100);
}

void AchivementManager::CheckForAchievementUnlockAtGameLaunch() {
    for (AchivementBase& achievement : m_achListWithProgress) {
        if (!achievement.Kind()) continue;
        if (!achievement.IsComplete) CompleteIfReached(achievement);  // a goal may have become easier
        else if (!achievement.IsRewarded) AddRewardsToInbox(achievement);
    }
    const PlayerData* player = PlayerData::Instance;
    if (!player) return;
    for (eRarity rarity : EnumValues<eRarity>()) {
        Count(eAchievementCounts::OWNED, rarity, player->GetCharCount(rarity));
        Count(eAchievementCounts::MAXED_OUT, rarity, player->GetFullyMaxedOutCharCount(rarity));
    }
}

void AchivementManager::ReportProgressAtGameEnd() {
    ChangeCounts(eAchievementCounts::SPECIALS, eRarity::NONE, [this](AchivementBase& achievement) {
        CompleteIfReached(achievement);
        MarkAchievementsChanged();
    });
}

template <class Change>
void AchivementManager::ChangeCounts(eAchievementCounts what, eRarity rarity, Change change) {
    for (AchivementBase& achievement : m_achListWithProgress) {
        const AchievementKind* kind = achievement.Kind();
        if (kind && kind->counts == what && kind->rarity == rarity && !achievement.IsComplete) change(achievement);
    }
}

void AchivementManager::Count(eAchievementCounts what, eRarity rarity, int count) {
    ChangeCounts(what, rarity, [&](AchivementBase& achievement) {
        if (achievement.Count == count && count < achievement.Threshold) return;
        achievement.Count = count;
        CompleteIfReached(achievement);
        MarkAchievementsChanged();
    });
}

void AchivementManager::CountOneMore(eAchievementCounts what) {
    ChangeCounts(what, eRarity::NONE, [this](AchivementBase& achievement) {
        ++achievement.Count;
        CompleteIfReached(achievement);
        MarkAchievementsChanged();
    });
}

void AchivementManager::CompleteIfReached(AchivementBase& achievement) {
    achievement.IsComplete = achievement.Count >= achievement.Threshold;
    if (!achievement.IsComplete) return;
    PanelNotificationEvents::AddAchievement(std::string(AchKeyStart) + std::to_string(achievement.AchivementID),
                                            achievement.GetAchHeadingText(), achievement.GetAchCompleteText());
    AddRewardsToInbox(achievement);
    GoalEvents::OnAchieved(achievement);
}

// The message has an id, so that the gold isn't given twice if the game ends before the next save.
void AchivementManager::AddRewardsToInbox(AchivementBase& achievement) {
    RewardItem gold(eCurrency::Gold, achievement.goldRwd);
    InboxMessage::Push(achievement.GetAchHeadingText(), achievement.GetAchCompleteText(), {gold}, 0,
                       std::string(AchKeyStart) + std::to_string(achievement.AchivementID));
    achievement.IsRewarded = true;
    MarkAchievementsChanged();
}

AchivementManager::List AchivementManager::GetAchievements(bool withFiveStars, bool withSixStars) const {
    List list;
    for (const AchivementBase& achievement : m_achListWithProgress) {
        eRarity rarity = achievement.Kind() ? achievement.Kind()->rarity : eRarity::NONE;
        if ((withFiveStars || rarity != eRarity::STAR_5) && (withSixStars || rarity != eRarity::STAR_6))
            list.push_back(&achievement);
    }
    StableSort(list, {}, &AchivementBase::achUiIndex);
    return list;
}

AchivementManager::List AchivementManager::GetNearest(const List& list, std::size_t count) {
    List next;
    for (const AchivementBase* achievement : list)
        if (achievement->Kind() && !achievement->IsComplete &&
            std::ranges::none_of(next, [&](auto* other) { return other->Kind() == achievement->Kind(); }))
            next.push_back(achievement);
    StableSort(next, std::greater(), &AchivementBase::Progress);
    if (next.size() > count) next.resize(count);
    return next;
}

Json AchivementManager::Pack() const {
    Json saved = Json::Object();
    for (const AchivementBase& achievement : m_achListWithProgress)
        saved.Set(std::string(AchKeyStart) + std::to_string(achievement.AchivementID), achievement.Pack());
    return saved;
}

// Another save may replace the one that was read first. Achievements that it doesn't have begin anew.
void AchivementManager::LoadData(const Json& saved) {
    Initialize();
    for (AchivementBase& achievement : m_achListWithProgress)
        achievement.Load(saved[std::string(AchKeyStart) + std::to_string(achievement.AchivementID)].Text());
}
