"""The points where a function is not continuous, and of what kind each is."""

from sympy import Float, S, nan

from tv_board import rows
from tv_core import UserError, parse, result, step, to_text, typed_latex, value_at
from tv_core import to_latex as L
from tv_domain import conditions
from tv_limits import read_function
from tv_measure import Measure
from tv_side_limits import limit_line, side_limit
from tv_spans import compare, if_approximate, is_, said, shown, tidy
from tv_suspect_points import suspect_points
from tv_values import exact_at


def discontinuities(request):
    """The discontinuities of `expr`, or what happens at `point` when one is given."""
    text, f, x = read_function(request)
    asked = (request.get('point') or '').strip()
    points, more = ([parse(asked)], None) if asked else suspect_points(text, x)
    if asked and not points[0].is_real:
        raise UserError('El punto debe ser un número real.')
    sections, found = [], []
    for point in points:
        left, right = (side_limit(f, x, point, side) for side in '-+')
        if left is None and right is None:
            if asked:
                raise UserError(f'La función no está definida cerca de {x} = {said(point)}.')
            continue
        value = value_as_typed(text, x, point)
        if point.has(Float) and not asked and value is not None and None in (left, right):
            continue  # the edge of a root's domain, whose value its decimals do not give
        kind, why = kind_of_point(point, left, right, value)
        if kind == 'continua' and not asked:
            continue
        verdict = rf'{L(x)} {is_(point)}:\ \text{{{kind}}}'
        told = [
            step('Valor en el punto', value_line(point, value)),
            step('Límites laterales', rows(limit_line(x, point, '-', left), limit_line(x, point, '+', right))),
            step('Es continua' if kind == 'continua' else f'Discontinuidad {kind}', verdict, why),
        ]
        sections.append({'title': f'En {x} = {said(point)}', 'steps': told})
        found.append((point, f'x={to_text(point)}: {kind}', verdict))
    places, texts, verdicts = zip(*found) if found else ((), (), ())
    latex = rows(*verdicts) if found else r'\text{continua en su dominio}'
    why = 'En ningún punto se anula un denominador o el argumento de un logaritmo, ni hay un salto.'
    return result(
        S.Zero,
        text='; '.join(texts) or 'sin discontinuidades',
        latex=latex,
        numeric=False,
        warnings=[more] * bool(more and found) + if_approximate(*places),
        steps=[step('Sin discontinuidades', latex, why)] if not found else sections[0]['steps'] if len(found) == 1 else [],
        sections=sections if len(sections) > 1 else None,
        inputLatex=f'f({L(x)}) = {typed_latex(text)}',
    )


def kind_of_point(point, left, right, value):
    """'continua' or the kind of discontinuity, and why. A side without values, or a missing value, is None."""
    present = [side for side in (left, right) if side is not None]
    if nan in present:
        return 'esencial', 'Un límite lateral no existe, ni siquiera como infinito.'
    if any(side.is_infinite for side in present):
        return 'infinita', 'Algún límite lateral es infinito: hay una asíntota vertical.'
    if compare(present[0], present[-1]):
        return 'de salto', 'Los límites laterales son finitos, pero distintos.'
    if value is not None and not compare(present[0], value):
        return 'continua', 'El límite existe y coincide con el valor de la función.'
    return 'evitable', f'El límite existe: basta con definir f({said(point)}) = {said(present[0])}.'


def value_as_typed(text, x, point):
    """None where there is none: (x² − 1)/(x − 1) has no value at 1 although it could be simplified."""
    typed = parse(text, evaluate=False)
    if point.has(Float):
        # Decimals only come near the zero of a denominator.
        is_lost = any(sign != '>=' and _vanishes_near(inside, x, point) for inside, sign in conditions(typed, x))
        return None if is_lost else Float(value_at(typed, {x: float(point)}).real, 15)
    return None if Measure(typed).sign({x: point}) is None else tidy(exact_at(parse(text), {x: point}))


def value_line(point, value):
    return rf'f\left({shown(point)}\right)' + (r'\ \text{no existe}' if value is None else f' {is_(value)}')


def _vanishes_near(g, x, point):
    here, beside = (abs(value_at(g, {x: float(point) * factor}) or 0) for factor in (1, 1 + 1e-6))
    return here <= 1e-3 * beside
