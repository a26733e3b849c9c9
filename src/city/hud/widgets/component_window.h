#pragma once

#include "city/windows/base_window.h"

namespace Ostrel {

// The window that a widget stands in.
struct IOwner {
  virtual const platform::Counted& Model() const = 0;
  virtual void CloseOwner() = 0;

  template <class T>
  const T& GetModel() const {
    const auto* model = dynamic_cast<const T*>(&Model());
    if (!model) platform::Raise("not implemented: {}", platform::ReadableName(typeid(T).name()));
    return *model;
  }

 protected:
  ~IOwner() = default;
};

struct IOwnedWidget {
  virtual void Init(IOwner& owner) = 0;

 protected:
  ~IOwnedWidget() = default;
};

// A widget that fails is reported and taken out; the window opens all the same.
void InitOwnedWidgets(platform::SceneObject& window, IOwner& owner);

// A window that its template puts together from widgets, which read its data themselves.
template <class T>
class ComponentWindow : public BaseWindow, public IWindowFromData<platform::Ptr<T>>, public IOwner {
 public:
  using BaseWindow::Init;
  void Init(const platform::Ptr<T>& data) override {
    windowData = data;
    InitOwnedWidgets(Object(), *this);
  }

 protected:
  platform::Ptr<T> windowData;

 private:
  const platform::Counted& Model() const final { return *windowData; }
  void CloseOwner() final { Close(); }
};

// On an expedition it brings the player home; anywhere else it removes itself.
class TravelButton final : public platform::Component {
 public:
  static void Describe(platform::Description<TravelButton>);

 private:
  void OnStart() override;
};

}  // namespace Ostrel
