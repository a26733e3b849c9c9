#pragma once

#include "city/config/china_stop_list.h"
#include "core/results/request_result.h"
#include "core/results/singletons.h"

namespace Ostrel {

class Loader;

// The configuration of the city: all its tables. They are built anew each time the city starts, and never
// change afterwards.
class DataBaseController final : public Vestra::Singleton<DataBaseController> {
 public:
  // Fetches and builds everything. False when anything of it failed, which is in the log then.
  platform::Ptr<Vestra::RequestResult<bool>> Init();

  platform::Ptr<Ostrel::ChinaStopList> ChinaStopList;

 private:
  platform::Task<> Load(platform::Ptr<Vestra::RequestResult<bool>> result);
  platform::Task<bool> LoadTables();
  platform::Task<bool> LoadServerArchive();
  void Build(const Loader& loader);
  void DoProcess(const Loader& loader);
};

}  // namespace Ostrel
