/*
 * Checks the messenger against a push service played inside the test. PushService answers the
 * lookup and the socket handshake, while the Pushed fixture points the messenger at it and gathers
 * what the listeners hear in one string. The tests push messages or close the socket, let time
 * run, and compare that string and the number of visits.
 */
#include "city/net/vorsk_messenger.h"

#include "city/net/testing.h"
#include "city/social/social_controller.h"
#include "platform/net/web_socket.h"

namespace Ostrel {

using namespace platform;

namespace {

using Type = VorskMessenger::MessageType;

// Tells where it is, greets, accepts everybody and pushes what the test wants.
struct PushService final : HttpService {
  void Serve(Ptr<HttpExchange> exchange) override {
    exchange->AnswerText(R"({"url":"http://push.localhost"})");
  }
  void Welcome(Ptr<WebSocket> visitor, const std::string&) override {
    if (closed) return visitor->Close();
    ++visits;
    visitor->Received.Add(this, [this](const std::string& text) {
      if (text == "40") this->visitor->Send(R"(40{"sid":"b"})");
      // The digits after 42 number a request for an answer. In 420["authenticate"] the bracket is
      // at 3, so "0" is cut out and 430 goes back; an event without a number has it at 2 and gets
      // no answer.
      if (const auto at = text.find('['); text.starts_with("42") && at > 2)
        this->visitor->Send("43" + text.substr(2, at - 2) + R"([{"success":true}])");
    });
    this->visitor = visitor;
    visitor->Send(R"(0{"sid":"a","pingInterval":25000})");
  }
  void Push(std::string_view message) {
    // Wrapped twice, since the messenger expects the object as a JSON string and parses it itself.
    const std::string pushed = JsonValue(Format(R"({{"message":{}}})", message)).ToJson();
    visitor->Send(Format(R"(42["acceptEvent",1,{}])", pushed));
  }
  Ptr<WebSocket> visitor;
  int visits = 0;
  bool closed = false;
};

struct Pushed : PlayedCity {
  Pushed() {
    ServeHost("push.localhost", *service);
    Begin();
    for (const Type type : {Type::wake_up, Type::assist_key}) {
      network->VorskMessenger->Subscribe(type, network, [this, type] { heard += ToText(type) + ";"; });
    }
    network->VorskMessenger->OnUpdateData.Add(network, [this] { heard += "reload;"; });
    network->VorskMessenger->Init(
        JsonObject::Parse(R"({"dispatcher":{"token":"t","platform":"p","host":"push.localhost"}})"));
    Run(0.3f);
  }
  void LogIn() {
    // Has to come before the logins, because the messenger starts to listen for them only when the
    // game is loaded.
    main->OnGameLoaded();
    profile->SocialController->LogIn(Socials::Apple, true, false);
    profile->SocialController->LogIn(Socials::Default, true, false);
    Run(0.2f);
  }
  std::string heard;
  const Ptr<PushService> service = New<PushService>();
};

}  // namespace

TEST_CASE_FIXTURE(Pushed, "pushed messages wait until the player is logged in") {
  service->Push(R"({"type":"wake_up"})");
  // Carries both fields, and is heard as assist_key.
  service->Push(R"({"type":"wake_up","assist_key":"k"})");
  service->Push(R"({"type":"unheard"})");
  Run(0.2f);
  CHECK(heard.empty());
  LogIn();
  CHECK(std::exchange(heard, "") == "wake_up;assist_key;");
  service->Push(R"({"type":"wake_up"})");
  Run(0.2f);
  CHECK(heard == "wake_up;");
}

TEST_CASE_FIXTURE(Pushed, "a connection that breaks comes back, and the lists are read anew") {
  // The first break reloads at once and starts the minute; the other two only mark that a reload
  // is due, so one more follows when it ends.
  for (int i = 0; i < 3; ++i) {
    service->visitor->Close();
    Run(1);
  }
  CHECK(service->visits == 4);
  CHECK(heard == "reload;");
  Run(60);
  CHECK(heard == "reload;reload;");

  service->closed = true;
  service->visitor->Close();
  Run(30);
  service->closed = false;
  CHECK(service->visits == 4);
  // The refused attempt started a fresh minute. After 30 seconds nothing has been retried; 30 + 32
  // = 62 is past the 60.
  Run(32);
  CHECK(service->visits == 5);
}

}  // namespace Ostrel
