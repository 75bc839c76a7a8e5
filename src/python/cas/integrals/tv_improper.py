"""What makes an integral improper, limits that oscillate, and numerical values when no formula helps."""

import heapq
import math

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


def adaptive_quad(function, a, b):
    """The integral between two numbers with at least ten right digits, or None. Corners cost only more halvings."""
    if not (a.is_number and b.is_number and a.is_finite and b.is_finite and a.is_real and b.is_real):
        return None

    def piece(start, end):
        middle, half = (start + end) / 2, (end - start) / 2
        fine = rough = 0.0
        for node, weight, gauss in _KRONROD:
            for point in {middle - half * node, middle + half * node}:
                value = function(point)
                if value is None or isinstance(value, complex):
                    raise ValueError
                fine += weight * value
                rough += gauss * value
        return abs(fine - rough) * abs(half), start, end, fine * half

    try:
        ends = [float(a) + (float(b) - float(a)) * k / 8 for k in range(9)]
        pieces = [(-math.inf, *piece(*span)[1:]) for span in zip(ends, ends[1:])]
        for _ in range(1500):
            total = math.fsum(part[3] for part in pieces)
            if -math.fsum(part[0] for part in pieces) <= 1e-13 * max(abs(total), 1e-3):
                return total
            _, start, end, value = heapq.heappop(pieces)
            middle = (start + end) / 2
            halves = piece(start, middle), piece(middle, end)
            # Beside a corner the two rules may agree by chance: the halves must agree with the whole too.
            change = abs(halves[0][3] + halves[1][3] - value)
            for error, *rest in halves:
                heapq.heappush(pieces, (-max(error, change), *rest))
    except (ValueError, ArithmeticError):
        pass
    return None


# Gauss–Kronrod, 7 and 15 points (QUADPACK): node, weight of the 15, weight of the 7.
_KRONROD = (
    (0.991455371120812639206854697526329, 0.022935322010529224963732008058970, 0),
    (0.949107912342758524526189684047851, 0.063092092629978553290700663189204, 0.129484966168869693270611432679082),
    (0.864864423359769072789712788640926, 0.104790010322250183839876322541518, 0),
    (0.741531185599394439863864773280788, 0.140653259715525918745189590510238, 0.279705391489276667901467771423780),
    (0.586087235467691130294144691858729, 0.169004726639267902826583426598550, 0),
    (0.405845151377397166906606412076961, 0.190350578064785409913256402421014, 0.381830050505118944950369775488975),
    (0.207784955007898467600689403773245, 0.204432940075298892414161999234649, 0),
    (0.0, 0.209482141084727828012999174891714, 0.417959183673469387755102040816327),
)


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
