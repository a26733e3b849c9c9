#pragma once

#include <algorithm>
#include <vector>

#include "platform/object/enum.h"
#include "platform/stream/event.h"

namespace Ostrel {

ENUM(Socials, Facebook, GameCenter, GooglePlayGameServices, Default, Apple);

// The accounts under which the player is logged in.
class SocialController final : public platform::Counted {
 public:
  // handler(network, success), after every attempt. Who stands logged in already is told at once.
  template <class Owner, class F>
  void AddOnLoggedIn(Owner&& owner, F handler) {
    platform::Event<Socials, bool> now;
    now.Add(owner, handler);
    for (const Socials network : std::vector(loggedInSocials_)) now.Raise(network, true);
    onLoggedIn_.Add(owner, std::move(handler));
  }
  template <class Owner, class F>
  void RemoveOnLoggedIn(Owner&& owner, F member) {
    onLoggedIn_.Remove(owner, member);
  }
  bool IsLoggedIn(Socials network) const { return std::ranges::count(loggedInSocials_, network) > 0; }

  void EndLogIn(Socials network, bool success);

 private:
  std::vector<Socials> loggedInSocials_;  // in the order in which their log-ins ended
  platform::Event<Socials, bool> onLoggedIn_;
};

}  // namespace Ostrel
