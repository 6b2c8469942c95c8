// Runs a service that several games can share, so that their players can meet:
//   serve FOLDER
// The service keeps its state in the folder and prints its address. If one runs there already, this only prints the
// address of that one. Start each game with GAME_SERVICE=ADDRESS and a data folder of its own (XDG_DATA_HOME). later=N
// on the standard input lets N hours pass, which a restart remembers. The service needs no terminal, and runs until it
// is ended, for example with Ctrl+C.
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <iostream>
#include <string>
#include <thread>

#include "MovedClock.h"
#include "localservice/LocalService.h"
#include "online/backend/QV_ServerLayer.h"
#include "platform/manager/ProjectManager.h"

// Unlike fmt::print, this doesn't throw if the text goes to a file on a full disk.
static void Tell(std::FILE* file, const std::string& text) {
    std::fputs((text + "\n").c_str(), file);
    std::fflush(file);
}

int main(int count, char** texts) try {
    if (count < 2) return Tell(stderr, "serve FOLDER"), 1;
    std::signal(SIGTTIN, SIG_IGN);  // without this, reading the input would stop a service in the background
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT), sigaddset(&ends, SIGTERM);
    // Blocks both signals in this thread and in all that it starts, so that `sigwait` gets them.
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);
    std::string folder = texts[1];
    if (!engine::Files::MakeFolder(folder)) return Tell(stderr, folder + " can't be created"), 1;
    const std::string addressFile = folder + "/address";
    if (!engine::Files::Claim(folder + "/running")) {  // two services would overwrite each other's state
        auto address = engine::Files::Read(addressFile);
        Tell(stderr, address ? "a service runs there already" : "a service is starting there");
        if (address) Tell(stdout, *address);
        return 1;
    }
    engine::Files::Remove(addressFile);
    static MovedClock clock(folder + "/clock");
    LocalService service({.file = folder + "/service.jsonl",
                          .appId = QV_ServerLayer::AppId,
                          .secretKey = QV_ServerLayer::SecretKey,
                          .gameId = ProjectManager::GetInstance().GameId(),
                          .gameName = ProjectManager::GetInstance().gameName,
                          .isShared = true,
                          .offered = folder + "/offered",
                          .clock = [] { return clock.Seconds(); }});
    if (auto written = engine::Files::WriteWhole(addressFile, service.Address()); !written)
        Tell(stderr, written.Error());
    Tell(stdout, service.Address());
    std::thread([] {
        for (std::string line; std::getline(std::cin, line);)
            if (line.starts_with("later=")) clock.Pass(std::int64_t(std::atof(line.c_str() + 6) * 3600));
    }).detach();
    int signal = 0;
    sigwait(&ends, &signal);
} catch (const std::exception& error) {
    Tell(stderr, error.what());
    return 1;
}
