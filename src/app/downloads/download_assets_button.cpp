/*
 * Shows a lobby button while content is missing and its quest is done, and opens the download
 * popup on a click. TrySetObject is the one place that decides: it runs on injection, when the
 * completed quests change in number, and when the popup reports completion.
 */
#include "app/downloads/download_assets_button.h"

#include "app/downloads/addressable_controller.h"
#include "app/downloads/download_popups.h"
#include "core/reactive/click_streams.h"
#include "platform/object/described.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"

namespace Vestra {

using namespace platform;

DESCRIBE(DownloadAssetsButton) {
  BASE(Component);
  FIELDS(_quest, verticalLayoutGroup);
}

void DownloadAssetsButton::OnInjected() {
  UniRxAssistant::OnClickSoundAsObservable(*Object().Find<Button>(), 0.25f).Subscribe(this, [this] {
    Open();
  });
  _questLocal = *_userData->Quest;
  TrySetObject();
  // Needed only while the button is held back; once it is shown, the popup's callback is what
  // takes it away.
  if (CantEnable()) _questLocal->Completed.SizeChanges().Subscribe(this, [this] { TrySetObject(); });
}

void DownloadAssetsButton::Open() {
  const auto popup = UIViewController::ShowView<DownloadAssetsPopup>("DownloadAssets");
  // The popup calls TrySetObject after a complete download, which finds nothing left to fetch and
  // hides the button.
  if (popup) popup->SetView({this, &DownloadAssetsButton::TrySetObject}, {}, false, {}, {});
}

bool DownloadAssetsButton::CantEnable() {
  return !(AddressableController::Instance->HasDownloadable() && _questLocal->Completed.Contains(_quest));
}

void DownloadAssetsButton::TrySetObject() {
  const bool wasShown = Object().IsSwitchedOn();
  const bool wanted = !CantEnable();
  SetObject(wanted);
  if (wanted != wasShown) LayoutUpdate();
}

void DownloadAssetsButton::SetObject(bool onOff) {
  if (!onOff) {
    Object().SetActive(false);
  } else if (Object().Find<LobbyHUDButton>()->IsShowed()) {
    Object().SetActive(true);
  }
}

void DownloadAssetsButton::LayoutUpdate() {
  if (verticalLayoutGroup) FindPlacesAnew().OwnedBy(this);
}

Task<> DownloadAssetsButton::FindPlacesAnew() {
  MarkLayout(verticalLayoutGroup->Object());
  RebuildLayout();
  // The layout has to settle before the buttons take over their new places; inactive ones are
  // included, or they would come back to old ones.
  co_await NextFrame();
  for (const auto& button : verticalLayoutGroup->Object().FindAllBelow<LobbyHUDButton>(Inactive::Include)) {
    button->UpdateInitPos();
  }
}

}  // namespace Vestra
