"""The derivative at a point: its definition, the tangent line, and the approximation that this gives."""

import sympy as sp
from sympy import S, nan, oo

from tv_board import Board, equal, rows
from tv_calc_lab_base import mark, section
from tv_core import UserError, result, same_value, simplest, step
from tv_core import to_latex as L
from tv_function import STEP, Function, checked_derivative, number_of
from tv_limit_evidence import checked_limit
from tv_limit_values import Way
from tv_lines import around, drawn_line, factor_latex, less, line_in_short, line_step
from tv_patience import within
from tv_spans import is_, is_about, point_latex, said, shown, tidy

LIMIT = r'\lim_{h\to 0}'
# In braces it is written after x, as in x + h.
H = sp.Symbol('{h}', real=True)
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
    """f at `x1` as the tangent at `point` estimates it."""
    function, a = Function(request), number_of(request, 'point', 'el punto a')
    near = number_of(request, 'x1', 'el punto que se estima')
    height, true, m = function.needed_value(a), function.needed_value(near), function.slope(a)
    if m is None:
        raise UserError(f'La función no es derivable en x = {said(a)}: ahí no hay aproximación lineal.')
    gap, change = tidy(near - a), tidy(m * (near - a))
    estimate = tidy(height + change)
    error = tidy(sp.Abs(true - estimate).evalf(15))
    line = rf'{shown(height)} + {factor_latex(m)}\left({less("x", a)}\right)'
    plain = shown(m * function.x + tidy(height - m * a))
    estimated = rf'L\left({shown(near)}\right) {is_about(estimate)}'
    steps = [
        step('Valor en a', rf'f\left({shown(a)}\right) {is_(height)}'),
        _slope_told(function, a)[1],
        step('Linealización', equal('L(x)', line, plain), 'L(x) = f(a) + f′(a)·(x − a): cerca de a, la curva se confunde con su tangente.'),
        step(
            'Diferencial',
            rows(f'dx {is_about(gap)}', rf"dy = f'(a)\,dx {is_about(change)}"),
            'dy es lo que sube la tangente cuando x avanza dx.',
        ),
        step('Comparar con el valor real', rows(rf'f\left({shown(near)}\right) {is_about(true)}', rf'|f - L| {is_(error)}')),
        step('Estimación', estimated),
    ]
    plot = {
        'curves': [function.curve()],
        'points': [mark(a, height, 'pt', 'a'), mark(near, estimate, 'c', 'L')],
        'xrange': around(a, near, least=max(1, abs(float(a)) / 2)),
        **drawn_line(a, height, m, 'L'),
    }
    latex = rows(f'L(x) = {plain}', estimated, rf'\text{{error}} {is_(error)}')
    return result(estimate, latex=latex, numeric=False, steps=steps, plot=plot)


def op_diff_def(request):
    """f′(x) as the limit of the difference quotient; with `point`, f′ there."""
    function = Function(request)
    if request.get('point'):
        return _defined_at(function, number_of(request, 'point', 'el punto'))
    f, x, found = function.f, function.x, function.derived()[0]
    whole = [term for term in sp.Add.make_args(f) if term.is_rational_function(x)]
    terms = [sp.Add(*whole)] * bool(whole) + [term for term in sp.Add.make_args(f) if term not in whole]
    definition = step(
        'Definición',
        rf"f'(x) = {LIMIT}\frac{{f(x+h)-f(x)}}{{h}}",
        'El cociente es la pendiente de una secante; su límite, la de la tangente.',
    )
    worked = [_by_definition(term, x) for term in terms]
    if len(terms) == 1:
        sections = [section('Pasos', [definition, *worked[0], step('Derivada', equal("f'(x)", L(found)))])]
    else:
        sections = [
            section('Definición', [definition]),
            *(section(f'Término {said(term)}', steps) for term, steps in zip(terms, worked)),
            section('Suma', [step('Sumar los límites', equal("f'(x)", L(found)))]),
        ]
    plot = {'curves': [function.curve(), function.curve("f'", 'd1', 1)], 'xrange': [-4, 4]}
    return result(found, latex=equal("f'(x)", L(found)), numeric=False, sections=sections, plot=plot)


def _defined_at(function, a):
    height, asked = function.needed_value(a), rf"f'\left({shown(a)}\right)"
    moved = L(function.f.subs(function.x, a + STEP))
    steps = [
        step('Definición', equal(asked, rf'{LIMIT}\frac{{f({L(a)}+h)-f({L(a)})}}{{h}}')),
        step('Sustituir', equal('', rf'{LIMIT}\frac{{{less(moved, height)}}}{{h}}')),
    ]
    m, value = function.slope(a), None
    if m is not None:
        value, worked = within(3, lambda: checked_limit(function.quotient(a), Way(STEP, S.Zero)), (None, []))
        steps += worked if value is not None and same_value(value, m) else []
    latex = rf'{asked}\ {MISSING}' if m is None else f'{asked} {is_(m)}'
    steps += [_sides_told(a, function.slopes(a))[1]] * (m is None) + [step('Derivada en el punto', latex)]
    plot = {'curves': [function.curve()], 'points': [mark(a, height, 'pt', 'P')], 'xrange': around(a)}
    if m is None:
        return result(nan, text='undefined', latex=latex, numeric=False, steps=steps, plot=plot)
    return result(m, latex=latex, steps=steps, plot={**plot, **drawn_line(a, height, m)})


def _by_definition(term, x):
    """The steps from the difference quotient of a term to its limit, by the first way that suits it."""
    moved = term.subs(x, sp.Symbol('(x+h)') if term.is_polynomial(x) else x + H)
    board = Board('')
    board.on('Sustituir', rf'{LIMIT}\frac{{{less(L(moved), term)}}}{{h}}')
    wanted = checked_derivative(term, x)[0]
    factor, core = term.as_independent(x, as_Add=False)
    for way in (_cancelling, _conjugate, _notable):
        moves = way(factor, core, x)
        if moves and same_value(moves[-1][1], wanted):
            for title, form, why in moves[:-1]:
                board.on(title, f'{LIMIT} {form}', why=why)
            board.on(moves[-1][0], L(wanted), why=moves[-1][2])
            return board.steps
    board.on('Sin un método elemental', L(wanted), why='Este límite no sale con las técnicas de clase: se usan las reglas de derivación.')
    return board.steps


def _increment(f, x):
    return sp.factor(sp.together(f.subs(x, x + H) - f))


def _cancelling(factor, core, x):
    if not core.is_rational_function(x):
        return None
    change = _increment(factor * core, x)
    left = sp.cancel(change / H)
    left = sp.expand(left) if core.is_polynomial(x) else sp.factor(left)
    above = sp.expand(change) if core.is_polynomial(x) else change
    return [
        ('Operar el numerador', rf'\frac{{{L(above)}}}{{h}}', 'Lo que no lleva h se cancela.'),
        ('Simplificar h', rf'\left({L(left)}\right)' if left.is_Add else L(left), 'h se acerca a 0 sin valer 0: se puede dividir entre h.'),
        ('Hacer h = 0', left.subs(H, 0), ''),
    ]


def _conjugate(factor, core, x):
    if not (core.is_Pow and core.exp == S.Half and core.base.is_rational_function(x)):
        return None
    change, joined = factor * _increment(core.base, x), core.subs(x, x + H) + core
    left = sp.cancel(change / H) / joined
    return [
        ('Multiplicar por el conjugado', rf'\frac{{{L(change)}}}{{h\left({L(joined)}\right)}}', '(√A − √B)(√A + √B) = A − B.'),
        ('Simplificar h', L(left), ''),
        ('Hacer h = 0', left.subs(H, 0), ''),
    ]


def _notable(factor, core, x):
    """Sine, cosine, exponential or logarithm of m·x + b."""
    if core.func not in (sp.sin, sp.cos, sp.exp, sp.log) or (m := core.args[0].diff(x)).has(x):
        return None
    u, half = core.args[0], m * H / 2
    sine = 'sen t / t tiende a 1 cuando t tiende a 0.'
    title, outside, small, rate, why, known = {
        sp.sin: ('Diferencia de senos', 2 * sp.cos(u + half), sp.sin(half), m / 2, 'sen A − sen B = 2·cos((A+B)/2)·sen((A−B)/2).', sine),
        sp.cos: ('Diferencia de cosenos', -2 * sp.sin(u + half), sp.sin(half), m / 2, 'cos A − cos B = −2·sen((A+B)/2)·sen((A−B)/2).', sine),
        sp.exp: ('Sacar factor común', core, sp.exp(m * H) - 1, m, '', '(eᵗ − 1)/t tiende a 1 cuando t tiende a 0.'),
        sp.log: ('Juntar los logaritmos', S.One, sp.log(1 + m * H / u), m / u, 'ln A − ln B = ln(A/B).', 'ln(1 + t)/t tiende a 1 cuando t tiende a 0.'),
    }[core.func]
    front = '' if factor * outside == 1 else rf'{factor_latex(factor * outside)}\cdot'
    return [
        (title, rf'{front}\frac{{{L(small)}}}{{h}}', why),
        ('Límite notable', simplest(factor * outside.subs(H, 0) * rate), known),
    ]


def _slope_told(function, a):
    """The slope of the tangent at a (∞ for a vertical one, None when there is none) and the step that finds it."""
    slopes = function.slopes(a)
    if not function.is_smooth_at(a):
        return _sides_told(a, slopes)
    latex = rows(f"f'(x) = {L(function.derived()[0])}", rf"m = f'\left({shown(a)}\right) {is_about(slopes['+'])}")
    return slopes['+'], step('Pendiente', latex, 'La derivada en un punto es la pendiente de la tangente.')


def _sides_told(a, slopes):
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
