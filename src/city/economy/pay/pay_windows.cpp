#include "city/economy/currency_manager.h"
#include "city/economy/energy.h"
#include "city/feature_windows/paying/confirmation_windows.h"
#include "city/feature_windows/paying/energy_window.h"
#include "city/feature_windows/paying/multiple_not_enough_window.h"
#include "city/feature_windows/paying/not_enough_cash_window.h"
#include "city/windows/window_manager.h"

// The windows that a payment waits for.
namespace Ostrel {

using namespace platform;

namespace {

// Opens the window for which `data` is made with a callback, and gives that window's answer.
template <class Answer, class MakeData>
Completion<Answer> AskInWindow(Counted& asker, MakeData data) {
  Completion<Answer> answer;
  TheWindows().OpenWindowOnTop(
      data(Vestra::Callback<Answer>(asker, [answer](Answer given) mutable { answer.Set(given); })));
  return answer;
}

}  // namespace

Task<CanPayResult> CurrencyManager::OfferMissing(Resources resources, bool showInWindow,
                                                 SignalStream priceEnds) {
  // Who is about to buy diamonds for something must not buy them for nothing.
  const auto whileItHolds = [&](auto data) {
    data.Ends = priceEnds;
    return data;
  };
  const Ptr<Resource> only = resources.size() == 1 ? resources.front() : nullptr;
  if (only && only->Type == AwardType::cash) {
    const auto answer = AskInWindow<NotEnoughCashResult>(*this, [&](auto tell) {
      return whileItHolds(NotEnoughCashWindow::Data(only->Count(), tell, true, showInWindow));
    });
    const bool isEnough = co_await answer == NotEnoughCashResult::Enough && HaveResource(*only);
    co_return isEnough ? CanPayResult::EnoughResources : CanPayResult::NotEnough;
  }
  if (only && EnergyHelper::IsEnergyResource(*only)) {
    Completion<> closed;
    TheWindows().OpenWindowOnTop(BaseEnergyWindow::Data(EnergyHelper::GetEnergy(*only), only->Count(),
                                                        {this, [closed]() mutable { closed.Set(); }}));
    co_await closed;
    co_return GetCurrencyCount(only->Type) >= only->Count() ? CanPayResult::EnoughResources
                                                            : CanPayResult::NotEnough;
  }
  const auto answer = AskInWindow<MultipleNotEnoughResult>(
      *this, [&](auto tell) { return whileItHolds(MultipleNotEnoughWindow::Data(resources, tell)); });
  const bool isEnough = co_await answer == MultipleNotEnoughResult::Enough && HaveResources(resources);
  co_return isEnough ? CanPayResult::EnoughResources : CanPayResult::NotEnoughStartTutor;
}

Task<PayResult> CurrencyManager::AskToSpend(Ptr<Resource> cash, PayData data) {
  const auto answer =
      AskInWindow<PayResult>(*this, [&](auto tell) { return BuyConfirmationWindow::Data(cash, tell, data); });
  co_return co_await answer;
}

}  // namespace Ostrel
