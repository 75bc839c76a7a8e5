"""How far from its condition a formula still is the solution of its differential equation."""

from fractions import Fraction
from math import pi

import sympy as sp
from sympy import S

from tv_core import spoken, value_at
from tv_ode_solutions import derivatives, members
from tv_patience import within

# Distances from the start: every one that school problems draw, and some far ones.
_STEPS = [*(0.001 * 1.6**k for k in range(14)), *(0.5 + 0.45 * k for k in range(1, 33)), *(15 * 1.5**k for k in range(1, 11))]


class Reach:
    """The stretch around the start on which the formula solves the equation in one piece; an end is None where nothing ends it.

    A pole, or a place without values, ends no formula: what is beyond is only told when it breaks the equation there.
    """

    def __init__(self, value, sides, x, order, start):
        self.x, self.order = x, order
        self.sides, self.slopes = sides, derivatives(value, x, order)
        self.start = float(start)
        self.low, self.high = (self._end(sign) for sign in (-1, 1))

    def said(self):
        """A sentence, or None when it holds wherever it has values."""
        x, (low, high) = self.x, (end and end[0] for end in (self.low, self.high))
        if self.low is None and self.high is None:
            return None
        if (self.low and low is None) or (self.high and high is None):
            return f'Vale cerca de {x} = {spoken(_plain(self.start) or sp.Float(self.start, 6))}, pero no para todo {x}.'
        above, below = ('<' if end and end[2] else '≤' for end in (self.low, self.high))
        if self.low and self.high:
            return f'Vale para {spoken(low)} {above} {x} {below} {spoken(high)}.'
        return f'Vale para {x} {below} {spoken(high)}.' if self.high else f'Vale para {x} {">" if above == "<" else "≥"} {spoken(low)}.'

    def holds(self, places=()):
        """Whether it solves the equation on either side of the start, and up to the other places."""
        low, high = (end and end[1] for end in (self.low, self.high))
        known = [float(place) for place in places if place.is_comparable]  # a letter, as in y(L) = 0, may stand for any
        arrives = all((low is None or low - 1e-6 <= place) and (high is None or place <= high + 1e-6) for place in known)
        return arrives and not low == high == self.start

    def span(self):
        """The ends as numbers, None for one that is open."""
        return [end and end[1] for end in (self.low, self.high)]

    def _end(self, sign):
        """(the exact end or None, its decimals, whether it leaps there), or None without an end."""
        last = None
        for distance in _STEPS:
            here = self.start + sign * distance
            holds = self._holds(here)
            if holds is False:
                return self._where_it_fails(self.start if last is None else last, here)
            if holds and last is not None and (leap := self._leap(last, here)) is not None:
                return _plain(leap), leap, True
            last = here if holds else last
        return None

    def _holds(self, here):
        """Whether the equation holds there; None where something has no real value."""
        left, right = (value_at(side, {self.x: here}) for side in self.sides)
        if not all(isinstance(side, (int, float)) for side in (left, right)):
            return None
        size = max(1, abs(left), abs(right), *(abs(value_at(slope, {self.x: here}) or 0) for slope in self.slopes))
        return None if size > 1e9 else abs(left - right) <= 1e-6 * size

    def _where_it_fails(self, good, bad):
        """Between a good place and a bad one: where a root or bars of the equation turn, else the decimals."""
        first, last = sorted((good, bad))
        margin = 1e-2 * (last - first) + 1e-9
        zeros = (zero for inside in self._turning() for zero in members(_zeros(inside, self.x), range(-20, 21)))
        found = [zero for zero in zeros if zero.is_comparable and first - margin <= zero <= last + margin]
        for _ in range(40):
            middle = (good + bad) / 2
            good, bad = (good, middle) if self._holds(middle) is False else (middle, bad)
        near = [zero for zero in found if abs(float(zero) - good) < 2e-2 * max(last - first, 1e-3) + 1e-3]
        exact = min(near, key=lambda zero: abs(float(zero) - good), default=None)
        return exact, good if exact is None else float(exact), False

    def _turning(self):
        """What changes its sign where bars, signs and roots take another branch."""
        for side in self.sides:
            yield from (part.args[0] for part in side.atoms(sp.Abs, sp.sign) if part.has(self.x))
            for root in side.atoms(sp.Pow):
                if root.exp.is_Rational and not root.exp.is_Integer and root.base.has(self.x):
                    yield root.base

    def _leap(self, a, b):
        """A place between them where the solution or a derivative that has to be continuous leaps from one number to another."""
        for height, slope in zip(self.slopes, self.slopes[1:]):
            found = self._leap_of(height, slope, a, b)
            if found is not None:
                return found
        return None

    def _leap_of(self, height, slope, a, b):
        def at(place):
            return tuple(value_at(part, {self.x: place}) for part in (height, slope))

        def gap(one, other, width):
            rise, expected = other[0] - one[0], width * (one[1] + other[1]) / 2
            return abs(rise - expected)

        first, last = at(a), at(b)
        for _ in range(60):
            if not all(isinstance(number, (int, float)) for number in (*first, *last)):
                return None
            size = 1e-3 * max(1e-3, abs(first[0]), abs(last[0]))
            if gap(first, last, b - a) < size:
                return None
            if abs(b - a) < 1e-9 * max(1, abs(a)):
                is_steep = abs(b - a) * max(abs(first[1]), abs(last[1])) > size
                return None if is_steep else (a + b) / 2
            middle = (a + b) / 2
            between = at(middle)
            if not all(isinstance(number, (int, float)) for number in between):
                middle += (b - a) / 7
                between = at(middle)
                if not all(isinstance(number, (int, float)) for number in between):
                    return None
            if gap(first, between, middle - a) >= gap(between, last, b - middle):
                b, last = middle, between
            else:
                a, first = middle, between
        return None


def _zeros(inside, x):
    from tv_ode_separable import zeros_of

    return within(1, lambda: zeros_of(sp.numer(sp.together(inside)), x), [])


def _plain(number):
    """A fraction, or a simple part of π, that is this number; None for others."""
    for unit in (S.One, sp.pi):
        part = Fraction(number / (pi if unit is sp.pi else 1)).limit_denominator(24)
        if abs(float(part * 1) * float(unit) - number) < 1e-8 * max(1, abs(number)):
            return sp.Rational(part.numerator, part.denominator) * unit
    return None
