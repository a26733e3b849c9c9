#pragma once

#include "platform/draw/text/text_layout.h"
#include "platform/ui/graphics/graphic.h"
#include "platform/ui/layout/layout.h"

namespace platform {

// A shadow behind the texts of its object. An outline is a shadow to all sides.
class ShadowEffect : public Component {
 public:
  static void Describe(Description<ShadowEffect>);

  const Color& GetColor() const { return color; }
  void SetColor(const Color& value);
  virtual void AddTo(TextEffect& effect) const;

 protected:
  Color color = Color::Bytes(0x3B, 0x1F, 0x2B, 128);

 private:
  Vector2 offset{0, -4};
};

class OutlineEffect final : public ShadowEffect {
 public:
  static void Describe(Description<OutlineEffect>);
  OutlineEffect() { color = Color::Bytes(0x43, 0x24, 0x3A); }
  void AddTo(TextEffect& effect) const override;

 private:
  float width = 5;
};

// A text in its rectangle. It is laid out again only when something about it has changed.
class Text : public Graphic {
 public:
  static void Describe(Description<Text>);
  Text();

  const std::string& GetText() const { return text; }
  void SetText(std::string value);
  void SetOff(bool off) { Change(off_, off); }  // it stands on a control that is switched off
  bool WasSetByCode() const { return setByCode_; }

  void SetFont(std::string name) { Restyle(font, std::move(name)); }
  void SetFontSize(float value) { Restyle(size, value); }
  void SetAlign(Align value) { Restyle(align, value); }
  void Mirror();  // it leans to the other side of its rectangle
  void SetWrap(bool value) { Restyle(wrap, value); }

  // Its lines and letters in the present rectangle.
  const TextLayout& Layout() const;

  void Draw(DrawList& list, const Rect& rect) const override;
  SizeWish Wish(Axis axis) const override;
  void OnResized() override;
  bool StandsOnContent() const override { return true; }

 protected:
  virtual std::string Shown() const { return text; }  // what is drawn for the text

 private:
  template <class T>
  void Restyle(T& field, T value) {
    if (field == value) return;
    field = std::move(value);
    Remeasure();
  }
  void Remeasure();
  TextStyle Style() const;
  Rect Room() const;  // of its rectangle without the padding

  std::string text;
  std::string font = "Bold";
  float size = 38;
  Align align = Align::Left;
  Stand stand = Stand::Middle;
  bool wrap = true, cut = false, evenDigits = false;
  float smallest = 0;  // above 0: the text takes the largest size from this one up that fits, at most its own
  Edges padding;

  bool setByCode_ = false;
  bool off_ = false;
  float measuredWidth_ = -1;
  mutable TextLayout layout_, free_;
};

}  // namespace platform
