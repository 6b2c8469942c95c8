#pragma once
#include <string>

#include "engine/base/Json.h"
#include "engine/base/Log.h"

// The text of a catalogue: what the service has sent, else the shipped asset. Include it in sources only.
std::string CatalogueText(const std::string& name, const std::string& asset);

template <class T>
bool ReadCatalogue(const std::string& name, const std::string& asset, T& record) {
    T read = record;
    Result<void> result = ReadJson(CatalogueText(name, asset), read);
    if (result) record = std::move(read);
    else Log::Error("Content", "{}: {}", name, result.Error());
    return bool(result);
}
