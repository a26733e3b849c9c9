#pragma once

#include "platform/device/services.h"
#include "platform/loop/world.h"
#include "savedata/tables/data_load.h"
#include "savedata/tables/static_tables.h"

namespace Vestra {

// A program with its device and the static tables, as far as saves need them.
struct SaveWorld : platform::World {
  SaveWorld() {
    if (GDEDataManager::LoadCount() == 0) DataLoad::InitFromResources();
  }
  platform::Ptr<platform::Services> services = platform::New<platform::Services>();
};

}  // namespace Vestra
