#include "local/city/city_register.h"

#include <algorithm>
#include <charconv>

#include "core/time/steady_clock.h"
#include "local/city/city_clock.h"
#include "platform/device/services.h"
#include "platform/files/files.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr std::string_view kDevices = "devices", kAccounts = "accounts", kFounders = "founders";
constexpr int kMostPlayers = 999;  // the residents' numbers follow

// "servers/city.json" is followed by "servers/city_2.json".
std::string StartOfFurtherFiles(const std::string& first) {
  return first.substr(0, first.size() - ExtensionOf(first).size()) + '_';
}

// Copies and damaged files count: their players must be told, and their numbers stay taken.
int HighestPlayerBeside(const std::string& first) {
  const std::string path = StartOfFurtherFiles(first);
  const std::size_t slash = path.rfind('/');
  const std::string start = path.substr(slash + 1);
  int highest = 1;
  for (const std::string& name : FilesIn(path.substr(0, slash))) {
    int number = 0;
    if (name.starts_with(start)) std::from_chars(&name[start.size()], name.data() + name.size(), number);
    if (number <= kMostPlayers) highest = std::max(highest, number);
  }
  return highest;
}

// This machine makes up a new id when it loses the old one, which must not cost its owner his city.
std::string LastingNameOf(std::string_view deviceId) {
  const Ref<Services> services = Services::Instance();
  const bool isThisMachine = deviceId.empty() || (services && services->device->uniqueId == deviceId);
  return isThisMachine ? "own" : Format("id {}", deviceId);
}

std::optional<JsonObject> LinksOf(const LocalCity& city, std::string_view kind) {
  const auto links = city.Profile().GetObject("links");
  return links ? links->GetObject(kind) : std::nullopt;
}

void Unlink(LocalCity& city, std::string_view kind, std::string_view name) {
  if (const auto links = LinksOf(city, kind); links && links->Remove(name)) city.HasChanged();
}

// All events count their days from that of the foundation. A device whose clock was dead then names one long
// before there was this game, and they would all be over: the first true day takes its place.
void MendFoundation(const LocalCity& city) {
  const double first = FirstTrueTime().ToUnixSeconds();
  const std::int64_t now = ServerSeconds();
  if (now >= first && city.Player().GetLong("creationTime", now) < first)
    city.Player().Set("creationTime", now);
}

}  // namespace

CityRegister::CityRegister(Ptr<LocalCity> first) : cities_{first}, current_(first) {}

void CityRegister::OnMade() {
  current_->Register = this;
  for (const int highest = HighestPlayerBeside(current_->File); std::ssize(cities_) < highest;) OpenNext();
}

LocalCity& CityRegister::OpenNext() {
  const int player = static_cast<int>(cities_.size()) + 1;
  if (player > kMostPlayers) Raise("There is no room for another city");
  const auto city = New<LocalCity>(Format("{}{}.json", StartOfFurtherFiles(cities_.front()->File), player));
  city->Player().Set("player_id", player);
  city->Register = this;
  return *cities_.emplace_back(city);
}

// One that its device has left for another city stays its accounts'.
LocalCity& CityRegister::Unclaimed() {
  for (const Ptr<LocalCity>& city : cities_) {
    if (!LinksOf(*city, kDevices)) return *city;
  }
  return OpenNext();
}

LocalCity& CityRegister::Enter(std::string_view deviceId) {
  const std::string device = LastingNameOf(deviceId);
  if (!Find(kDevices, device)) Link(kDevices, device, Unclaimed());
  device_ = device;
  current_ = *Find(kDevices, device);
  ResumeClockOf(*current_);
  NoteClockIn(*current_);
  MendFoundation(*current_);
  current_->Player().Set("lastActivity", ServerSeconds());
  current_->HasChanged();
  return *current_;
}

Ref<LocalCity> CityRegister::Find(std::string_view kind, std::string_view name) const {
  for (const Ptr<LocalCity>& city : cities_) {
    if (const auto links = LinksOf(*city, kind); links && links->Contains(name)) return *city;
  }
  return {};
}

// The new link sets out for the disk first: a kill in between leaves two links, never none.
void CityRegister::Link(std::string_view kind, std::string_view name, LocalCity& city) {
  SectionOf(city.Section("links"), kind).Set(name, true);
  city.HasChanged();
  for (const Ptr<LocalCity>& other : cities_) {
    if (&*other != &city) Unlink(*other, kind, name);
  }
}

Ref<LocalCity> CityRegister::OwnerOf(std::string_view account) const { return Find(kAccounts, account); }
void CityRegister::Attach(std::string_view account, LocalCity& city) { Link(kAccounts, account, city); }
void CityRegister::Detach(std::string_view account) { Unlink(*current_, kAccounts, account); }
void CityRegister::MoveDeviceTo(LocalCity& city) { Link(kDevices, device_, city); }

Ref<LocalCity> CityRegister::FoundOnceFor(std::string_view account) {
  if (OwnerOf(account) || Find(kFounders, account)) return {};
  LocalCity& city = OpenNext();
  SectionOf(city.Section("links"), kDevices);  // no new device gets it
  Link(kFounders, account, city);
  Attach(account, city);
  return city;
}

void CityRegister::Save() {
  for (const Ptr<LocalCity>& city : cities_) city->Save();
}

}  // namespace Vestra
