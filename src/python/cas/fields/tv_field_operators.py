"""The differential side of a field: its operators with their steps, its class, directional derivatives, identities."""

import sympy as sp

from tv_board import equal, rows
from tv_coordinates import CYCLES, cross, dot
from tv_core import UserError, step, to_latex as L, to_text, value_at
from tv_field_forms import places_text, singular_places, tidy, vanishes, vanishes_at_samples
from tv_potentials import is_conservative, is_single_valued, scalar_potential, vector_potential
from tv_print import sum_of
from tv_values import exact_at, has_value

GRAD, DIV, CURL = r'\nabla f', r'\nabla\cdot\mathbf F', r'\nabla\times\mathbf F'


def analyze(asked):
    field = asked.field()
    singular = singular_places(field, asked.system.q)
    corners = sp.Tuple(*field).atoms(sp.Piecewise, sp.Heaviside, sp.sign, sp.floor, sp.ceiling, sp.Max, sp.Min, sp.Abs)
    if any(corner.args[0] not in singular for corner in corners):
        asked.warnings.append('El campo va por trozos: los resultados valen dentro de cada uno, no en sus fronteras.')
    asked.at = asked.point()
    if asked.at and (corners or not _values_at(asked, *field)):
        # Its derivatives may have values there all the same.
        asked.at = None
        asked.warnings.append('No se da el valor en el punto: el campo no está definido allí, o va por trozos.')
    return {'data': _of_scalar(asked, *field) if asked.is_scalar else _of_vector(asked, field)}


def directional(asked):
    system, (f,) = asked.system, asked.field()
    u = asked.vector(asked.request['u'])
    length = sp.sqrt(tidy(dot(u, u)))
    if vanishes(dot(u, u).xreplace(asked.values)):
        raise UserError('La dirección u no puede ser el vector cero.')
    unit, gradient = [part / length for part in u], _tidied(system.grad(f))
    slope, steepest = tidy(dot(gradient, unit)), sp.sqrt(tidy(dot(gradient, gradient)))
    data = {'gradNorm': {'latex': L(steepest)}}
    asked.at = asked.point()
    if asked.at:
        there = _values_at(asked, slope, f, *gradient)
        if not there:
            raise UserError('En ese punto no están definidos el campo, su gradiente o la base local.')
        value = there[0]
        data['atPoint'] = {'latex': L(value), 'numeric': value_at(value, {}) if value.is_number else None}
    name = r'D_{\hat u} f'
    why = 'Se divide entre su módulo: de u solo importa hacia dónde apunta.'
    steps = [
        step('Dirección unitaria', equal(r'\hat u', vector_latex(system, unit)), why),
        step('Gradiente', equal(GRAD, vector_latex(system, gradient))),
        step('Producto escalar', equal(name, rf'{GRAD}\cdot\hat u', L(slope))),
    ]
    return {'latex': equal(name, L(slope)), 'steps': steps, 'data': data}


def identities(asked):
    system, request = asked.system, asked.request
    grad, div, curl, lap = system.grad, system.div, system.curl, system.laplacian
    f, F, G = asked.read(request.get('f'), system.q), asked.vector(request['F']), asked.vector(request['G'])
    V = sp.Matrix
    df, rot_F, rot_G = grad(f), curl(F), curl(G)

    def along(A, B):
        """(A·∇)B, with the terms that come from the turning of the basis."""
        q, h = system.q, system.h
        turning = [
            sum(B[j] * (A[i] * h[i].diff(q[j]) - A[j] * h[j].diff(q[i])) / (h[i] * h[j]) for j in range(3))
            for i in range(3)
        ]
        return V([dot(A, grad(part)) + turn for part, turn in zip(B, turning)])

    scaled = [f * part for part in F]
    table = [
        ('Rotacional de un gradiente', '∇×(∇f) = 0', curl(df)),
        ('Divergencia de un rotacional', '∇·(∇×F) = 0', [div(rot_F)]),
        ('Divergencia de fF', '∇·(fF) = f∇·F + F·∇f', [div(scaled) - f * div(F) - dot(F, df)]),
        ('Rotacional de fF', '∇×(fF) = f∇×F + ∇f×F', V(curl(scaled)) - f * V(rot_F) - V(cross(df, F))),
        ('Divergencia de F×G', '∇·(F×G) = G·(∇×F) - F·(∇×G)', [div(cross(F, G)) - dot(G, rot_F) + dot(F, rot_G)]),
        (
            'Rotacional de F×G',
            '∇×(F×G) = F(∇·G) - G(∇·F) + (G·∇)F - (F·∇)G',
            V(curl(cross(F, G))) - V(F) * div(G) + V(G) * div(F) - along(G, F) + along(F, G),
        ),
        (
            'Gradiente de F·G',
            '∇(F·G) = (F·∇)G + (G·∇)F + F×(∇×G) + G×(∇×F)',
            V(grad(dot(F, G))) - along(F, G) - along(G, F) - V(cross(F, rot_G)) - V(cross(G, rot_F)),
        ),
        (
            'Aceleración convectiva',
            r'(F·∇)F = \tfrac12∇(F·F) - F×(∇×F)',
            along(F, F) - V(grad(dot(F, F))) / 2 + V(cross(F, rot_F)),
        ),
        ('Divergencia de f∇f', '∇·(f∇f) = f∇^2f + ∇f·∇f', [div([f * d for d in df]) - f * lap(f) - dot(df, df)]),
        ('Laplaciano de f²', '∇^2(f^2) = 2f∇^2f + 2∇f·∇f', [lap(f**2) - 2 * f * lap(f) - 2 * dot(df, df)]),
    ]
    signs = str.maketrans({'∇': r'\nabla ', '·': r'\cdot ', '×': r'\times ', 'F': r'\mathbf F', 'G': r'\mathbf G'})
    checks = [
        {'name': name, 'latex': law.translate(signs), 'ok': all(vanishes_at_samples(_smooth(d)) for d in difference)}
        for name, law, difference in table
    ]
    return {'data': {'checks': checks}}


def _values_at(asked, *parts):
    """At the point in question; None when one of them, or the local basis, has no real value there."""
    found = [exact_at(sp.sympify(part), asked.at) for part in (*parts, *(1 / h for h in asked.system.h))]
    return [tidy(part) for part in found] if all(has_value(part) and not part.has(sp.I) for part in found) else None


def vector_latex(system, F):
    terms = [_times(part, rf'\hat{{e}}_{{{L(q)}}}') for part, q in zip(F, system.q) if part != 0]
    return sum_of(terms) if terms else r'\mathbf 0'


def scale_step(system):
    lines = [f'h_{{{L(q)}}} = {L(h)}' for q, h in zip(system.q[: system.dims], system.h)]
    joined = rows(*lines) if sp.Tuple(*system.h).has(sp.Add) else r',\quad '.join(lines)
    return step('Factores de escala', joined, 'Cada uno es la longitud que se recorre por unidad de su coordenada.')


def _of_scalar(asked, f):
    system = asked.system
    q, h, dims = system.q, system.h, range(system.dims)
    slopes = system.grad(f)
    gradient = _tidied(slopes)
    spread = system.div(gradient)
    laplacian = tidy(_smooth(spread))
    partials = [f'({GRAD})_{{{L(q[i])}}} = {_times(1 / h[i], _partial(f, q[i]))}' for i in dims]
    formula = r'\frac{1}{H}\sum_i\frac{\partial}{\partial q_i}\left(\frac{H}{h_i^2}\frac{\partial f}{\partial q_i}\right)'
    results = {
        'grad': _operator(
            asked, GRAD, gradient, r'\sum_i\frac{1}{h_i}\frac{\partial f}{\partial q_i}\,\hat{e}_i', rows(*partials)
        ),
        'laplacian': _operator(asked, r'\nabla^2 f', laplacian, formula, _spreading(system, gradient), _VOLUME),
    }
    _note_special_values(asked, {'armónica': [laplacian]})
    is_closed = all(vanishes_at_samples(_smooth(part)) for part in system.curl(gradient))
    is_harmonic = laplacian == 0 and not _has_impulse(spread, *slopes)
    if is_harmonic:
        _note_singular_places(asked, [f, *gradient])
    return {'results': results, 'classify': {'harmonic': is_harmonic, 'curlGradZero': is_closed}}


def _of_vector(asked, F):
    system = asked.system
    q, h, is_plane = system.q, system.h, system.dims == 2
    spread, turning = system.div(F), system.curl(F)
    divergence, curl = tidy(_smooth(spread)), _tidied(turning)
    seconds = system.grad(divergence), system.curl(curl)
    outward, around = map(_tidied, seconds)
    laplacian = _tidied(a - b for a, b in zip(outward, around))
    turns = [
        f'({CURL})_{{{L(q[i])}}} = '
        + _times(1 / (h[j] * h[k]), rf'\left[{_partial(h[k] * F[k], q[j])} - {_partial(h[j] * F[j], q[k])}\right]')
        for i, j, k in CYCLES[2 if is_plane else 0 :]
    ]
    sides = rf'\nabla({DIV})', rf'\nabla\times({CURL})'
    results = {
        'div': _operator(
            asked,
            DIV,
            divergence,
            r'\frac{1}{H}\sum_i\frac{\partial}{\partial q_i}\left(\frac{H}{h_i}F_i\right)',
            _spreading(system, F),
            _VOLUME,
        ),
        'curl': _operator(
            asked,
            rf'({CURL})_z' if is_plane else CURL,
            curl[2] if is_plane else curl,
            r'\frac{1}{h_jh_k}\left[\frac{\partial(h_kF_k)}{\partial q_j}-\frac{\partial(h_jF_j)}{\partial q_k}\right]',
            rows(*turns),
            'Los índices (i, j, k) van en orden cíclico: (1, 2, 3), (2, 3, 1) y (3, 1, 2).',
            f'({CURL})_i',
        ),
        'vectorLaplacian': _operator(
            asked,
            r'\nabla^2\mathbf F',
            laplacian,
            ' - '.join(sides),
            rows(*(f'{side} = {vector_latex(system, value)}' for side, value in zip(sides, (outward, around)))),
            'Solo en cartesianas es el laplaciano de cada componente: en las demás la base gira.',
        ),
    }
    if is_plane:
        results['curl']['note'] = 'En el plano el rotacional es un escalar: su componente según z.'
    _note_special_values(asked, {'irrotacional': curl, 'solenoidal': [divergence], 'armónico': laplacian})
    classify = {
        'irrotational': not any(curl) and not _has_impulse(*turning),
        'conservative': False,
        'solenoidal': divergence == 0 and not _has_impulse(spread),
        'harmonic': not any(laplacian) and not _has_impulse(spread, *turning, *seconds[0], *seconds[1]),
    }
    if classify['irrotational']:
        potential = scalar_potential(system, F)
        if potential is not None and has_value(potential.xreplace(_constants(asked))):
            classify['potential'] = {'latex': L(potential)}
        classify['conservative'] = is_conservative(system, F, potential, asked.valued)
    A = classify['solenoidal'] and vector_potential(system, F)
    if A and has_value(sp.Tuple(*A).xreplace(_constants(asked))):
        classify['vectorPotential'] = {'latex': vector_latex(system, A)}
        if added := [place for place in singular_places(A, q) if place not in singular_places(F, q)]:
            asked.warnings.append(f'El potencial vector no vale donde {places_text(added)}.')
        if not is_single_valued(A, system.angles()):
            asked.warnings.append('El potencial vector cambia al dar una vuelta: solo vale en regiones que no la den.')
    if classify['irrotational'] or classify['solenoidal']:
        _note_singular_places(asked, F)
    return {'results': results, 'classify': classify}


_VOLUME = 'H es el producto de los factores de escala: el volumen por unidad de las coordenadas.'


def _operator(asked, name, value, formula, substituted, why=None, general_name=None):
    system, is_vector = asked.system, isinstance(value, list)
    latex = vector_latex(system, value) if is_vector else L(value)
    steps = [
        scale_step(system),
        step('Fórmula', equal(general_name or name, formula), why),
        step('Sustituir', substituted),
        step('Derivar y simplificar', equal(name, latex)),
    ]
    record = {'type': 'vector' if is_vector else 'scalar', 'latex': latex, 'steps': steps}
    if there := asked.at and _values_at(asked, *(value if is_vector else [value])):
        record['atPoint'] = vector_latex(system, there[:3]) if is_vector else L(there[0])
    if is_vector:  # these come back to be plotted, and by then E may be a constant of the user's
        record['comps'] = [to_text(part.xreplace({sp.E: sp.exp(1, evaluate=False)})) for part in value]
    return record


def _spreading(system, F):
    """The divergence of F, with its derivatives still to be done."""
    fluxes = zip(system.fluxes(F), system.q[: system.dims])
    return equal('', ' + '.join(_times(1 / system.volume, _partial(flux, q)) for flux, q in fluxes))


def _note_singular_places(asked, parts):
    if places := singular_places(parts, asked.system.q):
        asked.warnings.append(f'El campo es singular donde {places_text(places)}: la clasificación vale fuera de ahí.')


def _note_special_values(asked, classes):
    """The classes are those of the field with its constants as letters; their values may be an exception."""
    for name, parts in classes.items():
        if any(parts) and asked.values and all(vanishes(part.xreplace(_constants(asked))) for part in parts):
            asked.warnings.append(f'No es {name} en general, pero sí con los valores dados en Constantes.')


def _constants(asked):
    return {name: value for name, value in asked.values.items() if name not in asked.coordinates}


def _partial(f, q):
    return rf'\frac{{\partial}}{{\partial {L(q)}}}\left({L(f)}\right)'


def _times(factor, latex):
    if factor in (1, -1):
        return latex if factor == 1 else f'-{latex}'
    return rf'\left({L(factor)}\right){latex}' if factor.is_Add else rf'{L(factor)}\,{latex}'


def _tidied(F):
    return [tidy(_smooth(part)) for part in F]


def _has_impulse(*derivatives):
    """Whether a corner or a jump keeps a derivative from being 0 there: |x| is not harmonic."""
    return any(part.has(sp.DiracDelta) for part in map(sp.sympify, derivatives))


def _smooth(expression):
    """Without the impulses that corners leave: there the derivative does not exist."""
    return expression.replace(sp.DiracDelta, lambda *_: sp.S.Zero)
