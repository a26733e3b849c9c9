/*
 * Declares the HUD that HudBase's panels are filled with in the player's own places, and its
 * variant for expeditions. Widgets and icons that other code aims at are public, while the fields
 * that the HUD redraws by itself are private. The paths are relative to the HUD's own object, so
 * they must agree with the prefab's hierarchy. Init comes before any other use, because it fills
 * the counters and makes the subscriptions that OnClose ends.
 */
#pragma once

#include "city/hud/panels/hud_base.h"

namespace platform {
// Forward declarations are enough here, as these types appear only inside Ref; a source file that
// uses their members includes the full headers.
class Button;
class Image;
}  // namespace platform

namespace Ostrel {

class AvatarBehaviour;
class CurrencyCounter;
class EnergyWidget;
class GradientRadialProgressBar;
class LocalizationComponent;
class QuestButtonHUD;
class StickerbookButton;
// An enum declared this way has int beneath it and can be passed by value without its list of
// values. The full definition must keep the same underlying type.
enum class AwardType;

// The HUD of the player's own places: level, balances, and the ways into the windows.
class HudBehaviour : public HudBase {
 public:
  static void Describe(platform::Description<HudBehaviour>);

  // Where tutorials find its parts.
  static constexpr std::string_view CITY_INFO_BUTTON = "TopPanel/XpProgress/LevelStar";
  static constexpr std::string_view QUEST_BUTTON_WAY =
      "BottomPanel/TopLeftPanel/QuestButtonLayout/animation/QuestButton";
  static constexpr std::string_view SHOP_BUTTON_WAY = "BottomPanel/TopLeftPanel/ShopButton";
  static constexpr std::string_view SOCIAL_BUTTON_WAY = "TopPanel/RightPanelOverall/LeftPanel/Friend";
  static constexpr std::string_view WAREHOUSE_BUTTON_WAY = "BottomPanel/TopLeftPanel/WarehouseButton";
  static constexpr std::string_view SETTINGS_BUTTON_WAY = "TopPanel/RightPanelOverall/LeftPanel/Setting";
  static constexpr std::string_view MAIN_QUESET_AREA_WAY = "TopPanel/MainQuestPanel/Root/Content";
  static constexpr std::string_view BOARDMAIN_BUTTON_WAY = "BottomPanel/RightBottomPanel/ButtonBoardMain";
  // Init looks this path up twice and uses the result without a test, so a renamed object in the
  // prefab must be matched here.
  static constexpr std::string_view PROMOTIONS_LAYOUT = "TopPanel/LeftTopPanel/animation";
  static constexpr std::string_view MAP_WINDOW_BUTTON_WAY = "BottomPanel/LeftBottomPanel/MapWindowButton";
  // ExpeditionHUD gives this path out again as HOME_BUTTON_WAY.
  static constexpr std::string_view MAP_WINDOW_BUTTON_EXPEDITION_HOME =
      "BottomPanel/RightBottomPanel/HomeButton";
  static constexpr std::string_view HIDE_WALLS_MODE_WAY = "BuildingMode/AlphaModeButton";
  static constexpr std::string_view EDIT_MODE_BUTTON = "BottomPanel/TopLeftPanel/EditModeButton";
  static constexpr std::string_view SEA_ORDER_BOARD_BUTTON =
      "BottomPanel/RightBottomPanel/ShipButtonLayout/animation/ShipButton";
  // This is a key for a saved variable, not a path. Changing its text would lose the marks players
  // have already stored.
  static constexpr std::string_view MAP_WINDOW_BUTTON_EXCLAMATION_VAR = "MAP_WINDOW_BUTTON_EXCLAMATION_VAR";

  void Init() override;
  // May be called repeatedly; an override has to end with the base version, which cuts the
  // subscriptions.
  void OnClose() override;
  virtual void ClearTooltips();

  // --- Where awards fly to
  platform::Ref<Ostrel::EnergyWidget> EnergyWidget, ExpeditionEnergyWidget;
  platform::Ref<platform::Image> CashIcon, MoneyIcon, MaterialIcon, LevelStarIcon;
  platform::Ref<platform::Button> InventoryButton, avatarButton;
  platform::Ref<QuestButtonHUD> QuestButton;
  // Not among the described fields: Init finds it below the HUD, so it is unset until then. The
  // type is written with its namespace because the member's name hides it inside the class.
  platform::Ref<Ostrel::StickerbookButton> StickerbookButton;

  void FakeCurrency(AwardType currencyType, int count);  // counts to that, whatever the player has

  // --- Its buttons
  bool GoBack() override;  // home, from elsewhere
  void OpenEnergyWindow();
  void OpenMap();
  void OpenEntityNotic();
  void OpenInventory();
  void OpenShop();
  // Marks the daily sales as clicked before it opens the resources page; the four methods below
  // open their page and mark nothing.
  void OpenBank();
  void OpenCoinsBank();
  void OpenCashBank();
  void OpenResourcesBank();
  void OpenNoviceSpecialBank();
  void OpenCityInfoWindow();
  void OnQuestWindowOpen();
  void CloseQuestWindow();
  void OnMainMissionGameOpen();
  void LeaveFriendCity();

  platform::Ref<CurrencyCounter> MoneyField, MaterialField, CashField;

 protected:
  void OnStateChange(Ostrel::HudState newHudState) override;
  // Called from within Init, once the first values are drawn.
  virtual void InitActions();
  void UpdateDailyPromotion();

 private:
  void UpdateAvatar();
  void UpdateLevel();
  void UpdateExperience();
  void InitExpeditionButton();
  void ShowBigMapButtonExclamationMark(bool show);
  void SaveBigMapButtonExclamationMark(bool show);
  void UpdateExpeditionQuestButton();
  void ShowQuestTooltip(int questId, std::string_view textKey);

  platform::Ref<LocalizationComponent> LevelField;
  platform::Ref<GradientRadialProgressBar> XPProgressBar;
  // May be unset; UpdateAvatar then does nothing.
  platform::Ref<AvatarBehaviour> avatar;
  platform::Ref<platform::Button> BigMapButton;
  platform::Ref<platform::SceneObject> bigMapButtonExclamationMark, DailyButton, DailyPromo,
      expeditionButtonLayout;
  platform::Ref<TooltipMessageController> QuesTooltipMessageController;
};

// On an expedition the way home stands in the place of the merge game.
class ExpeditionHUD final : public HudBehaviour {
 public:
  static void Describe(platform::Description<ExpeditionHUD>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/HUD/AdventuresHUD";
  static constexpr std::string_view HOME_BUTTON_WAY = MAP_WINDOW_BUTTON_EXPEDITION_HOME;

  void OpenExpeditionEnergyWindow();
  void OnHomeClick();
};

}  // namespace Ostrel
