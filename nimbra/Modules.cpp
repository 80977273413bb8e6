// Every module that a lesson may name, with what the lesson must know about it.
//
// Each row carries all of its own marks. Twins share base classes for the sake of their code, so
// inheritance decides none.
#include "nimbra/Components.h"
#include "nimbra/games/album/PhotoAlbumGameModule.h"
#include "nimbra/games/arcade/BubbleTouchGameModule.h"
#include "nimbra/games/arcade/FireFightingGameModule.h"
#include "nimbra/games/beach/SandBeachGameModule.h"
#include "nimbra/games/beach/SandBeachGameModule_L1.h"
#include "nimbra/games/cards/FlipCardGameModule.h"
#include "nimbra/games/cards/FlipCardGameModule_L1.h"
#include "nimbra/games/cards/FlipCardGame_L0.h"
#include "nimbra/games/cards/FlipMagicCardModule.h"
#include "nimbra/games/choice/MistakeReview.h"
#include "nimbra/games/choice/PointRightPicAlphabetModule.h"
#include "nimbra/games/choice/PointRightPicModule_6Select.h"
#include "nimbra/games/choice/PointRightPicModule_Lv0.h"
#include "nimbra/games/choice/SelectCorrectPictureModule.h"
#include "nimbra/games/gallery/GalleryGameModule.h"
#include "nimbra/games/gallery/GalleryGameModule_3Selects.h"
#include "nimbra/games/gallery/GallyGameModule_L1.h"
#include "nimbra/games/grow/ZibboGetBigerGameModule.h"
#include "nimbra/games/judgement/SentenceJudgementModule_KL.h"
#include "nimbra/games/letters/CatchingThiefGameModule.h"
#include "nimbra/games/letters/CaterpillarGameModule.h"
#include "nimbra/games/letters/PhonicsDragModule.h"
#include "nimbra/games/letters/SelectCorrectFirstLetterModule.h"
#include "nimbra/games/monsters/WhoIsFalseModule.h"
#include "nimbra/games/puzzle/PuzzleGameModule.h"
#include "nimbra/games/puzzle/PuzzleGameModuleTest.h"
#include "nimbra/games/puzzle/PuzzleGameModule_L1.h"
#include "nimbra/games/race/ZibboRunGameModule_L1.h"
#include "nimbra/games/race/ZibboRun_Listening.h"
#include "nimbra/games/race/ZibboRun_Reading.h"
#include "nimbra/games/rubbing/DrawingLessonModule.h"
#include "nimbra/games/sentence/FillWordGameModule.h"
#include "nimbra/games/sentence/SentenceGameModule.h"
#include "nimbra/games/sentence/SentenceGameModuleTest.h"
#include "nimbra/games/truck/PaintingGameLessonModule_L1.h"
#include "nimbra/games/truck/PaintingGameModule.h"
#include "nimbra/games/vehicles/ShipGameLessonModule_L1.h"
#include "nimbra/games/vehicles/ShipitGameModule.h"
#include "nimbra/games/vehicles/TrainGameLessonModule_L0.h"
#include "nimbra/games/vehicles/TrainGameLessonModule_L1.h"
#include "nimbra/games/vehicles/VocabularyShipGameModule.h"
#include "nimbra/games/vehicles/VocabularyTrainGameModule_Listening.h"
#include "nimbra/lesson/content/ModuleRegistry.h"
#include "nimbra/modules/framing/ClassOpeningModule.h"
#include "nimbra/modules/framing/PostLessonModule.h"
#include "nimbra/modules/framing/PostLessonModule_V1.h"
#include "nimbra/modules/framing/StartClassModule.h"
#include "nimbra/modules/reading/BookFeedbackModule.h"
#include "nimbra/modules/reading/BooksReview.h"
#include "nimbra/modules/reading/ReviewReadingModule.h"
#include "nimbra/modules/reading/VoiceActingModule.h"
#include "nimbra/modules/reading/along/ReadAloneModule.h"
#include "nimbra/modules/reading/along/ReadTogetherModule.h"
#include "nimbra/modules/reading/echo/EchoReadingModule.h"
#include "nimbra/modules/reading/echo/EchoReadingModule_L1.h"
#include "nimbra/modules/reading/echo/EchoReading_Review.h"
#include "nimbra/modules/reading/echo/EchoReading_Review_L0.h"
#include "nimbra/modules/reading/listen/ListenStoryModule.h"
#include "nimbra/modules/vocabulary/picturebook/PicBookVocabModule_L0.h"
#include "nimbra/modules/vocabulary/quiz/QuestionAnswer.h"
#include "nimbra/modules/vocabulary/quiz/SelectSpellingModule.h"
#include "nimbra/modules/vocabulary/repeat/ReadAfterMeModule_L0.h"
#include "nimbra/modules/vocabulary/repeat/ReadAfterMeReviewModule.h"
#include "nimbra/modules/vocabulary/repeat/VocabReviewReadingModule.h"
#include "nimbra/modules/vocabulary/review/CurrentWeekVocabReview.h"
#include "nimbra/modules/vocabulary/review/LearnedVocabReview.h"
#include "nimbra/modules/vocabulary/session/VocabTeachingSession_Lv0.h"
#include "nimbra/modules/vocabulary/tracing/WriteItModule.h"
#include "nimbra/modules/vocabulary/words/ListenToItModule.h"
#include "nimbra/modules/vocabulary/words/MTVWordModule.h"
#include "nimbra/modules/vocabulary/words/VocabJudgementModule.h"
#include "nimbra/modules/vocabulary/words/WatchHowToReadModule.h"
#include "nimbra/modules/vocabulary/words/WatchHowToSpellModule.h"
#include "nimbra/modules/vocabulary/words/WhatIsThisModule.h"
#include "nimbra/video/modules/StartVideoModule.h"
#include "nimbra/video/modules/VideoClassModule.h"
#include "nimbra/video/modules/VocabReviewVideos.h"

namespace nimbra {

// Enters the modules row by row. The type argument picks the class, the first argument is a set of
// marks joined with `|`, and the second a braced record of options whose unnamed members keep
// their defaults. Two patterns hold through the whole table: a row with kGame also has
// kNoInterrupt, and a row with kNegative also has kNeutral. Neither holds the other way round:
// PhonicsDragModule has kNoInterrupt without kGame, and PicBookVocabModule_L0 has kNeutral without
// kNegative.
void AddModules(ModuleRegistry& modules) {
  // kOpening stands in this row alone. kFraming is shared with PostLessonModule, and kClosing
  // belongs to the two PostLesson rows.
  modules.Add<StartClassModule>(kOpening | kFraming | kNoInterrupt);
  // In spite of its name, this row passes neither kOpening nor kFraming.
  modules.Add<ClassOpeningModule>();
  modules.Add<PostLessonModule>(kClosing | kFraming | kNoInterrupt);
  // Differs from its twin above by one mark: it is not given kFraming. A change to one of the two
  // rows does not reach the other.
  modules.Add<PostLessonModule_V1>(kClosing | kNoInterrupt);

  // Vocabulary
  modules.Add<VocabTeachingSession>(kNeutral);
  // Passes no marks, although the twin above passes kNeutral.
  modules.Add<VocabTeachingSession_Lv0>();
  modules.Add<WatchHowToReadModule>();
  modules.Add<WatchHowToSpellModule>();
  modules.Add<ListenToItModule>();
  modules.Add<VocabJudgementModule>();
  modules.Add<WriteItModule>(kNoInterrupt);
  modules.Add<MTVWordModule>();
  modules.Add<WhatIsThisModule>(kNeutral | kNegative);
  // The three ReadAfterMe rows repeat the same marks, so a change meant for the family has to be
  // made in each of them. No include above bears the name of this class or of _L1 alone; their
  // declarations come in through another header, and removing an include that seems to serve only
  // one module can break such rows.
  modules.Add<ReadAfterMeModule>(kNeutral | kNegative);
  modules.Add<ReadAfterMeModule_L1>(kNeutral | kNegative);
  modules.Add<ReadAfterMeModule_L0>(kNeutral | kNegative);
  // kTallIcon is given here but not to the _L0 twin below.
  modules.Add<PicBookVocabModule>(kNeutral | kTallIcon);
  modules.Add<PicBookVocabModule_L0>(kNeutral);
  // The marks come first in the argument list, so an explicit 0 is needed to reach the options.
  // ListFiles is handed over, not called here. AnyCase is not named and keeps its default, unlike
  // in the row of VideoClassModule.
  modules.Add<QuestionAnswer>(0, {.Files = {.List = QuestionAnswer::ListFiles}});
  modules.Add<SelectSpellingModule>(kNoInterrupt);

  // Reviews of words
  modules.Add<VocabReviewReadingModule>(kNeutral | kNoInterrupt);
  // Uses the same check, ErrorWords, as MistakeReview below, but goes without that row's
  // kNoInterrupt.
  modules.Add<ReadAfterMeReviewModule>(0, {.CheckType = CheckReviewExisted::ErrorWords});
  modules.Add<MistakeReview>(kNoInterrupt, {.CheckType = CheckReviewExisted::ErrorWords});
  // The one row that checks for PastWords; the two above it check for ErrorWords.
  modules.Add<LearnedVocabReview>(kNoInterrupt, {.CheckType = CheckReviewExisted::PastWords});
  // The two names differ on purpose of the row: the config name is not that of the class, while
  // the resource name is. Renaming the class therefore leaves both strings as they are, and they
  // have to be considered one by one.
  modules.Add<CurrentWeekVocabReview>(kNoInterrupt, {.ConfigName = "ReadAfterMeModule_Review_L0",
                                                     .ResourceName = "CurrentWeekVocabReview"});

  // Reading
  modules.Add<ListenStoryModule>();
  // Of the four echo rows only this one has kTallIcon. The next two keep kNeutral and kNegative,
  // and EchoReading_Review_L0 passes no marks.
  modules.Add<EchoReadingModule>(kNeutral | kNegative | kTallIcon);
  modules.Add<EchoReadingModule_L1>(kNeutral | kNegative);
  modules.Add<EchoReading_Review>(kNeutral | kNegative);
  modules.Add<EchoReading_Review_L0>();
  modules.Add<ReadTogetherModule>(kNeutral | kTallIcon);
  modules.Add<ReadAloneModule>(kNeutral | kNegative | kTallIcon);
  modules.Add<ReviewReadingModule>(kNeutral | kNoInterrupt);
  modules.Add<VoiceActingModule>();
  // Here the config name repeats the class name, unlike in the row of CurrentWeekVocabReview.
  // ResourceName is not named and keeps its default.
  modules.Add<BooksReview>(kTallIcon, {.ConfigName = "BooksReview"});
  modules.Add<BookFeedbackModule>();

  // Videos
  modules.Add<StartVideoModule>(kNoInterrupt);
  // The only row with kFilmRunsOn and the only one that sets AnyCase. Its file lister belongs to
  // LectureDataParser and not to the module's class, so a change to that parser function also
  // concerns this row.
  modules.Add<VideoClassModule>(
      kNoInterrupt | kFilmRunsOn,
      {.Files = {.List = LectureDataParser::ParseVideoClassModuleResource, .AnyCase = true}});
  modules.Add<VocabReviewVideos>();

  // Games
  modules.Add<PointRightPicModule>();
  // Standing under the heading of games does not make a row a kGame one: the PointRightPic rows
  // pass no marks, while WhoIsTrueGameModule below does.
  modules.Add<PointRightPicModule_Lv0>();
  modules.Add<PointRightPicModule_6Select>();
  modules.Add<SelectCorrectPictureModule>();
  modules.Add<WhoIsTrueGameModule>(kGame | kNoInterrupt);
  modules.Add<WhoIsFalseModule>(kGame | kNoInterrupt);
  modules.Add<PointRightPicAlphabetModule>();
  modules.Add<SelectCorrectFirstLetterModule>();
  modules.Add<PhonicsDragModule>(kNoInterrupt);
  // One of four rows that join kGame, kNoInterrupt and kTallIcon; the others are
  // CaterpillarGameModule, SentenceGameModule and PuzzleGameModule.
  modules.Add<BubbleTouchGameModule>(kGame | kNoInterrupt | kTallIcon);
  modules.Add<FireFightingGameModule>(kGame | kNoInterrupt);
  modules.Add<CatchingThiefGameModule>(kGame | kNoInterrupt);
  modules.Add<CaterpillarGameModule>(kGame | kNoInterrupt | kTallIcon);

  // Word games with cards that turn
  modules.Add<FlipCardGame>();
  modules.Add<FlipCardGame_L0>();
  // The only row among the games that has kNeutral.
  modules.Add<FlipMagicCardModule>(kNeutral);
  modules.Add<FlipCardGame_LV>();
  modules.Add<FlipCardGameModule_L1>(kGame | kNoInterrupt);
  // FlipCardGameModule and FlipCardGame are two classes with rows of their own. This one is marked
  // as a game, and FlipCardGame above passes no marks, so the shorter name must not be taken for
  // the longer one.
  modules.Add<FlipCardGameModule>(kGame | kNoInterrupt);

  // Word games with a train or a ship
  modules.Add<TrainGameLessonModule_L0>();
  // The _L1 row has kGame and kNoInterrupt, while the _L0 row above passes neither.
  modules.Add<TrainGameLessonModule_L1>(kGame | kNoInterrupt);
  modules.Add<VocabularyTrainGameModule>(kGame | kNoInterrupt);
  modules.Add<VocabularyTrainGameModule_Listening>(kGame | kNoInterrupt);
  modules.Add<ShipGameLessonModule_L1>(kGame | kNoInterrupt);
  modules.Add<VocabularyShipGameModule>(kGame | kNoInterrupt);
  // Passes no marks, unlike the two ship rows above it.
  modules.Add<ShipitGameModule>();

  // Word games with the mascot
  modules.Add<ZibboRun_Reading>(kGame | kNoInterrupt);
  modules.Add<ZibboRun_Listening>(kGame | kNoInterrupt);
  modules.Add<ZibboRunGameModule_L1>(kGame | kNoInterrupt);
  modules.Add<ZibboGetBigerGameModule>(kGame | kNoInterrupt);

  // Games with the words of a sentence
  modules.Add<FillWordGameModule>();
  modules.Add<SentenceGameModule>(kGame | kNoInterrupt | kTallIcon);
  // The row ending in Test passes none of its namesake's three marks. The same is true of
  // PuzzleGameModuleTest further down.
  modules.Add<SentenceGameModuleTest>();

  // Games with the pages of a book
  modules.Add<PaintingGameModule>(kGame | kNoInterrupt);
  modules.Add<PaintingGameLessonModule_L1>(kGame | kNoInterrupt);
  modules.Add<SentenceJudgementModule>();
  modules.Add<SentenceJudgementModule_KL>();
  modules.Add<PhotoAlbumGameModule>(kGame | kNoInterrupt);
  modules.Add<GalleryGameModule>(kGame | kNoInterrupt);
  modules.Add<GalleryGameModule_3Selects>(kGame | kNoInterrupt);
  // Spelled without the "er" in the class and in its header, so a search for "Gallery" does not
  // find this row.
  modules.Add<GallyGameModule_L1>(kGame | kNoInterrupt);
  modules.Add<PuzzleGameModule>(kGame | kNoInterrupt | kTallIcon);
  modules.Add<PuzzleGameModule_L1>(kGame | kNoInterrupt);
  modules.Add<PuzzleGameModuleTest>();
  modules.Add<SandBeachGameModule>(kGame | kNoInterrupt);
  modules.Add<SandBeachGameModule_L1>(kGame | kNoInterrupt);
  modules.Add<DrawingLessonModule>();
}

}  // namespace nimbra
