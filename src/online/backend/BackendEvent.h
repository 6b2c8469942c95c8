#pragma once
#include <string>

#include "engine/base/Event.h"

struct OBException;

// The outcomes of a call to the service stand in the header of the module that makes it, as static members of a struct
// here. Both end with the tag of the call.
namespace Events {
template <class... What>
using Answer = Event<What..., const std::string& /*tag*/>;
using Refusal = Event<const OBException&, const std::string& /*tag*/>;
}  // namespace Events
