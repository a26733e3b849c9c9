#pragma once

#include <map>

#include "city/config/stickers/stickerbook_data.h"
#include "platform/scenes/scene_object.h"
#include "platform/stream/event.h"

namespace platform {
class Button;
class Image;
class Template;
class Text;
}  // namespace platform

namespace Ostrel {

class LocalizationComponent;

// The way into one collection, with a mark for news and how far its buildings are.
class CollectionTab final : public platform::Component {
 public:
  static void Describe(platform::Description<CollectionTab>);

  void UpdateView(int collectionId);
  void UpdateNotifier();
  void Setcomple(int collectionId);
  void NoShow();  // the book has no collection for it
  void OnButtonClick() { OnClick(*this); }

  int CollectionId = 0;
  platform::Ref<platform::Button> button;
  platform::Event<CollectionTab&> OnClick;

 private:
  platform::Ref<platform::SceneObject> completing, completion, notifierContainer;
  platform::Ref<platform::Text> completingText;
  platform::Ref<platform::Image> iconImage;
  platform::Ref<LocalizationComponent> nameText;
};

// The tabs of one category, made as they are needed.
class CollectionTabsLayout final : public platform::Component {
 public:
  static void Describe(platform::Description<CollectionTabsLayout>);

  void UpdateView(Stickerbook::StickerbookCategoryType category, std::optional<int> selected, bool animate);
  void OnAnimViewHided();  // the old row has gone
  void UpdateNotifier(int collectionId);
  void OnTabClickByID(int id);

  std::optional<int> selectedCollectionId;
  platform::Event<int> OnTabClicked;

 private:
  CollectionTab& TabAt(std::size_t index);

  platform::Ptr<platform::Template> tabPrefab;
  Stickerbook::StickerbookCategoryType categoryType{};
  std::vector<platform::Ref<CollectionTab>> tabs;
  std::map<int, platform::Ref<CollectionTab>> tabsById;
};

// Sums up the collections of a category, and leads to the one in which there is most to do.
class CategoryButton final : public platform::Component {
 public:
  static void Describe(platform::Description<CategoryButton>);

  void Init(Stickerbook::StickerbookCategoryType categoryType);
  void UpdateView();
  platform::Event<platform::Ptr<Stickerbook::StickerbookCollection>> OnClick;

 private:
  platform::Ref<platform::Button> button;
  platform::Ref<platform::Image> iconImage;
  platform::Ref<LocalizationComponent> nameTextField;
  platform::Ref<platform::Text> countAllTextField, countPastedTextField;
  platform::Ref<platform::SceneObject> notifierContainer;

  Stickerbook::StickerbookData::CollectionList collections;
  platform::Ptr<Stickerbook::StickerbookCollection> collectionToOpen;
};

// A part of a price, dimmed until the player has it.
class UnlockPriceItem final : public platform::Component {
 public:
  static void Describe(platform::Description<UnlockPriceItem>);

  void Init(const Resource& resource, float brightness);
  void PlayAchieved();
  bool HaveResource = false;

 private:
  platform::Ref<platform::Image> iconImage;
  platform::Ref<platform::SceneObject> haveIcon;
};

}  // namespace Ostrel
