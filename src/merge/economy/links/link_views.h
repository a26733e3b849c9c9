/*
 * Declares the views for both directions of a link: a popup that shows a gift or an error, with
 * the icon view it fills, and a lobby button and popup for another game. The gift popup pays
 * through DeepLinkRewardController, while the other two depend on the advertising data and, for
 * the button, on the player's energy.
 */
#pragma once

#include <optional>

#include "savedata/tables/reward_data.h"
#include "ui/popups/base_popup.h"

namespace platform {
class Button;
class Image;
class Text;
class Texture;
}  // namespace platform

// Links that lead into the game with a gift, and out of it to another game.
namespace Vestra {

class DeepLinkRewardController;
class EnergyController;
namespace CrossPromotion {
struct GameAdsTeleportData;
}

class DeepLinkRewardIconView final : public platform::Component {
 public:
  static void Describe(platform::Description<DeepLinkRewardIconView>);

  void SetData(const RewardData& data) const;
  void GetEffect() const;

 private:
  // The side of the square given to the icon's parent.
  static constexpr float SizeIcon = 150, SizeLobby = 330, SizeGoldJewel = 330;

  platform::Ref<platform::Image> _imageIcon;  // it fills its parent
  // Each of these texts gets the same amount.
  std::vector<platform::Ref<platform::Text>> _textCount;
};

class DeepLinkRewardPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<DeepLinkRewardPopup>);

  // Nothing is paid yet: the gift waits in _rewardData for the button.
  void ShowReward(const DeepLinkdRewardInfo& data);
  void ShowError(std::string msg);

 private:
  void Construct() override;
  void ShowPanel();
  void Confirm();

  // Exactly one of the two is active after ShowPanel: the first if a gift is held, the second if
  // not.
  platform::Ref<platform::SceneObject> _goPanelPanel, _goErrorPanel;
  platform::Ref<DeepLinkRewardIconView> _reward;
  platform::Ref<platform::Text> _textError;
  platform::Ref<platform::Button> _buttonOk;

  platform::Need<DeepLinkRewardController> _deepLinkRewardController;
  std::optional<DeepLinkdRewardInfo> _rewardData;  // not yet given
};

// Offers the other game while the player is out of energy.
class CrossPromotionLobbyHUDButton final : public platform::Component {
 public:
  static void Describe(platform::Description<CrossPromotionLobbyHUDButton>);

  void Set(int energy, const platform::Ptr<CrossPromotion::GameAdsTeleportData>& data);
  // The outcome of the last Set, and false before the first.
  bool IsOn = false;

 private:
  void OnInjected() override;

  platform::Ref<platform::Image> _icon;
  platform::Need<EnergyController> energy_;
};

class CrossPromotionPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<CrossPromotionPopup>);
  // A null texture leaves the present image as it is.
  void SetBanner(const platform::Ptr<platform::Texture>& texture) const;

 private:
  void OnStart() override;
  void MoveToStore();

  platform::Ref<platform::Button> _buttonMove;
  platform::Ref<platform::Image> _image;
};

}  // namespace Vestra
