#include "FilterCaller.h"

QByteArrayList FilterCaller::filters() const
{
    QByteArrayList names;
    for (const char *const *name = info(); *name; ++name)
        names << *name;
    names.removeOne("Stretch");
    return names;
}

FilterCaller::Block FilterCaller::block(const char *filter, int level) const
{
    FilterParams *made = nullptr;
    unsigned size = 0;
    getParams(filter, level, &made, &size);
    return {made, release};
}

FilterCaller::Block FilterCaller::blockWith(const char *filter, const QList<double> &fields) const
{
    Block made = block(filter, 0);
    if (made)
        std::copy(fields.begin(), fields.end(), fieldsOf(made.get()));
    return made;
}

FilterCaller::Group FilterCaller::group(const char *name, int level) const
{
    FilterGroupParam *made = nullptr;
    getGroup(name, level, &made);
    return {made, releaseGroup};
}

TestFrame FilterCaller::applied(const char *name, int level, const TestFrame &picture) const
{
    if (checkFormat(name, picture.format()) >= 0)
        return filtered(name, block(name, level).get(), picture);
    const Group record = group(name, level);
    TestFrame result = picture.converted(picture.format());
    for (int i = 0; i < record->entryCount; ++i) {
        if (const FilterGroupEntry &entry = record->entries[i]; entry.memberName)
            result = filtered(entry.memberName, entry.params, result);
    }
    return result;
}

TestFrame FilterCaller::filtered(const char *filter, FilterParams *block,
                                 const TestFrame &picture) const
{
    const auto wanted = TestFormat(checkFormat(filter, picture.format()));
    const TestFrame src = picture.converted(wanted);
    TestFrame dst = src.converted(wanted);  // a filter may write nothing
    const int height = src.size().height();
    const int middle = height / 4 * 2;  // planar bands start on even rows
    run(dst, src, filter, block, 0, middle);
    run(dst, src, filter, block, middle, height - middle);
    return dst;
}

QByteArray fieldsText(FilterParams *block, unsigned size)
{
    constexpr unsigned kMostDoubles = 6;  // the ripple's tables follow them
    QByteArrayList texts;
    for (unsigned i = 0; i < std::min((size - 24) / 8, kMostDoubles); ++i)
        texts << QByteArray::number(fieldsOf(block)[i] + 0.0, 'g', 12);
    return texts.join(' ');
}
