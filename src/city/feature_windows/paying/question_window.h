#pragma once

#include "city/windows/base_window.h"

namespace Ostrel {

// The data of a window that owes somebody exactly one answer.
template <class Answer, Answer refusal>
struct QuestionData : DefaultWindowInitializer {
  QuestionData(std::string_view prefabPath, Vestra::Callback<Answer> onResult)
      : DefaultWindowInitializer(prefabPath), OnResult(std::move(onResult)) {}

  Vestra::Callback<Answer> OnResult;
  // Nobody needs the answer any more, and the window closes.
  platform::SignalStream Ends = platform::Silent();
  void OnDropped() const { OnResult(refusal); }
};

// The answer that a window still owes. Whatever it is told after the first is dropped.
template <class Answer, Answer refusal>
class OwedAnswer {
 public:
  void Owe(BaseWindow& window, const QuestionData<Answer, refusal>& question) {
    onResult_ = question.OnResult;
    question.Ends.First().Subscribe(window, [&window] { window.Close(); });
  }
  bool IsOwed() const { return static_cast<bool>(onResult_); }
  void Give(Answer answer = refusal) { std::exchange(onResult_, {})(answer); }

 private:
  Vestra::Callback<Answer> onResult_;
};

}  // namespace Ostrel
