/*
 * Turns the content below an object from left to right, or back, when the object is enabled and
 * the language asks for the other side. The walk goes down through the children and mirrors
 * places, arrows, texts and groups; the object's own rectangle stays as it is.
 */
#include "platform/ui/layout/reading_order.h"

#include "platform/content/terms.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

namespace platform {

DESCRIBE(ReadingOrder) {
  BASE(Component);
  // Since the flag is described too, a copy of a mirrored object can tell that its content is
  // already turned.
  FIELDS(follows, mirrored_);
}

namespace {

void MirrorPlace(RectTransform& rect) {
  // Read all of it first: setting the pivot changes the anchored position.
  const Vector2 min = rect.AnchorMin(), max = rect.AnchorMax(), place = rect.AnchoredPosition();
  rect.SetPivot({1 - rect.Pivot().x, rect.Pivot().y});
  // The two anchors swap roles, so that the minimum stays the smaller: 0 to 0.25 becomes 0.75 to
  // 1.
  rect.SetAnchors({1 - max.x, min.y}, {1 - min.x, max.y});
  rect.SetAnchoredPosition({-place.x, place.y});
}

// An arrow points the other way then.
void MirrorArrow(Image& image) {
  constexpr std::string_view left = "arrow_left", right = "arrow_right";
  if (!image.GetSprite()) return;
  const std::string_view name = image.GetSprite()->Name();
  if (name == left || name == right) image.SetSprite(Sprite::Load(name == left ? right : left));
}

void MirrorContent(SceneObject& object) {
  if (const auto image = object.Find<Image>()) MirrorArrow(*image);
  if (const auto text = object.Find<Text>()) text->Mirror();
  if (const auto group = object.Find<LayoutGroup>()) group->Mirror();
  for (const Ptr<SceneObject>& child : object.Children()) {
    if (RectTransform* rect = RectTransform::In(*child)) MirrorPlace(*rect);
    // A child with a reading order of its own still changes its place here, but its content is
    // left to that component, or it would be turned twice.
    if (!child->Find<ReadingOrder>()) MirrorContent(*child);
  }
}

}  // namespace

void ReadingOrder::OnEnable() {
  if (!follows || mirrored_ == Terms::IsRightToLeft()) return;
  mirrored_ = !mirrored_;
  MirrorContent(Object());
}

}  // namespace platform
