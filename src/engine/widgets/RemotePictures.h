#pragma once
#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

namespace engine {

class Texture;

// Wherever a widget takes the name of a picture, it may be a web address: what was shown stays until the picture is
// here. Who fetches pictures and keeps them says so here.
namespace RemotePictures {

using Answer = Callback<const Ptr<Texture>& /*none: it can't be had*/>;
bool IsAddress(std::string_view name);
void SetSource(void (*fetch)(const std::string& address, Answer answer));
void Fetch(const std::string& address, Answer answer);  // which comes again when the picture has changed

}  // namespace RemotePictures
}  // namespace engine

namespace RemotePictures = engine::RemotePictures;
