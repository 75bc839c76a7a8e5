"""∫ dx/(ax² + bx + c) with letters: an arctangent where the denominator has no roots, logarithms where it has two."""

from itertools import product

import sympy as sp
from sympy import S

from tv_board import equal
from tv_conditions import written
from tv_core import spoken, step, to_latex as L
from tv_integral_moves import integral
from tv_integral_table import quadratic
from tv_primitives import differentiates_back


def by_discriminant(f, x):
    """(primitive, steps, sentence): the case without roots, and a sentence that tells all cases. None for other functions."""
    above, below = sp.fraction(sp.together(f))
    found = quadratic(below, x)
    if not found or not above.is_polynomial(x):
        return None
    whole, above = sp.div(above, below, x)
    a, b, c = found
    scale = 1 if all(number.q == 1 for number in (b / 2).expand().atoms(sp.Rational)) else 2
    gap, u = sp.expand(scale**2 * (a * c - b**2 / 4)), sp.expand(scale * (a * x + b / 2))  # scale²·a·(ax² + bx + c) = u² + gap
    if not gap.free_symbols or gap.is_nonnegative or gap.is_nonpositive:
        return None
    m, n = above.coeff(x, 1), above.coeff(x, 0)
    root, other = sp.sqrt(gap), sp.sqrt(-gap)
    logarithm = m / (2 * a) * sp.log(below if a.is_positive else sp.Abs(below))
    rest = sp.factor(n - m * b / (2 * a))
    beside = sp.integrate(whole, x)
    without = beside + logarithm + rest * scale * sp.atan(u / root) / root
    with_two = beside + m / (2 * a) * sp.log(sp.Abs(below)) + rest * scale * (sp.log(sp.Abs(u - other)) - sp.log(sp.Abs(u + other))) / (2 * other)
    if not (_holds(without, f, x, gap, 1) and _holds(with_two, f, x, gap, -1)):
        return None
    condition = spoken(where_it_is(gap, sp.Gt))
    two_roots = ' y '.join([spoken(where_it_is(gap, sp.Lt)), *([f'{spoken(a)} ≠ 0'] if a.free_symbols else [])])
    told = f'La primitiva vale si {condition}. Si {two_roots}, es {spoken(with_two)} + C.'
    one_root = beside + m / a * sp.log(sp.Abs(u)) - rest * scale / u
    letters = gap.free_symbols
    zeros = [{letter: zero} for letter in letters for zero in sp.solve(gap, letter) if zero.is_real] if len(letters) == 1 else [{}]
    for zero in zeros:
        equality = ' y '.join(f'{spoken(letter)} = {spoken(value)}' for letter, value in zero.items()) or spoken(where_it_is(gap, sp.Eq))
        told += f' Si {equality}, es {spoken(sp.factor_terms(one_root.subs(zero)))} + C.'
    divided = equal(L(f), rf'{L(whole)} + {L(above / below)}')
    steps = [
        *([step('Dividir los polinomios', divided, 'Cociente más resto partido por el denominador.')] if whole else []),
        step('Discriminante', equal(r'\Delta', L(sp.expand(b**2 - 4 * a * c))), 'De su signo dependen las raíces del denominador.'),
        step(
            'Completar el cuadrado',
            equal(L(below) if scale**2 * a == 1 else L(scale**2 * a) + rf'\left({L(below)}\right)', f'{L(u**2)} + {L(gap)}'),
            f'Si {condition}, es Δ < 0: el denominador no tiene raíces.',
        ),
        step('Integral inmediata', equal(integral(f, x), L(without) + ' + C'), '∫du/(u² + p²) = (1/p)·arctan(u/p).'),
    ]
    return without, steps, told


def where_it_is(gap, relation):
    """gap > 0 in its shortest form: k > 4, b² < 4c."""
    gap = gap.primitive()[1]
    letters = gap.free_symbols
    if len(letters) == 1 and sp.LC(gap) < 0:
        gap, relation = -gap, {sp.Gt: sp.Lt, sp.Lt: sp.Gt}.get(relation, relation)
    if len(letters) == 1 and sp.degree(gap, *letters) > 1 and relation is not sp.Eq:
        found = sp.solve_univariate_inequality(relation(gap, 0), *letters)
        return found.xreplace({side: side.canonical for side in found.atoms(sp.core.relational.Relational)})
    return written(gap, relation)


def _holds(F, f, x, gap, sign):
    """Whether F′ = f for some values of the letters with which the gap has that sign."""
    letters, checked = sorted(f.free_symbols - {x}, key=str), 0
    near = (S(13) / 10, S(-7) / 10, S(37) / 10, S(-27) / 10, S(1) / 5, S(61) / 10)
    for size, numbers in product((1, 10, 100, S(1) / 10, 1000), product(near, repeat=len(letters))):
        values = {letter: size * number for letter, number in zip(letters, numbers)}
        if gap.subs(values) * sign > 0:
            if not differentiates_back(F.subs(values), f.subs(values), x):
                return False
            checked += 1
        if checked == 3:
            break
    return checked > 0
