#pragma once
#include "engine/base/Event.h"

// How far a save goes at once: nowhere yet, to this machine's disk, also to the service when that is due, or in any
// case.
enum class SaveTo { Soon, Disk, Service, ServiceNow };

// What the next save must hold, told by whoever has changed it. `PlayerSaveData` derives from it and hears of it.
class SaveChanges {
public:
    enum eSave : int {
        NONE = 0,
        MY_PLAYER = 2,
        MY_CHARACTERS = 4,
        XP_LEVEL = 8,
        WALLET = 16,
        STORY_MODE = 32,
        PROGRESSION = 64,
        DAILY_REWARD = 128,
        ACHIEVEMENT = 256,
        ALLIANCE = 512,
        GIFT = 1024,
        EXISTING_EVENT_DATA = 2048,
        ALL = 4096,
    };
    static void Changed(int sections, bool bForcedLocal = false) {
        if (saves_) saves_->SetDirty(sections, bForcedLocal);
    }
    static void Write(SaveTo to = SaveTo::Soon) {  // every section
        if (saves_) saves_->Save(to);
    }
    static bool AreKept() { return saves_; }       // not in tools and tests without the game's hub
    static inline engine::Event<> OnAdoptedEvent;  // another save of the player's counts from now on
    static void ProfileChanged() {
        if (saves_) saves_->SetUpdateProfile(true);
    }

    virtual void SetDirty(int dirty, bool bForcedLocal = false, bool bForcedServer = false) = 0;
    virtual void Save(SaveTo /*to*/ = SaveTo::Soon) {}
    void SetUpdateProfile(bool update) { _updateProfile = update; }
    bool UpdateProfile() const { return _updateProfile; }  // the next save sends the public profile first

protected:
    ~SaveChanges() = default;
    static inline SaveChanges* saves_ = nullptr;  // of this run
    bool _updateProfile = false;
};
