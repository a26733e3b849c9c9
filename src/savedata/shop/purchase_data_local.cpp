#include "savedata/shop/purchase_data_local.h"

#include "core/collections/sequences.h"
#include "platform/data/json.h"
#include "platform/object/ordered_map.h"
#include "savedata/tables/shop/data_shop.h"

namespace Vestra {

using namespace platform;

DESCRIBE(PurchaseDataLocal) {
  FIELD(Datas).Named("1");
  FIELD(TotalPayCount);
}
DESCRIBE(PurchaseDataLocal::Purchase) { FIELDS(ProductID, Date); }
DESCRIBE(PurchaseGroupDataLocal) { FIELDS(maxPurchasedPriceDaily); }

namespace {

// From how many dollars on a player has each grade.
using VipGrades = OrderedMap<VIPType, float>;

const VipGrades& Grades() {
  constexpr std::string_view file = "vip_grades.json";
  static const VipGrades grades = [&] {
    const auto text = ReadContent(file);
    return text ? FromJson<VipGrades>(*text, {.file = file}) : VipGrades();
  }();
  return grades;
}

}  // namespace

VIPType PurchaseDataLocal::VIPTotalAmount() const {
  VIPType reached = VIPType::None;
  for (const auto& [grade, dollars] : Grades()) {
    if (totalUSD_ >= dollars) reached = std::max(reached, grade);
  }
  return reached;
}

bool PurchaseDataLocal::Add(std::string productId, DateTime date) {
  Purchase purchase{std::move(productId), date};
  if (purchase.ProductID.empty() || Contains(Datas, purchase)) return false;
  Datas.push_back(std::move(purchase));
  return true;
}

void PurchaseDataLocal::CalcVip() {
  std::vector<std::string> products;
  for (const Purchase& purchase : Datas) products.push_back(purchase.ProductID);
  totalUSD_ = ShopInAppData::TotalUSD(products);
}

}  // namespace Vestra
