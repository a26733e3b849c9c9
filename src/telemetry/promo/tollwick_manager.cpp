/*
 * Keeps the link to be shown for the running program, and its picture. TollwickManager fetches the
 * table of links at Init and with each hour, while FakeTollwickManager takes it from CONFIG_MOCK;
 * both hand it to CheckConfig, which picks one entry and starts PreloadImage. Config can therefore
 * have a link whose picture is not in CacheIcons yet.
 */
#include "telemetry/promo/tollwick_manager.h"

#include "core/constants/settings.h"
#include "core/helpers/debug.h"
#include "core/time/time_util.h"
#include "platform/data/json.h"
#include "platform/device/services.h"
#include "platform/net/downloaded_picture.h"
#include "platform/net/http_request.h"

namespace Vestra::Tollwick {

using namespace platform;

DESCRIBE(TollwickConfigData) { FIELDS(icon, url, name); }

namespace {

constexpr std::string_view DEFAULT_ID = "default";
constexpr float NET_TIMEOUT = 15;
constexpr double minutesUntilRenewed = 5;

constexpr std::string_view CONFIG_MOCK = R"({
  "other.town": {"icon": "https://promo.localhost/cottage.png", "url": "https://town.example/other", "name": "Other"},
  "default": {"icon": "https://promo.localhost/house.png", "url": "https://town.example/news", "name": "News"}
})";

}  // namespace

void BaseTollwickManager::CheckConfig(const TollwickConfigs& configs) {
  const Ref<Services> services = Services::Instance();
  auto found = configs.find(services ? services->device->packageId : std::string());
  if (found == configs.end()) found = configs.find(DEFAULT_ID);
  // When the table has neither the package nor "default", an earlier link is dropped too.
  config_ = found == configs.end() ? std::nullopt : std::optional(found->second);
  if (config_) PreloadImage(config_->icon).OwnedBy(this);
}

Task<> BaseTollwickManager::PreloadImage(std::string url) {
  // Pictures are kept by address, so an unchanged link loads nothing anew. A failed one is not
  // stored and is tried again at the next CheckConfig.
  if (cacheIcons_.Contains(url)) co_return;
  const auto request = New<HttpRequest>(url);
  request->Send();
  co_await request->Sent();
  std::optional<Bitmap> picture =
      request->HasSucceeded() ? DecodeDownloaded(request->Answer().body) : std::nullopt;
  if (picture) {
    cacheIcons_.Set(url, New<Sprite>(New<Texture>(std::move(*picture))));
  } else {
    Debug::LogError("[Tollwick] PreloadImage Faild: " + request->ErrorText());
  }
}

void TollwickManager::Init() {
  // Without this first fetch Config would stay empty until the hour turns.
  Fetch();
  TimeUtil::IntervalHour().Subscribe(this, &TollwickManager::Fetch);
}

void TollwickManager::Fetch() { RequestConfig().OwnedBy(this); }

Task<> TollwickManager::RequestConfig() {
  const auto request = New<HttpRequest>(Settings::Get().TOLLWICK_URL);
  request->limit = NET_TIMEOUT;
  request->Send();
  co_await request->Sent();
  if (!request->HasSucceeded()) {
    Debug::LogError("[Tollwick] Recv Error");
    co_return;
  }
  try {
    // The whole answer is read before CheckConfig starts, so a broken one leaves config_ with the
    // last link.
    CheckConfig(FromJson<TollwickConfigs>(request->Answer().body));
  } catch (const Error& error) {
    Debug::LogErrorFormat("[Tollwick] Async Config Error : \n {}", error.what());
  }
}

void FakeTollwickManager::Init() {
  Renew();
  intervalTime_ = DateTime::UtcNow();
  TimeUtil::IntervalRemainTime().Subscribe(this, [this] {
    // After 4.9 minutes this returns, after 5 the link is renewed.
    if ((DateTime::UtcNow() - intervalTime_).TotalMinutes() < minutesUntilRenewed) return;
    // Set before Renew, which puts this time into the url.
    intervalTime_ = DateTime::UtcNow();
    Renew();
  });
}

void FakeTollwickManager::Renew() {
  CheckConfig(FromJson<TollwickConfigs>(CONFIG_MOCK));
  // CheckConfig has just put the plain url back, so the endings don't pile up. The icon's address
  // stays the same, and a picture already in the cache is used again.
  if (config_) config_->url += Format("/?v{}", intervalTime_.Ticks());
}

}  // namespace Vestra::Tollwick
