#include "city/tutorials/steps/ui_steps.h"

#include <algorithm>

#include "city/hud/panels/def_hud.h"
#include "city/hud/ui_controller.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/placing/entity_action_manager.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/steps/building_mode.h"
#include "city/windows/window_manager.h"
#include "platform/loop/frame.h"
#include "platform/ui/input/button.h"
#include "ui/popups/ui_view_controller.h"

namespace Ostrel {

using namespace platform;

namespace {

struct PointerAngles {
  std::string_view way;
  float arrow;
  std::optional<float> hand;
};

constexpr PointerAngles pointerAngles[] = {
    {HudPath::Setting, -50, 0},    {HudPath::HomeFromFriend, 30, 180}, {HudPath::Map, -45, {}},
    {HudPath::AlphaMode, -45, {}}, {HudPath::Quests, -90, 0},          {HudPath::Friend, -38, 90},
    {HudPath::HelpEnergy, 150, 0}, {HudPath::Shop, 30, 180},           {HudPath::LevelStar, 232, 0},
};

// A panel that makes way for a window is hidden too, but comes back.
bool IsHiddenInHud(const SceneObject& element) {
  const HudBase& hud = *UIController::Instance->Hud();
  return hud.Object().IsActive() && hud.HudState() == HudState::Show && !element.IsActive();
}

bool IsTownInSight() {
  const bool isWindowShown = static_cast<bool>(UIController::Instance->UI().FindBelow<BaseWindow>());
  return InTimeTutorialController::IsTownShown() && !isWindowShown &&
         Vestra::UIViewController::Instance->IsEmpty() && !WindowManager::IsAnyScreenTransition();
}

}  // namespace

void LeaveBuildingMode() {
  auto* hud = OwnHud();
  if (hud && MapInput().InputMode() == InputMode::Building) hud->BuildingModeOff();
}

bool IsPlacing() { return static_cast<bool>(TheEntityActions().SelectedEntity()); }

void UIElementTutorialStep::OnStartStep() {
  if (!UIElement) return EndCurrentTutorial();
  LockUI(lockVisual);
  UILock->UnlockChild(*UIElement);
  SetBlockInput(true);
}

void ClickUiStep::OnStartStep() {
  if (UIElement && !IsBuildingModeSupported()) LeaveBuildingMode();
  UIElementTutorialStep::OnStartStep();
  if (IsLeft()) return;
  if (const auto button = UIElement->Find<Button>()) {
    button->OnClick.Add(this, &TutorialStep::Finish);
  } else if (const auto toggle = UIElement->Find<Toggle>()) {
    toggle->OnValueChanged.Add(this, &TutorialStep::Finish);
  } else if (UIElement->Find<RectTransform>()) {
    buttonAddedBySelf = UIElement->Add<Button>();
    buttonAddedBySelf->OnClick.Add(this, &TutorialStep::Finish);
  } else {
    AssertAndEnd("component not implemented");
  }
}

bool ClickUiStep::IsBuildingModeSupported() const { return IsPlacing(); }

void ClickUiStep::OnEndStep() {
  if (buttonAddedBySelf) buttonAddedBySelf->Destroy();
}

// --- HudTutorialStep

HudTutorialStep::HudTutorialStep(Getter<Element> uiElementGetter, const HudStepOptions& options)
    : ClickUiStep({},
                  {options.callbackFinished, options.callbackStart, options.canPass,
                   TutorialStartEvent::Immediately, options.endCallbackType},
                  true),
      uiElementGetter(std::move(uiElementGetter)),
      look_(options) {}

HudTutorialStep::HudTutorialStep(std::string_view way, const HudStepOptions& options)
    : HudTutorialStep([path = std::string(way)] { return Find(path); }, options) {
  this->way = way;
}

HudTutorialStep::Element HudTutorialStep::Find(std::string_view way) {
  return UIController::Instance->Hud()->Object().FindChild(way);
}

float HudTutorialStep::GetAngle(HoleType holeType) const {
  const auto known = std::ranges::find(pointerAngles, way, &PointerAngles::way);
  if (known == std::end(pointerAngles)) return look_.arrowAngle;
  if (holeType == HoleType::Hand) return known->hand.value_or(look_.arrowAngle);
  return holeType == HoleType::Arrow ? known->arrow : look_.arrowAngle;
}

void HudTutorialStep::OnStartStep() {
  UIElement = uiElementGetter();
  ClickUiStep::OnStartStep();
  if (IsLeft()) return;
  PointAtElement();
  FollowElement().OwnedBy(this);
}

void HudTutorialStep::PointAtElement() {
  const float angle = GetAngle(AssitData ? AssitData->HoleType : HoleType::Arrow);
  HoleOptions options{.side = angle, .canPass = CanPass, .shakeEnabled = false};
  Hole& hole = CreateHole();
  if (look_.hand) hole.SetHoleType(HoleType::NoVisual);
  if (const auto toggle = UIElement->Find<Toggle>()) return hole.SetTo(*toggle, options);
  options.sizeScale = look_.sizeScale;
  options.maskColor = look_.maskColor;
  if (!look_.canClickMask) return hole.SetTo(RectTransform::Of(*UIElement), options);
  options.side = 0;
  options.canClickMask = true;
  hole.SetTo(*UIElement->Find<Button>(), options);
}

// The hand goes with whatever else happens, also with the end of a window that was closing when the lesson
// began. It is back as soon as nothing lies over the town.
void HudTutorialStep::KeepHand() const {
  if (!look_.hand || Vestra::GuideHandClick::IsEquals(*UIElement) || !UIElement->IsActive()) return;
  if (IsTownInSight()) Vestra::GuideHandClick::Spawn(*UIElement, *look_.hand);
}

// The HUD's panels slide in after a window, and the hole goes with them. Nobody is kept waiting for a button
// that does not come.
Task<> HudTutorialStep::FollowElement() {
  constexpr float longestSlide = 2;
  Vector3 place = UIElement->Position();
  float hidden = 0;
  for (co_await NextFrame(); UIElement && hidden < longestSlide; co_await NextFrame()) {
    hidden = IsHiddenInHud(*UIElement) ? hidden + FrameStep() : 0;
    if (std::exchange(place, UIElement->Position()) != UIElement->Position()) PointAtElement();
    KeepHand();
  }
  EndCurrentTutorial();
}

// --- The others

void UiElementTutorialStepBase::OnStartStep() {
  uiElement = uiElementGetter();
  if (!Validate()) return OnValidationFailed();
  SetBlockInput(true);
  LockUI(lockVisual);
  if (!lockWindow) UILock->UnlockChild(*uiElement);
  StartStep();
}

void CloseWindowStep::OnStartWindowStep() { UnlockChildren({window->Object()}); }

}  // namespace Ostrel
