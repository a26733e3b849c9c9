#pragma once

#include <string>

#include "platform/draw/sprite.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "platform/object/enum.h"
#include "platform/object/implements.h"
#include "platform/stream/collections.h"

// A link to something else of the publisher's, which the city shows in a panel. Which one is told by a file
// that may change at any hour.
namespace Vestra::Tollwick {

struct TollwickConfigData {
  static void Describe(platform::Description<TollwickConfigData>);
  std::string icon;  // the address of the picture
  std::string url;
  std::string name;
};

// The links by the packages of their programs.
using TollwickConfigs = platform::OrderedMap<std::string, TollwickConfigData>;

struct ITollwickManager {
  virtual void Init() = 0;
  virtual const std::optional<TollwickConfigData>& Config() const = 0;  // none before it is known
  virtual const platform::ReactiveMap<std::string, platform::Ptr<platform::Sprite>>& CacheIcons() const = 0;
};

class BaseTollwickManager : public platform::Implements<ITollwickManager> {
 public:
  const std::optional<TollwickConfigData>& Config() const override { return config_; }
  const platform::ReactiveMap<std::string, platform::Ptr<platform::Sprite>>& CacheIcons() const override {
    return cacheIcons_;
  }

 protected:
  // Takes the link for this program, else the common one.
  void CheckConfig(const TollwickConfigs& configs);
  platform::Task<> PreloadImage(std::string url);

  std::optional<TollwickConfigData> config_;

 private:
  platform::ReactiveMap<std::string, platform::Ptr<platform::Sprite>> cacheIcons_;  // by address
};

class TollwickManager final : public BaseTollwickManager {
 public:
  void Init() override;

 private:
  void Fetch();
  platform::Task<> RequestConfig();
};

// Without a server, for tests: the link is a new one every few minutes.
class FakeTollwickManager final : public BaseTollwickManager {
 public:
  void Init() override;

 private:
  void Renew();

  platform::DateTime intervalTime_;
};

}  // namespace Vestra::Tollwick
