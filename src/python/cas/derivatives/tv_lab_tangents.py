"""The tangent line at a point, and the approximation that it gives."""

import sympy as sp
from sympy import nan, oo

from tv_board import equal, rows
from tv_calc_lab_base import mark, section
from tv_core import UserError, result, step
from tv_core import to_latex as L
from tv_function import Function, number_of
from tv_lines import around, drawn_line, factor_latex, less, line_in_short, line_step
from tv_spans import is_, is_about, point_latex, said, shown, tidy

MISSING = r'\text{no existe}'


def op_tangent(request):
    """The tangent and the normal of `expr` at `point`."""
    function, a = Function(request), number_of(request, 'point', 'el punto')
    height = function.needed_value(a)
    told = [step('Punto de tangencia', f'P = {point_latex(a, height)}', f'Su ordenada es f({said(a)}).')]
    m, finding = _slope_told(function, a)
    told.append(finding)
    if m is None:
        latex = rf'\text{{No hay tangente en }} x = {shown(a)}'
    else:
        normal = oo if m == 0 else tidy(-1 / m)
        told.append(line_step('Recta tangente', a, height, m))
        told.append(line_step('Recta normal', a, height, normal, 'Es perpendicular a la tangente: su pendiente es −1/m.'))
        latex = rows(rf'\text{{Tangente: }} {line_in_short(a, height, m)}', rf'\text{{Normal: }} {line_in_short(a, height, normal)}')
    rules = function.derived()[1] if function.is_smooth_at(a) else []
    sections = [section('Derivada', rules)] * bool(rules) + [section('Rectas', told)]
    return result(nan if m is None else m, latex=latex, numeric=False, sections=sections)


def op_linear(request):
    """The tangent of `expr` at `point` in place of the function, and what it gives at `x1`, if there is one."""
    function, a = Function(request), number_of(request, 'point', 'el punto a')
    height, m = function.needed_value(a), function.slope(a)
    if m is None:
        raise UserError(f'La función no es derivable en x = {said(a)}: ahí no hay aproximación lineal.')
    tangent = m * function.x + tidy(height - m * a)
    plain, line = shown(tangent), rf'{shown(height)} + {factor_latex(m)}\left({less("x", a)}\right)'
    steps = [
        step('Valor en a', rf'f\left({shown(a)}\right) {is_(height)}'),
        _slope_told(function, a)[1],
        step('Linealización', equal('L(x)', line, plain), 'L(x) = f(a) + f′(a)·(x − a): cerca de a, la curva se confunde con su tangente.'),
    ]
    found, lines, places = tangent, [f'L(x) = {plain}'], [mark(a, height, 'pt', 'a')]
    if request.get('x1'):
        near = number_of(request, 'x1', 'el punto que se estima')
        found, told, lines_there = _estimated(function, a, height, m, near)
        steps += told
        lines += lines_there
        places.append(mark(near, found, 'c', 'L'))
    plot = {
        'curves': [function.curve()],
        'points': places,
        'xrange': around(*(place['x'] for place in places), least=max(1, abs(float(a)) / 2)),
        **drawn_line(a, height, m, 'L'),
    }
    return result(found, latex=rows(*lines), numeric=False, steps=steps, plot=plot)


def _estimated(function, a, height, m, near):
    """f at `near` as the tangent at `a` gives it; the steps, and the lines of the answer."""
    true, gap, change = function.needed_value(near), tidy(near - a), tidy(m * (near - a))
    estimate = tidy(height + change)
    error = tidy(sp.Abs(true - estimate).evalf(15))
    estimated = rf'L\left({shown(near)}\right) {is_about(estimate)}'
    steps = [
        step(
            'Diferencial',
            rows(f'dx {is_about(gap)}', rf"dy = f'(a)\,dx {is_about(change)}"),
            'dy es lo que sube la tangente cuando x avanza dx.',
        ),
        step('Comparar con el valor real', rows(rf'f\left({shown(near)}\right) {is_about(true)}', rf'|f - L| {is_(error)}')),
        step('Estimación', estimated),
    ]
    return estimate, steps, [estimated, rf'\text{{error}} {is_(error)}']


def _slope_told(function, a):
    """The slope of the tangent at a (∞ for a vertical one, None when there is none) and the step that finds it."""
    slopes = function.slopes(a)
    if not function.is_smooth_at(a):
        return sides_told(a, slopes)
    latex = rows(f"f'(x) = {L(function.derived()[0])}", rf"m = f'\left({shown(a)}\right) {is_about(slopes['+'])}")
    return slopes['+'], step('Pendiente', latex, 'La derivada en un punto es la pendiente de la tangente.')


def sides_told(a, slopes):
    if not slopes:
        return None, step('No es continua', rf"f'\left({shown(a)}\right)\ {MISSING}", 'Donde no es continua, tampoco es derivable.')
    latex = rows(
        *(rf"f'_{side}\left({shown(a)}\right)" + (rf'\ {MISSING}' if m is nan else f' {is_(m)}') for side, m in slopes.items())
    )
    found = set(slopes.values())
    if len(found) > 1 or nan in found:
        shape = 'una cúspide' if found == {oo, -oo} else 'un pico'
        why = 'Alguna no existe.' if nan in found else f'Son distintas: la curva tiene {shape}.'
        return None, step('Derivadas laterales', latex, why)
    why = 'La función solo existe a un lado del punto.' if len(slopes) == 1 else 'Se calculan con la definición, y coinciden.'
    return found.pop(), step('Derivadas laterales', latex, why)
