#include "QBaseConvertController.h"

#include "IAudioTagEditor.h"
#include "VxMacosInterface.h"

#include <algorithm>
#include <cwchar>

using VX_MEDIA_COM::QAudioTagSetting;

namespace {

void addText(IAudioTagEditor &editor, AudioTagFieldId id, const std::string &text)
{
    const wchar_t *const wide = VxMacosInterface::ConvertCharToUtft32(text.c_str());
    if (wide && *wide)
        editor.AddField({kTagSourceAny, id, kTagText, int(wcslen(wide) * sizeof(wchar_t)), wide});
}

void addPicture(IAudioTagEditor &editor, const QAudioTagSetting &tags)
{
    const std::string &bytes = tags.pictureSource ? *tags.pictureSource : tags.coverImage;
    const auto length = int(std::min<qint64>(tags.pictureLength, qint64(bytes.size())));
    if (length > 0)
        editor.AddField({kTagSourceAny, kTagPicture, kTagBinary, length, bytes.data()});
}

/// A field that the file's kind of tag cannot hold is left out.
void addFields(IAudioTagEditor &editor, const QAudioTagSetting &tags)
{
    addText(editor, kTagTitle, tags.title);
    addText(editor, kTagArtist, tags.artist);
    addText(editor, kTagAlbum, tags.album);
    addText(editor, kTagGenre, tags.genre);
    addText(editor, kTagYear, tags.year);
    addText(editor, kTagTrack, tags.track);
    addText(editor, kTagComment, tags.comment);
    addText(editor, kTagCopyright, tags.copyright);
    addPicture(editor, tags);
    addText(editor, kTagAlbumArtist, tags.albumArtist);
    addText(editor, kTagComposer, tags.composer);
    addText(editor, kTagGrouping, tags.grouping);
    addText(editor, kTagDisc, tags.disc);
}

/// How many bytes follow this first one of a character; -1 when it is none, or one of four bytes.
int followingBytes(uchar lead)
{
    if (lead < 0x80)
        return 0;
    if ((lead & 0xE0) == 0xC0)
        return 1;
    return (lead & 0xF0) == 0xE0 ? 2 : -1;
}

}  // namespace

bool QBaseConvertController::isTaggable() const
{
    return m_info->video.codecId == OrvCodecNone || m_info->formatName == QLatin1String("mp4") ||
           m_info->formatName == QLatin1String("mov");
}

bool QBaseConvertController::setAudioTag()
{
    if (!isTaggable())
        return false;
    const std::unique_ptr<IAudioTagEditor, FreedBy<ReleaseAudioTagEditor>> editor(
        CreateAudioTagEditor());
    if (!editor)
        return false;
    const QByteArray path = m_info->outputPath.toUtf8();
    if (editor->Open(VxMacosInterface::ConvertCharToUtft32(path.constData())) != 0)
        return true;
    editor->ClearAllFields();
    addFields(*editor, m_info->tags);
    const bool isSaved = editor->Save() == 0;
    editor->Close();
    return isSaved;
}

bool QBaseConvertController::IsUTF8(const char *text)
{
    if (!text)
        return false;
    while (*text) {
        int following = followingBytes(uchar(*text++));
        while (following > 0 && (uchar(*text) & 0xC0) == 0x80) {
            --following;
            ++text;
        }
        if (following != 0)
            return false;
    }
    return true;
}
