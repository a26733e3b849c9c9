#pragma once

#include <optional>
#include <string>

#include "platform/container/need.h"
#include "platform/container/roles.h"
#include "savedata/tables/reward_data.h"

namespace Vestra {

class RewardController;
class UserData;

// Gifts for the community: a link to the game carries one, enciphered, and pays each player once. Its plain
// text is a query: "id=spring&expired=2027-04-01&Diamond=50".
class DeepLinkRewardController final : public platform::Implements<platform::IInitialize> {
 public:
  static constexpr std::string_view Marker = "?dldata=";

  void Initialize() override;
  bool FirstCheck();  // whether a link has started the program
  void OnDeepLinkActivated(const std::string& url);
  static std::optional<std::string> GetDeepLinkData(std::string_view url);  // still enciphered
  void OnDeepLink(DeepLinkdRewardInfo::Parameters parameters);
  void GetReward(const DeepLinkdRewardInfo& rewardData);

 private:
  static void ShowError(std::string_view term);
  void AddId(const std::string& id);

  platform::Need<UserData> _userData;
  platform::Need<RewardController> _rewardManager;
};

}  // namespace Vestra
