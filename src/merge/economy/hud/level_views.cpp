#include "merge/economy/hud/level_views.h"

#include "city/profile/profile_controller.h"
#include "city/windows/widgets/avatar_behaviour.h"
#include "merge/economy/level_controller.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Vestra {

using namespace platform;

DESCRIBE(LevelView) { BASE(Component); }
DESCRIBE(LevelText) { BASE(LevelView); }
DESCRIBE(LevelExpProgressBar) { BASE(LevelView); }
DESCRIBE(LevelUpExpText) { BASE(LevelView); }
DESCRIBE(LevelUpEffectView) {
  BASE(Component);
  FIELDS(_goEffect, _trIcon, _uiShiny);
}

void LevelView::OnInjected() {
  Merge(level_->Level().Values(), level_->Exp().Changes()).Subscribe(this, [this] { Refresh(); });
}

void LevelText::Refresh() { Object().Find<Text>()->SetText(std::to_string(level_->Level().Get())); }

void LevelExpProgressBar::Refresh() {
  Slider& bar = *Object().Find<Slider>();
  StopTweens(bar);
  SlideTo(bar, level_->LevelUpPercent(), 0.25f);
}

void LevelUpExpText::Refresh() {
  Object().Find<Text>()->SetText(
      Format("{}/{}", level_->Exp().Get() - level_->StartExp(), level_->NextExp() - level_->StartExp()));
}

void LevelUpEffectView::OnInjected() {
  level_->PossibleLevelUp.Subscribe(this, [this](bool waits) {
    _goEffect->SetActive(waits);
    if (_uiShiny) {
      _uiShiny->SetEnabled(waits);
      _uiShiny->SetFactor(0);
    }
    StopTweens(_trIcon);
    _trIcon->SetLocalScale(Vector3::One);
    if (waits) ScaleTo(*_trIcon, 1.075f, 0.75f).Repeated(kEndless, Loop::ThereAndBack);
  });
}

void LevelUpEffectView::OnDisable() { StopTweens(_trIcon); }

DESCRIBE(LevelAvatarView) {
  BASE(Component);
  FIELDS(avatar);
}

void LevelAvatarView::OnStart() {
  const auto profile = Ostrel::ProfileController::Instance;
  if (!avatar || !profile) return;
  profile->OnAvatarChanged.Add(this, &LevelAvatarView::ShowAvatar);
  ShowAvatar();
}

void LevelAvatarView::ShowAvatar() { avatar->SetAvatar(Ostrel::TheProfile().Avatar()); }

}  // namespace Vestra
