#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/base/Result.h"

// Paths are relative to content/ and have no file ending: the requested type decides on it. Loaded assets are shared. A
// missing or broken asset gives null and one line in the log. Use it on the main thread only.
namespace engine::Resources {

// A type of asset. Records are registered with RECORD_ASSET, others by a call of `Register` before main begins.
struct Kind {
    std::vector<std::string> endings;  // such as ".json"; the first existing file is taken
    std::function<Result<std::shared_ptr<const void>>(const std::string& file)> load;
};
bool Register(std::type_index type, Kind kind);

std::shared_ptr<const void> LoadAny(std::type_index type, std::string_view path);
std::vector<std::string> ListAny(std::type_index type, std::string_view folder);
// Empty if there is no such asset, without a line in the log.
std::string FileOf(std::type_index type, std::string_view path);

template <class T>
Ptr<const T> Load(std::string_view path) {
    return Ptr<const T>(std::static_pointer_cast<const T>(LoadAny(typeid(T), path)));
}
template <class T>
bool Has(std::string_view path) {
    return !FileOf(typeid(T), path).empty();
}
template <class T>
std::vector<std::string> List(std::string_view folder) {
    return ListAny(typeid(T), folder);
}

// The contents of a ".txt", ".json" or ".csv" file.
struct TextAsset {
    std::string text;
};
const std::string& Text(std::string_view path);

void Unload();  // forgets unused assets, and looks for missing ones again when they are next needed

}  // namespace engine::Resources

namespace Resources = engine::Resources;
