/*
 * Checks which name stands in for a missing one, with a handful of names entered by hand into a
 * manager that has no asset files behind them.
 */
#include "core/resources/models/res_mapping.h"

#include "city/entities/direction.h"
#include "core/resources/resources_manager.h"
#include "platform/loop/world.h"

using namespace platform;
using namespace Ostrel;
using namespace Ostrel::ResMapping;

TEST_CASE_FIXTURE(World, "missing pictures of entities are replaced by the nearest ones") {
  ResourcesManager& rm = SceneObject::Make().Add<ResourcesManager>();
  // "mill" has the mirrored picture at step 2 and its own at step 1, which shows that the step
  // counts for more than the direction.
  for (const char* name : {"mill_se_frame2_pref", "mill_sw_frame1_pref", "inn_sw_frame1_pref",
                           "inn_se_frame2_pref", "hut_sw_frame1_pref", "fox_se_tex", "fox_2_sw_tex"}) {
    rm.AddResourcesAsset(name);
  }
  CHECK(GetStepString({}) + GetStepString(0) + GetStepString(3) == "_frame3");

  struct Building {
    const char* model;
    Step step;
    Direction dir;
    const char* expected;
  };
  // "hut" has nothing at step 2 and falls to 1. "nothing" goes from 3 down to 0, where no "_frame"
  // is written. With no direction the step is not checked at all.
  for (const auto& [model, step, dir, expected] :
       {Building{"mill", 2, Direction::sw, "_se_frame2"}, Building{"hut", 2, Direction::sw, "_sw_frame1"},
        Building{"nothing", 3, Direction::ne, "_ne"}, Building{"mill", 2, Direction::none, "_frame2"},
        Building{"mill", {}, Direction::nw, "_nw"}}) {
    CAPTURE(model);
    CHECK(GetBuildingStepDirection(model, step, dir) == expected);
  }

  std::string_view direction;
  // No name matches on the way from 3 to 1, so the lowest step and the asked direction remain.
  CHECK(GetAnimationStepDirection("nothing", 3, Direction::sw, direction) == "_1");
  CHECK(direction == "_sw");
  CHECK(GetAnimationStepDirection("fox", 3, Direction::sw, direction) == "_2");
  // Without a step "fox_sw_tex" is missing and "fox_se_tex" is there, so the direction changes
  // too.
  CHECK(GetAnimationStepDirection("fox", {}, Direction::sw, direction) == "_");
  CHECK(direction == "_se");
  CHECK(GetAnimationDirection("fox", Direction::ne) == "_se");
}
