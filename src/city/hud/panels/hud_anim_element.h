#pragma once

#include <optional>

#include "core/results/callback.h"
#include "platform/motion/tweens/tween.h"
#include "platform/scenes/component.h"

namespace Ostrel {

ENUM(Side2Move, no, right, left, up, down);
ENUM(AnimHudType, both, move, alpha);
ENUM(HudPart, Other, Top);

// Lets a part of the HUD slide or fade out of the screen, and back in.
class HUDAnimElement : public platform::Component {
 public:
  static void Describe(platform::Description<HUDAnimElement>);

  virtual void Hide(bool immediately);
  virtual void Show(bool immediately);

  float EndSec() const { return delaySec + durationSec; }
  // For the end of its present move; at once when it does not move.
  void SetCallback(Vestra::Callback<> callback);

 protected:
  void Fade(float to);
  void Start(const platform::Tween& movement, bool endsHidden = false);

  float delaySec = 0, durationSec = 1;

 private:
  platform::Vector3 StartPosition();
  void StandAtOnce();

  Ostrel::Side2Move Side2Move = Side2Move::no;
  Ostrel::AnimHudType AnimHudType = AnimHudType::both;
  Ostrel::HudPart HudPart = HudPart::Other;  // only tells whoever edits the template
  float distancePixels = 100;

  std::optional<platform::Vector3> startPosition;
  platform::Tween tween, fading_;
  Vestra::Callback<> arrived_;
};

// Pops in and out instead.
class HUDAnimElementScale final : public HUDAnimElement {
 public:
  static void Describe(platform::Description<HUDAnimElementScale>);

  void Hide(bool) override { Pop(0); }
  void Show(bool) override { Pop(1); }

 private:
  void Pop(float to);
};

}  // namespace Ostrel
