#pragma once

#include "merge/board/coord.h"
#include "platform/container/container.h"
#include "platform/loop/task.h"
#include "platform/stream/property.h"

namespace Vestra {

class BoardSlotController;
class MergeBoardAreaLockController;
class MergeBoardItems;
class MergeBoardLocal;
class MergeBoardSlotController;
class MergeController;
class MergeItemContentController;
class UserData;

// One board while it is played, with all that it has a container of its own for.
class MergeBoardContent final : public platform::Counted {
 public:
  static platform::Ptr<MergeBoardContent> Create(platform::Container& scene, MergeBoardLocal& boardLocal);

  const platform::Need<MergeBoardLocal> Data;
  const platform::Need<MergeBoardItems> BoardItems;
  const platform::Need<MergeItemContentController> ItemContentManager;
  const platform::Need<MergeBoardSlotController> SlotManager;
  const platform::Need<Vestra::MergeController> MergeController;
  const platform::Need<Vestra::MergeBoardAreaLockController> MergeBoardAreaLockController;
  MergeBoardIdent BoardIdent() const;
  int GetRow() const;  // how many the player may use

  void Initialize();
  void FixedStep(float seconds);
  void Dispose();

 private:
  void DirtyRow();
  void RestoreItems();
  void PlaceGardenSources();
  platform::Task<> CatchUp();
  void OnPurchasedMsg(std::string_view shopKey);

  platform::Need<platform::Container> container_;
  platform::Need<UserData> userData_;
  platform::Need<BoardSlotController> slots_;
  bool _processing = false;
};

// Owns the board that the player is on.
class MergeBoardController final : public platform::Implements<platform::IFixedStep, platform::IDispose> {
 public:
  static inline platform::Ref<MergeBoardController> Instance;
  MergeBoardController();
  static MergeBoardIdent Current();  // None while there is none

  void Init(MergeBoardIdent type);
  void Init(MergeBoardLocal& boardLocal);  // the one that runs stays as it is
  void Clear();
  MergeBoardLocal& GetBoard(MergeBoardIdent type);  // made and saved when it is first asked for
  // From a board that its event has closed: what is of use on the main board waits for the player there.
  void BringHome(MergeBoardIdent left);

  const platform::Property<platform::Ref<MergeBoardContent>>& BoardContainer() const {
    return _boardContainer;
  }
  const platform::Property<MergeBoardIdent>& BoardIdent() const { return _boardIdent; }
  platform::Ref<MergeBoardContent> Content() const { return content_; }
  platform::Stream<bool> ObservableIsMain(bool isMain) const;  // false without a board
  platform::Stream<bool> ObservableIsIdent(MergeBoardIdent ident) const;

  void FixedStep(float seconds) override;
  void Dispose() override { Drop(); }

 private:
  void Drop();

  platform::Need<platform::Container> container_;
  platform::Need<UserData> userData_;
  platform::Ptr<MergeBoardContent> content_;
  platform::Property<platform::Ref<MergeBoardContent>> _boardContainer;
  platform::Property<MergeBoardIdent> _boardIdent;
};

MergeBoardContent& TheBoard();  // the open one

}  // namespace Vestra
