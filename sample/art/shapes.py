#!/usr/bin/env python3
"""Makes the meshes of the landscape: land, fir, castle, sky and pond: ./shapes.py ../Assets/Res/Model"""
import json
import math
import random
import sys

random.seed(11)


def minus(a, b):
    return [x - y for x, y in zip(a, b)]


def normal(a, b, c):
    (ux, uy, uz), (vx, vy, vz) = minus(b, a), minus(c, a)
    n = (uy * vz - uz * vy, uz * vx - ux * vz, ux * vy - uy * vx)
    length = math.sqrt(sum(x * x for x in n)) or 1
    return [x / length for x in n]


class Shape:
    """A mesh of flat triangles with one colour each. They face away from the middle of their part."""

    def __init__(self):
        self.vertices, self.normals, self.colors = [], [], []

    def add(self, a, b, c, color, middle=None, inside=False):
        n = normal(a, b, c)
        away = n[1] if middle is None else sum(x * y for x, y in zip(n, minus([sum(p) / 3 for p in zip(a, b, c)], middle)))
        if (away < 0) != inside:
            b, c, n = c, b, [-x for x in n]
        self.vertices += [a, b, c]
        self.normals += [n] * 3
        self.colors += color if isinstance(color[0], (list, tuple)) else [color] * 3

    def rings(self, rings, sides, color, turn=0.0):
        """A tube through rings (height, radius) around the y axis; a radius of 0 makes a point."""
        middle = [0, (rings[0][0] + rings[-1][0]) / 2, 0]
        self.tower(0, 0, rings, sides, color, middle, turn)

    def tower(self, x, z, rings, sides, color, middle=None, turn=0.0):
        middle = middle or [x, (rings[0][0] + rings[-1][0]) / 2, z]

        def at(i, ring):
            angle = 2 * math.pi * (i + turn) / sides
            return [x + ring[1] * math.cos(angle), ring[0], z + ring[1] * math.sin(angle)]
        for low, high in zip(rings, rings[1:]):
            for i in range(sides):
                a, b, c, d = at(i, low), at(i + 1, low), at(i + 1, high), at(i, high)
                if low[1]:
                    self.add(a, b, c if high[1] else d, color, middle)
                if high[1]:
                    self.add(a, c, d, color, middle)

    def box(self, low, high, color):
        middle = [(a + b) / 2 for a, b in zip(low, high)]
        for axis in range(3):
            for side in (low, high):
                u, v = (axis + 1) % 3, (axis + 2) % 3
                corners = []
                for first, second in ((low, low), (high, low), (high, high), (low, high)):
                    corner = [0, 0, 0]
                    corner[axis], corner[u], corner[v] = side[axis], first[u], second[v]
                    corners.append(corner)
                self.add(corners[0], corners[1], corners[2], color, middle)
                self.add(corners[0], corners[2], corners[3], color, middle)

    def write(self, path):
        def rows(values, digits):
            return json.dumps([[round(x, digits) + 0.0 for x in value] for value in values], separators=(",", ":"))
        with open(path, "w") as file:
            file.write('{"vertices":%s,\n"normals":%s,\n"colors":%s,\n"triangles":[%s]}\n' % (
                rows(self.vertices, 2), rows(self.normals, 2), rows(self.colors, 2),
                json.dumps(list(range(len(self.vertices))), separators=(",", ":"))))


def tint(color, much=0.05):
    light = 1 + random.uniform(-much, much)
    return [min(x * light, 1) for x in color] + [1]


def height(x, z):
    far = max(math.hypot(x, z) - 14, 0)
    return (math.sin(x * 0.13) + math.cos(z * 0.11 + 1) + 1.4) * far * 0.05 + far * far * 0.0018


def shore(angle):
    """How far the water reaches from the middle of the pond."""
    return 3.4 + 0.7 * math.sin(angle * 2 + 1) + 0.3 * math.cos(angle * 5)


POND = (-6.5, 8.5)                           # its place in WorldDusk.scene


def sunk(x, y, z):
    """A point of the land, sunk by up to half a metre below the pond, so that people wade there."""
    u, v = x - POND[0], z - POND[1]
    inside = shore(math.atan2(v, u)) - math.hypot(u, v)
    return [x, y - min(max(inside - 0.6, 0) * 0.8, 0.5), z]    # from 0.6 m on, else the water's edge would float


def is_cut(a, b):
    """Whether the side of a triangle between two points is too long: it comes near the pond, and isn't short."""
    (x, _, z), (u, _, v) = sorted((a, b))    # so that the triangles on both sides of it get the same answer
    way, to = (u - x, v - z), (POND[0] - x, POND[1] - z)
    length = math.hypot(*way)
    share = min(max((way[0] * to[0] + way[1] * to[1]) / length ** 2, 0), 1)
    return length > 0.8 and math.hypot(to[0] - way[0] * share, to[1] - way[1] * share) < 4.5


def pieces(a, b, c):
    """A triangle of the land, cut into small ones near the pond: its longest side in half, until none is too long."""
    sides = [side for side in ((a, b, c), (b, c, a), (c, a, b)) if is_cut(*side[:2])]
    if not sides:
        yield sunk(*a), sunk(*b), sunk(*c)
        return
    a, b, c = max(sides, key=lambda side: math.dist(*side[:2]))
    middle = [(x + y) / 2 for x, y in zip(a, b)]
    yield from pieces(a, middle, c)
    yield from pieces(middle, b, c)


folder = sys.argv[1]

land = Shape()
SIDE, STEP = 10, 8
for i in range(-SIDE, SIDE):
    for j in range(-SIDE, SIDE):
        def ground(u, v):
            x, z = u * STEP + 1.7 * math.sin(u * 5 + v * 3), v * STEP + 1.7 * math.cos(u * 4 - v * 7)
            return [x, height(x, z), z]
        corners = [ground(i, j), ground(i + 1, j), ground(i + 1, j + 1), ground(i, j + 1)]
        for triangle in ((0, 1, 2), (0, 2, 3)):
            points = [corners[k] for k in triangle]
            high = sum(p[1] for p in points) / 3
            share = min(high / 14, 1)
            grass, rock = (0.36, 0.50, 0.30), (0.56, 0.45, 0.52)
            color = tint([g + (r - g) * share for g, r in zip(grass, rock)])
            for piece in pieces(*points):
                land.add(*piece, color)
for k in range(13):                          # a path of flat stones
    x, z = 1.1 * math.sin(k * 0.7), k * 1.5 - 3
    land.tower(x, z, [(0.0, 0.5), (0.07, 0.42), (0.07, 0)], 6, tint((0.66, 0.60, 0.62)), turn=k * 0.37)
land.write(folder + "/Scenery/land.mesh")

fir = Shape()
fir.rings([(0, 0.22), (1.2, 0.18)], 6, tint((0.40, 0.27, 0.24)))
for low, high, radius in ((0.8, 2.8, 1.35), (2.0, 3.9, 1.05), (3.1, 5.0, 0.72)):
    fir.rings([(low, 0), (low + 0.05, radius), (high, 0)], 7, tint((0.20, 0.38, 0.32)), turn=low)
fir.write(folder + "/Scenery/fir.mesh")

castle = Shape()
WALL, ROOF, LIGHT = (0.62, 0.52, 0.58), (0.46, 0.24, 0.34), (1.0, 0.86, 0.5, 1)
castle.box([-7, -2, -4], [7, 4, 4], tint(WALL))
for x, z, radius, top in ((-7, -4, 1.7, 7), (7, -4, 1.7, 8), (-7, 4, 1.7, 8), (7, 4, 1.7, 6.5), (0, 0, 2.7, 13)):
    castle.tower(x, z, [(-2, radius), (top, radius), (top, 0)], 8, tint(WALL), turn=0.5)
    castle.tower(x, z, [(top, 0), (top, radius * 1.3), (top + radius * 2.4, 0)], 8, tint(ROOF), turn=0.5)
    castle.box([x - 0.22, top - 1.9, z - radius - 0.02], [x + 0.22, top - 1.0, z + radius + 0.02], LIGHT)
castle.box([-1.1, -2, -4.1], [1.1, 2.2, -3.9], tint((0.30, 0.19, 0.22)))
castle.write(folder + "/Scenery/castle.mesh")

sky = Shape()
BANDS = [(-0.2, (0.99, 0.78, 0.60)), (0.02, (0.99, 0.76, 0.58)), (0.12, (0.86, 0.50, 0.47)), (0.3, (0.46, 0.31, 0.49)),
         (0.6, (0.17, 0.16, 0.35)), (1.57, (0.07, 0.08, 0.20))]
for (low, dark), (high, light) in zip(BANDS, BANDS[1:]):
    for i in range(24):
        def dome(k, angle):
            turn = 2 * math.pi * k / 24
            return [200 * math.cos(angle) * math.cos(turn), 200 * math.sin(angle), 200 * math.cos(angle) * math.sin(turn)]
        corners = [(dome(i, low), dark), (dome(i + 1, low), dark), (dome(i + 1, high), light), (dome(i, high), light)]
        for triangle in ((0, 1, 2), (0, 2, 3)):
            points = [corners[k][0] for k in triangle]
            colors = [list(corners[k][1]) + [1] for k in triangle]
            n = normal(*points)
            if sum(x * y for x, y in zip(n, points[0])) > 0:         # the sky is seen from inside
                points, colors = [points[0], points[2], points[1]], [colors[0], colors[2], colors[1]]
            sky.vertices += points
            sky.normals += [[0, 1, 0]] * 3
            sky.colors += colors
sky.write(folder + "/Scenery/sky.mesh")

pond = Shape()
rim = [2 * math.pi * i / 18 for i in range(19)]
rim = [(a, shore(a)) for a in rim]
for (a, near), (b, far) in zip(rim, rim[1:]):
    pond.add([0, 0, 0], [near * math.cos(a), 0, near * math.sin(a)], [far * math.cos(b), 0, far * math.sin(b)], [1, 1, 1, 1])
pond.write(folder + "/Scenery/pond.mesh")
