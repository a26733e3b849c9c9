#pragma once

#include "platform/container/roles.h"
#include "telemetry/promo/tollwick_manager.h"

namespace Vestra {

// The link that the publisher promotes just now, and which of them the player has followed.
class TollwickController final : public platform::Implements<platform::IInitialize> {
 public:
  static inline platform::Ref<TollwickController> Instance;
  TollwickController() { Instance = *this; }

  void Initialize() override;

  const std::optional<Tollwick::TollwickConfigData>& GetData() const { return _manager->Config(); }
  bool RewardAvailable() const;
  platform::Ptr<platform::Sprite> GetIcon(const std::string& url) const;  // none before it has arrived
  platform::SignalStream ObsIconChanged() const;
  bool Goto(const std::string& url);  // whether he goes there for the first time

 private:
  const platform::Ptr<Tollwick::TollwickManager> _manager = platform::New<Tollwick::TollwickManager>();
  bool _isInited = false;
};

}  // namespace Vestra
