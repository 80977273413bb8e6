#include "nimbra/learner/UserDataManager.h"

#include "engine/draw/Canvas.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

constexpr float kWidestPad = 16.0f / 11;

}  // namespace

std::string UserDataManager::SavePath() const { return ApplicationManager::S().UserFolder(); }

std::string UserDataManager::UserID() const {
  return IdIn(ApplicationManager::S().User().savepath());
}

std::string UserDataManager::IdIn(const std::string& savePath) {
  return savePath.substr(savePath.rfind('/') + 1);
}

int UserDataManager::DeviceId() {
  if (!canvas && UIManager::IsCreated()) canvas = UIManager::S().GetCanvas()->object;
  if (canvas) isPad = canvas->Size().x / canvas->Size().y <= kWidestPad;
  return isPad ? 1 : 0;
}

int64_t UserDataManager::TimeStamp() {
  return UnixMilliseconds() + int64_t{1000} * UtcOffsetSeconds();
}

const Json& UserDataManager::NamingData() const { return ApplicationManager::S().NamingData; }

void UserDataManager::DownloadNamingResource() {
  for (const char* voice : {"monster_audio", "woman_audio", "man_audio"}) {
    for (const char* file : {"audio", "facetracking"}) {
      if (const std::string url = NamingUrl(voice, file); !url.empty())
        DownloadManager::S().AddSpareFile(url);
    }
  }
}

std::string UserDataManager::NamingUrl(std::string_view voice, std::string_view file) const {
  return TextOf(Member(NamingData(), voice, file));
}

void UserDataManager::SendEval(const std::string& eval) {
  const std::optional<std::string> spell = std::exchange(_spell, std::nullopt);
  SendDataToIOS(E_DATA_TYPE::Eval,
                spell ? LearningEventPayload{{"spell", *spell}}.AppendedTo(eval) : eval);
}

void UserDataManager::VideoGenerate(const std::string& dirPath, const std::string& pageUUID,
                                    const std::string& imageUrl, const std::string& text,
                                    float score, const std::string& dubberID) {
  Print("VideoGenerate:{0},{1},{2},{3},{4},{5}", dirPath, pageUUID, imageUrl, text, score,
        dubberID);
  try {
    Platform().VideoGenerate(dirPath, pageUUID, imageUrl, text,
                             ApplicationManager::RevertEvalSocre(score), dubberID);
  } catch (const std::exception& error) {
    PrintError("VideoGenerate error:{0}", error.what());
  }
}

void UserDataManager::SendDataToIOS(E_DATA_TYPE id, const std::string& data) {
  try {
    Platform().RecordNimbraEvent(static_cast<int>(id), data);
  } catch (const std::exception& error) {
    PrintError("SendDataToIOS Error:{0},{1}", id, data);
    PrintError("SendDataToIOS Error:{0}", error.what());
  }
}

void UserDataManager::SendDataToIOS(E_DATA_TYPE id, const LearningEventPayload& obj) {
  SendDataToIOS(id, obj.ToJson());
}

void UserDataManager::SendErrorInfo(USERERRORCODE errorcode, const LearningEventPayload& info) {
  PrintError("SendErrorInfo:{0},{1}", errorcode, info.ToJson());
  Guarded([&] { Platform().RecordNimbraEvent(static_cast<int>(errorcode), info.ToJson()); });
}

}  // namespace nimbra
