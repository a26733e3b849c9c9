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

void Introduce(const std::string& name, int picture);  // as the garden knows him

}  // namespace Vestra::TownProfile
