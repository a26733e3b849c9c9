#pragma once

namespace Ostrel {

// A view that shows one value.
template <class T>
struct IDataView {
  virtual void SetData(const T& data) = 0;

 protected:
  ~IDataView() = default;
};

// A row of a long list, which is given another value when it has left the view.
template <class T>
struct IReusable {
  virtual void Reuse(const T& data) = 0;

 protected:
  ~IReusable() = default;
};

}  // namespace Ostrel
