"""Improper integrals on the board: limits where the interval or the function has no end."""

import math
from functools import lru_cache

import sympy as sp
from sympy import S, oo

from tv_board import equal, rows
from tv_core import fresh_letter, spoken, step, to_latex as L, value_at
from tv_forms import shortest_number
from tv_improper import singular_points
from tv_integral_moves import integral
from tv_integral_table import slope_of
from tv_leading_terms import leading_near
from tv_limit_evidence import has_poles_for_ever
from tv_limit_values import Open, Way, tends
from tv_limits import limit_of
from tv_patience import within
from tv_quadrature import confirms
from tv_values import exact_at, has_value


@lru_cache(maxsize=1)
def singularities(f, x, a, b):
    """Where f has no finite value on [a, b], ends included."""
    if not _can_break(f, x):
        return []
    points = {end for end in (a, b) if end.is_finite} | set(within(0.8, lambda: singular_points(f, x, a, b), ()))
    return sorted((point for point in points if point.is_comparable and _breaks_at(f, x, point)), key=float)


def why_no_end(f, x, a, b):
    """The step that shows, without a primitive, that the integral diverges at an infinite end; None when nothing does."""
    for way in (Way(x, end) for end in (a, b) if end.is_infinite):
        if has_poles_for_ever(f, way):
            why = 'La función tiene asíntotas verticales tan lejos como se quiera.'
            return step('Asíntotas sin fin', rf'{integral(f, x, a, b)}\ \text{{diverge}}', why)
        waves = sp.Mul(*(part for part in sp.Mul.make_args(f) if _is_wave(part, x)))
        if waves != 1 and limit_of(f / waves, way) not in (None, S.NaN, 0):
            why = 'Las ondas no se apagan: el área sube y baja sin acercarse a ningún valor, o crece sin fin.'
            return step('Oscila sin apagarse', rf'{integral(f, x, a, b)}\ \text{{diverge}}', why)
        try:
            value = tends(f, way)
        except Open:
            value = limit_of(f, way)
        if isinstance(value, sp.AccumBounds):
            if value.min <= 0 <= value.max:
                continue
            shown = rf'{L(value.min)} \le {L(f)} \le {L(value.max)}'
        elif value in (None, S.NaN, 0):
            continue
        else:
            shown = equal(way.lim_of(f), L(value))
        return step('El integrando no tiende a 0', shown, 'El área que se va sumando no se agota nunca.')
    return None


def _is_wave(part, x):
    base, power = part.as_base_exp()
    return isinstance(base, (sp.sin, sp.cos)) and power.is_Integer and power > 0 and slope_of(base.args[0], x)


def why_too_large(f, x, a, b, breaks):
    """The step that shows the divergence by comparison with a power; None when there is no such reason."""
    ways = [Way(x, end) for end in (a, b) if end.is_infinite]
    ways += [Way(x, point, side) for point in breaks for side, end in (('+', b), ('-', a)) if point != end]
    for way in ways:
        lead = leading_near(f, way)
        if lead is None or not lead.has(x):
            continue
        distance = x if way.a.is_infinite else x - way.a
        order = sp.simplify(distance * lead.diff(x) / lead)
        if order.is_number and (order >= -1 if way.a.is_infinite else order <= -1) and limit_of(f / lead, way) == 1:
            return step(
                'Comparar con una potencia',
                equal(L(f), L(lead), sign=r'\sim'),
                f'Cerca de {spoken(way.a)} las dos se comportan igual, y la integral de esa potencia diverge.',
            )
    return None


def why_infinite_inside(f, x, a, b, only_awkward=True):
    """The step that shows a pole inside [a, b]; None when none is seen.

    With `only_awkward`, at a number for which limits by hand are no help.
    """
    if not (a.is_finite and b.is_finite):
        return None
    zeros = [part.base for part in f.atoms(sp.Pow) if part.exp.is_Integer and part.exp < 0 and part.has(x)]
    zeros += [sp.cos(*part.args) for part in f.atoms(sp.tan, sp.sec) if part.has(x)]
    zeros += [sp.sin(*part.args) for part in f.atoms(sp.cot, sp.csc) if part.has(x)]
    for below in zeros:
        for pole in _sign_changes(below, x, float(a), float(b)):
            if only_awkward and any(abs(12 * size - round(12 * size)) < 1e-9 for size in (pole, pole**2, pole / math.pi)):
                continue
            gaps = [gap * max(1, abs(pole)) for gap in (1e-6, 1e-9)]
            far, near = (value_at(f, {x: pole + gap}) for gap in gaps)
            if far and near and abs(near) > 990 * abs(far):
                why = f'Ahí hay una asíntota, y la función crece al menos como 1/({x} − c): el área no es finita.'
                return step('Buscar asíntotas', rf'{L(below)} = 0\ \text{{en}}\ {L(x)} \approx {pole:.5g}', why)
    return None


def _sign_changes(g, x, a, b):
    """Some of the places between a and b where g changes its sign, to the last digit."""

    def sign(point):
        value = value_at(g, {x: point})
        return (value > 0) - (value < 0) if isinstance(value, (int, float)) else 0

    marks = [(point, sign(point)) for point in (a + (b - a) * i / 61 for i in range(62))]
    for (low, before), (high, after) in zip(marks, marks[1:]):
        if before * after < 0:
            for _ in range(60):
                middle = (low + high) / 2
                low, high = (middle, high) if sign(middle) == before else (low, middle)
            if a + 1e-5 * max(1, abs(a)) < low < b - 1e-5 * max(1, abs(b)):
                yield low


def by_limits(f, x, a, b, breaks, F):
    """(value, steps) through the primitive F, for a < b; the value is nan when it diverges. None when F does not serve."""
    inside = [point for point in breaks if point not in (a, b)]
    cuts = [a, *(inside or ([S.Zero] if a.is_infinite and b.is_infinite else [])), b]
    pieces, whole = list(zip(cuts, cuts[1:])), integral(f, x, a, b)
    several, told, total = len(pieces) > 1, [], S.Zero
    if inside:
        why = f'El {spoken(inside[0])} está dentro de [{spoken(a)}, {spoken(b)}]: Barrow no puede saltarlo.'
        shown = _blow_up(f, x, inside[0])
        told.append(step('Buscar asíntotas' if r'\infty' in shown else 'Buscar discontinuidades', shown, why))
    if several:
        told.append(
            step(
                f'Partir en {spoken(cuts[1])}' if len(pieces) == 2 else 'Partir el intervalo',
                equal(whole, ' + '.join(integral(f, x, *piece) for piece in pieces)),
                'La integral existe solo si existen todas las partes.',
            )
        )
    for number, (start, end) in enumerate(pieces):
        value, steps = _piece(f, x, start, end, F, breaks, brief=several)
        if value is None:
            return None
        told += (
            [{**line, 'title': f'Estudiar la {_ORDINALS[min(number, 4)]} parte'} for line in steps]
            if several
            else steps
        )
        if value is S.NaN or value.is_infinite:
            why = 'Basta con que una de las partes no sea finita.'
            return S.NaN, [*told, step('Conclusión', rf'{whole}\ \text{{diverge}}', why)] if several else told
        if not _serves(F, f, x, start, end):
            return None
        total += value
    total = shortest_number(total)
    if several:
        told.append(step('Sumar las partes', equal(whole, L(total)), 'Todas son finitas: la integral converge.'))
    return total, told


_ORDINALS = ('primera', 'segunda', 'tercera', 'cuarta', 'siguiente')


def _serves(F, f, x, a, b):
    """Whether Barrow's rule holds well inside (a, b): neither a jump of F nor a pole of f went unnoticed."""
    margin = (b - a) / 1000 if a.is_finite and b.is_finite else sp.Rational(1, 1000)
    start, end = (a + margin if a.is_finite else b - 40), (b - margin if b.is_finite else a + 40)
    change = (exact_at(F, {x: end}) - exact_at(F, {x: start})).evalf(20, maxn=500)
    return confirms(change, f, x, start, end)


def _piece(f, x, a, b, F, breaks, brief):
    """One stretch whose trouble is at its ends only: its value by limits, and the steps."""
    at_bottom, at_top = (end.is_infinite or end in breaks for end in (a, b))
    if (a.is_infinite or b.is_infinite) and any(part.has(x) for part in F.atoms(sp.tan, sp.cot)):
        return None, []  # such primitives jump for ever
    top = limit_of(F, Way(x, b, '-')) if at_top else exact_at(F, {x: b})
    bottom = limit_of(F, Way(x, a, '+')) if at_bottom else exact_at(F, {x: a})
    if top is None or bottom is None or top.has(sp.zoo) or bottom.has(sp.zoo):
        return None, []
    infinite = [end for end in (top, -bottom) if end.is_infinite]
    value, whole = sum(infinite) if infinite else top - bottom, integral(f, x, a, b)
    if value is S.NaN:
        return value, [step('Calcular el límite', rf'{whole}\ \text{{diverge}}', 'No hay un límite finito.')]
    value = shortest_number(value)
    if at_top and at_bottom:
        return value, [
            step('Calcular los límites', equal(whole, L(value)), 'Los dos extremos se alcanzan como límites.')
        ]
    end, letter = (b, 'b') if at_top else (a, 'a')
    moving = fresh_letter(f'{letter}cdmk', x)
    way = Way(moving, end, '-' if at_top else '+')
    barrow = way.lim_of(F.subs(x, moving) - bottom if at_top else top - F.subs(x, moving))
    if brief:
        return value, [step('', equal(whole, barrow, L(value)))]
    why = {
        oo: f'∞ no es un número: se integra hasta {moving} y luego se hace crecer {moving}.',
        -oo: '−∞ no es un número: se integra desde un número y luego se aleja.',
    }.get(end, f'En {spoken(end)} la función no tiene valor finito: se llega hasta él como límite.')
    part = integral(f, x, a, moving) if at_top else integral(f, x, moving, b)
    verdict = 'no es finito: la integral diverge' if value.is_infinite else 'es finito: la integral converge'
    return value, [
        step('Escribir como límite', equal(whole, way.lim(part)), why),
        step('Regla de Barrow', equal('', barrow), f'Una primitiva es {spoken(F)}.' if len(spoken(F)) < 60 else None),
        step('Calcular el límite', equal('', L(value)), f'El límite {verdict}.'),
    ]


def _blow_up(f, x, point):
    left, right = (limit_of(f, Way(x, point, side)) for side in '-+')
    if {left, right} & {None, S.NaN}:
        return rf'{L(x)} \ne {L(point)}'
    if left == right:
        return equal(Way(x, point).lim_of(f), L(right))
    return rows(*(f'{Way(x, point, side).lim_of(f)} = {L(value)}' for side, value in zip('-+', (left, right))))


def _can_break(f, x):
    breaking = (sp.log, sp.tan, sp.cot, sp.sec, sp.csc, sp.Piecewise, sp.gamma, sp.coth, sp.csch, sp.atanh)
    return any(part.base.has(x) and part.exp.is_negative for part in f.atoms(sp.Pow)) or any(
        part.has(x) for part in f.atoms(*breaking)
    )


def _breaks_at(f, x, point):
    return not all(has_value(exact_at(part, {x: point})) for part in (f, *f.atoms(sp.Pow, sp.Function)))
