// Reads a skeleton's JSON in all the forms that lessons of several years bring.
#pragma once

#include <set>
#include <string>

#include "engine/io/Json.h"
#include "engine/motion/skeleton/Atlas.h"
#include "engine/motion/skeleton/Rig.h"

namespace engine {

// Throws when there is no skeleton to be made of it. What is merely unknown, or has no picture, is
// left out, with one line in the log for all of it.
Rig ReadRig(const Json& file, const Atlas& atlas);
// The rig with the file's animations, too. They come before its own, and so replace some.
Rig WithAnimations(Rig rig, const Json& file);

// --- Shared by the readers of the two halves of the file ---

using LeftOut = std::set<std::string>;

// The default skin is worn. What it lacks comes from the others, in the order of the file.
struct Skin {
  std::string name;
  const Json* slots;  // slot, name, attachment
};
std::vector<Skin> SkinsOf(const Json& file);
// Whose deform keys move an attachment: those of that skin and name.
std::string DeformSource(const std::string& skin, const std::string& attachment);

void ReadAnimations(const Json& file, Rig& rig, LeftOut& leftOut);

// A short file can ask for one long list times another. Throws when that is beyond all real ones.
void CheckProduct(size_t these, size_t those);
// The same for names: `searched` is the length of all lists in which one was looked up so far.
void CountSearch(size_t& searched, size_t length);

std::vector<float> NumbersOf(const Json& list);
Color ColorOf(const Json& text);

}  // namespace engine
