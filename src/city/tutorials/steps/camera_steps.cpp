/*
 * Runs the tutorial steps that move the camera or draw on the map, to show a place, a zoom
 * gesture, locked land or a direction. Each step starts with MapTutorialStep::OnStartStep, which
 * locks the interface, and then scrolls or subscribes to the events that end it. Scrolling is
 * asynchronous, so what depends on the camera being there sits in the callback of ScrollTo.
 * Whatever a step leaves on the map is taken away in its OnEndStep, apart from the direction
 * arrow, which lives as long as the tutorial.
 */
#include "city/tutorials/steps/camera_steps.h"

#include <cmath>

#include "city/economy/entities/expansions_manager.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/hud/ui_controller.h"
#include "city/map/expansions/expansions.h"
#include "city/map/expeditions/expedition_character.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/map_utils.h"
#include "city/profile/profile_controller.h"
#include "city/quests/exercises/switch_zoom.h"
#include "city/quests/quest.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/steps/flow_steps.h"
#include "city/tutorials/steps/tooltip_steps.h"
#include "city/tutorials/tutorial_controller.h"
#include "core/constants/city_game.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/world/renderer.h"
#include "platform/motion/animator.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

void MoveCameraStep::OnStartStep() {
  MapTutorialStep::OnStartStep();
  // No tap reaches the map while the camera travels; the step finishes by itself on arrival.
  blockAll = true;
  SetBlockInput(true);
  ScrollTo(position, {this, &TutorialStep::Finish});
}

// --- ZoomStep

ZoomStep::ZoomStep(bool upScale, SwitchZoom& switchZoom, Quest& zoomQuest)
    : MapTutorialStep({.canPass = false}, true),
      upScale(upScale),
      switchZoom(switchZoom),
      zoomQuest(zoomQuest) {
  MapStepAbility = MapStepAbility::Zoom;
}

void ZoomStep::OnStartStep() {
  // The way to the middle of the range is not the player's doing.
  CameraBehaviour& camera = TheCamera();
  switchZoom->StopTracking();
  // The middle leaves room for both gestures: with limits of 4 and 10 the camera starts at 7.
  // Tracking is off during this change and begins anew from the size set here.
  camera.SetOrthographicSize((camera.CameraSizeMin + camera.CameraSizeMax) / 2);
  switchZoom->Init();
  switchZoom->StartTracking();

  MapTutorialStep::OnStartStep();
  switchZoom->OnZoomDone.Add(this, &TutorialStep::Finish);
  // The two events differ in effect: one finished zoom ends just this step, while an exercise that
  // is already met ends the whole tutorial.
  switchZoom->OnChanged.Add(this, [this](bool isMet) {
    if (isMet) EndCurrentTutorial();
  });
  zoomQuest->OnChanged.Add(this, [this](QuestState state) {
    if (state == QuestState::Finished) Finish();
  });

  const Ref<Animator> zoomAnimation = ResourcesManagerExt::InstantiatePrefab<Animator>(
      *ResourcesManager::Instance, "Prefabs/Tutorial/ZoomAnimation", &UIController::Instance->UI());
  handAnimation = zoomAnimation->Object();
  handAnimation->SetName("handAnimation");
  zoomAnimation->SetTrigger(upScale ? "ZoomIn" : "ZoomOut");

  // The whole screen is the place for it, so any tap is one beside. Buttons let it through to the map.
  UnlockUI();
  LockUI();
  Hole& hole = CreateHole();
  hole.SetHoleType(HoleType::NoVisual);
  // The hole spans the full rectangle of its own object, and its type has no visual, so nothing on
  // the screen looks cut out.
  hole.SetHoleTo(RectTransform::Of(hole.Object()).LocalRect(), 0, true);
  MapInput().OnAnyClick.Add(this, [] { TheTutorials().Hole->OnClickOutside(); });
}

void ZoomStep::OnEndStep() {
  if (handAnimation) handAnimation->Destroy();
  MapTutorialStep::OnEndStep();
}

// --- ClickLockedExpansionStep

void ClickLockedExpansionStep::OnStartStep() {
  // The land may have been unlocked since the step was made, and then there is nothing to show.
  if (TheExpansions().IsExpansionUnlocked(expansionId)) return Finish();
  MapTutorialStep::OnStartStep();
  blockAll = true;
  // Subscribed before the scroll begins, so a tap on the way also goes on; OnEndStep of the base
  // then stops the camera.
  MapInput().OnAnyClick.Add(this, &TutorialStep::Finish);
  constexpr int half = Expansions::EXPANSION_SIZE / 2;
  // Half a size in both directions turns the corner of the expansion into its middle. If the size
  // were 8, a corner at (16, 24) would give (20, 28).
  ScrollTo(Expansions::GetExpansionPosition(expansionId) + Vector2i(half, half),
           {this, [this] {
              CreateHole().SetToExpansion(expansionId, true);
              TheMap().Expansions->GetExpansionBorder(expansionId);
              // Set only after arrival, so that a step which ends during the scroll doesn't
              // destroy a border it never asked for.
              hasBorder_ = true;
            }});
}

void ClickLockedExpansionStep::OnEndStep() {
  if (hasBorder_) TheMap().Expansions->DestroyExpansionBorder(expansionId);
  MapTutorialStep::OnEndStep();
}

// --- ShowEntityDirectionStep

ShowEntityDirectionStep::Arrow ShowEntityDirectionStep::ArrowAlong(Vector2 cells) {
  // Seven sectors of 45 degrees, each open at its lower edge and closed at its upper one. The
  // eighth, to the left, lies on both sides of the jump between 180 and -180, so it is the
  // fallback at the end. The cells (1, 1) give -atan2(2, 0) = -90 degrees and so Down; (-1, 1)
  // gives -180, fits no entry and becomes the mirrored Right.
  static constexpr Arrow arrows[] = {{"RightD", -135, true}, {"Down", -90, false},  {"RightD", -45, false},
                                     {"Right", 0, false},    {"RightU", 45, false}, {"Up", 90, false},
                                     {"RightU", 135, true}};
  // To the right on the screen is (1, -1) in cells.
  const float theta = -std::atan2(cells.x + cells.y, cells.x - cells.y) * 180 / kPi;
  for (const Arrow& arrow : arrows) {
    if (theta > arrow.angle - 22.5f && theta <= arrow.angle + 22.5f) return arrow;
  }
  return {"Right", 180, true};
}

void ShowEntityDirectionStep::AdShowEntityDirection(TutorialSteps& steps, Entity& obstacleEntity) {
  // Both steps share one hint, so it stays the same when the camera has arrived and a tap is
  // awaited.
  const Ptr<TutorialAssistData> hint = RemoveObstacleStep::DirectionHint();
  BaseTutorial::AddStepWithAssist(steps, New<ShowEntityDirectionStep>(Always(obstacleEntity)), hint);
  BaseTutorial::AddStepWithAssist(steps, New<ClickToContinueStep>(), hint);
}

void ShowEntityDirectionStep::OnStartStep() {
  MapTutorialStep::OnStartStep();
  const Ptr<Entity> target = target_();
  // Finishes only this step if the target is gone, so the steps after it still run.
  if (!target || !target->EntityBehaviour) return Finish();
  EntityBeh = target->EntityBehaviour;
  ExpeditionCharacter& traveller = *TheMap().ExpeditionCharacter;
  const Vector2i next = traveller.GetTutorPath(*target);
  // The arrow follows the next piece of the path, not the straight line to the target.
  const Vector2 way = (next - traveller.GetPosition()).ToVector2();
  const Vector2i cell = traveller.GetPosition() - TheMap().Indent;
  const Arrow look = ArrowAlong(way);

  SceneObject& arrow = SceneObject::Make("arrow", &traveller.Object());
  // One unit along the way from the cell of the traveller, so the arrow starts beside the figure
  // and not on it.
  const Vector3 start = MapUtils::MakePixelsFromFloatIsometric(cell.ToVector2() + way.Normalized());
  // The pictures exist for the right side only; a leftward one is the same picture flipped. The
  // angle still gives the true direction of the movement.
  if (look.isMirrored) arrow.SetLocalScale({-1, 1, 1});
  SpriteRenderer& picture = arrow.Add<SpriteRenderer>();
  picture.SetSprite(Sprite::Load(Format("Sprite/Map/Characters/arrows/arrow_{}", look.name)));
  picture.SetSortingLayer(Consts::GetSortingLayerName(SortingLayers::ActionLayer));
  const float radians = look.angle * kPi / 180;
  // Turns the screen angle into a path as long as TileHalfSizeY: -90 degrees gives (0, -1), so the
  // arrow swings straight down and back.
  const Vector3 stride = Vector3{std::cos(radians), std::sin(radians), 0} * MapUtils::TileHalfSizeY;
  Animate(arrow, 0.0f, 1.0f, 0.5f, [moved = Ref(arrow), start, stride](float share) {
    moved->SetPosition(start + stride * share);
  }).Repeated(kEndless, Loop::ThereAndBack);
  // Tied to the end of the tutorial because this step finishes on arrival of the camera, while the
  // ClickToContinueStep after it still needs the arrow.
  TheTutorials().OnTutorialFinished.Add(arrow, [shown = Ref(arrow)] { shown->Destroy(); });

  ScrollTo(cell, {this, &TutorialStep::Finish});
}

}  // namespace Ostrel
