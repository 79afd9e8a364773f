#pragma once

#include "ui/lists/VirtualRows.h"

namespace Dravelin {

/// Adds an entry to a list that keeps only its newest `most`, and a row to the model that draws it.
template <class Entry>
void AppendNewest(QList<Entry>& list, Entry entry, qsizetype most, VirtualRows& rows) {
    if (list.size() >= most) {
        list.removeFirst();
        rows.Remove(0);
    }
    list.append(std::move(entry));
    rows.Resize(int(list.size()));
}

} // namespace Dravelin
