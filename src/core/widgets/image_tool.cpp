/*
 * Shows a sprite at its native size on its pivot, or hands it to an aspect fitter when the parent
 * is lower than the sprite. FitInParent only puts ShowFitted off until the end of the frame.
 */
#include "core/widgets/image_tool.h"

#include "platform/loop/waits.h"
#include "platform/ui/layout/layout.h"

namespace Vestra {

using namespace platform;

void ImageTool::FitInParent(Image& image, Ptr<Sprite> sprite) {
  AtEndOfFrame(image, [image = &image, sprite = std::move(sprite)] { ShowFitted(*image, sprite); });
}

void ImageTool::ShowFitted(Image& image, const Ptr<Sprite>& sprite) {
  RectTransform& rect = RectTransform::Of(image.Object());
  AspectFitter& fitter = image.Object().FindOrAdd<AspectFitter>();
  image.SetSprite(sprite);
  if (!sprite) return;
  const Vector2 size = sprite->Area().Size();
  const RectTransform* parent = rect.ParentRect();
  // Only the height decides; a sprite wider than its parent keeps its size.
  const bool isTooTall = parent && parent->Height() < size.y;
  fitter.SetEnabled(isTooTall);
  if (isTooTall) {
    fitter.SetRatio(size.x / size.y);
    return rect.Place();
  }
  rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  image.SetNativeSize();
  StandOnPivot(image);
}

void ImageTool::StandOnPivot(Image& image) {
  const Sprite& sprite = *image.GetSprite();
  RectTransform& rect = RectTransform::Of(image.Object());
  // Makes the pivot a share of the size: (50, 20) in 100 by 80 gives (0.5, 0.25).
  rect.SetPivot(sprite.Pivot() / sprite.Area().Size());
  rect.SetAnchoredPosition({});
}

}  // namespace Vestra
