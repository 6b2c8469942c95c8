#include "save/SaveFile.h"

#include "engine/base/Crypto.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/resources/Resources.h"

namespace {

// The file begins with this mark. Then follow the digest of the rest, the initialisation vector and the encrypted text.
constexpr std::string_view Mark = "ROBOTSAVE1";
constexpr std::size_t DigestSize = 32, VectorSize = 16;

// The key ships with the content. It is read once, because two threads use it.
const std::string& Key() {
    static const std::string key = Crypto::Sha256(Resources::Text("02_PlayerData/SaveKey"));
    return key;
}

}  // namespace

SaveFile::SaveFile(std::string path) : path_(std::move(path)) { Key(); }

std::string SaveFile::Seal(const std::string& plain) {
    std::string vector = Crypto::HmacSha256(plain, Key()).substr(0, VectorSize);
    auto secret = Crypto::Encrypt(plain, Key(), vector);
    if (!secret) throw std::runtime_error("the save can't be encrypted: " + secret.Error());
    std::string body = vector + *secret;
    return std::string(Mark) + Crypto::HmacSha256(body, Key()) + body;
}

Result<std::string> SaveFile::Open(const std::string& sealed) {
    std::size_t head = Mark.size() + DigestSize;
    if (!sealed.starts_with(Mark) || sealed.size() < head + VectorSize) return Fail("it is no save, or cut off");
    std::string_view body = std::string_view(sealed).substr(head);
    if (Crypto::HmacSha256(body, Key()) != sealed.substr(Mark.size(), DigestSize)) return Fail("it is damaged");
    return Crypto::Decrypt(body.substr(VectorSize), Key(), body.substr(0, VectorSize));
}

Result<std::string> SaveFile::ReadOne(const std::string& path, const Check& check) {
    Result<std::string> plain = Open(TRY(FileWriter::Read(path)));
    if (!plain) return Fail("{}: {}", path, plain.Error());
    if (check) TRY(check(*plain));
    return plain;
}

void SaveFile::SetAside(const std::string& path, const std::string& reason) const {
    if (!Files::Exists(path)) return;
    Result<std::string> place = FileWriter::SetAside(path, path_);
    Log::Error("Save", "{}; {}", reason, place ? "kept as " + *place : place.Error());
}

Result<std::string> SaveFile::Read(const Check& check) const {
    FileWriter::Flush();
    Files::RemoveHalfWritten(path_);
    Result<std::string> newest = ReadOne(path_, check);
    if (newest) return newest;
    Result<std::string> before = ReadOne(PreviousPath(), check);
    if (!before) SetAside(PreviousPath(), before.Error());
    SetAside(path_, newest.Error());
    if (before || Files::Exists(path_)) return before ? before : newest;
    const std::vector<std::string> aside = Files::PlacesBeside(path_, "damaged");
    if (aside.empty()) return std::string();
    // Reads the save that was set aside as damaged: the player may have mended the file's access rights.
    return ReadOne(aside.back(), check);
}

void SaveFile::Write(std::function<std::string()> content) {
    FileWriter::Write(path_, [path = path_, previous = PreviousPath(), content = std::move(content)] {
        std::string sealed = Seal(content());
        // The old save gets its second name before the new one replaces it, so a complete save exists at any moment.
        Result<void> kept = Files::Exists(path) ? FileWriter::KeepAs(path, previous) : Result<void>();
        if (!kept) throw std::runtime_error(kept.Error());
        return sealed;
    });
}

void SaveFile::Remove() {
    FileWriter::Flush();
    Files::Remove(path_);
    Files::Remove(PreviousPath());
}
