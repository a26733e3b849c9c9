#pragma once

#include "city/feature_windows/quests/quest_panels.h"
#include "city/hud/lists/simple_list.h"
#include "city/tutorials/tutorial_step.h"
#include "city/windows/base_window.h"
#include "platform/ui/layout/recycling_list.h"

namespace Ostrel {

class MainQuestElement;
class QuestItemCellView;
class QuestMiniElement;
struct QuestInfo;

// All of the player's quests: at a glance, or one of them in full below a strip of the others.
class QuestsWindow final : public BaseWindow, public platform::IListSource {
 public:
  static void Describe(platform::Description<QuestsWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/QuestsWindow/QuestsWindow";

  class Step;
  enum class MainButton { Use, Help, HelpAgain };  // of the main quest: the id of a plain window step

  // Neither does anything during a tutorial that does not lead here.
  static void OpenWindow();
  static void OpenWindow(int id);
  // The first of them that the player can work on; raises when there is none.
  static void ShowAnyActiveQuest(const std::vector<int>& questIds, bool closeCurrent);
  static bool HasProductionTutorial();  // the main quest's first task is still to be done

  void Init() override;
  void Init(int id);
  void ShowOverview();
  void ShowDetails(int id);

  static QuestPanelType GetQuestPanelType(int id);
  platform::Ref<BaseQuestPanel> GetQuestPanel(QuestPanelType type) const;

  std::optional<TrackData> GetTrackData() const override;
  void SetTutorial(WindowedTutorialStep& step, int id, TutorialStepInfo) override;

 private:
  void OnClose() override;
  int GetNumberOfCells(platform::RecyclingList&) override { return static_cast<int>(_quests.size()); }
  float GetCellViewSize(platform::RecyclingList& list, int row) override;
  platform::ListCell& GetCellView(platform::RecyclingList& list, int row) override;

  void InitData();
  void UpdateMiniLayoutAndQuest();
  void UpdateOverview();
  void UpdateStrip();
  void UpdatePanel();
  void EnableMiniPanel(bool on);
  void OnNewQuest(int id);
  void MarkGlancedAsViewed();

  platform::Ref<platform::SceneObject> overview, QuestMiniPanel, QuestMiniLayout, _questEmptyPanel,
      moreToCome;
  platform::Ref<MainQuestElement> _mainQuestElement;
  platform::Ref<platform::RecyclingList> _scroller;
  platform::Ref<platform::RectTransform> _scrollerRect;
  platform::Ref<QuestItemCellView> _cellView;
  std::vector<platform::Ref<BaseQuestPanel>> questPanels;

  std::vector<platform::Ptr<QuestInfo>> _quests;  // those of the list below the main one
  std::optional<SimpleList<QuestMiniElement>> questMiniElements;
  std::vector<int> glanced_;  // that the overview has shown
};

// Leads to one quest, and is over when the window closes.
class QuestsWindow::Step final : public WindowedTutorialStep {
 public:
  enum class Request { ClickHelp, ShowQuest, Use };
  Step(int id, Request request, bool lockVisual = false, const TutorialStepOptions& options = {})
      : WindowedTutorialStep(PREFAB_PATH, options, id, TutorialStepInfo::none, lockVisual),
        questId_(id),
        request(request) {}

 private:
  void OnStartWindowStep() override;
  void OnStepInterruptedByWindowClose() override { Finish(); }

  const int questId_;
  const Request request;
};

}  // namespace Ostrel
