#pragma once
#include <cstdint>
#include <set>
#include <string>
#include <utility>

#include "engine/base/Json.h"
#include "engine/base/Ref.h"
#include "engine/resources/Seats.h"
#include "save/PlayerSaveData.h"
#include "save/SaveFile.h"

class PopUpBase;
class SyncInfo;

// What the save system keeps between two saves. For its own sources.
struct PlayerSaveData::State {
    SaveFile file{Seats::Folder() + "/player.save"};
    engine::Json data = engine::Json::Object();
    std::set<std::string> unreadable;  // sections whose text stays until their owner packs them anew
    int dirty = NONE;
    int marks = 0;           // changes since the last local save
    bool unsent = false;     // the service has not seen the last local save
    bool isRefused = false;  // it has refused the last one
    std::int64_t sentAt = 0;
    std::pair<double, std::int64_t> sentWorth;  // the progress and the gold that the service has seen
    std::int64_t revision = 0;                  // of the service's copy from which this save has grown
    bool hasMetService = false;
    engine::Json other;  // the service's copy, when both have grown: he has to say which one counts
    engine::Ref<PopUpBase> question;
    std::string noRoom;  // why the one that he doesn't take couldn't be kept
    std::string device;  // this machine's name in saves
    bool closed = false;
    std::string lost;                   // where the save lies that nobody can read: nothing is written until he knows
    double nextLook = 0, nextWord = 0;  // at a disk that takes nothing

    void GoOnAfter(const SyncInfo& theirs);  // that one counts no more, on no machine
};

// What a popup shows of a save, as one of its texts.
std::string AtAGlance(const engine::Json& save);
