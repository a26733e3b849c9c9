#pragma once

#include <vector>

#include "core/constants/items.h"
#include "core/constants/lobby_objects.h"
#include "core/constants/merge_game.h"
#include "platform/container/need.h"
#include "platform/loop/task.h"
#include "platform/stream/stream.h"

namespace Vestra {

class ChangeableObjData;
class ChangeablePressInteractionObj;
class GDEChangeableObjectData;
class GDELobbyObjectData;
class InteractableController;
class ScreenController;
class UserData;

// Leads a change in the garden from the finger on the object to the saved choice: the player looks at what
// is on offer, and pays when he keeps one. One change at a time.
class ChangeObjectController final : public platform::Counted {
 public:
  using Row = GDEChangeableObjectData;
  static inline platform::Ref<ChangeObjectController> Instance;
  static constexpr std::string_view ViewName = "ChangeObject";
  ChangeObjectController();

  // --- A change. Look -1 is the one that the object has by itself.
  void TryChange(ChangeablePressInteractionObj& obj, bool fromTutorial);
  platform::Ref<Row> GetCurrentData() const { return _currentData; }
  int GetCurrentIndex() const;  // the saved look
  void SetChangeableInfo(int imageIdx);
  void SetChangeableDefaultInfo() { SetChangeableInfo(-1); }
  void ApplyChange(const ChangeableObjData& data, bool fromInit) const;
  static void ApplyChange(ChangeablePressInteractionObj& obj, const ChangeableObjData& data, bool fromInit);
  bool CanChange() const;
  int GetLackCount() const;
  void Change();
  void CancelChange();
  void CancelChangeOf(const ChangeablePressInteractionObj& obj);  // when the player is choosing for it

  bool StartPreview(const std::vector<std::string>& list);  // of the decorations in a pack

  // --- Questions
  bool IsObjectItem(const std::string& areaKey, int index, std::string_view itemKey) const;  // and it blooms
  platform::Stream<bool> ObservableChangeable(std::string areaKey, int index, std::string itemKey) const;
  int GetChangeableCount(const platform::Ref<const ChangeablePressInteractionObj>& obj) const;
  int GetChangeableCount(ChangeableType dataType) const;  // of the looks on offer
  static int EventPointsOf(ItemType flower);
  static int LeavesOf(ItemType flower);  // for the botanical pass
  bool OffersFlower(const Row& row, std::size_t look) const;
  bool OffersDecoration(const Row& row, std::size_t look) const;

  // --- When a look has worn off. The first look speaks for those that say nothing.
  static std::string GetAfterImage(const Row& row, int index);
  static std::string GetAfterFX(const Row& row, int index);
  static int GetAfterCustomQuest(const Row& row, int index);

  // --- When a look is chosen for the first time; false when it has no dialogue
  static bool TryShowDialogue(const Row& row, int imageIdx);
  static platform::Task<bool> TryShowDialogueAsync(platform::Ref<Row> row, int imageIdx);  // until its end

  // --- Decorations from an event's shop have no effects of their own.
  platform::Task<> ShowEffect(platform::Ref<GDELobbyObjectData>, int) { co_return; }
  platform::Task<> ShowEffectOff(platform::Ref<GDELobbyObjectData>, int) { co_return; }
  bool HaveAppearEffect(const platform::Ref<GDELobbyObjectData>&, int) const { return false; }
  platform::Task<> ShowGroupEffect(LobbyEvent lobbyEvent, std::string groupKey);

 private:
  enum class ChangeType { None, LobbyObject, LobbyObjectList };

  bool IsInLobby() const;
  bool IsFlowerShown() const;
  void Keep();
  void PayFlowers();
  void ReportPlanting(std::string_view item, int count) const;
  void ClosePopup(bool isChanged);
  static void LookAbovePopup(platform::SceneObject& place);  // which takes the foot of the screen

  platform::Need<UserData> userData_;
  platform::Need<InteractableController> _interactableManager;
  platform::Need<ScreenController> _screenManager;

  ChangeType _changeType = ChangeType::None;
  platform::Ref<ChangeablePressInteractionObj> _changeablePressInteractionObj;
  std::string _currentMapKey;
  int _currentIndex = 0;
  platform::Ref<Row> _currentData;
  int shownLook_ = -1;
  bool wasGardenShown_ = false;  // before a preview
};

}  // namespace Vestra
