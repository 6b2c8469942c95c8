#include "month/Player.h"

#include <algorithm>
#include <filesystem>

#include "GameScenes.h"
#include "MovedClock.h"
#include "alliance/AllianceManager.h"
#include "config/inbox/Inbox.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Worker.h"
#include "engine/net/Http.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "engine/widgets/UIInput.h"
#include "hub/GameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "platform/manager/ProjectManager.h"
#include "player/COwnedCharacter.h"
#include "player/TutorialProgressionData.h"
#include "player/items/InboxMessage.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/TimedGachaManager.h"
#include "player/items/TimedItems.h"
#include "player/store/StoreDataManager.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/daily/QV_DailyReward.h"
#include "progression/quests/Quest.h"
#include "progression/quests/QuestSystemManager.h"
#include "robots/OutfitIds.h"
#include "save/PlayerSaveData.h"
#include "shop/adverts/Adverts.h"
#include "tester/Walkthrough.h"
#include "ui/PopupManager.h"

namespace {

constexpr std::int64_t Day = 86400, FirstDay = 1'800'000'000 / Day * Day;

template <class F>
bool RunUntil(F condition, float gameSeconds) {
    for (int left = int(gameSeconds / engine::Time::FrameSeconds); left > 0; --left, engine::Frame())
        if (condition()) return true;
    return false;
}
bool Press(std::string_view panel, std::string_view button) {
    std::string reason;
    bool isDone = RunUntil([&] { return (reason = Walkthrough::Press(panel, button)).empty(); }, 20);
    if (!isDone) Log::Error("month", "{}", reason);
    return isDone;
}
void WaitForService() {
    RunUntil([] { return !QV_AsyncMultiplayer::IsBusy(); }, 20);
}
QuestSystemManager& Goals() { return *QuestSystemManager::Instance; }

}  // namespace

Player::Player(const Habits& habits, const Options& options)
    : habits_(habits),
      options_(options),
      now_(FirstDay + 7 * 3600),
      service_({.file = options.keep.empty() ? "" : Files::DataFolder() + "/service.jsonl",
                .gameName = ProjectManager::GetInstance().gameName,
                .clock = [this] { return now_.load(); }}),
      diary_(habits.name, options.tells),
      chance_(options.seed),
      curiosity_(options.seed) {
    curiosity_.onFault = [](auto& fault) { fmt::print("{} on {}\n", fault.text, fault.place); };
    setenv("GAME_SERVICE", service_.Address().c_str(), 1);
    engine::Http::SetFrameWait(5);
    GameScenes::Register();
    Random::Game.Seed(options.seed);
}

Player::~Player() {
    ExpireMark();
    engine::Reset();
}

int Player::Level() const { return PlayerData::Instance->m_XpLevels->m_CurrentXpLevel; }

void Player::Wait(double seconds) {
    now_ += std::int64_t(seconds), left_ -= seconds;
    GameClock::SetTest(now_);
    diary_.Spend(mode_, seconds / 60);
}

void Player::Dismiss() {
    RewardAnalyser::ClearQueues();
    for (int i = 0; i < 5 && PopupManager::Instance && PopupManager::Instance->PopupActive(); ++i)
        PopupManager::Instance->DeactivatePopup(), engine::RunFrames(2);
}

bool Player::Start() {
    engine::Reset();
    GameClock::SetTest(now_);
    Scenes::Load("_Intro");
    bool isFirst = RunUntil([] { return Walkthrough::Find("PanelMenuEula"); }, ranks_.empty() ? 20 : 0.1f);
    if (isFirst) {
        PlayerProgressionData::Instance->m_tutorial->SetTutorialCompleteAll();
        if (!Press("PanelMenuEula", "OnButton_Accept")) return false;
    }
    if (!isFirst) {  // later starts begin with an intro that has to be skipped
        if (!RunUntil([] { return Walkthrough::Find("PanelMenuIntro"); }, 30)) return false;
        engine::RunFrames(60);
        if (!Press("PanelMenuIntro", "OnButton_Skip")) return false;
    }
    RunUntil([] { return Walkthrough::Find("PanelMenuHome"); }, 10);
    WaitForService();
    engine::RunFrames(200);
    Dismiss();
    hands_.emplace(Collector{*PlayerData::Instance, StoreDataManager::Instance});
    PlayerWallet::OnCurrencyChangeEvent.RemoveAll(this);
    PlayerWallet::OnCurrencyChangeEvent.Add(this, [this](eCurrency currency, std::int64_t, int change) {
        if (currency != eCurrency::Gold && currency != eCurrency::Cash) return;
        bool isGold = currency == eCurrency::Gold;
        if (change > 0) (isGold ? diary_.In(mode_).gold : diary_.In(mode_).cash) += change;
        else if (!isGold) diary_.Today().cashSpent -= change;
    });
    return true;
}

// Creates an account, which live events need.
void Player::SignUp() {
    if (!GameManager::IsLocalProfile && QV_SignedIn::IsInitialized()) return;
    Dismiss();
    Press("PanelMenuNavigation", "Nav_4");
    if (!RunUntil([] { return Walkthrough::Find("PanelPopupLogin"); }, 5)) return;
    engine::RunFrames(30);
    UIInput::Selected()->Type("Rusty");
    Press("PanelPopupLogin", "OnButton_Create");
    RunUntil([] { return QV_SignedIn::IsInitialized(); }, 20);
    engine::RunFrames(300);
    Dismiss();
}

void Player::JoinAlliance() {
    if (std::exchange(hasTriedToJoin_, true) || !QV_SignedIn::IsInitialized()) return;
    AskService(SearchClans::Where({{"membership", "open"}}),
               {this, [this](auto& found) {
                    if (found && !found->clans.empty())
                        AskService(JoinClan::Own(*found->clans[0]), {this, [](auto&) {}});
                }});
    RunUntil([] { return AllianceManager::IsInAlliance(); }, 20);
}

void Player::Look() {
    for (const auto& [key, owned] : PlayerData::Instance->m_ownedCharacters) {
        std::string name = fmt::format("{} {}", NameOf(owned->m_CharacterName), NameOf(owned->m_RarityType));
        int& rank = ranks_[key];
        if (!std::exchange(robots_[key], 1)) ++diary_.Today().robots, diary_.News("robot", name);
        else if (owned->m_character->m_currentRank > rank) ++diary_.Today().ranks, diary_.News("rank of", name);
        rank = owned->m_character->m_currentRank;
    }
    auto note = [this](const char* kind, const std::string& name) {
        if (diary_.IsFirst(fmt::format("{} {}", kind, name))) diary_.News(kind, name);
    };
    for (const auto& [thing, count] : hands_->Items().Things())
        if (thing.category == eItemCategory::CHAR_OUTFIT) note("outfit", std::string(NameOf(eCharOutFitIDs(thing.a))));
    for (const auto& badge : hands_->Items().m_OwnedBadgeItem) note("badge", badge->dataRef->name);
}

void Player::UseAll() {
    std::string mode = std::exchange(mode_, "things");
    int before = hands_->cases;
    TimedGachaManager::UpdateTimeGacha();
    for (auto& [type, timed] : hands_->Items().m_TimedGachaInventory)
        if (timed->Quantity() > 0)
            if (LootRoll roll = hands_->Items().ClaimTimedGacha(timed))
                RewardAnalyser::DelayClaimTimedGacha({roll.item}, type, false), ++hands_->cases;
    hands_->OpenCases();
    if (options_.wasteful) Waste();
    else if (options_.upgrades) hands_->Upgrade();
    UseRest();
    Wait(6 * (hands_->cases - before));
    Look();
    mode_ = mode;
}

void Player::TakeGoals() {
    Quest* season = Goals().GetValidSeasonQuest();
    for (int i = 0; season && i < int(season->m_QuestTasks.size()); ++i) {
        const auto* due = season->GetClaimReward(i, false);
        if (!due) continue;
        std::vector<RewardItem> items = *due;
        if (season->AttemptClaimReward(i, false)) RewardAnalyser::ProcessRewardList(items), Wait(4);
    }
}

void Player::Collect() {
    for (int i = 0; i < 3 && QV_SignedIn::IsInitialized(); ++i) {  // prizes of events take some time to arrive
        now_ += 25;
        QV_AsyncMultiplayer::Instance->GetCurrentTime();
        engine::RunFrames(100);
        WaitForService();
    }
    mode_ = "gifts";
    QV_DailyReward::Instance().Update();
    if (QV_DailyReward::Instance().CurrentRewardUnlocked())
        QV_DailyReward::Instance().ClaimRewards(std::max(Watch(Adverts::PLACEMENT_REWARD_DOUBLER), 1)), Wait(5);
    hands_->TakeGift();
    for (InboxMessage& message : InboxMessage::All()) {
        if (!message.RewardValid() || !message.m_RefRewardMsg->IsActive()) continue;
        RewardAnalyser::ProcessRewardList(message.m_RewardItem);
        message.m_RefRewardMsg->SetIsRewardCollected(true);
        Wait(2);
    }
    Dismiss();
    TakeGoals();
    WatchFilms();
    UseAll();
}

Player::Step Player::Play(char what) {
    if (what == 'T' && Level() >= 4) return PlayTour();
    if (what == 'E' && Level() >= 3) return PlayEvent(eGameMode::PVE_EVENT);
    if (what == 'A') return PlayEvent(eGameMode::ALLIANCE_EVENT);
    return what == 'V' ? PlayVersus() : PlayStory();
}

void Player::Sit(int minutes) {
    left_ = minutes * 60;
    Wait(30);  // seconds that the start takes
    Collect();
    int idle = 0;
    for (std::size_t turn = 0; left_ > 60 && idle < 12; ++turn) {
        if (Level() >= 3) SignUp();
        if (Level() >= 5 && options_.order.find('A') != std::string::npos) JoinAlliance();
        const char kind = options_.order[turn % options_.order.size()];
        const bool hasPlayed = Play(kind) != Step::Nothing;
        if (hasPlayed && found_.find(kind) == std::string::npos) found_ += kind;
        idle = hasPlayed ? 0 : idle + 1;
        if (turn % 5 != 4 || !options_.upgrades || options_.wasteful) continue;
        mode_ = "things";  // so that cash for copies of bought robots doesn't count as a reward of the last fight
        hands_->wishes = 0;
        hands_->BuyForRobots(), hands_->BuyCases(), hands_->BuyOutfits();
        diary_.Today().wishes += hands_->wishes;
        UseAll();
    }
    if (left_ > 60) diary_.Today().stuck += left_ / 60;
    mode_ = "gifts";
    TakeGoals();
    PlayerSaveData::Instance->Save(SaveTo::ServiceNow);
    engine::Worker::Wait();
    RunUntil([] { return !PlayerSaveData::Instance->IsSending(); }, 20);
}

void Player::Keep(int day) const {
    engine::Reset(), engine::FileWriter::Flush();
    const std::filesystem::path folder = fmt::format("{}/{}{:03}", options_.keep, habits_.name, day);
    std::error_code error;
    std::filesystem::remove_all(folder, error);
    std::filesystem::create_directories(folder, error);
    std::filesystem::copy(Files::DataFolder(), folder / "robot-fighting", std::filesystem::copy_options::recursive,
                          error);
    if (error) Log::Error("month", "{}: {}", folder.string(), error.message());
    MovedClock clock(folder / "robot-fighting/clock");
    clock.Reach(now_), clock.Keep();
}

bool Player::Live() {
    if (!odds_.AreMeasured()) return false;
    for (int day = 1; day <= options_.days; ++day) {
        if (day >= habits_.awayFrom && day <= habits_.awayUntil) continue;
        if (habits_.weekends && day % 7 != 2 && day % 7 != 3) continue;
        diary_.Begin(day);
        lost_.clear();
        for (auto [hour, minutes] : habits_.day) {
            now_ = std::max<std::int64_t>(now_ + 60, FirstDay + (day - 1) * Day + hour * 3600);
            if (!Start()) return Log::Error("month", "the game did not start on day {}", day), false;
            Sit(minutes);
            if (options_.presses) curiosity_.Wander(options_.presses);
            // Restarts the game, because the random presses may have led anywhere.
            if (options_.presses && !Start()) return false;
            if (options_.onSitting) options_.onSitting();
        }
        Diary::Day& today = diary_.Today();
        today.level = Level(), today.best = PlayerData::Instance->GetTopCharacters(1).at(0)->m_CharRating;
        PlayerData::Instance->CalculateTopCharactersAverage();
        today.three = PlayerData::Instance->m_averageRatingTopChars;
        today.cash = hands_->Purse().Cash(), today.gold = hands_->Purse().Gold();
        today.season = PlayerProgressionData::Instance->m_storyMode->m_currentSeasonIndex + 1;
        diary_.End();
        if (std::ranges::count(options_.keptDays, day)) Keep(day);
    }
    diary_.Print();
    for (char kind : options_.order)
        if (options_.days >= 3 && found_.find(kind) == std::string::npos)
            return Log::Error("month", "{} never found a fight of the kind {}", habits_.name, kind), false;
    return true;
}
