/*
 * Declares the parts of the picture picker: an image of the current picture, one selectable item,
 * a row of items and the scrolling picker itself. The picker is the source of its list and hands
 * each row a group of indexes; items reach back to it when tapped. The chosen index is static, so
 * items and popups read it without holding the picker.
 */
#pragma once

#include "core/widgets/lists/scroll_rows.h"
#include "platform/object/ordered_map.h"
#include "platform/ui/layout/recycling_list.h"

namespace platform {
class Button;
class GreyEffect;
class Image;
}  // namespace platform

namespace Vestra {

class ProfileImageScrollerView;

// The image beside it shows the picture that the player has chosen.
class ProfileImage final : public platform::Component {
 public:
  static void Describe(platform::Description<ProfileImage>);

 private:
  void OnEnable() override;
};

// One picture, by its index.
class ProfileImageItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<ProfileImageItemView>);

  static platform::Ref<ProfileImageItemView> Spawn(platform::SceneObject& parent);
  static void Despawn(platform::SceneObject& item);  // what the pools do not know is destroyed

  int Index() const { return index_; }
  void SetData(int index, platform::Ref<ProfileImageScrollerView> picker = {});
  void Refresh();
  void SetSelected(bool on);
  void SetSelectedBg(bool on);
  void SetLocked(bool on);
  void SetTouchable(bool on);
  void OnImageSelected();

 private:
  void OnWake() override;

  platform::Ref<platform::Image> Img_Profiles;
  // The order of Selected matters: SetSelectedBg switches its first entry alone, while SetSelected
  // switches them all.
  std::vector<platform::Ref<platform::SceneObject>> Selected, Obj_Locked;
  std::vector<platform::Ref<platform::GreyEffect>> lockGray;
  platform::Ref<platform::Button> Btn_Selected;
  platform::Ref<ProfileImageScrollerView> _uiScrollerProfileImage;
  int index_ = 0;
};

class ProfileImageRowItemView final : public platform::ListCell {
 public:
  static void Describe(platform::Description<ProfileImageRowItemView>);

  void SetView(ProfileImageScrollerView& picker, const EnhancedScrollerCellRow<int>& indexes);
  void RefreshCellView() override;

 private:
  void DespawnItems(const EnhancedScrollerCellRow<int>& kept);
  // Keyed by picture index, so a picture can appear once in a row, and SetView can find the view
  // it already has.
  platform::OrderedMap<int, platform::Ref<ProfileImageItemView>> profileItems;
};

// All pictures, of which the player chooses one of his own.
class ProfileImageScrollerView final : public platform::Extends<platform::Component, platform::IListSource> {
 public:
  static void Describe(platform::Description<ProfileImageScrollerView>);

  // Shared by all pickers. It survives the closing of a popup and holds an unsaved choice until
  // SetDatas resets it.
  static inline int SelectedIndex = 0;
  platform::Event<int> RefreshProfileViewEvent;

  void SetDatas();
  void SetSelected(int index);
  void ReloadData() { _scroller->ReloadData(); }
  void RefreshActiveCellViews() { _scroller->RefreshActiveCellViews(); }

  // Counts rows, not pictures.
  int GetNumberOfCells(platform::RecyclingList&) override { return dataSet.Count(); }
  float GetCellViewSize(platform::RecyclingList&, int) override;
  platform::ListCell& GetCellView(platform::RecyclingList& list, int row) override;

 private:
  // The number of pictures in a row, not of rows: 9 pictures fill rows of 4, 4 and 1.
  static constexpr int rowCount = 4;

  platform::Ref<ProfileImageRowItemView> cellView;
  platform::Ref<platform::RecyclingList> _scroller;
  EnhancedScrollerCellDataSet<int> dataSet{rowCount};
};

}  // namespace Vestra
