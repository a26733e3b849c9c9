/*
 * Fills in who is asking when a question is made, and builds the address of a command. The values
 * are copied, so a later log-in doesn't change a question that exists already.
 */
#include "backend/api/request.h"

#include "backend/logins/login_platform_controller.h"
#include "core/constants/environment.h"
#include "core/time/time_util.h"
#include "savedata/document/identifiers.h"

namespace Vestra {

using namespace platform;

DESCRIBE(Recv) {
  FIELD(ResponseTimestamp).Named("responseTimestamp");
  FIELD(Header).Named("header");
  FIELD(Status).Named("status");
  FIELD(ResponseCode).Named("responseCode");
}

IRequest::IRequest(std::string url, const std::optional<LoginPlatformId>& platformLoginId)
    : url(std::move(url)),
      RequestTimestamp(TimeUtil::GetEpochTimestamp()),
      AppVersion(GlobalVars::Version()),
      UserID(UidController::Instance->Id),
      Platform(Defines::platform),
      device_id(DeviceIdController::Instance->DeviceId),
      version(GlobalVars::VersionNumber()) {
  const LoginPlatformController& current = TheLogins();
  // Given ids replace the current ones as a whole: if Facebook is empty in them, fb_uid is empty
  // even while the player is signed in there.
  fb_uid = platformLoginId ? platformLoginId->Facebook : current.FacebookId;
  gg_uid = platformLoginId ? platformLoginId->Google : current.GoogleId;
  apple_uid = platformLoginId ? platformLoginId->Apple : current.AppleId();
}

std::string IRequest::Command(std::string_view path) {
  // Nothing is put between the two parts, so "version" is passed without a slash.
  return EnvironmentData::ProductionEnv().CommandUrl + std::string(path);
}

}  // namespace Vestra
