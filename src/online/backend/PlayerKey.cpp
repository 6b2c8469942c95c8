#include "online/backend/PlayerKey.h"

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"

static std::string other;

static std::string ReadOrMake() {
    std::string file = Files::DataFolder() + "/player.key", key = Trim(Files::Read(file).Or({}));
    if (!key.empty()) return key;
    key = Crypto::Hex(Crypto::RandomBytes(16));
    (void)Files::Keep(file, key);
    return key;
}

std::string PlayerKey::Get() {
    static const std::string own = ReadOrMake();  // it outlives even the loss of the file, until the program ends
    return other.empty() ? own : other;
}
void PlayerKey::SetForTests(const std::string& key) { other = key; }
