/*
 * Checks each kind of singleton by its life: how the first instance comes to be, what a second one
 * does, and what is left after destruction. The instances are static and shared by the whole
 * program, so each case uses types of its own.
 */
#include "core/results/singletons.h"

#include "platform/loop/world.h"

using namespace Vestra;
using namespace platform;

namespace {

struct Map final : SingletonBehaviour<Map> {};
struct Icons final : Singleton<Icons> {
  int count = 0;
};
struct Backend final : MonoSingleton<Backend> {};
struct Alarm final : DontDestroyOnLoadSingleton<Alarm> {};
struct Found final : Framework::Singleton<Found> {};
struct Build final : Framework::AutoCreateManager<Build> {};
struct Unloadable final : Framework::AutoLoadSingleton<Unloadable> {};

// SurviveLoads() shows itself by the scene of the object, which is then the persistent one.
bool Survives(const Component& component) { return component.Object().GetScene() == &Scenes::Persistent(); }

}  // namespace

TEST_CASE_FIXTURE(World, "the newest of its kind is the instance, and a second living one is reported") {
  CHECK(!Map::Instance);
  Map& first = SceneObject::Make("first").Add<Map>();
  CHECK(Map::Instance == &first);
  Map& second = SceneObject::Make("second").Add<Map>();
  CHECK(Map::Instance == &second);
  REQUIRE(TakeErrors() ==
          std::vector<std::string>{"Report.Error: Trying to create a second instance of a singleton: " +
                                   second.LogName()});
  // The reference empties with its object. The third Map therefore finds no living instance and
  // wakes without a report.
  second.Object().DestroyNow();
  CHECK(!Map::Instance);
  SceneObject::Make("third").Add<Map>();
  CHECK(TakeErrors().empty());
}

TEST_CASE_FIXTURE(World, "a plain singleton is made at its first use and outlives a restart") {
  Icons::Instance->count = 3;
  Process().Untie();
  Frame();
  // The count is still 3 because Icons is kept with the program and not with the process that was
  // untied.
  CHECK(Icons::Instance->count == 3);
}

TEST_CASE_FIXTURE(World, "a later copy destroys itself with its whole object") {
  Backend& first = SceneObject::Make("first").Add<Backend>();
  CHECK(Survives(first));
  // Held by Ref because the object is gone before Add returns: the Backend destroys it while
  // waking.
  const Ref<SceneObject> second = SceneObject::Make("second");
  second->Add<Backend>();
  CHECK(!second);
  CHECK(Backend::Instance == &first);
}

TEST_CASE_FIXTURE(World, "one that is made on demand is never made again once it was destroyed") {
  const Ref<Alarm> alarm = Alarm::Instance;
  CHECK(Survives(*alarm));
  CHECK(Ref<Alarm>(Alarm::Instance) == alarm);
  // Sets a static flag that nothing resets, so Alarm cannot be used again later in this program.
  // The next look at Instance reports one error and gives none.
  alarm->Object().DestroyNow();
  CHECK(!Alarm::Instance);
  CHECK(TakeErrors().size() == 1);
}

TEST_CASE_FIXTURE(World, "managers are found or made, and a duplicate is refused") {
  CHECK(!Found::Instance);
  Found& found = SceneObject::Make().Add<Found>();
  // IsValid() looks at the stored reference without searching; the search happens when Instance is
  // asked on the next line.
  CHECK(!Found::IsValid());
  CHECK(&*Found::Instance == &found);
  CHECK(Found::IsValid());
  // No template bears the name of this class, so none is made, and that goes unreported.
  CHECK(!Unloadable::Instance);

  CHECK(Survives(*Build::Instance));
  CHECK(Build::Instance->Object().Name() == "(anonymous namespace)::Build");
  CHECK(TakeErrors().empty());
  // The duplicate raises while it wakes. The failure ends up among the reported errors and does
  // not leave Add.
  SceneObject::Make().Add<Build>();
  CHECK(TakeErrors() == std::vector<std::string>{"Duplicated manager"});
}
