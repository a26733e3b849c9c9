#pragma once

#include "core/constants/items.h"
#include "lobby/events/event_widgets.h"
#include "lobby/events/points/point_badges.h"

namespace platform {
class Animator;
}

// The factories beside the flower garden's board.
namespace Vestra {

class FlowerGardenFactoryContent;
class FlowerGardenFactoryContentController;
class FlowerGardenFactoryQuestViewController;
class ItemStackController;

// Gives the views below it their factory, each time that the board is entered.
class FlowerGardenFactory final : public platform::Component {
 public:
  static void Describe(platform::Description<FlowerGardenFactory>);

 private:
  void OnWake() override;
  void Init(FlowerGardenFactoryContent& container);

  int _slot = 0;
  platform::Ref<platform::Animator> _animator;
  platform::Need<FlowerGardenFactoryContentController> _containerManager;
};

class FlowerGardenFactoryViewInitBase : public platform::Component {
 public:
  static void Describe(platform::Description<FlowerGardenFactoryViewInitBase>);
  void Init(FlowerGardenFactoryContent& container, platform::Ref<platform::Animator> animator);

 protected:
  virtual void Follow(FlowerGardenFactoryContent& factory) = 0;  // with subscriptions that the factory owns
  void Animate(std::string_view state) const;

  platform::Ref<FlowerGardenFactoryContent> _container;  // none while another board is shown

 private:
  platform::Ref<platform::Animator> animator_;
};

class FlowerGardenFactoryUnlockView final : public FlowerGardenFactoryViewInitBase {
 public:
  static void Describe(platform::Description<FlowerGardenFactoryUnlockView>);

 private:
  void OnWake() override;
  void Follow(FlowerGardenFactoryContent& factory) override;

  TextRef _textJewel;
  platform::Ref<platform::Button> _button;
};

// One of the two things that a factory asks for.
class FlowerGardenFactoryItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<FlowerGardenFactoryItemView>);

  void Show(ItemType type, bool complete);
  platform::SceneObject& Icon() const;

 private:
  void OnWake() override;

  ObjectRef _goComplete;
  platform::Ref<platform::Image> _imageIcon;
  platform::Ref<platform::Button> _buttonInfo;
  ItemType type_ = ItemType::None;
};

class FlowerGardenFactoryQuestView final
    : public platform::Extends<FlowerGardenFactoryViewInitBase, ICanEarnEventPoint> {
 public:
  static void Describe(platform::Description<FlowerGardenFactoryQuestView>);

  int GetPoint() override;
  void SetText(int point) override { CanEarnEventPointsObjView->SetText(point); }

 private:
  void OnWake() override;
  void Follow(FlowerGardenFactoryContent& factory) override;
  void ShowItems(bool isComplete);
  void ScaleTo(bool enable, float delay);
  void BalloonScaleAni(bool enable) const;
  void CompleteQuest();

  std::vector<platform::Ref<FlowerGardenFactoryItemView>> _items;
  ObjectRef _balloon;
  platform::Ref<platform::Button> _button;
  float _scale = 0.75f;
  platform::Ref<Vestra::CanEarnEventPointsObjView> CanEarnEventPointsObjView;

  platform::Need<FlowerGardenFactoryQuestViewController> _questManager;
  bool isReady_ = false;
};

class FlowerGardenFactoryProductView final : public FlowerGardenFactoryViewInitBase {
 public:
  static void Describe(platform::Description<FlowerGardenFactoryProductView>);

 private:
  void OnWake() override;
  void Follow(FlowerGardenFactoryContent& factory) override;
  void ProductIconOnOff(int count) const;
  void OnClickProduct();

  platform::Ref<platform::Button> _buttonTimeSkip, _buttonProduct;
  TextRef _textTime, _textJewel;
  ObjectRef _goWorking, _transProductSpawn, _particleProduct;
  std::vector<ObjectRef> _transProducts;

  platform::Need<ItemStackController> stack_;
};

}  // namespace Vestra
