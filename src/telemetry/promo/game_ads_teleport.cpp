/*
 * Asks a service for another game to show and publishes it once it is complete. Init posts a form,
 * Request passes a good answer to OnSuccess, and that loads both pictures, builds the link and
 * sets data_, which others read through Data(). A failure on the way leaves data_ as it was.
 */
#include "telemetry/promo/game_ads_teleport.h"

#include "core/constants/settings.h"
#include "core/text/letters.h"
#include "platform/data/json.h"
#include "platform/net/downloaded_picture.h"
#include "platform/net/http_request.h"
#include "platform/object/places.h"

namespace Vestra::CrossPromotion {

using namespace platform;

DESCRIBE(GameAdsTeleportResponse::Data) {
  FIELDS(app_id, app_nick, target_app_id, show_lobby_icon_on, show_life_zero_on, show_fail_lobby_on, url);
  FIELDS(banner_image, icon_image);
}
DESCRIBE(GameAdsTeleportResponse) { FIELDS(success, data); }

namespace {
Ref<GameAdsTeleport> _instance;
}

Ref<GameAdsTeleport> GameAdsTeleport::Instance() {
  if (!_instance) {
    const auto made = New<GameAdsTeleport>();
    KeepWith(Program(), made);
    _instance = made;
  }
  return _instance;
}

// Empties the handle alone; the former object was given to Program() and is not removed here.
void GameAdsTeleport::ReloadDomain() { _instance = nullptr; }

void GameAdsTeleport::Init(std::string appKey, std::string_view cmd, std::string_view platform,
                           CROSS_PROMOTION_DISPLAY_PLACE creative) {
  // Both are set before the request, because OnSuccess reads them when it builds the link.
  appkey_ = std::move(appKey);
  creative_ = creative;
  Request("device=" + EscapeForQuery(platform) + "&app_key=" + EscapeForQuery(appkey_) +
          "&cmd=" + EscapeForQuery(cmd))
      .OwnedBy(this);
}

Task<> GameAdsTeleport::Request(std::string form) {
  const auto request = New<HttpRequest>(Settings::Get().crossPromotionUrl, HttpMethod::Post);
  request->headers = {{"Content-Type", "application/x-www-form-urlencoded"}};
  request->body = std::move(form);
  request->Send();
  co_await request->Sent();
  if (request->HasSucceeded()) co_await OnSuccess(request->Answer().body);
}

Task<> GameAdsTeleport::OnSuccess(std::string json) {
  const auto answer = FromJson<GameAdsTeleportResponse>(json);
  if (!answer.success) co_return;
  auto icon = DownloadImage(answer.data.icon_image), banner = DownloadImage(answer.data.banner_image);
  const auto shown = New<GameAdsTeleportData>();
  shown->Data = answer.data;
  shown->Icon = co_await icon;
  shown->Banner = co_await banner;
  // One missing picture holds back the whole offer.
  if (!shown->Icon || !shown->Banner) co_return;
  // The url from the service must already have its "?", as the first addition begins with "&". "U"
  // with the key "abc" and lobby_icon starts as "U&adgroup=ABC&creative=lobby_icon&c=ABC".
  shown->Url = Fill("{0}&adgroup={1}&creative={2}&c={1}&psid={1}&psn={1}&pssid={2}&pssn={2}&kw={2}",
                    answer.data.url, Ostrel::InCapitals(appkey_), creative_);
  data_.Set(shown);
}

Task<Ptr<Texture>> GameAdsTeleport::DownloadImage(std::string url) {
  const auto request = New<HttpRequest>(url);
  request->Send();
  co_await request->Sent();
  // A failed request and a picture that can't be decoded both end as null, which OnSuccess checks.
  auto picture = request->HasSucceeded() ? DecodeDownloaded(request->Answer().body) : std::nullopt;
  co_return picture ? New<Texture>(std::move(*picture)) : nullptr;
}

}  // namespace Vestra::CrossPromotion
