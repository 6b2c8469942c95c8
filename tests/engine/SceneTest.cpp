/*
 * Runs small components through the scene loop and checks which callbacks come, in which order,
 * and what happens when objects are hidden or destroyed meanwhile. The components write to the
 * global story or to a log of their own, and the tests compare that record after a known number of
 * frames. Waits are counted in frames of 1/60 second. Tests that compare the whole story must
 * clear it first, and an object left alive with a Teller would go on writing to it.
 */
#include "Test.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scenes.h"

namespace {

std::vector<std::string> story;

struct Teller : Component {
    std::string who;
    explicit Teller(std::string w = "a") : who(std::move(w)) {}
    void Say(const char* what) { story.push_back(who + " " + what); }
    void Created() override { Say("created"); }
    void Enabled() override { Say("enabled"); }
    void Start() override { Say("start"); }
    void FixedUpdate() override { Say("fixed"); }
    void Update() override { Say("update"); }
    void LateUpdate() override { Say("late"); }
    void Disabled() override { Say("disabled"); }
    void Destroyed() override { Say("destroyed"); }
};

using Story = std::vector<std::string>;

TEST(Scene, TheCallbacksOfAComponentComeInOrder) {
    story.clear();
    SceneObject* object = SceneObject::New("o");
    object->Add<Teller>();
    // Add runs Created and Enabled at once, while Start waits for the next frame and comes before
    // the first FixedUpdate.
    EXPECT_EQ(story, (Story{"a created", "a enabled"}));
    engine::Frame();
    EXPECT_EQ(story, (Story{"a created", "a enabled", "a start", "a fixed", "a update", "a late"}));
    story.clear();
    Ref<SceneObject> ref = object;
    Destroy(object);
    EXPECT_FALSE(ref);
    // The first reference was made before the destruction, this one is made from the old pointer
    // afterwards. Both must be empty.
    EXPECT_FALSE(Ref<SceneObject>(object)) << "a reference to a destroyed object must be empty";
    EXPECT_EQ(story, (Story{"a disabled", "a destroyed"}));
    EXPECT_THROW(ref->SetActive(true), std::logic_error);
    engine::Frame();
    EXPECT_EQ(story.size(), 2u);
}

TEST(Scene, ComponentsOfInactiveObjectsAreCreatedWhenTheyAppear) {
    story.clear();
    SceneObject* parent = SceneObject::NewInactive("p");
    SceneObject::New("child", parent)->Add<Teller>("child");
    parent->Add<Teller>("parent");
    engine::Frame();
    EXPECT_TRUE(story.empty());
    parent->SetActive(true);
    // The parent comes first although the child's component was added earlier: the order follows
    // the tree, not the calls of Add.
    EXPECT_EQ(story, (Story{"parent created", "parent enabled", "child created", "child enabled"}));
    Destroy(parent);
}

// Looks for its neighbours in Disabled and tells the result in Destroyed. The lookup succeeds only
// if no component, not even one of a child, is taken away before the Disabled callbacks have run.
struct Neighbour : Component {
    bool hasAll = false;
    void Disabled() override { hasAll = Get<Teller>() && Object().Child(0)->Get<Teller>(); }
    void Destroyed() override { story.push_back(hasAll ? "had all" : "was alone"); }
};

TEST(Scene, TheDisabledCallbackStillFindsTheOtherComponentsOfADestroyedObject) {
    SceneObject* object = SceneObject::New("o");
    object->Add<Teller>();
    object->Add<Neighbour>();
    SceneObject::New("child", object)->Add<Teller>();
    story.clear();
    Destroy(object);
    EXPECT_EQ(std::ranges::count(story, "had all"), 1);
}

// Removes itself in its first callback, while the object is still walking through its components.
// The Teller added after it must not be skipped.
struct Gives : Component {
    void Created() override { Destroy(this); }
};
// Asks the parent for a component while the parent itself is being destroyed. A Teller added at
// that moment must not stay behind and receive callbacks.
struct Clinging : Component {
    void Disabled() override { Object().Parent()->GetOrAdd<Teller>(); }
};
// Destroys another object from its destructor, so a new destruction begins while an earlier one is
// being finished.
struct Wrecker : Component {
    Ref<SceneObject> other;
    ~Wrecker() override { Destroy(other); }
};

TEST(Scene, CallbacksMayDestroyComponentsAndObjects) {
    story.clear();
    SceneObject* object = SceneObject::NewInactive("o");
    object->Add<Gives>();
    object->Add<Teller>("next");
    SceneObject::New("child", object)->Add<Clinging>();
    object->SetActive(true);
    EXPECT_EQ(story, (Story{"next created", "next enabled"}));
    SceneObject* other = SceneObject::New("other");
    other->Add<Teller>("other");
    object->Add<Wrecker>()->other = other;
    engine::Frame();
    Destroy(object);
    // Gives the destructions that Wrecker starts a frame to finish before the story is cleared.
    engine::Frame();
    story.clear();
    engine::RunFrames(2);
    // The message is only evaluated when the check fails, so front() is not called on an empty
    // story.
    EXPECT_TRUE(story.empty()) << story.front() << " was called on a destroyed object";
}

struct Thrower : Component {
    int updates = 0;
    void Update() override {
        // Counted before the throw, so that a count of 2 after two frames proves that the
        // component is still updated after its first exception.
        ++updates;
        throw std::runtime_error("broken on purpose");
    }
};

TEST(Scene, AnExceptionEndsOnlyOneCallback) {
    ExpectError("broken on purpose");
    SceneObject* object = SceneObject::New("o");
    auto* thrower = object->Add<Thrower>();
    story.clear();
    object->Add<Teller>("after");
    engine::RunFrames(2);
    EXPECT_EQ(thrower->updates, 2);
    EXPECT_EQ(std::count(story.begin(), story.end(), "after update"), 2);
    Destroy(object);
}

struct Worker : Component {
    Story log;
    // Ends normally for 1 and throws for 2, in both cases after a wait, so the exception arises in
    // a later frame than the call.
    Routine Inner(int n) {
        log.push_back("inner " + std::to_string(n));
        co_await NextFrame();
        if (n == 2) throw std::runtime_error("inner broke");
        log.push_back("inner end");
    }
    Routine Outer() {
        log.push_back("outer");
        co_await Inner(1);
        try {
            co_await Inner(2);
        } catch (const std::exception& e) {
            log.push_back(e.what());
        }
        co_await Seconds(0.5);
        log.push_back("end");
    }
    // Stopping the running routine must not cut off its current step: it goes on to the next
    // co_await and is not resumed after that.
    Routine StopsItself() {
        co_await NextFrame();
        StopRoutine("self");
        log.push_back("rest of the step");
        co_await NextFrame();
        log.push_back("never");
    }
    // Destroys the object whose component owns this routine. The log is written afterwards, so the
    // component and the routine's own memory must last at least until the next wait.
    Routine Suicide() {
        co_await NextFrame();
        Destroy(&Object());
        log.push_back("memory is still there");
        co_await NextFrame();
        ADD_FAILURE() << "a routine outlived its component";
    }
};

TEST(Scene, RoutinesWaitForOthersAndGetTheirExceptions) {
    auto* worker = SceneObject::New("o")->Add<Worker>();
    worker->StartRoutine("outer", worker->Outer());
    EXPECT_EQ(worker->log, (Story{"outer", "inner 1"})) << "the routine must run until its first wait";
    // The first frame ends Inner(1) and, without losing a frame, runs on into Inner(2) up to its
    // wait. The second frame throws there, Outer catches the exception and begins its wait of 0.5
    // seconds.
    engine::RunFrames(2);
    EXPECT_EQ(worker->log, (Story{"outer", "inner 1", "inner end", "inner 2", "inner broke"}));
    // 0.5 seconds are 30 frames: after 29 the log still has its five entries, and the next frame
    // adds the last one.
    engine::RunFrames(29);
    EXPECT_EQ(worker->log.size(), 5u);
    engine::RunFrames(1);
    EXPECT_EQ(worker->log.back(), "end");
    EXPECT_FALSE(worker->IsRoutineRunning("outer"));
    Destroy(&worker->Object());
}

TEST(Scene, RoutinesMayStopThemselvesAndEndWhenTheirObjectIsHidden) {
    auto* worker = SceneObject::New("o")->Add<Worker>();
    worker->StartRoutine("self", worker->StopsItself());
    engine::RunFrames(3);
    EXPECT_EQ(worker->log, (Story{"rest of the step"}));
    worker->StartRoutine("outer", worker->Outer());
    // No frame runs between hiding and showing, so the routine must be ended by the hiding itself.
    worker->Object().SetActive(false);
    worker->Object().SetActive(true);
    EXPECT_FALSE(worker->IsRoutineRunning("outer")) << "hiding the object must end its routines";
    bool called = false;
    // 0.05 seconds are 3 frames, so the call falls due while the object is still hidden.
    worker->CallLater("later", 0.05f, [&] { called = true; });
    worker->Object().SetActive(false);
    engine::RunFrames(5);
    EXPECT_TRUE(called) << "hiding the object must not cancel delayed calls";
    worker->Object().SetActive(true);
    // This routine destroys the object itself, so the test needs no Destroy at its end.
    worker->StartRoutine(worker->Suicide());
    engine::RunFrames(3);
}

TEST(Scene, DelayedCallsWaitDuringAPause) {
    auto* worker = SceneObject::New("o")->Add<Worker>();
    bool scaled = false;
    worker->CallLater("x", 0.1f, [&] { scaled = true; });
    Time::SetScale(0);
    // A whole second passes without bringing the call nearer. Afterwards 0.1 seconds need 6
    // frames, and the seventh leaves room for rounding.
    engine::RunFrames(60);
    EXPECT_FALSE(scaled);
    Time::SetScale(1);
    engine::RunFrames(7);
    EXPECT_TRUE(scaled);
    Destroy(&worker->Object());
}

struct Listener : Component {
    static Event<int> OnNumber;
    std::vector<int> heard;
    void Hear(int n) { heard.push_back(n); }
    // Removes its own subscription while the event is calling it, which must not disturb the
    // handlers that follow. The negative number tells this handler's entries from those of Hear.
    void HearOnce(int n) {
        heard.push_back(-n);
        OnNumber.Remove(this, &Listener::HearOnce);
    }
};
Event<int> Listener::OnNumber;

TEST(Scene, AnEventForgetsRemovedAndDestroyedSubscribers) {
    auto* first = SceneObject::New("1")->Add<Listener>();
    auto* second = SceneObject::New("2")->Add<Listener>();
    Listener::OnNumber.Add(first, &Listener::HearOnce);
    Listener::OnNumber.Add(second, &Listener::Hear);
    Listener::OnNumber.Add(second, &Listener::Hear);
    Listener::OnNumber(1);
    // Hear was added twice and heard 1 twice. Remove takes away one of the two subscriptions, so 2
    // is heard once.
    Listener::OnNumber.Remove(second, &Listener::Hear);
    Listener::OnNumber(2);
    EXPECT_EQ(first->heard, (std::vector{-1}));
    EXPECT_EQ(second->heard, (std::vector{1, 1, 2}));
    Destroy(&second->Object());
    Listener::OnNumber(3);
    EXPECT_EQ(second->heard.size(), 3u);
    EXPECT_FALSE(Listener::OnNumber.HasHandlers());
}

int heardByNobody = 0;

TEST(Scene, EventsAlsoCallFreeFunctions) {
    Event<std::string, int&> event;
    void (*count)(std::string, int&) = [](std::string, int& n) { heardByNobody += ++n; };
    auto* owner = SceneObject::New("1")->Add<Listener>();
    auto mark = std::make_shared<int>();
    event.Add(count);
    // The captured mark shows when the handler is freed: its use count falls back to 1 only if
    // RemoveAll destroys the captures as well.
    event.Add(owner, [mark, told = std::string("a text that is kept elsewhere")](std::string text, int& n) {
        n += int(text.size() + told.size());
    });
    int n = 0;
    event("two", n);
    // The free function makes n 1, then the second handler adds 3 letters of text and 29 of told:
    // 33. Both work on the caller's n, as it is passed by reference.
    EXPECT_EQ(n, 33);
    event.RemoveAll(owner);
    EXPECT_EQ(mark.use_count(), 1);
    event("two", n);
    EXPECT_EQ(n, 34);
    event.Remove(count);
    EXPECT_FALSE(event.HasHandlers());
    // The sum of what the free function saw: 1 in the first call and 34 in the second. It is only
    // right if handlers are called in the order in which they were added.
    EXPECT_EQ(heardByNobody, 35);
    Destroy(&owner->Object());
}

TEST(Scene, LoadingASceneDestroysObjectsThatAreNotKept) {
    Scenes::Register("Hall", [] { SceneObject::New("Door"); });
    Ref<SceneObject> kept = SceneObject::New("Kept"), lost = SceneObject::New("Lost");
    kept->KeepAcrossScenes();
    auto load = Scenes::LoadAsync("Hall");
    EXPECT_FALSE(load->done);
    ASSERT_TRUE(RunUntil([&] { return load->done; }, 1));
    EXPECT_TRUE(kept && !lost && FindObject("Door"));
    ExpectError("there is no scene");
    EXPECT_FALSE(Scenes::Load("Nowhere"));
    // A failed load must leave the current scene as it was.
    EXPECT_TRUE(FindObject("Door"));
}

TEST(Scene, ChildrenMoveWithTheirParent) {
    SceneObject* parent = SceneObject::New("p");
    SceneObject* child = SceneObject::New("c", parent);
    parent->transform.SetPosition({1, 2, 3});
    parent->transform.SetAngles({0, 90, 0});
    child->transform.SetLocalPosition({0, 0, 2});
    glm::vec3 at = child->transform.Position();
    // Turned by 90 degrees about y, the local offset (0, 0, 2) points along x: (1, 2, 3) + (2, 0,
    // 0) = (3, 2, 3).
    EXPECT_NEAR(at.x, 3, 1e-4);
    EXPECT_NEAR(at.z, 3, 1e-4);
    // Leaving the parent must keep the place and angles in the world, so the local values have to
    // change.
    child->SetParent(nullptr);
    EXPECT_NEAR(child->transform.Position().x, 3, 1e-4);
    EXPECT_NEAR(child->transform.Angles().y, 90, 1e-3);
}

}  // namespace
