#include "LineStyleCommand.h"

#include "QVXTimeLineWgt.h"
#include "SubtitleBlock.h"

#include <tuple>

namespace {

/// Where an aligned text stands follows from the rest.
bool looksEqual(const QBaseSubtitleInfo &a, const QBaseSubtitleInfo &b)
{
    const auto look = [](const QBaseSubtitleInfo &line) {
        return std::tie(line.fontFamily, line.fontFile, line.scaleX, line.scaleY, line.bold,
                        line.italic, line.underline, line.fontColor, line.outlineColor,
                        line.backColor, line.outlineWidth, line.boxColor, line.useAlignment,
                        line.alignment, line.marginH, line.marginV, line.angle, line.styleIndex);
    };
    return look(a) == look(b) && (a.useAlignment || (a.posX == b.posX && a.posY == b.posY));
}

}  // namespace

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
            isChange = isChange || !looksEqual(*shown, line.before);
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
