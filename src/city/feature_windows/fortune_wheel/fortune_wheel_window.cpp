#include "city/feature_windows/fortune_wheel/fortune_wheel_window.h"

#include "city/config/languages/localization.h"
#include "city/feature_windows/fortune_wheel/wheel_companions.h"
#include "city/feature_windows/fortune_wheel/wheel_rotation.h"
#include "city/feature_windows/message_window.h"
#include "city/hud/icons/icons_manager.h"
#include "city/profile/profile_controller.h"
#include "city/windows/widgets/timer_behaviour.h"
#include "city/windows/window_parts.h"
#include "core/resources/resources_manager_ext.h"
#include "core/widgets/city_texts.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/ads/show_ad_manager.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr std::string_view CASH_BIG_ICON_PATH = "Sprite/Awards/FortuneWheel/db_superbucks";
constexpr std::string_view MONEY_BIG_ICON_PATH = "Sprite/Awards/FortuneWheel/big/fw_gift_coins";
constexpr std::string_view GOODS_BIG_ICON_PATH = "Sprite/Awards/FortuneWheel/fw_icon_goods";
constexpr std::string_view BIG_ITEM_ICON_PATH = "Sprite/Awards/FortuneWheel/big/",
                           BIG_ITEM_ICON_SUFFIX = "_fw_big";
constexpr std::string_view WHEEL_ITEM_ICON_PATH = "Sprite/Awards/FortuneWheel/",
                           WHEEL_ITEM_ICON_SUFFIX = "_fw";

void SetAwardIcon(const FortuneWheelAward& award, Image& image) {
  if (award.awardType == FortuneWheelAwardType::item) {
    IconsManager::Instance->SetItemIconToImage(image, award.ItemId, WHEEL_ITEM_ICON_PATH,
                                               WHEEL_ITEM_ICON_SUFFIX);
  } else if (award.awardType) {
    IconsManager::Instance->SetIconToImage(image, award.ToResource()->Type, 1);
  }
}

}  // namespace

DESCRIBE(FortuneWheelWindow) {
  BASE(BaseWindow);
  FIELDS(SectorsIconList, SectorsTextList, PrizeCanvasGroup, PrizeIcon, PrizeText, SpinPanel, TicketText,
         TicketIcon, CashText, CashIcon, AdButton, AdWaitPanel, AdWaitTimer, HelpButton, HelpContainer,
         CloseButton, DownPanel, Loader, RotationHelper, Rules);
  OPERATIONS(OnSpin, OnPrizeOk, OnShowHelp);
}

void FortuneWheelWindow::Init() {
  using Self = FortuneWheelWindow;
  BaseWindow::Init();
  RotationHelper->Init();
  RotationHelper->OnStopSpin.Add(this, &Self::PresentPrize);
  Rules->OnClosed.Add(this, &Self::OnRulesClosed);
  AdButton->OnClick.Add(this, &Self::OnAdButton);
  TheFortuneWheel().OnRefreshWheelWindow.Add(this, &Self::OnRefreshWheelWindow);
  TheFortuneWheel().OnSpinWheelFinished.Add(this, &Self::OnSpinWheelFinished);
  TheFortuneWheel().OnShowAdComplete.Add(this, &Self::OnShowAdComplete);
  if (RefreshWheelData() && !TheFortuneWheel().IsUpdatingData) return;
  Loader->SetActive(true);
  CloseOnClickFree = false;
  TheFortuneWheel().UpdateData();
}

// A prize that was not confirmed is the player's all the same.
void FortuneWheelWindow::OnClose() {
  RotationHelper->OnClose();
  ResetTimer();
  TheFortuneWheel().ApplyCurAward();
}

// --- What it shows

bool FortuneWheelWindow::RefreshWheelData() {
  RefreshTicketCount();
  const bool hasTicket = TheFortuneWheel().GetTicketItemCount() > 0;
  CashText->SetText(hasTicket ? "" : Localization::LocNumber(TheFortuneWheel().GetCashPrice()));
  SetShown(*CashIcon, !hasTicket);
  SetShown(*TicketIcon, hasTicket);
  RefreshShowAdData();
  Loader->SetActive(false);
  RefreshSectors();
  if (TheFortuneWheel().GetSectorsCount() == 0) return false;
  ShowRules();
  return true;
}

void FortuneWheelWindow::RefreshTicketCount() {
  Utils::SetCounterColorsWithOutline(*TicketText, TheFortuneWheel().GetTicketItemCount(),
                                     TheFortuneWheel().GetTicketItemLimit(), false, false);
}

void FortuneWheelWindow::RefreshSectors() {
  for (int sector = 0; const auto& icon : SectorsIconList) {
    const auto award = TheFortuneWheel().GetSectorAward(sector++);
    SetShown(*icon, award.has_value());
    if (award) SetAwardIcon(*award, *icon);
  }
  for (int sector = 0; const auto& text : SectorsTextList) {
    const auto award = TheFortuneWheel().GetSectorAward(sector++);
    text->SetText(award ? Format("+{}", award->count) : "");
  }
}

void FortuneWheelWindow::RefreshShowAdData() {
  const bool isOffered = TheFortuneWheel().CurrentAdsCount() > 0;
  SetShown(*AdButton, isOffered);
  AdButton->SetInteractable(true);
  const bool isAwaited = !isOffered && TheFortuneWheel().IsNextAdOnItsWay();
  AdWaitPanel->SetActive(isAwaited);
  ResetTimer();
  if (!isAwaited) return;
  Timer = TheProfile().TimerManager->MakeTimer(TheFortuneWheel().NextAdTime());
  Timer->OnTimer.Add(this, [this] {
    if (!isBlocked) RefreshWheelData();
  });
  AdWaitTimer->SetTimer(*Timer);
}

void FortuneWheelWindow::ResetTimer() {
  if (Timer && Timer->IsActive()) Timer->Cancel();
}

void FortuneWheelWindow::OnRefreshWheelWindow() {
  if (isBlocked) return;
  SetCloseOnClickFreeDelayed(true);
  RefreshWheelData();
}

void FortuneWheelWindow::ShowRules() {
  if (TheFortuneWheel().IsFirstWheel && Rules->TryShow()) isBlocked = true;
}

void FortuneWheelWindow::OnRulesClosed() {
  isBlocked = false;
  RefreshWheelData();
}

void FortuneWheelWindow::OnShowHelp() {
  const auto panel = ResourcesManagerExt::InstantiatePrefab<FortuneWheelInfoHelpPanel>(
      *ResourcesManager::Instance, FortuneWheelInfoHelpPanel::PREFAB_PATH, &*HelpContainer);
  panel->Init({HelpButton->Object()});
  CloseOnClickFree = false;
  panel->OnDestroyed.Add(this, [this] {
    if (!isBlocked) SetCloseOnClickFreeDelayed(true);
  });
}

void FortuneWheelWindow::AllowLeaving(bool allowed) {
  isBlocked = !allowed;
  CloseOnClickFree = allowed;
  SpinPanel->SetActive(allowed);
  for (const auto& button : {CloseButton, HelpButton, AdButton}) button->SetInteractable(allowed);
}

// --- A spin

void FortuneWheelWindow::OnSpin() {
  if (isBlocked) return;
  TheFortuneWheel().Spin({this, [this](bool isAsked) {
                            if (isAsked) StartSpin();
                          }});
}

void FortuneWheelWindow::StartSpin() {
  AllowLeaving(false);
  RefreshTicketCount();
  RotationHelper->StartSpin();
}

void FortuneWheelWindow::OnSpinWheelFinished() {
  constexpr int anywhere = -1;
  RotationHelper->SetTargetSector(TheFortuneWheel().CurrentSectorId != 0 ? TheFortuneWheel().CurrentSectorId
                                                                         : anywhere);
  if (const auto award = TheFortuneWheel().GetCurAward()) SetPrizeIcon(award->ToResource());
}

// --- A film

void FortuneWheelWindow::OnAdButton() {
  isBlocked = true;
  Loader->SetActive(true);
  AdButton->SetInteractable(false);
  CloseButton->SetInteractable(false);  // the coupon is handed over through this window
  CloseOnClickFree = false;
  if (TheAds().IsReady()) return TheFortuneWheel().ShowAd();
  MessageWindow::MakeOkMessage(Localization::Loc("#MOBILE_FORTUNE_RULES_NOT_ADV_TEXT_1"),
                               {TheFortuneWheel(), &FortuneWheelController::RequestAdAward});
}

void FortuneWheelWindow::OnShowAdComplete(Ptr<Resource> singleAward) {
  if (!singleAward) {
    isBlocked = false;
    CloseButton->SetInteractable(true);
    return OnRefreshWheelWindow();
  }
  AllowLeaving(false);
  Loader->SetActive(false);
  SetPrizeIcon(singleAward);
  PresentPrize();
}

// --- The prize

void FortuneWheelWindow::SetPrizeIcon(const Ptr<Resource>& resource) {
  if (!resource) return;
  const IconsManager& icons = *IconsManager::Instance;
  if (resource->Type == AwardType::money) icons.SetIconToImage(*PrizeIcon, MONEY_BIG_ICON_PATH);
  if (resource->Type == AwardType::material) icons.SetIconToImage(*PrizeIcon, GOODS_BIG_ICON_PATH);
  if (resource->Type == AwardType::cash) icons.SetIconToImage(*PrizeIcon, CASH_BIG_ICON_PATH);
  if (resource->Type == AwardType::item)
    icons.SetItemIconToImage(*PrizeIcon, resource->ResourceType().Id.value(), BIG_ITEM_ICON_PATH,
                             BIG_ITEM_ICON_SUFFIX);
  PrizeText->SetText(Format("+{}", resource->Count()));
}

void FortuneWheelWindow::PresentPrize() {
  DownPanel->SetActive(false);
  if (popping_) popping_->Stop();
  popping_ = showPrizePanel().WhileActive(this);
}

void FortuneWheelWindow::OnPrizeOk() {
  if (!isBlocked) return;
  TheFortuneWheel().ApplyCurAward();
  AllowLeaving(true);
  RefreshWheelData();
  popping_->Stop();
  popping_ = hidePrizePanel().WhileActive(this);
  DownPanel->SetActive(true);
  RotationHelper->SetReady();
}

Task<> FortuneWheelWindow::showPrizePanel() {
  PrizeCanvasGroup->Object().SetActive(true);
  for (float scale = 0.1f * 1.2f, alpha = 0; scale < 1; scale *= 1.2f) {
    PrizeCanvasGroup->Object().SetLocalScale(Vector3::One * scale);
    PrizeCanvasGroup->SetAlpha(alpha += 0.004f);
    co_await NextFrame();
  }
  PrizeCanvasGroup->Object().SetLocalScale(Vector3::One);
  PrizeCanvasGroup->SetAlpha(1);
}

Task<> FortuneWheelWindow::hidePrizePanel() {
  for (int step = 0; step < 6; ++step) {
    PrizeCanvasGroup->Object().SetLocalScale(PrizeCanvasGroup->Object().LocalScale() * 0.8f);
    PrizeCanvasGroup->SetAlpha(std::max(0.0f, PrizeCanvasGroup->Alpha() - 0.2f));
    co_await NextFrame();
  }
  PrizeCanvasGroup->Object().SetActive(false);
}

}  // namespace Ostrel
