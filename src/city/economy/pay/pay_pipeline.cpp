#include "city/economy/currency_manager.h"
#include "city/profile/profile_controller.h"
#include "platform/ui/input/double_click.h"

// Every purchase in the city: check, offer what is missing, confirm diamonds, take. It sends nothing.
namespace Ostrel {

using namespace platform;
using Vestra::RequestResult;

namespace {

template <class T>
Task<> HandOver(Task<T> asking, Ptr<RequestResult<T>> result) {
  result->OnResult(co_await std::move(asking));
}

}  // namespace

void CurrencyManager::TryToUseResources(const Resources& resources, Paid callback, PayData data,
                                        bool showInWindow) {
  PayFor(resources, std::move(callback), std::move(data), showInWindow).OwnedBy(this);
}

CurrencyManager::Payment CurrencyManager::TryToUseResources(const Resources& resources, PayData data) {
  const auto result = New<RequestResult<PayResult>>();
  TryToUseResources(resources, {this, [result](PayResult paid) { result->OnResult(paid); }}, std::move(data));
  return result;
}

Stream<PayResult> CurrencyManager::ObserveTryToUseResources(Resources resources, PayData data) {
  // Tied to the subscription, it speaks when that ends.
  struct Withdrawal final : Tie {
    void Follow(Counted& subscription) { TieTo(subscription); }
    void OnCut() override { ended.Send({}); }
    Subject<Nothing> ended;
  };
  return Stream<PayResult>::Make([self = Ref(*this), resources, data](Receiver<PayResult>& to) {
    const auto withdrawal = New<Withdrawal>();
    withdrawal->Follow(to);
    PayData own = data;
    own.CancelObservable = Merge(withdrawal->ended.Values(), data.CancelObservable);
    const auto tell = [receiver = &to](PayResult paid) {
      receiver->Next(paid);
      receiver->Complete();
    };
    self->TryToUseResources(resources, {to, tell}, own);
  });
}

Task<> CurrencyManager::PayFor(Resources resources, Paid callback, PayData data, bool showInWindow) {
  // While he buys what is missing, what he pays for may come about by itself.
  struct Wish final : Counted {
    bool isPointless = false;
  };
  const auto wish = New<Wish>();
  data.CancelObservable.Subscribe(wish, [wish = Ref(*wish)] { wish->isPointless = true; });
  if (wish->isPointless) {
    callback(PayResult::Cancelled);
    co_return;
  }

  const CanPayResult stock = co_await BuyIfMissing(resources, data.Buy, showInWindow, data.CancelObservable);
  PayResult result = stock == CanPayResult::NotEnough ? PayResult::NotEnough : PayResult::StartTutor;
  if (stock == CanPayResult::EnoughResources && !wish->isPointless)
    result = co_await ConfirmCash(resources, data);
  if (wish->isPointless) result = PayResult::Cancelled;
  if (result == PayResult::Success && data.Pay) Take(resources, data);
  callback(result);
}

void CurrencyManager::Take(const Resources& resources, const PayData& data) {
  for (const Ptr<Resource>& amount : resources) UseResource(*amount, data.ShowMsg);
}

Task<PayResult> CurrencyManager::ConfirmCash(Resources resources, PayData data) {
  if (data.ConfirmType == PayConfirmType::IgnoreConfirm) co_return PayResult::Success;
  for (const Ptr<Resource>& amount : resources) {
    if (amount->Type != AwardType::cash || !TheClientSettings().SuperBucksConfirmation()) continue;
    if (data.ConfirmType == PayConfirmType::Default) {
      DoubleClick::CountsOnce();  // its second half is no answer: nobody has read the question yet
      co_return PayResult::NeedConfirm;
    }
    const PayResult answer = co_await AskToSpend(amount, data);
    if (answer == PayResult::NotEnough) TryToBuyResIfNotEnough(resources, data.Buy, data.CancelObservable);
    if (answer != PayResult::Success) co_return PayResult::Cancelled;
  }
  co_return PayResult::Success;
}

Ptr<RequestResult<CanPayResult>> CurrencyManager::TryToBuyResIfNotEnough(const Resources& resources, bool buy,
                                                                         SignalStream priceEnds,
                                                                         bool showInWindow) {
  const auto result = New<RequestResult<CanPayResult>>();
  HandOver(BuyIfMissing(resources, buy, showInWindow, std::move(priceEnds)), result).OwnedBy(this);
  return result;
}

Task<CanPayResult> CurrencyManager::BuyIfMissing(Resources resources, bool buy, bool showInWindow,
                                                 SignalStream priceEnds) {
  if (HaveResources(resources)) co_return CanPayResult::EnoughResources;
  if (!buy) co_return CanPayResult::NotEnough;
  OnNotEnoughToBuy();
  co_return co_await OfferMissing(std::move(resources), showInWindow, std::move(priceEnds));
}

}  // namespace Ostrel
