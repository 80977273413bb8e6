#include "nimbra/host/OwedAnswers.h"

#include <algorithm>

#include "engine/core/Stage.h"
#include "engine/io/Json.h"
#include "nimbra/framework/Logger.h"

namespace nimbra {
namespace {

struct Exchange {
  const char* call;
  const char* answer;
};
constexpr int kFinished = 2;  // a course that was left has no record
constexpr char kWebReply[] = "ResponseRequest";
constexpr Exchange kExchanges[] = {
    {"SendUserInfo", "SendUserJsonInfo"},
    {"GetRequest", kWebReply},
    {"PostRequest", kWebReply},
    {"VideoProxy", "VideoProxyReturn"},
    {"ResumeCourse", "ResumeCourseFinish"},
    {"CourseEnd", "LessonRecordUploaded"},
};

// The video that is asked for, or the service's path.
std::string SubjectOf(const HostCall& call) {
  const std::string* text =
      call.arguments.empty() ? nullptr : std::get_if<std::string>(&call.arguments[0]);
  return text ? " " + *text : "";
}

}  // namespace

OwedAnswers::OwedAnswers() {
  HostLink& link = Service<HostLink>();
  link.called.Add(this, [this](const HostCall& call) { Note(call); });
  link.received.Add(this, [this](const HostMessage& message) { Strike(message); });
  Stage::Current().At(Phase::Messages).Add(this, [this] { Remind(); });
}

void OwedAnswers::Note(const HostCall& call) {
  const Exchange* exchange = std::ranges::find(kExchanges, call.method, &Exchange::call);
  if (exchange == std::end(kExchanges)) return;
  if (call.method == "ResumeCourse" && call.Int(0) < 0) return;  // there was no question
  if (call.method == "CourseEnd" && call.Int(0) != kFinished) return;
  debts_.push_back({.message = exchange->answer,
                    .number = exchange->answer == kWebReply ? call.Text(2) : "",
                    .question = call.method + SubjectOf(call)});
}

void OwedAnswers::Strike(const HostMessage& message) {
  const std::string number = message.name == kWebReply && !debts_.empty()
                                 ? TextOf(Member(ParseJson(message.text).value_or(Json()), "uuid"))
                                 : "";
  const auto paid = std::ranges::find_if(debts_, [&](const Debt& debt) {
    return debt.message == message.name && debt.number == number;
  });
  if (paid != debts_.end()) debts_.erase(paid);
}

void OwedAnswers::Remind() {
  while (!debts_.empty() && Clock::now() - debts_.front().since >= patience) {
    const Debt& debt = debts_.front();
    PrintWarnning("Still waiting for \"{0}\"{1}, the answer to {2}", debt.message,
                  debt.number.empty() ? "" : " with the uuid " + debt.number, debt.question);
    debts_.pop_front();
  }
}

}  // namespace nimbra
