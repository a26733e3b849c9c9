#pragma once

#include "platform/motion/tween.h"

namespace platform {
class Graphic;
class Image;
class Text;
}  // namespace platform

// Fades of texts and pictures. Each stops what else moves the graphic's look. To wait for it:
// co_await Fade(...).Ended().
namespace Vestra::AppCommonUtils {

void SetAlpha(platform::Text& text, float alpha);
void SetAlpha(const platform::Ref<platform::Image>& image, float alpha);

// Switches the object on before it appears, and off when it has gone.
platform::Tween Fade(const platform::Ref<platform::Text>& text, bool onOff, float duration);
platform::Tween Fade(const platform::Ref<platform::Image>& image, bool onOff, float duration);
// Leaves the object on or off.
platform::Tween JustFade(const platform::Ref<platform::Image>& image, bool onOff, float duration);

// The rectangle turns around the pivot of its picture. SetPos: and stands in the middle of its parent.
void SetPivot(const platform::Ref<platform::Image>& image, bool SetPos);

}  // namespace Vestra::AppCommonUtils
