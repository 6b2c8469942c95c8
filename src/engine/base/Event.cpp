#include "engine/base/Event.h"

#include "engine/base/Log.h"

namespace engine {

void ReportHandlerError() { Log::Exception("Event", "a handler failed"); }

}  // namespace engine
