#pragma once

#include "platform/loop/task.h"

namespace platform {
class Graphic;
class SpriteRenderer;
}  // namespace platform

// Texts and pictures that appear and disappear. The tasks end when they stand; what moved before is stopped.
namespace Vestra::AppCommonUtils {

// Its object is active from the beginning of its appearance to the end of its disappearance.
platform::Task<> Fade(platform::Ref<platform::Graphic> graphic, bool onOff, float duration);
platform::Task<> Fade(platform::Ref<platform::Graphic> graphic, float maxAlpha, bool onOff, float duration);
platform::Task<> Fade(platform::Ref<platform::SpriteRenderer> sprite, bool onOff, float duration);
// From the very beginning, however much of it could be seen.
platform::Task<> FadeForce(platform::Ref<platform::Graphic> graphic, bool onOff, float duration);
// Without switching its object on or off.
platform::Task<> JustFade(platform::Ref<platform::Graphic> graphic, bool onOff, float duration);

}  // namespace Vestra::AppCommonUtils
