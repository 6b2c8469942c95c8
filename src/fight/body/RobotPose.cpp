#include "fight/body/RobotPose.h"

#include <glm/common.hpp>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/resources/Resources.h"
#include "engine/widgets/LineText.h"

namespace {

constexpr std::string_view SlotNames[Pose::SlotCount] = {"hips",  "turn",   "chest",  "head",  "lhand",
                                                         "rhand", "lwrist", "rwrist", "lfoot", "rfoot",
                                                         "ltoes", "rtoes",  "limbs",  "extra"};
constexpr std::string_view EaseNames[] = {"smooth", "snap", "heavy", "even", "over"};

float Eased(PoseTrack::Key::Ease ease, float t) {
    switch (ease) {
        case PoseTrack::Key::Snap:
            return 1 - (1 - t) * (1 - t) * (1 - t);
        case PoseTrack::Key::Heavy:
            return t * t;
        case PoseTrack::Key::Even:
            return t;
        case PoseTrack::Key::Over:
            return 1 + 2.7f * (t - 1) * (t - 1) * (t - 1) + 1.7f * (t - 1) * (t - 1);
        default:
            return t * t * (3 - 2 * t);
    }
}

template <class List>
auto* FindIn(List& list, std::string_view name) {
    for (auto& [known, value] : list)
        if (known == name) return &value;
    return decltype(&list.front().second)(nullptr);
}

}  // namespace

bool Pose::Read(std::string_view word, std::string_view text) {
    auto slot = std::find(std::begin(SlotNames), std::end(SlotNames), word);
    return slot != std::end(SlotNames) && engine::ReadNumbers(text, &numbers[std::size_t(slot - SlotNames) * 3], 3);
}

void Pose::Add(const Pose& other, float share) {
    for (std::size_t i = 0; i < numbers.size(); ++i) numbers[i] += other.numbers[i] * share;
}

Pose Pose::Mix(const Pose& from, const Pose& to, float part) {
    Pose pose;
    for (std::size_t i = 0; i < pose.numbers.size(); ++i)
        pose.numbers[i] = from.numbers[i] + (to.numbers[i] - from.numbers[i]) * part;
    return pose;
}

Pose Pose::Mirrored() const {
    Pose pose;
    for (Slot slot : {Hips, LeftHand, RightHand, LeftFoot, RightFoot}) pose.Set(slot, Get(slot) * glm::vec3(-1, 1, 1));
    for (Slot slot : {HipTurn, Chest, Head, LeftWrist, RightWrist, LeftToes, RightToes})
        pose.Set(slot, Get(slot) * glm::vec3(1, -1, -1));
    for (auto [left, right] : {std::pair(LeftHand, RightHand), std::pair(LeftWrist, RightWrist),
                               std::pair(LeftFoot, RightFoot), std::pair(LeftToes, RightToes)}) {
        glm::vec3 kept = pose.Get(left);
        pose.Set(left, pose.Get(right));
        pose.Set(right, kept);
    }
    glm::vec3 limbs = Get(Limbs), extra = Get(Extra);
    pose.Set(Limbs, {limbs.y, limbs.x, limbs.z});
    pose.Set(Extra, {extra.x, extra.y, -extra.z});
    return pose;
}

Pose PoseTrack::At(float time) const {
    if (keys.empty()) return {};
    if (loops && length > 0) time -= std::floor(time / length) * length;
    if (time <= keys.front().time) return keys.front().pose;
    for (std::size_t i = 1; i < keys.size(); ++i)
        if (time < keys[i].time) {
            float part = (time - keys[i - 1].time) / (keys[i].time - keys[i - 1].time);
            return Pose::Mix(keys[i - 1].pose, keys[i].pose, Eased(keys[i].ease, part));
        }
    return keys.back().pose;
}

const PoseTrack::Grip* PoseTrack::GripAt(float time, float& share) const {
    constexpr float LetsGo = 0.12f;
    for (const Grip& grip : grips) {
        float takes = grip.isReaching ? 0.05f : 0.15f;
        share = glm::smoothstep(grip.from - takes, grip.from, time) *
                (1 - glm::smoothstep(grip.till, grip.till + LetsGo, time));
        if (share > 0) return &grip;
    }
    return nullptr;
}

const PoseTrack::Shot* PoseTrack::ShotAt(float time) const {
    const Shot* last = nullptr;
    for (const Shot& shot : shots)
        if (shot.time <= time) last = &shot;
    return last;
}

namespace {

// Reads a line such as "shot 0.8 other from=-40,0.5,2.4 to=-20,0.9,2.2 look=0.2 view=38".
bool ReadShot(const engine::TextLine& line, PoseTrack::Shot& shot) {
    bool good = engine::ReadNumbers(line.Word(1), &shot.time, 1);
    shot.on = line.Word(2) == "own" ? PoseTrack::Shot::Own : line.Word(2) == "other" ? PoseTrack::Shot::Other : shot.on;
    for (auto& [key, value] : line.values) {
        if (key == "from") good = good && engine::ReadNumbers(value, &shot.from.x, 3), shot.to = shot.from;
        else if (key == "to") good = good && engine::ReadNumbers(value, &shot.to.x, 3);
        else if (key == "look") good = good && engine::ReadNumbers(value, &shot.look, 1);
        else if (key == "view") good = good && engine::ReadNumbers(value, &shot.view, 1);
        else good = false;
    }
    return good;
}

// Reads a line such as "grip 0.2 1.4 Head LForearm".
bool ReadGrip(const engine::TextLine& line, PoseTrack::Grip& grip) {
    grip.joints = {line.Word(3), line.Word(4)}, grip.isReaching = line.Word(5) == "reaching";
    return engine::ReadNumbers(line.Word(1), &grip.from, 1) && engine::ReadNumbers(line.Word(2), &grip.till, 1) &&
           !grip.joints[1].empty();
}

}  // namespace

// Reads "pose NAME like=OTHER hips=0,-0.1,0 ..." and "clip NAME length=0.6 loop". After a clip come its keys, such as
// "0.2 POSE snap", each on a line of its own.
struct PoseBook::Reader {
    PoseBook& book;
    std::string_view file;
    PoseTrack* track = nullptr;

    void Complain(const engine::TextLine& line, std::string_view what) const {
        Log::Error("Poses", "{}.txt, line {}: {}", file, line.number, what);
    }

    void Change(Pose& pose, const engine::TextLine& line) const {
        for (auto& [key, value] : line.values) {
            if (key == "like" || key == "length") continue;
            if (!pose.Read(key, value)) Complain(line, key + "=" + value);
        }
    }

    Pose Known(const engine::TextLine& line, std::string_view name) const {
        bool isMirrored = name.starts_with('-');
        if (const Pose* known = book.FindPose(name.substr(isMirrored))) return isMirrored ? known->Mirrored() : *known;
        Complain(line, "no pose " + std::string(name));
        return {};
    }

    void ReadPose(const engine::TextLine& line, const std::string& name) {
        const std::string* like = line.Value("like");
        Pose pose = like ? Known(line, *like) : Pose();
        Change(pose, line);
        if (book.FindPose(name)) Complain(line, "another pose is called " + name);
        book.poses_.emplace_back(name, pose);
    }

    void ReadClip(const engine::TextLine& line, const std::string& name) {
        const std::string* like = line.Value("like");
        const PoseTrack* known = like ? FindIn(book.tracks_, *like) : nullptr;
        if (like && !known) Complain(line, "no clip " + *like);
        track = &book.tracks_.emplace_back(name, known ? *known : PoseTrack()).second;
        track->loops = line.Word(2) == "loop";
        if (const std::string* length = line.Value("length")) engine::ReadNumbers(*length, &track->length, 1);
        if (const std::string* stride = line.Value("stride")) engine::ReadNumbers(*stride, &track->stride, 1);
    }

    void ReadKey(const engine::TextLine& line, const std::string& name, float time) {
        auto ease = std::find(std::begin(EaseNames), std::end(EaseNames), line.Word(2));
        if (ease == std::end(EaseNames)) ease = EaseNames;
        track->keys.push_back({time, Known(line, name), PoseTrack::Key::Ease(ease - EaseNames)});
        Change(track->keys.back().pose, line);
    }

    void Read(const engine::TextLine& line) {
        std::string first = line.Word(0), name = line.Word(1);
        if (first == "pose") {
            ReadPose(line, name);
        } else if (first == "clip") {
            ReadClip(line, name);
            // Such as "held 1.0 2.4": the seconds in which the opponent holds the robot.
        } else if (first == "held" && track) {
            if (!engine::ReadNumbers(name, &track->heldFrom, 1) ||
                !engine::ReadNumbers(line.Word(2), &track->heldTill, 1))
                Complain(line, "held from when till when?");
        } else if (first == "grip" && track) {
            if (!ReadGrip(line, track->grips.emplace_back())) Complain(line, "grip from when till when, on what?");
        } else if (first == "shot" && track) {
            if (!ReadShot(line, track->shots.emplace_back())) Complain(line, "no such shot");
        } else if (float time = 0; track && engine::ReadNumbers(first, &time, 1)) {
            ReadKey(line, name, time);
        } else {
            Complain(line, first);
        }
    }
};

PoseBook::PoseBook(std::string_view text) { Read("poses", text); }

void PoseBook::Read(std::string_view file, std::string_view text) {
    Reader reader{*this, file};
    for (const engine::TextLine& line : engine::ReadLines(text)) reader.Read(line);
}

const PoseBook& PoseBook::Get() {
    static const PoseBook book = [] {
        PoseBook read(Resources::Text("robots/poses"));
        read.Read("holds", Resources::Text("robots/holds"));
        read.Read("specials", Resources::Text("robots/specials"));
        read.Read("rests", Resources::Text("robots/rests"));  // how robots stand on the menus' turntable
        return read;
    }();
    return book;
}

const Pose* PoseBook::FindPose(std::string_view name) const { return FindIn(poses_, name); }

const PoseTrack* PoseBook::Find(std::string_view clip, std::string_view kind) const {
    for (std::string_view rest = clip; !kind.empty() && !rest.empty();) {
        if (auto* own = FindIn(tracks_, std::string(kind) + "_" + std::string(rest))) return own;
        rest.remove_prefix(std::min(rest.find('_'), rest.size() - 1) + 1);
    }
    if (auto* whole = FindIn(tracks_, clip)) return whole;
    // Tries the clip's name without its first words, such as the robot's class.
    std::string_view rest = clip;
    while (rest.find('_') != rest.npos) {
        rest.remove_prefix(rest.find('_') + 1);
        if (auto* found = FindIn(tracks_, rest)) return found;
    }
    // The name with the most words that are all in the clip's name, not counting numbers: "Hitech_Win_Female_1" finds
    // "Hitech_Win_1".
    std::vector<std::string> words = Split(clip, '_');
    const PoseTrack* best = nullptr;
    std::size_t most = 0;
    for (auto& [name, track] : tracks_) {
        std::size_t shared = 0;
        bool fits = true;
        for (const std::string& word : Split(name, '_'))
            if (!word.empty() && !std::isdigit(static_cast<unsigned char>(word[0]))) {
                fits = fits && std::find(words.begin(), words.end(), word) != words.end();
                ++shared;
            }
        if (fits && shared > most) most = shared, best = &track;
    }
    if (best) return best;
    auto* stance = FindIn(tracks_, "Stance");
    return stance ? stance : &still_;
}

std::vector<std::string> PoseBook::TrackNames() const {
    std::vector<std::string> names;
    for (auto& [name, track] : tracks_) names.push_back(name);
    return names;
}
