/*
 * Runs three messages of the title: a newer version, a closed account and a permission. Each shows
 * or hides the UIView on its own object. The update popup tells of its closing through _isHidden,
 * while the account popup keeps the bare number in _id, so that the copy button leaves out the
 * prefix that the text shows.
 */
#include "ui/title/title_popups.h"

#include "city/profile/profile_controller.h"
#include "core/constants/environment.h"
#include "platform/device/services.h"
#include "platform/object/described.h"
#include "platform/stream/timing.h"
#include "platform/ui/ui_view.h"
#include "savedata/document/identifiers.h"

namespace Vestra {

using namespace platform;

DESCRIBE(UpdateTitlePopup) {
  BASE(Component);
  FIELDS(_buttonUpdate, btn_Hides);
}
DESCRIBE(BannedTitlePopup) {
  BASE(Component);
  FIELDS(_buttonSupport, _buttonCopy, _textUID);
}
DESCRIBE(ApplePermissionPopup) {
  BASE(Component);
  FIELDS(_buttonOK);
}

// --- A newer version

void UpdateTitlePopup::OnWake() {
  _buttonUpdate->OnClick.Add(this, &UpdateTitlePopup::MoveToStore);
  for (const Ref<Button>& button : btn_Hides) button->OnClick.Add(this, &UpdateTitlePopup::Hide);
}

void UpdateTitlePopup::MoveToStore() { GameStoreUtils::MoveToStore(); }

void UpdateTitlePopup::Show(bool isForceUpdate) {
  if (!HasObject()) return;
  Object().Find<UIView>()->Show();
  // A new property instead of Set(false): whoever shares the earlier one keeps its final true.
  _isHidden = Property<bool>(false);
  // Set both ways, so that an optional update after a forced one gets its buttons back.
  for (const Ref<Button>& button : btn_Hides) button->Object().SetActive(!isForceUpdate);
}

bool UpdateTitlePopup::IsOpen() const { return Object().IsActive() && !_isHidden.Get(); }

void UpdateTitlePopup::Hide() {
  _isHidden.Set(true);
  Object().Find<UIView>()->Hide();
}

// --- A closed account

void BannedTitlePopup::OnStart() {
  _buttonSupport->OnClick.Add(this, &BannedTitlePopup::MoveToSupport);
  _buttonCopy->OnClick.Add(this, [this] { TheDevice().SetClipboard(_id); });
}

void BannedTitlePopup::Show() {
  if (!HasObject()) return;
  Object().Find<UIView>()->Show();
  RefreshInfo();
}

void BannedTitlePopup::RefreshInfo() {
  // Until the player has an id, the profile's MergeUdid takes its place and the prefix changes
  // with it. Call this again once the id is there.
  const UidController& player = *UidController::Instance;
  const bool isKnown = !player.EmptyId();
  _id = isKnown ? player.Id : Ostrel::TheProfile().MergeUdid;
  _textUID->SetText((isKnown ? "UID: " : "IMEI: ") + _id);
}

void BannedTitlePopup::MoveToSupport() { PlatformURLUtils::MoveToFaceBookSupport(); }

// --- Permissions

void ApplePermissionPopup::OnStart() {
  // Only the first click counts, so the delayed flag is set up once from here.
  ValuesOf(_buttonOK->OnClick, *_buttonOK).First().Subscribe(this, [this] { OnClickRun(); });
}

Task<> ApplePermissionPopup::CheckAndShow() { co_return; }

void ApplePermissionPopup::OnClickRun() {
  Object().Find<UIView>()->Hide();
  InSeconds(0.5f, this, [this] { _isFinished = true; });
}

}  // namespace Vestra
