"""L'Hôpital's rule and Taylor's polynomials, and the moves that prepare a quotient for them."""

from sympy import (
    Abs,
    Mul,
    Pow,
    acos,
    asin,
    atan,
    cancel,
    cos,
    cot,
    csc,
    diff,
    factor_terms,
    factorial,
    fraction,
    log,
    sec,
    sin,
    tan,
    together,
)

from tv_core import spoken
from tv_core import to_latex as L
from tv_limit_moves import Move, goes_to_zero
from tv_limit_values import JUMPS, Open, tends
from tv_power_series import NoSeries, taylor

LHOPITAL = 'Regla de L’Hôpital'


def hopital(f, way):
    if f.has(*JUMPS, Abs, factorial):
        return None
    above, below = fraction(together(f)) if f.is_Add else fraction(f)
    if below == 1:
        return None
    return _derive_both(above, below, way, ())


def _derive_both(above, below, way, before):
    if not _is_indeterminate(above, below, way):
        return None
    x = way.x
    top, bottom = diff(above, x), diff(below, x)
    if bottom == 0 or (top / bottom).count_ops() > 40 + 2 * (above / below).count_ops():
        return None
    then = top / bottom
    if any(power.exp.is_negative for power in top.atoms(Pow) | bottom.atoms(Pow)):
        then = cancel(together(then)) if then.is_rational_function(x) else factor_terms(together(then))
    raw = way.lim_quotient(top, bottom)
    short = way.lim_of(then) if then.has(x) else L(then)
    return Move(
        (
            *before,
            (
                LHOPITAL,
                [raw] if raw == short or not then.has(x) else [raw, short],
                'Con 0/0 o ∞/∞ se puede derivar arriba y abajo por separado. No es la derivada del cociente.',
            ),
        ),
        then,
    )


def _is_indeterminate(above, below, way):
    """Whether it is seen to be 0/0 or ∞/∞: with anything else the rule gives a wrong value."""
    try:
        top, bottom = tends(above, way), tends(below, way)
    except Open:
        return False
    return top == 0 == bottom or bool(top.is_infinite and bottom.is_infinite)


def by_taylor(f, way):
    """Where derivatives would grow out of hand: the first term of each series."""
    above, below = fraction(together(f)) if f.is_Add else fraction(f)
    x, a = way.x, way.a
    if a.is_infinite or diff(above, x, 3).count_ops() + diff(below, x, 3).count_ops() < 12:
        return None
    leads, lines = [], []
    for part in (above, below):
        if part.is_polynomial(x):
            leads.append(part)
            continue
        try:
            series = (enumerate(taylor(part, x, a, order)) for order in (2, 8))  # the first terms cost little
            lead = next((value * (x - a) ** power for terms in series for power, value in terms if value != 0), None)
        except NoSeries:
            return None
        if lead is None:
            return None
        leads.append(lead)
        lines.append(f'{spoken(part)} ≈ {spoken(leads[-1])}')
    then = cancel(leads[0] / leads[1])
    shown = [way.lim_quotient(*leads)] + ([way.lim_of(then)] if then.has(x) else [])
    return Move((('Desarrollar en serie', shown, f'Cerca de {spoken(a)}, {" y ".join(lines)}.'),), then)


def product_as_quotient(f, way):
    if f.has(*JUMPS, Abs, factorial):
        return None
    above, below = fraction(f)
    logs = [part for part in Mul.make_args(above) if part.has(log, acos, atan, asin) and part.has(way.x)]
    if logs:
        top = Mul(*logs)
    else:
        top = next((part for part in Mul.make_args(above) if part.has(way.x) and goes_to_zero(part, way)), None)
        if top is None:
            return None
    bottom = 1 / (f / top)
    return _derive_both(top, bottom, way, (quotient_line(top, bottom, way),))


def quotient_line(top, bottom, way):
    return (
        'Escribir como cociente',
        [way.lim_quotient(top, bottom)],
        'Multiplicar por algo es dividir entre su inverso. Así 0·∞ pasa a ser 0/0 o ∞/∞.',
    )


def to_sines(f, way):
    if not f.has(tan, cot, sec, csc):
        return None
    then = f
    for kind, value in (
        (tan, lambda u: sin(u) / cos(u)),
        (cot, lambda u: cos(u) / sin(u)),
        (sec, lambda u: 1 / cos(u)),
        (csc, lambda u: 1 / sin(u)),
    ):
        then = then.replace(kind, value)
    then = together(then)
    return Move((('Pasar a senos y cosenos', [way.lim_of(then)], ''),), then)
