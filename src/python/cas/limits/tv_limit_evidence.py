"""What the values of a function close to the goal say about its limit, and the limits that no school method finds."""

import mpmath
from sympy import AccumBounds, Rational, S, cos, cot, csc, lambdify, limit, nan, sec, sin, tan, zoo

from tv_board import equal
from tv_core import decimal, step, value_at
from tv_core import to_latex as L
from tv_limit_values import number_near
from tv_patience import within

WAVES = (sin, cos, tan, sec, csc, cot)
PATIENCE = 4  # seconds


def agrees(f, way, value):
    """Whether values of f close to the goal speak for this limit."""
    if value is None:
        return False
    if f.free_symbols - {way.x} or way.a.free_symbols or value is nan:
        return True
    for side in way.sides:
        near, far = (_values_around(f, way, side, digits) for digits in (4, 8))
        if not near or not far:
            continue
        if value.is_infinite:
            if any((number > 0) != (value > 0) for number in far) or min(map(abs, far)) < min(map(abs, near)) * 1.01:
                return False
            continue
        target = value.evalf(20)
        before, after = (max(abs(number - target) for number in numbers) for numbers in (near, far))
        if after > 1e-3 * (1 + abs(target)) and after > 0.8 * before:
            return False
    return True


def _values_around(f, way, side, digits):
    """Values of f about equally close to the goal: several when it swings, for one alone could be anything."""
    first = number_near(f, way, side, digits)
    if first is None or not f.has(*WAVES) or not way.a.is_infinite:
        return [] if first is None else [first]
    point = way.near(side, digits)
    others = [value_at(f, {way.x: float(point) * scale}) for scale in (1.0137, 1.0291, 1.0377, 1.0513)]
    return [first, *(S(other) for other in others if other is not None and not isinstance(other, complex))]


def by_sympy(f, way):
    """Where no school method leads: SymPy's limit, told by a table of values."""
    if _has_poles_for_ever(f, way):
        return nan, [
            step(
                'No existe',
                rf'{way.lim_of(f)}\ \text{{no existe}}',
                'La función tiene asíntotas verticales tan lejos como se quiera: no se acerca a ningún valor.',
            )
        ]
    if _scattered(f, way):
        return nan, [
            step(
                'No existe',
                rf'{way.lim_of(f)}\ \text{{no existe}}',
                'Comprobado con números: por cerca que se mire, la función sube y baja sin acercarse a ningún valor.',
            )
        ]
    values = []
    for side in way.sides:
        try:
            values.append(within(PATIENCE, lambda side=side: limit(f, way.x, way.a, side)))
        except (NotImplementedError, ValueError, TypeError, AttributeError, RecursionError, ArithmeticError):
            return None, []
    if None in values:
        return None, []
    value = values[0]
    if value.has(AccumBounds):
        return None, []  # a range that SymPy gives is often too wide to prove anything
    if any(other != value for other in values) or value.has(zoo):
        return nan, [step('No existe', rf'{way.lim_of(f)}\ \text{{no existe}}')]
    if value.has(limit, nan) or value.func.__name__ == 'Limit':
        return None, []
    steps = []
    table = _table(f, way)
    if table:
        steps.append(
            step(
                'Tabla de valores',
                table,
                'Aquí no basta con factorizar, racionalizar ni derivar: se observa hacia dónde van los valores.',
            )
        )
    steps.append(
        step(
            'Límite', equal(way.lim_of(f), L(value)), 'Lo confirma el orden de crecimiento de cada parte de la función.'
        )
    )
    return value, steps


def _has_poles_for_ever(f, way):
    """Whether f blows up again and again, as tan x or 1/sen x do: at the quarter turns of some angle that never ends."""
    if not way.a.is_infinite or f.free_symbols - {way.x}:
        return False
    start = 30 if way.a is S.Infinity else -30
    for part in f.atoms(*WAVES):
        inside = lambdify(way.x, part.args[0], 'mpmath')
        for quarter in range(4):
            angle = (mpmath.floor(inside(start) / mpmath.pi) + quarter / 2) * mpmath.pi
            try:
                pole = float(mpmath.findroot(lambda x, inside=inside, angle=angle: inside(x) - angle, start))
            except (ValueError, ZeroDivisionError, OverflowError, TypeError):
                break
            steep = abs(inside(pole + 1e-4) - inside(pole)) * 1e4 or 1
            beside = [value_at(f, {way.x: pole + gap / float(steep)}) for gap in (1e-2, 1e-5)]
            if None not in beside and abs(pole) > 10 and abs(beside[1]) > 300 * abs(beside[0]):
                return True
    return False


def _scattered(f, way):
    """Whether f keeps swinging however close one looks."""
    if f.free_symbols - {way.x} or not f.has(*WAVES):
        return False
    spreads, lowest, even = [], [], []
    for digits in (3, 5, 7):
        near = way.near(way.sides[-1], digits)
        scale = near if way.a.is_infinite else near - way.a
        points = [near + scale * Rational(831 * i + 71 * i * i, 10000) for i in range(16)]
        values = [value_at(f, {way.x: float(point)}) for point in points]
        if any(value is None or isinstance(value, complex) for value in values):
            return False
        gaps = [b - a for a, b in zip(values, values[1:])]
        turns = sum(a * b < 0 for a, b in zip(gaps, gaps[1:]))
        spreads.append(max(values) - min(values))
        lowest.append(min(map(abs, values)) if min(values) * max(values) > 0 else 0)
        even.append(lowest[-1] > 0.15 * max(map(abs, values)))
        if turns < 4 or spreads[-1] < 0.05 * max(1e-3, max(map(abs, values))):
            return False
    dies_out = spreads[0] * 0.95 > spreads[1] > spreads[2] / 0.95
    grows = all(even) and lowest[0] * 5 < lowest[1] < lowest[2] / 5
    return not dies_out and not grows  # neither 1/x nor x/(2 + cos x) is without a limit


def _table(f, way):
    if f.free_symbols - {way.x}:
        return ''
    side = way.sides[-1]
    values = [number_near(f, way, side, digits) for digits in (1, 2, 3)]
    if None in values:
        return ''
    columns = 'c|' + 'c' * len(values)
    head = ' & '.join(decimal(way.near(side, digits).evalf(15), 5) for digits in (1, 2, 3))
    body = ' & '.join(decimal(value.evalf(15), 5) if value else '0' for value in values)
    return rf'\begin{{array}}{{{columns}}}{L(way.x)} & {head}\\ \hline f({L(way.x)}) & {body}\end{{array}}'
