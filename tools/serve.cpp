// Runs a service that several games can share, so that their players can meet:
//   serve FOLDER
// The service keeps its state in the folder and prints its address. If one runs there already, this only prints the
// address of that one. Start each game with GAME_SERVICE=ADDRESS and a data folder of its own (XDG_DATA_HOME). later=N
// on the standard input lets N hours pass, which a restart remembers. The service needs no terminal, and runs until it
// is ended, for example with Ctrl+C.
#include <fmt/format.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <iostream>
#include <string>
#include <thread>

#include "MovedClock.h"
#include "localservice/LocalService.h"
#include "online/backend/QV_ServerLayer.h"
#include "platform/manager/ProjectManager.h"

int main(int count, char** texts) {
    if (count < 2) return fmt::print(stderr, "serve FOLDER\n"), 1;
    std::signal(SIGTTIN, SIG_IGN);  // without this, reading the input would stop a service in the background
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT), sigaddset(&ends, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // for this thread and all threads that it starts
    std::string folder = texts[1];
    if (!engine::Files::MakeFolder(folder)) return fmt::print(stderr, "{} can't be created\n", folder), 1;
    const std::string addressFile = folder + "/address";
    if (!engine::Files::Claim(folder + "/running")) {  // two services would overwrite each other's state
        fmt::print(stderr, "a service runs there already: {}\n", engine::Files::Read(addressFile).Or("still starting"));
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
        fmt::print(stderr, "{}\n", written.Error());
    fmt::print("{}\n", service.Address());
    std::fflush(stdout);
    std::thread([] {
        for (std::string line; std::getline(std::cin, line);)
            if (line.starts_with("later=")) clock.Pass(std::int64_t(std::atof(line.c_str() + 6) * 3600));
    }).detach();
    int signal = 0;
    sigwait(&ends, &signal);
}
