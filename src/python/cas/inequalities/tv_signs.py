"""The table of signs of an expression: its critical points, and its sign at them and between them.

Algebra proposes the points, and numbers decide: a false root of a squared equation changes nothing and is dropped,
and a point that algebra missed is found by the search.
"""

from dataclasses import replace

import sympy as sp
from sympy import FiniteSet, Interval, Rational, S, Union

from tv_approximate import range_warning
from tv_board import LINE, rows, width
from tv_core import UserError, spoken, to_latex as L
from tv_domain import seams
from tv_equations import solve_equation
from tv_measure import Measure, size_of
from tv_periods import counts_within, is_bounded, lies_in, members, period_of
from tv_scan import MOST_TURNS, scan

WANTED = {'<': {-1}, '<=': {-1, 0}, '>': {1}, '>=': {0, 1}, '!=': {-1, 1}, '==': {0}}
ENDLESS = 'El signo cambia demasiadas veces: indica un intervalo más corto, como 0 <= x <= 2pi.'
_MARKS = {1: '+', -1: '-', 0: '0', None: r'\nexists'}


class Signs:
    """The signs of `typed` over the unknown's span, or over one `period`. `roots` are those that algebra proposes.

    `ends` are the span's ends with the critical points between them; `at` has the sign at each, `between` in each gap.
    """

    def __init__(self, typed, roots, unknown):
        self.unknown, self.measure = unknown, Measure(typed)
        x = unknown.symbol
        self.period = None if is_bounded(unknown.span) else period_of(typed, x)
        self.span = unknown.span if self.period is None else Interval(0, self.period)
        proposed = self._within_span([*roots, *seam_points(typed, replace(unknown, span=self.span))])
        found = scan(self.measure, x, self.span, proposed)
        if found.unfinished:
            raise UserError(ENDLESS)
        self.warnings = [range_warning(found.searched)] if found.turns and found.searched else []
        self.ends = [self.span.inf, *self._inner([*proposed, *found.turns]), self.span.sup]
        self.at = [self.measure.sign({x: end}) if end.is_finite else None for end in self.ends]
        self.between = [self._sign_between(low, high) for low, high in zip(self.ends, self.ends[1:])]
        for i in range(len(self.ends) - 2, 0, -1):
            if self.between[i - 1] == self.at[i] == self.between[i]:
                del self.ends[i], self.at[i], self.between[i]

    def where(self, sign):
        """The numbers of the span at which the expression is `sign` 0."""
        wanted, parts, start = WANTED[sign], [], None
        for end, here, after in zip(self.ends, self.at, [*self.between, None]):
            if start is not None and not (here in wanted and after in wanted):
                parts.append(Interval(start[0], end, start[1], here not in wanted))
                start = None
            elif start is None and here in wanted and after not in wanted:
                parts.append(FiniteSet(end))
            if start is None and after in wanted:
                start = end, here not in wanted
        return Union(*parts)

    def choose(self, region, sign, name_points=True):
        """Ends a region with the table and with the intervals that it gives."""
        x, points = self.unknown.symbol, self.ends[1:-1]
        region.set = self.where(sign)
        region.warnings += self.warnings
        if any(point.has(sp.Float) for point in points):
            region.warnings.append('Los extremos son valores aproximados.')
        if name_points and points:
            why = 'Ahí se anula la diferencia de los dos lados, o deja de estar definida.'
            if self.period is not None:
                why = f'Son los de un periodo, que mide {spoken(self.period)}.'
            region.add('Puntos críticos', _listed(x, points), why)
        why = 'El signo solo puede cambiar en los puntos críticos: basta probar un número de cada intervalo.'
        if sign == '==':
            why = (
                'Es el signo de la diferencia de los dos lados: donde es 0, la ecuación se cumple en todo el intervalo.'
            )
        region.add('Estudiar el signo', self._table(), why if points else 'Tiene siempre el mismo signo.')
        if self.period is not None:
            region.repeat(self.period)
        return region.end(self.unknown, 'Elegir los intervalos', self._ends_note(sign))

    def _within_span(self, roots):
        n = self.unknown.n
        families = [root for root in roots if root.has(n)]
        if families and not is_bounded(self.span):
            raise UserError(ENDLESS)
        if sum(len(counts_within(root, n, self.span)) for root in families) > 2 * MOST_TURNS:
            raise UserError(ENDLESS)
        return [point for point in members(roots, n, self.span) if lies_in(point, self.span)]

    def _inner(self, points):
        """The points strictly inside the span, in order and each once; of two equal ones the exact one."""
        kept = []
        for point in sorted(points, key=size_of):
            if not lies_in(point, self.span.interior):
                continue
            if kept and size_of(point - kept[-1]) == 0:
                kept[-1] = min(kept[-1], point, key=lambda item: (item.has(sp.Float), item.count_ops()))
            else:
                kept.append(point)
        return kept

    def _sign_between(self, low, high):
        """0 only when it is 0 at several numbers."""
        for share in (Rational(37, 97), Rational(83, 101), Rational(7, 103)):
            if low.is_finite and high.is_finite:
                point = low + (high - low) * share
            elif low.is_finite or high.is_finite:
                end, onward = (low, 1) if low.is_finite else (high, -1)
                point = end + onward * share * (1 + abs(end) / 1000)
            else:
                point = share
            sign = self.measure.sign({self.unknown.symbol: point})
            if sign != 0:
                return sign
        return 0

    def _table(self):
        """In one row while a phone's line holds it, else one interval under the other."""
        heads = [f'({L(low)},{L(high)})' for low, high in zip(self.ends, self.ends[1:])]
        marks = [_MARKS[sign] for sign in self.between]
        if sum(width(head) for head in heads) > LINE:
            lines = r'\\[3pt] '.join(f'{head} & {mark}' for head, mark in zip(heads, marks))
            return rf'\begin{{array}}{{c|c}}{lines}\end{{array}}'
        return rf'\begin{{array}}{{{"c" * len(heads)}}}{" & ".join(heads)}\\ \hline {" & ".join(marks)}\end{{array}}'

    def _ends_note(self, sign):
        points = list(zip(self.ends, self.at))[1:-1]
        inside, outside = ([point for point, here in points if here == kind] for kind in (0, None))
        if sign not in ('<=', '>=') or not inside or len(inside) + len(outside) < len(points):
            return None
        if len(inside) == len(outside) == 1:
            return (
                f'El {spoken(inside[0])} entra, porque ahí se cumple la igualdad. '
                f'El {spoken(outside[0])} no: la expresión no está definida.'
            )
        return None if outside else 'Los extremos entran, porque ahí se cumple la igualdad.'


def seam_points(typed, unknown):
    """Where the formula changes or stops having a value: single points, and families of them."""
    found = []
    for inside in seams(typed, unknown.symbol):
        try:
            found += solve_equation(inside, S.Zero, unknown, depth=1).roots
        except UserError:
            continue  # left to the search by numbers
    return found


def _listed(x, points):
    lines = []
    for point in points:
        said = f'{L(x)} {chr(92) + "approx" if point.has(sp.Float) else "="} {L(point)}'
        if lines and width(lines[-1] + said) < LINE - 3:
            lines[-1] += rf',\quad {said}'
        else:
            lines.append(said)
    return rows(*(line + (',' if line is not lines[-1] else '') for line in lines))
