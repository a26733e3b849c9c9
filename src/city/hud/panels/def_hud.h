#pragma once

#include "city/hud/panels/hud_behaviour.h"

namespace platform {
class Text;
class Toggle;
}  // namespace platform

namespace Ostrel {

class BingoButton;
enum class BuildingType;
enum class DisasterType;
enum class MainBingoStatus;

// The HUD of the player's own city, with the building mode and the buttons of its special places.
class DefHud final : public HudBehaviour {
 public:
  static void Describe(platform::Description<DefHud>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/HUD/HUD";
  static constexpr std::string_view COLLECT_TIP_SHOWN = "Collect_Tip_Shown";

  void Init() override;
  void UpdateMailReward();
  void ClearTooltips() override;

  // Both are ignored while the buttons are still changing places.
  void OnBuildingModeClick();
  void BuildingModeOff();
  bool GoBack() override;
  void OnFireButtonClicked();
  void OnCollectButtonClick();

  platform::Ref<platform::SceneObject> WarehouseButton, bingoButtonLayout;
  platform::Ref<platform::Button> SeaOrderBoardButton, BoatStationButton;
  platform::Ref<Ostrel::BingoButton> BingoButton;

 private:
  void InitActions() override;
  void OpenElements(bool val);
  void ShowDisasterButton(DisasterType type, bool show);
  void ShowWhenBuilt(platform::SceneObject& layout, BuildingType type);
  void CreateBingoButton();
  void OnMainStatusChanged(MainBingoStatus status);
  void SetSeaOrderBoardButton();
  void SetBoatStationButton();
  void SetBoardLemonButton();
  void FollowBoards();
  void FollowLemonBoard();

  void OnRefreashAdStatus();
  void OnAwardAdButtonClick();
  void OnShowAdComplete(bool adComplete, const std::string& transactionId);
  void OnShowAdFinishedComplete(bool adComplete);

  platform::Ref<platform::Toggle> alphaModeToggle;
  platform::Ref<platform::SceneObject> seaOrderBoardButtonLayout, boatStationButtonLayout,
      boardLemonButtonLayout, boardLemonMark, CollectTips, CollectItemText, ShopNotifier, mailRed;
  platform::Ref<platform::Button> AwardAdButton, FireButton, AwardMail;
  platform::Ref<platform::Text> mailRedCount;
  int goldNum = 200;  // coins for a film
};

DefHud* OwnHud();  // none while he is abroad

}  // namespace Ostrel
