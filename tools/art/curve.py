"""Shorthands inside path data, for smooth outlines and scalloped wool. All else in a path stays as written.

  ~C{x,y x,y ...}       closed smooth outline through the points
  ~M{x,y x,y ...}       smooth line through the points, starting with a move
  ~O{x,y x,y ...}       the same, going on from where the pen already is
  ~S{count height lean vary point gravity | x,y ...}
                        wool locks along the smooth line, to the left of travel; vary makes them uneven
  ~P{count length width vary inset lean gravity skip-first skip-last | x,y ...}
                        a drop-shaped cut in each of the same locks
  ~R{petals inner outer width turn | x,y ...}    rosettes of drop petals around the points
  ~D{dots radius size turn | x,y ...}            rings of dots around the points

Numbers left out are 0.
"""
import math
import re


def number(value):
    text = f"{value:.1f}"
    return text[:-2] if text.endswith(".0") else text


def points(text):
    return [tuple(map(float, pair.split(","))) for pair in text.split()]


def numbers(text, count):
    values = [float(value) for value in text.split()]
    return (values + [0] * count)[:count]


def tangent(before, here, after):
    """Direction of the line at a point; the nearer neighbour weighs more, which keeps uneven spacing smooth."""
    back, forth = math.dist(before, here), math.dist(here, after)
    if not back or not forth:
        length = back or forth or 1
        return (after[0] - before[0]) / length, (after[1] - before[1]) / length
    return tuple((here[k] - before[k]) / back * forth / (back + forth)
                 + (after[k] - here[k]) / forth * back / (back + forth) for k in (0, 1))


def segments(line, closed=False):
    """Cubic Bezier segments (start, handle, handle, end) through the points."""
    count, result = len(line), []
    for i in range(count if closed else count - 1):
        if closed:
            before, start, end, after = line[i - 1], line[i], line[(i + 1) % count], line[(i + 2) % count]
        else:
            before, start, end, after = line[max(i - 1, 0)], line[i], line[i + 1], line[min(i + 2, count - 1)]
        reach = (math.dist(start, end) or 1) / 3
        out, into = tangent(before, start, end), tangent(start, end, after)
        result.append((start, (start[0] + out[0] * reach, start[1] + out[1] * reach),
                       (end[0] - into[0] * reach, end[1] - into[1] * reach), end))
    return result


def smooth(line, closed=False):
    return "".join("C" + " ".join(number(value) for point in segment[1:] for value in point)
                   for segment in segments(line, closed))


def move(point):
    return f"M{number(point[0])} {number(point[1])}"


def along(line, steps=60):
    """A function that gives the point at a share (0 to 1) of the length of the smooth line."""
    trace = []
    for a, b, c, d in segments(line):
        for i in range(steps):
            t = i / steps
            u = 1 - t
            trace.append(tuple(u**3 * a[k] + 3 * u * u * t * b[k] + 3 * u * t * t * c[k] + t**3 * d[k] for k in (0, 1)))
    trace.append(line[-1])
    length = [0]
    for i in range(1, len(trace)):
        length.append(length[-1] + math.dist(trace[i - 1], trace[i]))

    def at(share):
        goal, low, high = share * length[-1], 0, len(length) - 1
        while high - low > 1:
            middle = (low + high) // 2
            if length[middle] <= goal:
                low = middle
            else:
                high = middle
        rest = (goal - length[low]) / ((length[high] - length[low]) or 1)
        return tuple(trace[low][k] + (trace[high][k] - trace[low][k]) * rest for k in (0, 1))
    return at


def locks(count, vary, line):
    """Cuts the line into pieces of uneven width: (start, end, length, direction, relative size)."""
    at = along(line)
    sizes = [1 + vary * math.sin(i * 2.4 + 1.1) for i in range(int(count))]
    share = 0
    for size in sizes:
        start, share = at(share), share + size / sum(sizes)
        end = at(min(share, 1))
        length = math.dist(start, end) or 1
        yield start, end, length, ((end[0] - start[0]) / length, (end[1] - start[1]) / length), size


def hanging(direction, gravity):
    """Where a lock points: off the line, or down by as much as gravity says."""
    x, y = direction[1] * (1 - gravity), -direction[0] * (1 - gravity) + gravity
    length = math.hypot(x, y)
    return x / length, y / length


def wool(head, line):
    count, height, lean, vary, point, gravity = numbers(head, 6)
    path = ""
    for start, end, length, (tx, ty), size in locks(count, vary, line):
        nx, ny = hanging((tx, ty), gravity)
        tall, round_ = height * size, length * .30

        def p(origin, along_, out):
            return f"{number(origin[0] + tx * along_ + nx * out)} {number(origin[1] + ty * along_ + ny * out)}"
        middle = ((start[0] + end[0]) / 2, (start[1] + end[1]) / 2)
        width, shoulder = round_ * (1 - point * .6), tall * (1 - point * .22)
        path += f"C{p(start, -length * .06 + lean * .2, tall * .6)} {p(middle, lean - width, shoulder)} {p(middle, lean, tall)}"
        path += f"C{p(middle, lean + width, shoulder)} {p(end, length * .06 + lean * .2, tall * .6)} {p(end, 0, 0)}"
    return path


def drops(head, line):
    count, long, wide, vary, inset, lean, gravity, first, last = numbers(head, 9)
    path, belly = "", wide * .66
    for i, (start, end, _, direction, _) in enumerate(locks(count, vary, line), 1):
        if i <= first or i > count - last:
            continue
        nx, ny = hanging(direction, gravity)
        middle, top = ((start[0] + end[0]) / 2, (start[1] + end[1]) / 2), inset - long

        def p(across, out):
            return f"{number(middle[0] - ny * across + nx * out)} {number(middle[1] + nx * across + ny * out)}"
        path += (f"M{p(0, top)}C{p(belly * .3 + lean * .4, top + long * .35)} {p(belly * 1.5 + lean, inset)} {p(lean, inset)}"
                 f"C{p(-belly * 1.5 + lean, inset)} {p(-belly * .3 + lean * .4, top + long * .35)} {p(0, top)}Z")
    return path


def around(count, turn):
    for i in range(int(count)):
        angle = 2 * math.pi * (i + turn) / count - math.pi / 2
        yield math.cos(angle), math.sin(angle)


def rosettes(head, centres):
    petals, inner, outer, width, turn = numbers(head, 5)
    path, waist = "", inner + (outer - inner) * .4
    for x, y in centres:
        for c, s in around(petals, turn):
            def p(out, across):
                return f"{number(x + out * c - across * s)} {number(y + out * s + across * c)}"
            path += (f"M{p(inner, 0)}C{p(waist, width * .5)} {p(outer, width)} {p(outer, 0)}"
                     f"C{p(outer, -width)} {p(waist, -width * .5)} {p(inner, 0)}Z")
    return path


def rings(head, centres):
    dots, radius, size, turn = numbers(head, 4)
    r, d = number(size), number(2 * size)
    return "".join(f"M{number(x + radius * c - size)} {number(y + radius * s)}a{r} {r} 0 1 0 {d} 0a{r} {r} 0 1 0 -{d} 0Z"
                   for x, y in centres for c, s in around(dots, turn))


SHORTHANDS = {
    "C": lambda head, line: move(line[0]) + smooth(line, closed=True) + "Z",
    "M": lambda head, line: move(line[0]) + smooth(line),
    "O": lambda head, line: smooth(line),
    "S": wool,
    "P": drops,
    "R": rosettes,
    "D": rings,
}


def expand(text):
    """Writes every shorthand out. Raises ValueError for one that cannot be read."""
    def replace(match):
        head, _, line = match[2].rpartition("|")
        try:
            return SHORTHANDS[match[1]](head, points(line))
        except (KeyError, ValueError, IndexError):
            raise ValueError(f"cannot read the shorthand {match[0]}") from None
    return re.sub(r"~([A-Z])\{([^}]*)\}", replace, text)
