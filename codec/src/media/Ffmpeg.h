#pragma once

#include <memory>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavcodec/bsf.h>
#include <libavformat/avformat.h>
#include <libavutil/channel_layout.h>
#include <libavutil/display.h>
#include <libavutil/imgutils.h>
#include <libavutil/opt.h>
#include <libavutil/pixdesc.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

struct FreeFfmpegObject
{
    void operator()(AVFormatContext *input) const { avformat_close_input(&input); }
    void operator()(AVFrame *frame) const { av_frame_free(&frame); }
    void operator()(AVPacket *packet) const { av_packet_free(&packet); }
    void operator()(AVCodecContext *context) const { avcodec_free_context(&context); }
    void operator()(AVBSFContext *filter) const { av_bsf_free(&filter); }
    void operator()(SwrContext *context) const { swr_free(&context); }
    void operator()(SwsContext *context) const { sws_freeContext(context); }
};

using InputPointer = std::unique_ptr<AVFormatContext, FreeFfmpegObject>;
using FramePointer = std::unique_ptr<AVFrame, FreeFfmpegObject>;
using PacketPointer = std::unique_ptr<AVPacket, FreeFfmpegObject>;
using CodecPointer = std::unique_ptr<AVCodecContext, FreeFfmpegObject>;
using PacketFilterPointer = std::unique_ptr<AVBSFContext, FreeFfmpegObject>;
using ResamplerPointer = std::unique_ptr<SwrContext, FreeFfmpegObject>;
using ScalerPointer = std::unique_ptr<SwsContext, FreeFfmpegObject>;
