/*
 * Tests that a pool hands out the same copy again, places it anew and reports misuse. The fixture
 * keeps a stored original whose component writes its callbacks into a shared string. The original
 * never enters a scene, so the string tells of copies only.
 */
#include "platform/scenes/pool.h"

#include "platform/loop/world.h"
#include "platform/object/described.h"

using namespace platform;

namespace {

std::string calls;

struct PooledView : Component {
  static void Describe(Description<PooledView>);
  void OnWake() override { calls += "wake "; }
  void OnEnable() override { calls += "on "; }
  void OnDisable() override { calls += "off "; }
};
DESCRIBE(PooledView) { BASE(Component); }

struct Stage : World {
  Stage() {
    calls.clear();
    original = New<SceneObject>("view");
    original->Add<PooledView>();
    original->SetLocalPosition({1, 2, 3});
  }
  Ptr<SceneObject> original;
};

}  // namespace

TEST_CASE_FIXTURE(Stage, "pool: a copy is used again, placed anew") {
  SceneObject& parent = SceneObject::Make("parent");
  parent.SetPosition({10, 0, 0});
  PooledView& view = TakeCopy(*original->Find<PooledView>(), &parent);
  SceneObject& copy = view.Object();
  copy.SetLocalPosition({9, 9, 9});
  GiveBack(copy);
  CHECK_FALSE(Scenes::FindObject("view(Clone)"));
  CHECK(&TakeCopy(*original, &parent, Keep::World) == &copy);
  // The pool resets the local position to {1, 2, 3}, and Keep::World holds it there; Keep::Local
  // would give {11, 2, 3}.
  CHECK(copy.Position() == Vector3{1, 2, 3});
  // Taken twice, but woken once.
  CHECK(calls == "wake on off on ");

  CHECK(&TakeCopy(*original) != &copy);
  GiveBack(copy);
  CHECK(&TakeCopy(*original, Vector3{5, 5, 5}, Quaternion(), &parent) == &copy);
  CHECK(copy.Position() == Vector3{5, 5, 5});
  GiveBack(copy);
  CHECK(&TakeCopy(*original) == &copy);
  CHECK(copy.GetScene() == &Scenes::Active());
}

TEST_CASE_FIXTURE(Stage, "pool: what goes wrong") {
  SceneObject& copy = TakeCopy(*original);
  GiveBack(copy);
  GiveBack(copy);
  GiveBack(SceneObject::Make("stranger"));
  CHECK(TakeErrors() ==
        std::vector<std::string>{"view(Clone) was given back twice", "stranger comes from no pool"});
  // Destroy only marks the copy, which still stands on its shelf when the next one is taken.
  copy.Destroy();  // a destroyed one is not handed out
  CHECK(&TakeCopy(*original) != &copy);

  SceneObject& late = TakeCopy(*original);
  original = nullptr;
  Frame();
  const Ref<SceneObject> reference = late;
  // Its original is gone, so there is no shelf to return to and GiveBack destroys the copy
  // instead.
  GiveBack(late);
  Frame();
  CHECK_FALSE(reference);
}
