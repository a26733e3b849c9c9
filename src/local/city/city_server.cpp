/*
 * Answers the game's HTTP requests from within the program. Serve chooses by path between a ping,
 * packed configuration files and game messages. A game message goes through PayloadFor to Respond,
 * which checks it and carries it out on the register's current city; the answer is then signed,
 * wrapped and sent, or spoiled when a mishap is planned. These steps share the session, the last
 * index and the last question with its answer, so ordinary requests count only after an Initialize
 * and in order. Exceptions on this way become signed refusals.
 */
#include "local/city/city_server.h"

#include <algorithm>

#include "core/constants/settings.h"
#include "platform/content/delivery.h"
#include "platform/data/encoding.h"
#include "platform/device/service_memory.h"
#include "platform/files/cipher.h"
#include "platform/files/files.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr std::size_t mostBatchMembers = 9;
constexpr int deepestNesting = 24;  // what is kept lies deeper in the city's file, which must stay readable
constexpr std::string_view beforeSignature = R"({"sig":")", beforePayload = R"(","payload":)";
// An MD5 written in hex has 32 digits; Unwrap relies on this to find where the payload begins.
constexpr std::size_t signatureLength = 32;

// Goes out as the exception's "code", except NoCode, which RefusalText leaves out.
enum RefusalCode { NoCode = 0, WrongSession = 1, WrongSignature = 2, WrongIndex = 4 };

// What the game must be told about. Everything else that goes wrong here is a fault of the server.
class Refused : public Error {
 public:
  Refused(int code, std::string text) : Error(std::move(text)), code(code) {}
  const int code;
};

std::string Sign(std::string_view payload) {
  return ToHex(Md5(Settings::Get().ProductionAppKey + std::string(payload)));
}

std::string Wrap(std::string_view signature, std::string_view payload) {
  std::string text;
  // The frame takes 8 + 32 + 12 + 1 = 53 characters, so 64 spare ones hold it without growing the
  // string again.
  text.reserve(payload.size() + 64);
  text.append(beforeSignature).append(signature).append(beforePayload).append(payload) += '}';
  return Masked(std::move(text), static_cast<unsigned char>(Settings::Get().requestMask));
}

// The signature covers the payload's very text, so it is cut out and never written anew.
std::string Unwrap(std::string_view body) {
  // Masking a second time with the same value undoes the first, so the same call serves here and
  // in Wrap.
  const std::string text = Masked(std::string(body), static_cast<unsigned char>(Settings::Get().requestMask));
  const std::size_t payloadStart = beforeSignature.size() + signatureLength + beforePayload.size();
  const std::string_view view = text;
  // The payload starts at 8 + 32 + 12 = 52. The length is tested first because substr throws for a
  // start beyond the end, and that would be answered without the code WrongSignature.
  if (view.size() <= payloadStart || !view.starts_with(beforeSignature) || !view.ends_with('}') ||
      view.substr(beforeSignature.size() + signatureLength, beforePayload.size()) != beforePayload) {
    throw Refused(WrongSignature, "This is no request of the game");
  }
  std::string payload = text.substr(payloadStart, text.size() - payloadStart - 1);
  if (view.substr(beforeSignature.size(), signatureLength) != Sign(payload))
    throw Refused(WrongSignature, "The signature is wrong");
  return payload;
}

std::string RefusalText(int code, std::string_view message, const JsonObject& data = {}) {
  const JsonObject exception{{"message", message}};
  if (code != 0) exception.Add("code", code);
  if (!data.IsEmpty()) exception.Add("data", data);
  return JsonObject{{"exception", exception}}.ToJson({.ascii = true});
}

// The outermost value is level 0, and plain values count as a level too: [[1]] is deeper than 1,
// because the number is reached with levels at -1. The recursion ends there, however deep the
// value goes on.
bool IsDeeperThan(const JsonValue& value, int levels) {
  if (levels < 0) return true;
  const auto isTooDeep = [levels](const JsonValue& inner) { return IsDeeperThan(inner, levels - 1); };
  if (value.Kind() == JsonKind::Array) return std::ranges::any_of(value.AsArray(), isTooDeep);
  return value.Kind() == JsonKind::Object &&
         std::ranges::any_of(value.AsObject(), isTooDeep, &JsonObject::Member::value);
}

// What the build has packed: configurations under "ConfigCache", bundles under "CityCache".
JsonArray PackedItems(const std::string& folder) {
  const std::string list = InFolder(folder, "items.json");
  // A folder without a list counts as one with no items, so a session opens even when nothing was
  // packed.
  return FileExists(list) ? JsonArray::Parse(ReadFile(list)) : JsonArray();
}

}  // namespace

LocalCityServer::LocalCityServer(Ptr<LocalCity> city, std::string shippedFolder)
    : cities(New<CityRegister>(std::move(city))), shipped_(std::move(shippedFolder)) {}

// The clock lives outside this object, so a date set by OpenSession would otherwise outlast the
// server.
LocalCityServer::~LocalCityServer() { SetServerClock({}); }

void LocalCityServer::Serve(Ptr<HttpExchange> exchange) {
  const std::string path = exchange->question.target.substr(0, exchange->question.target.find('?'));
  if (path == "/ping.php") return exchange->AnswerText("pong", "text/plain");
  if (path == "/game.php") return AnswerGame(exchange);
  if (path.starts_with("/config/")) return AnswerContent(*exchange, path.substr(8));
  exchange->Answer({.status = 404, .message = "Not Found"});
}

void LocalCityServer::AnswerContent(HttpExchange& exchange, std::string_view published) {
  const std::string folder = InFolder(shipped_, "ConfigCache");
  for (const JsonValue& item : PackedItems(folder)) {
    // Files lie in the folder under their hashed names while the list has the plain ones, so each
    // listed name is hashed and compared. Whatever is not listed gets a 404, the list itself
    // included.
    if (HashedName(item.AsObject().GetText("name"), Settings::Get().contentNameSalt) != published) continue;
    return exchange.AnswerText(ReadFile(InFolder(folder, published)), "application/octet-stream");
  }
  exchange.Answer({.status = 404, .message = "Not Found"});
}

void LocalCityServer::AnswerGame(Ptr<HttpExchange> exchange) {
  // The request is carried out before any mishap is looked at. A spoiled or missing answer
  // therefore still leaves its effect in the city, and the game's repetition finds lastAnswer_.
  const std::string payload = PayloadFor(exchange->question.body);
  if (mishaps_.empty()) {
    AnswerOnceSaved(exchange, Wrap(Sign(payload), payload)).OwnedBy(this);
    return;
  }
  // Copied, not referenced: pop_front destroys the element. A planned mishap also skips the wait
  // for the disk.
  const PlannedMishap mishap = mishaps_.front();
  mishaps_.pop_front();
  AnswerWrongly(*exchange, mishap, payload);
}

// Exchange and body are taken by value because the coroutine goes on after its caller has
// returned. The switch and the current city are read anew each frame, so turning the switch off
// releases answers that wait.
Task<> LocalCityServer::AnswerOnceSaved(Ptr<HttpExchange> exchange, std::string body) {
  while (answersOnceSaved && !cities->Current().IsSaved()) co_await NextFrame();
  exchange->AnswerText(std::move(body), "text/html");
}

void LocalCityServer::AnswerWrongly(HttpExchange& exchange, const PlannedMishap& mishap,
                                    const std::string& payload) {
  const std::string body = Wrap(Sign(payload), payload);
  switch (mishap.kind) {
    case Mishap::Late:
      AnswerLater(exchange, body, mishap.seconds).OwnedBy(this);
      return;
    case Mishap::Never:
      return;
    case Mishap::Twice:
      exchange.AnswerText(body);
      return exchange.AnswerText(body);
    case Mishap::WrongSignature:
      // The signature has the right form but belongs to a payload with one more space, so only
      // comparing it reveals the mistake.
      return exchange.AnswerText(Wrap(Sign(payload + " "), payload));
    case Mishap::Stranger:
      return exchange.AnswerText("<html><body>Please sign in to this network first.</body></html>",
                                 "text/html");
    case Mishap::Fault:
      return exchange.Answer({.status = 500, .message = "Internal Server Error", .body = "<h1>Error</h1>"});
    // Properly signed, so the game must take it as a real refusal, although PayloadFor has already
    // dealt with the request.
    case Mishap::Refusal: {
      const std::string refusal = RefusalText(mishap.refusalCode, "as planned", mishap.refusalData);
      return exchange.AnswerText(Wrap(Sign(refusal), refusal));
    }
  }
}

Task<> LocalCityServer::AnswerLater(Ptr<HttpExchange> exchange, std::string body, float seconds) {
  co_await UnscaledSeconds(seconds);
  exchange->AnswerText(std::move(body));
}

std::string LocalCityServer::PayloadFor(std::string_view body) {
  // Refused has its own handler ahead of the general one, since only there the code is still
  // known. Both results are signed and wrapped like any other payload.
  try {
    return Respond(Unwrap(body));
  } catch (const Refused& refused) {
    LogWarning("The city's server refuses a request: {}", refused.what());
    return RefusalText(refused.code, refused.what());
  } catch (const std::exception& error) {
    LogWarning("The city's server cannot answer: {}", error.what());
    return RefusalText(NoCode, error.what());
  }
}

std::string LocalCityServer::Respond(const std::string& question) {
  const auto write = [](const JsonObject& answer) {
    return JsonObject{{"response", answer}}.ToJson({.ascii = true});
  };
  const JsonObject envelope = JsonObject::Parse(question);
  if (IsDeeperThan(envelope, deepestNesting)) throw Refused(NoCode, "The request is nested too deeply");
  const JsonObject data = envelope.GetObject("data").value_or(JsonObject());
  const std::string action = envelope.GetText("action"), method = data.GetText("method");
  if (action == "execute" && method == "Log") return write({});  // comes beside the others, without an index
  // Handled before the comparison with lastQuestion_, so even an identical Initialize opens a new
  // session.
  if (action == "execute" && method == "Initialize") return write(OpenSession(data));
  // The whole text must match, index and session included. Only the latest question is remembered,
  // which is enough while the game waits for one answer before it sends the next.
  if (question == lastQuestion_) return lastAnswer_;
  // When this throws, neither member changes, so a refused request is never answered from memory
  // as if it had succeeded.
  lastAnswer_ = write(ExecuteWholly(action, data));
  lastQuestion_ = question;
  return lastAnswer_;
}

// A refusal fails all requests of its message in the game, so none of them may leave a trace here.
JsonObject LocalCityServer::ExecuteWholly(const std::string& action, const JsonObject& data) {
  // Kept as text, which later changes to the profile cannot reach. Only the profile is restored:
  // lastIndex_ stays where Execute or ExecuteBatch has moved it.
  const std::string before = cities->Current().Profile().ToJson();
  try {
    return Execute(action, data);
  } catch (...) {
    cities->Current().GoBackTo(JsonObject::Parse(before));
    throw;
  }
}

JsonObject LocalCityServer::Execute(const std::string& action, const JsonObject& data) {
  // Before the first Initialize session_ is empty, and then no request passes, whatever sid it
  // brings.
  if (session_.empty() || data.GetText("sid") != session_)
    throw Refused(WrongSession, "There is no such session");
  const JsonArray members = data.GetArray("batchlist").value_or(JsonArray());
  // The members of a batch count before the batch itself.
  const int index = lastIndex_ + static_cast<int>(members.Size()) + 1;
  // After index 2 a single request must have 2 + 0 + 1 = 3, and a batch of two must have 5, its
  // members taking 3 and 4.
  if (data.GetInt("msgidx", 0) != index) {
    throw Refused(WrongIndex, Format("Message {} instead of {}", data.GetInt("msgidx", 0), index));
  }
  if (action == "executeBatch") return ExecuteBatch(data, members);
  if (action != "execute") throw Refused(NoCode, "There is no action " + action);
  lastIndex_ = index;
  return AnswerInCity(cities->Current(), data);
}

JsonObject LocalCityServer::ExecuteBatch(const JsonObject& data, const JsonArray& members) {
  if (members.IsEmpty() || members.Size() > mostBatchMembers) {
    throw Refused(NoCode, Format("A batch of {} requests", members.Size()));
  }
  // All members are checked before lastIndex_ moves or the first one runs, so a batch out of order
  // uses up no index.
  for (std::size_t i = 0; i < members.Size(); ++i) {
    if (members[i].AsObject().GetInt("msgidx", 0) != lastIndex_ + 1 + static_cast<int>(i)) {
      throw Refused(WrongIndex, "The requests of a batch are out of order");
    }
  }
  lastIndex_ = data.GetNonNullInt("msgidx");
  const JsonArray answers;
  // Members run in order on the same city and see each other's changes. If one throws,
  // ExecuteWholly takes back the earlier ones as well.
  for (const JsonValue& member : members) answers.Add(AnswerInCity(cities->Current(), member.AsObject()));
  return {{"batchResponse", answers}};
}

JsonObject LocalCityServer::OpenSession(const JsonObject& data) {
  session_ = NewGuid();
  lastQuestion_.clear();
  // Counting starts from the index that Initialize brings: after 2 the next request must have 3.
  lastIndex_ = data.GetNonNullInt("msgidx");
  const JsonValue* const testDate = data.Find("test_date");
  // Without a test_date the clock is set back, which ends the date of an earlier session. This
  // comes before the city follows the clock and the session steps run.
  SetServerClock(testDate ? std::optional(testDate->ToLong()) : std::nullopt);
  LocalCity& city = cities->Enter(data.GetText("platform_id"));
  city.FollowClock();
  for (const auto& [_, step] : SessionSteps::Entries()) step(city);
  const JsonObject& profile = city.Profile();
  profile.Set("sid", session_);
  profile.Set("serverTime", ServerSeconds());
  if (!pushHost.empty()) profile.Set("dispatcher", JsonObject{{"host", pushHost}, {"token", session_}});
  profile.Set("outerSite", Contents());
  if (!profile.Contains("cityWasLost")) return profile;

  // The entry leaves the city's profile but must still be in this answer, so the answer is a
  // separate object parsed from the text.
  const JsonObject withTheNews = JsonObject::Parse(profile.ToJson());
  profile.Remove("cityWasLost");
  return withTheNews;
}

JsonObject LocalCityServer::Contents() const {
  // The address ends in "config/" because Serve hands paths that begin so to AnswerContent.
  const JsonObject configsData{{"rootUrls", JsonArray::Of(Settings::Get().CityHostUrl + "config/")},
                               {"mainName", "configs.db"},
                               {"items", PackedItems(InFolder(shipped_, "ConfigCache"))}};
  // Bundles come with the program and from nowhere else.
  const JsonObject bundlesData{{"bundlesVersion", 1},
                               {"rootUrls", JsonArray()},
                               {"items", PackedItems(InFolder(shipped_, "CityCache"))}};
  return {{"bundlesData", bundlesData}, {"configsData", configsData}};
}

}  // namespace Vestra
