/*
 * Fills the book of plants, one tab to a row of the event table, and a second popup that shows a
 * single event's plants. A tap on a tab sets event_, and the cells, chests, state and countdown
 * are then worked out from it. GetType boils collection, reward and planting down to one state,
 * and ShowState turns that into what is visible. Taking the reward or planting closes the book
 * and, outside the tutorial, leads the player on to the lobby.
 */
#include "lobby/passes/periodical/plant_book.h"

#include "core/resources/atlas_config.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/map/changeables/lobby_object_controller.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "merge/board/item_collection_controller.h"
#include "merge/board_views/info/item_info_popup.h"
#include "merge/board_views/panel/board_buttons.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/get_effect.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/effects.h"
#include "platform/ui/input/button.h"
#include "savedata/tables/event_tables.h"
#include "savedata/tables/items/data_item.h"
#include "scene/game_time.h"
#include "scene/localized_text.h"
#include "scene/text_binding.h"
#include "ui/controls/select_team.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;
using AppUtils::I2Format;

DESCRIBE(PeriodicalBookItemView) {
  BASE(Component);
  FIELDS(_imgIcon, _goNotCollected);
}
DESCRIBE(PlantBookChestItemView) {
  BASE(Component);
  FIELDS(_image, _imageName);
}
DESCRIBE(PlantBookPopup) {
  BASE(BasePopup);
  FIELDS(selectTeam, _tabTexts, _uiItemPlantBookChests, _uiItemPlantBookFinal, _textDesc, _textTimer,
         _textReward, _goTimer, _goReward, _goPlanted, _btnGoBoard, _btnCanGetReward, _btnCanPlant);
}
DESCRIBE(PeriodicalBookPopup) {
  BASE(BasePopup);
  FIELDS(_eventObject, _txtDesc, _txtDate, _goClose, _goNext);
}

namespace {

constexpr std::string_view PlantWithoutPlace =
    "BotanicalGarden_Plant_Magnolia";  // nothing is to be chosen for it

int DiamondsForAll(const GDEPeriodicalEventData& event) {
  return GDEDataManager::Get<GDEItemCategoryData>(event.ItemCategory)->CollectionJewel;
}

// Tabs count from 1: for tab 3 the counter falls to 2, 1, 0 and the third row is returned. Tab 0,
// or one past the last row, finds nothing, so callers check for an empty result.
Ref<GDEPeriodicalEventData> EventOnPage(int tab) {
  for (GDEPeriodicalEventData& event : GDEDataManager::GetAllItems<GDEPeriodicalEventData>()) {
    if (--tab == 0) return event;
  }
  return {};
}

// The season of its plant, which he may have from an earlier one.
bool IsYetToCome(const GDEPeriodicalEventData& event) {
  return FirstMomentOf(event.StartDate) > AppUtils::GetGameTime() &&
         !PeriodicalEventController::Instance->HasLastItem(event);
}

// Picks only the item for the effect; the sum itself is paid by AddJewel. The largest heap that
// count can fill wins, and a count too small for the three listed still gives Jewel_01.
ItemType HeapOfDiamonds(int count) {
  for (const ItemType heap : {ItemType::Jewel_04, ItemType::Jewel_03, ItemType::Jewel_02}) {
    if (count >= GDEDataManager::Get<GDEItemTapData>(NameOf(heap))->Jewel) return heap;
  }
  return ItemType::Jewel_01;
}

}  // namespace

// --- Cells

void PeriodicalBookItemView::ShowAllBelow(const SceneObject& root, ItemCategory plants) {
  const std::vector<ItemType>& chain = DataItem::GetItemTypes(plants);
  // Hidden cells are searched too, or those put away for a short chain would not come back for a
  // longer one. With 8 cells and 5 plants, i stops at 5 and the last 3 cells are hidden.
  for (std::size_t i = 0; const auto& cell : root.FindAllBelow<PeriodicalBookItemView>(Inactive::Include)) {
    ShowIf(cell, i < chain.size());
    if (i < chain.size()) cell->SetView(chain[i++]);
  }
}

void PeriodicalBookItemView::SetView(ItemType itemType) const {
  const bool isCollected = ItemCollectionController::Instance->HasCollection(itemType);
  _imgIcon->SetSprite(AtlasConfig::Instance->GetItemIcon(itemType));
  _imgIcon->SetColor({1, 1, 1, isCollected ? 1 : 0.51f});
  _imgIcon->Object().FindOrAdd<GreyEffect>().SetEnabled(!isCollected);
  ShowIf(_goNotCollected, !isCollected);
}

void PlantBookChestItemView::OnWake() {
  // The tap reads _itemType when it happens, so one handler serves whatever SetObject puts here
  // later.
  OnPassTap(*this, Object().Find<Button>(), {this, [this] { ItemInfoPopup::CheckAndShow(_itemType); }});
}

void PlantBookChestItemView::SetObject(ItemType itemType) {
  _itemType = itemType;
  _image->SetSprite(AtlasConfig::Instance->GetItemIcon(itemType));
  if (_imageName) I2Format(_imageName, Format("CategoryName_{}", NameOf(DataItem::GetCategory(itemType))));
}

// --- The book

void PlantBookPopup::Construct() {
  selectTeam->IsLocked = {this, [](int tab, bool& isLocked) {
                            const auto event = EventOnPage(tab);
                            isLocked = event && IsYetToCome(*event);
                          }};
  selectTeam->OnClickEvent = {this, [this](int tab) { OnClicked(tab); }};
  OnPassTap(*this, _btnCanGetReward, {this, [this] { OnGetButtonClicked(); }});
  OnPassTap(*this, _btnCanPlant, {this, [this] { GoToPlant().OwnedBy(this); }});
  OnPassTap(*this, _btnGoBoard, {this, [this] { GoToBoard(); }});
}

void PlantBookPopup::Show(bool instantAction, const ViewArguments& args) {
  _fromTutorial = args.Get(1, false);
  for (std::size_t tab = 0; const auto& event : GDEDataManager::GetAllItems<GDEPeriodicalEventData>()) {
    if (tab < _tabTexts.size()) I2Format(_tabTexts[tab++], "CategoryName_" + event.ItemCategory);
  }
  BasePopup::Show(instantAction, args);
  // The argument counts events from 0 and the tabs from 1, so place 2 asks for tab 3. The page is
  // then filled from SelectedIndex, in case another tab than that was chosen.
  selectTeam->SwitchToUnlockTab(args.Get(0, 0) + 1);
  OnClicked(selectTeam->SelectedIndex);
}

void PlantBookPopup::OnClicked(int tab) {
  const auto event = EventOnPage(tab);
  if (!event) return;
  event_ = event;
  PeriodicalBookItemView::ShowAllBelow(Object(), Plants());
  ShowChests();
  ShowState();
  // The countdown of the page before would go on writing to _textTimer, so it is stopped even when
  // the new page needs none. When a countdown ends, ShowState judges the page again.
  _timer.Stop();
  if (GetType() == PlantType::DuringEvent)
    _timer.Start(*this, _textTimer, LastSecondOf(event->EndDate), {this, [this] { ShowState(); }});
}

ItemCategory PlantBookPopup::Plants() const { return DataItem::GetItemCategoryInfo(event_->ItemCategory); }

PlantBookPopup::PlantType PlantBookPopup::GetType() const {
  if (!PeriodicalEventController::Instance->HasLastItem(*event_)) {
    // The second of margin lets a countdown that ends a moment early still find the event past.
    // With a last second of 23:59:59 it runs at 23:59:57 but no longer at 23:59:58. The start is
    // not looked at here; tabs of events to come are locked in Construct.
    const bool runs = AppUtils::GetGameTime() + TimeSpan::Seconds(1) < LastSecondOf(event_->EndDate);
    return runs ? PlantType::DuringEvent : PlantType::CantGetPlant;
  }
  // From here on the last plant is owned and dates no longer matter, so the reward of a past event
  // can still be taken.
  if (!_itemCollectionManager->HasCollectionReward(Plants())) return PlantType::CanGetReward;
  const bool isPlanted = LobbyObjectController::Instance->IsCurrentSelected(event_->LobbyObjectItem);
  return isPlanted ? PlantType::IsPlanted : PlantType::CanPlant;
}

void PlantBookPopup::ShowChests() const {
  const auto isPlant = [this](const std::string& item) {
    return DataItem::GetCategory(DataItem::GetItemType(item)) == Plants();
  };
  // Hidden first, since this page may have fewer chests than the one before. Below, i moves only
  // for a chest that holds one of these plants, so the views fill without gaps.
  ShowIf(_uiItemPlantBookChests, false);
  for (std::size_t i = 0; const GDEChestData& chest : GDEDataManager::GetAllItems<GDEChestData>()) {
    if (i == _uiItemPlantBookChests.size() || std::ranges::none_of(chest.Items, isPlant)) continue;
    ShowIf(_uiItemPlantBookChests[i], true);
    _uiItemPlantBookChests[i++]->SetObject(DataItem::GetItemType(chest.Name));
  }
}

void PlantBookPopup::ShowState() {
  using enum PlantType;
  const PlantType type = GetType();
  // Relies on the order of PlantType: the states before CanGetReward are those without the last
  // plant, and in them it is shown grey.
  _uiItemPlantBookFinal->Show(event_->Key, type < CanGetReward);
  _textReward->SetText(std::to_string(DiamondsForAll(*event_)));
  ShowIf(_goReward, type == DuringEvent || type == CanGetReward);
  ShowIf(_goTimer, type == DuringEvent);
  ShowIf(_btnGoBoard, type == DuringEvent || type == CanPlant);
  ShowIf(_btnCanGetReward, type == CanGetReward);
  ShowIf(_btnCanPlant, type == CanPlant);
  ShowIf(_goPlanted, type == IsPlanted);
  I2Format(_textDesc, type == CantGetPlant   ? event_->BookBeforeFindDescKey
                      : type == DuringEvent  ? event_->BookDuringEventDescKey
                      : type == CanGetReward ? event_->BookAfterFindDescKey
                                             : event_->BookAfterRewardFindDescKey);
}

void PlantBookPopup::OnGetButtonClicked() {
  // A second tap must not pay twice; AddCollectionReward below leaves the mark that is read here.
  if (_itemCollectionManager->HasCollectionReward(Plants())) return;
  // Owning the last plant is enough for the button to show, but the reward asks for the whole
  // collection.
  if (!_itemCollectionManager->CheckPerfectCollection(Plants())) return ShowToast("UIPlantBook_NotAll");
  const int diamonds = DiamondsForAll(*event_);
  CountPress(BoardPress::JewelCollection);
  PlaySfx(SFX::xu_qingqiao_baoshi);
  FundController::Instance->AddJewel(diamonds, FundController::JewelEarnedBy::Object_Collection_Reward);
  _itemCollectionManager->AddCollectionReward(Plants());
  GetEffectController::Instance->Get(HeapOfDiamonds(diamonds), _btnCanGetReward->Object().Position());
  GoToPlant().OwnedBy(this);
}

void PlantBookPopup::GoToBoard() {
  if (_fromTutorial) return Close();
  _viewManager->HideAll();
  ButtonMoveToMissionGame::OnClicked(MergeBoardIdent::FlowerGarden);
}

Task<> PlantBookPopup::GoToPlant() {
  Close();
  if (_fromTutorial) co_return;
  _viewManager->HideAll();
  // This plant offers no choice in the lobby, so the way ends at the lobby screen instead of going
  // through LeadToPlant.
  if (event_->LobbyObjectItem == PlantWithoutPlace)
    co_return ScreenController::Instance->Transition(ScreenState::Lobby);
  co_await PeriodicalEventController::LeadToPlant(event_->LobbyObjectItem);
}

// --- One event

void PeriodicalBookPopup::Show(bool instantAction, const ViewArguments& args) {
  BasePopup::Show(instantAction, args);
  const auto present = _eventManager->GetEventData();
  // Without an argument the present event's plants are shown, and between events those of
  // zhiwu_lianhua.
  const ItemCategory plants = args.Get(
      0, present ? DataItem::GetItemCategoryInfo(present->ItemCategory) : ItemCategory::zhiwu_lianhua);
  PeriodicalBookItemView::ShowAllBelow(Object(), plants);
  ShowIf(_goClose, args.Get(1, true));
  ShowIf(_goNext, !args.Get(1, true));
  SetDescription();
  _eventManager->CheckShowPassEndPopup();
  if (const auto event = PeriodicalEventController::GetEventOf(plants)) _eventObject->Show(event->Key);
}

// Speaks of the present event even when Show was given another one's plants. The text is _5 once
// the last plant is owned, else the plain one after GardenQuest and _2 before it; the date is _3
// with the end day, or _4 when there is no event. Choosing _5 also sets IsEventCompleteCheck.
void PeriodicalBookPopup::SetDescription() {
  const std::string info = "Popup_Desc_EventBotanicalGarden_Info";
  const auto event = _eventManager->GetEventData();
  if (event && _eventManager->HasLastItem(*event)) {
    I2Format(_txtDesc, info + "_5");
    _eventManager->GetEventLocalData().IsEventCompleteCheck = true;
  } else {
    const bool hasGarden = LobbyEventController::AreCompleted({PeriodicalEventController::GardenQuest});
    I2Format(_txtDesc, hasGarden ? info : info + "_2");
  }
  if (!event) return I2Format(_txtDate, info + "_4");
  I2Format(_txtDate, info + "_3", MonthAndDay(_eventManager->GetEventEndTime()),
           _eventManager->GetEventPassDayOfWeekStr(true));
}

}  // namespace Vestra
