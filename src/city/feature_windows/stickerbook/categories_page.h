/*
 * Declares the album page with the stage progress, and the tutorial step that plays on it. The
 * score on view is kept apart from the one in the stickerbook controller, so that the page can
 * count from the old to the new.
 */
#pragma once

#include "city/feature_windows/stickerbook/stickerbook_window.h"
#include "platform/loop/task.h"

namespace platform {
class Slider;
class Template;
class Text;
}  // namespace platform

namespace Ostrel {

class CategoryButton;
class StageAwardButton;

// The first page of the album: how far the next stage award is, and the ways into the collections.
class CategoriesPage final : public StickerbookPage {
 public:
  static void Describe(platform::Description<CategoriesPage>);
  enum class TutorialStepType { AnyClick, ShowAward };
  class TutorialStep;

  StickerbookPageType Type() const override { return StickerbookPageType::Categories; }
  // Catches up with a score that changed before the page was open.
  void OnOpenComplete() override { UpdateStageView(); }
  void OnWindowClose() override;

  void collentclick(int index) { window->OpenCollectionTest(index); }
  void SetScoreValue(int value);
  void UpdateStageAwardButton();

 private:
  static constexpr float STAGE_PROGRESS_ANIM_DURATION = 1, CATEGORIES_MAX_SCALE = 1.2f;

  void OnInit() override;
  void OnPageOpen(int pageId) override;
  void UpdateStageView();
  platform::Task<> UpdateStageViewRoutine();
  void ShowScore(float score);
  void OnGetAward();
  void OnClickCollectionScore();

  platform::Ref<platform::SceneObject> categoriesLayout, scoreTooltipLayout;
  platform::Ref<StageAwardButton> stageAwardButton;
  platform::Ref<platform::Slider> stageProgressSlider;
  platform::Ref<platform::Text> stageProgressTextField;
  platform::Ref<platform::Animator> tutorAnimator;
  platform::Ref<platform::Button> collectionScoreButton;
  platform::Ptr<platform::Template> scoreTooltipPrefab;
  std::vector<platform::Ref<CategoryButton>> buttons;
  // SetScoreValue shows exactly one of these two groups, depending on whether all stages are won.
  std::vector<platform::Ref<platform::SceneObject>> showOnNextGift, showOnAllGifts;

  // The last settled score, not the number passing by during a count.
  int currentCollectionScore = 0;
  // The running count, stopped before another starts so that two never write to the slider
  // together.
  platform::Ptr<platform::Job> counting_;
};

class CategoriesPage::TutorialStep final : public StickerbookPageStep {
 public:
  // The type decides whether the step also starts the animator; both types finish on any click.
  explicit TutorialStep(TutorialStepType type)
      : StickerbookPageStep(StickerbookWindow::PREFAB_PATH_MAIN), type(type) {}

 private:
  void OnStartWindowStep() override;
  void OnEndStep() override;

  const TutorialStepType type;
};

}  // namespace Ostrel
