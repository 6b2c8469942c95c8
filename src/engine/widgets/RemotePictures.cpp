/*
 * Passes requests for web pictures to one download function set from outside. Without it a request
 * is dropped and its answer isn't called.
 */
#include "engine/widgets/RemotePictures.h"

namespace engine::RemotePictures {

static void (*source)(const std::string&, Answer) = nullptr;

bool IsAddress(std::string_view name) { return name.starts_with("http://") || name.starts_with("https://"); }
void SetSource(void (*fetch)(const std::string&, Answer)) { source = fetch; }
void Fetch(const std::string& address, Answer answer) {
    if (source) source(address, std::move(answer));
}

}  // namespace engine::RemotePictures
