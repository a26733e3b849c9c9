/*
 * Applies one of two looks to pictures and texts. A group hands the selected state to its entries,
 * and an entry changes only the properties whose Need flag is set, taking the value from
 * Switched::For. With no state given, the group hides its pictures. An entry without a target does
 * nothing.
 */
#include "ui/controls/selection_styles.h"

#include "platform/object/described.h"

namespace Vestra {

using namespace platform;

template <class T>
DESCRIBE(Switched<T>) {
  FIELDS(Select, Unselect);
}
// The template's body is visible only here, so a type whose description is needed elsewhere must
// be instantiated in this list.
template struct Switched<Color>;
template struct Switched<Ptr<Sprite>>;
template struct Switched<Vector2>;
template struct Switched<int>;

DESCRIBE(SwitchImage) {
  FIELDS(Image, NeedImageSprite, ImageSprite, NeedImageColor, ImageColor, NeedImageSize, ImageSize,
         NeedImagePosition, ImagePosition);
}
DESCRIBE(SwitchText) {
  FIELDS(Text, NeedTextColor, TextColor, NeedTextOutline, TextOutline, NeedTextSize, TextSize,
         NeedTextPosition, TextPosition);
}
DESCRIBE(UISelect_SwitchGroup) {
  BASE(Component);
  FIELDS(lockObject, images, texts);
}

void SwitchImage::RestButton() {
  NeedImageSprite = NeedImageColor = NeedImageSize = NeedImagePosition = false;
}
void SwitchText::RestButton() { NeedTextColor = NeedTextOutline = NeedTextSize = NeedTextPosition = false; }

void SwitchImage::Execute(bool isSelected) const {
  if (!Image) return;
  // Undoes the hiding done by the group's Execute without a state, even when no Need flag is set.
  Image->Object().SetActive(true);
  if (NeedImageSprite) {
    // A side without a sprite disables the image, and a side with one enables it again.
    const Ptr<Sprite>& sprite = ImageSprite.For(isSelected);
    Image->SetEnabled(static_cast<bool>(sprite));
    Image->SetSprite(sprite);
  }
  if (NeedImageColor) Image->SetColor(ImageColor.For(isSelected));
  RectTransform& rect = RectTransform::Of(Image->Object());
  if (NeedImageSize) rect.SetSizeDelta(ImageSize.For(isSelected));
  if (NeedImagePosition) rect.SetAnchoredPosition(ImagePosition.For(isSelected));
}

void SwitchText::Execute(bool isSelected) const {
  if (!Text) return;
  if (NeedTextColor) Text->SetColor(TextColor.For(isSelected));
  const Ref<ShadowEffect> shadow = Text->Object().Find<ShadowEffect>();
  if (NeedTextOutline && shadow) shadow->SetColor(TextOutline.For(isSelected));
  if (NeedTextSize) Text->SetFontSize(static_cast<float>(TextSize.For(isSelected)));
  if (NeedTextPosition) {
    RectTransform::Of(Text->Object()).SetAnchoredPosition(TextPosition.For(isSelected));
  }
}

void UISelect_SwitchGroup::Execute(std::optional<bool> isSelected) {
  if (!isSelected) {
    // The texts are not touched here.
    for (const SwitchImage& image : images) {
      if (image.Image) image.Image->Object().SetActive(false);
    }
    return;
  }
  for (const SwitchImage& image : images) image.Execute(*isSelected);
  for (const SwitchText& text : texts) text.Execute(*isSelected);
}

}  // namespace Vestra
