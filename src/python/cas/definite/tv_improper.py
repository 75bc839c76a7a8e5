"""What makes an integral improper, limits that oscillate, and numerical values when no formula helps."""

import mpmath
import sympy as sp
from sympy import S

from tv_core import result, to_text

# Words for the side from which a limit is taken → SymPy's direction.
SIDES = {
    '+-': '+-',
    '': '+-',
    '+': '+',
    'right': '+',
    'derecha': '+',
    'der': '+',
    '-': '-',
    'left': '-',
    'izquierda': '-',
    'izq': '-',
}


def oscillates(limit, input_latex, lead='El límite no existe'):
    """The answer for a limit that swings between two values for ever; None for any other."""
    if not isinstance(limit, sp.AccumBounds):
        return None
    warning = f'{lead}: la función oscila entre {to_text(limit.min)} y {to_text(limit.max)}.'
    return result(
        S.NaN, latex=r'\text{no existe}', text='undefined', numeric=False, inputLatex=input_latex, warnings=[warning]
    )


def singular_points(expression, variable, a, b):
    """The points strictly between a and b where the expression is not continuous, in order."""
    try:
        lo, hi = (b, a) if (b - a).is_negative else (a, b)
        span = sp.Interval.open(lo, hi)
        gaps = span - sp.calculus.util.continuous_domain(expression, variable, span)
        if not gaps.is_FiniteSet:
            return []
        return sorted(gaps, key=lambda point: float(point))
    except Exception:
        return []


def quad(expression, variable, a, b):
    """The numerical value of the definite integral as text, or None."""
    try:
        value = sp.Integral(expression, (variable, a, b)).evalf(15)
        if value.is_number and not value.has(sp.Integral):
            return to_text(value)
    except Exception:
        pass
    try:
        function = sp.lambdify(variable, expression, 'mpmath')
        return to_text(sp.Float(mpmath.quad(function, [float(a), float(b)])))
    except Exception:
        return None
