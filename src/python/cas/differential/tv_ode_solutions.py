"""The solutions of a differential equation, and what all its methods need to find and to show them."""

from dataclasses import dataclass, field
from functools import lru_cache

import sympy as sp
from sympy import Abs, Add

from tv_board import rows
from tv_core import UserError, simplest, spoken, step, sym, to_latex as L
from tv_forms import effort
from tv_integral_moves import has_corners
from tv_patience import within
from tv_primitives import antiderivative
from tv_solutions import OR, equation, in_reading_order


@dataclass
class Solutions:
    """What solving a differential equation gives. `explicit` holds y = …; `implicit` a pair left = right in x, y and C."""

    steps: list = field(default_factory=list)
    explicit: list = field(default_factory=list)
    implicit: tuple = None
    parametric: list = field(default_factory=list)  # curves ((x, x(p)), (y, y(p))), with p = y′
    constants: tuple = ()
    singular: list = field(default_factory=list)  # solutions that no value of C gives; with an integer n, one for each
    technique: str = ''
    warnings: list = field(default_factory=list)
    many_through_a_point: bool = False  # the equation allows several slopes there
    roots_of_letters: bool = False  # whether the form depends on the letters being positive
    spans: list = field(default_factory=list)  # of particular ones: from where to where each holds, None for an open end
    nonzero: sp.Expr = sp.S.One  # where this is 0, letters and all, the solutions are others

    def add(self, title, latex, why=None):
        self.steps.append(step(title, latex, why))
        return self


@dataclass(frozen=True)
class FirstOrder:
    """M(x, y) + N(x, y)·y′ = 0, also as y′ = f(x, y); `y` is a plain symbol."""

    x: sp.Symbol
    y: sp.Symbol
    f: sp.Expr
    m: sp.Expr
    n: sp.Expr
    typed_differentials: bool = False

    @property
    def cleared(self):
        """M and N, without denominators where y′ was typed alone."""
        above, below = sp.fraction(sp.together(self.f))
        return (-above, below) if self.n == 1 and below.has(self.y) else (self.m, self.n)


C = sym('C')
PATIENCE = 2  # seconds for one integral
# Titles of steps that the conditions look for.
GENERAL = 'Solución general'
PARTICULAR_FORM = 'Forma de la particular'


def said(solutions, y):
    """The solutions as the answer shows them."""
    if solutions.implicit:
        parts = [equation(*solutions.implicit)]
    else:
        parts = [equation(y, value) for value in solutions.explicit]
    parts += [rf'\begin{{cases}}{equation(*a)}\\ {equation(*b)}\end{{cases}}' for a, b in solutions.parametric]
    parts += [singular_latex(y, value) for value in solutions.singular]
    line = OR.join(parts)
    return (
        line
        if len(parts) < 3 and len(line) < 120
        else rows(*(part + (r'\quad\text{o}' if part != parts[-1] else '') for part in parts))
    )


def counter_of(value):
    """The letter that stands for any integer in a solution: n in y = πn."""
    return next((letter for letter in value.free_symbols if letter.is_integer), None)


def members(values, counts):
    """The solutions one by one: of those with an integer, the ones that the counts give."""
    for value in values:
        n = counter_of(value)
        yield from [value] if n is None else (value.subs(n, count) for count in counts)


def singular_latex(y, value):
    n = counter_of(value)
    return equation(y, value) if n is None else rf'{L(y)} = {in_reading_order(value, L)}\;\left({L(n)}\text{{ entero}}\right)'


def singular_text(y, value, write=spoken):
    n = counter_of(value)
    return f'{y} = {in_reading_order(value, write)}' + (f' ({n} entero)' if n else '')


def primitive(f, x):
    """An antiderivative, in cases where f has corners; the integral itself where none is known."""
    positive = {letter: sp.Symbol(letter.name, positive=True) for letter in f.free_symbols | {x}}
    for letters in ({},) if has_corners(f) else ({}, positive):  # √(x·y) has one only where both are positive
        try:
            found = within(PATIENCE, lambda: antiderivative(f.subs(letters), x.subs(letters), constant=False)[0])
        except UserError:
            continue
        if found is None:
            break
        return found.subs({symbol: letter for letter, symbol in letters.items()})
    return sp.Integral(f, x)


def in_cases(expression):
    """A sum with its cases in one place, each worked out: eˣ times {e⁻ˣ if x ≤ 0, 2 − e⁻ˣ else} is {1 if x ≤ 0, 2eˣ − 1 else}."""
    if not expression.has(sp.Piecewise):
        return expression
    whole, cut = sp.sift(Add.make_args(sp.expand(expression)), lambda term: term.has(sp.Piecewise), binary=True)[::-1]
    folded = sp.piecewise_fold(Add(*cut))
    if not isinstance(folded, sp.Piecewise):
        return expression
    return Add(*whole) + sp.Piecewise(*((simplest(sp.powsimp(sp.expand(value))), case) for value, case in folded.args))


def derivatives(f, x, order):
    """f, f′, f″ … one at a time: SymPy rewrites the result when asked for several at once, which takes long."""
    found = [f]
    for _ in range(order):
        found.append(_slope(found[-1], x))
    return found


@lru_cache(maxsize=64)
def _slope(f, x):
    """Each check asks for the same ones again."""
    return sp.diff(f, x)


def in_few_waves(expression):
    """The shortest of its forms with sines, cosines and tangents: cos x·tan x is sen x, and 1/(1 + tan² x) is cos² x."""
    if not expression.has(sp.tan, sp.sin, sp.cos):
        return expression
    flat = sp.cancel(expression.replace(sp.tan, lambda angle: sp.sin(angle) / sp.cos(angle)))
    forms = [expression, flat, within(1, lambda: sp.trigsimp(expression), expression)]
    return min(forms, key=effort)


def without_bars(expression):
    return expression.replace(Abs, lambda inside: inside)
