/*
 * Shows a shop offer that fills with points: its popup, slider, still picture, lobby button and
 * the effect that flies points into that button. On opening, the popup looks up the saved bank and
 * its rules by shop key and hands level and fill ratio to PiggyBankFX, which plays them shortly
 * after it is enabled. The slider and the button follow PiggyBankUpdate messages and react when
 * the message carries their own key. PiggyBankFX and PiggyBankImage share one division of the
 * ratio into stages.
 */
#include "merge/shop/piggy_bank/piggy_bank_views.h"

#include "lobby/events/first_view_controller.h"
#include "merge/presses.h"
#include "merge/shop/tabs/shop_item_view.h"
#include "platform/motion/animator.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/ui/graphics/localize.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/shop/piggy_bank_data_local.h"
#include "savedata/shop/shop_local.h"
#include "ui/behaviours/placements.h"
#include "ui/game_messages.h"

namespace Vestra {

using namespace platform;
using namespace ShopViews;

// --- The bank

DESCRIBE(LevelPiggyBankView) {
  BASE(Component);
  FIELDS(_sprites, _image);
}

void LevelPiggyBankView::SetView(int index) {
  if (index >= 0 && index < std::ssize(_sprites)) _image->SetSprite(_sprites[index]);
}

DESCRIBE(PiggyBankFX) {
  BASE(Component);
  FIELDS(_animation1, _animation2, _animationGauage, _animator, _uiLevelPiggyBanks, _beforeGauge);
}

// Stage 0 is exactly zero, so the first point already gives stage 1. A bound belongs to the stage
// above it: 45 of 100 points is 0.45 and gives 2, while 0.9 itself gives 4.
int PiggyBankFX::StageOf(float ratio) {
  return ratio == 0 ? 0 : ratio < 0.33f ? 1 : ratio < 0.66f ? 2 : ratio < 0.9f ? 3 : 4;
}

void PiggyBankFX::SetLevel(int level) {
  // Changes are gathered with |=, so a later call that alters nothing cannot wipe out one that
  // still waits to be played.
  _isChanged |= std::exchange(_level, level) != level;
  for (const Ref<LevelPiggyBankView>& view : _uiLevelPiggyBanks) view->SetView(level);
}

void PiggyBankFX::SetPointRate(float ratio) {
  _ratio = ratio;
  // _triggerIndex starts at -1, which StageOf does not return, so the first call marks a change
  // even for an empty bank. A move within one stage, say from 0.4 to 0.6, marks none.
  _isChanged |= std::exchange(_triggerIndex, StageOf(ratio)) != StageOf(ratio);
}

// Its popup fills it in the same frame.
void PiggyBankFX::OnEnable() {
  InSeconds(0.1f, TiesWhileActive(), [self = this] {
    if (std::exchange(self->_isChanged, false)) self->Play();
  });
}

void PiggyBankFX::Play() {
  static constexpr std::pair<std::string_view, SFX> stages[] = {{"pearl0", SFX::None},
                                                                {"pearl0_to_1", SFX::xu_zhenzhu_guan_1},
                                                                {"pearl1_to_2", SFX::xu_zhenzhu_guan_2},
                                                                {"pearl2_to_3", SFX::xu_zhenzhu_guan_3},
                                                                {"pearl3_to_4", SFX::xu_zhenzhu_guan_4}};
  if (_animationGauage && _ratio > _beforeGauge) _animationGauage->Play();
  Switch(_animation1, true);
  Switch(_animation2, true);
  if (_animation1) _animation1->Play(Format("FX_jar_frontdeco_set{}", _level + 1));
  if (_animation2) _animation2->Play(Format("FX_Bubble_backdeco_set{}", _level + 1));
  // The rows stand in the order of StageOf. If SetLevel marked the change before a ratio was
  // given, the index is still -1 and the first row is taken.
  const auto& [trigger, sound] = stages[std::max(_triggerIndex, 0)];
  if (sound != SFX::None) PlaySfx(sound);
  if (_animator) _animator->SetTrigger(trigger);
}

DESCRIBE(PiggyBankImage) {
  BASE(Component);
  FIELDS(_goPointList, _parentPoint);
  OPERATIONS(SetActive, SetPointRate);
}

// Stages 3 and 4 share the last heap: 0.95 is stage 4, is cut to 3 and picks index 2. An empty
// bank gives -1 and shows no heap.
void PiggyBankImage::SetPointRate(float ratio) {
  Switch(_goPointList, false);
  const int mark = std::min(PiggyBankFX::StageOf(ratio), 3) - 1;
  if (mark < 0 || mark >= std::ssize(_goPointList)) return;
  _goPointList[mark]->SetActive(true);
  _goPointList[mark]->SetParent(_parentPoint.Get(), Keep::World);
}

// --- How full it is

DESCRIBE(PiggyBankSliderView) {
  BASE(Component);
  FIELDS(_textValue, _textMax);
}

void PiggyBankSliderView::OnWake() {
  Receive<PiggyBankUpdate>().Subscribe(this, [this](const PiggyBankUpdate& update) {
    if (update.PiggyBankKey == _targetKey) SetData();
  });
}

void PiggyBankSliderView::SetKey(std::string key) {
  _targetKey = std::move(key);
  if (!_targetKey.empty()) SetData();
}

void PiggyBankSliderView::SetData() {
  const auto rules = GDEDataManager::Get<GDEShop_PiggyBankData>(_targetKey);
  const int value = rules ? PiggyBankController::Instance->GetPoints(_targetKey) : 0;
  // At least 1, because the value is divided by it. A key without rules reads as 0 of 1.
  const int most = rules ? std::max(rules->MaxPoint, 1) : 1;
  _targetGauge = static_cast<float>(value) / static_cast<float>(most);
  Write(_textValue, std::to_string(value));
  Write(_textMax, std::to_string(most));
  // While inactive it just stores the new target, and OnEnable slides there later.
  if (IsActive()) Slide();
}

void PiggyBankSliderView::Slide() {
  const Ref<Slider> slider = Object().Find<Slider>();
  slide_.Kill();
  slider->SetValue(_beforeGauge);
  slide_ =
      Animate(slider, _beforeGauge, _targetGauge, 0.5f, [slider](float fill) { slider->SetValue(fill); });
  // The target counts as shown at once, not when the tween ends. If 0.6 arrives during a slide
  // from 0.2 to 0.5, that slide is killed and the next one starts at 0.5.
  _beforeGauge = _targetGauge;
}

// --- The popup

DESCRIBE(PiggyBankPopup) {
  BASE(BasePopup);
  FIELDS(_uifxPiggyBank, _uiItemShop, _uiItemInfos, _sliderPiggyBank, btn_Purchase, _goTimer, _goItemBG,
         _goMinTag);
  FIELDS(_textTimer, _textDesc, _textMinPurcahsablePoint, _uiRateBetweenObj);
  OPERATIONS(OnPurchaseButtonClicked);
}

void PiggyBankPopup::Show(bool instantAction, const ViewArguments& args) {
  // Without an argument the former key stays. It is set ahead of the base call because OnStartShow
  // does its lookups by it.
  _targetKey = args.Get(0, _targetKey);
  BasePopup::Show(instantAction, args);
}

void PiggyBankPopup::OnStartShow() {
  BasePopup::OnStartShow();
  const BaseShopData& entry = DataShop::EntryOf(_targetKey);
  _uiItemShop->SetView(entry);
  // A bank that is not full enough looks switched off, but tells why.
  const bool isOnSale = _uiItemShop->IsButtonOn();
  _uiItemShop->SetButton(isOnSale && _piggyBankManager->IsPiggyBankPurchasable(_targetKey));
  // This has to follow SetButton: a bank that is on sale but short of points must still take the
  // click that leads to the toast in Buy.
  _uiItemShop->GetPurchaseButton()->SetInteractable(isOnSale);
  _uiItemShop->LockButtonBriefly();
  _sliderPiggyBank->SetKey(_targetKey);
  ShowBank();
  pictures_ = FillCells(_uiItemInfos, entry, {.isDetailed = false, .withEventPoints = false});
  Switch(_goItemBG, !entry.ItemKey.empty());
  StartTimer();
  if (_textDesc && _textDesc->Object().Find<Localize>())
    AppUtils::I2FormatSetParams(*_textDesc, entry.LobbyEventPoint);

  if (SeenMarkers::Has(TutorialSummerPiggyBankPopup::ViewName)) return;
  InNextFrame(this, [] { UIViewController::ShowView(TutorialSummerPiggyBankPopup::ViewName); });
}

void PiggyBankPopup::ShowBank() {
  const auto bank = _userData->PiggyBankData->GetData(_targetKey);
  const auto rules = GDEDataManager::Get<GDEShop_PiggyBankData>(_targetKey);
  // This also keeps a zero MaxPoint out of the divisions here and in SetMinPurchasable.
  if (!bank || !rules || rules->MaxPoint < 1) return SetLevel(0, 0);
  SetLevel(bank->Level, static_cast<float>(bank->CurrentAmount) / static_cast<float>(rules->MaxPoint));
  SetMinPurchasable(rules->MinPurchasablePoint, rules->MaxPoint);
}

void PiggyBankPopup::SetLevel(int level, float ratio) {
  _uifxPiggyBank->SetLevel(level);
  _uifxPiggyBank->SetPointRate(ratio);
}

void PiggyBankPopup::SetMinPurchasable(int min, int max) {
  _goMinTag->SetActive(min > 0);
  Write(_textMinPurcahsablePoint, std::to_string(min));
  Vector3 place = _goMinTag->Position();
  place.x = _uiRateBetweenObj->GetPosX(static_cast<float>(min) / static_cast<float>(max));
  _goMinTag->SetPosition(place);
}

void PiggyBankPopup::StartTimer() {
  const DateTime end = _userData->Shop->GetAdvancedExpiredDate(_targetKey);
  _timer.Stop();
  // A default DateTime means that no end is saved: the timer is hidden and no countdown closes the
  // popup.
  Switch(_goTimer, end != DateTime());
  if (end != DateTime())
    _timer.Start(*this, _textTimer, end, {this, [this] { HideIfShown(*this); }}, {TimeForm::Seconds});
}

Task<> PiggyBankPopup::Buy() {
  // A copy, because the purchase below suspends and the view could hold another entry by the time
  // it resumes.
  const BaseShopData entry = _uiItemShop->GetShopData();
  if (!_piggyBankManager->IsPiggyBankPurchasable(_targetKey)) {
    ShowToast("Tooltip_PiggyBank_" + entry.TabID);
    co_return;
  }
  PlayClick();
  if (!co_await ShopController::Instance->TryPurchase(entry, View->ViewName())) co_return;
  ShowEventPoints(_piggyBankManager->GetPoints(_targetKey), entry, btn_Purchase);
  _uiItemShop->SetButtonEnable(false);
  Close();
  SaveEverywhere();
}

// The shop key is ignored, since the popup shows a single entry. The granting code of the shop
// asks here where a bought good should fly from.
std::optional<Vector3> PiggyBankPopup::PlaceOfGood(std::string_view, int index) const {
  return PlaceAmong(pictures_, index);
}

DESCRIBE(TutorialSummerPiggyBankPopup) { BASE(BasePopup); }

void TutorialSummerPiggyBankPopup::OnStartShow() {
  BasePopup::OnStartShow();
  if (!SeenMarkers::Has(ViewName)) SeenMarkers::Set(ViewName);
}

// --- The button

DESCRIBE(PiggyBankButton) {
  BASE(ShopItemAdvancedButton);
  FIELDS(_slider, _animator);
}

void PiggyBankButton::Construct() {
  ShopItemAdvancedButton::Construct();
  Receive<PiggyBankUpdate>().Subscribe(this, [this](const PiggyBankUpdate& update) {
    if (update.PiggyBankKey == _targetKey) ShowFullness();
  });
}

void PiggyBankButton::OpenShopItem(const std::string& key) {
  ShopItemAdvancedButton::OpenShopItem(key);
  if (_slider) _slider->SetKey(key);
}

void PiggyBankButton::ShowFullness() {
  // OnEnable can come before OpenShopItem has given a key.
  if (!_targetKey.empty()) SetFullAnimate(PiggyBankController::Instance->IsPiggyBankMax(_targetKey));
}

void PiggyBankButton::SetFullAnimate(bool isFull) { _animator->SetFlag("full_idle", isFull); }
void PiggyBankButton::TriggerFullAnimate() { _animator->SetTrigger("full"); }
void PiggyBankButton::TriggerPutAnimate() { _animator->SetTrigger("put"); }

// --- The flight

DESCRIBE(ToPiggyBankEffect) {
  BASE(Component);
  FIELDS(_textAmount, _goFrom, _goTo);
}

static void ReceivePoints(const Ref<SceneObject>& target, bool hasRoom) {
  const auto button = target->Find<PiggyBankButton>();
  if (!button) return;
  if (!hasRoom) return button->TriggerFullAnimate();
  button->TriggerPutAnimate();
  // Two legs of 0.15 seconds, up and back. The exact scale is set at the end in case another pulse
  // overlapped this one.
  ScaleTo(*target, 1.2f, 0.15f).Repeated(2, Loop::ThereAndBack).OnCompleted(target, [target] {
    target->SetLocalScale(Vector3::One);
  });
}

// The amounts take about 2.35 seconds (1 + 0.56 + 0.54 + 0.15 + 0.1) and the flight another 0.5.
// The target may disappear meanwhile, so it is tested before the flight and again after it;
// without one the effect just ends.
Task<> ToPiggyBankEffect::SetEffect(PiggyBankEffectData data, Ref<SceneObject> target) {
  Write(_textAmount, std::to_string(data.fromValue));
  co_await Seconds(1);
  PlaySfx(SFX::xu_huoli_zhi_zhenzhu);
  co_await Seconds(0.56f);
  Write(_textAmount, std::to_string(data.toValue));
  Switch(_goFrom, false);
  Switch(_goTo, true);
  co_await Seconds(0.44f + 0.1f);
  co_await ScaleTo(Object(), 1.15f, 0.15f).Ended();
  co_await Seconds(0.1f);
  if (target) {
    ScaleTo(Object(), 0.5f, 0.5f).Eased(Ease::InBack);
    co_await MoveTo(Object(), target->Position(), 0.5f).Eased(Ease::InOutSine).Ended();
  }
  // After this just the parameters are used, which live in the coroutine and not in the destroyed
  // component.
  Object().Destroy();
  if (target) ReceivePoints(target, data.isSuccess);
}

}  // namespace Vestra
