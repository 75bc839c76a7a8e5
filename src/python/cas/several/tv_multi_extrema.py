"""Critical points, free and under constraints. An answer says whether it is `complete`: only then are there no others."""

import math
from itertools import combinations, product

import mpmath
import sympy as sp

from tv_board import rows
from tv_core import step, to_latex as L
from tv_forms import shortest_number
from tv_multi_base import is_smooth_at, read, real_at, rough_places, symbols_of, tuple_latex
from tv_multi_derivatives import partial
from tv_patience import within

DIGITS = 80
ZERO = 1e-45


def critical(request):
    variables = symbols_of(request['vars'])
    f = read(request['f'], variables)
    grad = [partial(f, x) for x in variables]
    H = sp.Matrix([[partial(slope, x) for x in variables] for slope in grad])
    solutions, warnings = real_solutions(grad, variables, [f])
    complete = not warnings
    points = [{
        **_place(f, variables, at),
        'minors': [_shown(H[:k, :k].det(method='berkowitz'), at) for k in range(1, H.rows + 1)],
        'type': _type_of(_numbers(H, at), H.rows) or 'degenerado',
    } for at in solutions]
    steps = [step('Anular el gradiente', rows(*(f'{L(slope)} = 0' for slope in grad)),
                  'En un extremo donde f es derivable, todas las parciales valen 0.')]
    steps += _conclusion(points, 'Criterio de la hessiana', 'Definida positiva: mínimo. Definida negativa: máximo. Indefinida: silla.')
    data = {'grad': [L(slope) for slope in grad], 'H': L(H), 'points': points, 'complete': complete}
    return {'data': data, 'steps': steps, 'warnings': warnings + _rough_warning([f])}


def lagrange(request):
    variables = symbols_of(request['vars'])
    f = read(request['f'], variables)
    gs = [read(text, variables) for text in request['cons']]
    names = [r'\lambda'] if len(gs) == 1 else [r'\lambda_1', r'\lambda_2']
    multipliers = symbols_of(['lambda'] if len(gs) == 1 else ['lambda_1', 'lambda_2'])
    lagrangian = f - sp.Add(*(m * g for m, g in zip(multipliers, gs)))
    equations = [sp.diff(lagrangian, x) for x in variables] + gs
    solutions, warnings = real_solutions(equations, variables + multipliers, [f, *gs])
    G, H = sp.Matrix(gs).jacobian(variables), sp.hessian(lagrangian, variables)
    points = []
    for at in sorted(solutions, key=lambda at: _number(f, at)):
        normals = _numbers(G, at)
        gram = normals * normals.T
        if abs(gram.det()) <= ZERO * math.prod(gram.diagonal()):
            continue  # listed below, as singular
        onto_tangents = sp.eye(G.cols) - normals.T * gram.adjugate() * normals / gram.det()
        points.append({
            **_place(f, variables, at),
            'lams': r',\ '.join(f'{name} = {_shown(m, at)}'.replace(r'= \approx', r'\approx') for name, m in zip(names, multipliers)),
            'type': _type_of(onto_tangents * _numbers(H, at) * onto_tangents, G.cols - G.rows) or 'por decidir',
        })
    minors = [G[:, list(columns)].det() for columns in combinations(range(G.cols), G.rows)]
    singular, doubts = real_solutions(gs + minors, variables, [f, *gs])
    points += [{**_place(f, variables, at), 'lams': '', 'type': 'singular'} for at in singular]
    if doubts:
        warnings.append('Puede haber más candidatos donde el gradiente de la restricción se anula.')
    eqs = [f'{L(equation)} = 0' for equation in equations]
    written = L(f) + ''.join(rf' - {name}\left({L(g)}\right)' for name, g in zip(names, gs))
    steps = [step('Sistema de Lagrange', rows(*eqs), 'En un extremo condicionado, ∇f es combinación de los gradientes de las restricciones.')]
    steps += _conclusion(points, 'Clasificar los candidatos', 'Decide el signo de la hessiana de ℒ en las direcciones tangentes a la restricción.')
    data = {'L': written, 'eqs': eqs, 'points': points, 'complete': not warnings}
    return {'data': data, 'steps': steps, 'warnings': warnings + _rough_warning([f, *gs])}


def real_solutions(equations, unknowns, functions):
    """The isolated real solutions at which the functions are smooth, and a warning for each reason to fear others."""
    cores = within(2, lambda: [_core(equation) for equation in equations], equations)
    found, warnings = within(6, lambda: _by_elimination(cores, unknowns)), []
    if found is None:
        found, warnings = _by_sympy(cores, unknowns)
    return [at for at in found if all(is_smooth_at(f, _floats(at) if _is_opaque(at) else at) for f in functions)], warnings


def _core(equation):
    """What must vanish: the numerator, without repeated factors and those that are never zero."""
    numerator = sp.factor(sp.together(equation)).as_numer_denom()[0]
    factors = [factor.base if factor.is_Pow and factor.exp.is_positive else factor for factor in sp.Mul.make_args(numerator)]
    return sp.Mul(*(factor for factor in factors if not factor.is_nonzero))


def _by_elimination(equations, unknowns):
    """All real solutions of a rational system that has finitely many; None for any other system."""
    equations = [equation for equation in equations if equation != 0]
    if not equations or not all(e.is_polynomial(*unknowns) and (sp.Poly(e, *unknowns).domain.is_ZZ or sp.Poly(e, *unknowns).domain.is_QQ) for e in equations):
        return None
    basis = sp.groebner(equations, *unknowns, order='grevlex')
    if basis.exprs == [1]:
        return []
    if not basis.is_zero_dimensional:
        return None
    roots = []
    for x in unknowns:
        eliminant = sp.groebner(basis.exprs, *(y for y in unknowns if y != x), x, order='grevlex').fglm('lex').exprs[-1]
        roots.append([(_in_radicals(root), sp.N(root, DIGITS)) for root in dict.fromkeys(sp.Poly(eliminant, x).real_roots())])
    terms = sp.lambdify(unknowns, [list(sp.Add.make_args(sp.expand(e))) for e in equations], 'mpmath')
    with mpmath.workdps(DIGITS):
        return [
            {x: root for x, (root, _) in zip(unknowns, chosen)}
            for chosen in product(*roots)
            if all(abs(sum(parts)) <= ZERO * sum(map(abs, parts)) for parts in terms(*(mpmath.mpf(value) for _, value in chosen)))
        ]


def _in_radicals(root):
    """Square roots for the root of a biquadratic; other roots stay as they are."""
    for part in root.atoms(sp.CRootOf):
        if part.poly.degree() == 4 and not any(part.poly.all_coeffs()[1::2]):
            nearest = min(sp.roots(part.poly), key=lambda other: abs(sp.N(other, 30) - sp.N(part, 30)))
            root = root.xreplace({part: nearest})
    return root


def _by_sympy(equations, unknowns):
    try:
        solved = within(3, lambda: sp.solve([e for e in equations if e != 0], unknowns, dict=True))
    except (NotImplementedError, TypeError, ValueError):
        solved = None
    if not solved:
        return [], ['No se pudo resolver el sistema en forma exacta; eso no significa que no tenga soluciones.']
    isolated = [at for at in solved if len(at) == len(unknowns) and all(value.is_number for value in at.values())]
    found = [at for at in isolated if all(real_at(value, {}) is not None for value in at.values())]
    if len(isolated) < len(solved):
        return found, ['El sistema tiene familias de soluciones con un parámetro libre, que no se listan.']
    return found, ['Puede haber más soluciones que las halladas, por ejemplo si f es periódica.']


def _rough_warning(functions):
    rough = any(rough_places(f) for f in functions)
    return ['Los puntos del dominio sin derivada, si los hay, también son candidatos y no se listan.'] if rough else []


def _type_of(H, dimension):
    """By the signs of the eigenvalues, of which `dimension` count. None when they do not decide."""
    with mpmath.workdps(DIGITS):
        values = mpmath.eigsy(mpmath.matrix(H.tolist()), eigvals_only=True)
        up, down = sum(value > ZERO for value in values), sum(value < -ZERO for value in values)
    return 'silla' if up and down else 'mínimo' if up == dimension else 'máximo' if down == dimension else None


def _conclusion(points, title, why):
    lines = [rf'{point["point"]}:\ \text{{{point["type"]}}}' for point in points]
    return [step(title, rows(*lines), why)] if lines else []


def _place(f, variables, at):
    return {'point': tuple_latex(_shown(x, at) for x in variables), 'f': _shown(f, at)}


def _shown(expression, at):
    """The exact value, or a decimal where it rests on a root that has no useful closed form."""
    if not _is_opaque({x: at[x] for x in expression.free_symbols}):
        return L(shortest_number(sp.expand(real_at(expression, at))))
    value = _number(expression, at)
    return rf'\approx {L(sp.Float(value, 8))}' if abs(value) > ZERO else '0'


def _is_opaque(at):
    return any(value.has(sp.CRootOf) or sp.count_ops(value) > 25 for value in at.values())


def _floats(at):
    return {x: sp.re(sp.N(value, DIGITS)) for x, value in at.items()}


def _number(expression, at):
    return sp.N(real_at(expression, _floats(at)) or 0, DIGITS)


def _numbers(matrix, at):
    return matrix.applyfunc(lambda entry: _number(entry, at))
