"""A matrix with letters, case by case: what holds in general, and what at each value that makes a minor 0."""

from dataclasses import dataclass, field

import sympy as sp
from sympy import S

from tv_board import LINE, rows, width
from tv_core import UserError, spoken, to_latex as L, to_text
from tv_equations import solve_equation
from tv_measure import vanishes
from tv_solutions import Unknown, in_order, listed


@dataclass
class Case:
    """`outcome` holds where the letters have these `values` and the two sides of each `excluded` pair differ."""

    values: dict
    matrix: sp.ImmutableMatrix
    outcome: sp.Basic
    minor: sp.ImmutableMatrix  # the outcome holds wherever its determinant is not 0
    excluded: list = field(default_factory=list)
    unstudied: list = field(default_factory=list)  # factors whose zeros have no case of their own

    @property
    def is_unconditional(self):
        return not self.values and not self.excluded

    def latex(self):
        return r',\ '.join(self._conditions(L, r'\ne'))

    def text(self):
        return ', '.join(self._conditions(to_text, '!='))

    def spoken(self):
        return listed(self._conditions(spoken, '≠'))

    def _conditions(self, write, differs):
        equal = [f'{write(letter)} = {write(value)}' for letter, value in self.values.items()]
        return equal + [f'{write(left)} {differs} {write(right)}' for left, right in self.excluded]


def cases_of(matrix, study, deep=True, values=None):
    """The general case first. `study(matrix)` gives (outcome, minor); without `deep` the exceptions are only named."""
    general = Case(values or {}, matrix, *study(matrix))
    determinant = general.minor.det(method='berkowitz')
    special = {}
    sources = [determinant, *(sp.denom(sp.together(entry)) for entry in matrix)]
    for factor in dict.fromkeys(factor for source in sources for factor in factors_of(source)):
        zeros = zeros_of(factor) if deep else None
        if zeros is None:
            general.excluded.append((factor, S.Zero))
            general.unstudied.append(factor)
        for letter, value in zeros or []:
            there = matrix.subs(letter, value).applyfunc(sp.expand)
            known = {
                **{other: sp.factor(old.subs(letter, value)) for other, old in general.values.items()},
                letter: value,
            }
            inner = [] if _is_undefined(there) else cases_of(there, study, deep, known)
            if not inner or not all(_agrees(general, case) for case in inner):
                general.excluded.append((factor, S.Zero) if sp.denom(value).free_symbols else (letter, value))
                special.update({frozenset(case.values.items()): case for case in inner})
    general.excluded.sort(key=lambda pair: place_of(*pair))
    return [general, *sorted(special.values(), key=lambda case: [place_of(*pair) for pair in case.values.items()])]


def factors_of(expression):
    """The factors of a numerator that hold letters and may be 0, each once."""
    above = sp.numer(sp.together(sp.trigsimp(expression) if expression.has(sp.sin, sp.cos) else expression))
    bases = [part.base if part.is_Pow and part.exp.is_positive else part for part in sp.Mul.make_args(sp.factor(above))]
    bases = [-base if base.could_extract_minus_sign() else base for base in bases]
    return [base for base in bases if base.free_symbols and base.is_zero is not False]


def zeros_of(factor):
    """The pairs (letter, value) that make a factor 0; None when they cannot be listed exactly."""
    letters = sorted(factor.free_symbols, key=str, reverse=True)
    if factor.has(sp.I):
        return None
    if len(letters) == 1:
        try:
            way = solve_equation(factor, S.Zero, Unknown(letters[0]))
        except UserError:
            return None
        exact = not (way.always or way.warnings or any(root.free_symbols or root.has(sp.Float) for root in way.roots))
        return [(letters[0], root) for root in in_order(way.roots)] if exact else None
    for letter in letters:
        if factor.is_polynomial(letter) and sp.degree(factor, letter) == 1:
            slope, start = sp.Poly(factor, letter).all_coeffs()
            if slope.is_number or start.is_number:
                return [(letter, sp.factor(-start / slope))]
    return None


def place_of(left, right):
    """Where a condition such as m ≠ 2 stands among others."""
    return str(left), float(right) if right.is_number else 0


def cases_latex(cases, lines_of):
    """Si a ≠ 1: …, each case under the other. `lines_of(case)` gives the lines of its outcome."""
    lines = []
    for case in cases:
        head, said = rf'\text{{Si }}{case.latex()}\text{{:}}', lines_of(case)
        if len(said) == 1 and width(head + said[0]) < LINE - 2:
            lines.append(rf'{head}\quad {said[0]}')
        else:
            lines += [head, *(rf'\quad {line}' for line in said)]
    return rows(*lines)


def cases_text(cases, text_of):
    return '; '.join(f'si {case.text()}: {text_of(case)}' for case in cases)


def unstudied_warnings(cases):
    factors = dict.fromkeys(factor for case in cases for factor in case.unstudied)
    said = [f'{spoken(factor)} = 0' for factor in factors]
    return [f'Si {listed(said, "o")}, hay que estudiarlo aparte: da valores a las letras.'] if said else []


def _is_undefined(value):
    return value.has(S.NaN, S.ComplexInfinity)


def _agrees(general, case):
    """Whether the general outcome is right in this case too."""
    expected = general.outcome.subs(case.values, simultaneous=True)
    if case.unstudied or _is_undefined(expected) or type(expected) is not type(case.outcome):
        return False
    if isinstance(expected, sp.MatrixBase):
        return all(vanishes(entry) for entry in expected - case.outcome)
    return expected == case.outcome
