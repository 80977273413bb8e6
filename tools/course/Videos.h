// A course's films, and the questions that they ask.
#pragma once

#include "tools/course/Author.h"

namespace course {

// Every "film:" becomes an entry of the configuration's "videos". With "video: NAME" the course
// is a video class of that film.
void AddVideos(Author& author, Json& lesson, Json& config);
// What a module's "video: NAME" or "dub: NAME" stands for.
Json VideoMembers(Author& author, const Outline& entry);
// Names two close-ups of a mouth that says the word, and adds them to the "videos".
void AddMouthVideos(Author& author, const Word& word, Json& record, Json& config);
// The address of the film that is all of the source, without its ending.
std::string FilmAlone(Author& author);

}  // namespace course
