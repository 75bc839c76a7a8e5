"""Methods of integration that get rid of roots, and of the bars of an absolute value."""

import math

import sympy as sp
from sympy import Pow, S

from tv_board import equal
from tv_core import fresh_letter, spoken, step, to_latex as L
from tv_forms import effort, fraction
from tv_integral_moves import COMPLETE_SQUARE, NEW_VARIABLE, TRIANGLE, Change, Move, differential, equal_pair, fresh
from tv_integral_table import quadratic, slope_of
from tv_integral_waves import sines_only


def by_conjugate(f, x, history):
    """1/(√(x + 1) + √x): the conjugate leaves a single term below."""
    above, below = fraction(f)
    if not (below.is_Add and len(below.args) == 2 and all(term.has(x) for term in below.args)):
        return None
    first, second = below.args
    difference = sp.expand(first**2 - second**2)
    if below.is_polynomial(x) or difference.is_Add or difference == 0 or not difference.is_polynomial(x):
        return None
    why = f'Arriba y abajo, por {spoken(first - second)}: abajo queda {spoken(difference)}.'
    rest = ((S.One, sp.expand(above * (first - second) / difference)),)
    return Move('Multiplicar por el conjugado', why, rest=rest, method='conjugate')


def by_root(f, x, history):
    """Roots of one expression that can be solved for x, as √x + ∛x or √(eˣ − 1): tⁿ takes its place."""
    if history.count('root') > 1:
        return None
    roots = [part for part in f.atoms(Pow) if part.exp.is_Rational and part.exp.q > 1 and part.has(x)]
    for base in sorted({root.base for root in roots}, key=lambda base: (-effort(base), str(base))):
        index = math.lcm(*(root.exp.q for root in roots if root.base == base))
        t = sp.Symbol(fresh_letter('twsq', x).name, **{'real' if index % 2 else 'positive': True})
        value = _solved(base, t**index, x)
        if value is None or t.name in map(str, f.free_symbols):
            continue
        inside = f.xreplace({root: t ** (root.exp * index) for root in roots if root.base == base})
        slope = sp.factor(value.diff(t))
        inside = _with_value(inside, base, t**index, x, value) * slope
        if inside.is_rational_function(t):
            inside = sp.factor(inside)
        constant, inside = inside.as_independent(t, as_Add=False)
        back = Pow(base, S.One / index)
        several = len({root.exp.q for root in roots if root.base == base}) > 1
        why = (
            f'{index} es el mínimo común múltiplo de los índices: '
            if several
            else f'Con {spoken(base)} = {spoken(t**index)} '
        )
        change = equal_pair(f'{L(x)} = {L(value)}', f'd{L(x)} = {differential(slope, t)}')
        aside = (step(NEW_VARIABLE, change, why + 'la raíz desaparece.'),)
        title, told = f'Escribir todo en {t}', f'{t} = {spoken(back)}'
        return Change(t, constant, inside, lambda F: _tidy(F.subs(t, back), x), aside, title, method='root', told=told)
    return None


def _solved(base, power, x):
    """x from base = power, when the base is of first degree above and below in x, in eˣ or in a root of x."""
    inner = sp.Dummy()
    roots = [root for root in base.atoms(Pow) if root.base == x and root.exp.is_number and 0 < root.exp < 1]
    for part in (x, *base.atoms(sp.exp), *roots):
        above, below = sp.fraction(sp.together(base.xreplace({part: inner})))
        line = sp.expand(above - power * below)
        if line.has(x) or not line.is_polynomial(inner) or sp.degree(line, inner) != 1:
            continue
        value = sp.cancel(-line.coeff(inner, 0) / line.coeff(inner, 1))
        if not isinstance(part, sp.exp):
            return value ** (1 / part.as_base_exp()[1])
        if slope := slope_of(part.args[0], x):
            return (sp.log(value) - part.args[0].subs(x, 0)) / slope
    return None


def _tidy(F, x):
    """Without fractions inside fractions."""
    nested = [total for total in F.atoms(sp.Add) if total.is_rational_function(x) and not total.is_polynomial(x)]
    return F.xreplace({total: sp.factor(total) for total in nested})


def _with_value(f, base, power, x, value):
    return sp.powdenest(f.subs(base, power).subs(x, value), force=True)


def by_completed_square(f, x, history):
    """√(a·x² + b·x + c), or a power of it below: u = x + b/(2a) leaves a sum or a difference of squares."""
    for base, (a, b, c) in _quadratics(f, x):
        if b == 0:
            continue
        u, shift = fresh(x), b / (2 * a)
        rest = sp.factor(c - a * shift**2)
        inside = f.xreplace({base: a * u**2 + rest}).subs(x, u - shift)
        square = L(a * sp.Symbol(rf'\left({L(x + shift)}\right)') ** 2 + rest)
        aside = (
            step(COMPLETE_SQUARE, equal(L(base), square), 'Así queda una suma o una resta de cuadrados.'),
            step(NEW_VARIABLE, equal_pair(f'{u} = {L(x + shift)}', f'd{u} = d{L(x)}')),
        )

        def back(F):
            found = F.subs(u, x + shift)
            sums = found.atoms(sp.Add)
            return found.xreplace({part: sp.expand(part) for part in sums if part.is_polynomial(x)})

        return Change(u, S.One, inside, back, aside, f'Escribir todo en {u}', told=f'{u} = {spoken(x + shift)}')
    return None


def by_reciprocal(f, x, history):
    """1/(x·√(a·x² + b·x + c)): with x = 1/t only the root of another quadratic is left."""
    for base, (a, b, c) in _quadratics(f, x):
        root = sp.sqrt(base)
        if b == 0 or (f * x * root).has(x) or not (c.is_positive or c.is_negative):
            continue
        if c.is_positive:
            value = -sp.log(sp.Abs((b * x + 2 * c + 2 * sp.sqrt(c) * root) / x)) / sp.sqrt(c)
        else:
            value = sp.atan((b * x + 2 * c) / (2 * sp.sqrt(-c) * root)) / sp.sqrt(-c)
        t = fresh_letter('twsq', x)
        why = f'Queda, salvo el signo, ∫d{t}/√({spoken(c * t**2 + b * t + a)}), y se deshace el cambio.'
        return Move(f'Cambio {x} = 1/{t}', why, f * x * root * value, method='reciprocal')
    return None


def by_triangle(f, x, history):
    """√(a² − x²), √(x² + a²), √(x² − a²) and powers of x² + a²: x is a leg or the hypotenuse of a right triangle."""
    if 'triangle' in history:
        return None
    theta = sp.Symbol(fresh_letter(('theta', 'phi', 'alpha')).name, positive=True)
    sine, cosine, root = sp.sin(theta), sp.cos(theta), sp.Dummy('root', real=True)
    for base, (a, b, c) in _quadratics(f, x):
        if b != 0 or not all(part.is_positive or part.is_negative for part in (a, c)):
            continue
        if a.is_positive != c.is_positive and not any(root.base == base and root.exp.q == 2 for root in f.atoms(Pow)):
            continue  # without the root there are values on both sides of ±a, and the triangle knows only one
        radius, size = sp.sqrt(abs(c / a)), sp.sqrt(abs(c))
        # x and the root in θ; sen θ, cos θ and θ in x
        if a.is_negative and c.is_positive:
            name, leg, side = 'el seno', radius * sine, size * cosine
            back = x / radius, root / size, sp.asin(x / radius)
        elif a.is_positive and c.is_positive:
            name, leg, side = 'la tangente', radius * sp.tan(theta), size / cosine
            back = sp.sqrt(a) * x / root, size / root, sp.atan(x / radius)
        elif a.is_positive:  # arcsec(x/a) would hold only right of a
            name, leg, side = 'la secante', radius * sp.sec(theta), size * sine / cosine
            back = root / (sp.sqrt(a) * x), radius / x, sp.atan(root / size)
        else:
            continue
        slope = radius / cosine**2 if leg.has(sp.tan(theta)) else leg.diff(theta)
        inside = f.replace(lambda part: part.is_Pow and part.base == base, lambda part: side ** (2 * part.exp))
        inside = sp.factor(sines_only(inside.subs(x, leg) * slope))
        if inside.has(x) or not inside.subs({sine: x, cosine: x + 1}).is_rational_function(x, theta):
            continue
        constant, inside = inside.as_independent(theta, as_Add=False)
        change = equal_pair(f'{L(x)} = {L(leg)}', f'd{L(x)} = {differential(slope, theta)}')
        why = f'Con {name}, la suma o resta de cuadrados se convierte en un solo cuadrado.'
        aside = (step(TRIANGLE, change, why),)
        return Change(
            theta,
            constant,
            inside,
            lambda F: _from_angle(F, theta, *back, x).subs(root, sp.sqrt(base)),
            aside,
            f'Escribir todo en {spoken(theta)}',
            method='triangle',
        )
    return None


def _from_angle(F, theta, sine, cosine, angle, x):
    found = (
        sp.expand_mul(sines_only(sp.expand_trig(F)))
        .subs({sp.sin(theta): sine, sp.cos(theta): cosine})
        .subs(theta, angle)
    )
    found = found.replace(sp.log, lambda inside: sp.log(_without_factor(inside, [x, *found.atoms(sp.Dummy)])))
    return sp.Add(*(sp.factor_terms(term) for term in sp.Add.make_args(sp.expand_mul(found, deep=False))))


def _without_factor(inside, moving):
    """ln|u/3| as ln|u|: the rest belongs to C."""
    bare = sp.together(inside.args[0] if isinstance(inside, sp.Abs) else inside).as_independent(*moving, as_Add=False)[
        1
    ]
    return sp.Abs(bare) if inside.has(sp.Abs) else bare


def _quadratics(f, x):
    """Each a·x² + b·x + c under a square root, or below with an exponent, with its coefficients."""
    for power in sorted(f.atoms(Pow), key=str):
        if power.exp.is_Rational and (power.exp.q == 2 or power.exp.is_Integer and power.exp < -1):
            found = quadratic(power.base, x) if power.base.has(x) else None
            if found:
                yield power.base, found


def by_bars(f, x, history):
    """A polynomial times |u|, with u of first degree: the primitive that is 0 at the corner has the factor u."""
    bars = [part for part in sp.Mul.make_args(f) if isinstance(part, sp.Abs) and slope_of(part.args[0], x)]
    if len(bars) != 1 or not (f / bars[0]).is_polynomial(x):
        return None
    u = bars[0].args[0]
    right = sp.Poly(f / bars[0] * u, x).integrate().as_expr()
    right -= right.subs(x, -u.subs(x, 0) / u.diff(x))
    why = f'Donde {spoken(u)} < 0 es la opuesta. Se elige la que vale 0 en el pico, para que las dos empalmen.'
    aside = (step(f'Si {spoken(u)} > 0', equal(f'F({L(x)})', L(sp.factor(right))), why),)
    return Move('Reunir los dos lados', done=sp.factor(sp.cancel(right / u)) * bars[0], aside=aside, method='bars')
