#include "core/reactive/click_streams.h"

#include "platform/object/described.h"
#include "platform/sound/sound_items.h"
#include "platform/stream/timing.h"

namespace Vestra {

using namespace platform;

namespace {

class ClickTrigger final : public Component, public IPointerClick {
 public:
  void OnPointerClick(const PointerEvent& event) override { clicks.Send(event); }
  Subject<PointerEvent> clicks;
};

}  // namespace

SignalStream UniRxAssistant::OnClickSoundAsObservable(Button& button, float throttleFirstSecond) {
  const SignalStream clicks = ValuesOf(button.OnClick, button).Also([] {
    if (const Ref<SoundItems> sounds = SoundItems::Instance()) sounds->Play("xu_changjiande_dianji");
  });
  return throttleFirstSecond == 0 ? clicks : clicks.OncePer(throttleFirstSecond);
}

Ptr<Tie> UniRxAssistant::SubscribeToSlider(const Stream<float>& source, Slider& slider) {
  return source.Subscribe(slider, &Slider::SetValue);
}

Stream<PointerEvent> ComponentObservableTriggerExtensions::OnPointerClickAsObservable(
    Ref<Component> component) {
  if (!component || !component->HasObject()) return Empty<PointerEvent>();
  return component->Object().FindOrAdd<ClickTrigger>().clicks;
}

}  // namespace Vestra
