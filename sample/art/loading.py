#!/usr/bin/env python3
"""Paints the loading picture: ./loading.py | cjpeg -quality 92 >../Assets/Resources/Loading/dusk.jpg"""
import math
import random
import sys

WIDTH, HEIGHT = 1600, 900
SUN = (1085, 392, 88)
random.seed(7)


def mix(a, b, t):
    return tuple(x + (y - x) * t for x, y in zip(a, b))


def ramp(stops, at):
    for (p, a), (q, b) in zip(stops, stops[1:]):
        if at <= q:
            t = (at - p) / (q - p)
            return mix(a, b, t * t * (3 - 2 * t))
    return stops[-1][1]


def noise(seed):
    values = [random.Random(seed * 1000 + i).random() for i in range(256)]

    def at(x):
        i, t = int(x // 1), x % 1
        t = t * t * (3 - 2 * t)
        return values[i % 256] * (1 - t) + values[(i + 1) % 256] * t
    return at


def ridge(seed, base, height, scale, rough):
    octaves = [noise(seed + i) for i in range(6)]
    return [base - height * sum(octaves[i](x / scale * 2 ** i) * rough ** i for i in range(6)) for x in range(WIDTH)]


def add_trees(tops, first, last, size):
    """Adds firs to the outline of a ridge: narrow triangles with steps in their sides."""
    grown = tops[:]
    x = first
    while x < last:
        high = size * random.uniform(0.5, 1.2)
        wide = high * 0.21
        for i in range(int(max(x - wide, 0)), int(min(x + wide + 1, WIDTH))):
            off = abs(i - x) / wide
            step = (off * 5 % 1) * 0.09
            grown[i] = min(grown[i], tops[min(int(x), WIDTH - 1)] + 6 - high * max(0, 1 - off - step))
        x += high * random.uniform(0.12, 0.55)
    return grown


# The castle, measured from the middle of its foot: boxes are (left, right, top), roofs (left, right, foot, top).
BOXES = [(-34, 34, 26), (-30, -20, 58), (18, 30, 50), (-9, 9, 84), (-50, -42, 36), (40, 47, 30), (-60, 58, 12)]
ROOFS = [(-32, -18, 58, 84), (16, 32, 50, 78), (-12, 12, 84, 128), (-52, -40, 36, 56), (38, 49, 30, 46)]
WINDOWS = [(-25, 44), (24, 38), (0, 66), (0, 50), (-10, 18), (10, 18), (-46, 26)]


def is_castle(x, y):
    return any(a <= x <= b and y <= top for a, b, top in BOXES) or any(
        foot <= y <= top and abs(x - (a + b) / 2) <= (b - a) / 2 * (top - y) / (top - foot) for a, b, foot, top in ROOFS)


sky = [(0, (17, 21, 52)), (0.22, (43, 41, 88)), (0.42, (112, 74, 122)), (0.56, (214, 122, 116)), (0.68, (252, 194, 140)),
       (1, (255, 214, 166))]
clouds = [noise(90 + i) for i in range(4)]
layers = [  # height of each column, colour at the top, colour of the mist below
    (ridge(11, 640, 150, 330, 0.46), (190, 118, 128), (238, 172, 142)),
    (ridge(21, 705, 185, 300, 0.45), (132, 86, 118), (206, 138, 134)),
    (ridge(31, 800, 240, 420, 0.42), (78, 58, 98), (150, 100, 122)),
    (add_trees(ridge(46, 850, 150, 520, 0.40), 0, WIDTH, 34), (40, 36, 68), (84, 62, 92)),
    (add_trees(ridge(57, 960, 190, 600, 0.38), 0, WIDTH, 92), (14, 16, 34), (20, 20, 42)),
]
highest = [min(tops) for tops, _, _ in layers]
castle_x, castle_size = 452, 1.45
castle_y = max(layers[2][0][castle_x - 60:castle_x + 60]) + 8
stars = {(random.randrange(WIDTH), int(random.random() ** 1.6 * 400)): random.random() for _ in range(420)}

out = bytearray()
for y in range(HEIGHT):
    base = ramp(sky, y / HEIGHT)
    for x in range(WIDTH):
        color = base
        if (x, y) in stars:
            color = mix(color, (255, 250, 235), stars[x, y] * max(0, 1 - y / 380))
        streak = sum(clouds[i](x / 260 * 2 ** i + y / 37) * clouds[3 - i](y / 17 * 2 ** i) * 0.55 ** i for i in range(3))
        color = mix(color, (255, 206, 176), max(0, streak - 0.62) * 0.9 * max(0, 1 - abs(y - 400) / 230))
        far = math.hypot(x - SUN[0], y - SUN[1])
        color = mix(color, (255, 226, 178), 0.62 * math.exp(-max(0, far - SUN[2]) / 120))
        color = mix(color, (255, 244, 220), min(max(SUN[2] - far + 0.5, 0), 1))
        for number, (tops, near, mist) in enumerate(layers):
            if number == 2:
                u, v = (x - castle_x) / castle_size, (castle_y - y) / castle_size
                if abs(u) < 62 and -40 < v < 130:
                    part = sum(is_castle(u + i / 4.5, v + j / 4.5) for i in (-1, 0, 1) for j in (-1, 0, 1)) / 9
                    lit = any(abs(u - a) < 1.3 and abs(v - b) < 2.4 for a, b in WINDOWS)
                    color = mix(color, (255, 212, 130) if lit else near, part)
            cover = min(max(y - tops[x] + 0.5, 0), 1)
            if cover:
                color = mix(color, mix(near, mist, min(max((y - highest[number]) / 300, 0), 1) ** 1.5), cover)
        grain = random.random() - 0.5
        out += bytes(min(max(int(c + grain + 0.5), 0), 255) for c in color)
sys.stdout.buffer.write(b"P6 %d %d 255\n" % (WIDTH, HEIGHT) + out)
