#pragma once

#include <map>

#include "platform/loop/world.h"
#include "platform/net/http_service.h"

namespace platform {

// Serves the files that it is given, by their paths.
struct FileServer : HttpService {
  void Serve(Ptr<HttpExchange> exchange) override {
    const auto file = files.find(exchange->question.target);
    exchange->Answer(file == files.end() ? HttpAnswer{.status = 404} : HttpAnswer{.body = file->second});
  }
  std::map<std::string, std::string> files;
};

// Sockets take real time: runs frames until the condition holds, for ten seconds at most.
template <class F>
void FramesUntil(World& world, F condition) {
  const double end = RealTime() + 10;
  while (!condition() && RealTime() < end) world.Frame(0);
  REQUIRE(condition());
}

}  // namespace platform
