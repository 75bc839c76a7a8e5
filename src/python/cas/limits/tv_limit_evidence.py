"""What the values of a function close to the goal say about its limit, and the limits that no school method finds."""

import mpmath
from sympy import (
    AccumBounds,
    Limit,
    Mul,
    Rational,
    S,
    cos,
    cot,
    csc,
    lambdify,
    limit,
    nan,
    sec,
    simplify,
    sin,
    tan,
    trigsimp,
    zoo,
)
from sympy.core.function import PoleError

from tv_board import equal, rows
from tv_core import decimal, spoken, step, value_at
from tv_core import to_latex as L
from tv_limit_steps import SIDE_NAMES, work_out
from tv_limit_values import JUMPS, number_near, with_positive_radicands
from tv_patience import within

WAVES = (sin, cos, tan, sec, csc, cot)
PATIENCE = 4  # seconds


def narrowed(f, way):
    """The way on which f has real values, with a warning when that is only one side. None when there is none."""
    if f.free_symbols - {way.x} or way.a.free_symbols:
        return way, []
    real = [side for side in way.sides if any(number_near(f, way, side, digits) is not None for digits in (6, 3))]
    if len(real) == len(way.sides):
        return way, []
    if not real:
        return None, []
    missing = SIDE_NAMES['-' if real == ['+'] else '+']
    return way.only(real[0]), [
        f'A la {missing} de {spoken(way.a)} la función no está definida: es el límite por la {SIDE_NAMES[real[0]]}.'
    ]


def checked_limit(f, way, shown=None):
    """The limit (nan when there is none) and its steps, confirmed by numbers; None when no method gives such a value."""
    value, steps = work_out(f, way, shown)
    if agrees(f, way, value):
        return value, steps
    if way.side != '+-':
        value, steps = by_sympy(f, way)
        return (value, steps) if agrees(f, way, value) else (None, [])
    left, right = (checked_limit(f, way.only(side))[0] for side in way.sides)
    if nan in (left, right):
        return nan, [step('No existe', rf'{way.lim_of(f)}\ \text{{no existe}}', 'Uno de los laterales no existe.')]
    if None in (left, right):
        return None, []
    if _same(left, right):
        return right, _without_method(f, way, right)
    sides = [equal(way.only(side).lim_of(f), L(value)) for side, value in zip(way.sides, (left, right))]
    return nan, [
        step('Límites laterales', rows(*sides)),
        step(
            'No existe', rf'{way.lim_of(f)}\ \text{{no existe}}', 'El límite existe solo si ambos laterales coinciden.'
        ),
    ]


def _same(left, right):
    return left == right or left.is_finite and right.is_finite and simplify(left - right) == 0


def agrees(f, way, value):
    """Whether values of f close to the goal speak for this limit."""
    if value is None:
        return False
    if f.free_symbols - {way.x} or way.a.free_symbols:
        return True
    if value is nan:
        if way.side != '+-':
            return True  # told only of a function that is seen to swing
        left, right = (checked_limit(f, way.only(side))[0] for side in way.sides)
        return nan in (left, right) or None not in (left, right) and not _same(left, right)
    if not value.is_extended_real:
        return False
    return all(_approaches(f, way, side, value) for side in way.sides)


def _approaches(f, way, side, value):
    """A slow approach refutes no limit, and x¹⁰⁰/1.01ˣ still grows at 10⁴: the farthest values within reach decide."""
    closing = True
    for scales in ((4, 8), (12, 24), (40, 120)):
        near, far = (_values_around(f, way, side, digits) for digits in scales)
        if not near or not far:
            break
        if value.is_infinite:
            growth = min(map(abs, far)) / (min(map(abs, near)) or 1)
            closing = all((number > 0) == (value > 0) for number in far) and growth > 1.01
            arrived = growth > 50
        else:
            target = value.evalf(20)
            before, after = (max(abs(number - target) for number in numbers) for numbers in (near, far))
            arrived = after <= 1e-6 * abs(target) or after <= 1e-3 * before or after < 1e-30
            closing = arrived or after <= 0.9 * before
        if closing and arrived:
            break
    return bool(closing)


def _values_around(f, way, side, digits):
    """Values of f about equally close to the goal: several when it swings, for one alone could be anything."""
    first = number_near(f, way, side, digits)
    if first is None or not f.has(*WAVES) or not way.a.is_infinite:
        return [] if first is None else [first]
    point = way.near(side, digits)
    others = [value_at(f, {way.x: float(point) * scale}) for scale in (1.0137, 1.0291, 1.0377, 1.0513)]
    return [first, *(S(other) for other in others if other is not None and not isinstance(other, complex))]


def by_sympy(f, way):
    """Where no school method leads: SymPy's limit from one side (the right, of two), told by a table of values."""
    if has_poles_for_ever(f, way):
        return nan, [
            step(
                'No existe',
                rf'{way.lim_of(f)}\ \text{{no existe}}',
                'La función tiene asíntotas verticales tan lejos como se quiera: no se acerca a ningún valor.',
            )
        ]
    if _swings_ever_wider(f, way):
        why = 'El seno o el coseno cambia de signo sin parar, y lo que lo multiplica no tiende a 0.'
        return nan, [step('No existe', rf'{way.lim_of(f)}\ \text{{no existe}}', why)]
    if _scattered(f, way):
        return nan, [
            step(
                'No existe',
                rf'{way.lim_of(f)}\ \text{{no existe}}',
                'Comprobado con números: por cerca que se mire, la función sube y baja sin acercarse a ningún valor.',
            )
        ]
    one_side = way.only(way.sides[-1])
    try:
        value = within(PATIENCE, lambda: limit(with_positive_radicands(f, one_side), way.x, way.a, one_side.side))
    except (NotImplementedError, ValueError, TypeError, AttributeError, RecursionError, ArithmeticError, PoleError):
        return None, []
    if value is not None and value.has(AccumBounds) and (plain := within(1, lambda: trigsimp(f), f)) != f:
        value = by_sympy(plain, way)[0]
    if value is None or value.has(AccumBounds, Limit, nan, zoo):  # a range is often too wide to prove anything
        return None, []
    return value, _without_method(f, way, value)


def _without_method(f, way, value):
    steps = []
    table = _table(f, way)
    if table:
        steps.append(
            step(
                'Tabla de valores',
                table,
                'Se observa hacia dónde van los valores.',
            )
        )
    steps.append(
        step(
            'Límite', equal(way.lim_of(f), L(value)), 'Lo confirma el orden de crecimiento de cada parte de la función.'
        )
    )
    return steps


def has_poles_for_ever(f, way):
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


def _swings_ever_wider(f, way):
    """Whether f is a sine or a cosine of an angle without end, times something infinite."""
    waves = [part for part in Mul.make_args(f) if isinstance(part, (sin, cos))]
    if len(waves) != 1 or f.free_symbols - {way.x} or f.has(*JUMPS) or (f / waves[0]).has(*WAVES):
        return False
    values = (checked_limit(part, way)[0] for part in (waves[0].args[0], f / waves[0]))
    return all(value is not None and value.is_infinite for value in values)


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
