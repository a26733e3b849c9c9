/*
 * Keeps values in a map and stores them as JSON in a file with a copy beside it. Loading falls
 * back on the copy when the file is damaged. Flush writes the file on the calling thread and
 * leaves the copy to the network thread, while FlushSoon leaves both to it. changed_ tells that
 * the map holds something not yet handed over, and isBeingWritten_ that a job may still be
 * running, which the next Flush waits for.
 */
#include "platform/files/key_value_file.h"

#include <list>
#include <utility>

#include "platform/data/json_reader.h"
#include "platform/data/json_text.h"
#include "platform/files/folders.h"
#include "platform/files/safe_file.h"
#include "platform/loop/frame.h"
#include "platform/net/wire/network_thread.h"
#include "platform/object/errors.h"

namespace platform {

// On another thread: waiting for the disk would hold up the frame.
template <class Writing>
static void WriteSoon(Writing writing) {
  // The job owns the texts and paths it needs, so the values may change while it runs. Errors are
  // carried to the main thread as text, to be logged there.
  internal::OnNetwork([writing = std::move(writing)] {
    try {
      writing();
    } catch (const Error& error) {
      PostToMainThread([problem = std::string(error.what())] { LogError("{}", problem); });
    }
  });
}

KeyValueFile::KeyValueFile(std::string path) : path_(std::move(path)) {
  // Asked before reading, since ReadSafely may put a damaged file aside. A file that never existed
  // is no error; the values just start empty.
  const bool wasThere = FileExists(path_);
  if (ReadSafely(path_, [this](const std::string& json) { Load(json); })) return;
  if (wasThere) LogError("{} and its copy are damaged", path_);
}

bool KeyValueFile::Delete(std::string_view key) {
  const auto found = values_.find(key);
  if (found == values_.end()) return false;
  values_.erase(found);
  changed_ = true;
  return true;
}

void KeyValueFile::Clear() {
  changed_ |= !values_.empty();
  values_.clear();
}

bool KeyValueFile::Flush() {
  // An earlier job has to end first, or it could put old values over the new ones or bring back a
  // file that is deleted below.
  if (std::exchange(isBeingWritten_, false)) internal::FinishNetworkDeeds();
  if (!changed_) return true;
  if (values_.empty()) {
    DeleteWithCopy(path_);  // this needs no room
    changed_ = false;
    return true;
  }
  const std::string text = WithChecksum(ToJson());
  // While the text waits for room, changed_ stays true, so the next Flush tries again, and the
  // copy is not touched.
  changed_ = !KeepFile(path_, text);
  if (changed_) return false;
  isBeingWritten_ = true;
  WriteSoon([copy = CopyOf(path_), text] { KeepFile(copy, text); });
  return true;
}

// The JSON is made here, on the calling thread, so the other one never reads the map. Without
// values it goes through Flush, which may wait for an earlier job.
void KeyValueFile::FlushSoon() {
  if (values_.empty()) return void(Flush());
  if (!std::exchange(changed_, false)) return;
  isBeingWritten_ = true;
  WriteSoon([path = path_, json = ToJson()] { KeepSafely(path, json); });
}

std::string KeyValueFile::ToJson() const {
  std::size_t size = 100;
  for (const auto& [key, value] : values_) {
    const auto* text = std::get_if<std::string>(&value);
    // A guess that saves growing the string: 20 for quotes, signs and a number, and a quarter more
    // for escapes. The key "name" with a text of 8 counts 4 + 20 + 8 + 2 = 34.
    size += key.size() + 20 + (text ? text->size() + text->size() / 4 : 0);
  }
  std::string json = "{";
  json.reserve(size);
  for (const auto& [key, value] : values_) {
    // A size of 1 means that only the brace is there, so the first entry gets no comma before it.
    json += json.size() == 1 ? "\n" : ",\n";
    AppendJsonText(json, key);
    json += ": ";
    if (const auto* whole = std::get_if<int>(&value)) AppendJsonNumber(json, std::int64_t{*whole});
    if (const auto* fraction = std::get_if<float>(&value)) AppendJsonNumber(json, *fraction);
    if (const auto* text = std::get_if<std::string>(&value)) AppendJsonText(json, *text);
  }
  json += "\n}\n";
  return json;
}

void KeyValueFile::SetValue(std::string_view key, Value value) {
  const auto [entry, isNew] = values_.try_emplace(std::string(key));
  // A new entry starts as the int 0, so without isNew setting a missing key to 0 would not count
  // as a change.
  changed_ |= isNew || entry->second != value;
  entry->second = std::move(value);
}

void KeyValueFile::Load(std::string_view json) {
  // Filled apart from values_, so JSON that fails halfway leaves nothing behind when the copy is
  // loaded next.
  decltype(values_) values;
  JsonReader reader(json, path_);
  reader.EnterObject();
  for (std::string_view name; reader.NextMember(name);) {
    Value& value = values[std::string(name)];
    if (reader.Next() == JsonReader::Ahead::Number) {
      const std::size_t position = reader.Position();
      const JsonReader::Number number = reader.ReadNumber();
      if (number.whole && !std::in_range<int>(number.integer))
        reader.Fail(position, "the number is too large");
      // The way a number is written decides its kind: 2 comes back as int, 2.0 as float.
      if (number.whole) value = static_cast<int>(number.integer);
      if (!number.whole) value = static_cast<float>(number.fraction);
    } else {
      value = std::string(reader.ReadText());
    }
  }
  reader.End();
  values_ = std::move(values);
}

namespace {

// Every file is read once. When the program moves to other folders, those of the old ones are no longer asked
// for.
KeyValueFile& Shared(const std::string& path) {
  // A list, because callers keep references and adding to it moves none of its elements.
  static std::list<KeyValueFile> files;
  for (KeyValueFile& file : files) {
    if (file.Path() == path) return file;
  }
  return files.emplace_back(path);
}

}  // namespace

KeyValueFile& Preferences() { return Shared(InFolder(Folders().home, "preferences.json")); }
KeyValueFile& SaveFile(std::string_view name) { return Shared(InFolder(Folders().data, name)); }

}  // namespace platform
