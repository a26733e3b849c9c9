/*
 * Small components that react when objects go on or off. Two of them switch other objects or their
 * own a frame after the signal, one plays sounds, and one passes the state of the interface on to
 * a control. The first three take their targets and delays from described fields, and unset
 * targets are tolerated.
 */
#include "ui/behaviours/active_followers.h"

#include "platform/loop/waits.h"
#include "platform/object/described.h"
#include "platform/scenes/triggers.h"
#include "platform/stream/timing.h"
#include "platform/ui/input/selectable.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(DelayedObjOnOff) {
  BASE(Component);
  FIELDS(_delaySec, _goList);
}
DESCRIBE(OffActiveWhenTargetOn) {
  BASE(Component);
  FIELDS(_go, _checkGo);
}
DESCRIBE(EnablePlaySoundOnOff) {
  BASE(Component);
  FIELDS(_playSFX, _playBGM, _delaySec);
}
DESCRIBE(SharedInteractableTransform) { BASE(Component); }

// --- Later than its object

void DelayedObjOnOff::OnInjected() {
  WhenEnabled(*this).DelayFrames(1).Subscribe(this, [this] { SetObjects(true); });
  WhenDisabled(*this).DelayFrames(1).Subscribe(this, [this] { SetObjects(false); });
}

void DelayedObjOnOff::SetObjects(bool onOff) {
  // A pending switch-on must not outlive a switch-off. With a delay of 2 seconds and a switch-off
  // after 1, the timer is cut, the objects go off at once and nothing happens at 2.
  if (_timer) _timer->Cut();
  const auto switchAll = [this, onOff] {
    for (const Ref<SceneObject>& object : _goList) {
      if (object) object->SetActive(onOff);
    }
  };
  if (onOff) {
    _timer = InSeconds(_delaySec, this, switchAll);
  } else {
    switchAll();
  }
}

// --- In place of another

namespace {

// Any component of the object tells of its activity.
SignalStream ActivityOf(const Ref<SceneObject>& object, bool alsoEnd) {
  const Ref<Component> witness = object ? object->Find<Component>() : nullptr;
  // A missing object gives a stream without signals, so the caller can merge it without a check.
  if (!witness) return Silent();
  return alsoEnd ? Merge(WhenEnabled(witness), WhenDisabled(witness)) : WhenEnabled(witness);
}

}  // namespace

void OffActiveWhenTargetOn::OnInjected() {
  // Without _go the object goes off as well. _checkGo has no say in the result: its going on
  // merely causes another look at _go.
  const auto follow = [this] { Object().SetActive(_go && !_go->IsActive()); };
  Merge(WhenEnabled(*this), ActivityOf(_go, true), ActivityOf(_checkGo, false))
      .GatherPerFrame()
      .DelayFrames(1)
      .Subscribe(this, follow);
  // Sets the right state at once instead of waiting for the first signal.
  follow();
}

// --- Sounds

void EnablePlaySoundOnOff::OnEnable() {
  if (_playSFX == SFX::None && _playBGM == BGM::None) return;
  if (_delaySec > 0) {
    InSeconds(_delaySec, TiesWhileActive(), [this] { Play(); });
  } else {
    Play();
  }
}

void EnablePlaySoundOnOff::Play() {
  const auto sounds = GameSoundController::Instance;
  if (!sounds) return;
  if (_playBGM != BGM::None) {
    sounds->PlayBGM(_playBGM);
  } else {
    sounds->PlaySfx(_playSFX);
  }
}

void EnablePlaySoundOnOff::OnDisable() {
  // Only a component that has its own music calls PlayBGM without a track when it goes off; an
  // effect is left alone.
  if (_playBGM != BGM::None && GameSoundController::Instance) GameSoundController::Instance->PlayBGM();
}

// --- The lock of the interface

void SharedInteractableTransform::OnInjected() {
  const auto control = Object().Find<Selectable>();
  // Without a control on the object or a controller there is nothing to connect.
  if (!control || !interactable_) return;
  interactable_->InteractableUI().Subscribe(control, &Selectable::SetInteractable);
}

}  // namespace Vestra
