#include "city/windows/widgets/progress_bar.h"

#include "city/entities/obstacle_entity.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/map/sorting_layers.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ProgressBar) {
  BASE(Component);
  FIELDS(Image);
}

std::string_view ProgressBar::GetPrefabPath(const Entity& entity) {
  const auto* obstacle = entity.As<ObstacleEntity>();
  return obstacle && obstacle->DestroyBonus ? "Prefabs/UI/EntityUI/DemolishBonusProgressBar"
                                            : "Prefabs/UI/EntityUI/MoveProgressBar";
}

void ProgressBar::Init(Vestra::Callback<> whenGone) {
  constexpr float seconds = 0.264f;
  onComplete = std::move(whenGone);
  FadeTo(*Object().Find<CanvasGroup>(), 1, seconds);
  ScaleTo(Object(), 1, seconds);
  Object().Find<Canvas>()->SetSortingLayer(ToText(SortingLayers::WorldCanvas));
  CityAudioController::Instance->PlaySound(AudioClipType::BuildingLongTapBar);
}

void ProgressBar::SetProgress(float share) { Image->SetFillAmount(share); }

void ProgressBar::OnLateUpdate() {
  if (std::exchange(lastFrame, Image->FillAmount()) == Image->FillAmount()) Dispose();
}

void ProgressBar::Dispose() {
  if (std::exchange(isClosing_, true)) return;
  CanvasGroup& group = *Object().Find<CanvasGroup>();
  StopTweens(group);
  StopTweens(Object());
  const float seconds = group.Alpha() * 0.297f;
  ScaleTo(Object(), 0.9f, seconds);
  FadeTo(group, 0, seconds).OnCompleted(this, [this] {
    Object().Destroy();
    onComplete();
  });
}

DESCRIBE(GradientRadialProgressBar) {
  BASE(Component);
  FIELDS(Mask);
}

void GradientRadialProgressBar::SetProgress(float share) { Mask->SetFillAmount(share); }

}  // namespace Ostrel
