#include "LineStyleCommand.h"

#include "QVXTimeLineWgt.h"
#include "SubtitleBlock.h"

LineStyleCommand::LineStyleCommand(QVXTimeLineWgt *timeline,
                                   const std::vector<QMediaBlockChunk *> &blocks,
                                   const QBaseSubtitleInfo &style)
    : m_timeline(timeline)
    , m_style(style)
{
    setText(QStringLiteral("Subtitle Info--Style"));
    m_lines.reserve(blocks.size());
    for (const QMediaBlockChunk *block : blocks) {
        if (const QBaseSubtitleInfo *line = subtitleLine(block))
            m_lines.push_back({mediaInfo(timeline, block), *line});
    }
}

bool LineStyleCommand::apply() const
{
    bool isChange = false;
    for (const Line &line : m_lines) {
        QMediaBlockChunk *block = findMedia(m_timeline, line.place);
        if (QBaseSubtitleInfo *shown = subtitleLine(block)) {
            shown->copyStyle(m_style);
            shown->bBgChanged = m_style.bBgChanged;  // the image of the box comes with the style
            m_timeline->refreshBlockData(block);
            isChange = isChange || shown->look() != line.before.look();
        }
    }
    return isChange;
}

void LineStyleCommand::undo()
{
    for (const Line &line : m_lines) {
        QMediaBlockChunk *block = findMedia(m_timeline, line.place);
        if (QBaseSubtitleInfo *shown = subtitleLine(block)) {
            *shown = line.before;
            m_timeline->refreshBlockData(block);
        }
    }
}

void LineStyleCommand::redo()
{
    if (canRedo())
        apply();
}
