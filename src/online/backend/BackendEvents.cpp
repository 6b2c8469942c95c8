#include "online/backend/BackendEvents.h"

namespace Events {
#define FACADE(name)
#define FAILED(facade, name) Event<const OBException&, const std::string&> facade::name;
#define CALL(facade, answered, refused, ...)                               \
    Event<__VA_ARGS__ __VA_OPT__(, ) const std::string&> facade::answered; \
    FAILED(facade, refused)
#define END_FACADE
#include "online/backend/BackendEvents.list"
}  // namespace Events
#undef FACADE
#undef FAILED
#undef CALL
#undef END_FACADE
