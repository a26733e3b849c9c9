#pragma once

#include "core/results/singletons.h"

namespace Ostrel {

// Follows the game's links: an invitation of a friend, or a gift.
class DeepLinkController final : public Vestra::SingletonBehaviour<DeepLinkController> {
 public:
  static void Describe(platform::Description<DeepLinkController>);
  static constexpr std::string_view SCHEME = "https", FRIEND_PREFIX = "/get_friend/",
                                    GIFT_PREFIX = "/get_gift/", HASH_ARGUMENT_NAME = "id";

  void Init();  // then it takes the link that has started the program
  void ProcessDeepLinkData(const std::string& data);

 private:
  bool inited = false;
};

}  // namespace Ostrel
