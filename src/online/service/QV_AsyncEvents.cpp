#include "online/service/QV_AsyncMultiplayer.h"

#define EVENT(name, ...) Event<__VA_ARGS__> QV_AsyncMultiplayer::name;
#define CALL(success, failure, ...)                                     \
    Event<__VA_ARGS__ __VA_OPT__(, ) Tag> QV_AsyncMultiplayer::success; \
    QV_AsyncMultiplayer::FailureEvent QV_AsyncMultiplayer::failure;
using Text = QV_AsyncMultiplayer::Text;
using Tag = QV_AsyncMultiplayer::Tag;
using engine::Json;
#include "online/service/QV_AsyncEvents.list"
#undef EVENT
#undef CALL
