#include "alliance/AllianceManager.h"
#include "alliance/economy/AllianceWallet.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/LaunchEvents.h"
#include "engine/base/Compress.h"
#include "engine/base/Crypto.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/base/Text.h"
#include "engine/base/Worker.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncSavedData.h"
#include "platform/internet/Online.h"
#include "player/AccountLevel.h"
#include "player/PlayerData.h"
#include "player/TutorialProgressionData.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/TimedGachaManager.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeManager.h"
#include "save/PlayerSaveData.h"
#include "save/SaveState.h"
#include "save/SummaryData.h"
#include "save/SyncInfo.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/TutorialEvents.h"

using engine::Json;

namespace {

bool IsWorthSending() {
    constexpr int Beginner = 2;  // up to this account level, saves are sent only after the upgrade lesson
    return TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1) || AccountLevel::OfPlayer() > Beginner;
}

const QV_Player* SignedIn() {
    QV_AsyncMultiplayer* service = QV_AsyncMultiplayer::Instance.Get();
    return service && QV_AsyncMultiplayer::IsInitialized() ? service->player.Get() : nullptr;
}

// Above 0 if the save of this machine counts, below 0 if the service's copy does. A save counts if it includes all
// progress of the other one; if both do, the later one counts. 0 if each save has progress that the other lacks.
int Ahead(const SyncInfo& ours, const SyncInfo& theirs) {
    const bool hasTheirs = ours.HasAllOf(theirs), hasOurs = theirs.HasAllOf(ours);
    if (!hasTheirs || !hasOurs) return int(hasTheirs) - int(hasOurs);
    if (theirs.device.empty() || theirs.device == ours.device) return ours.saves < theirs.saves ? -1 : 1;
    // If another machine has saved after this one, its save counts.
    return ours.revision == QV_AsyncSavedData::Instance->SavedRevision() ? 1 : -1;
}

// The player's progress and gold. When one of them changes, the save is sent almost at once, because the player may
// continue on another machine.
std::pair<double, std::int64_t> Worth(const PlayerSaveData& save) {
    return {save.m_fOverAllGameProgressionCount, PlayerData::Instance ? PlayerData::Instance->m_wallet->Gold() : 0};
}

bool HoldTheSame(const Json& a, const Json& b) {
    auto progress = [](const Json& save) { return SyncInfo(save["syncInfo"].Text()).progression; };
    return a["Wallet"] == b["Wallet"] && a["profile"] == b["profile"] && a["MyCharacters"] == b["MyCharacters"] &&
           progress(a) == progress(b);
}

std::optional<Json> SaveIn(const TextMap& data) {
    if (!SignedIn() || !data.contains("gameData")) return {};
    auto is = [&](std::string_view key) { return data.contains(key) && data.at(key) == "1"; };
    std::optional<Json> save = PlayerSaveData::GetDictionary(data.at("gameData"), is("compressed"), is("JsonSave"));
    bool isHis = save && SyncInfo((*save)["syncInfo"].Text()).IsMatched(SignedIn());
    return isHis ? save : std::nullopt;
}

int packing = 0, given = 0, sent = 0;

void Send(std::string save, std::string summary, std::string syncInfo) {
    ++packing;
    std::string owner = SignedIn()->userName;
    SyncInfo info(syncInfo);
    info.bIsCompressed = true;
    syncInfo = info.Pack();
    Worker::Run([=, number = ++given] {  // compressing is slow
        std::string packed = Crypto::Base64(Compress::Lzma(save));
        MainThread::Post([=] {
            --packing;
            if (!SignedIn() || SignedIn()->userName != owner) return;
            if (number < sent) return;  // a newer save has been sent already
            sent = number;
            TextMap data{{"gameData", packed},
                         {"compressed", "1"},
                         {"JsonSave", "1"},
                         {"summary", summary},
                         {"syncInfo", syncInfo}};
            QV_AsyncSavedData::Instance->UpdatePlayerSavedData(data);
        });
    });
}

}  // namespace

bool SyncInfo::IsMatched(const QV_Player* player) const {
    IgnoresCase = QV_ServerLayer::IgnoreUserNameCase;
    return player && IsMatched(player->ob_id, player->userName, player->prevUserName);
}

bool PlayerSaveData::BelongsToAnother() const {
    std::unique_ptr<SyncInfo> info = GetLocalSyncInfo();
    const QV_Player* player = SignedIn();
    return player && info && !info->IsMatched(player);
}

bool PlayerSaveData::IsDataBelongsTo(const QV_Player* player) const {
    std::unique_ptr<SyncInfo> info = GetLocalSyncInfo();
    return loaded && player && !player->userName.empty() && info && info->IsMatched(player);
}

void PlayerSaveData::SaveToServer(bool forced) {
    SaveState& state = *state_;
    bool changed = state.unsent || state.dirty != NONE;
    if (!changed || !SignedIn() || !IsWorthSending() || AllianceManager::IsMultipleConnectionDetected) return;
    // Sends nothing if the save would reach the wrong account, or if the player must first choose between two saves.
    if (BelongsToAnother() || state.other) return;
    std::int64_t now = GameClock::Seconds();
    // The service's answer may bring a save that counts more.
    if (!forced && QV_AsyncSavedData::Instance->IsAsking()) return;
    const bool isHurried = Worth(*this) != state.sentWorth;
    int pause = isHurried ? 1 : GameVariables::Instance().Calculation.save_data_refresh_time_sec;
    if (!forced && now - GameClock::Past(state.sentAt) < pause) return;
    if (state.dirty != NONE && !SaveLocal()) return;
    state.sentAt = now;
    if (!Online()) return;
    state.unsent = false, state.sentWorth = Worth(*this);
    Send(state.data.Print(), SummaryData::PackPlayerData(), state.data["syncInfo"].Text());
}

void PlayerSaveData::SyncToServer() {
    if (!IsEmpty() && IsDataBelongsTo(SignedIn()) && !state_->other)
        Send(state_->data.Print(), SummaryData::PackPlayerData(), state_->data["syncInfo"].Text());
}

void PlayerSaveData::Close() { state_->closed = true; }
bool PlayerSaveData::IsSending() const { return packing > 0 || QV_AsyncMultiplayer::IsBusy(); }

void PlayerSaveData::RegisterCallbacks() {
    DeRegisterCallbacks();
    QV_AsyncSavedData::OnGetUserSavedDataSuccessEvent.Add(this, &PlayerSaveData::OnGetUserSavedDataSuccessEvent);
    QV_AsyncSavedData::OnUpdatePlayerSavedDataSuccessEvent.Add(this, &PlayerSaveData::FollowService);
    QV_AsyncSavedData::OnUpdatePlayerSavedDataFailureEvent.Add(this,
                                                               [this] { state_->unsent = state_->isRefused = true; });
}

void PlayerSaveData::DeRegisterCallbacks() {
    QV_AsyncSavedData::OnGetUserSavedDataSuccessEvent.RemoveAll(this);
    QV_AsyncSavedData::OnUpdatePlayerSavedDataSuccessEvent.RemoveAll(this);
    QV_AsyncSavedData::OnUpdatePlayerSavedDataFailureEvent.RemoveAll(this);
}

void PlayerSaveData::OnGetUserSavedDataSuccessEvent(const TextMap& data) {
    const bool isRefused = std::exchange(state_->isRefused, false);
    std::optional<Json> service = SaveIn(data);
    if (!service) return;
    if (!IsDataBelongsTo(SignedIn())) {
        if (IsEmpty() || KeepAsOther(state_->data).empty()) Adopt(*std::move(service));
        return;
    }
    if (state_->marks > 0) SaveLocal();
    const SyncInfo ours(state_->data["syncInfo"].Text()), theirs((*service)["syncInfo"].Text());
    const int ahead = Ahead(ours, theirs);
    state_->other = {}, PopupManager::Close(state_->question.Get());
    // The save that doesn't count may still have progress that the other one lacks, so it is kept in another file. If
    // that fails, the player is asked.
    const bool isSure = ahead < 0 ? theirs.KnowsLastOf(ours) : ours.KnowsLastOf(theirs);
    if (ahead != 0 && !isSure && !KeepAsOther(ahead < 0 ? state_->data : *service).empty())
        return void(state_->other = *std::move(service));
    if (ahead < 0) return Adopt(*std::move(service));
    if (ahead == 0 && (!HoldTheSame(*service, state_->data) || !KeepAsOther(*service).empty()))
        return void(state_->other = *std::move(service));
    if (ahead == 0) state_->Supersede(theirs);  // the service's copy was kept in another file
    FollowService();
    state_->unsent = true;
    // Another machine is about to continue, but the service has refused this machine's last save. So it is sent again.
    if (ahead > 0 && isRefused && AllianceManager::IsMultipleConnectionDetected) SyncToServer();
}

// Each of the two saves may have progress that the other lacks, so the player must choose.
void PlayerSaveData::AskWhichCounts() {
    if (!state_->other || state_->question || AllianceManager::IsMultipleConnectionDetected) return;
    auto answer = [this](const std::string&, PopupButtonClick click, PopUpBase* popup) {
        PopupManager::Close(popup);
        const bool takesOther = click == PopupButtonClick::RightButtonClick;
        state_->noRoom = KeepAsOther(takesOther ? state_->data : state_->other);
        if (!state_->noRoom.empty()) return;
        Json other = std::exchange(state_->other, {});
        if (takesOther) return Adopt(std::move(other));
        state_->Supersede(SyncInfo(other["syncInfo"].Text()));
        FollowService();
        Save(SaveTo::ServiceNow);
    };
    state_->question =
        PopupManager::Ask("PanelPopupSaveSelect", "SaveMismatch",
                          {.body = state_->noRoom.empty() ? Localize("k_SAVE_MISMATCH_INFO")
                                                          : Localize("k_SAVE_FAILED_INFO", state_->noRoom),
                           .left = AtAGlance(state_->data),
                           .right = AtAGlance(state_->other),
                           .blockBackKey = true,
                           .inFront = true},
                          PopupCallback(this, answer));
}

void SaveState::Supersede(const SyncInfo& theirs) {
    SyncInfo ours(data["syncInfo"].Text());
    ours.Follow(theirs);
    data.Set("syncInfo", ours.Pack());
}

void PlayerSaveData::OfferEarlier(const std::string& day, Callback<> taken) {
    auto ask = [this, taken](const ServiceAnswer<GetEarlierSave::Reply>& answer) {
        std::optional<Json> earlier = answer ? SaveIn(answer->Texts()) : std::nullopt;
        if (!earlier || !IsDataBelongsTo(SignedIn())) {
            PopupManager::Tell(Localize("k_SAVE_EARLIER_TITLE"), Localize("k_SAVE_EARLIER_NONE"));
            return;
        }
        SaveLocal();
        PopupManager::Ask(
            "PanelPopupSaveEarlier", "SaveEarlier",
            {.body = Localize("k_SAVE_EARLIER_INFO"), .left = AtAGlance(state_->data), .right = AtAGlance(*earlier)},
            PopupCallback(this, [=, this](const std::string&, PopupButtonClick click, PopUpBase* popup) {
                PopupManager::Instance->DeactivatePopup(popup);
                if (click == PopupButtonClick::RightButtonClick) GoBackTo(*earlier, taken);
            }));
    };
    AskService(GetEarlierSave{QV_SignedIn::Me(), day}, {this, ask});
}

// The earlier save becomes the newest one of all, so that the service's copy doesn't replace it at the next start.
void PlayerSaveData::GoBackTo(Json earlier, const Callback<>& taken) {
    if (!SaveLocal()) return;
    SyncInfo now(state_->data["syncInfo"].Text());
    now.Follow(SyncInfo(earlier["syncInfo"].Text()));
    earlier.Set("syncInfo", now.Pack());
    if (const std::string trouble = KeepAsOther(state_->data); !trouble.empty())
        return PopupManager::TellNow(Localize("k_SAVE_FAILED_TITLE"), Localize("k_SAVE_FAILED_INFO", trouble));
    state_->file.Write([text = earlier.Print()] { return text; });
    Flush();
    if (!Trouble().empty()) return;  // `WatchDisk` tells the player
    Close();
    taken();
    LaunchEvents::OnBeginAnew();
}

void PlayerSaveData::BecomeAccount() {
    SyncInfo info(state_->data["syncInfo"].Text());
    info.uniqueID = QV_SignedIn::OB_ID(), info.userName = QV_SignedIn::userName;
    state_->data.Set("syncInfo", info.Pack());
    Save(SaveTo::Disk);
}

void PlayerSaveData::FollowService() {
    state_->revision = QV_AsyncSavedData::Instance->SavedRevision();
    state_->hasMetService = true;
}
bool PlayerSaveData::HasMetService() const { return state_->hasMetService; }

void PlayerSaveData::Adopt(Json save) {
    PlayerData* player = PlayerData::Instance;
    if (!player) return;
    Log::Info("Save", "another save of the player is adopted");
    player->Clear(), RewardAnalyser::ClearQueues();
    if (PlayerProgressionData* progress = PlayerProgressionData::Instance) progress->m_tutorial->ResetAll();
    if (AllianceWallet::Instance) AllianceWallet::Instance->parcels.Load("");
    TimedGachaManager::Initialize();
    state_->data = std::move(save);
    state_->lost.clear();
    FollowService();
    UnpackSave();
    loaded = true;
    StoryModeManager::Instance().CheckForNewExtStories();
    player->Initialiaze();
    SaveLocal();
    // The service already has this save, and those that are still being compressed are out of date.
    state_->unsent = false, state_->sentWorth = Worth(*this), state_->sentAt = GameClock::Seconds(), sent = ++given;
    PanelMenuPlayerEvents::OnToggleTallyEvent(true);  // the money bar counts up or down to the new balance
    OnAdoptedEvent();
}
