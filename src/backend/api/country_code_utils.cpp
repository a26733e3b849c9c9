#include "backend/api/country_code_utils.h"

#include "core/constants/settings.h"
#include "core/results/singletons.h"
#include "platform/data/json_object.h"
#include "platform/net/http_request.h"

namespace Vestra {

using namespace platform;

namespace {

struct KnownCountry final : Singleton<KnownCountry> {
  std::string Code;
};

}  // namespace

const std::string& CountryCodeUtils::GetCode() { return KnownCountry::Instance->Code; }

Task<std::string> CountryCodeUtils::AsyncCountryCodeUtils() {
  constexpr float secondsToAnswer = 7;
  if (!GetCode().empty()) co_return GetCode();
  const auto request = New<HttpRequest>(Settings::Get().CountryCodeUrl + Settings::Get().CountryCodeKey);
  request->limit = secondsToAnswer;
  request->Send();
  co_await request->Sent();
  if (request->HasSucceeded()) {
    try {
      KnownCountry::Instance->Code = JsonObject::Parse(request->Answer().body).GetText("countryCode");
    } catch (const Error&) {
      // The look-up is not worth a line in the log: the game does without.
    }
  }
  co_return GetCode();
}

}  // namespace Vestra
