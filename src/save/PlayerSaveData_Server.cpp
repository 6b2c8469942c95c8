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
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/Ask.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncSavedData.h"
#include "online/service/QV_SignedIn.h"
#include "platform/internet/Online.h"
#include "player/PlayerData.h"
#include "player/TutorialProgressionData.h"
#include "player/items/PlayerWallet.h"
#include "player/items/TimedGachaManager.h"
#include "player/items/XpLevels.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeManager.h"
#include "progression/alliance/AllianceManager.h"
#include "progression/alliance/economy/AllianceWallet.h"
#include "save/PlayerSaveData.h"
#include "save/SaveState.h"
#include "save/SummaryData.h"
#include "save/SyncInfo.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/TutorialEvents.h"

using engine::Json;

// The copy of the save that the online service keeps, and which of the two counts.

namespace {

// Before his first upgrade a player has nothing that is worth a request, unless he has put that off and played on.
bool IsWorthSending() {
    constexpr int Beginner = 2;  // levels
    return TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1) || XpLevels::OfPlayer() > Beginner;
}

const QV_Player* SignedIn() {
    QV_AsyncMultiplayer* service = QV_AsyncMultiplayer::Instance.Get();
    return service && QV_AsyncMultiplayer::IsInitialized() ? service->player.Get() : nullptr;
}

// Above 0 when the save of this machine counts, below 0 when the service's does: the one that has all of the other,
// else the later one. 0 when he has played on from both. Clocks have no say, since anybody can set them.
int Ahead(const SyncInfo& ours, const SyncInfo& theirs) {
    const bool hasTheirs = ours.HasAllOf(theirs), hasOurs = theirs.HasAllOf(ours);
    if (!hasTheirs || !hasOurs) return int(hasTheirs) - int(hasOurs);
    if (theirs.device.empty() || theirs.device == ours.device) return ours.saves < theirs.saves ? -1 : 1;
    return ours.revision == QV_AsyncSavedData::Instance->SavedRevision() ? 1
                                                                         : -1;  // else another machine came after us
}

// What is won, or paid in gold, doesn't wait for the next save that is due: the player may go on elsewhere at once.
std::pair<double, std::int64_t> Worth(const PlayerSaveData& save) {
    return {save.m_fOverAllGameProgressionCount, PlayerData::Instance ? PlayerData::Instance->m_wallet->Gold() : 0};
}

// He couldn't tell them apart. So it is when he has only looked in on one machine since the other: older saves don't
// say from which one they have grown.
bool HoldTheSame(const Json& a, const Json& b) {
    auto progress = [](const Json& save) { return SyncInfo(save["syncInfo"].Text()).progression; };
    return a["Wallet"] == b["Wallet"] && a["profile"] == b["profile"] && progress(a) == progress(b);
}

// The save of whoever is signed in, if it is one.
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
    Worker::Run([=, number = ++given] {  // packing takes many frames
        std::string packed = Crypto::Base64(Compress::Lzma(save));
        MainThread::Post([=] {
            --packing;
            if (!SignedIn() || SignedIn()->userName != owner) return;
            if (number < sent) return;  // a newer one was packed sooner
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

// Somebody else has signed in, at a guest's too, and his progress isn't here yet.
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
    State& state = *state_;
    bool changed = state.unsent || state.dirty != NONE;
    if (!changed || !SignedIn() || !IsWorthSending() || AllianceManager::IsMultipleConnectionDetected) return;
    if (BelongsToAnother() || state.other) return;  // his account must not get it, or he has to say which one counts
    std::int64_t now = GameClock::Seconds();
    if (!forced && QV_AsyncSavedData::Instance->IsAsking()) return;  // another one may count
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
    if (ahead < 0) return Adopt(*std::move(service));
    if (ahead == 0 && (!HoldTheSame(*service, state_->data) || !KeepAsOther(*service).empty()))
        return void(state_->other = *std::move(service));
    if (ahead == 0) state_->GoOnAfter(theirs);  // the other one may hold a thing more, and is kept
    FollowService();
    state_->unsent = true;
    // The last save of this machine came too late, and counts all the same: the one that goes on follows it.
    if (ahead > 0 && isRefused && AllianceManager::IsMultipleConnectionDetected) SyncToServer();
}

// He has played on from both, and nobody else can say what he would miss more. The one that he doesn't take is kept
// first; while there is no room for it, both stay, and he is asked again.
void PlayerSaveData::AskWhichCounts() {
    if (!state_->other || state_->question || AllianceManager::IsMultipleConnectionDetected) return;
    auto answer = [this](const std::string&, PopupButtonClick click, PopUpBase* popup) {
        PopupManager::Close(popup);
        const bool takesOther = click == PopupButtonClick::RightButtonClick;
        state_->noRoom = KeepAsOther(takesOther ? state_->data : state_->other);
        if (!state_->noRoom.empty()) return;
        Json other = std::exchange(state_->other, {});
        if (takesOther) return Adopt(std::move(other));
        state_->GoOnAfter(SyncInfo(other["syncInfo"].Text()));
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

void PlayerSaveData::State::GoOnAfter(const SyncInfo& theirs) {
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

// It counts as the newest save of all, so that at the next start the service's copy doesn't undo it. Until it is on the
// disk the other one stays.
void PlayerSaveData::GoBackTo(Json earlier, const Callback<>& taken) {
    if (!SaveLocal()) return;
    SyncInfo now(state_->data["syncInfo"].Text());
    now.Follow(SyncInfo(earlier["syncInfo"].Text()));
    earlier.Set("syncInfo", now.Pack());
    if (const std::string trouble = KeepAsOther(state_->data); !trouble.empty())
        return PopupManager::TellNow(Localize("k_SAVE_FAILED_TITLE"), Localize("k_SAVE_FAILED_INFO", trouble));
    state_->file.Write([text = earlier.Print()] { return text; });
    Flush();
    if (!Trouble().empty()) return;  // the player hears of it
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
    player->Clear();
    if (PlayerProgressionData* progress = PlayerProgressionData::Instance) {
        progress->m_tutorial->ResetAll();
        progress->m_allianceWallet->parcels.Load("");
    }
    TimedGachaManager::Initialize();
    state_->data = std::move(save);
    state_->lost.clear();
    FollowService();
    UnpackSave();
    loaded = true;
    StoryModeManager::Instance().CheckForNewExtStories();
    player->Initialiaze();
    SaveLocal();
    // Nothing of it is new to the service, and what was packed before is out of date. Sent now, they would shut out
    // what the other machine still has to send; and so would what follows from it in the next moments.
    state_->unsent = false, state_->sentWorth = Worth(*this), state_->sentAt = GameClock::Seconds(), sent = ++given;
    PanelMenuPlayerEvents::OnToggleTallyEvent(true);  // the bar counts to what he has now
    OnAdoptedEvent();
}
