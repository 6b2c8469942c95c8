#pragma once
#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

namespace engine {

class Texture;

// Lets widgets show pictures from the web: wherever a widget takes a picture's name, a web address works too.
namespace RemotePictures {

using Answer = Callback<const Ptr<Texture>& /*null if the download failed*/>;
bool IsAddress(std::string_view name);
void SetSource(void (*fetch)(const std::string& address, Answer answer));
void Fetch(const std::string& address, Answer answer);  // may call `answer` again, when the picture has changed

}  // namespace RemotePictures
}  // namespace engine

namespace RemotePictures = engine::RemotePictures;
