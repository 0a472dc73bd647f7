#!/usr/bin/env python3
"""Writes the files of the sample machines: for each a definition in V2 XML, and beside it the shapes of its parts as
STL files.

    samples/machines/draw.py [folder]       all machines, into a folder that exists, by default that of this script

Lengths are in millimetres. All machines stand on the floor z = floor; x runs to the right, y away from the operator,
z upwards. At the axis values 0 the tool stands above the middle of the work table.
"""
import argparse
import math
import os
import shutil
import struct
from xml.sax.saxutils import quoteattr

# --- Shapes: lists of triangles, each of three points, counter-clockwise seen from outside ---------------------------


# Where a point (u, v) across an axis lies at the height w.
PLACES = {"x": lambda u, v, w: (w, u, v), "y": lambda u, v, w: (v, w, u), "z": lambda u, v, w: (u, v, w)}


def prism(outline, axis, start, end):
    """The outline (counter-clockwise, in the two other axes in the order x, y, z, x) from start to end on the axis."""
    place = PLACES[axis]
    triangles = []
    for a, b, c in fill(outline):
        triangles.append(tuple(place(*p, end) for p in (a, b, c)))
        triangles.append(tuple(place(*p, start) for p in (c, b, a)))
    for a, b in zip(outline, outline[1:] + outline[:1]):
        low_a, low_b, high_a, high_b = place(*a, start), place(*b, start), place(*a, end), place(*b, end)
        triangles += [(low_a, low_b, high_b), (low_a, high_b, high_a)]
    return triangles


def fill(outline):
    """Triangles that fill a simple polygon, by cutting off its ears."""
    def turn(a, b, c):
        return (b[0] - a[0]) * (c[1] - a[1]) - (b[1] - a[1]) * (c[0] - a[0])

    rest, triangles = list(outline), []
    while len(rest) > 3:
        for i in range(len(rest)):
            a, b, c = rest[i - 1], rest[i], rest[(i + 1) % len(rest)]
            others = [p for p in rest if p not in (a, b, c)]
            if turn(a, b, c) > 0 and not any(
                    turn(a, b, p) >= 0 and turn(b, c, p) >= 0 and turn(c, a, p) >= 0 for p in others):
                triangles.append((a, b, c))
                del rest[i]
                break
        else:
            raise ValueError("the outline crosses itself or runs clockwise")
    return triangles + [tuple(rest)]


def box(x, y, z, bevel=0):
    """Between the two numbers given for each axis. A bevel takes off the upright edges."""
    (x0, x1), (y0, y1), b = x, y, bevel
    corners = [(x0 + b, y0), (x1 - b, y0), (x1, y0 + b), (x1, y1 - b), (x1 - b, y1), (x0 + b, y1), (x0, y1 - b),
               (x0, y0 + b)] if b else [(x0, y0), (x1, y0), (x1, y1), (x0, y1)]
    return prism(corners, "z", *z)


def swept(corners, axis, centre, steps):
    """What a closed polygon of points (radius, height), counter-clockwise, sweeps about a line along the axis."""
    def point(radius, height, step):
        angle = 2 * math.pi * (step % steps) / steps
        at = PLACES[axis](radius * math.cos(angle), radius * math.sin(angle), height)
        return tuple(a + c for a, c in zip(at, centre))

    triangles = []
    for (r0, h0), (r1, h1) in zip(corners, corners[1:] + corners[:1]):
        for step in range(steps):
            a, b = point(r0, h0, step), point(r0, h0, step + 1)
            c, d = point(r1, h1, step + 1), point(r1, h1, step)
            if r0 > 0:
                triangles.append((a, b, c))
            if r1 > 0:
                triangles.append((a, c, d))
    return triangles


def turned(profile, axis="z", centre=(0, 0, 0), steps=36):
    """A solid body: points (radius, height) from bottom to top."""
    return swept([(0, profile[0][1]), *profile, (0, profile[-1][1])], axis, centre, steps)


def cylinder(radius, start, end, axis="z", centre=(0, 0, 0), steps=36):
    return turned([(radius, start), (radius, end)], axis, centre, steps)


def ring(outer, inner, start, end, axis="z", centre=(0, 0, 0), steps=36):
    return swept([(inner, start), (outer, start), (outer, end), (inner, end)], axis, centre, steps)


def drilled(shape, radius, axis, centre, start, tip, steps=24):
    """The shape with a hole along the axis, from where the drill meets an almost flat surface to where its tip ends. The
    centre is given in the two other axes, in the order x, y, z, x."""
    third = "xyz".index(axis)
    order = 1 if tip < start else -1  # so that the drill sees the surface counter-clockwise

    def see(point):
        return (point[third - 2] - centre[0], point[third - 1] - centre[1])[::order]

    def round_line(height):
        angles = [2 * math.pi * (step / steps + 1 / 8) for step in range(steps)]
        places = [(radius * math.cos(angle), radius * math.sin(angle))[::order] for angle in angles]
        return [PLACES[axis](centre[0] + u, centre[1] + v, height) for u, v in places]

    def is_near(a, b):
        (x, y), (dx, dy) = a, (b[0] - a[0], b[1] - a[1])
        part = min(1, max(0, -(x * dx + y * dy) / (dx * dx + dy * dy or 1)))
        return math.hypot(x + part * dx, y + part * dy) < radius

    def is_pierced(triangle):
        a, b, c = (see(p) for p in triangle)
        sides = [p[0] * q[1] - p[1] * q[0] for p, q in ((a, b), (b, c), (c, a))]
        return sum(sides) > 1e-6 and (min(sides) > 0 or is_near(a, b) or is_near(b, c) or is_near(c, a))

    # What is pierced gives way to two surfaces, each from one half of its outline to that of the rim.
    pierced = [triangle for triangle in shape if is_pierced(triangle)]
    edges = {edge for a, b, c in pierced for edge in ((a, b), (b, c), (c, a))}
    following = {a: b for a, b in edges if (b, a) not in edges}
    outline = [max(following, key=lambda p: sum(see(p)))]
    while following[outline[-1]] != outline[0]:
        outline.append(following[outline[-1]])
    opposite = outline.index(min(outline, key=lambda p: sum(see(p))))
    rim, half = round_line(start), steps // 2
    triangles = [triangle for triangle in shape if triangle not in pierced]
    for border in (outline[:opposite + 1] + rim[half::-1],
                   outline[opposite:] + outline[:1] + rim[:1] + rim[:half - 1:-1]):
        points = {see(p): p for p in border}
        triangles += [tuple(points[p] for p in triangle) for triangle in fill(points)]

    wall = round_line(tip + order * radius / math.tan(math.radians(59)))
    end = PLACES[axis](*centre, tip)
    for a, b, c, d in zip(rim, rim[1:] + rim[:1], wall[1:] + wall[:1], wall):
        triangles += [(a, b, c), (a, c, d), (d, c, end)]
    return triangles


def moved(shape, x=0, y=0, z=0):
    return [tuple((p[0] + x, p[1] + y, p[2] + z) for p in triangle) for triangle in shape]


def table(x, y, z, slots=5):
    """A work table with T-slots along x, its top at the upper z."""
    (y0, y1), (z0, z1) = y, z
    pitch, narrow, wide, neck, depth = (y1 - y0) / slots, 7, 12, 12, 22
    outline = [(y0, z0), (y1, z0), (y1, z1)]
    for slot in reversed(range(slots)):
        middle = y0 + pitch * (slot + 0.5)
        outline += [(middle + narrow, z1), (middle + narrow, z1 - neck), (middle + wide, z1 - neck),
                    (middle + wide, z1 - depth), (middle - wide, z1 - depth), (middle - wide, z1 - neck),
                    (middle - narrow, z1 - neck), (middle - narrow, z1)]
    return prism(outline + [(y0, z1)], "x", *x)


def vice(z):
    """A machine vice around the origin, its bed at the height z. It holds 100 mm, on two strips 10 mm below the top of
    its jaws."""
    jaws, top = z + 45, z + 100
    return (box((-130, 110), (-70, 70), (z, jaws), 10) + box((-90, -50), (-65, 65), (jaws, top)) +
            box((50, 90), (-65, 65), (jaws, top)) + box((-48, -38), (-40, 40), (jaws, top - 10)) +
            box((38, 48), (-40, 40), (jaws, top - 10)) + cylinder(9, -190, -130, "x", (0, 0, z + 25), 24))


def write_stl(path, triangles):
    with open(path, "wb") as file:
        file.write(b"binary STL".ljust(80) + struct.pack("<I", len(triangles)))
        for a, b, c in triangles:
            u, v = [tuple(q[i] - a[i] for i in range(3)) for q in (b, c)]
            normal = (u[1] * v[2] - u[2] * v[1], u[2] * v[0] - u[0] * v[2], u[0] * v[1] - u[1] * v[0])
            length = math.hypot(*normal) or 1
            file.write(struct.pack("<12fH", *(n / length for n in normal), *a, *b, *c, 0))


# --- Machines: nested elements ----------------------------------------------------------------------------------------

GREY, DARK, LIGHT, STEEL = (0.45, 0.48, 0.52), (0.2, 0.22, 0.25), (0.85, 0.87, 0.88), (0.65, 0.68, 0.72)
ORANGE, GREEN, BLUE, YELLOW = (0.9, 0.45, 0.1), (0.35, 0.65, 0.35), (0.43, 0.66, 1.0), (0.95, 0.8, 0.2)


class Element:
    def __init__(self, tag, children=(), **attributes):
        self.tag, self.children, self.attributes = tag, list(children), attributes

    def write(self, indent=0):
        text = "  " * indent + "<" + self.tag
        text += "".join(f" {name}={quoteattr(str(value))}" for name, value in self.attributes.items())
        if not self.children:
            return text + "/>\n"
        return text + ">\n" + "".join(c.write(indent + 1) for c in self.children) + "  " * indent + f"</{self.tag}>\n"


def linear(name, direction, limits, *children, **more):
    x, y, z = direction
    return Element("axis", children, id=name, type="translation", x=x, y=y, z=z, minvalue=limits[0],
                   maxvalue=limits[1], **more)


def rotary(name, direction, centre, limits, *children, **more):
    x, y, z = direction
    rx, ry, rz = centre
    return Element("axis", children, id=name, type="rotation", x=x, y=y, z=z, rzx=rx, rzy=ry, rzz=rz,
                   minvalue=limits[0], maxvalue=limits[1], **more)


UNTURNED = ((1, 0, 0), (0, 1, 0), (0, 0, 1))


def matrix(x=0, y=0, z=0, rotation=UNTURNED):
    rows = [(*row, t) for row, t in zip(rotation, (x, y, z))] + [(0, 0, 0, 1)]
    return ",".join(f"{value:.7g}" for row in rows for value in row)


def about_z(degrees):
    cosine, sine = math.cos(math.radians(degrees)), math.sin(math.radians(degrees))
    return (cosine, -sine, 0), (sine, cosine, 0), (0, 0, 1)


def transform(name, place, *children, **more):
    return Element("transform", children, id=name, initialvalue=place, **more)


def mount(name, place):
    return transform(name, place, objtype="mountadapter")


class Machine:
    """Collects the shapes while its tree is written down, and writes all files at the end.

    The view is a rotation of the whole machine in pictures, which first show it from the right, from the front and from
    above."""

    def __init__(self, name, title, view=UNTURNED, units="metric", controller=""):
        self.name, self.title, self.view, self.units, self.controller = name, title, view, units, controller
        self.shapes, self.scripts = {}, []

    def part(self, name, colour, shape, objtype="geometry", alpha=0):
        self.shapes[name] = shape
        red, green, blue = colour
        return Element("geometry", name=name, objtype=objtype, geo=f"{name}.stl", clrr=red, clrg=green, clrb=blue,
                       alpha=alpha)

    def work(self, part, stock, prefix=""):
        """The workpiece with the stock it is cut from, and the stock to begin with again."""
        return [self.part(prefix + "workpiece", YELLOW, part, "workpiece"),
                self.part(prefix + "stock", BLUE, stock, "stock"),
                self.part(prefix + "initialstock", BLUE, stock, "initialstock", 0.8)]

    @staticmethod
    def tool(name="tool"):
        return Element("geometry", name=name, objtype="tool")

    def script(self, name, instance, kind):
        """One that lies in the machine's folder beside this file, written by hand."""
        self.scripts.append(name)
        return Element("preprocessor", fileName=name, instance=instance, type=kind)

    def write(self, folder, elements):
        folder = os.path.join(folder, self.name)
        os.makedirs(folder, exist_ok=True)
        for name in self.scripts:
            source = os.path.join(os.path.dirname(os.path.abspath(__file__)), self.name, name)
            if not os.path.exists(os.path.join(folder, name)):
                shutil.copy(source, folder)
        for name, shape in self.shapes.items():
            write_stl(os.path.join(folder, f"{name}.stl"), shape)
        data = Element("machine_data", [Element("view_transform", initialvalue=matrix(rotation=self.view))], name=self.title,
                       version="1.8", units=self.units, controller=self.controller)
        root = Element("machine_definition", [data, *elements])
        with open(os.path.join(folder, f"{self.name}.xml"), "w", encoding="utf-8") as file:
            file.write('<?xml version="1.0" encoding="UTF-8"?>\n' + root.write())


def check(name, first, second):
    return Element("collcheck", id=name, name=name, group1=",".join(first), group2=",".join(second))


def magazine(**heads):
    return Element("magazine", [Element("head", objects, name=name) for name, objects in heads.items()])


def mill3(folder):
    """A column at the back carries the spindle; the table moves in x and y."""
    m = Machine("mill3", "3-axis mill")
    floor = -700
    part = drilled(box((-50, 50), (-35, 35), (65, 90)), 4, "z", (0, 0), 90, 75) + ring(20, 4, 90, 105)
    m.write(folder, [
        m.part("bed", GREY, box((-350, 350), (-450, 750), (floor, -230), 40)),
        m.part("mh_column", LIGHT, box((-220, 220), (420, 750), (-230, 950), 40)),
        linear("Y", (0, -1, 0), (-200, 200),
               m.part("saddle", DARK, box((-300, 300), (-230, 230), (-230, -110), 20)),
               linear("X", (-1, 0, 0), (-300, 300),
                      m.part("table", STEEL, table((-480, 480), (-200, 200), (-110, -30))),
                      transform("workpiece_transform", matrix(z=0),
                                m.part("vice", DARK, vice(-30), "fixture"),
                                *m.work(part, box((-50, 50), (-40, 40), (60, 108)))))),
        linear("Z", (0, 0, 1), (-350, 50),
               m.part("head", LIGHT, box((-140, 140), (-130, 420), (500, 900), 30) +
                      turned([(60, 470), (85, 500)]) + cylinder(70, 900, 1050)),
               m.part("spindle", STEEL, turned([(38, 440), (45, 445), (45, 470)])),
               transform("tool_transform", matrix(z=420), m.tool()),
               mount("tool_mount", matrix(z=440))),
        check("tool and machine", ["tool", "head", "spindle", "tool_mount"], ["table", "vice", "saddle"]),
        check("spindle and work", ["spindle", "head", "tool_mount"], ["workpiece", "stock"]),
        # Their coordinates begin where they are mounted: they hang below the spindle. The angle head's own spindle looks
        # to the right.
        magazine(probe=[m.part("probe_body", ORANGE, turned([(3, -100), (3, -60), (25, -55), (25, 0)]))],
                 angle_head=[m.part("angle_body", ORANGE, cylinder(30, -90, 0) + cylinder(20, 20, 60, "x", (0, 0, -65))),
                             transform("angle_transform", matrix(60, 0, -65, ((0, 0, -1), (0, 1, 0), (1, 0, 0))),
                                       m.tool("angle_tool"))]),
    ])


def hood3(folder):
    """A small mill whose dust hood has a drive of its own, and whose tools are fetched from a rack. Programmes know
    neither: scripts see to both."""
    m = Machine("hood3", "3-axis mill with dust hood")
    floor = -500
    part = box((-60, 60), (-40, 40), (20, 45)) + box((-60, 60), (-20, 20), (45, 60))
    m.write(folder, [
        m.part("bed", GREY, box((-350, 350), (-300, 450), (floor, -230), 40)),
        m.part("mh_column", LIGHT, box((-150, 150), (300, 450), (-230, 800), 30)),
        m.part("rack", GREEN, box((-430, -350), (-100, 100), (floor, 320), 10)),
        linear("Y", (0, -1, 0), (-150, 150),
               m.part("table", STEEL, table((-300, 300), (-180, 180), (-110, -30), 4)),
               transform("workpiece_transform", matrix(),
                         m.part("clamps", DARK, box((-110, -60), (-12, 12), (-30, 50), 5) +
                                box((60, 110), (-12, 12), (-30, 50), 5) + box((-60, 60), (-40, 40), (-30, 20)),
                                "fixture"),
                         *m.work(part, box((-60, 60), (-40, 40), (20, 62))))),
        linear("X", (1, 0, 0), (-400, 250),
               linear("Z", (0, 0, 1), (-300, 20),
                      m.part("head", LIGHT, box((-70, 70), (-70, 280), (470, 760), 20)),
                      m.part("spindle", STEEL, turned([(30, 440), (35, 445), (35, 470)])),
                      transform("tool_transform", matrix(z=420), m.tool()),
                      mount("tool_mount", matrix(z=440)),
                      linear("H", (0, 0, 1), (0, 140),
                             m.part("hood", ORANGE, ring(62, 50, 300, 330), alpha=0.3)))),
        check("hood and work", ["hood"], ["clamps", "workpiece", "stock", "rack", "table"]),
        check("tool and machine", ["tool", "head", "spindle"], ["table", "clamps", "rack"]),
        check("spindle and work", ["head", "spindle"], ["workpiece", "stock"]),
        m.script("hood.py", "hood", "modifier"),
        m.script("rack.py", "rack", "inserter"),
    ])


def trunnion5(folder):
    """A bridge carries the spindle in x, y and z; the work turns in a cradle about x and on a disc about z."""
    m = Machine("trunnion5", "5-axis mill with trunnion table", about_z(30))
    floor = -650
    cradle = (box((-300, -235), (-90, 90), (-230, 60), 20) + box((235, 300), (-90, 90), (-230, 60), 20) +
              box((-300, 300), (-120, 120), (-290, -230), 20) + cylinder(55, 300, 340, "x") +
              cylinder(55, -340, -300, "x"))
    bearings = (box((-480, -340), (-150, 150), (floor + 160, 110), 20) + box((340, 480), (-150, 150),
                                                                             (floor + 160, 110), 20))
    part = turned([(45, 25), (45, 57), (42, 60), (30, 60), (30, 80)], steps=48)
    for side in (-1, 1):
        part = drilled(part, 4, "x", (0, 44), 45 * side, 25 * side)
        part = drilled(part, 4, "y", (44, 0), 45 * side, 25 * side)
    part += box((-18, 18), (-18, 18), (80, 95))
    m.write(folder, [
        m.part("bed", GREY, box((-620, 620), (-560, 560), (floor, floor + 160), 40)),
        m.part("bearings", GREY, bearings),
        m.part("mh_walls", LIGHT, box((-620, -540), (-560, 560), (floor + 160, 700), 20) +
               box((540, 620), (-560, 560), (floor + 160, 700), 20)),
        m.part("mh_door", LIGHT, box((-540, 540), (-560, -545), (floor + 160, 500)), alpha=0.7),
        rotary("A", (-1, 0, 0), (0, 0, 0), (-110, 30),
               m.part("cradle", GREEN, cradle),
               rotary("C", (0, 0, -1), (0, 0, 0), (-3600, 3600),
                      m.part("disc", STEEL, turned([(140, -60), (150, -55), (150, -15), (145, -10)], steps=72) +
                             cylinder(70, -230, -60)),
                      transform("workpiece_transform", matrix(z=-10),
                                m.part("chuck", DARK, turned([(75, 0), (75, 25)], steps=48), "fixture"),
                                *m.work(part, cylinder(46, 25, 97, steps=48))))),
        linear("Y", (0, 1, 0), (-250, 250),
               m.part("bridge", LIGHT, box((-540, 540), (130, 330), (720, 920), 20)),
               linear("X", (1, 0, 0), (-300, 300),
                      m.part("slide", DARK, box((-130, 130), (60, 130), (620, 980), 15)),
                      linear("Z", (0, 0, 1), (-420, 80),
                             m.part("ram", LIGHT, box((-90, 90), (-100, 60), (560, 1100), 20) +
                                    turned([(55, 535), (75, 560)])),
                             m.part("motor", DARK, cylinder(60, 1100, 1240)),
                             m.part("spindle", STEEL, turned([(32, 505), (40, 510), (40, 535)])),
                             m.part("nozzles", ORANGE, box((-70, -58), (-8, 8), (500, 560)) +
                                    box((58, 70), (-8, 8), (500, 560))),
                             transform("tool_transform", matrix(z=490), m.tool()),
                             mount("tool_mount", matrix(z=505))))),
        check("spindle and table", ["ram", "spindle", "slide"], ["cradle", "disc", "chuck", "bearings"]),
        check("tool and machine", ["tool"], ["cradle", "disc", "chuck", "bearings"]),
        check("spindle and work", ["ram", "spindle"], ["workpiece", "stock"]),
    ])


def gantry5(folder):
    """A gantry over a long table; a fork head turns the spindle about z and then about x."""
    m = Machine("gantry5", "5-axis gantry with fork head", about_z(-30))
    floor = -500
    part = prism([(-300, -120), (0, -120), (300, -120), (300, 120), (100, 120), (60, 60), (-60, 60), (-100, 120),
                  (-300, 120)], "z", 40, 110)
    for x in (-150, 150):
        part = drilled(part, 6, "y", (80, x), -120, -95)
    fork = (turned([(110, 330), (110, 400)], steps=48) + box((-130, 130), (-90, 90), (250, 330), 20) +
            box((-130, -90), (-70, 70), (-60, 250), 10) + box((90, 130), (-70, 70), (-60, 250), 10))
    m.write(folder, [
        m.part("floor_table", STEEL, table((-1500, 1500), (-600, 600), (-150, 0), 9)),
        m.part("bed", GREY, box((-1600, 1600), (-500, 500), (floor, -150), 50)),
        m.part("mh_rails", LIGHT, box((-1700, 1700), (-1050, -850), (floor, 900), 30) +
               box((-1700, 1700), (850, 1050), (floor, 900), 30)),
        transform("workpiece_transform", matrix(),
                  m.part("fixture", DARK, box((-320, -220), (-140, 140), (0, 40)) + box((220, 320), (-140, 140),
                                                                                        (0, 40)), "fixture"),
                  *m.work(part, box((-305, 305), (-125, 125), (40, 115)))),
        linear("X", (1, 0, 0), (-1200, 1200),
               m.part("gantry", LIGHT, box((220, 520), (-1050, 1050), (900, 1300), 40)),
               linear("Y", (0, 1, 0), (-700, 700),
                      m.part("slide", DARK, box((140, 220), (-220, 220), (820, 1350), 20)),
                      linear("Z", (0, 0, 1), (-600, 100),
                             m.part("ram", LIGHT, box((-140, 140), (-140, 140), (1000, 1900), 20)),
                             rotary("C", (0, 0, 1), (0, 0, 0), (-360, 360),
                                    m.part("fork", GREEN, moved(fork, z=600)),
                                    rotary("A", (1, 0, 0), (0, 0, 600), (-110, 110),
                                           m.part("spindle_body", STEEL, moved(
                                               turned([(45, -150), (70, -120), (70, 120), (50, 150)]) +
                                               cylinder(30, -90, 90, "x"), z=600)),
                                           transform("tool_transform", matrix(z=440), m.tool()),
                                           mount("tool_mount", matrix(z=450))))))),
        check("head and table", ["fork", "spindle_body", "tool", "ram"], ["floor_table", "fixture"]),
        check("head and work", ["fork", "spindle_body"], ["workpiece", "stock"]),
    ])


def millturn(folder):
    """Both spindles turn about z; the turret with twelve stations moves in x, y and z. The sub spindle takes over parts
    from the main spindle, and brings them to a tool of its own."""
    m = Machine("millturn", "Mill-turn lathe with sub spindle", ((0, 0, 1), (1, 0, 0), (0, 1, 0)))
    floor = -900
    turned_part = turned([(32, -60), (32, 0), (24, 0), (24, 40), (16, 50), (16, 80)], steps=48)

    def chuck(towards):
        body = turned([(105, -90), (105, 0)] if towards > 0 else [(105, 0), (105, 90)], steps=60)
        low, high = (0, 34) if towards > 0 else (-34, 0)
        return body + box((34, 90), (-14, 14), (low, high)) + box((-90, -34), (-14, 14), (low, high)) + \
            box((-14, 14), (34, 90), (low, high)) + box((-14, 14), (-90, -34), (low, high))

    stations = 12
    turret = prism([(150 * math.cos(math.radians(30 * i + 15)), 150 * math.sin(math.radians(30 * i + 15)))
                    for i in range(stations)], "z", -45, 45)
    # The tool of the first station points to the spindle axis, its z axis along +x; that of the sub spindle comes from
    # the other side.
    radial = ((0, 0, 1), (0, 1, 0), (-1, 0, 0))
    from_left = ((0, 0, -1), (0, 1, 0), (1, 0, 0))
    # Both ends of a part that changes its spindle fit the jaws.
    spool = turned([(33, -60), (33, -20), (24, -15), (24, 35), (33, 40), (33, 80)], steps=48)
    bar = cylinder(33, -60, 80, steps=48)
    m.write(folder, [
        m.part("bed", GREY, prism([(-250, floor), (700, floor), (700, -420), (350, -420), (-250, -240)], "z",
                                  -450, 1250)),
        m.part("mh_headstock", LIGHT, box((-220, 220), (-400, 220), (-470, -95), 30)),
        rotary("C1", (0, 0, 1), (0, 0, 0), (-36000, 36000),
               Element("revolving_set", [
                   m.part("main_chuck", DARK, chuck(1)),
                   transform("workpiece_transform", matrix(z=60),
                             *m.work(turned_part, cylinder(33, -60, 82, steps=48))),
               ], id="main_spindle", objtype="workpiece_spindle", reverse_workpiece_spindle_orientation="false")),
        linear("Z2", (0, 0, 1), (-660, 50),
               m.part("sub_headstock", LIGHT, box((-190, 190), (-360, 200), (895, 1150), 30)),
               rotary("C2", (0, 0, -1), (0, 0, 0), (-36000, 36000),
                      Element("revolving_set", [
                          m.part("sub_chuck", DARK, moved(chuck(-1), z=800)),
                          transform("sub_workpiece_transform", matrix(z=766)),
                      ], id="sub_spindle", objtype="workpiece_spindle",
                          reverse_workpiece_spindle_orientation="true"))),
        linear("Z", (0, 0, 1), (-400, 300),
               m.part("carriage", GREY, box((330, 690), (-420, -330), (250, 620), 10)),
               linear("X", (1, 0, 0), (-260, 60),
                      m.part("cross_slide", DARK, box((420, 640), (-330, -190), (330, 560), 10)),
                      linear("Y", (0, 1, 0), (-60, 60),
                             m.part("turret_body", LIGHT, box((430, 600), (-190, 90), (445, 560), 20)),
                             rotary("T", (0, 0, 1), (500, 0, 0), (0, 330),
                                    m.part("turret", STEEL, moved(turret, x=500, z=400)),
                                    m.part("tool_block", DARK, box((300, 356), (-25, 25), (375, 425))),
                                    transform("tool_transform", matrix(290, 0, 400, radial),
                                              Element("revolving_set", [m.tool()], id="live_tool",
                                                      objtype="holder_spindle",
                                                      reverse_tool_spindle_rotation="false")),
                                    mount("tool_mount", matrix(300, 0, 400, radial)),
                                    valuetype="discrete_stepped", step=30)))),
        m.part("back_column", GREY, box((-420, -255), (floor, -70), (600, 740), 10)),
        linear("X2", (1, 0, 0), (0, 240),
               m.part("back_slide", DARK, box((-420, -310), (-70, 40), (610, 730), 10)),
               transform("back_tool_transform", matrix(-240, 0, 670, from_left), m.tool("back_tool"))),
        check("turret and spindles", ["turret", "tool_block", "turret_body", "tool"],
              ["main_chuck", "sub_chuck", "mh_headstock", "sub_headstock"]),
        check("turret and work", ["turret", "tool_block"],
              ["workpiece", "stock", "workpiece_transform", "sub_workpiece_transform"]),
        check("spindles", ["main_chuck"], ["sub_chuck"]),
        check("turret and back tool", ["turret", "tool_block", "tool"], ["back_slide", "back_tool"]),
        check("back tool and spindles", ["back_slide", "back_tool"], ["sub_chuck", "sub_headstock"]),
        # In the place of the work that stands in the main spindle.
        magazine(first_part=m.work(spool, bar, "first_"), second_part=m.work(spool, bar, "second_")),
    ])


def wireedm(folder):
    """The work moves in x and y; the upper guide moves in u, v and z, so that the wire can lean."""
    m = Machine("wireedm", "Wire-cutting machine")
    floor = -600
    part = swept([(36.1, 0), (90, 0), (90, 40), (36.8, 40)], "z", (0, 0, 0), 8)  # the wire leans, and has a radius
    frame = (box((-230, -150), (-220, 220), (-45, 0)) + box((150, 230), (-220, 220), (-45, 0)) +
             box((-150, 150), (140, 220), (-45, 0)))

    clamps = (box((-200, -80), (-20, 20), (40, 55)) + cylinder(10, 55, 75, centre=(-125, 0, 0)) +
              box((80, 200), (-20, 20), (40, 55)) + cylinder(10, 55, 75, centre=(125, 0, 0)))

    def guide(name, partner, shape):
        element = m.part(name, ORANGE, shape, "wireedmhead")
        element.attributes["associatedheadname"] = partner
        return element

    m.write(folder, [
        m.part("bed", GREY, box((-500, 500), (-450, 650), (floor, -260), 40)),
        m.part("mh_column", LIGHT, box((-200, 200), (450, 650), (-260, 700), 30)),
        m.part("lower_arm", STEEL, box((-30, 30), (0, 450), (-150, -100), 8)),
        transform("wire_transform", matrix(z=-60),
                  guide("lower_guide", "upper_guide", turned([(30, -40), (30, -25), (8, -5)])),
                  m.tool()),
        linear("Y", (0, -1, 0), (-150, 150),
               linear("X", (-1, 0, 0), (-150, 150),
                      m.part("frame", STEEL, frame),
                      transform("workpiece_transform", matrix(),
                                m.part("clamps", DARK, clamps, "fixture"),
                                *m.work(part, cylinder(160, 0, 40, steps=60))))),
        linear("Z", (0, 0, 1), (-60, 200),
               m.part("quill", LIGHT, box((-80, 80), (120, 450), (300, 600), 20)),
               linear("V", (0, 1, 0), (-50, 50),
                      linear("U", (1, 0, 0), (-50, 50),
                             m.part("upper_arm", STEEL, box((-40, 40), (-40, 160), (220, 300), 8)),
                             transform("upper_transform", matrix(z=120),
                                       guide("upper_guide", "lower_guide", turned([(8, 5), (30, 25), (30, 100)])))))),
        check("guides and work", ["upper_guide", "lower_guide", "upper_arm"], ["frame", "clamps", "workpiece"]),
    ])


def main():
    parser = argparse.ArgumentParser(description="Writes the files of the sample machines.")
    parser.add_argument("folder", nargs="?", default=os.path.dirname(os.path.abspath(__file__)),
                        help="where each machine gets a folder of its own; by default that of this script")
    folder = parser.parse_args().folder
    if not os.path.isdir(folder):
        parser.error(f"{folder} is no folder")
    for machine in (mill3, hood3, trunnion5, gantry5, millturn, wireedm):
        machine(folder)


if __name__ == "__main__":
    main()
