"""The tools that name their technique: the indefinite integral, and partial fractions."""

import sympy as sp

from tv_board import equal
from tv_calc_lab_base import curve, expr_of
from tv_core import UserError, result, step, to_latex as L, variable_of
from tv_forms import fraction
from tv_fractions import DIVIDE, PLANT, split_fraction, written
from tv_integral_moves import (
    BY_PARTS,
    CHANGE_TO,
    COMPLETE_SQUARE,
    DOUBLE_ANGLE,
    KEEP_ONE,
    NEW_VARIABLE,
    REDUCTION,
    TRIANGLE,
    integral,
)
from tv_integral_story import BACK_AT_THE_START
from tv_integral_table import immediate, slope_of
from tv_integrate_steps import op_integrate
from tv_primitives import BY_ALGORITHM, NOT_ELEMENTARY, WITH_A_NAME, antiderivative

# How a step's title begins → the technique that it shows.
_TECHNIQUES = (
    (TRIANGLE, 'Sustitución trigonométrica'),
    (f'{CHANGE_TO} t = tan(x/2)', 'Sustitución de Weierstrass'),
    (f'{CHANGE_TO} t = ', 'Sustitución'),
    (KEEP_ONE, 'Potencias trigonométricas'),
    (DOUBLE_ANGLE, 'Potencias trigonométricas'),
    (REDUCTION, 'Fórmula de reducción'),
    (COMPLETE_SQUARE, 'Completar el cuadrado'),
    (NEW_VARIABLE, 'Sustitución'),
    (NOT_ELEMENTARY, 'Sin primitiva elemental'),
    (WITH_A_NAME, 'Función con nombre propio'),
    (BY_ALGORITHM, 'Algoritmo general'),
)
# (a factor of second degree or more, repeated) → the case of the textbooks
_CASES = {
    (False, False): 'caso 1: factores lineales distintos',
    (False, True): 'caso 2: factor lineal repetido',
    (True, False): 'caso 3: factor cuadrático',
    (True, True): 'caso 4: factor cuadrático repetido',
}


def op_int_tech(request):
    """∫ `expr` with the names of its techniques, and f drawn beside its primitive."""
    f = expr_of(request)
    x = variable_of(request, f)
    answer = op_integrate({'expr': request['expr'], 'var': x.name})
    answer['latex'] = equal(integral(f, x), answer['latex'])
    answer['technique'] = _techniques(f, x, answer['steps'])
    if table := _parts_table(f, x):
        answer['sections'] = [
            {'title': 'Pasos', 'steps': answer['steps']},
            {'title': 'Atajo: método tabular', 'steps': [table]},
        ]
    if f.free_symbols <= {x}:
        answer['plot'] = _plot(f, x, expr_of({'expr': answer['text']}))
    return answer


def op_partial(request):
    """The partial fractions of `expr`; with `integrate`, their integral too."""
    f = expr_of(request, 'expr', 'la fracción')
    x = variable_of(request, f)
    if not f.is_rational_function(x) or f.is_polynomial(x) or f.free_symbols != {x}:
        raise UserError('Escribe un cociente de polinomios con coeficientes numéricos, como (5x-4)/(x^2-x-2).')
    split = split_fraction(f, x)
    if split is None:
        parts, latex = [f], L(f)
        why = 'El denominador no se separa en factores distintos con coeficientes racionales.'
        steps = [step('No hay nada que separar', latex, why)]
    else:
        if sp.cancel(split.total - f) != 0:
            raise UserError('No encontré una descomposición que supere la comprobación.')
        parts, latex = [part for part in (split.whole, *split.parts) if part != 0], equal(L(f), written(split))
        steps = list(split.steps)
    fields = {'technique': _fraction_techniques(f, x), 'numeric': False}
    if not request.get('integrate'):
        return result(sp.Add(*parts), latex=latex, steps=steps, plot=_plot(f, x), **fields)
    primitives = [_primitive(part, x) for part in parts]
    F = sp.Add(*primitives)
    latex = equal(integral(f, x), f'{L(F)} + C')
    told = [step('Integrar un término', equal(integral(part, x), L(G))) for part, G in zip(parts, primitives)]
    told.append(step('Sumar las partes', latex, 'Las constantes se reúnen en una sola C.'))
    sections = [{'title': 'Descomposición', 'steps': steps}, {'title': 'Integración', 'steps': told}]
    return result(F, latex=latex, steps=[*steps, *told], sections=sections, plot=_plot(f, x, F), **fields)


def _plot(f, x, F=None):
    primitive = [] if F is None else [curve(F, x, 'F (C = 0)', 'g')]
    return {'curves': [curve(f, x, 'f'), *primitive], 'ylimits': [-10, 10]}


def _primitive(part, x):
    """With the number in front kept out of the logarithm."""
    number, rest = part.as_independent(x, as_Add=False)
    return number * antiderivative(rest, x, constant=False)[0]


def _techniques(f, x, steps):
    names = []
    titles = {line['title'] for line in steps}
    if f.is_rational_function(x) and titles & {DIVIDE, PLANT}:
        names += _fraction_techniques(f, x)
    for line in steps:
        names += [name for start, name in _TECHNIQUES if line['title'].startswith(start)][:1]
    if BY_PARTS in titles:
        kind = 'cíclica' if BACK_AT_THE_START in titles else 'tabular' if _parts_table(f, x) else 'LIATE'
        names.append(f'Por partes ({kind})')
    if not names and PLANT in titles:
        names = ['Fracciones parciales']
    return list(dict.fromkeys(names)) or (['Integral inmediata'] if steps else [])


def _fraction_techniques(f, x):
    above, below = fraction(sp.cancel(f))
    factors = sp.factor_list(below, x)[1]
    names = ['División de polinomios'] if sp.degree(above, x) >= sp.degree(below, x) else []
    if sum(times for _, times in factors) > 1:
        case = max((bool(sp.degree(factor, x) > 1), bool(times > 1)) for factor, times in factors)
        names.append(f'Fracciones parciales, {_CASES[case]}')
    return names


def _parts_table(f, x):
    """Parts again and again in one table, for a polynomial of degree 2 to 6 times e^(ax), sen ax or cos ax."""
    waves = [part for part in sp.Mul.make_args(f) if isinstance(part, (sp.exp, sp.sin, sp.cos)) and part.has(x)]
    if len(waves) != 1 or not slope_of(waves[0].args[0], x):
        return None
    u, v, lines = f / waves[0], waves[0], []
    if not u.is_polynomial(x) or not 2 <= sp.degree(u, x) <= 6:
        return None
    for k in range(sp.degree(u, x) + 2):
        lines.append(f'{"+-"[k % 2]} & {L(u)} & {L(v)}')
        u, v = u.diff(x), immediate(v, x).value
    body = r'\\ '.join(lines)
    return step(
        'Derivar e integrar en columnas',
        rf'\begin{{array}}{{c|c|c}} & \text{{derivar}} & \text{{integrar}}\\ \hline {body}\end{{array}}',
        'Cada derivada, con su signo, se multiplica por la integral de la fila siguiente, y se suma todo.',
    )
