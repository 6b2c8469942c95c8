#pragma once
#include <tuple>

#include "online/service/QV_AsyncMultiplayer.h"

// For the service's own sources.
template <class... Answer, class... Told, class Read>
void QV_AsyncMultiplayer::Forward(Event<Answer...>& answered, Event<Told...>& announced, Read read) {
    answered.Add(wiring_.get(), [this, &announced, read](Answer... answer) {
        Tag tag = std::get<sizeof...(Answer) - 1>(std::tie(answer...));
        if constexpr (std::is_same_v<Read, std::nullptr_t>) {
            OnSuccess(tag);
            if (isPlayerValid()) announced(tag);
        } else {
            auto told = read(answer...);  // the records are up to date before anybody hears of it
            OnSuccess(tag);
            if (isPlayerValid()) announced(told, tag);
        }
    });
}
