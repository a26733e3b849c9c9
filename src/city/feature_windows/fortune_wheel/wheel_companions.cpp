#include "city/feature_windows/fortune_wheel/wheel_companions.h"

#include "city/config/languages/localization_component.h"
#include "city/economy/client_vars.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "core/helpers/scene_objects.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

// --- The rules

DESCRIBE(FortuneWheelRules) {
  BASE(Component);
  FIELDS(stepsAnimators, stepsContent, rulesTextField, nextButtonTetField, backButton);
  OPERATIONS(NextStep, PrevStep, Close);
}

bool FortuneWheelRules::TryShow() {
  ClientVars& vars = TheClientVars();
  if (vars.GetInt(CLIENT_VARS_KEY) == 1) return false;
  vars.SaveVar(CLIENT_VARS_KEY, 1);
  Object().SetActive(true);
  ShowStep(0);
  return true;
}

// Not earlier than its turn comes: the pictures on it may still be loading when the window opens.
void FortuneWheelRules::CopyContent(int index) {
  SceneObject& place = stepsAnimators.at(index)->Object();
  if (place.ChildCount() > 0) return;
  const SceneObject& content = *stepsContent.at(index);
  Instantiate(content, &place).SetPosition(content.Position());
}

void FortuneWheelRules::ShowStep(int index) {
  stepIndex = index;
  CopyContent(index);
  backButton->SetActive(index > 0);
  rulesTextField->SetText(Localization::Loc(Format("#MOBILE_TUTORIAL_FORTUNE_WHEEL_{}", index + 2)));
  nextButtonTetField->SetText(
      Localization::Loc(index + 1 == STEPS_COUNT ? "#BINGO_FULL_RULES_CLOSE" : "#BINGO_FULL_RULES_NEXT"));
  for (int step = 0; const auto& animator : stepsAnimators) animator->SetFlag("close", step++ != index);
}

void FortuneWheelRules::NextStep() {
  if (stepIndex + 1 == STEPS_COUNT) return Close();
  ShowStep(stepIndex + 1);
}

void FortuneWheelRules::PrevStep() {
  if (stepIndex > 0) ShowStep(stepIndex - 1);
}

void FortuneWheelRules::Close() {
  Object().SetActive(false);
  OnClosed();
}

// --- The help

DESCRIBE(FortuneWheelInfoHelpPanel) {
  BASE(TooltipPanel);
  FIELDS(Pages, Dots);
  OPERATIONS(OnNextClick, OnPrevClick, OnSetPage);
}

void FortuneWheelInfoHelpPanel::Init(const OpenButtons& openButtons) {
  TooltipPanel::Init(openButtons);
  ShowPage(0);
}

void FortuneWheelInfoHelpPanel::OnSetPage(int page) {
  if (page < 0 || page >= std::ssize(Pages)) return Object().Destroy();
  ShowPage(page);
  PlayCitySound(AudioClipType::GenericClick);
}

void FortuneWheelInfoHelpPanel::ShowPage(int page) {
  currentPage = page;
  for (int i = 0; i < std::ssize(Pages); ++i) {
    Pages[i]->SetActive(i == page);
    Dots.at(i)->SetActive(i == page);
  }
}

// --- Awards without a spin

FortuneWheelRewardData::FortuneWheelRewardData(Ostrel::Resources resources, bool needTutorial,
                                               std::string_view headerKey, std::string_view descKey,
                                               Vestra::Callback<Ostrel::Resources> callback)
    : RewardWindowData(FortuneWheelRewardWindow::PATH_PREFAB, std::move(resources),
                       {.Header = Localization::Loc(headerKey),
                        .Desc = Localization::Loc(descKey),
                        .Callback = std::move(callback)}),
      NeedTutorial(needTutorial) {}

DESCRIBE(FortuneWheelRewardWindow) {
  BASE(RewardWindow);
  FIELDS(couponImage, yourAwardText, buttonLoc);
  OPERATIONS(OkButton);
}

void FortuneWheelRewardWindow::Init(const Data& given) {
  needTutorial = given.NeedTutorial;
  RewardWindow::Init(static_cast<const RewardWindowData&>(given));
}

void FortuneWheelRewardWindow::LoadPrefabs() {
  const Resources& awards = data->Resources;
  const bool isCoupon = awards.size() == 1 && awards[0]->ResourceType() == ItemResourceType(kCoupon);
  const bool isOneCoupon = isCoupon && awards[0]->Count() == 1;
  needTutorial &= isCoupon;
  buttonLoc->SetAsLangKey(isCoupon ? "#MOVE_TO" : "#HURRAY_BUTTON");
  SetShown(*portraitImage, isCoupon);
  couponImage->SetActive(isOneCoupon);
  yourAwardText->SetActive(!isOneCoupon);
  if (!isOneCoupon) RewardWindow::LoadPrefabs();
}

void FortuneWheelRewardWindow::OkButton() {
  if (std::exchange(needTutorial, false)) {
    WindowManager->LastWindowClosedObservable().Take(1).Subscribe(
        TutorialController::Instance, [] { TheTutorials().StartShowBuilding(kWheel); });
  }
  Close();
}

}  // namespace Ostrel
