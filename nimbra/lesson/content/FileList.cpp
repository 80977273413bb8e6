/*
 * Walks lesson, lobby and challenge messages and appends the files that they name to one list.
 * Each ParseNeedToDownLoadFile splits its message into animojis, pages, words and, for a lesson or
 * the lobby, teachers, and passes these to the TryAdd functions. Plain addresses go into the list
 * as they are, while bundle paths first pass through the mapping of AssetBundleManager in
 * TryAddByPath. A lesson is read through its by-id indexes, so these must be filled beforehand;
 * the lobby and challenges are read from their own maps.
 */
#include "nimbra/lesson/content/FileList.h"

#include <set>
#include <stdexcept>

#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/ModuleRegistry.h"
#include "nimbra/schema/assetbundle.pb.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"

namespace nimbra {
namespace LectureDataParser {
namespace {

// Drops the empty addresses and keeps the order of the rest, so callers can pass optional fields
// without checking them.
void AddAll(std::initializer_list<UrlParser> files, FileList& list) {
  std::ranges::copy_if(files, std::back_inserter(list), std::not_fn(&UrlParser::IsEmpty));
}

// One without frames is a file of no byte, unless it is JSON.
UrlParser FaceClip(const std::string& url) {
  UrlParser clip(url);
  clip.MayBeEmpty = !BlendshapeDriver::IsJson(url);
  return clip;
}

// The body clips are bundle paths and go through the mapping; the audio and the face track are
// plain addresses.
void AddAnimojis(const MessageMap<Lecture::Animoji>& animojis, FileList& list) {
  for (const auto& [id, animoji] : InOrder(animojis)) {
    for (const Lecture::Clip& clip : animoji.animation_clips()) TryAddClip(clip, list);
    AddAll({animoji.audio(), FaceClip(animoji.facetracking())}, list);
  }
}

void AddPages(const MessageMap<Lecture::BookPage>& pages, FileList& list) {
  for (const auto& [key, page] : InOrder(pages)) TryAddBookPage(page, list);
}

void AddWords(const MessageMap<Lecture::Word>& words, FileList& list) {
  for (const auto& [key, word] : InOrder(words)) TryAddWord(word, list);
}

// The index by id holds only the first of those that share one, but modules reach them all by key.
template <class Item>
std::vector<const Item*> Shadowed(const MessageMap<Item>& byKey, const MessageMap<Item>& byId) {
  std::vector<const Item*> shadowed;
  std::set<std::string> seen;
  for (const auto& [key, item] : InOrder(byKey)) {
    // With the keys 1, 2, 3 and the ids a, b, a, entry 3 is returned, because its id was seen at
    // entry 1. That works as the index was filled in the same order and kept the first. While the
    // index is empty, nothing counts as shadowed.
    if (!seen.insert(item.id()).second && byId.contains(item.id())) shadowed.push_back(&item);
  }
  return shadowed;
}

// Adds what the walk over the indexes leaves out: entries hidden behind another with the same id,
// and the sound of each word, which TryAddWord does not list.
void AddWhatLookupsRead(const Lecture::LectureConfig& config, FileList& list) {
  for (const auto* page : Shadowed(config.book_pages(), config.allpages()))
    TryAddBookPage(*page, list);
  for (const auto* word : Shadowed(config.words(), config.allwords())) {
    TryAddWord(*word, list);
    TryInstert(word->sound(), list);
  }
  for (const auto& [id, word] : InOrder(config.allwords())) TryInstert(word.sound(), list);
}

// Reads the raw JSON. A value that is no string is passed over, and a key that ends in _proto is
// taken as a face track, so its file may be empty if it is not JSON.
void AddTreeOnlyFiles(const Json& config, FileList& list) {
  const auto add = [&](const Json& owner, std::initializer_list<std::string_view> keys) {
    for (const std::string_view key : keys) {
      const Json& url = Member(owner, key);
      if (!url.is_string()) continue;
      AddAll({key.ends_with("_proto") ? FaceClip(TextOf(url)) : TextOf(url)}, list);
    }
  };
  for (const Json& animoji : Member(config, "animojis")) add(animoji, {"facetracking_proto"});
  for (const Json& page : Member(config, "book_pages")) add(page, {"read_proto", "slow_proto"});
  for (const Json& word : Member(config, "words")) add(word, {"normal_proto", "slow_proto"});

  // The animations are read in two shapes: as one object with json, atlas and png, and as a
  // collection whose entries have json, txt and png.
  const Json& animations = Member(config, "spine_animation");
  add(animations, {"json", "atlas", "png"});
  for (const Json& animation : animations) add(animation, {"json", "txt", "png"});
}

}  // namespace

void ParseNeedToDownLoadFile(const Lecture::Lesson& lesson, FileList& list) {
  Print("Lesson:{0}", lesson.course_name());
  const Lecture::LectureConfig& config = lesson.config();
  AddAnimojis(config.animojis(), list);
  AddPages(config.allpages(), list);
  AddWords(config.allwords(), list);
  for (const Lecture::LessonModule& module : config.module())
    ModuleRegistry::S().ListFiles(module, list);
  TryAddTeacher(config.teacher_avatar(), list);
  AddAll({lesson.course_thumbnail(), lesson.thumbnail()}, list);

  // Comes after the other files, so the list is already partly filled when this throws.
  // TryAddTeacher can run before it, because an absent avatar reads as an empty message and adds
  // nothing.
  if (!config.has_teacher_avatar()) throw std::invalid_argument("The lesson has no teacher_avatar");
  TryAddSkin(config.teacher_avatar(), list);
  AddWhatLookupsRead(config, list);
}

// The message is listed first, so if that throws, the tree is not read.
void ParseNeedToDownLoadFile(const Lecture::Lesson& lesson, const Json& tree, FileList& list) {
  ParseNeedToDownLoadFile(lesson, list);
  AddTreeOnlyFiles(Member(tree, "config"), list);
}

// Reads words and pages straight from their maps, so nothing has to be indexed beforehand. The
// lobby may hold several teachers, and each brings her clips and her skin.
void ParseNeedToDownLoadFile(const Lecture::LobbyLecture& lecture, FileList& list) {
  AddAnimojis(lecture.config().animojis(), list);
  AddPages(lecture.config().book_pages(), list);
  AddWords(lecture.config().words(), list);
  for (const auto& [name, teacher] : InOrder(lecture.config().teachers())) {
    TryAddTeacher(teacher, list);
    TryAddSkin(teacher, list);
  }
}

// Without a map from the caller, a local one takes its place. The words are listed from the map
// and not from the challenge, so words that the caller had put in are listed too, and on a shared
// id the caller's word is the one used.
void ParseNeedToDownLoadFile(const Lecture::WeeklyChallenge& challenge, FileList& list,
                             MessageMap<Lecture::Word>* words) {
  MessageMap<Lecture::Word> ownWords;
  if (!words) words = &ownWords;
  const auto& config = challenge.config();
  for (const auto& [key, word] : InOrder(config.words())) TryAdd(*words, word.id(), word);

  // A challenge shows no teacher, so it needs no body clips.
  for (const auto& [id, animoji] : InOrder(config.animojis())) {
    AddAll({animoji.audio(), FaceClip(animoji.facetracking())}, list);
  }
  AddWords(*words, list);
  AddPages(config.book_pages(), list);
}

void ParseVideoClassModuleResource(const Lecture::LessonModule& module, FileList& list) {
  Print("VideoClassMoudle");
  for (const Lecture::SubSession& session : module.sub_sessions()) {
    const Lecture::VideoClassConfig& config = session.config();
    TryInstert(config.answer_img(), list);
    list.insert(list.end(), config.option_imgs().begin(), config.option_imgs().end());
    for (const auto& option : config.options()) AddAll({option.url(), option.image_url()}, list);
  }
}

void TryInstert(const std::string& url, FileList& list) {
  if (!url.empty()) list.emplace_back(url);
}

// A path that the mapping lacks comes back as an empty address and is left out, so the caller gets
// no sign of it.
void TryAddByPath(const std::string& path, FileList& list) {
  UrlParser bundle = AssetBundleManager::S().GetPathURL(path);
  if (!bundle.IsEmpty()) list.push_back(std::move(bundle));
}

void TryAddABAsset(const Lecture::ABAsset& asset, FileList& list) {
  TryAddByPath(asset.path(), list);
}

// A clip can name two bundles, its own path and that of its animation item; each is added whether
// or not the other is mapped.
void TryAddClip(const Lecture::Clip& clip, FileList& list) {
  TryAddByPath(clip.path(), list);
  if (clip.has_animation_item()) TryAddABAsset(clip.animation_item(), list);
}

void TryAddRateClip(const Lecture::Teacher::RateClip& clips, FileList& list) {
  for (const Lecture::Clip& clip : clips.idles()) TryAddClip(clip, list);
}

void TryAddTeacher(const Lecture::Teacher& teacher, FileList& list) {
  for (const Lecture::Clip& clip : teacher.idle_animation()) TryAddClip(clip, list);
  const auto& special = teacher.special_idles();
  // The loop takes addresses, as a braced list of the messages themselves would copy each one.
  for (const auto* clips :
       {&teacher.mic_animation(), &special.end_lesson(), &special.idle_animation_rare(),
        &special.idle_review(), &special.idle_review_rare()}) {
    TryAddRateClip(*clips, list);
  }
}

// A teacher for whom no worn skin is found adds nothing.
void TryAddSkin(const Lecture::Teacher& teacher, FileList& list) {
  if (const auto* skin = ApplicationManager::S().WearSkinByTeacher(teacher.species())) {
    TryAddByPath(skin->path(), list);
    TryAddByPath(skin->scene(), list);
  }
}

// The spine's animation, texture and rigging belong together: DataTransTool::TryGetSpine gives
// null if one of the three addresses is empty.
void TryAddBookPage(const Lecture::BookPage& page, FileList& list) {
  AddAll({page.pic(), page.pic_bg(), FaceClip(page.read_json()), page.read_sound(),
          FaceClip(page.slow_json()), page.slow_sound(), page.word_cover_pic()},
         list);
  const Lecture::Spine& spine = page.spine();
  AddAll({spine.animation(), spine.texture(), spine.rigging()}, list);
  for (const std::string& background : spine.backgrounds()) TryInstert(background, list);
}

// DataTransTool::CreateWordSDA and CreateWordSquareSDA read the rectangular and square atlas, JSON
// and PNG from the cache, so these must stay in the list. The word's sound is not here; a lesson
// adds it in AddWhatLookupsRead.
void TryAddWord(const Lecture::Word& word, FileList& list) {
  AddAll(
      {word.animation_bg_regular(), word.animation_bg_square(), word.animation_rectangular_atlas(),
       word.animation_rectangular_jsonv2(), word.animation_rectangular_png(),
       word.animation_square_atlas(), word.animation_square_json(), word.animation_square_png()},
      list);
  AddAll({word.audio(), word.normal_audio(), FaceClip(word.normal_json())}, list);
  AddAll({word.pic(), word.pic_cartoon_choose(), word.pic_cartoon_color(), word.pic_cartoon_line(),
          word.pic_cartoon_live(), word.pic_cartoon_select()},
         list);
  AddAll({word.slow_audio(), FaceClip(word.slow_json()), word.write_sequence_atlas(),
          word.write_sequence_bg(), word.write_sequence_json(), word.write_sequence_png()},
         list);
  if (word.has_card()) TryAddABAsset(word.card(), list);
}

}  // namespace LectureDataParser

void DataTransTool::AddZibbo(FileList& list) {
  if (ApplicationManager::MonsterOpen) AddZibboBundles(list);
}

// Takes the model of the worn skin but not its scene, unlike TryAddSkin. The clips of the mascot's
// states come from the skin configs, so while there are none, only the model is listed.
void DataTransTool::AddZibboBundles(FileList& list) {
  const ApplicationManager& app = ApplicationManager::S();
  if (const auto* skin = app.WearSkinByTeacher(AITeacher::Zibbo)) {
    LectureDataParser::TryAddByPath(skin->path(), list);
  }
  if (!app.SkinConfigs) return;
  for (const auto& [name, state] : InOrder(app.SkinConfigs->config().anstate())) {
    for (const std::string& path : state.state_file_path())
      LectureDataParser::TryAddByPath(path, list);
  }
}

}  // namespace nimbra
