#include "local/stored_object.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstring>

#include "platform/files/safe_file.h"
#include "platform/loop/frame.h"
#include "platform/net/wire/network_thread.h"

namespace Vestra {

using namespace platform;

namespace {

// The writes of all stored objects are numbered, and done in that order.
std::uint64_t writesAsked = 0;
std::atomic<std::uint64_t> writesDone = 0;

// For whoever shares the file, also another user of this machine: reading is enough to wait for one's turn.
int OpenLock(const std::string& file) {
  const int lock = open((file + ".lock").c_str(), O_CREAT | O_RDONLY | O_CLOEXEC, 0666);
  if (lock >= 0) fchmod(lock, 0666);  // only its owner can, and need
  return lock;
}

// Who can't keep others from writing at the same time is told before anything is played.
void CheckLock(const std::string& file) {
  CreateFolder(file.substr(0, file.rfind('/')));
  const int lock = OpenLock(file);
  if (lock < 0) Raise("{}.lock can't be opened: {}", file, std::strerror(errno));
  close(lock);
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

StoredObject::StoredObject(std::string file, std::string section, JsonObject start, bool shared)
    : file_(std::move(file)), section_(std::move(section)), shared_(shared) {
  if (shared_) {
    CheckLock(file_);
    close(TakeLock());
  }
  const bool hadFiles = WasEverKept(file_);
  if (Read()) return;
  wasLost_ = hadFiles;
  Become(start);
}

bool StoredObject::Read() {
  return ReadSafely(file_, [this](const std::string& text) {
    const JsonObject found = JsonObject::Parse(text);
    if (!found.GetObject(section_)) Raise("it has no \"{}\", so it is another file", section_);
    if (found != content) Become(found);
  });
}

void StoredObject::Become(const JsonObject& other) {
  content.Clear();
  for (const auto& [name, value] : other) content.Add(name, value);
}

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
  lastWrite_ = ++writesAsked;
  internal::OnNetwork([file = file_, text = content.ToJson()] {
    try {
      KeepSafely(file, text);
    } catch (const Error& error) {
      PostToMainThread(
          [problem = std::string(error.what())] { LogError("The server cannot save: {}", problem); });
    }
    ++writesDone;
  });
}

bool StoredObject::IsSaved() const { return !changed_ && writesDone >= lastWrite_; }

void StoredObject::Save() {
  Write();
  internal::FinishNetworkDeeds();
}

// It holds up the frame. So after one vain wait it only looks, until the lock is free again.
int StoredObject::TakeLock() {
  const int lock = OpenLock(file_);
  const double end = RealTime() + (isBusy_ ? 0 : patience);
  while (flock(lock, LOCK_EX | LOCK_NB) != 0) {
    if (errno != EWOULDBLOCK) {
      LogWarning("{} can't be kept from others", file_);
      break;
    }
    if (RealTime() >= end) {
      close(lock);
      throw Busy(Format("another program holds {}.lock and doesn't let go", file_));
    }
    usleep(2000);
  }
  isBusy_ = false;
  return lock;
}

StoredObject::Turn::Turn(StoredObject& stored) : stored_(stored) {
  if (!stored.shared_) return;
  try {
    lock_ = stored.TakeLock();
  } catch (const Busy& busy) {
    if (!std::exchange(stored.isBusy_, true)) LogError("Guilds and friends must wait: {}", busy.what());
    throw;
  }
  Fence([&] { stored.Read(); });
  before_ = stored.content.ToJson();
}

void StoredObject::Turn::Keep() {
  if (!stored_.shared_ || !std::exchange(stored_.changed_, false)) return;
  const std::string text = stored_.content.ToJson();
  if (text == before_ && FileExists(stored_.file_)) return;  // somebody has only looked
  const std::string whole = WithChecksum(text);
  try {
    WriteFile(stored_.file_, whole);
  } catch (...) {
    stored_.Become(JsonObject::Parse(before_));
    throw;
  }
  before_ = text;
  Fence([&] { WriteFile(CopyOf(stored_.file_), whole); });
}

StoredObject::Turn::~Turn() {
  Fence([this] { Keep(); });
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
