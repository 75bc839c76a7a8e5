"""A double or triple integral in any coordinates. Its closed form is given only when a quadrature confirms it."""

import sympy as sp

from tv_board import equal, rows
from tv_core import step, to_latex as L, value_at
from tv_field_forms import tidy
from tv_iterated import Unsettled, exact_iterated, iterated_latex, numeric_iterated, without_bars
from tv_multi_base import read, symbols_of
from tv_patience import within


def integral(request):
    """`limits` are [variable, lower, upper], innermost first; `map` gives x, y (and z) in those variables."""
    variables = symbols_of(name for name, _, _ in request['limits'])
    limits = [(x, read(lo, variables), read(hi, variables)) for x, (_, lo, hi) in zip(variables, request['limits'])]
    position = dict(zip(symbols_of('xyz'), (read(text, variables) for text in request['map'])))
    determinant = tidy(sp.Matrix(list(position.values())).jacobian(variables).det(method='berkowitz'))
    element = without_bars(sp.Abs(determinant), limits)
    f = read(request['f'], [*position, *variables]).xreplace(position)
    steps = []
    if changes := [f'{L(x)} = {L(value)}' for x, value in position.items() if x != value]:
        f = within(1, lambda: sp.trigsimp(f), f)
        steps.append(step('Cambio de variables', rows(*changes, f'|J| = {L(element)}'),
                          'El jacobiano dice cuánto se estira el área o el volumen, y multiplica al integrando.'))
    # Bars are dropped on the word of samples, so the quadrature that checks the result keeps them.
    asked, f = f * sp.Abs(determinant), without_bars(f, limits) * element
    data = {'integral': iterated_latex(f, limits)}
    try:
        estimate = within(6, lambda: numeric_iterated(asked, limits))
    except Unsettled as problem:
        return {'data': data, 'warnings': [str(problem)]}
    value = estimate and within(8, lambda: exact_iterated(f, limits))
    if value is None or not estimate.agrees(value_at(value, {})):
        return {'data': data, 'warnings': ['No se encontró una forma cerrada que se pudiera comprobar.']}
    data['value'] = L(value)
    inner = request.get('steps') and within(2, lambda: _one_by_one(f, limits, value))
    return {'data': data, 'steps': steps + inner if inner else []}


def _one_by_one(f, limits, value):
    """A step for each variable; none when they do not end in the value."""
    steps = []
    for k, limit in enumerate(limits):
        f = without_bars(f, limits[k:])
        found = exact_iterated(f, [limit])
        if found is None:
            return []
        is_last = k == len(limits) - 1
        if is_last and tidy(found - value) != 0:
            return []
        name = {'theta': 'θ', 'phi': 'φ', 'rho': 'ρ'}.get(limit[0].name, limit[0].name)
        why = None if k else 'Se empieza por la integral de dentro, con las demás variables fijas.'
        steps.append(step(f'Integrar en {name}', equal(iterated_latex(f, [limit]), L(value if is_last else found)), why))
        f = found
    return steps
