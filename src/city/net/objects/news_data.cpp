/*
 * Maps the server's JSON for news and stickers onto fields, and interprets some of it only on
 * demand. Type names are kept as text, so an unknown one does not spoil the reading of the list
 * and raises only when Type() is called.
 */
#include "city/net/objects/news_data.h"

#include "platform/object/described.h"
#include "platform/object/errors.h"

namespace Ostrel {

using namespace platform;

namespace {

template <class E>
E Parse(std::string_view name) {
  E value;
  if (!FromName(name, value)) Raise("The news know no type \"{}\"", name);
  return value;
}

}  // namespace

// The names in the JSON are those of the fields with a small first letter: EntityId is read from
// "entityId".
DESCRIBE(NewsItemData::ActionParams) {
  SMALL_FIRST_LETTERS();
  FIELDS(Url, EntityId, Tutorial);
}
DESCRIBE(NewsItemData::ActionData) {
  FIELD(typeString).Named("type");
  FIELD(Params).Named("params");
}
DESCRIBE(NewsItemData) {
  FIELD(Id).Named("id");
  FIELD(ImageUrl).Named("image");
  FIELD(MessageKey).Named("message");
  FIELD(Action).Named("action");
  FIELD(typeString).Named("type");
  FIELD(awardsResources).Named("awards");
}
DESCRIBE(NewsData) {
  SMALL_FIRST_LETTERS();
  FIELDS(Items, Read, Awarded);
}

NewsItemData::ActionType NewsItemData::ActionData::Type() const { return Parse<ActionType>(typeString); }
NewsItemData::NewsType NewsItemData::Type() const { return Parse<NewsType>(typeString); }

// The list is converted at the first call and the result is kept. An item without awards gives an
// empty optional and does not raise.
const std::optional<Resources>& NewsItemData::Awards() {
  if (!awards_ && awardsResources) awards_ = ToGameResources(*awardsResources);
  return awards_;
}

DESCRIBE(StickerbookData) {
  FIELD(IsLocked).Named("locked");
  FIELD(CurrentStage).Named("current_stage");
  FIELD(StageScore).Named("stage_score");
  FIELD(AwardedStages).Named("awarded_stages");
  FIELD(AwardedCollections).Named("awarded_collections");
  FIELD(LearnedStickers).Named("learned_stickers");
  FIELD(AchievedStickers).Named("achieved_stickers");
  FIELD(UnseenStickers).Named("unseen_stickers");
  FIELD(UnpastedStickers).Named("unpasted_stickers");
}

}  // namespace Ostrel
