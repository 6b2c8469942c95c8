#include "online/backend/BackendEvents.h"

namespace Events {
#define FACADE(name)
#define EVENT(facade, name, ...) Event<__VA_ARGS__ __VA_OPT__(, ) const std::string&> facade::name;
#define FAILED(facade, name) Event<const OBException&, const std::string&> facade::name;
#define END_FACADE
#include "online/backend/BackendEvents.list"
}  // namespace Events
