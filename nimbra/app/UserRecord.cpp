/*
 * Takes over the host's user record: it keeps a copy, drops what belonged to another child, and
 * then applies the name file, the tunables, the black lists and the session rules in that order.
 * The readers throw `std::invalid_argument` for what they can't use, and `SendUserJsonInfoHandle`
 * turns that into the exit of the course. Steps done before the throw are not undone. The results
 * lie in `ApplicationManager`, `Const` and the two spelling helpers, so each new record writes
 * over the last.
 */
#include "nimbra/app/UserRecord.h"

#include <stdexcept>

#include "engine/io/Files.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/modules/vocabulary/spelling/RepeatPhonemeUtil.h"
#include "nimbra/modules/vocabulary/spelling/RepeatWordUtil.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

using User = Lecture::AppUserData;

// A value of 0 leaves the tunable as it is.
constexpr std::pair<float (User::*)() const, float Const::*> kOverrides[] = {
    {&User::thre_weight_1, &Const::EVAL_LV_EASY_TRESH},
    {&User::thre_weight_2, &Const::EVAL_LV_NORMAL_TRESH},
    {&User::thre_weight_3, &Const::EVAL_LV_HARD_TRESH},
    {&User::threshold_2, &Const::RIGHT_SCORE},
    {&User::threshold_3, &Const::THRESHOLD3},
    {&User::p_threshold_2, &Const::P_THRESHOLD2},
    {&User::p_threshold_3, &Const::P_THRESHOLD3},
    {&User::thre_alpha, &Const::THRE_ALPHA},
    {&User::thre_beta, &Const::THRE_BETA},
};

Json ReadJson(std::string_view text, const std::string& what) {
  std::string error;
  std::optional<Json> tree = ParseJson(text, &error);
  // `what` names the source, so the log tells which part of the record was broken.
  if (!tree) throw std::invalid_argument(what + " is no JSON: " + error);
  return std::move(*tree);
}

// The host sends its lists as JSON inside a text.
Json ReadList(const std::string& text, const std::string& key) {
  // An empty text means an empty list, so the caller replaces the entries of the last record with
  // none.
  if (text.empty()) return Json::array();
  LogInfo(key + ": " + text);
  Json list = ReadJson(text, key);
  if (!list.is_array()) throw std::invalid_argument(key + " is no list");
  return list;
}

// The host sends its switches as texts.
int ReadSwitch(const google::protobuf::Value& value, const std::string& key) {
  // `string_value()` is empty for a value of another kind, so a bare number 1 is refused where the
  // text "1" is read.
  if (const std::optional<int> number = ParseInt(value.string_value())) return *number;
  throw std::invalid_argument(key + " is no text that holds a whole number");
}

void SetNamingJson(const std::string& path) {
  const std::string folder = ApplicationManager::SaveFilePath();
  const std::optional<std::filesystem::path> file = Below(folder, path);
  // Without a path from `Below` nothing is read, and the warning is the same as for a missing
  // file.
  const std::optional<std::string> text = file ? ReadFile(*file) : std::nullopt;
  if (!text) return PrintWarnning("{0}/{1} Naming Json Does Not Exist!!", folder, path);
  // A missing or empty file only warns and leaves `NamingData` as it is, whereas broken JSON below
  // throws and ends the course.
  if (text->empty()) return PrintWarnning("Naming json is Empty");

  const Json naming = ReadJson(*text, path);
  const bool ready = ToLower(TextOf(Member(naming, "status"))) == "ready";
  // A status other than "ready", in whatever case, clears the name data.
  ApplicationManager::S().NamingData = ready ? naming : Json();
}

void ResetTunables() {
  const Const usual;
  // Only the tunables in the table need this; `SetTunables` writes the three switches for each
  // record anyway.
  for (const auto& [field, tunable] : kOverrides) Const::S().*tunable = usual.*tunable;
}

void SetTunables(const User& user) {
  Const& tunables = Const::S();
  for (const auto& [field, tunable] : kOverrides) {
    // For the same child an earlier value therefore lasts: after 0.6, a record with 0 leaves 0.6
    // in place.
    if (const float value = (user.*field)(); value != 0) tunables.*tunable = value;
  }
  // The defaults differ: a record without these fields turns word correction on and phoneme
  // correction off.
  tunables.USING_WORD_CORRECTION =
      user.has_usecorrection() ? ReadSwitch(user.usecorrection(), "UseCorrection") : 1;
  tunables.USING_PHONEME_CORRECTION =
      user.has_usephonemecorrection()
          ? ReadSwitch(user.usephonemecorrection(), "UsePhonemeCorrection")
          : 0;

  const bool hasDelay = user.has_alphabet_video_reinit_delay();
  // For an unset field protobuf returns its default instance, so the reference is valid even if
  // `hasDelay` is false.
  const google::protobuf::Value& delay = user.alphabet_video_reinit_delay();
  tunables.ALPHABET_VIDEO_REINIT_DELAY =
      hasDelay ? ReadSwitch(delay, "alphabet_video_reinit_delay") : 0;
  LogInfo("alphabet_video_reinit_delay: " + (hasDelay ? WriteJson(delay.string_value()) : ""));
}

std::vector<std::string> BlackList(const Json& list, const std::string& user) {
  std::vector<std::string> entries;
  for (const Json& element : list) {
    // Blanks around an entry are cut off before it is kept.
    entries.push_back(Trim(TextOf(element)));
    LogInfo(user + "._blackList - " + entries.back());
  }
  return entries;
}

std::vector<std::string> SessionRules(const Json& list) {
  std::vector<std::string> rules;
  for (const Json& rule : list) {
    if (!Has(rule, "subject")) throw std::invalid_argument("A session rule has no subject");
    const Json& condition = Member(rule, "condition");
    // A rule becomes "condition,subject": condition "a" and subject "b" give "a,b", and without a
    // condition "null,b". The subject is a must, the condition is not.
    rules.push_back((condition.is_null() ? "null" : TextOf(condition)) + "," +
                    TextOf(Member(rule, "subject")));
  }
  return rules;
}

}  // namespace

void SendUserJsonInfoHandle(const User& record) {
  ApplicationManager& app = ApplicationManager::S();
  app.UserData = std::make_shared<User>(record);
  // The old folder is needed for both checks below, so it is taken out as the new one goes in.
  const std::string before = std::exchange(app.NamedChild, record.savepath());
  // No child may be called by another's name.
  if (before != record.savepath()) app.NamingData = Json();
  // Nor be given another's time and marks. Its own stay, even if its folder is a new one.
  if (UserDataManager::IdIn(before) != UserDataManager::S().UserID()) ResetTunables();
  try {
    if (!record.jsonpath().empty()) SetNamingJson(record.jsonpath());
    // Has to follow `ResetTunables`, which would otherwise wipe the values that this record
    // brings.
    SetTunables(record);
    RepeatWordUtil::_blackList() = BlackList(
        ReadList(record.correction_blacklist(), "correction_blacklist"), "RepeatWordUtil");
    RepeatPhonemeUtil::_blackList() =
        BlackList(ReadList(record.phoneme_blacklist(), "phoneme_blacklist"), "RepeatPhonemeUtil");
    app.SessionRules = SessionRules(ReadList(record.session_rules(), "session_rules"));
  } catch (const std::invalid_argument& error) {
    // Only `std::invalid_argument` is caught, so a new reader has to throw that type for a bad
    // record to end the course in this way.
    LogException(error);
    ApplicationManager::ExitNimbra(ExitCode::BadUserRecord);
  }
}

}  // namespace nimbra
