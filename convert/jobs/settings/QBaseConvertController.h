#pragma once

#include "CountedObject.h"
#include "QBaseConverterInfo.h"

/// Turns the description of a conversion into the settings of the media library, and tags the
/// finished file. A converter calls its steps on the converter's thread. `params` is an
/// `OrvConvParams`; without one a step answers false.
class QBaseConvertController : public CountedObject
{
public:
    /// Works on the caller's record from now on, which stays the caller's. Null is ignored.
    virtual void setConverterInfo(QBaseConverterInfo *info);

    /// Never null: until another one is set, it is a record of the controller's own.
    virtual QBaseConverterInfo *converterInfo() { return m_info; }

    /// Encoding, crop, effects and subtitle.
    virtual bool setOutputParamConfig(void *params);

    /// Watermarks and background sounds.
    virtual bool setWatarmarkerConfig(void *params);

    /// The chapters of the input file, in the times of the output. False for an input of tracks.
    virtual bool setChapter(void *params);

    // For subclasses; the target is an `OrvConvTarget`.
    virtual bool setVideoEffect(void * /*target*/) { return true; }
    virtual bool setAudioEffect(void * /*target*/) { return true; }

    /// Replaces all tags of the file at the output path. False when the output is not taggable, and
    /// when saving fails. A file of a type that the tag editor does not know stays as it is: true.
    [[nodiscard]] virtual bool setAudioTag();

    /// Outputs without video are, and those whose format is "mp4" or "mov".
    bool isTaggable() const;

    /// Whether the bytes have the form of UTF-8 with at most three of them to a character.
    static bool IsUTF8(const char *text);

private:
    std::unique_ptr<QBaseConverterInfo> m_ownInfo = std::make_unique<QBaseConverterInfo>();
    QBaseConverterInfo *m_info = m_ownInfo.get();
};
