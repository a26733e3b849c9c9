#pragma once

#include <optional>
#include <string>

// The player is one person in the town and in the garden. What he is called and looks like in one of them
// holds in the other, until he has chosen there, too.
namespace Vestra::TownProfile {

void NoteNameChosen();     // in the town
std::string ChosenName();  // there; empty until he has given himself one
std::optional<int> ChosenPicture();

// How he appears in the garden.
std::string ShownName();
int ShownPicture();

// Another name in the garden has its price after the first changes. The save knows of it before anybody else
// does: the program may be stopped, or the connection lost, before it is paid.
int PriceOfName();
void NoteUnpaidName(const std::string& name);
void TakePaidName(const std::string& name, int picture);
void FinishRenaming();  // of which the answer was lost

void Introduce(const std::string& name, int picture);  // as the garden is about to know him

}  // namespace Vestra::TownProfile
