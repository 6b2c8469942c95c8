#pragma once
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/resources/Resources.h"

// Lets Resources::Load read records of this type from ".json" files. Write it once for each type, in a source file.
#define RECORD_ASSET(Type) \
    [[maybe_unused]] static const bool RECORD_ASSET_NAME_(__COUNTER__) = ::engine::Resources::RegisterRecord<Type>();
#define RECORD_ASSET_NAME_(number) RECORD_ASSET_NAME2_(number)
#define RECORD_ASSET_NAME2_(number) recordAsset##number

namespace engine::Resources {

template <class T>
Result<std::shared_ptr<const void>> ReadRecord(const std::string& file) {
    std::string text = TRY(Files::Read(file));
    auto record = std::make_shared<T>();
    Result<void> result = ReadJson(text, *record);
    if (!result) return Failure{result.Error()};
    return std::shared_ptr<const void>(record);
}
template <class T>
bool RegisterRecord() {
    return Register(typeid(T), {{".json"}, ReadRecord<T>});
}

}  // namespace engine::Resources
