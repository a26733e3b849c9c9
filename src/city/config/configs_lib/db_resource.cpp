/*
 * Parses the dates of table rows when first asked for, and tells which fields of an amount are
 * read from its element.
 */
#include "city/config/configs_lib/db_resource.h"

#include "platform/object/described.h"
#include "platform/object/errors.h"

namespace ConfigsLib {

using namespace platform;

std::optional<DateTime> ReadDate(const std::string& text, std::optional<DateTime>& readBefore) {
  if (!readBefore && !text.empty()) {
    DateTime date;
    if (!date.Unspell(text)) Raise("\"{}\" is no date", text);
    readBefore = date.ToUtc();
  }
  return readBefore;
}

DESCRIBE(DbResource) {
  SMALL_FIRST_LETTERS();
  FIELDS(Type, Count, MaxPrice, Growth_rate, Probability, ProbabilityNeed, ItemId, Id);
  FIELD(DateStartString).Named("dateStart");
  FIELD(DateFinishString).Named("dateFinish");
  // The text takes the name dateStart, so the parsed date of that name stays out.
  FIELD(dateStart).NotInText();
  FIELD(dateFinish).NotInText();
}

}  // namespace ConfigsLib
