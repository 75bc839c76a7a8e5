"""Searches the real line for the turns of an expression: where it is 0, changes its sign, or begins to have a value."""

import math
from bisect import bisect_left
from dataclasses import dataclass
from fractions import Fraction
from itertools import groupby

import sympy as sp
from sympy import Float, Rational

from tv_core import UserError
from tv_measure import UNCLEAR, size_of
from tv_periods import waves

FARTHEST = 1e15
MOST_TURNS = 90
# A wave is looked at this often in each period, over this many periods.
PER_PERIOD, PERIODS = 24, 64


@dataclass
class Scan:
    turns: list  # exact where a simple number fits, else decimals
    searched: tuple | None  # from and to, when there may be turns outside of that
    unfinished: bool  # there are more turns than were followed up


def scan(measure, x, span, known=()):
    """The turns within an interval, but for the `known` ones; those of everyday size first."""
    low, high = max(float(span.inf), -FARTHEST), min(float(span.sup), FARTHEST)
    if low >= high:
        return Scan([], (-FARTHEST, FARTHEST), False)
    points, searched = _grid(measure.expression, x, low, high)
    skipped = sorted(float(size_of(point)) for point in known)
    samples = _samples(measure, x, _around(points, skipped))

    if not samples:
        raise UserError('Los valores son demasiado grandes para buscar las soluciones con números.')
    searched = (max(searched[0], samples[0][0]), min(searched[1], samples[-1][0]))

    def look(point):
        return measure.look(x, point)

    def is_known(a, b):
        return bisect_left(skipped, a) != bisect_left(skipped, b)

    places = [(a, b, _changes) for a, b in zip(samples, samples[1:]) if _kind(a[1]) != _kind(b[1])]
    places += [(a, c, _dip) for a, b, c in zip(samples, samples[1:], samples[2:]) if _dips(a[1], b[1], c[1])]
    turns, unfinished = [], False
    for a, b, search in sorted(places, key=lambda place: _remoteness(*place[:2])):
        if is_known(a[0], b[0]):
            continue
        if len(turns) >= MOST_TURNS:
            unfinished = True
            break
        for turn in search(look, a, b):
            if not any(math.isclose(turn, other, rel_tol=1e-11) for other in turns):
                turns.append(turn)
    # Where the expression has no value at the end of the search, nothing is expected beyond it.
    goes_on = [
        look(end) is not None and not math.isclose(end, float(wanted), rel_tol=1e-7, abs_tol=1e-11)
        for end, wanted in zip(searched, (span.inf, span.sup))  # beside a known turn on the end, it begins a little later
    ]
    return Scan([_recognised(measure, x, turn) for turn in turns], searched if any(goes_on) else None, unfinished)


def remoteness(point):
    """How far a number is from those of every day: sen(1/x) has endlessly many zeros too small to interest anyone."""
    size = abs(float(point))
    return size + 1 / size if size else 0


def _remoteness(start, end):
    return 0 if (0, 0) in (start, end) else remoteness(max(abs(start[0]), abs(end[0])))


def _line():
    near = [0.5 * math.sinh(step / 40) for step in range(1, 333)]
    far = [1000 * 10 ** (step / 6) for step in range(1, 73)]
    positive = [*near, *far, *(10.0**-power for power in range(2, 10)), *map(float, range(1, 21))]
    return [0.0, *positive, *(-point for point in positive)]


_LINE = _line()


def _grid(expression, x, low, high):
    """The points to look at, and the stretch in which they stand close enough."""
    points, searched = [low, high, *_LINE], (low, high)
    if high - low < FARTHEST / 2:
        points += [low + (high - low) * step / 211 for step in range(1, 211)]
    periods = [float(period) for period in waves(expression, x).values()]
    if periods:
        reach = min(periods) * PERIODS
        start = max(low, min(-reach / 2, high - reach))
        searched = (start, min(high, start + reach))
        count = math.ceil((searched[1] - start) / min(periods) * PER_PERIOD) + 1
        points += [start + (searched[1] - start) * (step + 0.37) / count for step in range(count)]
    return sorted({point for point in points if low <= point <= high}), searched


def _around(points, known):
    """The grid with each known turn between two close neighbours, so that another one beside it is still seen."""
    low, high = points[0], points[-1]
    for turn in known:
        gap = 1e-8 * abs(turn) or 1e-12
        points[bisect_left(points, turn - gap) : bisect_left(points, turn + gap)] = [turn - gap, turn + gap]
    return sorted(point for point in set(points) if low <= point <= high)


def _samples(measure, x, points):
    """(point, value) pairs. A run of zeros counts only when it begins at once: tanh x − 1 merely fades away."""
    samples = []
    glances = ((point, measure.glance(x, point)) for point in points)
    for unclear, run in groupby(glances, key=lambda sample: sample[1] is UNCLEAR):
        run = list(run)
        tried = [measure.look(x, point) for point, _ in (run[0], *run[::16], run[-1])] if unclear else []
        if not unclear:
            samples += run
        elif {value for value in tried if value is not UNCLEAR} == {0}:  # far out, e^(x²) is too large to be looked at
            samples += [(point, 0) for point, _ in run]
        else:
            looks = ((point, measure.look(x, point)) for point, _ in run)
            for zero, alike in groupby(looks, key=lambda sample: sample[1] == 0):
                alike = [sample for sample in alike if sample[1] is not UNCLEAR]
                samples += alike if not zero or (len(alike) == 1 and abs(alike[0][0]) < 1000) else []
    return samples


def _kind(value):
    return None if value is None else (value > 0) - (value < 0)


def _changes(look, start, end):
    """The points between two samples of different kinds where the kind changes."""
    (a, at_a), (b, at_b) = start, end
    for zero, other in ((start, end), (end, start)):
        if zero[1] == 0:
            beside = zero[0] + (other[0] - zero[0]) * 1e-6
            value = look(beside)
            if value is UNCLEAR or _kind(value) == _kind(other[1]) and look(2 * zero[0] - beside) != 0:
                return [zero[0]]
    while b - a > max(4e-16 * max(abs(a), abs(b)), 1e-280):
        middle = (a + b) * (1e-6 if 0 in (a, b) else 0.5) if a * b >= 0 else 0.0
        value = look(middle)
        if 0 in (a, b) and abs(middle) < 1e-20 and (value is UNCLEAR or value == 0):
            return [0.0]
        if value is UNCLEAR:
            return [middle]
        if _kind(value) == _kind(at_a):
            a = middle
        elif _kind(value) == _kind(at_b):
            b = middle
        else:
            return _changes(look, (a, at_a), (middle, value)) + _changes(look, (middle, value), (b, at_b))
    return [min(a, b, key=lambda point: len(repr(point)))]


def _dips(before, here, after):
    """Whether the curve is nearest to the axis here, as beside a double root or two close ones: the neighbours may be as near."""
    if not (_kind(before) == _kind(here) == _kind(after) and here):
        return False
    return abs(here) <= min(abs(before), abs(after)) and abs(here) < max(abs(before), abs(after))


def _dip(look, start, end):
    """Follows a dip to its bottom: nothing, a point where it touches the axis, or the two where it crosses."""
    (a, at_a), (b, at_b), side = start, end, _kind(start[1])
    for _ in range(90):
        inner = [(point, look(point)) for point in (a + (b - a) / 3, b - (b - a) / 3)]
        for point, value in inner:
            if value is UNCLEAR or value == 0:
                return [point]
            if _kind(value) != side:
                return _changes(look, start, (point, value)) + _changes(look, (point, value), end)
        (left, at_left), (right, at_right) = inner
        if max(abs(at_a), abs(at_b)) < 1.05 * min(abs(at_left), abs(at_right)):
            return []  # a flat bottom, away from the axis
        if abs(at_left) < abs(at_right):
            b, at_b = right, at_right
        else:
            a, at_a = left, at_left
    bottom = (a + b) / 2
    beside = look(bottom + 1e-9 * (end[0] - start[0]))
    return [bottom] if beside is UNCLEAR or not beside or 4 * abs(at_left) < abs(beside) else []


# How a simple number may hide in a decimal: the way to its fraction, and back.
_DISGUISES = (
    (lambda value: value, lambda fraction: fraction),
    (lambda value: value / math.pi, lambda fraction: fraction * sp.pi),
    (lambda value: value * abs(value), lambda fraction: sp.sign(fraction) * sp.sqrt(abs(fraction))),
    (lambda value: math.log(value) if value > 0 else math.pi, sp.exp),
)


def _recognised(measure, x, turn):
    """The simple number that a turn seems to be, when it is one to a hundred digits; else its decimals."""
    decimals = Float(turn, 15) if turn else sp.S.Zero
    for bare, dressed in _DISGUISES if abs(turn) < 1e20 else ():
        fraction = Fraction(bare(turn)).limit_denominator(360)
        if fraction and math.isclose(fraction, bare(turn), rel_tol=1e-11):
            exact = dressed(Rational(fraction.numerator, fraction.denominator))
            if not measure.sign({x: exact}) or measure.sign({x: decimals}):  # or a jump, which is never 0
                return exact
    return decimals
