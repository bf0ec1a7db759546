"""How a table stands in its file: one row a line, so that a change shows as one line."""
import json


def dictionary(pairs):
    return {"list": [{"Key": key, "Value": value} for key, value in pairs]}


def numbered(rows):
    """Rows by level or id, in rising order."""
    return dictionary(sorted(dict(rows).items()))


def text(value, indent=0):
    if isinstance(value, dict):
        return "{" + ", ".join(f"{json.dumps(key)}: {text(v, indent)}" for key, v in value.items()) + "}"
    if isinstance(value, list) and value and isinstance(value[0], dict):
        pad = "\n" + " " * indent
        return "[" + pad + " " + ("," + pad + " ").join(text(row, indent + 1) for row in value) + pad + "]"
    if isinstance(value, float):
        value = round(value, 4)
        value = int(value) if value == int(value) else value
    return json.dumps(value, ensure_ascii=False)


def nice(amount):
    """A price a player can read: two figures that count."""
    amount = int(amount)
    if amount < 100:
        return amount
    step = 10 ** (len(str(amount)) - 2)
    return amount // step * step
