"""Limits along the whole numbers, where (−1)ⁿ, cos(nπ/2) and sen(π√(n² + 1)) take turns."""

from math import lcm

from sympy import Pow, S, nan, pi

from tv_board import rows
from tv_core import step
from tv_core import to_latex as L
from tv_limit_evidence import checked_limit, in_turns, is_same_limit, two_limits
from tv_limit_values import endless_waves

MOST_CLASSES = 12


def takes_turns(f, x):
    """Whether f has a power such as (−2)ˣ, which is real at whole numbers only."""
    return any(part.base.is_negative and part.exp.has(x) for part in f.atoms(Pow))


def whole_limit(f, way, shown=None):
    """The limit for whole values of the variable (nan when there is none) and its steps; None when neither is proved."""
    turning = {part: found for part in (*f.atoms(Pow), *endless_waves(f, way)) if (found := _turns(part, way))}
    classes = lcm(*(period for period, _ in turning.values()))
    if classes > MOST_CLASSES:
        return None, []
    if classes == 1:
        return _within_a_class(f, way, shown)
    found = {}
    for start in range(classes):
        value = _within_a_class(f.xreplace({part: at(start) for part, (_, at) in turning.items()}), way)[0]
        if value is not None:
            found[start] = value
    first, other = _apart(found)
    if other is None:
        return (first, [_told(f, way, classes, {start: first for start in found})]) if len(found) == classes else (None, [])
    why = 'El límite tendría que ser el mismo para todos los términos.'
    apart = _told(f, way, classes, {start: found[start] for start in (first, other)})
    return nan, [apart, step('No existe', rf'{way.lim_of(f)}\ \text{{no existe}}', why)]


def _apart(found):
    """Two classes whose limits differ; else the common limit and None."""
    start, first = next(iter(found.items()), (None, None))
    if first is nan:
        return start, start
    other = next((at for at, value in found.items() if value is nan or not is_same_limit(first, value)), None)
    return (first, None) if other is None else (start, other)


def _told(f, way, classes, limits):
    x = L(way.x)

    def terms(start):
        return f'{x} = {classes}k' + (f'+{start}' if start else '')

    lines = (rf'{terms(start)}:\quad {L(f)} \to {L(value)}' for start, value in limits.items() if value is not nan)
    title = 'Términos pares e impares' if classes == 2 else 'Repartir los términos'
    return step(title, rows(*lines), f'Lo que cambia de signo toma siempre los mismos valores cada {classes} términos.')


def _turns(part, way):
    """After how many whole numbers a part is back where it was, and what it is in each class; None for all others."""
    x = way.x
    if part.is_Pow:
        line = part.exp.as_poly(x) if part.base.is_negative and part.exp.has(x) else None
        if line is None or not all(number.is_Rational for number in line.all_coeffs()):
            return None
        size = (-part.base) ** part.exp
        return 2 * lcm(*(number.q for number in line.all_coeffs())), lambda at: S.NegativeOne ** line.eval(at) * size
    share, rest = in_turns(part.args[0], pi * x, way)
    if not share:
        return None
    return 2 * share.q, lambda at: part.func(share * pi * at + rest)


def _within_a_class(f, way, shown=None):
    value, steps = checked_limit(f, way, shown)
    if value is not nan:
        return value, steps
    # Whole numbers come as near as one likes to any angle of sen n; of other waves nothing is known.
    lines = [wave.args[0].as_poly(way.x) for wave in endless_waves(f, way)]
    is_dense = lines and all(line and line.degree() == 1 and line.LC().is_Rational for line in lines)
    return (nan, steps) if is_dense and two_limits(f, way, (1, 4, 2)) else (None, [])
