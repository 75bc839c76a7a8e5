"""f′ of a function that the user defined: it exists only where the function does, and has no corner."""

import sympy as sp
from sympy import Add, Mul, Pow, Rational, S

from tv_core import UserError, spoken
from tv_domain import seams
from tv_forms import with_plain_bars
from tv_measure import Measure, size_of
from tv_root_checks import plugged
from tv_signs import seam_points
from tv_solutions import Unknown
from tv_values import exact_at

_NEAR, _FAR = Rational(1, 10**24), Rational(1, 10**9)
_SAMPLES = [Rational(value) for value in ('1.37', '-2.3', '471.1', '-437.7')]


def derivative_at(name, f, x, order, point, as_typed=False):
    """The derivative of f(x) at a number or an expression. `as_typed`: with terms worth 0 that carry its domain."""
    chain = [f.doit()]
    for _ in range(order):
        chain.append(sp.diff(chain[-1], x).replace(sp.DiracDelta, lambda *_: S.Zero))
    is_real = f.free_symbols <= {x} and not f.has(sp.I)
    if point.is_number and point.is_real and not f.has(sp.I):
        if is_real:
            return _value(name, f, chain, x, point.doit())
        _ask_at_samples(name, f, x, order, point)
    formula = exact_at(chain[-1], {x: point})
    if not as_typed:
        return formula if f.has(sp.sign) else with_plain_bars(formula)
    unknown = Unknown(x)
    walls = []
    for inside in seams(f, x) if is_real else ():
        for corner in seam_points(Pow(inside, -1, evaluate=False), unknown):
            member = corner.subs(unknown.n, 0)
            if size_of(member) is not None and Measure(f).sign({x: member}) is not None:
                if not _is_smooth(f, chain, x, member):
                    walls.append(Pow(inside if corner.has(unknown.n) else x - corner, -1, evaluate=False))
    domain = [Mul(0, plugged(part, x, point), evaluate=False) for part in (f, *walls)]
    return Add(formula, *domain, evaluate=False)


def _ask_at_samples(name, f, x, order, point):
    """With other letters: refuses when the derivative exists for none of the values tried."""
    for sample in _SAMPLES:
        numeric = f
        for at, letter in enumerate(sorted(f.free_symbols - {x}, key=str)):
            numeric = plugged(numeric, letter, sample * (1 + Rational(at, 7)))
        try:
            return derivative_at(name, numeric, x, order, point)
        except UserError:
            if sample is _SAMPLES[-1]:
                raise


def _value(name, f, chain, x, point):
    said = f'{name}{"′" * (len(chain) - 1)}({spoken(point)}) no existe'
    if Measure(f).sign({x: point}) is None:
        raise UserError(f'{said}: {name} no está definida ahí.')
    on_seam = any(not Measure(inside).sign({x: point}) for inside in seams(sp.Tuple(f, *chain), x))
    if not on_seam and not f.has(sp.floor, sp.ceiling, sp.Max, sp.Min, sp.Piecewise):
        return exact_at(chain[-1], {x: point})
    sides = _sides(f, x, point)
    if len(sides) == 1:
        raise UserError(f'{said}: {name} solo está definida a un lado.')
    if not _is_smooth(f, chain, x, point):
        raise UserError(f'{said}: ahí hay un pico, un salto o una tangente vertical.')
    value = exact_at(chain[-1], {x: point})
    beside = _beside(chain[-1], x, point, _NEAR)
    if size_of(value) is not None and abs(size_of(value) - beside) < 1e-3 * max(1, abs(beside)):
        return value
    return sp.limit(chain[-1], x, point, '+')


def _sides(f, x, point):
    return [side for side in (1, -1) if Measure(f).sign({x: point + side * _NEAR}) is not None]


def _beside(expression, x, point, step):
    return size_of(plugged(expression, x, point + step))


def _is_smooth(f, chain, x, point):
    """Whether f and each derivative come to one finite value from the sides on which there is a function."""
    sides = _sides(f, x, point)
    for order, formula in enumerate(chain):
        spreads = []
        for step in (_NEAR, _FAR):
            values = [_beside(formula, x, point, side * step * share) for side in sides for share in (1, 100)]
            values += [_beside(f, x, point, 0)] if order == 0 else []
            if not sides or None in values:
                return False
            spreads.append(max(values) - min(values))
        if spreads[0] > max(spreads[1] / 2, 1e-40 * abs(values[0])):  # nearer, the values must be closer together
            return False
    return True
