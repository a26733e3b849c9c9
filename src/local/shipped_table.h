#pragma once

#include "city/config/configs_lib/producer.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/database/shipped_tables.h"

namespace Vestra {

// A table of the city as the server hands it out, read when it is first needed.
template <class Table>
const Table& ShippedTable() {
  static const Table table = ConfigsLib::Producer::DbByContent<Table>(
      Ostrel::ShippedTables().at(std::string(Table::Config.ConfigFileName)), ".xml");
  return table;
}

// The game's own view of such a table, with its rules: ShippedHandler<ResourceExchangeDB>().
template <class Handler>
platform::Ptr<Handler> ShippedHandler() {
  using Table = decltype(Handler::Db);
  struct Copier final : Ostrel::Loader {
    void LoadDb(const ConfigsLib::ConfigDescription&, void* table) const override {
      *static_cast<Table*>(table) = ShippedTable<Table>();
    }
  };
  const auto handler = platform::New<Handler>();
  Copier().Process(*handler);
  return handler;
}

}  // namespace Vestra
