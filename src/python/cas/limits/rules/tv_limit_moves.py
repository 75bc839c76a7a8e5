"""A move that carries a limit on, and what the moves ask of an expression."""

from dataclasses import dataclass

from sympy import Expr, Pow

from tv_core import to_latex as L
from tv_limit_values import Open, Way, tends


@dataclass(frozen=True)
class Move:
    """Lines that carry the main line on (title, LaTeX values, reason), and the expression whose limit is left."""

    lines: tuple
    then: Expr
    way: Way | None = None  # where the variable goes from here on, when that changed


def quotient(above, below):
    return L(above) if below == 1 else rf'\frac{{{L(above)}}}{{{L(below)}}}'


def goes_to_zero(f, way):
    try:
        return tends(f, way) == 0
    except Open:
        return False


def has_root(f, x):
    return any(power.exp.is_Rational and power.exp.q == 2 and power.has(x) for power in f.atoms(Pow))
