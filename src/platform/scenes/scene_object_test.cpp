/*
 * Pins down when callbacks of components run, and how scene objects behave as a tree, in searches
 * and in space. Components append what happens to them to one shared string, and a test takes that
 * string after a step and compares it, so a missing, extra or misplaced call shows. Taking it also
 * empties it, so a comparison covers just the time since the one before. What is expected without
 * a Frame() in between has to happen inside the call itself.
 */
#include "platform/scenes/scene_object.h"

#include <doctest/doctest.h>

#include "platform/loop/world.h"
#include "platform/object/errors.h"
#include "platform/scenes/triggers.h"

using namespace platform;

namespace {

std::string calls;

struct Stage : World {
  // The base World is built first, so anything its start might have written is dropped as well.
  Stage() { calls.clear(); }
  std::string Calls() { return std::exchange(calls, {}); }
};

// Not a Component itself: a search for it works because dynamic_cast goes from the Component
// across to this other base.
struct Named {
  virtual std::string Called() const = 0;
};

class Teller : public Component, public Named {
 public:
  std::string Called() const override { return Object().Name(); }

 protected:
  // The name is read from the object at each call, so even "a.destroy " needs an object that can
  // still be reached.
  void Tell(const char* what) { calls += Called() + "." + what + " "; }

 private:
  void OnInjected() override { Tell("inject"); }
  void OnWake() override { Tell("wake"); }
  void OnEnable() override { Tell("enable"); }
  void OnStart() override { Tell("start"); }
  void OnUpdate() override { Tell("update"); }
  void OnLateUpdate() override { Tell("late"); }
  void OnDisable() override { Tell("disable"); }
  void OnDestroy() override { Tell("destroy"); }
};

class Quiet : public Component {};

// Does something once, in the callback that its name says.
struct InUpdate : Component {
  // A plain function pointer, so the lambda passed in can capture nothing; it works through its
  // argument and the global string.
  explicit InUpdate(void (*deed)(Component&), int order = 0) : deed(deed), order(order) {}
  void OnUpdate() override { deed(*this); }
  int CallOrder() const override { return order; }
  void (*deed)(Component&);
  int order;
};
struct InDisable : Component {
  explicit InDisable(void (*deed)(Component&)) : deed(deed) {}
  void OnDisable() override { deed(*this); }
  void (*deed)(Component&);
};

}  // namespace

TEST_CASE_FIXTURE(Stage, "scene object: the life of a component") {
  SceneObject& a = SceneObject::Make("a");
  a.Add<Teller>();
  // These three run inside Add; start waits for the first frame.
  CHECK(Calls() == "a.inject a.wake a.enable ");
  Frame();
  CHECK(Calls() == "a.start a.update a.late ");
  a.SetActive(false);
  // Repeated on purpose: one "a.disable " must come of two calls.
  a.SetActive(false);
  Frame();
  CHECK(Calls() == "a.disable ");
  a.SetActive(true);
  Frame();
  // No second "a.start ": a component starts once, however often it is switched off and on.
  CHECK(Calls() == "a.enable a.update a.late ");

  const Ref<SceneObject> reference = a;
  // The Ptr keeps the component itself alive beyond its object, so that it can be asked
  // afterwards; the Ref above keeps nothing.
  const Ptr<Teller> kept = a.Find<Teller>();
  a.Destroy();
  a.Destroy();
  CHECK(reference);
  CHECK(Calls() == "");
  Frame();
  // A doomed object still gets the update and late update of its last frame, and two calls of
  // Destroy end it once.
  CHECK(Calls() == "a.update a.late a.disable a.destroy ");
  CHECK_FALSE(reference);
  CHECK_FALSE(kept->HasObject());
  CHECK_THROWS(kept->Object());
}

TEST_CASE_FIXTURE(Stage, "scene object: activity comes from the parents") {
  SceneObject& root = SceneObject::Make("root");
  SceneObject& child = SceneObject::Make("child", &root);
  root.SetActive(false);
  child.Add<Teller>();
  // Injection and waking do not depend on activity, so under an inactive root only the enabling is
  // left out.
  CHECK(Calls() == "child.inject child.wake ");
  child.SetActive(false);
  // The child has been switched off itself, so switching on its parent changes nothing for it.
  root.SetActive(true);
  CHECK(Calls() == "");
  child.SetActive(true);
  CHECK(Calls() == "child.enable ");
  child.Find<Teller>()->SetEnabled(false);
  CHECK(Calls() == "child.disable ");
  Frame();
  CHECK(Calls() == "");
  // It was enabled only between two frames, and starting takes a frame.
  CHECK_FALSE(child.Find<Teller>()->HasStarted());
}

TEST_CASE_FIXTURE(Stage, "scene object: what is tied to the activity of an object") {
  struct Mark : Tie {
    explicit Mark(Counted& owner) { TieTo(owner); }
    void OnCut() override { calls += "cut "; }
  };
  SceneObject& root = SceneObject::Make("root");
  Quiet& quiet = SceneObject::Make("child", &root).Add<Quiet>();
  // The returned Ptr is dropped at once, so it is the owner that keeps the mark until it is cut.
  New<Mark>(quiet.TiesWhileActive());
  // Disabling the component cuts nothing: these ties follow the activity of the object, here lost
  // through the root.
  quiet.SetEnabled(false);
  CHECK(Calls() == "");
  root.SetActive(false);
  CHECK(Calls() == "cut ");
  // Tying to an object that is already inactive cuts at once and reports an error.
  New<Mark>(quiet.TiesWhileActive());
  CHECK(Calls() == "cut ");
  CHECK(TakeErrors().size() == 1);
  root.SetActive(true);
  New<Mark>(quiet.TiesWhileActive());
  quiet.DestroyNow();
  CHECK(Calls() == "cut ");
}

TEST_CASE_FIXTURE(Stage, "scene object: its moments as streams") {
  SceneObject& object = SceneObject::Make("a");
  Quiet& quiet = object.Add<Quiet>();
  // A stored object, in no scene; it serves only as the owner of the subscriptions, so it has to
  // outlive them.
  const Ptr<Counted> listener = New<SceneObject>("");
  const auto subscribe = [&](const SignalStream& stream, std::string name) {
    stream.Subscribe(listener, [name](Nothing) { calls += name + " "; }, [name] { calls += name + "-end "; });
  };
  subscribe(WhenEnabled(quiet), "on");
  subscribe(WhenDisabled(quiet), "off");
  subscribe(WhenDestroyed(quiet), "gone");
  subscribe(WhenDestroyed(object), "all gone");
  quiet.SetEnabled(false);
  quiet.SetEnabled(true);
  CHECK(Calls() == "off on ");
  SceneObject& plain = SceneObject::Make("b");
  subscribe(WhenDestroyed(plain), "plain one gone");
  Instantiate(plain).DestroyNow();  // nobody watches the copy
  CHECK(Calls().empty());
  const Ref<Component> reference = quiet;
  object.DestroyNow();
  // The streams of the component end before its object reports its own end. "on" gives no value
  // here, it just ends.
  CHECK(Calls() == "off on-end off-end gone gone-end all gone all gone-end ");
  // Subscribing too late still gets an answer: the disabling stream merely ends, the destruction
  // stream gives its value first.
  subscribe(WhenDisabled(reference), "off");
  subscribe(WhenDestroyed(reference), "gone");
  CHECK(Calls() == "off-end gone gone-end ");
}

TEST_CASE_FIXTURE(Stage, "scene object: callbacks change what is being walked over") {
  SUBCASE("an update destroys its own object inside the call, the others go on") {
    SceneObject::Make("a").Add<InUpdate>([](Component& c) { c.Object().DestroyNow(); });
    SceneObject::Make("b").Add<Teller>();
    Frame();
    // Only the end is compared, since the string still begins with what b wrote while it was
    // added.
    CHECK(Calls().ends_with("b.start b.update b.late "));
    CHECK(Scenes::Active().Roots().size() == 1);
  }
  SUBCASE("an object made in an update starts in the next frame") {
    SceneObject::Make("a").Add<InUpdate>([](Component& c) {
      SceneObject::Make("b").Add<Teller>();
      // Without this the next frame would make another b, and the second comparison would fail.
      c.Destroy();
    });
    Frame();
    CHECK(Calls() == "b.inject b.wake b.enable ");
    Frame();
    CHECK(Calls() == "b.start b.update b.late ");
  }
  SUBCASE("what OnDisable moves out of a dying tree survives") {
    SceneObject& root = SceneObject::Make("root");
    SceneObject& saved = SceneObject::Make("saved", &root);
    saved.Add<Teller>();
    // Drops the inject, wake and enable of "saved", so that the check below can ask for complete
    // silence.
    Calls();
    // Runs while root is being destroyed. The child becomes a root of its own before its turn
    // comes, so it is neither disabled nor destroyed.
    root.Add<InDisable>([](Component& c) { c.Object().Child(0).SetParent(nullptr, Keep::World); });
    root.DestroyNow();
    CHECK(Calls() == "");
    CHECK(saved.IsActive());
    CHECK(Scenes::FindObject("saved") == saved);
  }
  SUBCASE("an error ends only its own callback") {
    SceneObject::Make("a").Add<InUpdate>([](Component&) { Raise("broken"); });
    SceneObject::Make("b").Add<Teller>();
    Frame();
    CHECK(Calls().ends_with("b.update b.late "));
    CHECK(TakeErrors() == std::vector<std::string>{"broken"});
  }
  SUBCASE("objects that make each other anew end with their scene") {
    struct Phoenix : Component {
      // Each one destroyed makes the next, so clearing the scene until it is empty would never
      // finish; one error is expected instead.
      void OnDestroy() override { SceneObject::Make("phoenix").Add<Phoenix>(); }
    };
    SceneObject::Make().Add<Phoenix>();
    Scenes::DestroyAll();
    CHECK(TakeErrors() == std::vector<std::string>{"phoenix was made while its scene ended"});
  }
  SUBCASE("nothing can be added to what is being destroyed") {
    SceneObject::Make("a").Add<InDisable>([](Component& c) { SceneObject::Make("b", &c.Object()); });
    Scenes::Active().Roots()[0]->DestroyNow();
    CHECK(TakeErrors() == std::vector<std::string>{"a is being destroyed and takes no b"});
  }
}

TEST_CASE_FIXTURE(Stage, "scene object: call order") {
  const auto tell = [](Component& c) { calls += c.Object().Name(); };
  SceneObject::Make("c").Add<InUpdate>(tell, 5);
  SceneObject::Make("a").Add<InUpdate>(tell, -5);
  SceneObject& b = SceneObject::Make("b");
  b.Add<InUpdate>(tell);
  SceneObject::Make("B").Add<InUpdate>(tell);
  Frame();
  // Orders -5, 0, 0, 5: the lower number comes first, and b and B, which are equal, go in the
  // order they were enabled.
  CHECK(Calls() == "abBc");
  b.SetActive(false);
  b.SetActive(true);
  Frame();
  // Switching b off and on puts it behind B, its equal, but not behind c with its higher order.
  CHECK(Calls() == "aBbc");
}

TEST_CASE_FIXTURE(Stage, "scene object: searches") {
  SceneObject& root = SceneObject::Make("root");
  SceneObject& a = SceneObject::Make("a", &root);
  SceneObject& b = SceneObject::Make("b", &a);
  a.Add<Quiet>();
  b.Add<Teller>();
  b.Add<Teller>();
  // This makes b inactive too, so searches that skip inactive objects find nothing at or below a.
  a.SetActive(false);

  CHECK(b.Find<Named>()->Called() == "b");
  CHECK_FALSE(root.FindBelow<Named>());
  CHECK(root.FindAllBelow<Named>(Inactive::Include).size() == 2);
  CHECK(b.FindAbove<Quiet>(Inactive::Include) == a.Find<Quiet>());
  // One Quiet and two Tellers, in the whole scene.
  CHECK(Scenes::FindAll<Component>(Inactive::Include).size() == 3);
  CHECK(root.FindChild("a/b") == b);
  CHECK_FALSE(root.FindChild("a/c"));
  CHECK(b.FindParent("root") == root);
  CHECK(b.PathText() == "root/a/b");
  CHECK_FALSE(Scenes::FindObject("b"));
  CHECK(b.Find<Teller>()->LogName() == "b ((anonymous namespace)::Teller)");
}

TEST_CASE_FIXTURE(Stage, "scene object: siblings") {
  SceneObject& root = SceneObject::Make("root");
  for (const char* name : {"a", "b", "c", "d"}) SceneObject::Make(name, &root);
  const auto order = [&] {
    std::string names;
    for (const auto& child : root.Children()) names += child->Name();
    return names;
  };
  root.Child(0).SetSiblingIndex(2);
  // The index counts after the removal: without a the list is "bcd", and place 2 in it gives
  // "bcad".
  CHECK(order() == "bcad");
  root.Child(3).MoveFirst();
  CHECK(order() == "dbca");
  root.Child(1).MoveLast();
  CHECK(order() == "dcab");
  root.Child(1).SetParent(nullptr, Keep::Local);
  CHECK(order() == "dab");
  // Roots have an order as well; c, which has just become one, stands behind.
  CHECK(root.SiblingIndex() == 0);
  // A parent cannot go below its own child, as the tree would become a ring.
  CHECK_THROWS(root.SetParent(&root.Child(0), Keep::Local));
  CHECK_THROWS(root.Child(3));
}

TEST_CASE_FIXTURE(Stage, "scene object: placement") {
  SceneObject& parent = SceneObject::Make("parent");
  SceneObject& child = SceneObject::Make("child", &parent);
  SceneObject& other = SceneObject::Make("other");
  parent.SetPosition({10, 0, 0});
  parent.SetLocalAngle(90);
  parent.SetLocalScale({2, 2, 2});
  child.SetLocalPosition({1, 0, 0});
  // Scaled by 2, (1, 0, 0) becomes (2, 0, 0); turned by 90 degrees (0, 2, 0); moved by the parent
  // (10, 2, 0).
  CHECK(Near(child.Position(), {10, 2, 0}));
  // The child's matrix has just been read and stored, so moving the parent has to mark it as old.
  parent.SetPosition({0, 0, 0});
  CHECK(Near(child.Position(), {0, 2, 0}));
  CHECK(Near(child.ToLocal(child.ToWorld({3, 4, 5})), {3, 4, 5}));

  other.SetPosition({5, 5, 0});
  // Mirrored and uneven, the hard case for keeping the place and direction of a child in the
  // world.
  other.SetLocalScale({-1, 4, 1});
  child.SetParent(&other, Keep::World);
  CHECK(Near(child.Position(), {0, 2, 0}));
  CHECK(Near(child.Right(), Vector3::Up));
  other.SetPosition({6, 5, 0});
  // The new parent moved by 1 along x and is not turned, so (0, 2, 0) becomes (1, 2, 0).
  CHECK(Near(child.Position(), {1, 2, 0}));
  child.SetParent(&parent, Keep::Local);
  child.SetPosition({7, 7, 7});
  CHECK(Near(child.Position(), {7, 7, 7}));
}

TEST_CASE_FIXTURE(Stage, "scene object: whoever keeps a picture of a tree learns of every change below it") {
  SceneObject& root = SceneObject::Make("Root");
  SceneObject& middle = SceneObject::Make("Middle", &root);
  SceneObject& leaf = SceneObject::Make("Leaf", &middle);
  SceneObject& other = SceneObject::Make("Other", &middle);
  // Changes below an inactive object have to be noticed too.
  middle.SetActive(false);
  // Asks and resets in one step, so each call answers for the time since the last. The first is
  // true because a new object counts as changed.
  const auto changes = [&root] {
    const bool changed = root.HasChanged();
    root.ForgetChanges();
    return changed;
  };
  CHECK(changes());
  CHECK_FALSE(changes());
  leaf.SetLocalPosition({1, 0});
  CHECK(changes());
  // The matrix is still marked as old from the first move; the news must go up to the root all the
  // same.
  leaf.SetLocalPosition({2, 0});  // its matrix was never read in between
  CHECK(changes());
  other.MoveFirst();
  CHECK(changes());
  middle.SetActive(true);
  CHECK(changes());
  leaf.SetParent(&root, Keep::World);
  CHECK(changes());
  root.DestroyNow();
}
