#pragma once

namespace mmedia
{

/// While it lives, OpenGL takes pictures whose rows follow each other without a gap.
class PackedRowsScope
{
public:
    PackedRowsScope();
    ~PackedRowsScope();
    PackedRowsScope(const PackedRowsScope&) = delete;
    PackedRowsScope& operator=(const PackedRowsScope&) = delete;
};

} // namespace mmedia
