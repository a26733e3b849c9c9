/*
 * Runs a player's city as its server: the clock, the balances and the way from a question to its
 * answer. AnswerInCity finds the handler, checks the amounts, marks the city and notes the clock
 * before the handler may change anything. Gifts go through AddAwards to Add, which sorts them by
 * type; experience can raise the level, whose awards take the same road again. Energy depends on
 * time, so FollowClock brings it up to ServerSeconds before Add changes it. The clock is shared by
 * the whole process, and ResumeClockOf must have set it before NoteClockIn has anything to keep.
 */
#include "local/city/city.h"

#include <algorithm>
#include <array>
#include <climits>

#include "city/config/configs_lib/item_tables.h"
#include "core/time/steady_clock.h"
#include "local/city/city_clock.h"
#include "local/city/city_tables.h"
#include "local/city/unanswered_methods.h"
#include "platform/content/content.h"
#include "platform/content/terms.h"
#include "platform/device/service_memory.h"
#include "platform/files/files.h"
#include "platform/loop/time.h"

namespace Vestra {

using namespace platform;

namespace {

// Empty until ResumeClockOf sets it and again after SetServerClock; the server's time is then the
// device's.
std::optional<SteadyClock> cityClock;    // of the city that is open
// A distance from the device's clock and not a date, so the tried time runs on. It goes before
// cityClock.
std::optional<std::int64_t> triedShift;  // to a date that a developer tries out

std::int64_t SecondsOf(DateTime time) { return static_cast<std::int64_t>(time.ToUnixSeconds()); }
std::int64_t DeviceSeconds() { return SecondsOf(DateTime::UtcNow()); }

JsonObject NewCity() {
  const JsonObject city = ServerContent("city.json");
  const JsonObject player = city["player"].AsObject();
  player.Set("merge_udid", NewGuid());  // the merge game keeps its saves under this name
  player.Set("creationTime", ServerSeconds());
  return city;
}

// The game cannot load a count that no int holds.
void AddTo(const JsonObject& object, std::string_view name, int count) {
  // The sum is made in 64 bits and clamped afterwards: INT_MAX and 1 more stay INT_MAX, while 3
  // and -5 give 0.
  object.Set(name, std::clamp<std::int64_t>(object.GetLong(name, 0) + count, 0, INT_MAX));
}

JsonObject PoolOf(const JsonObject& player, std::string_view name) {
  return SectionOf(SectionOf(player, "energies"), name);
}

ConfigsLib::DbLevels::DbLevel LevelOf(const JsonObject& player) {
  return CityTables::LevelRow(player.GetInt("level", 1));
}

std::array<std::pair<std::string_view, int>, 2> MaximaOf(const JsonObject& player) {
  const auto level = LevelOf(player);
  return {{{"basic", level.MaxEnergy}, {"expedition", level.MaxExpeditionEnergy}}};
}

// The game starts no step when it hears that 0 seconds of one have passed.
void Recover(const JsonObject& pool, int most, std::int64_t now) {
  // With a step of 60, energy 3, a limit of 10, stepStart 1000 and now 1130, 130 seconds have
  // passed: two whole steps make the energy 5, and the 10 seconds left over move stepStart to
  // 1120. A missing recoveryTime counts as 1, since the step is a divisor.
  const int step = std::max(1, pool.GetInt("recoveryTime", 0)), energy = pool.GetInt("energy", 0);
  // A clock that stands before stepStart counts as no time passed, so energy is not taken back.
  const std::int64_t passed = std::max<std::int64_t>(0, now - pool.GetLong("stepStart", now));
  const std::int64_t recovered =
      std::max<std::int64_t>(energy, std::min<std::int64_t>(most, energy + passed / step));
  // The outer maximum above keeps energy beyond the limit: 15 of 10 stay 15. A full pool starts
  // its step anew at now, so time spent full earns nothing later.
  const bool isFull = recovered >= most;
  pool.Set("energy", recovered);
  pool.Set("stepStart", isFull ? now : now - passed % step);
  pool.Set("deltaTime", isFull ? 0 : std::max<std::int64_t>(1, passed % step));
}

// Some prices and shares are the game's to name. A negative price would pay the player.
void CheckAmounts(const JsonObject& question) {
  constexpr int most = 100'000'000;
  for (const char* name : {"cash", "skip", "skip_cash", "quantity", "bonus"}) {
    if (const int amount = question.GetInt(name, 0); amount < 0 || amount > most)
      Raise("\"{}\" cannot be {}", name, amount);
  }
}

}  // namespace

std::int64_t ServerSeconds() {
  // A tried date wins even after ResumeClockOf has set the city's own clock.
  if (triedShift) return DeviceSeconds() + *triedShift;
  return cityClock ? SecondsOf(cityClock->UtcNow()) : DeviceSeconds();
}

std::int64_t ServerLead() { return ServerSeconds() - DeviceSeconds(); }

std::int64_t DayOf(std::int64_t seconds) {
  // The time is made local before the hours are cut off, so the day changes at the player's
  // midnight and not at that of UTC.
  const DateTime day = DateTime::FromUnixSeconds(static_cast<double>(seconds)).ToLocal().Date();
  return (day - DateTime(1970, 1, 1)).DaysPart();
}
std::int64_t StartOfDay(std::int64_t day) {
  return SecondsOf(DateTime(1970, 1, 1).AddDays(static_cast<double>(day)));
}

void SetServerClock(std::optional<std::int64_t> seconds) {
  cityClock.reset();
  // Trying 5000 while the device shows 2000 keeps a shift of 3000. Without a date the shift
  // becomes empty too.
  triedShift = seconds.transform([](std::int64_t tried) { return tried - DeviceSeconds(); });
}

void ResumeClockOf(LocalCity& city) {
  const JsonObject kept = city.Section("clock");
  const auto momentOf = [&](std::string_view name) {
    // A city that has no clock noted yet goes on from its last activity, so this must run before
    // lastActivity is set anew.
    const std::int64_t seconds = kept.GetLong(name, city.Player().GetLong("lastActivity", 0));
    return DateTime::FromUnixSeconds(static_cast<double>(seconds));
  };
  cityClock = SteadyClock{momentOf("shown"), momentOf("device")};
}

void NoteClockIn(LocalCity& city) {
  if (!cityClock) return;
  // This reads cityClock and not ServerSeconds, so a date that is merely tried out does not enter
  // the city's kept clock.
  city.Section("clock").Set("shown", SecondsOf(cityClock->UtcNow()));
  city.Section("clock").Set("device", DeviceSeconds());
}

JsonObject ServerContent(std::string_view file) {
  const std::string path = Format("local/{}", file);
  const auto text = ReadContent(path);
  if (!text) Raise("content/{} is missing", path);
  return ParseJson(*text, path).AsObject();
}

std::string InGameLanguage(const JsonValue& said) {
  if (said.Kind() == JsonKind::Text) return said.AsText();
  const JsonObject languages = said.AsObject();
  return languages.GetText(Terms::LanguageCode(), languages.GetText("en"));
}

LocalCity::LocalCity(std::string file) : File(file), stored_(New<StoredObject>(file, "player", NewCity())) {
  if (FileExists(file)) return;
  if (stored_->WasLost()) Profile().Set("cityWasLost", true);  // until a session has told the player
  // The merge game's saves hang on the name of this player: in the next run he must still have it.
  stored_->HasChanged();
  stored_->Save();
}

void LocalCity::Add(std::string_view type, int count, int itemId) const {
  if (type == "item") return AddItem(itemId, count);
  if (type == "skin") return AddSkin(itemId, count);
  if (type == "collection_score") return AddTo(Section("stickerbook"), "stage_score", count);
  if (type == "experience") return AddExperience(count);
  if (type == "money" || type == "cash" || type == "material") return AddTo(Player(), type, count);
  // Time is settled before the gift. With energy 3 of 10, five steps due and a gift of 5, the pool
  // recovers to 8 and ends at 13; given first, the gift would fill it to 8 and recovery would stop
  // at 10.
  FollowClock();
  if (type == "energy") AddTo(PoolOf(Player(), "basic"), "energy", count);
  if (type == "expedition_energy") AddTo(PoolOf(Player(), "expedition"), "energy", count);
  if (type == "protectEnergy") {
    const JsonObject protection = SectionOf(Player(), "protectEnergy");
    AddTo(protection, "protectEnergy", count);
    // FollowClock leaves startTime at 0 when no protection remains, and a fresh one would then not
    // run out.
    protection.Set("startTime", ServerSeconds());
  }
}

// What he was given or has paid for is his, also beyond an item's limit. Hidden items are no goods but marks,
// such as the level of a pass, and end at theirs.
void LocalCity::AddItem(int id, int count) const {
  const JsonObject inventory = Section("inventory");
  const std::string key = std::to_string(id);
  AddTo(inventory, key, count);
  const auto* item = CityTables::ItemRow(id);
  if (item && item->Hidden && inventory.GetInt(key) > item->Limit) inventory.Set(key, item->Limit);
}

void LocalCity::AddSkin(int id, int count) const {
  // A skin he owns already gets a higher count in its own entry, so an id is not listed twice.
  if (const auto owned = FindIn(List("skins"), "id", id)) return AddTo(*owned, "count", count);
  List("skins").Add(JsonObject{{"id", id}, {"count", count}, {"used", JsonArray()}, {"isNew", true}});
}

// A level pays when it is left, and the new one fills both pools.
void LocalCity::AddExperience(int count) const {
  const JsonObject player = Player();
  AddTo(player, "experienceOnLevel", count);
  // The level is read again after each climb, so one gift can pass several: 250 points against
  // steps of 100 and 120 end two levels up with 30 left. A level that needs 0 points is the last.
  // Awards may bring experience themselves; the nested call climbs on the same player, and this
  // loop goes on from where it left him.
  for (auto left = LevelOf(player); left.TotalExpToNextLevel > 0; left = LevelOf(player)) {
    if (player.GetInt("experienceOnLevel", 0) < left.TotalExpToNextLevel) return;
    // Time up to now is reckoned with the old level's limits, before the level changes them.
    FollowClock();
    AddTo(player, "experienceOnLevel", -left.TotalExpToNextLevel);
    AddTo(player, "level", 1);
    AddAwards(CityTables::Drop(left.Awards));
    for (const auto& [name, most] : MaximaOf(player)) {
      const JsonObject pool = PoolOf(player, name);
      // Energy beyond the new limit is kept: 25 of 20 stay 25.
      pool.Set("energy", std::max(pool.GetInt("energy", 0), most));
    }
  }
}

void LocalCity::FollowClock() const {
  const std::int64_t now = ServerSeconds();
  for (const auto& [name, most] : MaximaOf(Player())) Recover(PoolOf(Player(), name), most, now);
  const JsonObject protection = SectionOf(Player(), "protectEnergy");
  const std::int64_t since = protection.GetLong("startTime", 0);
  // A startTime of 0 means that no protection runs. With 600 seconds left since 1000, a call at
  // 1400 leaves 200 and starts again from 1400; one at 1700 leaves 0 and sets startTime to 0.
  if (since > 0 && now > since)
    AddTo(protection, "protectEnergy", static_cast<int>(std::max<std::int64_t>(since - now, INT_MIN)));
  protection.Set("startTime", protection.GetInt("protectEnergy", 0) > 0 ? now : 0);
}

void LocalCity::AddAwards(const JsonArray& awards) const {
  for (const JsonValue& award : awards) {
    if (award.Kind() != JsonKind::Object) continue;
    const JsonObject resource = award.AsObject();
    const JsonValue* count = resource.Find("count");
    // The item's number may stand under "itemId" or "id"; the first wins when both are there.
    Add(resource.GetText("type"), count ? count->ToInt() : 0,
        resource.GetInt("itemId", resource.GetInt("id", 0)));
  }
}

JsonObject LocalCity::Give(const JsonArray& awards) const {
  AddAwards(awards);
  return {{"awards", awards}};
}

void LocalCity::HasChanged() { stored_->HasChanged(); }
void LocalCity::Save() { stored_->Save(); }

JsonObject AnswerInCity(LocalCity& city, const JsonObject& question) {
  const std::string method = question.GetText("method");
  const CityAnswer answer = CityAnswers::Find(method);
  if (!answer) {
    if (!NeedsNoAnswer(method)) LogError("The city's server does not know the method {}", method);
    return {};
  }
  // Amounts are checked before the city is marked or the handler runs, so a refused question has
  // changed nothing here.
  CheckAmounts(question);
  city.HasChanged();
  NoteClockIn(city);
  return answer(city, question);
}

}  // namespace Vestra
