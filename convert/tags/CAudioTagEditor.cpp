#include "CAudioTagEditor.h"

#include "CFileStream.h"
#include "CId3v1TagHandler.h"
#include "CId3v2TagHandler.h"
#include "TagHandlerFactory.h"

#include <cwchar>

namespace {

struct FileKind
{
    AudioFileType type;
    const wchar_t *extension;
    AudioTagSource mainSource;
    bool takesId3;
};

// In the order of trying: a signature is surer than a search for frames.
constexpr FileKind kFileKinds[] = {
    {kAudioFileWav, L".wav", kTagSourceWav, false},
    {kAudioFileWma, L".wma", kTagSourceAsf, false},
    {kAudioFileM4a, L".m4a", kTagSourceMp4, false},
    {kAudioFileOgg, L".ogg", kTagSourceOgg, false},
    {kAudioFileApe, L".ape", kTagSourceApe, true},
    {kAudioFileFlac, L".flac", kTagSourceFlac, true},
    {kAudioFileMp3, L".mp3", kTagSourceApe, true},
    {kAudioFileAac, L".aac", kTagSourceApe, true},
};

// From the end of the file to its start.
constexpr AudioTagSource kWritingOrder[] = {kTagSourceId3v1, kTagSourceApe,  kTagSourceWav,
                                            kTagSourceAsf,   kTagSourceMp4,  kTagSourceOgg,
                                            kTagSourceFlac,  kTagSourceId3v2};

const FileKind &kindOf(AudioFileType type)
{
    return *std::find_if(std::begin(kFileKinds), std::end(kFileKinds),
                         [type](const FileKind &kind) { return kind.type == type; });
}

AudioFileType typeByExtension(const wchar_t *path)
{
    if (const wchar_t *extension = std::wcsrchr(path, L'.')) {
        for (const FileKind &kind : kFileKinds) {
            if (equalsIgnoringCase<wchar_t>(extension, kind.extension))
                return kind.type;
        }
    }
    return kAudioFileNone;
}

std::array<AudioTagSource, 3> listingOrder(AudioFileType type)
{
    const AudioTagSource main = kindOf(type).mainSource;
    if (type == kAudioFileMp3 || type == kAudioFileAac)
        return {kTagSourceId3v2, main, kTagSourceId3v1};
    return {main, kTagSourceId3v2, kTagSourceId3v1};
}

}  // namespace

IAudioTagEditor *CreateAudioTagEditor()
{
    return new (std::nothrow) CAudioTagEditor;
}

void ReleaseAudioTagEditor(IAudioTagEditor *editor)
{
    delete editor;
}

int CAudioTagEditor::Open(const wchar_t *path)
{
    Close();
    int32_t error = 0;
    auto stream = std::make_unique<CFileStream>(path, CFileStream::kReadWrite, error);
    if (error != 0)
        return -1;
    m_hint = typeByExtension(path);
    const int result = Attach(stream.get());
    m_hint = kAudioFileNone;
    if (result == 0)
        m_ownStream = std::move(stream);
    return result;
}

int CAudioTagEditor::Attach(IByteStream *stream)
{
    Close();
    if (m_hint != kAudioFileNone && attachAs(m_hint, stream))
        return 0;
    for (const FileKind &kind : kFileKinds) {
        if (kind.type != m_hint && attachAs(kind.type, stream))
            return 0;
    }
    return -1;
}

bool CAudioTagEditor::attachAs(AudioFileType type, IByteStream *stream)
{
    std::unique_ptr<CTagHandler> handler = CreateTagHandler(type, stream);
    if (!handler)
        return false;
    const FileKind &kind = kindOf(type);
    m_type = type;
    m_slots[kind.mainSource].handler = std::move(handler);
    if (kind.takesId3) {
        int ignored = 0;
        m_slots[kTagSourceId3v1].handler = std::make_unique<CId3v1TagHandler>(stream, ignored);
        m_slots[kTagSourceId3v2].handler = std::make_unique<CId3v2TagHandler>(stream, ignored);
    }
    return true;
}

int CAudioTagEditor::Close()
{
    m_slots = {};
    m_ownStream.reset();
    m_type = kAudioFileNone;
    return 0;
}

int CAudioTagEditor::Save()
{
    if (!isOpen())
        return -1;
    const auto isDirty = [](const Slot &slot) {
        return slot.isDirty;
    };
    const auto refuses = [](const Slot &slot) {
        return slot.isDirty && !slot.handler->canWrite();
    };
    // One tag alone refuses by itself before anything changes.
    if (std::count_if(m_slots.begin(), m_slots.end(), isDirty) > 1 &&
        std::any_of(m_slots.begin(), m_slots.end(), refuses))
        return -1;
    bool hasFailed = false;
    for (AudioTagSource source : kWritingOrder) {
        Slot &slot = m_slots[source];
        if (!slot.isDirty)
            continue;
        const int result = slot.handler->Write();
        slot.isDirty = result == CTagHandler::kFailed;
        hasFailed = hasFailed || slot.isDirty;
        if (source == kTagSourceId3v2 && result == CTagHandler::kDone)
            reloadBehindId3v2();
    }
    return hasFailed ? -1 : 0;
}

void CAudioTagEditor::reloadBehindId3v2()
{
    for (int source = 0; source < kSlotCount; ++source) {
        Slot &slot = m_slots[source];
        // A dirty list holds what could not be saved; reading again would lose it.
        if (source != kTagSourceId3v2 && slot.handler && !slot.isDirty &&
            slot.handler->Reload() != CTagHandler::kDone)
            slot.handler.reset();
    }
}

int CAudioTagEditor::GetFieldCount()
{
    if (!isOpen())
        return -1;
    int count = 0;
    for (const Slot &slot : m_slots)
        count += slot.handler ? slot.handler->GetFieldList()->GetCount() : 0;
    return count;
}

AudioTagField CAudioTagEditor::GetField(int index)
{
    const auto place = LocateField(index);
    return place ? fieldsOf(place->source)->GetField(place->index) : AudioTagField();
}

int CAudioTagEditor::SetField(int index, AudioTagField field)
{
    const auto place = LocateField(index);
    if (!place || (field.source != kTagSourceAny && field.source != place->source))
        return -1;
    field.source = place->source;
    return noteChange(field.source, fieldsOf(field.source)->SetField(place->index, field));
}

int CAudioTagEditor::SetFieldById(int id, AudioTagField field)
{
    if (!isOpen() || id == kTagNoField || field.source != kTagSourceAny || field.length <= 0 ||
        !field.data)
        return -1;
    // The value may be that of a field which is about to be replaced.
    const ByteString value(bytesOf(field));
    field.data = value.data();
    for (field.source = 0; field.source < kSlotCount; ++field.source) {
        CTagFieldList *fields = fieldsOf(field.source);
        for (int i = 0; fields && i < fields->GetCount(); ++i) {
            if (fields->GetField(i).id == id &&
                noteChange(field.source, fields->SetField(i, field)) != 0)
                return -1;
        }
    }
    return 0;
}

int CAudioTagEditor::AddField(AudioTagField field)
{
    if (const auto place = LocateField(-1); place && field.source == kTagSourceAny)
        field.source = place->source;
    CTagFieldList *fields = fieldsOf(field.source);
    return fields ? noteChange(field.source, fields->AddField(field)) : -1;
}

int CAudioTagEditor::RemoveField(int index)
{
    const auto place = LocateField(index);
    if (!place)
        return -1;
    return noteChange(place->source, fieldsOf(place->source)->RemoveField(place->index));
}

int CAudioTagEditor::ClearTagFields(int source)
{
    if (!isOpen() || source < 0 || source >= kSlotCount)
        return -1;
    CTagFieldList *fields = fieldsOf(source);
    return fields && fields->GetCount() > 0 ? noteChange(source, fields->Clear()) : 0;
}

int CAudioTagEditor::RemoveFieldsById(int id)
{
    if (!isOpen() || id == kTagNoField)
        return -1;
    for (int source = 0; source < kSlotCount; ++source) {
        if (CTagFieldList *fields = fieldsOf(source))
            noteChange(source, fields->RemoveFieldsById(id));
    }
    return 0;
}

int CAudioTagEditor::ClearAllFields()
{
    if (!isOpen())
        return -1;
    for (int source = 0; source < kSlotCount; ++source)
        ClearTagFields(source);
    return 0;
}

std::optional<CAudioTagEditor::FieldPlace> CAudioTagEditor::LocateField(int index) const
{
    if (!isOpen())
        return std::nullopt;
    for (AudioTagSource source : listingOrder(m_type)) {
        if (const CTagFieldList *fields = fieldsOf(source)) {
            if (index < fields->GetCount())
                return FieldPlace{source, index};
            index -= fields->GetCount();
        }
    }
    return std::nullopt;
}

CTagFieldList *CAudioTagEditor::fieldsOf(int source) const
{
    const bool isPresent = source >= 0 && source < kSlotCount && m_slots[source].handler;
    return isPresent ? m_slots[source].handler->GetFieldList() : nullptr;
}

int CAudioTagEditor::noteChange(int source, int result)
{
    if (result == 0)
        m_slots[source].isDirty = true;
    return result;
}
