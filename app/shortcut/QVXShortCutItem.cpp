#include "QVXShortCutItem.h"

#include <QStringList>

#include <algorithm>
#include <iterator>

namespace {

struct KeyName
{
    int key;
    const char *name;
};

const KeyName kNames[] = {
    {Qt::Key_Space, "Space"},   {Qt::Key_Asterisk, "*"},      {Qt::Key_Plus, "+"},
    {Qt::Key_Minus, "-"},       {Qt::Key_Equal, "="},         {Qt::Key_Comma, ","},
    {Qt::Key_Less, ","},        {Qt::Key_Period, "."},        {Qt::Key_Greater, "."},
    {Qt::Key_Slash, "/"},       {Qt::Key_Question, "/"},      {Qt::Key_Escape, "Esc"},
    {Qt::Key_Tab, "Tab"},       {Qt::Key_Backtab, "Backtab"}, {Qt::Key_Backspace, "Backspace"},
    {Qt::Key_Return, "Enter"},  {Qt::Key_Enter, "Enter"},     {Qt::Key_Insert, "Insert"},
    {Qt::Key_Delete, "Delete"}, {Qt::Key_Pause, "Pause"},     {Qt::Key_Print, "Print"},
    {Qt::Key_Clear, "Clear"},   {Qt::Key_Home, "Home"},       {Qt::Key_End, "End"},
    {Qt::Key_Left, "Left"},     {Qt::Key_Up, "Up"},           {Qt::Key_Right, "Right"},
    {Qt::Key_Down, "Down"},     {Qt::Key_PageUp, "PageUp"},   {Qt::Key_PageDown, "PageDown"},
};

struct NativeKey
{
    int key;
    quint32 code;
};

const NativeKey kNativeKeys[] = {
    {Qt::Key_A, 0x00},      {Qt::Key_B, 0x0B},        {Qt::Key_C, 0x08},
    {Qt::Key_D, 0x02},      {Qt::Key_E, 0x0E},        {Qt::Key_F, 0x03},
    {Qt::Key_G, 0x05},      {Qt::Key_H, 0x04},        {Qt::Key_I, 0x22},
    {Qt::Key_J, 0x26},      {Qt::Key_K, 0x28},        {Qt::Key_L, 0x25},
    {Qt::Key_M, 0x2E},      {Qt::Key_N, 0x2D},        {Qt::Key_O, 0x1F},
    {Qt::Key_P, 0x23},      {Qt::Key_Q, 0x0C},        {Qt::Key_R, 0x0F},
    {Qt::Key_S, 0x01},      {Qt::Key_T, 0x11},        {Qt::Key_U, 0x20},
    {Qt::Key_V, 0x09},      {Qt::Key_W, 0x0D},        {Qt::Key_X, 0x07},
    {Qt::Key_Y, 0x10},      {Qt::Key_Z, 0x06},        {Qt::Key_0, 0x1D},
    {Qt::Key_1, 0x12},      {Qt::Key_2, 0x13},        {Qt::Key_3, 0x14},
    {Qt::Key_4, 0x15},      {Qt::Key_5, 0x17},        {Qt::Key_6, 0x16},
    {Qt::Key_7, 0x1A},      {Qt::Key_8, 0x1C},        {Qt::Key_9, 0x19},
    {Qt::Key_Space, 0x31},  {Qt::Key_Comma, 0x2B},    {Qt::Key_Period, 0x2F},
    {Qt::Key_Slash, 0x2C},  {Qt::Key_Plus, 0x45},     {Qt::Key_Minus, 0x4E},
    {Qt::Key_Escape, 0x35}, {Qt::Key_Tab, 0x30},      {Qt::Key_Backtab, 0x30},
    {Qt::Key_Return, 0x24}, {Qt::Key_Enter, 0x4C},    {Qt::Key_Backspace, 0x33},
    {Qt::Key_Insert, 0x72}, {Qt::Key_Delete, 0x75},   {Qt::Key_Clear, 0x47},
    {Qt::Key_Home, 0x73},   {Qt::Key_End, 0x77},      {Qt::Key_Left, 0x7B},
    {Qt::Key_Right, 0x7C},  {Qt::Key_Down, 0x7D},     {Qt::Key_Up, 0x7E},
    {Qt::Key_PageUp, 0x74}, {Qt::Key_PageDown, 0x79}, {Qt::Key_Print, 0x69},
    {Qt::Key_F1, 0x7A},     {Qt::Key_F2, 0x78},       {Qt::Key_F3, 0x63},
    {Qt::Key_F4, 0x76},     {Qt::Key_F5, 0x60},       {Qt::Key_F6, 0x61},
    {Qt::Key_F7, 0x62},     {Qt::Key_F8, 0x64},       {Qt::Key_F9, 0x65},
    {Qt::Key_F10, 0x6D},    {Qt::Key_F11, 0x67},      {Qt::Key_F12, 0x6F},
    {Qt::Key_F13, 0x69},    {Qt::Key_F14, 0x6B},      {Qt::Key_F15, 0x71},
    {Qt::Key_F16, 0x6A},    {Qt::Key_F17, 0x40},      {Qt::Key_F18, 0x4F},
    {Qt::Key_F19, 0x50},    {Qt::Key_F20, 0x5A},
};

template <class Entry, std::size_t count>
const Entry *findKey(const Entry (&entries)[count], Qt::Key key)
{
    const auto found = std::find_if(std::begin(entries), std::end(entries),
                                    [key](const Entry &entry) { return entry.key == key; });
    return found == std::end(entries) ? nullptr : found;
}

}  // namespace

QVXShortCutItem::QVXShortCutItem(QObject *parent)
    : QObject(parent)
{
}

void QVXShortCutItem::setKeyAndModifiers(Qt::Key key, Qt::KeyboardModifiers modifiers)
{
    m_current = {key, modifiers};
}

void QVXShortCutItem::getKeyAndModifiers(Qt::Key &key, Qt::KeyboardModifiers &modifiers) const
{
    key = m_current.key;
    modifiers = m_current.modifiers;
}

void QVXShortCutItem::setTempKeyAndModifier(Qt::Key key, Qt::KeyboardModifiers modifiers)
{
    m_edited = {key, modifiers};
}

void QVXShortCutItem::getTempKeyAndModifier(Qt::Key &key, Qt::KeyboardModifiers &modifiers) const
{
    key = m_edited.key;
    modifiers = m_edited.modifiers;
}

void QVXShortCutItem::setDefaulKeyAndModifier(Qt::Key key, Qt::KeyboardModifiers modifiers)
{
    m_default = {key, modifiers};
}

void QVXShortCutItem::getDefaulKeyAndModifier(Qt::Key &key, Qt::KeyboardModifiers &modifiers) const
{
    key = m_default.key;
    modifiers = m_default.modifiers;
}

void QVXShortCutItem::getUiKeyAndModifier(Qt::Key &key, Qt::KeyboardModifiers &modifiers) const
{
    getKeyAndModifiers(key, modifiers);
    if (key == Qt::Key_Less)
        key = Qt::Key_Comma;
    else if (key == Qt::Key_Greater)
        key = Qt::Key_Period;
    else if (key == Qt::Key_Question)
        key = Qt::Key_Slash;
}

void QVXShortCutItem::setKeySequence(const QKeySequence &sequence)
{
    const int code = sequence.isEmpty() ? 0 : sequence[0];
    constexpr int kModifiers =
        Qt::ShiftModifier | Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier;
    m_current = {static_cast<Qt::Key>(code & ~kModifiers),
                 Qt::KeyboardModifiers(code & kModifiers)};
}

void QVXShortCutItem::saveTempKeyAndModifier(bool commit)
{
    if (commit)
        m_current = m_edited;
    else
        m_edited = m_current;
}

bool QVXShortCutItem::compareKey() const
{
    return m_edited == m_current;
}

bool QVXShortCutItem::compareKey(const QVXShortCutItem *other, bool useTemp) const
{
    return other && shortcut(useTemp) == other->shortcut(useTemp);
}

bool QVXShortCutItem::compareKey(Qt::Key key, Qt::KeyboardModifiers modifiers, bool useTemp) const
{
    return shortcut(useTemp) == Shortcut{key, modifiers};
}

void QVXShortCutItem::clearShortcut(bool useTemp)
{
    (useTemp ? m_edited : m_current) = Shortcut();
}

QString QVXShortCutItem::getShortCut(bool useTemp) const
{
    return getShortCutString(shortcut(useTemp).key, shortcut(useTemp).modifiers);
}

QString QVXShortCutItem::getShortCutString(Qt::Key key, Qt::KeyboardModifiers modifiers)
{
    const QString signs = ModifiersConvertString(modifiers);
    const QString name = KeycodeConvertString(key);
    return signs.isEmpty() ? name : signs + QLatin1String(" + ") + name;
}

QString QVXShortCutItem::ModifiersConvertString(Qt::KeyboardModifiers modifiers)
{
    QStringList signs;
    if (modifiers & Qt::ShiftModifier)
        signs << QStringLiteral(u"\u21E7");
    if (modifiers & Qt::ControlModifier)
        signs << QStringLiteral(u"\u2318");
    if (modifiers & Qt::AltModifier)
        signs << QStringLiteral(u"\u2325");
    if (modifiers & Qt::MetaModifier)
        signs << QStringLiteral(u"\u2303");
    return signs.join(QLatin1String(" + "));
}

QString QVXShortCutItem::KeycodeConvertString(Qt::Key key)
{
    if ((key >= Qt::Key_0 && key <= Qt::Key_9) || (key >= Qt::Key_A && key <= Qt::Key_Z))
        return QChar(key);
    if (key >= Qt::Key_F1 && key <= Qt::Key_F24)
        return QLatin1Char('F') + QString::number(key - Qt::Key_F1 + 1);
    const KeyName *found = findKey(kNames, key);
    return found ? QString::fromLatin1(found->name) : QString();
}

bool QVXShortCutItem::analysisKeyAndmodifier(const QString &text, Qt::Key &key,
                                             Qt::KeyboardModifiers &modifiers)
{
    const int star = text.indexOf(QLatin1Char('*'));
    if (star < 0)
        return false;
    modifiers = Qt::KeyboardModifiers(text.leftRef(star).toInt());
    key = static_cast<Qt::Key>(text.midRef(star + 1).toInt());
    return true;
}

quint32 QVXShortCutItem::nativeKeycode(Qt::Key key)
{
    const NativeKey *found = findKey(kNativeKeys, key);
    return found ? found->code : 0;
}

quint32 QVXShortCutItem::nativeModifiers(Qt::KeyboardModifiers modifiers)
{
    quint32 native = 0;
    if (modifiers & Qt::ControlModifier)
        native |= 0x100;  // Command
    if (modifiers & Qt::ShiftModifier)
        native |= 0x200;
    if (modifiers & Qt::AltModifier)
        native |= 0x800;
    if (modifiers & Qt::MetaModifier)
        native |= 0x1000;  // Control
    return native;
}
