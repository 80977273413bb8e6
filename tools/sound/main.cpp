/*
 * Writes the sound of a recipe to a WAV file and, if a third path is given, a list for its spoken
 * lines, reporting a faulty recipe as "FILE:LINE: why" with exit code 1 and wrong usage with 2.
 */
#include <fstream>
#include <iostream>

#include "engine/media/Wav.h"
#include "tools/WriteFile.h"
#include "tools/sound/Recipe.h"
#include "tools/voice/Speech.h"

int main(int count, char** arguments) {
  if (count != 3 && count != 4) {
    std::cerr << "usage: nimbra-sound RECIPE OUT.wav [SPOKEN.tsv]\n";
    return 2;
  }
  try {
    std::ifstream recipe(arguments[1]);
    if (!recipe) throw tools::RecipeError(0, "can't be read");
    const tools::Samples sound = tools::Perform(recipe);
    // Perform has read to the end, which leaves the stream failed; without this, seekg would do
    // nothing.
    recipe.clear();
    recipe.seekg(0);
    const std::vector<tools::SpokenLine> lines = tools::LinesOf(recipe);
    const std::string_view genre = lines.empty() ? "" : engine::kSpeechGenre;
    tools::WriteFile(arguments[2], engine::EncodeWav(sound, tools::kSampleRate, 1, genre));
    if (count == 4) tools::WriteFile(arguments[3], tools::Recordings().ListOf(lines));
    return 0;
  } catch (const tools::RecipeError& error) {
    std::cerr << arguments[1] << ":" << error.line << ": " << error.what() << "\n";
  } catch (const std::exception& error) {
    std::cerr << "nimbra-sound: " << error.what() << "\n";
  }
  return 1;
}
