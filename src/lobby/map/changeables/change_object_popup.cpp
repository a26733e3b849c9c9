#include "lobby/map/changeables/change_object_popup.h"

#include "core/resources/atlas_config.h"
#include "core/widgets/bubbleup_notice.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/dialogues/dialogue_data_local.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/events/points/point_badges.h"
#include "lobby/map/changeables/change_object_controller.h"
#include "lobby/passes/periodical/periodical_widgets.h"
#include "merge/board/flower_garden/flower_garden_inventory_controller.h"
#include "merge/board/item_collection_controller.h"
#include "merge/guide/guide_hand.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_object_data_local.h"
#include "savedata/tables/items/item_data_utils.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/game_log.h"
#include "scene/localized_text.h"
#include "scene/scene_game.h"
#include "scene/text_binding.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ChangeObjectItemView) {
  BASE(Component);
  FIELDS(bg, Img_Object, Img_ObjectLack, Text_ItemCount, Go_NewTag, Go_LackObj, Go_Selected, Go_ItemCount);
  FIELDS(_uiCanEarnEventPointsObj, _periodicalPoints);
  OPERATIONS(OnClicked);
}
DESCRIBE(ChangeObjectPopup) {
  BASE(BasePopup);
  FIELDS(_uiItemChangeObjects, _uiItemChangeLobbyObjectMsgs, ScrollView_Item, ScrollView_Object);
  FIELDS(Go_Tutorial, Text_GuideDialogue, _goPanelText, _textTitle, _textDesc, _btnSelect, _btnCancel,
         _btnBack);
  OPERATIONS(OnBGClicked, OnSelect, OnCancel, Test_Show);
}
DESCRIBE(ChangeObjectEffect) {
  BASE(Component);
  FIELDS(spawnedTime);
}

namespace {

constexpr int afterFirstPlanting = 3760099, afterFirstRefusal = 3760098;

void GiveFirstFlowers() {
  TheSave().DialogueData->AddCompletedOneTime(DialogueController::ChangeableTutorialGroup);
  constexpr ItemType tulip = ItemType::hua_yujinxiang_04;
  for (int count = 0; count < 2; ++count) FlowerGardenInventoryController::Instance->AddItem(tulip);
  if (!ItemCollectionController::Instance->HasCollection(tulip))
    ItemCollectionController::Instance->AddCollection(tulip);
}

}  // namespace

// --- One look

bool ChangeObjectData::IsLack() const {
  return IsFlower() && ItemDataUtils::GetTotalUsableItemCount(ItemType) < NeedCount;
}

bool ChangeObjectData::IsNeedUnlock() const {
  if (IsFlower()) return !ItemCollectionController::Instance->HasCollection(ItemType);
  return !ObjectKey.empty() && !TheSave().LobbyObjectData->HaveObject(ObjectKey);
}

void ChangeObjectItemView::SetObject(const ChangeObjectData& data) {
  _dataChangeObject = data;
  Go_ItemCount->SetActive(data.IsFlower() && !data.IsNeedUnlock());
  Go_LackObj->SetActive(data.IsLack());
  Img_ObjectLack->Object().SetActive(data.IsNeedUnlock());
  _uiCanEarnEventPointsObj->Object().SetActive(GetPoint() > 0);
  _uiCanEarnEventPointsObj->SetText(GetPoint());
  _periodicalPoints->SetText(data.IsFlower() ? GetPeriodicalEventPoint() : 0);
  if (data.IsFlower()) return ShowFlower();
  AtlasConfig& pictures = *AtlasConfig::Instance;
  Img_Object->SetSprite(data.ImageKey.empty() ? pictures.GetLobbyObjectIcon(data.ObjectKey)
                                              : pictures.GetLobbyObject(data.ImageKey));
  Img_ObjectLack->SetSprite(Img_Object->GetSprite());
  Go_NewTag->SetActive(TheSave().LobbyObjectData->IsNewObject(data.ObjectKey));
}

void ChangeObjectItemView::ShowFlower() {
  const ChangeObjectData& flower = _dataChangeObject;
  Img_Object->SetSprite(AtlasConfig::Instance->GetItemIcon(flower.ItemType));
  Img_ObjectLack->SetSprite(Img_Object->GetSprite());
  Text_ItemCount->SetText(Format("<color={}>{}</color>/{}", flower.IsLack() ? "#b72f2f" : "#2e9916",
                                 ItemDataUtils::GetTotalUsableItemCount(flower.ItemType), flower.NeedCount));
  Go_NewTag->SetActive(ItemCollectionController::Instance->IsNewChangeable(flower.ItemType));
}

void ChangeObjectItemView::CheckSelected(bool onOff) {
  bg->Object().SetLocalScale(Vector3::One * (onOff ? 1 : 0.7f));
  Go_Selected->SetActive(onOff);
  if (!onOff) return;
  const ChangeObjectData& look = _dataChangeObject;
  if (look.IsFlower() && ItemCollectionController::Instance->IsNewChangeable(look.ItemType))
    ItemCollectionController::Instance->SetChangeable(look.ItemType);
  if (TheSave().LobbyObjectData->IsNewObject(look.ObjectKey))
    TheSave().LobbyObjectData->SelectObject(look.ObjectKey);
}

int ChangeObjectItemView::GetPoint() const {
  const ChangeObjectData& look = _dataChangeObject;
  if (!look.IsFlower() ||
      LobbyEventController::GetCurrentEvents(EventPointEarnedCategory::FlowerPlanting).empty())
    return 0;
  const auto ownEvent = LobbyEventController::IsBoosterFlower(look.ItemType);
  return look.NeedCount *
         (ownEvent ? ownEvent->FlowerItemPoint : ChangeObjectController::EventPointsOf(look.ItemType));
}

int ChangeObjectItemView::GetPeriodicalEventPoint() const {
  return ChangeObjectController::LeavesOf(_dataChangeObject.ItemType) * _dataChangeObject.NeedCount;
}

void ChangeObjectItemView::OnClicked() {
  PlayClick();
  Object().FindAbove<ChangeObjectPopup>()->OnClick(_dataChangeObject);
}

// --- Opening

void ChangeObjectPopup::Construct() {
  View->OnShowStart.Add(this, &ChangeObjectPopup::OnStartShow);
  View->OnHideStart.Add(this, [this] {
    // When a dialogue or another popup sweeps it away, the look that was being tried must not stay.
    if (IsShown() && _changeObjectManager) _changeObjectManager->CancelChange();
  });
}

void ChangeObjectPopup::OnStartShow() {
  BasePopup::OnStartShow();
  Publish(UIViewPush{View});
}

void ChangeObjectPopup::OnStartHide() {
  BasePopup::OnStartHide();
  Publish(UIViewPop{View});
}

void ChangeObjectPopup::Begin(Ref<GDEChangeableObjectData> data, bool fromTutorial) {
  _gdeChangeableObject = data;
  _btnSelect->SetActive(bool(data));
  _btnCancel->SetActive(bool(data));
  _btnBack->SetActive(!data);
  _goPanelText->SetActive(false);
  AppUtils::I2Format(_textTitle, data ? "UIChangeObject_Title" : "UIChangeObject_Preview");
  GuideHandClick::Despawn();
  _fromTutorial = fromTutorial;
  _isClicked = _isFinished = false;
  SelectedIndex = -1;
  SelectedItemType = ItemType::None;
  _datas.clear();
}

void ChangeObjectPopup::SetView(GDEChangeableObjectData& data, bool fromTutorial) {
  Begin(data, fromTutorial);
  if (fromTutorial) GiveFirstFlowers();
  ListLooks();
  if (!data.NeedLobbyObjects.empty()) {
    SelectedIndex = _changeObjectManager->GetCurrentIndex();
    _changeObjectManager->SetChangeableInfo(SelectedIndex);
  }
  Open();
}

void ChangeObjectPopup::SetView(const std::string& subDesc) {
  Begin(nullptr, false);
  if (!subDesc.empty() && AppUtils::CheckI2Key(subDesc)) {
    _goPanelText->SetActive(true);
    _textDesc->SetText(AppUtils::I2Format(subDesc));
  }
  Open();
}

void ChangeObjectPopup::Test_SetDatas(const std::vector<ItemType>& types,
                                      const std::vector<int>& needCounts) {
  Begin(nullptr, false);
  for (int i = 0; i < std::ssize(types); ++i) _datas.push_back({i, types[i], needCounts.at(i)});
  Open();
}

// What the player can have at once comes first.
void ChangeObjectPopup::ListLooks() {
  const GDEChangeableObjectData& row = *_gdeChangeableObject;
  if (!row.BaseLobbyObject.empty()) _datas.push_back({.ImageKey = row.BaseLobbyObject});
  for (int look = 0; look < std::ssize(row.NeedItemTypes); ++look) {
    ItemType flower{};
    if (!FromName(row.NeedItemTypes[look], flower) || look >= std::ssize(row.NeedItemCounts)) {
      AppUtils::Error(Format("The {} data has an invalid value of {}", row.Key, row.NeedItemTypes[look]));
    } else if (_changeObjectManager->OffersFlower(row, look)) {
      _datas.push_back({look, flower, row.NeedItemCounts[look]});
    }
  }
  for (int look = 0; look < std::ssize(row.NeedLobbyObjects); ++look) {
    if (_changeObjectManager->OffersDecoration(row, look))
      _datas.push_back({.Index = look, .ObjectKey = row.NeedLobbyObjects[look]});
  }
  std::ranges::stable_sort(_datas, {},
                           [](const auto& look) { return std::pair(look.IsNeedUnlock(), look.IsLack()); });
}

void ChangeObjectPopup::SetItems() {
  const auto fill = [&](const ItemViews& views, SceneObject& area, bool withFlowers) {
    std::vector<ChangeObjectData> looks = _datas;
    std::erase_if(looks, [&](const auto& look) { return look.IsFlower() != withFlowers; });
    area.SetActive(!looks.empty());
    for (std::size_t i = 0; i < views.size(); ++i) {
      views[i]->Object().SetActive(i < looks.size());
      if (i < looks.size()) views[i]->SetObject(looks[i]);
    }
  };
  fill(_uiItemChangeObjects, *ScrollView_Item, true);
  fill(_uiItemChangeLobbyObjectMsgs, *ScrollView_Object, false);
  RefreshViews();
}

void ChangeObjectPopup::RefreshViews() const {
  for (const ItemViews* views : {&_uiItemChangeObjects, &_uiItemChangeLobbyObjectMsgs}) {
    for (const auto& view : *views) {
      if (view->Object().IsSwitchedOn()) view->CheckSelected(view->Index() == SelectedIndex);
    }
  }
}

void ChangeObjectPopup::Open() {
  SetItems();
  _viewManager->HideAllExcept(ChangeObjectController::ViewName);
  Show();
  Go_Tutorial->SetActive(_fromTutorial);
  if (!_fromTutorial) return _textWriter->Init();
  _textWriter->StartWriter(*Text_GuideDialogue, AppUtils::I2Format("TUTORIAL_ChangeObject1"),
                           TheDialogues().TextSpeed, {this, [this] {
                                                        _isFinished = true;
                                                        StartNextTutorial();
                                                      }});
}

// --- The player

void ChangeObjectPopup::OnBGClicked() {
  _isClicked = true;
  StartNextTutorial();
}

void ChangeObjectPopup::StartNextTutorial() {
  if (!_isClicked || !std::exchange(_isFinished, false)) return;
  _textWriter->StartWriter(*Text_GuideDialogue, AppUtils::I2Format("TUTORIAL_ChangeObject2"),
                           TheDialogues().TextSpeed);
}

void ChangeObjectPopup::OnClick(const ChangeObjectData& itemData) {
  if (!IsShown() || !_gdeChangeableObject) return;
  OnBGClicked();
  SelectedIndex = itemData.Index;
  SelectedItemType = itemData.ItemType;
  _changeObjectManager->SetChangeableInfo(SelectedIndex);
  RefreshViews();
}

void ChangeObjectPopup::OnSelect() {
  if (!IsShown()) return;
  PlayClick();
  const bool isBed = !_gdeChangeableObject->NeedItemTypes.empty();
  if (isBed && SelectedIndex == -1) return ShowToast("UIChangeObject_SelectFlower");
  if (isBed && !ItemCollectionController::Instance->HasCollection(SelectedItemType))
    return ShowToast("UIChangeObject_NeedUnlockFlower");
  if (_changeObjectManager->CanChange()) return _changeObjectManager->Change();
  if (isBed)
    BubbleupNoticeView::Toast(
        AppUtils::I2Format("UIChangeObject_LackFlower", _changeObjectManager->GetLackCount()));
}

void ChangeObjectPopup::OnCancel() {
  if (!IsShown()) return;
  PlayClick();
  _changeObjectManager->CancelChange();
}

// --- Closing

void ChangeObjectPopup::TryHide(bool isChanged) {
  if (!IsShown()) return;
  OnStartHide();
  if (IsOpen()) Hide();
  if (_fromTutorial) return DialogueController::Play(isChanged ? afterFirstPlanting : afterFirstRefusal);
  if (isChanged && SelectedIndex != -1) NoteFirstChoice();
}

void ChangeObjectPopup::NoteFirstChoice() const {
  const GDEChangeableObjectData& row = *_gdeChangeableObject;
  if (SelectedItemType != ItemType::None) {
    if (ItemCollectionController::Instance->IsEverChosenChangeable(SelectedItemType)) return;
    ItemCollectionController::Instance->ChooseChangeable(SelectedItemType);
  } else {
    const std::string& decoration = row.NeedLobbyObjects.at(SelectedIndex);
    if (TheSave().LobbyObjectData->IsEverChosenObject(decoration)) return;
    TheSave().LobbyObjectData->ChooseObject(decoration);
  }
  ChangeObjectController::TryShowDialogue(row, SelectedIndex);
}

void ChangeObjectEffect::OnEnable() {
  InSeconds(spawnedTime, &TiesWhileActive(),
            [object = Ref(Object())] { UIPoolsManager::Instance->Despawn(object); });
}

}  // namespace Vestra
