#pragma once
#include <cstdint>
#include <string>

#include "config/services/QVInternetConfigData.h"
#include "engine/scene/Component.h"

// Keeps an eye on the connection, for Online(), and on the time, for the game's clock: it asks one source after the
// other until one tells the time, again every few seconds, and less often while all goes well.
class QVInternet : public Component {
public:
    static void Watch();  // from now on; who calls it again has it look at once

    void Paused(bool paused) override;
    void Destroyed() override;

    static std::int64_t ReadTimeServer(const std::string& reply);  // seconds since 1970; 0 when it tells none

private:
    Routine Watching();
    void Ask(const std::string& source);
    void AskTimeServer(const std::string& host);
    void Hear(int question, std::int64_t time, int status);

    QVInternetConfigData config_;
    bool isAsking_ = false;
    int question_ = 0;  // the number of the latest one: an answer to an older one, from before a pause, says nothing
    std::int64_t time_ = 0;  // as the last source told it
    int status_ = 0;
};
