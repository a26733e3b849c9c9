#pragma once

#include <deque>
#include <string>

#include "merge/economy/invalidate.h"
#include "platform/container/need.h"
#include "platform/loop/task.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Text;
}

namespace Vestra {

class EnergyController;
class FundController;

// The number of a currency. While a reward flies towards it, it waits with its change until that has landed.
class CurrencyText : public platform::Component {
 public:
  static void Describe(platform::Description<CurrencyText>);
  platform::Task<> Flash();  // red, twice

 protected:
  explicit CurrencyText(Invalidate::TargetType currency = Invalidate::TargetType::All)
      : currency_(currency) {}
  void OnInjected() override;
  virtual std::string Current() const = 0;

 private:
  void ShowCurrent();
  void OnLanded();

  const Invalidate::TargetType currency_;
  platform::Ref<platform::Text> label_;
  platform::Color initColor;
  std::deque<std::pair<std::string, long>> atStarts_;  // of flights: the number then, and the frame
  long lastUpdate_ = -1;
};

class TextGold final : public CurrencyText {
 public:
  static void Describe(platform::Description<TextGold>);
  TextGold() : CurrencyText(Invalidate::TargetType::Gold) {}

 private:
  std::string Current() const override;
  platform::Need<FundController> funds_;
};

class JewelText final : public CurrencyText {
 public:
  static void Describe(platform::Description<JewelText>);
  JewelText() : CurrencyText(Invalidate::TargetType::Jewel) {}

 private:
  std::string Current() const override;
  platform::Need<FundController> funds_;
};

class EnergyText final : public CurrencyText {
 public:
  static void Describe(platform::Description<EnergyText>);
  EnergyText() : CurrencyText(Invalidate::TargetType::Energy) {}

 private:
  void OnInjected() override;
  std::string Current() const override;
  platform::Need<EnergyController> energy_;
};

class EventCoinText final : public platform::Component {
 public:
  static void Describe(platform::Description<EventCoinText>);

 private:
  void OnInjected() override;
  void OnEnable() override;

  platform::Ref<platform::Text> _text;
  platform::Need<FundController> funds_;
};

// A bar that shakes when the player has too little of what it counts.
class LackShake : public platform::Component {
 public:
  static void Describe(platform::Description<LackShake>);

 protected:
  explicit LackShake(std::string resource = {}) : resource_(std::move(resource)) {}

 private:
  void OnInjected() override;

  const std::string resource_;
};

class RectGold final : public LackShake {
 public:
  static void Describe(platform::Description<RectGold>);
  RectGold() : LackShake("Coins") {}
};

class TopHudJewelBar final : public LackShake {
 public:
  static void Describe(platform::Description<TopHudJewelBar>);
  TopHudJewelBar() : LackShake("Diamonds") {}
};

}  // namespace Vestra
