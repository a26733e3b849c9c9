/*
 * Declares the customers of the lemon tree board, their need views, the slots they stand in and
 * the controller that fills the slots. The controller owns the waiting tasks, a slot only refers
 * to its customer, and a customer keeps its quest id and the views made for its needs. A customer
 * must be given its quest through SetEventId before its button, points or clear state mean
 * anything.
 */
#pragma once

#include "lobby/events/points/point_badges.h"
#include "lobby/story_events/dialogue/dialogue_cell_parts.h"
#include "platform/scenes/template.h"

// The guests at the lemon tree: each stands for one open order of its board.
namespace Vestra {

class EventBoardQuests;
class EventQuestController;
class MergeBoardController;
class ScreenController;

// One item that a customer waits for. Its mark follows the board.
class EventNeedItemView : public platform::Component {
 public:
  static void Describe(platform::Description<EventNeedItemView>);

  Vestra::ItemType ItemType() const { return type_; }
  void SetData(const EventBoardQuests& quests, Vestra::ItemType type, int count);
  void Dispose();  // the mark stays as it is

 protected:
  // Called with the state of the need by the subscription from SetData. _buttonInfo is private, so
  // an override that wants the button switched has to call this version.
  virtual void Complete(bool complete);

  SceneObjects _goComplete;

 private:
  void OnWake() override;

  platform::Ref<platform::Image> _imageIcon;
  platform::Ref<platform::Button> _buttonInfo;
  platform::Ref<platform::Text> _textCount;  // of more than one

  Vestra::ItemType type_{};
  platform::Ptr<platform::Tie> _disposable;
};

class EventCustomer final : public platform::Extends<platform::Component, ICanEarnEventPoint> {
 public:
  static void Describe(platform::Description<EventCustomer>);

  static bool IsMan(std::string_view key);
  void SetEventId(int eventQuestId);
  bool IsClear() const;

  int GetPoint() override;
  // Takes the result of GetPoint, which is 0 while no fitting event runs.
  void SetText(int point) override { CanEarnEventPointsObjView->SetText(point); }

 private:
  void OnInjected() override;
  void OnStart() override;
  void HandIn();
  // Started by the click; HandIn pays before its first wait, and the rest is only the farewell.
  platform::Task<> Complete();

  platform::Ref<platform::Text> _textRewardCoin, _textDialog;
  platform::Ref<platform::Image> _imageCustomer, _imageXP, _imageCoin, _imageBg, _imageArrow;
  std::vector<platform::Ptr<platform::Sprite>> _imageBgSprites,
      _imageArrowSprites;  // of a man, of anybody else
  platform::Ptr<platform::Template> _needItem;
  platform::Ref<platform::SceneObject> _transformNeedItemParent, _transformQuest, _transformDialog;
  platform::Ref<platform::Button> _buttonClick;
  platform::Ref<Vestra::CanEarnEventPointsObjView> CanEarnEventPointsObjView;

  platform::Need<EventQuestController> _eventQuestController;
  platform::Need<platform::Container> _diContainer;
  // These two are where the XP and coin pictures fly to, and they are read only in Complete.
  platform::NeedLater<platform::RectTransform> levelButton_{ZenId::RectTransformEventBoardButtonMissionGame};
  platform::NeedLater<platform::RectTransform> coinCounter_{ZenId::RectTransformEventCoinMissionGame};
  // Stays 0 until SetEventId; the click filter, IsClear and GetPoint all read it.
  int _eventQuestId = 0;
  std::vector<platform::Ref<EventNeedItemView>> needs_;
};

class EventCustomerSlotView final : public platform::Component {
 public:
  static void Describe(platform::Description<EventCustomerSlotView>);

  // True both before the first customer and after the last one is destroyed.
  bool IsEmpty() const { return !_customer; }
  // Does not remove an earlier customer, so it is meant for a slot that IsEmpty reports as free.
  void Set(EventCustomer& customer) { _customer = customer; }
  void Clear();

 private:
  platform::Ref<EventCustomer> _customer;
};

// Lets them in, as places come free. They leave with their board.
class EventCustomerViewController final : public platform::Component {
 public:
  static void Describe(platform::Description<EventCustomerViewController>);

 private:
  void OnInjected() override;
  void InitQuest();
  // The delay is in seconds and runs before the search for a slot begins.
  platform::Task<> AddQuest(int eventQuestId, float delay);
  platform::Task<platform::Ref<EventCustomerSlotView>> EmptySlot() const;
  // Runs at each change of the shown state, on arrival as well as on leaving, so InitQuest starts
  // with nothing left over.
  void Dispose();

  platform::Ptr<platform::Template> _customer;
  std::vector<platform::Ref<EventCustomerSlotView>> _slots;

  platform::Need<EventQuestController> _eventQuestController;
  platform::Need<ScreenController> screens_;
  platform::Need<MergeBoardController> boards_;
  platform::Need<platform::Container> _container;
  std::vector<platform::Ptr<platform::Tie>> _cts;  // all that waits while the board is shown
};

}  // namespace Vestra
