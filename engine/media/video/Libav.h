/*
 * Binds libav at run time: one function pointer for each call, with name and type taken from the
 * headers. The first Av() builds the single instance, whose member initialisers look the names up
 * one after another. A name that isn't found leaves a null pointer and makes the whole set
 * unusable, so IsUsable has to be asked before anything is called through Av().
 */
#pragma once

#include <string>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

namespace engine {

// The functions of libav that we call, found when the first video is opened.
class Libav {
  void* Find(const char* name);
  // Has to stand, like why_, above the pointers: members are initialised in this order, and Find
  // writes to both.
  bool complete_ = true;
  std::string why_;  // it is not

 public:
  static const Libav& Get();
  bool IsUsable() const;  // otherwise it says so in the log, and nothing may be called

// The :: reaches libav's own declaration, since the member hides it by the same name.
#define FUNCTION(name) decltype(&::name) name = reinterpret_cast<decltype(&::name)>(Find(#name))
  FUNCTION(av_channel_layout_default);
  FUNCTION(av_dict_free);
  FUNCTION(av_dict_set);
  FUNCTION(av_find_best_stream);
  FUNCTION(av_frame_alloc);
  FUNCTION(av_frame_free);
  FUNCTION(av_free);
  FUNCTION(av_log_set_level);
  FUNCTION(av_malloc);
  FUNCTION(av_packet_alloc);
  FUNCTION(av_packet_free);
  FUNCTION(av_read_frame);
  FUNCTION(av_seek_frame);
  FUNCTION(avcodec_alloc_context3);
  FUNCTION(avcodec_flush_buffers);
  FUNCTION(avcodec_free_context);
  FUNCTION(avcodec_open2);
  FUNCTION(avcodec_parameters_alloc);
  FUNCTION(avcodec_parameters_copy);
  FUNCTION(avcodec_parameters_free);
  FUNCTION(avcodec_parameters_to_context);
  FUNCTION(avcodec_receive_frame);
  FUNCTION(avcodec_send_packet);
  FUNCTION(avformat_alloc_context);
  FUNCTION(avformat_close_input);
  FUNCTION(avformat_find_stream_info);
  FUNCTION(avformat_index_get_entry_from_timestamp);
  FUNCTION(avformat_open_input);
  FUNCTION(avio_alloc_context);
  FUNCTION(avio_context_free);
  FUNCTION(avio_read);
  FUNCTION(avio_seek);
  FUNCTION(avio_size);
  FUNCTION(swr_alloc);
  FUNCTION(swr_convert_frame);
  FUNCTION(swr_free);
  FUNCTION(sws_freeContext);
  FUNCTION(sws_getCachedContext);
  FUNCTION(sws_getCoefficients);
  FUNCTION(sws_scale);
  FUNCTION(sws_setColorspaceDetails);
#undef FUNCTION

 private:
  Libav();
};

inline const Libav& Av() { return Libav::Get(); }

}  // namespace engine
