"""Areas between curves, and the solids that such a region makes: by washers, shells, sections, or about a slanted line."""

from dataclasses import dataclass

import sympy as sp
from sympy import S, pi

from tv_board import equal, rows
from tv_calc_lab_base import expr_of, ptext
from tv_core import UserError, factor_latex, spoken, step, sym, to_latex as L, to_text, value_at
from tv_measures import arc_element, function_of, interval_of, measured, sum_of_integrals, total_of
from tv_plane_regions import between, crossings, folded, mirrored, signed_stretches, turned

# shape → its area over the square of its base, and how that is said
_SECTIONS = {
    'square': (S.One, 'un cuadrado de lado ℓ'),
    'equilateral': (sp.sqrt(3) / 4, 'un triángulo equilátero de lado ℓ'),
    'right': (S.Half, 'un triángulo rectángulo isósceles de cateto ℓ'),
    'semicircle': (pi / 8, 'un semicírculo de diámetro ℓ'),
}


@dataclass
class Region:
    """What lies between f and g while `along` runs from a to b; `across` is the other coordinate."""

    f: sp.Expr
    g: sp.Expr
    along: sp.Symbol
    across: sp.Symbol
    a: sp.Expr
    b: sp.Expr
    steps: list

    def strips(self):
        found = between(self.f, self.g, self.along, self.a, self.b)
        if not found:
            raise UserError('Las dos curvas coinciden: no encierran ninguna región.')
        return found

    def described(self):
        """For the page, which draws it."""
        ends = {'a': float(self.a), 'b': float(self.b)}
        return {'top': ptext(self.f), 'bot': ptext(self.g), 'yv': self.along.name == 'y', **ends}


def op_area(request):
    """Between `expr` and `expr2` (else the axis), in `var`, from `lower` to `upper` or between their crossings."""
    region = _read_region(request)
    strips, x = region.strips(), region.along
    bodies = [(_height(strip, bracket=True), strip.start, strip.end) for strip in strips]
    why = 'La curva de la derecha menos la de la izquierda.' if x.name == 'y' else 'La curva de arriba menos la de abajo.'
    if len(strips) > 1:
        why += ' Donde se cruzan cambian los papeles.'
    value, steps = total_of('A', [(strip.high - strip.low, strip.start, strip.end) for strip in strips], x)
    told = [*region.steps, step('Plantear la integral', equal('A', sum_of_integrals(1, bodies, x)), why), *steps]
    found = {'crossings': _meeting_points(region, strips), 'ends': [to_text(region.a), to_text(region.b)]}
    return measured('A', value, told, region=region.described(), **found)


def op_volume(request):
    """The same region by `method`; `axis` is a line such as y = 0, x = 2 or y = x, and `shape` that of the sections."""
    method = request.get('method')
    if method not in _METHODS:
        raise UserError(f'Método desconocido: {method}')
    technique, work = _METHODS[method]
    region = _read_region({**request, 'expr2': None} if method == 'surface' else request)
    line, axis = (None, None) if method == 'sections' else _read_axis(request)
    x, factor, parts, told = work(region, request.get('shape') if line is None else line)
    name = 'S' if method == 'surface' else 'V'
    value, steps = total_of(name, [(f, a, b) for f, _, a, b in parts], x, factor)
    planted = step('Plantear la integral', equal(name, sum_of_integrals(factor, [part[1:] for part in parts], x)))
    steps = [*region.steps, *told, planted, *steps]
    return measured(name, value, steps, technique=[technique], region=region.described(), axis=axis)


def _read_region(request):
    along = sym(request.get('var') or 'x')
    across = sym('x' if along.name == 'y' else 'y')
    f = function_of(request, along)
    g = function_of(request, along, 'expr2', 'la segunda curva') if request.get('expr2') else S.Zero
    if request.get('lower') or request.get('upper'):
        return Region(f, g, along, across, *interval_of(_closed(request, f, g, along)), [])
    points = crossings(f, g, along)
    if len(points) < 2:
        raise UserError('No encontré dos puntos de corte entre las curvas: escribe los límites a y b.')
    found = r',\quad '.join(f'{along} {chr(92) + "approx" if at.has(sp.Float) else "="} {L(at)}' for at in points)
    told = step('Puntos de corte', rows(f'{L(f)} = {L(g)}', found), 'La región va del primer corte al último.')
    return Region(f, g, along, across, points[0], points[-1], [told])


def _closed(request, f, g, x):
    """An end that is left out lies where the curves meet, if that is one place only."""
    missing = [key for key in ('lower', 'upper') if not request.get(key)]
    points = crossings(f, g, x) if missing else []
    return {**request, missing[0]: to_text(points[0])} if len(points) == 1 else request


def _read_axis(request):
    """The line as an expression that is 0 on it and grows by 1 with the distance, and its record for the page."""
    x, y = sym('x'), sym('y')
    left, _, right = str(request.get('axis') or '').partition('=')
    side = expr_of({'axis': right}, 'axis', 'el eje') if right.strip() else None
    if side is not None and left.strip() == 'x' and side.is_number and side.is_real:
        return x - side, {'kind': 'v', 'k': float(side), 'm': 0}
    if side is not None and left.strip() == 'y':
        m, k = side.diff(x), side.subs(x, 0)
        if all(part.is_number and part.is_real for part in (m, k)):
            return (y - side) / sp.sqrt(1 + m**2), {'kind': 'o' if m else 'h', 'k': float(k), 'm': float(m)}
    raise UserError('Escribe el eje como una recta: y = 0, x = 2 o y = x + 1.')


def _meeting_points(region, strips):
    x, points = region.along, []
    for at in sorted({float(end) for strip in strips for end in (strip.start, strip.end)}):
        f, g = (value_at(curve, {x: at}) for curve in (region.f, region.g))
        if isinstance(f, (int, float)) and isinstance(g, (int, float)) and abs(f - g) <= 1e-9 * max(abs(f), abs(at)):
            points.append([at, f])
    return points


def _height(strip, bracket=False):
    if strip.low == 0:
        return factor_latex(strip.high) if bracket else L(strip.high)
    low = rf'\left({L(strip.low)}\right)' if strip.low.is_Add or L(strip.low).startswith('-') else L(strip.low)
    return rf'\left({L(strip.high)} - {low}\right)' if bracket else f'{L(strip.high)} - {low}'


def _squared(radius):
    return rf'{L(radius)}^2' if radius.is_Symbol or radius.is_Integer else rf'\left({L(radius)}\right)^2'


def _sliced(region, line, parallel):
    """(variable, strips, the axis's level, steps), with the variable running along the axis or away from it."""
    if len(line.free_symbols) > 1:
        raise UserError('Este método pide un eje horizontal o vertical: elige «Eje oblicuo».')
    (letter,) = line.free_symbols
    level = letter - line
    if (letter == region.across) == parallel:
        return region.along, region.strips(), level, []
    y, strips = region.across, turned(region.strips(), region.along, region.across)
    if not strips:
        other = 'capas' if parallel else 'discos y arandelas'
        raise UserError(f'No pude despejar {region.along} en las curvas: con este eje, usa {other}.')
    lines = [rf'{L(s.start)} \le {y} \le {L(s.end)}:\ {L(s.low)} \le {region.along} \le {L(s.high)}' for s in strips]
    why = f'Con este eje y este método se integra en {y}: hay que despejar {region.along}.'
    return y, strips, level, [step(f'Describir la región en {y}', rows(*lines), why)]


# A method gives: the variable, the factor in front, (integrand, its LaTeX, from, to) for each part, and its steps.


def _by_washers(region, line):
    x, strips, level, told = _sliced(region, line, parallel=True)
    rings = folded(strips, x, level)
    radii = [f'R = {L(ring.high)}' + (rf',\quad r = {L(ring.low)}' if ring.low != 0 else '') for ring in rings]
    is_hollow = any(ring.low != 0 for ring in rings)
    why = 'Cada corte perpendicular al eje es ' + (
        'una arandela, de área π(R² − r²).' if is_hollow else 'un disco, de área πR².'
    )
    parts = [
        (
            sp.expand(ring.high**2 - ring.low**2),
            _squared(ring.high) if ring.low == 0 else rf'\left[{_squared(ring.high)} - {_squared(ring.low)}\right]',
            ring.start,
            ring.end,
        )
        for ring in rings
    ]
    return x, pi, parts, [*told, step('Radios' if is_hollow else 'Radio', rows(*radii), why)]


def _by_shells(region, line):
    x, strips, level, told = _sliced(region, line, parallel=False)
    is_left = all(strip.end <= level for strip in strips)
    radius = level - x if is_left else x - level
    if not is_left and any(strip.start < level for strip in strips):
        strips = mirrored(strips, x, level)
        why = 'El eje atraviesa la región: al girar, los dos lados se solapan, y lo solapado cuenta una vez.'
        told.append(step('Reflejar sobre el eje', rf'{x} \ge {L(level)}', why))
    sizes = rows(f'r = {L(radius)}', *(f'h = {_height(strip)}' for strip in strips))
    why = 'Cada franja paralela al eje barre un cilindro de área 2π·r·h.'
    parts = [
        (
            sp.expand(radius * (strip.high - strip.low)),
            rf'{factor_latex(radius)}\left({_height(strip)}\right)',
            strip.start,
            strip.end,
        )
        for strip in strips
    ]
    return x, 2 * pi, parts, [*told, step('Radio y altura', sizes, why)]


def _by_sections(region, shape):
    if shape not in _SECTIONS:
        raise UserError(f'Sección desconocida: {shape}')
    (factor, said), side = _SECTIONS[shape], region.f - region.g
    sizes = rows(rf'\ell = \left|{L(side)}\right|', f'A = {L(factor * sp.Symbol("ell") ** 2)}')
    why = f'Cada corte perpendicular al eje {region.along} es {said}.'
    region.strips()  # refuses curves that enclose nothing
    parts = [(sp.expand(side**2), _squared(side), region.a, region.b)]
    return region.along, factor, parts, [step('Área de la sección', sizes, why)]


def _by_surface(region, line):
    x, f = region.along, region.f
    distance = line.subs(region.across, f)
    signed_stretches(f, x, region.a, region.b)  # refuses a curve that is not there
    stretches = signed_stretches(distance, x, region.a, region.b)
    if len(stretches) > 1 and not line.has(region.across):
        raise UserError('El eje corta la curva, y sus dos lados podrían barrer lo mismo: toma un solo lado.')
    element, found = arc_element(f, x)
    integrands = [(_under_one_root(sign * distance, element, x), a, b) for a, b, sign in stretches]
    why = 'Es la distancia de la curva al eje. Cada trozo de arco barre una cinta de área 2π·r·ds.'
    radius = step('Radio', rows(*dict.fromkeys(f'r = {L(sign * distance)}' for *_, sign in stretches)), why)
    return x, 2 * pi, [(g, factor_latex(g), a, b) for g, a, b in integrands], [radius, found]


def _under_one_root(radius, element, x):
    """√x·√(1 + 1/(4x)) is √(x + 1/4); both factors are positive."""
    square = sp.factor(radius**2 * element**2)
    has_root = any(part.exp.q == 2 for part in radius.atoms(sp.Pow) if part.exp.is_Rational and part.has(x))
    return sp.sqrt(square) if has_root and square.is_polynomial(x) else radius * element


def _about_any_line(region, line):
    x, strips = region.along, region.strips()
    sides = {
        sign
        for strip in strips
        for border in (strip.low, strip.high)
        for *_, sign in signed_stretches(sp.expand(line.subs(region.across, border)), x, strip.start, strip.end)
    } - {0}
    if len(sides) != 1:
        raise UserError('El eje atraviesa la región, y al girar se solaparía: toma la parte que queda a un lado.')
    distance = sp.factor(sides.pop() * line.subs(region.across, (region.f + region.g) / 2))
    scale, rest = distance.as_independent(x, as_Add=False)
    scale, rest = abs(scale), rest * sp.sign(scale)
    why = f'Del centro de cada franja al eje. Al girar, su área recorre 2π·d (Pappus), y se suma en {spoken(x)}.'
    parts = [
        (sp.expand(rest * (s.high - s.low)), rf'\left({L(rest)}\right)\left({_height(s)}\right)', s.start, s.end)
        for s in strips
    ]
    return x, 2 * pi * scale, parts, [step('Distancia al eje', equal('d', L(distance)), why)]


_METHODS = {
    'washers': ('Discos y arandelas', _by_washers),
    'shells': ('Capas cilíndricas', _by_shells),
    'sections': ('Secciones transversales', _by_sections),
    'surface': ('Superficie de revolución', _by_surface),
    'oblique': ('Eje oblicuo', _about_any_line),
}
