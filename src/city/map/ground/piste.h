#pragma once

#include <string>
#include <vector>

#include "city/map/ground/ground_parts.h"

namespace Ostrel {

// The snow below the ski lift. It bends with the skiers' way, and has moguls, and flags in its bends.
class Piste final : public platform::Component, public IGroundPart, public ISurface {
 public:
  static void Describe(platform::Description<Piste>);
  void Lay(std::string_view location) override;
  SurfaceType SurfaceAt(platform::Vector2 point) const override;

 private:
  void AddFlag(const platform::Ptr<platform::Sprite>& picture, platform::Vector2 cell);

  std::string flag;  // a picture of the location

  std::vector<platform::Vector2> way_;  // its middle, in cells
};

}  // namespace Ostrel
