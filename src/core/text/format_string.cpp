/*
 * Fills the places in square brackets of a text with values from a JSON parameter. Each pass
 * replaces the innermost places, and further passes fill what the values brought or what lay
 * around them. A place is split at its bars: the first part names the value, the others say how a
 * number or a word is to be inflected. The kind of the value then chooses between the two.
 */
#include "core/text/format_string.h"

#include <array>
#include <cmath>
#include <vector>

#include "city/config/languages/inflections.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

namespace {

// A value may itself bring places, which the next pass fills. One that brings its own place would never end.
constexpr int mostPasses = 20;
// Compared before a pass, so the last pass may still carry the text beyond it.
constexpr std::size_t mostBytes = 100'000;

constexpr std::string_view insideSentence = "inside";

using Parts = std::vector<std::string_view>;

// Gives at least one part, even for empty text, so callers may read parts[0] unasked. "a|" gives
// "a" and an empty part. The parts are views and must not outlive the text.
Parts Split(std::string_view text) {
  Parts parts;
  for (std::size_t at = 0; at <= text.size();) {
    const std::size_t end = std::min(text.find('|', at), text.size());
    parts.push_back(text.substr(at, end - at));
    at = end + 1;
  }
  return parts;
}

std::string SpecialLetter(std::string_view name) {
  // Paired by position: a change to one string needs the same change in the other. The "(" at
  // index 3 gives "[".
  static constexpr std::string_view escapes = "ntr()-=", letters = "\n\t\r[]|#";
  if (name.size() < 2) return {};
  const std::size_t found = escapes.find(name[1]);
  if (found != std::string_view::npos) return {letters[found]};
  Vestra::Report::Error(Format("'{}' not found in specSymbols.", name[1]), 1);
  return {};
}

// 0: one, 1: few, 2: many, as Russian counts.
int PluralIndex(std::int64_t number) {
  // So 21 gives 0, 22 gives 1 and 25 gives 2. The teens are caught by the first test, before the
  // last digit counts: 112 gives 2, not 1.
  const std::int64_t r = number % 100, d = r % 10;
  if ((r >= 5 && r <= 20) || d == 0 || d > 4) return 2;
  return d == 1 ? 0 : 1;
}

// As Arabic counts. 0: zero, 1: one, 2: two, 3: few, 4: many, 5: other.
int ArabicIndex(std::int64_t number) {
  if (number >= 0 && number <= 2) return static_cast<int>(number);
  const std::int64_t r = number % 100;
  // So 103 gives 3, 111 gives 4, and 102 gives 5, as 100 does.
  return r < 3 ? 5 : r <= 10 ? 3 : 4;
}

// The number of parts, with the name among them, chooses the rule. "n|house|houses" has three, so
// 1 gives "house" and 5 gives "houses". A count without a case leaves the bare number.
std::string TextForNumber(std::int64_t number, const Parts& parts) {
  std::string text = "#";
  switch (parts.size()) {
    case 2:
      text = Inflections::InflectExpression(parts[1], {}, {}, PluralIndex(number));
      break;
    case 3:
      // Languages written without spaces take the last form even for 1.
      text = parts[number != 1 || IsWithoutSpaces(Inflections::Grammar()) ? 2 : 1];
      break;
    case 4:
      text = parts[1 + PluralIndex(number)];
      break;
    case 5:
      // Three forms as above, and a fifth part for zero and below.
      text = parts[number < 1 ? 4 : 1 + PluralIndex(number)];
      break;
    case 7:
      text = parts[1 + ArabicIndex(number)];
      break;
  }
  const std::string digits = std::to_string(number);
  // Each "#" becomes the number, and the search goes on behind the digits just put in: "# of #"
  // with 12 gives "12 of 12".
  for (std::size_t at = text.find('#'); at != std::string::npos; at = text.find('#', at + digits.size())) {
    text.replace(at, 1, digits);
  }
  return text;
}

// "Cottage" begins small inside a sentence; "TV tower" keeps its capitals.
std::string WithSmallBeginning(std::string word) {
  const auto isCapital = [&](std::size_t at) {
    return at < word.size() && word[at] >= 'A' && word[at] <= 'Z';
  };
  // Only A to Z are changed; a word that begins with any other letter comes back as it was.
  if (isCapital(0) && !isCapital(1)) word[0] = static_cast<char>(word[0] - 'A' + 'a');
  return word;
}

std::string TextForWord(const std::string& word, const Parts& parts, const JsonValue& param) {
  if (parts.size() == 1) return word;
  if (parts[1] == insideSentence) return WithSmallBeginning(word);
  if (param.Kind() == JsonKind::Object) {
    // A second part that is a key of the parameter is taken as a count before it is tried as an
    // inflection. The word then agrees with that number.
    if (const JsonValue* count = param.AsObject().Find(parts[1])) {
      const int index = PluralIndex(count->ToLong());
      const auto form = index == 0 ? Inflections::FORM_SINGULAR : Inflections::FORM_PLURAL;
      return Inflections::InflectExpression(word, {}, form, index);
    }
  }
  const std::string_view inf = parts[1].empty() ? Inflections::MAIN_INFLECTION : parts[1];
  // Singular unless the third part says something else; a missing or empty one counts as singular.
  const bool isSingular = parts.size() < 3 || parts[2].empty() || parts[2] == Inflections::FORM_SINGULAR;
  return Inflections::InflectExpression(word, inf,
                                        isSingular ? Inflections::FORM_SINGULAR : Inflections::FORM_PLURAL);
}

std::string FillPlace(std::string_view place, const JsonValue& param, bool isSimpleType) {
  const Parts parts = Split(place);
  if (parts[0].starts_with('\\')) return SpecialLetter(parts[0]);
  const JsonValue* value = &param;
  // With a simple type the parameter itself is the value, whatever name the place gives. Otherwise
  // a name that is not found leaves the place empty.
  if (!isSimpleType) {
    value = param.Kind() == JsonKind::Object ? param.AsObject().Find(parts[0]) : nullptr;
  }
  if (!value) return {};
  switch (value->Kind()) {
    case JsonKind::Text:
      return TextForWord(value->AsText(), parts, param);
    case JsonKind::Whole:
      return TextForNumber(value->AsWhole(), parts);
    case JsonKind::Fraction:
      // Rounded up, so 2.1 is shown and inflected as 3.
      return TextForNumber(static_cast<std::int64_t>(std::ceil(value->AsNumber())), parts);
    case JsonKind::Bool:
      return TextForNumber(value->AsBool(), parts);
    default:
      return {};
  }
}

// Replaces the innermost places of the text by what fill(place) gives. False when there is none.
template <class Fill>
bool FillInnermost(std::string& text, Fill fill) {
  std::string filled;
  std::size_t done = 0;
  for (std::size_t close = text.find(']'); close != std::string::npos; close = text.find(']', close + 1)) {
    // The nearest bracket before this one decides. In "[a|[b]]" the first "]" meets a "[" and is
    // filled; the second meets a "]", so its place waits for the next pass.
    const std::size_t open = text.find_last_of("[]", close == 0 ? 0 : close - 1);
    if (close == 0 || open == std::string::npos || open < done || text[open] != '[') continue;
    filled.append(text, done, open - done);
    filled += fill(std::string_view(text).substr(open + 1, close - open - 1));
    done = close + 1;
  }
  if (done == 0) return false;
  // The text is replaced only now, because fill was given views into it. Whatever follows the last
  // filled place is added first.
  text = std::move(filled.append(text, done));
  return true;
}

}  // namespace

std::string Utils::FormatString(std::string_view data, const JsonValue& param, bool isSimpleType) {
  const auto fill = [&](std::string_view place) { return FillPlace(place, param, isSimpleType); };
  std::string text(data);
  // With a = "[b]" and b = "x", "[a]" becomes "[b]" and then "x"; the third pass finds no place
  // and ends the loop.
  for (int pass = 0; pass < mostPasses && text.size() < mostBytes; ++pass) {
    if (!FillInnermost(text, fill)) break;
  }
  return text;
}

std::string Utils::WithoutPlaces(std::string text) {
  // Filling with nothing removes a place together with its brackets: "Hi [name]!" becomes "Hi !".
  FillInnermost(text, [](std::string_view) { return std::string_view(); });
  return text;
}

}  // namespace Ostrel
