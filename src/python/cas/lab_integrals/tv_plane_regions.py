"""A region of the plane as strips between two curves: found from its borders, folded over an axis, or cut the other way."""

from dataclasses import dataclass, replace
from itertools import combinations

import sympy as sp
from sympy import Interval, S

from tv_core import UserError, spoken, value_at
from tv_equations import solve_equation
from tv_forms import shortest_number
from tv_limit_values import JUMPS
from tv_measure import size_of
from tv_patience import within
from tv_quadrature import numeric_integral
from tv_signs import Signs
from tv_solutions import Unknown
from tv_values import exact_at, has_value


@dataclass(frozen=True)
class Strip:
    """The points between the curves `low` ≤ `high`, while the variable runs from `start` to `end`."""

    start: sp.Expr
    end: sp.Expr
    low: sp.Expr
    high: sp.Expr


def signed_stretches(f, x, a, b):
    """(start, end, sign) for each stretch of [a, b] on which f keeps its sign."""
    if not f.has(x):
        return [(a, b, int(sp.sign(size_of(f) or 0)))]
    signs, found = _signs(f, x, Interval(a, b)), []
    for start, end, sign in zip(signs.ends, signs.ends[1:], signs.between):
        if sign is None:
            raise UserError(f'La función no toma valores reales entre {spoken(start)} y {spoken(end)}.')
        found.append((found.pop()[0] if found and found[-1][2] == sign else start, end, sign))
    return found


def crossings(f, g, x):
    """Where two curves meet, in order. Refuses curves that meet for ever."""
    if not (f - g).has(x):
        return []
    signs = _signs(f - g, x, S.Reals)
    if signs.period is not None or signs.warnings and len(signs.ends) > 8:
        raise UserError('Las curvas no encierran una sola región: escribe los límites a y b.')
    return [point for point, sign in zip(signs.ends, signs.at) if sign == 0]


def between(f, g, x, a, b):
    """The strips that two curves enclose over [a, b]."""
    return [
        Strip(start, end, *((g, f) if sign > 0 else (f, g)))
        for start, end, sign in signed_stretches(f - g, x, a, b)
        if sign
    ]


def folded(strips, x, level):
    """Distances to the line at `level`, which runs along the variable: what lies on both sides of it counts once."""
    parts = []
    for strip in strips:
        low, high = strip.low - level, strip.high - level
        for start, end in _gaps(strip.start, strip.end, [low, high], x):
            if _inside(low, x, start, end) >= 0:
                parts.append(Strip(start, end, low, high))
            elif _inside(high, x, start, end) <= 0:
                parts.append(Strip(start, end, -high, -low))
            else:
                parts += [Strip(start, end, S.Zero, high), Strip(start, end, S.Zero, -low)]
    return _united(parts, x)


def mirrored(strips, x, level):
    """The strips right of x = `level`, joined with the mirror image of those left of it."""
    parts = []
    for strip in strips:
        if strip.end > level:
            parts.append(replace(strip, start=max(strip.start, level)))
        if strip.start < level:
            low, high = (exact_at(curve, {x: 2 * level - x}) for curve in (strip.low, strip.high))
            parts.append(Strip(2 * level - min(strip.end, level), 2 * level - strip.start, low, high))
    return _united(parts, x)


def turned(strips, x, y):
    """The same region in strips along y. None when a border jumps, or cannot be solved for x."""
    if any(curve.has(*JUMPS) for strip in strips for curve in (strip.low, strip.high)):
        return None
    parts = []
    for strip in strips:
        borders = [
            (_at(strip.low, x, side), _at(strip.high, x, side), side) for side in (strip.start, strip.end)
        ]  # from, to, and x along it
        for curve in (strip.low, strip.high):
            for start, end, sign in signed_stretches(curve.diff(x), x, strip.start, strip.end):
                if sign:
                    heights = [_at(curve, x, start), _at(curve, x, end)]
                    borders.append((*heights[::sign], _inverse(curve, x, y, start, end)))
        if any(part is None or not has_value(part) for border in borders for part in border):
            return None
        for start, end in _pairs([height for border in borders for height in border[:2]]):
            met = [side for first, last, side in borders if _covers(first, last, start, end)]
            met.sort(key=lambda side: _inside(side, y, start, end))
            parts += [Strip(start, end, *pair) for pair in zip(met[::2], met[1::2])]
    before, after = _area(strips, x), _area(parts, y)
    return _united(parts, y) if before and after and abs(before - after) < 1e-7 * before else None


def _area(strips, x):
    areas = [numeric_integral(strip.high - strip.low, x, strip.start, strip.end) for strip in strips]
    return None if None in areas else sum(areas)


def _signs(f, x, span):
    unknown = Unknown(x, span=span)
    try:
        roots = within(1.5, lambda: solve_equation(f, S.Zero, unknown, brief=True).roots, [])
    except UserError:
        roots = []  # left to the search by numbers
    return Signs(f, roots, unknown)


def _united(strips, x):
    """Strips that may overlap as strips that do not."""
    found = []
    for first, last in _pairs([end for strip in strips for end in (strip.start, strip.end)]):
        here = [strip for strip in strips if _covers(strip.start, strip.end, first, last)]
        gaps = [p - q for s, t in combinations(here, 2) for p in (s.low, s.high) for q in (t.low, t.high)]
        for start, end in _gaps(first, last, gaps, x):
            for low, high in _merged(here, lambda curve: _inside(curve, x, start, end)):
                before = next((s for s in found if (s.end, s.low, s.high) == (start, low, high)), None)
                if before:
                    found.remove(before)
                found.append(Strip(before.start if before else start, end, low, high))
    return found


def _merged(strips, height):
    spans = []
    for strip in sorted(strips, key=lambda strip: height(strip.low)):
        if spans and height(strip.low) <= height(spans[-1][1]):
            spans[-1][1] = max(spans[-1][1], strip.high, key=height)
        else:
            spans.append([strip.low, strip.high])
    return spans


def _gaps(a, b, expressions, x):
    """[a, b] cut wherever one of the expressions changes its sign."""
    return _pairs([a, b, *(end for f in set(expressions) for _, end, _ in signed_stretches(f, x, a, b))])


def _pairs(points):
    """The gaps between numbers, in order."""
    kept = []
    for point in sorted(points, key=size_of):
        if not kept or size_of(point - kept[-1]) != 0:
            kept.append(point)
    return list(zip(kept, kept[1:]))


def _covers(first, last, start, end):
    return float(first) < float(start + end) / 2 < float(last)


def _inside(curve, x, start, end):
    """The height at no special place of a gap."""
    height = value_at(curve, {x: float(start) + 0.4137 * float(end - start)})
    if height is None or isinstance(height, complex):
        raise UserError(f'Una curva no toma valores reales entre {spoken(start)} y {spoken(end)}.')
    return height


def _at(curve, x, point):
    return shortest_number(exact_at(curve, {x: point}))


def _inverse(curve, x, y, start, end):
    """The branch of x(y) that goes back along the curve between `start` and `end`."""
    free_x, free_y = sp.Dummy(), sp.Dummy()
    plain = curve.replace(sp.Abs, lambda u: u if _inside(u, x, start, end) > 0 else -u)
    try:
        branches = within(4, lambda: sp.solve(plain.subs(x, free_x) - free_y, free_x, check=False), [])
    except NotImplementedError:
        return None
    places = [float(start) + share * float(end - start) for share in (0.11, 0.47, 0.93)]
    for branch in (branch.subs(free_y, y) for branch in branches if not branch.has(sp.I, sp.LambertW)):
        back = [value_at(branch, {y: value_at(curve, {x: place})}) for place in places]
        if None not in back and all(abs(p - q) < 1e-8 * float(end - start) for p, q in zip(back, places)):
            return branch
    return None
