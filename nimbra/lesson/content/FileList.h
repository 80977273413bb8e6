// The files that a course needs before it can start. Every operation appends; repeats stay, since
// the download queue drops them. An empty address and a path that the mapping lacks add nothing.
#pragma once

#include <string>
#include <vector>

#include "engine/io/Json.h"
#include "nimbra/framework/UrlParser.h"
#include "nimbra/schema/MapOrder.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

using FileList = std::vector<UrlParser>;

namespace LectureDataParser {

// Words and pages are listed only once `DataTransTool::ProcessReviewData` has indexed them; videos
// come through presigning. Throws for a lesson without a config or a teacher.
void ParseNeedToDownLoadFile(const Lecture::Lesson& lesson, FileList& list);
// The same, then the files that only the lesson's JSON tree names.
void ParseNeedToDownLoadFile(const Lecture::Lesson& lesson, const engine::Json& tree,
                             FileList& list);
void ParseNeedToDownLoadFile(const Lecture::LobbyLecture& lecture, FileList& list);
// `words` collects the challenge's words by id, after those that it holds already.
void ParseNeedToDownLoadFile(const Lecture::WeeklyChallenge& challenge, FileList& list,
                             MessageMap<Lecture::Word>* words = nullptr);
void ParseVideoClassModuleResource(const Lecture::LessonModule& module, FileList& list);

void TryInstert(const std::string& url, FileList& list);
void TryAddByPath(const std::string& path, FileList& list);
void TryAddABAsset(const Lecture::ABAsset& asset, FileList& list);
void TryAddClip(const Lecture::Clip& clip, FileList& list);
void TryAddRateClip(const Lecture::Teacher_RateClip& clips, FileList& list);
void TryAddTeacher(const Lecture::Teacher& teacher, FileList& list);
// The model that she wears, and the place behind her.
void TryAddSkin(const Lecture::Teacher& teacher, FileList& list);
void TryAddBookPage(const Lecture::BookPage& page, FileList& list);
void TryAddWord(const Lecture::Word& word, FileList& list);

}  // namespace LectureDataParser

namespace DataTransTool {

// The mascot's model and clips, while `ApplicationManager::MonsterOpen` lets it show itself.
void AddZibbo(FileList& list);
void AddZibboBundles(FileList& list);  // whatever that switch says

}  // namespace DataTransTool
}  // namespace nimbra
