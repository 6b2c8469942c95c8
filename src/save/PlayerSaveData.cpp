#include "save/PlayerSaveData.h"

#include "alliance/AllianceManager.h"
#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "config/inbox/Inbox.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/LaunchEvents.h"
#include "core/SaveChanges.h"
#include "engine/base/Compress.h"
#include "engine/base/Crypto.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Guid.h"
#include "engine/base/Log.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "online/backend/QV_SignedIn.h"
#include "player/AccountLevel.h"
#include "player/PlayerData.h"
#include "progression/PlayerProfileData.h"
#include "save/SaveSections.h"
#include "save/SaveState.h"
#include "save/SyncInfo.h"
#include "ui/PopupManager.h"

using engine::Json;

PlayerSaveData* PlayerSaveData::Instance = nullptr;

PlayerSaveData::PlayerSaveData() : state_(std::make_unique<SaveState>()) { saves_ = Instance = this; }
PlayerSaveData::~PlayerSaveData() {
    if (Instance == this) saves_ = Instance = nullptr;
}

bool PlayerSaveData::IsEmpty() const { return state_->data.Members().empty(); }

void PlayerSaveData::SetDirty(int dirty, bool bForcedLocal, bool bForcedServer) {
    if (!GameSwitches::Now().m_SavesWhatChanged)
        return Save(!bForcedLocal ? SaveTo::Soon : bForcedServer ? SaveTo::ServiceNow : SaveTo::Service);
    state_->dirty |= dirty;
    if (bForcedLocal || bForcedServer) {
        SaveLocal();
        if (bForcedServer) SaveToServer(true);
    } else {
        ++state_->marks;
    }
}

void PlayerSaveData::Save(SaveTo to) {
    if (std::exchange(_updateProfile, false) && PlayerProfileData::Mine) PlayerProfileData::Mine->Save();
    state_->dirty |= ALL;
    if (to == SaveTo::Soon) return void(++state_->marks);
    SaveLocal();
    if (to >= SaveTo::Service) SaveToServer(to == SaveTo::ServiceNow);
}

void PlayerSaveData::LateUpdate() {
    if (state_->marks > 0) SaveLocal();
    WatchDisk();
    if (LaunchEvents::State() != eGameState::MENU) return;
    AskWhichCounts();
    SaveToServer(false);
}

void PlayerSaveData::PackSections() {
    SaveState& state = *state_;
    Json packed = Json::Object({{"syncInfo", state.data["syncInfo"]}});
    for (const SaveSection& section : SaveSections()) {
        const Json& before = state.data[section.key];
        bool changed =
            (state.dirty & section.dirtyFlag) || ((state.dirty & ALL) && !state.unreadable.contains(section.key));
        std::optional<Json> now = changed || !state.data.Has(section.key) ? section.pack() : std::nullopt;
        if (now) state.unreadable.erase(section.key);
        if (now || state.data.Has(section.key)) packed.Set(section.key, now ? std::move(*now) : before);
    }
    for (const auto& [key, value] : state.data.Members())  // keeps sections from another version of the game
        if (!packed.Has(key)) packed.Set(key, value);
    const std::string syncInfo = PackSyncInfo(packed);
    state.data = std::move(packed);
    state.data.Set("syncInfo", syncInfo);
    Inbox::SetOwner(GetLocalSyncInfo()->uniqueID);
    state.dirty = NONE;
    state.marks = 0;
}

// The head of the new save. It notes whether the player has gained or spent anything since the last save.
std::string PlayerSaveData::PackSyncInfo(const Json& packed) const {
    constexpr double Least = 0.00001;
    SyncInfo info(QV_SignedIn::OB_ID(), QV_SignedIn::userName, double(GameClock::Seconds()));
    const bool isFirst = !state_->data.Has("syncInfo");
    const SyncInfo before(state_->data["syncInfo"].Text());
    if (!isFirst && info.uniqueID.empty()) info.uniqueID = before.uniqueID, info.userName = before.userName;
    info.saves = before.saves, info.played = before.played;
    info.revision = state_->revision, info.device = state_->device;
    info.progression = m_fOverAllGameProgressionCount;
    bool hasPlayed =
        packed["Wallet"] != state_->data["Wallet"] || std::abs(info.progression - before.progression) > Least;
    if (hasPlayed && !isFirst) info.Play();
    else info.saves += packed != state_->data;
    return info.Pack();
}

bool PlayerSaveData::SaveLocal() {
    if (!loaded) return false;  // an empty save would replace the player's progress
    if (state_->closed || !state_->lost.empty() || AllianceManager::IsMultipleConnectionDetected || BelongsToAnother())
        return false;
    PackSections();
    state_->unsent = true;
    state_->file.Write([text = state_->data.Print()] { return text; });
    return true;
}

std::string PlayerSaveData::Trouble() const { return FileWriter::Trouble(state_->file.Path()); }

// If the save couldn't be written, tries again every few seconds. In the menu, it also tells the player every few
// minutes.
void PlayerSaveData::WatchDisk() {
    double now = Time::Unscaled();
    if (now < state_->nextDiskCheck) return;
    state_->nextDiskCheck = now + 5;
    std::string trouble = Trouble();
    if (trouble.empty()) return;
    SaveLocal();
    if (now < state_->nextDiskMessage || LaunchEvents::State() != eGameState::MENU) return;
    state_->nextDiskMessage = now + 180;
    PopupManager::Ask(
        "PanelPopupOk", "NotSaved",
        {.title = Localize("k_SAVE_FAILED_TITLE"), .body = Localize("k_SAVE_FAILED_INFO", trouble), .inFront = true});
}

// This machine's name in saves. It begins with a hash of the machine's id, because the settings may have been copied
// from another machine.
static std::string MachineName() {
    const std::string begin = Crypto::Hex(Crypto::Sha256(Files::Read("/etc/machine-id").Or({}))).substr(0, 4);
    if (!Settings::GetText("NameInSaves").starts_with(begin))
        Settings::SetText("NameInSaves", begin + engine::NewGuid().substr(0, 8));
    return Settings::GetText("NameInSaves");
}

void PlayerSaveData::Load() {
    state_->data = Json::Object();
    auto read = state_->file.Read([this](const std::string& text) -> Result<void> {
        state_->data = TRY(Json::Parse(text));
        return {};
    });
    state_->lost = read ? "" : read.Error();
    std::unique_ptr<SyncInfo> info = GetLocalSyncInfo();
    state_->revision = info ? info->revision : 0;
    state_->device = MachineName(), SyncInfo::Start = engine::NewGuid().substr(0, 6);
    UnpackSave();
    loaded = true;
}

bool PlayerSaveData::AsksAboutLoss(Callback<> beginAnew) {
    if (state_->lost.empty()) return false;
    auto answer = [this, beginAnew](const std::string&, PopupButtonClick click, PopUpBase* popup) {
        if (click == PopupButtonClick::RightButtonClick) return engine::Loop::RequestQuit();
        PopupManager::Instance->DeactivatePopup(popup);
        state_->lost.clear();
        beginAnew();
    };
    bool isAsked(PopupManager::Ask("PanelPopupYesNo", "SaveLost",
                                   {.title = Localize("k_SAVE_LOST_TITLE"),
                                    .body = Localize("k_SAVE_LOST_INFO", state_->lost),
                                    .left = Localize("k_SAVE_LOST_BEGIN"),
                                    .right = Localize("k_SAVE_LOST_CLOSE"),
                                    .blockBackKey = true,
                                    // Enter closes the game, so that it can't start a new one by accident.
                                    .enterSaysYes = true},
                                   PopupCallback(this, answer)));
    if (!isAsked) state_->lost.clear();  // tools show no popup, and go on without the lost save
    return isAsked;
}

void PlayerSaveData::UnpackSave() {
    ReadingSave quiet;
    state_->unreadable.clear();
    std::unique_ptr<SyncInfo> info = GetLocalSyncInfo();
    Inbox::SetOwner(info ? info->uniqueID : "");
    for (const SaveSection& section : SaveSections()) {
        if (!state_->data.Has(section.key)) continue;
        try {
            section.read(state_->data[section.key]);
        } catch (...) {
            Log::Exception("Save", "reading " + section.key);
            state_->unreadable.insert(section.key);
        }
    }
    if (AllianceManager::IsInAlliance()) AccountLevel::Open(eGameMode::ALLIANCE_EVENT);
    m_fOverAllGameProgressionCount = info ? info->progression : 0;
    state_->dirty = NONE;
    state_->marks = 0;
}

void PlayerSaveData::ClearAll(bool bFromServer) {
    state_->file.Remove();
    state_->data = Json::Object();
    state_->unreadable.clear();
    state_->dirty = NONE;
    state_->marks = 0;
    state_->unsent = bFromServer;
    state_->lost.clear();
    Settings::Delete("SaveCount");
    m_fOverAllGameProgressionCount = 0;
    state_->file.Write([] { return std::string("{}"); });
    loaded = true;
    if (bFromServer) SaveToServer(true);
}

void PlayerSaveData::Flush() { FileWriter::Flush(); }

std::optional<Json> PlayerSaveData::GetDictionary(std::string_view data, bool bUnCompress, bool isJsonFormat) {
    if (data.empty()) return {};
    std::optional<std::string> bytes = Crypto::FromBase64(data);
    if (!isJsonFormat || !bytes) {
        Log::Warn("Save", "the service's save is in a form that can't be read");
        return {};
    }
    Result<std::string> text = bUnCompress ? Compress::FromLzma(*bytes) : Result<std::string>(*bytes);
    Result<Json> json = text ? Json::Parse(*text) : Result<Json>(Failure{text.Error()});
    if (json && json->IsObject()) return *std::move(json);
    Log::Warn("Save", "the service's save can't be read: {}", json.Error());
    return {};
}

std::unique_ptr<SyncInfo> PlayerSaveData::GetLocalSyncInfo() const {
    if (!state_->data.Has("syncInfo")) return nullptr;
    return std::make_unique<SyncInfo>(state_->data["syncInfo"].Text());
}
