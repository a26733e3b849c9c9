/*
 * Answers the merge game's HTTP requests inside the program: an API in enciphered JSON, the
 * country, and links with pictures. The API hands out its tables as they are; for other paths it
 * deciphers the question, calls the function found for the path and enciphers what that returns.
 * Those functions see only the question, so Serve itself adds what depends on the current city:
 * the version of the tables, the mails and the purchases. The version is computed from the same
 * text that the tables' path sends, so the two change together.
 */
#include "local/merge_api.h"

#include <future>

#include "core/constants/environment.h"
#include "local/backend/guild_bingo.h"
#include "local/city/city_clock.h"
#include "local/city/city_register.h"
#include "platform/content/content.h"
#include "platform/data/encoding.h"
#include "platform/draw/pictures/pictures.h"
#include "platform/files/cipher.h"
#include "savedata/tables/authored_tables.h"

namespace Vestra {

using namespace platform;

namespace {

// Other tables, or other dates in them, are another version, which the game then fetches.
int VersionOfTables(std::string_view tables) {
  // Seven hexadecimal digits are at most 268435455, which fits an int; eight could overflow it and
  // make stoi throw.
  return std::stoi(ToHex(Md5(tables)).substr(0, 7), nullptr, 16);
}

// No version of the game is too old for its own server.
JsonObject AnswerVersion(const JsonObject&) {
  return {{"status", "ok"}, {"optionData", JsonObject{{"VersionAosMin", "0"}, {"VersionAosMax", "0"}}}};
}

JsonObject AnswerMail(const JsonObject&) { return {{"status", "ok"}}; }

// A mail with a duration runs out, counted from when the player was first offered it.
JsonArray MailsFor(LocalCity& city) {
  const JsonObject offered = city.Section("mailsOffered");
  const JsonArray mails;
  for (const JsonValue& written : ListOf(ServerContent("mails.json"), "mails")) {
    // Writing and parsing again makes a separate copy, so that the duration set below does not
    // change the object that was read.
    const JsonObject mail = JsonObject::Parse(written.ToJson());
    const std::string id = std::to_string(mail.GetNonNullInt("id"));
    if (const int duration = mail.GetInt("duration", 0); duration > 0) {
      if (!offered.Contains(id)) {
        offered.Set(id, ServerSeconds());
        city.HasChanged();
      }
      // Offered at second 1000 with a duration of 600, a mail has 150 left at 1450 and is dropped
      // from 1600 on. One without a duration skips all this and stays.
      const std::int64_t left = offered.GetLong(id, 0) + duration - ServerSeconds();
      if (left <= 0) continue;
      mail.Set("duration", left);
    }
    mails.Add(mail);
  }
  return mails;
}

JsonObject AnswerPurchases(const JsonObject&) { return {{"status", "ok"}}; }

// What the player has paid for in the merge game's shop; its products lose the prefix that the store gives
// them.
JsonArray PurchasesOf(const LocalCity& city) {
  constexpr std::string_view prefix = "sh_";
  const JsonArray purchases;
  for (const auto& [_, value] : city.Section("transactions")) {
    const JsonObject payment = value.AsObject();
    const std::string product = payment.GetText("product_id");
    if (!product.starts_with(prefix)) continue;
    const auto time = DateTime::FromUnixSeconds(static_cast<double>(payment.GetLong("time", 0)));
    purchases.Add(JsonObject{{"product_id", product.substr(prefix.size())}, {"wdate", ToText(time)}});
  }
  return purchases;
}

JsonObject AnswerUserGroup(const JsonObject&) { return {{"status", "ok"}, {"error", 0}}; }

const MergeAnswers answers{{"version", AnswerVersion},
                           {"redeem/mail", AnswerMail},
                           {"user/purchase_list", AnswerPurchases},
                           {"user/changeUserGroup", AnswerUserGroup}};

}  // namespace

std::string LocalMergeApi::Tables() const {
  std::int64_t made = cities_->Current().Player().GetLong("creationTime", 0);
  // The merge game goes by the device's clock, which may have been ahead when the profile was made.
  const std::int64_t now = ServerSeconds() - ServerLead();
  // With a lead of 500, a profile made at 10400 while the device's clock says 10000 is moved to
  // 9900. Without this the number of days could be negative.
  if (made > now) made -= ServerLead();
  constexpr int day = 86400;
  return AuthoredTables(DateTime::FromUnixSeconds(static_cast<double>(made)),
                        static_cast<int>((now - made) / day));
}

void LocalMergeApi::Serve(Ptr<HttpExchange> exchange) {
  const std::string_view target = exchange->question.target;
  // Takes what lies between the first slash and the question mark: "/version?a=1" gives "version".
  // Without a question mark the length is still huge, and substr stops at the end.
  const std::string_view path = target.substr(1, target.find('?') - 1);
  if (path.starts_with(Format("{}/config/", Defines::platform))) return exchange->AnswerText(Tables());
  const MergeAnswer answer = MergeAnswers::Find(path);
  // Without a backend there is no bingo, and its paths get the 404 below.
  const bool isBingo = backend_ && path.starts_with("guildBingo/");
  if (!answer && !isBingo) return exchange->Answer({.status = 404, .message = "Not Found"});
  try {
    const std::string question = DecryptAes128(FromBase64(exchange->question.body), key_, key_);
    // For the bingo, the player is the one of the current city, not one whom the question names.
    const JsonObject said =
        isBingo ? AnswerGuildBingo(*backend_, cities_->Current().Player().GetText("merge_udid"), path,
                                   JsonObject::Parse(question))
                : answer(JsonObject::Parse(question));
    if (answer == AnswerVersion) said.Set("specVersion", VersionOfTables(Tables()));
    if (answer == AnswerMail) said.Set("mails", MailsFor(cities_->Current()));
    if (answer == AnswerPurchases) said.Set("data", PurchasesOf(cities_->Current()));
    exchange->AnswerText(ToBase64(EncryptAes128(said.ToJson(), key_, key_)));
  } catch (const StoredObject::Busy&) {
    // A busy store gets an answer of its own, apart from the 400 for a question that cannot be
    // deciphered or parsed.
    exchange->Answer({.status = 503, .message = "Service Unavailable"});
  } catch (const Error& error) {
    LogWarning("The merge game's API cannot answer: {}", error.what());
    exchange->Answer({.status = 400, .message = "Bad Request"});
  }
}

void LocalCountry::Serve(Ptr<HttpExchange> exchange) {
  exchange->AnswerText(JsonObject{{"countryCode", region_}}.ToJson());
}

void LocalPromo::Serve(Ptr<HttpExchange> exchange) {
  const std::string_view name = std::string_view(exchange->question.target).substr(1);
  if (name == "links.json") return exchange->AnswerText(ReadContent("local/links.json").value_or("{}"));
  if (name == "game") return exchange->AnswerText(ReadContent("local/other_game.json").value_or("{}"));
  Ptr<Sprite> picture = name.ends_with(".png") ? FindPicture(name.substr(0, name.size() - 4)) : nullptr;
  // Every name under "people/" gets the same portrait, whatever the look-up before it found.
  if (name.starts_with("people/")) picture = FindPicture("network_portrait");
  if (!picture) return exchange->Answer({.status = 404, .message = "Not Found"});
  AnswerPicture(std::move(exchange), picture->Picture().Pixels()).OwnedBy(this);
}

// To pack a large one takes longer than a frame: another thread does it while the answer is on its way.
Task<> LocalPromo::AnswerPicture(Ptr<HttpExchange> exchange, Bitmap picture) {
  constexpr float onItsWay = 0.2f;
  // The async policy matters: by default the work may be put off until get() and then run on this
  // thread. The bitmap is moved, so the other thread has its own.
  std::future<std::string> png = std::async(std::launch::async, &Bitmap::Png, std::move(picture));
  co_await Seconds(onItsWay);
  // If the packing is not done by now, get() blocks until it is.
  exchange->AnswerText(png.get(), "image/png");
}

}  // namespace Vestra
