"""All the zeros of a formula in an interval: algebra proposes them, numbers check them and look for the rest."""

from functools import lru_cache

import sympy as sp

from tv_core import UserError
from tv_equations import solve_equation
from tv_measure import Measure, size_of
from tv_patience import within
from tv_periods import counts_within, members
from tv_scan import MOST_TURNS, scan
from tv_solutions import Unknown
from tv_spans import compare, in_order, tidy

TOO_MANY = 'La función oscila demasiadas veces: prueba con un intervalo más corto.'


def zeros_between(g, x, low, high):
    """Where g is 0, changes its sign or begins to have a value, strictly between two numbers and in order."""
    if not g.has(x):
        return []
    span, measure, n = sp.Interval(low, high), Measure(g), Unknown(x).n
    roots, is_all = _proposed(g, x)
    if not span.measure.is_finite:
        roots = [root for root in roots if not root.has(n)]
    if sum(len(counts_within(root, n, span)) for root in roots if root.has(n)) > MOST_TURNS:
        raise UserError(TOO_MANY)
    found = [tidy(root) for root in members(roots, n, span) if measure.sign({x: root}) == 0]
    if not is_all:
        search = scan(measure, x, span, [*found, *(end for end in (low, high) if end.is_finite)])
        if search.unfinished:
            raise UserError(TOO_MANY)
        found += search.turns
    return in_order(point for point in found if compare(low, point) < 0 < compare(high, point))


@lru_cache(maxsize=64)
def _proposed(g, x):
    """Roots and families of roots, factor by factor, and whether there can be no others."""
    above = within(0.5, lambda: sp.factor(sp.fraction(sp.together(g))[0]), g)
    # A factor e^(polynomial) has a value everywhere, and is never 0.
    others = [part for part in sp.Mul.make_args(sp.factor_terms(g)) if not (part.func is sp.exp and part.exp.is_polynomial(x))]
    roots, is_all = [], sp.Mul(*others).is_rational_function(x)
    for factor in sp.Mul.make_args(above):
        base = factor.base if factor.is_Pow else factor
        if base.has(x) and not isinstance(base, sp.exp):
            own = within(1, lambda: _roots(base, x))
            roots += own or []
            is_all = is_all and own is not None
    return [root for root in roots if root.free_symbols or size_of(root) is not None], is_all


def _roots(g, x):
    try:
        roots = solve_equation(g, sp.S.Zero, Unknown(x), brief=True, depth=1).roots
    except (UserError, NotImplementedError):
        return None
    polynomial = g.as_poly(x)
    if polynomial is None or polynomial.degree() <= 2:
        return roots
    if not (polynomial.domain.is_ZZ or polynomial.domain.is_QQ):
        # a·xⁿ + b is solved by a root, whatever a and b are, as 4πr³ − 2000 is.
        return roots if len(polynomial.terms()) == 2 and polynomial.TC() != 0 else None
    # Sturm's count tells whether two close roots were taken for one, or for none.
    is_exact = len(roots) == polynomial.count_roots() and not any(root.has(sp.Float) for root in roots)
    return roots if is_exact else [root.evalf(15) for root in polynomial.real_roots()]
