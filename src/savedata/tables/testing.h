#pragma once

#include "savedata/tables/data_load.h"
#include "savedata/tables/static_tables.h"

namespace Vestra {

// While it lives these are the static tables; after it the built-in ones are.
struct GivenTables {
  explicit GivenTables(std::string_view json) { GDEDataManager::Load(json); }
  ~GivenTables() { DataLoad::InitFromResources(); }
};

}  // namespace Vestra
