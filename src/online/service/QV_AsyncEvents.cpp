#include "online/service/QV_AsyncMultiplayer.h"

#define EVENT(name, ...) Event<__VA_ARGS__> QV_AsyncMultiplayer::name;
#define FAILED(name) Event<int, QV_AsyncMultiplayer::Text, QV_AsyncMultiplayer::Tag> QV_AsyncMultiplayer::name;
using Text = QV_AsyncMultiplayer::Text;
using Tag = QV_AsyncMultiplayer::Tag;
using engine::Json;
#include "online/service/QV_AsyncEvents.list"
