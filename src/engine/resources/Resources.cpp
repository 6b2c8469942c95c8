#include "engine/resources/Resources.h"

#include <set>

#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace engine::Resources {
namespace {

struct Store {
    std::unordered_map<std::type_index, Kind> kinds;
    // A value is null if its file is missing or broken.
    std::map<std::pair<std::type_index, std::string>, std::shared_ptr<const void>> loaded;
};
Store& TheStore() {
    static Store store;
    return store;
}

std::string Placed(std::string_view path) {
    while (path.starts_with('/')) path.remove_prefix(1);
    return std::string(path);
}

Result<std::shared_ptr<const void>> ReadText(const std::string& file) {
    return std::shared_ptr<const void>(std::make_shared<TextAsset>(TextAsset{TRY(Files::Read(file))}));
}
const bool texts = Register(typeid(TextAsset), {{".txt", ".json", ".csv"}, ReadText});

std::shared_ptr<const void> LoadFile(const Kind& kind, const std::string& file) {
    try {
        auto asset = kind.load(file);
        if (asset) return *asset;
        Log::Error("Resources", "{}: {}", file, asset.Error());
    } catch (...) {
        Log::Exception("Resources", file);
    }
    return nullptr;
}

}  // namespace

bool Register(std::type_index type, Kind kind) {
    return TheStore().kinds.insert_or_assign(type, std::move(kind)).second;
}

std::string FileOf(std::type_index type, std::string_view path) {
    auto kind = TheStore().kinds.find(type);
    auto base = Files::Below(Files::ContentFolder(), Placed(path));
    if (kind == TheStore().kinds.end() || !base) return {};
    for (const std::string& ending : kind->second.endings)
        if (Files::Exists(*base + ending)) return *base + ending;
    return {};
}

std::shared_ptr<const void> LoadAny(std::type_index type, std::string_view path) {
    std::pair key(type, std::string(path));
    if (auto known = TheStore().loaded.find(key); known != TheStore().loaded.end()) return known->second;
    auto kind = TheStore().kinds.find(type);
    if (kind == TheStore().kinds.end()) {
        Log::Error("Resources", "nobody can load {} as a {}", path, type.name());
        return nullptr;
    }
    std::string file = FileOf(type, path);
    if (file.empty()) Log::Warn("Resources", "{}{} is missing", path, kind->second.endings.front());
    auto asset = file.empty() ? nullptr : LoadFile(kind->second, file);
    return TheStore().loaded[key] = asset;
}

std::vector<std::string> ListAny(std::type_index type, std::string_view folder) {
    std::vector<std::string> paths;
    auto kind = TheStore().kinds.find(type);
    if (kind == TheStore().kinds.end()) return paths;
    std::string prefix(folder);
    if (!prefix.empty() && prefix.back() != '/') prefix += '/';
    for (const std::string& name : Files::List(Files::ContentFolder() + "/" + Placed(prefix), true))
        for (const std::string& ending : kind->second.endings)
            if (name.ends_with(ending)) paths.push_back(prefix + name.substr(0, name.size() - ending.size()));
    return paths;
}

const std::string& Text(std::string_view path) {
    static const std::string none;
    auto asset = std::static_pointer_cast<const TextAsset>(LoadAny(typeid(TextAsset), path));
    return asset ? asset->text : none;
}

void Unload() {
    std::erase_if(TheStore().loaded, [](auto& entry) { return entry.second.use_count() <= 1; });
}

}  // namespace engine::Resources
