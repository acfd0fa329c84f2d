#pragma once

#include "CTagHandler.h"
#include "IAudioTagEditor.h"

#include <array>
#include <memory>
#include <optional>

/// Finds out the type of a file and presents the lists of its handlers as one.
class CAudioTagEditor final : public IAudioTagEditor
{
public:
    int Open(const wchar_t *path) override;
    int Attach(IByteStream *stream) override;
    int Close() override;
    int GetFileType() override { return m_type; }
    [[nodiscard]] int Save() override;

    int GetFieldCount() override;
    AudioTagField GetField(int index) override;
    int SetField(int index, AudioTagField field) override;
    int SetFieldById(int id, AudioTagField field) override;
    int AddField(AudioTagField field) override;
    int RemoveField(int index) override;
    int ClearTagFields(int source) override;
    int RemoveFieldsById(int id) override;
    int ClearAllFields() override;

private:
    static constexpr int kSlotCount = 8;

    struct Slot
    {
        std::unique_ptr<CTagHandler> handler;
        bool isDirty = false;
    };

    struct FieldPlace
    {
        int source;
        int index;  ///< in the list of that slot
    };

    bool isOpen() const { return m_type != kAudioFileNone; }
    bool attachAs(AudioFileType type, IByteStream *stream);
    /// A negative index falls into the slot that takes new fields, where no list accepts it.
    std::optional<FieldPlace> LocateField(int index) const;
    /// Null for an empty slot, and for a number that is none.
    CTagFieldList *fieldsOf(int source) const;
    /// Passes a list's `result` on; success makes the slot dirty.
    int noteChange(int source, int result);
    void reloadBehindId3v2();

    std::unique_ptr<IByteStream> m_ownStream;  // outlives the handlers
    std::array<Slot, kSlotCount> m_slots;      // by `AudioTagSource`
    AudioFileType m_type = kAudioFileNone;
    AudioFileType m_hint = kAudioFileNone;  // from the extension, during `Open`
};
