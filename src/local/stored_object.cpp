#include "local/stored_object.h"

#include <semaphore>

#include "platform/data/files.h"
#include "platform/loop/frame.h"
#include "platform/net/wire/network_thread.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr float secondsBetweenSaves = 2;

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

StoredObject::StoredObject(std::string file, JsonObject start)
    : content(ReadStored(file, start)), file_(std::move(file)) {}

void StoredObject::HasChanged() {
  if (!std::exchange(changed_, true)) SaveSoon().OwnedBy(this);
}

Task<> StoredObject::SaveSoon() {
  co_await UnscaledSeconds(secondsBetweenSaves);
  Write();
}

// Waiting for the disk would hold up the frame, so another thread writes, in the order of asking.
void StoredObject::Write() {
  if (!std::exchange(changed_, false)) return;
  internal::OnNetwork([file = file_, text = content.ToJson()] {
    try {
      WriteFile(file, text);
    } catch (const Error& error) {
      PostToMainThread(
          [problem = std::string(error.what())] { LogError("The server cannot save: {}", problem); });
    }
  });
}

void StoredObject::Save() {
  Write();
  std::binary_semaphore written(0);
  internal::OnNetwork([&written] { written.release(); });
  written.acquire();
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
