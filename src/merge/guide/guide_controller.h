#pragma once

#include "core/constants/guide_steps.h"
#include "core/constants/items.h"
#include "core/constants/merge_game.h"
#include "merge/guide/content_possible.h"
#include "platform/container/need.h"
#include "platform/container/roles.h"
#include "platform/loop/task.h"
#include "platform/stream/property.h"

namespace Vestra {

class GuideLocal;
class ItemContent;
class MergeBoardController;
class QuestController;
class ScreenController;
class UserData;

// Leads a new player through his first minutes on the board, and opens the features to him one by one.
class GuideController final : public platform::Implements<IContentPossible, platform::IInitialize> {
 public:
  static inline platform::Ref<GuideController> Instance;
  static constexpr int QuestIdUnlockItem = 1030, QuestIdShopOpen1 = 1040, QuestIDChestOpen = 1060,
                       QuestIdInventory = 1130, QuestIDBoookOpen = 1160, QuestIdFriendsOpen = 1170,
                       QuestIdShopOpen2 = 1180, QuestIdFlowerGarden = 36590;
  GuideController() { Instance = *this; }
  void Initialize() override;

  platform::Property<bool> GetStep(TutorialStep step) const;
  bool IsFinish(TutorialStep step) const { return GetStep(step).Get(); }
  void SetFinish(TutorialStep step) { GetStep(step).Set(true); }
  void ForceClearAll();
  // She tells her name at the gate of the garden. Later that gate is a story of the past, and nobody asks.
  bool HasMetAlice() const;

  // --- Gates
  bool PossibleBubble() const override { return FixedProductFinish(); }
  bool PossibleShopSale() const override { return IsClear(QuestIdShopOpen1) || IsClear(QuestIdShopOpen2); }
  bool PossibleUnlockItem() const override { return IsClear(QuestIdUnlockItem); }
  bool PossibleFriends() const override { return IsClear(QuestIdFriendsOpen); }
  bool PossibleGuild() const override;
  bool PossibleBook() const override { return IsClear(QuestIDBoookOpen); }
  platform::Stream<bool> ObsPossibleQuestButton() const override { return platform::Constant(true); }
  platform::Stream<bool> ObsPossibleShopSale() const override;
  platform::Stream<bool> ObsPossibleInventory() const override { return ObsClear(QuestIdInventory); }
  platform::Stream<bool> ObsPossibleFriends() const override { return ObsClear(QuestIdFriendsOpen); }
  platform::Stream<bool> ObsPossibleGuild() const override;
  platform::Stream<bool> ObsPossibleBook() const override { return ObsClear(QuestIDBoookOpen); }
  platform::Stream<bool> ObsPossibleChest() const { return ObsClear(QuestIDChestOpen); }

  // --- The first products are the same for everybody
  bool HasFixedGardenToolbox() const;
  bool HasFixedNingMengShu() const;
  bool HasFixedBlueChest01() const;
  bool HasFixedBrwonChest01() const;
  ItemType PopFixedGardenToolbox();
  ItemType PopFixedNingMengShu();
  ItemType PopFixedBlueChest01();
  ItemType PopFixedBrwonChest01();
  bool FixedProductFinish() const { return !HasFixedGardenToolbox(); }
  platform::Stream<bool> PossibleReachingProduct()
      const;  // not between the first product and the first order

  // --- What the steps point at, while that board is shown
  using Item = platform::Ref<ItemContent>;
  Item GetFirstItem() const;
  Item GetItem(ItemType type, MergeBoardIdent board = MergeBoardIdent::Main) const;
  std::optional<std::pair<Item, Item>> GetMergeItems(ItemType type,
                                                     MergeBoardIdent board = MergeBoardIdent::Main) const;

 private:
  GuideLocal& Saved() const;
  bool IsClear(int quest) const;
  platform::Stream<bool> ObsClear(int quest) const;
  std::vector<Item> VisibleItems(MergeBoardIdent board) const;  // column by column
  bool HasGoodTool() const;

  template <class Step, class... Arguments>
  void Instantiate(TutorialStep step, Arguments... arguments);
  void RegisterSteps();
  void AnnounceSteps();
  platform::Task<> InitializeBoardMainButton();
  platform::Task<> LeadToGarden();
  platform::Task<> TellOfFlowerGarden();
  platform::Task<> Guide_NoOperation();
  void PointAtGenerator() const;

  platform::Need<platform::Container> _container;
  platform::Need<UserData> _userData;
  platform::NeedLater<MergeBoardController> _boardManager;
  platform::NeedLater<QuestController> _questManager;
  platform::NeedLater<ScreenController> _screenManager;
  std::vector<platform::Ptr<platform::Counted>> steps_;
};

}  // namespace Vestra
