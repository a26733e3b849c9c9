#pragma once

#include <map>

#include "platform/motion/animator.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

class GDEMapAreaData;

class CompleteAreaItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<CompleteAreaItemView>);

  void SetView(std::string itemKey, int count);
  void SetProfilePicture(int index);
  void TryGetEffect() const;

 private:
  platform::Ref<platform::Image> _image;
  platform::Ref<platform::Text> _text;
  std::string _itemKey;
};

// The last order of an area is done. It shows what that has brought.
class CompleteAreaPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<CompleteAreaPopup>);

  static void Pay(const GDEMapAreaData& area);
  static void Celebrate(std::string_view areaKey);

 private:
  void Construct() override;
  void SetData(const GDEMapAreaData& area);

  platform::Ref<platform::Text> _textTitle, _textDescCompleteArea, _textHide;
  platform::Ref<platform::Button> _btnHide;
  platform::Ref<platform::Animator> _animation;
  platform::Ref<platform::Image> _banner;
  platform::Ref<CompleteAreaItemView> _uiItemProfileReward;
  std::vector<platform::Ref<CompleteAreaItemView>> _uiItemCompleteAreas;
  platform::Ref<platform::SceneObject> _goPanelReward;
  std::map<std::string, platform::Ptr<platform::Sprite>> _bannerSprites;
  platform::Ptr<platform::Sprite> _defualtBannerSprite;
};

}  // namespace Vestra
