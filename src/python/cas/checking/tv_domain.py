"""Where a relation has a meaning as it was typed: reading x²/x turns it into x, and 0 seems allowed."""

import sympy as sp
from sympy import Pow


def conditions(typed, *letters):
    """What must hold for every part with one of the letters to have a value, as pairs (expression, its sign beside 0)."""
    found = set()
    for part in sp.preorder_traversal(typed):
        for inside, sign in _needs(part):
            number, rest = sp.factor_terms(inside.doit()).as_coeff_Mul()
            if rest.has(*letters):  # 1/x·x has lost its x
                found.add((rest if sign == '!=' or number > 0 else -rest, sign))
    return sorted(found, key=str)


def seams(typed, x):
    """The expressions at whose zeros the formula stops having a value or changes: between those it is smooth."""
    found = [inside for inside, _ in conditions(typed, x)]
    for part in sp.preorder_traversal(typed):
        if isinstance(part, (sp.Abs, sp.sign, sp.Heaviside)) and part.has(x):
            found.append(part.args[0].doit())
        if isinstance(part, (sp.floor, sp.ceiling)) and (slope := part.args[0].diff(x)).has(x):
            found.append(slope)  # sin x is 1 at single points
    return list(dict.fromkeys(found))


_NEEDS = {
    sp.log: lambda u: [(u, '>')],
    sp.tan: lambda u: [(sp.cos(u), '!=')],
    sp.sec: lambda u: [(sp.cos(u), '!=')],
    sp.cot: lambda u: [(sp.sin(u), '!=')],
    sp.csc: lambda u: [(sp.sin(u), '!=')],
    sp.asin: lambda u: [(1 + u, '>='), (1 - u, '>=')],
    sp.acos: lambda u: [(1 + u, '>='), (1 - u, '>=')],
    sp.asec: lambda u: [(u**2 - 1, '>=')],
    sp.acsc: lambda u: [(u**2 - 1, '>=')],
    sp.coth: lambda u: [(u, '!=')],
    sp.csch: lambda u: [(u, '!=')],
    sp.acosh: lambda u: [(u - 1, '>=')],
    sp.atanh: lambda u: [(1 + u, '>'), (1 - u, '>')],
    sp.acoth: lambda u: [(u**2 - 1, '>')],
    sp.asech: lambda u: [(u, '>'), (1 - u, '>=')],
    sp.acsch: lambda u: [(u, '!=')],
}


def _needs(part):
    if part.func in _NEEDS:
        return _NEEDS[part.func](part.args[0].doit())
    if not isinstance(part, Pow):
        return []
    exponent = part.exp.doit()
    if exponent.is_Rational and exponent.q % 2 == 0:
        return [(part.base, '>' if exponent < 0 else '>=')]
    if not exponent.is_negative:
        return []
    below = part.base
    while isinstance(below, Pow) and below.exp.free_symbols:  # xˣ is 0 nowhere but where its base is
        below = below.base
    return [(below, '!=')]


def divisors(expression, x):
    """The factors without x that the expression divides by."""
    below = [part.base for part in expression.atoms(sp.Pow) if part.exp.is_negative]
    factors = {factor.as_base_exp()[0] for base in below for factor in sp.Mul.make_args(sp.factor(base))}
    return {factor for factor in factors if factor.free_symbols and not factor.has(x) and not factor.is_nonzero}
