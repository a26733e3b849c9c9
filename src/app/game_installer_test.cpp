#include "core/constants/environment.h"
#include "platform/content/content.h"
#include "platform/loop/world.h"
#include "platform/scenes/scene.h"
#include "savedata/tables/static_tables.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(World, "the board editor's installer acts only in its own scene") {
  const Finally play([] { GlobalVars::BoardEditor = false; });
  for (const std::string name : {"Elsewhere", "BoardEditor"}) {
    const GivenContent scene("scenes/" + name + ".json", R"({"/Context": {"BoardEditorInstaller": {}}})");
    const int loads = GDEDataManager::LoadCount();
    Scenes::Load(name, LoadMode::Single);
    Run(0.1f);
    CHECK(GlobalVars::BoardEditor == (name == "BoardEditor"));
    CHECK((GDEDataManager::LoadCount() > loads) == GlobalVars::BoardEditor);
  }
}
