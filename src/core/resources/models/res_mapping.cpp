/*
 * Spells the names of an entity's pictures and templates, and finds the nearest that exists when
 * the wanted one does not. Both lookups by step share FindNearest and hand it their own name
 * maker, so that what is tested is spelt just like what is loaded. They ask
 * ResourcesManager::Instance, which must be there before.
 */
#include "core/resources/models/res_mapping.h"

#include "city/entities/direction.h"
#include "core/constants/city_game.h"
#include "core/resources/resources_manager.h"

namespace Ostrel {

using platform::Format;

namespace {

using ResMapping::Step;
using MakeName = std::string (*)(std::string_view model, Step step, Direction dir);

struct Found {
  Step step;
  Direction dir;
};

bool Exists(const std::string& name) { return ResourcesManager::Instance->IsAssetExist(name); }

// The nearest step, in its own direction or the mirrored one. When there is none at all: the lowest step.
Found FindNearest(std::string_view model, Step step, Direction dir, MakeName make, int lowestStep) {
  while (true) {
    // At each step the mirrored direction is tried before going lower: for "mill" at step 2
    // looking "sw", "mill_se_frame2_pref" beats "mill_sw_frame1_pref".
    if (Exists(make(model, step, dir))) return {step, dir};
    if (dir == Direction::sw && Exists(make(model, step, Direction::se))) return {step, Direction::se};
    // Without a step there is one round only. The result may name something that does not exist,
    // in the direction that was asked for.
    if (!step || *step <= lowestStep) return {step, dir};
    --*step;
  }
}

}  // namespace

std::string ResMapping::GetStepString(Step step) {
  return step && *step > 0 ? Format("_frame{}", *step) : std::string();
}

std::string ResMapping::MakePath(std::string_view model, Step step, Direction dir) {
  return Format("{}_{}{}_pref", model, platform::NameOf(dir), GetStepString(step));
}

std::string ResMapping::MakeAnimPath(std::string_view model, Step step, Direction dir) {
  // Unlike GetStepString this writes a step of 0 too, as "_0".
  const std::string number = step ? Format("_{}", *step) : std::string();
  return Format("{}{}{}_tex", model, number, Consts::GetDirection_(dir));
}

std::string_view ResMapping::GetAnimationDirection(std::string_view name, Direction dir) {
  // "se" is the last resort, so it is taken without asking whether it exists.
  const bool isThere = dir == Direction::se || Exists(MakeAnimPath(name, {}, dir));
  return Consts::GetDirection_(isThere ? dir : Direction::se);
}

std::string ResMapping::GetBuildingStepDirection(std::string_view model, Step step, Direction dir) {
  // Nothing is looked up here: the step comes back as asked.
  if (dir == Direction::none) return GetStepString(step);
  // Goes down to 0, the name without "_frame".
  const Found found = FindNearest(model, step, dir, MakePath, 0);
  return Format("_{}{}", Consts::GetDirection(found.dir), GetStepString(found.step));
}

std::string ResMapping::GetAnimationStepDirection(std::string_view model, Step step, Direction dir,
                                                  std::string_view& dirString) {
  // Stops at 1, since numbered animations are not looked for at 0.
  const Found found = FindNearest(model, step, dir, MakeAnimPath, 1);
  dirString = Consts::GetDirection_(found.dir);
  return found.step ? Format("_{}", *found.step) : "_";
}

}  // namespace Ostrel
