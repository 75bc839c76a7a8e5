"""The complete study of a function, told part by part."""

import sympy as sp
from sympy import Float, Rational, S, nan, oo

from tv_asymptotes import NONE_FOUND, lines_at_infinity
from tv_board import LINE, equal, rows, width
from tv_calc_lab_base import mark, num, section
from tv_core import UserError, result, step
from tv_core import to_latex as L
from tv_domain import conditions
from tv_function import Function, interval_of
from tv_measure import Measure, difference, size_of
from tv_periods import period_of
from tv_side_limits import limit_line
from tv_spans import Span, compare, if_approximate, is_, is_about, listed, odd_inside, point_latex, said, shown
from tv_spans import span_latex, union_latex
from tv_study import Study, has_waves, sign_table

INCOMPLETE = 'No supe calcular algún límite: pueden faltar asíntotas, extremos o inflexiones.'
NONE = r'\text{no hay}'
NAMES = {'max': 'máx', 'min': 'mín'}
# A function that swings for ever without repeating itself is studied this far from 0.
WINDOW = S(10)


def op_analyze(request):
    """Domain, intercepts, symmetry, asymptotes, growth, bending and range of `expr`; its absolute extrema on [`ia`, `ib`]."""
    function = Function(request)
    given = [bool(request.get(key)) for key in ('ia', 'ib')]
    if any(given) and not all(given):
        raise UserError('Para los extremos absolutos escribe a y b; si no los quieres, deja los dos vacíos.')
    interval = interval_of(request, 'ia', 'ib') if all(given) else None
    report = _Report(function, interval)
    parts = (_domain, _intercepts, _symmetry, _asymptotes, _growth, _extrema, _bending, _inflections, _range)
    sections = [part(report) for part in parts]
    if interval:
        sections.append(_absolute(report, Study(function, *interval)))
    if report.study.lacks_limits():
        report.warnings.append(INCOMPLETE)
    return result(
        function.f,
        latex=rows(f'f(x) = {function.latex}', *report.summary),
        numeric=False,
        sections=sections,
        warnings=report.warnings + if_approximate(*report.numbers),
        plot=report.plot(interval),
    )


class _Report:
    """What the parts of the study share, and what they gather for the summary and the plot."""

    def __init__(self, function, interval):
        self.function, self.x = function, function.x
        self.summary, self.warnings, self.marks, self.asymptotes = [], [], [], []
        self.numbers = []
        self.period = _period(function)
        self.is_partial = self.period is None and has_waves(function)
        if self.period is not None:
            # Three turns, so that whatever begins in the middle one is seen to its end.
            ends = -self.period, 2 * self.period
            self.warnings.append(f'Es periódica: todo se repite cada {said(self.period)}, y k es cualquier entero.')
        elif self.is_partial:
            ends = interval or (-WINDOW, WINDOW)
            self.warnings.append(f'Oscila sin repetirse: se estudia solo entre {said(ends[0])} y {said(ends[1])}.')
        else:
            ends = -oo, oo
        self.study = Study(function, *ends)
        if not self.study.domain():
            raise UserError('La función no toma ningún valor real.')

    def once(self, items, start=lambda item: item):
        """Of a periodic function, only what begins within one turn."""
        return [item for item in items if self.period is None or _in_turn(start(item), self.period)]

    def place(self, point):
        """LaTeX of an abscissa, with those that repeat it."""
        if self.period is None:
            return shown(point)
        turns = f'{"" if self.period == 1 else L(self.period)} k'
        return turns if point == 0 else f'{shown(point)} + {turns}'

    def at(self, point):
        sign = r'\approx' if point.has(Float) else '='
        return f'x {sign} {self.place(point)}'

    def point(self, x, kind, label=''):
        """Marks a point of the curve, and gives its LaTeX."""
        y = self.study.value(x)
        self.mark(x, y, kind, label)
        return rf'\left({self.place(x)},\ {shown(y)}\right)'

    def decimals(self, x):
        """The same point in decimals, where its numbers have roots or the like."""
        numbers = x, self.study.value(x)
        if self.period is not None or all(number.is_Rational or number.is_Float for number in numbers):
            return []
        return [point_latex(*(number if number.is_Integer else number.evalf(15) for number in numbers))]

    def mark(self, x, y, kind, label=''):
        self.numbers += [x, y]
        self.marks += [mark(one, y, kind, label if one == x else '') for one in self.copies(x)]

    def copies(self, x):
        return [x] if self.period is None else [x - self.period, x]

    def spans(self, spans):
        """LaTeX of each interval, with those that repeat it."""
        if self.period is None:
            return [span_latex(span) for span in spans]
        turns = self.place(S.Zero)
        repeating = [f'{span_latex(span)} + {turns}' for span in self.once(spans, lambda span: span.low)]
        return repeating or [r'\mathbb{R}'] * bool(spans)

    def table(self, order, name, behaviours):
        pieces = self.study.signs(order)
        return sign_table(name, self.once(pieces, lambda piece: piece.low) or pieces, behaviours)

    def beyond_poles(self, places):
        """Points of the branches that nothing else shows: as far beyond an outer vertical asymptote as the nearest place before it."""
        poles = {line['x'] for line in self.asymptotes if 'x' in line}
        points = []
        for pole in poles & {min(places, default=0), max(places, default=0)}:
            near = min((x for x in places if x != pole), key=lambda x: abs(x - pole), default=None)
            y = None if near is None else self.function.value(Float(2 * pole - near))
            if y is not None:
                points.append((2 * pole - near, num(y)))
        return points

    def plot(self, interval):
        places = [point['x'] for point in self.marks] + [line['x'] for line in self.asymptotes if 'x' in line]
        places += map(num, interval or ())
        beyond = [] if interval or self.period is not None else self.beyond_poles(places)
        places += [x for x, _ in beyond]
        low, high = min(places, default=0), max(places, default=0)
        margin = 0.15 * (high - low) if interval or self.period is not None else 0.5 * (high - low)
        margin = margin or 3
        if self.is_partial or self.period is not None:
            low, high = min(low, num(self.study.low)), max(high, num(self.period or self.study.high))
            margin = 0
        heights = [0, *(point['y'] for point in self.marks), *(y for _, y in beyond), *(line['y'] for line in self.asymptotes if 'y' in line)]
        room = 1.5 * (max(heights) - min(heights))
        return {
            'curves': [self.function.curve(), self.function.curve("f'", 'd1', 1), self.function.curve("f''", 'd2', 2)],
            'points': self.marks,
            'asymptotes': self.asymptotes,
            'xrange': [low - margin, high + margin],
            **({'ylimits': [min(heights) - room, max(heights) + room]} if room else {}),
        }


def _domain(report):
    study, signs = report.study, {'!=': r'\ne', '>': '>', '>=': r'\ge'}
    needs = [f'{L(inside)} {signs[sign]} 0' for inside, sign in conditions(report.function.typed, report.x)]
    domain = union_latex(study.domain()) if report.period is None else r' \cup '.join(report.spans(study.domain()))
    stated = _set_in_rows(r'\text{Dom en el tramo}' if report.is_partial else r'\text{Dom}\, f', domain)
    report.summary.append(stated)
    why = 'No se divide entre 0, y las raíces pares y los logaritmos piden números positivos (la raíz admite el 0).'
    return section('Dominio', [needs and step('Condiciones', listed(needs), why), step('Dominio', stated)])


def _set_in_rows(name, latex):
    """A union of intervals that a phone's line does not hold goes on below."""
    line = f'{name} = {latex}'
    first, *others = line.split(r' \cup ') if width(line) > LINE else [line]
    return rows(first, *(rf'\quad \cup {part}' for part in others))


def _intercepts(report):
    study = report.study
    levels = [Span(low, high) for low, high, sign in study.signs(0) if not sign]
    roots = [report.point(root, 'root') for root in report.once(study.solutions(0))] + report.spans(levels)
    height = report.function.value(S.Zero)
    if height is not None:
        report.marks.append(mark(0, height, 'yint'))
    return section(
        'Cortes con los ejes',
        [
            step('Con el eje X', listed(roots) if roots else NONE, 'Son las soluciones de f(x) = 0.'),
            step('Con el eje Y', r'0 \notin \text{Dom}\, f' if height is None else point_latex(S.Zero, height)),
        ],
    )


def _symmetry(report):
    function, x, study = report.function, report.x, report.study
    tried = [*study.seams, *(point for ends in study.stretches for point in odd_inside(*ends))]
    mirrored = L(function.f.subs(x, sp.Symbol('(-x)')))
    if _repeats(function, tried, lambda point: -point):
        told = step('Es par', equal('f(-x)', mirrored, 'f(x)'), 'La gráfica es simétrica respecto del eje Y.')
    elif _repeats(function, tried, lambda point: -point, -1):
        told = step('Es impar', equal('f(-x)', mirrored, '-f(x)'), 'La gráfica es simétrica respecto del origen.')
    else:
        told = step('Ni par ni impar', rows(r'f(-x) \ne f(x)', r'f(-x) \ne -f(x)'), 'Basta que falle para un valor de x.')
    periodic = report.period and step('Es periódica', rf'f\left(x + {L(report.period)}\right) = f(x)')
    return section('Simetría', [told, periodic])


def _asymptotes(report):
    study, told, found, verdict = report.study, [], [], NONE
    for point in report.once(study.seams):
        limits = {side: limit for side in '-+' if (limit := study.limit(point, side)) is not None}
        if not limits or study.is_continuous_at(point):
            continue
        lines = rows(*(_limit_line(report.x, point, side, limit) for side, limit in limits.items()))
        if {oo, -oo} & set(limits.values()):
            found.append(report.at(point))
            report.numbers.append(point)
            report.asymptotes += [{'kind': 'v', 'x': num(one)} for one in report.copies(point)]
            told.append(step(f'Vertical en x = {said(point)}', lines, 'Algún límite lateral es infinito.'))
        elif nan in limits.values():
            told.append(step(f'Sin decidir en x = {said(point)}', lines))
        else:
            name = 'Salto' if len(limits) == 2 and compare(*limits.values()) else 'Hueco'
            told.append(step(f'{name} en x = {said(point)}', lines, 'Los límites son finitos: no es una asíntota.'))
        for limit in set(limits.values()) - {study.value(point), oo, -oo, nan}:
            report.mark(point, limit, 'hole')
    if report.period is None:
        lines, at_infinity, doubts = lines_at_infinity(report.function.f, report.function.typed, report.x)
        report.warnings += doubts
        verdict = NONE_FOUND if doubts else NONE
        told += at_infinity
        for line in lines:
            m, b = num(line.coeff(report.x, 1)), num(line.subs(report.x, 0))
            report.asymptotes.append({'kind': 'o', 'm': m, 'b': b} if m else {'kind': 'h', 'y': b})
            found.append(f'y = {L(line)}')
    report.summary += [r'\text{Asíntota: } ' + line for line in found]
    return section('Asíntotas', [*told, step('Asíntotas', listed(found) if found else verdict)])


def _limit_line(x, point, side, limit):
    return limit_line(x, point, side, limit).replace('no existe', 'no se halló')


def _growth(report):
    study = report.study
    critical = report.once(study.critical())
    why = 'Son los puntos del dominio donde f′ se anula o no existe: solo ahí, o en un corte, cambia de signo.'
    steps = [
        step('Derivada', equal("f'(x)", L(report.function.derived(1)[0]))),
        step('Puntos críticos', listed(map(report.at, critical)) if critical else NONE, why),
        *_runs(report, 1, ('Crece', 'Decrece', 'Es constante')),
    ]
    return section('Monotonía', steps, report.table(1, "f'", ('crece', 'decrece', 'constante')))


def _bending(report):
    steps = [
        step('Segunda derivada', equal("f''(x)", L(report.function.derived(2)[0]))),
        *_runs(report, 2, ('Cóncava hacia arriba', 'Cóncava hacia abajo', 'Es una recta')),
    ]
    return section('Concavidad', steps, report.table(2, "f''", ('∪ hacia arriba', '∩ hacia abajo', 'recta')))


def _runs(report, order, titles):
    name = 'f' + "'" * order
    for title, sign, relation in zip(titles, (1, -1, 0), '><='):
        spans = report.spans(report.study.runs(order, sign))
        if spans:
            yield step(title, listed(spans), f'Ahí {name} {relation} 0, salvo quizá en puntos sueltos.')


def _extrema(report):
    study, told = report.study, []
    for point, kind in report.once(study.extrema(), lambda found: found[0]):
        slopes = [study.limit(point, side, 1) for side in '-+']
        turn = 'f pasa de crecer a decrecer' if kind == 'max' else 'f pasa de decrecer a crecer'
        if None in slopes:
            shape, why = 'en el borde', 'El dominio acaba ahí: solo hay vecinos a un lado.'
        elif not study.is_continuous_at(point):
            shape, why = 'en un salto', 'Se compara el valor con los límites laterales.'
        elif set(slopes) == {oo, -oo}:
            shape, why = 'en una cúspide', f'{turn}. La derivada no existe: las pendientes se hacen infinitas.'
        elif nan not in slopes and study.tangent_slope(point) is None:
            shape, why = 'en un pico', f'{turn}. La derivada no existe: las laterales son distintas.'
        else:
            shape, why = 'relativo', f'{turn}.'
        latex = equal(report.point(point, kind, NAMES[kind]), *report.decimals(point), sign=r'\approx')
        report.summary.append(rf'\text{{{NAMES[kind].capitalize()}{" en el borde" * (None in slopes)}: }} {latex}')
        told.append(step(f'{"Máximo" if kind == "max" else "Mínimo"} {shape}', latex, why))
    return section('Extremos', told or [step('Extremos relativos', NONE, 'En ningún punto pasa de crecer a decrecer, ni al revés.')])


def _inflections(report):
    points = [report.point(point, 'infl', 'infl') for point in report.once(report.study.inflections())]
    why = 'En una inflexión la curva tiene tangente y f″ cambia de signo.'
    return section('Inflexiones', [step('Puntos de inflexión', listed(points) if points else NONE, why)])


def _range(report):
    values = report.study.range()
    if values is None:
        return section('Rango', [step('Rango', r'\text{no se pudo determinar}', 'Falta algún límite.')])
    latex = _set_in_rows(r'\text{Rango en el tramo}' if report.is_partial else r'\text{Rango}', union_latex(values))
    report.summary.insert(1, latex)
    why = 'En cada intervalo de monotonía, f recorre los valores que hay entre sus límites en los dos extremos.'
    return section('Rango', [step('Rango', latex, why)])


def _absolute(report, study):
    why = 'Un extremo absoluto solo puede estar en un punto crítico o en un extremo del intervalo.'
    values = [rf'f\left({shown(point)}\right) {is_about(study.value(point))}' for point in study.cuts(1)]
    told = [values and step('Comparar los candidatos', rows(*values), why)]
    for goal, name, bound in (('max', 'Máximo absoluto', 'superiormente'), ('min', 'Mínimo absoluto', 'inferiormente')):
        value, points, levels = study.extreme(goal)
        report.numbers.append(value)
        places = [*(f'x {is_(point)}' for point in points), *(rf'x \in {span_latex(span)}' for span in levels)]
        if places:
            told.append(step(name, listed(places, rf'{shown(value)} \text{{ en }} ')))
            report.marks = [one for one in report.marks if one['x'] not in map(num, points)]
            report.marks += [mark(point, value, f'abs{goal}', f'{NAMES[goal]} abs') for point in points]
        else:
            why = f'f no está acotada {bound}.' if value.is_infinite else f'f se acerca a {said(value)} sin alcanzarlo.'
            told.append(step(name, NONE, why))
        latex = shown(value) if places else NONE
        interval = span_latex(Span(study.low, study.high, True, True))
        report.summary.append(rf'\text{{{NAMES[goal].capitalize()} en }} {interval}\text{{: }} {{{latex}}}')
    return section(f'Extremos absolutos en [{said(study.low)}, {said(study.high)}]', told)


def _period(function):
    """The least period: that of sen² x is half that of sen x."""
    period = period_of(function.typed, function.x)
    if period is None:
        return None
    tried = [period * Rational(share, 1009) for share in range(37, 1009, 83)] + [period * Rational(i, 24) for i in range(24)]
    return next(
        part
        for part in (period / count for count in (8, 6, 5, 4, 3, 2, 1))
        if part == period or _repeats(function, tried, lambda point: point + part)
    )


def _repeats(function, points, moved, factor=1):
    """Whether f at each moved point is `factor` times f at the point, or has no value at either."""
    x, other = function.x, sp.Dummy(real=True)
    gap = Measure(difference(function.f.xreplace({x: other}), factor * function.f))

    def agrees(point):
        here, there = (function.measure.sign({x: one}) is not None for one in (point, moved(point)))
        return here == there and (not here or gap.sign({x: point, other: moved(point)}) == 0)

    return all(map(agrees, points))


def _in_turn(point, period):
    return size_of(point) >= 0 and compare(point, period) < 0
