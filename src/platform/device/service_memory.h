#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/object/counted.h"
#include "platform/object/enum.h"

namespace platform {

// What the services of the device keep over restarts, in one small file of their own. It is apart from the
// player's saves: clearing those must not make another device of this one.
class ServiceMemory final : public Counted {
 public:
  static void Describe(Description<ServiceMemory>);

  struct Purchase {  // paid, and not yet credited by the game
    static void Describe(Description<Purchase>);
    std::string product, transaction, receipt;
  };
  struct Property {
    static void Describe(Description<Property>);
    std::string name, kind, value;
  };

  explicit ServiceMemory(std::string path = {});  // without a path it forgets with the program

  void Save() const;

  std::string deviceId;
  std::vector<Purchase> purchases;
  std::map<std::string, std::string> accounts;  // service to the id of the person who is logged in
  bool hasSuperProperties = false;
  std::vector<Property> superProperties;

 private:
  std::string path_;
};

// 36 characters, never the same twice.
std::string NewGuid();

}  // namespace platform
