/*
 * Sets how strong and how lasting a sign must be before the inputs trigger the brain, and the
 * exact strings that features carry.
 */
#pragma once

// The brain's thresholds and the texts of its features. Durations count reports.
namespace nimbra::BrainConst {

inline constexpr char RIGHT_MOVE[] = "true";
inline constexpr char WRONG_MOVE[] = "false";
inline constexpr char ENGAGED_NO[] = "False";

inline constexpr float EMOTION_MIN_SCORE = 0.7f;
// Reaching the emotion and engagement counts is enough, so they act on the 5th and 50th report;
// the face counts must be exceeded, which takes a 31st or 151st.
inline constexpr int EMOTION_MIN_DURATION = 5;
inline constexpr int ENGAGEMENT_MIN_DURATION = 50;
inline constexpr int FACE_PRESENT_DURATION = 30;
inline constexpr int FACE_NOT_PRESENT_DURATION = 150;

inline constexpr char EMOTION_PREFIX[] = "emotion:";
inline constexpr char EMOTION_ANGRY[] = "angry";
inline constexpr char EMOTION_CALM[] = "calm";
inline constexpr char EMOTION_CONFUSED[] = "confused";
inline constexpr char EMOTION_DISGUST[] = "disgust";
inline constexpr char EMOTION_HAPPY[] = "happy";
inline constexpr char EMOTION_SAD[] = "sad";
inline constexpr char EMOTION_SCARED[] = "scared";
inline constexpr char EMOTION_SURPRISED[] = "surprised";
inline constexpr char EMOTION_SQUINT[] = "squint";
inline constexpr char EMOTION_SCREAM[] = "scream";

}  // namespace nimbra::BrainConst
