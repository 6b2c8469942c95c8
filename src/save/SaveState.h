#pragma once
#include <cstdint>
#include <set>
#include <string>
#include <utility>

#include "core/SaveChanges.h"
#include "engine/base/Json.h"
#include "engine/base/Ref.h"
#include "engine/resources/Seats.h"
#include "save/SaveFile.h"

class PopUpBase;
class SyncInfo;

struct SaveState {
    SaveFile file{Seats::Folder() + "/player.save"};
    engine::Json data = engine::Json::Object();
    // Sections that couldn't be read. They stay as they are until their owners write new ones.
    std::set<std::string> unreadable;
    int dirty = SaveChanges::NONE;
    int marks = 0;        // number of changes since the last local save
    bool unsent = false;  // the last local save hasn't been sent to the service
    bool isRefused = false;
    std::int64_t sentAt = 0;
    std::pair<double, std::int64_t> sentWorth;  // progress and gold in the save that was last sent or adopted
    std::int64_t revision = 0;                  // revision of the service's copy that this save continues
    bool hasMetService = false;
    engine::Json other;  // the service's copy, while the player must choose between it and this save
    engine::Ref<PopUpBase> question;
    std::string noRoom;  // why the save that the player didn't choose couldn't be kept
    std::string device;
    bool closed = false;
    std::string lost;  // error for a save that can't be read; while it is set, nothing is saved
    double nextDiskCheck = 0, nextDiskMessage = 0;

    void Supersede(const SyncInfo& theirs);  // this save counts as a successor of `theirs` from now on
};

std::string AtAGlance(const engine::Json& save);
