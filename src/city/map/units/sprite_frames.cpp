/*
 * Turns a progress into one of the numbered pictures and keeps it once loaded.
 */
#include "city/map/units/sprite_frames.h"

#include <algorithm>

#include "platform/draw/sprite.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(SpriteFrames) { FIELDS(pictures, count); }

const Ptr<Sprite>& SpriteFrames::At(float progress) const {
  // With 16 pictures .5 gives 8; 1 would give 16 and is cut to 15.
  const int index = std::min(static_cast<int>(Clamp01(progress) * float(count)), count - 1);
  loaded_.resize(std::size_t(count));
  Ptr<Sprite>& frame = loaded_.at(std::size_t(index));
  if (!frame) frame = Sprite::Load(Format("{}{}", pictures, index));
  return frame;
}

}  // namespace Ostrel
