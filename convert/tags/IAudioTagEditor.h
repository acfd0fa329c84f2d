#pragma once

#include "AudioTagField.h"

class IByteStream;

enum AudioFileType : int32_t {
    kAudioFileNone = -1,
    kAudioFileWav = 0,
    kAudioFileWma = 1,
    kAudioFileMp3 = 2,
    kAudioFileAac = 3,
    kAudioFileM4a = 4,
    kAudioFileOgg = 5,
    kAudioFileApe = 6,
    kAudioFileFlac = 7,
};

/// Reads the tags of an audio file and rewrites them in place. One thread at a time.
///
/// Results are 0 for success and -1 for failure, which is also the answer while nothing is open.
/// Indices run over the fields of all tags of the file. Fields that are handed in are copied.
class IAudioTagEditor
{
public:
    /// Opens for reading and writing. The extension only says which type is tried first.
    virtual int Open(const wchar_t *path) = 0;
    /// The stream stays the caller's and must live until the editor is closed.
    virtual int Attach(IByteStream *stream) = 0;
    /// Changes that were not saved are lost.
    virtual int Close() = 0;
    /// An `AudioFileType`.
    virtual int GetFileType() = 0;
    /// Writes the tags that were changed; each keeps the first field of every id that it can hold.
    /// A damaged structure (-1) leaves the file as it was. After a full disk (-1) the sound and the
    /// tag that failed are as they were; other tags of the file may have been written. What was not
    /// written waits for the next call.
    [[nodiscard]] virtual int Save() = 0;

    virtual int GetFieldCount() = 0;
    /// Its `data` lives until the field is changed or removed, and at most until `Save` or `Close`.
    virtual AudioTagField GetField(int index) = 0;
    /// The source of `field` is that of the field it replaces, or `kTagSourceAny`.
    virtual int SetField(int index, AudioTagField field) = 0;
    /// Replaces all fields with this id, in all tags. The source must be `kTagSourceAny`.
    virtual int SetFieldById(int id, AudioTagField field) = 0;
    /// `kTagSourceAny` is ID3v2 in MP3 and AAC files, else the tag of the file's own format.
    virtual int AddField(AudioTagField field) = 0;
    virtual int RemoveField(int index) = 0;
    virtual int ClearTagFields(int source) = 0;
    virtual int RemoveFieldsById(int id) = 0;
    virtual int ClearAllFields() = 0;

    virtual ~IAudioTagEditor() = default;
};

extern "C" {
/// Null without memory.
IAudioTagEditor *CreateAudioTagEditor();
/// Null is allowed.
void ReleaseAudioTagEditor(IAudioTagEditor *editor);
}
