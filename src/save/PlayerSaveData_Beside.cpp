#include "config/Localization.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/net/Http.h"
#include "engine/resources/Settings.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_SignedIn.h"
#include "save/PlayerSaveData.h"
#include "save/SaveState.h"
#include "save/SyncInfo.h"
#include "ui/PopupManager.h"

using engine::Json;

// Saves that wait beside the one that is played: those of others who play on this machine, each in a place of its own,
// and those in whose place the player has taken another.

bool PlayerSaveData::BringBackGuest() {
    SaveFile place = KeptSaveOf("");
    std::string guests = place.Read().Or({});
    if (guests.empty()) guests = "{}";  // he had only just begun
    if (!KeepForOwner()) return false;
    state_->file.Write([guests] { return guests; });
    Flush();
    if (!Trouble().empty()) return false;
    place.Remove();
    return true;
}

SaveFile PlayerSaveData::KeptSaveOf(const std::string& userName) const {
    return SaveFile(state_->file.Path() + ".of-" + Http::EscapePart(engine::ToLower(userName)));
}

// One from which this one has not grown, as that of another guest, makes room and stays.
bool PlayerSaveData::KeepForOwner() const {
    const SyncInfo now(state_->data["syncInfo"].Text());
    SaveFile place = KeptSaveOf(now.userName);
    const Json waiting = Json::Parse(place.Read().Or({})).Or({});
    if (waiting.Has("syncInfo") && !now.HasAllOf(SyncInfo(waiting["syncInfo"].Text()))) KeepAsOther(waiting);
    place.Write([text = state_->data.Print()] { return text; });
    Flush();
    return FileWriter::Trouble(place.Path()).empty();
}

void PlayerSaveData::KeepAsOther(const Json& save) const {
    Flush();  // the last place may not be taken yet
    SaveFile(Files::FreePlaceBeside(state_->file.Path(), "other")).Write([text = save.Print()] { return text; });
}

void PlayerSaveData::KeepBeside(const Json& next) const {
    if (IsEmpty()) return;
    if (BelongsToAnother()) return void(KeepForOwner());
    const SyncInfo now(state_->data["syncInfo"].Text());
    if (!SyncInfo(next["syncInfo"].Text()).HasAllOf(now)) return KeepAsOther(state_->data);
    SaveFile(state_->file.Path() + ".before-sync").Write([text = state_->data.Print()] { return text; });
}

bool PlayerSaveData::AdoptKept() {
    const QV_Player& player = *QV_SignedIn::Player();
    SaveFile place = KeptSaveOf(player.userName);
    Json kept = Json::Parse(place.Read().Or({})).Or({});
    if (!SyncInfo(kept["syncInfo"].Text()).IsMatched(&player)) return false;
    Adopt(std::move(kept));
    Flush();
    if (Trouble().empty()) place.Remove();
    return true;
}

// ---- the way back to them ----

std::string AtAGlance(const Json& save) {
    return Json::Object({{"profile", save["profile"]}, {"Wallet", save["Wallet"]}, {"syncInfo", save["syncInfo"]}})
        .Print();
}

static Json ReadAt(const std::string& place) {
    return Json::Parse(SaveFile::Open(Files::Read(place).Or({})).Or({})).Or({});
}

// Also what couldn't be read once, and can be now. A guest's are for whoever owns the machine.
std::vector<std::string> PlayerSaveData::Others() const {
    const std::unique_ptr<SyncInfo> mine = GetLocalSyncInfo();
    std::vector<std::string> places = Files::PlacesBeside(state_->file.Path(), "damaged");
    for (const std::string& place : Files::PlacesBeside(state_->file.Path(), "other")) places.push_back(place);
    std::erase_if(places, [&](const std::string& place) {
        const Json save = ReadAt(place);
        const SyncInfo info(save["syncInfo"].Text());
        bool isMine = info.userName.empty() ? !Settings::Has("ProfileBefore")
                                            : mine && info.IsMatched(mine->uniqueID, mine->userName, "");
        return !save.Has("syncInfo") || !isMine;
    });
    return places;
}

void PlayerSaveData::OfferOthers() {
    const std::vector<std::string> places = Others();
    if (!places.empty() && SaveLocal()) OfferOther(places, places.size() - 1);
}

// The newest first. He may look at all of them, and go back to one.
void PlayerSaveData::OfferOther(const std::vector<std::string>& places, std::size_t at) {
    const Json other = ReadAt(places[at]);
    auto answer = [=, this](const std::string&, PopupButtonClick click, PopUpBase* popup) {
        PopupManager::Close(popup);
        if (click == PopupButtonClick::LeftButtonClick && at > 0) OfferOther(places, at - 1);
        if (click == PopupButtonClick::RightButtonClick)
            GoBackTo(other, {this, [place = places[at]] { Files::Remove(place); }});
    };
    PopupManager::Ask("PanelPopupSaveEarlier", "SaveOther",
                      {.title = Localize("k_SAVE_OTHER"),
                       .body = Localize("k_SAVE_OTHER_INFO", places.size() - at, places.size()),
                       .left = AtAGlance(state_->data),
                       .center = at > 0 ? Localize("k_SAVE_OTHER_NEXT") : "",
                       .right = AtAGlance(other)},
                      PopupCallback(this, answer));
}
