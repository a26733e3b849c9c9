#pragma once

#include <map>

#include "platform/draw/world/material.h"

namespace Ostrel {

// Materials that the renderers of one location share, by name.
class MaterialsHash final : public platform::Counted {
 public:
  // The first one who asks for a name decides how its material is drawn: by the shader of the map that is
  // named, else by the one for pictures, plain or mirrored.
  platform::Material& GetMaterial(std::string_view name, bool mirror, std::string_view shaderName = {});

 private:
  std::map<std::string, platform::Ptr<platform::Material>, std::less<>> materials;
};

}  // namespace Ostrel
