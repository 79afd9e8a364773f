"""The few SVG shapes and colour sums that all the pictures are drawn with."""

import math
import subprocess

NIGHT, PANEL, RAISED, PAPER = "#0F1322", "#1B2138", "#283050", "#F4F1EA"
GOLD, RED, GREEN, VIOLET, BLUE = "#F2B84B", "#FF7A7A", "#5CD6B0", "#B79CFF", "#6CC4FF"
INK = "#231C2B"


def mix(one, other, share):
    pairs = [(int(one[at:at + 2], 16), int(other[at:at + 2], 16)) for at in (1, 3, 5)]
    return "#" + "".join(f"{round(a + (b - a) * share):02X}" for a, b in pairs)


def darker(colour, share=0.25):
    return mix(colour, NIGHT, share)


def lighter(colour, share=0.25):
    return mix(colour, "#FFFFFF", share)


def pick(choices, number):
    return choices[number % len(choices)]


def element(name, content="", **attributes):
    listed = " ".join(f'{key.replace("_", "-")}="{value}"' for key, value in attributes.items())
    return f"<{name} {listed}>{content}</{name}>"


def group(*parts, **attributes):
    return element("g", "".join(parts), **attributes)


def placed(content, x, y, scale=1, turn=0, **attributes):
    return group(content, transform=f"translate({x:.2f} {y:.2f}) rotate({turn}) scale({scale})", **attributes)


def circle(x, y, radius, fill, **more):
    return element("circle", cx=x, cy=y, r=radius, fill=fill, **more)


def ring(x, y, radius, colour, width, **more):
    return circle(x, y, radius, "none", stroke=colour, stroke_width=width, **more)


def ellipse(x, y, across, down, fill, **more):
    return element("ellipse", cx=x, cy=y, rx=across, ry=down, fill=fill, **more)


def rect(x, y, width, height, fill, corner=0, **more):
    return element("rect", x=x, y=y, width=width, height=height, rx=corner, fill=fill, **more)


def shape(outline, fill, **more):
    return element("path", d=outline, fill=fill, **more)


def line(outline, colour, width, **more):
    return shape(outline, "none", stroke=colour, stroke_width=width, stroke_linecap="round", stroke_linejoin="round",
                 **more)


def mirrored(content):
    """The content together with its reflection in the vertical axis."""
    return content + group(content, transform="scale(-1 1)")


def around(content, count, start=0):
    return "".join(group(content, transform=f"rotate({start + 360 * step / count})") for step in range(count))


def star(radius, fill, points=5, inner=0.45, **more):
    corners = []
    for step in range(points * 2):
        reach, angle = radius * (inner if step % 2 else 1), math.pi * step / points
        corners.append(f"{reach * math.sin(angle):.1f} {-reach * math.cos(angle):.1f}")
    return shape("M" + "L".join(corners) + "Z", fill, **more)


def glow(x, y, radius, colour, strength):
    """A light that fades to nothing at its edge."""
    name = f"glow{colour[1:]}{round(strength * 1000)}"
    stops = "".join(element("stop", offset=offset, stop_color=colour, stop_opacity=strength * share)
                    for offset, share in ((0, 1), (0.45, 0.35), (1, 0)))
    return element("radialGradient", stops, id=name) + circle(x, y, radius, f"url(#{name})")


def clipped(name, outline, *parts):
    return element("clipPath", outline, id=name) + group(*parts, clip_path=f"url(#{name})")


# HarfBuzz 12 under Pango joins no name that begins with "s": it takes the font's glyph of that letter for a space. So
# these are written by their code points, and an icon that is missing here ends the build.
CODES = {
    "science": "\uea4b", "search": "\ue8b6", "security": "\ue32a", "shield": "\ue9e0", "smoking_rooms": "\ueb4b",
    "spa": "\ueb4c", "star": "\ue838", "style": "\ue41d", "swap_horiz": "\ue8d4",
}


def icon(name, size, colour):
    """A glyph of the icon font, centred on the origin."""
    return element("text", CODES[name] if name[0] == "s" else name, x=-size / 2, y=size / 2,
                   font_family="Material Icons", font_size=size, fill=colour)


def picture(width, height, *parts, centred=False):
    left, top = (-width / 2, -height / 2) if centred else (0, 0)
    return element("svg", "".join(parts), xmlns="http://www.w3.org/2000/svg", width=width, height=height,
                   viewBox=f"{left} {top} {width} {height}")


def png(drawing):
    return subprocess.run(["rsvg-convert"], input=drawing.encode(), stdout=subprocess.PIPE, check=True).stdout
