#pragma once

#include "city/promotions/promotion_type.h"
#include "local/city/city.h"

namespace Vestra {

// What the server keeps of one promotion of the player.
class ListedPromotion {
 public:
  using Status = Ostrel::PromotionStatus;

  ListedPromotion(LocalCity& city, int id) : Id(id), city_(city), key_(std::to_string(id)) {}
  static ListedPromotion Asked(LocalCity& city, const platform::JsonObject& question);  // by "promotion_id"
  static std::vector<ListedPromotion> All(LocalCity& city);
  static std::optional<ListedPromotion> Running(LocalCity& city, Ostrel::PromotionType type);  // the first

  const int Id;
  bool IsListed() const { return Part("available").Contains(key_); }
  platform::JsonObject Listing() const;  // as the game reads it; empty for one that is not listed
  platform::JsonObject Parameters() const { return SectionOf(Listing(), "parameters"); }
  platform::JsonObject Vars() const { return SectionOf(Part("vars"), key_); }
  bool Is(Ostrel::PromotionType type) const { return Listing().GetText("type") == platform::NameOf(type); }
  bool IsOffer() const;  // it sells something

  Status State() const;
  void Enter(Status state) const;  // one that is "againable" waits again when it has ended

  void List(const platform::JsonObject& listing) const;  // with nothing left of an earlier round
  void Unlist() const;                                   // its state stays, for the triggers of others
  void StartClock() const;                               // unless it runs already, or it never ends
  bool HasRunOut() const;
  std::int64_t EndTime() const;  // which the game moves when he gets more time

  // Begins a new one, which lasts until then. Does nothing for an event without contests, before the stage at
  // which they begin, and when the time is up.
  void JoinContest() const;

  // The server has granted this action in the promotion's name.
  void CountAward(int actionId, bool stop) const;
  void RemoveItems(std::string_view parameter) const;  // all of each in that list

 private:
  platform::JsonObject Part(std::string_view name) const {
    return SectionOf(city_.Section("promotions"), name);
  }
  void Tell(Status state) const;
  void BeginRound() const;
  void ForgetQuests() const;
  void WaitAgain() const;

  LocalCity& city_;
  std::string key_;
};

// What features do on the server when a promotion has entered a state; waitToStart when a round is listed.
//
//   const PromotionSteps steps{{"free chests", AddFreeChests}};
using PromotionSteps =
    AnswerTable<void (*)(LocalCity& city, const ListedPromotion& promotion, Ostrel::PromotionStatus state)>;

}  // namespace Vestra
