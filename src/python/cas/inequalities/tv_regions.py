"""Sets of real numbers as answers: intervals and points, once or in every period, and how they are written."""

from sympy import FiniteSet, Interval, S, Union

from tv_board import LINE, rows, width
from tv_core import result, spoken, to_latex as L, to_text
from tv_solutions import OR, Way, in_reading_order, united

SIGNS = {'<': '<', '<=': r'\le', '>': '>', '>=': r'\ge', '!=': r'\ne', '==': '='}
SPOKEN_SIGNS = {'<': '<', '<=': '≤', '>': '>', '>=': '≥', '!=': '≠'}


class Region(Way):
    """The steps to a set of numbers (to one turn of it, when `period` is given)."""

    def __init__(self, numbers=S.EmptySet):
        super().__init__()
        self.set = numbers
        self.period = None

    def end(self, unknown, title='Conclusión', why=None):
        return self.add(title, region_latex(self, unknown), why)

    def repeat(self, period):
        """Takes the set, found between 0 and the period, for what holds in every period."""
        if self.set == Interval(0, period):
            self.set = S.Reals
        elif not self.set.is_empty:
            self.period = period
        return self


def region_answer(region, unknown, typed):
    """The answer record of a region; its last step says what the answer says."""
    said = region_latex(region, unknown)
    if not region.steps or region.steps[-1]['latex'].replace(' ', '') != said.replace(' ', ''):
        region.add('Solución', said)
    region.steps[-1]['latex'] = said
    return result(
        unknown.symbol,
        text=region_text(region, unknown),
        latex=said,
        numeric=False,
        inputLatex=typed,
        steps=region.steps,
        warnings=list(dict.fromkeys(region.warnings)),
    )


def region_latex(region, unknown):
    """2 < x ≤ 5, or several such pieces joined by «o»."""
    pieces = _pieces(region, unknown, L, SIGNS)
    if pieces is None:
        return r'\text{Sin solución en }\mathbb{R}'
    line = OR.join(pieces)
    lines = [line] if width(line) <= LINE + 4 else [*(piece + r'\quad\text{o}' for piece in pieces[:-1]), pieces[-1]]
    if region.period is not None:
        integers = rf'{L(unknown.n)}\in\mathbb{{Z}}'
        together = rf'{lines[-1]},\quad {integers}'
        lines[-1:] = [together] if width(together) <= LINE else [lines[-1] + ',', integers]
    return rows(*lines)


def region_text(region, unknown):
    """The same, as it would be typed: 2 < x <= 5."""
    pieces = _pieces(region, unknown, to_text, {sign: sign for sign in SIGNS})
    return '{}' if pieces is None else ' o '.join(pieces)


def region_spoken(region, unknown):
    """The same inside a sentence: 2 < x ≤ 5."""
    return ' o '.join(_pieces(region, unknown, spoken, SPOKEN_SIGNS) or [])


def _pieces(region, unknown, write, signs):
    x, found = write(unknown.symbol), region.set
    if found.is_empty:
        return None
    if found == S.Reals:
        return [rf'{x}\in\mathbb{{R}}' if write is L else f'{x} ∈ ℝ']
    turn = 0 if region.period is None else region.period * unknown.n

    def end(point):
        return in_reading_order(point + turn, write)

    parts = _parts(found)
    holes = united([point + turn for point in _holes(parts, region.period)])
    if holes:
        between = r',\quad ' if write is L else ', '
        return [between.join(f'{x} {signs["!="]} {in_reading_order(hole, write)}' for hole in holes)]
    parts = parts if region.period is None else _around_zero(parts, region.period)
    return [_piece(part, x, end, signs) for part in parts]


def _parts(found):
    parts = list(found.args) if isinstance(found, Union) else [found]
    flat = [FiniteSet(point) for part in parts if isinstance(part, FiniteSet) for point in part] + [
        part for part in parts if not isinstance(part, FiniteSet)
    ]
    return flat if len(flat) == 1 else sorted(flat, key=lambda part: float(part.inf))


def _holes(parts, period):
    """The missing points, when the set is the whole line (or period) but for those."""
    ends = (-S.Infinity, S.Infinity) if period is None else (0, period)
    if (parts[0].inf, parts[-1].sup) != ends or any(a.sup != b.inf for a, b in zip(parts, parts[1:])):
        return []
    at_zero = [S.Zero] if period is not None and parts[0].left_open else []
    return [*at_zero, *(part.inf for part in parts[1:])]


def _around_zero(parts, period):
    """What ends a period goes on into the next: 5π/3 < x ≤ 2π and 0 ≤ x < π/3 are one piece."""
    first, last = parts[0], parts[-1]
    if len(parts) == 1 or last.sup != period or getattr(last, 'right_open', False):
        return parts
    if isinstance(last, FiniteSet):
        return parts[:-1]
    if isinstance(first, FiniteSet):
        return parts[1:]
    return [Interval(last.inf - period, first.sup, last.left_open, first.right_open), *parts[1:-1]]


def _piece(part, x, end, signs):
    if isinstance(part, FiniteSet):
        return f'{x} = {end(next(iter(part)))}'
    low, high = part.start, part.end
    below, above = (signs['<' if edge else '<='] for edge in (part.left_open, part.right_open))
    if low == -S.Infinity:
        return f'{x} {above} {end(high)}'
    if high == S.Infinity:
        return f'{x} {signs[">" if part.left_open else ">="]} {end(low)}'
    return f'{end(low)} {below} {x} {above} {end(high)}'
