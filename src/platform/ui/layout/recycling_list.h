#pragma once

#include <map>

#include "platform/container/need.h"
#include "platform/motion/tweens/tween.h"
#include "platform/ui/input/scroll_view.h"
#include "platform/ui/layout/layout_math.h"

namespace platform {

class RecyclingList;

// A row of a long list. One that has left the view is switched off and used again for another row.
class ListCell : public Component {
 public:
  static void Describe(Description<ListCell>);

  int DataIndex() const { return row_; }
  virtual void RefreshCellView() {}

 private:
  friend class RecyclingList;
  int row_ = -1;
  Ref<ListCell> original_;
};

// Knows the rows. For each cell it takes one of its template from the list, and names and fills it.
class IListSource {
 public:
  virtual int GetNumberOfCells(RecyclingList& list) = 0;
  virtual float GetCellViewSize(RecyclingList& list, int row) = 0;
  virtual ListCell& GetCellView(RecyclingList& list, int row) = 0;

 protected:
  ~IListSource() = default;
};

// A scrolled column of which only the rows in view exist. It stands beside its scroll view.
class RecyclingList final : public Component {
 public:
  static void Describe(Description<RecyclingList>);

  void SetSource(Ref<IListSource> source) { source_ = source; }
  bool HasSource() const { return static_cast<bool>(source_); }
  // A cell that is free, or a new copy.
  ListCell& TakeCell(const ListCell& original);
  template <class T>
  T& TakeCell(const Ref<T>& original) {
    return static_cast<T&>(TakeCell(static_cast<const ListCell&>(*original)));
  }

  // Asks for everything anew and scrolls to this share of the way.
  void ReloadData(float scrollPositionFactor = 0);
  void RefreshActiveCellViews();
  void ClearAll();

  float ScrollSize() const;      // how far it can be scrolled
  float ScrollPosition() const;  // 0 at the top
  void SetScrollPosition(float position);
  float NormalizedScrollPosition() const;
  void SetNormalizedScrollPosition(float share) { SetScrollPosition(share * ScrollSize()); }

  enum class Edge { Before, After };
  float ScrollPositionOf(int row, Edge edge = Edge::Before) const;
  void JumpTo(int row, float seconds = 0);

  const std::vector<Ref<ListCell>>& ActiveCells() const { return cells_; }  // in row order
  Ref<ListCell> CellAt(int row) const;
  int NumberOfCells() const { return rows_.Count(); }

  ScrollView& Scroller() const { return *Object().Find<ScrollView>(); }
  RectTransform& Content() const { return *Scroller().Content(); }

  Event<bool> OnScrolling;  // started, stopped

 private:
  void OnWake() override;
  void OnUpdate() override;
  void Measure();
  void ShowRowsInView();
  void PlaceCell(ListCell& cell) const;
  void Recycle(const Ref<ListCell>& cell);

  NeedIfAny<Container> container_;  // fills the needs of new cells
  Ref<IListSource> source_;
  RowStack rows_;
  float spacing_ = 0, before_ = 0, left_ = 0, right_ = 0;
  std::vector<Ref<ListCell>> cells_;
  std::map<const ListCell*, std::vector<Ref<ListCell>>> free_;
  Tween jump_;
  bool scrolling_ = false;
  bool showing_ = false;
};

// Writes into the text beside it how many rows a list has.
class ListCount final : public Component {
 public:
  static void Describe(Description<ListCount>);

 private:
  void OnLateUpdate() override;

  Ref<RecyclingList> list;
  int shown_ = -1;
};

}  // namespace platform
