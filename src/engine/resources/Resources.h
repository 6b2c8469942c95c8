#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/base/Result.h"

// What the game ships, by its path below content/ without the file's ending: the type asked for gives the ending. Each
// asset is read once and shared, read-only. A missing one gives none and one line in the log, a broken one names its
// file and line; neither stops the game. For the main thread.
namespace engine::Resources {

// A kind of asset. A record becomes one in its own source with RECORD_ASSET (RecordAsset.h); pictures, sounds and the
// like register themselves here, before main begins.
struct Kind {
    std::vector<std::string> endings;  // ".json"; the first that exists
    std::function<Result<std::shared_ptr<const void>>(const std::string& file)> load;
};
bool Register(std::type_index type, Kind kind);

std::shared_ptr<const void> LoadAny(std::type_index type, std::string_view path);
std::vector<std::string> ListAny(std::type_index type, std::string_view folder);
std::string FileOf(std::type_index type, std::string_view path);  // empty when there is none; logs nothing

template <class T>
Ptr<const T> Load(std::string_view path) {
    return Ptr<const T>(std::static_pointer_cast<const T>(LoadAny(typeid(T), path)));
}
template <class T>
bool Has(std::string_view path) {
    return !FileOf(typeid(T), path).empty();
}
// The paths of all assets of that kind below a folder, by name.
template <class T>
std::vector<std::string> List(std::string_view folder) {
    return ListAny(typeid(T), folder);
}
template <class T>
std::vector<Ptr<const T>> LoadAll(std::string_view folder) {
    std::vector<Ptr<const T>> all;
    for (const std::string& path : List<T>(folder))
        if (auto asset = Load<T>(path)) all.push_back(asset);
    return all;
}

// A text file as it is: ".txt", ".json" or ".csv". Empty when missing.
struct TextAsset {
    std::string text;
};
const std::string& Text(std::string_view path);

// Paths that begin with `prefix` lie in another folder of content/.
void Alias(std::string_view prefix, std::string_view folder);
void Unload();  // forgets what nobody holds, and which assets were missing

}  // namespace engine::Resources

namespace Resources = engine::Resources;
