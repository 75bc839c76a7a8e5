"""Where a function may be undefined or may jump."""

import sympy as sp

from tv_core import UserError, parse, spoken
from tv_domain import seams
from tv_measure import size_of
from tv_periods import TRIGONOMETRIC, period_of
from tv_spans import compare, in_order
from tv_zeros import zeros_between

# Of points without end, at least so many are looked at.
NEAREST = 4
# What jumps, or has its poles, where its argument is a whole number.
AT_WHOLE_NUMBERS = (sp.floor, sp.ceiling, sp.frac, sp.gamma, sp.factorial)
CROWDED = 'La función oscila tanto que sus puntos sospechosos se amontonan: no puedo hallarlos todos.'


def suspect_points(text, x):
    """Those of the function as typed, in order, and a warning when they have no end and only some are given."""
    typed = parse(text, evaluate=False)
    sources = [
        *seams(typed, x),
        *(power.base for power in typed.atoms(sp.Pow) if not power.exp.doit().is_Rational),
        *(part.args[0] for part in typed.atoms(sp.coth, sp.csch)),
        *(sp.sin(sp.pi * part.args[0]) for part in typed.atoms(*AT_WHOLE_NUMBERS)),
        *(relation.lhs - relation.rhs for relation in typed.atoms(sp.Rel)),
    ]
    points, is_endless = [], False
    for source in dict.fromkeys(source.doit() for source in sources):
        if any(part.has(x) for part in source.atoms(*TRIGONOMETRIC)):
            found, goes_on = _nearest_zeros(source, x, period_of(typed, x))
            points += found
            is_endless = is_endless or goes_on
        else:
            points += zeros_between(source, x, -sp.oo, sp.oo)
    if not is_endless:
        return in_order(points), None
    period = period_of(typed, x)
    more = f'Todo se repite cada {spoken(period)}' if period else 'Puede haber más'
    return in_order(points), f'{more}: solo se han estudiado los puntos más cercanos a 0.'


def _nearest_zeros(wave, x, whole_period):
    """A whole period of them when there is one, and whether there may be others."""
    period = whole_period or period_of(wave, x)
    reach = 2 * period if period else sp.S(10)
    try:
        zeros = zeros_between(wave, x, -reach, reach)
    except UserError:
        raise UserError(CROWDED) from None
    if not period and any(size_of(b - a) < 1e-3 for a, b in zip(zeros, zeros[1:])):
        raise UserError(CROWDED)
    in_period = sum(size_of(zero) >= 0 and compare(zero, period) < 0 for zero in zeros) if period else 0
    zeros.sort(key=lambda zero: abs(size_of(zero)))
    return zeros[: max(NEAREST, in_period)], bool(zeros) or not period
