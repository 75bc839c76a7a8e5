"""Equations of first order whose variables can be parted."""

import sympy as sp
from sympy import Add, Mul, S, exp

from tv_core import factor_latex, simplest, spoken, to_latex as L
from tv_equations import solve_equation
from tv_ode_isolating import isolated_solutions
from tv_ode_solutions import C, Solutions, counter_of, primitive, said, singular_text
from tv_solutions import Unknown


def only_x(problem):
    if problem.f.has(problem.y):
        return None
    x, y = problem.x, problem.y
    found = Solutions(technique='Integración directa', constants=(C,))
    found.explicit = [primitive(problem.f, x) + C]
    return found.add('Integrar los dos lados', said(found, y), f'El lado derecho solo tiene {x}: basta una primitiva.')


def parted(f, x, y):
    """f as g(x)·h(y), or None."""
    f = sp.expand(f, power_base=False, deep=False) if not f.is_Mul else f
    f = sp.factor(sp.powsimp(f) if f.has(exp) else f)
    in_x, in_y = [], []
    for factor in Mul.make_args(f):
        base, power = factor.as_base_exp()
        pieces = (
            [exp(term) for term in Add.make_args(sp.expand(power))] if base is S.Exp1 and power.is_Add else [factor]
        )
        for piece in pieces:
            if piece.has(x) and piece.has(y):
                return None
            (in_y if piece.has(y) else in_x).append(piece)
    return Mul(*in_x), Mul(*in_y)


def separable(problem):
    x, y = problem.x, problem.y
    factors = parted(problem.f, x, y)
    if factors is None:
        return None
    g, h = factors
    numbers, rest = h.as_independent(y, as_Add=False)
    g, h = g * numbers, rest
    if g.could_extract_minus_sign() and len(Mul.make_args(h)) > 1:  # y(1 − y) reads better than −y(y − 1)
        turned = next((factor for factor in Mul.make_args(h) if factor.is_Add and factor.is_polynomial(y)), None)
        if turned is not None:
            g, h = -g, h / turned * sp.expand(-turned)
    found = Solutions(technique='Variables separables', constants=(C,))
    constants = [root for root in zeros_of(h, y, problem.f, x) if not root.has(x)]
    why = f'Se pasa a la izquierda lo que tiene {y}.'
    if constants:
        names = (
            (' e ' if y.name == 'y' else ' y ').join(singular_text(y, root) for root in constants)
            if len(constants) < 3
            else 'algunas constantes'
        )
        several = len(constants) > 1 or counter_of(constants[0])
        why = f'Al dividir entre {spoken(sp.fraction(h)[0])} se {"apartan" if several else "aparta la solución"} {names}. Habrá que recuperarla{"s" if several else ""}.'
    found.add('Separar variables', f'{differential_latex(1 / h, y)} = {differential_latex(g, x)}', why)
    left, right = primitive(simplest(1 / h), y), primitive(g, x)
    return isolated_solutions(found, left, right, x, y, constants)


def zeros_of(h, y, *around):
    """The constant solutions: where h(y) is 0. An integer in them bears a name that nothing around has."""
    if not h.has(y):
        return []
    try:
        roots = solve_equation(h, S.Zero, Unknown(y), depth=1).roots
    except Exception:
        return []
    taken = {letter.name for letter in sp.Tuple(h, y, *around).free_symbols}
    n = sp.Symbol(next(name for name in 'nkmjpq' if name not in taken), integer=True)
    return [root.subs(Unknown.n, n) for root in roots if not root.has(sp.Float) and is_real_around(h, y, root)]


def is_real_around(h, y, root):
    """Whether h(y) is real beside every member of a family: √y·sen y is 0 at −π, but no solution passes there."""
    if not root.has(Unknown.n) or (h.free_symbols | root.free_symbols) - {y, Unknown.n}:
        return True
    beside = (root.subs(Unknown.n, k) + sp.Rational(1, 100) for k in (-3, -1, 1, 3))
    return all(sp.im(h.subs(y, place).evalf()) == 0 for place in beside)


def differential_latex(factor, variable):
    above, below = sp.fraction(sp.together(factor))
    if above.could_extract_minus_sign() and below == 1 and above.is_Add:
        above, below = sp.expand(above), below
    d = f'd{L(variable)}'
    top = d if above == 1 else rf'{factor_latex(above) if above.is_Add else L(above)}\,{d}'
    if above == -1:
        top = f'-{d}'
    return top if below == 1 else rf'\frac{{{top}}}{{{L(below)}}}'
