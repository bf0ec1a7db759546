"""Renders SVG text to bitmaps through librsvg and cairo, without starting a program for each picture."""
import ctypes
from ctypes import POINTER, Structure, byref, c_char_p, c_double, c_int, c_size_t, c_uint, c_void_p

rsvg = ctypes.CDLL("librsvg-2.so.2")
cairo = ctypes.CDLL("libcairo.so.2")
glib = ctypes.CDLL("libgobject-2.0.so.0")
ARGB32 = 0
FIELD = 4096   # a drawing may reach this far from its 0,0, in drawn units


class Rectangle(Structure):
    _fields_ = [(name, c_double) for name in ("x", "y", "width", "height")]


class Error(Structure):
    _fields_ = [("domain", c_uint), ("code", c_int), ("message", c_char_p)]


def declare(library, name, result, *arguments):
    function = getattr(library, name)
    function.restype, function.argtypes = result, arguments
    return function


read_svg = declare(rsvg, "rsvg_handle_new_from_data", c_void_p, c_char_p, c_size_t, POINTER(POINTER(Error)))
draw = declare(rsvg, "rsvg_handle_render_document", c_int, c_void_p, c_void_p, POINTER(Rectangle), POINTER(POINTER(Error)))
release = declare(glib, "g_object_unref", None, c_void_p)
new_surface = declare(cairo, "cairo_image_surface_create", c_void_p, c_int, c_int, c_int)
sub_surface = declare(cairo, "cairo_surface_create_for_rectangle", c_void_p, c_void_p, c_double, c_double, c_double, c_double)
new_context = declare(cairo, "cairo_create", c_void_p, c_void_p)
set_source = declare(cairo, "cairo_set_source_surface", None, c_void_p, c_void_p, c_double, c_double)
paint = declare(cairo, "cairo_paint", None, c_void_p)
end_context = declare(cairo, "cairo_destroy", None, c_void_p)
end_surface = declare(cairo, "cairo_surface_destroy", None, c_void_p)
flush = declare(cairo, "cairo_surface_flush", None, c_void_p)
pixels = declare(cairo, "cairo_image_surface_get_data", c_void_p, c_void_p)
stride = declare(cairo, "cairo_image_surface_get_stride", c_int, c_void_p)
width_of = declare(cairo, "cairo_image_surface_get_width", c_int, c_void_p)
height_of = declare(cairo, "cairo_image_surface_get_height", c_int, c_void_p)
write_png = declare(cairo, "cairo_surface_write_to_png", c_int, c_void_p, c_char_p)
read_png = declare(cairo, "cairo_image_surface_create_from_png", c_void_p, c_char_p)


class Bitmap:
    """A picture whose drawing's 0,0 lies at `pivot`, in pixels from its top left."""

    def __init__(self, width, height, pivot=(0, 0), surface=None):
        self.width, self.height, self.pivot = width, height, pivot
        self.surface = surface or new_surface(ARGB32, width, height)

    def __del__(self):
        end_surface(self.surface)

    @staticmethod
    def open(path):
        surface = read_png(str(path).encode())
        return Bitmap(width_of(surface), height_of(surface), surface=surface)

    def ink(self):
        """The smallest box (left, top, right, bottom) round all that is not see-through, or None."""
        flush(self.surface)
        row = stride(self.surface)
        alpha = ctypes.string_at(pixels(self.surface), row * self.height)[3::4]
        row //= 4
        lines = [alpha[y * row:y * row + self.width] for y in range(self.height)]
        filled = [y for y, line in enumerate(lines) if line.strip(b"\0")]
        if not filled:
            return None
        left = min(self.width - len(lines[y].lstrip(b"\0")) for y in filled)
        right = max(len(lines[y].rstrip(b"\0")) for y in filled)
        return left, filled[0], right, filled[-1] + 1

    def crop(self, left, top, right, bottom):
        """The box as a bitmap of its own; it may reach over the edges."""
        result = Bitmap(right - left, bottom - top, (self.pivot[0] - left, self.pivot[1] - top))
        result.place(self, -left, -top)
        return result

    def place(self, other, x, y):
        context = new_context(self.surface)
        set_source(context, other.surface, x, y)
        paint(context)
        end_context(context)

    def save(self, path):
        if write_png(self.surface, str(path).encode()):
            raise OSError(f"cannot write {path}")


def load(svg):
    error = POINTER(Error)()
    handle = read_svg(svg, len(svg), byref(error))
    if not handle:
        raise ValueError(error.contents.message.decode())
    return handle


def render(body, box, scale=1, attributes=""):
    """Draws the elements in `body` over the box (left, top, right, bottom in drawn units) at `scale` pixels a unit."""
    left, top = int(box[0] * scale // 1), int(box[1] * scale // 1)
    width, height = max(int(-(-box[2] * scale // 1)) - left, 1), max(int(-(-box[3] * scale // 1)) - top, 1)
    svg = (f'<svg xmlns="http://www.w3.org/2000/svg" {attributes} width="{width}" height="{height}" '
           f'viewBox="{left / scale} {top / scale} {width / scale} {height / scale}">{body}</svg>')
    handle, error, result = load(svg.encode()), POINTER(Error)(), Bitmap(width, height, (-left, -top))
    context = new_context(result.surface)
    done = draw(handle, context, byref(Rectangle(0, 0, width, height)), byref(error))
    end_context(context)
    release(handle)
    if not done:
        raise ValueError(error.contents.message.decode())
    return result


def reach(body, attributes=""):
    """A box, in drawn units, that holds the whole drawing and not much more; None if there is nothing to see."""
    coarse = 1 / 16
    look = render(body, (-FIELD, -FIELD, FIELD, FIELD), coarse, attributes)
    ink = look.ink()
    return ink and tuple((ink[i] - look.pivot[i % 2] + (-1, -1, 1, 1)[i]) / coarse for i in range(4))
