#pragma once

#include <optional>

#include "core/results/callback.h"
#include "lobby/map/effects/sprite_gradation.h"
#include "platform/draw/world/renderer.h"
#include "platform/loop/task.h"
#include "platform/motion/animator.h"
#include "platform/motion/tweens/tween.h"
#include "scene/placeables/placeable_content.h"

namespace Vestra {

// A thing on the lobby's map that comes and goes as its content says. It rests where it stands when it wakes,
// unless its template names another place.
//
// Each coming and going is a task of its own: one that begins while another runs takes over only the tweens
// that it needs itself.
class AppearingObject : public platform::Component {
 public:
  static void Describe(platform::Description<AppearingObject>);
  AppearingObject();  // grass, unless its content says more

  bool CheckOnOff() const { return currentOnOff; }  // what was asked for last
  void SetOnOff(bool onOff) { currentOnOff = onOff; }
  platform::Ref<platform::SpriteRenderer> GetSpriteRenderer() const;  // the main one
  platform::Ptr<platform::Sprite> GetMainSprite() const;

  virtual void SetAppear(bool onOff);  // at once
  // With its animation. Kinds that another controls, or that show it at once, do not call back.
  void StartAppear(bool onOff, Callback<> onComplete = {});

  // For things with an animation of their own; those of the garden have none.
  virtual void StartSpecialAnimation(bool /*onOff*/) {}

  int GetInitOrder() const { return initOrder.value_or(0); }
  void SetSortingOrder(int order);
  void SetAlpha(float alpha);

 protected:
  virtual const AppearSettings& Settings() const = 0;
  // Where its effects live: they are placed from this point, below this object unless they follow it.
  virtual platform::Vector3 EffectAnchor() const;
  virtual platform::SceneObject* EffectParent() const;
  // Whether its sprites are drawn in their first order again once it has come or gone.
  virtual bool RestoresOrder() const { return true; }

  void OnWake() override;
  void Init_Position();                                                      // where it stands now, it rests
  void TakeSprites();                                                        // those that are seen now
  platform::Task<platform::Tween> DOScaleY(float endValue, float duration);  // all of it, by its height
  platform::Task<> Sweep(bool shows, SpriteGradation::GradationType direction, float duration);

  PlaceableChildContent placeableChildContainer;
  std::vector<platform::Ref<platform::SpriteRenderer>>
      spriteRenderers;  // all below it, unless some are named

 private:
  // --- Coming
  platform::Task<> Appear(Callback<> onComplete);
  platform::Task<> Drop(float side);
  platform::Task<> Grow(bool slowly);
  platform::Task<> Swell();
  void Squash();
  platform::Task<> Hop();
  void AppearComplete(const Callback<>& onComplete);

  // --- Going
  platform::Task<> Disappear(Callback<> onComplete);
  void Shrink(float side, Callback<> onComplete);
  void GrowAway(float side, Callback<> onComplete);
  void Rise(Callback<> onComplete);
  void FadeOut(Callback<> onComplete);

  // --- Steps of both
  platform::Task<> Wipe(bool shows, float duration);
  void ShowEffects(bool isAppear);
  void ShowEffect(const EffectSpawnType& effect, const platform::Vector3& anchor);
  void StartFade(float from, float to, float duration, Callback<> onComplete = {});
  platform::Task<platform::Tween> DOLocalMoveY(float endValue, float duration);
  platform::Task<platform::Tween> DOScale(platform::Vector3 endValue, float duration);
  void ToRestPosition(float aside = 0);
  void ToRestScale();
  void ToRest();
  bool IsPlant() const;

  std::optional<platform::Vector3> initLocalPos, initLocalScale;
  platform::Vector3 initPos;  // the same place in the world, for those who lay out an area
  std::optional<int> initOrder;
  platform::Ref<platform::Animator> animator;

  platform::Tween moveTweener, scaleTweener, colorTweener;
  bool currentOnOff = false;
};

}  // namespace Vestra
