"""What the values of a function close to the goal say about its limit, and the limits that no school method finds."""

from math import lcm

import mpmath
from sympy import (
    AccumBounds,
    Float,
    Limit,
    S,
    Symbol,
    lambdify,
    limit,
    nan,
    simplify,
    trigsimp,
    zoo,
)
from sympy.core.function import PoleError

from tv_board import equal, rows
from tv_core import decimal, spoken, step
from tv_core import to_latex as L
from tv_limit_steps import SIDE_NAMES, work_out
from tv_limit_values import JUMPS, endless_waves, has_values, is_known, on_one_piece, reading_at, with_positive_radicands
from tv_measure import UNCLEAR, Measure, vanishes
from tv_patience import within

PATIENCE = 4  # seconds


def narrowed(f, way):
    """The way on which f has real values, with a warning when that is only one side. None when there is none."""
    if f.free_symbols - {way.x} or way.a.free_symbols:
        return way, []
    real = [side for side in way.sides if has_values(f, way, side)]
    if len(real) == len(way.sides):
        return way, []
    if not real:
        return None, []
    return way.only(real[0]), [only_one_side(way, real[0])]


def only_one_side(way, side):
    """The remark where a function is defined on one side of the goal alone."""
    missing = SIDE_NAMES['-' if side == '+' else '+']
    return f'A la {missing} de {spoken(way.a)} la función no está definida: es el límite por la {SIDE_NAMES[side]}.'


def checked_limit(f, way, shown=None):
    """The limit (nan when there is none) and its steps, confirmed by numbers; None when no method gives such a value."""
    piece = on_one_piece(f, way)
    if piece not in (None, f):
        value, steps = checked_limit(piece, way)
        return value, [_choice(f, piece, way), *steps] if steps else []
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
    if is_same_limit(left, right):
        return right, _without_method(f, way, right)
    sides = [equal(way.only(side).lim_of(f), L(value)) for side, value in zip(way.sides, (left, right))]
    return nan, [
        step('Límites laterales', rows(*sides)),
        step(
            'No existe', rf'{way.lim_of(f)}\ \text{{no existe}}', 'El límite existe solo si ambos laterales coinciden.'
        ),
    ]


def _choice(f, piece, way):
    """The step to the piece that holds close to the goal."""
    where = f'Cerca de {spoken(way.a)}' if way.a.is_finite else f'Para {way.x} muy {"grande" if way.a > 0 else "negativo"}'
    return step('Elegir el tramo', rows(way.lim_of(f), f'= {way.lim_of(piece)}'), f'{where} solo cuenta ese tramo.')


def is_same_limit(left, right):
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
        return nan in (left, right) or None not in (left, right) and not is_same_limit(left, right)
    if not value.is_extended_real:
        return False
    verdicts = [_approaches(f, way, side, value) for side in way.sides]
    return all(vanishes(f - value) if verdict is None else verdict for verdict in verdicts)


def _approaches(f, way, side, value):
    """A slow approach refutes no limit, and x¹⁰⁰/1.01ˣ still grows at 10⁴: the farthest values within reach decide.

    None where so much cancels that no value is known."""
    closing = None
    for slow in (False, True):
        for scales in ((2, 4), (6, 12), (20, 60)) if slow else ((4, 8), (12, 24), (40, 120)):
            near, far = (_values_around(f, way, side, digits, slow) for digits in scales)
            if not near or not far:
                break
            closing, arrived = (_grows if value.is_infinite else _closes_in)(near, far, value)
            if closing and arrived:
                return True
        if closing is not None:
            break
    return closing


def _grows(near, far, value):
    growth = min(abs(number) - error for number, error in far) / (min(abs(number) + error for number, error in near) or 1)
    return all((number > 0) == (value > 0) for number, _ in far) and growth > 1.01, growth > 50


def _closes_in(near, far, value):
    target = mpmath.mpmathify(value.evalf(30))
    before = max(abs(number - target) for number, _ in near)
    after = max(abs(number - target) + error for number, error in far)
    arrived = after <= 1e-6 * abs(target) or after <= 1e-3 * before or after < 1e-30
    return arrived or after <= 0.9 * before, arrived


def _values_around(f, way, side, digits, slow):
    """Values of f about equally close to the goal, with their errors: several when it swings, for one alone could be anything.

    None when one of them is not known."""
    point = way.near(side, digits, slow)
    points = [point]
    if endless_waves(f, way):
        gap = point if way.a.is_infinite else point - way.a
        strides = (137, 291, 377, 513)
        points += [point + (gap * stride // 10**4 + 1 if way.a.is_infinite else gap * stride / 10**4) for stride in strides]
    found = [reading_at(f, way.x, one, digits) for one in points]
    return None if None in found or not all(map(is_known, found)) else found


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
    if apart := two_limits(f, way):
        far = 'lejos' if way.a.is_infinite else f'cerca de {spoken(way.a)}'
        return nan, [
            step('Elegir puntos', apart, f'Hay puntos así tan {far} como se quiera.'),
            step('No existe', rf'{way.lim_of(f)}\ \text{{no existe}}', 'Si hubiera un límite, sería el mismo por todos ellos.'),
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
    for part in endless_waves(f, way):
        inside = lambdify(way.x, part.args[0], 'mpmath')
        for quarter in range(4):
            angle = (mpmath.floor(inside(start) / mpmath.pi) + quarter / 2) * mpmath.pi
            try:
                pole = float(mpmath.findroot(lambda x, inside=inside, angle=angle: inside(x) - angle, start))
            except (ValueError, ZeroDivisionError, OverflowError, TypeError):
                break
            steep = abs(inside(pole + 1e-4) - inside(pole)) * 1e4 or 1
            beside = [Measure(f).look(way.x, pole + gap / float(steep)) for gap in (1e-2, 1e-5)]
            if None not in beside and UNCLEAR not in beside and abs(pole) > 10 and abs(beside[1]) > 300 * abs(beside[0]):
                return True
    return False


def two_limits(f, way, starts=(S.Pi / 2, 3 * S.Pi / 2, S.Zero, S.Pi, S.Pi / 4)):
    """LaTeX of two limits of f that differ, along points where its sines stand still; None when none are found.

    `starts` are angles at which they do."""
    waves = endless_waves(f, way)
    if not waves or f.free_symbols - {way.x} or f.has(*JUMPS):
        return None
    one_side = way.only(way.sides[-1])
    angle = waves[0].args[0]
    turned = {}
    for wave in waves:
        share, rest = in_turns(wave.args[0], angle, one_side)
        if share is None:
            return None
        turned[wave] = share, rest
    turn = 2 * S.Pi * lcm(*(share.q for share, _ in turned.values()))
    found = {}
    for start in map(S, starts):
        stands = f.xreplace({wave: wave.func(share * start + rest) for wave, (share, rest) in turned.items()})
        value = None if stands.has(zoo, nan) else checked_limit(stands, one_side)[0]
        if value in (None, nan):
            continue
        other = next((one for one in found if not is_same_limit(one, value)), None)
        if other is not None:
            lines = [(found[other], other), (start, value)]
            return rows(*(rf'{L(angle)} = {L(at + turn * Symbol("k"))}:\quad {L(f)} \to {L(limit_)}' for at, limit_ in lines))
        found[value] = start
    return None


def in_turns(inside, angle, way):
    """q and r with inside = q·angle + r, where q is a fraction and r settles; (None, None) when there are none."""
    share = checked_limit(inside / angle, way)[0]
    if share is None or not share.is_Rational:
        return None, None
    rest = simplify(inside - share * angle)
    settled = checked_limit(rest, way)[0]
    return (share, rest) if settled is not None and settled.is_finite else (None, None)


def _table(f, way):
    if f.free_symbols - {way.x}:
        return ''
    side = way.sides[-1]
    found = [reading_at(f, way.x, way.near(side, digits), digits) for digits in (1, 2, 3)]
    if not all(map(is_known, found)):
        return ''
    values = [Float(value) if value else S.Zero for value, _ in found]
    columns = 'c|' + 'c' * len(values)
    head = ' & '.join(decimal(way.near(side, digits).evalf(15), 5) for digits in (1, 2, 3))
    body = ' & '.join(decimal(value.evalf(15), 5) if value else '0' for value in values)
    return rf'\begin{{array}}{{{columns}}}{L(way.x)} & {head}\\ \hline f({L(way.x)}) & {body}\end{{array}}'
