#include "local/stored_object.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "platform/files/files.h"
#include "platform/loop/frame.h"
#include "platform/net/wire/network_thread.h"

namespace Vestra {

using namespace platform;

namespace {

JsonObject ReadStored(const std::string& file, const JsonObject& start) {
  if (!FileExists(file)) return start;
  try {
    return JsonObject::Parse(ReadFile(file));
  } catch (const Error& error) {
    LogWarning("{} begins anew: {}", file, error.what());
    RenameFile(file, file + ".broken");
    return start;
  }
}

}  // namespace

JsonObject SectionOf(const JsonObject& object, std::string_view name) {
  if (auto found = object.GetObject(name)) return *found;
  const JsonObject made;
  object.Set(name, made);
  return made;
}

JsonArray ListOf(const JsonObject& object, std::string_view name) {
  if (auto found = object.GetArray(name)) return *found;
  const JsonArray made;
  object.Set(name, made);
  return made;
}

StoredObject::StoredObject(std::string file, JsonObject start, bool shared)
    : content(ReadStored(file, start)), file_(std::move(file)), shared_(shared) {}

StoredObject::~StoredObject() { internal::FinishNetworkDeeds(); }

void StoredObject::HasChanged() {
  if (!std::exchange(changed_, true)) SaveSoon().OwnedBy(this);
}

Task<> StoredObject::SaveSoon() {
  co_await EndOfFrame();
  Write();
}

// Waiting for the disk would hold up the frame, so another thread writes, in the order of asking.
void StoredObject::Write() {
  if (!std::exchange(changed_, false)) return;
  internal::OnNetwork([file = file_, text = content.ToJson()] {
    try {
      KeepFile(file, text);
    } catch (const Error& error) {
      PostToMainThread(
          [problem = std::string(error.what())] { LogError("The server cannot save: {}", problem); });
    }
  });
}

void StoredObject::Save() {
  Write();
  internal::FinishNetworkDeeds();
}

StoredObject::Turn::Turn(StoredObject& stored) : stored_(stored) {
  if (!stored.shared_) return;
  lock_ = open((stored.file_ + ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  if (lock_ < 0 || flock(lock_, LOCK_EX) != 0) LogWarning("{} can't be kept from others", stored.file_);
  if (!FileExists(stored.file_)) return;
  const JsonObject found = ReadStored(stored.file_, stored.content);
  if (found == stored.content) return;
  stored.content.Clear();
  for (const auto& [name, value] : found) stored.content.Add(name, value);
}

StoredObject::Turn::~Turn() {
  if (!stored_.shared_) return;
  if (std::exchange(stored_.changed_, false)) {
    Fence([this] { WriteFile(stored_.file_, stored_.content.ToJson()); });
  }
  if (lock_ >= 0) close(lock_);
}

bool RemoveId(const JsonArray& ids, int id) {
  for (std::size_t i = 0; i < ids.Size(); ++i) {
    if (ids[i] == JsonValue(id)) return ids.RemoveAt(i), true;
  }
  return false;
}

void AddId(const JsonArray& ids, int id) {
  RemoveId(ids, id);
  ids.Add(id);
}

std::optional<JsonObject> FindIn(const JsonArray& list, std::string_view member, int number) {
  for (const JsonValue& value : list) {
    if (value.Kind() == JsonKind::Object && value.AsObject().GetInt(member) == number)
      return value.AsObject();
  }
  return {};
}

}  // namespace Vestra
