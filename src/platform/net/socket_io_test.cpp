/*
 * Plays a push server inside the program against a SocketIo client and notes what each side hears.
 * ServeHost puts the service behind a host name, so the texts pass from WebSocket to WebSocket,
 * and they move only while Run passes frames. The talk goes in steps: the server's "0{...}" draws
 * "40" from the client, the server's "40{...}" lets the waiting event out, and that event draws
 * the answer and the push.
 */
#include "platform/net/socket_io.h"

#include "platform/loop/world.h"
#include "platform/net/http_service.h"

namespace platform {

namespace {

// A push service: greets, answers "authenticate", and pushes one message.
class PushService final : public HttpService {
 public:
  void Serve(Ptr<HttpExchange> exchange) override { exchange->Answer({.status = 404}); }
  void Welcome(Ptr<WebSocket> visitor, const std::string& target) override {
    asked = target;
    visitor->Received.Add(this, &PushService::Take);
    visitor->Send(R"(0{"sid":"a","pingInterval":25000})");
    this->visitor = visitor;
  }
  void Take(const std::string& text) {
    heard.push_back(text);
    if (text == "40") visitor->Send(R"(40{"sid":"b"})");
    // In "421[" the 4 is a message, the 2 an event and the 1 the number it wants its answer under.
    // The answer below is "431[": a 3 in place of the 2, with the same number.
    if (!text.starts_with("421[")) return;
    visitor->Send(R"(431[{"success":true}])");
    visitor->Send(R"(42["acceptEvent",7,"{\"message\":{}}"])");
    // What is no packet must leave no trace: the expected story holds neither an event nor an
    // error for it.
    visitor->Send("42 nonsense");
    visitor->Send("2");
  }

  std::string asked;
  std::vector<std::string> heard;
  Ptr<WebSocket> visitor;
};

}  // namespace

TEST_CASE_FIXTURE(World, "events go both ways by name") {
  const auto service = New<PushService>();
  ServeHost("push.local", *service);
  const auto socket = New<SocketIo>("http://push.local/socket.io/");
  std::string story;
  socket->Received.Add(service, [&](const std::string& event, const JsonArray& arguments) {
    story += event + arguments.ToJson() + ";";
  });
  socket->Failed.Add(service, [&](const std::string& error) { story += error + ";"; });
  // Asked for before any frame has run, so this also checks that an event waits until the
  // connection stands.
  socket->Emit("authenticate", JsonObject{{"userId", "1"}}, service.Get(),
               [&](const JsonArray& answer) { story += answer.ToJson() + ";"; });
  Run(0.3f);
  CHECK(service->asked == "/socket.io/?EIO=4&transport=websocket");
  CHECK(service->heard == std::vector<std::string>{"40", R"(421["authenticate",{"userId":"1"}])", "3"});
  CHECK(story == R"([{"success":true}];acceptEvent[7,"{\"message\":{}}"];)");

  story.clear();
  service->visitor->Close();
  Run(0.1f);
  CHECK(story == "the server closed the connection;");
}

}  // namespace platform
