/*
 * Gives drawing tests a screen of 4 by 4 cells and a way to write and read pictures as text.
 * Letters turn into pixels for test images, and the middles of the cells turn back into letters
 * for comparing. Show puts content on a canvas, and Seen draws it and reads it back.
 */
#pragma once

#include <GLES3/gl3.h>

#include <string>

#include "engine/core/Assets.h"
#include "engine/draw/Display.h"
#include "engine/draw/PictureFile.h"
#include "tests/stage/engine/StageTest.h"

namespace engine {

// Small pictures as text: a letter for each pixel, and "/" between the rows.
class DrawTest : public StageTest {
 protected:
  // A dot is opaque black and an underscore is fully transparent. Any two colours differ by more
  // than the 12 that LetterOf allows, so a pixel matches one letter at most.
  static constexpr std::pair<char, Rgba> kLetters[] = {
      {'.', {0, 0, 0, 255}},     {'R', {255, 0, 0, 255}},   {'G', {0, 255, 0, 255}},
      {'B', {0, 0, 255, 255}},   {'Y', {255, 255, 0, 255}}, {'W', {255, 255, 255, 255}},
      {'r', {128, 0, 0, 255}},   {'g', {0, 128, 0, 255}},   {'w', {128, 128, 128, 255}},
      {'o', {128, 128, 0, 255}}, {'_', {0, 0, 0, 0}},       {'v', {128, 140, 210, 255}}};
  static constexpr int kCell = 20;  // the screen is 4 by 4 cells

  DrawTest() { stage->SetScreenSize(glm::ivec2(4 * kCell)); }

  // Each letter becomes a square of `cell` pixels.
  static Pixels Picture(const std::string& text, int cell = kCell) {
    // Without a "/" find returns the largest size_t, and the minimum makes the whole text one row.
    const int columns = std::min(text.find('/'), text.size());
    // "RG/BY" has 2 columns and (5 + 1) / (2 + 1) = 2 rows.
    Pixels pixels(glm::ivec2(columns, (text.size() + 1) / (columns + 1)) * cell);
    for (int y = 0; y < pixels.size.y; ++y) {
      for (int x = 0; x < pixels.size.x; ++x) {
        for (const auto& [letter, color] : kLetters) {
          // A row takes columns + 1 characters because of its "/", so rows must be equally long.
          if (letter == text[y / cell * (columns + 1) + x / cell]) pixels.At(x, y) = color;
        }
      }
    }
    return pixels;
  }

  static void DefinePicture(const std::string& name, const std::string& text) {
    BuiltIn().Define(name + ".png", EncodePng(Picture(text)));
  }

  static char LetterOf(Rgba pixel) {
    const auto vector = [](Rgba c) { return Vec4(c.r, c.g, c.b, c.a); };
    for (const auto& [letter, color] : kLetters) {
      if (glm::distance(vector(pixel), vector(color)) < 12) return letter;
    }
    return '?';
  }

  // The middles of 4 by 4 cells.
  static std::string Letters(const Pixels& pixels) {
    std::string text;
    for (int i = 0; i < 16; ++i) {
      // For i = 5 the cell is (1, 1), and 3 * 80 / 8 = 30 is its middle.
      const glm::ivec2 at = (glm::ivec2(i % 4, i / 4) * 2 + 1) * pixels.size / 8;
      if (i > 0 && i % 4 == 0) text += '/';
      text += LetterOf(pixels.At(at.x, at.y));
    }
    return text;
  }

  static std::string Seen() {
    const Pixels pixels = TakePicture();
    EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
    return Letters(pixels);
  }

  // On a canvas of one unit a pixel, in place of what was shown before.
  SceneObject* Show(const std::string& content) {
    if (shown_) shown_->Destroy();
    shown_ =
        Screen("<Object><Canvas name='Canvas' match='pixels'>" + content + "</Canvas></Object>");
    // Content that fails to load throws here with its own message, before a test follows an empty
    // reference.
    if (!shown_) throw std::runtime_error(errors.back());
    Frames();
    return shown_;
  }

 private:
  // Becomes empty when a test destroys the canvas itself, so the next Show does not destroy it
  // twice.
  Ref<SceneObject> shown_;
};

}  // namespace engine
