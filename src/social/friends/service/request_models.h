#pragma once

#include "social/friends/user_model.h"

// What other players have sent, as the backend's notifications tell it.
namespace Vestra {

class BaseRequestModel : public platform::Counted {
 public:
  platform::Ptr<UserModel> From;  // none until the sender is known
  platform::Ptr<UserModel> To;
  std::string RequestKey;  // the id of the notification

 protected:
  BaseRequestModel(platform::Ptr<UserModel> from, platform::Ptr<UserModel> to, std::string requestKey)
      : From(std::move(from)), To(std::move(to)), RequestKey(std::move(requestKey)) {}
};

class FriendRequestModel final : public BaseRequestModel {
 public:
  FriendRequestModel(platform::Ptr<UserModel> from, platform::Ptr<UserModel> to, std::string requestKey)
      : BaseRequestModel(std::move(from), std::move(to), std::move(requestKey)) {}

  std::string SenderId, FriendSource;
  int FriendRequestStatus = 0;
};

class GiftRequestModel final : public BaseRequestModel {
 public:
  GiftRequestModel(platform::Ptr<UserModel> from, platform::Ptr<UserModel> to, std::string requestKey,
                   const FriendPayload::Gift& gift)
      : BaseRequestModel(std::move(from), std::move(to), std::move(requestKey)),
        GiftID(gift.gift_id),
        RegDate(LocalTimeOf(gift.reg_timestamp)),
        ExpireDate(LocalTimeOf(gift.expire_timestamp)) {}

  std::string SenderID, GiftID;
  platform::DateTime RegDate, ExpireDate;

 private:
  static platform::DateTime LocalTimeOf(std::int64_t unixSeconds) {
    return platform::DateTime::FromUnixSeconds(static_cast<double>(unixSeconds)).ToLocal();
  }
};

struct GiftModel {
  std::string PlayerId, GiftId, GiftRequestKey;
};

}  // namespace Vestra
