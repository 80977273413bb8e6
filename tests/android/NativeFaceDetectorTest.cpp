/*
 * Checks that a detector loaded from a shared library writes into the caller's own record, and
 * that a failure to load it throws.
 */
#include <gtest/gtest.h>

#include <stdexcept>

#include "android/jni/NativeFaceDetector.h"

namespace android {
namespace {

class NativeFaceDetectorTest : public testing::Test {
 protected:
  // The last of the 3 * 2 bytes is what the library reports as the number of faces.
  const uint8_t image[6] = {0, 0, 0, 0, 0, 2};
  nimbra::ImagePara para{.width = 3, .height = 2, .rotation = 90};
  nimbra::FaceData face{.magic = 7};
};

TEST_F(NativeFaceDetectorTest, TheHostsLibraryFillsTheRecordInPlace) {
  NativeFaceDetector().Detect(image, para, face);
  EXPECT_EQ(face.faceNum, 2);
  EXPECT_EQ(face.faceRect.bottom, 2);
  EXPECT_EQ(face.keyPoint.back().y, 0.5f);
  EXPECT_EQ(face.roll, 90);
  EXPECT_EQ(face.distance, 31.5f);
  EXPECT_EQ(face.magic, 7);
}

TEST_F(NativeFaceDetectorTest, AMissingLibraryOrFunctionIsAnError) {
  // The C maths library loads, but has no `faceDetect`.
  for (const char* library : {"libMissing.so", "libm.so.6"}) {
    EXPECT_THROW(NativeFaceDetector(library).Detect(image, para, face), std::runtime_error);
  }
}

}  // namespace
}  // namespace android
