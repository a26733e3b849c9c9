#pragma once

#include "merge/board_views/widgets/rows.h"
#include "merge/quests/popups/quest_info_popups.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"

namespace Vestra {

class CustomQuestController;
class MergeBoardController;
class QuestController;

// One order of the list. Its button leads to the lobby, and there to the order's own popup.
class QuestGroupItemCellItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<QuestGroupItemCellItemView>);

  void SetData(platform::Ptr<IQuestProgress> data, std::string_view areaKey, bool isFirst);

 private:
  void OnWake() override;

  platform::Ref<platform::Text> _areaName, _dec, _level;
  std::vector<platform::Ref<QuestNeedView>> _listItem;
  platform::Ref<platform::Button> _buttonView, _buttonFind;
  platform::Ref<platform::SceneObject> _goLocked;

  platform::Ptr<IQuestProgress> _data;
};

// TODO(story_events): the strip of the events above it
// All open orders, area by area.
class QuestPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<QuestPopup>);

 private:
  void OnStartShow() override;

  platform::Ref<QuestGroupItemCellItemView> _cell;

  platform::Need<QuestController> _questManager;
  platform::Need<platform::Container> container_;
  Copies<QuestGroupItemCellItemView> cells_;
};

class QuestButton final : public platform::Component {
 public:
  static void Describe(platform::Description<QuestButton>);

 private:
  void OnWake() override;

  platform::Need<MergeBoardController> boards_;
};

// How many orders can be handed in.
class QuestNoticeCompleteCountView final : public platform::Component {
 public:
  static void Describe(platform::Description<QuestNoticeCompleteCountView>);

 private:
  void OnWake() override;

  platform::Ref<platform::Text> _textCount;
  platform::Need<QuestController> quests_;
  platform::Need<CustomQuestController> customQuests_;
};

}  // namespace Vestra
