/*
 * Tries the tree helpers on small scenes made in code. The first case builds one long chain for
 * paths and searches; the second passes a few children between two parents, each step building on
 * what the one before left behind.
 */
#include "core/helpers/scene_objects.h"

#include "platform/loop/world.h"
#include "platform/ui/input/button.h"

using namespace platform;
using namespace Vestra;

namespace {

// "a(b(c))" below the parent: names are single letters.
SceneObject& Child(SceneObject& parent, std::string name) {
  return SceneObject::Make(std::move(name), &parent);
}

// Joins the names of the direct children in order, so that one short text shows both who is left
// and in what sequence.
std::string NamesBelow(const SceneObject& parent) {
  std::string names;
  for (const Ptr<SceneObject>& child : parent.Children()) names += child->Name();
  return names;
}

}  // namespace

TEST_CASE_FIXTURE(World, "objects know their path, their parents and their children") {
  SceneObject& root = SceneObject::Make("root");
  CHECK(TransformExt::GetPath(root) == "root");
  SceneObject* deepest = &root;
  for (int i = 0; i < 60; ++i) deepest = &Child(*deepest, std::to_string(i));
  const std::string path = TransformExt::GetPath(*deepest);
  // The chain has 61 names, root and 0 to 59. The default limit of 50 keeps the lowest ones, 10 to
  // 59.
  CHECK(path.starts_with("10/11/"));
  CHECK(path.ends_with("58/59"));
  CHECK(TransformExt::GetPath(root.Child(0), 2) == "root/0");

  CHECK(TransformExt::Contains(root, &root));
  CHECK(TransformExt::Contains(root, deepest));
  CHECK_FALSE(TransformExt::Contains(*deepest, &root));
  CHECK_FALSE(TransformExt::Contains(root, nullptr));

  // The button sits on "1", two levels below root, so it is a direct child's button for "0" but
  // not for root.
  Button& button = root.Child(0).Child(0).Add<Button>();
  CHECK_FALSE(TransformExt::GetComponentInDirectChildren<Button>(root));
  CHECK(TransformExt::GetComponentInDirectChildren<Button>(root.Child(0)) == &button);
  // Switching off root makes the whole chain inactive, so the searches below must include inactive
  // objects.
  root.SetActive(false);
  // The button's own object does not count, and nothing above it has one.
  CHECK_FALSE(ComponentExt::GetComponentInParentIncludingInactive<Button>(button));
  CHECK(ComponentExt::GetComponentInParentIncludingInactive<Button>(deepest->Add<Button>()) == &button);
}

TEST_CASE_FIXTURE(World, "children are moved, chosen and destroyed") {
  SceneObject& from = SceneObject::Make("from");
  SceneObject& to = SceneObject::Make("to");
  for (const char* name : {"a", "b", "c", "d"}) Child(from, name).SetLocalScale({2, 2, 2});
  from.Child(0).Add<Button>();
  from.Child(1).Add<Button>();
  from.Child(3).Add<Button>();
  Child(from.Child(0), "inner").Add<Button>();
  const auto buttons = Ostrel::Utils::GetAllButtons(from);
  REQUIRE(buttons.size() == 4);
  // The order is a, inner, b, d: a child's own button comes before those beneath it.
  CHECK(buttons[1]->Object().Name() == "inner");

  Ostrel::Utils::DestroyChildrenByType<Button>(from);
  // Checked without a frame in between: a, b and d have left their parent already.
  CHECK(NamesBelow(from) == "c");
  // The child c moves along to (5, 0) and must stay there under its new parent, while its scale
  // goes from 2 back to 1.
  from.SetPosition({5, 0});
  Ostrel::Utils::MoveAllChildren(from, to, true);
  CHECK(NamesBelow(to) == "c");
  CHECK(to.Child(0).Position() == Vector3(5, 0));
  CHECK(to.Child(0).LocalScale() == Vector3::One);

  Child(from, "x").Add<Button>().Object().SetPosition({7, 7});
  // After the move x is the first child of from, and its copy joins c under the other parent.
  Button& copy = Ostrel::Utils::CopyTo(*from.Child(0).Find<Button>(), to);
  CHECK(NamesBelow(to) == "cx");
  CHECK(copy.Object().Position() == Vector3(7, 7));
  Ostrel::Utils::DestroyAllChildren(to);
  Ostrel::Utils::DestroyImmediateAllChildren(from);
  // Both ways of destroying empty the parent before the next frame.
  CHECK(to.ChildCount() + from.ChildCount() == 0);
  Frame();
  // The button of "inner" went with its parent a, and the reference kept to it now compares equal
  // to null.
  CHECK(buttons[1] == nullptr);
}
