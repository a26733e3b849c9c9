#pragma once

#include "lobby/passes/pass_marks.h"
#include "lobby/passes/widgets/pass_source.h"

// How far the player has come in a pass, and how long it lasts.
namespace Vestra {

// The experience, on the slider beside it.
class PassSliderView final : public PassWidget {
 public:
  static void Describe(platform::Description<PassSliderView>);
  // Within the present step; over the whole pass, of which each step has the same share; or towards the
  // lowest gift that waits.
  INNER_ENUM(PassSliderType, Default, Full, NextReward);

  void SetTargetStep(int step);

 private:
  void Redraw(const PassSource& pass) override;
  platform::Task<> FillUp();
  void ShowProgress(const PassSource& pass);
  void ShowWhole(const PassSource& pass);
  void ShowStep(const PassSource& pass, int step);
  void Show(float share, std::string text);
  void OnDisable() override { isPlaced_ = false; }

  PassSliderType _passSliderType{};
  TextRef _textExp, _txtLevel, _txtNextLevel;
  platform::Ref<LobbyEventPassLevelIconVIew> _levelIcon;
  bool _isCurrentLevel = false;  // the icon shows the step reached instead of the next
  bool _showMaxEXP = false;      // counts from 0 instead of from the step reached
  bool _showsLastSpan = false;   // at the top, instead of no text
  int _targetStep = -1;          // -1: the next one
  int reached_ = 0;
  float _stretch = 1;      // more where a badge covers the end of the bar
  bool isPlaced_ = false;  // from then on it glides
};

class PassTimerView : public platform::Component {
 public:
  static void Describe(platform::Description<PassTimerView>);

 protected:
  virtual platform::TimeSpan TimeLeft() const { return PassSource::Of(*this).RemainTime(); }

 private:
  void OnEnable() override;
  void RemainTime(platform::TimeSpan time) const;

  TextRef _textTimer;
  ObjectRef _goEnable, _goOver;
};

class PassRedBadget final : public PassWidget {
 public:
  static void Describe(platform::Description<PassRedBadget>);

 private:
  void Redraw(const PassSource& pass) override { ShowIf(_goTarget, pass.HasNews()); }

  ObjectRef _goTarget;
};

// Shows one thing to the owner of the golden ticket, and another to who can buy it.
class PassVipOnOff final : public PassWidget {
 public:
  static void Describe(platform::Description<PassVipOnOff>);

 private:
  void Redraw(const PassSource& pass) override;

  ObjectRef _goOnVip, _goOffVip;
};

// The mark of one step, which has another size before, at and after it.
class ScalerPassStepEffectView final : public PassWidget {
 public:
  static void Describe(platform::Description<ScalerPassStepEffectView>);

 private:
  void Redraw(const PassSource& pass) override;

  int _currentStep = 0;
  float _valueBeforeScaler = 1, _valueCurrentScaler = 1, _valueAfterScaler = 1;
};

// The same in colours of its text. The colours go by where the player is, the marks by where the step is.
class PassStepEffectText final : public PassWidget {
 public:
  static void Describe(platform::Description<PassStepEffectText>);

 private:
  void Redraw(const PassSource& pass) override;

  int _currentStep = 0;
  ObjectRef _goBeforeStep, _goCurrentStep, _goAfterStep;
  platform::Color _colBeforeStep, _colCurrentStep, _colAfterStep;
};

// Opens one of the pass's views.
class PassViewButton final : public platform::Component {
 public:
  static void Describe(platform::Description<PassViewButton>);
  INNER_ENUM(Target, Steps, Purchase, Help);

 private:
  void OnWake() override;
  void Open() const;

  Target _opens{};
};

}  // namespace Vestra
