#ifndef ORV_CONVERT_H
#define ORV_CONVERT_H

#include "orv_types.h"

#ifdef __cplusplus
extern "C" {
#endif
#pragma GCC visibility push(default)

/* Converting and joining media. A job is made, opened with its parameters, started and then polled
 * until it is finished or stopped; it works on a thread of its own. Jobs, mergers and parameters
 * are used by one thread at a time, except for the calls that stop, pause, resume and ask.
 *
 * An output file is written under a temporary name in its folder and gets its own name when it is
 * complete; a file that it replaces passes on its access rights. A job that fails or is stopped
 * leaves nothing behind, and an older file as it was. An output stream is written directly, from
 * its first byte, and keeps what it got. Tags of the input are not carried over. */

/* ---- Job ---- */

/* The argument is reserved (-1). */
OrvConv *OrvConvCreate(int reserved);

/* A job that copies the picture and the sound stream, with their rotation, without encoding. Turned
 * pictures fit only into containers of the MP4 family ("mp4", "mov", "3gp" and their like), since
 * the others would lay them on their side. Of its parameters only the chapters count, and the
 * program of an Alt call. A trim begins at the key frame at or before its start. With chapters, a
 * container may refuse a stream only when the job runs. */
OrvConv *OrvConvCreateCopy(int reserved);

/* Stops a job that has not ended, waits for its thread and lets go of input and output. */
void OrvConvClose(OrvConv *job);
void OrvConvDestroy(OrvConv *job); /* closes first */

/* A job is opened once. The open calls copy the parameters (null: all defaults) and keep a
 * reference on streams and tracks until the close. Streams are read from their first byte.
 *
 * The format is the name of a container ("mp4", "matroska") or an extension ("mkv"); null: by the
 * output's extension. "framedump" asks for the input backwards, as a Matroska file with FLAC sound
 * in which every picture is a key frame; it needs an input that can be gone back in, so no tracks.
 *
 * They answer 0 for: an input that cannot be read; an output that is one of the inputs, is no
 * regular file or may not be written; an unknown format, or one that opens files or addresses by
 * itself; a codec without an encoder or that the container cannot hold; values that the encoder
 * refuses; a subtitle, watermark or background sound that was asked for and cannot be read; no
 * stream left to write. */
int OrvConvOpenFileToFile(OrvConv *job, const char *input, const char *output, const char *format,
                          OrvConvParams *params);

/* For input that holds several programs; see OrvConvSetProgramIndex. */
int OrvConvOpenAltFileToFile(OrvConv *job, const char *input, const char *output,
                             const char *format, OrvConvParams *params);
int OrvConvOpenAltFileToStream(OrvConv *job, const char *input, OrvStream *output,
                               const char *format, OrvConvParams *params);

int OrvConvOpenStreamToFile(OrvConv *job, OrvStream *input, const char *output, const char *format,
                            OrvConvParams *params);
int OrvConvOpenStreamToStream(OrvConv *job, OrvStream *input, OrvStream *output, const char *format,
                              OrvConvParams *params);

/* Each of a, b and c may be null; the first track of each kind is used. It must know its size, or
 * its sample rate (and its channels, else 2), or hold a frame already. The job waits for frames and
 * ends at the tracks' end markers, never at an empty queue. */
int OrvConvOpenTracksToFile(OrvConv *job, OrvTrack *a, OrvTrack *b, OrvTrack *c, const char *output,
                            const char *format, OrvConvParams *params);
int OrvConvOpenTracksToStream(OrvConv *job, OrvTrack *a, OrvTrack *b, OrvTrack *c,
                              OrvStream *output, const char *format, OrvConvParams *params);

/* Between the open call and the start, in times of the input; duration 0: to the end. */
void OrvConvSetTrimRange(OrvConv *job, int64_t start, int64_t duration);

/* Starts, or resumes a paused job; 0 for one that is not open, has ended or was stopped. */
int OrvConvStart(OrvConv *job);

/* 1 when the job was running or paused. */
int OrvConvPause(OrvConv *job);

/* In any state and for good; returns at once. It also ends a running open call. No effect on a
 * finished job. */
void OrvConvStop(OrvConv *job);

int OrvConvIsRunning(OrvConv *job); /* started, and neither paused nor ended */
int OrvConvIsPaused(OrvConv *job);
int OrvConvIsStopped(OrvConv *job); /* a stop has taken effect: no temporary file is left */

/* 1 when the job has ended by itself: it failed, or the output is complete under its name. Ask
 * OrvConvHasFailed which of the two. Stays 0 for a stopped job. */
int OrvConvIsFinished(OrvConv *job);

/* 1 when a write or a read failed, nothing could be decoded or the trim range holds nothing. Of a
 * cut or damaged input what is there is converted. */
int OrvConvHasFailed(OrvConv *job);

/* Microseconds of input to convert (0 while unknown), and how many of them are done. */
uint64_t OrvConvGetProgressTotal(OrvConv *job);
uint64_t OrvConvGetProgressDone(OrvConv *job);

/* Belongs to the job; no call takes it. */
OrvConvTarget *OrvConvGetEffectTarget(OrvConv *job);

/* ---- Parameters ----
 *
 * The setters copy their values and may come in any order. What is not set leaves picture and sound
 * as they are. */

OrvConvParams *OrvConvCreateParams(void);
void OrvConvDestroyParams(OrvConvParams *params); /* the job may run on */

/* Times in the output. Where a copy begins before the start of its trim, they still count from that
 * start; only a chapter at 0 begins with the copy. */
void OrvConvAddChapter(OrvConvParams *params, uint64_t start, uint64_t duration, const char *title);

/* Codecs, the same numbers on every machine. Not every one has an encoder. */
enum OrvCodec {
    OrvCodecNone = -1, /* the output has no such stream */
    OrvCodecUsual = 0, /* what the container usually holds */

    OrvCodecMpeg1 = 1,
    OrvCodecMpeg2 = 2,
    OrvCodecH263 = 5,
    OrvCodecMjpeg = 8,
    OrvCodecMpeg4 = 13,
    OrvCodecMsMpeg4v3 = 17,
    OrvCodecWmv1 = 18,
    OrvCodecWmv2 = 19,
    OrvCodecFlv1 = 22,
    OrvCodecDv = 25,
    OrvCodecH264 = 28,
    OrvCodecTheora = 31,
    OrvCodecVc1 = 71,
    OrvCodecWmv3 = 72,
    OrvCodecVp8 = 141,
    OrvCodecVp9 = 169,
    OrvCodecDx50 = 0x30355844, /* MPEG-4 under that tag */
    OrvCodecXvid = 0x44495658, /* likewise */
    OrvCodecH265 = 0x48323635,

    OrvCodecPcm16 = 0x10000,
    OrvCodecPcm16BigEndian = 0x10001,
    OrvCodecMuLaw = 0x10006,
    OrvCodecALaw = 0x10007,
    OrvCodecPcm32 = 0x10008,
    OrvCodecPcm24BigEndian = 0x1000d,
    OrvCodecAdpcmImaQt = 0x11000,
    OrvCodecAdpcmSwf = 0x1100d,
    OrvCodecAmrNb = 0x12000,
    OrvCodecMp2 = 0x15000,
    OrvCodecMp3 = 0x15001,
    OrvCodecAac = 0x15002,
    OrvCodecAc3 = 0x15003,
    OrvCodecVorbis = 0x15005,
    OrvCodecWma1 = 0x15007,
    OrvCodecWma2 = 0x15008,
    OrvCodecFlac = 0x1500c,
    OrvCodecAlac = 0x15010,
    OrvCodecWmaPro = 0x15026,
    OrvCodecEac3 = 0x15029
};

/* OrvCodec numbers. A kind of stream that the input lacks is left out. */
void OrvConvSetVideoCodec(OrvConvParams *params, int32_t codec);
void OrvConvSetAudioCodec(OrvConvParams *params, int32_t codec);

/* Chooses among the encoders of the codec, by FFmpeg's name ("aac"). */
void OrvConvSetAudioEncoderName(OrvConvParams *params, const char *name);

/* Effort of the H.264 and H.265 encoders: 0 very fast, 1 fast, 2 medium (the default), 3 slow. */
void OrvConvSetH26xOption(OrvConvParams *params, int value);

/* H.264: 66 baseline, 77 main, 100 high. H.265: 1 main. */
void OrvConvSetVideoProfile(OrvConvParams *params, int profile);

/* Without it the size of the cut and turned picture; pixels are always square. Odd sides are
 * rounded down to even ones, except for MJPEG. */
void OrvConvSetVideoSize(OrvConvParams *params, int width, int height);

/* A constant rate; without it the input's times are kept where encoder and container allow that.
 * MPEG-1 and MPEG-2 get the nearest rate they know, DV that of its size. */
void OrvConvSetVideoFrameRate(OrvConvParams *params, int numerator, int denominator);

/* 1 to 100; it holds over a bit rate. With neither it is 60. */
void OrvConvSetVideoQuality(OrvConvParams *params, int quality);
void OrvConvSetVideoBitRate(OrvConvParams *params, int bitRate); /* bits a second */

void OrvConvSetAudioChannels(OrvConvParams *params, int channels);

/* Both are moved to the nearest that the encoder knows. The format is an OrvSampleFormat. */
void OrvConvSetAudioSampleRate(OrvConvParams *params, int rate);
void OrvConvSetAudioSampleFormat(OrvConvParams *params, int format);

/* 1 to 100; it holds over a bit rate. */
void OrvConvSetAudioQuality(OrvConvParams *params, int quality);
void OrvConvSetAudioBitRate(OrvConvParams *params, int bitRate);

/* In percent. A: volume. C: pitch. */
void OrvConvSetAudioEffectA(OrvConvParams *params, int value);
void OrvConvSetAudioEffectC(OrvConvParams *params, int value);

/* A: of the pictures. B: of the sound. 0 or below counts as 100. */
void OrvConvSetSpeedA(OrvConvParams *params, int percent);
void OrvConvSetSpeedB(OrvConvParams *params, int percent);

/* 1 (the default): the speed keeps the pitch. */
void OrvConvSetAudioEffectFlag(OrvConvParams *params, int flag);

/* A picture is set upright as its medium asks and fitted into the middle of the crop frame; the
 * crop rectangle is cut out of that, turned, and brought to the output size. Then come the effects,
 * the subtitle and the watermarks. */

/* 0: the input's size. */
void OrvConvSetCropFrameSize(OrvConvParams *params, int width, int height);

/* Fractions of the crop frame. What lies outside is left out; with nothing inside no job opens. */
void OrvConvSetCropRect(OrvConvParams *params, double x, double y, double width, double height);

void OrvConvSetRotation(OrvConvParams *params, int degrees); /* clockwise, quarter turns */

/* Mode 0 stretches to the output size, any other (the default) keeps the aspect. The colour fills
 * what the picture leaves free, of the crop frame too; its alpha is not used. */
void OrvConvSetCropFill(OrvConvParams *params, int mode, uint32_t argb);

void OrvConvSetVideoEffectA(OrvConvParams *params, int value); /* contrast, 100 neutral */
void OrvConvSetVideoEffectB(OrvConvParams *params, int value); /* brightness, -100 to 100 */
void OrvConvSetVideoEffectC(OrvConvParams *params, int value); /* saturation, 100 neutral */
void OrvConvSetVideoEffectD(OrvConvParams *params, int value); /* gamma, 100 neutral */
void OrvConvSetVideoEffectE(OrvConvParams *params, int value); /* hue in degrees */

/* Of an input that is opened by an Alt call, counted from 0; ignored without such a program. */
void OrvConvSetProgramIndex(OrvConvParams *params, int program);

/* Which of the sound streams, counted from 0; outside them: the usual one. */
void OrvConvSetSelectionB(OrvConvParams *params, int value);

/* ---- Parameters: the subtitle that is burnt in. Of the first three calls the last holds. ---- */

/* Counted as by OrvReaderGetSubtitleCount; -1: none. With a stream of pictures no job opens. */
void OrvConvSelectSubtitleStream(OrvConvParams *params, int stream);
void OrvConvSetSubtitleFlag(OrvConvParams *params, int flag); /* 1: none */
void OrvConvSetSubtitleFile(OrvConvParams *params, const char *path);

/* Its times are those of the input, before trim and speed; a positive offset shows it later. */
void OrvConvSetSubtitleTimeOffset(OrvConvParams *params, int64_t offset);
void OrvConvSetSubtitleFont(OrvConvParams *params, const char *family); /* "": its own */
void OrvConvSetSubtitleStylePair(OrvConvParams *params, int x, int y);  /* scale in percent */

/* ---- Parameters: watermarks ----
 *
 * A slot holds one image and, on top of it, one text; later slots lie on top of earlier ones. Each
 * is placed by the FixedRealPair call (its top left corner, in fractions of the output picture) or
 * by the ModeValue call (an alignment code as for OrvTextSetAlignment, with ModeRealA and ModeRealB
 * as margins in fractions of the picture's width and height), whichever came last. */

void OrvConvSetWatermarkCount(OrvConvParams *params, int count);

/* The slot that the ImageWm and TextWm setters write to; outside the count: none. */
void OrvConvSelectWatermark(OrvConvParams *params, int index);

/* The file or stream that the player has open now; the job opens it for itself. A video runs along
 * with the output, and its last picture stays. */
void OrvConvSetImageWmMedia(OrvConvParams *params, OrvPlayer *player);
void OrvConvSetImageWmStream(OrvConvParams *params, OrvStream *image); /* retained */

/* A second image, stretched over the whole first one, whose alpha masks it. */
void OrvConvSetImageWmStream2(OrvConvParams *params, OrvStream *image);
void OrvConvSetImageWmFile2(OrvConvParams *params, const char *path);

void OrvConvSetImageWmOpacity(OrvConvParams *params, int opacity); /* 0 to 255 */
void OrvConvSetImageWmAngle(OrvConvParams *params, int degrees);   /* clockwise, about its middle */

/* The part of the image that is used, in fractions of the image. */
void OrvConvSetImageWmRect(OrvConvParams *params, double x, double y, double width, double height);

/* Scale in percent; at 100 a pixel of the image is as high as one of the output. */
void OrvConvSetImageWmPairA(OrvConvParams *params, int64_t x, int64_t y);

void OrvConvSetImageWmFixedRealPair(OrvConvParams *params, double x, double y);
void OrvConvSetImageWmModeValue(OrvConvParams *params, int value);
void OrvConvSetImageWmModeRealA(OrvConvParams *params, double value);
void OrvConvSetImageWmModeRealB(OrvConvParams *params, double value);

void OrvConvSetTextWmText(OrvConvParams *params, const char *text); /* plain; "\n" breaks a line */
void OrvConvSetTextWmFont(OrvConvParams *params, const char *family);
void OrvConvSetTextWmFontSize(OrvConvParams *params, int size);   /* in 1/256 of the picture */
void OrvConvSetTextWmOpacity(OrvConvParams *params, int opacity); /* 0 to 255 */
void OrvConvSetTextWmColorA(OrvConvParams *params, uint32_t argb);
void OrvConvSetTextWmPairA(OrvConvParams *params, int64_t x, int64_t y); /* scale in percent */
void OrvConvSetTextWmFixedRealPair(OrvConvParams *params, double x, double y);
void OrvConvSetTextWmModeValue(OrvConvParams *params, int value);
void OrvConvSetTextWmModeRealA(OrvConvParams *params, double value);
void OrvConvSetTextWmModeRealB(OrvConvParams *params, double value);

/* ---- Parameters: background sounds ----
 *
 * They begin with the output and end with it at the latest; speed, pitch and volume of the medium
 * do not touch them. A medium without sound gets a sound stream for them. */

void OrvConvSetAudioBgCount(OrvConvParams *params, int count);

/* The one that the AudioBg setters write to; outside the count: none. */
void OrvConvSelectAudioBg(OrvConvParams *params, int index);

void OrvConvSetAudioBgMedia(OrvConvParams *params, OrvPlayer *player); /* as for images */
void OrvConvSetAudioBgStream(OrvConvParams *params, OrvStream *audio); /* retained */
void OrvConvSetAudioBgVolume(OrvConvParams *params, int percent);

/* 1 (the default): mixed with the medium's sound. Any other: in its place. */
void OrvConvSetAudioBgMode(OrvConvParams *params, int mode);

void OrvConvSetAudioBgSwitch(OrvConvParams *params, int on); /* 1: repeated to the end */

/* Bands of one octave, by their middle in Hz and their gain in dB; count 0: none. */
void OrvConvSetAudioBgEqualizer(OrvConvParams *params, const double *frequencies,
                                const double *gains, uint32_t count);

/* ---- Parameters that are accepted and have no effect ---- */

void OrvConvSetOgvOptionA(OrvConvParams *params, int value);
void OrvConvSetOgvOptionB(OrvConvParams *params, int value);
void OrvConvSetCropOption(OrvConvParams *params, int value);

void OrvConvSetSubtitleStyleA(OrvConvParams *params, int value);
void OrvConvSetSubtitleStyleB(OrvConvParams *params, int value);
void OrvConvSetSubtitleStyleC(OrvConvParams *params, int value);
void OrvConvSetSubtitleStyleD(OrvConvParams *params, int value);
void OrvConvSetSubtitleStyleE(OrvConvParams *params, int value);
void OrvConvSetSubtitleStyleF(OrvConvParams *params, int value);
void OrvConvSetSubtitleStyleG(OrvConvParams *params, int value);
void OrvConvSetSubtitleStyleH(OrvConvParams *params, int value);
void OrvConvSetSubtitleStyleI(OrvConvParams *params, int value);
void OrvConvSetSubtitleRealA(OrvConvParams *params, double value);
void OrvConvSetSubtitleRealB(OrvConvParams *params, double value);

void OrvConvSetImageWmValueA(OrvConvParams *params, int value);
void OrvConvSetImageWmValueB(OrvConvParams *params, int value);
void OrvConvSetImageWmValueC(OrvConvParams *params, int value);
void OrvConvSetImageWmValueD(OrvConvParams *params, int value);
void OrvConvSetImageWmValueE(OrvConvParams *params, int value);
void OrvConvSetImageWmValueF(OrvConvParams *params, int value);
void OrvConvSetImageWmPairB(OrvConvParams *params, int a, int b);
void OrvConvSetImageWmPairC(OrvConvParams *params, int a, int b);
void OrvConvSetImageWmPairD(OrvConvParams *params, int a, int b);
void OrvConvSetImageWmPairE(OrvConvParams *params, int a, int b);
void OrvConvSetImageWmRealA(OrvConvParams *params, double value);
void OrvConvSetImageWmRealB(OrvConvParams *params, double value);
void OrvConvSetImageWmRealPair(OrvConvParams *params, double a, double b);
void OrvConvSetImageWmSwitchA(OrvConvParams *params, int on);
void OrvConvSetImageWmSwitchB(OrvConvParams *params, int on);
void OrvConvSetImageWmSwitchC(OrvConvParams *params, int on);
void OrvConvSetImageWmSwitchD(OrvConvParams *params, int on);

void OrvConvSetTextWmExtraText(OrvConvParams *params, const char *text);
void OrvConvSetTextWmColorB(OrvConvParams *params, uint32_t argb); /* of a shadow without depth */
void OrvConvSetTextWmColorC(OrvConvParams *params, uint32_t argb); /* of an outline without width */
void OrvConvSetTextWmValueA(OrvConvParams *params, int value);
void OrvConvSetTextWmSwitchA(OrvConvParams *params, int on);
void OrvConvSetTextWmSwitchB(OrvConvParams *params, int on);
void OrvConvSetTextWmSwitchC(OrvConvParams *params, int on);
void OrvConvSetTextWmSwitchD(OrvConvParams *params, int on);
void OrvConvSetTextWmSwitchE(OrvConvParams *params, int on);
void OrvConvSetTextWmSwitchF(OrvConvParams *params, int on);
void OrvConvSetTextWmRealA(OrvConvParams *params, double value);
void OrvConvSetTextWmRealB(OrvConvParams *params, double value);
void OrvConvSetTextWmRealC(OrvConvParams *params, double value);
void OrvConvSetTextWmRealD(OrvConvParams *params, double value);

void OrvConvSetAudioBgPairA(OrvConvParams *params, int a, int b);
void OrvConvSetAudioBgPairB(OrvConvParams *params, int a, int b);
void OrvConvSetAudioBgPairC(OrvConvParams *params, int64_t a, int b);

/* ---- Merger: stretches of several files, one after the other, in one output ----
 *
 * The output's parameters give codecs, size and rates (where they give none: the first segment with
 * such a stream), and watermarks, background sounds and chapters; a segment's give its crop,
 * effects, speed and subtitle. The output has a picture or a sound stream when any segment has one;
 * the others get black or silence, and each segment lasts as long as its longer stream.
 *
 * The file is completed as soon as no segment waits. One that comes after that makes the merger
 * write the file anew; the completed one stays until the new one replaces it. So only the time
 * depends on when segments are added: add them all at once. */

OrvMerger *OrvMergerCreate(int reserved); /* -1 */

/* Once, before the start; refuses what the open calls of a job refuse of an output. */
int OrvMergerSetOutput(OrvMerger *merger, const char *output, const char *format,
                       OrvConvParams *params);

/* Starts or resumes. It may come before the first segment: the merger then waits. */
int OrvMergerStart(OrvMerger *merger);

/* Queues a stretch of a file (duration 0: to its end); 1 when it can be opened and is not the
 * output. 0 after a stop or a failure. One failure is not for good: that no segment so far has a
 * stream which the output takes. */
int OrvMergerAddSegment(OrvMerger *merger, const char *input, int64_t start, int64_t duration,
                        OrvConvParams *params);
int OrvMergerAddSegmentAlt(OrvMerger *merger, const char *input, int64_t start, int64_t duration,
                           OrvConvParams *params);

int OrvMergerPause(OrvMerger *merger);

/* As for a job. A finished merger stays finished, and takes no more segments. */
void OrvMergerStop(OrvMerger *merger);

int OrvMergerIsRunning(OrvMerger *merger);
int OrvMergerIsPaused(OrvMerger *merger);
int OrvMergerIsStopped(OrvMerger *merger);

/* 1 when it failed, or when the output is complete under its name with all segments so far, of
 * which there is at least one. 0 again from the moment another one is accepted. */
int OrvMergerIsFinished(OrvMerger *merger);
int OrvMergerHasFailed(OrvMerger *merger);

uint64_t OrvMergerGetProgressTotal(OrvMerger *merger);
uint64_t OrvMergerGetProgressDone(OrvMerger *merger);

/* Stops a merge that is not finished and waits for its thread. */
void OrvMergerClose(OrvMerger *merger);
void OrvMergerDestroy(OrvMerger *merger); /* closes first */

#pragma GCC visibility pop
#ifdef __cplusplus
}
#endif

#endif
