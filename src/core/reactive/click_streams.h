#pragma once

#include "platform/stream/stream.h"
#include "platform/ui/input/button.h"

namespace Vestra {

namespace UniRxAssistant {
// Each click sounds. With a time, further clicks within it are dropped, though they still sound.
platform::SignalStream OnClickSoundAsObservable(platform::Button& button, float throttleFirstSecond = 0);
platform::Ptr<platform::Tie> SubscribeToSlider(const platform::Stream<float>& source,
                                               platform::Slider& slider);
}  // namespace UniRxAssistant

namespace ComponentObservableTriggerExtensions {
// The clicks on what the component's object shows. Of one that has gone: completes.
platform::Stream<platform::PointerEvent> OnPointerClickAsObservable(
    platform::Ref<platform::Component> component);
}  // namespace ComponentObservableTriggerExtensions

}  // namespace Vestra
