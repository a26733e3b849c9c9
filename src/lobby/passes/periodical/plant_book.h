#pragma once

#include "core/constants/items.h"
#include "lobby/passes/periodical/periodical_widgets.h"
#include "ui/popups/base_popup.h"

// The plants that the periodical events bring.
namespace Vestra {

class GDEPeriodicalEventData;
class ItemCollectionController;
class SelectTeam;

// One plant; pale until the player has had it.
class PeriodicalBookItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<PeriodicalBookItemView>);
  static void ShowAllBelow(const platform::SceneObject& root, ItemCategory plants);
  void SetView(ItemType itemType) const;

 private:
  platform::Ref<platform::Image> _imgIcon;
  ObjectRef _goNotCollected;
};

// A box in which such plants are found.
class PlantBookChestItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<PlantBookChestItemView>);
  void SetObject(ItemType itemType);

 private:
  void OnWake() override;

  platform::Ref<platform::Image> _image;
  TextRef _imageName;  // of its chain; may be missing
  ItemType _itemType = ItemType::None;
};

// A page for each event. It opens with the event's place in the table, and with true when the last plant has
// just been found: then whoever opened it leads the player on.
class PlantBookPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<PlantBookPopup>);
  void Show(bool instantAction = false, const ViewArguments& args = {}) override;

 private:
  enum class PlantType { CantGetPlant, DuringEvent, CanGetReward, CanPlant, IsPlanted };

  void Construct() override;
  void OnClicked(int tab);
  ItemCategory Plants() const;
  PlantType GetType() const;
  void ShowChests() const;
  void ShowState();
  void OnGetButtonClicked();
  void GoToBoard();
  platform::Task<> GoToPlant();

  platform::Ref<SelectTeam> selectTeam;
  std::vector<TextRef> _tabTexts;
  std::vector<platform::Ref<PlantBookChestItemView>> _uiItemPlantBookChests;
  platform::Ref<PeriodicalEventObjectView> _uiItemPlantBookFinal;
  TextRef _textDesc, _textTimer, _textReward;
  ObjectRef _goTimer, _goReward, _goPlanted;
  platform::Ref<platform::Button> _btnGoBoard, _btnCanGetReward, _btnCanPlant;

  platform::Need<ItemCollectionController> _itemCollectionManager;
  platform::Ref<GDEPeriodicalEventData> event_;
  bool _fromTutorial = false;
  Countdown _timer;
};

// The plants of one event with its dates. It opens with their ItemCategory, or for the present event; and
// with false when its button is to lead on instead of closing.
class PeriodicalBookPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<PeriodicalBookPopup>);
  void Show(bool instantAction = false, const ViewArguments& args = {}) override;

 private:
  void SetDescription();

  platform::Ref<PeriodicalEventObjectView> _eventObject;
  TextRef _txtDesc, _txtDate;
  ObjectRef _goClose, _goNext;
  platform::Need<PeriodicalEventController> _eventManager;
};

}  // namespace Vestra
