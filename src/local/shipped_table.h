#pragma once

#include "city/config/configs_lib/producer.h"
#include "city/config/database/shipped_tables.h"

namespace Vestra {

// A table of the city as the server hands it out, read when it is first needed.
template <class Table>
const Table& ShippedTable() {
  static const Table table = ConfigsLib::Producer::DbByContent<Table>(
      Ostrel::ShippedTables().at(std::string(Table::Config.ConfigFileName)), ".xml");
  return table;
}

}  // namespace Vestra
