#pragma once
#include "plugins/internet/Timer.h"

// The program's own server clock. It stands back while the program is paused, and asks anew when it goes on.
class QVTimer : public Internet::Timer {
public:
    static QVTimer& Instance();
    static void Initialize();  // asks for the time, unless it is known

    static engine::Event<bool, std::int64_t> OnTimerPause;  // paused, and the time then

    // One asking serves all who want to know meanwhile.
    void RefreshCurrentTimeFromServer(engine::Callback<std::int64_t> callback = {});

private:
    QVTimer();
    void OnPause(bool paused);
    void OnTime(std::int64_t time);
    std::vector<engine::Callback<std::int64_t>> waiting_;
    bool asking_ = false;
};
