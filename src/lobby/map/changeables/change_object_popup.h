#pragma once

#include "core/constants/items.h"
#include "lobby/dialogues/text_writer.h"
#include "ui/popups/base_popup.h"

namespace platform {
class Button;
class Image;
}  // namespace platform

namespace Vestra {

class CanEarnPeriodicalEventPointView;
class CanEarnEventPointsObjView;
class ChangeObjectController;
class GDEChangeableObjectData;

// One look on offer: a flower, a decoration, or the object as it is by itself.
struct ChangeObjectData {
  int Index = -1;
  Vestra::ItemType ItemType = Vestra::ItemType::None;
  int NeedCount = 0;
  std::string ObjectKey, ImageKey;

  bool IsFlower() const { return ItemType != Vestra::ItemType::None; }
  bool IsLack() const;
  bool IsNeedUnlock() const;
};

class ChangeObjectItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<ChangeObjectItemView>);

  void SetObject(const ChangeObjectData& data);
  void CheckSelected(bool onOff);
  int Index() const { return _dataChangeObject.Index; }
  int GetPoint() const;
  int GetPeriodicalEventPoint() const;
  void OnClicked();

 private:
  void ShowFlower();

  platform::Ref<platform::Image> bg, Img_Object, Img_ObjectLack;
  platform::Ref<platform::Text> Text_ItemCount;
  platform::Ref<platform::SceneObject> Go_NewTag, Go_LackObj, Go_Selected, Go_ItemCount;
  platform::Ref<CanEarnEventPointsObjView> _uiCanEarnEventPointsObj;
  platform::Ref<CanEarnPeriodicalEventPointView> _periodicalPoints;
  ChangeObjectData _dataChangeObject;
};

// The looks of an object of the garden, to try and to keep. It also tells of the decorations in a pack. It
// lies beside the garden rather than over it, and so takes no part in the stack.
class ChangeObjectPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<ChangeObjectPopup>);

  void SetView(GDEChangeableObjectData& data, bool fromTutorial);
  void SetView(const std::string& subDesc);  // a pack
  void TryHide(bool isChanged);

  void OnClick(const ChangeObjectData& itemData);
  void OnBGClicked();
  void OnSelect();
  void OnCancel();

  void Test_SetDatas(const std::vector<ItemType>& types, const std::vector<int>& needCounts);
  void Test_Show() { Test_SetDatas({ItemType::huayuan_shoutao_03}, {3}); }

 private:
  using ItemViews = std::vector<platform::Ref<ChangeObjectItemView>>;

  void Construct() override;
  void OnStartShow() override;
  void OnStartHide() override;
  void Begin(platform::Ref<GDEChangeableObjectData> data, bool fromTutorial);
  void ListLooks();
  void SetItems();
  void RefreshViews() const;
  void Open();
  void StartNextTutorial();
  void NoteFirstChoice() const;

  ItemViews _uiItemChangeObjects, _uiItemChangeLobbyObjectMsgs;  // for flowers, and for the others
  platform::Ref<platform::SceneObject> ScrollView_Item, ScrollView_Object, Go_Tutorial, _goPanelText;
  platform::Ref<platform::SceneObject> _btnSelect, _btnCancel, _btnBack;
  platform::Ref<platform::Text> Text_GuideDialogue, _textTitle, _textDesc;
  platform::Need<ChangeObjectController> _changeObjectManager;

  platform::Ref<GDEChangeableObjectData> _gdeChangeableObject;  // none for a pack
  std::vector<ChangeObjectData> _datas;
  int SelectedIndex = -1;
  ItemType SelectedItemType = ItemType::None;
  const platform::Ptr<TextWriter> _textWriter = platform::New<TextWriter>();
  bool _fromTutorial = false, _isClicked = false, _isFinished = false;
};

// Goes back to its pool after its time.
class ChangeObjectEffect final : public platform::Component {
 public:
  static void Describe(platform::Description<ChangeObjectEffect>);
  float GetSpawnedTime() const { return spawnedTime; }

 private:
  void OnEnable() override;

  float spawnedTime = 1;
};

}  // namespace Vestra
