#pragma once

#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

namespace Vestra {

struct RewardData;

// One reward: its picture and how much of it there is. Each kind has an image of its own in the template.
class RewardImage final : public platform::Component {
 public:
  static void Describe(platform::Description<RewardImage>);

  void SetIcon(const RewardData& rewardData);
  void SetOff();
  platform::Ptr<platform::Sprite> GetSprite() const;  // none before there was a reward

 private:
  void Show(const platform::Ref<platform::Image>& image, platform::Ptr<platform::Sprite> icon,
            const std::string& amount);

  platform::Ref<platform::Image> _imgMissiongameItem, _imgEnergy, _imghuoli_wuqiong, _imgLobbyObject,
      _imgShopItem;
  platform::Ref<platform::Text> _text;
  platform::Ref<platform::Image> _currentImage;
};

}  // namespace Vestra
