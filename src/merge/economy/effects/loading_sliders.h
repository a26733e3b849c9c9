#pragma once

#include <string>

#include "core/reactive/obscured_property.h"
#include "platform/loop/task.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Slider;
class Text;
}  // namespace platform

namespace Vestra {

class LobbyEventPassLevelIconVIew;
class RewardImage;

// A bar that pops up over the screen, fills and fades.
class LoadingSlider : public platform::Component {
 public:
  static void Describe(platform::Description<LoadingSlider>);
  static constexpr float EffectDuration = 1, AppearDuration = 0.25f;

  void SetEffectAsync(float from, float to);  // to a lower value by way of a full bar

 protected:
  void Init(float from);
  void Play(platform::Task<> effect);  // in place of the one that runs
  platform::Task<> Appear(platform::Ref<platform::SceneObject> swelling);
  platform::Task<> Fill(float to, bool passesFull);
  platform::Task<> Fade();
  virtual void DuringEffect() {}  // just before the bar moves to its last value

  platform::Ref<platform::Text> _text, _textRate;

 private:
  platform::Task<> Run(float from, float to);

  platform::Ref<platform::Slider> _slider;
  platform::Ptr<platform::Job> effect_;
};

// Experience of a pass on its way to the next gift. It returns to the pool by itself.
class PassLoadingSlider : public LoadingSlider {
 public:
  static void Describe(platform::Description<PassLoadingSlider>);

 protected:
  void Start(std::string passKey, bool isVip, int fromValue, int toValue, float lingers = 0);
  virtual void ShowStep(int step) = 0;
  virtual std::string RateText(int count, int most) const;

  std::string _passKey;

 private:
  void OnWake() override;
  void DuringEffect() override;
  void ShowExperience(int value);
  platform::Task<> RunPass(float lingers);

  platform::Ref<platform::SceneObject> panel;
  platform::Ref<RewardImage> _uiImageReward;
  bool isVip_ = false;
  int _toValue = 0, maxValue = 0;
  bool passesStep_ = false;
  ObscuredIntReactiveProperty _beforeCount;
};

class LoadingSlider_LobbyEventPass final : public PassLoadingSlider {
 public:
  static void Describe(platform::Description<LoadingSlider_LobbyEventPass>);
  void SetEffectAsync(const std::string& lobbyEvent, int fromValue, int toValue);

 private:
  void ShowStep(int step) override;

  platform::Ref<LobbyEventPassLevelIconVIew> _lobbyEventPassLevelIconCurrent, _lobbyEventPassLevelIconAfter;
};

// Its icon flies to it from where the experience was earned.
class LoadingSlider_PeriodicalEventPass final : public PassLoadingSlider {
 public:
  static void Describe(platform::Description<LoadingSlider_PeriodicalEventPass>);
  void SetEffectAsync(const std::string& eventKey, int fromValue, int toValue,
                      const platform::Vector3& fromPos);

 private:
  void ShowStep(int step) override;
  std::string RateText(int count, int most) const override;
  platform::Task<> FlyIcon(platform::Vector3 fromPos);

  platform::Ref<platform::Text> title, _txtLevelCurrent;
  platform::Ref<platform::SceneObject> _effectObject, _effectTarget;
};

}  // namespace Vestra
