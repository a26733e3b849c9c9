/*
 * Shows the collection score against the target of the current stage, and counts it up when it
 * changes. OnInit shows the score at once; later changes go through UpdateStageView, which starts
 * a routine that ends in SetScoreValue and a refresh of the award button. currentCollectionScore
 * holds the last settled score and is the start of the next count. The tutorial step at the end
 * only switches an animator flag on this page and waits for a click.
 */
#include "city/feature_windows/stickerbook/categories_page.h"

#include "city/config/languages/localization.h"
#include "city/feature_windows/stickerbook/collection_tabs.h"
#include "city/feature_windows/stickerbook/stickerbook_awards.h"
#include "city/hud/widgets/info_panels.h"
#include "city/profile/features/stickerbook_controller.h"
#include "city/windows/window_manager.h"
#include "platform/loop/frame.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(CategoriesPage) {
  BASE(StickerbookPage);
  FIELDS(categoriesLayout, stageAwardButton, stageProgressSlider, stageProgressTextField, tutorAnimator,
         collectionScoreButton, scoreTooltipPrefab, scoreTooltipLayout, buttons, showOnNextGift,
         showOnAllGifts);
  OPERATIONS(collentclick);
}

void CategoriesPage::OnInit() {
  SetScoreValue(TheStickerbook().CollectionScore());
  stageAwardButton->Init();
  stageAwardButton->OnGetAward.Add(this, &CategoriesPage::OnGetAward);
  // Read once per OnInit: the layout is 1.2 times as large until a sticker has been achieved.
  categoriesLayout->SetLocalScale(Vector3::One *
                                  (TheStickerbook().IsAnyStickersAchieved() ? 1 : CATEGORIES_MAX_SCALE));
  collectionScoreButton->OnClick.Add(this, &CategoriesPage::OnClickCollectionScore);
  TheStickerbook().OnCollectionScoreChanged.Add(this, &CategoriesPage::UpdateStageView);
}

void CategoriesPage::OnWindowClose() {
  TheStickerbook().OnCollectionScoreChanged.Remove(this, &CategoriesPage::UpdateStageView);
}

void CategoriesPage::OnPageOpen(int) {
  for (const auto& button : buttons) button->UpdateView();
}

void CategoriesPage::SetScoreValue(int value) {
  currentCollectionScore = value;
  ShowScore(static_cast<float>(value));
  const bool hasAllGifts = TheStickerbook().HasWonAllStages();
  for (const auto& part : showOnNextGift) part->SetActive(!hasAllGifts);
  for (const auto& part : showOnAllGifts) part->SetActive(hasAllGifts);
}

void CategoriesPage::ShowScore(float score) {
  // Without a stage, or with a target of 0, the slider is full and nothing is divided by zero. A
  // score of 30 with a target of 120 gives 0.25 and "30/120".
  const int target = TheStickerbook().CurrentStage ? TheStickerbook().CurrentStage->TargetScore : 0;
  stageProgressSlider->SetValue(target > 0 ? Clamp01(score / static_cast<float>(target)) : 1);
  stageProgressTextField->SetText(Format("{}/{}", static_cast<int>(score), target));
}

void CategoriesPage::UpdateStageAwardButton() { stageAwardButton->UpdateView(); }

void CategoriesPage::UpdateStageView() {
  // A change that comes while the page is not open is skipped here; OnOpenComplete calls this
  // again and the routine then reads the newest score.
  if (!IsOpened) return;
  if (counting_) counting_->Stop();
  if (IsActive()) counting_ = UpdateStageViewRoutine().WhileActive(this);
}

Task<> CategoriesPage::UpdateStageViewRoutine() {
  const int start = currentCollectionScore, target = TheStickerbook().CollectionScore();
  // Going from 10 to 30, half of the duration shows 20. With equal scores the loop is skipped, but
  // the lines after it still refresh the view.
  for (float elapsed = 0; start != target && elapsed < STAGE_PROGRESS_ANIM_DURATION; elapsed += FrameStep()) {
    ShowScore(
        Lerp(static_cast<float>(start), static_cast<float>(target), elapsed / STAGE_PROGRESS_ANIM_DURATION));
    co_await NextFrame();
  }
  // The loop stops short of the target, so the exact value is set here, and only now does
  // currentCollectionScore change.
  SetScoreValue(target);
  UpdateStageAwardButton();
}

void CategoriesPage::OnGetAward() {
  TheWindows().OpenWindowOnTop(StickerbookAwardWindow::Data(StickerbookAwardType::Stage,
                                                            {window, [book = window] { book->Close(); }}));
}

void CategoriesPage::OnClickCollectionScore() {
  Instantiate(*scoreTooltipPrefab, &*scoreTooltipLayout)
      .Find<MessageTooltip>()
      ->Init(Localization::GetResourceTag(AwardType::collection_score), {collectionScoreButton->Object()});
}

// --- For tutorials

void CategoriesPage::TutorialStep::OnStartWindowStep() {
  if (type == TutorialStepType::ShowAward) {
    Book().BackMain();
    PageOf<CategoriesPage>(StickerbookPageType::Categories).tutorAnimator->SetFlag("IsPlaying", true);
  }
  WaitAnyClickToFinish();
}

void CategoriesPage::TutorialStep::OnEndStep() {
  // A step may end when its window is gone, and then there is no page whose flag could be cleared.
  if (window && type == TutorialStepType::ShowAward)
    PageOf<CategoriesPage>(StickerbookPageType::Categories).tutorAnimator->SetFlag("IsPlaying", false);
  WindowedTutorialStep::OnEndStep();
}

}  // namespace Ostrel
