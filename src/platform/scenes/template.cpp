#include "platform/scenes/template.h"

#include <algorithm>
#include <map>

#include "platform/data/json.h"
#include "platform/object/described.h"
#include "platform/object/errors.h"
#include "platform/ui/template_call.h"

namespace platform {

namespace {

class TreeReader final : private Paths {
 public:
  TreeReader(JsonReader& json, Problems& problems)
      : json_(json), problems_(problems), rules_{.anyCase = false, .allNamesKnown = true} {
    rules_.problems = &problems;
    rules_.paths = this;
    rules_.file = json.File();
  }

  // First all objects and components, then their fields: so every path finds its target.
  Ptr<SceneObject> Read(const std::string& name) {
    root_ = ReadObject(nullptr, name);
    for (const Unread& unread : unread_) {
      json_.MoveTo(unread.position);
      ReadJson(json_, *unread.described, unread.component, rules_);
      if (HoldsCalls(*unread.described)) CheckCalls(unread);
    }
    return root_;
  }

 private:
  struct Unread {
    const Class* described;
    Component* component;
    std::size_t position;
  };

  static bool IsCalls(const Field& field) { return field.type == &typeOf<TemplateCalls>; }
  static bool HoldsCalls(const Class& described) { return std::ranges::any_of(described.Fields(), IsCalls); }

  // A control whose operation nobody has is dead. What is no call at all has been told already.
  void CheckCalls(const Unread& unread) {
    json_.MoveTo(unread.position);
    json_.EnterObject();
    std::size_t next = 0;
    for (std::string_view name; json_.NextMember(name);) {
      const Field* field = unread.described->FindField(name, next);
      if (!field || !IsCalls(*field) || json_.Next() != JsonReader::Ahead::Array) {
        json_.Skip();
        continue;
      }
      json_.EnterArray();
      for (int index = 0; json_.NextItem(); ++index) CheckCall(unread, *field, index);
    }
  }

  void CheckCall(const Unread& unread, const Field& field, int index) {
    const std::size_t position = json_.Position();
    if (json_.Next() != JsonReader::Ahead::Text) return json_.Skip();
    const std::string text(json_.ReadText());
    TemplateCall call;
    if (!call.Unspell(text) || call.IsKnownFrom(unread.component->Object())) return;
    const std::size_t name = text.find('.') + 1;
    const std::string fault = ExplainMissingOperation(text.substr(name, text.find(' ', name) - name));
    if (fault.empty()) return;
    Fault(position, Format("{}.{}[{}]: {}", unread.described->Name(), field.text, index, fault));
  }

  // Which object answers may depend on where a copy will stand: it is enough that some class has it.
  static std::string ExplainMissingOperation(std::string_view name) {
    static const std::vector<std::string_view> known = [] {
      std::vector<std::string_view> names;
      for (const Class* described : AllClasses()) {
        for (const Operation& operation : described->Operations()) names.push_back(operation.name);
      }
      return names;
    }();
    if (std::ranges::find(known, name) != known.end()) return {};
    return Format("there is no operation {}{}", name, Suggestion(name, known));
  }

  Ptr<SceneObject> ReadObject(SceneObject* present, const std::string& name) {
    Ptr<SceneObject> object = present;
    std::vector<Component*> unnamed = ComponentsOf(present);
    std::string_view member;
    json_.EnterObject();
    while (json_.NextMember(member)) {
      if (member == "use") {
        UseTemplate(object, name, unnamed);
        continue;
      }
      if (!object) object = New<SceneObject>(name);
      if (member.starts_with('/')) {
        ReadChild(*object, std::string(member.substr(1)));
      } else if (member[0] >= 'A' && member[0] <= 'Z') {
        ReadComponent(*object, member, unnamed);
      } else {
        ReadProperty(*object, member);
      }
    }
    return object ? object : New<SceneObject>(name);
  }

  static std::vector<Component*> ComponentsOf(const SceneObject* object) {
    std::vector<Component*> components;
    if (!object) return components;
    for (const Ptr<Component>& component : object->Components()) components.push_back(component.Get());
    return components;
  }

  void UseTemplate(Ptr<SceneObject>& object, const std::string& name, std::vector<Component*>& unnamed) {
    const std::size_t position = json_.Position();
    const std::string path(json_.ReadText());
    if (object) return Fault(position, "\"use\" begins an object, so it stands first in it");
    const Ptr<Template> used = LoadUsed(path);
    if (!used) return Fault(position, Format("there is no template \"{}\"", path));
    object = CopyTree(used->Root());
    object->SetName(name);
    unnamed = ComponentsOf(object.Get());
  }

  // One that uses itself, also by way of others, would never come to an end.
  static Ptr<Template> LoadUsed(const std::string& path) {
    static int depth = 0;
    if (depth == 20) Raise("the templates around \"{}\" use each other in a circle", path);
    ++depth;
    const Finally end([] { --depth; });
    return Template::Load(path);
  }

  void ReadChild(SceneObject& parent, const std::string& name) {
    if (const Ref<SceneObject> present = parent.FindChild(name)) {
      ReadObject(present.Get(), name);
    } else {
      ReadObject(nullptr, name)->SetParent(&parent, Keep::Local);
    }
  }

  // A class that is named again means the next component of that class.
  void ReadComponent(SceneObject& object, std::string_view name, std::vector<Component*>& unnamed) {
    const std::size_t position = json_.Position();
    const Class* described = FindClass(name);
    if (!described) {
      Fault(position, ExplainMissingClass(name));
    } else if (!described->Is(Description<Component>::Table())) {
      Fault(position, Format("{} is no component", name));
    } else {
      unread_.push_back({described, &TakeOrMake(object, *described, unnamed), position});
    }
    json_.Skip();
  }

  // `unnamed`: those that the object has brought along and that the text has not named yet.
  static Component& TakeOrMake(SceneObject& object, const Class& described,
                               std::vector<Component*>& unnamed) {
    for (Component* component : unnamed) {
      if (ClassOf(*component) != &described) continue;
      std::erase(unnamed, component);
      return *component;
    }
    const Ptr<Counted> made = described.Make();
    auto& component = static_cast<Component&>(*made);
    object.Attach(component);
    return component;
  }

  void ReadProperty(SceneObject& object, std::string_view name) {
    const std::size_t position = json_.Position();
    if (name == "active") {
      object.SetActive(ReadValue(true));
    } else if (name == "position") {
      object.SetLocalPosition(ReadValue(Vector3()));
    } else if (name == "angle") {
      object.SetLocalAngle(ReadValue(0.0f));
    } else if (name == "rotation") {
      object.SetLocalRotation(Quaternion::Euler(ReadValue(Vector3())));
    } else if (name == "scale") {
      object.SetLocalScale(ReadScale());
    } else if (name == "layer") {
      object.SetLayer(ReadLayer());
    } else if (name == "tag") {
      object.SetTag(ReadValue(std::string()));
    } else {
      Fault(position,
            Format("objects have no \"{}\"{}", name,
                   Suggestion(name, {"active", "position", "angle", "rotation", "scale", "layer", "tag"})));
      json_.Skip();
    }
  }

  template <class T>
  T ReadValue(T value) {
    ReadJson(json_, typeOf<T>, &value, rules_);
    return value;
  }

  // One number for all axes, or a list, in which a missing depth stays 1.
  Vector3 ReadScale() {
    if (json_.Next() == JsonReader::Ahead::Number) return Vector3::One * ReadValue(1.0f);
    Vector3 scale = ReadValue(Vector3());
    if (scale.z == 0) scale.z = 1;
    return scale;
  }

  int ReadLayer() {
    const std::size_t position = json_.Position();
    const std::string name = ReadValue(std::string());
    const int layer = LayerNumber(name);
    if (layer < 0) Fault(position, Format("there is no layer \"{}\"", name));
    return std::max(layer, 0);
  }

  void Find(std::string_view path, std::vector<Counted*>& found) override {
    const Ref<SceneObject> object =
        path.empty() || path == "." ? Ref<SceneObject>(root_) : root_->FindChild(path);
    if (!object) return;
    found.push_back(object.Get());
    for (const Ptr<Component>& component : object->Components()) found.push_back(component.Get());
  }

  void Fault(std::size_t position, std::string_view what) {
    problems_.push_back(Format("{} {}", json_.Place(position), what));
  }

  JsonReader& json_;
  Problems& problems_;
  JsonRules rules_;
  Ptr<SceneObject> root_;
  std::vector<Unread> unread_;
};

std::map<std::string, Template*, std::less<>>& Loaded() {
  static auto& loaded = *new std::map<std::string, Template*, std::less<>>;
  return loaded;
}

}  // namespace

int LayerNumber(std::string_view name) {
  static const auto names = FromJson<std::vector<std::string>>(ReadContent("layers.json").value_or("[]"));
  const auto found = std::ranges::find(names, name);
  return found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

Ptr<Template> Template::Read(std::string_view json, std::string_view path, Problems& problems) {
  const std::string file = Format("{}.json", path);
  JsonReader reader(json, file);
  TreeReader tree(reader, problems);
  const std::string name(path.substr(path.rfind('/') + 1));
  return New<Template>(std::string(path), tree.Read(name));
}

Template::~Template() {
  const auto known = Loaded().find(path_);
  if (known != Loaded().end() && known->second == this) Loaded().erase(known);
}

namespace {
auto& Writers() {
  static std::vector<std::optional<std::string> (*)(std::string_view path)> writers;
  return writers;
}
}  // namespace

void Template::AddWriter(std::optional<std::string> (*write)(std::string_view path)) {
  Writers().push_back(write);
}

Ptr<Template> Template::Load(std::string_view path) {
  if (const auto known = Loaded().find(path); known != Loaded().end()) return *known->second;
  std::optional<std::string> text = ReadContent(Format("templates/{}.json", path));
  for (const auto write : Writers()) {
    if (!text) text = write(path);
  }
  if (!text) return {};
  Problems problems;
  const Ptr<Template> read = Read(*text, path, problems);
  for (const std::string& problem : problems) LogWarning("{}", problem);
  Loaded()[std::string(path)] = read.Get();
  return read;
}

}  // namespace platform
