/*
 * Converts between shares and screen or canvas sizes, carries a point from one camera's view to
 * another's screen, asks whether the pointer is over the UI, and sizes rectangles. The setters for
 * single sides write both offsets back with one number changed, so the other three sides stay put.
 */
#include "scene/helpers/screen_places.h"

#include "platform/draw/world/camera.h"
#include "platform/input/input.h"
#include "platform/ui/canvas.h"
#include "platform/ui/input/event_system.h"

namespace Vestra {

using namespace platform;

float AppUtils::GetRelativeScreenX(float rate) { return Canvas::Screen().x * rate; }
float AppUtils::GetRelativeScreenY(float rate) { return Canvas::Screen().y * rate; }
// On a screen 1000 wide, 250 gives 0.25, and GetRelativeScreenX turns that back into 250.
float AppUtils::GetRelativeXValue(float x) { return x / Canvas::Screen().x; }
float AppUtils::GetRelativeYValue(float y) { return y / Canvas::Screen().y; }
float AppUtils::GetRelativeScreenX(const Canvas& canvas, float rate) { return canvas.Size().x * rate; }
float AppUtils::GetRelativeScreenY(const Canvas& canvas, float rate) { return canvas.Size().y * rate; }
float AppUtils::GetRelativeXValue(const Canvas& canvas, float x) { return x / canvas.Size().x; }
float AppUtils::GetRelativeYValue(const Canvas& canvas, float y) { return y / canvas.Size().y; }

Vector3 AppUtils::CameraViewportToCameraScreenPoint(const Camera& from, const Camera& to,
                                                    const SceneObject& target) {
  // The view point (0.5, 0.25, 10) on 1000 by 800 pixels becomes (500, 200, 10); the factor 1
  // keeps the depth.
  return from.WorldToView(target.Position()) * Vector3(to.PixelWidth(), to.PixelHeight(), 1);
}

bool AppUtils::IsPointerOverUIObject() { return EventSystem::IsOverUi(Input::PointerPosition()); }

void AppUtils::SetRectSize(RectTransform& rect, float width, float height) {
  rect.SetSizeDelta({width, height});
}
void AppUtils::SetRectLeft(RectTransform& rect, float left) {
  rect.SetOffsets({left, rect.OffsetMin().y}, rect.OffsetMax());
}
void AppUtils::SetRectRight(RectTransform& rect, float right) {
  // The offset counts to the right but the argument counts inwards, hence the sign: 20 is stored
  // as -20.
  rect.SetOffsets(rect.OffsetMin(), {-right, rect.OffsetMax().y});
}
void AppUtils::SetRectTop(RectTransform& rect, float top) {
  rect.SetOffsets(rect.OffsetMin(), {rect.OffsetMax().x, -top});
}
void AppUtils::SetRectBottom(RectTransform& rect, float bottom) {
  rect.SetOffsets({rect.OffsetMin().x, bottom}, rect.OffsetMax());
}

}  // namespace Vestra
