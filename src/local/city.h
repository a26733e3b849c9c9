#pragma once

#include <string>
#include <string_view>

#include "local/answer_table.h"
#include "local/stored_object.h"

namespace Vestra {

std::int64_t ServerSeconds();  // Unix time

// Prices are paid in the game, and no message says how much is left. So the game hands its balances over
// whenever the city changes or is saved: the one road on which it speaks to the local servers outside the
// wire.
struct CityBalances {
  virtual void WriteBalances(const platform::JsonObject& player, const platform::JsonObject& inventory) = 0;

 protected:
  ~CityBalances() = default;
};

// The player's city as its server keeps it: the very object that opens a session.
class LocalCity final : public platform::Counted {
 public:
  explicit LocalCity(std::string file);

  const platform::JsonObject& Profile() const { return stored_->content; }
  platform::JsonObject Player() const { return Section("player"); }
  platform::JsonObject Section(std::string_view name) const { return SectionOf(Profile(), name); }
  platform::JsonArray List(std::string_view name) const { return ListOf(Profile(), name); }

  // A signed change of a balance, named as in awards: "money", "cash", "energy", "item" ...
  void Add(std::string_view type, int count, int itemId = 0) const;
  void AddAwards(const platform::JsonArray& awards) const;

  void HasChanged();
  void Save();
  void TakeBalancesFrom(platform::Ref<CityBalances> balances) { balances_ = std::move(balances); }

 private:
  platform::Ptr<StoredObject> stored_;
  platform::Ref<CityBalances> balances_;
};

// What the city's server answers, method by method. A method that nobody answers gets an empty object.
using CityAnswer = platform::JsonObject (*)(LocalCity& city, const platform::JsonObject& question);
using CityAnswers = AnswerTable<CityAnswer>;

platform::JsonObject AnswerInCity(LocalCity& city, const platform::JsonObject& question);

}  // namespace Vestra
