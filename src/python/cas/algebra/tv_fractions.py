"""Partial fractions, as they are found on the board: plant the fractions, clear denominators, find the letters."""

from dataclasses import dataclass

import sympy as sp
from sympy import Add, Mul, Poly, Pow

from tv_board import equal, rows
from tv_core import spoken, step, to_latex as L
from tv_forms import fraction
from tv_print import sum_of

LETTERS = 'ABCDEFGHIJKLMNOP'
DIVIDE = 'Dividir'
PLANT = 'Plantear las fracciones'


@dataclass(frozen=True)
class Fractions:
    """A quotient of polynomials split up: `whole` + the sum of `parts`."""

    whole: sp.Expr
    parts: tuple
    steps: tuple

    @property
    def total(self):
        return Add(self.whole, *self.parts)


def split_fraction(f, x, sums_up=True):
    """The partial fractions of f, or None when it is no quotient of polynomials or has a single factor below.

    With `sums_up` the last step writes the whole equality; an integral goes on with the fractions instead.
    """
    above, below = fraction(sp.together(f))
    if not (below.has(x) and above.is_polynomial(x) and below.is_polynomial(x)):
        return None
    above, below = Poly(above, x), Poly(below, x)
    common = above.gcd(below)
    above, below = above.quo(common), below.quo(common)
    steps = []
    whole, above = above.div(below)
    if whole.as_expr() != 0:
        steps.append(
            step(
                DIVIDE,
                equal(L(f), sum_of([L(whole.as_expr()), L(above.as_expr() / below.as_expr())])),
                'El grado de arriba no es menor que el de abajo: primero se divide.',
            )
        )
    scale, factors = sp.factor_list(below.as_expr(), x)
    if above.is_zero or (len(factors) == 1 and (factors[0][1] == 1 or above.degree() == 0)):
        part = above.as_expr() / below.as_expr()
        return Fractions(whole.as_expr(), (part,) if part else (), tuple(steps)) if whole.as_expr() != 0 else None
    factors = sorted(factors, key=lambda item: _place(item[0], x))
    factored = Mul(*(Pow(factor, times) for factor, times in factors))
    if scale != 1:
        above = Poly(above.as_expr() / scale, x)
    proper = above.as_expr()
    if L(factored) != L(fraction(f)[1]) and L(factored) != L(below.as_expr()):
        steps.append(step('Factorizar el denominador', equal(L(sp.expand(below.as_expr() / scale)), L(factored))))

    planted = _plant(factors, x)
    unknowns = [letter for numerator, _ in planted for letter in numerator.free_symbols - {x} if letter.name in LETTERS]
    unknowns.sort(key=lambda letter: letter.name)
    source = f if whole.is_zero and scale == 1 and common.is_one else proper / sp.expand(factored)
    shape = sum_of([rf'\frac{{{L(numerator)}}}{{{L(denominator)}}}' for numerator, denominator in planted])
    repeated = any(times > 1 for _, times in factors)
    why = (
        'Un factor repetido aporta una fracción por cada potencia.'
        if repeated
        else 'Cada factor distinto aporta una fracción sencilla.'
    )
    if any(sp.degree(factor, x) == 2 for factor, _ in factors):
        why = 'Sobre un factor de segundo grado sin raíces va un numerador de primer grado.'
    steps.append(step(PLANT, equal(L(source), shape), why))

    cleared = [(numerator, factored / denominator) for numerator, denominator in planted]
    steps.append(
        step(
            'Quitar denominadores',
            equal(L(proper), sum_of([_times(a, b) for a, b in cleared])),
            f'Se multiplica todo por {spoken(factored)}.' if len(spoken(factored)) < 30 else None,
        )
    )
    values = _solve(proper, cleared, unknowns, x, steps)
    parts = tuple(
        sp.factor_terms(numerator.subs(values)) / denominator
        for numerator, denominator in planted
        if numerator.subs(values) != 0
    )
    if len(parts) == 1:
        return None
    found = Fractions(whole.as_expr(), parts, tuple(steps))
    if sums_up:
        steps.append(step('Sustituir', equal(L(f), written(found))))
        found = Fractions(found.whole, parts, tuple(steps))
    return found


def written(fractions):
    """The fractions one after another, in the order in which they were planted."""
    parts = [L(fractions.whole)] if fractions.whole != 0 else []
    return sum_of([*parts, *(L(part) for part in fractions.parts)])


def _place(factor, x):
    """x first, then positive roots, negative ones, and the factors without roots."""
    if sp.degree(factor, x) > 1:
        return 3, 0, str(factor)
    root = -factor.subs(x, 0) / factor.coeff(x)
    if not root.is_number:
        return 2, 0, str(factor)
    return (0 if root == 0 else 1 if root > 0 else 2), abs(root), str(factor)


def _plant(factors, x):
    """(numerator with letters, denominator) for each fraction."""
    letters = iter(sp.symbols(' '.join(LETTERS), real=True))
    planted = []
    for factor, times in factors:
        for power in range(1, times + 1):
            numerator = next(letters)
            for _ in range(int(sp.degree(factor, x)) - 1):
                numerator = sp.expand(numerator * x) + next(letters)
            planted.append((numerator, Pow(factor, power)))
    return planted


def _solve(proper, cleared, unknowns, x, steps):
    """Finds the letters: at the roots of the linear factors first, the rest by comparing coefficients."""
    right = Add(*(a * b for a, b in cleared))
    values, shown = {}, []
    roots = dict.fromkeys(
        root
        for _, cofactor in cleared
        for root in sp.roots(Poly(cofactor, x), filter='Q' if not proper.free_symbols - {x} else None)
    )
    for root in roots:
        side = sp.expand(right.subs(x, root))
        letters = side.free_symbols & set(unknowns)
        if len(letters) == 1 and not letters & set(values):
            letter = letters.pop()
            value = proper.subs(x, root)
            values[letter] = sp.cancel(value / side.coeff(letter))
            shown.append((root, value, side, letter))
    shown.sort(key=lambda item: item[3].name)
    if shown:
        lines = [rf'{L(x)} = {L(root)}:\quad {L(value)} = {L(side)}' for root, value, side, _ in shown]
        if any(side != letter for *_, side, letter in shown):
            lines.append(r',\quad '.join(f'{letter} = {L(values[letter])}' for letter in sorted(values, key=str)))
        steps.append(
            step(
                f'Hallar {_listed(values)}',
                rows(*lines),
                f'La igualdad vale para todo {x}. Se eligen los valores que anulan un paréntesis.',
            )
        )
    missing = [letter for letter in unknowns if letter not in values]
    if missing:
        difference = Poly(right - proper, x)
        equations = [
            (degree[0], coefficient)
            for degree, coefficient in difference.terms()
            if coefficient.free_symbols & set(missing)
        ]
        solution = sp.solve([coefficient.subs(values) for _, coefficient in equations], missing, dict=True)[0]
        needed, known = [], set()
        for degree, coefficient in equations:
            fresh = coefficient.free_symbols & set(missing) - known
            if fresh:
                known |= fresh
                needed.append(equal(L(Poly(proper, x).coeff_monomial(x**degree)), L(sp.expand(right).coeff(x, degree))))
        if len(needed) < len(missing):
            needed = [
                equal(L(Poly(proper, x).coeff_monomial(x**degree)), L(sp.expand(right).coeff(x, degree)))
                for degree, _ in equations
            ]
        answers = r',\quad '.join(f'{letter} = {L(solution[letter])}' for letter in missing)
        if len(needed) == 1 and L(missing[0]) == needed[0].rpartition('= ')[2]:
            formula = answers
        elif len(needed) == 1:
            formula = rf'{needed[0]} \;\Rightarrow\; {answers}'
        else:
            formula = rows(*needed, answers)
        values.update(solution)
        steps.append(
            step(f'Hallar {_listed(missing)}', formula, f'Se comparan los coeficientes de las mismas potencias de {x}.')
        )
    return values


def _listed(letters):
    names = sorted(str(letter) for letter in letters)
    return names[0] if len(names) == 1 else ', '.join(names[:-1]) + ' y ' + names[-1]


def _times(a, b):
    if b == 1:
        return L(a)
    first = rf'\left({L(a)}\right)' if a.is_Add else L(a)
    return f'{first} {L(b)}' if not b.is_Add else rf'{first} \left({L(b)}\right)'
