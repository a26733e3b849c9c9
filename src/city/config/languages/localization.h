#pragma once

#include "city/config/languages/language.h"
#include "city/config/resource_type.h"
#include "core/reactive/read_only_property.h"
#include "core/results/singletons.h"
#include "platform/data/json_object.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"

namespace Ostrel {

class EntityData;
class ItemResource;

// A key with the values for its places.
struct LocParams {
  std::string Key;
  platform::JsonValue Substitutions;  // one value, or an object with a member for each place
};

// The texts of the city. Every word of a text that begins with "#" is a key and stands for its translation.
class Localization final : public Vestra::SingletonBehaviour<Localization> {
 public:
  static void Describe(platform::Description<Localization>);

  // --- Texts

  // What has no translation shows itself. `inf` and `mode` are the grammatical form, as in Inflections.
  static std::string Loc(std::string_view key, std::string_view inf = "main",
                         std::string_view mode = "singular", bool needInflection = true);
  // With values in its places: a number, a text or key, an InflectionClass, or an object that names the
  // places.
  static std::string LocEx(std::string_view key, const platform::JsonValue& param = {},
                           std::string_view form = "singular");
  static std::string LocEx(const LocParams& parameters);
  static std::string LocNumber(int number) { return Loc(std::to_string(number)); }
  static std::string_view GetComma();  // between the items of a list
  static std::string_view GetDot();

  // A value for LocEx that is a word in a form of its own.
  struct InflectionClass {
    std::string expression;  // a text or key
    std::string inf = "main";
    std::string mode = "singular";
    int russianForm = -1;
    operator platform::JsonValue() const;
  };

  // --- Names of what the configuration holds, in text_keys.cpp

  static std::string GetEntityNameTag(int entityId);
  static std::string GetEntityName(int entityId);
  static std::string GetItem(int itemDataId);
  static std::string GetSkin(int skinDataId);
  static std::string GetCharacterNameTag(std::string_view characterId);  // empty for an unknown one
  static std::string GetResourceTag(AwardType type, std::optional<int> id = {});
  static std::string GetResourceTag(const ResourceType& res);  // of what an item places, the very name
  static std::string GetResourceLoc(const ResourceType& res, int count);
  static std::string LocItem(int itemId, int count);  // "Plank × 3"
  static std::string LocItem(const ItemResource& r);
  static std::string GetTillDate(platform::DateTime date);

  // The first thing that the player lacks for an entity.
  struct NeedTag {
    std::string unlockNeed, unlockTitle;
  };
  static NeedTag GetNeedTag(const EntityData& data, bool hint);

  // --- The language

  static constexpr Language DefaultLanguage = Language::English;
  static constexpr std::string_view SAVE_LANG_KEY = "SAVE_LANG_KEY";
  static constexpr bool IsChinaDevice = false;  // of the build: some texts and names are filtered there

  static const Vestra::ReadOnlyRxProperty<Language>& CurrentLanguage();
  static Language GetUserLanguage();  // the one that was chosen, else that of the device

  // Fetches the texts first; without them everything stays as it is, and the task raises.
  static platform::Task<> SetCurrentLanguage(Language language);
  static platform::Task<> SyncLanguage();  // fetches the newest texts of the present language
  static void SyncMergeLanguage();         // the merge game speaks the city's language
  static void SetMergeLanguage(Language language);
  // The player has changed the merge game's language: the city begins with the same one next time.
  static void FollowMergeLanguage();

  // Takes over the texts of a language file; raises, and keeps the old ones, when it is none.
  static void ReadTexts(Language language, std::string_view content);
  // Texts that stand before those of the file: {"English": {"#KEY": "text"}}.
  static void UpdateDictionaryExt(const platform::JsonObject& data);

  // Begins with the language of the user and the texts that ship with the program.
  static void Start();

 protected:
  void OnWake() override;
  void OnDestroy() override;
};

}  // namespace Ostrel
