"""The numerical value of a definite integral: what exact answers are checked against, and the answer where there is none."""

import heapq
import math

import mpmath
import sympy as sp

from tv_patience import within
from tv_values import value_at, with_real_roots

MOST_JUMPS = 300


def numeric_integral(f, x, a, b):
    """∫ₐᵇ f dx for a < b, finite or not, to ten digits of ∫|f|; None when it does not settle or f is not real."""
    found = settled_integral(f, x, a, b)
    if found is None:
        found = within(0.8, lambda: _double_exponential(f, x, [a, *map(sp.Float, _landmarks(f, x, a, b)), b]))
    return found


def settled_integral(f, x, a, b, halvings=2000):
    """The same by the fast method alone, which gives up on the steepest ends and the slowest tails."""
    height, cuts = _height_of(f, x), [float(a), *_landmarks(f, x, a, b), float(b)]
    return within(
        3, lambda: _adaptive([_on_unit_interval(height, *ends) for ends in zip(cuts, cuts[1:])], halvings=halvings)
    )


def confirms(value, f, x, a, b):
    """Whether numbers give this value for ∫ₐᵇ f dx, with a < b. None when they give none."""
    exact = value_at(value.evalf(17), {})
    if exact is None or isinstance(exact, complex):
        return False
    found = numeric_integral(f, x, a, b)
    if found is not None:
        return abs(found - exact) <= 1e-7 * abs(exact) or found == 0 and abs(exact) < 1e-11
    if (a.is_infinite or b.is_infinite) and f.has(sp.sin, sp.cos):
        found = within(1.5, lambda: _with_fading_tails(_height_of(f, x), float(a), float(b)))
    return None if found is None else abs(found - exact) <= 2e-3 * abs(exact) + 1e-5


def _height_of(f, x):
    """f as a fast function of a float, which raises ValueError where f has no real value."""
    f = with_real_roots(f)
    fast, wide = sp.lambdify(x, f, 'math'), sp.lambdify(x, f, 'mpmath')

    def height(point):
        try:
            value = fast(point)
        except (ArithmeticError, NameError, TypeError):  # eˣ/(1 + e²ˣ) far out; functions that `math` lacks
            try:
                value = wide(mpmath.mpf(point))
            except (ArithmeticError, NameError, TypeError):
                value = value_at(f, {x: point})
        if value is None or isinstance(value, (complex, mpmath.mpc)) or not math.isfinite(value):
            raise ValueError
        return float(value)

    return height


def _landmarks(f, x, a, b):
    """Where a narrow peak could hide from evenly spread samples: at 0, and where a part of first degree vanishes."""
    a, b = float(a), float(b)
    lines = [part for part in f.atoms(sp.Add) if part.is_polynomial(x) and sp.degree(part, x) == 1]
    centres = {0.0, *(float(-line.subs(x, 0) / line.diff(x)) for line in lines if not line.has(sp.I))}
    around = {centre + away for centre in centres for away in (-1000, -10, 10, 1000)} if 50 < b - a < math.inf else ()
    return sorted(point for point in {*centres, *around, *_jumps(f, x, a, b)} if a < point < b)


def _jumps(f, x, a, b):
    """Where a whole part, a sign or a case changes. Close to the end of a piece, no sample would notice the step."""
    stairs = {sp.floor(part.args[0]) for part in f.atoms(sp.floor, sp.ceiling, sp.frac)}
    stairs |= {sp.sign(part.args[0]) for part in f.atoms(sp.sign, sp.Heaviside)}
    stairs |= {sp.sign(part.lhs - part.rhs) for part in f.atoms(sp.core.relational.Relational)}
    found = []
    for stair in stairs if b - a < math.inf else ():
        pending = [(a + (b - a) * i / 97, a + (b - a) * (i + 1) / 97) for i in range(97)]
        while pending and len(found) < MOST_JUMPS:
            low, high = pending.pop()
            if value_at(stair, {x: low}) == value_at(stair, {x: high}):
                continue
            if high - low > 1e-14 * max(abs(a), abs(b)):
                pending += [(low, (low + high) / 2), ((low + high) / 2, high)]
            else:
                found.append(high)
    margin = 1e-12 * max(abs(a), abs(b))
    return [point for point in found if a + margin < point < b - margin]


def _on_unit_interval(height, a, b):
    """The same integral over [0, 1]. Samples crowd at the ends, which tames 1/√x there; s/(1 − s) reaches infinity."""

    def moved(t):
        near, far, stretch = t * t * (3 - 2 * t), (1 - t) ** 2 * (1 + 2 * t), 6 * t * (1 - t)
        if b == math.inf or a == -math.inf:
            return height(a + near / far if b == math.inf else b - near / far) * stretch / far**2
        return height(a + (b - a) * near if t < 0.5 else b - (b - a) * far) * stretch * (b - a)

    return moved


def _adaptive(functions, tolerance=1e-11, halvings=2000):
    """The sum of the integrals over [0, 1], halving wherever the error is largest. Corners cost only more halvings."""

    def piece(which, start, end):
        middle, half = (start + end) / 2, (end - start) / 2
        fine = rough = size = 0.0
        for node, weight, gauss in _KRONROD:
            for point in {middle - half * node, middle + half * node}:
                value = functions[which](point)
                fine, rough, size = fine + weight * value, rough + gauss * value, size + weight * abs(value)
        return abs(fine - rough) * half, fine * half, size * half, which, start, end

    try:
        # Unequal, so that the two sides of a pole never cancel.
        pieces = [(-math.inf, *piece(which, *ends)[1:]) for which in range(len(functions)) for ends in _FIRST_PIECES]
        for count in range(halvings):
            if count % 4 == 0:
                error, total, size = (math.fsum(part[column] for part in pieces) for column in range(3))
                if -error <= tolerance * size:
                    return total if abs(total) > tolerance * size else 0.0
            _, value, _, which, start, end = heapq.heappop(pieces)
            middle = (start + end) / 2
            if end - start < 1e-14 * end + 1e-60:
                return None
            halves = piece(which, start, middle), piece(which, middle, end)
            # Beside a corner the two rules may agree by chance: the halves must agree with the whole too.
            change = abs(halves[0][1] + halves[1][1] - value)
            for error, *rest in halves:
                heapq.heappush(pieces, (-max(error, change), *rest))
    except (ValueError, ArithmeticError):
        pass
    return None


_FIRST_PIECES = ((0, 0.137), (0.137, 0.382), (0.382, 0.613), (0.613, 0.871), (0.871, 1))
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


def _double_exponential(f, x, cuts):
    """For ends too steep for doubles. With more digits the samples come closer to them: a divergent integral then grows."""
    height, found = sp.lambdify(x, with_real_roots(f), 'mpmath'), []
    for digits in (30, 45):
        try:
            with mpmath.workdps(digits):
                ends = [mpmath.mpmathify(cut.evalf(digits)) for cut in cuts]
                value, error = mpmath.quad(height, ends, error=True, maxdegree=5)
        except (ArithmeticError, NameError, TypeError, ValueError):
            return None
        if not isinstance(value, mpmath.mpf) or not error < 1e-9 * abs(value):
            return None
        found.append(float(value))
    return found[1] if abs(found[0] - found[1]) <= 1e-9 * abs(found[1]) else None


def _with_fading_tails(height, a, b):
    """A rough value for waves that never end, as in sen x/x: fades them out ever farther away, and extrapolates.

    It also gives a number for some integrals that diverge, so it may check a value but never be one.
    """
    found = []
    for reach in (8, 16, 32):

        def faded(point, reach=reach):
            return height(point) * math.erfc(4 * (abs(point) / reach - 1.5)) / 2

        start, end = max(a, -3 * reach), min(b, 3 * reach)
        cuts = [start, *([0.0] if start < 0 < end else []), end]
        found.append(_adaptive([_on_unit_interval(faded, *ends) for ends in zip(cuts, cuts[1:])], 1e-6))
        if found[-1] is None:
            return None
    first, second = found[1] - found[0], found[2] - found[1]
    return found[2] + second**2 / (first - second) if abs(second) < 0.9 * abs(first) else found[2]
