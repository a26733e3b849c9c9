#include "platform/net/wire/network_thread.h"

#include <openssl/ssl.h>

#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <memory>
#include <semaphore>
#include <thread>

#include "platform/object/errors.h"

namespace platform::internal {

namespace {

class Runner {
 public:
  Runner() {
    OPENSSL_init_ssl(0, nullptr);  // so that it cleans up after this thread has ended, not before
    thread_ = std::thread([this] { Run(); });
  }
  ~Runner() {
    context.stop();
    thread_.join();
  }

  // Never destroyed: that would wait for a name server that does not answer, with the window closed already.
  boost::asio::io_context& context = *new boost::asio::io_context(1);

 private:
  void Run() {
    while (!context.stopped()) Fence([this] { context.run(); });
  }

  boost::asio::executor_work_guard<boost::asio::io_context::executor_type> work_{context.get_executor()};
  std::thread thread_;
};

}  // namespace

boost::asio::io_context& NetworkThread() {
  static Runner runner;
  return runner.context;
}

void PostToNetwork(NetworkDeed* deed) {
  boost::asio::post(NetworkThread(), [deed = std::unique_ptr<NetworkDeed>(deed)] { deed->Run(); });
}

void FinishNetworkDeeds() {
  std::binary_semaphore done(0);
  OnNetwork([&done] { done.release(); });
  done.acquire();
}

}  // namespace platform::internal
