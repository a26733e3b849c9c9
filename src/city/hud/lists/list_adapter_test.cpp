/*
 * Checks how views are reused by pattern, how a short row fills and grows, and how an open list
 * follows its adapter. Each case builds its own patterns in a World, and the last one needs frames
 * to pass before it counts.
 */
#include "city/hud/lists/list_adapter.h"

#include "city/hud/lists/simple_list.h"
#include "city/windows/lists/ext_list_view.h"
#include "platform/loop/world.h"
#include "platform/scenes/template.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/text.h"

using namespace platform;
using namespace Ostrel;

TEST_CASE_FIXTURE(World, "lists: views serve again for items of their own pattern") {
  Text& heading = SceneObject::Make("Heading").Add<Text>();
  Text& row = SceneObject::Make("Row").Add<Text>();
  const auto adapter = New<ListAdapter>(Vector2(100, 40));
  adapter->Items = {ViewProvider::Create(heading), ViewProvider::Create(row), ViewProvider::Create(row)};

  SceneObject& first = adapter->GetView(1, {});
  // The row goes into its pool and comes straight out again, as both items share a pattern.
  CHECK(&adapter->GetView(2, first) == &first);
  // The heading has a pool of its own, so a new view is made while the row waits.
  CHECK(&adapter->GetView(0, first) != &first);
  CHECK(&adapter->GetView(1, {}) == &first);
  // The pattern itself was not handed out, only its copies.
  CHECK_THROWS(adapter->ReleaseView(row.Object()));
}

TEST_CASE_FIXTURE(World, "lists: a short row takes over what its layout has, hides the rest and grows") {
  SceneObject& layout = SceneObject::Make("Awards");
  CHECK_THROWS_WITH(SimpleList<Text>{layout}, "No prefab for elements in list Awards");
  for (int i = 0; i < 3; ++i) SceneObject::Make("Award", &layout).Add<Text>();
  SimpleList<Text> list(layout);
  const auto fill = [](Text& element, int value) { element.SetText(std::to_string(value)); };

  list.SetData(std::vector{1, 2}, fill);
  // The third element is still there, but hidden.
  CHECK(layout.FindAllBelow<Text>().size() == 2);
  list.SetData(std::vector{1, 2, 3, 4, 5}, fill);
  // Three were taken over and two are copies of the last.
  CHECK(layout.ChildCount() == 5);
  CHECK(list[4].GetText() == "5");
}

TEST_CASE_FIXTURE(World,
                  "lists: one that grows while it is open shows its new items without being scrolled") {
  SceneObject& root = SceneObject::Make("Canvas");
  root.Add<RectTransform>();
  root.Add<Canvas>();
  SceneObject& object = Instantiate(*Template::Load("Prefabs/UI/Windows/Common/TileList"), &root);
  ExtListView& list = *object.Find<ExtListView>();
  Text& row = SceneObject::Make("Row").Add<Text>();
  const auto adapter = New<ListAdapter>(Vector2(100, 40));
  adapter->Items = {ViewProvider::Create(row)};
  list.Reuse(adapter, 0);
  Frame();
  CHECK(list.Items().size() == 1);
  // Nothing tells the list; the next frame has to notice.
  adapter->Items.push_back(ViewProvider::Create(row));
  Frame();
  CHECK(list.Items().size() == 2);
  root.DestroyNow();
}
