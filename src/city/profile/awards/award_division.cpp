/*
 * Splits one resource into the smaller ones that fly separately. DivideToParts picks a rule by
 * type, gets the amounts and makes a resource of the same type from each. The rules for money,
 * material, cash and energy use InPieces, which asks for one piece after another until nothing is
 * left. Money and larger amounts of material draw on chance, so the same count can split
 * differently each time.
 */
#include "city/profile/awards/award_division.h"

#include <algorithm>
#include <cmath>

#include "platform/object/random.h"

namespace Ostrel::AwardDivision {

using namespace platform;

namespace {

constexpr int ENERGY_COUNTS = 3, MATERIAL_COUNTS = 60, MAX_ITEM_COUNT = 5, MONEY_COEF = 80;

using Amounts = std::vector<int>;

// Takes off what the rule says for what is left; a rule that says 0 takes all.
template <class Rule>
Amounts InPieces(int count, Rule pieceOf) {
  Amounts amounts;
  // No piece exceeds what is left, so the sum is exact; a count of 0 gives no pieces.
  for (int left = count; left > 0; left -= amounts.back()) {
    const int piece = pieceOf(left);
    amounts.push_back(piece > 0 ? std::min(piece, left) : left);
  }
  return amounts;
}

// A round amount, mostly a small one.
int ExtractStack(int count, int coef) {
  const float chance = RandomShare();
  const int base = static_cast<int>(chance * chance * chance * static_cast<float>(coef * 40)) + coef;
  // Example with a coef of 80 and a chance of 0.5: base is 0.125 * 3200 + 80 = 480, 1000 / 480
  // gives 2, and 2 to the power 0.6 times 480 is 727, which is rounded down to 700. A count below
  // base gives 0, and InPieces then takes the whole.
  const int stack = static_cast<int>(std::pow(count / base, 0.6) * base);
  int magnitude = 1;
  while (10 * magnitude < stack) magnitude *= 10;
  const int step = stack / magnitude <= 2 && magnitude > 1 ? magnitude / 2 : magnitude;
  return stack / step * step;
}

Amounts DivideMoney(int count) {
  return InPieces(count, [](int left) { return ExtractStack(left, MONEY_COEF); });
}

// However much it is, a handful of loads.
Amounts DivideMaterial(int count) {
  if (count <= MATERIAL_COUNTS) return {count};
  // For 1000 the load is 250 and each full piece between 225 and 245, so there are five. The
  // minimum keeps a load positive after the random deduction.
  const int load = std::max(MATERIAL_COUNTS, count / 20 * 5);
  return InPieces(count, [&](int) { return load - 5 * RandomInt(1, 5); });
}

Amounts DivideCash(int count) {
  return InPieces(count, [&](int) { return (count + 4) / 5; });
}

// A large gift comes in larger pieces: what follows it would have to wait.
Amounts DivideEnergy(int count) {
  constexpr int mostPieces = 20;
  // This sets the size of a piece and is no strict limit on their number: 79 flies as 26 pieces of
  // 3 and one of 1.
  const int piece = std::max(ENERGY_COUNTS, count / mostPieces);
  return InPieces(count, [piece](int left) { return left > ENERGY_COUNTS ? piece : 1; });
}

Amounts DivideItem(int count) {
  if (count <= MAX_ITEM_COUNT) return InPieces(count, [](int) { return 1; });
  Amounts amounts(4, count / 4);
  if (count % 4 != 0) amounts.push_back(count % 4);
  return amounts;
}

Amounts AmountsOf(AwardType type, int count, std::size_t partsSoFar) {
  using enum AwardType;
  if (type == money) return DivideMoney(count);
  if (type == material) return DivideMaterial(count);
  if (type == cash) return partsSoFar >= 2 ? Amounts{count} : DivideCash(count);
  if (type == energy || type == expedition_energy) return DivideEnergy(count);
  if (type == item) return DivideItem(count);
  if (type == experience || type == collection_score || type == protectEnergy) return {count};
  return {};
}

}  // namespace

Resources DivideToParts(const Ptr<Resource>& resource, std::size_t partsSoFar) {
  if (resource->Type == AwardType::skin) return {resource};
  Resources parts;
  for (const int amount : AmountsOf(resource->Type, resource->Count(), partsSoFar))
    parts.push_back(Resource::Create(resource->ResourceType(), amount));
  return parts;
}

}  // namespace Ostrel::AwardDivision
