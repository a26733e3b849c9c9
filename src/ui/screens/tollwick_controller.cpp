/*
 * Answers for the promoted link: its icon, whether following it still brings a reward, and opening
 * it. The manager supplies the config and the cached icons, while the followed links live in the
 * player's save.
 */
#include "ui/screens/tollwick_controller.h"

#include "core/collections/sequences.h"
#include "platform/device/services.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/player/tollwick_data_local.h"

namespace Vestra {

using namespace platform;

static std::vector<std::string>& FollowedLinks() { return TheSave().TollwickData->ShownUrls; }

void TollwickController::Initialize() {
  if (!std::exchange(_isInited, true)) _manager->Init();
}

bool TollwickController::RewardAvailable() const {
  return GetData() && !Contains(FollowedLinks(), GetData()->url);
}

Ptr<Sprite> TollwickController::GetIcon(const std::string& url) const {
  const Ptr<Sprite>* icon = _manager->CacheIcons().Find(url);
  return icon ? *icon : nullptr;
}

SignalStream TollwickController::ObsIconChanged() const {
  return _manager->CacheIcons().Changes().GatherPerFrame();
}

bool TollwickController::Goto(const std::string& url) {
  TheDevice().OpenAddress(url);
  // The test for a first visit must come before push_back, since afterwards the url would be found
  // each time.
  const bool isFirst = !Contains(FollowedLinks(), url);
  FollowedLinks().push_back(url);
  return isFirst;
}

}  // namespace Vestra
