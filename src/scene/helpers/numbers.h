#pragma once

#include <cstdint>
#include <vector>

namespace Vestra::AppUtils {

// a + (a + d) + (a + 2d) ..., n numbers in all.
constexpr int GetArithmeticalProgression(int a, int d, int n) {
  return static_cast<int>(std::int64_t{n} * (2 * std::int64_t{a} + (std::int64_t{n} - 1) * d) / 2);
}

// Appends the second list to the first.
template <class T>
std::vector<T>& SumList(std::vector<T>& list1, const std::vector<T>& list2) {
  list1.insert(list1.end(), list2.begin(), list2.end());
  return list1;
}
template <class T>
std::vector<T> SumList(const std::vector<std::vector<T>>& lists) {
  std::vector<T> sum;
  for (const std::vector<T>& list : lists) SumList(sum, list);
  return sum;
}

// Numbers as numbers or enumerations of another type.
template <class T, class Number>
std::vector<T> ToListType(const std::vector<Number>& numbers) {
  std::vector<T> list;
  for (const Number number : numbers) list.push_back(static_cast<T>(number));
  return list;
}

// Tenths as whole numbers.
inline std::vector<int> FloatToInt10(const std::vector<float>& values) {
  std::vector<int> tenths;
  for (const float value : values) tenths.push_back(static_cast<int>(value * 10));
  return tenths;
}

}  // namespace Vestra::AppUtils
