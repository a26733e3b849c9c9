#include "merge/economy/hud/currency_texts.h"

#include "merge/economy/energy_controller.h"
#include "merge/economy/fund_controller.h"
#include "platform/loop/frame.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "scene/helpers/counting.h"

namespace Vestra {

using namespace platform;

DESCRIBE(CurrencyText) { BASE(Component); }
DESCRIBE(TextGold) { BASE(CurrencyText); }
DESCRIBE(JewelText) { BASE(CurrencyText); }
DESCRIBE(EnergyText) { BASE(CurrencyText); }
DESCRIBE(EventCoinText) {
  BASE(Component);
  FIELDS(_text);
}
DESCRIBE(LackShake) { BASE(Component); }
DESCRIBE(RectGold) { BASE(LackShake); }
DESCRIBE(TopHudJewelBar) { BASE(LackShake); }

void CurrencyText::OnInjected() {
  label_ = Object().Find<Text>();
  initColor = label_->GetColor();
  label_->SetText(Current());
  Invalidate::Receive(currency_).Subscribe(this, &CurrencyText::ShowCurrent);
  Invalidate::DelayedReceive(currency_, false).Subscribe(this, [this] {
    atStarts_.emplace_back(Current(), FrameNumber());
  });
  Invalidate::DelayedReceive(currency_, true).Subscribe(this, &CurrencyText::OnLanded);
}

void CurrencyText::ShowCurrent() {
  label_->SetText(Current());
  lastUpdate_ = FrameNumber();
}

// Starts and landings of one frame count as one, so they need not pair up.
void CurrencyText::OnLanded() {
  if (atStarts_.empty()) return ShowCurrent();
  const auto [number, frame] = atStarts_.front();
  atStarts_.pop_front();
  if (frame <= lastUpdate_) return ShowCurrent();
  label_->SetText(number);
}

Task<> CurrencyText::Flash() {
  constexpr Color red{0.7735849f, 0.3809455f, 0, 1};
  for (const Color color : {red, initColor, red, initColor}) co_await ColorTo(*label_, color, 0.1f).Ended();
}

std::string TextGold::Current() const { return std::to_string(funds_->Gold()); }
std::string JewelText::Current() const { return std::to_string(funds_->Jewel()); }
std::string EnergyText::Current() const { return Format("{}/{}", energy_->Energy(), energy_->MaxEnergy()); }

void EnergyText::OnInjected() {
  CurrencyText::OnInjected();
  energy_->ObservableIsFree().Subscribe(
      this, [this](bool isFree) { Object().SetLocalScale(isFree ? Vector3() : Vector3::One); });
}

void EventCoinText::OnInjected() {
  Invalidate::DelayedReceiveSpecificTarget(Invalidate::TargetType::EventCoin, true).Subscribe(this, [this] {
    OnEnable();
  });
}

void EventCoinText::OnEnable() { _text->SetText(AppCommonUtils::ToCostString(funds_->EventCoin().Get())); }

void LackShake::OnInjected() {
  NotifyLack::Receive(resource_).Subscribe(this, [this] {
    StopTweens(Object(), true);
    Shake(Object(), {17, 0, 0}, 0.5f, {.vibrato = 20});
    if (const auto number = Object().FindBelow<CurrencyText>()) number->Flash().OwnedBy(number);
  });
}

}  // namespace Vestra
