#pragma once

// The graphics driver keeps compiled shaders in files, and maps the one that lists them into memory. That one has
// holes: where a full disk has no room for them, the first touch ends the program.
namespace engine::ShaderCache {

void MakeRoom();  // for all of it, or the driver does without; before there is a context, and once there is one

}  // namespace engine::ShaderCache
