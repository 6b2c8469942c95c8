#include "online/backend/OBUser.h"

#include "engine/base/Text.h"
#include "online/backend/Reply.h"
#include "online/backend/WireText.h"

OBUser::OBUser(std::string mode, std::string id) : mode(std::move(mode)), id(std::move(id)) {
    if (!this->mode.empty() && !this->id.empty()) attribs_[IdAttribute(this->mode)] = this->id;
}

const std::vector<std::string>& OBUser::ID_ATTRS() {
    static const std::vector<std::string> names{"fbid", "googleid", "twitterid", "email", "deviceid", "username"};
    return names;
}

std::string OBUser::getServiceForMode(std::string_view attribute) {
    static const std::map<std::string_view, std::string_view> services{
        {"fbid", "fb"}, {"googleid", "google"}, {"twitterid", "twitter"}, {"email", "email"}, {"username", "username"}};
    auto found = services.find(attribute);
    return std::string(found == services.end() ? "guest" : found->second);
}

void OBUser::SetAttribute(const std::string& name, const std::string& value) { attribs_[name] = value; }

std::string OBUser::UserName() const {
    const std::string* name = Attribute("username");
    return name ? *name : id;
}

std::string OBUser::picture_url() const {
    if (!pictureUrl_.empty()) return pictureUrl_;
    for (const char* name : {"picture_url", "image_url"})
        if (const std::string* url = Attribute(name); url && !url->empty()) return *url;
    return "";
}
void OBUser::SetPictureUrl(const std::string& url) {
    if (!url.empty()) attribs_["picture_url"] = pictureUrl_ = url;
}

Ptr<OBUser> OBUser::Read(const Json& row) {
    auto user = Make<OBUser>();
    user->UpdateFlags(row);
    user->UpdateAttribs(row);
    if (row["profile_scores"]) user->profile_scores.Set(row["profile_scores"]);
    return user;
}

Ptr<OBUser> OBUser::ReadFlat(const Json& row) {
    auto user = Make<OBUser>(row["mode"].Text(), row["id"].Text());
    for (auto& [name, value] : row.Members())
        if (!value.IsObject() && name != "mode" && name != "id") user->attribs_[name] = value.Text();
    user->UpdateAttribs(row);
    for (const std::string& name : ID_ATTRS())
        if (const std::string* id = user->Attribute(name); user->mode.empty() && id && !id->empty())
            user->mode = getServiceForMode(name), user->id = *id;
    user->UpdateFlags(row);
    if (row["profile_scores"]) user->profile_scores.Set(row["profile_scores"]);
    return user;
}

void OBUser::UpdateAttribs(const Json& record) {
    for (auto& [name, value] : record["attribs"].Members()) attribs_[name] = value.Text();
    if (const std::string* name = Attribute("username"); name && id.empty()) id = *name;
}

void OBUser::UpdateFlags(const Json& record) {
    auto read = [&](const char* name, std::optional<bool>& flag) {
        const Json& value = record[name];
        if (value) flag = value.IsText() ? engine::EqualsIgnoreCase(value.Text(), "true") : value.Bool();
    };
    read("is_bot", is_bot), read("deleted", deleted), read("locked", locked);
}

// ---- Scores ----

void OBProfileScores::Set(const Json& data) {
    if (Result<void> read = engine::ReadJson(data, *this); !read) throw std::runtime_error(read.Error());
}
void OBProfileScores::ReadFrom(const engine::JsonNode& data, engine::JsonReader& reader) {
    OrderedMap<std::string, std::optional<double>> fresh;
    reader.Read(data, fresh);
    if (!reader.Outcome()) return;
    scores.clear();
    for (auto& [name, value] : fresh)
        if (value) scores[name] = *value;
}
