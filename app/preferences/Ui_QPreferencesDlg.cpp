#include "Ui_QPreferencesDlg.h"

#include "QVXBaseButton.h"

#include <QBoxLayout>
#include <QDialog>
#include <QScrollArea>

void Ui_QPreferencesDlg::setupUi(QDialog *dialog)
{
    m_buttonRow = new QHBoxLayout;
    m_buttonRow->setSpacing(12);

    m_scrollArea = new QScrollArea(dialog);
    m_scrollArea->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    m_scrollArea->setWidgetResizable(true);

    auto *contents = new QWidget;
    m_pageLayout = new QVBoxLayout;
    m_pageLayout->setSpacing(0);
    auto *column = new QVBoxLayout(contents);
    column->setContentsMargins(0, 0, 0, 0);
    column->addLayout(m_pageLayout);
    column->addStretch(1);
    m_scrollArea->setWidget(contents);

    auto *layout = new QVBoxLayout(dialog);
    layout->addLayout(m_buttonRow);
    layout->addWidget(m_scrollArea);

    m_ok = new QVXBaseButton(dialog);
    m_cancel = new QVXBaseButton(dialog);
}
