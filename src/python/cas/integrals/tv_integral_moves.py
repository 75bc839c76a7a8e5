"""What a method of integration answers, and how integrals and differentials are written."""

from dataclasses import dataclass, replace

import sympy as sp
from sympy import S

from tv_board import LINE, rows, width
from tv_core import factor_latex, fresh_letter, to_latex as L
from tv_corners import WITH_CORNERS
from tv_forms import fraction

# Titles of steps, or how they begin: what tells the story short and what names its techniques look for them.
BY_PARTS = 'Integración por partes'
CHOOSE_PARTS = 'Elegir u y dv'
FIND_PARTS = 'Hallar du y v'
NEW_VARIABLE = 'Cambio de variable'
COMPLETE_SQUARE = 'Completar el cuadrado'
TRIANGLE = 'Cambio trigonométrico'
CHANGE_TO = 'Cambio'  # t = tan x, t = tan(x/2)
KEEP_ONE = 'Separar un'  # seno, coseno
DOUBLE_ANGLE = 'Ángulo doble'
REDUCTION = 'Fórmula de reducción'


@dataclass(frozen=True)
class Move:
    """∫f = done + the sum of the integrals in `rest`. `title` and `why` belong to the line that says so."""

    title: str
    why: str = ''
    done: sp.Expr = S.Zero
    rest: tuple = ()  # (factor in front, integrand)
    aside: tuple = ()  # steps told before that line
    method: str = ''

    def times(self, number):
        return replace(self, done=number * self.done, rest=tuple((number * scale, f) for scale, f in self.rest))


@dataclass(frozen=True)
class Change:
    """∫f dx = factor · ∫ integrand du."""

    u: sp.Symbol
    factor: sp.Expr
    integrand: sp.Expr
    back: object  # antiderivative in u → antiderivative in x
    aside: tuple = ()
    title: str = 'Escribir todo en u'
    why: str = ''
    method: str = 'change'
    told: str = ''  # the change inside a sentence: u = x² + 1

    def times(self, number):
        return replace(self, factor=number * self.factor)


def slope(f, x):
    """f′ between its jumps. SymPy writes that of ln|u| with signs and bars, and knows none of a whole part."""
    apart = {
        part: sp.Dummy(real=True)
        for part in f.atoms(sp.log, sp.floor, sp.ceiling)
        if part.has(x) and (not isinstance(part, sp.log) or isinstance(part.args[0], sp.Abs))
    }
    plain = f.xreplace(apart)
    total = plain.diff(x)
    for part, level in apart.items():
        if isinstance(part, sp.log) and plain.has(level):
            inner = part.args[0].args[0]
            total += plain.diff(level) * slope(inner, x) / inner
    return total.xreplace({level: part for part, level in apart.items()})


def has_corners(f):
    """Whether |u|, max, a whole part or the like stands in f. The bars of ln|u| make no corner."""
    return without_bars(f).has(*WITH_CORNERS)


def without_bars(f):
    """ln u for ln|u|, which SymPy would take apart into cases."""
    return f.replace(
        lambda part: isinstance(part, sp.log) and isinstance(part.args[0], sp.Abs),
        lambda part: sp.log(part.args[0].args[0]),
    )


def integral(f, x, lower=None, upper=None):
    """LaTeX of an integral: the differential stands in the numerator when that is 1."""
    limits = rf'_{{{L(lower)}}}^{{{L(upper)}}}' if lower is not None else ''
    above, below = fraction(f)
    if above == 1 and below != 1:
        return rf'\int{limits} \frac{{d{L(x)}}}{{{L(below)}}}'
    if f == 1:
        return rf'\int{limits} d{L(x)}'
    return rf'\int{limits} {factor_latex(f)}\, d{L(x)}'


def equal_pair(first, second):
    line = rf'{first},\quad {second}'
    return line if width(line) <= LINE else rows(first, second)


def differential(slope, x):
    above, below = fraction(slope)
    if below == 1:
        return f'd{L(x)}' if slope == 1 else rf'-d{L(x)}' if slope == -1 else rf'{bracketed(slope)}\, d{L(x)}'
    sign, above = ('-', -above) if above.could_extract_minus_sign() else ('', above)
    return rf'{sign}\frac{{{"" if above == 1 else bracketed(above) + chr(92) + ","}d{L(x)}}}{{{L(below)}}}'


def bracketed(expression):
    return rf'\left({L(expression)}\right)' if expression.is_Add else L(expression)


def fresh(x):
    return fresh_letter('uvwzsq', x)
