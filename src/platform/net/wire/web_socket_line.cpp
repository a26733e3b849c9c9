/*
 * Runs WebSocket lines on the network's thread, those we open and those of visitors. Callers name
 * a line by its number, and what happens to it is posted to the main thread with that number. A
 * line of ours asks in OnOpen and feeds answer_ until the server agrees; from Begin on, bytes go
 * to frames_. Lines() owns the lines: Close and Finish erase theirs and so destroy it, after which
 * nothing may touch its members.
 */
#include "platform/net/wire/web_socket_line.h"

#include <deque>
#include <map>
#include <memory>
#include <random>

#include "platform/data/encoding.h"
#include "platform/loop/frame.h"
#include "platform/net/http_reader.h"
#include "platform/net/wire/network_thread.h"
#include "platform/net/wire/web_socket_frames.h"
#include "platform/net/wire/wire.h"
#include "platform/object/errors.h"

namespace platform::internal {

namespace {

using Kind = WebSocketFrame::Kind;

class WebSocketLine;

std::map<std::uint64_t, std::unique_ptr<WebSocketLine>>& Lines() {
  static auto& lines =
      *new std::map<std::uint64_t, std::unique_ptr<WebSocketLine>>;  // the thread outlives statics
  return lines;
}

std::uint32_t RandomBits() {
  static std::random_device source;
  return source();
}

// Sixteen bytes, as the protocol asks; in Base64 they become 24 characters.
std::string RandomKey() {
  std::string bytes;
  while (bytes.size() < 16) bytes += static_cast<char>(RandomBits());
  return ToBase64(bytes);
}

class WebSocketLine final : public Connection {
 public:
  // Ours, to a server.
  WebSocketLine(std::uint64_t number, HttpAddress address)
      : number_(number), address_(std::move(address)), frames_(false), isClient_(true) {}
  // A visitor's, to a server of ours.
  explicit WebSocketLine(std::uint64_t number) : number_(number), frames_(true), isClient_(false) {}

  void Call() {
    SetPatience(patience);
    Open(address_);
  }
  void Welcome(Connection& visitor, const HttpQuestion& question, const std::string& rest) {
    SetPatience(0);
    TakeOver(visitor);
    Write(
        "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: "
        "Upgrade\r\nSec-WebSocket-Accept: " +
        AcceptOfKey(FindHeader(question.headers, "Sec-WebSocket-Key")) + "\r\n\r\n");
    // Must come before OnBytes: until begun_ is set, the visitor's frames would go to answer_,
    // which reads HTTP answers.
    Begin();
    // The last step, because a close frame or a breach of the protocol in these bytes destroys
    // this line.
    if (!rest.empty()) OnBytes(rest);
  }

  void Send(std::string text) {
    // Before the handshake is done no frame may be sent, so texts wait here in their order until
    // Begin.
    if (!begun_) return unsent_.push_back(std::move(text));
    SendFrame({Kind::Text, std::move(text)});
  }

  // Unlike Finish, this posts no OnWebSocketEnd. A line that has not begun sends no close frame,
  // as the other side does not expect frames yet.
  void Close() {
    if (begun_) SendFrame({Kind::Close, closeInOrder});
    CloseAfterWriting();
    Lines().erase(number_);  // this ends here
  }

 protected:
  void OnOpen() override {
    if (!isClient_) return;
    key_ = RandomKey();
    const HttpQuestion question{.headers = {{"Upgrade", "websocket"},
                                            {"Connection", "Upgrade"},
                                            {"Sec-WebSocket-Key", key_},
                                            {"Sec-WebSocket-Version", "13"}}};
    Write(WriteQuestion(question, address_));
  }

  // An Error from the HTTP reader, the handshake or the frames ends the line, and its text reaches
  // the main thread through Finish.
  void OnBytes(std::string_view bytes) override {
    try {
      if (begun_) return TakeFrames(bytes);
      answer_.Take(bytes);
      if (answer_.IsDone()) TakeAnswer();
    } catch (const Error& error) {
      Finish(error.what());
    }
  }

  void OnEnd(const ConnectionEnd& end) override { Finish(end.text); }

 private:
  static constexpr int patience = 90;  // servers send a ping more often than that
  // The status code 1000, a normal closure, with the high byte first: 3 * 256 + 232.
  static inline const std::string closeInOrder = "\x03\xe8";

  void TakeAnswer() {
    const HttpAnswer answer = answer_.TakeAnswer();
    if (answer.status != 101) Raise("The server refuses a WebSocket: {} {}", answer.status, answer.message);
    // The right value can only be worked out from the key that OnOpen sent, so a server that
    // merely answers 101 is turned down.
    if (FindHeader(answer.headers, "Sec-WebSocket-Accept") != AcceptOfKey(key_)) {
      Raise("The server does not know what a WebSocket is");
    }
    Begin();
    // The server's first frames may arrive together with its answer. They would be lost if they
    // stayed in answer_.
    if (const std::string rest = answer_.TakeRest(); !rest.empty()) TakeFrames(rest);
  }

  void Begin() {
    begun_ = true;
    // Posted before any frame is read, so the news of the opening goes out ahead of the first
    // text.
    PostToMainThread([number = number_] { OnWebSocketOpen(number); });
    for (std::string& text : std::exchange(unsent_, {})) SendFrame({Kind::Text, std::move(text)});
  }

  // Pings are answered with their own content and pongs are passed over. Text and binary messages
  // both go to OnWebSocketText.
  void TakeFrames(std::string_view bytes) {
    for (WebSocketFrame& frame : frames_.Take(bytes)) {
      if (frame.kind == Kind::Ping) {
        SendFrame({Kind::Pong, std::move(frame.content)});
      } else if (frame.kind == Kind::Close) {
        // Returns just the two bytes of the status code, without the reason that may follow. An
        // empty close frame gets an empty one back.
        SendFrame({Kind::Close, frame.content.substr(0, 2)});
        CloseAfterWriting();
        // Returns at once: this line is gone, and frames that came after the close frame are
        // dropped.
        return Finish("");
      } else if (frame.kind != Kind::Pong) {
        PostToMainThread(
            [number = number_, text = std::move(frame.content)] { OnWebSocketText(number, text); });
      }
    }
  }

  void SendFrame(const WebSocketFrame& frame) {
    // A client needs a fresh mask for each frame; a server sends its frames without one.
    const std::uint32_t mask = RandomBits();
    Write(WriteFrame(frame, isClient_ ? &mask : nullptr));
  }

  void Finish(const std::string& error) {
    PostToMainThread([number = number_, error] { OnWebSocketEnd(number, error); });
    Lines().erase(number_);  // this ends here
  }

  const std::uint64_t number_;
  const HttpAddress address_;
  std::string key_;
  HttpReader answer_{HttpReader::Reads::Answer};
  WebSocketReader frames_;
  std::deque<std::string> unsent_;
  const bool isClient_;
  bool begun_ = false;
};

WebSocketLine& Add(std::uint64_t number, std::unique_ptr<WebSocketLine> line) {
  return *(Lines()[number] = std::move(line));
}

// The line is looked up when the deed runs, not when it is posted: it may have ended in between,
// and then nothing happens.
template <class F>
void WithLine(std::uint64_t number, F deed) {
  OnNetwork([number, deed = std::move(deed)] {
    if (const auto found = Lines().find(number); found != Lines().end()) deed(*found->second);
  });
}

}  // namespace

void TakeVisitor(std::uint64_t number, Connection& visitor, const HttpQuestion& question, std::string rest) {
  // Runs directly, without OnNetwork, since the caller must already be on the network's thread.
  Add(number, std::make_unique<WebSocketLine>(number)).Welcome(visitor, question, rest);
}

void OpenWebSocket(std::uint64_t number, HttpAddress address) {
  OnNetwork([number, address = std::move(address)] {
    Add(number, std::make_unique<WebSocketLine>(number, address)).Call();
  });
}

void SendOnWebSocket(std::uint64_t number, std::string text) {
  WithLine(number, [text = std::move(text)](WebSocketLine& line) { line.Send(text); });
}

void CloseWebSocket(std::uint64_t number) {
  WithLine(number, [](WebSocketLine& line) { line.Close(); });
}

}  // namespace platform::internal
