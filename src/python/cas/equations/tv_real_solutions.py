"""The real solutions of an equation without letters, held against numbers before they are given.

The methods of school only propose. Every root and every member of a family is put into the equation as it was typed,
and the line is searched for what they missed: further roots, or whole intervals on which the equation holds.
"""

from dataclasses import replace

import sympy as sp
from sympy import Interval, S

from tv_approximate import MOST_LISTED, searched_way
from tv_core import UserError
from tv_equations import solve_equation
from tv_inequalities import domain_of, hull, solve_chain
from tv_measure import Measure, size_of
from tv_periods import counts_within, is_bounded, lies_in, members, period_of, waves
from tv_regions import Region, region_latex, region_spoken, region_text
from tv_root_checks import discard
from tv_scan import scan
from tv_signs import WANTED, Signs, seam_points
from tv_solutions import in_order, statement, united

# The members of a family that hold repeat after at most this many.
LONGEST_PATTERN = 12
# Where there are families, the search for other roots covers this many periods on each side.
PERIODS_SEARCHED = 4


def real_solutions(equation, typed, links, unknown, brackets=False):
    """A Way to single solutions, or a Region. `links` are further relations (relation, typed) that must hold."""
    x = unknown.symbol
    bounds = [link for link in links if link[0].rel_op != '==' and not waves(link[1], x)]
    given = solve_chain(bounds, unknown).set if bounds else S.Reals
    allowed = given.intersect(domain_of(typed, unknown)) if waves(typed, x) else given
    unknown = replace(unknown, span=hull(allowed))
    way = solve_equation(equation.lhs, equation.rhs, unknown, brackets)
    measure = Measure(typed)
    others = [link for link in links if link not in bounds]
    if way.always or _holds_on_intervals(measure, way, unknown):
        return _intervals(way, typed, given, others, unknown)
    _sift(way, allowed, unknown, lambda point: measure.sign({x: point}) == 0, _why_not(measure, way, unknown))
    turns = _turns(way, measure, unknown)
    if _is_zero_beside(turns, measure, unknown):  # the steps of floor x are too many to be looked at before
        return _intervals(way, typed, given, others, unknown)
    way = _completed(way, turns, equation.lhs - equation.rhs, measure, unknown)
    for relation, other in others:
        holds = _test_of(Measure(other), WANTED[relation.rel_op], x)
        _sift(way, allowed, unknown, holds, 'No cumple las demás condiciones.')
    return _confined(way, allowed, given, unknown)


def _test_of(measure, wanted, x):
    return lambda point: measure.sign({x: point}) in wanted


def _why_not(measure, way, unknown):
    tried = [root.subs(unknown.n, count) for root in way.roots for count in (0, 1)]
    if any(measure.sign({unknown.symbol: point}) for point in tried):
        return 'Al sustituir en la ecuación original, no se cumple.'
    return 'Ahí la ecuación original no está definida.'


def _window(roots, measure, unknown):
    """Where to search: the whole span, unless it holds endlessly many members of families."""
    span, n = unknown.span, unknown.n
    periods = [abs(sp.expand(root).coeff(n, 1)) for root in roots if root.has(n)]
    period = period_of(measure.expression, unknown.symbol)
    if period is not None:
        periods.append(period)
    if not periods or is_bounded(span) and size_of(span.measure / min(periods, key=size_of)) < MOST_LISTED:
        return span
    return _near_zero(span, period if period is not None else 2 * PERIODS_SEARCHED * max(periods, key=size_of))


def _near_zero(span, length):
    """The stretch of that length that is nearest to 0 within a span."""
    start = max(span.inf, min(-length / 2, span.sup - length, key=size_of), key=size_of)
    return Interval(start, min(start + length, span.sup, key=size_of))


def _holds_on_intervals(measure, way, unknown):
    """Between two seams a formula is 0 everywhere or only at single points: a look beside each seam and root tells."""
    points = [*way.roots, *seam_points(measure.expression, unknown)]
    return _is_zero_beside(points or [sp.Rational(37, 100)], measure, unknown)


def _is_zero_beside(points, measure, unknown):
    places = {float(size_of(point.subs(unknown.n, count)) or 0) for point in points for count in (0, 1)}
    return any(
        all(measure.look(unknown.symbol, place + side * gap * max(1, abs(place))) == 0 for gap in (1.3e-3, 3.1e-4))
        for place in places
        for side in (-1, 1)
    )


def _intervals(way, typed, given, others, unknown):
    if others:
        raise UserError('La ecuación se cumple en intervalos enteros: resuelve por separado las demás condiciones.')
    signs = Signs(typed, way.roots, unknown)
    region = signs.choose(Region(), '==')
    if way.always.replace(' ', '') == region_latex(region, unknown).replace(' ', ''):
        region.steps, region.warnings = way.steps, []
    elif way.always and not any(signs.between):
        region.steps = way.steps
        region.end(unknown, 'Donde está definida', 'Fuera de ahí, algún lado no tiene valor.')
    if given != S.Reals:
        if region.period is not None:
            raise UserError('Indica un intervalo con sus dos extremos, como 0 <= x <= 2pi.')
        region.set = region.set.intersect(given)
    return region


def _sift(way, allowed, unknown, holds, why):
    """Keeps the roots that pass a test, and of each family the members that do: sen 2x/cos x = 0 keeps πn of πn/2."""
    n = unknown.n
    discard(way, unknown, [root for root in way.roots if not root.has(n) and not holds(root)], why)
    kept = [part for root in way.roots for part in (_passing(root, allowed, n, holds) if root.has(n) else [root])]
    if kept != way.roots:
        way.roots = united(kept)
        way.add('Descartar soluciones', statement(way, unknown), why)


def _passing(family, allowed, n, holds):
    if allowed.is_empty:
        return [family]
    if is_bounded(allowed) and len(counts_within(family, n, allowed)) <= 2 * LONGEST_PATTERN:
        inside = [point for point in members([family], n, hull(allowed)) if lies_in(point, allowed)]
        passing = [point for point in inside if holds(point)]
        return [family] if passing == inside else passing
    widest = max(allowed.args if isinstance(allowed, sp.Union) else [allowed], key=lambda part: size_of(part.measure))
    tried = _near_zero(hull(widest), 2 * LONGEST_PATTERN * abs(sp.expand(family).coeff(n, 1)))
    points = {count: family.subs(n, count) for count in counts_within(family, n, tried)}
    verdicts = {count: holds(point) for count, point in points.items() if lies_in(point, allowed)}
    for every in range(1, LONGEST_PATTERN + 1):
        pattern = {(count % every, verdict) for count, verdict in verdicts.items()}
        if len(pattern) == len({first for first, _ in pattern}):
            firsts = sorted(first for first, verdict in pattern if verdict)
            return [family] if every == 1 and firsts else [sp.expand(family.subs(n, every * n + i)) for i in firsts]
    raise UserError('No pude comprobar todas las soluciones: indica un intervalo, como 0 <= x <= 2pi.')


def _searched(way, measure, unknown):
    """The stretch to search, and the roots known there."""
    window = _window(way.roots, measure, unknown)
    return window, [point for point in members(way.roots, unknown.n, window) if lies_in(point, window)]


def _turns(way, measure, unknown):
    return scan(measure, unknown.symbol, *_searched(way, measure, unknown)).turns


def _completed(way, turns, whole, measure, unknown):
    """The way itself when the search finds no other root; else the search's own."""
    x, n = unknown.symbol, unknown.n
    window, known = _searched(way, measure, unknown)
    edges = [point for point in seam_points(measure.expression, unknown) if not point.has(n)]
    ends = [end for end in (window.inf, window.sup) if end.is_finite]  # a double stands only beside 2π
    missed = [
        point
        for point in (*edges, *ends, *turns)
        if lies_in(point, window)
        and measure.sign({x: point}) == 0
        and all(size_of(point - root) != 0 for root in known)
    ]
    if not missed:
        return way
    period = None if is_bounded(unknown.span) else period_of(measure.expression, x)
    known = known if period is None else members(way.roots, n, Interval(0, period))
    exact = [point for point in (*known, *missed) if not point.has(sp.Float)]
    return searched_way(whole, unknown, measure.expression, _each_once(exact))


def _confined(way, allowed, given, unknown):
    """Lists the solutions that lie among the allowed numbers; endlessly many stay families, with that condition."""
    n = unknown.n
    families = [root for root in way.roots if root.has(n)]
    said = region_latex(Region(allowed), unknown)
    reason = '' if given != S.Reals else ', donde la ecuación está definida'
    why = f'Solo valen las que cumplen {region_spoken(Region(allowed), unknown)}{reason}.'
    if allowed.is_empty:
        why = 'Ningún número cumple todas las condiciones.'
    few = allowed.is_empty or (
        is_bounded(allowed) and sum(len(counts_within(root, n, allowed)) - 2 for root in families) <= MOST_LISTED
    )
    roots = members(way.roots, n, hull(allowed)) if few else way.roots
    kept = [root for root in roots if root.has(n) or lies_in(root, allowed)]
    if few and families:
        way.roots = in_order(_each_once(kept))
        return way.add(f'Dar valores a {n}', statement(way, unknown), why)
    if any(_leaves(family, allowed, n) for family in families):
        way.among = (said, region_text(Region(allowed), unknown))
    if way.among or kept != way.roots:
        way.roots = kept
        way.add('Aplicar las condiciones', statement(way, unknown), why)
    return way


def _leaves(family, allowed, n):
    """Whether some member lies outside."""
    outside = sp.Complement(S.Reals, allowed)
    if outside.is_empty or not is_bounded(outside):
        return not outside.is_empty
    if len(counts_within(family, n, outside)) > MOST_LISTED:
        return True
    return any(lies_in(point, outside) for point in members([family], n, hull(outside)))


def _each_once(points):
    return [point for at, point in enumerate(points) if all(size_of(point - other) != 0 for other in points[:at])]
