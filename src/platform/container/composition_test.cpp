/*
 * Tries out scene composition and the view pool with small components. Waking and initializing
 * write to a shared diary, so one string comparison proves both the wiring and the order. Scenes
 * are read from inline templates and copied while a Needs collects what the components ask for;
 * then they are composed, entered and initialized.
 */
#include "platform/container/composition.h"

#include "platform/container/view_pool.h"
#include "platform/loop/world.h"
#include "platform/object/described.h"

using namespace platform;

namespace {

std::string diary;

struct Till final : Implements<IInitialize> {
  void Initialize() override { diary += "till opens;"; }
  Need<SceneObject> button{"BuyButton"};
};

class ShopInstaller final : public Installer {
 public:
  static void Describe(Description<ShopInstaller>);
  void InstallBindings(Container& container) override { container.Bind<Till>(); }
};
DESCRIBE(ShopInstaller) { BASE(Component); }

class Counter final : public Component {
 public:
  static void Describe(Description<Counter>);
  Need<Till> till;

 private:
  void OnWake() override { diary += "counter sees " + till->button->Name() + ";"; }
};
DESCRIBE(Counter) { BASE(Component); }

struct IIcon {
  virtual void Show(int picture) = 0;
};
class Icon final : public Extends<Component, IIcon> {
 public:
  static void Describe(Description<Icon>);
  void Show(int picture) override { shown = picture; }
  int shown = 0;
};
DESCRIBE(Icon) { BASE(Component); }

struct Frill final : Implements<> {
  Need<IIcon> icon;
};

class TrinketView final : public Component {
 public:
  static void Describe(Description<TrinketView>);
  void OnSpawned(int picture, ViewPool<TrinketView>&) {
    // Spawn has to activate the object before it makes this call.
    CHECK(Object().IsActive());
    icon->Show(picture);
  }
  void OnDespawned() { icon->Show(0); }

  Need<IIcon> icon;
  Need<Frill> frill;
};
DESCRIBE(TrinketView) { BASE(Component); }

Ptr<Template> ReadTemplate(std::string_view text) {
  Problems problems;
  const Ptr<Template> read = Template::Read(text, "Test", problems);
  CHECK(problems.empty());
  return read;
}

}  // namespace

TEST_CASE_FIXTURE(World, "a scene's container knows what is marked and what the installers bind") {
  diary.clear();
  const auto scene = ReadTemplate(R"({
    "Counter": {},
    "/Buy": {"Bound": {"name": "BuyButton"}},
    "/Shop": {"ShopInstaller": {}}
  })");
  // Must be alive before the copy: a need asks the current Needs while its component is
  // constructed, and without one it stays empty.
  Needs needs;
  const Ptr<SceneObject> root = CopyTree(scene->Root());
  const Ptr<Container> container = Compose({root}, needs);
  root->Enter();
  container->Initialize();
  // The counter wakes before the till is initialized, and its need is filled by then. "Buy" is the
  // object's own name; BuyButton is only the name of its binding.
  CHECK(diary == "counter sees Buy;till opens;");
  container->Dispose();

  Needs none;
  CHECK(!Compose({CopyTree(ReadTemplate(R"({"/Buy": {"Bound": {}}})")->Root())}, none));
}

TEST_CASE_FIXTURE(World, "views are made once, each with a container of its own, and used again") {
  const auto scene = New<Container>();
  SceneObject& shelf = SceneObject::Make("shelf");
  SceneObject& board = SceneObject::Make("board");
  const auto original = ReadTemplate(R"({"TrinketView": {}, "/Icon": {"Icon": {}}})");
  // The 2 at the end is how many views are made up front.
  const auto pool = New<ViewPool<TrinketView>>(
      *scene, *original, shelf, [](Container& container) { container.Bind<Frill>(); }, 2);
  CHECK(shelf.ChildCount() == 2);
  CHECK(!shelf.Child(0).IsActive());

  TrinketView& first = pool->Spawn(5);
  TrinketView& second = pool->Spawn(6);
  pool->Spawn(7);  // more than there were at first
  CHECK(shelf.ChildCount() == 3);
  // Frill is bound in the view's own container, so its icon is the one of that view.
  CHECK(first.Object().Find<TrinketView>()->frill->icon == first.icon);
  CHECK(first.icon != second.icon);

  second.Object().SetParent(&board, Keep::World);
  Frame();
  pool->Despawn(second);
  CHECK(!second.Object().IsActive());
  CHECK(second.Object().Parent() == &shelf);
  // The view that came back is used for 8 instead of a fourth one being made.
  CHECK(&pool->Spawn(8) == &second);
  pool->Despawn(first);
  // Giving back the same view twice is reported as one error, and the test goes on.
  pool->Despawn(first);
  CHECK(TakeErrors().size() == 1);
}
