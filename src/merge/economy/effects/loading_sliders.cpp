#include "merge/economy/effects/loading_sliders.h"

#include "lobby/events/lobby_event_controller.h"
#include "lobby/passes/pass_marks.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "merge/economy/get_effect.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/scenes/pool.h"
#include "platform/ui/canvas.h"
#include "platform/ui/input/button.h"
#include "savedata/tables/event_tables.h"
#include "scene/helpers/counting.h"
#include "scene/text_binding.h"
#include "ui/behaviours/reward_image.h"

namespace Vestra {

using namespace platform;

DESCRIBE(LoadingSlider) {
  BASE(Component);
  FIELDS(_slider, _text, _textRate);
}
DESCRIBE(PassLoadingSlider) {
  BASE(LoadingSlider);
  FIELDS(panel, _uiImageReward);
}
DESCRIBE(LoadingSlider_LobbyEventPass) {
  BASE(PassLoadingSlider);
  FIELDS(_lobbyEventPassLevelIconCurrent, _lobbyEventPassLevelIconAfter);
}
DESCRIBE(LoadingSlider_PeriodicalEventPass) {
  BASE(PassLoadingSlider);
  FIELDS(title, _txtLevelCurrent, _effectObject, _effectTarget);
}

namespace {

float ShareOfStep(std::string_view passKey, int experience) {
  const auto [current, size] = LobbyEventPassStepData::GetStepCurrentMax(passKey, experience);
  return std::clamp(static_cast<float>(current) / static_cast<float>(std::max(size, 1)), 0.0f, 1.0f);
}

int StepAt(std::string_view passKey, int experience) {
  return LobbyEventPassStepData::GetDataByExp(passKey, experience)->Step;
}

}  // namespace

void GetEffectController::ShowSlider_LobbyEvent(const std::string& lobbyEvent, int from, int to) {
  if (const auto effect = Take("LoadingSlider_" + lobbyEvent))
    effect->Find<LoadingSlider_LobbyEventPass>()->SetEffectAsync(lobbyEvent, from, to);
}

void GetEffectController::ShowSlider_PeriodicalEvent(const std::string& eventKey, int from, int to,
                                                     const Place& fromPos) {
  if (const auto effect = Take("LoadingSlider_BotanicGarden_0"))
    effect->Find<LoadingSlider_PeriodicalEventPass>()->SetEffectAsync(eventKey, from, to, fromPos);
}

// --- Any bar

void LoadingSlider::Init(float from) {
  if (effect_) effect_->Stop();
  const Ref<CanvasGroup> group = Object().Find<CanvasGroup>();
  StopTweens(group);
  StopTweens(Object());
  StopTweens(_slider);
  Object().SetLocalPosition({});
  Object().SetLocalScale(Vector3::One);
  group->SetAlpha(0);
  _slider->SetValue(from);
}

void LoadingSlider::Play(Task<> effect) { effect_ = std::move(effect).WhileActive(this); }

void LoadingSlider::SetEffectAsync(float from, float to) {
  Init(from);
  Play(Run(from, to));
}

Task<> LoadingSlider::Run(float from, float to) {
  co_await Appear(Object());
  co_await Fill(to, from > to);
  co_await Fade();
}

Task<> LoadingSlider::Appear(Ref<SceneObject> swelling) {
  FadeTo(*Object().Find<CanvasGroup>(), 1, AppearDuration);
  co_await ScaleTo(*swelling, 1.2f, AppearDuration).Ended();
  co_await ScaleTo(*swelling, 1, AppearDuration).Ended();
}

Task<> LoadingSlider::Fill(float to, bool passesFull) {
  const float seconds = passesFull ? EffectDuration / 2 : EffectDuration;
  if (passesFull) co_await SlideTo(*_slider, 1, seconds).Ended();
  DuringEffect();
  co_await SlideTo(*_slider, to, seconds).Ended();
}

Task<> LoadingSlider::Fade() {
  co_await Seconds(0.5f);
  co_await FadeTo(*Object().Find<CanvasGroup>(), 0, AppearDuration).Ended();
}

// --- That of a pass

void PassLoadingSlider::OnWake() {
  _beforeCount.Subscribe(this, [this](int count) { _textRate->SetText(RateText(count, maxValue)); });
}

std::string PassLoadingSlider::RateText(int count, int most) const { return Format("{} / {}", count, most); }

void PassLoadingSlider::Start(std::string passKey, bool isVip, int fromValue, int toValue, float lingers) {
  _passKey = std::move(passKey);
  isVip_ = isVip;
  _toValue = toValue;
  passesStep_ = StepAt(_passKey, toValue) > StepAt(_passKey, fromValue);
  LobbyEventPassIsVipView::SetAllBelow(Object(), isVip);
  Init(ShareOfStep(_passKey, fromValue));
  _beforeCount.Set(LobbyEventPassStepData::GetStepCurrentMax(_passKey, fromValue).first);
  ShowExperience(fromValue);
  _text->SetText(Format("+{}", toValue - fromValue));
  Play(RunPass(lingers));
}

void PassLoadingSlider::ShowExperience(int value) {
  const int step = StepAt(_passKey, value);
  maxValue = LobbyEventPassStepData::GetStepCurrentMax(_passKey, value).second;
  _textRate->SetText(RateText(_beforeCount.Get(), maxValue));
  ShowStep(step);
  auto reward = LobbyEventPassStepData::GetReward(_passKey, step + 1, isVip_);
  if (!reward) reward = LobbyEventPassStepData::GetReward(_passKey, step, isVip_);
  if (_uiImageReward && reward) _uiImageReward->SetIcon(*reward);
}

void PassLoadingSlider::DuringEffect() { ShowExperience(_toValue); }

Task<> PassLoadingSlider::RunPass(float lingers) {
  co_await Appear(panel);
  AppCommonUtils::Anim(_beforeCount, LobbyEventPassStepData::GetStepCurrentMax(_passKey, _toValue).first,
                       EffectDuration, TiesWhileActive());
  co_await Fill(ShareOfStep(_passKey, _toValue), passesStep_);
  co_await Fade();
  co_await Seconds(lingers);
  GiveBack(Object());
}

void LoadingSlider_LobbyEventPass::SetEffectAsync(const std::string& lobbyEvent, int fromValue, int toValue) {
  Start(lobbyEvent, LobbyEventController::Instance->IsVip(lobbyEvent), fromValue, toValue);
}

void LoadingSlider_LobbyEventPass::ShowStep(int step) {
  if (_lobbyEventPassLevelIconCurrent) _lobbyEventPassLevelIconCurrent->SetData(_passKey, step);
  if (_lobbyEventPassLevelIconAfter) _lobbyEventPassLevelIconAfter->SetData(_passKey, step + 1);
}

void LoadingSlider_PeriodicalEventPass::SetEffectAsync(const std::string& eventKey, int fromValue,
                                                       int toValue, const Vector3& fromPos) {
  const PassTrack track = PeriodicalEventController::Instance->Track();
  AppUtils::I2Format(title, "SimpleNameKey_" + eventKey);
  Start(track.dataKey, track.isVip, fromValue, toValue, 0.65f);
  FlyIcon(fromPos).WhileActive(this);
}

void LoadingSlider_PeriodicalEventPass::ShowStep(int step) {
  _txtLevelCurrent->SetText(std::to_string(step));
}

std::string LoadingSlider_PeriodicalEventPass::RateText(int count, int most) const {
  return PassLoadingSlider::RateText(std::min(count, most), most);
}

Task<> LoadingSlider_PeriodicalEventPass::FlyIcon(Vector3 fromPos) {
  constexpr float seconds = 0.5f;
  co_await NextFrame();
  _effectObject->SetActive(true);
  _effectObject->SetPosition(fromPos);
  _effectObject->SetLocalScale(Vector3::One);
  ScaleTo(*_effectObject, 0.7f, seconds);
  co_await MoveTo(*_effectObject, _effectTarget->Position(), seconds).Ended();
  _effectObject->SetActive(false);
}

}  // namespace Vestra
