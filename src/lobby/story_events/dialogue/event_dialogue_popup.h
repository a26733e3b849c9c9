/*
 * Shows a story like a chat: the popup is the list's source and holds the rows, and one cell class
 * draws each kind of row. Control runs both ways, as the popup calls SetView when the list asks
 * for a cell, and the cell calls back with TryPassToNext, ReloadData or Hide. Both go by the story
 * controller's place, and a row is current while its Index equals that place. Other stories extend
 * the popup through Construct and _completeDelay.
 */
#pragma once

#include "lobby/events/points/point_badges.h"
#include "lobby/story_events/dialogue/dialogue_cell_parts.h"
#include "platform/ui/layout/recycling_list.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

class EnhancedScrollbar;
class EventDialoguePopup;
class LocalEventController;
class TextWriter;

// One row of a story. The newest types its line and lets the story go on, or waits as a choice or a quest.
class EventDialogueItemView final : public platform::Extends<platform::ListCell, ICanEarnEventPoint> {
 public:
  static void Describe(platform::Description<EventDialogueItemView>);

  void SetView(EventDialoguePopup& popup, const StoryRow& row);
  void OnSelectButtonClicked(const StoryRow& option);
  // True if the quest was handed in; the cell then turns into a plain line by itself, over several
  // frames.
  bool TryCompleteQuest();

  int GetPoint() override;
  void SetText(int point) override;

 private:
  // Worked out anew at each Fill from the story's state, not kept in the cell.
  INNER_ENUM(DialogueQuestType, Default, Selector, Quest);

  void OnWake() override;
  bool IsCurrent() const { return _data->Index == story_->Place(); }
  void Fill(bool forceWriting);
  void ShowSpeaker();
  void ShowLine(bool forceWriting);
  void ShowChoice();
  void ShowQuest();
  void ShowCustom();
  void Type(const platform::Ref<platform::Text>& label, const std::string& term, Callback<> onTyped);
  void PlayVoice() const;
  void PassInNextFrame();

  platform::Task<> StartGetRewardFX();
  platform::Task<> StartSelectFX(int index);
  platform::Task<> TurnIntoLine(platform::Ref<platform::SceneObject> face, float swell);

  // An original needn't have all these parts: without _textDialogue, for instance, a current row
  // passes on in the next frame.
  platform::Ref<ImageProfileEventView> _imgProfile;
  platform::Ref<EventQuestRewardItemView> _eventQuestReward;
  platform::Ref<platform::Text> _textDialogue, _textQuestDialogue, _textSelectorDialogue;
  platform::Ref<platform::SceneObject> _goDefault, _goQuest, _goSelector, _goProfile, _goQuestItems;
  SceneObjects _goBubbleArrowList, _goCustomList;
  std::vector<platform::Ref<EventDialogueQuestInfoItemView>> _questInfos, _questCompleteInfos;
  std::vector<platform::Ref<EventDialogueSelectInfoItemView>> _questSelectInfos;
  platform::Ref<platform::Button> _btnComplete, _btnCantComplete;
  platform::Ref<Vestra::CanEarnEventPointsObjView> CanEarnEventPointsObjView;
  float delaySec = 1;  // between a line and the next

  platform::Need<LocalEventDialogueController> story_;
  StoryRow _data;
  platform::Ref<EventDialoguePopup> _uiViewEventDialogue;
  platform::Ptr<TextWriter> _textWriter;
  // Kept apart because Fill drops the timer, while the effect that may have called it has to run
  // on.
  platform::Ptr<platform::Tie> _delayTimer, effect_;
  bool IsFXProgressing = false;
};

// The story so far, like a chat. While it is open the story goes on; at its end it leads to the event's
// prize.
class EventDialoguePopup : public platform::Extends<BasePopup, platform::IListSource> {
 public:
  static void Describe(platform::Description<EventDialoguePopup>);

  void ReloadData();
  void TryPassToNext();
  // For the customer beside the board: once the quest stands in the list, it is handed in there.
  platform::Task<> CompleteWhenShown(StoryRow quest);

  int GetNumberOfCells(platform::RecyclingList&) override { return static_cast<int>(_currentDatas.size()); }
  float GetCellViewSize(platform::RecyclingList& list, int row) override;
  platform::ListCell& GetCellView(platform::RecyclingList& list, int row) override;

 protected:
  void Construct() override;
  void OnStartShow() override;
  void OnStartHide() override;

  float _completeDelay = 2;

 private:
  // The original to copy for a row and the start of the copy's name; the index follows, as in
  // Separator_4.
  struct Look {
    platform::Ref<EventDialogueItemView> original;
    std::string_view name;
  };
  Look LookOf(const GDELocalEventDialogueQuestData& row) const;
  platform::Task<> Reload();
  platform::Task<> EndStory();
  platform::Task<> WaitUntilReload();
  platform::Ref<EventDialogueItemView> GetLastDialogueItem() const;

  platform::Ref<EventDialogueItemView> _uiItemLeft, _uiItemRight, _uiItemSeparator, _uiItemDescriptSeparator,
      _uiItemCustom;
  platform::Ref<platform::RecyclingList> _scroller;
  platform::Ref<EnhancedScrollbar> _enhancedScrollbar;

  platform::Need<LocalEventDialogueController> story_;
  platform::Need<LocalEventController> events_;
  // The rows of the last reload. The list's indices refer to them, so they are replaced only
  // together with the scroller's ReloadData.
  StoryRows _currentDatas;
  // _isReloading bars a second Reload; _reloadComplete turns true with the first cell served.
  bool _reloadComplete = false, _isReloading = false;
};

// Differs from its base by an info button and a shorter pause at the end.
class CityManDialoguePopup final : public EventDialoguePopup {
 public:
  static void Describe(platform::Description<CityManDialoguePopup>);

 private:
  void Construct() override;

  platform::Ref<platform::Button> _btnInfo;
};

}  // namespace Vestra
