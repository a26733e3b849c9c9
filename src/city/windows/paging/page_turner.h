#pragma once

#include <array>

#include "city/hud/panels/hud_anim_element.h"
#include "city/map/map_utils.h"
#include "city/windows/controls/faders.h"
#include "platform/loop/task.h"
#include "platform/stream/event.h"
#include "platform/ui/input/event_system.h"

namespace Ostrel {

ENUM(DragVersion, Nearest, OneByOne, Long, Inertial);  // how a drag ends

// Moves its own rectangle, a strip of elements, step by step through that of its parent. Each step has two
// places of rest: with its element at the start of the view, or with the strip's end at the far edge.
class PageTurner final : public platform::Component, public platform::IDrag {
 public:
  static void Describe(platform::Description<PageTurner>);

  void Init(float widthInElement, int elementsCount, Ostrel::AxisToMove moveAxis, float offset);
  // Of elements that differ. An offset is the element's length less that of the view.
  void Init(std::vector<float> widthInElements, Ostrel::AxisToMove moveAxis, std::vector<float> offsets,
            float spacing, int steps);
  void RemoveAndAddPage(int index, float width, float offset);  // of elements that differ
  void RecalcPage();
  bool IsInitialized() const { return paging_.has_value(); }
  int PagesCount() const { return stepsCount; }
  int CurrentPage() const { return curStep; }

  // Before the first Init it waits for that.
  void MoveToPage(int page, Vestra::Callback<> onMoveEnd = {}, bool immediately = false,
                  bool resetHold = false);
  bool ToLeft() { return Turn(-1); }
  bool ToRight() { return Turn(1); }
  void CheckIfOutOfBorder();
  void Clear();

  Side2Move side = Side2Move::no;  // any other locks the steps, until a drag begins or a move ends
  platform::Event<> OnRecalculated;
  platform::Event<int, bool> OnGoToPage;  // and whether at once
  platform::Event<int> OnGoImaginary;     // during a drag: the page on which it would come to rest

 private:
  struct PagingBaseInfo {
    bool IsDiffElements;
    Ostrel::AxisToMove MoveAxis;
    std::vector<float> WidthInElements, Offsets;  // by step
    float Spacing;
    platform::Vector2 StartTransform = {};
  };

  void SetPaging(PagingBaseInfo info, int steps);
  bool IsVertical() const { return paging_->MoveAxis == AxisToMove::y; }
  bool BeginsAtRight() const;
  float Forward() const { return IsVertical() || BeginsAtRight() ? 1 : -1; }  // the way to later steps
  float Along(platform::Vector2 vector) const { return IsVertical() ? vector.y : vector.x; }
  const std::vector<float>& Places(HoldPosition hold) const { return pages[static_cast<int>(hold)]; }
  const std::vector<float>& Places() const { return Places(curHoldPosition); }
  float Place() const { return Along(Object().LocalPosition().XY()); }
  void SetPlace(float place);
  int NearestPage(float place) const;
  int PageUnderDrag() const;
  bool Turn(int steps);
  void ChooseHold(bool immediately);
  platform::Task<> Settle(float place, Vestra::Callback<> onMoveEnd);
  void Arrive(float place, const Vestra::Callback<>& onMoveEnd);
  void StopSettling();

  void OnBeginDrag(const platform::PointerEvent&) override;
  void OnDrag(const platform::PointerEvent& event) override;
  void OnEndDrag(const platform::PointerEvent&) override;
  float WithRubberBand(float place) const;
  void OnLateUpdate() override;

  int DragEndPowerCoef = 800;
  float DragEndMaxTime = 0.75f, PixesDeltaToStep = 50, friction = 0.98f;
  DragVersion verisonOfDrag = DragVersion::Nearest;
  bool active = true, cantSetLastHolder = false;
  platform::Ref<FadeContainer> fadeContainer;  // may be missing

  std::optional<PagingBaseInfo> paging_;
  std::array<std::vector<float>, 2> pages;  // along the axis, by hold and step
  int stepsCount = 0, curStep = 0;
  HoldPosition curHoldPosition = HoldPosition::fisrt;
  Vestra::Callback<> awaitedMove_;
  platform::Ptr<platform::Job> settling_;
  float curPower = 0;  // units a frame
  double startDragTime = 0;
  float startPoint = 0, imaginaryDelta = 0;  // units
  float realDelta = 0, deltaMove = 0;        // pixels: of the whole drag, and since it last turned round
};

// A page of the container below.
class PageSide final : public platform::Component {
 public:
  static void Describe(platform::Description<PageSide>);

  void Slide(float way, float unitsPerSecond, Vestra::Callback<> onMoveEnd);  // refused while it slides

 private:
  void OnUpdate() override;

  std::optional<float> endPoint;
  float speed = 1;
  Vestra::Callback<> OnMoveEnd;
};

// Its pages slide in and out by two buttons.
class PageContainer final : public platform::Component {
 public:
  static void Describe(platform::Description<PageContainer>);

  void OnLeftClick() { Turn(-1); }
  void OnRightClick() { Turn(1); }

 private:
  void OnWake() override;
  void Turn(int direction);

  float speed = 1, width = 50;
  std::vector<platform::Ref<PageSide>> pages;
  int currentPage = 0;
  bool isAnimating = false;
};

}  // namespace Ostrel
