/*
 * Draws profile pictures and lets the player pick one. ProfileImageScrollerView loads the
 * pictures, the list asks it for rows, and each row takes items from the pools and gives them an
 * index and the picker. A tap travels back from the item to the picker's SetSelected, which stores
 * the index, raises an event and refreshes the visible rows, so that the items compare themselves
 * with SelectedIndex again. Nothing here writes the choice to the save; that is left to whoever
 * reads SelectedIndex.
 */
#include "social/profile/profile_image_views.h"

#include "core/resources/atlas_config.h"
#include "core/widgets/bubbleup_notice.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/effects.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/player/profile_data_local.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/pools/ui_pools_manager.h"
#include "social/common/social_widgets.h"
#include "social/profile/profile_image_controller.h"
#include "social/profile/town_profile.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ProfileImage) { BASE(Component); }

void ProfileImage::OnEnable() {
  // The ties last while the object is active, so enabling it again doesn't pile up subscriptions.
  // The callback asks TownProfile for the picture instead of using the saved value directly.
  TheSave().ProfileData->Profile.Subscribe(TiesWhileActive(), [this] {
    Object().Find<Image>()->SetSprite(AtlasConfig::Instance->GetProfileIcon(TownProfile::ShownPicture()));
  });
}

// --- One picture

DESCRIBE(ProfileImageItemView) {
  BASE(Component);
  FIELDS(Img_Profiles, Selected, Obj_Locked, lockGray, Btn_Selected);
}

Ref<ProfileImageItemView> ProfileImageItemView::Spawn(SceneObject& parent) {
  return UIPoolsManager::Instance->Spawn<ProfileImageItemView>("ProfileImageItemView", true, &parent);
}

void ProfileImageItemView::Despawn(SceneObject& item) {
  if (!UIPoolsManager::Instance->IsSpawned(item)) return item.Destroy();
  // NewProfilePopup switches touch off on its items. The pool may hand the same object to the
  // picker next, where it has to react to taps again.
  if (const auto view = item.Find<ProfileImageItemView>()) view->SetTouchable(true);
  UIPoolsManager::Instance->Despawn(item);
}

void ProfileImageItemView::OnWake() {
  Btn_Selected->OnClick.Add(this, &ProfileImageItemView::OnImageSelected);
}

// The picker may be left out for items that are just looked at; a tap on an owned picture then
// plays its click and selects nothing.
void ProfileImageItemView::SetData(int index, Ref<ProfileImageScrollerView> picker) {
  index_ = index;
  _uiScrollerProfileImage = picker;
  Img_Profiles->SetSprite(AtlasConfig::Instance->GetProfileIcon(index));
  Refresh();
}

void ProfileImageItemView::Refresh() {
  // The order matters: SetLocked(true) also takes the selection marks away. The other way round, a
  // locked picture could end up marked as chosen.
  SetSelected(index_ == ProfileImageScrollerView::SelectedIndex);
  SetLocked(!ProfileImageController::Instance->HasImage(index_));
}

void ProfileImageItemView::SetSelected(bool on) {
  for (const auto& mark : Selected) mark->SetActive(on);
}

// Touches the first mark alone and leaves the rest as they are. at() throws if no mark is
// assigned.
void ProfileImageItemView::SetSelectedBg(bool on) { Selected.at(0)->SetActive(on); }

void ProfileImageItemView::SetLocked(bool on) {
  for (const auto& lock : Obj_Locked) lock->SetActive(on);
  for (const auto& grey : lockGray) grey->SetEnabled(on);
  if (on) SetSelected(false);
}

void ProfileImageItemView::SetTouchable(bool on) { Btn_Selected->SetEnabled(on); }

// A locked picture answers with the hint on how to earn it, and the current choice stays.
void ProfileImageItemView::OnImageSelected() {
  PlayClick();
  if (!ProfileImageController::Instance->HasImage(index_)) {
    BubbleupNoticeView::Toast(ProfileImageController::GetDescription(index_));
  } else if (_uiScrollerProfileImage) {
    _uiScrollerProfileImage->SetSelected(index_);
  }
}

// --- A row of them

DESCRIBE(ProfileImageRowItemView) { BASE(ListCell); }

void ProfileImageRowItemView::SetView(ProfileImageScrollerView& picker,
                                      const EnhancedScrollerCellRow<int>& indexes) {
  // Views that are no longer needed go back to the pool first, so the loop can take them again.
  // Indexes that stay keep their view.
  DespawnItems(indexes);
  for (const int index : indexes) {
    Ref<ProfileImageItemView>& item = profileItems[index];
    if (!item) item = ProfileImageItemView::Spawn(Object());
    item->SetData(index, picker);
    // Moving each one to the end in turn gives the children the order of the row. With 3 kept and
    // 7 new in a row {7, 3}, 7 goes last and then 3 behind it.
    item->Object().MoveLast();
  }
}

void ProfileImageRowItemView::DespawnItems(const EnhancedScrollerCellRow<int>& kept) {
  // Walks a copy, since erasing from the map being walked would invalidate the loop. Entries whose
  // view is already gone are erased too, even for a kept index, so SetView spawns a new one.
  for (const auto& [index, item] : auto(profileItems)) {
    if (item && std::ranges::count(kept, index) > 0) continue;
    if (item) ProfileImageItemView::Despawn(item->Object());
    profileItems.erase(index);
  }
}

void ProfileImageRowItemView::RefreshCellView() {
  for (const auto& [index, item] : profileItems) item->Refresh();
}

// --- The picker

DESCRIBE(ProfileImageScrollerView) {
  BASE(Component);
  FIELDS(cellView, _scroller);
}

void ProfileImageScrollerView::SetDatas() {
  // Starts from the saved picture each time, which drops a choice that was made earlier but never
  // saved.
  SelectedIndex = TheSave().ProfileData->Profile.Get();
  dataSet.Clear();
  for (const auto& row : ProfileImageController::Instance->GetOrderedList()) {
    // Pictures without an icon in the atlas are left out, so they take no place in a row.
    if (AtlasConfig::Instance->GetProfileIcon(row->Index)) dataSet.SetLastOrAdd(row->Index);
  }
  _scroller->SetSource(*this);
  ReloadData();
}

void ProfileImageScrollerView::SetSelected(int index) {
  SelectedIndex = index;
  // Listeners such as the preview in SetProfilePopup hear of the choice before the rows are
  // redrawn.
  RefreshProfileViewEvent.Raise(index);
  RefreshActiveCellViews();
}

float ProfileImageScrollerView::GetCellViewSize(RecyclingList&, int) { return HeightOf(*cellView); }

ListCell& ProfileImageScrollerView::GetCellView(RecyclingList& list, int row) {
  ProfileImageRowItemView& cell = list.TakeCell(cellView);
  cell.Object().SetName(Format("ProfileImageRowItemView_{}", row));
  cell.SetView(*this, dataSet[row]);
  return cell;
}

}  // namespace Vestra
