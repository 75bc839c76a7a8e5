"""The points where a function is not continuous, and of what kind each is."""

from sympy import S, nan, simplify

from tv_board import equal, rows
from tv_core import UserError, parse, result, spoken, step, to_text, typed_latex, value_at
from tv_core import to_latex as L
from tv_limit_values import Way
from tv_limits import limit_of, read_function
from tv_suspect_points import suspect_points


def discontinuities(request):
    """The discontinuities of `expr`, or what happens at `point` when one is given."""
    text, f, x = read_function(request)
    point = (request.get('point') or '').strip()
    if point:
        points, more = [parse(point)], None
        if not points[0].is_real:
            raise UserError('El punto debe ser un número real.')
    else:
        points, more = suspect_points(text, x)
    sections, listed, shown = [], [], []
    typed = parse(text, evaluate=False)
    for point in points:
        kind, told = _study(f, typed, x, point)
        if kind is None:
            continue
        if kind == 'continua' and not request.get('point'):
            continue
        sections.append({'title': f'En {x} = {spoken(point)}', 'steps': told})
        listed.append(f'x={to_text(point)}: {kind}')
        shown.append(rf'{L(x)} = {L(point)}:\ \text{{{kind}}}')
    warnings = [f'Se repiten cada {spoken(more)}: se dan los puntos más cercanos a 0.'] if more and listed else []
    steps = [one for section in sections for one in section['steps']] if len(sections) == 1 else []
    if not listed:
        latex = r'\text{continua en su dominio}'
        told = [
            step('Sin puntos sospechosos', latex, 'No hay denominadores que se anulen, ni logaritmos de 0, ni saltos.')
        ]
        return result(
            S.Zero,
            text='sin discontinuidades',
            latex=latex,
            numeric=False,
            steps=told,
            inputLatex=f'f({L(x)}) = {typed_latex(text)}',
        )
    return result(
        S.Zero,
        text='; '.join(listed),
        latex=r',\quad '.join(shown),
        numeric=False,
        warnings=warnings,
        steps=steps,
        sections=sections if len(sections) > 1 else None,
        inputLatex=f'f({L(x)}) = {typed_latex(text)}',
    )


def _study(f, typed, x, point):
    """The kind of point and the steps that show it; None for a point outside the closure of the domain."""
    value = _value_there(f, typed, x, point)
    sides = {side: limit_of(f, Way(x, point, side)) for side in '-+'}
    if all(side is None for side in sides.values()):
        return None, []
    told = [
        step(
            'Valor en el punto',
            rf'f({L(point)}) = {L(value)}' if value is not None else rf'f({L(point)})\ \text{{no existe}}',
        ),
        step(
            'Límites laterales',
            rows(
                *(
                    equal(Way(x, point, side).lim('f'), L(limit))
                    if limit not in (None, nan)
                    else rf'{Way(x, point, side).lim("f")}\ \text{{no existe}}'
                    for side, limit in sides.items()
                )
            ),
        ),
    ]
    left, right = sides.values()
    kind, why = _kind(left, right, value, point)
    told.append(
        step(
            'Es continua' if kind == 'continua' else f'Discontinuidad {kind}',
            rf'{L(x)} = {L(point)}:\ \text{{{kind}}}',
            why,
        )
    )
    return kind, told


def _kind(left, right, value, point):
    present = [side for side in (left, right) if side is not None]
    if nan in present:
        return 'esencial', 'Un límite lateral no existe, ni siquiera como infinito.'
    if any(side.is_infinite for side in present):
        return 'infinita', 'Algún límite lateral es infinito: hay una asíntota vertical.'
    if len(present) == 2 and simplify(left - right) != 0:
        return 'de salto', 'Los límites laterales son finitos, pero distintos.'
    if value is not None and simplify(present[0] - value) == 0:
        return 'continua', 'El límite existe y coincide con el valor de la función.'
    return 'evitable', f'El límite existe: basta con definir f({spoken(point)}) = {spoken(present[0])}.'


def _value_there(f, typed, x, point):
    """f at the point, read from the text as typed: (x² − 1)/(x − 1) has no value at 1 although it could be simplified."""
    if value_at(typed, {x: float(point)}) is None:
        return None
    value = f.subs(x, point)
    return simplify(value) if value.is_real else None
