"""Real numbers in order, the intervals between them, and how both are written. A number may be exact or a decimal."""

import math
from functools import cmp_to_key
from typing import NamedTuple

import sympy as sp
from sympy import Float, Rational, oo

from tv_board import LINE, rows, width
from tv_core import simplest, spoken, to_latex
from tv_forms import effort, number_effort, shortest_number
from tv_measure import size_of

# An exact number that is harder to read than this says less than its decimals.
LONGEST_EXACT = 30


class Span(NamedTuple):
    """An interval; a single point when its ends are the same."""

    low: sp.Expr
    high: sp.Expr
    has_low: bool = False
    has_high: bool = False


def compare(a, b):
    """−1, 0 or 1. Decimals that differ only in their last digits are equal."""
    if a.is_infinite or b.is_infinite or a.has(Float) or b.has(Float):
        a, b = size_of(a), size_of(b)
        return 0 if a == b or math.isclose(a, b, rel_tol=1e-10) else 1 if a > b else -1
    gap = size_of(a - b)
    return (gap > 0) - (gap < 0)


by_size = cmp_to_key(compare)


def in_order(numbers):
    """Each number once; of two equal ones, the exact one."""
    kept = []
    for number in sorted(sorted(numbers, key=lambda one: one.has(Float)), key=by_size):
        if not kept or compare(number, kept[-1]):
            kept.append(number)
    return kept


def merged(spans):
    """The union of intervals, in as few as possible and in order."""
    union = []
    for span in sorted(spans, key=lambda one: (by_size(one.low), not one.has_low)):
        gap = compare(span.low, union[-1].high) if union else 1
        if gap > 0 or (gap == 0 and not span.has_low and not union[-1].has_high):
            union.append(span)
        elif (compare(span.high, union[-1].high), span.has_high) > (0, False):
            union[-1] = union[-1]._replace(high=span.high, has_high=span.has_high)
    return union


def _hides_a_power(part):
    """9^(ln 2/ln 3) is 4."""
    return part.is_Pow and part.base.is_Rational and part.base.is_positive and part.exp.has(sp.log)


def tidy(number):
    """The form of a number that is best read."""
    if number.is_Atom:
        return number
    if not number.has(Float) and effort(number) < 20 * LONGEST_EXACT:
        number = number.replace(_hides_a_power, lambda power: sp.exp(sp.expand(power.exp * sp.expand_log(sp.log(power.base)))))
        forms = [simplest(number), sp.expand(number, trig=number.has(sp.asin, sp.acos, sp.atan))]
        if number.is_algebraic:
            forms.append(shortest_number(number))  # √21/(42 − 10√21) is −(5 + √21)/8
        shortest = min(forms, key=number_effort)
        if effort(shortest) <= LONGEST_EXACT:
            return shortest
    # At the edge of a root's domain, known by its decimals, a trace of an imaginary part is left.
    return Float(size_of(number) or sp.re(number.evalf(15)), 15)


def round_inside(low, high):
    """A number between two others that is easy to compute with."""
    if low == -oo or high == oo:
        if compare(low, sp.S.Zero) < 0 < compare(high, sp.S.Zero):
            return sp.S.Zero
        return sp.Integer(int(size_of(low)) + 1 if high == oo else int(size_of(high)) - 1)
    middle = (size_of(low) + size_of(high)) / 2
    for digits in range(40):
        number = Rational(round(middle * 10**digits), 10**digits)
        if compare(low, number) < 0 < compare(high, number):
            return number
    return (low + high) / 2


def odd_inside(low, high):
    """Two numbers between two others at which nothing special is likely to happen."""
    if low == -oo:
        low = high - 1 - abs(high) if high != oo else sp.S.NegativeOne
    if high == oo:
        high = low + 1 + abs(low)
    return [low + (high - low) * share for share in (Rational(3701, 9733), Rational(8311, 10103))]


def shown(value):
    """LaTeX, with six digits of each decimal."""
    return to_latex(_rounded(value))


def said(value):
    """The same inside a sentence."""
    return spoken(_rounded(value))


def is_(value):
    """`= 3` or `≈ 1.41421`."""
    return rf'\approx {shown(value)}' if value.has(Float) else f'= {shown(value)}'


def is_about(value):
    """`= √2 ≈ 1.41421`: the decimals too, where they say something."""
    if value.is_Integer or value.is_Float or value.is_infinite:
        return is_(value)
    decimals = _rounded(Float(size_of(value), 15))
    return f'{is_(value)} ' + ('=' if Rational(str(decimals)) == value else r'\approx') + f' {to_latex(decimals)}'


def if_approximate(*numbers):
    """The warnings of an answer that holds these numbers."""
    return ['Los números con decimales son aproximados.'] if any(number.has(Float) for number in numbers) else []


def point_latex(x, y):
    return rf'\left({shown(x)},\ {shown(y)}\right)'


def span_latex(span):
    low, high, has_low, has_high = span
    if (low, high) == (-oo, oo):
        return r'\mathbb{R}'
    if compare(low, high) == 0:
        return rf'\left\{{{shown(low)}\right\}}'
    return rf'\left{"[" if has_low else "("}{shown(low)},\ {shown(high)}\right{"]" if has_high else ")"}'


def union_latex(spans):
    """ℝ without some points, or intervals joined by ∪."""
    is_line = len(spans) > 1 and (spans[0].low, spans[-1].high) == (-oo, oo)
    if is_line and all(compare(left.high, right.low) == 0 for left, right in zip(spans, spans[1:])):
        return r'\mathbb{R} \setminus \left\{' + r',\ '.join(shown(span.high) for span in spans[:-1]) + r'\right\}'
    return r' \cup '.join(map(span_latex, spans)) or r'\varnothing'


def listed(items, lead=''):
    """Formulas parted by commas, in as many lines as a phone needs."""
    lines = []
    for item in items:
        if lines and width(lines[-1] + item) < LINE - 3:
            lines[-1] += rf',\quad {item}'
        else:
            lines = [*lines[:-1], *(f'{last},' for last in lines[-1:]), item if lines else lead + item]
    return rows(*lines)


def _rounded(value):
    return value.xreplace({number: Float(f'{number:.6g}', 15) for number in value.atoms(Float)})
