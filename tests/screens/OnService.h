#pragma once
#include <fmt/format.h>

#include <atomic>
#include <cstdint>
#include <cstdlib>

#include "InMenu.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Worker.h"
#include "engine/resources/Settings.h"
#include "localservice/LocalService.h"
#include "platform/manager/ProjectManager.h"
#include "platform/prefs/QVPlayerPref.h"
#include "save/PlayerSaveData.h"

// Runs the whole game with a service of its own, whose clock can be changed. Each test begins as on a new machine.
class OnService : public InMenu {
protected:
    OnService() {
        setenv("GAME_SERVICE", service.Address().c_str(), 1);
        ForgetEverything();
    }
    ~OnService() override {
        engine::Reset();
        unsetenv("GAME_SERVICE");
    }
    static void ForgetEverything() {  // deletes everything that the game has stored, as on a new machine
        engine::Worker::Wait();       // a save may not be finished yet
        engine::FileWriter::Flush();
        for (const std::string& file : Files::List(Files::DataFolder(), true))
            Files::Remove(Files::DataFolder() + "/" + file);
        Settings::Reload();
        QVPlayerPref::Reload();
    }
    static bool IsTold(std::string_view event) {  // whether the analytics contain this event
        std::string news = Files::Read(Files::DataFolder() + "/analytics.txt").Or({});
        return news.find(fmt::format("\t{}\t", event)) != news.npos;
    }
    static bool Send() {  // sends the player's save to the service
        PlayerSaveData::Instance->Save(SaveTo::ServiceNow);
        return IsSent();
    }
    static bool IsSent() {
        return RunUntil([] { return !PlayerSaveData::Instance->IsSending(); }, 20);
    }
    static void HearOfAnotherSave();  // tells the game that another machine has saved more progress of the same player
    // Opens the live events as an experienced player, who chooses a user name on the way.
    bool OpenEvents(int level = 8);
    bool PressEvents();
    // Opens the map of an event: a long one with more than two nodes and a single path, or that of the first event in
    // the list.
    bool OpenMap(bool isLong);

    std::atomic<std::int64_t> now = 1'800'000'000;
    const std::string offered = TestFolder() + "/offered";  // folder for content that the service offers the game
    LocalService service{{.gameName = ProjectManager::GetInstance().gameName,
                          .isShared = true,  // as for the games of several players: each call needs its game's key
                          .offered = offered,
                          .clock = [this] { return now.load(); }}};
};
