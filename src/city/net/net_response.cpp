/*
 * Maps each failure to the status with which Network ends the connection, and writes it out as
 * text for logs and messages. Just ServerError looks at a code; SystemError goes by its group.
 */
#include "city/net/net_response.h"

#include "platform/object/errors.h"

namespace Ostrel {

using namespace platform;

// WhyNoAnswer() sets the group Network when no network was reachable as the request failed; the
// other groups end as an unknown error.
NetStatus SystemError::Status() const {
  return ErrorGroup == RequestErrorGroup::Network ? NetStatus::Disconnect : NetStatus::UnknownError;
}

NetStatus ServerError::Status() const {
  // Without a code this is 0, which matches no case, so it ends as OtherServerError, as
  // ERROR_CHECK_PAYMENT does.
  switch (Code.value_or(0)) {
    case NetEnums::ERROR_SESSION:
      return NetStatus::ErrorSession;
    case NetEnums::ERROR_SIGN:
      return NetStatus::Sign;
    case NetEnums::ERROR_BANNED:
      return NetStatus::Banned;
    case NetEnums::ERROR_MSGINDX:
      return NetStatus::MSGINDX;
    case NetEnums::ERROR_TECH_WORK:
      return NetStatus::TechWork;
    case NetEnums::ERROR_WRONG_VERSION:
      return NetStatus::WrongVersion;
    default:
      return NetStatus::OtherServerError;
  }
}

std::string ServerError::DataText() const {
  return AdditionalData ? AdditionalData->ToJson() : std::string();
}

std::string SystemError::ToString() const { return Format("[SystemError {{ Msg: \"{}\"}}]", Msg); }
std::string ServerError::ToString() const {
  return Format("[ServerError {{ Msg: \"{}\", Code: {}, Data: {}}}]", Msg, Code ? std::to_string(*Code) : "",
                DataText());
}
std::string ClientError::ToString() const { return Format("[ClientError {{ Msg: \"{}\"}}]", Msg); }
std::string ProxyResponce::ToString() const { return Format("[ProxyResponce {{ Msg: \"{}\"}}]", Msg); }

}  // namespace Ostrel
