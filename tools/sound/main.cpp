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
    const std::string wav = engine::EncodeWav(tools::Perform(recipe), tools::kSampleRate);
    tools::WriteFile(arguments[2], wav);
    if (count == 4) {
      recipe.clear();
      recipe.seekg(0);
      tools::WriteFile(arguments[3], tools::Recordings().ListOf(tools::LinesOf(recipe)));
    }
    return 0;
  } catch (const tools::RecipeError& error) {
    std::cerr << arguments[1] << ":" << error.line << ": " << error.what() << "\n";
  } catch (const std::exception& error) {
    std::cerr << "nimbra-sound: " << error.what() << "\n";
  }
  return 1;
}
