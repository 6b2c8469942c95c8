#include "config/Localization.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/net/Http.h"
#include "engine/resources/Settings.h"
#include "save/PlayerSaveData.h"
#include "save/SaveState.h"
#include "save/SyncInfo.h"
#include "ui/PopupManager.h"

using engine::Json;

std::string PlayerSaveData::KeepAsOther(const Json& save) const {
    Flush();  // a save that was kept just before must be on the disk, or its file name would seem free
    SaveFile place(Files::FreePlaceBeside(state_->file.Path(), "other"));
    place.Write([text = save.Print()] { return text; });
    Flush();
    return FileWriter::Trouble(place.Path());
}

std::string AtAGlance(const Json& save) {
    return Json::Object({{"profile", save["profile"]}, {"Wallet", save["Wallet"]}, {"syncInfo", save["syncInfo"]}})
        .Print();
}

static Json ReadAt(const std::string& place) {
    return Json::Parse(SaveFile::Open(Files::Read(place).Or({})).Or({})).Or({});
}

static std::string OldPlaceOf(const std::string& userName) {
    return Files::DataFolder() + "/player.save.of-" + Http::EscapePart(engine::ToLower(userName));
}

std::vector<PlayerSaveData::PlayerHere> PlayerSaveData::PlayersHere() {
    Flush();
    std::vector<PlayerHere> players;
    for (const std::string& folder : Seats::Folders())
        for (const char* file : {"/player.save", "/player.save.previous"})
            if (const std::string name = SyncInfo(ReadAt(folder + file)["syncInfo"].Text()).userName; !name.empty())
                players.push_back({name, folder});
    return players;
}

std::string PlayerSaveData::NewFolder(const std::string& userName) {
    const std::string folder = Seats::NewFolder();
    if (Result<std::string> old = Files::Read(OldPlaceOf(userName)))
        if (!Files::WriteWhole(folder + "/player.save", *old)) Log::Warn("Save", "{} stays", OldPlaceOf(userName));
    return folder;
}

// In older versions of the game, the save of a visitor on this machine replaced that of the machine's owner, which was
// kept beside it. Returns the path of the owner's save, or nothing.
static std::string SaveOfOwner(const std::string& name) {
    const std::string own = Files::DataFolder() + "/player.save", last = own + ".before-sync";
    if (Files::Exists(OldPlaceOf(name))) return OldPlaceOf(name);
    auto isGuests = [](const Json& save) {
        return save.Has("syncInfo") && SyncInfo(save["syncInfo"].Text()).userName.empty();
    };
    return isGuests(ReadAt(last)) && !isGuests(ReadAt(own)) ? last : "";
}

// If the program ends while it moves the saves, the next start continues.
bool PlayerSaveData::GiveBackPlace() {
    const std::string home = Files::DataFolder(), own = home + "/player.save",
                      owner = Settings::GetText("ProfileBefore"), waits = SaveOfOwner(owner);
    if (waits.empty()) return false;
    if (!Seats::IsVisitor()) {
        const std::string folder = Seats::NewFolder();
        const Result<std::string> visitors = Files::Read(own);
        if (!visitors || !Files::WriteWhole(folder + "/player.save", *visitors) ||
            !Settings::LayFor(folder, Json::Object()) || !Seats::SitDown(folder))
            return false;
    }
    const Json login = Json::Object({{"QV_AM_userName", owner}, {"QV_FB_ID", ""}});
    if (!Settings::LayFor(home, login)) return true;
    for (const std::string& file : {own, own + ".previous"})
        if (Files::Exists(file)) std::rename(file.c_str(), Files::FreePlaceBeside(own, "other").c_str());
    std::rename(waits.c_str(), own.c_str());
    return true;
}

// Includes saves that couldn't be read at some time, but can be read now.
std::vector<std::string> PlayerSaveData::Others() const {
    const std::unique_ptr<SyncInfo> mine = GetLocalSyncInfo();
    std::vector<std::string> places = Files::PlacesBeside(state_->file.Path(), "damaged");
    for (const std::string& place : Files::PlacesBeside(state_->file.Path(), "other")) places.push_back(place);
    std::erase_if(places, [&](const std::string& place) {
        const Json save = ReadAt(place);
        const SyncInfo info(save["syncInfo"].Text());
        bool isMine = info.userName.empty() || (mine && info.IsMatched(mine->uniqueID, mine->userName, ""));
        return !save.Has("syncInfo") || !isMine;
    });
    return places;
}

void PlayerSaveData::OfferOthers() {
    const std::vector<std::string> places = Others();
    if (!places.empty() && SaveLocal()) OfferOther(places, places.size() - 1);
}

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
