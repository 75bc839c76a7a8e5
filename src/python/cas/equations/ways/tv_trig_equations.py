"""Trigonometric equations: one function isolated, its principal value, and then all the angles that share it."""

import sympy as sp
from sympy import Add, Mul, S, cos, cot, csc, expand, pi, sec, sin, sqrt, tan

from tv_board import rows
from tv_core import fresh_letter, parse, simplest, spoken, to_latex as L
from tv_periods import TRIGONOMETRIC
from tv_solutions import Way, equation, statement, united
from tv_substitution import each_factor, letter_for, through

_RECIPROCAL = {sec: cos, csc: sin, cot: tan}
_NAMES = {sin: 'El seno', cos: 'El coseno', tan: 'La tangente'}


def trigonometric_way(left, right, unknown, solve, depth):
    x = unknown.symbol
    whole = expand(left - right)
    found = sorted({part for part in whole.atoms(*TRIGONOMETRIC) if part.has(x)}, key=lambda part: part.sort_key())
    if not all(part.args[0].is_polynomial(x) and sp.degree(part.args[0], x) == 1 for part in found):
        return None
    if len(found) == 1:
        return _one_function(left, right, whole, found[0], unknown, solve, depth)
    if depth > 5:
        return None
    for method in (_equal_functions, _one_angle, _same_angle):
        way = method(whole, found, unknown, solve, depth)
        if way is not None:
            return way
    return None


def _turn():
    """A whole turn in the request's unit of angle."""
    return 4 * parse('asin(1)')


def _shown(angle):
    """An angle in radians as a number of the request's unit."""
    return sp.expand(angle * _turn() / (2 * pi))


def _one_function(left, right, whole, part, unknown, solve, depth):
    x, t = unknown.symbol, letter_for(unknown)
    inner = whole.subs(part, t)
    factor, rest = inner.coeff(t, 1), inner.coeff(t, 0)
    if factor.has(t) or expand(factor * t + rest - inner) != 0:
        return through(Way(), part, t, inner, unknown, solve, depth, _range_note(part.func))
    value = simplest(-rest / factor)
    way = Way()
    function, argument = part.func, part.args[0]
    angle = _shown(argument)
    u = x if angle == x else fresh_letter('uvws', x)
    if function in _RECIPROCAL:
        if value == 0 and function is not cot:
            return way.add('Conclusión', statement(way, unknown), 'Un cociente con numerador 1 nunca es 0.')
        function, value = (cos, S.Zero) if value == 0 else (_RECIPROCAL[function], simplest(1 / value))
    if ((left, right) != (part, value) or u != x) and not (depth and u == x):
        name = L(function(u * 2 * pi / _turn()))
        way.add('Despejar la función', f'{name} = {L(value)}' + (rf',\quad {equation(u, angle)}' if u != x else ''))
    if function is not tan and value.is_number and not unknown.complex and abs(value) > 1:
        return way.add('Conclusión', statement(way, unknown), _range_note(function))
    told = len(way.steps)
    angles = _general(function, value, unknown.n, way, u)
    if depth:  # inside a longer derivation the principal value goes along with the general solution
        way.steps = way.steps[:told]
    if u == x:
        way.roots = angles
        return way.add('Solución general', statement(way, unknown), _repeats(function, value))
    inside = Way(roots=angles)
    way.add(
        f'Solución general en {u}',
        statement(inside, type(unknown)(u, unknown.complex, unknown.n)),
        _repeats(function, value),
    )
    slope, start = angle.coeff(x, 1), angle.coeff(x, 0)
    way.roots = [_known_angle(expand((root - start) / slope), unknown.n) for root in angles]
    return way.add(
        f'Despejar {x}',
        statement(way, unknown),
        f'Se divide entre {spoken(slope)}, también el periodo.' if slope != 1 else None,
    )


def _known_angle(root, n):
    """arcsin(3/√10) − arctan 3 is 0: differences of arcs that fall on a twelfth or a fifth of π are written so."""
    start = root.subs(n, 0)
    if not start.has(sp.asin, sp.acos, sp.atan) or start.free_symbols:
        return root
    share = (start * 120 / _turn()).evalf(17)
    if not share.is_real or abs(share - round(share)) > 1e-12:
        return root
    return sp.Rational(round(share), 60) * _turn() / 2 + root - start


def _general(function, value, n, way, u):
    """Every angle with that value, with the step that finds the first one."""
    turn = _turn()
    inverse = {sin: sp.asin, cos: sp.acos, tan: sp.atan}[function]
    first = sp.expand(inverse(value) * turn / (2 * pi))
    u0 = rf'{L(u)}_0'
    written = L(turn / (2 * pi) * inverse(value, evaluate=False)) if value.is_number else L(first)
    principal = f'{u0} = {written}' + (f' = {L(first)}' if not first.has(inverse) else '')
    if function is tan:
        way.add('Valor principal', principal)
        return [first + turn / 2 * n]
    degrees = {360: '°', 400: ' gon'}.get(turn, '')
    half = spoken(turn / 2) + degrees
    if function is sin:
        other = turn / 2 - first
        if value == 0:
            way.add('Valor principal', principal, f'El seno se anula en 0 y en {half}.')
            return [turn / 2 * n]
        if value in (1, -1):
            way.add('Valor principal', principal, 'Es el único ángulo de una vuelta con ese seno.')
            return [first + turn * n]
        way.add(
            'Valor principal',
            principal,
            f'El seno es igual en α y en {half} − α'
            + (
                f': el otro ángulo es {spoken(other)}{degrees}.'
                if not first.free_symbols and not first.has(inverse)
                else '.'
            ),
        )
        return [first + turn * n, expand(other) + turn * n]
    if value == 0:
        way.add('Valor principal', principal, f'El coseno se anula cada {half}.')
        return [first + turn / 2 * n]
    if value in (1, -1):
        way.add('Valor principal', principal, 'Es el único ángulo de una vuelta con ese coseno.')
        return [first + turn * n]
    way.add('Valor principal', principal, 'El coseno es igual en α y en −α.')
    return [first + turn * n, -first + turn * n]


def _repeats(function, value):
    half = function is tan or value == 0
    verb = 'se anula' if value == 0 and function is not tan else 'se repite'
    period = _turn() / 2 if half else _turn()
    return f'{_NAMES[function]} {verb} cada {spoken(period)}{ {360: "°", 400: " gon"}.get(_turn(), "") }.'


def _range_note(function):
    function = _RECIPROCAL.get(function, function)
    return f'{_NAMES[function]} está entre −1 y 1.' if function is not tan else 'La tangente no toma ese valor.'


def _equal_functions(whole, found, unknown, solve, depth):
    """sin A = sin B, cos A = cos B, sin A = cos B, with different angles."""
    terms = Add.make_args(whole)
    if len(terms) != 2 or len(found) != 2 or found[0].args[0] == found[1].args[0]:
        return None
    (a, first), (b, second) = (term.as_independent(unknown.symbol) for term in terms)
    if abs(a) != abs(b) or not all(isinstance(part, (sin, cos, tan)) for part in (first, second)):
        return None
    sign = -b / a
    angle, other = first.args[0], second.args[0]
    x, turn = unknown.symbol, 2 * pi * unknown.n
    way = Way()
    if first.func is not second.func:
        if tan in (first.func, second.func):
            return None
        if first.func is cos:
            first, second, angle, other = second, first, other, angle
        way.add(
            'Pasar a senos',
            equation(sin(angle, evaluate=False), sign * sin(pi / 2 - other, evaluate=False)),
            'cos α = sen(90° − α).',
        )
        other, function = pi / 2 - other, sin
    else:
        function = first.func
    if function is sin:
        other = other if sign == 1 else -other
        cases = [other + turn, pi - other + turn]
        why = 'Dos ángulos con el mismo seno son iguales o suplementarios, salvo vueltas enteras.'
    elif function is cos:
        other = other if sign == 1 else pi - other
        cases = [other + turn, -other + turn]
        why = 'Dos ángulos con el mismo coseno son iguales u opuestos, salvo vueltas enteras.'
    else:
        other = other if sign == 1 else -other
        cases = [other + turn / 2]
        why = 'Dos ángulos con la misma tangente se distinguen en medias vueltas.'
    lines = [equation(_shown(angle), _shown(case)) for case in cases]
    way.add(
        'Comparar los ángulos', rows(*(line + (r'\quad\text{o}' if line != lines[-1] else '') for line in lines)), why
    )
    for case in cases:
        difference = expand(angle - case)
        if difference.coeff(x, 1) == 0:
            return None
        root = expand(-difference.subs(x, 0) / difference.coeff(x, 1))
        way.roots.append(root if root.coeff(unknown.n, 1).is_positive else root.subs(unknown.n, -unknown.n))
    way.roots = united(way.roots)
    return way.add(f'Despejar {x}', statement(way, unknown))


def _one_angle(whole, found, unknown, solve, depth):
    """Writes sines and cosines of 2x, 3x… with those of the smallest angle."""
    x = unknown.symbol
    angles = sorted({part.args[0] for part in found}, key=lambda angle: abs(angle.coeff(x, 1)))
    if len(angles) == 1:
        return None
    ratios = [angle / angles[0] for angle in angles]
    if not all(ratio.is_Integer and abs(ratio) <= 4 for ratio in ratios):
        return None
    base = angles[0]
    kinds = {part.func for part in found if part.args[0] == base}

    def expanded(part):
        times = part.args[0] / base
        if times == 1:
            return part
        v = sp.Dummy('v', real=True)
        written = sp.expand_trig(part.func(times * v)).subs(v, base)
        if part.func is cos and times == 2:
            written = 1 - 2 * sin(base) ** 2 if kinds == {sin} else 2 * cos(base) ** 2 - 1
        return written

    fresh = whole.subs({part: expanded(part) for part in found}, simultaneous=True)
    way = Way().add('Ángulo múltiple', equation(fresh), f'Se escribe todo con el ángulo {spoken(_shown(base))}.')
    inner = solve(fresh, S.Zero, unknown, brief=True, depth=depth + 1)
    return None if any(root.has(sp.Float) for root in inner.roots) else way.follow(inner)


def _same_angle(whole, found, unknown, solve, depth):
    """Several functions of one angle."""
    angle = found[0].args[0]
    if any(part.args[0] != angle for part in found):
        return None
    s, c = sp.Dummy('s', real=True), sp.Dummy('c', real=True)
    sine, cosine = sin(angle), cos(angle)
    in_two = whole.subs({tan(angle): s / c, cot(angle): c / s, sec(angle): 1 / c, csc(angle): 1 / s}).subs(
        {sine: s, cosine: c}
    )
    above, below = sp.fraction(sp.together(in_two))
    above = expand(above)
    way = Way()
    back = {s: sine, c: cosine}
    if any(not isinstance(part, (sin, cos)) for part in found):
        way.add(
            'Pasar a senos y cosenos',
            equation(above.subs(back)),
            'Se multiplica por lo que había en los denominadores, que no puede ser 0.' if below.has(s, c) else None,
        )
        return _onward(way, above.subs(back), S.Zero, unknown, solve, depth)
    poly = sp.Poly(above, s, c)
    degrees = {sum(monomial) for monomial in poly.monoms()}

    factors = [factor for factor, _ in sp.factor_list(poly)[1]]
    if len(factors) > 1:
        product = Mul(*(factor.as_expr().subs(back) for factor in factors), evaluate=False)
        way.add('Factorizar', equation(product), 'No se divide entre un factor: se perderían sus soluciones.')
        return each_factor(way, [factor.as_expr().subs(back) for factor in factors], unknown, solve, depth)
    if degrees == {1}:
        ratio = -poly.coeff_monomial(c) / poly.coeff_monomial(s)
        way.add(
            f'Dividir entre {spoken(cosine)}',
            equation(tan(angle), ratio),
            'Donde el coseno es 0 el seno no lo es: no se pierde ninguna solución.',
        )
        return _onward(way, tan(angle), ratio, unknown, solve, depth)
    if degrees == {0, 1}:
        return _one_wave(way, poly, s, c, angle, unknown, solve, depth)
    if (
        degrees <= {0, 2}
        and poly.coeff_monomial(s**2) == poly.coeff_monomial(c**2) == 0
        and poly.coeff_monomial(s * c) != 0
    ):
        value = simplest(-2 * poly.coeff_monomial(1) / poly.coeff_monomial(s * c))
        way.add('Ángulo doble', equation(sin(2 * angle), value), '2·sen α·cos α = sen 2α.')
        return _onward(way, sin(2 * angle), value, unknown, solve, depth)
    for even, other, kept, gone in ((s, c, cosine, sine), (c, s, sine, cosine)):
        if all(monomial[0 if even is s else 1] % 2 == 0 for monomial in poly.monoms()):
            single = expand(above.subs(even, sqrt(1 - other**2)))
            if single.has(other):
                way.add(
                    f'Pasar todo a {"cosenos" if kept is cosine else "senos"}',
                    equation(single.subs(other, kept)),
                    f'{spoken(gone)}² = 1 − {spoken(kept)}².'.replace(
                        f'{spoken(gone)}²', 'sen²' if gone is sine else 'cos²'
                    ).replace(f'{spoken(kept)}²', 'cos²' if kept is cosine else 'sen²'),
                )
                return _onward(way, single.subs(other, kept), S.Zero, unknown, solve, depth)
            return None
    if degrees <= {0, 2}:
        even = expand(above - poly.coeff_monomial(1) + poly.coeff_monomial(1) * (s**2 + c**2))
        t = sp.Dummy('t', real=True)
        in_tangent = expand(expand(even / c**2).subs(s, t * c))
        way.add(
            f'Dividir entre {spoken(cosine**2)}',
            equation(in_tangent.subs(t, tan(angle))),
            'Todos los términos son de grado 2 en seno y coseno; los números se escriben con 1 = sen² + cos².',
        )
        return _onward(way, in_tangent.subs(t, tan(angle)), S.Zero, unknown, solve, depth)
    return None


def _onward(way, left, right, unknown, solve, depth):
    return way.follow(solve(left, right, unknown, brief=True, depth=depth + 1))


def _one_wave(way, poly, s, c, angle, unknown, solve, depth):
    """a·sin u + b·cos u = r: a single sine with a shifted angle."""
    a, b, r = poly.coeff_monomial(s), poly.coeff_monomial(c), -poly.coeff_monomial(1)
    if not (a.is_number and b.is_number):
        half = tan(angle / 2)
        left = (b + r) * half**2 - 2 * a * half + r - b
        way.add(
            'Pasar todo a la tangente del ángulo mitad',
            equation(left, S.Zero),
            'Con t = tan(α/2): sen α = 2t/(1 + t²) y cos α = (1 − t²)/(1 + t²).',
        )
        return _onward(way, left, S.Zero, unknown, solve, depth)
    size = sp.sqrtdenest(sqrt(expand(a**2 + b**2)))
    if a < 0:
        a, b, r = -a, -b, -r
    shift = sp.atan(sp.radsimp(b / a))
    wave = sin(angle + shift, evaluate=False)
    way.add(
        'Reunir en un solo seno',
        equation(size * wave, r),
        'a·sen α + b·cos α = √(a² + b²)·sen(α + φ), con tan φ = b/a.',
    )
    return _onward(way, wave, sp.radsimp(r / size), unknown, solve, depth)
