#pragma once

#include "core/results/singletons.h"
#include "platform/motion/tweens/ease.h"
#include "platform/object/math.h"

namespace Vestra {

// How the merge game's common controls look and move.
class UIEventHandleManage final : public MonoSingleton<UIEventHandleManage> {
 public:
  static void Describe(platform::Description<UIEventHandleManage>);

  platform::Curve Curve = platform::Curve::Soft();  // of hands and arrows that point at something

  // Of the common button, by its state: green, red, grey.
  static constexpr std::string_view ButtonImages[] = {"leaf", "coral", "mist"};  // looks of the theme
  static constexpr platform::Color ButtonOutlines[] = {
      platform::Color::Hex(0x316B1F), platform::Color::Hex(0xA82710), platform::Color::Hex(0x585858)};
};

}  // namespace Vestra
