#pragma once

#include "lobby/events/points/point_badges.h"
#include "merge/board_views/widgets/item_widgets.h"
#include "merge/quests/quest_progress.h"

// What the list of orders, their cards and their popups share.
namespace Vestra {

class GDELocalEventData;

// Of its row in either table. All is empty without one.
struct QuestFacts {
  explicit QuestFacts(const IQuestProgress& quest);
  std::string title, description;
  std::vector<ItemType> rewards;
  int coins = 0;
  bool isDouble = false;  // a film doubles the coins
  int eventPoints = 0;
  platform::Ref<GDELocalEventData> opens;

  int PointsEarnedNow() const;  // none unless an event of the lobby counts orders
};

// Each tells the player when it is so.
bool RefuseWhileEventRuns(const IQuestProgress& quest);
bool RefuseEventOpening(const IQuestProgress& quest);  // that, or the event rests

// Hands in an order of any kind. Its event points fly from that place.
bool HandIn(const IQuestProgress& quest, const platform::Vector3& place, bool isAD = false,
            std::vector<TakenItem>* taken = nullptr);

// Leads to the lobby, and does there what the player came for. Meanwhile nothing else opens by itself.
void LeadToLobby(Callback<> onArrival);

class QuestTitleText final : public platform::Component {
 public:
  static void Describe(platform::Description<QuestTitleText>);
  void SetQuest(const IQuestProgress& quest);
};

class QuestDescText final : public platform::Component {
 public:
  static void Describe(platform::Description<QuestDescText>);
  void SetQuest(const IQuestProgress& quest);
  void SetQuest(const platform::Ref<GDELocalEventData>& event);  // takes its colours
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
  platform::Ref<platform::SceneObject> _objInfo;
  platform::Ref<platform::Button> _buttonInfo;

  QuestItem _item;
  Callback<> onClick_;
};
using QuestNeedViews = std::vector<platform::Ref<QuestNeedView>>;
void ShowNeeds(const QuestNeedViews& views, const IQuestProgress& quest);  // none of a level quest

// The picture of the order's area.
class QuestScrollerCellItemIconView final : public platform::Component {
 public:
  static void Describe(platform::Description<QuestScrollerCellItemIconView>);
  void SetIcon(const IQuestProgress& data);

 private:
  platform::Ref<platform::Image> _image;
};

// The level that an order asks for: the player's, or that in a story event.
class QuestScrollerRowCellItemLevelTextView final : public platform::Component {
 public:
  static void Describe(platform::Description<QuestScrollerRowCellItemLevelTextView>);
  void SetData(const QuestProgressLevel* data);  // it is away for none, and for the other kind

 private:
  platform::Ref<platform::Text> _textLevel;
  bool _isOfEvent = false;
};

// Shown for one story event only. An empty key stands for the lemon's.
class TargetEventCellItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<TargetEventCellItemView>);

  static bool Matches(LocalEvent target, std::string_view eventKey);
  void CheckTargetEvent(std::string_view eventKey) { Object().SetActive(Matches(targetEvent, eventKey)); }

 private:
  LocalEvent targetEvent{};
};
using EventMarkers = std::vector<platform::Ref<TargetEventCellItemView>>;
void ShowMarkers(const EventMarkers& markers, std::optional<std::string_view> eventKey);  // none hides all

}  // namespace Vestra
