#include "QTrackItemChunk.h"
#include "QTrackModel.h"
#include "QTrackSortModel.h"
#include "RegisterTest.h"

#include <QSize>
#include <QTest>

#include <array>

class TrackModelTest : public QObject
{
    Q_OBJECT

private slots:
    void placeholdersStandLast();
    void tracksGiveTheirData();
};

void TrackModelTest::placeholdersStandLast()
{
    std::array<QTrackItemChunk, 5> tracks;
    const std::array<int, 5> ids{0, 7, 3, 11, 2};
    std::vector<IBaseChunk *> rows;
    for (size_t i = 0; i < tracks.size(); ++i) {
        tracks[i].SetID(ids[i]);
        rows.push_back(&tracks[i]);
    }
    tracks[0].setIsReverseTrack(true);
    tracks[4].setIsEmptyTrack(true);
    QTrackModel model;
    model.setDatas(&rows);
    QTrackSortModel sorted;
    sorted.setSourceModel(&model);

    const auto order = [&] {
        QVector<int> shown;
        for (int row = 0; row < sorted.rowCount(); ++row)
            shown.append(int(sorted.dataForIndex(sorted.index(row, 0))->GetID()));
        return shown;
    };
    sorted.sort(0, Qt::AscendingOrder);
    QCOMPARE(order(), QVector<int>({3, 7, 11, 2, 0}));
    sorted.sort(0, Qt::DescendingOrder);
    QCOMPARE(order(), QVector<int>({0, 2, 11, 7, 3}));
}

void TrackModelTest::tracksGiveTheirData()
{
    QTrackItemChunk track;
    track.SetTitle("Title");
    track.setTrackName("Name");
    track.setItemHeight(120);
    std::vector<IBaseChunk *> rows{&track};
    QTrackModel model;
    model.setDatas(&rows);
    const QModelIndex index = model.index(0, 0);
    QCOMPARE(index.data().toString(), QStringLiteral("Title"));
    QCOMPARE(index.data(QTrackModel::TrackNameRole).toString(), QStringLiteral("Name"));
    QVERIFY(!index.data(Qt::CheckStateRole).isValid());
    QCOMPARE(model.headerData(0, Qt::Vertical, Qt::SizeHintRole).toSize(), QSize(10, 120));
    QCOMPARE(model.headerData(1, Qt::Vertical, Qt::SizeHintRole).toSize(), QSize(10, 80));
}

static const RegisterTest<TrackModelTest> s_registered;

#include "TrackModelTest.moc"
