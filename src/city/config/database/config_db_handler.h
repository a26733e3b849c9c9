#pragma once

#include <optional>

#include "city/config/configs_lib/producer.h"
#include "platform/object/counted.h"

namespace Ostrel {

// A table of the configuration cannot be used.
class ValidateException : public platform::Error {
 public:
  using Error::Error;
};

// A part of a table that must be there, though it may be empty.
template <class T>
const T& Given(const std::optional<T>& part, std::string_view name) {
  if (!part) platform::Raise("{} is missing", name);
  return *part;
}

class Loader;

// Takes its table from a loader.
class IDbHandler {
 public:
  virtual void LoadViaLoader(const Loader& loader, bool validate) = 0;

 protected:
  ~IDbHandler() = default;
};

// Hands tables to their handlers.
class Loader {
 public:
  virtual ~Loader() = default;

  bool ValidateEnabled = false;  // the handlers check what they read

  virtual void Process(IDbHandler& handler) const { handler.LoadViaLoader(*this, ValidateEnabled); }
  virtual void LoadDb(const ConfigsLib::ConfigDescription& description, void* table) const = 0;
};

// Keeps one table, and makes of its rows what the game asks for:
//
//   class ItemsDB final : public ConfigDbHandler<ConfigsLib::DbItems> {
//    protected:
//     void DbInitialized(bool validate) override;
//   };
template <class T>
class ConfigDbHandler : public platform::Counted, public IDbHandler {
 public:
  T Db;

  void LoadViaLoader(const Loader& loader, bool validate) override {
    Db = T();
    loader.LoadDb(ConfigsLib::descriptionOf<T>, &Db);
    DbInitialized(validate);
  }

 protected:
  virtual void DbInitialized([[maybe_unused]] bool validate) {}
};

}  // namespace Ostrel
