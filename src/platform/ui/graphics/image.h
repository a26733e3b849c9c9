#pragma once

#include "platform/draw/sprite.h"
#include "platform/motion/tweens/tween.h"
#include "platform/ui/graphics/graphic.h"

namespace platform {

struct Look;

ENUM(ImageFill, Whole, Bar, Ring);

// A picture, or a painted look of the theme, or the one on the other. With neither it shows nothing.
class Image : public Graphic {
 public:
  static void Describe(Description<Image>);

  const Ptr<Sprite>& GetSprite() const { return sprite; }
  void SetSprite(Ptr<Sprite> value) { Change(sprite, value); }
  const std::string& GetLook() const { return look; }
  void SetLook(std::string name) { Change(look, name); }

  // How much of it is shown: from the left, or from the top with the clock.
  float FillAmount() const { return amount; }
  void SetFillAmount(float share) { Change(amount, Clamp01(share)); }
  void SetKeepAspect(bool keep) { Change(keepAspect, keep); }
  void SetNativeSize();  // as many units as the sprite has pixels

  void Draw(DrawList& list, const Rect& rect) const override;
  void ShowControlState(ControlState state, bool instantly) override;
  void ShowShare(float share) override { SetFillAmount(share); }

  // Where its sprite is shown in a rectangle.
  Rect SpriteArea(const Rect& rect) const;

 private:
  void OnEnable() override;
  const Look* ShownLook() const;
  void SetPressed(float value);
  void DrawSprite(DrawList& list, const Rect& area) const;

  Ptr<Sprite> sprite;
  std::string look;
  ImageFill fill = ImageFill::Whole;
  float amount = 1;
  bool keepAspect = false;
  float inset = 0;       // of the sprite, when there is a look around it
  float thickness = 12;  // of a ring without a sprite
  float pressed = 0;     // 1: as under a finger

  bool off_ = false;
  Tween pressing_;
};

}  // namespace platform
