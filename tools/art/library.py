"""The part library (assets/art/parts/) and the reading of sheets: which elements there are, what they refer to, where they stand."""
import functools
import pathlib
import re
from xml.parsers import expat

import curve

PARTS = pathlib.Path(__file__).resolve().parents[2] / "assets/art/parts"
PALETTE = {
    "Milk": "#FFF9EE", "Cream": "#FAE4C3", "Sand": "#EFCC9E", "Butter": "#F8D077", "Honey": "#F2AE3D", "Amber": "#DD7F2B",
    "Rose": "#F5B3A6", "Coral": "#EC7760", "Brick": "#C94B3B", "Wine": "#8A2E3C", "Lilac": "#C5B0DA", "Plum": "#7A4A78",
    "Mist": "#DCECEA", "Sky": "#A3CDE3", "Denim": "#4C7BA6", "Sage": "#B9D19C", "Meadow": "#93B552", "Moss": "#5D8546",
    "Caramel": "#C48A58", "Chestnut": "#8F573B", "Cocoa": "#5B3129", "Ink": "#35202C", "Teal": "#17898B", "Deep": "#0E5660",
}


TAG = re.compile(rb"""<(?:[^>"']|"[^"]*"|'[^']*')*>""")


class ArtError(Exception):
    """A fault in a drawing, worded as file:line: message."""

    def __init__(self, path, line, message):
        super().__init__(f"{path}:{line}: {message}")


class Element:
    """One element of an SVG text, with everything in it."""

    def __init__(self, path, line, tag, attributes, text):
        self.path, self.line, self.tag, self.attributes, self.text = path, line, tag, attributes, text
        self.id = attributes.get("id", "")

    @functools.cached_property
    def ids(self):
        return re.findall(r'\sid="([^"]+)"', self.text)

    @functools.cached_property
    def references(self):
        """Ids this element needs from elsewhere."""
        found = re.findall(r'href="#([^"]+)"|url\(#([^)]+)\)', self.text)
        return [name for name in dict.fromkeys(a or b for a, b in found) if name not in self.ids]

    def fail(self, message):
        raise ArtError(self.path, self.line, message)


def elements(text, path="", depth=1, first_line=1):
    """The elements that lie `depth` levels deep in an SVG text, in their order."""
    source, parser, stack, found = text.encode(), expat.ParserCreate("UTF-8"), [], []

    def start(tag, attributes):
        stack.append((parser.CurrentByteIndex, parser.CurrentLineNumber, tag, attributes))

    def end(_):
        begin, line, tag, attributes = stack.pop()
        if len(stack) != depth:
            return
        close = TAG.match(source, begin).end()
        if source[close - 2:close] != b"/>":
            close = source.index(b">", parser.CurrentByteIndex) + 1
        found.append(Element(path, line + first_line - 1, tag, attributes, source[begin:close].decode()))
    parser.StartElementHandler, parser.EndElementHandler = start, end
    try:
        parser.Parse(source, True)
    except expat.ExpatError as error:
        raise ArtError(path, error.lineno + first_line - 1, expat.errors.messages[error.code]) from None
    return found


def written_out(element):
    """The element with its shorthands and @parts@ written out."""
    def part(match):
        name = match[1]
        if (PARTS / f"{name}.svg").exists():
            return (PARTS / f"{name}.svg").read_text().strip()
        if name in library():
            return library()[name].text
        return element.fail(f"there is no part {name}")
    text = re.sub(r"@([a-z][\w.\-]*)@", part, element.text)
    try:
        text = curve.expand(text)
    except ValueError as error:
        element.fail(error)
    return Element(element.path, element.line, element.tag, element.attributes, text)


def index(items):
    """id -> the element that has it, or has it inside."""
    names = {}
    for element in items:
        for name in element.ids:
            names.setdefault(name, element)
    return names


@functools.cache
def library():
    names = {}
    for path in sorted(PARTS.glob("*.svg")):
        parts = elements(f"<svg>{path.read_text()}</svg>", path)
        for name, element in index(written_out(part) for part in parts).items():
            if name in names:
                element.fail(f"{name} is also the name of a part in {names[name].path.name}")
            names[name] = element
    return names


def needs(element, own=None):
    """All elements that `element` refers to, directly or through others: from `own` (id -> element), else from the library."""
    own, result, open_ = own or {}, {}, [element]
    while open_:
        user = open_.pop()
        for name in user.references:
            found = own.get(name) or library().get(name)
            if not found:
                element.fail(f"nothing is called #{name}, which {user.id or user.tag} refers to")
            if found is not element and id(found) not in result:
                result[id(found)] = found
                open_.append(found)
    return list(result.values())
