#pragma once

#include <vector>

#include "lobby/map/interactions/interaction_obj.h"
#include "savedata/tables/reward_data.h"

namespace platform {
class Animator;
}

// What in the garden answers a tap, and how.
namespace Vestra {

class AnimationInteractionObj final : public InteractionObj {
 public:
  static void Describe(platform::Description<AnimationInteractionObj>);
  InteractionType interactionType() const override { return InteractionType::AnimationInteraction; }
  void OnClicked() override;

 private:
  platform::Ref<platform::Animator> _animator;
  std::string _triggerValue;
};

// Somebody to talk to, who steps aside while the player chooses a look. Magnolia has something new to say
// every afternoon.
class DialogueInteractionObj final : public InteractionObj {
 public:
  static void Describe(platform::Description<DialogueInteractionObj>);
  InteractionType interactionType() const override { return InteractionType::DialogueInteraction; }
  void OnClicked() override;

  static platform::DateTime ReturnAfter(platform::DateTime talk);
  static int NextTalk(int talk) { return talk + 1 >= 8 ? 5 : talk + 1; }  // the last three go round

 private:
  void OnStart() override;
  bool IsVisible() const;
  void Refresh();

  std::string key;
  bool isChoosing_ = false;
};

ENUM(ItemInteractionType, None, ShowTreasurePopup);

class ItemInteractionObj : public InteractionObj {
 public:
  static void Describe(platform::Description<ItemInteractionObj>);
  InteractionType interactionType() const override { return InteractionType::ItemInteraction; }
  void OnClicked() override;

 protected:
  virtual void OnReceived() {}

 private:
  struct Item {
    static void Describe(platform::Description<Item>);
    std::string item;
    int itemCount = 1;
  };
  ItemInteractionType itemInteractionType{};
  std::vector<Item> _itemDatas;
  Currencies currency = Currencies::None;
  int cost = 0;
};

// A treasure that hands in an order, by which the garden knows that it is taken.
class ItemInteractionMysteryObj final : public ItemInteractionObj {
 public:
  static void Describe(platform::Description<ItemInteractionMysteryObj>);

 private:
  void OnReceived() override;

  int completeQuestID = 0;
};

class PopupInteractionObj final : public InteractionObj {
 public:
  static void Describe(platform::Description<PopupInteractionObj>);
  InteractionType interactionType() const override { return InteractionType::PopupInteraction; }
  void OnClicked() override;

 private:
  std::string viewName;
};

class PeriodicalEventInteractionObj final : public InteractionObj {
 public:
  static void Describe(platform::Description<PeriodicalEventInteractionObj>);
  INNER_ENUM(ViewType, None, Notice, FlowerBoard);
  InteractionType interactionType() const override { return InteractionType::PopupInteraction; }
  void OnClicked() override;

 private:
  ViewType viewType{};
};

// --- Those that stand for an entry of the shop

class ShopInteractionObj : public InteractionObj {
 public:
  static void Describe(platform::Description<ShopInteractionObj>);
  static constexpr std::string_view AdsKey = "AdsInteraction_0";

 protected:
  std::string targetKey{AdsKey};
};

// There while its entry can be bought.
class PackageInteractionObj : public ShopInteractionObj {
 public:
  static void Describe(platform::Description<PackageInteractionObj>);
  InteractionType interactionType() const override { return InteractionType::PackageInteraction; }
  platform::Task<bool> InteractableFuncAsync() override;

 protected:
  virtual platform::Task<> InitializeAsync();

 private:
  void OnStart() override { InitializeAsync().OwnedBy(this); }
};

// The stall that opens after a certain order, and closes when its pack is sold.
class BoosterPackInteractionObj final : public PackageInteractionObj {
 public:
  static void Describe(platform::Description<BoosterPackInteractionObj>);
  void OnClicked() override;

 private:
  platform::Task<> InitializeAsync() override;
};

// A number of the shop's settings, and the wait for the order that one of them names.
int ShopSetting(std::string_view key);
platform::Task<> WaitUntilCleared(int quest);

}  // namespace Vestra
