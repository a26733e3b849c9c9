/*
 * Fills the panel with the icon, name, level and description of the selected item, and with what a
 * mixer needs. SelectionView merges the signals of the selection, of the item and of the opening
 * chest into Refresh, which gives the item to the subclass's Show. With no item Show isn't called,
 * so a view keeps its last content. BoardSwitch works beside it and turns a stream of conditions
 * into the visibility of an object, on one board or on all.
 */
#include "merge/board_views/panel/selection_views.h"

#include "core/reactive/click_streams.h"
#include "core/resources/atlas_config.h"
#include "lobby/events/mission_game_event_manager.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "merge/board/item_select_controller.h"
#include "merge/board/items/item_changes.h"
#include "merge/board/items/item_chest.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/info/item_info_popup.h"
#include "merge/board_views/widgets/rows.h"
#include "platform/draw/text/arabic.h"
#include "platform/object/described.h"
#include "savedata/tables/items/data_item.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;
using AppUtils::I2Format;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(SelectionView) { BASE(Component); }
DESCRIBE(BoardSwitch) {
  BASE(Component);
  FIELDS(_target, _self, _ident);
}
DESCRIBE(ActiveBySelectItem) { BASE(BoardSwitch); }
DESCRIBE(ActiveByNonSelectdItem) { BASE(BoardSwitch); }
DESCRIBE(SelectItemIconView) {
  BASE(SelectionView);
  FIELDS(_image);
}
DESCRIBE(SelectItemNameView) {
  BASE(SelectionView);
  FIELDS(_text);
}
DESCRIBE(SelectItemDescView) {
  BASE(SelectionView);
  FIELDS(_text, _preLevel);
}
DESCRIBE(SelectItemMixerInfoView) {
  BASE(Component);
  FIELDS(_buttonInfo, _image, _text);
}
DESCRIBE(SelectItemMixerRootView) {
  BASE(SelectionView);
  FIELDS(_infos);
}

static SignalStream ChangesOf(const Ref<ItemContent>& item) {
  // An empty selection still sends one signal, so that Refresh runs and the buttons can go away.
  if (!item) return Constant(Nothing());
  const auto chest = item->TryResolve<ItemChest>();
  // An item that is no chest joins with a stream that never sends, so the merge needs no second
  // form.
  return Merge(item->ObservablePossibleSpeedUp().Signal(), item->ObservablePossibleSpeedUpAd().Signal(),
               chest ? chest->ChestState().Changes().Signal() : Silent());
}

void SelectionView::OnWake() {
  // Latest drops the signals of the former item once another is selected. The opening chest is
  // watched apart from the item, because another chest that starts or ends changes what this one
  // can do.
  Merge(selection_->Select().Values().Map(ChangesOf).Latest(), chests_->OpeningChest().Changes().Signal())
      .Subscribe(this, &SelectionView::Refresh);
}

Ref<ItemContent> SelectionView::Selected() const { return selection_->Select().Get(); }

void SelectionView::Refresh() {
  if (const auto item = Selected()) Show(*item);
}

void BoardSwitch::ShowWhile(const Stream<bool>& holds) {
  // Without a board to wait for, a constant true takes its place, since CombineLatest needs a
  // value from both sides before it sends.
  const Stream<bool> isOnBoard =
      _ident == MergeBoardIdent::None ? Constant(true) : boards_->ObservableIsIdent(_ident);
  // The other object is switched only if _self is off and _target is set; in all other cases it is
  // the object of this component.
  CombineLatest(std::logical_and(), holds, isOnBoard).Subscribe(this, [this](bool show) {
    (_self || !_target ? Object() : *_target).SetActive(show);
  });
}

void ActiveBySelectItem::OnWake() {
  ShowWhile(selection_->Select().Values().Map(
      [](const Ref<ItemContent>& item) { return static_cast<bool>(item); }));
}

void ActiveByNonSelectdItem::OnWake() { ShowWhile(selection_->Select().Values().Map(std::logical_not())); }

void SelectItemIconView::Show(ItemContent& item) {
  _image->SetSprite(AtlasConfig::Instance->GetItemIcon(item.ItemType()));
  // A locked item is tinted grey, and the colour is set back to white for the next free one.
  _image->SetColor(item.ItemLocal->Lock ? Color(0.5f, 0.5f, 0.5f) : Color::White);
}

void SelectItemNameView::Show(ItemContent& item) {
  const ItemType type = item.ItemType();
  // The last of some kinds still merges, into another kind.
  const bool isLast = !DataItem::HasNextLevelData(type) && !DataItem::GetDataMergeItem(type);
  const std::string level =
      isLast ? I2Format("Text_MaxLevel") : I2Format("Tooltip_Level", DataItem::GetLevel(type));
  // The parts are joined by InReadingOrder and not simply added up, because the texts may be in a
  // language read from right to left.
  const std::string name = InReadingOrder({DataItem::GetNameLoc(type), " (", level, ")"});
  _text->SetText(item.ItemLocal->Lock ? InReadingOrder({"[", I2Format("ItemLocked"), "] ", name}) : name);
}

void SelectItemDescView::Show(ItemContent& item) {
  const ItemType type = item.ItemType();
  // The word takes the place of the number within the same localized pattern.
  const std::string level = DataItem::IsMaxLevel(type) ? "Max" : std::to_string(DataItem::GetLevel(type));
  _text->SetText(_preLevel ? InReadingOrder({I2Format("Tooltip_Level", level), ",", GetText(item)})
                           : GetText(item));
}

std::string SelectItemDescView::GetText(ItemContent& item) const {
  // The first match wins, so the order matters: what blocks the item comes before what it could
  // do. A locked chest, for example, reads as locked and never gets to the chest texts.
  if (SeasonPassController::Instance->IsOutlived(item.ItemType())) return I2Format("Tooltip_EventEndDesc");
  if (item.ItemLocal->InsideBubble) return I2Format("StatusBar_BubbleBreakDesc");
  if (item.ItemLocal->Lock) return I2Format("StatusBar_UnlockItemDesc");
  if (item.PossibleSpeedUp()) return I2Format("ItemDescCooldown_" + DataItem::GetName(item.ItemType()));
  if (const auto chest = item.TryResolve<ItemChest>()) {
    const Ref<ItemChest> opening = chests_->OpeningChest().Get();
    // Asked before the opening chest, because an opened one can be tapped even while another is
    // opening. A chest that is not open, with none opening, falls through to the texts below.
    if (chest->ChestState().Get() == ChestState::Opened) return I2Format("StatusBar_ChestCanBeTapDesc");
    if (opening)
      return I2Format(opening == chest ? "StatusBar_OpeningChestDesc" : "StatusBar_OnlyOneChestOpen");
  }
  if (MissionGameEventManager::IsOutOfSeason(item.ItemType())) return I2Format("StatusBar_OutOfSeason");
  return DataItem::GetDescLoc(item.ItemType());
}

void SelectItemMixerInfoView::OnWake() {
  // The type is read at the click and not bound here, so a row can be filled again with another
  // item.
  OnClickSoundAsObservable(*_buttonInfo).Subscribe(this, [this] { ItemInfoPopup::CheckAndShow(_item); });
}

void SelectItemMixerInfoView::Show(ItemType type, int count, int needCount) {
  _item = type;
  _image->SetSprite(AtlasConfig::Instance->GetItemIcon(type));
  // With 2 given of 5 needed this reads "2/5".
  _text->SetText(Format("{}/{}", count, needCount));
}

void SelectItemMixerRootView::Show(ItemContent& item) {
  // The whole list is hidden for an item that is no mixer, and its rows are left as they were.
  Object().SetActive(static_cast<bool>(item.Mixer));
  if (!item.Mixer) return;
  ShowEach(_infos, item.Mixer->GetInfo(),
           [](auto& row, const auto& need) { row.Show(need.type, need.given, need.asked); });
}

}  // namespace Vestra
