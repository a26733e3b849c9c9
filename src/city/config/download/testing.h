#pragma once

#include <algorithm>
#include <map>

#include "city/config/download/haul_progressor.h"
#include "city/config/download/outer_site.h"
#include "core/constants/settings.h"
#include "platform/content/delivery.h"
#include "platform/data/encoding.h"
#include "platform/loop/world.h"
#include "platform/net/http_service.h"
#include "platform/net/testing.h"

namespace Ostrel {

// A server of content that can go wrong in every way.
class ContentHost final : public platform::HttpService {
 public:
  explicit ContentHost(std::string name) : address("https://" + name + ".example/") {
    platform::ServeHost(name + ".example", *this);
  }

  const std::string address;
  std::map<std::string, std::string> files;  // by their published names
  bool isSilent = false;                     // answers nothing
  int asked = 0;

  void Serve(platform::Ptr<platform::HttpExchange> exchange) override {
    ++asked;
    if (isSilent) return held_.push_back(exchange);
    const std::string& target = exchange->question.target;
    const auto file =
        std::ranges::find_if(files, [&](const auto& one) { return target.ends_with(one.first); });
    if (file == files.end()) return exchange->Answer({.status = 404, .message = "Not Found"});
    exchange->AnswerText(file->second);
  }

 private:
  std::vector<platform::Ptr<platform::HttpExchange>> held_;
};

// A session that names two servers of content.
struct ContentWorld : platform::World {
  const platform::Ptr<ContentHost> first = platform::New<ContentHost>("one"),
                                   second = platform::New<ContentHost>("two");
  HaulProgressor& progressor = platform::SceneObject::Make("Progress").Add<HaulProgressor>();

  ContentWorld() {
    OuterSite::Instance() = {};
    OuterSite::Instance().ConfigsData.RootUrls = {first->address, second->address};
  }
  ~ContentWorld() { OuterSite::Instance() = {}; }

  static std::string Published(std::string_view name) {
    return platform::HashedName(name, Vestra::Settings::Get().contentNameSalt);
  }
  // Its bytes as they are served; the session names the file with its hash.
  static std::string AddConfig(const std::string& name, std::string plain) {
    const std::string served =
        platform::Masked(std::move(plain), static_cast<unsigned char>(Vestra::Settings::Get().configMask));
    OuterSite::Instance().ConfigsData.Items.push_back(
        {name, platform::ContentHash(served), static_cast<std::uint32_t>(served.size()), {}});
    return served;
  }

  // What the task gives. Time stands still: files of the device are read in real time.
  template <class T>
  T ResultOf(platform::Task<T> task) {
    platform::FramesUntil(*this, [&] { return task.IsDone(); });
    return task.operator co_await().await_resume();
  }
};

}  // namespace Ostrel
