#pragma once

#include <string>

#include "platform/loop/task.h"
#include "platform/scenes/component.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace Vestra {

// A word over the garden: it pops up, stays, pops away and goes back to its pool.
class TextView final : public platform::Component {
 public:
  static void Describe(platform::Description<TextView>);

  platform::Task<> SetText(std::string text, float fadeTime);

 private:
  platform::Task<> Pop(float to, float seconds);

  platform::Ref<platform::Image> BG;
  platform::Ref<platform::Text> Text;
};

}  // namespace Vestra
