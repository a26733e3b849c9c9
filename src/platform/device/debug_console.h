#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/object/counted.h"

namespace platform {

// Test actions that developers start by name on the device. An action leaves with its owner.
class DebugConsole final : public Counted {
 public:
  class Action : public Tie {
   public:
    Action(std::string_view name, std::string_view description) : name(name), description(description) {}
    virtual std::string Run() = 0;
    const std::string name, description;

   protected:
    friend class DebugConsole;
    void OnCut() override {}
  };

  // run() gives the text to show.
  template <class Owner, class F>
  Ptr<Tie> Add(Owner* owner, std::string_view name, std::string_view description, F run) {
    struct Closure final : Action {
      Closure(std::string_view name, std::string_view description, F run, Counted& owner)
          : Action(name, description), run(std::move(run)) {
        TieTo(owner);
      }
      std::string Run() override { return run(); }
      F run;
    };
    return Keep(New<Closure>(name, description, std::move(run), *owner));
  }

  std::vector<Ptr<Action>> Actions() const;  // in the order in which they were added
  std::string Run(std::string_view name) const;

 private:
  Ptr<Tie> Keep(Ptr<Action> action);

  std::vector<Ref<Action>> actions_;
};

}  // namespace platform
