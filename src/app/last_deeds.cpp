#include "app/last_deeds.h"

#include <unistd.h>

#include "city/net/network_controller.h"
#include "platform/loop/frame.h"
#include "savedata/document/user_profile_save_server_controller.h"

namespace Vestra {

using namespace platform;

void SendLastDeeds() {
  constexpr double patience = 2;
  constexpr float step = 0.02f;
  const auto city = Ostrel::NetworkController::Instance;
  const auto cloud = UserProfileSaveServerController::Instance;
  if (city) city->SendCurrentBatch();
  if (cloud) cloud->SendNews();
  const auto isUnderWay = [&] { return (city && city->IsInProgress()) || (cloud && cloud->IsUploading()); };
  for (const double end = RealTime() + patience; isUnderWay() && RealTime() < end;) {
    RunFrame(step);
    usleep(static_cast<useconds_t>(step * 1e6f));
  }
}

}  // namespace Vestra
