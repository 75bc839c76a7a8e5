"""How a function with letters starts out near a goal, and which values of the letters can change that."""

from itertools import combinations

import sympy as sp
from sympy import S
from sympy.core.function import PoleError

from tv_patience import within

_GAP = sp.Dummy('h', positive=True)  # the distance to the goal; 1/|x| at infinity


def turning_near(f, way, order=S.Zero):
    """Expressions in the letters whose signs decide how f compares with distance^order near the goal.

    It has no time limit of its own: a list cut short would hide a case.
    """
    found = []
    for side in way.sides:
        g = _in_the_gap(f, way, side)
        powers = [part for part in g.atoms(sp.Pow, sp.exp) if part.as_base_exp()[1].free_symbols]
        growing = [part.as_base_exp() for part in powers if part.as_base_exp()[1].has(_GAP)]
        rates = [lead for base, power in growing if (lead := _leading(power * sp.log(base))) and lead[1].is_negative]
        found += [rate for rate, _ in rates] + [a - b for (a, m), (b, n) in combinations(rates, 2) if m == n]
        for part in {g, *g.atoms(sp.Add)} if g.has(sp.exp, sp.sinh, sp.cosh) or growing else ():
            growths = _growths(part.rewrite((sp.sinh, sp.cosh), sp.exp))
            contests = [*growths, *(a - b for a, b in combinations(growths, 2))] if len(growths) < 9 else growths
            leads = [_leading(sp.expand(growth)) for growth in contests if growth.free_symbols - {_GAP}]
            found += [lead[0] for lead in leads if lead and lead[1].is_negative]
        found += [base for base, _ in growing if not base.has(_GAP)]
        if any(not part.as_base_exp()[1].has(_GAP) for part in powers):
            found += _order_gaps(g, order)
        inner = [part.args[0] for part in g.atoms(sp.Function, sp.Pow)]
        for part in {g, *g.atoms(sp.Add), *inner}:
            if part.free_symbols - {_GAP} and (lead := _leading(part)):
                found.append(lead[0])
    factors = [factor for part in found for factor in sp.Mul.make_args(sp.factor_terms(part))]
    return [factor for factor in factors if not factor.has(_GAP)]


def leading_near(f, way):
    """c·(x − a)ⁿ, or c·xⁿ at infinity, which f is like near the goal; None when it is like no such thing."""
    side = way.sides[-1]
    lead = within(1, lambda: _leading(_in_the_gap(f, way, side)))
    if lead is None or lead[0].has(_GAP) or not lead[1].is_number:
        return None
    gap = sp.sign(way.a) / way.x if way.a.is_infinite else way.x - way.a if side == '+' else way.a - way.x
    return sp.factor(lead[0]) * gap ** lead[1]


def _in_the_gap(f, way, side):
    return f.subs(way.x, sp.sign(way.a) / _GAP if way.a.is_infinite else way.a + (_GAP if side == '+' else -_GAP))


def _leading(g):
    """(coefficient, exponent) of the first term in the gap, or None."""
    try:
        return g.leadterm(_GAP)
    except (ValueError, TypeError, NotImplementedError, PoleError, AttributeError, RecursionError):
        return None


def _growths(g):
    """The logarithm of every exponential that g may grow like: aˣ/10ˣ turns at a = 10, which neither factor shows."""
    base, power = g.as_base_exp()
    if g.is_Add:
        return set().union(*map(_growths, g.args))
    if g.is_Mul:
        first, rest = g.as_two_terms()
        return {a + b for a in _growths(first) for b in _growths(rest)}
    if power.has(_GAP):
        return {power * sp.log(base)}
    return {S.Zero} if power == 1 else {growth * power for growth in _growths(base)}


def _order_gaps(g, order):
    """With letters in exponents: the differences between the orders of the terms that compete."""
    found = [own - order for own in _orders(g)]
    for total in g.atoms(sp.Add):
        found += [a - b for a, b in combinations(_orders(total), 2)]
    return found


def _orders(g):
    """Every power of the gap that g may start with."""
    if not any(part.exp.free_symbols for part in g.atoms(sp.Pow)):
        lead = _leading(g)
        return {lead[1] if lead else S.Zero}
    if g.is_Add:
        return set().union(*map(_orders, g.args))
    if g.is_Mul:
        first, rest = g.as_two_terms()
        return {a + b for a in _orders(first) for b in _orders(rest)}
    if g.is_Pow and not g.exp.has(_GAP):
        return {own * g.exp for own in _orders(g.base)}
    return {S.Zero} | (_orders(g.args[0]) if g.is_Function else set())
