#pragma once

#include <optional>
#include <string>

namespace Ostrel {

// How far the construction of a building has come, for the choice of its pictures.
struct BuildStepNumber {
  int CurrentBuildStep = 0, TotalBuildSteps = 0;

  std::string GetStringNumber() const { return std::to_string(CurrentBuildStep); }
};

using ShownStep = std::optional<BuildStepNumber>;  // none: it has only one look

}  // namespace Ostrel
