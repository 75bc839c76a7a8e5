"""Line and surface integrals of a field, and both sides of the theorems of Green, Stokes and Gauss."""

from dataclasses import dataclass

import sympy as sp

from tv_board import equal, rows
from tv_coordinates import CARTESIAN, CYCLES, XYZ, cross, dot
from tv_core import UserError, step, sym, to_latex as L, value_at
from tv_field_forms import places_text, singular_places, tidy, vanishes
from tv_field_operators import CURL, DIV, scale_step, vector_latex
from tv_forms import root_of, shortest_number
from tv_integral_moves import bracketed
from tv_iterated import (
    Estimate,
    Unsettled,
    exact_iterated,
    iterated_latex,
    numeric_iterated,
    sample_points,
    sign_on,
    without_bars,
)
from tv_patience import within

# Seconds for the closed forms of one integral, or of one side of a theorem.
PATIENCE = 1
WORK, FLUX = r'\mathbf F\cdot d\mathbf r', r'\mathbf F\cdot d\mathbf S'


@dataclass
class Patch:
    """A curve, a surface or a solid: the coordinates of its points, as functions of the parameters in `limits`."""

    system: object
    point: list
    limits: list
    sign: int = 1

    def element(self):
        """dr or dS in the local basis, or [dV] with its sign, for each unit of the parameters."""
        first, *others = [self.system.tangent(self.point, parameter) for parameter, _, _ in self.limits]
        if len(others) == 2:
            return [self.sign * dot(first, cross(*others))]
        return [self.sign * part for part in (cross(first, *others) if others else first)]

    def on(self, expression):
        return self.system.at(expression, self.point)

    def through(self, F):
        """The integrand of the work or the flux. What the element leaves out need have no value."""
        return tidy(sp.Add(*(self.on(part) * d for part, d in zip(F, self.element()) if d != 0)))

    def side(self, parameter, end, rest, sign):
        return Patch(self.system, [q.subs(parameter, end) for q in self.point], rest, sign)

    def opposite_sides(self):
        """The edges of a surface, anticlockwise, or the faces of a solid, outwards; in pairs."""
        count = len(self.limits)
        for first, *others in CYCLES if count == 3 else ((1, 0), (0, 1)):
            parameter, lo, hi = self.limits[first]
            rest, sign = [self.limits[k] for k in others], -1 if count == 2 and first else self.sign
            yield self.side(parameter, lo, rest, -sign), self.side(parameter, hi, rest, sign)

    def is_collapsed(self):
        return all(sign_on(part, self.limits) == 0 for part in self.element())

    def coincides_with(self, other):
        return self.system.position and all(vanishes(self.on(x) - other.on(x)) for x in self.system.position)


def line(asked):
    patch = _patch(asked, 'curve', 't')
    return _integral(asked, patch, 'line', r'\int_C f\,ds' if asked.is_scalar else rf'\int_C {WORK}')


def flux(asked):
    patch = _patch(asked, 'surface', 'uv')
    return _integral(asked, patch, 'flux', r'\iint_S f\,dS' if asked.is_scalar else rf'\iint_S {FLUX}')


def green(asked):
    request, (x, y, _), zero = asked.request, XYZ, sp.S.Zero
    P, Q = (asked.function(request.get(name), [x, y]) for name in 'PQ')
    is_flux, region = request.get('form') == 'flux', request['region']
    F = [-Q, P, zero] if is_flux else [P, Q, zero]
    density = tidy(CARTESIAN.curl(F)[2])
    if region['type'] == 'polar':
        r, t = sym('r'), sym('theta')
        r0, r1, t0, t1 = (asked.number(region[name]) for name in ('r0', 'r1', 't0', 't1'))
        if not (0 <= r0 < r1 and t0 < t1 <= t0 + 2 * sp.pi):
            raise UserError('La región necesita 0 ≤ r₀ < r₁ y θ₀ < θ₁ ≤ θ₀ + 2π.')
        patch = Patch(CARTESIAN, [r * sp.cos(t), r * sp.sin(t), zero], [(r, r0, r1), (t, t0, t1)])
        inside = tidy(patch.on(density) * r), patch.limits
    else:
        a, b, s = asked.number(region['a']), asked.number(region['b']), sym('s')
        low, high = (asked.function(region[name], [x]) for name in ('g1', 'g2'))
        if not (a < b and sign_on(high - low, [(x, a, b)]) == 1):
            raise UserError('La región necesita a < b, y g₁(x) ≤ g₂(x) en todo el intervalo.')
        patch = Patch(CARTESIAN, [x, low + s * (high - low), zero], [(x, a, b), (s, zero, sp.S.One)])
        inside = density, [(y, low, high), (x, a, b)]
    form, name = (r'P\,dy - Q\,dx', 'P_x + Q_y') if is_flux else (r'P\,dx + Q\,dy', 'Q_x - P_y')
    derived = step('Derivadas parciales', equal(name, L(density)))
    return _theorem(asked, patch, F, inside, derived, rf'\oint_C {form}', rf'\iint_D ({name})\,dA')


def stokes(asked):
    patch, F = _patch(asked, 'surface', 'uv'), _vector_field(asked)
    curl = [tidy(part) for part in patch.system.curl(F)]
    derived = step('Rotacional', equal(CURL, vector_latex(patch.system, curl)))
    labels = rf'\oint_{{\partial S}} {WORK}', rf'\iint_S ({CURL})\cdot d\mathbf S'
    return _theorem(asked, patch, F, (patch.through(curl), patch.limits), derived, *labels)


def gauss(asked):
    patch, F = _patch(asked, 'volume', 'uvw'), _vector_field(asked)
    patch.limits = _ascending(patch.limits)
    patch.sign = sign_on(*patch.element(), patch.limits)
    if not patch.sign:
        raise UserError('La parametrización no encierra un volumen, o se pliega sobre sí misma: revisa sus límites.')
    divergence = tidy(patch.system.div(F))
    derived = step('Divergencia', equal(DIV, L(divergence)))
    labels = rf'\iint_{{\partial V}} {FLUX}', rf'\iiint_V {DIV}\,dV'
    return _theorem(asked, patch, F, (patch.through([divergence]), patch.limits), derived, *labels)


def _vector_field(asked):
    if asked.is_scalar:
        raise UserError('Stokes y la divergencia necesitan un campo vectorial.')
    return asked.valued_field()


def _patch(asked, key, letters):
    system, parameters = asked.valued_system(), [sym(letter) for letter in letters]
    if len(letters) >= system.dims == 2:
        raise UserError('En el plano usa la integral de línea o el teorema de Green.')
    point = [asked.function(text, parameters) for text in (*asked.request[key][: system.dims], '0')[:3]]
    limits = [(p, *map(asked.number, asked.request[f'range_{p.name}'])) for p in parameters]
    return Patch(system, point, limits)


def _ascending(limits):
    return [(parameter, *sorted(ends)) for parameter, *ends in limits]


def _integral(asked, patch, key, label):
    field, element = asked.valued_field(), [tidy(part) for part in patch.element()]
    is_curve = len(patch.limits) == 1
    if asked.is_scalar:  # a length or an area, whichever way it is run through
        limits = _ascending(patch.limits)
        measure = root_of(tidy(dot(element, element)))
        integrand = patch.on(field[0]).replace(lambda part: part.is_Add, tidy) * measure
        name, shown = 'ds' if is_curve else 'dS', bracketed(without_bars(measure, limits))
    else:
        limits, integrand = patch.limits, patch.through(field)
        name, shown = r'd\mathbf r' if is_curve else r'd\mathbf S', rf'\left({vector_latex(patch.system, element)}\right)'
    value = _sum(asked, [(integrand, limits)])
    differentials = ''.join(rf'\,d{L(parameter)}' for parameter, _, _ in limits)
    why = 'Cada coordenada avanza su derivada por su factor de escala.' if is_curve else 'La normal es r_u × r_v.'
    steps = [
        scale_step(patch.system),
        step(
            'Elemento de línea' if is_curve else 'Elemento de superficie',
            equal(name, f'{shown}{differentials}'),
            why,
        ),
        step('Sustituir', equal(label, iterated_latex(without_bars(integrand, limits), limits))),
        step('Integrar', value.ending),
    ]
    return {'data': {key: value.record}, 'steps': steps, 'retried': value.gave_up}


def _theorem(asked, patch, F, inside, derived, left, right):
    places = singular_places(F, patch.system.q)
    met = [place for place in places if _reaches_zero(patch.on(place), patch.limits)]
    try:
        pieces = _boundary(patch, F)
        lhs, rhs = _sum(asked, pieces), _sum(asked, [inside])
    except Unsettled as problem:
        raise UserError(f'{problem} El campo es singular donde {places_text(met)}.' if met else str(problem)) from None
    agree = Estimate(lhs.number.value, lhs.number.size + rhs.number.size).agrees(rhs.number.value)
    if met or places and not agree:
        where = places_text(met or places)
        asked.warnings.append(f'El campo es singular donde {where}: el teorema no se aplica a una región que llegue ahí.')
    elif not agree:
        asked.warnings.append('El teorema pide un campo con derivadas continuas en toda la región y en su frontera.')
    why = 'No cuenta lo que se reduce a un punto o a una línea, ni una costura que se recorre en los dos sentidos.'
    listed = rows(*(iterated_latex(*piece) for piece in pieces)) if pieces else r'\varnothing'
    steps = [
        step('Tramos de la frontera', listed, why),
        step('Sumar los tramos', f'{left} {lhs.ending}'),
        derived,
        step('Integrar en la región', equal(right, iterated_latex(*inside))),
        step('Resultado', rhs.ending),
    ]
    data = {'lhs': lhs.record, 'rhs': rhs.record, 'agree': agree}
    return {'latex': equal(left, right), 'data': data, 'steps': steps, 'retried': lhs.gave_up or rhs.gave_up}


def _boundary(patch, F):
    """(integrand, limits) of each piece of the true boundary."""
    pieces = []
    for pair in patch.opposite_sides():
        sides = [side for side in pair if not side.is_collapsed()]
        found = [(side.through(F), side.limits) for side in sides]
        is_seam = len(sides) == 2 and sides[0].coincides_with(sides[1]) and vanishes(found[0][0] + found[1][0])
        pieces += [] if is_seam else found
    return pieces


def _reaches_zero(expression, limits):
    values = [value_at(expression, at) for at in sample_points(limits, shares=(0, 0.25, 0.5, 0.75, 1))]
    real = [value for value in values if isinstance(value, (int, float))]
    return bool(real) and (min(real) < 0 < max(real) or min(map(abs, real)) <= 1e-14 * max(map(abs, real)))


@dataclass
class _Value:
    number: Estimate
    record: dict
    ending: str  # "= 4π" or "≈ 12.57"
    gave_up: bool


def _sum(asked, integrals):
    """By quadrature, and in closed form when that is asked for and comes in time."""
    parts = [numeric_iterated(*integral) for integral in integrals]
    number = sum(parts, Estimate(0.0, 0.0))
    record = {'numeric': number.value, 'parts': [{'numeric': part.value} for part in parts if len(parts) > 1]}
    forms = [None]
    if asked.request.get('exact'):
        forms = within(PATIENCE, lambda: [exact_iterated(*integral) for integral in integrals])
    if forms is not None and None not in forms:
        exact = shortest_number(sp.Add(*forms))
        record.update(exact=L(exact), agree=number.agrees(value_at(exact, {})))
        if not record['agree']:
            asked.warnings.append('La forma exacta y la cuadratura no coinciden: no te fíes de este resultado.')
    ending = f'= {record["exact"]}' if record.get('agree') else rf'\approx {L(sp.Float(number.value, 8))}'
    return _Value(number, record, ending, forms is None)
