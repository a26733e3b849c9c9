/*
 * Places objects by the screen, the canvas or two other objects. One component corrects its target
 * at each late update, one sets its place once at the start, and one only computes positions for
 * its callers.
 */
#include "ui/behaviours/placements.h"

#include "platform/object/described.h"
#include "platform/ui/canvas.h"

namespace Vestra {

using namespace platform;

DESCRIBE(FullScreenRectTransform) {
  BASE(Component);
  FIELDS(_rectTransform, _parentRectTransform);
}
DESCRIBE(RatePosBetweenObjView) {
  BASE(Component);
  FIELDS(_goA, _goB);
}
DESCRIBE(SetRelativeScreenPosition) {
  BASE(Component);
  FIELDS(xRate, yRate);
}
DESCRIBE(SetRelativeScreenSize) { BASE(SetRelativeScreenPosition); }

void FullScreenRectTransform::OnLateUpdate() {
  const Ref<Canvas> canvas = Canvas::Around(Object());
  if (!canvas || !_rectTransform || !_parentRectTransform) return;
  const Vector3 middle = canvas->FromScreen(Canvas::Screen() * 0.5f);
  // The middle is turned into the parent's own coordinates, which cancels out wherever the parent
  // has moved.
  const Vector3 place = _parentRectTransform->Object().ToLocal(middle);
  _rectTransform->SetAnchoredPosition({place.x, place.y});
}

float RatePosBetweenObjView::GetPosX(float rate) const {
  // Both objects must be set. From 100 to 300 a rate of 0.25 gives 75 + 75 = 150; rates outside 0
  // to 1 go beyond the objects.
  return (1 - rate) * _goA->Position().x + rate * _goB->Position().x;
}
float RatePosBetweenObjView::GetPosY(float rate) const {
  return (1 - rate) * _goA->Position().y + rate * _goB->Position().y;
}

void SetRelativeScreenPosition::OnStart() {
  const Vector2 size = Canvas::Around(Object())->Size();
  // On a canvas of 1080 by 1920 the shares 0.5 and -0.25 give (540, -480).
  RectTransform::Of(Object()).SetAnchoredPosition({size.x * xRate, size.y * yRate});
}

void SetRelativeScreenPosition::Test_SetPos() {
  const Vector2 size = Canvas::Around(Object())->Size();
  const Vector2 place = RectTransform::Of(Object()).AnchoredPosition();
  // The reverse of OnStart, so the canvas must have a size other than zero.
  xRate = place.x / size.x;
  yRate = place.y / size.y;
}

}  // namespace Vestra
