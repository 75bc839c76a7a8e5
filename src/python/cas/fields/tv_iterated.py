"""Iterated integrals over finite limits: a number that has settled, and a closed form where one comes in time.

`limits` are (variable, lower, upper), innermost first as in SymPy; a limit may hold the variables further out.
"""

import heapq
import math
from dataclasses import dataclass
from itertools import product

import sympy as sp

from tv_core import UserError, to_latex as L, value_at
from tv_definite import by_general_algorithm, worked
from tv_forms import shortest_number
from tv_patience import within
from tv_values import has_value, with_real_roots


class Unsettled(UserError):
    """Refining did not lead to a number."""


@dataclass(frozen=True)
class Estimate:
    """A value by quadrature. Its `size`, about the integral of |f|, is what differences are measured against."""

    value: float
    size: float

    def __add__(self, other):
        return _rounded(self.value + other.value, self.size + other.size)

    def agrees(self, number):
        return isinstance(number, (int, float)) and abs(number - self.value) <= 10 * TOLERANCE * self.size


TOLERANCE = 1e-8
MOST_EVALUATIONS = 1_000_000


def numeric_iterated(f, limits):
    """The Estimate of the integral, by adaptive Gauss–Kronrod in each variable. Raises Unsettled."""
    if f == 0:
        return Estimate(0.0, 0.0)
    variables = [variable for variable, _, _ in reversed(limits)]
    integrand = compiled(f, variables)
    ends = [compiled(sp.Tuple(lo, hi), variables[:k]) for k, (_, lo, hi) in enumerate(reversed(limits))]
    # Terms that cancel leave noise, which would never settle if it were measured against itself.
    sizes = sorted(found[1] for at in sample_points(limits, 2) if (found := value_and_size(f, at)))
    floor = 1e-4 * sizes[len(sizes) // 2] if sizes else 0.0
    evaluations = 0

    def over(outer):
        def innermost(x):
            nonlocal evaluations
            evaluations += 1
            value = float(integrand(*outer, x))
            return value, abs(value) + floor

        if evaluations > MOST_EVALUATIONS:
            raise Unsettled(_UNRELIABLE)
        is_last = len(outer) == len(limits) - 1
        lo, hi = map(float, ends[len(outer)](*outer))
        inner = innermost if is_last else lambda x: over((*outer, x))
        return _settled(inner, lo, hi, _FIRST_PANELS.get(len(limits), 1), 40 if outer else 2000)

    try:
        value, size = over(())
        if evaluations and not size and f.has(sp.exp):  # it underflowed at every node: its peak lies between them
            raise FloatingPointError
        return _rounded(value, size)
    except (ValueError, TypeError, NameError):
        raise Unsettled('El integrando o sus límites no tienen valor real en toda la región.') from None
    except ArithmeticError:
        raise Unsettled(_UNRELIABLE) from None


def exact_iterated(f, limits):
    """The closed form, or None. Unchecked and unbounded: call it `within` a time, and ask an Estimate whether it `agrees`."""
    for k, (x, lo, hi) in enumerate(limits):
        f = without_bars(f, limits[k:])
        f = _integrated(sp.factor_terms(f), x, lo, hi)
        if f is None:
            return None
    return shortest_number(f)


def iterated_latex(f, limits):
    signs = ''.join(rf'\int_{{{L(lo)}}}^{{{L(hi)}}}' for _, lo, hi in reversed(limits))
    body = rf'\left({L(f)}\right)' if f.is_Add or f.could_extract_minus_sign() else L(f)
    return f'{signs} {body}' + ''.join(rf'\,d{L(x)}' for x, _, _ in limits)


def sample_points(limits, count=4, shares=None):
    """Points {variable: float} spread through the region, `count` along each variable, or at these shares of its range."""
    points = []
    for chosen in product(shares or [(k + 0.4137) / count for k in range(count)], repeat=len(limits)):
        at = {}
        for (x, lo, hi), share in zip(reversed(limits), chosen):
            start, end = value_at(lo, at), value_at(hi, at)
            if not all(isinstance(value, (int, float)) for value in (start, end)):
                break
            at[x] = start + (end - start) * share
        else:
            points.append(at)
    return points


def sign_on(expression, limits):
    """1 or −1 when it keeps that sign at points all over the region, 0 when it is zero there; else None."""
    shares = (0.003, 0.11, 0.29, 0.47, 0.63, 0.83, 0.997)
    found = [value_and_size(expression, at) for at in sample_points(limits, shares=shares)]
    if not any(found):
        return None
    signs = {1 if value > 0 else -1 for value, size in filter(None, found) if abs(value) > 1e-12 * size}
    return None if len(signs) > 1 else sum(signs)


def without_bars(f, limits):
    """f with ±g for each |g| whose sign does not seem to change in the region."""
    return f.replace(sp.Abs, lambda g: sign * g if (sign := sign_on(g, limits)) else sp.Abs(g))


def value_and_size(expression, at):
    """The real value at a point, and what it would be if no terms cancelled. None where it has no real value."""
    known = {}

    def measure(part):
        if part not in known:
            if part.is_Add or part.is_Mul:
                join = sum if part.is_Add else math.prod
                known[part] = tuple(map(join, zip(*map(measure, part.args))))
            elif part.is_Pow and part.exp.is_Integer and part.exp > 0:
                known[part] = tuple(number ** int(part.exp) for number in measure(part.base))
            else:
                value = float(value_at(part, at))
                known[part] = value, abs(value)
        return known[part]

    try:
        value, size = measure(expression)
    except (TypeError, OverflowError):
        return None
    return (value, size) if math.isfinite(size) else None


def compiled(expression, variables):
    """A Python function of floats, which raises or gives a complex number where there is no real value."""
    functions = {'factorial': lambda x: math.gamma(x + 1)}
    return sp.lambdify(variables, with_real_roots(expression), [functions, 'math'], cse=True, docstring_limit=0)


# By the number of variables: a narrow peak slips between the nodes of one panel, and few variables can afford more.
_FIRST_PANELS = {1: 64, 2: 4}
_UNRELIABLE = 'La cuadratura no se estabiliza: la integral diverge, o su valor numérico no es fiable.'


def _rounded(value, size):
    return Estimate(0.0 if abs(value) <= 1e-11 * size else value, size)


def _integrated(f, x, lo, hi):
    """Terms with the same part in x share one integral, which is then mostly one between numbers."""
    factor, rest = f.as_independent(x, as_Add=False)
    if rest.is_polynomial(x):
        primitive = sp.Poly(rest, x).integrate().as_expr()
        return factor * (primitive.subs(x, hi) - primitive.subs(x, lo))
    parts = {}
    for term in sp.Add.make_args(sp.expand(rest)):
        outside, inside = sp.factor_terms(term).as_independent(x, as_Add=False)
        parts[inside] = parts.get(inside, 0) + outside
    values = []
    for inside, outside in parts.items():
        value = _single(inside, x, lo, hi)
        if value is None:
            whole = _single(rest, x, lo, hi) if len(parts) > 1 else None
            return None if whole is None else factor * whole
        values.append(outside * value)
    return factor * sp.Add(*values)


def _single(f, x, lo, hi):
    is_wave = all(part.args[0] == x for part in f.atoms(sp.sin, sp.cos)) and f.is_polynomial(sp.sin(x), sp.cos(x))
    if is_wave or f.is_polynomial(x) or f.free_symbols - {x} or not (lo.is_number and hi.is_number):
        return by_general_algorithm(f, x, lo, hi, 10)
    try:
        value = within(10, lambda: worked(f, x, lo, hi).value)
    except UserError:
        return None
    return value if value is not None and has_value(value) and not value.has(sp.Float) else None


def _settled(g, lo, hi, first_panels, more_panels):
    """(value, size) of ∫ g, where g gives such pairs too."""
    width = hi - lo

    def eased(s):  # lingers at the ends, where 1/√x and the like become smooth
        value, size = g(lo + width * s * s * (3 - 2 * s))
        weight = 6 * width * s * (1 - s)
        return value * weight, size * abs(weight)

    if not width:
        return 0.0, 0.0
    found = _refined(g, lo, hi, first_panels, 11) or _refined(eased, 0.0, 1.0, first_panels, more_panels + 60)
    if not found:
        raise ArithmeticError
    return found


def _refined(g, lo, hi, first_panels, more_panels):
    """Halves the worst panel until the error is small; None when it does not get so."""
    faults = 0

    def panel(a, b):
        nonlocal faults
        try:
            return _kronrod(g, a, b)
        except (ArithmeticError, ValueError):  # at a single point it does no harm, once that is the end of a panel
            faults += 1
            if faults > 4:
                raise
            return -math.inf, a, b, 0.0, 0.0

    cuts = [lo + (hi - lo) * k / first_panels for k in range(first_panels)] + [hi]
    panels = sorted(map(panel, cuts, cuts[1:]))
    while len(panels) <= first_panels + more_panels:
        error, _, _, value, size = map(math.fsum, zip(*panels))
        if -error <= TOLERANCE * size:
            return value, size
        _, a, b, _, _ = heapq.heappop(panels)
        if abs(b - a) < 1e-13 * abs(hi - lo):
            return None
        heapq.heappush(panels, panel(a, (a + b) / 2))
        heapq.heappush(panels, panel((a + b) / 2, b))
    return None


def _kronrod(g, a, b):
    """(−error, a, b, value, size): the worst panel sorts first."""
    middle, half = (a + b) / 2, (b - a) / 2
    fine = coarse = total = 0.0
    for node, weight, gauss_weight in _NODES:
        value, size = g(middle + half * node)
        fine += weight * value
        coarse += gauss_weight * value
        total += weight * size
    if not math.isfinite(total):
        raise OverflowError
    return -abs(half * (fine - coarse)), a, b, half * fine, abs(half) * total


# The 7-point Gauss–Legendre rule and its 15-point Kronrod extension: node, Kronrod weight, Gauss weight.
_HALF = (
    (0.991455371120812639, 0.022935322010529225, 0.0),
    (0.949107912342758525, 0.063092092629978553, 0.129484966168869693),
    (0.864864423359769073, 0.104790010322250184, 0.0),
    (0.741531185599394440, 0.140653259715525919, 0.279705391489276668),
    (0.586087235467691130, 0.169004726639267903, 0.0),
    (0.405845151377397167, 0.190350578064785410, 0.381830050505118945),
    (0.207784955007898468, 0.204432940075298892, 0.0),
)
_NODES = (*_HALF, (0.0, 0.209482141084727828, 0.417959183673469388), *((-x, k, g) for x, k, g in _HALF))
