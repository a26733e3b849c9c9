#pragma once

#include <string>

#include "city/entities/direction.h"
#include "city/net/base_request.h"
#include "city/profile/award_controller.h"

// What many calls to the server have in common.
namespace Ostrel {

// The kinds of amounts whose changes the games report.
ENUM(CheatType, experience, money, cash, bingo, energy, expedition_energy, item);
ENUM(MainTrackType, bingo);

// One thing on the player's map, as the server knows it.
struct EntityOnMap {
  int SceneId = 0;   // of this one
  int EntityId = 0;  // of its kind
  int x = 0, y = 0;
  Direction Facing = Direction::none;
  std::string Location;
  bool Stored = false;  // in the warehouse
  bool Enabled = true;
};

namespace NetworkRequests {

using RequestPtr = platform::Ptr<Request>;
template <class... Arguments>
using Callback = Vestra::Callback<Arguments...>;

// A member that is sent only when it has a value.
template <class T>
platform::JsonObject With(platform::JsonObject data, std::string_view name, const std::optional<T>& value) {
  if (value) data.Add(name, *value);
  return data;
}
// One that is sent only as true.
inline platform::JsonObject WithTrue(platform::JsonObject data, std::string_view name, bool value) {
  if (value) data.Add(name, true);
  return data;
}

// Of awards that belong to a promotion; stop: to the last stage of its chain.
inline platform::JsonObject ForPromotion(platform::JsonObject data, std::optional<int> promotionId,
                                         bool stop) {
  return WithTrue(With(std::move(data), "promotion_id", promotionId), "stop", promotionId && stop);
}

inline RequestPtr Call(const RequestMethod& method, platform::JsonObject data = {}) {
  return platform::New<Request>(method, std::move(data));
}

// take(answer) reads the answer. What it cannot read fails the request.
template <class F>
RequestPtr Reading(const RequestMethod& method, platform::JsonObject data, F take) {
  class ReadingRequest final : public Request {
   public:
    ReadingRequest(const RequestMethod& method, platform::JsonObject data, F take)
        : Request(method, std::move(data)), take_(std::move(take)) {}

   protected:
    platform::Ptr<NetworkError> ProcessResponse(const platform::JsonObject& response) override {
      take_(response);
      return {};
    }

   private:
    F take_;
  };
  return platform::New<ReadingRequest>(method, std::move(data), std::move(take));
}
// The same, but only when somebody wants the answer.
template <class CallbackType, class F>
RequestPtr Ask(const RequestMethod& method, platform::JsonObject data, const CallbackType& callback, F take) {
  return Reading(method, std::move(data), [callback, take](const platform::JsonObject& answer) {
    if (callback) take(answer);
  });
}
// The callback takes the answer as it is.
inline RequestPtr Ask(const RequestMethod& method, platform::JsonObject data,
                      const Callback<platform::JsonObject>& callback) {
  return Ask(method, std::move(data), callback, callback);
}

// It does not wait for its batch to fill.
inline RequestPtr AtOnce(RequestPtr request) {
  request->IsUrgent = true;
  return request;
}

// The "awards" of an answer; empty when there are none.
Resources AwardsOf(const platform::JsonObject& answer);
inline RequestPtr AskAwards(const RequestMethod& method, platform::JsonObject data,
                            const Callback<Resources>& callback) {
  return Ask(method, std::move(data), callback,
             [callback](const platform::JsonObject& answer) { callback(AwardsOf(answer)); });
}

std::vector<int> IntsOf(const platform::JsonObject& answer, std::string_view name);  // raises without a list

}  // namespace NetworkRequests

}  // namespace Ostrel
