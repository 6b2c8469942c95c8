#include "online/service/KeptCalls.h"

#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "online/backend/QV_SignedIn.h"
#include "platform/internet/Online.h"

KeptCalls& KeptCalls::Own() {
    static std::unique_ptr<KeptCalls> own;
    [[maybe_unused]] static const bool once = (engine::OnReset([] { own.reset(); }), true);
    if (!own) own = std::make_unique<KeptCalls>();
    return *own;
}

void KeptCalls::TryAgainIn(int seconds) { nextTry_ = Time::Unscaled() + seconds; }

void KeptCalls::Forget(const std::string& id) {
    std::erase_if(kept_, [&](const Kept& one) { return one.id == id; });
    SaveChanges::Changed(SaveChanges::PROGRESSION);
}

void KeptCalls::Drop() {
    if (std::erase_if(kept_, [](const Kept& one) { return one.isHeld; }) > 0)
        SaveChanges::Changed(SaveChanges::PROGRESSION);
}

std::map<std::string, KeptCalls::Again>& KeptCalls::Kinds() {
    static std::map<std::string, Again> kinds;
    return kinds;
}

void KeptCalls::Update() {
    if (kept_.empty() || !QV_SignedIn::IsInitialized() || !Online() || Time::Unscaled() < nextTry_) return;
    for (const Kept& one : std::vector(kept_)) {
        if (one.isHeld) continue;
        auto kind = Kinds().find(one.path);
        kind == Kinds().end() ? Forget(one.id) : kind->second(*this, one);
    }
}

void KeptCalls::Load(const std::string& saved) {
    kept_ = engine::FromJson<std::vector<Kept>>(saved).Or({});
    for (Kept& one : kept_) one.isHeld = false;  // the previous run held the call, so it must be sent now
    nextTry_ = 0;
}
std::string KeptCalls::Pack() const { return engine::PrintJson(kept_); }
