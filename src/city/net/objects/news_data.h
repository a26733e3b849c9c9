#pragma once

#include <optional>
#include <vector>

#include "city/config/resource.h"

// News, mail and the book of stickers as the server describes them when a session opens.
namespace Ostrel {

class NewsItemData {
 public:
  static void Describe(platform::Description<NewsItemData>);
  INNER_ENUM(NewsType, Update, Default, Award);
  INNER_ENUM(ActionType, OpenCommunity, ShowEntity, StartTutorial);

  struct ActionParams {
    static void Describe(platform::Description<ActionParams>);
    std::string Url;
    std::optional<int> EntityId;
    std::string Tutorial;
  };
  struct ActionData {
    static void Describe(platform::Description<ActionData>);
    std::string typeString;
    ActionParams Params;
    ActionType Type() const;  // raises when there is no such type
  };

  int Id = 0;
  std::string ImageUrl;
  std::string MessageKey;
  std::optional<ActionData> Action;                               // of its button
  NewsType Type() const;                                          // raises when there is no such type
  bool HasAwards() const { return awardsResources.has_value(); }  // also with an empty list
  const std::optional<Resources>& Awards();

 private:
  std::string typeString;
  std::optional<std::vector<AwardData>> awardsResources;
  std::optional<Resources> awards_;
};

struct NewsData {
  static void Describe(platform::Description<NewsData>);
  std::vector<NewsItemData> Items;
  std::vector<int> Read, Awarded;  // ids
};

// Of stages, collections and stickers by their ids.
struct StickerbookData {
  static void Describe(platform::Description<StickerbookData>);
  bool IsLocked = false;
  int CurrentStage = 0, StageScore = 0;
  std::vector<int> AwardedStages, AwardedCollections;
  std::vector<int> LearnedStickers, AchievedStickers, UnseenStickers, UnpastedStickers;
};

}  // namespace Ostrel
