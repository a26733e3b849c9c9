#pragma once

#include <string>
#include <string_view>

#include "local/answer_table.h"
#include "local/stored_object.h"

namespace Vestra {

class CityRegister;

std::int64_t ServerSeconds();  // Unix time
// It runs on from this time, with which developers try out a date; none: with the device again.
void SetServerClock(std::optional<std::int64_t> seconds);
// A file of content/local, such as "news.json". A missing one raises.
platform::JsonObject ServerContent(std::string_view file);
// What its people say: {"en": "Hello!", "de": "Hallo!"}, or a text that is the same everywhere.
std::string InGameLanguage(const platform::JsonValue& said);

// The player's city as its server keeps it: the very object that opens a session.
class LocalCity final : public platform::Counted {
 public:
  explicit LocalCity(std::string file);

  const std::string File;
  platform::Ref<CityRegister> Register;  // the cities beside it; empty while no server has it

  const platform::JsonObject& Profile() const { return stored_->content; }
  platform::JsonObject Player() const { return Section("player"); }
  platform::JsonObject Section(std::string_view name) const { return SectionOf(Profile(), name); }
  platform::JsonArray List(std::string_view name) const { return ListOf(Profile(), name); }
  int Holds(int itemId) const { return Section("inventory").GetInt(std::to_string(itemId), 0); }

  // A signed change of a balance, named as in awards: "money", "cash", "energy", "item" ...
  void Add(std::string_view type, int count, int itemId = 0) const;
  void AddAwards(const platform::JsonArray& awards) const;
  platform::JsonObject Give(const platform::JsonArray& awards) const;  // and the answer that says so

  // Energy returns and free energy runs out, also while the game is closed.
  void FollowClock() const;

  void HasChanged();
  void Save();
  bool IsSaved() const { return stored_->IsSaved(); }
  void GoBackTo(const platform::JsonObject& earlier) { stored_->Become(earlier); }

 private:
  void AddExperience(int count) const;
  void AddItem(int id, int count) const;
  void AddSkin(int id, int count) const;

  platform::Ptr<StoredObject> stored_;
};

// What the city's server answers, method by method. A method that nobody answers gets an empty object,
// and is an error unless unanswered_methods.cpp names it.
using CityAnswer = platform::JsonObject (*)(LocalCity& city, const platform::JsonObject& question);
using CityAnswers = AnswerTable<CityAnswer>;

// What features bring up to date in the city before it opens a session.
using SessionSteps = AnswerTable<void (*)(LocalCity& city)>;

platform::JsonObject AnswerInCity(LocalCity& city, const platform::JsonObject& question);

}  // namespace Vestra
