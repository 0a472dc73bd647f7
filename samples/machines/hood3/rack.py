"""Fetches the tool of each operation.

The tools hang in a rack at the left, where the machine goes by itself when a programme calls one. So the way from there
to the first place of the programme is simulated, too.
"""

from __future__ import division  # as in newer versions of Python; this one would warn of it else

RACK = {"X": -270.0, "Y": 0.0, "Z": 0.0}  # mm


class Rack(object):
    VERSION = 1
    TYPE = "move"
    AXIS = ["X", "Y", "Z"]

    def GetNewMoves(self, programme, operation, move, nextMove):
        if move["relativeIndex"] > 0:
            return None  # only the first move of an operation begins at the rack
        unit = 1 / 25.4 if programme["units"] == "inch" else 1
        place = dict((axis, value * unit) for axis, value in RACK.items())
        return {"newMovesList": [{"axisValue": place}], "forwardInsertion": 0}


rack = Rack()
