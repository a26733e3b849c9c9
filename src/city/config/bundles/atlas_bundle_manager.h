#pragma once

#include <string>

#include "platform/draw/pictures/pictures.h"

namespace Ostrel {

// Finds the atlases of the merge game by their tags.
class AtlasBundleManager {
 public:
  // The one that the catalogue names, else the pictures of that tag that ship with the program. One that is
  // still to be fetched is sent for, and comes as none until it is there.
  static platform::Ptr<platform::SpriteAtlas> GetAtlas(const std::string& tag);
};

}  // namespace Ostrel
