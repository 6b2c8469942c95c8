#pragma once
#include "engine/base/Event.h"

// How soon a change must be saved. Soon: on this machine's disk, at the end of the frame. Disk: on the disk at once.
// Service: on the disk at once, and also sent to the service, unless the last upload was just before. ServiceNow: like
// Service, but sent even then.
enum class SaveTo { Soon, Disk, Service, ServiceNow };

// Exists while a save is read. What the player gains meanwhile isn't new, so quests and screens don't hear of it.
class ReadingSave {
public:
    ReadingSave() { ++depth_; }
    ~ReadingSave() { --depth_; }
    ReadingSave(const ReadingSave&) = delete;
    static bool Now() { return depth_ > 0; }

private:
    static inline int depth_ = 0;
};

// Lets code report what it has changed, so that the next save contains it.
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
    static void Write(SaveTo to = SaveTo::Soon) {  // saves all sections
        if (saves_) saves_->Save(to);
    }
    static bool AreKept() { return saves_; }       // false in tools and tests that run without the hub
    static inline engine::Event<> OnAdoptedEvent;  // another save of the player has replaced the current one
    static void ProfileChanged() {
        if (saves_) saves_->SetUpdateProfile(true);
    }

    virtual void SetDirty(int dirty, bool bForcedLocal = false, bool bForcedServer = false) = 0;
    virtual void Save(SaveTo /*to*/ = SaveTo::Soon) {}
    void SetUpdateProfile(bool update) { _updateProfile = update; }
    // True if the next `Save` must first send the player's public profile.
    bool UpdateProfile() const { return _updateProfile; }

protected:
    ~SaveChanges() = default;
    static inline SaveChanges* saves_ = nullptr;
    bool _updateProfile = false;
};
