#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/draw/texture.h"
#include "platform/loop/task.h"
#include "platform/object/enum.h"
#include "platform/stream/property.h"

// Another game of the publisher's, shown in this one.
namespace Vestra::CrossPromotion {

ENUM(CROSS_PROMOTION_DISPLAY_PLACE, lobby_icon);

// What the service answers.
struct GameAdsTeleportResponse {
  static void Describe(platform::Description<GameAdsTeleportResponse>);
  struct Data {
    static void Describe(platform::Description<Data>);
    int app_id = 0;
    std::string app_nick;
    int target_app_id = 0;
    int show_lobby_icon_on = 0;  // 1: the lobby has a button for it
    int show_life_zero_on = 0;
    int show_fail_lobby_on = 0;
    std::string url;
    std::string banner_image, icon_image;  // addresses
  };
  bool success = false;
  Data data;
};

struct GameAdsTeleportData final : platform::Counted {
  GameAdsTeleportResponse::Data Data;
  platform::Ptr<platform::Texture> Icon, Banner;
  std::string Url;  // tells the other game where its player came from
};

class GameAdsTeleport final : public platform::Counted {
 public:
  static platform::Ref<GameAdsTeleport> Instance();  // made at its first use
  static void ReloadDomain();                        // the next use makes a new one

  // Empty until everything about the other game has arrived, its pictures too.
  const platform::Property<platform::Ptr<GameAdsTeleportData>>& Data() const { return data_; }

  void Init(std::string appKey, std::string_view cmd, std::string_view platform,
            CROSS_PROMOTION_DISPLAY_PLACE creative);
  platform::Task<> OnSuccess(std::string json);

 private:
  platform::Task<> Request(std::string form);
  static platform::Task<platform::Ptr<platform::Texture>> DownloadImage(std::string url);

  platform::Property<platform::Ptr<GameAdsTeleportData>> data_;
  CROSS_PROMOTION_DISPLAY_PLACE creative_{};
  std::string appkey_;
};

}  // namespace Vestra::CrossPromotion
