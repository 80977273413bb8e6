// The records of face detection, laid out as the host's native library reads and writes them.
#pragma once

#include <array>
#include <cstdint>

namespace nimbra {

struct ImagePara {
  int32_t width = 0, height = 0, format = 0, rotation = 0;
};

struct FaceRect {
  int32_t left = 0, top = 0, right = 0, bottom = 0;
};

struct KeyPoint {
  float x = 0, y = 0;
};

struct FaceData {
  int32_t faceNum = 0;
  float faceSize = 0;
  FaceRect faceRect;
  std::array<KeyPoint, 106> keyPoint;
  float yaw = 0, pitch = 0, roll = 0, distance = 0;
  int32_t magic = 0;
};

static_assert(sizeof(ImagePara) == 16 && sizeof(FaceData) == 892);

}  // namespace nimbra
