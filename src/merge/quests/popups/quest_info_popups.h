#pragma once

#include "merge/board_views/widgets/item_widgets.h"
#include "merge/quests/quest_progress.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

void ShowQuestInfo(platform::Ptr<IQuestProgress> quest);

// Hands in an order of any kind. A story event that can't begin now says why.
bool HandIn(const IQuestProgress& quest, bool isAD, std::vector<TakenItem>* taken = nullptr);

// Of its row in either table.
struct QuestFacts {
  explicit QuestFacts(const IQuestProgress& quest);
  std::string title, description;
  std::vector<ItemType> rewards;
  int coins = 0;
  bool isDouble = false;  // a film doubles the coins
};

// One thing that an order asks for, and how much of it is there.
class QuestNeedView final : public platform::Component {
 public:
  static void Describe(platform::Description<QuestNeedView>);

  void SetData(const QuestItem& item, Callback<> onClick = {});  // without one, a press explains the item

 private:
  void OnWake() override;

  std::vector<platform::Ref<ItemBase>> _items;
  platform::Ref<platform::Text> _textCount;
  std::vector<platform::Ref<platform::SceneObject>> _goComplete;
  platform::Ref<platform::Button> _buttonInfo;

  QuestItem _item;
  Callback<> onClick_;
};

// TODO(story_events): the markers, hints and buttons of their orders
// TODO(lobby_events): the points that an order earns
class QuestInfoItemPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<QuestInfoItemPopup>);

  void ShowQuest(platform::Ptr<IQuestProgress> quest);

 private:
  void Construct() override;
  void OnClickComplete();
  void OnClickNotComplete();

  std::vector<platform::Ref<QuestNeedView>> _items;
  std::vector<platform::Ref<ItemRewardView>> _rewards;
  platform::Ref<platform::Text> _textTitle, _textDesc;
  platform::Ref<platform::Button> _buttonComplete, _buttonNotComplete;
  platform::Ref<platform::SceneObject> HandIcon;

  platform::Ptr<IQuestProgress> _quest;
};

class QuestInfoLevelPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<QuestInfoLevelPopup>);

  void ShowQuest(platform::Ptr<IQuestProgress> quest);

 private:
  void Construct() override;

  platform::Ref<platform::Text> _textLevel;
  platform::Ref<platform::Button> _buttonComplete, _buttonNotComplete;

  platform::Ptr<IQuestProgress> _quest;
};

}  // namespace Vestra
