/*
 * Opens small panels at a button and takes them away again when the selection leaves them. Waking
 * selects the panel and starts its Open clip, Init blocks the buttons that opened it, and OnUpdate
 * watches the selection. With an animator, Close only starts a clip whose end destroys the panel;
 * OnDestroy then gives the buttons their touches back. A hint adds its text and an optional
 * action, and is placed on its button before it moves to the front UI.
 */
#include "city/windows/tooltips/tooltip_panel.h"

#include "app/start_controller.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/ground/locations_db.h"
#include "city/config/languages/localization.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/tooltips/tooltip_panel_controller.h"
#include "city/hud/ui_controller.h"
#include "city/tutorials/library/map_tutorials.h"
#include "city/tutorials/tutorial_controller.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/text/arabic.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/scenes/triggers.h"
#include "platform/text/texts.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/input/event_system.h"

namespace Ostrel {

using namespace platform;

// --- TooltipPanel

DESCRIBE(TooltipPanel) {
  BASE(Component);
  // OnWake gives OnAppeared and OnCloseAnimationEvent to SetCall by name, so renaming either means
  // changing its string there too.
  OPERATIONS(Close, OnAppeared, OnCloseAnimationEvent);
}

// It has the focus for as long as the selection lies inside it.
void TooltipPanel::OnWake() {
  selectable = Object().FindOrAdd<Selectable>();
  selectable->Select();
  animator = Object().Find<Animator>();
  if (!animator) return;
  animator->SetCall("Open", "OnAppeared");
  animator->SetCall("Close", "OnCloseAnimationEvent");
  animator->SetTrigger("Open");
}

// The time is stored here but starts to count in OnAppeared, so the opening clip is not part of
// it.
void TooltipPanel::Init(std::optional<TimeSpan> closesAfter, const OpenButtons& openButtons) {
  lifeTime = closesAfter;
  Init(openButtons);
}

void TooltipPanel::Init(const OpenButtons& openButtons) {
  CityAudioController::Instance->PlaySound(AudioClipType::PopUpHelpOpen);
  State = TooltipState::Closed;
  SetClickOutsideClosesTooltip(true);
  // A button without a CanvasGroup gets one and keeps it; the references are held so that
  // OnDestroy can undo the block.
  for (const Ref<SceneObject>& button : openButtons)
    openButtonsCanvasGroups.emplace_back(button->FindOrAdd<CanvasGroup>())->SetBlocksTouches(false);
  TooltipPanelController::Instance->SetActiveTooltip(*this);
  InitBack();
}

void TooltipPanel::SetClickOutsideClosesTooltip(bool value) {
  // Without this, a selection that had wandered off while the flag was down would make the next
  // OnUpdate close the panel.
  if (value) selectable->Select();
  clickOutsideClosesTooltip = value;
}

void TooltipPanel::OnUpdate() {
  const Ref<SceneObject> selected = EventSystem::Selected();
  if (clickOutsideClosesTooltip && !(selected && selected->IsBelow(Object()))) Close();
}

void TooltipPanel::OnAppeared() {
  State = TooltipState::Opened;
  OnOpened();
  if (lifeTime) InSeconds(static_cast<float>(lifeTime->TotalSeconds()), this, [this] { Close(); });
}

void TooltipPanel::Close() {
  // OnUpdate calls this again in each frame while the selection is outside, so only the first call
  // may start the clip.
  if (std::exchange(isClosing_, true)) return;
  if (!animator) return Object().Destroy();
  animator->SetTrigger("Close");
}

void TooltipPanel::OnCloseAnimationEvent() {
  State = TooltipState::Closed;
  Object().Destroy();
}

void TooltipPanel::StandInFront(SceneObject& button) {
  constexpr float screenEdge = 24;
  // The panel leaves the button's hierarchy below, so its end has to be tied to the button's by
  // hand.
  WhenDestroyed(Ref(button)).Subscribe(this, [this] { Object().Destroy(); });
  SceneObject& front = UIController::FrontUI();
  Object().SetParent(&front, Keep::World);
  const Rect room = RectTransform::Of(front).LocalRect().Grown(-screenEdge);
  const Rect taken = RectTransform::Of(Object()).RectIn(front);
  // At most one side normally counts. If the room spans -936 to 936 and the panel 800 to 1000, the
  // shift is 0 + (936 - 1000) = -64, and the tip moves 64 the other way to stay on the button.
  const Vector3 shift(std::max(0.f, room.x - taken.x) + std::min(0.f, room.Right() - taken.Right()), 0, 0);
  Object().SetLocalPosition(Object().LocalPosition() + shift);
  if (const Ref<SceneObject> tip = Object().FindChild("Triangle"))
    tip->SetLocalPosition(tip->LocalPosition() - shift);
}

void TooltipPanel::OnDisable() { Object().Destroy(); }

void TooltipPanel::OnDestroy() {
  const auto start = Vestra::StartController::Instance;
  // While the game quits or unloads, the sound, the event and the buttons are all left alone.
  if (UIController::IsApplicationQuitting() || !start || start->IsUnloading()) return;
  CityAudioController::Instance->PlaySound(AudioClipType::PopUpHelpClose);
  OnDestroyed();
  for (const Ref<CanvasGroup>& group : openButtonsCanvasGroups)
    if (group) group->SetBlocksTouches(true);
  if (_back) _back->Destroy();
}

// --- HintPanel

DESCRIBE(HintPanel) {
  BASE(TooltipPanel);
  FIELDS(HintText, Pointer, button);
}

HintPanel& HintPanel::CreateExerciseHint(SceneObject& hintButton, const std::string& hintText) {
  return CreateHint(hintButton, hintText, EXERCISE_HINT_PATH);
}

HintPanel& HintPanel::CreateLocationHint(SceneObject& hintButton, const std::string& hintText, bool warehouse,
                                         Vestra::Callback<> buttonAction) {
  return CreateHint(hintButton, hintText, warehouse ? WAREHOUSE_LOCATION_HINT_PATH : LOCATION_HINT_PATH,
                    buttonAction);
}

HintPanel& HintPanel::CreateLocationHint(SceneObject& hintButton, const EntityData& entityData,
                                         bool warehouse) {
  // The locations are captured by value, so the action does not refer to entityData when it is
  // clicked later.
  return CreateLocationHint(hintButton, GetLocationHintText(entityData), warehouse,
                            Doing([locations = entityData.MapData.GetAvailableLocations()] {
                              TheTutorials().StartTutorial(New<TravelTutorial>(locations));
                            }));
}

HintPanel& HintPanel::CreateHint(SceneObject& hintButton, const std::string& hintText, std::string_view path,
                                 Vestra::Callback<> buttonAction) {
  return ResourcesManagerExt::InstantiatePrefab<HintPanel>(*ResourcesManager::Instance, path, &hintButton)
      ->ShowAbove(hintButton, hintText, buttonAction);
}

HintPanel& HintPanel::CreateHint(SceneObject& hintButton, const std::string& hintText,
                                 const HintPanel& prefab, Vestra::Callback<> buttonAction) {
  return Instantiate(prefab, &hintButton).ShowAbove(hintButton, hintText, buttonAction);
}

HintPanel& HintPanel::ShowAbove(SceneObject& hintButton, const std::string& hintText,
                                Vestra::Callback<> action) {
  // The button is both parent and open button here. Init must come first: it sets the place above
  // the button, which StandInFront then keeps in world terms and corrects at the screen's edge.
  Init(hintText, hintButton, PointerAlignment::Center, hintButton, std::move(action));
  StandInFront(hintButton);
  return *this;
}

std::string HintPanel::GetLocationHintText(const EntityData& entityData) {
  std::string names;
  for (const auto& [id, location] : TheDataBase().GetLocationDatas())
    if (entityData.MapData.IsAllowedInLocation(id))
      names = InReadingOrder({names, names.empty() ? "" : ", ", Localization::Loc(location->LocKeyName)});
  return names;
}

void HintPanel::Init(const std::string& data, Ref<SceneObject> parent, PointerAlignment pointerAlignment,
                     SceneObject& openButton, Vestra::Callback<> buttonAction, Vector2 shift) {
  Init(OpenButtons{openButton});
  HintText->SetText(data);
  if (button) {
    button->Object().SetActive(static_cast<bool>(buttonAction));
    button->OnClick.Add(this, [this, buttonAction] {
      Close();
      buttonAction();
    });
  }
  // The new text can change the panel's size, which the placing below measures.
  RebuildLayout();

  RectTransform& rect = RectTransform::Of(Object());
  if (parent) {
    WhenDestroyed(parent).Subscribe(this, [this] { Object().Destroy(); });
    Object().SetParent(&*parent, Keep::Local);
    // The middle of the panel's foot lands on the middle of the parent's top edge. With a top at
    // 50 and a foot at -30, the local y becomes 50 - (-30) = 80.
    const Vector2 footOfPanel = rect.LocalRect().At({0.5f, 0});
    Object().SetLocalPosition(RectTransform::Of(*parent).LocalRect().At({0.5f, 1}) - footOfPanel);
  } else if (pointerAlignment != PointerAlignment::Center) {
    // Without a parent the panel moves aside by 35% of its width, if the tip allows it. At a width
    // of 400 that is 140: aligned right, it moves left once the tip lies beyond 260.
    const float width = rect.Width(), aside = 0.35f * width,
                tip = RectTransform::Of(*Pointer).AnchoredPosition().x;
    const bool isRight = pointerAlignment == PointerAlignment::Right;
    if (isRight ? aside + tip > width : width + tip - aside < Canvas::Screen().x)
      rect.SetAnchoredPosition(rect.AnchoredPosition() + Vector2(isRight ? -aside : aside, 0));
  }
  Shift(shift);
}

void HintPanel::Shift(Vector2 by) {
  RectTransform &panel = RectTransform::Of(Object()), &pointer = RectTransform::Of(*Pointer);
  panel.SetAnchoredPosition(panel.AnchoredPosition() + by);
  pointer.SetAnchoredPosition(pointer.AnchoredPosition() - by);
}

}  // namespace Ostrel
