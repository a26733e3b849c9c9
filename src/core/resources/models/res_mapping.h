#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Ostrel {

enum class Direction;

// The names of an entity's pictures and templates, which tell its model, its step of construction and where
// it looks. Where one is missing another one stands in: a mirrored one for "sw", and those of earlier steps.
namespace ResMapping {

using Step = std::optional<int>;

std::string GetStepString(Step step);                                        // "_frame2", nothing below 1
std::string MakePath(std::string_view model, Step step, Direction dir);      // "bakery_se_frame2_pref"
std::string MakeAnimPath(std::string_view model, Step step, Direction dir);  // "bakery_2_se_tex"

std::string_view GetAnimationDirection(std::string_view name, Direction dir);  // "_se"

// What stands between the model and "_pref": "_se_frame2".
std::string GetBuildingStepDirection(std::string_view model, Step step, Direction dir);
// The step of an animation, "_2", and the direction in dirString.
std::string GetAnimationStepDirection(std::string_view model, Step step, Direction dir,
                                      std::string_view& dirString);

}  // namespace ResMapping

}  // namespace Ostrel
