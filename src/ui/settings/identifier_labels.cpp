/*
 * Fills two labels, one with the player's identifier and one with the version and build number.
 * The first is redrawn at each UserIdUpdate, the second is written once.
 */
#include "ui/settings/identifier_labels.h"

#include "core/constants/environment.h"
#include "core/helpers/debug.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "savedata/document/identifiers.h"
#include "telemetry/promo/build_info.h"

namespace Vestra {

using namespace platform;

DESCRIBE(UserIdText) {
  BASE(Component);
  FIELDS(_text);
}
DESCRIBE(GameVersionText) {
  BASE(Component);
  FIELDS(_text);
}

std::string VersionWithBuild() {
  std::string version = GlobalVars::Version();
  try {
    const std::string build = Builder::BuildInfo::BuildNumber();
    // The build is appended once it is known, so an exception from BuildNumber leaves the plain
    // version to be returned.
    if (!build.empty()) version += "(" + build + ")";
  } catch (const std::exception& error) {
    Debug::LogErrorFormat("Get BuildNumber Faild: {}", error.what());
  }
  return version;
}

void UserIdText::OnInjected() {
  UidController::UserIdUpdate::Receive().Subscribe(this, [this] { Show(); });
  // Covers an identifier that was there before the subscription.
  Show();
}

void UserIdText::Show() {
  const UidController& player = *UidController::Instance;
  if (_text) _text->SetText("UID." + player.Id);
  Object().SetActive(!player.EmptyId());
}

void GameVersionText::OnInjected() {
  if (_text) _text->SetText("Ver." + VersionWithBuild());
}

}  // namespace Vestra
