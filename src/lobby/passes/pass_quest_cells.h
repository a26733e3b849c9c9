/*
 * Declares a common base for pass rows and one row for each of three kinds of pass. CanShow picks
 * the row by the type of the group's first quest, and the base leads its button to OnClickShow.
 */
#pragma once

#include "merge/quests/list/quest_list.h"

// The rows by which the passes stand in the list of orders. The widgets on them fill themselves.
namespace Vestra {

class PassQuestCell : public QuestListCell {
 public:
  static void Describe(platform::Description<PassQuestCell>);
  // Final and empty: a derived row can't draw anything from the group it is given.
  void SetData(const QuestGroup&) final {}

 protected:
  virtual void OnClickShow() = 0;  // the popups are gone

 private:
  // Final, so that a derived row can't lose the button's wiring by overriding it; its own
  // behaviour belongs in OnClickShow.
  void OnWake() final;

  platform::Ref<platform::Button> _buttonShow;
};

class OpenSeasonScrollerCellItemView final : public PassQuestCell {
 public:
  static void Describe(platform::Description<OpenSeasonScrollerCellItemView>);
  // The type is enough here, as no event key is compared; LobbyEventPassQuestCellItemView needs
  // both.
  bool CanShow(const QuestGroup& group) const override { return group.First().As<SeasonProgressVisible>(); }

 private:
  void OnClickShow() override;
};

class LobbyEventPassQuestCellItemView final : public PassQuestCell {
 public:
  static void Describe(platform::Description<LobbyEventPassQuestCellItemView>);
  bool CanShow(const QuestGroup& group) const override;

 private:
  void OnClickShow() override;
};

class PeriodicalEventScrollerCellItemView final : public PassQuestCell {
 public:
  static void Describe(platform::Description<PeriodicalEventScrollerCellItemView>);
  bool CanShow(const QuestGroup& group) const override {
    return group.First().As<PeriodicalEventProgressVisible>();
  }

 private:
  void OnClickShow() override;
};

}  // namespace Vestra
