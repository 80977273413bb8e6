/*
 * Holds a spoken dialogue by walking through nested JSON topics. InitData turns a topic into
 * utterance ids and answer keys, Story has the question said and listens, and GetSpeakList picks
 * the feedback for what was heard. Feedback that is an object becomes the next topic; any other
 * ends the loop and is said as the farewell. InitData replaces the topic and both lists together,
 * so the words listened for and the answers compared belong to the question just asked.
 */
#include "nimbra/modules/framing/ClassOpeningModule.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/DateTimeUtil.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Typewritten.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/room/RunningLesson.h"
#include "nimbra/props/ShowSoftly.h"

namespace nimbra {
namespace {

constexpr int kFirstDayHour = 6;
// This hour counts in full, so the day lasts from 6:00 to 17:59.
constexpr int kLastDayHour = 17;
constexpr float kBreath = 0.5f;  // after each utterance

// As the host gets them.
std::string WithoutBlanks(std::string_view text) { return Replace(text, " ", ""); }

// Blanks count: "it is a day for fun" is not "sad". But a host may give a bias word back as it is.
bool Mentions(std::string_view heard, std::string_view alternatives) {
  return std::ranges::any_of(Split(alternatives, ','), [heard](std::string_view alternative) {
    const auto words = Trim(alternative);
    // An empty alternative, as between two commas, would be found in any text, so it is skipped.
    // For "fine,very good", "it is very good" passes the first test; "verygood" passes the second,
    // but only as the whole of what was heard.
    return !words.empty() && (Contains(heard, words) || heard == WithoutBlanks(words));
  });
}

std::string KeyOf(const Json& answer) {
  // GetSpeakList puts what was heard through Typewritten and ToLower as well, or the two could
  // differ in form alone.
  return Trim(ToLower(Typewritten(TextOf(Member(answer, "key")))));
}

}  // namespace

void ClassOpeningModule::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("DayTimeObject", DayTimeObject)("DayTimeSkeleton", DayTimeSkeleton);
  fields("NightTimeObject", NightTimeObject)("NightTimeSkeleton", NightTimeSkeleton);
  fields("SpeechBubble", SpeechBubble)("SpeechText", SpeechText);
  fields("Thanks", Thanks)("Friends", Friends);
}

Routine ClassOpeningModule::Story() {
  const Ref<SkeletonView> mascot = ShowScene();
  InitData(CurrentJsonData);
  Require(1, "question", QuestionList.size());
  co_await Seconds(mascot->Duration());

  mascot->Play("attend", true);
  Json feedback;
  while (true) {
    SetSpeechText();
    co_await SayOrPause(QuestionList);
    mascot->Play("listen", true);
    feedback = GetSpeakList(co_await Recognise(BiasWords()));
    // A list, a string or null ends the talk. Null is what comes when no answer fits and none
    // without a key stands in.
    if (!feedback.is_object()) break;
    InitData(feedback);
    mascot->PlayThenLoop("heard", "attend");
  }

  ShowSoftly(*SpeechBubble, false);
  Thanks->SetActive(true);
  for (SkeletonView* one : Friends) one->Play("dance", true);
  mascot->PlayThenLoop("happy", "idle");
  co_await SayOrPause(IdsOf(feedback));
}

SkeletonView* ClassOpeningModule::ShowScene() {
  const int hour = DateTimeUtil::HourOf(DateTimeUtil::LocalNow());
  const bool isDay = hour >= kFirstDayHour && hour <= kLastDayHour;
  (isDay ? DayTimeObject : NightTimeObject)->SetActive(true);
  return isDay ? DayTimeSkeleton : NightTimeSkeleton;
}

void ClassOpeningModule::InitData(Json topic) {
  // The topic came by value because Story first passes CurrentJsonData itself.
  CurrentJsonData = std::move(topic);

  QuestionList.clear();
  for (const std::string& id : IdsOf(Member(CurrentJsonData, "question")))
    QuestionList.push_back(Replace(id, " ", ""));
  // The host knows a topic by its last utterance.
  if (const auto talk = QuestionList.empty() ? std::nullopt : ParseInt(QuestionList.back())) {
    // For the question "hello", "101" this sends 101.
    UserDataManager::S().SendSmallTalk(*talk);
  } else {
    PrintError("The question of {0} does not end in a number", ModuleName);
  }

  // Answers without a key are left out, as they offer no words to listen for; GetSpeakList looks
  // them up in the JSON.
  AnswerList.clear();
  for (const Json& answer : Member(CurrentJsonData, "answer"))
    if (const std::string key = KeyOf(answer); !key.empty()) AnswerList.push_back(key);
}

void ClassOpeningModule::SetSpeechText() {
  const std::string line =
      QuestionList.empty() ? "" : LessonContent().GetAnimojiLine(QuestionList.back());
  // The old bubble goes before its text changes; SayOrPause brings it back with the last id of the
  // question.
  ShowSoftly(*SpeechBubble, false);
  SpeechText->SetText(line);
}

Routine ClassOpeningModule::SayOrPause(Ids ids) {
  for (const std::string& id : ids) {
    // A pause ends the list: ids after it are not said, and the caller goes on from there.
    if (Contains(id, "Pause")) co_return RunningLesson::Current().OnPauseBtnClick();
    // The bubble has the last sentence of a topic, so it comes with that one.
    if (!SpeechText->GetText().empty() && id == QuestionList.back()) SpeechBubble->SetActive(true);
    if (!id.empty()) co_await Seconds(SetTeacherAnimojiByID(id).seconds + kBreath);
  }
}

std::vector<std::string> ClassOpeningModule::BiasWords() const {
  std::vector<std::string> words;
  // The alternatives of one answer stay together: "fine,very good" becomes the single entry
  // "fine,verygood".
  std::ranges::transform(AnswerList, std::back_inserter(words), WithoutBlanks);
  return words;
}

// The feedback of the first answer that the child has given, or else of the first without a key:
// utterances, or the next topic.
Json ClassOpeningModule::GetSpeakList(const std::string& heard) const {
  if (AnswerList.empty()) return {};
  // A status in place of speech counts as nothing heard. The empty text matches no key, so the
  // answer without one is used.
  const std::string words = IsStatusName(heard) ? "" : ToLower(Typewritten(heard));
  Json forAnyOther;
  for (const Json& answer : Member(CurrentJsonData, "answer")) {
    const std::string key = KeyOf(answer);
    const Json& feedback = Member(answer, "Feedback");
    // The order in the JSON decides: if the key "good" stands before "very good", a child who says
    // "very good" gets the feedback for "good".
    if (Mentions(words, key)) return feedback;
    // Only noted, not returned, since an answer further down may still match by its key.
    if (key.empty() && forAnyOther.is_null()) forAnyOther = feedback;
  }
  return forAnyOther;
}

}  // namespace nimbra
