#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "local/city/city.h"

namespace Vestra {

// The cities of all who play on this machine, each in a file named for its player's number. A city itself
// lists the devices and the accounts that lead to it, so no index can be lost or disagree.
class CityRegister final : public platform::Counted {
 public:
  explicit CityRegister(platform::Ptr<LocalCity> first);  // the others lie beside its file

  // A device that is not known gets a city of its own.
  LocalCity& Enter(std::string_view deviceId);
  LocalCity& Current() const { return *current_; }

  // An account leads to one city at most.
  platform::Ref<LocalCity> OwnerOf(std::string_view account) const;
  void Attach(std::string_view account, LocalCity& city);
  // A city that only this account leads to. Empty when it has, or once had, one.
  platform::Ref<LocalCity> FoundOnceFor(std::string_view account);
  // The device that is playing opens this city from its next session on.
  void MoveDeviceTo(LocalCity& city);
  void Detach(std::string_view account);  // from the current city

  void Save();

 private:
  void OnMade() override;
  LocalCity& OpenNext();
  LocalCity& Unclaimed();
  platform::Ref<LocalCity> Find(std::string_view kind, std::string_view name) const;
  void Link(std::string_view kind, std::string_view name, LocalCity& city);

  std::vector<platform::Ptr<LocalCity>> cities_;  // by the players' numbers, which begin at 1
  platform::Ptr<LocalCity> current_;
  std::string device_;
};

}  // namespace Vestra
