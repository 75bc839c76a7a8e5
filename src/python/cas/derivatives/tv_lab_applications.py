"""What derivatives are for: the best value of a magnitude, a motion along a line, and costs at the margin."""

from sympy import S, nan, oo

from tv_board import equal, rows
from tv_calc_lab_base import mark, num, section, value_of
from tv_core import UserError, result, step, to_text
from tv_core import to_latex as L
from tv_function import Function, interval_of, number_of
from tv_spans import Span, compare, if_approximate, in_order, is_, is_about, listed, said, shown, span_latex, tidy
from tv_study import Piece, Study, sign_table

GROWTH = ('crece', 'decrece', 'constante')


def op_optimize(request):
    """The greatest or least (`goal`) value of `expr` in the open interval (`a`, `b`), whose ends may be infinite."""
    function, goal = Function(request), 'min' if request.get('goal') == 'min' else 'max'
    a, b = value_of(request, 'a', 'el extremo a'), value_of(request, 'b', 'el extremo b')
    if compare(a, b) >= 0:
        raise UserError('Se necesita a < b.')
    study, name = Study(function, a, b), 'máximo' if goal == 'max' else 'mínimo'
    value, points, levels = study.extreme(goal, with_ends=False)
    critical = study.critical()
    heights = [rf'f\left({shown(point)}\right) {is_about(study.value(point))}' for point in study.inner(study.cuts(1))]
    for piece in study.signs(1):
        for end, side, limit in zip(piece[:2], '+-', study.reach(piece)):
            if end in (a, b) or not study.is_continuous_at(end):
                heights.append(rf'\lim_{{x\to {shown(end)}{f"^{side}" * end.is_finite}}} f {is_(limit)}')
    places = [*(f'x {is_about(point)}' for point in points), *(rf'x \in {span_latex(span)}' for span in levels)]
    if places:
        latex, why = rows(*places, rf'f_{{\text{{{name[:3]}}}}} {is_about(value)}'), None
    else:
        reason = r'f \text{ no está acotada}' if value.is_infinite else rf'\text{{se acerca a }} {shown(value)} \text{{ sin alcanzarlo}}'
        latex, why = rows(rf'\text{{No hay {name}:}}', reason), 'El mejor valor de la lista es un límite, no un valor de f.'
    sections = [
        section(
            'Puntos críticos',
            [
                step('Derivar', equal("f'(x)", L(function.derived()[0]))),
                step(
                    'Puntos críticos',
                    listed(f'x {is_(point)}' for point in critical) if critical else r'\text{no hay}',
                    f'Donde f′ se anula o no existe, entre {said(a)} y {said(b)}.',
                ),
            ],
            sign_table("f'", study.signs(1), GROWTH),
        ),
        section(
            f'El {name}',
            [
                step('Comparar', rows(*heights), 'Un punto crítico puede ser solo un extremo relativo: se mira también qué pasa en los bordes.'),
                step('Conclusión', latex, why),
            ],
        ),
    ]
    text = '; '.join(map(to_text, points)) or ('todo un intervalo' if levels else 'no hay')
    return result(nan, text=text, latex=latex, numeric=False, sections=sections, warnings=if_approximate(value, *points))


def op_kinematics(request):
    """The motion whose position is `expr`, from t = `a` to t = `b`. `text` is the distance covered."""
    position, (a, b) = Function(request, letter='t', description='la posición'), interval_of(request)
    study = Study(position, a, b)
    if study.domain() != [Span(a, b, True, True)] or not all(map(study.is_continuous_at, (a, *study.seams, b))):
        raise UserError(f'La posición debe ser continua entre t = {said(a)} y t = {said(b)}.')
    stops = study.cuts(1)
    moves = [tidy(study.value(end) - study.value(start)) for start, end in zip(stops, stops[1:])]
    lengths = [move * compare(move, S.Zero) for move in moves]
    distance, shift = tidy(sum(lengths)), tidy(study.value(b) - study.value(a))
    rests = [t for t in stops if study.limit(t, '-' if t == b else '+', 1) == 0 and (t in (a, b) or study.tangent_slope(t) == 0)]
    rests = [f't {is_(t)}' for t in rests] + [rf't \in {span_latex(span)}' for span in study.runs(1, 0)]
    v, acceleration = f'v(t) = {L(position.derived(1)[0])}', f'a(t) = {L(position.derived(2)[0])}'
    why = 'Se suman los tramos sin su signo: el camino de vuelta también se recorre.'
    sections = [
        section('Velocidad y aceleración', [step('Velocidad', v, 'v = s′.'), step('Aceleración', acceleration, 'a = v′ = s″.')]),
        section(
            'Sentido del movimiento',
            [step('En reposo', listed(rests) if rests else r'\text{nunca}', 'Son las soluciones de v(t) = 0.')],
            sign_table('v', study.signs(1), ('avanza', 'retrocede', 'en reposo'), 'Movimiento'),
        ),
        section('Rapidez', [], sign_table('v·a', _products(study), ('acelera', 'frena', 'constante'), 'Rapidez')),
        section(
            'Recorrido',
            [
                step('Posiciones', rows(*(rf's\left({shown(t)}\right) {is_about(study.value(t))}' for t in stops))),
                step('Desplazamiento', rf'\Delta s {is_about(shift)}', 'Es la posición final menos la inicial.'),
                step('Distancia recorrida', rows(listed(map(shown, lengths), r'\text{tramos: } '), f'd {is_about(distance)}'), why),
            ],
        ),
    ]
    span = rf'\text{{De }} t = {shown(a)} \text{{ a }} t = {shown(b)}\text{{:}}'
    latex = rows(v, acceleration, span, rf'\text{{desplazamiento}} {is_about(shift)}', rf'\text{{distancia}} {is_about(distance)}')
    return result(distance, latex=latex, numeric=False, sections=sections, warnings=if_approximate(*stops))


def _products(study):
    """The Pieces of v·a."""
    ends = in_order([*study.cuts(1), *study.cuts(2)])

    def sign(order, low):
        return next(piece.sign for piece in study.signs(order) if compare(low, piece.high) < 0)

    return [Piece(low, high, sign(1, low) * sign(2, low)) for low, high in zip(ends, ends[1:])]


def op_marginal(request):
    """The marginal cost of `cost` at `point` units; with the unit price `price`, revenue and profit too."""
    cost, q = Function(request, 'cost', description='el costo'), number_of(request, 'point', 'la producción')
    if compare(q, S.Zero) <= 0:
        raise UserError('La producción debe ser un número positivo.')
    named = {'C': ('Costo', cost)}
    if request.get('price'):
        price = Function(request, 'price', description='el precio').text
        named['I'] = 'Ingreso', Function({'expr': f'x*({price})'})
        named['U'] = 'Utilidad', Function({'expr': f'x*({price}) - ({cost.text})'})
    lines, sections = [], []
    for letter, (name, function) in named.items():
        total, margin = function.needed_value(q), function.slope(q)
        if margin is None:
            raise UserError(f'{letter}(x) no es derivable en x = {said(q)}.')
        lines.append(rf"{letter}'\left({shown(q)}\right) {is_about(margin)}")
        rule = {'I': [r'x\,p(x)'], 'U': ['I(x) - C(x)']}.get(letter, [])
        steps = [
            step(f'{name} total', equal(f'{letter}(x)', *rule, L(function.f.expand()))),
            step(f'{name} marginal', rows(f"{letter}'(x) = {L(function.derived()[0])}", lines[-1]), 'La derivada estima el cambio que trae una unidad más.'),
            step('Cambio real', rf'{letter}\left({shown(q + 1)}\right) - {letter}\left({shown(q)}\right) {is_about(tidy(function.needed_value(q + 1) - total))}'),
            letter == 'C' and step('Costo medio', rf'\frac{{C\left({shown(q)}\right)}}{{{shown(q)}}} {is_about(tidy(total / q))}'),
        ]
        sections.append(section(name, steps))
    roles = dict(zip('CIU', ('f', 'g', 'd1')))
    plot = {
        'curves': [{**function.curve(name, roles[letter]), 'domain': [0, None]} for letter, (name, function) in named.items()],
        'points': [mark(q, cost.value(q))],
        'xrange': [0, 2 * num(q)],
    }
    if 'U' in named:
        value, points, _ = Study(named['U'][1], S.Zero, oo).extreme('max')
        best = rows(*(f'x {is_about(point)}' for point in points), f'U {is_about(value)}') if points else r'\text{no hay}'
        why = 'Se comparan x = 0, las producciones con I′ = C′ y lo que pasa al producir cada vez más.'
        sections[-1]['steps'].append(step('Utilidad máxima', best, why))
        lines += [rf'\text{{Utilidad máxima en }} x {is_about(point)}' for point in points]
        plot['points'] += [mark(point, value, 'max', 'máx') for point in points]
        plot['xrange'][1] = max([plot['xrange'][1], *(1.5 * num(point) for point in points)])
    return result(cost.slope(q), latex=rows(*lines), numeric=False, sections=sections, plot=plot)
