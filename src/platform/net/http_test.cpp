/*
 * Tests requests, the parsers of addresses and messages, services and WebSockets, mostly against
 * servers that the tests start themselves. Echo works on the main thread, behind HttpServer or
 * ServeHost, so it answers only while a test lets frames pass. Stranger has a thread and a plain
 * socket of its own: it can serve FetchNow, during which no frame passes, and it can send answers
 * that break off. Echo counts and keeps what reaches it, so a test can wait for an arrival before
 * it takes the next step.
 */
#include "platform/net/http_request.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "platform/loop/world.h"
#include "platform/net/http_reader.h"
#include "platform/net/http_service.h"
#include "platform/net/reachability.h"
#include "platform/net/testing.h"
#include "platform/net/web_socket.h"

namespace platform {

namespace {

// Answers by path, and keeps those waiting who ask for "/never".
class Echo final : public HttpService {
 public:
  void Serve(Ptr<HttpExchange> exchange) override {
    ++asked;
    const std::string& target = exchange->question.target;
    // The list holds the exchange, so it stays open without an answer and the request keeps
    // running.
    if (target == "/never") return waiting.push_back(exchange);
    if (target == "/big") return exchange->AnswerText(std::string(3 << 20, 'x'));
    // No return here: the answer at the end of Serve comes second, and the exchange drops it.
    if (target == "/twice") exchange->AnswerText("first");
    if (target == "/missing") return exchange->Answer({.status = 404, .message = "Not Found"});
    // Leaves Serve before any answer is given, so the caller gets the 500 from OnWireQuestion.
    if (target == "/fault") Raise("the service stumbles");
    exchange->AnswerText(target + "|" + exchange->question.body + "|" +
                         std::string(FindHeader(exchange->question.headers, "x-mood")));
  }
  void Welcome(Ptr<WebSocket> visitor, const std::string& target) override {
    visitor->Received.Add(this, [visitor = Ref(*visitor), target](const std::string& text) {
      if (text == "leave") return visitor->Close();
      visitor->Send(target + " " + text);
    });
    // Holds the socket after Welcome has returned.
    visitors.push_back(visitor);
  }

  int asked = 0;
  std::vector<Ptr<HttpExchange>> waiting;
  std::vector<Ptr<WebSocket>> visitors;
};

Ptr<HttpRequest> Get(const std::string& address) {
  const auto request = New<HttpRequest>(address);
  request->Send();
  return request;
}

// A server on a thread of its own, for one caller: it answers while the program stands still.
class Stranger {
 public:
  explicit Stranger(std::string answer) : listener_(socket(AF_INET, SOCK_STREAM, 0)) {
    // The port stays 0, so the system picks a free one. getsockname then tells which, and the
    // address is built from it.
    sockaddr_in here{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof here;
    REQUIRE(bind(listener_, reinterpret_cast<sockaddr*>(&here), size) == 0);
    REQUIRE(listen(listener_, 1) == 0);
    getsockname(listener_, reinterpret_cast<sockaddr*>(&here), &size);
    address = Format("http://127.0.0.1:{}/bundle", ntohs(here.sin_port));
    // The listener is already open when the thread starts, so a caller can connect before accept
    // is reached. The thread works on its own copies of the listener and the answer.
    thread_ = std::thread([listener = listener_, answer = std::move(answer)] {
      const int caller = accept(listener, nullptr, nullptr);
      char question[4096];
      // Waits for the first bytes of the question before it answers. With an empty answer the
      // caller sees the connection close without a single byte.
      if (read(caller, question, sizeof question) > 0) (void)!write(caller, answer.data(), answer.size());
      close(caller);
    });
  }
  ~Stranger() {
    // The thread ends after its one caller. Only then is the listener closed, as accept uses it
    // until that point.
    thread_.join();
    close(listener_);
  }

  std::string address;

 private:
  int listener_;
  std::thread thread_;
};

}  // namespace

TEST_CASE_FIXTURE(World, "what the program cannot go on without is fetched while it stands still") {
  std::string address;
  {
    const Stranger stranger("HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nroses");
    address = stranger.address;
    const auto answer = FetchNow(address, 10);
    REQUIRE(answer);
    CHECK(answer->body == "roses");
  }
  // The block above has closed the listener, so the same address now leads to a closed port.
  CHECK_FALSE(FetchNow(address, 10));  // nobody is there any more
  CHECK_FALSE(FetchNow("nowhere", 10));
  {
    // Takes the question and hangs up without a word, which must give none and not an empty
    // answer.
    const Stranger silent("");
    CHECK_FALSE(FetchNow(silent.address, 10));
  }
}

TEST_CASE_FIXTURE(World, "how far an answer has come is known before its end") {
  // Ten bytes are announced and five are sent before the connection closes. The request ends in an
  // error but keeps its count: 5 of 10 gives a progress of 0.5.
  const Stranger stranger("HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\nroses");
  const auto request = Get(stranger.address);
  FramesUntil(*this, [&] { return request->IsDone(); });
  CHECK(request->State() == HttpState::Error);
  CHECK(request->Received() == 5);
  CHECK(request->Progress() == 0.5f);
}

TEST_CASE("addresses") {
  struct Case {
    std::string_view text, host, port, target;
  };
  // Scheme and host ignore case, and port 80 is filled in for http. In the second case the space
  // becomes %20, the two bytes of the accented letter become %C3%A9, and the part from # on is
  // dropped. An IPv6 host loses its brackets, and a query without a path gets a slash in front.
  for (const Case& c : {Case{"http://A.example", "a.example", "80", "/"},
                        Case{"HTTPS://a:8443/b c?d=\xC3\xA9#e", "a", "8443", "/b%20c?d=%C3%A9"},
                        Case{"wss://[::1]:9/x", "::1", "9", "/x"}, Case{"http://a?b", "a", "80", "/?b"}}) {
    const auto address = HttpAddress::Parse(c.text);
    REQUIRE(address);
    CHECK(address->host == c.host);
    CHECK(address->port == c.port);
    CHECK(address->target == c.target);
  }
  // In turn: nothing, no scheme, a foreign scheme, no host, a user name, port 0, a port above
  // 65535, a space in the host, an open bracket, and a line break that would start a header of its
  // own.
  for (const char* bad : {"", "a.example/b", "ftp://a/", "http://", "http://user@a/", "http://a:0/",
                          "http://a:99999/", "http://a b/", "http://[::1", "http://a\r\nX: y/"}) {
    CHECK_MESSAGE(!HttpAddress::Parse(bad), bad);
  }
  CHECK(QueryValue("/x?a=1&b=two+words%21&c", "b") == "two words!");
  // A key without a value is there with an empty text. A key that is missing gives none, as the
  // next check shows.
  CHECK(QueryValue("/x?a=1&b=2&c", "c") == "");
  CHECK_FALSE(QueryValue("/x?a=1", "b"));
}

TEST_CASE("messages come in any pieces") {
  const std::string text =
      "HTTP/1.1 200 Fine\r\nTransfer-Encoding: chunked\r\nX-A: "
      "b\r\n\r\n4\r\nabcd\r\n3\r\nefg\r\n0\r\n\r\nrest";
  // Each piece length from one byte to the whole text is tried, so the cuts fall inside the status
  // line, the headers, the chunk sizes and the line ends. The result must be the same: 4 bytes and
  // 3 bytes join to "abcdefg".
  for (std::size_t piece = 1; piece <= text.size(); ++piece) {
    HttpReader reader(HttpReader::Reads::Answer);
    for (std::size_t at = 0; at < text.size(); at += piece)
      reader.Take(std::string_view(text).substr(at, piece));
    REQUIRE(reader.IsDone());
    const HttpAnswer answer = reader.TakeAnswer();
    CHECK(answer.body == "abcdefg");
    CHECK(answer.message == "Fine");
    CHECK(FindHeader(answer.headers, "x-a") == "b");
    // What follows the last chunk is not part of this answer, and the reader hands it out
    // separately.
    CHECK(reader.TakeRest() == "rest");
  }
  HttpReader empty(HttpReader::Reads::Answer);
  for (const char* piece : {"HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n", "0\r\n", "\r", "\n"}) {
    // Checked before each piece: neither the chunk of size 0 nor the "\r" after it ends the
    // message, only the final "\n".
    CHECK_FALSE(empty.IsDone());
    empty.Take(piece);
  }
  CHECK(empty.IsDone());

  // With neither a length nor chunks, the body runs until the connection ends, so only TakeEnd can
  // complete it.
  HttpReader untilTheEnd(HttpReader::Reads::Answer);
  untilTheEnd.Take("HTTP/1.1 200 OK\r\n\r\nabc");
  CHECK_FALSE(untilTheEnd.IsDone());
  untilTheEnd.TakeEnd();
  CHECK(untilTheEnd.TakeAnswer().body == "abc");

  HttpReader cut(HttpReader::Reads::Answer);
  cut.Take("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nabc");
  // Three of nine announced bytes have come, so the end of the connection is an error here.
  CHECK_THROWS(cut.TakeEnd());
  CHECK_THROWS(HttpReader(HttpReader::Reads::Answer).Take("nonsense\r\n\r\n"));
  // The reader is given 8 and the header announces 9, so Take throws although no byte of the body
  // has come.
  CHECK_THROWS(HttpReader(HttpReader::Reads::Answer, 8).Take("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\n"));
  // Written out, the line break in the value would add a second header to the message.
  CHECK_THROWS(WriteAnswer({.headers = {{"X", "a\r\nSet-Cookie: b"}}}, false));
}

TEST_CASE_FIXTURE(World, "requests over a socket") {
  const auto service = New<Echo>();
  const auto server = New<HttpServer>(service);
  const auto post = New<HttpRequest>(server->Address() + "post?a=1", HttpMethod::Post);
  post->headers = {{"X-Mood", "good"}};
  post->body = "hello";
  post->Send();
  // The state changes within Send itself, before any frame has passed.
  CHECK(post->State() == HttpState::Processing);
  const auto missing = Get(server->Address() + "missing"), big = Get(server->Address() + "big"),
             fault = Get(server->Address() + "fault");
  FramesUntil(*this, [&] { return post->IsDone() && missing->IsDone() && big->IsDone() && fault->IsDone(); });
  CHECK(post->Answer().body == "/post?a=1|hello|good");
  CHECK(post->HasSucceeded());
  CHECK(missing->IsRefused());
  // The shift binds tighter than the comparison, so the size must be 3 * 1048576 = 3145728 bytes.
  CHECK(big->Answer().body.size() == 3 << 20);
  CHECK(big->Progress() == 1);
  CHECK(fault->Answer().status == 500);
  // Of the four requests only "/fault" leaves an error behind; a 404 is an ordinary answer.
  CHECK(TakeErrors().size() == 1);
}

TEST_CASE_FIXTURE(World, "a request ends on every way") {
  const auto service = New<Echo>();
  auto server = New<HttpServer>(service);
  const std::string address = server->Address();

  const auto aborted = Get(address + "never"), slow = New<HttpRequest>(address + "never");
  slow->limit = 7;
  slow->Send();
  // Both questions must have reached the service, so that Abort and the limit meet exchanges that
  // are under way.
  FramesUntil(*this, [&] { return service->waiting.size() == 2; });
  aborted->Abort();
  CHECK_FALSE(aborted->IsDone());
  Frame();
  CHECK(aborted->State() == HttpState::Aborted);
  CHECK_FALSE(aborted->ErrorText().empty());
  // Just past the limit of 7 seconds set above.
  Run(7.1f);
  CHECK(slow->State() == HttpState::TimedOut);

  const auto cut = Get(address + "never");
  // The two earlier exchanges are still in the list, so the new one is the third.
  FramesUntil(*this, [&] { return service->waiting.size() == 3; });
  // Lets go of the server while the question is open. The request must then end in an error, and
  // its port refuses the next caller.
  server = nullptr;
  FramesUntil(*this, [&] { return cut->IsDone(); });
  CHECK(cut->State() == HttpState::Error);
  const auto refused = Get(address);
  const auto senseless = Get("http://"), unsent = New<HttpRequest>(address);
  unsent->headers = {{"X-Mood", "good\r\nX-Other: bad"}};
  unsent->Send();
  FramesUntil(*this, [&] { return refused->IsDone() && senseless->IsDone() && unsent->IsDone(); });
  CHECK(refused->SocketError() == "ConnectionRefused");
  CHECK(senseless->State() == HttpState::Error);
  CHECK(unsent->State() == HttpState::Error);
}

TEST_CASE_FIXTURE(World, "a service inside the program answers without a socket") {
  const auto service = New<Echo>();
  ServeHost("city.local", *service);
  const auto request = Get("https://city.local/a"), twice = Get("https://city.local/twice");
  // Send only sets things going: the service is asked in the next frame, and the answer arrives in
  // the one after.
  CHECK(service->asked == 0);
  Frame();
  CHECK(service->asked == 2);
  CHECK_FALSE(request->IsDone());
  Frame();
  CHECK(request->Answer().body == "/a||");
  CHECK(twice->Answer().body == "first");

  SetNetworkReachable(false);
  const auto offline = Get("https://city.local/a");
  Frame();
  SetNetworkReachable(true);
  CHECK(offline->SocketError() == "NetworkUnreachable");
  // Without a network even a host inside the program is not asked, so the count stays at 2.
  CHECK(service->asked == 2);

  const auto late = Get("https://city.local/a");
  // The service ends between Send and the frame that would have asked it. The host is then
  // unknown, which looks like a refused connection.
  End(*service);
  Frame();
  CHECK(late->SocketError() == "ConnectionRefused");
}

TEST_CASE_FIXTURE(World, "files are asked for like addresses") {
  // The first is a path relative to the working directory, so the test must run where that file
  // lies.
  const auto file = Get("CMakePresets.json"), missing = Get("file:///no/such/file");
  FramesUntil(*this, [&] { return file->IsDone() && missing->IsDone(); });
  CHECK(file->Answer().body.starts_with("{"));
  // A missing file is an answer with status 404, not a request in error.
  CHECK(missing->Answer().status == 404);
}

TEST_CASE_FIXTURE(World, "a WebSocket carries texts both ways") {
  const auto service = New<Echo>();
  const auto server = New<HttpServer>(service);
  ServeHost("city.local", *service);
  for (const std::string& address :
       {"ws" + server->Address().substr(4) + "room", std::string("wss://city.local/room")}) {
    const auto socket = New<WebSocket>(address);
    std::string heard, ended = "not yet";
    socket->Received.Add(service, [&](const std::string& text) { heard += text + ";"; });
    socket->Ended.Add(service, [&](const std::string& error) { ended = error; });
    // More than 65535 bytes, so over the socket the frame needs the longest form of the WebSocket
    // length field.
    const std::string large(70'000, 'z');
    socket->Send("a");  // waits until it is open
    socket->Send(large);
    // The first echo, "/room a;", has 8 characters, so this holds only once the large text is back
    // too.
    FramesUntil(*this, [&] { return heard.size() > large.size(); });
    CHECK(heard == "/room a;/room " + large + ";");
    socket->Send("leave");
    FramesUntil(*this, [&] { return ended != "not yet"; });
    // A regular close is told with an empty error.
    CHECK(ended == "");
  }
}

}  // namespace platform
