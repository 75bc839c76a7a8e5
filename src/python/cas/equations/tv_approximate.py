"""Solutions as decimals, for equations that no formula of school solves."""

import math

import sympy as sp
from sympy import Float

from tv_board import equal, rows
from tv_core import decimal, to_latex as L, value_at
from tv_solutions import Way, statement

MOST_SHOWN = 10
WHY_NOT = 'No se puede despejar con las operaciones conocidas. Se busca un valor aproximado.'


def approximate_way(f, unknown, zeros, why=WHY_NOT):
    """Tells how the given zeros of f were enclosed and refined."""
    x = unknown.symbol
    zeros = sorted(float(zero) for zero in zeros)
    way = Way(roots=[_exact(f, x, zero) for zero in zeros])
    f = -f if L(f).startswith('-') else f
    way.add('Sin fórmula exacta', f'f({L(x)}) = {L(f)} = 0', why)
    if not zeros:
        return way
    if not any(root.has(Float) for root in way.roots):
        return way.add(
            'Probar números sencillos', statement(way, unknown), 'Al sustituirlos, la igualdad se cumple exactamente.'
        )
    enclosed = [_enclosure(f, x, zero) for zero in zeros[:3]]
    if all(enclosed):
        lines = [line for pair in enclosed for line in pair]
        why = 'f es continua y cambia de signo: entre los dos valores hay una solución.'
        way.add(
            'Encerrar la solución' if len(zeros) == 1 else 'Encerrar las soluciones', rows(*dict.fromkeys(lines)), why
        )
    slope = sp.diff(f, x)
    if slope.has(sp.Derivative, sp.Subs, sp.sign):
        way.add('Solución aproximada', statement(way, unknown), 'Se parte el intervalo por la mitad una y otra vez.')
        return way
    nth = sp.Symbol(f'{x}_n', real=True)
    way.add(
        'Método de Newton',
        equal(f'{x}_{{n+1}}', f'{L(nth)} - ' + L(f.subs(x, nth) / slope.subs(x, nth))),
        'Se sigue la tangente hasta el eje x, y se repite desde allí.',
    )
    way.add('Solución aproximada' if len(zeros) == 1 else 'Soluciones aproximadas', statement(way, unknown))
    return way


def real_zeros(f, x, lo=-1000.0, hi=1000.0):
    """The zeros of f that a fine look at its signs finds, in order; finest around 0. None when f is 0 on a whole stretch."""

    def at(point):
        value = value_at(f, {x: point})
        return value if isinstance(value, (int, float)) else None

    points = _grid(lo, hi)
    values = [at(point) for point in points]
    if any(values[i : i + 4] == [0, 0, 0, 0] for i in range(len(values))):
        return None
    zeros = []
    for i in range(len(points) - 1):
        a, b, fa, fb = points[i], points[i + 1], values[i], values[i + 1]
        if fa == 0:
            zeros.append(a)
        elif fa is not None and fb is not None and fa * fb < 0:
            zeros.append(_bisect(at, a, b, fa))
        elif (
            i > 0
            and None not in (values[i - 1], fa, fb)
            and fa * fb > 0
            and _dips(abs(values[i - 1]), abs(fa), abs(fb))
        ):
            zeros.append(_touching(at, points[i - 1], b, 1 if fa > 0 else -1, max(abs(values[i - 1]), abs(fb))))
    found = [_snapped(at, zero) for zero in zeros if zero is not None]
    return sorted({round(zero, 12): zero for zero in found}.values())


def _snapped(at, zero):
    """1 and not 0.9999999999: the nearest short decimal, when f is no larger there."""
    near = round(zero, 9)
    value = at(near)
    return near if value is not None and abs(value) <= abs(at(zero)) else zero


def _exact(f, x, zero):
    """The whole number or simple fraction that a zero seems to be, when f is exactly 0 there; else its decimals."""
    near = sp.Rational(round(zero * 12), 12)
    # Where f is flat, as x − sin x at 0, its zero is only found roughly.
    is_flat = abs(value_at(sp.diff(f, x), {x: float(near)}) or 0) < 1e-9
    if abs(float(near) - zero) < (1e-3 if is_flat else 1e-9):
        value = f.subs(x, near)
        if value == 0 or (value.is_number and value.is_comparable and sp.simplify(value) == 0):
            return near
    return Float(zero, 15)


def _grid(lo, hi):
    if lo < -50 and hi > 50:
        return [math.sinh(t / 60) * 0.5 + 1e-4 * math.sqrt(2) for t in range(-498, 499)]
    step = (hi - lo) / 400
    return [lo + i * step for i in range(401)]


def _dips(before, here, after):
    """Whether |f| comes down to the axis here, as at a double root."""
    return here <= min(before, after) and 4 * here < max(before, after)


def _bisect(at, a, b, fa):
    """The zero between a and b, or None at a jump."""
    size = max(abs(fa), abs(at(b) or 0))
    for _ in range(80):
        middle = (a + b) / 2
        value = at(middle)
        if value is None:
            return None
        if value == 0 or middle in (a, b):
            break
        if (value > 0) == (fa > 0):
            a, fa = middle, value
        else:
            b = middle
    value = at(middle)
    return middle if value is not None and abs(value) <= 1e-9 * max(1, size) else None


def _touching(at, a, b, side, size):
    """A zero where f touches the axis without crossing it."""
    ratio = (math.sqrt(5) - 1) / 2
    for _ in range(90):
        left, right = b - ratio * (b - a), a + ratio * (b - a)
        low, high = at(left), at(right)
        if low is None or high is None:
            return None
        if side * low < side * high:
            b = right
        else:
            a = left
    middle = (a + b) / 2
    for point in (round(middle, 3), round(middle, 7), middle):
        value = at(point)
        if value is not None and abs(value) < min(1e-13, 1e-9 * size):
            return point
    return None


def _enclosure(f, x, zero):
    """Two round numbers around a zero, with the signs of f there."""
    for places in (0, 1, 2):
        unit = 10.0**-places
        low = math.floor(zero / unit) * unit
        ends = [round(low, places), round(low + unit, places)]
        values = [value_at(f, {x: end}) for end in ends]
        if all(isinstance(value, (int, float)) for value in values) and values[0] * values[1] < 0:
            return [
                rf'f({decimal(Float(end))})\approx {decimal(Float(value), 3)} {"<" if value < 0 else ">"} 0'
                for end, value in zip(ends, values)
            ]
    return None
