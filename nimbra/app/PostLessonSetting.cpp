/*
 * Brings the title, description and button text of two business types' pages into the shared
 * `Const`. A call either sends a request or, within an hour of the last good reply, reads the
 * descriptions and button texts back from the preferences. A reply is checked field by field while
 * it is copied to `Const` and the preferences, and the time of the fetch is written last. Whatever
 * is wrong with a reply is thrown as `std::invalid_argument` and ends in one handler, which puts
 * the built-in texts back.
 */
#include "nimbra/app/PostLessonSetting.h"

#include <stdexcept>

#include "engine/io/Format.h"
#include "engine/io/Json.h"
#include "engine/io/Preferences.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/DateTimeUtil.h"
#include "nimbra/framework/WebRequestManager.h"
#include "nimbra/service/Gateway.h"

namespace nimbra {
namespace {

constexpr char kLastFetchKey[] = "PLTime_last";
constexpr int kSecondsBetweenFetches = 3600;

// The page of one business type. Its title is not kept between starts.
struct Page {
  // Pointers to members, so that one row serves both the shared `Const` and the fresh one from
  // which the defaults are copied.
  std::string Const::*title;
  std::string Const::*description;
  std::string Const::*button;
  const char* bizType;
  const char* descriptionKey;
  const char* buttonKey;
};

constexpr Page kPages[] = {
    {&Const::PostLesson_Title_4, &Const::PostLesson_Des_4, &Const::PostLesson_BtnDes_4, "4",
     "PostLessonDes4", "PostLessonBtnDes4"},
    {&Const::PostLesson_Title_5, &Const::PostLesson_Des_5, &Const::PostLesson_BtnDes_5, "5",
     "PostLessonDes5", "PostLessonBtnDes5"},
};

// The preferences hold 32 bits; read as unsigned they last beyond the year 2100.
uint32_t UnixNow() { return DateTimeUtil::ConvertDateTimeInt(DateTimeUtil::LocalNow()); }

std::string Required(const Json& node, std::string_view key) {
  const Json& value = Member(node, key);
  // Only null is refused; an empty text passes and is shown as such.
  if (value.is_null()) throw std::invalid_argument(Format("PostLessonSetting has no {0}", key));
  return TextOf(value);
}

void TakePage(const Page& page, const Json& endPage, int index) {
  Const& texts = Const::S();
  texts.*page.title = Required(endPage, "title");
  texts.*page.description = Required(endPage, "content");
  // All three texts are demanded before the preferences are touched, so an entry without
  // "btn_text" changes `Const` but stores nothing of its own.
  texts.*page.button = Required(endPage, "btn_text");
  Prefs().SetString(page.descriptionKey, texts.*page.description);
  Prefs().SetString(page.buttonKey, texts.*page.button);
  LogInfo(Format("获得信息=type{0}={1}=={2},{3},{4}", page.bizType, index, texts.*page.title,
                 texts.*page.description, texts.*page.button));
}

void TakeReply(const HttpTransfer& reply) {
  if (!reply.Succeeded()) throw std::invalid_argument(reply.Error());
  const Json tree = ParseJson(reply.Body()).value_or(Json());
  const Json& configs = Member(tree, "res", "show_config", "biz_config");
  if (!configs.is_array()) throw std::invalid_argument("PostLessonSetting has no biz_config");
  for (int index = 0; index < Count(configs); ++index) {
    for (const Page& page : kPages) {
      // Entries of other business types are skipped, but one without "biz_type" fails the whole
      // reply. If a type comes twice, the later entry wins.
      if (Required(configs[index], "biz_type") != page.bizType) continue;
      TakePage(page, Member(configs[index], "end_page"), index);
    }
  }
  // Reached only if nothing has thrown, so after a failure the old time stays and the next call
  // can ask again.
  Prefs().SetInt(kLastFetchKey, static_cast<int>(UnixNow()));
}

void OnRequestFinished(const HttpTransfer& reply) {
  LogInfo("--GetPostLessonSetting Finished:" + reply.Body());
  try {
    TakeReply(reply);
  } catch (const std::invalid_argument& error) {
    LogError(error.what());
    // A fresh `Const` holds the built-in texts. Both pages go back to them, even one that was
    // taken before the fault turned up; the preferences keep what was stored.
    const Const defaults;
    for (const Page& page : kPages) {
      for (const auto text : {page.title, page.description, page.button}) {
        Const::S().*text = defaults.*text;
      }
    }
  }
}

void TakeStored(const std::string& key, std::string& text) {
  const std::string stored = Prefs().GetString(key);
  LogInfo("4=" + key + "=" + stored);
  if (!stored.empty()) text = stored;
}

}  // namespace

void TryGetPostLessonSetting(const Object* owner) {
  // The stored bits go through unsigned into 64 bits, so `now - last` can't wrap. With last =
  // 1000, a call at 4600 still reads the preferences and one at 4601 asks again.
  const int64_t last = static_cast<uint32_t>(Prefs().GetInt(kLastFetchKey));
  const int64_t now = UnixNow();
  LogInfo(Format("获取PostLesson配置信息 上一次请求时间=={0}", last));
  LogInfo(Format("获取PostLesson配置信息 当前时间=={0}", now));

  // The clock may have been set back since.
  if (now < last || now - last > kSecondsBetweenFetches) {
    LogInfo("已到1小时，获取配置");
    const std::string address = PostLessonSettingAddress();
    if (address.empty()) return;  // a deployment without a gateway keeps the built-in texts
    WebRequestManager::S().Get(address).SendRequest({owner, OnRequestFinished});
    return;
  }
  LogInfo("未到1小时，不重复请求配置 从本地获取");
  for (const Page& page : kPages) {
    TakeStored(page.descriptionKey, Const::S().*page.description);
    TakeStored(page.buttonKey, Const::S().*page.button);
  }
}

}  // namespace nimbra
