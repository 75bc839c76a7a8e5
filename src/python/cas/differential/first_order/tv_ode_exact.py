"""Exact equations, and those that a factor makes exact."""

import sympy as sp
from sympy import S

from tv_board import equal, rows
from tv_core import same_value, simplest, to_latex as L
from tv_ode_integrating_factor import integral_latex
from tv_ode_isolating import exponential_of
from tv_ode_separable import zeros_of
from tv_ode_solutions import PATIENCE, C, Solutions, primitive, said
from tv_patience import within


def exact(problem):
    return _as_exact(problem, *problem.cleared, _with_differentials(problem, 'Ecuación exacta'))


def _with_differentials(problem, technique):
    found = Solutions(technique=technique, constants=(C,))
    m, n = problem.cleared
    if (m, n) != (problem.m, problem.n):
        sides = [rf'\left({L(side)}\right)d{L(letter)}' for side, letter in ((m, problem.x), (n, problem.y))]
        found.add('Pasar a diferenciales', f'{sides[0]} + {sides[1]} = 0', 'Se quita el denominador y se reúne todo a un lado.')
    return found


def crossed_derivatives(m, n, x, y):
    """∂M/∂y, ∂N/∂x and whether they are equal."""
    a, b = sp.expand(sp.diff(m, y)), sp.expand(sp.diff(n, x))
    return a, b, a == b or bool(same_value(a, b) and within(PATIENCE, lambda: sp.simplify(a - b)) == 0)


def _as_exact(problem, m, n, found):
    x, y = problem.x, problem.y
    crossed, _, are_equal = crossed_derivatives(m, n, x, y)
    if not are_equal:
        return None
    shown = L(crossed)
    found.add(
        'Comprobar que es exacta',
        rf'\begin{{aligned}}\frac{{\partial}}{{\partial {L(y)}}}\left({L(m)}\right) &= {shown}\\[4pt] '
        rf'\frac{{\partial}}{{\partial {L(x)}}}\left({L(n)}\right) &= {shown}\end{{aligned}}',
        'Si las derivadas cruzadas coinciden, los dos coeficientes son las parciales de una misma función F.',
    )
    partial = sp.expand(primitive(m, x))
    rest = simplest(sp.expand(n - sp.diff(partial, y)))
    if rest.has(x):
        rest = sp.simplify(rest)
        if rest.has(x):
            return None
    found.add(
        f'Integrar respecto de {x}',
        rf'F = {L(partial)} + \varphi({L(y)})',
        f'La parcial de F respecto de {x} es el coeficiente de d{x}. La «constante» puede depender de {y}.',
    )
    phi = primitive(rest, y) if rest != 0 else S.Zero
    found.add(
        'Hallar φ',
        rows(
            (
                rf"{L(sp.diff(partial, y))} + \varphi'({L(y)}) = {L(n)}"
                if sp.diff(partial, y) != 0
                else rf"\varphi'({L(y)}) = {L(n)}"
            ),
            rf'\varphi({L(y)}) = {L(phi)}',
        ),
        f'La parcial de F respecto de {y} es el coeficiente de d{y}.',
    )
    found.implicit = (partial + phi, C)
    return found.add(
        'Solución implícita', said(found, y), 'La ecuación dice dF = 0: F no cambia a lo largo de cada solución.'
    )


def factor_rate(problem):
    """(letter, μ′/μ) of an integrating factor μ that depends on one letter only, or None."""
    (m, n), x, y = problem.cleared, problem.x, problem.y
    gap = sp.diff(m, y) - sp.diff(n, x)
    for letter, other, ratio in ((x, y, sp.cancel(gap / n)), (y, x, sp.cancel(-gap / m) if m != 0 else y * x)):
        if not ratio.has(other):
            return letter, ratio
    return None


def with_factor(problem):
    rate = factor_rate(problem)
    if rate is None:
        return None
    letter, ratio = rate
    mu = exponential_of(primitive(ratio, letter))
    found, (m, n) = _with_differentials(problem, 'Factor integrante'), problem.cleared
    found.add(
        'Factor integrante',
        equal(r'\mu', rf'e^{{{integral_latex(simplest(ratio), letter)}}}', L(mu)),
        f'Las derivadas cruzadas no coinciden, pero su diferencia deja un factor que solo depende de {letter}.',
    )
    if letter == problem.y:
        found.singular = [root for root in zeros_of(1 / mu, letter, m, n) if m.subs(letter, root) == 0]
    return _as_exact(problem, sp.expand(mu * m), sp.expand(mu * n), found)
