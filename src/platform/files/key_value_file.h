#pragma once

#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace platform {

// Whole numbers, fractions and texts by name, held in memory and written when asked. A value that is asked
// for as another kind counts as missing.
class KeyValueFile {
 public:
  explicit KeyValueFile(std::string path);

  bool Has(std::string_view key) const { return values_.contains(key); }
  int GetInt(std::string_view key, int otherwise = 0) const { return Get(key, otherwise); }
  float GetFloat(std::string_view key, float otherwise = 0) const { return Get(key, otherwise); }
  std::string GetText(std::string_view key, std::string_view otherwise = {}) const {
    return Get(key, std::string(otherwise));
  }

  void Set(std::string_view key, int value) { SetValue(key, value); }
  void Set(std::string_view key, float value) { SetValue(key, value); }
  void Set(std::string_view key, std::string_view value) { SetValue(key, std::string(value)); }
  bool Delete(std::string_view key);
  void Clear();

  // Writes what has changed. Whenever the program is stopped, the file holds the values of before or of now.
  // False when they have to wait for room on the disk.
  bool Flush();
  // The same, but another thread writes, so that no frame waits for the disk.
  void FlushSoon();

  const std::string& Path() const { return path_; }

 private:
  using Value = std::variant<int, float, std::string>;

  template <class T>
  T Get(std::string_view key, T otherwise) const {
    const auto found = values_.find(key);
    if (found == values_.end()) return otherwise;
    const T* value = std::get_if<T>(&found->second);
    return value ? *value : otherwise;
  }
  void SetValue(std::string_view key, Value value);
  void Load(std::string_view json);
  std::string ToJson() const;

  std::string path_;
  std::map<std::string, Value, std::less<>> values_;
  bool changed_ = false, isBeingWritten_ = false;
};

// The settings and notes of this device.
KeyValueFile& Preferences();
// The file of this name in the data folder.
KeyValueFile& SaveFile(std::string_view name);

}  // namespace platform
