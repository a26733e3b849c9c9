#pragma once

#include <string>
#include <vector>

#include "platform/object/counted.h"
#include "platform/object/enum.h"

namespace platform {
class Sprite;
}

namespace Ostrel {

// Numbered pictures: {"pictures": "car_1_", "count": 16} are car_1_0 to car_1_15. Each is loaded when it is
// first shown, since most units of a city are out of sight.
class SpriteFrames {
 public:
  static void Describe(platform::Description<SpriteFrames>);

  int Count() const { return count; }
  bool IsEmpty() const { return count <= 0; }
  // From 0 for the first to 1 for the last. There must be one.
  const platform::Ptr<platform::Sprite>& At(float progress) const;

 private:
  std::string pictures;
  int count = 0;
  mutable std::vector<platform::Ptr<platform::Sprite>> loaded_;
};

}  // namespace Ostrel
