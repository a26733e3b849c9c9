/*
 * Holds the list of purchases and works out the VIP grade from it. CalcVip turns the list into a
 * total in dollars, and VIPTotalAmount compares that total with the grades read from a file.
 * Adding a purchase does not touch the total, so CalcVip has to run after the list has changed.
 */
#include "savedata/shop/purchase_data_local.h"

#include "core/collections/sequences.h"
#include "platform/data/json.h"
#include "platform/object/ordered_map.h"
#include "savedata/tables/shop/data_shop.h"

namespace Vestra {

using namespace platform;

// The total is not described here, so it is 0 in a fresh object until CalcVip runs.
DESCRIBE(PurchaseDataLocal) {
  FIELD(Datas).Named("1");
  FIELD(TotalPayCount);
}
DESCRIBE(PurchaseDataLocal::Purchase) { FIELDS(ProductID, Date, IsRestored); }
DESCRIBE(PurchaseGroupDataLocal) { FIELDS(maxPurchasedPriceDaily); }

namespace {

// From how many dollars on a player has each grade.
using VipGrades = OrderedMap<VIPType, float>;

const VipGrades& Grades() {
  constexpr std::string_view file = "vip_grades.json";
  // Read on the first call and kept from then on. Without the file there are no grades, and
  // everyone stays at None.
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
    // The bound itself counts, and max makes the order in the file irrelevant: with grades from 5
    // and from 20 dollars, a total of 20 reaches the second.
    if (totalUSD_ >= dollars) reached = std::max(reached, grade);
  }
  return reached;
}

// Product and date together identify a purchase; the same product at another time is another one.
// The pointer goes stale when Datas grows.
PurchaseDataLocal::Purchase* PurchaseDataLocal::FindPurchase(std::string_view productId, DateTime date) {
  const auto found = std::ranges::find_if(
      Datas, [&](const Purchase& one) { return one.ProductID == productId && one.Date == date; });
  return found == Datas.end() ? nullptr : &*found;
}

void PurchaseDataLocal::Add(std::string productId, DateTime date) {
  if (!productId.empty() && !FindPurchase(productId, date)) Datas.push_back({std::move(productId), date});
}

// These are copies, so marking one changes nothing here; SetRestored finds the noted purchase
// again by product and date.
std::vector<PurchaseDataLocal::Purchase> PurchaseDataLocal::NotRestored() const {
  std::vector<Purchase> purchases = Datas;
  std::erase_if(purchases, [](const Purchase& one) { return one.IsRestored; });
  return purchases;
}

void PurchaseDataLocal::SetRestored(const Purchase& purchase) {
  if (const auto noted = FindPurchase(purchase.ProductID, purchase.Date)) noted->IsRestored = true;
}

// A product bought twice is listed twice, and restored purchases count too. The total is replaced,
// not added to, so repeated calls do no harm.
void PurchaseDataLocal::CalcVip() {
  std::vector<std::string> products;
  for (const Purchase& purchase : Datas) products.push_back(purchase.ProductID);
  totalUSD_ = ShopInAppData::TotalUSD(products);
}

}  // namespace Vestra
