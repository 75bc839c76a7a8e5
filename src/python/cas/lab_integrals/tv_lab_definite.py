"""The tools of the definite integral: Barrow's rule beside the area, improper integrals, and four applications."""

import sympy as sp
from sympy import S

from tv_board import equal, rows
from tv_calc_lab_base import mark
from tv_core import UserError, result, step, sym, to_latex as L, to_text, value_at
from tv_definite import definite
from tv_forms import shortest_number
from tv_improper_steps import singularities
from tv_integral_moves import integral
from tv_limit_values import Way
from tv_limits import limit_of
from tv_measures import arc_element, area_plot, function_of, interval_of, limits_of, measured, stated, total_of
from tv_plane_regions import signed_stretches


def op_int_definite(request):
    """∫ `expr` from `lower` to `upper`, and the area where that is something else."""
    x = sym('x')
    f, (a, b) = function_of(request, x), limits_of(request)
    answer = _integral_answer(f, x, a, b)
    if answer['text'] != 'diverge' and a.is_finite and b.is_finite and a < b and (area := _area_steps(f, x, a, b)):
        answer['warnings'].append('f es negativa en parte del intervalo: la integral no es el área.')
        answer['sections'] = [{'title': 'Integral', 'steps': answer['steps']}, {'title': 'Área', 'steps': area}]
    return answer


def op_improper(request):
    """The same with an end at infinity or an asymptote, and whether it converges."""
    x = sym('x')
    f, (a, b) = function_of(request, x), limits_of(request)
    answer = _integral_answer(f, x, a, b)
    poles = asymptotes_within(f, x, *sorted((a, b)))
    kinds = [
        *(['1.ª especie: intervalo infinito'] if a.is_infinite or b.is_infinite else []),
        *(['2.ª especie: asíntota vertical'] if poles else []),
    ]
    answer['technique'] = [*kinds, 'Diverge' if answer['text'] == 'diverge' else 'Converge']
    if not kinds and answer['text'] != 'diverge' and not singularities(f, x, *sorted((a, b))):
        answer['warnings'].append('No es impropia: el intervalo es finito y f no tiene asíntotas en él.')
    answer['plot']['asymptotes'] = [{'kind': 'v', 'x': float(pole)} for pole in poles]
    return answer


def op_int_apply(request):
    """`kind`: mean, work, centroid or arc, of `expr` between `lower` and `upper`."""
    kind = request.get('kind')
    if kind not in _APPLICATIONS:
        raise UserError(f'Aplicación desconocida: {kind}')
    x = sym('x')
    f, (a, b) = function_of(request, x), interval_of(request)
    return _APPLICATIONS[kind](f, x, a, b, area_plot(f, x, a, b))


def asymptotes_within(f, x, a, b):
    """The points of [a, b] at which f grows without bound."""

    def blows_up(point):
        limits = (limit_of(f, Way(x, point, side)) for side, end in (('-', a), ('+', b)) if point != end)
        return any(limit is not None and limit.is_infinite for limit in limits)

    return [point for point in singularities(f, x, a, b) if blows_up(point)]


def _integral_answer(f, x, a, b):
    whole = integral(f, x, a, b)
    answer = definite(f, x, a, b, whole)
    latex = answer['latex']
    answer['latex'] = rf'{whole}\ {latex}' if latex.startswith((r'\text', r'\approx')) else equal(whole, latex)
    if not answer['steps']:
        why = 'No sale de una primitiva: el valor se obtuvo sumando áreas muy pequeñas.'
        answer['steps'] = [step('Integración numérica', answer['latex'], why)]
    return {**answer, 'plot': area_plot(f, x, a, b)}


def _area_steps(f, x, a, b):
    """None where f is never negative, or changes its sign too often to be told."""
    try:
        stretches = signed_stretches(f, x, a, b)
        if any(sign < 0 for *_, sign in stretches):
            parts = [(sign * f, start, end) for start, end, sign in stretches]
            shown = equal('A', ' + '.join(integral(g, x, start, end) for g, start, end in parts))
            why = 'Donde f es negativa se integra −f: un área no resta.'
            return [step('Partir donde cambia el signo', shown, why), *total_of('A', parts, x)[1]]
    except UserError:
        pass
    return None


def _mean(f, x, a, b, plot):
    name = r'\bar f'
    value, steps = total_of(name, [(f, a, b)], x, 1 / (b - a))
    formula = equal(name, r'\frac{1}{b - a}\int_a^b f\, dx', rf'\frac{{1}}{{{L(b - a)}}}{integral(f, x, a, b)}')
    why = 'Es la altura del rectángulo que tiene la misma base y la misma integral.'
    if value is not S.NaN:
        plot['lines'] = [{'m': 0, 'b': float(value), 'domain': [float(a), float(b)], 'label': 'valor medio'}]
    return measured(name, value, [step('Valor medio', formula, why), *steps], plot=plot)


def _work(f, x, a, b, plot):
    value, steps = total_of('W', [(f, a, b)], x)
    why = 'La fuerza cambia por el camino: se suma F·dx en cada tramo diminuto.'
    return measured('W', value, [step('Trabajo', equal('W', integral(f, x, a, b)), why), *steps], plot=plot)


def _arc(f, x, a, b, plot):
    if asymptotes_within(f, x, a, b):
        raise UserError('La curva tiene una asíntota vertical en el intervalo: su longitud es infinita.')
    element, found = arc_element(f, x)
    signed_stretches(f, x, a, b)  # refuses a curve that is not there: ln x has a slope left of 0 too
    value, steps = total_of('L', [(element, a, b)], x)
    del plot['shade']
    plot['vlines'] = [{'x': float(a)}, {'x': float(b)}]
    heights = [value_at(f, {x: end}) for end in (a, b)]
    if None not in heights:
        # Rounded, an end such as √2 may lie just outside of √(2 − x²).
        plot['yrange'] = [complex(height).real for height in heights]
    told = [found, step('Longitud de arco', equal('L', integral(element, x, a, b))), *steps]
    return measured('L', value, told, plot=plot)


def _centroid(f, x, a, b, plot):
    stretches = signed_stretches(f, x, a, b)
    steps, values = [], []
    for name, title, weight, why in (
        ('A', 'Área', 1, 'La región va de la curva al eje x.'),
        ('M_y', 'Momento respecto del eje y', x, 'Cada franja vertical pesa su área, a la distancia x.'),
        ('M_x', 'Momento respecto del eje x', f / 2, 'El centro de cada franja está a media altura, f/2.'),
    ):
        parts = [(sign * weight * f, start, end) for start, end, sign in stretches]
        values.append(total_of(name, parts, x)[0])
        shown = ' + '.join(integral(g, x, start, end) for g, start, end in parts)
        steps.append(step(title, rows(f'{name} = {shown}', stated(name, values[-1])), why))
    if S.NaN in values or values[0] == 0:
        raise UserError('La región no tiene centroide: su área es 0, o alguna integral diverge.')
    point = [shortest_number(moment / values[0]) for moment in values[1:]]
    sign = r'\approx' if any(value.has(sp.Float) for value in point) else '='
    latex = rf'(\bar x, \bar y) {sign} \left({L(point[0])},\ {L(point[1])}\right)'
    steps.append(step('Centroide', latex, 'Cada coordenada es un momento entre el área.'))
    plot['points'] = [mark(*point, 'c', 'centroide')]
    text = f'({to_text(point[0])}, {to_text(point[1])})'
    return result(point[0], text=text, latex=latex, numeric=False, steps=steps, plot=plot)


_APPLICATIONS = {'mean': _mean, 'work': _work, 'centroid': _centroid, 'arc': _arc}
