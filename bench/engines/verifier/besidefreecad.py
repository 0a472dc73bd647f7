"""Mills the wave of wave.cpp with FreeCAD's simulator and with ours, in turns, and prints the best of each.

    apt-get install freecad-python3
    python3 bench/engines/verifier/besidefreecad.py build/release/bench/bench_engines_verifier_wave

Theirs knows one height for each cell, and uses one thread.
"""
import math
import os
import re
import subprocess
import sys
import time

MOVES = 100000
ROUNDS = 3


def pose(step):
    row, in_row = divmod(step, 401)
    x = 0.5 * (in_row if row % 2 == 0 else 400 - in_row)
    y = 0.4 * row
    return x, y, -6 + 3 * math.sin(x / 15) * math.cos(y / 20)


def mill_with_freecad():
    import FreeCAD
    import Part
    import Path
    import PathSimulator

    simulator = PathSimulator.PathSim()
    simulator.BeginSimulation(Part.makeBox(200, 200, 50, FreeCAD.Vector(0, 0, -50)), 0.1)
    centre = FreeCAD.Vector(0, 0, 3)
    simulator.SetToolShape(Part.makeSphere(3, centre).fuse(Part.makeCylinder(3, 20, centre)), 0.1)
    moves = [Path.Command("G1", dict(zip("XYZ", pose(i + 1)))) for i in range(MOVES)]
    place = FreeCAD.Placement(FreeCAD.Vector(*pose(0)), FreeCAD.Rotation())
    start = time.process_time()
    for move in moves:
        place = simulator.ApplyCommand(place, move)
    milled = time.process_time()
    simulator.GetResultMesh()
    print(f"Ball {1000 * (milled - start):.0f} ms\nMesh {1000 * (time.process_time() - milled):.0f} ms")


def run(command):
    """What a program says of the processor time of its parts, and its memory in MB."""
    program = subprocess.Popen(command, stdin=subprocess.DEVNULL, stdout=subprocess.PIPE, stderr=subprocess.DEVNULL,
                               text=True)
    text = program.stdout.read()
    usage = os.wait4(program.pid, 0)[2]
    times = {name: float(last) for name, last in re.findall(r"^(Ball|Mesh)\b.* ([\d.]+) ms", text, re.MULTILINE)}
    return times | {"Memory": usage.ru_maxrss / 1024}


def main(ours):
    best = {}
    for _ in range(ROUNDS):
        for name, command in (("FreeCAD", ["freecadcmd", os.path.abspath(__file__)]),
                              ("ours", [ours, "--benchmark_filter=^(Ball|Mesh)/"])):
            for key, value in run(command).items():
                best[name, key] = min(value, best.get((name, key), value))
    for name in ("FreeCAD", "ours"):
        print(f"{name:8} {1000 * MOVES / best[name, 'Ball']:8.0f} moves in a second of processor time, "
              f"mesh {best[name, 'Mesh']:6.0f} ms, {best[name, 'Memory']:4.0f} MB")


if "FreeCAD" in sys.modules:
    mill_with_freecad()
else:
    main(sys.argv[1])
