/*
 * Moves bytes over sockets, plain or through TLS, and accepts connections on the loopback address.
 * A Connection is only the handle; the work is done by its Line, which the set Lines owns and
 * which each pending operation also keeps alive, so a Connection can go at any moment. An error or
 * a time limit passes through Tell, which cuts the two apart before the owner hears OnEnd. Apart
 * from the start of listening, everything here has to run on the network's thread, as nothing is
 * locked.
 */
#include "platform/net/wire/connection.h"

#include <boost/asio/connect.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/write.hpp>
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <vector>

#include "platform/net/wire/network_thread.h"
#include "platform/object/errors.h"

namespace platform::internal {

namespace {

namespace asio = boost::asio;
using asio::ip::tcp;
using boost::system::error_code;

constexpr std::chrono::seconds connectLimit{20};
constexpr std::chrono::seconds partingLimit{5};

// Gives errors a fixed name whatever the system's message says: a refused connection is
// "ConnectionRefused", and what is not in the table is "SocketError".
std::string NameOf(const error_code& error) {
  static const std::map<error_code, std::string> names{
      {asio::error::connection_refused, "ConnectionRefused"},
      {asio::error::connection_reset, "ConnectionReset"},
      {asio::error::connection_aborted, "ConnectionAborted"},
      {asio::error::host_not_found, "HostNotFound"},
      {asio::error::host_not_found_try_again, "TryAgain"},
      {asio::error::network_unreachable, "NetworkUnreachable"},
      {asio::error::host_unreachable, "HostUnreachable"},
      {asio::error::network_down, "NetworkDown"},
      {asio::error::timed_out, "TimedOut"}};
  const auto found = names.find(error);
  return found == names.end() ? "SocketError" : found->second;
}

// The authorities that this machine trusts. The server's name is checked as well, for each connection.
asio::ssl::context& Certificates() {
  static asio::ssl::context context = [] {
    asio::ssl::context made(asio::ssl::context::tls_client);
    made.set_default_verify_paths();
    made.set_verify_mode(asio::ssl::verify_peer);
    SSL_CTX_set_min_proto_version(made.native_handle(), TLS1_2_VERSION);
    return made;
  }();
  return context;
}

}  // namespace

// What outlasts its Connection until the last operation of the socket has returned.
class Connection::Line : public std::enable_shared_from_this<Line> {
 public:
  explicit Line(Connection& owner) : owner_(&owner) {}

  // The plain pointer stays good because Lines holds the line until Leave. Whoever makes a line
  // leave or part must also clear the owner's line_, as HangUp, CloseAfterWriting and Tell do.
  static Line* Start(Connection& owner) {
    const auto line = std::make_shared<Line>(owner);
    Lines().insert(line);
    return line.get();
  }

  void Open(const HttpAddress& address) {
    if (address.scheme == "https" || address.scheme == "wss") secure_.emplace(socket_, Certificates());
    host_ = address.host;
    Limit(connectLimit);
    resolver_.async_resolve(address.host, address.port,
                            [me = shared_from_this()](const error_code& error, auto places) {
                              if (me->Goes(error)) me->Connect(places);
                            });
  }

  // Unlike Open this finishes at once: OnOpen or OnEnd is called before Take returns, so the owner
  // may be deleted by then.
  void Take(int socket) {
    error_code error;
    socket_.assign(tcp::v4(), socket, error);
    if (Goes(error)) Opened();
  }

  void Write(std::string bytes) {
    unsent_.push_back(std::move(bytes));
    // A size of 1 means that nothing was being written. With more in the queue a write is under
    // way, and its end starts the next; two writes at once would mix their bytes.
    if (open_ && unsent_.size() == 1) WriteNext();
  }

  void Serve(Connection& owner) {
    owner_ = &owner;
    Wait();
  }

  // Writes what is left and waits for the other side to have read it.
  void Part() {
    // Without an owner Wait no longer touches the timer, so the parting limit stands however much
    // the other side still sends.
    owner_ = nullptr;
    parting_ = true;
    Limit(partingLimit);
    if (unsent_.empty()) Close();
  }

  // May run twice: closing the socket makes its pending operations return with an error, which
  // leads here again through Tell, and then there is nothing left to undo. The erase comes last
  // because it can drop the last reference to the line.
  void Leave() {
    owner_ = nullptr;
    parting_ = false;
    error_code ignored;
    resolver_.cancel();
    limit_.cancel();
    socket_.close(ignored);
    Lines().erase(shared_from_this());
  }

  // Starts the patience afresh, after each read and each finished write. Before the line is open
  // it does nothing, so that the limit for connecting stays in force.
  void Wait() {
    if (!open_ || !owner_) return;
    if (owner_->patience_ > 0) {
      Limit(std::chrono::seconds(owner_->patience_));
    } else {
      limit_.cancel();
    }
  }

 private:
  // All that have not left yet. They live on the network's thread, which outlives static objects.
  static std::set<std::shared_ptr<Line>>& Lines() {
    static auto& lines = *new std::set<std::shared_ptr<Line>>;
    return lines;
  }

  void Connect(const tcp::resolver::results_type& places) {
    asio::async_connect(socket_, places, [me = shared_from_this()](const error_code& error, const auto&) {
      if (!me->Goes(error)) return;
      if (me->secure_) {
        me->ShakeHands();
      } else {
        me->Opened();
      }
    });
  }

  // Both settings must come before the handshake: the host's name leaves in its first message, so
  // that the server can choose the fitting certificate, and the callback compares the certificate
  // with that name.
  void ShakeHands() {
    SSL_set_tlsext_host_name(secure_->native_handle(), host_.c_str());
    secure_->set_verify_callback(asio::ssl::host_name_verification(host_));
    secure_->async_handshake(asio::ssl::stream_base::client,
                             [me = shared_from_this()](const error_code& error) {
                               if (me->Goes(error)) me->Opened();
                             });
  }

  void Opened() {
    error_code ignored;
    socket_.set_option(tcp::no_delay(true), ignored);
    // Set before Wait, which would otherwise leave the limit for connecting running. OnOpen comes
    // last, since the owner may delete itself in it; what it writes queues behind what was waiting
    // already.
    open_ = true;
    Wait();
    Read();
    if (!unsent_.empty()) WriteNext();
    if (owner_) owner_->OnOpen();
  }

  void Read() {
    const auto heard = [me = shared_from_this()](const error_code& error, std::size_t count) {
      me->Wait();
      // The view points into bytes_, at most 65536 bytes, and holds only during the call, as the
      // next Read overwrites them. Bytes that come together with an error are told before the end
      // is.
      if (me->owner_ && count > 0) me->owner_->OnBytes({me->bytes_.data(), count});
      // Looks at owner_ anew: in OnBytes the owner may have hung up, which ends the reading, or
      // handed the line to another Connection, which gets the next bytes.
      if (me->Goes(error)) me->Read();
    };
    if (secure_) {
      secure_->async_read_some(asio::buffer(bytes_), heard);
    } else {
      socket_.async_read_some(asio::buffer(bytes_), heard);
    }
  }

  void WriteNext() {
    const auto written = [me = shared_from_this()](const error_code& error, std::size_t) {
      if (!me->Goes(error)) return;
      me->Wait();
      // Only now may the text go, because the write used its memory until here. Adding to the back
      // of a deque leaves the front where it is.
      me->unsent_.pop_front();
      if (!me->unsent_.empty()) {
        me->WriteNext();
      } else if (me->parting_) {
        me->Close();
      }
    };
    if (secure_) {
      asio::async_write(*secure_, asio::buffer(unsent_.front()), written);
    } else {
      asio::async_write(socket_, asio::buffer(unsent_.front()), written);
    }
  }

  // Ends only our sending. The pending read goes on until the other side closes too, and that end,
  // or the parting limit, makes the line leave.
  void Close() {
    error_code ignored;
    socket_.shutdown(tcp::socket::shutdown_send, ignored);
  }

  // One timer serves connecting, patience and parting. Setting it anew cancels the earlier wait,
  // which returns with an error and is ignored, so the latest limit is the one that counts.
  void Limit(std::chrono::seconds time) {
    limit_.expires_after(time);
    limit_.async_wait([me = shared_from_this()](const error_code& error) {
      if (error) return;
      if (me->open_) {
        me->Tell({ConnectionEnd::Why::Silent, "the other side fell silent", "TimedOut"});
      } else {
        me->Tell({ConnectionEnd::Why::CannotConnect, "no connection in time", "TimedOut"});
      }
    });
  }

  // False after an error, which has been told, and when nobody listens any more.
  bool Goes(const error_code& error) {
    if (!error) return owner_ || parting_;
    const bool inOrder = error == asio::error::eof || error == asio::ssl::error::stream_truncated;
    // Before the line is open even an orderly end counts as CannotConnect, the case in which an
    // HttpCall may try again.
    if (open_ && inOrder) {
      Tell({ConnectionEnd::Why::Closed, "the other side closed the connection", "ConnectionReset"});
    } else {
      Tell({open_ ? ConnectionEnd::Why::Broken : ConnectionEnd::Why::CannotConnect, error.message(),
            NameOf(error)});
    }
    return false;
  }

  // The owner is noted first because Leave clears it, and its line_ is cleared before OnEnd, so
  // that it can open a new connection or delete itself right there. The local pointer keeps the
  // line alive after Leave has taken it out of the set.
  void Tell(const ConnectionEnd& end) {
    const auto me = shared_from_this();
    Connection* owner = owner_;
    Leave();
    if (!owner) return;
    owner->line_ = nullptr;
    owner->OnEnd(end);
  }

  Connection* owner_;
  tcp::resolver resolver_{NetworkThread()};
  tcp::socket socket_{NetworkThread()};
  std::optional<asio::ssl::stream<tcp::socket&>> secure_;
  asio::steady_timer limit_{NetworkThread()};
  std::string host_;
  std::vector<char> bytes_ = std::vector<char>(64 << 10);
  std::deque<std::string> unsent_;
  bool open_ = false;
  bool parting_ = false;
};

void Connection::Open(const HttpAddress& address) {
  HangUp();
  line_ = Line::Start(*this);
  line_->Open(address);
}

void Connection::Take(int socket) {
  HangUp();
  // Stored before the line starts, because OnOpen may already write through line_.
  line_ = Line::Start(*this);
  line_->Take(socket);
}

// Without a line the bytes are dropped. On a line that is not open yet they wait.
void Connection::Write(std::string bytes) {
  if (line_) line_->Write(std::move(bytes));
}

// The other one is left without a line, so its end no longer closes the socket. The line takes on
// this one's patience, and OnOpen is not called again.
void Connection::TakeOver(Connection& other) {
  HangUp();
  line_ = std::exchange(other.line_, nullptr);
  if (line_) line_->Serve(*this);
}

void Connection::CloseAfterWriting() {
  if (Line* line = std::exchange(line_, nullptr)) line->Part();
}

void Connection::HangUp() {
  if (Line* line = std::exchange(line_, nullptr)) line->Leave();
}

// Kept here as well as applied, so it also holds for a line that opens later.
void Connection::SetPatience(int seconds) {
  patience_ = seconds;
  if (line_) line_->Wait();
}

namespace {

struct Door {
  Door(std::uint16_t port, Listener* listener)
      : acceptor(NetworkThread(), tcp::endpoint(asio::ip::address_v4::loopback(), port), true),
        listener(listener) {}
  tcp::acceptor acceptor;
  std::unique_ptr<Listener> listener;
};

// On the network's thread, which outlives static objects.
std::map<std::uint64_t, std::shared_ptr<Door>>& Doors() {
  static auto& doors = *new std::map<std::uint64_t, std::shared_ptr<Door>>;
  return doors;
}

// Each accept asks for the next one, and the captured door keeps the acceptor alive meanwhile.
// Closing the acceptor ends the chain; another error costs just that visitor.
void AcceptNext(const std::shared_ptr<Door>& door) {
  door->acceptor.async_accept([door](const error_code& error, tcp::socket socket) {
    if (error == asio::error::operation_aborted || !door->acceptor.is_open()) return;
    // The socket gives up its handle here, otherwise it would close the connection when this
    // handler ends.
    if (!error) door->listener->OnSocket(socket.release());
    AcceptNext(door);
  });
}

}  // namespace

std::uint16_t StartListening(std::uint64_t number, std::uint16_t port, Listener* listener) {
  std::shared_ptr<Door> door;
  try {
    // Made on the caller's thread, so that a port that is taken raises there and the number is
    // known at once: for port 0 the system picks one, and local_endpoint tells which. From
    // OnNetwork on, only the network's thread touches the door.
    door = std::make_shared<Door>(port, listener);
  } catch (const boost::system::system_error& error) {
    Raise("Nobody can listen at port {}: {}", port, error.code().message());
  }
  const std::uint16_t taken = door->acceptor.local_endpoint().port();
  OnNetwork([number, door] {
    Doors()[number] = door;
    AcceptNext(door);
  });
  return taken;
}

void StopListening(std::uint64_t number) {
  OnNetwork([number] {
    const auto found = Doors().find(number);
    if (found == Doors().end()) return;
    // Ends the waiting for visitors; connections that were accepted before go on.
    found->second->acceptor.close();
    Doors().erase(found);
  });
}

}  // namespace platform::internal
