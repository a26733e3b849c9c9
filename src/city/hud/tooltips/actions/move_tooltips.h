#pragma once

#include <set>

#include "city/hud/tooltips/actions/action_tooltip.h"
#include "core/geometry/vector2i.h"
#include "platform/ui/input/event_system.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace Ostrel {

class EntityBehaviour;
class SideArrow;
enum class ContinuousPlacingResult;
enum class LockType;
enum class MoveEntityAction;

// An area of a tooltip by which its entity can be dragged.
class MobileEditing final : public platform::Component, public platform::IDrag {
 public:
  static void Describe(platform::Description<MobileEditing>);
  void Init(EntityBehaviour& mapObject);

 private:
  void OnBeginDrag(const platform::PointerEvent& event) override;
  void OnDrag(const platform::PointerEvent&) override {}  // the map's input goes on with it

  platform::Ref<EntityBehaviour> pressedMapObject;
};

// The OK button's two faces: it begins a row of pieces, or it ends the placing.
class PlaceButton final : public platform::Component {
 public:
  static void Describe(platform::Description<PlaceButton>);
  void SetPlace(bool val);

 private:
  platform::Ref<platform::SceneObject> Place, Apply;
};

// Rides along with an entity that is moved or placed. OK is grey where it cannot stand.
class MapActionTooltip : public ActionTooltip {
 public:
  static void Describe(platform::Description<MapActionTooltip>);
  platform::Ref<platform::Text> HeaderText;
  platform::Ref<platform::Button> OkButton, RotateButton;

  void Init(Ostrel::Entity& entity) override;
  void SetInfo(const std::string& nameInfo) override;
  void SetPrice(const Resources& price) override;
  void HideSideArrows();
  void GoBack() override { OnClickCancel(); }
  virtual void OnClickCancel() = 0;
  void OnClickRotate();

 protected:
  void OnClose() override;
  virtual void SetOkButton(bool canBePlaced);
  virtual void OnMoveActionFinish(bool apply, MoveEntityAction finishedAction);
  void CheckOkButton();
  void GiveUp();
  void ShowName(std::optional<int> count = {});
  void ShowLockMessage() const;

  bool canPlace = false;
  platform::Ptr<platform::Tie> positionChanges_, directionChanges_;

 private:
  void OnPositionChanged(bool canBePlaced);
  void ShowBorders(const std::set<int>& lockedExpansions);

  platform::Ptr<platform::Template> priceElementPrefab;
  platform::Ref<platform::Text> NameField;
  platform::Ref<platform::SceneObject> priceLayout, noRoadSign;
  platform::Ref<Ostrel::MobileEditing> MobileEditing;
  platform::Ref<SideArrow> sideArrow;
  Vestra::Vector2i firstPlace_;
  std::set<int> expansionsBorders;
  LockType lockType{};
};

// For what stood on the map before. It can also be stored, a road as a whole row.
class MovingTooltip final : public MapActionTooltip {
 public:
  static void Describe(platform::Description<MovingTooltip>);
  static constexpr std::string_view KEY_SHOW_EXP_BUTTON = "expansion", KEY_SHOW_SELECT = "select";
  platform::Ref<platform::Button> WarehouseButton, WarehouseMultiButton;

  void Init(Ostrel::Entity& entity) override;
  void OnSet();
  void OnClickCancel() override;
  void OnClickToWarehouse();
  void OnClickToWarehouseMulti();
  void ShowExpansionButton();
  void HideExpansionButton();

 private:
  enum class Mode { Moving, Selecting };

  void OnLateUpdate() override;
  void SetOkButton(bool canBePlaced) override;
  void FollowSelection();
  void SetMode(Mode mode);
  bool RefuseInDisaster() const;

  Mode currentMode = Mode::Moving;
  platform::Ref<Ostrel::Entity> lastSelectedEntity;
};

// For what comes from the shop, an item or the warehouse.
class PlaceTooltip final : public MapActionTooltip {
 public:
  static void Describe(platform::Description<PlaceTooltip>);
  PlaceTooltip() { OpenSound = AudioClipType::None; }

  void Init(Ostrel::Entity& entity) override;
  void OnClickApply();
  void OnClickCancel() override;

 private:
  void OnMoveActionFinish(bool apply, MoveEntityAction finishedAction) override;
  void OnContinuousPlacingResult(ContinuousPlacingResult result);
  void SetCancelButton(bool value);
  void UpdateTexts();

  platform::Ref<Ostrel::PlaceButton> PlaceButton;
  platform::Ref<platform::Button> CancelButton;
};

}  // namespace Ostrel
