#pragma once

#include "merge/shop/offers/offer_button.h"
#include "merge/shop/offers/pack_cells.h"
#include "merge/shop/piggy_bank/piggy_bank_controller.h"
#include "merge/shop/shop_controller.h"
#include "ui/popups/base_popup.h"

namespace platform {
class Animator;
class Button;
class Slider;
}  // namespace platform

namespace Vestra {

class RatePosBetweenObjView;
class ShopItemView;

// A picture for each level of a bank.
class LevelPiggyBankView final : public platform::Component {
 public:
  static void Describe(platform::Description<LevelPiggyBankView>);
  void SetView(int index);

 private:
  std::vector<platform::Ptr<platform::Sprite>> _sprites;
  platform::Ref<platform::Image> _image;
};

// The bank itself. It moves and sounds when it appears fuller, or at another level, than it was last seen.
class PiggyBankFX final : public platform::Component {
 public:
  static void Describe(platform::Description<PiggyBankFX>);
  static int StageOf(float ratio);  // 0 to 4

  void SetLevel(int level);
  void SetPointRate(float ratio);

 private:
  void OnEnable() override;
  void Play();

  platform::Ref<platform::Animator> _animation1, _animation2, _animationGauage, _animator;
  std::vector<platform::Ref<LevelPiggyBankView>> _uiLevelPiggyBanks;
  float _beforeGauge = 0;

  int _triggerIndex = -1, _level = 0;
  float _ratio = 0;
  bool _isChanged = false;
};

// A still bank with one of three heaps.
class PiggyBankImage final : public platform::Component {
 public:
  static void Describe(platform::Description<PiggyBankImage>);
  void SetActive(bool isActive) { Object().SetActive(isActive); }
  void SetPointRate(float ratio);

 private:
  std::vector<platform::Ref<platform::SceneObject>> _goPointList;
  platform::Ref<platform::SceneObject> _parentPoint;
};

// Beside a slider, which fills from what it showed last whenever it appears.
class PiggyBankSliderView final : public platform::Component {
 public:
  static void Describe(platform::Description<PiggyBankSliderView>);
  void SetKey(std::string key);

 private:
  void OnWake() override;
  void OnEnable() override { Slide(); }
  void SetData();
  void Slide();

  platform::Ref<platform::Text> _textValue, _textMax;
  std::string _targetKey;
  float _targetGauge = 0, _beforeGauge = 0;
  platform::Tween slide_;
};

// It opens with the shop key of its bank.
class PiggyBankPopup final : public platform::Extends<BasePopup, IShownGoods> {
 public:
  static void Describe(platform::Description<PiggyBankPopup>);

  void Show(bool instantAction = false, const ViewArguments& args = {}) override;
  void OnPurchaseButtonClicked() { Buy().OwnedBy(this); }
  std::optional<platform::Vector3> PlaceOfGood(std::string_view shopKey, int index) const override;

 private:
  void OnStartShow() override;
  void ShowBank();
  void SetLevel(int level, float ratio);
  void SetMinPurchasable(int min, int max);
  void StartTimer();
  platform::Task<> Buy();

  platform::Ref<PiggyBankFX> _uifxPiggyBank;
  platform::Ref<ShopItemView> _uiItemShop;
  PackCells _uiItemInfos;
  platform::Ref<PiggyBankSliderView> _sliderPiggyBank;
  platform::Ref<platform::Button> btn_Purchase;
  platform::Ref<platform::SceneObject> _goTimer, _goItemBG, _goMinTag;
  platform::Ref<platform::Text> _textTimer, _textDesc, _textMinPurcahsablePoint;
  platform::Ref<RatePosBetweenObjView> _uiRateBetweenObj;
  platform::Need<UserData> _userData;
  platform::Need<PiggyBankController> _piggyBankManager;

  std::string _targetKey;
  PackPictures pictures_;
  Countdown _timer;
};

// Explains the bank, by itself only once.
class TutorialSummerPiggyBankPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<TutorialSummerPiggyBankPopup>);
  static constexpr const char* ViewName = "TutorialSummerPiggyBank";

 private:
  void OnStartShow() override;
};

class PiggyBankButton final : public ShopItemAdvancedButton {
 public:
  static void Describe(platform::Description<PiggyBankButton>);

  void OpenShopItem(const std::string& key) override;
  void SetFullAnimate(bool isFull);
  void TriggerFullAnimate();
  void TriggerPutAnimate();

 private:
  void Construct() override;
  void OnEnable() override { ShowFullness(); }
  void ShowFullness();

  platform::Ref<PiggyBankSliderView> _slider;
  platform::Ref<platform::Animator> _animator;
};

// What was spent turns into points, and those fly into the button of their bank.
class ToPiggyBankEffect final : public platform::Component {
 public:
  static void Describe(platform::Description<ToPiggyBankEffect>);
  platform::Task<> SetEffect(PiggyBankEffectData data, platform::Ref<platform::SceneObject> target);

 private:
  platform::Ref<platform::Text> _textAmount;
  platform::Ref<platform::SceneObject> _goFrom, _goTo;  // the pictures beside the two numbers
};

}  // namespace Vestra
