#pragma once

#include "merge/economy/rewards_info_data.h"
#include "ui/popups/base_popup.h"

namespace platform {
class Animator;
class Image;
class Text;
}  // namespace platform

namespace Vestra {

class GetEffectController;
class UserData;

// Shows for a moment what the player has just got; then all of it flies to its place. Who opens it grants it.
class GetRewardPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<GetRewardPopup>);
  static inline platform::Ref<GetRewardPopup> Instance;

  void SetView(platform::Ptr<RewardsInfoData> rewardsInfo);
  // First a gift box opens: 1 a green one, 2 a blue one, else a purple one.
  platform::Task<> SetViewDelayed(platform::Ptr<RewardsInfoData> rewardsInfo, int type);
  static void Test_Show();

 private:
  void Construct() override { Instance = *this; }
  void Record(const RewardsInfoData& rewards);
  void ShowContents(bool show);
  void Present(platform::Ptr<RewardsInfoData> rewards);
  void LetFly();

  std::vector<platform::Ref<platform::SceneObject>> goObjects;
  std::vector<platform::Ref<platform::Image>> images;
  std::vector<platform::Ref<platform::Text>> texts;
  platform::Ref<platform::SceneObject> _goTitle, _goContents;
  platform::Ref<platform::Animator> _animator;

  platform::Need<UserData> _userData;
  platform::Need<GetEffectController> _getEffectManager;
  platform::Ptr<RewardsInfoData> _currentRewardsInfo;
  platform::Ptr<platform::Tie> timer;
};

}  // namespace Vestra
