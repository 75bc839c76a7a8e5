"""Solutions as decimals, for equations that no formula of school solves."""

import math

import sympy as sp
from sympy import Float

from tv_board import equal, rows
from tv_core import UserError, decimal, spoken, to_latex as L, value_at
from tv_measure import Measure, size_of
from tv_periods import is_bounded, period_of
from tv_scan import remoteness, scan
from tv_solutions import Way, statement, united

# How many solutions are listed: of endlessly many, and of those in an interval.
MOST_SHOWN, MOST_LISTED = 10, 40
WHY_NOT = 'No encontré cómo despejar la incógnita: se busca un valor aproximado.'


def searched_way(f, unknown, typed=None, known=()):
    """The zeros that a search by numbers finds, beside the `known` ones. `typed` is f with nothing cancelled."""
    x, measure = unknown.symbol, Measure(f if typed is None else typed)
    period = None if is_bounded(unknown.span) else period_of(measure.expression, x)
    found = scan(measure, x, unknown.span if period is None else sp.Interval(0, period), known)
    zeros = [*dict.fromkeys([*known, *(turn for turn in found.turns if measure.sign({x: turn}) == 0)])]
    if period is not None and not found.unfinished:
        return _repeated(f, unknown, zeros, period)
    warnings = [range_warning(found.searched)] if found.searched else []
    most = MOST_LISTED if is_bounded(unknown.span) else MOST_SHOWN
    if len(zeros) > most or found.unfinished:
        if not zeros:
            raise UserError('La ecuación cambia demasiadas veces: indica un intervalo, como 0 <= x <= 10.')
        zeros = sorted(zeros, key=remoteness)[:most]
        warnings = [f'Hay más soluciones que estas {len(zeros)}: para ver otras, indica un intervalo.']
    way = approximate_way(f, unknown, zeros)
    if not zeros:
        way.add('Buscar cambios de signo', statement(way, unknown), 'f no se anula en ninguno de los puntos probados.')
    way.warnings += warnings
    return way


def range_warning(searched):
    low, high = map(_round_number, searched)
    return f'Se buscó con números entre {low} y {high}: fuera de ahí podría haber otras soluciones.'


def approximate_way(f, unknown, zeros, why=WHY_NOT):
    """Tells how the given zeros of f were enclosed and refined."""
    x = unknown.symbol
    way = Way(roots=sorted(zeros, key=size_of))
    zeros = [float(root) for root in way.roots if root.has(Float)]
    f = -f if L(f).startswith('-') else f
    way.add('Sin fórmula exacta', f'f({L(x)}) = {L(f)} = 0', why)
    if not way.roots:
        return way
    if not zeros:
        return way.add(
            'Probar números sencillos', statement(way, unknown), 'Al sustituirlos, la igualdad se cumple exactamente.'
        )
    enclosed = [_enclosure(f, x, zero) for zero in zeros[:3]]
    if all(enclosed):
        lines = [line for pair in enclosed for line in pair]
        why = 'f es continua y cambia de signo: entre los dos valores hay una solución.'
        way.add(
            'Encerrar la solución' if len(zeros) == 1 else 'Encerrar las soluciones', rows(*dict.fromkeys(lines)), why
        )
    slope = sp.diff(f, x)
    if slope.has(sp.Derivative, sp.Subs, sp.sign):
        way.add('Solución aproximada', statement(way, unknown), 'Se parte el intervalo por la mitad una y otra vez.')
        return way
    nth = sp.Symbol(f'{x}_n', real=True)
    quotient = f.subs(x, nth) / slope.subs(x, nth)
    change = f'+ {L(-quotient)}' if L(quotient).startswith('-') else f'- {L(quotient)}'
    way.add(
        'Método de Newton',
        equal(f'{x}_{{n+1}}', f'{L(nth)} {change}'),
        'Se sigue la tangente hasta el eje x, y se repite desde allí.',
    )
    way.add('Solución aproximada' if len(zeros) == 1 else 'Soluciones aproximadas', statement(way, unknown))
    return way


def _round_number(end):
    if abs(end) < 1e6:
        return decimal(Float(end), 4).replace('-', '−')
    return ('−' if end < 0 else '') + spoken(sp.Pow(10, int(math.log10(abs(end))), evaluate=False))


def _repeated(f, unknown, zeros, period):
    first_turn = [zero for zero in zeros if size_of(zero) >= 0 and size_of(period - zero) > 0]
    way = Way(roots=united([zero + period * unknown.n for zero in sorted(first_turn, key=size_of)]))
    way.add(
        'Sin identidad que ayude',
        f'f({L(unknown.symbol)}) = {L(f)} = 0',
        f'f se repite cada {spoken(period)}: basta buscar sus ceros en ese tramo.',
    )
    return way.add('Ceros de un periodo', statement(way, unknown), 'Se buscan los cambios de signo y se afinan.')


def _enclosure(f, x, zero):
    """Two round numbers around a zero, with the signs of f there."""
    for places in (0, 1, 2):
        unit = 10.0**-places
        low = math.floor(zero / unit) * unit
        ends = [round(low, places), round(low + unit, places)]
        values = [value_at(f, {x: end}) for end in ends]
        if all(isinstance(value, (int, float)) for value in values) and values[0] * values[1] < 0:
            return [
                rf'f({decimal(Float(end))})\approx {decimal(Float(value), 3)} {"<" if value < 0 else ">"} 0'
                for end, value in zip(ends, values)
            ]
    return None
