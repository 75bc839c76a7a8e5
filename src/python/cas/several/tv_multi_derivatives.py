"""Partial derivatives with what follows from them at a point, the chain rule, and the Jacobian."""

import sympy as sp

from tv_board import equal, rows
from tv_core import UserError, same_value, step, to_latex as L
from tv_field_forms import tidy
from tv_forms import shortest_number
from tv_multi_base import (
    bracketed, conditions, is_elementary, is_smooth_at, read, real_at, rough_places, symbols_of, tuple_latex,
)
from tv_print import sum_of

MOST_ORDER = 8


def partial(f, *variables):
    """Away from corners and jumps: the impulses that SymPy puts there are dropped."""
    return tidy(sp.diff(f, *variables).replace(sp.DiracDelta, lambda *_: sp.S.Zero))


def deriv(request):
    variables = symbols_of(request['vars'])
    f = read(request['f'], variables)
    grad = [partial(f, x) for x in variables]
    H = sp.Matrix([[partial(slope, x) for x in variables] for slope in grad])
    singular = [f'{L(u)} = 0' for u in rough_places(f)]
    data = {
        'domain': [f'{L(u)} {relation} 0' for u, relation in conditions(f)],
        'first': [L(slope) for slope in grad],
        'hessian': _with_factor_in_front(H),
        'schwarz': [
            {'pair': f'{x}{y}', 'equal': _agree(H[i, j], H[j, i]), 'singular': singular}
            for i, x in enumerate(variables) for j, y in enumerate(variables) if i < j
        ],
        'grad': tuple_latex(grad),
    }
    warnings = []
    if not is_elementary(f):
        warnings.append('f usa funciones especiales o con saltos: puede haber más puntos sin valor o sin derivada.')
    spec = ''.join(str(request.get('spec') or '').split())
    if spec and (len(spec) > MOST_ORDER or set(spec) - set(request['vars'])):
        warnings.append(f'El orden de derivación es una palabra de hasta {MOST_ORDER} letras entre {", ".join(request["vars"])}.')
    elif spec:
        data['spec'] = {'name': f'f_{{{spec}}}', 'order': len(spec), 'latex': L(partial(f, *symbols_of(spec)))}
    steps = [step('Derivadas parciales', rows(*(f'f_{x} = {L(slope)}' for x, slope in zip(variables, grad))),
                  'Al derivar respecto de una variable, las demás se tratan como constantes.')]
    if request['point']:
        at = dict(zip(variables, map(read, request['point'])))
        slopes = [real_at(slope, at) for slope in grad]
        if real_at(f, at) is None:
            warnings.append('f no está definida en P.')
        elif None in slopes or not is_smooth_at(f, at):
            warnings.append('En P no valen las reglas de derivación: f puede no ser diferenciable allí, y no se da plano tangente.')
        else:
            steps += _at_point(data, at, real_at(f, at), sp.Matrix(slopes), request.get('direction'))
    return {'data': data, 'steps': steps, 'warnings': warnings}


def chain(request):
    mids, independent = symbols_of(request['inner']), symbols_of(request['indep'])
    z = read(request['z'], mids)
    inner = {mid: read(request['inner'][mid.name], independent) for mid in mids}
    found = []
    for t in independent:
        used = [mid for mid in mids if inner[mid].has(t)]
        factors = [(partial(z, mid), partial(inner[mid], t)) for mid in used]
        result = tidy(sp.Add(*(a * b for a, b in factors)).xreplace(inner))
        paths = ' + '.join(_quotient('z', L(mid)) + _quotient(L(mid), L(t)) for mid in used)
        found.append({
            'formula': f'{_quotient("z", L(t))} = {paths or 0}',
            'expanded': ' + '.join(rf'{bracketed(a)}\cdot {bracketed(b)}' for a, b in factors) or '0',
            'result': L(result),
            'check': _agree(result, partial(z.xreplace(inner), t)),
        })
    return {'data': {'chain': found}}


def jacobian(request):
    variables = symbols_of(request['vars'])
    if max(len(variables), len(request['funcs'])) > 6:
        raise UserError('Como mucho 6 funciones y 6 variables.')
    J = sp.Matrix([[partial(read(text, variables), x) for x in variables] for text in request['funcs']])
    names = ','.join(f'F_{k + 1}' for k in range(J.rows))
    data = {'name': _quotient(f'({names})', f'({",".join(map(L, variables))})'), 'J': L(J)}
    if J.is_square:
        data['det'] = L(tidy(J.det(method='berkowitz')))
    return {'data': data}


def _with_factor_in_front(matrix):
    """LaTeX of a matrix: an e^(x + y) that all its entries share is written once."""
    first, *others = [sp.Mul.make_args(entry) for entry in matrix if entry != 0] or [()]
    shared = [factor for factor in first if factor.has(sp.exp) and all(factor in other for other in others)]
    rest = matrix.applyfunc(lambda entry: sp.Mul(*(factor for factor in sp.Mul.make_args(entry) if factor not in shared)))
    return (L(sp.Mul(*shared)) if shared else '') + L(rest)


def _at_point(data, at, value, gradient, direction):
    """Adds to the data what holds at the point, and gives the steps to it."""
    point = list(at.values())
    data['atP'] = {'f': L(shortest_number(value)), 'norm': L(shortest_number(sp.sqrt(gradient.dot(gradient))))}
    steps = [step('Gradiente en P', rf'\nabla f{tuple_latex(point)} = {tuple_latex(gradient)}')]
    if direction:
        u = sp.Matrix([read(text) for text in direction])
        u /= sp.sqrt(u.dot(u))
        data['directional'] = {'u': tuple_latex(u), 'value': L(shortest_number(gradient.dot(u)))}
        products = ' + '.join(rf'{bracketed(a)}\cdot {bracketed(b)}' for a, b in zip(gradient, u))
        steps.append(step('Derivada direccional', equal('D_u f(P)', products, data['directional']['value']),
                          'Es ∇f(P)·u, con u de longitud 1.'))
    change = sp.expand(gradient.dot([x - x0 for x, x0 in at.items()]))
    if len(at) == 2:
        changes = [{1: '', -1: '-'}.get(slope, bracketed(slope) + r'\,') + f'd{x}' for slope, x in zip(gradient, at) if slope != 0]
        data['tangent'] = {
            'plane': f'z = {L(value + change)}',
            'normal': rf'{tuple_latex([*point, value])} + t\,{tuple_latex([*gradient, -1])}',
            'dz': f'dz = {sum_of(changes) if changes else 0}',
            'linear': f'L({",".join(map(str, at))}) = {L(value + change)}',
        }
        why = 'z = f(P) + f_x(P)·(x − x₀) + f_y(P)·(y − y₀).'
    elif change != 0:
        data['tangent'] = {'plane': f'{L(change)} = 0', 'normal': rf'{tuple_latex(point)} + t\,{tuple_latex(gradient)}'}
        why = 'Es tangente a la superficie de nivel que pasa por P, cuya normal es ∇f(P).'
    else:
        return steps
    return [*steps, step('Plano tangente', data['tangent']['plane'], why)]


def _agree(a, b):
    return bool(a == b or same_value(a, b) or tidy(a - b) == 0)


def _quotient(above, below):
    return rf'\frac{{\partial {above}}}{{\partial {below}}}'
