#include "platform/motion/animation.h"

#include <algorithm>

#include "platform/data/json.h"
#include "platform/object/described.h"
#include "platform/object/errors.h"

namespace platform {

DESCRIBE(AnimationState) { FIELDS(moves, calls, seconds, loop, then); }
DESCRIBE(AnimationController) { FIELDS(entry, states, switches); }

float AnimationState::Length() const {
  float length = seconds;
  for (const ClipMove& move : moves) length = std::max(length, move.End());
  for (const ClipCall& call : calls) length = std::max(length, call.At());
  return length;
}

bool AnimationSwitch::Unspell(std::string_view text) {
  std::vector<std::string> words;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t end = std::min(text.find(' ', at), text.size());
    if (end > at) words.emplace_back(text.substr(at, end - at));
    at = end + 1;
  }
  std::size_t next = 0;
  const auto take = [&] { return next < words.size() ? words[next++] : std::string(); };
  const auto takeIf = [&](std::string_view word) {
    return next < words.size() && words[next] == word && ++next;
  };

  AnimationSwitch read;
  read.text_ = text;
  read.from_ = take();
  if (!takeIf(">")) return false;
  read.to_ = take();
  if (!takeIf("when")) return false;
  do {
    Condition condition;
    if (takeIf("not")) condition.kind = Condition::Kind::Off;
    condition.name = take();
    if (takeIf(">")) condition.kind = Condition::Kind::Above;
    if (takeIf("<")) condition.kind = Condition::Kind::Below;
    const bool hasLimit = condition.kind >= Condition::Kind::Above;
    if (hasLimit && !FromText(typeOf<float>, &condition.limit, take())) return false;
    if (condition.name.empty()) return false;
    read.conditions_.push_back(std::move(condition));
  } while (takeIf("and"));
  if (takeIf("in") && !FromText(typeOf<float>, &read.seconds_, take())) return false;
  if (next != words.size()) return false;
  *this = std::move(read);
  return true;
}

bool AnimationSwitch::LeadsFrom(std::string_view state) const {
  return from_ == state || (from_ == "any" && to_ != state);
}

bool AnimationSwitch::Asks(std::string_view name) const {
  return std::ranges::find(conditions_, name, &Condition::name) != conditions_.end();
}

const AnimationState* AnimationController::Find(std::string_view state) const {
  const auto found = states.find(state);
  return found == states.end() ? nullptr : &found->second;
}

Ptr<AnimationController> AnimationController::Read(std::string_view json, std::string_view name,
                                                   Problems& problems) {
  const auto read = New<AnimationController>();
  read->name_ = name;
  const std::string file = Format("{}.json", name);
  FromJson(json, *read, {.anyCase = false, .allNamesKnown = true, .problems = &problems, .file = file});
  return read;
}

Ptr<AnimationController> AnimationController::Load(std::string_view name) {
  static auto& loaded = *new std::map<std::string, Ref<AnimationController>, std::less<>>;
  if (const auto known = loaded.find(name); known != loaded.end() && known->second) return known->second;
  const auto text = ReadContent(Format("animations/{}.json", name));
  if (!text) return {};
  Problems problems;
  const Ptr<AnimationController> read = Read(*text, name, problems);
  for (const std::string& problem : problems) LogWarning("{}", problem);
  loaded[std::string(name)] = read;
  return read;
}

}  // namespace platform
