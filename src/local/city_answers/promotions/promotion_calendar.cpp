// Which promotions a session lists. content/local/promotions/README.md says what an entry of the calendar is.

#include <algorithm>

#include "city/config/configs_lib/entity_tables.h"
#include "core/constants/settings.h"
#include "local/city/player_calendar.h"
#include "local/city_answers/promotions/listed_promotion.h"
#include "local/shipped_table.h"

namespace Vestra {

using namespace platform;

namespace {

// Settles which promotions are listed when a session starts. Update clears out what is over,
// counts the windows that will open, and then offers the due entries in turn. An entry of the
// calendar can run many times; each run is a round with an id of its own, and the city's
// "calendar" section records how many there were and when the last began. Limits on windows and
// buttons hold back only what opens by itself.
class PromotionCalendar {
 public:
  // today_ is read from calendar_, so calendar_ must stay declared before it. When the city has an
  // "only" list, just the entries named there come, and they skip the checks of first day, season,
  // queue, accounts and crowding.
  explicit PromotionCalendar(LocalCity& city)
      : city_(city),
        only_(city.Section("promotions").GetArray("only")),
        level_(city.Player().GetInt("level", 1)),
        calendar_(city),
        today_(calendar_.Today()) {
    const JsonObject index = ServerContent("promotions.json");
    // All files fill one object, so "with", "after" and "@name" may name an entry from another
    // file.
    for (const JsonValue& file : index["files"].AsArray()) {
      for (const auto& [name, entry] : ServerContent("promotions/" + file.AsText()))
        entries_.Add(name, entry);
    }
    mostWindows_ = index.GetNonNullInt("mostWindowsAtStart");
    mostButtons_ = index.GetNonNullInt("mostButtons");
    mostAhead_ = index.GetNonNullInt("listedAhead");
  }

  void Update() {
    // Must come first: a promotion that is over would otherwise still take up a window and keep
    // its own next round away.
    for (const ListedPromotion& promotion : ListedPromotion::All(city_)) Review(promotion);
    const auto count = [this](bool (*test)(const ListedPromotion&)) {
      return static_cast<int>(std::ranges::count_if(ListedPromotion::All(city_), test));
    };
    // Gifts that he leaves, and offers that wait for their turn, must not keep all else away.
    windows_ = count(IsUnseenEvent) + std::min(1, count(IsUnseenOffer)) + std::min(1, count(HasGift));
    // The order is fixed beforehand, but IsDue is asked just before each offer, because an entry
    // begun a moment ago may have taken the queue of the next.
    for (const std::string& name : InTurn()) {
      if (IsDue(name)) Offer(name);
    }
  }

 private:
  using Status = ListedPromotion::Status;
  static constexpr int day = 86400, idsPerRound = 1000;

  JsonObject Entry(std::string_view name) const { return entries_[name].AsObject(); }
  JsonObject Recipe(std::string_view name) const { return Entry(name)["promotion"].AsObject(); }
  bool HasParameter(std::string_view name, std::string_view parameter) const {
    return SectionOf(Recipe(name), "parameters").GetBool(parameter, false);
  }
  int LevelOf(std::string_view name) const { return Entry(name).GetInt("level", 1); }

  // How often an entry has begun, and when the last time.
  JsonObject Record(std::string_view name) const {
    // An entry that never began has an empty record, which reads as 0 rounds.
    return SectionOf(city_.Section("promotions"), "calendar").GetObject(name).value_or(JsonObject());
  }
  int Rounds(std::string_view name) const { return Record(name).GetInt("rounds", 0); }
  // The id moves by 1000 with each round. An entry with the id 37 has 37 in its first round and
  // 2037 in its third. Before the first round this already gives the id that the first will have.
  ListedPromotion LastRound(std::string_view name) const {
    return {city_, Entry(name).GetNonNullInt("id") + idsPerRound * std::max(0, Rounds(name) - 1)};
  }

  // --- Those that are listed

  void Review(const ListedPromotion& promotion) {
    // One that never started goes without passing through failed. Others that ran out enter failed
    // first, and the state is then read anew, so that an ended one leaves the list in the same
    // review.
    if (IsOver(promotion) && promotion.State() == Status::waitToStart) return promotion.Unlist();
    if (IsOver(promotion)) promotion.Enter(Status::failed);
    if (Ostrel::PromotionStatusExt::HasEnded(promotion.State())) return promotion.Unlist();
  }

  static bool IsOver(const ListedPromotion& promotion) {
    // Relies on the order of the states: whatever lies beyond started is left alone, even when its
    // time has run out.
    if (!promotion.HasRunOut() || promotion.State() > Status::started) return false;
    // The game ends a settlement, also one that was never opened: it hands out what is left.
    if (promotion.State() != Status::started)
      return !promotion.Is(Ostrel::PromotionType::quests_passcard_settlement);
    return !promotion.Vars().Contains("endTime");  // else the game ends it, and tidies up after it
  }

  // --- Whose window opens by itself

  static bool Opens(const ListedPromotion& promotion) {
    return Ostrel::PromotionStatusExt::IsActive(promotion.State()) &&
           !promotion.Parameters().GetBool("noAutoShow", false);
  }
  // An award for the player, such as the parcel that comes while he is away.
  static bool HasGift(const ListedPromotion& promotion) {
    return Opens(promotion) &&
           (promotion.State() == Status::canTakeAward || promotion.Is(Ostrel::PromotionType::come_back));
  }
  static bool IsUnseen(const ListedPromotion& promotion) {
    // Gifts are left out here because Update counts them apart; otherwise one window would count
    // twice.
    return Opens(promotion) && !HasGift(promotion) && !promotion.Vars().GetBool("windowShowed", false);
  }
  static bool IsUnseenOffer(const ListedPromotion& promotion) {
    return IsUnseen(promotion) && promotion.IsOffer();
  }
  static bool IsUnseenEvent(const ListedPromotion& promotion) {
    return IsUnseen(promotion) && !promotion.IsOffer();
  }

  int ButtonsShown() const {
    return static_cast<int>(
        std::ranges::count_if(ListedPromotion::All(city_), [](const ListedPromotion& one) {
          // One that still waits to start counts only when its listing has an "until".
          const bool shows = one.State() != Status::waitToStart || one.Listing().Contains("until");
          return shows && !one.HasRunOut() && !one.Parameters().GetBool("noLaunchButton", false);
        }));
  }

  // --- Whose turn it is

  // Queues always have something new: who comes seldom would wait months for the next pass behind them. Of
  // the rest, those that have waited longest come first; of them those that soon can't come any more.
  std::vector<std::string> InTurn() const {
    std::vector<std::string> names;
    for (const auto& [name, entry] : entries_) {
      // An entry with a "with" never has a turn of its own: BeginRound starts it together with its
      // leader.
      const bool isWanted = !only_ || std::ranges::count(*only_, JsonValue(name)) > 0;
      if (isWanted && !entry.AsObject().Contains("with")) names.push_back(name);
    }
    std::ranges::sort(names, {}, [&](const std::string& name) {
      // False sorts before true, so entries without a queue come first and, among equals, those
      // with a season. A day of -1 puts what never began ahead of all that did. The id comes last
      // and settles ties.
      return std::tuple(Entry(name).Contains("queue"), Record(name).GetInt("day", -1),
                        !Entry(name).Contains("season"), LevelOf(name), Entry(name).GetInt("firstDay", 0),
                        Entry(name).GetNonNullInt("id"));
    });
    return names;
  }

  // The entry itself, and those that begin with it.
  std::vector<std::string> Company(const std::string& leader) const {
    // Looks one step deep: an entry that names a companion, and not the leader, is not found.
    std::vector<std::string> names{leader};
    for (const auto& [name, entry] : entries_) {
      if (entry.AsObject().GetText("with") == leader) names.push_back(name);
    }
    return names;
  }

  bool IsDue(const std::string& name) const {
    const JsonObject entry = Entry(name);
    // Without a "lastLevel" the level is compared with itself, so there is no upper limit.
    if (level_ > entry.GetInt("lastLevel", level_) || IsStillOn(name)) return false;
    if (!entry.GetBool("forPayers", true) && city_.Profile().GetInt("paymentCount", 0) > 0) return false;
    if (!only_ && entry.GetBool("needsAccounts", false) && !Settings::Get().HasAccounts) return false;
    if (!only_ && (today_ < entry.GetInt("firstDay", 0) || IsOutOfSeason(entry) ||
                   IsQueueTaken(entry.GetText("queue"))))
      return false;
    // A follower goes by rounds, not by its period. When the one before has begun 2 rounds and
    // this one 1, it is due once that second round has left the list; after it begins, 2 > 2 is
    // false and it waits again.
    if (const std::string before = entry.GetText("after"); !before.empty())
      return Rounds(before) > Rounds(name) && !LastRound(before).IsListed();
    // Without a period an entry comes once. With a period of 7, one that began on day 10 is due
    // again from day 17.
    const auto period = entry.GetInt("period");
    return Rounds(name) == 0 || (period && today_ >= Record(name).GetInt("day", 0) + *period);
  }

  bool IsOutOfSeason(const JsonObject& entry) const {
    const auto season = entry.GetObject("season");
    return season && !calendar_.IsWithin(*season);
  }

  // A companion that has not started yet does not hold its leader back; BeginRound unlists it and
  // gives it a new round.
  bool IsStillOn(const std::string& leader) const {
    return std::ranges::any_of(Company(leader), [&](const std::string& name) {
      return LastRound(name).IsListed() && (name == leader || LastRound(name).State() != Status::waitToStart);
    });
  }

  // The queue stays taken for the full "days" of an entry, counted from when it began, even if
  // that promotion has ended sooner. An entry of 7 days blocks the others, and itself, for 604800
  // seconds.
  bool IsQueueTaken(std::string_view queue) const {
    return !queue.empty() && std::ranges::any_of(entries_, [&](const JsonObject::Member& other) {
      return other.value.AsObject().GetText("queue") == queue &&
             Record(other.key).GetLong("began", 0) + Entry(other.key).GetInt("days", 0) * day >
                 ServerSeconds();
    });
  }

  // --- Listing them

  // Its time begins only when the game shows it.
  bool WaitsForGame(const std::string& name) const {
    // An entry of a queue never waits, even with triggers: its queue counts the time from the
    // moment its round began.
    const bool hasTriggers = !Recipe(name).GetArray("triggers").value_or(JsonArray()).IsEmpty();
    return !Entry(name).Contains("queue") && (hasTriggers || Recipe(name).GetBool("backlog", false));
  }

  void Offer(const std::string& name) {
    const bool opensByItself = !HasParameter(name, "noAutoShow") && !WaitsForGame(name);
    if (level_ < LevelOf(name)) return OfferAhead(name, opensByItself);
    // An entry held back here has no round recorded, so it stays due and keeps its place for the
    // next start. Those that do not open by themselves pass whatever the limits say.
    if (opensByItself && !only_ && (windows_ >= mostWindows_ || ButtonsShown() >= mostButtons_)) return;
    // Adds 1 or 0, so that the entries later in turn find one window less.
    windows_ += opensByItself;
    BeginRound(name);
  }

  // So that it comes with the level, and not only with the next start.
  void OfferAhead(const std::string& name, bool opensByItself) {
    // Entries that repeat, follow another or wait for the game are not listed before their level
    // is reached.
    if (Entry(name).Contains("period") || Entry(name).Contains("after") || WaitsForGame(name)) return;
    const auto isAhead = [&](const ListedPromotion& one) {
      return one.Listing().GetInt("level", 0) > level_ && !one.Parameters().GetBool("noAutoShow", false);
    };
    // Counts listings above the player's level that will open by themselves, and lets at most
    // mostAhead_ of them wait at a time.
    if (opensByItself && !only_ && std::ranges::count_if(ListedPromotion::All(city_), isAhead) >= mostAhead_)
      return;
    BeginRound(name);
  }

  // Needs two passes. The first raises the rounds of the whole company, the second builds the
  // listings, because "@name" in one may point to another and must find the new id. The old round
  // has to be unlisted before the record changes, since LastRound means the new one from then on.
  void BeginRound(const std::string& leader) {
    const std::vector<std::string> company = Company(leader);
    for (const std::string& name : company) {
      LastRound(name).Unlist();
      SectionOf(city_.Section("promotions"), "calendar")
          .Set(name, JsonObject{{"rounds", Rounds(name) + 1}, {"day", today_}, {"began", ServerSeconds()}});
    }
    for (const std::string& name : company) {
      LastRound(name).List(ListingOf(name));
      // For the others the clock stays still until the level is reached or the game shows them.
      if (level_ >= LevelOf(name) && !WaitsForGame(name)) LastRound(name).StartClock();
    }
  }

  JsonObject ListingOf(const std::string& name) const {
    const int length = Entry(name).GetInt("days", 0) * day;
    const JsonObject listing{
        {"id", LastRound(name).Id}, {"level", LevelOf(name)}, {"length", length}, {"awards", JsonArray()},
        {"triggers", JsonArray()},  {"backlog", false},       {"sort", 0},        {"restarted", 0}};
    // The recipe overrides the defaults above key by key. WithIds copies the values, so the
    // changes made to the listing below do not reach entries_.
    for (const auto& [key, value] : Recipe(name)) listing.Set(key, WithIds(value));
    // Who already has skins enough gets the awards named there in place of the recipe's.
    if (const auto other = Entry(name).GetObject("ownedSkin");
        other && HasEnoughOf(other->GetNonNullInt("id")))
      listing.Set("awards", (*other)["awards"]);
    const JsonObject parameters = SectionOf(listing, "parameters");
    // A "time_pressing" of the recipe wins over the length of the entry.
    if (length > 0 && Entry(name).GetBool("countdown", true) && !parameters.Contains("time_pressing"))
      parameters.Set("time_pressing", length);
    // Joins the triggers of the recipe and does not replace them.
    if (level_ < LevelOf(name)) ListOf(listing, "triggers").Add(AtLevel(LevelOf(name)));
    return listing;
  }

  // Each building that wears a skin needs one of its own.
  bool HasEnoughOf(int skinId) const {
    const auto owned = FindIn(city_.List("skins"), "id", skinId);
    if (!owned) return false;
    const auto& skins = ShippedTable<ConfigsLib::DbSkins>();
    const auto skin = std::ranges::find(skins, skinId, &ConfigsLib::DbSkin::Id);
    if (skin == skins.end()) Raise("There is no skin {}", skinId);
    const auto couldWearIt = [&](const JsonValue& building) {
      return building.AsObject().GetInt("entityId") == skin->EntityId;
    };
    // Two skins are enough for two buildings that could wear them, but not for three. Without any
    // such skin the answer is no, even when there is no building for it.
    return std::ranges::count_if(city_.List("entities"), couldWearIt) <= owned->GetInt("count", 0);
  }

  static JsonObject AtLevel(int level) {
    const JsonObject range{{"from", JsonObject{{"value", level}, {"compare", ">="}}}};
    return {{"type", "Initialize"}, {"event", JsonObject{{"needTracking", true}, {"level", range}}}};
  }

  // A copy, in which "@name" has become the id of that entry's last round.
  JsonValue WithIds(const JsonValue& value) const {
    // The round's id is read at this moment, so it is right only after the rounds have been
    // raised. Keys of objects are not translated, only their values.
    if (value.Kind() == JsonKind::Text && value.AsText().starts_with('@'))
      return LastRound(value.AsText().substr(1)).Id;
    if (value.Kind() == JsonKind::Array) {
      const JsonArray copy;
      for (const JsonValue& element : value.AsArray()) copy.Add(WithIds(element));
      return copy;
    }
    if (value.Kind() != JsonKind::Object) return value;
    const JsonObject copy;
    for (const auto& [key, member] : value.AsObject()) copy.Add(key, WithIds(member));
    return copy;
  }

  LocalCity& city_;
  const std::optional<JsonArray> only_;
  const int level_;
  const PlayerCalendar calendar_;
  const int today_;
  JsonObject entries_;
  int mostWindows_ = 0, mostButtons_ = 0, mostAhead_ = 0;
  int windows_ = 0;  // that this start opens
};

void FollowPromotionCalendar(LocalCity& city) {
  PromotionCalendar(city).Update();
  city.HasChanged();
}

const SessionSteps calendarSteps{{"promotions", FollowPromotionCalendar}};

}  // namespace
}  // namespace Vestra
