"""Puts the solutions of a differential equation back into it."""

from itertools import product

import sympy as sp

from tv_core import UserError, same_value, value_at
from tv_ode_reach import Reach
from tv_ode_solutions import C, derivatives, members, without_bars
from tv_ode_form import conditions_of, quadrant, slope_letter

BRANCH = 'La solución vale en los tramos donde los dos lados de la ecuación tienen el mismo signo.'

PARTLY = 'La fórmula vale solo para los valores de C y en los tramos en que cumple la ecuación.'

OF_LETTERS = 'La fórmula vale solo para los valores de las letras y en los tramos en que cumple la ecuación.'


def check(solutions, ode, y):
    """Puts the solutions into the equation at a few points; one that fails is refused. True when all could be tried."""
    x, function, (side, up) = ode.variable, ode.functions[0], quadrant(ode)
    left, right = ode.equations[0].args
    good = ode.equations[0].has(sp.I) or not sp.Tuple(*solutions.explicit, *(solutions.implicit or ())).has(sp.I)
    confirmed = True
    only_here = f'Vale para {x} {"<" if side < 0 else ">"} 0.'
    # What was said of the general solution need not hold for the particular one.
    stale = (BRANCH, PARTLY) if solutions.implicit else (BRANCH, PARTLY, only_here)
    solutions.warnings = [warning for warning in solutions.warnings if warning not in stale]
    solutions.spans = []
    for value in [*solutions.explicit, *members(solutions.singular, (1, 2))]:
        good &= not value.has(sp.zoo, sp.nan, sp.oo)
        sides = put_in(value, ode)
        agrees = None if value.has(sp.Integral) else same_value(*sides, 1e-6)
        confirmed &= agrees is not None
        somewhere, everywhere = _places_where_it_holds(*sides, x)
        holds = agrees is not False or somewhere or _holds_on_one_side(*sides, x, side)
        is_opposite = not holds and same_value(sides[0] ** 2, sides[1] ** 2, 1e-6)
        if BRANCH not in solutions.warnings and (is_opposite or agrees is not None and _opposite_somewhere(*sides, x)):
            solutions.warnings.append(BRANCH)
        elif not {BRANCH, PARTLY} & {*solutions.warnings} and holds and value.free_symbols - {x} and not everywhere:
            solutions.warnings.append(PARTLY if value.has(*solutions.constants) else OF_LETTERS)
        if (reach := reach_of(value, sides, ode)) is not None:
            solutions.spans.append(reach.span())
            holds, told = reach.holds(point for _, point, _ in conditions_of(ode)), reach.said()
            solutions.warnings += [told] if told and told not in solutions.warnings else []
        good &= bool(holds or is_opposite)
    s = sp.Dummy('s', real=True)
    sides = [side.xreplace({sp.Derivative(function, x): s}).xreplace({function: y}) for side in (left, right)]
    level = level_function(solutions.implicit) if solutions.implicit else None
    if level is not None and level.has(y):
        level = level.replace(sp.log, lambda inside: sp.log(without_bars(inside)))  # of the same slope, and simpler
        slope = -sp.diff(level, x) / sp.diff(level, y)
        sides = [part.xreplace({s: slope}) for part in sides]
        holds, *beyond = (
            same_value(*(part.xreplace({x: a * sp.Abs(x), y: b * sp.Abs(x * y)}) for part in sides), 1e-6) is not False
            for a, b in ((side, up), (-side, up), (-side, -up))
        )
        good &= holds
        if not any(beyond) and only_here not in solutions.warnings:  # with √(x² + y²)/x, say
            solutions.warnings.append(only_here)
    for (_, along), (_, height) in solutions.parametric:
        p = slope_letter(ode)
        on_curve = {x: along, y: height, s: sp.diff(height, p) / sp.diff(along, p)}
        good &= same_value(*(side.subs(on_curve, simultaneous=True) for side in sides), 1e-6) is not False
    if not good:
        raise UserError('La solución que encontré no supera la comprobación en la ecuación.')
    return confirmed


def _opposite_somewhere(left, right, x):
    """(x/2 + 1)² solves y′ = √y only where it rises: further left, the two sides have opposite signs."""
    letters = sp.Tuple(left, right).free_symbols - {x}
    for size, sign, constant in product((0.73, 7.3, 7300), (-1, 1), (1, -1) if C in letters else (1,)):
        place = dict.fromkeys(letters, 1) | {C: constant, x: sign * size}
        one, other = value_at(left, place), value_at(right, place)
        if one and other and abs(one + other) + abs(one.imag) < 1e-9 * abs(one):
            return True
    return False


def _places_where_it_holds(left, right, x):
    """Whether it does at some of them, and at all: C·eˣ − 1 solves y′ = |y| + 1 only where it is positive."""
    if not any(part.free_symbols for part in sp.Tuple(left, right).atoms(sp.Abs, sp.sign, sp.Max, sp.Min)):
        return False, True
    letters, agree = sp.Tuple(left, right).free_symbols - {x}, []
    for at, constant in product((-2.3, -0.4, 0.6, 1.9), (-90, -3.1, -0.7, 0.7, 3.1, 90)):
        sides = [value_at(side, dict.fromkeys(letters, constant) | {x: at}) for side in (left, right)]
        if all(isinstance(side, (int, float)) for side in sides):
            agree.append(abs(sides[0] - sides[1]) <= 1e-6 * max(1, *map(abs, sides)))
    return agree.count(True) > 2, all(agree)


def reach_of(value, sides, ode, start=None):
    """How far a particular solution holds; None for a family, and with letters or open integrals."""
    x = ode.variable
    places = [start] if start is not None else [place for _, place, _ in conditions_of(ode)]
    if not places or value.free_symbols - {x} or value.has(sp.Integral) or sp.Tuple(*sides).free_symbols - {x}:
        return None
    return Reach(value, sides, x, order_of(ode), places[0]) if places[0].is_comparable else None


def put_in(value, ode):
    """The two sides of the equation for that function."""
    x, function, sides = ode.variable, ode.functions[0], ode.equations[0].args
    order = order_of(ode)
    parts = derivatives(value, x, order)
    slots = {sp.Derivative(function, (x, k)): parts[k] for k in range(order, 0, -1)} | {function: value}
    return [side.xreplace(slots) for side in sides]


def order_of(ode):
    return max(part.derivative_count for part in ode.equations[0].atoms(sp.Derivative))


def level_function(implicit):
    """F of the same curves written as F(x, y) = C; None when C is already fixed or does not stand alone."""
    relation = sp.expand(implicit[0] - implicit[1])
    if sp.diff(relation, C).has(C):
        relation = sp.expand(sp.numer(sp.together(implicit[0] - implicit[1])))
    factor = relation.coeff(C, 1)
    rest = sp.expand(relation - factor * C)
    return None if factor == 0 or rest.has(C, sp.Integral) else sp.expand(-rest / factor)


def _holds_on_one_side(left, right, x, side):
    """Roots and powers may choose one branch: the solution must then hold wherever x has the sign `side`."""
    letters = sorted((left.free_symbols | right.free_symbols) - {x}, key=str)
    seen = 0
    for point in (0.31, 0.83, 1.7, 2.9, 4.3):
        values = {x: side * point, **{letter: 0.9 + 0.4 * i for i, letter in enumerate(letters)}}
        a, b = value_at(left, values), value_at(right, values)
        if a is None or b is None:
            continue
        if abs(a - b) > 1e-6 * max(1, abs(a), abs(b)):
            return False
        seen += 1
    return seen > 0
