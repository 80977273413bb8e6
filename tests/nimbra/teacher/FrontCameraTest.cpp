/*
 * Shows the learner's camera picture and checks what is laid over it and what is drawn from it:
 * stickers, decorations, captures, the detector's input, flip books and screen effects. The view
 * comes from its prefab, the sticker and face managers are shared, and face reports come in
 * through the platform or as text messages from the host. Most of the overlays live for a few
 * seconds, so the tests step time to just before and just after the moment they should go.
 * Detection follows the view: once it is inactive there is no picture to examine.
 */
#include <gmock/gmock.h>

#include "engine/draw/RawImage.h"
#include "engine/draw/Texture.h"
#include "engine/io/Files.h"
#include "engine/screen/Screen.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/teacher/camera/FaceDetectManager.h"
#include "nimbra/teacher/camera/ForegroundEffectManager.h"
#include "nimbra/teacher/camera/StickEffect.h"
#include "nimbra/teacher/camera/Sticker.h"
#include "nimbra/teacher/camera/UIFrontCamera.h"
#include "nimbra/teacher/camera/UISequenceFrame.h"
#include "tests/nimbra/teacher/TestClassroom.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class FrontCameraTest : public SystemTest {
 protected:
  FrontCameraTest() { Frames(); }

  TestClassroom room;
  UIFrontCamera& view = *Instantiate("Prefabs/Teacher/Student")->Get<UIFrontCamera>();
  StickerManager& stickers = StickerManager::S();
  FaceDetectManager& faces = FaceDetectManager::S();
  const std::string saves = UserDataManager::S().SavePath();
};

TEST_F(FrontCameraTest, MirrorsTheCameraWhileItIsShown) {
  const RawImage& image = *view.object->Get<RawImage>();
  // The negative x mirrors the picture, and 5.87 by 4.4 is about 4 to 3. Turning the device the
  // other way flips the sign of y and leaves x alone.
  EXPECT_EQ(view.object->LocalScale(), Vec3(-5.87f, 4.4f, 1));
  Service<CameraDevice>().orientation = ScreenOrientation::LandscapeRight;
  Frames();
  EXPECT_EQ(view.object->LocalScale(), Vec3(-5.87f, -4.4f, 1));

  stickers.ShowWaitingRecord3D();
  Frames();
  stickers.HideWaitingRecord3D();
  // Hiding the sticker ends the sticker's use of the detector, while the platform goes on
  // detecting for as long as the view is shown.
  EXPECT_FALSE(faces.IsBegin());
  EXPECT_TRUE(Platform().IsFaceDetecting);
  view.object->SetActive(false);
  EXPECT_FALSE(image.Enabled()) << "without a picture it would be a white square";
  EXPECT_FALSE(Platform().IsFaceDetecting);
  view.object->SetActive(true);
  EXPECT_TRUE(image.Enabled() && image.texture);
}

TEST_F(FrontCameraTest, AStickerFollowsTheFaceForItsTime) {
  stickers.ShowRedNose();
  const SceneObject& nose = *stickers.GetSticker("RedNose")->object;
  // With no face seen yet the sticker exists at size 0, so it does not appear in a wrong place.
  EXPECT_EQ(nose.LocalScale(), Vec3(0));
  Play(2);
  // Asking again makes no second nose but restarts its time: it is still shown 2.9 seconds from
  // here, 4.9 after the first request, and gone at 3.1.
  stickers.ShowRedNose();
  EXPECT_EQ(view.object->FindAllBelow<Sticker>().size(), 1u);

  FaceData face{
      .faceNum = 1, .faceRect = {.left = 100, .right = 276}, .yaw = 190, .pitch = 5, .roll = 170};
  face.keyPoint[46] = {216, 88};
  Platform().OnFaceDetected(face);
  // An empty report follows, and the nose still has the pose of the face before it.
  Platform().OnFaceDetected({});
  Platform().OnSetIsFaceDetected(true);
  Play(2.9);
  EXPECT_EQ(nose.LocalPosition(), Vec3(0.25f, -0.25f, 0));
  // Yaw 190 and roll 170 both come out as 10, being 10 degrees either side of 180, while pitch 5
  // stays as it is.
  EXPECT_EQ(nose.LocalEuler(), Vec3(5, 10, 10));
  // The view is scaled by 4.4, so dividing by that gives the nose a height of 2.5 outside it.
  EXPECT_FLOAT_EQ(nose.LocalScale().y, 2.5f / 4.4f);
  EXPECT_TRUE(nose.IsShown());
  Play(0.2);
  EXPECT_FALSE(nose.IsShown());
}

TEST_F(FrontCameraTest, EveryStickerExistsAndTheTeachersReplacesTheOthers) {
  for (const char* name : {"Micphone", "Micphone3D", "DressGarland", "RedNose", "ZibboGlass",
                           "ZibboHat", "Crown", "Crown2", "Flush"}) {
    StickEffect::AddStickerEffect(name);
    EXPECT_THAT(view.object->FindAllBelow<Sticker>(Among::Shown),
                ElementsAre(stickers.GetSticker(name)));
  }
  EXPECT_THAT(errors, IsEmpty());
  StickEffect::AddStickerEffect("Unknown");
  EXPECT_EQ(errors.size(), 1u);
  EXPECT_FALSE(faces.IsBegin());
}

TEST_F(FrontCameraTest, TakesWhatIsSoundOfTheHostsReportsAndLogsNoPicture) {
  host.Send("GetReadVolume", "42.5");
  host.Send("GetReadVolume", "loud");
  host.Send("GetEngagementResult", "");
  Frames();
  EXPECT_EQ(room.voiceVolume, 42.5f);
  // "loud" and the empty text are each logged, and the volume read before them is kept.
  EXPECT_EQ(Logged("no number"), 2);

  faces.Perform("FaceAttri", "age:5;emotion:happy,0.9;emotion:sad;emotion:");
  // The later entries lack a confidence or a name, so they do not replace the complete one.
  EXPECT_EQ(faces.CurrentEmotion, "happy");
  EXPECT_EQ(faces.CurrentEmotionConfidence, 0.9f);
  EXPECT_TRUE(faces.Perform("PeopleImg", "iVBORw0KGgo"));
  EXPECT_EQ(Logged("iVBOR"), 0);
}

TEST_F(FrontCameraTest, CapturesStayInTheSaveFolder) {
  view.StartCapture("Read/Word_0/");
  view.StopCapture();
  EXPECT_TRUE(std::filesystem::is_directory(saves + "/Read/Word_0"));
  EXPECT_EQ(ReadFile(saves + "/FaceData.json"), "{}");
  EXPECT_EQ(host.Heard("UploadCaptures").at(0).Text(0), saves + "/");

  WriteFile(CacheFolder() / "cat.jpg", "");
  // The relative path leads out of the save folder. Preparing a capture folder must not empty what
  // lies there.
  view.InitCaptureFolder(relative(CacheFolder(), saves));
  EXPECT_TRUE(FileExists(CacheFolder() / "cat.jpg"));

  view.saveCapturePath = "Read/";
  view.isCapture = true;
  Frames(7);
  view.RemoveCapture(0.5f);
  // The earlier pictures are removed, and those left keep their numbers.
  EXPECT_THAT(ListFiles(saves + "/Read"), ElementsAre("Read_2.jpg", "Read_3.jpg"));
}

TEST_F(FrontCameraTest, DecorationsAreMadeOnceAndLeaveTogether) {
  const auto shown = [&] {
    return std::ranges::count_if(view.object->Children(), &SceneObject::IsActive);
  };
  view.DisplayCrown();
  view.DisplayCrown();
  view.DisplayCrown2();
  Play(4);
  view.DisplayFlush();
  Play(2.9);
  // The crowns came four seconds before the flush, yet all that is shown goes at the same time,
  // between 2.9 and 3.1 seconds after the flush.
  EXPECT_EQ(shown(), 4);
  EXPECT_TRUE(faces.IsBegin());
  Play(0.2);
  EXPECT_EQ(shown(), 0);
  EXPECT_FALSE(faces.IsBegin());
  EXPECT_THAT(errors, IsEmpty());
}

TEST_F(FrontCameraTest, TheDetectorGetsThePictureWhileThereIsOne) {
  const ImagePara image = view.CreateImage();
  EXPECT_EQ(glm::ivec2(image.width, image.height), view.webcamTexture->Size());
  // Four bytes for each pixel.
  EXPECT_EQ(std::ssize(view.FaceDetectBytes()), 4 * image.width * image.height);
  view.object->SetActive(false);
  EXPECT_EQ(view.CreateImage().width, 0);
  EXPECT_THAT(view.FaceDetectBytes(), IsEmpty());

  Pixels stripe({4, 2});
  stripe.At(2, 0) = {255, 0, 0, 255};
  const auto whole = std::make_shared<Texture>(stripe);
  // At 0.5 every second pixel is taken in both directions, so 4 by 2 becomes 2 by 1: columns 0 and
  // 2 of the first row. A share of 0 hands back the same texture, not a copy.
  EXPECT_THAT(UIFrontCamera::TextureCut(whole, 0.5f)->Read().data,
              ElementsAre(stripe.At(0, 0), stripe.At(2, 0)));
  EXPECT_EQ(UIFrontCamera::TextureCut(whole, 0), whole);
}

TEST_F(FrontCameraTest, AFlipBookComesInTurnsAndLeaves) {
  SceneObject* book = Screen(R"(<Object><UISequenceFrame FrameObject="A; B" FrameInterval="0.09"/>
      <Object name="A" active="false"/><Object name="B" active="false"/></Object>)");
  auto& frames = *book->Get<UISequenceFrame>();
  std::vector<float> moves;
  frames.BG_Move.Add(this, [&](float share) { moves.push_back(share); });
  const auto watch = [&](int count) {
    std::string seen;
    // The letter is added in the loop's step, after the frame has run, so it shows the state that
    // the frame left.
    for (; count--; seen += book->Child(0)->IsShown() ? "A" : book->Child(1)->IsShown() ? "B" : "-")
      Frames();
    return seen;
  };
  frames.IsStartPlay = true;
  // An interval of 0.09 seconds lasts three frames here. Nothing shows during the first interval,
  // and B comes before A.
  EXPECT_EQ(watch(12), "---BBBAAABBB");
  EXPECT_TRUE(std::ranges::is_sorted(moves) && moves.back() == 1);
  frames.IsStartPlay = false;
  // After the stop the book may finish a few pictures, but once it is blank it stays blank, and
  // the background has moved back to 0.
  EXPECT_THAT(watch(15), testing::MatchesRegex("[AB]+-+"));
  EXPECT_EQ(moves.back(), 0);
}

TEST_F(FrontCameraTest, AForegroundEffectIsThereOnceAndForItsTime) {
  BuiltIn().Define("Prefabs/FgEffect/Rain.xml", R"(<ForegroundEffect LifeTime="1"/>)");
  // The second request comes at 0.5 and does not extend the effect's one second, so at 1.1 it is
  // gone. The third then starts a new one, still there after 0.9.
  for (const double wait : {0.5, 0.6, 0.9}) {
    ForegroundEffectManager::S().ShowForegroundEffect("Rain");
    Play(wait);
    EXPECT_EQ(World::Current().Find<ForegroundEffect>() != nullptr, wait != 0.6);
  }
}

}  // namespace
}  // namespace nimbra
