/*
 * Turns a short text into a call on a component, and back into text. Unspell splits the text, Find
 * looks for a component with the operation, and Run converts the argument and makes the call. The
 * search is done anew each time, so a call holds on to nothing in the scene.
 */
#include "platform/ui/template_call.h"

#include "platform/object/described.h"
#include "platform/object/errors.h"

namespace platform {

struct TemplateCall::Target {
  Component* component = nullptr;
  const Operation* operation = nullptr;
};

void TemplateCall::Spell(std::string& text) const {
  text += path_ + "." + operation_;
  if (hasArgument_) text += " " + argument_;
}

// "Tabs/Second.Open 3" gives the path "Tabs/Second", the operation "Open" and the argument "3".
// Only the first space after the dot divides, so an argument may contain more of them.
bool TemplateCall::Unspell(std::string_view text) {
  const std::size_t dot = text.find('.');
  if (dot == text.npos || dot + 1 == text.size()) return false;
  const std::size_t space = text.find(' ', dot);
  path_ = text.substr(0, dot);
  operation_ = text.substr(dot + 1, space == text.npos ? text.npos : space - dot - 1);
  hasArgument_ = space != text.npos;
  argument_ = hasArgument_ ? text.substr(space + 1) : "";
  return !operation_.empty();
}

TemplateCall::Target TemplateCall::Find(const SceneObject& from) const {
  for (const SceneObject* at = &from; at; at = at->Parent()) {
    // The path is tried afresh from each ancestor. An object that is found but lacks the operation
    // does not end the climb.
    const Ref<SceneObject> below = path_.empty() ? nullptr : at->FindChild(path_);
    const SceneObject* object = path_.empty() ? at : below.Get();
    if (!object) continue;
    for (const Ptr<Component>& component : object->Components()) {
      const Class* described = ClassOf(*component);
      if (const Operation* operation = described ? described->FindOperation(operation_) : nullptr) {
        return {component.Get(), operation};
      }
    }
  }
  return {};
}

bool TemplateCall::IsKnownFrom(const SceneObject& from) const { return Find(from).operation != nullptr; }

void TemplateCall::Run(const SceneObject& from, const Type* type, const void* value) const {
  const Target target = Find(from);
  if (!target.operation)
    return LogError("{} calls {}.{}, which nothing there has", from.PathText(), path_, operation_);
  const Operation& operation = *target.operation;
  if (!operation.argument) return operation.call(operation.method, target.component, nullptr);
  // Types are compared by address, so the given value is passed on only under the very same
  // description.
  if (!hasArgument_ && type == operation.argument)
    return operation.call(operation.method, target.component, value);

  // The callback captures nothing and gets a single pointer, so both things that it needs travel
  // in here.
  struct Written {
    const TemplateCall& call;
    const Target& target;
  } written{*this, target};
  operation.argument->with(&written, [](void* context, void* argument) {
    const auto& [call, target] = *static_cast<Written*>(context);
    if (!FromText(*target.operation->argument, argument, call.argument_)) {
      return LogError("{} cannot take \"{}\"", call.operation_, call.argument_);
    }
    target.operation->call(target.operation->method, target.component, argument);
  });
}

}  // namespace platform
