"""The operation `complex_an`: Cauchy–Riemann, singularities, Laurent series, residues and integrals around a circle."""

import cmath
from dataclasses import dataclass

import sympy as sp
from sympy import Add, I, S, exp, log, pi

from tv_board import equal, rows
from tv_complex_cr import op_cr, op_harmonic
from tv_core import UserError, parse, result, simplest, spoken, step, sym, to_latex as L, to_text, value_at, whole_number
from tv_equations import solve_equation
from tv_foreign_text import UNFIT
from tv_solutions import Unknown

HIGHEST_POLE = 12
MOST_TERMS = 12


def op_complex_an(request):
    sub = request.get('sub')
    if sub not in SUBS:
        raise UserError(f'Herramienta de análisis complejo desconocida: {sub}')
    return SUBS[sub](request)


@dataclass(frozen=True)
class Singularity:
    """A point where f is not defined. `order` of a pole; 0 removable, None essential."""

    point: sp.Expr
    order: int | None

    @property
    def kind(self):
        if self.order is None:
            return 'esencial'
        return 'evitable' if self.order == 0 else 'polo simple' if self.order == 1 else f'polo de orden {self.order}'


def _function(request):
    name = str(request.get('var') or '').strip() or 'z'
    z = sym(name, True)
    f = parse(str(request.get('expr') or ''), complex_names=(name,))
    if not isinstance(f, sp.Expr):
        raise UserError('Escribe una función, como 1/(z^2 + 1).')
    if f.free_symbols - {z}:
        raise UserError(f'La función solo puede llevar la variable {name}.')
    if f.has(sp.conjugate, sp.Abs, sp.re, sp.im, sp.arg):
        raise UserError('Con conjugados, módulos o partes la función no es holomorfa: usa Cauchy-Riemann.')
    return f, z


def _order_of_zero(g, z, point):
    """How often g vanishes at the point: the first derivative that does not."""
    for order in range(HIGHEST_POLE + 1):
        value = sp.simplify(g.subs(z, point))
        if value != 0:
            return order
        g = sp.diff(g, z)
    raise UserError('El punto es un cero de orden demasiado alto.')


def _quotient(f):
    """Numerator and denominator without negative powers, 1/sin z and tan z included."""
    f = f.replace(sp.tan, lambda a: sp.sin(a) / sp.cos(a)).replace(sp.cot, lambda a: sp.cos(a) / sp.sin(a))
    f = f.replace(sp.sec, lambda a: 1 / sp.cos(a)).replace(sp.csc, lambda a: 1 / sp.sin(a))
    return sp.fraction(sp.together(f))


def _is_essential(f, z, point):
    """Whether some function of 1/(z − a) is left: e^(1/z) at 0."""
    for part in f.atoms(sp.Function, exp):
        inside = part.args[0]
        below = sp.denom(sp.together(inside))
        if below.has(z) and sp.simplify(below.subs(z, point)) == 0:
            return True
    return False


def _at(f, z, point):
    if _is_essential(f, z, point):
        return Singularity(point, None)
    above, below = _quotient(f)
    return Singularity(point, max(0, _order_of_zero(below, z, point) - _order_of_zero(above, z, point)))


def singularities(f, z):
    """Every isolated singularity; one that holds n stands for one per integer."""
    if f.has(log) or any(
        part.exp.is_Rational and not part.exp.is_Integer for part in f.atoms(sp.Pow) if part.base.has(z)
    ):
        raise UserError(
            'Los logaritmos y las raíces tienen puntos de ramificación, que no son singularidades aisladas.'
        )
    unknown = Unknown(z, True)
    sources = [_quotient(f)[1]]
    sources += [sp.denom(sp.together(part.args[0])) for part in f.atoms(sp.Function, exp)]
    points = []
    for source in sources:
        if source.has(z):
            points += [root for root in solve_equation(source, S.Zero, unknown, depth=1).roots if root not in points]
    found = []
    for point in points:
        sample = point.subs(unknown.n, 3) if point.has(unknown.n) else point
        found.append(Singularity(point, _at(f, z, sample).order))
        if point.has(unknown.n):
            origin = _at(f, z, point.subs(unknown.n, 0)).order
            if origin != found[-1].order:
                found.append(Singularity(point.subs(unknown.n, 0), origin))
    return found


def _op_singularities(request):
    f, z = _function(request)
    found = singularities(f, z)
    typed = rf'\text{{Singularidades de }} {L(f)}'
    if not found:
        said = r'\text{Ninguna: es entera}'
        return result(
            sp.EmptySet,
            text='{}',
            latex=said,
            numeric=False,
            inputLatex=typed,
            steps=[step('Buscar divisiones entre 0', said, 'Ningún denominador se anula: f es derivable en todo ℂ.')],
        )
    above, below = _quotient(f)
    steps = []
    if below.has(z):
        steps.append(
            step(
                'Anular el denominador',
                rf'{L(sp.factor(below))} = 0 \;\Rightarrow\; '
                + r',\ '.join(
                    f'{L(z)} = {L(item.point)}' for item in found if item.order is not None or len(found) == 1
                ),
                'Solo puede haber singularidades donde se divide entre 0.',
            )
        )
    lines = [rf'{L(z)} = {L(item.point)}:\quad \text{{{item.kind}}}' for item in found]
    said = rows(*lines)
    why = 'El orden del polo es cuántas veces se anula el denominador, menos las que se anula el numerador.'
    if all(item.order is None for item in found):
        why = 'La serie de Laurent tiene infinitas potencias negativas.'
    steps.append(step('Clasificar', said, why))
    text = '{' + ', '.join(f'{to_text(item.point)}: {item.kind}' for item in found) + '}'
    return result(sp.Tuple(), text=text, latex=said, numeric=False, inputLatex=typed, steps=steps)


def residue_at(f, z, item):
    """The coefficient of 1/(z − a)."""
    a = item.point
    if item.order == 0:
        return S.Zero
    if item.order is None:
        return _laurent_terms(f, z, a, 0).get(-1, S.Zero)
    above, below = _quotient(f)
    if item.order == 1 and _order_of_zero(above, z, a) == 0:
        return sp.simplify((above / sp.diff(below, z)).subs(z, a))
    if f.is_rational_function(z):
        m = item.order
        inner = sp.cancel(f * (z - a) ** m)
        return sp.simplify(sp.diff(inner, z, m - 1).subs(z, a) / sp.factorial(m - 1))
    return sp.simplify(_laurent_terms(f, z, a, 0).get(-1, S.Zero))


def _op_residue(request):
    f, z = _function(request)
    a = parse(str(request.get('point') or '0'))
    item = _at(f, z, a)
    value = residue_at(f, z, item)
    name = rf'\operatorname{{Res}}(f, {L(a)})'
    steps = [
        step(
            'Tipo de singularidad',
            rf'{L(z)} = {L(a)}:\quad \text{{{item.kind}}}',
            'Para un polo, el orden es cuántas veces se anula el denominador.' if item.order else None,
        )
    ]
    above, below = _quotient(f)
    if item.order == 1 and _order_of_zero(above, z, a) == 0:
        steps.append(
            step(
                'Fórmula del polo simple',
                rf"{name} = \frac{{g({L(a)})}}{{h'({L(a)})}},\quad g = {L(above)},\ h' = {L(sp.diff(below, z))}",
                'Para f = g/h con un cero simple de h, el residuo es g/h′ en el punto.',
            )
        )
    elif item.order:
        m = item.order
        front = '' if m < 3 else rf'\frac{{1}}{{{sp.factorial(m - 1)}}}'
        derivative = (
            '' if m == 1 else rf'\frac{{d{"" if m == 2 else f"^{m - 1}"}}}{{d{L(z)}{"" if m == 2 else f"^{m - 1}"}}}'
        )
        power = '' if m == 1 else f'^{m}'
        steps.append(
            step(
                f'Fórmula del polo de orden {m}',
                rf'{name} = {front}\lim_{{{L(z)}\to {L(a)}}} {derivative}\left[\left({L(z - a)}\right){power} '
                rf'f({L(z)})\right]',
            )
        )
    elif item.order is None:
        steps.append(
            step(
                'Leer la serie de Laurent',
                rf'{name} = c_{{-1}}',
                f'El residuo es el coeficiente de 1/{spoken(z) if a == 0 else f"({spoken(z - a)})"}.',
            )
        )
    steps.append(
        step(
            'Residuo',
            f'{name} = {L(value)}',
            'En una singularidad evitable no hay potencias negativas.' if item.order == 0 else None,
        )
    )
    return result(value, inputLatex=rf'{name},\quad f = {L(f)}', steps=steps)


def _laurent_terms(f, z, a, highest):
    """{power: coefficient} of f around a, up to `highest`."""
    w = sp.Dummy('w')
    moved = f.subs(z, a + w)
    if _is_essential(f, z, a):
        u = sp.Dummy('u')
        turned = sp.simplify(moved.subs(w, 1 / u))
        if any(sp.denom(sp.together(part.args[0])).has(u) for part in turned.atoms(sp.Function, exp)):
            raise UserError('Esta singularidad esencial no tiene una serie sencilla.')
        series = sp.series(turned, u, 0, MOST_TERMS - 4).removeO()
        return {-power: coefficient for power, coefficient in _powers(series, u).items()}
    series = sp.series(moved, w, 0, highest + 1).removeO()
    return _powers(series, w)


def _powers(series, w):
    found = {}
    for term in Add.make_args(sp.expand(series)):
        factor, rest = term.as_independent(w, as_Add=False)
        power = rest.as_base_exp()[1] if rest != 1 else 0
        if rest != 1 and rest.as_base_exp()[0] != w:
            raise UserError('No encontré la serie de Laurent en ese punto.')
        found[int(power)] = sp.simplify(found.get(int(power), 0) + factor)
    return found


def _op_laurent(request):
    f, z = _function(request)
    a = parse(str(request.get('point') or '0'))
    highest = whole_number(request.get('order') or 3, 'El orden')
    if not 0 <= highest <= MOST_TERMS:
        raise UserError(f'El orden debe estar entre 0 y {MOST_TERMS}.')
    try:
        terms = {power: value for power, value in _laurent_terms(f, z, a, highest).items() if value != 0}
    except (NotImplementedError, ValueError, TypeError):
        raise UserError('No encontré la serie de Laurent en ese punto.') from None
    essential = _is_essential(f, z, a)
    base = z - a
    order = sorted(terms, reverse=essential)
    pieces = [terms[power] * base**power for power in order]
    dots = r' + \cdots'
    written = _sum([L(piece) for piece in pieces]) + dots
    negative = [piece for power, piece in zip(order, pieces) if power < 0]
    steps = []
    if a != 0:
        w = sym('w', True)
        steps.append(
            step(
                'Desplazar al centro',
                rf'w = {L(base)},\quad f = {L(simplest(f.subs(z, w + a)))}',
                f'La serie va en potencias de {spoken(base)}.',
            )
        )
    try:
        others = [
            item.point
            for item in singularities(f, z)
            if not item.point.free_symbols and sp.simplify(item.point - a) != 0
        ]
        radius = min((sp.Abs(point - a) for point in others), key=lambda size: float(size.evalf()), default=None)
        ring = rf'0 < \left|{L(base)}\right| < {L(sp.simplify(radius)) if radius is not None else chr(92) + "infty"}'
        steps.append(
            step(
                'Anillo de convergencia',
                ring,
                'Llega hasta la singularidad más cercana.' if radius is not None else 'No hay más singularidades.',
            )
        )
    except UserError:
        pass
    if negative:
        steps.append(
            step(
                'Parte principal',
                _sum([L(piece) for piece in negative]) + (dots if essential else ''),
                f'Son las potencias negativas. El residuo es {spoken(terms.get(-1, S.Zero))}.',
            )
        )
    steps.append(step('Serie de Laurent', f'f({L(z)}) = {written}'))
    return result(
        Add(*pieces),
        latex=written,
        numeric=False,
        inputLatex=rf'\text{{Laurent en }} {L(z)} = {L(a)}:\ {L(f)}',
        steps=steps,
    )


def _sum(parts):
    text = parts[0] if parts else '0'
    for part in parts[1:]:
        text += f' {part}' if part.startswith('-') else f' + {part}'
    return text


def _op_contour(request):
    """The integral of f around the circle |z − `point`| = `r`, once against the clock."""
    f, z = _function(request)
    centre, radius = parse(str(request.get('point') or '0')), parse(str(request.get('r') or '1'))
    if not radius.is_positive or not centre.is_number:
        raise UserError('El contorno es un círculo: escribe su centro y un radio positivo.')
    unknown, inside = Unknown(z, True), []
    for item in singularities(f, z):
        points = (
            [item.point.subs(unknown.n, count) for count in range(-60, 61)]
            if item.point.has(unknown.n)
            else [item.point]
        )
        for point in points:
            distance = sp.Abs(point - centre) - radius
            size = float(distance.evalf(20))
            if abs(size) < 1e-12:
                raise UserError(
                    f'La singularidad {spoken(point)} está sobre el contorno: la integral no está definida.'
                )
            if size < 0 and point not in [other.point for other in inside]:
                inside.append(_at(f, z, point) if item.point.has(unknown.n) else item)
    circle = rf'\left|{L(z - centre)}\right| = {L(radius)}'
    typed = rf'\oint_{{{circle}}} {L(f)}\,d{L(z)}'
    if not inside:
        return result(
            S.Zero,
            inputLatex=typed,
            steps=[
                step(
                    'Teorema de Cauchy',
                    equal(r'\oint f\,d' + L(z), '0'),
                    'No hay ninguna singularidad dentro del contorno.',
                )
            ],
        )
    steps = [
        step(
            'Singularidades interiores',
            r',\quad '.join(f'{L(z)} = {L(item.point)}' for item in inside),
            'Solo cuentan las que quedan dentro del círculo.',
        )
    ]
    residues = [sp.simplify(residue_at(f, z, item)) for item in inside]
    lines = [rf'\operatorname{{Res}}(f, {L(item.point)}) = {L(value)}' for item, value in zip(inside, residues)]
    steps.append(
        step(
            'Residuos',
            rows(*lines),
            (
                ('Es un polo simple.' if len(inside) == 1 else 'Son polos simples.')
                if all(item.order == 1 for item in inside)
                else None
            ),
        )
    )
    total = sp.simplify(2 * pi * I * Add(*residues))
    steps.append(
        step(
            'Teorema de los residuos',
            equal(rf'\oint f\,d{L(z)}', rf'2\pi i \left({_sum([L(value) for value in residues])}\right)', L(total)),
            'La integral es 2πi por la suma de los residuos interiores.',
        )
    )
    coarse, fine, wanted = _around(f, z, centre, radius, 256), _around(f, z, centre, radius, 383), value_at(total, {})
    # A pole close to the circle spoils the sums: they speak against the residues only when they agree with each other.
    if None not in (coarse, fine, wanted) and abs(fine - wanted) > 1e-4 * max(1, abs(fine)) > 100 * abs(fine - coarse):
        raise UserError(UNFIT)
    return result(total, inputLatex=typed, steps=steps)


def _around(f, z, centre, radius, count):
    """The integral as a sum over so many points of the circle; None where f has no value at one."""
    middle, size = complex(centre.evalf()), float(radius.evalf())
    turns = [cmath.exp(2j * cmath.pi * (k + 0.5) / count) for k in range(count)]
    values = [value_at(f, {z: middle + size * turn}) for turn in turns]
    if None in values:
        return None
    return sum(value * turn for value, turn in zip(values, turns)) * 2j * cmath.pi * size / count


SUBS = {
    'cr': op_cr,
    'harmonic': op_harmonic,
    'singularities': _op_singularities,
    'residue': _op_residue,
    'laurent': _op_laurent,
    'contour': _op_contour,
}
