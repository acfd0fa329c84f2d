#pragma once

#include <QtGlobal>

#include <vector>

class QTLMediaChunk;
class QTimeSignInfo;

/// The markers of one block, in the order they were added. Owns them.
class QTLMediaSignController
{
public:
    explicit QTLMediaSignController(QTLMediaChunk *block);
    ~QTLMediaSignController();

    void releaseAll();
    std::vector<QTimeSignInfo *> *signList();
    /// Replaces the markers by copies of those in `list`.
    void setSignList(const std::vector<QTimeSignInfo *> *list);
    void copySignData(QTLMediaSignController *source);
    /// Takes the marker out without deleting it.
    bool eraseSign(QTimeSignInfo *sign);

private:
    Q_DISABLE_COPY(QTLMediaSignController)

    std::vector<QTimeSignInfo *> m_signs;
};
