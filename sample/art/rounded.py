#!/usr/bin/env python3
"""Draws the white rounded square that widgets stretch and colour: ./rounded.py >../Assets/Resources/UI/rounded.png"""
import struct
import sys
import zlib

SIDE, RADIUS, FINE = 48, 14, 8


def cover(x, y):
    inside = 0
    for i in range(FINE):
        for j in range(FINE):
            u, v = x + (i + 0.5) / FINE, y + (j + 0.5) / FINE
            dx = max(RADIUS - u, u - (SIDE - RADIUS), 0)
            dy = max(RADIUS - v, v - (SIDE - RADIUS), 0)
            inside += dx * dx + dy * dy <= RADIUS * RADIUS
    return inside * 255 // (FINE * FINE)


def chunk(kind, data):
    return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))


rows = b"".join(b"\0" + b"".join(bytes((255, 255, 255, cover(x, y))) for x in range(SIDE)) for y in range(SIDE))
sys.stdout.buffer.write(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">IIBBBBB", SIDE, SIDE, 8, 6, 0, 0, 0)) +
                        chunk(b"IDAT", zlib.compress(rows, 9)) + chunk(b"IEND", b""))
