#pragma once

#include "platform/object/enum.h"
#include "platform/ui/layout/layout_math.h"
#include "platform/ui/layout/rect_transform.h"

namespace platform {

class DrawList;
enum class ControlState;
struct Tint;

// Something drawn in the rectangle of its object. It is drawn anew only after it has changed.
class Graphic : public Component {
 public:
  static void Describe(Description<Graphic>);

  const Color& GetColor() const { return color; }
  void SetColor(const Color& value) { Change(color, value); }
  void SetAlpha(float alpha) { SetColor(color.WithAlpha(alpha)); }

  bool IsTouchTarget() const { return touchTarget; }
  void SetTouchTarget(bool target) { touchTarget = target; }

  // What happens to all its colours, whatever they are.
  struct Effects {
    Color added{0, 0, 0, 0};
    float contrast = 1;    // of the alpha too
    float saturation = 1;  // 0: grey
    float hue = 0;         // degrees
    bool operator==(const Effects&) const = default;
  };
  const Effects& GetEffects() const { return effects_; }
  void SetEffects(const Effects& value) { Change(effects_, value); }

  virtual void Draw(DrawList& list, const Rect& rect) const = 0;
  virtual SizeWish Wish(Axis) const { return {}; }
  virtual void OnResized() {}

  // What a control tells its graphic.
  virtual void ShowControlState(ControlState, bool /*instantly*/) {}
  virtual void ShowOn(bool) {}
  virtual void ShowShare(float) {}
  virtual bool StandsOnContent() const { return false; }  // and moves with what a pressed button carries

 protected:
  Tint GetTint() const;
  void Changed() const;  // it looks different now

  template <class T>
  bool Change(T& field, const T& value) {
    if (field == value) return false;
    field = value;
    Changed();
    return true;
  }

 private:
  Color color;
  bool touchTarget = true;
  Effects effects_;
};

// Draws nothing, but keeps touches from what lies behind.
class TouchBlock final : public Graphic {
 public:
  static void Describe(Description<TouchBlock>);
  void Draw(DrawList&, const Rect&) const override {}
};

}  // namespace platform
