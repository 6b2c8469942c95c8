/*
 * Holds the parts of `Ptr` that don't depend on its type.
 */
#include "engine/base/Ptr.h"

#include <cxxabi.h>

#include <string>

namespace engine {

void ThrowEmpty(const std::type_info& type) {
    int status = 0;
    // The demangled name is allocated with malloc, hence `std::free`. If demangling fails, the
    // message shows the raw name.
    std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    throw std::logic_error("an empty reference to " + std::string(status == 0 ? name.get() : type.name()) +
                           " was used");
}

std::shared_ptr<const void> Share(const void* object, void (*end)(const void* object)) { return {object, end}; }

}  // namespace engine
