#include "nimbra/games/sentence/CreatWord.h"

#include <ranges>

#include "engine/core/Fields.h"
#include "engine/ui/Text.h"

namespace nimbra {
namespace {

constexpr int kRoomForLines = 3;

}  // namespace

void CreatWord::Describe(Fields& fields) {
  fields("StartPo", StartPo)("WordTextPrefab", WordTextPrefab)("PiecePrefab", PiecePrefab);
  fields("Plate", Plate)("space", space)("LineHeight", LineHeight)("MinWordSize", MinWordSize);
  fields("LayoutScale", LayoutScale)("KeepsEmptyWords", KeepsEmptyWords);
}

std::vector<std::string> CreatWord::WordsOf(const std::string& sentence) {
  std::vector<std::string> words;
  for (const auto word : std::views::split(sentence.substr(0, sentence.find('.')), ' '))
    words.emplace_back(word.begin(), word.end());
  return words;
}

Refs<AroundWord> CreatWord::ShowSentence(const std::string& sentence) {
  for (AroundWord* piece : std::exchange(MovingText, {})) {
    piece->ResoultTarget->Destroy();
    piece->object->Destroy();
  }

  std::vector<Line> lines(1);
  Refs<AroundWord> worded;
  for (const std::string& word : WordsOf(sentence)) {
    if (word.empty() && !KeepsEmptyWords) continue;
    AroundWord* piece = DealWordText(word);
    if (lines.back().length + RoomOf(*piece) >= object->Size().x) lines.emplace_back();
    lines.back().pieces.push_back(piece);
    lines.back().length += RoomOf(*piece);
    if (!word.empty()) worded.push_back(piece);
  }

  const int count = lines.size();
  const float top =
      StartPo->LocalPosition().y - std::max(kRoomForLines - count, 0) * LineHeight / 2;
  for (int i = 0; i < count; ++i) Place(lines[i], top - i * LineHeight);
  FitLines(count, top - (count - 1) * LineHeight);
  for (AroundWord* piece : MovingText) piece->object->MoveToLast();  // over all slots
  return worded;
}

AroundWord* CreatWord::DealWordText(const std::string& word) {
  AroundWord* piece = PiecePrefab->object->Clone(object)->Get<AroundWord>();
  piece->ResoultTarget = WordTextPrefab->object->Clone(object);
  for (SceneObject* place : Refs<SceneObject>{piece->object, piece->ResoultTarget}) {
    Text& text = *place->FindBelow<Text>();
    text.SetText(word);
    place->SetWidth(std::max(MinWordSize, text.PreferredWidth()));
    place->SetLocalScale(AroundWord::kRestScale);
    place->SetActive(!word.empty());
  }
  MovingText.push_back(piece);
  return piece;
}

float CreatWord::RoomOf(const AroundWord& piece) const {
  return piece.object->Size().x * LayoutScale + space;
}

void CreatWord::Place(const Line& line, float y) {
  float x = StartPo->LocalPosition().x + (object->Size().x - line.length) / 2 / LayoutScale;
  for (AroundWord* piece : line.pieces) {
    const Vec3 place{x + (RoomOf(*piece) - space) / 2, y, 0};
    piece->object->SetLocalPosition(place);
    piece->ResoultTarget->SetLocalPosition(place);
    x += RoomOf(*piece);
  }
}

// A slot below the screen could never be filled, so a long sentence shrinks.
void CreatWord::FitLines(int count, float lowest) {
  if (!fullScale_) fullScale_ = object->LocalScale();
  const float floor = StartPo->LocalPosition().y - (kRoomForLines - 1) * LineHeight;
  object->SetLocalScale(*fullScale_ * std::min(floor / lowest, 1.0f));

  Plate->SetHeight(count * LineHeight + LineHeight / 3);
  Plate->SetLocalPosition({0, lowest + (count - 1) * LineHeight / 2, 0});
}

}  // namespace nimbra
