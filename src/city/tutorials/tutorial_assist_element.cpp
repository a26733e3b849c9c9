/*
 * Builds the bubble of a tutorial step from its assist data: Create picks a prefab by kind and
 * position, hangs it under the UI and fills it through Init. With shutters the HUD is hidden and
 * the top shutter leaves the bubble's own object, so Remove has to undo both. The skip buttons
 * only pass the tap on to the tutorial controller, which then takes the bubble down if need be.
 */
#include "city/tutorials/tutorial_assist_element.h"

#include "city/config/languages/localization.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/panels/hud_base.h"
#include "city/hud/ui_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(TutorialAssistElement) {
  BASE(Component);
  FIELDS(skipStepButton, skipTutorialButton, gradient, topShutter, bottomShutter, tapToContinue);
  FIELDS(popup, portrait, description, animator);
  OPERATIONS(OnSkipClick, OnSkipStepClick);
}

namespace {

void ShowHudAndTooltips(bool show) {
  UIController::Instance->Hud()->Object().SetActive(show);
  UIController::Instance->ActionTooltips().SetActive(show);
}

}  // namespace

Ptr<TutorialAssistData> TutorialAssistData::FILM() {
  return New<TutorialAssistData>(Getter<std::string>(), AssistLook{.ShowShutters = true, .ShowPopup = false});
}

// ShowPopup stays true here, but TutorialController::ShowAssist makes no bubble for HoleOnly, so
// the empty text getter is not called there.
Ptr<TutorialAssistData> TutorialAssistData::PointerOnly(Ostrel::HoleType holeType) {
  return New<TutorialAssistData>(
      Getter<std::string>(), AssistLook{.HoleType = holeType, .AssistDataType = AssistDataType::HoleOnly});
}

// The key is looked up when the bubble is filled, not when the tutorial is put together.
Ptr<TutorialAssistData> Bubble(std::string key, AssistLook look) {
  return New<TutorialAssistData>([key] { return Localization::Loc(key); }, std::move(look));
}

TutorialAssistElement& TutorialAssistElement::Create(const TutorialAssistData& assistData) {
  // The position completes the prefab's name: BottomRight of the default kind gives PATH with
  // BottomRight at its end.
  const std::string_view path =
      assistData.AssistDataType == AssistDataType::Stickerbook ? STICKERBOOK_PATH : PATH;
  const Ref<TutorialAssistElement> bubble = ResourcesManagerExt::InstantiatePrefab<TutorialAssistElement>(
      *ResourcesManager::Instance, Format("{}{}", path, ToText(assistData.PositionType)),
      &UIController::Instance->UI());
  bubble->Init(assistData);
  return *bubble;
}

void TutorialAssistElement::Init(const TutorialAssistData& data) {
  hasShutters_ = data.ShowShutters;
  gradient->SetActive(data.ShowPopup && !hasShutters_);
  topShutter->SetActive(hasShutters_);
  bottomShutter->SetActive(hasShutters_);
  if (hasShutters_) HangTopShutter();
  ShowTapToContinue(false);

  popup->Object().SetActive(data.ShowPopup);
  // Data such as FILM has an empty text getter, so DescFunc must not be reached without a popup.
  if (!data.ShowPopup) return;
  // An offset from the place the prefab gives, so zero leaves the popup there.
  popup->SetAnchoredPosition(popup->AnchoredPosition() + data.Diviation);
  IconsManager::Instance->SetPersonageIconToImage(*portrait, data.Portrait.empty() ? "mayor" : data.Portrait);
  description->SetText(data.DescFunc());
  skipTutorialButton->SetActive(data.SkipTutorialEnabled);
  skipStepButton->SetActive(data.SkipStepEnabled);
}

// Behind all windows, while the bubble itself stays in front of them.
void TutorialAssistElement::HangTopShutter() {
  ShowHudAndTooltips(false);
  topShutter->SetParent(UIController::Instance->UI().Parent(), Keep::World);
  topShutter->MoveFirst();
}

// At once, since the next bubble may hide the HUD again within this frame.
void TutorialAssistElement::Remove() {
  if (hasShutters_) {
    ShowHudAndTooltips(true);
    // HangTopShutter gave it another parent, so it would outlive the bubble if it were not
    // destroyed by itself.
    topShutter->Destroy();
  }
  Object().SetActive(false);
  Object().Destroy();
}

void TutorialAssistElement::Show(bool show) { animator->SetFlag("show", show); }

void TutorialAssistElement::OnSkipClick() { TheTutorials().EndCurrentTutorial(true); }

void TutorialAssistElement::OnSkipStepClick() {
  // The copied pointer keeps the step alive while Finish makes the controller drop it.
  if (const Ptr<TutorialStep> step = TheTutorials().CurrentStep()) step->Finish();
}

}  // namespace Ostrel
