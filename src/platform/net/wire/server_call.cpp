/*
 * Serves HTTP to those who connect to this machine: reads a question, passes it to the main thread
 * under a number and writes the answer that comes back for that number. Callers owns the
 * connections, and Waiting finds the one that a question came from. A ServerCall goes round from
 * Listen through OnBytes and Ask to Answer, and back to Listen while the connection is kept. Leave
 * deletes it, so whatever may lead there has to be the last thing a method does.
 */
#include <map>
#include <memory>

#include "platform/loop/frame.h"
#include "platform/net/http_reader.h"
#include "platform/net/wire/network_thread.h"
#include "platform/net/wire/web_socket_line.h"
#include "platform/net/wire/wire.h"
#include "platform/object/errors.h"

namespace platform::internal {

namespace {

class ServerCall;

// Both live on the network's thread, which outlives static objects.
std::map<ServerCall*, std::unique_ptr<ServerCall>>& Callers() {
  static auto& callers = *new std::map<ServerCall*, std::unique_ptr<ServerCall>>;
  return callers;
}
// Those who wait for the answer to a question, by its number.
std::map<std::uint64_t, ServerCall*>& Waiting() {
  static auto& waiting = *new std::map<std::uint64_t, ServerCall*>;
  return waiting;
}

// Somebody who is connected to a server of ours. He may ask several questions, one after the other.
class ServerCall final : public Connection {
 public:
  explicit ServerCall(std::uint64_t server) : server(server) { Listen({}); }
  // An answer that comes after the caller has gone then finds nobody and is dropped. A question_
  // of 0 matches no entry, since numbers start at 1.
  ~ServerCall() override { Waiting().erase(question_); }

  void Answer(const HttpAnswer& answer) {
    // Before Listen, because the rest may already hold the next question, and its Ask sets the
    // patience to 0 again.
    SetPatience(idleSeconds);
    Write(WriteAnswer(answer, keepsAlive_));
    if (keepsAlive_) return Listen(reader_->TakeRest());
    CloseAfterWriting();
    Leave();
  }

  const std::uint64_t server;

 protected:
  void OnOpen() override {}

  void OnBytes(std::string_view bytes) override {
    try {
      reader_->Take(bytes);
      // While a question is open, further bytes only gather in the reader; Answer hands them to
      // the next one. So answers leave in the order of the questions.
      if (reader_->IsDone() && question_ == 0) Ask();
    } catch (const Error&) {
      Leave();  // he speaks no HTTP
    }
  }

  void OnEnd(const ConnectionEnd&) override { Leave(); }

 private:
  static constexpr int idleSeconds = 60;
  static constexpr std::uint64_t mostBytes = 64 << 20;

  void Listen(std::string rest) {
    question_ = 0;
    reader_ = std::make_unique<HttpReader>(HttpReader::Reads::Question, mostBytes);
    if (!rest.empty()) OnBytes(rest);
  }

  void Ask() {
    const std::uint64_t number = NextWireNumber();
    if (reader_->AsksForWebSocket()) {
      const HttpQuestion question = reader_->TakeQuestion();
      // Posted before TakeVisitor, so that the main thread is told of the visitor ahead of any
      // text that was already in the rest.
      PostToMainThread(
          [server = server, number, question] { OnWireVisitor(server, number, question.target); });
      TakeVisitor(number, *this, question, reader_->TakeRest());
      return Leave();
    }
    question_ = number;
    Waiting()[number] = this;
    keepsAlive_ = reader_->KeepsAlive();
    SetPatience(0);  // the answer may take its time
    PostToMainThread([server = server, number, question = reader_->TakeQuestion()] {
      OnWireQuestion(server, number, question);
    });
  }

  void Leave() { Callers().erase(this); }  // this ends here

  std::unique_ptr<HttpReader> reader_;
  std::uint64_t question_ = 0;
  bool keepsAlive_ = false;
};

class Door final : public Listener {
 public:
  explicit Door(std::uint64_t server) : server_(server) {}
  void OnSocket(int socket) override {
    auto caller = std::make_unique<ServerCall>(server_);
    ServerCall& taken = *caller;
    // Owned by the map before Take, which may end the connection at once; Leave would otherwise
    // find nothing to erase.
    Callers()[&taken] = std::move(caller);
    taken.Take(socket);
  }

 private:
  std::uint64_t server_;
};

}  // namespace

std::uint16_t StartServing(std::uint64_t server, std::uint16_t port) {
  return StartListening(server, port, new Door(server));
}

void StopServing(std::uint64_t server) {
  // The door closes first, so that nobody new comes in after the callers of this server have been
  // removed.
  StopListening(server);
  OnNetwork(
      [server] { std::erase_if(Callers(), [server](const auto& c) { return c.first->server == server; }); });
}

void AnswerOverWire(std::uint64_t question, HttpAnswer answer) {
  OnNetwork([question, answer = std::move(answer)] {
    const auto found = Waiting().find(question);
    if (found == Waiting().end()) return;
    ServerCall& caller = *found->second;
    // Before Answer, which may delete the caller or enter its next question: the destructor erases
    // the same number, and found would no longer be valid.
    Waiting().erase(found);
    caller.Answer(answer);
  });
}

}  // namespace platform::internal
