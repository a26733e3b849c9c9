#pragma once

#include <string>
#include <string_view>

#include "platform/motion/tweens/tween.h"

// Tweens of how things look. They take whatever has the operations: pictures, texts, sprites, groups,
// sliders, rectangles. StopTweens finds them by what they were made on; those of a rectangle by its object,
// with the other moves.
namespace platform {

template <class Look>
float AlphaOf(const Look& look) {
  if constexpr (requires { look.Alpha(); }) {
    return look.Alpha();
  } else {
    return look.GetColor().a;
  }
}

template <class Look>
Tween FadeTo(Look& look, float alpha, float seconds) {
  return Animate(
             look, [l = &look] { return AlphaOf(*l); }, alpha, seconds,
             [l = &look](float a) { l->SetAlpha(a); })
      .For(look);
}

template <class Look>
Tween ColorTo(Look& look, const Color& color, float seconds) {
  return Animate(
             look, [l = &look] { return l->GetColor(); }, color, seconds,
             [l = &look](const Color& c) { l->SetColor(c); })
      .For(look);
}

template <class Slider>
Tween SlideTo(Slider& slider, float value, float seconds) {
  return Animate(
             slider, [s = &slider] { return s->Value(); }, value, seconds,
             [s = &slider](float v) { s->SetValue(v); })
      .For(slider);
}

template <class Rectangle>
Tween MoveAnchoredTo(Rectangle& rectangle, Vector2 place, float seconds) {
  return Animate(
             rectangle, [r = &rectangle] { return r->AnchoredPosition(); }, place, seconds,
             [r = &rectangle](Vector2 p) { r->SetAnchoredPosition(p); })
      .For(rectangle.Object());
}

template <class Rectangle>
Tween MoveAnchoredAxisTo(Rectangle& rectangle, float Vector2::* axis, float place, float seconds) {
  return Animate(
             rectangle, [=, r = &rectangle] { return r->AnchoredPosition().*axis; }, place, seconds,
             [=, r = &rectangle](float p) {
               Vector2 both = r->AnchoredPosition();
               both.*axis = p;
               r->SetAnchoredPosition(both);
             })
      .For(rectangle.Object());
}
template <class Rectangle>
Tween MoveAnchoredXTo(Rectangle& rectangle, float x, float seconds) {
  return MoveAnchoredAxisTo(rectangle, &Vector2::x, x, seconds);
}
template <class Rectangle>
Tween MoveAnchoredYTo(Rectangle& rectangle, float y, float seconds) {
  return MoveAnchoredAxisTo(rectangle, &Vector2::y, y, seconds);
}

// Of its difference to the anchors.
template <class Rectangle>
Tween ResizeTo(Rectangle& rectangle, Vector2 size, float seconds) {
  return Animate(
             rectangle, [r = &rectangle] { return r->SizeDelta(); }, size, seconds,
             [r = &rectangle](Vector2 s) { r->SetSizeDelta(s); })
      .For(rectangle.Object());
}

// The first letters of a text. Tags count as none, and those that it leaves open are closed.
std::string FirstLetters(std::string_view text, int letters);
int CountLetters(std::string_view text);

// Writes the text letter by letter.
template <class Text>
Tween TypeTo(Text& field, std::string text, float seconds) {
  const int letters = CountLetters(text);
  return Animate(field, 0, letters, seconds,
                 [f = &field, text = std::move(text)](int shown) { f->SetText(FirstLetters(text, shown)); })
      .Eased(Ease::Linear)
      .For(field);
}

}  // namespace platform
