#pragma once

#include "city/config/prices/resource_exchange_db.h"
#include "city/config/resource.h"
#include "city/feature_windows/paying/question_window.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

class NeedResourceElement;
class NotEnoughDailyCash;
class Promotion;

// One thing that a payment needs, with the ways to what is missing of it.
class ResourceItem final : public platform::Component {
 public:
  static void Describe(platform::Description<ResourceItem>);

  void Init(platform::Ptr<Resource> needed, bool mayShow);
  void Buy();
  void Show();
  void GetMoney() { GoToBank(); }
  void GotoMissionGame();
  platform::Event<> GoToBank, OnStartTutorial;
  platform::Button& GotoMissionGameBtn() const { return *gotoMissionGame; }
  bool IsShort() const { return needResource->Count() > 0; }

 private:
  void UpdateState(int held);

  platform::Ref<platform::Image> icon;
  platform::Ref<platform::Text> nameField, countField;
  platform::Ref<platform::Button> showButton, buyButton, getButton, gotoMissionGame;
  platform::Ref<NeedResourceElement> priceElement;
  platform::Ptr<Resource> resource, needResource, price;
  bool showEnabled = true;
};

// A pack of coins or goods for diamonds.
class NotEnoughExchangeItem final : public platform::Component {
 public:
  static void Describe(platform::Description<NotEnoughExchangeItem>);
  using Package = ResourceExchangeDB::ExchangePackage;

  void Init(platform::Ptr<Package> package);
  void Buy() { BuyPackage(pack); }
  static void BuyPackage(platform::Ptr<Package> pack);

 private:
  platform::Ref<platform::Text> Title, BasePackValueText, PackValueFinalText, SalePercent, RealMoneyPrice;
  platform::Ref<platform::SceneObject> Discount;
  platform::Ref<platform::Image> BankImage;
  platform::Ptr<Package> pack;
};

enum class MultipleNotEnoughResult { StartTutor, CloseWindow, Enough };

struct MultipleNotEnoughData : QuestionData<MultipleNotEnoughResult, MultipleNotEnoughResult::CloseWindow> {
  explicit MultipleNotEnoughData(Ostrel::Resources resources,
                                 Vestra::Callback<MultipleNotEnoughResult> callback = {})
      : QuestionData("Prefabs/UI/Windows/NotEnoughWindow/NotEnoughWindow", std::move(callback)),
        Resources(std::move(resources)) {}

  Ostrel::Resources Resources;  // all that is needed, in full
};

// Lists what a payment needs, and closes by itself once all of it is there.
class MultipleNotEnoughWindow final : public BaseWindow, public IWindowFromData<MultipleNotEnoughData> {
 public:
  static void Describe(platform::Description<MultipleNotEnoughWindow>);
  using Data = MultipleNotEnoughData;
  using Result = MultipleNotEnoughResult;

  using BaseWindow::Init;
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/NotEnoughWindow/NotEnoughWindow";
  void Init(const Data& data) override;
  void TryClose() override;  // the back key first answers a question above it
  void SetTutorial(WindowedTutorialStep& step, int, TutorialStepInfo) override;

 private:
  platform::Ref<platform::Button> WayToMergeGame() const;  // of the first row that lacks coins
  void FindPromotion();
  void OnClickShow();
  bool LacksCoins() const;
  void SetMoneyInfo();
  void ShowWhatIsMissing();
  void CheckEnoughResources();
  void GoToBank();
  void OnClose() override;

  platform::Ref<ResourceItem> resourceItemPrefab;
  platform::Ref<NotEnoughExchangeItem> moneyPrefab;
  platform::Ref<platform::SceneObject> layout, coinOffers, moneyContent;
  platform::Ref<platform::Text> title;
  platform::Ref<platform::Image> emblem;
  platform::Ref<NotEnoughDailyCash> dailyCash;
  platform::Ref<platform::Button> showButton;
  platform::Ptr<Promotion> promotion;  // that knows where one of the items comes from
  std::vector<int> neededItems_;
  Resources needed_;
  Result result = Result::CloseWindow;
  OwedAnswer<Result, Result::CloseWindow> answer_;
};

}  // namespace Ostrel
