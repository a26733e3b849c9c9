/*
 * Plays the scenes that introduce a holiday event and celebrate its stages. The base window
 * decides once, from the promotion's status, between intro and stage; the subclasses then move on
 * by taps and by calls from their animation clips, which arrive through the small helper
 * components at the end. An intro finishes by going on to the event's window, a stage by bringing
 * up the award. The bubbles and scenes are scaled to the height of their parent.
 */
#include "city/quests/events/holiday_scenes.h"

#include "city/config/languages/localization_component.h"
#include "city/hud/icons/icons_manager.h"
#include "city/promotions/promotion.h"
#include "city/quests/events/stage_awards.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "platform/motion/animator.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/rect_transform.h"

namespace Ostrel {

using namespace platform;

namespace {

void ShowLooping(Animator& figure, std::string_view animation) {
  SetShown(figure, true);
  figure.Play(animation, true);
}

}  // namespace

DESCRIBE(HolidayScene) { BASE(BaseWindow); }

void HolidayScene::Init(const Ptr<Promotion>& told) {
  promotion = told;
  // Kept for the life of the window, so the scene still ends as an intro if the status changes
  // while it is open.
  isIntro_ = promotion->Status() == PromotionStatus::showed;
  IsIntro() ? ShowIntro() : ShowStage(promotion->Stage);
}

void HolidayScene::GoOnToEvent() {
  Close();
  if (!promotion->HasEnded()) promotion->ShowWindow();  // it may end while he reads
}

// --- The machine

DESCRIBE(HalloweenWindow) {
  BASE(HolidayScene);
  FIELDS(gift, bubble, lamps, machine, Skeleton, description, glow, tapToContinue);
  OPERATIONS(ClickHandler, ShowFail);
}

// The pictures are numbered from 1, so stage 0 loads zuv_icons_gift1.
void HalloweenWindow::ShowGift() {
  IconsManager::SetWaitAssetToImage(
      *gift, Format("Sprite/Windows/{}/zuv_icons_gift{}", promotion->PrefabsPrefix, promotion->Stage + 1));
}

void HalloweenWindow::ShowIntro() {
  glow->SetActive(false);
  SetShown(*machine, false);
  description->SetAsLangKey("#MOBILE_MAD_EXPERIMENT_TUTORIAL_1");
  bubble->SetActive(true);
  ShowLooping(*Skeleton, "idle");
  ShowGift();
}

void HalloweenWindow::ShowIntro2() {
  machineState_ = HalloweenMachineState::Intro2;
  glow->SetActive(true);
  SetShown(*machine, true);
  description->SetAsLangKey("#MOBILE_MAD_EXPERIMENT_TUTORIAL_2");
  bubble->Find<Animator>()->SetTrigger("Open");
  ShowFail();
}

void HalloweenWindow::ShowFail() {
  ShowLooping(*Skeleton, "sad");
  machine->Play("fail");
}

// The first tap of the intro brings the second text, the next one leads to the event. In the
// GiftMachine state taps do nothing, since OnGift brings the award.
void HalloweenWindow::ClickHandler() {
  if (machineState_ == HalloweenMachineState::Intro) return ShowIntro2();
  if (machineState_ == HalloweenMachineState::Intro2) GoOnToEvent();
}

void HalloweenWindow::ShowStage(int stage) {
  machineState_ = HalloweenMachineState::GiftMachine;
  tapToContinue->SetActive(false);
  bubble->SetActive(false);
  ShowGift();
  if (stage >= std::ssize(lamps)) return;
  // Lamps of earlier stages are lit at once and the new one blinks: for stage 2, lamps 0 and 1 go
  // on here and SuccessAnim gets lamp 2.
  for (int won = 0; won < stage; ++won) lamps[won]->SetActive(true);
  SuccessAnim(stage).OwnedBy(this);
}

Task<> HalloweenWindow::SuccessAnim(int index) {
  ShowLooping(*Skeleton, "happy");
  machine->Play("success");
  co_await Seconds(0.5f);
  // The first change comes a second after the start, the others half a second apart: on at 1.0,
  // off at 1.5 and on for good at 2.0.
  for (const bool isLit : {true, false, true}) {
    co_await Seconds(0.5f);
    lamps[index]->SetActive(isLit);
  }
}

void HalloweenWindow::OnGift() {
  // The flag lets only the first call create the award, even if the clip reports the gift again.
  if (!std::exchange(hasDelivered_, true))
    RandomQuestAwardBehaviour::CreateBeside(*this, PATH_PREFAB_AWARD, *promotion);
}

// --- The feast

DESCRIBE(ThanksgivingWindow) {
  BASE(HolidayScene);
  FIELDS(characterLeftImage, characterRightImage, tableImage, characterLeftText, characterRightText, scene);
  OPERATIONS(OnClick);
}

// Shows one picture of each list and hides the others. An index that matches none, such as -1,
// hides the whole list.
void ThanksgivingWindow::ShowPictures(int left, int right, int table) const {
  for (const auto& [pictures, shown] :
       {std::pair(&characterLeftImage, left), {&characterRightImage, right}, {&tableImage, table}}) {
    for (int index = 0; const auto& picture : *pictures) picture->SetActive(index++ == shown);
  }
}

void ThanksgivingWindow::ShowIntro() {
  ShowPictures(promotion->Stage, -1, promotion->Stage);
  characterLeftText->SetAsLangKey("#MOBILE_HARVEST_FEAST_SCENE_1");
  scene->SetTrigger("start");
}

void ThanksgivingWindow::ShowStage(int stage) {
  // The left side is one picture ahead of the right: stage 1 shows left 2, right 1 and table 1,
  // with the text of reward 2.
  ShowPictures(stage + 1, stage, stage);
  characterRightText->SetAsLangKey(Format("#MOBILE_HARVEST_FEAST_REWARD_{}", stage + 1));
  scene->SetTrigger("guest");
}

// Taps count only when the current clip has played out and no transition runs, so clickNumber
// holds accepted taps. In the intro the first swaps text and table and the second starts the
// closing; in a stage the first already does. The window itself goes on from CloseWindow, which
// the animator's helper calls.
void ThanksgivingWindow::OnClick() {
  if (scene->NormalizedTime() < 1 || scene->IsInTransition()) return;
  ++clickNumber;
  if (!IsIntro()) return scene->SetTrigger("guestClose");
  if (clickNumber > 1) return scene->SetTrigger("tableClose");
  ShowPictures(0, -1, 0);
  characterLeftText->SetAsLangKey("#MOBILE_HARVEST_FEAST_SCENE_2");
  scene->SetTrigger("table");
}

void ThanksgivingWindow::CloseWindow() {
  if (IsIntro()) return GoOnToEvent();
  RandomQuestAwardBehaviour::CreateBeside(*this, PATH_PREFAB_AWARD, *promotion);
}

// --- Fitting a scene

DESCRIBE(BubleFitter) {
  BASE(Component);
  FIELDS(scale, parent, scaledParent, ipad, iphoneX);
}

// Interpolates the percentage by the parent's height: with the default fields 1125 gives 90, 1536
// gives 100, and 1330.5, halfway, gives 95 and so a share of 0.95. Dividing by the scale of
// scaledParent cancels it out: at 0.5 the local scale becomes 1.9 times the configured one. The
// two reference heights must differ and that scale must not be zero.
void BubleFitter::MyUpdate() {
  const float share =
      LerpFree(iphoneX.y, ipad.y, (parent->Height() - iphoneX.x) / (ipad.x - iphoneX.x)) / 100;
  const Vector3 around = scaledParent->LocalScale();
  Object().SetLocalScale({scale.x * share / around.x, scale.y * share / around.y, 1});
}

DESCRIBE(ScaleFitter) {
  BASE(Component);
  FIELDS(scale, parent, referenceHeight);
}

void ScaleFitter::OnLateUpdate() {
  // At half the reference height, 960 of 1920, the scene gets half its configured scale. The scale
  // is written only when it differs, so an unchanged height costs no update.
  const Vector2 fitted = scale * (parent->Height() / referenceHeight);
  if (fitted != Object().LocalScale().XY()) Object().SetLocalScale({fitted.x, fitted.y, 1});
}

// --- The fir

DESCRIBE(NewYearCutSceneWindow) {
  BASE(HolidayScene);
  FIELDS(snow, derarozSad, derarozFinal, boxes, goodFirTree, badFirTree, bubbleDerarozSad, bubbleDerarozFinal,
         bubbleDerarozBoxes, button, firAnimator);
}

// Every part of the scene starts from here, with figures and bubbles hidden, so each caller shows
// only its own. The button stays dead until ShowBubble enables it.
void NewYearCutSceneWindow::Reset() {
  for (const auto& figure : {derarozSad, derarozFinal, boxes}) SetShown(*figure, false);
  for (const auto& bubble : {bubbleDerarozSad, bubbleDerarozFinal, bubbleDerarozBoxes})
    SetShown(*bubble, false);
  ShowLooping(*snow, "snow");
  badFirTree->SetActive(IsIntro());
  goodFirTree->SetActive(!IsIntro());
  button->SetInteractable(false);
  // The intro resets twice, and without this the second round would add OnClick again and one tap
  // would run it twice.
  button->OnClick.Clear();
  button->OnClick.Add(this, &NewYearCutSceneWindow::OnClick);
}

void NewYearCutSceneWindow::ShowIntro() {
  Reset();
  ShowLooping(*boxes, "box");
  ShowBubble("#MOBILE_CHRISTMAS_DECOR_SCENE_1", bubbleDerarozBoxes).OwnedBy(this);
}

void NewYearCutSceneWindow::ShowSadNeighbour() {
  Reset();
  ShowLooping(*derarozSad, "sadRazediri");
  ShowBubble("#MOBILE_CHRISTMAS_DECOR_SCENE_2", bubbleDerarozSad).OwnedBy(this);
}

void NewYearCutSceneWindow::ShowStage(int stage) {
  // Each pair holds the trigger of the fir and the animation of the boxes: stage 1 plays Balls
  // with purple. Every stage below finalStage needs an entry.
  static constexpr std::pair<const char*, const char*> decorations[] = {
      {"Bells", "blue"}, {"Balls", "purple"}, {"Candles", "green"}};
  Reset();
  if (stage < NewYearAwardAnimationHelper::finalStage) {
    ShowLooping(*boxes, decorations[stage].second);
    SetFirstFrame(decorations[stage].first).OwnedBy(this);
  } else if (stage == NewYearAwardAnimationHelper::finalStage) {
    ShowLooping(*derarozFinal, "final");
    ShowBubble("#MOBILE_CHRISTMAS_DECOR_FINAL_SCENE_1", bubbleDerarozFinal).OwnedBy(this);
    SetFirstFrame("Star").OwnedBy(this);
  }
}

// The star waits for a tap.
Task<> NewYearCutSceneWindow::SetFirstFrame(std::string trigger) {
  // Lets the trigger take effect for one frame and then freezes the fir on the start of its clip.
  // A decoration goes on after a second; the star stays frozen until OnClick restores the speed.
  firAnimator->SetTrigger(trigger);
  co_await EndOfFrame();
  firAnimator->SetSpeed(0);
  if (promotion->Stage == NewYearAwardAnimationHelper::finalStage) co_return;
  co_await Seconds(1);
  firAnimator->SetSpeed(1);
}

// The text of a decoration comes only now, and its bubble enables the button, so the award cannot
// be tapped open before the clip ends.
void NewYearCutSceneWindow::OnAnimationEnd() {
  if (promotion->Stage < NewYearAwardAnimationHelper::finalStage) {
    ShowBubble(Format("#MOBILE_CHRISTMAS_DECOR_REWARD_{}", promotion->Stage + 1), bubbleDerarozBoxes)
        .OwnedBy(this);
  } else {
    ShowBubble("#MOBILE_CHRISTMAS_DECOR_FINAL_SCENE_2", bubbleDerarozFinal).OwnedBy(this);
  }
}

// The key is taken by value because the coroutine can outlive the caller's temporary string. The
// text is set while the bubble may still be hidden, hence the search among inactive objects.
Task<> NewYearCutSceneWindow::ShowBubble(std::string key, Ref<BubleFitter> bubble) {
  bubble->Object().FindBelow<LocalizationComponent>(Inactive::Include)->SetAsLangKey(key);
  if (IsIntro()) co_await Seconds(1);
  SetShown(*bubble, true);
  // Has to run before the scale is read back, as that value is the tween's target: a fitted 1.2
  // starts at 1.14 and springs back to 1.2.
  bubble->MyUpdate();
  const Vector3 fitted = bubble->Object().LocalScale();
  bubble->Object().SetLocalScale(fitted * 0.95f);
  button->SetInteractable(true);
  ScaleTo(bubble->Object(), fitted, 0.8f).Eased(Ease::OutElastic).OwnedBy(*this);
}

// In the intro the first tap shows the sad neighbour and the second leads to the event. In the
// final stage the first tap sets the star going and a later one opens the award; in earlier stages
// the first tap opens it.
void NewYearCutSceneWindow::OnClick() {
  const bool isFirst = std::exchange(firstTap, false);
  if (IsIntro()) return isFirst ? ShowSadNeighbour() : GoOnToEvent();
  if (isFirst && promotion->Stage >= NewYearAwardAnimationHelper::finalStage) {
    SetShown(*bubbleDerarozFinal, false);
    return firAnimator->SetSpeed(1);
  }
  Close();
  WindowManager->OpenWindowOnTop(PATH_PREFAB_AWARD, promotion);
}

DESCRIBE(HalloweenAnimationListener) {
  BASE(Component);
  // The clips reach the method by this name, so its spelling must match theirs.
  OPERATIONS(OnGiftRecieved);
}

DESCRIBE(ThanksgivingWindowAnimatorHelper) {
  BASE(Component);
  OPERATIONS(OnClose);
}

DESCRIBE(NewYearFirAnimationHelper) {
  BASE(Component);
  OPERATIONS(OnAnimationEnd);
}

}  // namespace Ostrel
