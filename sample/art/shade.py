#!/usr/bin/env python3
"""Draws a white area that fades out upwards, for widgets: ./shade.py >../Assets/Resources/UI/shade.png"""
import struct
import sys
import zlib

WIDTH, HEIGHT = 4, 128


def chunk(kind, data):
    return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))


def alpha(y):
    t = y / (HEIGHT - 1)
    return round(255 * t * t * (3 - 2 * t))


rows = b"".join(b"\0" + bytes((255, 255, 255, alpha(y))) * WIDTH for y in range(HEIGHT))
sys.stdout.buffer.write(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">IIBBBBB", WIDTH, HEIGHT, 8, 6, 0, 0, 0)) +
                        chunk(b"IDAT", zlib.compress(rows, 9)) + chunk(b"IEND", b""))
