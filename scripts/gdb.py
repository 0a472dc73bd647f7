"""Lets gdb print texts, shared pointers, curves and meshes as people read them: gdb -x scripts/gdb.py <program>"""

import gdb
import gdb.printing


def elements_of(vector):
    begin = vector["_M_impl"]["_M_start"]
    return [begin[i] for i in range(int(vector["_M_impl"]["_M_finish"] - begin))]


def point(value):
    return "(%s)" % ", ".join("%g" % float(value[axis]) for axis in "xyz" if axis in fields_of(value))


def fields_of(value):
    return [field.name for field in value.type.strip_typedefs().fields()]


class Text:
    def __init__(self, value):
        text = value["m_text"]
        self.begin, self.length = int(text["_M_dataplus"]["_M_p"]), int(text["_M_string_length"])

    def to_string(self):
        if self.length == 0:
            return '""'
        units = gdb.selected_inferior().read_memory(self.begin, 2 * self.length).tobytes()
        return '"%s"' % units.decode("utf-16-le", "replace")


class SharedPointer:
    def __init__(self, value):
        self.object, self.shares = value["m_object"], value["m_shares"]

    def to_string(self):
        if int(self.object) == 0:
            return "empty"
        if int(self.shares) == 0:
            return "borrowed"
        return "shared by %d" % int(self.shares["m_count"]["_M_i"])

    def children(self):
        if int(self.object) != 0:
            yield "object", self.object.cast(self.object.dynamic_type).dereference()


class Point:
    def __init__(self, value):
        self.value = value

    def to_string(self):
        return point(self.value)


class Line:
    def __init__(self, value):
        self.value = value

    def to_string(self):
        return "line %s to %s" % (point(self.value["m_start"]), point(self.value["m_end"]))


class Arc:
    def __init__(self, value):
        self.value = value

    def to_string(self):
        ends = point(self.value["m_start"]), point(self.value["m_end"])
        return "arc %s to %s around %s" % (*ends, point(self.value["m_centre"]))


class List:
    """Something with a vector in it, told as its size and the elements."""

    def __init__(self, value, name, member):
        self.name, self.elements = name, elements_of(value[member])

    def to_string(self):
        return "%s of %d" % (self.name, len(self.elements))

    def children(self):
        return ((str(index), element) for index, element in enumerate(self.elements))

    def display_hint(self):
        return "array"


class Mesh:
    def __init__(self, value):
        self.points, self.triangles = (
            value[name]["m_list"]["m_object"]["elements"]["m_object"].dereference()
            for name in ("m_points", "m_triangles")
        )

    def to_string(self):
        counts = len(elements_of(self.points)), len(elements_of(self.triangles))
        return "mesh of %d points and %d triangles" % counts

    def children(self):
        yield "points", self.points
        yield "triangles", self.triangles


printers = gdb.printing.RegexpCollectionPrettyPrinter("rovan")
for name, pattern, printer in (
    ("text", "^misc::vxstring$", Text),
    ("shared pointer", "^misc::vxAutoPointer<.*>$", SharedPointer),
    ("point", "^cadcam::vxTPoint[23]d<.*>$", Point),
    ("line", "^cadcam::vx[23]dLine<.*>$", Line),
    ("arc", "^cadcam::vx2dArc<.*>$", Arc),
    ("polyline", "^cadcam::vx[23]dPolyLine<.*>$", lambda value: List(value, "polyline", "m_points")),
    ("contour", "^cadcam::vx2dContour<.*>$", lambda value: List(value, "contour", "m_elements")),
    ("mesh", "^cadcam::(vxTMesh|vxContainerMesh)<.*>$", Mesh),
):
    printers.add_printer(name, pattern, printer)
gdb.printing.register_pretty_printer(None, printers, replace=True)
