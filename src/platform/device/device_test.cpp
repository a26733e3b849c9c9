/*
 * Drives the services frame by frame through World and checks what their listeners hear, and in
 * which order. Each test makes its own Services, plans answers in the script where the default of
 * success is not wanted, acts, and then lets frames or seconds pass. Checks made before the next
 * frame prove that no answer arrives inside the call itself.
 */
#include "platform/data/json_object.h"
#include "platform/device/services.h"
#include "platform/files/folders.h"
#include "platform/files/safe_file.h"
#include "platform/loop/world.h"

namespace platform {

namespace {

// Writes each call of the store into one text, so that a single comparison covers both the events
// and their order. Take empties that text, and the next check sees only what came later. With
// credits off a purchase is answered as Pending, as if the game had not yet paid out the goods.
class Seller final : public Counted, public StoreListener {
 public:
  void OnStoreStarted() override { heard += "started;"; }
  void OnStoreFailed(std::string_view reason) override { heard += std::string(reason) + ";"; }
  Purchase OnBought(StoreProduct& product) override {
    heard += "bought " + product.id + ";";
    return credits ? Purchase::Finished : Purchase::Pending;
  }
  void OnPurchaseFailed(StoreProduct& product, StoreFailure reason) override {
    heard += Format("failed {} {};", product.id, static_cast<int>(reason));
  }

  std::string Take() { return std::exchange(heard, {}); }
  std::string heard;
  bool credits = true;
};

}  // namespace

TEST_CASE_FIXTURE(World, "a purchase is answered later, to the one who asked") {
  const auto services = New<Services>();
  const auto city = New<Seller>(), merge = New<Seller>();
  services->store->Start(*city, {{"gems", 4.99}}, Store::Restored::ToHim);
  services->store->Start(*merge, {{"gems", 4.99}, {"coins", 0.99}}, Store::Restored::ToOthers);
  // Products can be found only once the start has been answered, one frame later.
  CHECK_FALSE(services->store->Find("gems"));
  Frame();
  CHECK(city->Take() == "started;");
  CHECK(merge->Take() == "started;");
  const auto gems = services->store->Find("gems");
  CHECK(gems->priceText == "$4.99");

  services->store->Buy(*city, *gems);
  CHECK(city->heard.empty());
  Frame();
  CHECK(city->Take() == "bought gems;");
  CHECK(merge->heard.empty());
  // The receipt is JSON that holds further JSON as text: the receipt, its Payload, and the "json"
  // inside that. Each level has to be parsed by itself.
  const auto receipt = JsonObject::Parse(gems->receipt);
  const auto payload = JsonObject::Parse(receipt.GetText("Payload"));
  CHECK(JsonObject::Parse(payload.GetText("json")).GetText("productId") == "gems");

  // Both plans wait in one queue: the next purchase takes the failure after 2 seconds, the one
  // after it takes the answer that does not come.
  services->script->ReadPlans(
      R"({"store.buy": [{"answer": "Fail", "reason": "UserCancelled", "seconds": 2}, {"answer": "Never"}]})");
  services->store->Buy(*city, *gems);
  // 1.9 seconds fall short of the planned 2. The further 0.2 reach 2.1, which also covers the one
  // frame that an answer takes on top.
  Run(1.9f);
  CHECK(city->heard.empty());
  Run(0.2f);
  CHECK(city->Take() == "failed gems 4;");
  services->store->Buy(*city, *gems);
  // A minute without any event shows that Never is not reported as a failure either.
  Run(60);
  CHECK(city->heard.empty());
}

TEST_CASE_FIXTURE(World, "an unfinished purchase comes back at the next start") {
  const std::string file = InFolder(Folders().data, "services.json");
  // Copied out of the block, because the first services are gone when the ids are compared.
  std::string device;
  {
    const auto services = New<Services>(file);
    device = services->device->uniqueId;
    const auto seller = New<Seller>();
    // The purchase stays pending, so it must be kept in the file for the next start.
    seller->credits = false;
    services->store->Start(*seller, {{"gems", 4.99}}, Store::Restored::ToHim);
    Frame();
    services->store->Buy(*seller, *services->store->Find("gems"));
    Frame();
    // The same product is bought again while its first purchase is still pending, and this fails
    // with reason 1.
    services->store->Buy(*seller, *services->store->Find("gems"));
    Frame();
    CHECK(seller->heard == "started;bought gems;failed gems 1;");
  }
  const auto services = New<Services>(file);
  CHECK(services->device->uniqueId == device);
  const auto other = New<Seller>(), seller = New<Seller>();
  // Both sellers list the same product, but only the one that starts with ToHim may hear of the
  // restored purchase.
  services->store->Start(*other, {{"gems", 4.99}}, Store::Restored::ToOthers);
  services->store->Start(*seller, {{"gems", 4.99}}, Store::Restored::ToHim);
  Frame();
  CHECK(other->heard == "started;");
  CHECK(seller->Take() == "started;bought gems;");
  // The seller credited the purchase in the start before, so this start brings nothing back.
  services->store->Start(*seller, {{"gems", 4.99}}, Store::Restored::ToHim);
  Frame();
  CHECK(seller->heard == "started;");

  // The text breaks off in the middle of the JSON, like a write that was cut short.
  WriteFile(file, "{\"deviceId\": ");
  CHECK(New<Services>(file)->device->uniqueId == device);  // there is a copy
  // With the file and its copy both broken the old id is lost, but the services must still start
  // and have an id.
  WriteFile(CopyOf(file), "{\"deviceId\": ");
  CHECK_FALSE(New<Services>(file)->device->uniqueId.empty());
}

TEST_CASE_FIXTURE(World, "an advertisement tells its course in order") {
  const auto services = New<Services>();
  // Plays one advertisement from loading to its end and gives back what it told. The plan is for
  // "ads.show" alone, so "ads.load" goes well by default and one frame is enough for it.
  const auto watch = [&](Outcome outcome) {
    services->script->Plan("ads.show", outcome);
    const auto ad = services->ads->Create("unit");
    std::string heard;
    ad->Opening.Add(ad, [&] { heard += "opening;"; });
    ad->Earned.Add(ad, [&] { heard += "earned;"; });
    ad->Closed.Add(ad, [&] { heard += "closed;"; });
    ad->FailedToShow.Add(ad, [&](const std::string& reason) { heard += reason + ";"; });
    ad->Load();
    Frame();
    CHECK(ad->IsLoaded());
    ad->Show();
    CHECK(heard.empty());
    Frame();
    return heard;
  };
  // An empty outcome is Ok without a reason, which counts as a film watched to its end.
  CHECK(watch({}) == "opening;earned;closed;");
  CHECK(watch({ServiceAnswer::Ok, "ClosedEarly"}) == "opening;closed;");
  CHECK(watch({ServiceAnswer::Fail, "no film"}) == "no film;");
}

TEST_CASE_FIXTURE(World, "people log in, and are asked when somebody is there") {
  const auto services = New<Services>();
  // The services come in as a parameter because a coroutine keeps its parameters over each
  // co_await, so they stay alive until the task ends.
  const auto use = [](Ptr<Services> services) -> Task<std::string> {
    const auto login = co_await services->facebook->LogIn("friends");
    if (login.cancelled) co_return "cancelled";
    std::string names, next = "me/friends";
    // Follows the "next" of each page until a page names none. The "|" marks where a page ended.
    while (!next.empty()) {
      const auto answer = co_await services->facebook->Graph(next);
      const auto page = JsonObject::Parse(answer.text);
      for (const JsonValue& one : page["data"].AsArray()) names += one.AsObject().GetText("name") + ";";
      names += "|";
      next = page["paging"].AsObject().GetText("next");
    }
    co_return names;
  };
  Completion<std::string> result;
  // Hands the task's result to a Completion, which the test can look at from outside. The copy
  // made for the parameter must share its state with the test's own, or IsSet would stay false
  // there.
  const auto run = [](Task<std::string> task, Completion<std::string> result) -> Task<> {
    result.Set(co_await task);
  };
  run(use(services), result).OwnedBy(services);
  Run(0.2f);
  CHECK(result.IsSet());

  Ptr<ServiceQuestion> question;
  // From here on somebody listens, so the log-in asks a person instead of going well by itself.
  services->script->Asked.Add(services, [&](const Ptr<ServiceQuestion>& asked) { question = asked; });
  Completion<std::string> second;
  run(use(services), second).OwnedBy(services);
  Frame();
  // REQUIRE ends the test here if nobody was asked, since the next lines use the question.
  REQUIRE(question);
  CHECK(question->choices.front().text == "Ann");
  question->Choose(4);
  // No frame runs after Choose: the waiting task has to go on to its end within that call.
  CHECK(second.IsSet());
  CHECK(services->facebook->IsLoggedIn());  // as before
}

TEST_CASE_FIXTURE(World, "telemetry leaves in order, and its properties stay") {
  const auto services = New<Services>();
  Telemetry& telemetry = *services->telemetry;
  CHECK_FALSE(telemetry.SuperProperties());
  const EventValues all{{"level", 3}, {"ratio", 0.5f}, {"paid", false}, {"name", std::string("A")}};
  telemetry.SetSuperProperties(all);
  // Variants are equal only if they hold the same type, so a level that came back as another kind
  // of number would fail here.
  CHECK(telemetry.SuperProperties() == all);
  EventValues values{{"a", 1}, {"b", true}};
  // Setting "a" again moves it behind "b", and an empty value leaves nothing after the "=". Hence
  // "b=True, a=" in the journal.
  values.Set("a", std::monostate());
  telemetry.Track("login", values);
  telemetry.SendToAdjust("abcdef");
  const auto lines = services->script->TakeJournal();
  REQUIRE(lines.size() == 3);
  CHECK(lines[1] == "analytics.track login b=True, a=");
  CHECK(lines[2] == "adjust.event token=abcdef");
}

}  // namespace platform
