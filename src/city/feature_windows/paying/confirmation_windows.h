/*
 * Declares the payment dialogs, each paired with the data that opens it. For a question the data
 * names the answer type and its fallback in the template arguments, and the window holds an
 * OwedAnswer with the same pair, so closing without a choice has a defined outcome. The thanks for
 * a purchase carries a plain callback instead, as there is nothing to choose.
 */
#pragma once

#include "city/config/resource.h"
#include "city/economy/pay/pay_data.h"
#include "city/feature_windows/paying/question_window.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

class Entity;

// A click on OK ends in Success or NotEnough, other ways of closing in Cancelled.
struct BuyConfirmationData : QuestionData<PayResult, PayResult::Cancelled> {
  BuyConfirmationData(platform::Ptr<Ostrel::Resource> resource, Vestra::Callback<PayResult> onResult,
                      Ostrel::PayData payData)
      : QuestionData("Prefabs/UI/Windows/BuyConfirmation", std::move(onResult)),
        Resource(std::move(resource)),
        PayData(std::move(payData)) {
    // Read from the member, since the parameter of nearly the same name has been moved from by
    // now.
    Ends = PayData.CancelObservable;
  }

  platform::Ptr<Ostrel::Resource> Resource;
  Ostrel::PayData PayData;
};

// Asks before diamonds are spent.
class BuyConfirmationWindow final : public BaseWindow, public IWindowFromData<BuyConfirmationData> {
 public:
  static void Describe(platform::Description<BuyConfirmationWindow>);
  using Data = BuyConfirmationData;

  using BaseWindow::Init;
  void Init(const Data& data) override;
  void OnClickOk();

 private:
  // After OnClickOk the member is blank here, as that method takes the answer away before closing.
  void OnClose() override { answer_.Give(); }

  platform::Ref<platform::Text> price;
  platform::Ref<platform::Image> image;
  platform::Ptr<Resource> cash_;
  OwedAnswer<PayResult, PayResult::Cancelled> answer_;
};

// Name holds the tag of the entity's name, and Price must not be empty, as the window reads its
// first entry without a check.
struct BuyUpData : QuestionData<bool, false> {
  BuyUpData(const Entity& entity, Resources price, int count, Vestra::Callback<bool> onResult);

  std::string Name, Thumb;
  Resources Price;
  int Count;
};

// Asks whether to buy the copies that the warehouse lacks.
class BuyUpWindow final : public BaseWindow, public IWindowFromData<BuyUpData> {
 public:
  static void Describe(platform::Description<BuyUpWindow>);
  using Data = BuyUpData;

  using BaseWindow::Init;
  void Init(const Data& data) override;
  void OnBuyClick();

 private:
  // Both answers are given here and not at the click; result is true only after OnBuyClick.
  void OnClose() override { answer_.Give(result); }

  platform::Ref<platform::Text> counter, title, missing, price;
  platform::Ref<platform::Image> icon, currency;
  OwedAnswer<bool, false> answer_;
  bool result = false;
};

struct CheckPayData : QuestionData<bool, false> {
  CheckPayData(std::optional<std::string> title, std::optional<std::string> description,
               Vestra::Callback<bool> callback)
      : QuestionData("Prefabs/UI/Windows/CheckPayWindow", std::move(callback)),
        TitleText(std::move(title)),
        DescriptionText(std::move(description)) {}

  std::optional<std::string> TitleText, DescriptionText;
};

// Asks yes or no; an absent title or description hides its field.
class CheckPayWindow final : public BaseWindow, public IWindowFromData<CheckPayData> {
 public:
  static void Describe(platform::Description<CheckPayWindow>);
  using Data = CheckPayData;

  using BaseWindow::Init;
  void Init(const Data& data) override;
  void OnClickOk() { CloseWindow(true); }
  void OnClickNo() { CloseWindow(false); }

 private:
  void CloseWindow(bool value);
  // Covers closing without a button; a click has already been answered by CloseWindow.
  void OnClose() override { answer_.Give(); }

  platform::Ref<platform::Text> Title, Description;
  OwedAnswer<bool, false> answer_;
};

struct PurchaseSuccessfulData : DefaultWindowInitializer {
  PurchaseSuccessfulData(std::string header, std::string iconPath, platform::Ptr<Ostrel::Resource> resource,
                         Vestra::Callback<> onClose = {})
      : DefaultWindowInitializer("Prefabs/UI/Windows/BankWindow/PurchaseSuccessfulWindow"),
        Header(std::move(header)),
        IconPath(std::move(iconPath)),
        Resource(std::move(resource)),
        OnClose(std::move(onClose)) {}

  std::string Header, IconPath;
  platform::Ptr<Ostrel::Resource> Resource;
  Vestra::Callback<> OnClose;  // gives what was bought

  // Runs the same callback as the window would on closing, so a purchase is handed over even if
  // its thanks is dropped.
  void OnDropped() const { OnClose(); }
};

// Thanks for a purchase in the store.
class PurchaseSuccessfulWindow final : public BaseWindow, public IWindowFromData<PurchaseSuccessfulData> {
 public:
  static void Describe(platform::Description<PurchaseSuccessfulWindow>);
  using Data = PurchaseSuccessfulData;

  using BaseWindow::Init;
  void Init(const Data& data) override;
  void PlayUE();
  void FadeOut();  // reveals the button

 private:
  void OnClose() override { onClose_(); }

  // These and the portrait are written without a check, so the template must have them.
  platform::Ref<platform::Text> Header, DescText, CashCount;
  platform::Ref<platform::Image> PortraitImage;
  platform::Ref<platform::Animator> RewardAnim;   // may be empty,
  platform::Ref<platform::CanvasGroup> revealed;  // and so may this
  Vestra::Callback<> onClose_;
};

}  // namespace Ostrel
