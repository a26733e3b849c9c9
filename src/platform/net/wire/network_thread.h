#pragma once

#include <utility>

// Only for the files that speak to sockets.
namespace boost::asio {
class io_context;
}

namespace platform::internal {

// The one thread on which all sockets live. It starts at its first use and ends with the program.
boost::asio::io_context& NetworkThread();

class NetworkDeed {
 public:
  virtual ~NetworkDeed() = default;
  virtual void Run() = 0;
};
void PostToNetwork(NetworkDeed* deed);  // takes it over

// Runs a deed on the network's thread. Only numbers, texts and bytes may go with it.
template <class F>
void OnNetwork(F f) {
  struct Deed final : NetworkDeed {
    explicit Deed(F f) : f(std::move(f)) {}
    void Run() override { f(); }
    F f;
  };
  PostToNetwork(new Deed(std::move(f)));
}

// Returns when all that was asked of the thread so far is done.
void FinishNetworkDeeds();

}  // namespace platform::internal
