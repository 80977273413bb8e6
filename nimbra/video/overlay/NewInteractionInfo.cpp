/*
 * Reads one timed point and its options from JSON into plain fields for the exercises. The place
 * of the point and that of each option go through ReadPlace, which treats a missing place
 * differently from an unreadable one.
 */
#include "nimbra/video/overlay/NewInteractionInfo.h"

#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/ContentRules.h"

namespace nimbra {
namespace {

// Around a place that can't be read, nearly every touch counts.
constexpr float kRadiusOfNowhere = 1000;

// Without a text the place keeps its default and the given radius stands, so a radius of 80 stays
// 80 around (0, 0). With a text that can't be parsed the place stays there too, but the radius
// becomes 1000.
void ReadPlace(const Json& owner, Vec2& place, float& radius, const char* complaint) {
  radius = FloatOf(Member(owner, "point_radius"));
  const std::string text = Trim(TextOf(Member(owner, "point_coordinate")));
  if (text.empty()) return;
  if (const std::optional<Vec2> point = ContentRules::ParsePoint(text)) {
    place = *point;
  } else {
    radius = kRadiusOfNowhere;
    Print(complaint);
  }
}

}  // namespace

NewInteractionInfo NewInteractionInfo::Read(const Json& point) {
  NewInteractionInfo info;
  info.InteractionName = TextOf(Member(point, "session_name"));
  info.InteractionTime = ReadTime(point);
  info.InteractionEndTime = FloatOf(Member(point, "event_end_time"));

  const Json& config = Member(point, "video_session_config");
  ReadPlace(config, info.InteractionTouchPos, info.InteractionRadius,
            "WRONG point_coordinate!!!!!");
  info.InteractionReadText = TextOf(Member(config, "read_text"));
  info.InteractionAnswerImageURl = TextOf(Member(config, "answer_img"));
  info.InteractionShowEffect = TextOf(Member(config, "show_effect"));
  info.InteractionHideEffect = TextOf(Member(config, "hide_effect"));
  for (const Json& url : Member(config, "option_imgs")) {
    // An empty address would otherwise take up a card without a picture: of "a", "" and "b" two
    // wrong answers are left.
    if (!TextOf(url).empty()) info.InteractionOptionImageURl.push_back(TextOf(url));
  }
  for (const Json& entry : Member(config, "options")) {
    // The reference holds only until the list grows again, so it must not be kept beyond this
    // round.
    NewInteractionOption& option = info.NewInteractionOptions.emplace_back();
    option.OptionIndex = IntOf(Member(entry, "index"));
    option.OptionImageUrl = TextOf(Member(entry, "url"));
    option.OptionCorrect = IntOf(Member(entry, "correct"));
    ReadPlace(entry, option.OptionPos, option.OptionRadius, "WRONG option point_coordinate!!!!!");
  }
  return info;
}

}  // namespace nimbra
