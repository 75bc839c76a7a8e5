"""What the angle unit of a request applies to, and which answers have to name it."""

import re

from tv_names import OF_ANGLE, TO_ANGLE

_NAMES = '|'.join(sorted({*OF_ANGLE, *TO_ANGLE, 'cis'}, key=len, reverse=True))
_ANGLE = re.compile(rf'[°∠]|(?<![A-Za-z])(?:{_NAMES})\(')


def has_angles(value):
    """Whether a text, or one inside a list or a record, takes or gives an angle."""
    if isinstance(value, dict):
        return any(has_angles(item) for item in value.values())
    if isinstance(value, (list, tuple)):
        return any(has_angles(item) for item in value)
    return isinstance(value, str) and bool(_ANGLE.search(value))


def speaks_of_angles(request, definitions):
    """Whether angles were typed, in the request or in a definition that it uses: nothing else is to be converted.

    y″ + 4y = 0 has cos 2x in every unit.
    """
    texts = [value for key, value in request.items() if key not in ('op', 'kind', 'sub', 'angle', 'mode', 'defs')]
    known = dict(definitions)
    while texts:
        if has_angles(texts):
            return True
        written = repr(texts)
        used = [name for name in known if re.search(rf'(?<![A-Za-z]){re.escape(name)}(?!\w)', written)]
        texts = [known.pop(name)[1] for name in used]
    return False
