/*
 * Checks the object pool from outside, using three templates held in memory under different
 * folders. The fixture gives each case its own pool below "Pools" and a second parent, "Shelf", so
 * a change of parent can be seen. The cases spawn objects, give them back and compare identities,
 * parents or reported errors. Which idle object comes back first is itself checked, so the order
 * of the Despawn and Spawn calls within a case matters.
 */
#include "scene/pools/ui_pools_manager.h"

#include "platform/content/content.h"
#include "platform/loop/world.h"
#include "platform/scenes/triggers.h"
#include "platform/ui/graphics/image.h"

using namespace platform;
using namespace Vestra;

namespace {

struct Pool : World {
  const GivenContent star{"templates/SceneGame/GamePools/Star.json", R"({"position": [5, 5]})"};
  const GivenContent row{"templates/PopUpPools/Row.json", R"({"active": false})"};
  const GivenContent card{"templates/SceneGame/UIPoolsManager/Card.json", "{}"};
  SceneObject& home = SceneObject::Make("Pools");
  SceneObject& shelf = SceneObject::Make("Shelf");
  UIPoolsManager& pool = home.Add<UIPoolsManager>();
};

}  // namespace

TEST_CASE_FIXTURE(Pool, "a pool hands out again what it took back, the longest idle first") {
  const auto first = pool.Spawn("Star", true, &shelf), second = pool.Spawn("Star", false);
  CHECK(first->Parent() == &shelf);
  // The template stands at 5, 5, so a zero position shows that the pool resets it when handing
  // out.
  CHECK(first->LocalPosition() == Vector3());
  CHECK(first->IsActive());
  CHECK(second->Parent() == &home);
  CHECK_FALSE(second->IsActive());
  CHECK(pool.GetSpawnedItems("Star").size() == 2);

  first->SetLocalScale({2, 2});
  pool.Despawn(first);
  pool.Despawn(second);
  CHECK_FALSE(pool.IsSpawned("Star"));
  CHECK(first->Parent() == &home);
  CHECK(first->LocalScale() == Vector3::One);
  // The idle list holds first, then second, in the order they were given back, and is used from
  // the front.
  CHECK(pool.Spawn("Star", true) == first);
  CHECK(pool.Spawn("Star", true) == second);

  // One that was destroyed while it was idle is never handed out.
  pool.Despawn(first);
  first->Destroy();
  // At this point second is still out, so the only idle Star is the destroyed one and a new object
  // has to be made.
  CHECK(pool.Spawn("Star", true) != first);
  pool.DespawnAllItems("Star");
  pool.DespawnAllItems("Unknown");
  CHECK_FALSE(pool.IsSpawned("Star"));

  // While the pool is hidden with its scene, the object goes to the top.
  const auto third = pool.Spawn("Star", true, &shelf);
  home.SetActive(false);
  pool.Despawn(third);
  CHECK(third->Parent() == nullptr);
}

TEST_CASE_FIXTURE(Pool, "each kind of spawning has its templates and tells of missing ones") {
  // Row's template is switched off: false leaves it that way, while true has to switch it on.
  CHECK_FALSE(pool.SceneGameSpawn("Row", false)->IsSwitchedOn());
  CHECK(pool.SceneGameSpawn("Row", true)->IsSwitchedOn());
  CHECK(pool.SpawnWithoutPools("Card", true)->IsActive());
  CHECK_FALSE(pool.IsSpawned("Card"));

  pool.PoolingAndAddToDespawnPool("Card", 3);
  pool.PoolingAndAddToDespawnPool("Card", 3);
  // Two Rows, one Card made outside the pool and three idle Cards; the second call adds none
  // because idle ones exist. The first idle Card is therefore child 3.
  CHECK(home.ChildCount() == 2 + 1 + 3);
  CHECK_FALSE(home.Child(3).IsActive());
  CHECK(pool.Spawn("Card", true).Get() == &home.Child(3));

  // Idle ones may end with the view below which they were made.
  pool.DespawnAllItems("Card");
  while (home.ChildCount() > 0) home.Child(0).DestroyNow();
  // The pool still lists Cards that are destroyed by now; they must not get in the way of making
  // and handing out new ones.
  pool.PoolingAndAddToDespawnPool("Card", 1);
  CHECK(pool.Spawn("Card", true));

  // The untyped Spawn only returns nothing for a missing template; the messages checked below come
  // from the calls after it.
  CHECK_FALSE(pool.Spawn("None", true));
  CHECK(TakeErrors().empty());
  CHECK_FALSE(pool.Spawn<Image>("None", true));
  CHECK_FALSE(pool.SceneGameSpawn("None", true));
  pool.PoolingAndAddToDespawnPool("None", 1);
  CHECK(TakeErrors() == std::vector<std::string>{"None does not exist!", "UIPoolsManager Spawn Fail : None",
                                                 "UIPoolsManager Spawn Fail : None"});
}

TEST_CASE_FIXTURE(Pool, "linked objects go back together, each of them once") {
  const auto a = pool.Spawn("Star", true), b = pool.Spawn("Star", true), c = pool.Spawn("Star", true);
  pool.AddToDespawnLink(*a, *b);
  pool.AddToDespawnLink(*b, *c);
  pool.AddToDespawnLink(*c, *a);  // round in a circle
  pool.Despawn(a);
  pool.Despawn(a);
  CHECK_FALSE(pool.HaveLinkedDespawnItem(*a));
  CHECK_FALSE(pool.IsSpawned("Star"));
  // Each object becomes idle after what is linked to it, so despawning a gives the order c, b, a.
  // The link from c back to a ends there, and the second Despawn(a) adds no second entry, which is
  // why the fourth Spawn yields a fresh object.
  CHECK(pool.Spawn("Star", true) == c);
  CHECK(pool.Spawn("Star", true) == b);
  CHECK(pool.Spawn("Star", true) == a);
  const auto fresh = pool.Spawn("Star", true);
  CHECK((fresh != a && fresh != b && fresh != c));

  // One that the pool has never handed out is kept, but under no name.
  pool.Despawn(shelf);
  CHECK(shelf.Parent() == &home);
  CHECK(pool.Spawn("Star", true).Get() != &shelf);
  pool.Despawn({});
}

TEST_CASE_FIXTURE(Pool, "what is given back while the scene ends goes with it") {
  const auto star = pool.Spawn("Star", true, &shelf);
  // This runs while the pool itself is being destroyed, so the star must stay below the shelf
  // instead of moving below a parent that is going.
  WhenDestroyed(Ref(pool)).Subscribe(Process(), [&] { pool.Despawn(star); });
  home.DestroyNow();
  CHECK(star->Parent() == &shelf);
}
