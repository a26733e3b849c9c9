/*
 * Declares the window over a SeaOrderBoardController, with its list of orders, its counters and
 * its map marks, and a tutorial that can lead through it. The controller comes in through Init and
 * is kept in logic. JumpMarks and the handling of the tutorial's find button are tasks, so they
 * can go on over several frames.
 */
#pragma once

#include "city/quests/sea_order_board/sea_order_board_controller.h"
#include "city/windows/base_window.h"

namespace platform {
class Text;
}

namespace Ostrel {

class LocalizationComponent;
class ResourceCounter;
class SeaOrderMapMark;

// The captain, his orders, and the slots that later levels will bring.
class SeaOrderBoardWindow final : public BaseWindow,
                                  public IWindowFromData<platform::Ptr<SeaOrderBoardController>> {
 public:
  static void Describe(platform::Description<SeaOrderBoardWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/SeaOrderBoard/SeaOrderboardWindow";
  // Static, so one value is shared by every window of this class and is there before the first one
  // is made. It is empty until something sets it.
  static inline std::optional<ResourceType> TutorialResourceType;  // what the tutorial's order needs
  static void Create();

  using BaseWindow::Init;
  // Without the using line above, this declaration would hide the Init inherited from BaseWindow.
  void Init(const platform::Ptr<SeaOrderBoardController>& controller) override;

  void SetTutorial(WindowedTutorialStep& step, int id, TutorialStepInfo alternative) override;
  void UnSetTutorial(WindowedTutorialStep& step, int id, TutorialStepInfo alternative) override;
  bool FirstItemIsActive() const;

 private:
  void UpdateCaptain();
  void SetList();
  void SetCounters();
  void SetMarks();
  void SelectMark(int slot);
  platform::Task<> JumpMarks();

  platform::Ref<platform::Button> FirstNeedButton() const;  // empty while the first slot has no order
  void ShowGuidance(WindowedTutorialStep& step);
  void ShowGuidancePage(int page);
  void LeadToFirstNeed(WindowedTutorialStep& step);
  platform::Task<> ClickSeaOrderBoardFindTutorial(platform::Ref<WindowedTutorialStep> step);

  platform::Ref<platform::SceneObject> seaOrderItemsLayout, countersLayout,
      mapMarksLayout;  // each with one to be copied
  std::vector<platform::Ref<SeaOrderMapMark>> mapMarks;
  platform::Ref<SeaOrderMapMark> selectedMapMark;
  platform::Ref<LocalizationComponent> captainSpeech, _tutorialDescText;
  platform::Ref<platform::SceneObject> _tutorialPanel, _tutorialFirstItem;
  platform::Ref<platform::Button> _tutorialBackButton, _tutorialNextButton, _tutorialCloseButton,
      _tutorialOverlayButton;
  platform::Ptr<SeaOrderBoardController> logic;
};

}  // namespace Ostrel
