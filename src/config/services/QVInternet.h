#pragma once
#include <cstdint>
#include <string>

#include "config/services/QVInternetConfigData.h"
#include "engine/scene/Component.h"

// Regularly checks the connection for `Online()`, and the time for the game's clock. It asks one source after the other
// until one sends the time.
class QVInternet : public Component {
public:
    static void Watch();  // starts the checks; a further call checks at once

    void Paused(bool paused) override;
    void Destroyed() override;

    // Seconds since 1970; 0 if the answer contains no time.
    static std::int64_t ReadTimeServer(const std::string& reply);

private:
    Routine Watching();
    void Ask(const std::string& source);
    void AskTimeServer(const std::string& host);
    void Hear(int question, std::int64_t time, int status);

    QVInternetConfigData config_;
    bool isAsking_ = false;
    // Number of the latest request. Answers to older ones, for example from before a pause, are ignored.
    int question_ = 0;
    std::int64_t time_ = 0;
    int status_ = 0;
};
