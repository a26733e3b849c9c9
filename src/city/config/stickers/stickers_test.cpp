/*
 * Loads a small pair of sticker tables and checks the lookups, the derived lists and the
 * validation of both the stickers and the book.
 */
#include "city/config/database/testing.h"
#include "city/config/stickers/stickerbook_data.h"
#include "city/config/stickers/stickers_db.h"

using namespace platform;
using namespace Ostrel;
using namespace Ostrel::Stickerbook;

TEST_CASE_FIXTURE(TablesWorld,
                  "stickers belong to quests and entities, and lie in the collections of the book") {
  Load({{"stickers.xml", R"(<stickers>
          <sticker id="1"><type>entity</type><entityId>11</entityId><questId>101</questId></sticker>
          <sticker id="2"><type>entity</type><entityId>11</entityId><trigger>complete_quest</trigger>
            <questId>101</questId></sticker>
          <sticker id="3"><trigger>complete_quest</trigger><questId>101</questId></sticker></stickers>)"},
        {"stickerbook.xml", R"(<stickerbook><stages><stage id="5"/><stage id="2"/></stages><collections>
          <collection id="1"><category>super_events</category>
            <elements><element><stickerId>1</stickerId></element></elements></collection>
          <collection id="2"><category>map_objects</category><elements>
            <element><stickerId>2</stickerId><comingSoon>1</comingSoon></element><element/></elements></collection>
          <collection id="3"><category>map_objects</category></collection></collections></stickerbook>)"}});
  // Sticker 1 names quest 101 too but lacks the complete_quest trigger; sticker 3 has both but
  // comes after 2.
  CHECK(tables.StickersDB->TryGetStickerForQuest(101)->Id == 2);
  CHECK(!tables.StickersDB->TryGetStickerForCollection(1));
  CHECK_THROWS_AS(tables.StickersDB->Validate(), ValidateException);
  // Sticker 3 has no entity and so does not clash.
  CHECK(TakeErrors() == std::vector<std::string>{"Stickers [1,2] have same entityId"});

  const StickerbookData& book = *tables.StickerbookData;
  CHECK(book.LastStageId == 2);
  // Collections are sorted by category, and map_objects comes before super_events, so sticker 2 of
  // collection 2 precedes sticker 1.
  CHECK(book.StickerIds == std::vector{2, 1});
  // CategoryTypes is filled before that sort and keeps the file's order.
  CHECK(book.CategoryTypes.front() == StickerbookCategoryType::SuperEvents);
  CHECK(book.TryGetCollection(1)->CanBeFinished);
  // Collection 2 has a coming-soon element, and collection 3 has no elements.
  CHECK_FALSE((book.TryGetCollection(2)->CanBeFinished || book.TryGetCollection(3)->CanBeFinished));
  CHECK_THROWS_AS(book.Validate(), ValidateException);
  // Only the empty element fails; the one before it has a sticker.
  CHECK(TakeErrors() == std::vector<std::string>{"No stickerId for element in collection 2"});
}
