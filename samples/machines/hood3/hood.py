"""Keeps the dust hood above the work.

The hood hangs on the head and has a drive of its own, H, of which no programme knows. The deeper the tool goes, the
higher H lifts the hood. Python 2.7 runs this for each move of a programme, and for each axis that is set by hand.
"""

from __future__ import division  # as in newer versions of Python; this one would warn of it else

OPEN = 300.0  # mm: the height of the hood's lower edge when Z and H are at 0
CLEAR = 70.0  # mm: higher than the work and its clamps


class Hood(object):
    VERSION = 1
    TYPE = "move"
    AXIS = ["Z", "H"]  # the axes that are read or written here

    def ProcessMove(self, programme, operation, move):
        unit = 1 / 25.4 if programme["units"] == "inch" else 1
        axes = move["axisValue"]
        axes["H"] = max(0, (CLEAR - OPEN) * unit - axes["Z"])


hood = Hood()  # the machine's file names this object
