#include "RegisterTest.h"
#include "SmallDisk.h"

#include "QVXAppShortcutManager.h"
#include "QVXShortCutItem.h"
#include "QVXShortcutXmlConfig.h"

#include <QFile>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <QTest>

Q_DECLARE_METATYPE(Qt::KeyboardModifiers)

class ShortcutListTest : public QObject
{
    Q_OBJECT

private slots:
    void texts_data()
    {
        QTest::addColumn<int>("key");
        QTest::addColumn<Qt::KeyboardModifiers>("modifiers");
        QTest::addColumn<QString>("text");
        const auto row = [](int key, Qt::KeyboardModifiers modifiers, const QString &text) {
            QTest::addRow("%d with %d", key, int(modifiers)) << key << modifiers << text;
        };
        const Qt::KeyboardModifiers none;
        row(Qt::Key_S, Qt::ShiftModifier | Qt::ControlModifier, "\u21E7 + \u2318 + S");
        row(Qt::Key_Delete, Qt::AltModifier | Qt::MetaModifier, "\u2325 + \u2303 + Delete");
        row(Qt::Key_Semicolon, Qt::ControlModifier, "\u2318 + ");
        row(Qt::Key_Return, none, "Enter");
        row(Qt::Key_Enter, Qt::KeypadModifier, "Enter");
        row(Qt::Key_Question, none, "/");
        row(Qt::Key_0, none, "0");
        row(Qt::Key_F24, none, "F24");
        row(Qt::Key_F25, none, "");
        row(Qt::Key_BracketLeft, none, "");
        row(Qt::Key_unknown, none, "");
    }
    void texts()
    {
        QFETCH(int, key);
        QFETCH(Qt::KeyboardModifiers, modifiers);
        QTEST(QVXShortCutItem::getShortCutString(static_cast<Qt::Key>(key), modifiers), "text");
    }

    void editedKeyOfAnItem()
    {
        QVXShortCutItem item;
        item.setKeySequence(QKeySequence("Ctrl+Shift+,"));
        item.saveTempKeyAndModifier(false);
        QVERIFY(item.compareKey());
        item.setTempKeyAndModifier(Qt::Key_N, Qt::NoModifier);
        QVERIFY(!item.compareKey());
        QCOMPARE(item.getShortCut(true), QString("N"));
        QCOMPARE(item.getShortCut(false), QString("\u21E7 + \u2318 + ,"));
        item.saveTempKeyAndModifier(true);
        QVERIFY(item.compareKey(Qt::Key_N, Qt::NoModifier, false));

        item.setKeyAndModifiers(Qt::Key_Less, Qt::ShiftModifier);
        Qt::Key key;
        Qt::KeyboardModifiers modifiers;
        item.getUiKeyAndModifier(key, modifiers);
        QCOMPARE(key, Qt::Key_Comma);
        item.clearShortcut(false);
        QVERIFY(item.compareKey(Qt::Key_unknown, Qt::NoModifier, false));
    }

    void userKeysReplaceTheDefaults()
    {
        const QString defaults = write("default.xml", R"(<ROOTITEM>
            <st_item id="1" shortcut="67108864*83" describe="Save"/>
            <st_item id="2" shortcut="0*78"/>
            <st_item id="3" shortcut="83"/>
            <st_item id="4" shortcut="0*65"/></ROOTITEM>)");
        const QString user =
            write("user.xml", R"(<ROOTITEM><st_item id="1" shortcut="0*78"/></ROOTITEM>)");
        QVXAppShortcutManager manager;
        manager.loadShortcutData(user, defaults);
        QCOMPARE(manager.getStTextForId(1), QString("N"));
        QCOMPARE(manager.getStTextForId(2), QString());  // its key went to the first
        QCOMPARE(manager.getStTextForId(3), QString());
        QCOMPARE(manager.getStTextForId(4), QString("A"));
        QCOMPARE(manager.getShortcutToId(Qt::Key_N, {}), 1);
        QCOMPARE(manager.getShortcutToId(Qt::Key_S, Qt::ControlModifier), -1);
        QVERIFY(manager.getDefaultStCombined()->findIdItem(1)->compareKey(
            Qt::Key_S, Qt::ControlModifier, false));
        QVERIFY(!manager.appShortcutCombined()->findSameItem(Qt::Key_unknown, {}, -1, false));
        QVERIFY(!manager.appShortcutCombined()->findSameItem(Qt::Key_N, {}, 1, false));

        manager.loadShortcutData("/no/such/file", "/no/such/file");
        QVERIFY(!manager.appShortcutCombined());
        QCOMPARE(manager.getShortcutToId(Qt::Key_N, {}), -1);
    }

    void brokenFileStaysAsItIs()
    {
        const QByteArray text = "<ROOTITEM><st_item id=\"1\" shortcut=\"0*78\"></ROOTITEM>";
        const QString path = write("broken.xml", text);
        QTest::ignoreMessage(QtWarningMsg, QRegularExpression("isValidFile"));
        const QScopedPointer<QVXShortcutCombined> list(QVXShortcutXmlConfig::analysisXml(path));
        QVERIFY(list);
        QCOMPARE(list->count(), 0);
        QCOMPARE(read(path), text);
    }

    void writtenListsReadBack()
    {
        QVXShortcutCombined list;
        for (int id = 1; id <= 2; ++id) {
            QVXShortCutItem *item = QVXShortcutCombined::createItem();
            item->setShortcutId(id);
            item->setDescribe("Split & \"join\"");
            item->setKeyAndModifiers(Qt::Key_B, Qt::ControlModifier);
            item->setTempKeyAndModifier(Qt::Key_Return, Qt::AltModifier);
            list.addStItem(item);
        }
        const QString path = m_folder.filePath("list.xml");
        QVXShortcutXmlConfig::saveShortcutItem(path, &list, false);
        QScopedPointer<QVXShortcutCombined> copy(QVXShortcutXmlConfig::analysisXml(path));
        QCOMPARE(copy->count(), 2);
        QCOMPARE(copy->at(1)->getShortCut(false), QString("\u2318 + B"));
        QVXShortcutXmlConfig::saveShortcutItem(path, &list, true);
        copy.reset(QVXShortcutXmlConfig::analysisXml(path));
        QCOMPARE(copy->at(0)->getShortCut(false), QString("\u2325 + Enter"));
        QVERIFY(read(path).contains("describe=\"Split &amp; &quot;join&quot;\""));

        const QScopedPointer<QVXShortCutItem> removed(list.at(0));
        QVERIFY(list.removeOne(removed.get()));
        QCOMPARE(removed->getShortcutId(), 1);
        QCOMPARE(list.count(), 1);
        QCOMPARE(list.indexOf(removed.get()), -1);
        const QPointer<QVXShortCutItem> left = list.at(0);
        list.clear();
        QVERIFY(left && list.count() == 0);
        list.addStItem(left);
        list.deleteAll();
        QVERIFY(!left && list.count() == 0);
    }

    void fullDiskLeavesTheOldList()
    {
        const bool allowed = SmallDisk::use([this](const QString &folder) {
            const QString path = folder + "/list.xml";
            QFile file(path);
            QVERIFY(file.open(QIODevice::WriteOnly));
            file.write("<ROOTITEM/>");
            file.close();
            QVXShortcutCombined list;
            for (int id = 0; id < 2000; ++id)
                list.addStItem(QVXShortcutCombined::createItem());
            QTest::ignoreMessage(QtWarningMsg, QRegularExpression("^error::ParserXML"));
            QVXShortcutXmlConfig::saveShortcutItem(path, &list, false);
            QCOMPARE(read(path), QByteArray("<ROOTITEM/>"));
        });
        if (!allowed)
            QSKIP("no file system of our own");
    }

    void nativeKeysOfMacOs()
    {
        QCOMPARE(QVXShortCutItem::nativeKeycode(Qt::Key_Z), 0x06u);
        QCOMPARE(QVXShortCutItem::nativeKeycode(Qt::Key_Insert), 0x72u);
        QCOMPARE(QVXShortCutItem::nativeKeycode(Qt::Key_F20), 0x5Au);
        QCOMPARE(QVXShortCutItem::nativeKeycode(Qt::Key_F21), 0u);
        QCOMPARE(QVXShortCutItem::nativeModifiers(Qt::ShiftModifier | Qt::ControlModifier |
                                                  Qt::AltModifier | Qt::MetaModifier),
                 0x1B00u);
    }

private:
    QString write(const QString &name, const QByteArray &text) const
    {
        const QString path = m_folder.filePath(name);
        QFile file(path);
        if (!file.open(QIODevice::WriteOnly) || file.write(text) != text.size())
            qCritical() << "cannot write" << path;
        return path;
    }
    static QByteArray read(const QString &path)
    {
        QFile file(path);
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }

    QTemporaryDir m_folder;
};

static const RegisterTest<ShortcutListTest> s_registered;

#include "ShortcutListTest.moc"
