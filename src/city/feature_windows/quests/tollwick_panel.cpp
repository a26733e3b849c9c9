/*
 * Fills the panel from TollwickController's current link and pays 10 diamonds when following that
 * link succeeds. OnStart subscribes Reload to icon changes, and Goto calls it again after a paid
 * visit, so what is drawn comes from the controller each time.
 */
#include "city/feature_windows/quests/tollwick_panel.h"

#include "city/config/languages/localization.h"
#include "city/feature_windows/rewards/reward_window.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "merge/economy/fund_controller.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "ui/screens/tollwick_controller.h"

namespace Ostrel {

using namespace platform;
using Vestra::TollwickController;

static void ThankForVisit() {
  constexpr int diamonds = 10;
  Vestra::FundController::Instance->AddJewel(diamonds, Vestra::FundController::JewelEarnedBy::ETC);
  // The window gets no callback, since AddJewel has already counted the diamonds; with one,
  // closing it would pay them again.
  TheWindows().OpenWindowOnTop(RewardWindow::PromotionData({New<Resource>(AwardType::cash, diamonds)}));
}

DESCRIBE(TollwickPanel) {
  BASE(Component);
  FIELDS(_appName, _rewardAvailableRect, _button, _image);
}

void TollwickPanel::OnStart() {
  // The town can be played before the merge game's services stand.
  if (!TollwickController::Instance) return Object().SetActive(false);
  _button->OnClick.Add(this, &TollwickPanel::Goto);
  TollwickController::Instance->Initialize();
  TollwickController::Instance->ObsIconChanged().Subscribe(this, &TollwickPanel::Reload);
  Reload();
}

void TollwickPanel::Reload() {
  const auto& link = TollwickController::Instance->GetData();
  // Without a link the whole panel is hidden, and a later Reload that finds one brings it back.
  Object().SetActive(link.has_value());
  if (!link) return;
  _appName->SetText(Localization::Loc(link->name));
  _rewardAvailableRect->SetActive(TollwickController::Instance->RewardAvailable());
  LoadIcon();
}

void TollwickPanel::LoadIcon() {
  const TollwickController& links = *TollwickController::Instance;
  const Ptr<Sprite> icon = links.GetIcon(links.GetData()->icon);
  // The image stays hidden while there is no sprite for the link.
  SetShown(*_image, static_cast<bool>(icon));
  _image->SetSprite(icon);
}

void TollwickPanel::Goto() {
  TollwickController& links = *TollwickController::Instance;
  // When Goto reports failure, nothing is paid or redrawn.
  if (!links.GetData() || !links.Goto(links.GetData()->url)) return;
  ThankForVisit();
  Reload();
}

}  // namespace Ostrel
