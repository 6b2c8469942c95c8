/*
 * Helpers that work independently, apart from the name comparison that FindEnum shares through
 * Equals. They report failure in different ways: the enum readers return false and leave the
 * number alone, CompareVersions warns and returns -1, and the file and AES functions throw.
 */
#include "core/Utility.h"

#include <cmath>
#include <stdexcept>

#include "engine/base/Crypto.h"
#include "engine/base/Dates.h"
#include "engine/base/Log.h"
#include "engine/resources/Resources.h"

// Accepts names and numbers mixed between commas and joins them bit by bit, so values 1 and 4 give
// 5. One unreadable piece rejects the whole text.
bool Utility::ReadEnum(const engine::EnumTable& table, std::string_view text, int& number) {
    int all = 0;
    for (const std::string& piece : Split(text, ',')) {
        int value = 0;
        if (auto* member = table.Find(std::string_view(Trim(piece)))) value = member->value;
        else if (!engine::ParseEnumNumber(piece, value)) return false;
        all |= value;
    }
    number = all;
    return true;
}

bool Utility::FindEnum(const engine::EnumTable& table, std::string_view text, int& number) {
    const engine::EnumTable::Member* found = nullptr;  // of several, the least number, negative ones last
    // Compared as unsigned, -1 becomes 4294967295 and loses to a member with 66.
    for (auto& member : table.Members())
        if (Equals(member.name, text) && (!found || unsigned(member.value) < unsigned(found->value))) found = &member;
    if (found) number = found->value;
    return found;
}

bool Utility::Equals(std::string_view a, std::string_view b) { return ToLower(Trim(a)) == ToLower(Trim(b)); }

int Utility::CompareVersions(std::string_view a, std::string_view b) {
    auto read = [](std::string_view text) {
        std::vector<int> numbers;
        // A piece with a sign or a letter becomes -1, which makes the whole version unreadable
        // below.
        for (const std::string& piece : engine::SplitAny(text, ".,"))
            numbers.push_back(Trim(piece).find_first_not_of("0123456789") == piece.npos ? ParseInt(piece, -1) : -1);
        bool sound = numbers.size() >= 2 && numbers.size() <= 4;
        for (int number : numbers) sound = sound && number >= 0;
        return sound ? numbers : std::vector<int>();
    };
    std::vector<int> first = read(a), second = read(b);
    if (first.empty() || second.empty()) {
        Log::Warn("Utility", "\"{}\" or \"{}\" is no version", a, b);
        return -1;
    }
    // Compares number by number, so 1.10 is above 1.9. When one version is the beginning of the
    // other, the shorter is less: 1.2 comes before 1.2.0.
    return first < second ? -1 : first > second ? 1 : 0;
}

std::string Utility::getTimeMinAndSec(float seconds) {
    TimeSpan time = TimeSpan::FromSeconds(double(seconds));
    // Whole hours are left out: 3725 seconds give "02:05".
    return FormatText("{0:D2}:{1:D2}", time.Minutes(), time.Seconds());
}

double Utility::DistanceTo(double latitude1, double longitude1, double latitude2, double longitude2, char unit) {
    constexpr double pi = double(3.1415927f);
    auto radians = [](double degrees) { return float(degrees * pi / 180); };
    float a = radians(latitude1), b = radians(latitude2), t = radians(longitude1 - longitude2);
    float cosine = std::sin(a) * std::sin(b) + std::cos(a) * std::cos(b) * std::cos(t);
    float angle = std::acos(std::min(1.0f, std::max(-1.0f, cosine)));  // rounding may leave the range at equal places
    // Takes the angle between both places in degrees, at 60 nautical miles each, and turns it into
    // statute miles. One degree gives 69.09 miles, or about 111.19 with 'K' for kilometres and 60
    // with 'N' for nautical miles.
    double miles = double(angle) * 180 / pi * 60 * 1.1515;
    return unit == 'K' ? miles * 1.609344 : unit == 'N' ? miles * 0.8684 : miles;
}

std::string Utility::GetFileData(const std::string& path) {
    std::string full = "QuorvelGamesData/game_variable_api_files/cdn_files/" + path;
    // Cuts at the first dot of the whole path, so "a/b.json" is looked up as "a/b"; a path without
    // a dot stays whole.
    full.resize(std::min(full.find('.'), full.size()));
    if (!Resources::Has<Resources::TextAsset>(full)) throw std::runtime_error("the game ships without " + full);
    return Resources::Text(full);
}

std::string Utility::Encrypt_Aes(std::string_view plainText, std::string_view key, std::string_view iv) {
    Result<std::string> secret = Crypto::Encrypt(plainText, key, iv, Crypto::Padding::Zeros);
    if (!secret) throw std::invalid_argument(secret.Error());
    return Crypto::Base64(*secret);
}
std::string Utility::Decrypt_Aes(std::string_view cipherText, std::string_view key, std::string_view iv) {
    std::optional<std::string> secret = Crypto::FromBase64(cipherText);
    if (!secret) throw std::invalid_argument("the text is not Base64");
    Result<std::string> plain = Crypto::Decrypt(*secret, key, iv, Crypto::Padding::Zeros);
    if (!plain) throw std::invalid_argument(plain.Error());
    // Removes zeros left from the padding, but also those inside the text, so only a text without
    // zero bytes comes back unchanged.
    std::erase(*plain, '\0');
    return *plain;
}
