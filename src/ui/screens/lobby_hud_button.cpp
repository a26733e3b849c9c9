/*
 * Moves a button of the lobby in and out together with the fades of its pictures and texts. Show
 * and Hide switch isShowed_, stop the running move and start the fades, and OnLateUpdate holds a
 * hidden button at its place away from the screen. CheckTutorial picks out buttons whose feature
 * isn't available; Show only prepares their graphics and doesn't fade them in.
 */
#include "ui/screens/lobby_hud_button.h"

#include "merge/board_views/panel/board_buttons.h"
#include "merge/economy/links/link_views.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/layout/layout.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/shop/shop_local.h"
#include "scene/fades.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;

DESCRIBE(LobbyHUDButton) {
  BASE(Component);
  FIELDS(hideType, lobbyBtnType, lobbyBtnTutorialType, Images, Texts);
}

void LobbyHUDButton::UpdateInitPos() {
  if (RectTransform) initPos_ = {Object().LocalPosition().x, Object().LocalPosition().y};
}

Vector2 LobbyHUDButton::InitPos() {
  // Measured once and then kept, so a later move away does not change the place that Show returns
  // to. If it can't be measured, the result is (0, 0).
  if (!initPos_) {
    RebuildLayout();  // its column may not have placed it yet
    UpdateInitPos();
  }
  return initPos_.value_or(Vector2());
}

void LobbyHUDButton::SetButtons() {
  Images = Object().FindAllBelow<Image>(Inactive::Include);
  Texts = Object().FindAllBelow<Text>(Inactive::Include);
}

void LobbyHUDButton::TryInitUI() {
  // Lists that were already filled, even just one of them, are kept as they are.
  if (Images.empty() && Texts.empty()) SetButtons();
}

namespace {

bool IsStarterPackOver(ShopLocal& shop) {
  constexpr std::string_view pack = "StarterPack_0";
  // One purchase ends the offer for good, whatever its end time says.
  return shop.GetPurchaseCount(pack) > 0 || shop.GetEndTime(pack) < AppUtils::GetGameTime();
}

}  // namespace

// True means that Show must not bring the button in. Where the object to ask is missing the answer
// is false, and the button appears as usual. An event button with a board entry depends on that
// board, one without it on whether an event key is set.
bool LobbyHUDButton::CheckTutorial() {
  switch (lobbyBtnTutorialType) {
    case LobbyBtnTutorialType::Friends:
      return _contentPossible && !_contentPossible->PossibleFriends();
    case LobbyBtnTutorialType::EventBtn: {
      const auto entry = Object().Find<ButtonMoveToMissionGame>();
      return _userData && (entry ? !ButtonMoveToMissionGame::IsOpened(entry->GetBoardIdent())
                                 : _userData->EventDataLocal->EventKey.Get().empty());
    }
    case LobbyBtnTutorialType::MailBox:
      return _contentPossible && !_contentPossible->PossibleShopSale();
    case LobbyBtnTutorialType::StarterPack:
      return _userData && IsStarterPackOver(*_userData->Shop);
    case LobbyBtnTutorialType::Book:
      return _contentPossible && !_contentPossible->PossibleBook();
    case LobbyBtnTutorialType::Interface: {
      const auto feature = Object().Find<ILobbyHUDButtonTutorial>();
      return feature && feature->CantEnable();
    }
    default:
      return false;
  }
}

// For the moment when its feature opens and switches the button on.
void LobbyHUDButton::MakeReady(Graphic& graphic) {
  StopTweens(graphic);
  graphic.SetAlpha(1);
  // The parts are switched on, but the button's own object is left alone, because whether it is on
  // is up to its feature.
  if (&graphic.Object() != &Object()) graphic.Object().SetActive(true);
}

void LobbyHUDButton::Show(float duration) {
  // A second Show in a row does nothing. The flag is set before CheckTutorial, so a button that is
  // only made ready counts as shown too, and a later Hide works on it.
  if (std::exchange(isShowed_, true)) return;
  TryInitUI();
  if (CheckTutorial()) {
    for (const Ref<Image>& image : Images) MakeReady(*image);
    for (const Ref<Text>& text : Texts) MakeReady(*text);
    return;
  }
  // Must stop before the button is put back, or the old move would carry it away again.
  Tweener.Kill();
  Object().SetLocalPosition({InitPos().x, InitPos().y, Object().LocalPosition().z});
  for (const Ref<Image>& image : Images) AppCommonUtils::Fade(image, true, duration).OwnedBy(this);
  for (const Ref<Text>& text : Texts) AppCommonUtils::Fade(text, true, duration).OwnedBy(this);
  // Comes after the fades, since those switch objects on; for this kind of button IsOn has the
  // last word.
  if (const auto otherGame = Object().Find<CrossPromotionLobbyHUDButton>())
    Object().SetActive(otherGame->IsOn);
}

// When the window changes its size, or a button comes to the column, that puts all of them into their places.
void LobbyHUDButton::OnLateUpdate() {
  const Vector3 place = Object().LocalPosition();
  // Waits for the end of the move out, which would otherwise be cut to its last position at once.
  if (!isShowed_ && !Tweener.IsActive() && place.XY() != awayPos_)
    Object().SetLocalPosition({awayPos_.x, awayPos_.y, place.z});
}

void LobbyHUDButton::Hide(Vector2 pos, float duration) {
  // A repeated Hide is ignored along with its pos, so the first place away stays valid.
  if (!std::exchange(isShowed_, false)) return;
  TryInitUI();
  Tweener.Kill();
  awayPos_ = pos;
  Tweener = MoveLocalTo(Object(), {pos.x, pos.y, Object().LocalPosition().z}, duration);
  for (const Ref<Image>& image : Images) AppCommonUtils::Fade(image, false, duration).OwnedBy(this);
  for (const Ref<Text>& text : Texts) AppCommonUtils::Fade(text, false, duration).OwnedBy(this);
}

}  // namespace Vestra
