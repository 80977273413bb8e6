/*
 * Builds the full record of a word: its letters with their sounds, its spelling, speech, pictures
 * and animations. Record makes these in turn and then lets the lines below the word's row add to
 * them. AddWords does this for the course's words and ReviewData for a table of words met before.
 * What words share, such as the spoken phonemes and the mouth videos, goes into the configuration
 * instead of the record. Mistakes are reported at the row they come from.
 */
#include "tools/course/Words.h"

#include <algorithm>
#include <cctype>
#include <set>

#include "nimbra/schema/lecture.pb.h"
#include "tools/course/Letters.h"
#include "tools/course/Names.h"
#include "tools/course/Tracing.h"
#include "tools/course/Videos.h"

namespace course {
namespace {

// The modules scale a word's animation as if its card were 1300 or 871 units wide.
constexpr Sheet kCard{1300, 900, 0.65};
constexpr Sheet kSquare{871, 871, 0.6};

// Of English, in ARPAbet.
const std::set<std::string> kSounds{"AA", "AE", "AH", "AO", "AW", "AX", "AY", "B",  "CH", "D",
                                    "DH", "EH", "ER", "EY", "F",  "G",  "HH", "IH", "IY", "JH",
                                    "K",  "L",  "M",  "N",  "NG", "OW", "OY", "P",  "R",  "S",
                                    "SH", "T",  "TH", "UH", "UW", "V",  "W",  "Y",  "Z",  "ZH"};

// "f=F i=IH sh=SH" gives [["f", ["F"]], ...]; "x=K+S" has two sounds, "e=" none, "_" is a space.
Json LetterGroups(const Word& word) {
  Json groups = Json::array();
  std::string spelled;
  for (const std::string& group : Pieces(word.sounds, " ")) {
    // Without an equals sign this is the length of the group, which the check below takes as a
    // missing sound. "e=" has the sign and passes with no sounds.
    const size_t equals = std::min(group.find('='), group.size());
    std::string letters = group.substr(0, equals);
    if (equals == group.size())
      word.row->Fail(letters + " has no sound: write " + letters + "=K, or " + letters +
                     "= if it is silent");
    std::ranges::replace(letters, '_', ' ');
    // The piece still begins with its equals sign, which is a separator here like the plus: "=K+S"
    // gives K and S, and "=" gives an empty list.
    const std::vector<std::string> sounds = Pieces(group.substr(equals), "=+");
    for (const std::string& sound : sounds)
      if (!kSounds.contains(sound))
        word.row->Fail("there is no sound " + sound + "; samples/README.md lists them all");
    groups.push_back(Json::array({letters, sounds}));
    spelled += letters;
  }
  // The groups must give the word back letter by letter: "sh=SH i=IH p=P" spells "ship". The
  // underscores have become spaces by now, so phrases compare equal too.
  if (spelled != word.name)
    word.row->Fail("the sounds spell " + spelled + ", not " + word.name +
                   (Pieces(word.name, " ").size() > 1 ? "; a space is _" : ""));
  return groups;
}

// How she spells it: each letter's name, and each word of a phrase.
Json Alphabets(Author& author, const Word& word) {
  Json units = Json::object();
  // The character is unsigned because isalpha and toupper are undefined for negative values.
  // Spaces, hyphens and the like are passed over.
  for (const unsigned char letter : word.name) {
    if (!std::isalpha(letter)) continue;
    // A letter that occurs twice has one entry. Letters have capital keys and words small ones, so
    // in "a dog" the letter A and the word "a" stay apart.
    const std::string capital(1, static_cast<char>(std::toupper(letter)));
    units[capital] = author.Utterance(LetterName(letter), *word.row);
  }
  if (const std::vector<std::string> parts = Pieces(word.name, " "); parts.size() > 1) {
    for (const std::string& part : parts)
      units[Lower(part)] = author.Utterance(part + ".", *word.row);
  }
  return units;
}

std::string Sound(Author& author, const Word& word) {
  // There are three sources: a recording given in the row is copied, a recipe given there is
  // played under the word's name, and without a "sound:" line the word gets the common chime. Only
  // the two made from recipes need ".wav" added.
  const Outline* own = word.row->Find("sound");
  if (own && !IsRecipe(*own)) return author.workshop.Copy(word.name, author.RecordingOf(own), *own);
  const std::string recipe =
      own ? author.TextOfFile(*own) : "volume 0.5\ntempo 600\ntune chime G5 C6 E6:3\n";
  return author.workshop.Sound(own ? word.name : "chime", recipe, own ? *own : *word.row) + ".wav";
}

// The build makes a bundle of a ".toy" beside the lessons.
void CheckModel(const Outline& model) {
  // The path counts from the folder above the one that holds the source. A model that is not there
  // passes if a file of the same name with the ending ".toy" is, since the build makes the model
  // of it. Addresses are not looked up.
  const std::filesystem::path file = model.file.parent_path().parent_path() / model.value;
  const bool isAddress = model.value.find("://") != std::string::npos;
  if (!isAddress && !exists(file) && !exists(std::filesystem::path(file).replace_extension(".toy")))
    model.Fail("there is no model " + model.value);
}

// The drawing and the poses get the same sheet figure, so the moving parts start where the still
// picture shows them.
std::string Animation(Author& author, const Word& word, const Sheet& sheet, const Figure& figure) {
  const Outline& move = author.source.Get("move", word.move, *word.row);
  const std::string poses = "animation animation " + move.Get("seconds").value + "\n" +
                            author.painter.Poses(move, figure, "", *word.row);
  const std::string svg =
      Painter::Picture(sheet, author.painter.DrawParts(sheet, figure, "", *word.row));
  return author.workshop.Skeleton(word.name + " moving", svg, poses, move);
}

// At the left and at the right of a word that leaves room, as a letter does.
std::vector<Figure> ThingsBeside(const Word& word) {
  // Without a "beside:" line the list is empty and nothing is drawn. Otherwise there must be
  // exactly two names, the first for the left at 12.5 percent and the second for the right at
  // 87.5.
  const Outline* names = word.row->Find("beside");
  const std::vector<std::string> things =
      names ? Pieces(names->value, ", ") : std::vector<std::string>();
  if (names && things.size() != 2) names->Fail("two drawings stand beside a word");
  std::vector<Figure> figures;
  for (const std::string& thing : things)
    figures.push_back({.picture = thing, .x = figures.empty() ? 12.5 : 87.5, .y = 94, .size = 31});
  return figures;
}

void AddPictures(Author& author, const Word& word, Json& record) {
  const Outline& row = *word.row;
  // A square card is small and lies among others, so nothing stands on it beside the word.
  const Outline& scene = author.source.Get("scene", word.scene, row);
  const Outline& backdrop = scene.Get("backdrop");
  // The layers are built up from here: `empty` is the scene alone, `wide` has the things beside
  // the word as well, and `lines` holds those same things as line drawings.
  const std::string empty = author.Scene(kCard, scene);
  std::string wide = empty, lines;
  for (const Figure& thing : ThingsBeside(word)) {
    wide += author.painter.Draw(kCard, thing, row);
    lines += author.painter.DrawLines(kCard, thing, row);
  }
  const std::string square =
      Painter::Backdrop(kSquare, author.DrawingOf(backdrop).document_element());
  // This figure is used for the still pictures and for both animations, so the word stands in the
  // same place when it begins to move.
  const Figure figure{word.picture, 50, 86, 74};
  const Figure alone{.picture = word.picture, .x = 50, .y = 92, .size = 96, .flying = true};
  const Figure second{.picture = word.secondPicture, .x = 50, .y = 85, .size = 80, .flying = true};
  const auto paint = [&](const std::string& key, const Sheet& sheet, const std::string& layers) {
    // The ending of the key, with its sign, tells the pictures apart: for "cat" the key
    // "pic-cartoon-color" gives "cat-color". Backgrounds are named after the scene, so
    // "animation_bg_square" gives its name and "_square".
    const std::string kind = key.substr(key.find_last_of("-_"));
    record[key] = author.Picture((key.starts_with("pic") ? word.name : word.scene) + kind, sheet,
                                 layers, row);
  };
  paint("pic-cartoon-color", kCard, wide + author.painter.Draw(kCard, figure, row));
  // The scenery waits for its colours, too.
  paint("pic-cartoon-line", kCard,
        Painter::Paper("#fff") + "<g opacity='0.2'>" + empty + "</g>" + lines +
            author.painter.DrawLines(kCard, figure, row));
  paint("pic-cartoon-choose", kSquare, square + author.painter.Draw(kSquare, figure, row));
  // No backdrop is painted here, and the word fills nearly the whole card.
  paint("pic-cartoon-select", kSquare, author.painter.Draw(kSquare, alone, row));
  if (!word.secondPicture.empty())
    paint("pic-cartoon-live", kSquare, square + author.painter.Draw(kSquare, second, row));
  // The backgrounds leave the word itself out, because the animation draws it; otherwise it would
  // be seen twice.
  paint("animation_bg_regular", kCard, wide);
  paint("animation_bg_square", kSquare, square);

  const std::string onCard = Animation(author, word, kCard, figure);
  const std::string onSquare = Animation(author, word, kSquare, figure);
  record.update({{"animation_rectangular_jsonV2", onCard + ".json"},
                 {"animation_rectangular_atlas", onCard + ".atlas"},
                 {"animation_rectangular_png", onCard + ".png"},
                 {"animation_square_json", onSquare + ".json"},
                 {"animation_square_atlas", onSquare + ".atlas"},
                 {"animation_square_png", onSquare + ".png"}});
}

// clang-format off
const std::set<std::string> kDetails{
    "parts", "trace", "model", "begins", "beside", "sound", "mouth", "choose_pic", "spell",
    "normal_audio", "slow_audio",
};
// clang-format on

// Which others have read already.
const std::set<std::string> kElsewhere{"beside", "sound", "mouth", "normal_audio", "slow_audio"};

// A line below the word's row.
void AddDetail(Author& author, const Word& word, const Outline& detail, Json& record) {
  detail.HasNothingBelow();
  if (detail.key == "parts") {
    // The groups are worked out from the word again, so the parts are matched with the same
    // letters and sounds as the record's "phonemes".
    record["etymon_config"] = EtymonConfig(author, detail, LetterGroups(word));
  } else if (detail.key == "trace") {
    record.update(TracingMembers(author, detail));
  } else if (detail.key == "model") {
    CheckModel(detail);
    record["animation"] = {{"path", detail.value}, {"id", word.name}};
  } else if (detail.key == "begins") {
    record["letterWords"] = LetterWords(author, word, detail);
  } else if (!kElsewhere.contains(detail.key)) {
    // Other keys pass if the schema's Word message has a field of that name, so a new field needs
    // no change here. "audio" and "pic" are refused even if it has them. The value is stored as
    // text.
    const bool isRead = detail.key != "audio" && detail.key != "pic";  // which others have
    if (!isRead || !Zuvo::Proto::Lecture::Word::descriptor()->FindFieldByName(detail.key))
      detail.Fail("a word has no \"" + detail.key + ":\"" + Nearest(detail.key, kDetails));
    record[detail.key] = detail.value;
  }
}

Json Record(Author& author, const Word& word, Json& config) {
  const Outline& row = *word.row;
  // This comes first, so a mistake in the sounds is reported before any speech or picture is made.
  const Json groups = LetterGroups(word);
  Json record{{"id", author.Id() + "-" + word.name},
              {"name", word.name},
              {"word", word.name},
              {"phonemes", Json::array({groups})},
              {"alphabets", Alphabets(author, word)},
              {"sound", Sound(author, word)}};
  // Both speeds read the same spoken text; only the flag and the keys differ.
  Speak(record, "normal_audio", "normal_json", author.Reading(Spoken(word), row));
  Speak(record, "slow_audio", "slow_json", author.Reading(Spoken(word), row, /*slow=*/true));
  AddPictures(author, word, record);
  // The details follow the generated members, so a value written below the row replaces one with
  // the same key.
  for (const Outline& detail : row.children) AddDetail(author, word, detail, record);
  if (row.Find("mouth")) AddMouthVideos(author, word, record, config);

  // Each sound is spoken once per key: words that share SH write the same entry, and a silent
  // group has an empty list and adds nothing.
  for (const Json& group : groups) {
    for (const std::string phoneme : group[1]) {
      config["phonemes"][phoneme] = author.Utterance("/" + phoneme + "/", row);
    }
  }
  return record;
}

}  // namespace

void AddWords(Author& author, Json& config) {
  for (const Word& word : author.words) {
    Json record = Record(author, word, config);
    // The state is set here and not in Record, because words under review are sorted by theirs
    // instead.
    record["study_state"] = word.state;
    Append(config["words"], std::move(record));
  }
}

Json ReviewData(Author& author, const Outline& table, Json& config) {
  // Both lists exist from the start, so a table without rows still gives two empty objects.
  Json review{{"past_words", Json::object()}, {"error_words", Json::object()}};
  for (const Outline& row : table.children) {
    // A row's state is "past" or "missed", and whatever is not "past" lands among the error words.
    // Record also adds these words' phonemes and mouth videos to the configuration.
    const Word word = Word::Read(row, {"past", "missed"});
    Append(review[word.state == "past" ? "past_words" : "error_words"],
           Record(author, word, config));
  }
  return review;
}

}  // namespace course
