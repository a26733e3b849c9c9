#pragma once

#include "platform/loop/task.h"
#include "platform/motion/tweens/tween.h"

namespace platform {
class Graphic;
class Image;
class SceneObject;
class SpriteRenderer;
class Text;
}  // namespace platform

// Texts and pictures that appear and disappear. The tasks end when they stand; what moved before is stopped.
namespace Vestra::AppCommonUtils {

// Its object is active from the beginning of its appearance to the end of its disappearance.
platform::Task<> Fade(platform::Ref<platform::Text> text, bool onOff, float duration);
platform::Task<> Fade(platform::Ref<platform::Graphic> graphic, bool onOff, float duration);
platform::Task<> Fade(platform::Ref<platform::Graphic> graphic, float maxAlpha, bool onOff, float duration);
platform::Task<> Fade(platform::Ref<platform::SpriteRenderer> sprite, bool onOff, float duration);
// From the very beginning, however much of it could be seen.
platform::Task<> FadeForce(platform::Ref<platform::Graphic> graphic, bool onOff, float duration);
// Without switching its object on or off.
platform::Task<> JustFade(platform::Ref<platform::Graphic> graphic, bool onOff, float duration);

// Gives the tween, none without an object.
platform::Task<platform::Tween> DOScaleAsync(platform::Ref<platform::SceneObject> _transform, float endValue,
                                             float duration);

// Of the outline and the shadow that the text has.
void SetSubColor(platform::Text& text, const platform::Color& outline, const platform::Color& shadow);
// The rectangle stands on the pivot of its picture. SetPos: and in the middle of its parent.
void SetPivot(const platform::Ref<platform::Image>& image, bool SetPos);

}  // namespace Vestra::AppCommonUtils
