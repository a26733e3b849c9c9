/*
 * Loads the configuration when the city starts. Init empties the old tables and starts Load, which
 * waits for the tables and the stop list and reports a single bool. LoadTables picks the source,
 * the developer's files or the archive from the server, and both end in DoProcess, which builds
 * every table. Exceptions from fetching or building tables are logged in LoadTables and become
 * false.
 */
#include "city/config/database/data_base_controller.h"

#include "city/config/database/content_loader.h"
#include "city/config/database/data_base_setup.h"
#include "city/config/download/haul_processor.h"
#include "core/behaviours/game_load.h"
#include "core/constants/environment.h"
#include "core/time/step_timing.h"
#include "devtools/debug_controller.h"

namespace Ostrel {

using namespace platform;
using Vestra::SimpleLogProfiler;

Ptr<Vestra::RequestResult<bool>> DataBaseController::Init() {
  Clear();
  const auto result = New<Vestra::RequestResult<bool>>();
  // The task belongs to GameLoad, so its Instance must exist before Init is called. The caller
  // gets the result at once and watches it for the end.
  Load(result).OwnedBy(Vestra::GameLoad::Instance);
  return result;
}

// The two run side by side.
Task<> DataBaseController::Load(Ptr<Vestra::RequestResult<bool>> result) {
  ChinaStopList = New<Ostrel::ChinaStopList>();
  // Both tasks are created before the first wait; awaiting each where it is created would run them
  // one after the other.
  const Task<bool> tables = LoadTables(), stopList = ChinaStopList->Init();
  const bool hasTables = co_await tables, hasStopList = co_await stopList;
  result->OnResult(hasTables && hasStopList);
}

Task<bool> DataBaseController::LoadTables() {
  const ConfigsData& configs = OuterSite::Instance().ConfigsData;
  const SimpleLogProfiler timing("DataBaseController: Load(" + configs.MainName + ")");
  for (std::size_t i = 0; i < configs.RootUrls.size(); ++i) {
    Log("DataBaseController: url[{}]: {}", i, configs.RootUrls[i]);
  }
  try {
    const bool isLocal = DebugController::Instance && DebugController::Instance->LoadDataLocal;
    // The co_await must stand inside the try: exceptions of the archive's task come out here and
    // reach the catch below.
    if (!isLocal || DataBaseSetup::UseServerConfigs) co_return co_await LoadServerArchive();
    SourceContentLoader loader;
    loader.ValidateEnabled = true;
    DoProcess(loader);
    co_return true;
  } catch (const std::exception& error) {
    LogError("DataBaseController: the configuration cannot be used: {}", error.what());
  }
  co_return false;
}

Task<bool> DataBaseController::LoadServerArchive() {
  if (DataBaseSetup::UseUpdateByTables) {
    LogError("UpdateByTable is not supported still - use it to force configs loading (without cache)");
  }
  std::optional<std::string> archive =
      co_await HaulProcessor::Request(OuterSite::Instance().ConfigsData.MainName);
  if (!archive) co_return false;
  try {
    ZipContentLoader loader(DataBaseSetup::UseExtractToSource ? LoadExtractedMode::DeveloperSource
                                                              : LoadExtractedMode::FromMemory);
    SimpleLogProfiler::Action("DataBaseController: ExtractArchive",
                              [&] { loader.ExtractArchive(std::move(*archive)); });
    DoProcess(loader);
  } catch (...) {
    // Drops the archive that could not be used, so the next start asks for it anew. The exception
    // then goes on to LoadTables, which logs it.
    HaulProcessor::Forget(OuterSite::Instance().ConfigsData.MainName);
    throw;
  }
  co_return true;
}

void DataBaseController::DoProcess(const Loader& loader) {
  SimpleLogProfiler::Action(Format("DataBaseController.DoProcess(loader={}, platform={})",
                                   ClassNameOf(loader), ToText(Vestra::BuildConfig::Platform)),
                            [&] { Build(loader); });
}

DataBaseController& TheDataBase() { return *DataBaseController::Instance; }

}  // namespace Ostrel
