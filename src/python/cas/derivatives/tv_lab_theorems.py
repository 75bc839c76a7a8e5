"""The theorems of Rolle, of the mean value and of Bolzano: their hypotheses, one by one, and the point that they promise."""

from sympy import S, nan

from tv_board import equal, rows
from tv_calc_lab_base import mark, num, section
from tv_core import UserError, result, step, to_text
from tv_core import to_latex as L
from tv_function import Function, interval_of
from tv_lines import around, less
from tv_spans import Span, compare, if_approximate, is_, is_about, listed, said, shown, span_latex, tidy
from tv_study import Study

KINDS = ('rolle', 'mean', 'bolzano')


def op_theorem(request):
    """The theorem `kind` for `expr` on [`a`, `b`]. `text` lists the points c, or is "no se aplica"."""
    kind = request.get('kind') or 'rolle'
    if kind not in KINDS:
        raise UserError(f'Teorema desconocido: {kind}')
    function, (a, b) = Function(request), interval_of(request)
    study = Study(function, a, b)
    checks = [_continuity(study)]
    ends = study.value(a), study.value(b)
    if checks[0][0] is None and kind != 'bolzano':
        checks.append(_differentiability(study))
    if None not in ends and kind != 'mean':
        checks.append(_ends(kind, a, b, *ends))
    failures = [failure for failure, _ in checks if failure]
    plot = {
        'curves': [function.curve()],
        'points': [mark(end, height, 'closed', name) for name, end, height in zip('ab', (a, b), ends) if height is not None],
        'xrange': around(a, b, least=0),
    }
    sections = [section('Hipótesis', [told for _, told in checks])]
    if failures:
        latex = rows(r'\text{No se puede aplicar:}', *(rf'\text{{{failure}}}' for failure in failures))
        why = 'Que falle una hipótesis no quiere decir que c no exista: solo que el teorema no lo asegura.'
        sections.append(section('Conclusión', [step('El teorema no se aplica', latex, why)]))
        return result(nan, text='no se aplica', latex=latex, numeric=False, sections=sections, plot=plot)

    order = int(kind != 'bolzano')
    level = tidy((ends[1] - ends[0]) / (b - a)) if kind == 'mean' else S.Zero
    points = study.inner(study.solutions(order, level))
    spans = [Span(low, high) for low, high, sign in study.signs(order, level) if not sign]
    if not points and not spans:
        raise UserError('Las hipótesis se cumplen y c existe, pero no he podido hallarlo.')
    latex = listed([*(f'c {is_about(c)}' for c in points), *(rf'c \in {span_latex(span)}' for span in spans)])
    sections.append(section('Conclusión', [*_promise(kind, function, a, b, ends, level), step('Valores de c en (a, b)', latex)]))
    plot['points'] += [mark(c, study.value(c), 'c', 'c') for c in points]
    if order:
        through = [('sec', a, [num(a), num(b)]), *(('tan', c, None) for c in points)]
        plot['lines'] = [
            {'m': num(level), 'b': num(study.value(at) - level * at), 'role': role, 'domain': domain} for role, at, domain in through
        ]
    warnings = if_approximate(*points)
    text = '; '.join(map(to_text, points)) or 'todo un intervalo'
    return result(nan, text=text, latex=latex, numeric=False, sections=sections, plot=plot, warnings=warnings)


def _continuity(study):
    """Like each check: what fails (None when nothing does), and the step that tells it."""
    closed = Span(study.low, study.high, True, True)
    title = 'Continua en [a, b]'
    for point in (study.low, *study.seams, study.high):
        if not study.is_continuous_at(point):
            why = 'Ahí no está definida.' if study.value(point) is None else 'Ahí su límite no coincide con su valor.'
            return 'f no es continua en [a, b]', step(f'{title}: no', rf'\text{{falla en }} x {is_(point)}', why)
    if study.domain() != [closed]:
        return 'f no es continua en [a, b]', step(f'{title}: no', r'\text{no está definida en todo el intervalo}')
    why = 'Está definida en todo el intervalo y no tiene saltos.'
    return None, step(f'{title}: sí', rf'f \text{{ es continua en }} {span_latex(closed)}', why)


def _differentiability(study):
    function, title = study.function, 'Derivable en (a, b)'
    for point in study.seams:
        slope = study.tangent_slope(point)
        if nan in (study.limit(point, side, 1) for side in '-+'):
            slope = function.slope(point)
        if slope is None or slope.is_infinite:
            sides = ((side, study.limit(point, side, 1)) for side in '-+')
            latex = rows(*(rf"f'_{side}\left({shown(point)}\right) {is_(m)}" for side, m in sides if m is not nan), rf'\text{{falla en }} x {is_(point)}')
            why = f'En x = {said(point)} las derivadas laterales no son el mismo número.'
            return 'f no es derivable en (a, b)', step(f'{title}: no', latex, why)
    return None, step(f'{title}: sí', equal("f'(x)", L(function.derived()[0])), 'La derivada existe en todo el interior del intervalo.')


def _ends(kind, a, b, left, right):
    latex = rows(*(rf'f\left({shown(end)}\right) {is_about(value)}' for end, value in ((a, left), (b, right))))
    if kind == 'rolle':
        title, holds, failure = 'f(a) = f(b)', compare(left, right) == 0, 'f(a) y f(b) son distintos'
    else:
        holds = compare(left, S.Zero) * compare(right, S.Zero) < 0
        title, failure = 'Signos opuestos', 'f(a) y f(b) no tienen signos opuestos'
    return None if holds else failure, step(f'{title}: {"sí" if holds else "no"}', latex)


def _promise(kind, function, a, b, ends, level):
    if kind == 'bolzano':
        why = 'Una curva continua no pasa de un lado del eje al otro sin cortarlo.'
        return [step('Teorema de Bolzano', r'\exists\, c \in (a, b):\ f(c) = 0', why), step('Resolver f(c) = 0', f'{function.latex} = 0')]
    solving = step(f'Resolver f′(c) = {said(level)}', equal(L(function.derived()[0]), shown(level)))
    if kind == 'rolle':
        return [step('Teorema de Rolle', r"\exists\, c \in (a, b):\ f'(c) = 0", 'En algún punto la tangente es horizontal.'), solving]
    secant = rf'\frac{{{less(shown(ends[1]), ends[0])}}}{{{less(shown(b), a)}}}'
    return [
        step('Teorema del valor medio', r"f'(c) = \frac{f(b)-f(a)}{b-a}", 'En algún punto la tangente es paralela a la secante.'),
        step('Pendiente de la secante', equal(secant, shown(level))),
        solving,
    ]
