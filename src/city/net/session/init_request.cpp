#include "city/net/session/init_request.h"

#include "app/main_controller.h"
#include "city/config/languages/localization.h"
#include "city/profile/profile_controller.h"
#include "core/constants/environment.h"
#include "core/text/html.h"
#include "platform/device/services.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

namespace {

int MinutesFromUtc() { return static_cast<int>(DateTime::Now().Offset().TotalMinutes()); }

JsonObject SuperRequest() {
  const ProfileController& player = TheProfile();
  return {{"avatar", player.AvatarName},
          {"city_name", Vestra::HtmlEncode(player.CityName)},
          {"message", player.Greeting},
          {"merge_udid", player.MergeUdid}};
}

JsonObject DataOf(const std::optional<DateTime>& testDate, bool superSession) {
  const JsonObject data{{"method", RequestMethod(NetworkRequetsSimple::Initialize).ToString()},
                        {"first_init", "1"},
                        {"version", Vestra::GlobalVars::Version()},
                        {"device_type", BaseRequest::GetDeviceType()},
                        {"device_model", TheDevice().model}};
  const NanigansManager& advertisement = Vestra::MainController::Instance->AdvertisingManager->Nanigans;
  if (advertisement.Initialized) {
    data.Add("srcint", NanigansManager::NanSrcID);
    data.Add("subid", advertisement.NanPid);
  }
  data.Add("social_data",
           JsonObject{{"timezone", MinutesFromUtc()},
                      {"language", InitRequest::MapClientLanguageToServer(Localization::CurrentLanguage())}});
  data.Add("appsflyer_id", ProfileController::getAppsFlyerId());
  if (superSession) data.Add("super_request", SuperRequest());
  if (testDate) {
    data.Add("test_date", static_cast<std::int64_t>((*testDate - DateTime(1970, 1, 1)).TotalSeconds()));
  }
  return data;
}

}  // namespace

InitRequest::InitRequest(const std::optional<DateTime>& testDate, bool superSession,
                         Vestra::Callback<NetResponse> callback)
    : BaseRequest(RequestActionType::execute, DataOf(testDate, superSession), std::move(callback)) {}

std::string_view InitRequest::MapClientLanguageToServer(Language language) {
  switch (language) {
    case Language::English:
    case Language::Longlish:
      return "en";
    case Language::French:
      return "fr";
    case Language::German:
      return "de";
    case Language::Russian:
      return "ru";
    case Language::Spanish:
      return "es";
    case Language::Italian:
      return "it";
    case Language::Portuguese:
      return "pt";
    case Language::Turkish:
      return "tr";
    case Language::Arabic:
      return "ar";
    case Language::Chinese:
    case Language::ChineseTraditional:
      return "zh";
    case Language::Japanese:
      return "ja";
    case Language::Korean:
      return "ko";
    case Language::Dutch:
      return "nl";
  }
  Vestra::Report::Error("enum value mapping not implemented");
  return "en";
}

}  // namespace Ostrel
