"""Derivatives of what is not given as y = f(x): implicit, parametric and inverse functions, and related rates."""

import re

import sympy as sp
from sympy import S, nan, oo

from tv_board import equal, rows
from tv_calc_lab_base import curve, mark, num, ptext
from tv_core import UserError, parse, result, same_value, simplest, step, sym
from tv_core import to_latex as L
from tv_diff_implicit import implicit_derivative
from tv_function import Function, checked_derivative, number_of, require_plain, value_in
from tv_limit_values import Way
from tv_limits import limit_of
from tv_lines import around, drawn_line, factor_latex, line_latex, line_step
from tv_measure import Measure, difference
from tv_patience import within
from tv_periods import TRIGONOMETRIC, period_of
from tv_print import sum_of
from tv_solutions import listed as united
from tv_spans import compare, is_, is_about, listed, point_latex, said, shown, tidy
from tv_study import Study, has_waves
from tv_values import exact_at
from tv_zeros import zeros_between


def op_implicit(request):
    """y′ on the curve `expr`, and the tangent at (`px`, `py`) when that is a point of it."""
    x, y = sym('x'), sym('y')
    left, right = _sides(request, {})
    F = left - right
    if F.free_symbols - {x, y} or not F.has(y):
        raise UserError('Escribe una ecuación en x e y, como x^2 + y^2 = 25.')
    for letter in (x, y):
        require_plain(F, letter)
    answer = implicit_derivative(sp.Eq(left, right, evaluate=False), {})
    if same_value(parse(answer['text']), -F.diff(x) / F.diff(y)) is False:
        raise UserError('La comprobación numérica no confirmó el resultado.')
    plot = {'implicit': ptext(F), 'equal': True, 'xrange': [-6, 6], 'yrange': [-6, 6]}
    if not (request.get('px') or request.get('py')):
        return {**answer, 'plot': plot}
    at = {x: number_of(request, 'px', 'la coordenada x₀'), y: number_of(request, 'py', 'la coordenada y₀')}
    if Measure(difference(left, right)).sign(at) != 0:
        stray = f'El punto ({said(at[x])}, {said(at[y])}) no está en la curva: no cuenta.'
        return {**answer, 'warnings': [*answer['warnings'], stray], 'plot': plot}
    by_x, by_y = (value_in(F.diff(letter), at) for letter in (x, y))
    place = point_latex(*at.values())
    if by_x is None or by_y is None or by_x == by_y == 0:
        raise UserError('En ese punto la fórmula de y′ no da un valor: la curva puede cruzarse o tener un pico.')
    m = tidy(-by_x / by_y) if by_y else oo
    slope = rf"y'{place}\ \text{{no existe}}" if m == oo else f"y'{place} {is_(m)}"
    reach = max(2, 1.4 * max(abs(num(one)) for one in at.values()))
    plot.update(xrange=[-reach, reach], yrange=[-reach, reach], points=[mark(*at.values(), 'pt', 'P')])
    return {
        **answer,
        'latex': rows(answer['latex'], slope, rf'\text{{Tangente: }} {line_latex(*at.values(), m)}'),
        'steps': [*answer['steps'], step('Sustituir el punto', slope), line_step('Recta tangente', *at.values(), m)],
        'plot': {**plot, **drawn_line(*at.values(), m)},
    }


def op_param_diff(request):
    """dy/dx and d²y/dx² on the curve (`x`, `y`) of t, and the tangent at t = `point` when it is given."""
    across, up = (Function(request, key, 't', f'la función {key}(t)') for key in 'xy')
    t, dx, dy = across.x, across.derived()[0], up.derived()[0]
    if dx == 0:
        raise UserError('x no cambia con t: la curva es vertical y dy/dx no existe.')
    slope = _shortest(dy / dx)
    turning = checked_derivative(slope, t)[0]
    second = _shortest(turning / dx)
    lines = [rf'\frac{{dy}}{{dx}} = {L(slope)}', rf'\frac{{d^2y}}{{dx^2}} = {L(second)}']
    steps = [
        step('Derivar respecto de t', rows(f"x'(t) = {L(dx)}", f"y'(t) = {L(dy)}")),
        step('Dividir', equal(r'\frac{dy}{dx}', r"\frac{y'(t)}{x'(t)}", L(slope)), 'Es la regla de la cadena. Vale donde x′(t) ≠ 0.'),
        step(
            'Segunda derivada',
            equal(r'\frac{d^2y}{dx^2}', rf'\frac{{{L(turning)}}}{{{L(dx)}}}', L(second)),
            'Se deriva dy/dx respecto de t y se divide otra vez entre x′(t). No es y″/x″.',
        ),
    ]
    t0 = number_of(request, 'point', 'el valor de t') if request.get('point') else None
    middle = t0 or S.Zero
    period = period_of(sp.Tuple(across.f, up.f), t)
    reach = period / 2 if period else 2 * sp.pi if has_waves(across) or has_waves(up) else 2 + abs(middle) / 2
    plot = {'params': [{'x': across.text, 'y': up.text, 't': [num(middle - reach), num(middle + reach)]}], 'equal': True}
    if t0 is not None:
        x0, y0 = across.needed_value(t0), up.needed_value(t0)
        m = _parametric_slope(across.slope(t0), up.slope(t0), slope, t, t0)
        told = r'\text{no hay tangente}' if m is None else r'\text{tangente vertical}' if m.is_infinite else rf'\frac{{dy}}{{dx}} {is_(m)}'
        steps.append(step(f'En t = {said(t0)}', rows(f'P = {point_latex(x0, y0)}', told)))
        plot['points'] = [mark(x0, y0, 'pt', 'P')]
        lines.append(rf't = {shown(t0)}:\ {told}')
        if m is not None:
            steps.append(line_step('Recta tangente', x0, y0, m))
            lines.append(rf'\text{{Tangente: }} {line_latex(x0, y0, m)}')
            plot.update(drawn_line(x0, y0, m))
    return result(slope, latex=rows(*lines), numeric=False, steps=steps, plot=plot)


def _parametric_slope(dx, dy, slope, t, t0):
    if dx is None or dy is None:
        raise UserError(f'x(t) o y(t) no es derivable en t = {said(t0)}.')
    if dx != 0 or dy != 0:
        return tidy(dy / dx) if dx else oo
    # The point stands still there: the direction is that in which it arrives and leaves.
    sides = {within(2, lambda: limit_of(slope, Way(t, t0, side))) for side in '-+'}
    return None if sides & {None, nan} else oo if sides <= {oo, -oo} else sides.pop() if len(sides) == 1 else None


def op_inverse_diff(request):
    """(f⁻¹)′ at `value`. Where f takes that value more than once, [`a`, `b`] chooses the branch; without one of them it has no end there."""
    function, b = Function(request), number_of(request, 'value', 'el valor y₀')
    warnings = []
    reach, given = S(20) if has_waves(function) else oo, [key for key in 'ab' if request.get(key)]
    ends = [number_of(request, key, f'el extremo {key}') if key in given else end for key, end in zip('ab', (-reach, reach))]
    if compare(*ends) >= 0:
        raise UserError('Se necesita a < b.')
    if reach.is_finite and len(given) < 2:
        warnings.append(f'Solo se estudió f entre {said(ends[0])} y {said(ends[1])}.')
    study = Study(function, *ends)
    found = study.solutions(0, b)
    if len(found) > 1 or any(not piece.sign for piece in study.signs(0, b)):
        raise UserError(f'f vale {said(b)} en varios puntos, así que no tiene inversa: elige un intervalo [a, b] con uno solo.')
    if not found:
        raise UserError(f'f no toma el valor {said(b)}: su inversa no está definida ahí.')
    a, signs = found[0], {piece.sign for piece in study.signs(1)}
    if a in (point for point, _ in study.extrema()) and study.limit(a, '-') is not None is not study.limit(a, '+'):
        raise UserError(f'f tiene un extremo en x = {said(a)}: no tiene inversa alrededor de ese punto.')
    if len(signs) > 1:
        warnings.append(f'f no es monótona: el resultado es el de su inversa cerca de x = {said(a)}.')
    slopes = set((function.slopes(a) or {}).values())
    m = slopes.pop() if len(slopes) == 1 else nan
    if m is nan:
        raise UserError(f'f no es derivable en x = {said(a)}: no se puede aplicar la fórmula.')
    asked = rf"(f^{{-1}})'\left({shown(b)}\right)"
    inverse = tidy(1 / m) if m else oo
    latex = rf'{asked}\ \text{{no existe}}' if m == 0 else f'{asked} {is_(inverse)}'
    why = 'La tangente de f es horizontal: la de su inversa es vertical.' if m == 0 else None
    steps = [
        step('Hallar el punto', rows(f'{function.latex} = {shown(b)}', f'x {is_(a)}'), 'Se busca el x₀ con f(x₀) = y₀.'),
        step('Derivar f', rows(f"f'(x) = {L(function.derived()[0])}", rf"f'\left({shown(a)}\right) {is_(m)}")),
        step('Derivada de la inversa', r"(f^{-1})'(y_0) = \frac{1}{f'(x_0)}", 'Las gráficas son simétricas respecto de y = x: la pendiente se invierte.'),
        step('Sustituir', latex, why),
    ]
    box = around(a, b, least=2)
    stretch = [max(box[0], num(ends[0])), min(box[1], num(ends[1]))]
    plot = {
        'curves': [{**function.curve(), 'domain': stretch}, curve(function.x, function.x, 'y = x', 'aux')],
        'params': [{'x': re.sub(r'\bx\b', 't', function.text), 'y': 't', 't': stretch, 'label': 'f⁻¹', 'role': 'g'}],
        'points': [mark(a, b, 'pt', '(x₀, y₀)'), mark(b, a, 'c', '(y₀, x₀)')],
        **{'xrange': box, 'ylimits': box, 'equal': True},
        **drawn_line(b, a, inverse),
    }
    if m == 0:
        return result(nan, text='undefined', latex=latex, numeric=False, steps=steps, plot=plot, warnings=warnings)
    return result(inverse, latex=latex, steps=steps, plot=plot, warnings=warnings)


def op_related(request):
    """The rate of the letter `find` in the equation `expr` of `letters`, from `values` and `rates` by letter."""
    names = {name: sym(name) for name in request.get('letters') or []}
    left, right = _sides(request, names)
    F, sought = left - right, names.get(request.get('find'))
    letters = sorted(F.free_symbols, key=str)
    if sought not in letters or len(letters) < 2:
        raise UserError('La magnitud que se busca debe ser una letra de la ecuación, y hace falta al menos otra.')
    values, rates = (
        {sym(name): number_of(given, name, f'el dato de {name}') for name in given}
        for given in (request.get('values') or {}, request.get('rates') or {})
    )
    for letter in {*values, *rates} - set(letters):
        raise UserError(f'La letra {said(letter)} no aparece en la ecuación.')
    for letter in letters:
        require_plain(F, letter)
        if (letter in rates) == (letter == sought):
            name = said(letter)
            lacks = f"Falta {name}′. Si {name} no cambia, escribe {name}' = 0."
            raise UserError(f'{name}′ es lo que se busca: quítalo de los datos.' if letter == sought else lacks)

    def derived(side, shown_of, rate_of):
        parts = [(side.diff(letter), letter) for letter in letters if side.has(letter)]
        return sum_of([shown_of(part) + rate_of(letter) for part, letter in parts] or ['0'])

    def rate(letter):
        return rf'\frac{{d{L(letter)}}}{{dt}}'

    def coefficient(part):
        return {1: '', -1: '-'}.get(part, (factor_latex(part) if part.is_Add else shown(part)) + r'\,')

    why = 'Todas las letras dependen del tiempo: por la regla de la cadena, cada una deja su razón de cambio.'
    steps = [step('Derivar respecto de t', equal(*(derived(side, coefficient, rate) for side in (left, right))), why)]
    warnings, found = [], _rate_without_values(F, sought, values, rates)
    is_settled = found is not None
    if not is_settled:
        steps += _complete(left, right, values, letters, warnings)
        slopes = {letter: value_in(F.diff(letter), values) for letter in letters}
        if None in slopes.values() or slopes[sought] == 0:
            raise UserError(f'En ese instante la ecuación no determina la razón de cambio de {said(sought)}.')
        found = tidy(-sp.Add(*(slopes[letter] * rates[letter] for letter in rates)) / slopes[sought])

    def known(letter):
        return rate(letter) if letter == sought else factor_latex(rates[letter])

    def at_that_moment(part):
        return rf'{factor_latex(exact_at(part, values) if is_settled else value_in(part, values))}\cdot '

    filled = (derived(side, at_that_moment, known) for side in (left, right))
    trend = 'no cambia' if found == 0 else 'aumenta' if compare(found, S.Zero) > 0 else 'disminuye'
    steps += [
        step('Sustituir los datos', equal(*filled), 'Solo ahora: si se sustituye antes de derivar, todo parece constante.'),
        step('Despejar', f'{rate(sought)} {is_(found)}', f'En ese instante {said(sought)} {trend}.'),
    ]
    plot = None if is_settled else _relation_plot(F, sought, values, rates)
    return result(found, latex=steps[-1]['latex'], steps=steps, warnings=warnings, plot=plot)


def _rate_without_values(F, sought, values, rates):
    """The sought rate when it is the same whatever the missing values are, as in x/6 = (x + y)/15; else None."""
    lacking = [letter for letter in sorted(F.free_symbols, key=str) if letter not in values]
    slope = -sp.Add(*(F.diff(letter) * pace for letter, pace in rates.items())) / F.diff(sought)
    # A single one follows from the equation.
    forms = [sp.simplify(exact_at(slope, values))] if len(lacking) > 1 else []
    if forms and forms[0].free_symbols:
        equation = exact_at(F, values)
        solved = within(1, lambda: [(one, sp.solve(equation, one)) for one in lacking], [])
        forms = next(([sp.simplify(forms[0].subs(one, root)) for root in roots] for one, roots in solved if roots), forms)
    is_one = len(set(forms)) == 1 and not forms[0].free_symbols and forms[0].is_finite
    return tidy(forms[0]) if is_one else None


def _complete(left, right, values, letters, warnings):
    """Checks the values against the equation, or finds from it the one that is missing; gives the step of that."""
    lacking = [letter for letter in letters if letter not in values]
    if len(lacking) > 1:
        raise UserError(f'Faltan los valores de {united(lacking)} en ese instante: la ecuación solo da uno.')
    if not lacking:
        if Measure(difference(left, right)).sign(values) != 0:
            raise UserError('Esos valores no cumplen la ecuación. Puedes omitir uno: se calcula con ella.')
        return []
    letter, rest = lacking[0], exact_at(left - right, values)
    is_angle = any(part.has(letter) for part in rest.atoms(*TRIGONOMETRIC))
    turns = zeros_between(rest, letter, *((S.Zero, sp.pi) if is_angle else (-oo, oo)))
    roots = [root for root in turns if value_in(rest, {letter: root}) == 0]
    chosen = roots if len(roots) < 2 else [root for root in roots if compare(root, S.Zero) > 0]
    if len(chosen) != 1:
        raise UserError(f'La ecuación no da un único valor de {said(letter)}: escríbelo en los datos.')
    if len(roots) > 1 or is_angle:
        warnings.append(f'Se toma {said(letter)} = {said(chosen[0])}, {"entre 0 y π" if is_angle else "la solución positiva"}.')
    given = listed([f'{L(other)} {is_(value)}' for other, value in values.items()])
    values[letter] = chosen[0]
    return [step(f'Hallar {said(letter)}', rows(given, rf'\Rightarrow {L(letter)} {is_about(chosen[0])}'), 'Sale de la ecuación.')]


def _relation_plot(F, sought, values, rates):
    """The sought magnitude against one that changes, the others as they are at that instant."""
    other = max(rates, key=lambda letter: rates[letter] != 0)
    fixed = {letter: value for letter, value in values.items() if letter not in (other, sought)}
    across, up = (sorted([0, 2 * num(values[letter]) or 1]) for letter in (other, sought))
    return {
        'implicit': ptext(exact_at(F, fixed).subs({other: sym('x'), sought: sym('y')}, simultaneous=True)),
        'points': [mark(values[other], values[sought], 'pt', f'({said(other)}, {said(sought)})')],
        'xrange': across,
        'yrange': up,
    }


def _sides(request, names):
    texts = str(request.get('expr') or '').split('=')
    sides = [parse(text, names) for text in texts if text.strip()]
    if len(sides) != 2 or len(texts) != 2 or not all(isinstance(side, sp.Expr) for side in sides):
        raise UserError('Escribe una ecuación, con un signo =.')
    return sides


def _shortest(f):
    short = within(0.5, lambda: sp.trigsimp(f), f)
    return simplest(short if same_value(short, f) else f)
