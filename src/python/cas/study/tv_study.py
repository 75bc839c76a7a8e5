"""How a function behaves over an interval: where it has values, the signs of its derivatives, and what follows from them.

The interval is cut at the function's seams. Between two of them it is one smooth formula, without absolute values, or
has no values at all; everything else is read off those stretches and the limits at their ends.
"""

from typing import NamedTuple

import sympy as sp
from sympy import S, nan, oo

from tv_core import UserError
from tv_function import require_plain, value_in
from tv_measure import Measure, size_of
from tv_patience import within
from tv_periods import TRIGONOMETRIC
from tv_side_limits import Undecided, side_limit
from tv_spans import Span, by_size, compare, in_order, merged, odd_inside, round_inside, span_latex
from tv_values import is_odd_root, real_power
from tv_zeros import TOO_MANY, zeros_between


class Piece(NamedTuple):
    """An open interval on which something keeps one sign."""

    low: sp.Expr
    high: sp.Expr
    sign: int


class Extreme(NamedTuple):
    """The least upper or greatest lower bound: the points that reach it, and the intervals on which it is kept."""

    value: sp.Expr
    points: list
    levels: list


class Study:
    """A Function from `low` to `high`, which are included when they are finite."""

    def __init__(self, function, low=-oo, high=oo):
        self.function, self.x, self.low, self.high = function, function.x, low, high
        require_plain(function.typed, self.x)
        if has_waves(function) and not (low.is_finite and high.is_finite):
            raise UserError(TOO_MANY)
        seams = [point for seam in function.seams for point in zeros_between(seam, self.x, low, high)]
        self.seams = in_order(seams)
        ends = [low, *self.seams, high]
        self.stretches = {
            (a, b): self._formula(odd_inside(a, b)[0])
            for a, b in zip(ends, ends[1:])
            if function.measure.sign({self.x: odd_inside(a, b)[0]}) is not None
        }
        self.values = {end: function.value(end) for end in ends if end.is_finite}
        self._signs, self._limits = {}, {}

    def value(self, point):
        if point not in self.values:
            self.values[point] = self.function.value(point) if point.is_finite else None
        return self.values[point]

    def domain(self):
        points = [Span(end, end, True, True) for end in (self.low, *self.seams, self.high) if self.value(end) is not None]
        return merged([*points, *(Span(*ends) for ends in self.stretches)])

    def limit(self, point, side, order=0):
        """Of the function or a derivative, from one side: None where it has no values, nan when none is found."""
        key = point, side, order
        if key not in self._limits:
            formula = self._beside(point, side)
            self._limits[key] = None if formula is None else _limit(sp.diff(formula, self.x, order), self.x, point, side)
        return self._limits[key]

    def is_continuous_at(self, point):
        """From every side on which the function has values."""
        value, limits = self.value(point), (self.limit(point, side) for side in '-+')
        return value is not None and all(one is None or one is not nan and not compare(one, value) for one in limits)

    def tangent_slope(self, point):
        """The slope, also ±∞, that both sides agree on; None at a corner, a cusp, an edge or a jump."""
        if not self.is_continuous_at(point):
            return None
        left, right = (self.limit(point, side, 1) for side in '-+')
        return left if not {left, right} & {None, nan} and compare(left, right) == 0 else None

    def signs(self, order, minus=S.Zero):
        """The Pieces of the derivative of that order, less a number."""
        if (order, minus) not in self._signs:
            self._signs[order, minus] = [
                piece
                for (low, high), formula in self.stretches.items()
                for piece in _pieces(sp.diff(formula, self.x, order) - minus, self.x, low, high)
            ]
        return self._signs[order, minus]

    def cuts(self, order, minus=S.Zero):
        """The points of the domain at which those pieces meet or end."""
        ends = [self.low, *self.seams, self.high, *(piece.low for piece in self.signs(order, minus))]
        return [end for end in in_order(ends) if self.value(end) is not None]

    def inner(self, points):
        return [point for point in points if point not in (self.low, self.high)]

    def critical(self):
        """The inner points at which the derivative is 0 or does not exist."""
        slopes = {point: self.tangent_slope(point) for point in self.seams if self.value(point) is not None}
        regular = [point for point, slope in slopes.items() if slope is not None and slope.is_finite and slope != 0]
        return [point for point in self.inner(self.cuts(1)) if point not in regular]

    def lacks_limits(self):
        """Whether some limit that was asked for could not be found."""
        return nan in self._limits.values()

    def solutions(self, order, level=S.Zero):
        """The single points at which the function (order 0) or its derivative (1) takes a value."""

        def takes(point):
            if point not in (self.low, *self.seams, self.high):
                return True
            found = self.tangent_slope(point) if order else self.value(point)
            return found is not None and compare(found, level) == 0

        return [point for point in self.cuts(order, level) if takes(point)]

    def runs(self, order, sign):
        """The longest open intervals on which the function grows (order 1) or bends (order 2) with that sign."""
        pieces = [piece for piece in self.signs(order) if piece.sign == sign]
        holds = self.is_continuous_at if order == 1 else lambda point: self.tangent_slope(point) is not None
        joins = [left.high for left, right in zip(pieces, pieces[1:]) if left.high == right.low and holds(left.high)]
        return merged(Span(low, high, low in joins) for low, high, _ in pieces)

    def extrema(self):
        """(point, 'max' or 'min'), for the points whose neighbours are all lower, or all higher."""
        found = []
        for point in self.inner(self.cuts(1)):
            around = {self._neighbours(point, side) for side in '-+'} - {None}
            if around in ({1}, {-1}):
                found.append((point, 'min' if around == {1} else 'max'))
        return found

    def inflections(self):
        pieces = self.signs(2)
        changes = (left.high for left, right in zip(pieces, pieces[1:]) if left.high == right.low and left.sign * right.sign < 0)
        return [point for point in changes if self.tangent_slope(point) is not None]

    def range(self):
        """The values that the function takes; None when a limit is missing."""
        spans = [Span(self.value(point), self.value(point), True, True) for point in self.cuts(1)]
        for piece in self.signs(1):
            ends = self.reach(piece)
            if nan in ends:
                return None
            spans.append(Span(*sorted(ends, key=by_size), not piece.sign, not piece.sign))
        return merged(spans)

    def extreme(self, goal, with_ends=True):
        """The Extreme for 'max' or 'min'."""
        points = self.cuts(1) if with_ends else self.inner(self.cuts(1))
        heights = [*map(self.value, points), *(end for piece in self.signs(1) for end in self.reach(piece))]
        if not heights:
            raise UserError('La función no toma valores reales en ese intervalo.')
        if nan in heights:
            raise UserError('No sé calcular un límite que hace falta para comparar los valores de la función.')
        best = (max if goal == 'max' else min)(heights, key=by_size)
        levels = [span for span in self.runs(1, 0) if not compare(self.limit(span.low, '+'), best)]
        return Extreme(best, [point for point in points if not compare(self.value(point), best)], levels)

    def reach(self, piece):
        """The limits at the two ends of a piece, from within."""
        return self.limit(piece.low, '+'), self.limit(piece.high, '-')

    def _neighbours(self, point, side):
        """1 when the values on that side are higher than the one at the point, −1 when lower."""
        reached = self.limit(point, side)
        if reached is None or reached is nan:
            return None if reached is None else 0
        piece = next(piece for piece in self.signs(1) if point == (piece.low if side == '+' else piece.high))
        return compare(reached, self.value(point)) or piece.sign * (1 if side == '+' else -1)

    def _beside(self, point, side):
        for (low, high), formula in self.stretches.items():
            if point == (low if side == '+' else high) or compare(low, point) < 0 < compare(high, point):
                return formula
        return None

    def _formula(self, inside):
        def opened(part):
            sign = Measure(part.args[0]).sign({self.x: inside})
            return sign * part.args[0] if isinstance(part, sp.Abs) else S(sign)

        return self.function.f.replace(lambda part: isinstance(part, (sp.Abs, sp.sign)), opened)


def has_waves(function):
    return any(part.has(function.x) for part in function.typed.atoms(*TRIGONOMETRIC))


def sign_table(name, pieces, behaviours, meaning=None):
    """The table of an answer's section. `behaviours` says what the signs +, − and 0 mean."""
    rows = [
        {
            'interval': span_latex(Span(low, high)),
            'test': float(size_of(round_inside(low, high))),
            'sign': {1: '+', -1: '−', 0: '0'}[sign],
            'behavior': dict(zip((1, -1, 0), behaviours))[sign],
        }
        for low, high, sign in pieces
    ]
    return {'fn': name, 'rows': rows, **({'meaning': meaning} if meaning else {})} if rows else None


def _pieces(g, x, low, high):
    measure = Measure(g)

    def sign_between(a, b):
        signs = [measure.sign({x: point}) for point in odd_inside(a, b)]
        if None in signs or set(signs) == {1, -1}:
            raise UserError('No consigo estudiar el signo de esta función con seguridad.')
        return signs[0] or signs[1]

    is_level = all(measure.sign({x: point}) == 0 for point in odd_inside(low, high))
    ends = [low, *([] if is_level else zeros_between(g, x, low, high)), high]
    return [Piece(a, b, sign_between(a, b)) for a, b in zip(ends, ends[1:])]


def _limit(g, x, point, side):
    value = value_in(g, {x: point}) if point.is_finite else None
    if value is not None:
        return value
    try:
        found = side_limit(_with_plain_roots(g, x, point, side), x, point, side)
    except Undecided:
        return nan
    return nan if found is None else found


def _with_plain_roots(g, x, point, side):
    """∛u/u as 1/∛u², also where u is negative, and each factor of u by itself: beside a point they all have a sign."""
    roots = {part for part in g.atoms(sp.Pow) if is_odd_root(part) and part.base.is_rational_function(x) and part.base.has(x)}
    if not roots:
        return g
    ahead = 1 if point == -oo or side == '+' and point.is_finite else -1
    beside = sp.Integer(ahead * 10**9) if point.is_infinite else point + ahead * sp.Rational(1, 10**9)
    letters = {part: sp.Dummy(positive=True) for root in roots for part in _factors(root.base, x)}
    signs = {part: Measure(part).sign({x: beside}) for part in letters}
    if not all(signs.values()):
        return g
    plain = {}
    for root in roots:
        above, below = sp.fraction(sp.factor(root.base))
        value = S.One
        for whole, times in ((above, root.exp), (below, -root.exp)):
            number, powers = sp.factor_list(whole, x)
            value *= real_power(number, times)
            for part, power in powers:
                value *= signs[part] ** (power * root.exp.p) * letters[part] ** (power * times)
        plain[root] = value
    roots_apart = {root: sp.Dummy() for root in roots}
    whole = within(1, lambda: sp.factor(g.xreplace(roots_apart)))
    if whole is None:
        return g
    whole = whole.xreplace({part: signs[part] * letter for part, letter in letters.items()})
    whole = whole.xreplace({name: plain[root] for root, name in roots_apart.items()})
    return whole.xreplace({letter: signs[part] * part for part, letter in letters.items()})


def _factors(fraction, x):
    return [part for whole in sp.fraction(sp.factor(fraction)) for part, _ in sp.factor_list(whole, x)[1]]
