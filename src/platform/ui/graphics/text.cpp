/*
 * Measures and draws a text with its shadow and outline. Style and Room gather what the layout
 * depends on; Layout fits the shown text into the room for drawing, while Wish measures it freely
 * for the layout system. Changes of content mark both drawing and layout, a change of width marks
 * the height of wrapped text, and a change of alpha alone is left to Draw.
 */
#include "platform/ui/graphics/text.h"

#include "platform/object/described.h"
#include "platform/ui/layout/layout.h"

namespace platform {

DESCRIBE(ShadowEffect) {
  BASE(Component);
  FIELDS(color, offset);
}
DESCRIBE(OutlineEffect) {
  BASE(ShadowEffect);
  FIELDS(width);
}
DESCRIBE(Text) {
  BASE(Graphic);
  FIELDS(text, font, size, align, stand, wrap, cut, evenDigits, smallest, padding);
}

void ShadowEffect::SetColor(const Color& value) {
  // An equal colour returns early, so setting it again costs no redraw.
  if (color == value) return;
  color = value;
  if (HasObject()) Object().MarkChanged();
}

void ShadowEffect::AddTo(TextEffect& effect) const {
  effect.shadow = offset;
  effect.shadowColor = color;
}

void OutlineEffect::AddTo(TextEffect& effect) const {
  effect.outline = width;
  effect.outlineColor = color;
}

namespace {

// What a control that is off does to its text. On an outline the letters stay the lighter of the two.
constexpr Color kDull = Color::Bytes(0x65, 0x52, 0x5C), kDullOutlined = Color::Bytes(0xE0, 0xD6, 0xCC);

}  // namespace

Text::Text() {
  SetTouchTarget(false);
  // This may run before there is an object, which Changed checks for.
  SetColor(Color::Bytes(0x43, 0x24, 0x3A));
}

void Text::SetText(std::string value) {
  // Localize reads this mark, so that its first lookup does not replace a text set by code.
  setByCode_ = true;
  Restyle(text, std::move(value));
}

void Text::Remeasure() {
  Changed();
  if (HasObject()) MarkLayout(Object());
}

// Its height follows from its width.
void Text::OnResized() {
  const float width = RectTransform::In(Object())->Width();
  // A change of height alone ends here; otherwise marking the height below could set off another
  // round of layout each time.
  if (width == measuredWidth_) return;
  measuredWidth_ = width;
  if (wrap) MarkHeight(Object());
}

void Text::Mirror() {
  std::swap(padding.left, padding.right);
  // Mirrored text swaps its side paddings as well, while centered text keeps its alignment.
  if (align != Align::Center) align = align == Align::Left ? Align::Right : Align::Left;
  Remeasure();
}

TextStyle Text::Style() const {
  TextStyle style;
  style.font = &Font::Named(font);
  style.size = size;
  // A fade does not lay it out again.
  style.color = !off_ ? GetColor().WithAlpha(1) : Object().Find<OutlineEffect>() ? kDullOutlined : kDull;
  style.align = align;
  style.stand = stand;
  style.wrap = wrap;
  style.cut = cut;
  style.evenDigits = evenDigits;
  style.smallest = smallest;
  return style;
}

Rect Text::Room() const {
  const Rect rect = RectTransform::In(Object())->LocalRect();
  // A rectangle 200 wide with paddings of 10 and 20 leaves 170 for the letters.
  return {rect.x + padding.left, rect.y + padding.foot, rect.width - padding.left - padding.right,
          rect.height - padding.top - padding.foot};
}

const TextLayout& Text::Layout() const {
  layout_.Set(Shown(), Style(), Room().Size());
  return layout_;
}

SizeWish Text::Wish(Axis axis) const {
  TextStyle style = Style();
  // The wish is measured with no smallest size, unlike the layout that is drawn.
  style.smallest = 0;
  const bool wide = axis == Axis::Horizontal;
  // Height depends on the width at hand if the text wraps; otherwise the measure is given a width
  // of 0.
  const float width = wide || !wrap ? 0 : Room().width;
  free_.Set(Shown(), style, {width, 0});
  const float around = wide ? padding.left + padding.right : padding.top + padding.foot;
  const float length = Along(free_.Needed(), axis) + around;
  // Letters 80 wide with 10 of padding on each side wish for 100. The first value falls to 0 for
  // the width of text that wraps or has a smallest size, since it can do with less.
  return {wide && (wrap || smallest > 0) ? 0 : length, length, 0};
}

void Text::Draw(DrawList& list, const Rect&) const {
  if (text.empty() || GetColor().a <= 0) return;
  TextEffect effect;
  // The effects are assigned, not summed, so of two enabled ones of the same kind the later
  // component wins.
  for (const Ptr<Component>& component : Object().Components()) {
    const auto* shadow = dynamic_cast<const ShadowEffect*>(component.Get());
    if (shadow && shadow->IsEnabled()) shadow->AddTo(effect);
  }
  // Replaces the outline's own colour, to go with the lighter letters that Style picks for
  // outlined text.
  if (off_) effect.outlineColor = kDull;
  const Rect room = Room();
  // Style leaves the alpha out of the letters' colour, so it comes in here, and a fade needs no
  // new layout.
  list.view.tint = list.view.tint * Color::White.WithAlpha(GetColor().a);
  DrawText(list, Layout(), {room.x, room.Top()}, effect);
}

}  // namespace platform
