#include "city/hud/ui_controller.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/ground/locations_db.h"
#include "city/hud/panels/def_hud.h"
#include "city/hud/panels/hud_friend.h"
#include "city/hud/status/ping_canvas.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/social/friend.h"
#include "city/windows/merge_buttons.h"
#include "city/windows/widgets/ui_screen_shot_maker.h"
#include "city/windows/window_manager.h"
#include "core/graphics/render_camera_utils.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"
#include "platform/scenes/application.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"

namespace Ostrel {

using namespace platform;

namespace {

std::string_view HudPathFor(std::string_view location, bool isFriend) {
  if (isFriend) return HUDFriend::PREFAB_PATH;
  const bool isExpedition = TheDataBase().GetLocationData(location)->IsExpedition;
  return isExpedition ? ExpeditionHUD::PREFAB_PATH : DefHud::PREFAB_PATH;
}

}  // namespace

DESCRIBE(UIController) {
  BASE(Component);
  FIELDS(PingCanvas, WindowManager, UIScreenShotMaker, RenderCameraUtils, Canvas, CanvasGroup,
         bundleLoadLayer);
  FIELD(ui).Named("UI");
  FIELD(actionTooltips).Named("ActionTooltips");
  FIELD(loadingScreen).Named("LoadingScreen");
  FIELD(errors).Named("UIERROR");
}

void UIController::Init() { WindowManager->Init(); }

SceneObject& UIController::FrontUI() {
  const auto screens = Vestra::ScreenController::Instance;
  if (!screens || screens->ScreenState().Get() == Vestra::ScreenState::Lobby) return Instance->UI();
  return Vestra::UIViewController::Instance->UI();
}

Task<> UIController::LoadHud(std::string location, bool isFriend) {
  isFriend_ = isFriend;
  const std::string_view path = HudPathFor(location, isFriend);
  const Ptr<IAssetLoadRequest> load = ResourcesManager::Instance->LoadAssetAsync<Template>(path);
  co_await *load;
  const Ptr<Template> prefab = AssetAs<Template>(load->Asset());
  if (!prefab) Raise("UIController: LoadHud: no file {}", path);

  SceneObject& object = Instantiate(*prefab, &UI());
  object.MoveFirst();
  if (isFriend) {
    object.Find<HUDFriend>()->Init(*FriendProfileController::Instance->Friend);
  } else {
    object.Find<HudBase>()->Init();
  }
  SetHud(*object.Find<HudBase>());
}

void UIController::SetHud(HudBase& hud) {
  if (hud_) {
    hud.Object().SetSiblingIndex(hud_->Object().SiblingIndex());
    hud.SetState(hud_->HudState());
    hud_->OnClose();
    hud_->Object().Destroy();
  }
  hud_ = hud;
  GiveBackMergeButtons();
  OnHudLoad(hud);
}

DefHud& UIController::ProfileHud() const { return dynamic_cast<DefHud&>(*hud_); }

Vector3 UIController::MakeTransformFromMousePosition(Vector2 v) const {
  return MakeRectTransformFromMousePosition(v) * Scale().x;
}

Vector3 UIController::MakeRectTransformFromMousePosition(Vector2 v) const {
  return (v - Canvas::Screen() / 2) / Canvas->ScaleFactor();
}

bool UIController::IsApplicationQuitting() {
  return !Instance || !ProfileController::Instance || Application::IsQuitting();
}

}  // namespace Ostrel
