#include "backend/saves/store_purchases.h"

#include "backend/api/net_work_controller.h"
#include "backend/api/player_packets.h"

namespace Vestra {

using namespace platform;

DESCRIBE(StorePurchases) { BASE(Component); }

void StorePurchases::OnWake() {
  MonoSingleton::OnWake();
  if (HasObject()) IPurchaseHistory::Instance = *this;
}

Task<std::optional<std::vector<PurchaseHistory>>> StorePurchases::GetPurchases() {
  const auto answer =
      co_await NetWorkController::AsyncPost<PurchaseHistoryResponse>(PurchaseHistoryRequest());
  if (!answer.result()) co_return std::nullopt;
  co_return answer.data;
}

}  // namespace Vestra
