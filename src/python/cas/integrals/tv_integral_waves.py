"""Methods of integration for sines, cosines and tangents."""

import sympy as sp
from sympy import Add, Mul, Pow, S
from sympy.simplify.fu import TR8

from tv_board import equal, rows
from tv_core import fresh_letter, spoken, step, to_latex as L
from tv_integral_moves import (
    CHANGE_TO,
    DOUBLE_ANGLE,
    KEEP_ONE,
    NEW_VARIABLE,
    REDUCTION,
    Change,
    Move,
    bracketed,
    differential,
    equal_pair,
    fresh,
)
from tv_integral_table import immediate, slope_of


def by_odd_power(f, x, history):
    """sinᵐ u · cosⁿ u: an odd exponent gives one factor to du, even ones go to the double angle."""
    angle, m, n = _sines_and_cosines(f, with_roots=True)
    if angle is None or slope_of(angle, x) is None:
        return None
    slope = slope_of(angle, x)
    sine, cosine = sp.sin(angle), sp.cos(angle)
    if m % 2 == 0 and n % 2 == 0:
        if m < 0 or n < 0:
            return None
        return _by_double_angle(f, x, angle, m, n)
    odd_sine = m % 2 == 1 and m > 0 and (n % 2 != 1 or m <= n or n < 0)
    if not odd_sine and not (n % 2 == 1 and n > 0):
        return None
    u = fresh(x)
    kept, turned, power, other = (sine, cosine, m, n) if odd_sine else (cosine, sine, n, m)
    name, names = ('seno', 'cosenos') if odd_sine else ('coseno', 'senos')
    aside = []
    if power > 1:
        squares = Pow(1 - turned**2, (power - 1) // 2)
        aside.append(
            step(
                f'{KEEP_ONE} {name}',
                equal(L(kept**power), rf'{bracketed(squares)} {L(kept)}'),
                f'El exponente del {name} es impar: se guarda uno para du, y los demás se pasan a {names}.',
            )
        )
    sign = -1 if odd_sine else 1
    aside.append(
        step(
            NEW_VARIABLE,
            rf'{u} = {L(turned)},\quad d{u} = {L(turned.diff(x))}\, d{L(x)}',
            (
                None
                if power > 1
                else (
                    f'La derivada de {spoken(turned)} ya está en el integrando, salvo el signo.'
                    if odd_sine
                    else f'La derivada de {spoken(turned)} ya está en el integrando.'
                )
            ),
        )
    )
    inner = Pow(1 - u**2, (power - 1) // 2) * u**other
    return Change(
        u,
        sign / slope,
        inner,
        lambda F: F.subs(u, turned),
        tuple(aside),
        why=(
            'Se usa que sen x dx = −du.'
            if odd_sine and slope == 1 and x.name == 'x' and u.name == 'u'
            else ''
        ),
    )


def _by_double_angle(f, x, angle, m, n):
    sine, cosine, double = sp.sin(angle), sp.cos(angle), sp.cos(2 * angle)
    rewritten = sp.expand(((1 - double) / 2) ** (m // 2) * ((1 + double) / 2) ** (n // 2))
    lines = []
    if m:
        lines.append(equal(L(sine**2), rf'\frac{{1 - {L(double)}}}{{2}}'))
    if n:
        lines.append(equal(L(cosine**2), rf'\frac{{1 + {L(double)}}}{{2}}'))
    if m == n == 2:
        lines = [equal(L(sine * cosine), rf'\frac{{{L(sp.sin(2 * angle))}}}{{2}}')]
        rewritten = (1 - sp.cos(4 * angle)) / 8
    why = {
        (2, 0): 'El seno al cuadrado no es de la tabla; el coseno del ángulo doble, sí.',
        (0, 2): 'El coseno al cuadrado no es de la tabla; el coseno del ángulo doble, sí.',
    }.get((m, n), 'Con exponentes pares se baja el grado pasando al ángulo doble.')
    aside = (step(DOUBLE_ANGLE, rows(*lines), why),)
    parts = [immediate(term, x) for term in Add.make_args(rewritten)]
    if all(parts):
        return Move(
            'Integrales inmediatas', _INNER_ANGLE, Add(*(part.value for part in parts)), aside=aside, method='double'
        )
    return Move('Escribir sin potencias', rest=((S.One, rewritten),), aside=aside, method='double')


_INNER_ANGLE = 'Al integrar el coseno se divide entre el número que multiplica al ángulo.'


def by_products_of_angles(f, x, history):
    """sin ax · cos bx, sin² ax · cos bx and the like become sums."""
    factors = [factor.as_base_exp() for factor in Mul.make_args(f)]
    if not all(isinstance(wave, (sp.sin, sp.cos)) and power.is_Integer and power > 0 for wave, power in factors):
        return None
    angles = {wave.args[0] for wave, _ in factors}
    if len(angles) < 2 or sum(power for _, power in factors) > 6 or None in [slope_of(angle, x) for angle in angles]:
        return None
    rewritten = sp.expand(TR8(f))
    return Move(
        'Escribir como suma',
        rest=((S.One, rewritten),),
        method='product',
        aside=(
            step(
                'Producto a suma',
                equal(L(f), L(rewritten)),
                'Un producto de ángulos distintos no es de la tabla; una suma, sí.',
            ),
        ),
    )


def by_reduction(f, x, history):
    """secⁿ, cscⁿ and tanⁿ go down by two degrees."""
    base, n = f.as_base_exp()
    if isinstance(base, sp.cos) and n.is_Integer and n < 0:
        base, n = sp.sec(base.args[0]), -n
    if isinstance(base, sp.sin) and n.is_Integer and n < 0:
        base, n = sp.csc(base.args[0]), -n
    if not isinstance(base, (sp.sec, sp.csc, sp.tan)) or not n.is_Integer or n < 3:
        return None
    u = base.args[0]
    slope = slope_of(u, x)
    if slope is None:
        return None
    if isinstance(base, sp.tan):
        return Move(
            'Separar tan²',
            'tan² = sec² − 1, y sec² es la derivada de la tangente.',
            base ** (n - 1) / ((n - 1) * slope),
            ((S.NegativeOne, base ** (n - 2)),),
            method='reduction',
        )
    return Move(
        REDUCTION,
        f'Sale de integrar por partes con dv = {base.func.__name__}² x dx.',
        base ** (n - 2) * (sp.tan(u) if isinstance(base, sp.sec) else -sp.cot(u)) / ((n - 1) * slope),
        (((n - 2) / (n - 1), base ** (n - 2)),),
        method='reduction',
    )


def by_waves_beside_polynomial(f, x, history):
    """x·sin²x, x·sin x·cos x: the waves lose their powers first, so that parts can follow."""
    polynomial = Mul(*(part for part in Mul.make_args(f) if part.is_polynomial(x)))
    waves = f / polynomial
    angle, m, n = _sines_and_cosines(waves)
    if not polynomial.has(x) or angle is None or m < 0 or n < 0 or m + n != 2 or slope_of(angle, x) is None:
        return None
    double = 2 * angle
    rewritten = sp.sin(double) / 2 if m == n else (1 - sp.cos(double)) / 2 if m else (1 + sp.cos(double)) / 2
    return Move(
        'Escribir sin potencias',
        rest=((S.One, sp.expand(polynomial * rewritten)),),
        method='double',
        aside=(
            step(
                DOUBLE_ANGLE,
                equal(L(waves), L(rewritten)),
                'Así queda una sola función del ángulo, y se puede integrar por partes.',
            ),
        ),
    )


def by_tangents_and_secants(f, x, history):
    """tanᵐ·secⁿ, and every other quotient of powers of the sine and the cosine of one angle."""
    plain = sines_only(f)
    angle, m, n = _sines_and_cosines(plain)
    if angle is None or slope_of(angle, x) is None or m >= 0 and n >= 0 and plain == f:
        return None
    if plain != f and (m >= 0 and n >= 0 or any(power > 0 and power % 2 for power in (m, n))):
        return Move('Pasar a senos y cosenos', rest=((S.One, plain),), method='sines')
    if (m + n) % 2 == 0 and m + n < 0:
        u, tangent = fresh(x), sp.tan(angle)
        change = equal_pair(f'{u} = {L(tangent)}', f'd{u} = {differential(slope_of(angle, x) * sp.sec(angle) ** 2, x)}')
        aside = (step(NEW_VARIABLE, change, 'Se guarda un sec² para du, y los demás son 1 + tan².'),)
        inner = sp.expand(u**m * (1 + u**2) ** (-(m + n) // 2 - 1))
        return Change(
            u, 1 / slope_of(angle, x), inner, lambda F: F.subs(u, tangent), aside, told=f'{u} = {spoken(tangent)}'
        )
    sine, cosine = sp.sin(angle), sp.cos(angle)
    if m < 0 and n < 0:
        why, rewritten = 'Arriba se escribe 1 = sen² + cos².', plain * (sine**2 + cosine**2)
    elif m > 0 and m % 2 == 0:
        why, rewritten = 'sen² = 1 − cos².', (1 - cosine**2) ** (m // 2) * cosine**n
    elif n > 0 and n % 2 == 0:
        why, rewritten = 'cos² = 1 − sen².', (1 - sine**2) ** (n // 2) * sine**m
    else:
        return None
    return Move('Identidad fundamental', why, rest=((S.One, sp.expand(rewritten)),), method='sines')


def by_tangent(f, x, history):
    """Even powers of sines and cosines: t = tan x."""
    if 'tangent' in history or not f.has(sp.sin, sp.cos, sp.tan):
        return None
    t = fresh_letter('twsq', x)
    root = sp.Dummy('r', positive=True)  # cos x = 1/√(1 + t²), of which only even powers may be left
    inside = sp.cancel(sines_only(f).subs({sp.sin(x): t * root, sp.cos(x): root}))
    if inside.has(x) or not inside.is_rational_function(t, root):
        return None
    above, below = (sp.Poly(part, root) for part in sp.fraction(inside))
    if any(power % 2 for part in (above, below) for (power,) in part.monoms()):
        return None
    inside = sp.factor(sp.cancel(inside.subs(root, 1 / sp.sqrt(1 + t**2)) / (1 + t**2)))
    constant, inside = inside.as_independent(t, as_Add=False)
    name = spoken(x)
    aside = (
        step(
            f'{CHANGE_TO} {t} = tan {name}',
            rows(
                rf'\sin^2 {L(x)} = \frac{{{t}^2}}{{1+{t}^2}},\quad \cos^2 {L(x)} = \frac{{1}}{{1+{t}^2}}',
                rf'd{L(x)} = \frac{{d{t}}}{{1+{t}^2}}',
            ),
            'Sirve cuando senos y cosenos aparecen con potencias pares.',
        ),
    )
    return Change(t, constant, inside, lambda F: F.subs(t, sp.tan(x)), aside, f'Escribir todo en {t}', method='tangent')


def by_half_angle(f, x, history):
    """A quotient of sines and cosines: t = tan(x/2)."""
    if 'half' in history or not f.has(sp.sin, sp.cos, sp.tan):
        return None
    t = fresh_letter('twsq', x)
    inside = sines_only(f).subs({sp.sin(x): 2 * t / (1 + t**2), sp.cos(x): (1 - t**2) / (1 + t**2)})
    if inside.has(x) or not inside.is_rational_function(t):
        return None
    constant, inside = sp.factor(sp.cancel(inside * 2 / (1 + t**2))).as_independent(t, as_Add=False)
    aside = (
        step(
            f'{CHANGE_TO} {t} = tan({spoken(x)}/2)',
            rows(
                rf'\sin {L(x)} = \frac{{2{t}}}{{1+{t}^2}},\quad \cos {L(x)} = \frac{{1-{t}^2}}{{1+{t}^2}}',
                rf'd{L(x)} = \frac{{2\, d{t}}}{{1+{t}^2}}',
            ),
            'Convierte cualquier cociente de senos y cosenos en un cociente de polinomios.',
        ),
    )
    return Change(
        t, constant, inside, lambda F: F.subs(t, sp.tan(x / 2)), aside, f'Escribir todo en {t}', method='half'
    )


def _sines_and_cosines(f, with_roots=False):
    """(angle, m, n) when f = sinᵐ·cosⁿ of one angle, else (None, 0, 0)."""
    angle, m, n = None, 0, 0
    for factor in Mul.make_args(f):
        base, exponent = factor.as_base_exp()
        if (
            not isinstance(base, (sp.sin, sp.cos))
            or not (exponent.is_Integer or with_roots and exponent.is_Rational)
            or (angle is not None and base.args[0] != angle)
        ):
            return None, 0, 0
        angle = base.args[0]
        if isinstance(base, sp.sin):
            m += int(exponent) if exponent.is_Integer else exponent
        else:
            n += int(exponent) if exponent.is_Integer else exponent
    return angle, m, n


def sines_only(f):
    """Writes tan, sec and the others with sine and cosine."""
    return (
        f.replace(sp.tan, lambda u: sp.sin(u) / sp.cos(u))
        .replace(sp.cot, lambda u: sp.cos(u) / sp.sin(u))
        .replace(sp.sec, lambda u: 1 / sp.cos(u))
        .replace(sp.csc, lambda u: 1 / sp.sin(u))
    )
