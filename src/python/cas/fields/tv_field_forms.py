"""What is asked of the expression of a field: whether it is zero, its short form, and where it is singular."""

import sympy as sp

from tv_core import simplest, spoken
from tv_forms import effort
from tv_iterated import value_and_size
from tv_patience import within

# Near and far, and on both sides of zero.
_SAMPLES = (0.31, 1.27, -0.43, 2.39, 0.17, -1.61, 0.73, 7.9, -0.23, 0.53, -11.3, 0.037, 41.0)
_BY_CASES = (sp.Piecewise, sp.Heaviside, sp.sign, sp.Max, sp.Min, sp.Abs, sp.floor, sp.DiracDelta)


def vanishes(expression):
    """Whether it is zero everywhere. One that goes by cases may differ far from any sample, so its terms must cancel."""
    if expression.has(*_BY_CASES):
        return within(0.5, lambda: sp.expand(expression)) == 0
    return vanishes_at_samples(expression)


def vanishes_at_samples(expression):
    """Whether its terms cancel at every point tried; False when it has a real value at none."""
    if expression == 0:
        return True
    symbols = sorted(expression.free_symbols, key=str)
    seen = False
    for start in range(len(_SAMPLES)):
        for stride in (0, 3):
            values = (_SAMPLES[(start + stride * k) % len(_SAMPLES)] * (1 + 0.137 * k) for k in range(len(symbols)))
            at = {symbol: abs(value) if symbol.is_positive else value for symbol, value in zip(symbols, values)}
            value, size = value_and_size(expression, at) or (0, 0)
            if abs(value) > 1e-11 * size:
                return False
            seen = seen or size > 0
    return seen


def tidy(expression):
    """The shortest form that comes in a moment."""
    if vanishes(expression):
        return sp.S.Zero
    short = within(0.3, lambda: simplest(expression), expression)
    waves = short.atoms(sp.sin, sp.cos, sp.sinh, sp.cosh)
    if len({type(wave) for wave in waves}) > 1 and short.has(sp.Add):
        return min(short, within(0.3, lambda: _with_pythagoras(short), short), key=effort)
    return short


def singular_places(expressions, variables):
    """Expressions in the variables at whose zeros one of the given ones has no value."""
    found = []
    for expression in expressions:
        found += [power.base for power in expression.atoms(sp.Pow) if power.exp.is_negative]
        found += [part.args[0] for part in expression.atoms(sp.log)]
        found += [sp.cos(part.args[0]) for part in expression.atoms(sp.tan, sp.sec)]
        found += [sp.sin(part.args[0]) for part in expression.atoms(sp.cot, sp.csc)]
    factors = {factor.as_base_exp()[0] for place in found for factor in sp.Mul.make_args(sp.factor_terms(place))}
    # A radius is declared positive, yet it does reach zero.
    reaching = {q: sp.Dummy(nonnegative=True) for q in variables if q.is_positive}
    return sorted((f for f in factors if f.has(*variables) and not f.xreplace(reaching).is_positive), key=str)


def places_text(places):
    return ' o '.join(f'{spoken(place)} = 0' for place in places)


def _with_pythagoras(expression):
    """All that `simplify` would find here, at a tenth of its cost: sen² + cos² = 1 and cosh² − senh² = 1."""

    def reduced(square, by):
        def is_square(part):
            return part.is_Pow and isinstance(part.base, square) and part.exp.is_Integer and part.exp > 1

        def lowered(part):
            return by(part.base.args[0]) ** (part.exp // 2) * part.base ** (part.exp % 2)

        return lambda form: sp.expand(sp.expand(form).replace(is_square, lowered))

    hyperbolic = reduced(sp.cosh, lambda x: 1 + sp.sinh(x) ** 2)
    top, bottom = sp.fraction(sp.together(expression))
    top = hyperbolic(top)
    circular = reduced(sp.cos, lambda x: 1 - sp.sin(x) ** 2), reduced(sp.sin, lambda x: 1 - sp.cos(x) ** 2)
    return min((sp.factor(reduce(top)) / bottom for reduce in circular), key=effort)
