"""A program's values as lines for the graphs and for the algebra notebook."""

import math
import re
import sys
from numbers import Real


def graph_lines(objects):
    """One line for each text or expression, and one for each pair of lists, which are the x and the y of points."""
    lines, rest = [], list(objects)
    while rest:
        first = rest.pop(0)
        if isinstance(first, str):
            lines.append(first)
        elif (expressions := _expressions()) and expressions.is_drawn(first):
            lines.append(expressions.curve(first))
        elif isinstance(first, Real):
            lines.append(f'y = {first}')
        elif hasattr(first, '__iter__') and rest and hasattr(rest[0], '__iter__') and not isinstance(rest[0], str):
            lines.append(_points(list(first), list(rest.pop(0))))
        else:
            raise TypeError('plot admite expresiones de SymPy, textos o dos listas de números seguidas: los x y los y.')
    return lines


def line_text(value):
    expressions = _expressions()
    return expressions.text_of(value) if expressions and not isinstance(value, str) else str(value)


def _expressions():
    """Nobody has any without SymPy, which may be missing: an exam can lock it."""
    if 'sympy' not in sys.modules:
        return None
    import tv_sent_expressions

    return tv_sent_expressions


def with_ln(text):
    """An answer of the algebra engine as it can be typed again: there `log` would be the decimal logarithm."""
    return re.sub(r'\blog\(', 'ln(', text)


def _points(xs, ys):
    if len(xs) != len(ys) or not xs:
        raise ValueError(f'Las dos listas deben tener los mismos elementos, y alguno: tienen {len(xs)} y {len(ys)}.')
    points = [(float(x), float(y)) for x, y in zip(xs, ys)]
    finite = [f'({x!r}, {y!r})' for x, y in points if math.isfinite(x) and math.isfinite(y)]
    if not finite:
        raise ValueError('Ninguno de los puntos tiene coordenadas finitas.')
    return f'datos({", ".join(finite)})'
