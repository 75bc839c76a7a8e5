"""The general term of a power series, read off the ratio of its coefficients and held against the function itself."""

from dataclasses import dataclass

import mpmath
import sympy as sp
from sympy import S, factorial

from tv_power_series import taylor
from tv_values import with_real_roots

_FIRST_LOOK = 6
_COEFFICIENTS = 36
_HIGHEST_DEGREE = 3
k = sp.Symbol('k', integer=True, nonnegative=True)


@dataclass(frozen=True)
class Pattern:
    """Powers `first`, `first + gap`, …; each coefficient is the one before it times scale·Π(k + above)/Π(k + below)."""

    head: list  # (power, coefficient) of the terms before the pattern sets in
    first: int
    gap: int
    lead: sp.Expr
    scale: sp.Expr
    above: list
    below: list

    @property
    def radius(self):
        return sp.oo if len(self.above) < len(self.below) else abs(self.scale) ** (-S.One / self.gap)

    def converges_at(self, side):
        """At the end `side`·R the terms behave like k^p, with one sign or with both in turn (Gauss's test)."""
        p = sum(self.above) - sum(self.below)
        return bool(p < (-1 if self.scale * side**self.gap > 0 else 0))

    def term(self):
        """(coefficient, power, first k) in the index k."""
        above, below, shape = list(self.above), list(self.below), S.One
        for alpha in self.above:
            beta = next((beta for beta in below if (alpha - beta).is_Integer), None)
            if beta is not None:
                above.remove(alpha)
                below.remove(beta)
                shape *= sp.rf(k + beta, alpha - beta) if alpha > beta else 1 / sp.rf(k + alpha, beta - alpha)
        shape = sp.factor(shape) * _risings(above) / _risings(below)
        powers = [part for part in sp.Mul.make_args(shape) if part.is_Pow and part.exp.has(k)]
        ratio = self.scale * sp.Mul(*powers).subs(k, 1)
        shape = sp.Mul(*(part for part in sp.Mul.make_args(shape) if part not in powers))
        start = self.first if self.gap == 1 else 0
        constant, shape = self.lead / shape.subs(k, 0), sp.factor_terms(shape.subs(k, k - start))
        above, below = sp.fraction(abs(ratio))
        signs = S.NegativeOne ** (k + (start + int(bool(constant < 0))) % 2) if ratio < 0 else sp.sign(constant)
        coefficient = signs * abs(constant) / abs(ratio) ** start * shape * above**k / below**k
        return coefficient, self.gap * (k - start) + self.first, start


def pattern_of(f, x, a):
    """The pattern of the Taylor series of f about a, or None."""
    first = _terms(f, x, a, _FIRST_LOOK)[2:]
    if any(not (p[1] * r[1] / q[1] ** 2).is_Rational for p, q, r in zip(first, first[1:], first[2:])):
        return None  # such coefficients swell, and thirty more would take seconds
    terms = _terms(f, x, a, _COEFFICIENTS)
    for skipped in range(3):
        head, tail = terms[:skipped], terms[skipped:]
        gaps = {q[0] - p[0] for p, q in zip(tail, tail[1:])}
        if len(tail) < 7 or len(gaps) != 1:
            continue
        ratios = [q[1] / p[1] for p, q in zip(tail, tail[1:])]
        found = _fitted([ratio / ratios[0] for ratio in ratios])
        if found and len(found[1]) <= len(found[2]):
            pattern = Pattern(head, tail[0][0], gaps.pop(), tail[0][1], ratios[0] * found[0], *found[1:])
            return pattern if _sums_to(pattern, f, x, a) else None
    return None


def _terms(f, x, a, degree):
    return [(power, c) for power, c in enumerate(taylor(f, x, a, degree)) if c != 0]


def _fitted(values):
    """(scale, above, below) of the quotient of products of k + α that takes these values at k = 0, 1, …"""
    if not all(value.is_Rational for value in values):
        return None
    for degree in range(_HIGHEST_DEGREE + 1):
        powers = range(degree + 1)
        lines = [[*(at**p for p in powers), *(-value * at**p for p in powers)] for at, value in enumerate(values)]
        for solution in sp.Matrix(lines[: 2 * degree + 3]).nullspace():
            above, below = (sp.Poly(part[::-1], k) for part in (solution[: degree + 1], solution[degree + 1 :]))
            if any(above.eval(at) / below.eval(at) != value for at, value in enumerate(values)):
                continue
            shifts = [[-root for root in sp.roots(part, filter='Q', multiple=True)] for part in (above, below)]
            is_split = list(map(len, shifts)) == [above.degree(), below.degree()]
            return (above.LC() / below.LC(), *shifts) if is_split else None
    return None


def _risings(shifts):
    return sp.Mul(*(_rising(alpha, alpha + S.Half in shifts) for alpha in shifts))


def _rising(alpha, is_paired):
    """α(α + 1)…(α + k − 1), but for a constant factor, as a textbook writes it. With α + ½ beside it, (2k + …)! is left."""
    if alpha.is_Integer:
        return factorial(k + alpha - 1)
    if alpha == S.Half or alpha.q == 2 and alpha > 0 and is_paired:
        return factorial(2 * k + 2 * alpha - 1) / (4**k * factorial(k + alpha - S.Half))
    if alpha.q == 2 and alpha > 0:
        return factorial(2 * k + 2 * alpha - 2) / (4**k * factorial(k + alpha - 3 * S.Half))
    return S.NegativeOne**k * sp.binomial(-alpha, k) * factorial(k)


def _sums_to(pattern, f, x, a):
    """Whether the whole series gives f to 25 digits, on both sides of the centre."""
    reach = pattern.radius * 3 / 5 if pattern.radius.is_finite else 2 * abs(pattern.scale) ** (-S.One / pattern.gap)
    with mpmath.workdps(40):

        def number(value):
            return mpmath.mpmathify(sp.N(value, 40))

        for h in (reach, -reach):
            wanted = with_real_roots(f).subs(x, sp.N(a + h, 40)).evalf(40)
            above, below = ([number(shift) for shift in part] for part in (pattern.above, pattern.below))
            total = mpmath.hyper([1, *above], below, number(pattern.scale * h**pattern.gap))
            total = total * number(pattern.lead * h**pattern.first) + sum(number(c * h**p) for p, c in pattern.head)
            if not wanted.is_real or abs(total - number(wanted)) > 1e-25 * abs(total):
                return False
    return True
