"""The integrals that everybody knows from the table, with a first-degree expression inside."""

from dataclasses import dataclass

import sympy as sp
from sympy import Add, Pow, S

from tv_core import spoken


@dataclass(frozen=True)
class Entry:
    """An antiderivative read off the table, and what has to be said about it."""

    value: sp.Expr
    why: str = ''


def immediate(f, x):
    """The table's antiderivative of f, or None when f needs a method first."""
    if f == 0:
        return Entry(S.Zero)
    constant, g = f.as_independent(x, as_Add=False)
    found = _entry(g, x)
    return found and Entry(constant * found.value, found.why)


def log_abs(u):
    """ln|u|, without the bars where u is always positive."""
    return sp.log(u) if always_positive(u) else sp.log(sp.Abs(u))


def always_positive(u):
    if u.is_positive:
        return True
    free = list(u.free_symbols)
    if len(free) == 1 and u.is_polynomial(free[0]) and sp.degree(u, free[0]) == 2:
        a, b, c = sp.Poly(u, free[0]).all_coeffs()
        return bool(a.is_positive and (b * b - 4 * a * c).is_negative)
    return False


def slope_of(u, x):
    """The slope of a first-degree u, or None."""
    slope = u.diff(x)
    return None if slope.has(x) or slope == 0 else slope


def quadratic(u, x):
    """(a, b, c) of a·x² + b·x + c, or None."""
    if not u.is_polynomial(x) or sp.degree(u, x) != 2:
        return None
    return sp.Poly(u, x).all_coeffs()


_BARS = 'Con el valor absoluto vale también donde es negativo.'
_INNER = 'Al derivar sale {a} de lo de dentro: se compensa dividiendo entre {a}.'

_OF_LINE = {
    sp.sin: lambda u: -sp.cos(u),
    sp.cos: sp.sin,
    sp.exp: sp.exp,
    sp.sinh: sp.cosh,
    sp.cosh: sp.sinh,
    sp.tan: lambda u: -sp.log(sp.Abs(sp.cos(u))),
    sp.cot: lambda u: sp.log(sp.Abs(sp.sin(u))),
    sp.sec: lambda u: sp.log(sp.Abs(sp.sec(u) + sp.tan(u))),
    sp.csc: lambda u: -sp.log(sp.Abs(sp.csc(u) + sp.cot(u))),
    sp.tanh: lambda u: sp.log(sp.cosh(u)),
}
_OF_SQUARE = {
    (sp.sec, 2): sp.tan,
    (sp.csc, 2): lambda u: -sp.cot(u),
    (sp.cos, -2): sp.tan,
    (sp.sin, -2): lambda u: -sp.cot(u),
    (sp.sech, 2): sp.tanh,
    (sp.cosh, -2): sp.tanh,
    (sp.tan, 2): lambda u: sp.tan(u) - u,
    (sp.tanh, 2): lambda u: u - sp.tanh(u),
    (sp.cos, -1): _OF_LINE[sp.sec],
    (sp.sin, -1): _OF_LINE[sp.csc],
}


def _entry(g, x):
    if g == 1:
        return Entry(x)
    if g.is_Add:
        parts = [immediate(term, x) for term in g.args]
        if g.is_polynomial(x) and all(parts):
            return Entry(Add(*(part.value for part in parts)))
        return None
    if g == x:
        return Entry(x**2 / 2)
    if g.is_Pow and g.base is not S.Exp1:
        return _of_power(g, x)
    if type(g) in _OF_LINE or isinstance(g, sp.exp):
        u = g.args[0]
        slope = slope_of(u, x)
        if slope is None:
            return None
        return Entry(_OF_LINE[type(g)](u) / slope, _inner_reason(slope))
    if g.is_Mul and len(g.args) == 2:
        return _of_pair(g, x)
    return None


def _inner_reason(slope):
    return '' if slope in (1, -1) else _INNER.format(a='un ' + spoken(slope)).replace('entre un', 'entre')


def _of_power(g, x):
    base, exponent = g.args
    if exponent.has(x):
        slope = slope_of(exponent, x)
        if base.has(x) or slope is None:
            return None
        return Entry(g / (slope * sp.log(base)), 'Se divide entre el logaritmo de la base.')
    slope = slope_of(base, x)
    if slope is not None:
        if exponent == -1:
            return Entry(log_abs(base) / slope, _BARS if base == x else _inner_reason(slope) or _BARS)
        why = _inner_reason(slope)
        if not exponent.is_number:
            why = f'Vale si {spoken(exponent)} ≠ −1.'
        return Entry(Pow(base, exponent + 1) / (slope * (exponent + 1)), why)
    if len(getattr(base, 'args', ())) == 1 and (type(base), exponent) in _OF_SQUARE:
        u = base.args[0]
        slope = slope_of(u, x)
        return slope and Entry(_OF_SQUARE[type(base), exponent](u) / slope, _inner_reason(slope))
    return _of_quadratic(base, exponent, x)


def _of_quadratic(base, exponent, x):
    """1/(x² + k), 1/√(k − x²) and 1/√(x² + k)."""
    found = quadratic(base, x)
    if not found or found[1] != 0 or exponent not in (-1, -S.Half):
        return None
    a, _, c = found
    if exponent == -1:
        if _positive(c / a):
            k = _root(c / a)
            return Entry(sp.atan(x / k) / (a * k), '∫dx/(x² + a²) = (1/a)·arctan(x/a).')
        if (c / a).is_negative and not sp.sqrt(-c / a).is_rational:
            k = _root(-c / a)
            return Entry(
                sp.log(sp.Abs((x - k) / (x + k))) / (2 * a * k), '∫dx/(x² − a²) = (1/(2a))·ln|(x − a)/(x + a)|.'
            )
        return None
    if a.is_negative and _positive(c):
        return Entry(sp.asin(x / _root(-c / a)) / sp.sqrt(-a), '∫dx/√(a² − x²) = arcsen(x/a).')
    if a.is_positive:
        logarithm = sp.log if c.is_positive else log_abs
        return Entry(logarithm(x * sp.sqrt(a) + sp.sqrt(base)) / sp.sqrt(a), '∫dx/√(x² + k) = ln|x + √(x² + k)|.')
    return None


def _positive(value):
    """A letter squared counts as positive: x² + a²."""
    return value.is_positive or (value.is_nonnegative and value != 0)


def _root(value):
    return value.base if value.is_Pow and value.exp == 2 else sp.sqrt(value)


def _of_pair(g, x):
    """sec·tan, csc·cot."""
    kinds = {type(part): part for part in g.args}
    for first, second, gives in ((sp.sec, sp.tan, sp.sec), (sp.csc, sp.cot, lambda u: -sp.csc(u))):
        if first in kinds and second in kinds and kinds[first].args == kinds[second].args:
            slope = slope_of(kinds[first].args[0], x)
            return slope and Entry(gives(kinds[first].args[0]) / slope)
    return None
