#include "merge/economy/links/deep_link_reward_controller.h"

#include <ranges>

#include "core/codecs/crypto_util.h"
#include "core/constants/settings.h"
#include "merge/economy/links/link_views.h"
#include "merge/economy/reward_controller.h"
#include "platform/device/device.h"
#include "platform/device/services.h"
#include "platform/net/http_message.h"
#include "savedata/document/user_data.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;

namespace {

DeepLinkdRewardInfo::Parameters PairsOf(std::string_view query) {
  DeepLinkdRewardInfo::Parameters pairs;
  for (const auto piece : query | std::views::split('&')) {
    const std::string_view pair(piece);
    if (const auto equals = pair.find('='); equals != pair.npos)
      pairs.emplace_back(Unescape(pair.substr(0, equals)), Unescape(pair.substr(equals + 1)));
  }
  return pairs;
}

DeepLinkRewardPopup& RewardLinkPopup() {
  return *UIViewController::GetView<DeepLinkRewardPopup>("DeepLinkReward");
}

}  // namespace

void DeepLinkRewardController::Initialize() {
  TheDevice().LinkOpened.Add(this, &DeepLinkRewardController::OnDeepLinkActivated);
}

// Other links are the city's.
bool DeepLinkRewardController::FirstCheck() {
  std::string& link = TheDevice().launchLink;
  if (!link.contains(Marker)) return false;
  OnDeepLinkActivated(std::exchange(link, {}));
  return true;
}

std::optional<std::string> DeepLinkRewardController::GetDeepLinkData(std::string_view url) {
  for (const auto piece : url | std::views::split(Marker) | std::views::drop(1)) {
    const std::string_view rest(piece), data = rest.substr(0, rest.find('&'));
    if (!data.empty() && CryptoUtil::IsBase64(data)) return std::string(data);
  }
  return {};
}

void DeepLinkRewardController::OnDeepLinkActivated(const std::string& url) {
  const auto data = GetDeepLinkData(url);
  if (!data) return;
  const Settings& settings = Settings::Get();
  if (const auto query =
          CryptoUtil::DecryptAes128FromBase64(*data, settings.rewardLinkKey, settings.rewardLinkVector))
    OnDeepLink(PairsOf(*query));
}

void DeepLinkRewardController::OnDeepLink(DeepLinkdRewardInfo::Parameters parameters) {
  const DeepLinkdRewardInfo gift(std::move(parameters));
  if (gift.IsExpired) return ShowError("Popup_Text_CommunityReward_expired");
  if (_userData->DeepLinkReward.Contains(gift.Id())) return ShowError("Popup_Text_CommunityReward_already");
  if (gift.Reward()) RewardLinkPopup().ShowReward(gift);
}

void DeepLinkRewardController::ShowError(std::string_view term) {
  RewardLinkPopup().ShowError(AppUtils::I2Format(term));
}

void DeepLinkRewardController::GetReward(const DeepLinkdRewardInfo& rewardData) {
  AddId(rewardData.Id());  // first, so that the save that follows the gift holds both
  const auto reward = rewardData.Reward();
  if (!reward) return;
  _rewardManager->GetReward(*reward, AnalyticsController::EarnedBy::DeeplinkReward);
  AnalyticsController::LogEvent_DeepLinkReward(reward->GetRewardStr(), reward->Count);
}

void DeepLinkRewardController::AddId(const std::string& id) {
  if (!id.empty() && !_userData->DeepLinkReward.Contains(id)) _userData->DeepLinkReward.Add(id);
}

}  // namespace Vestra
