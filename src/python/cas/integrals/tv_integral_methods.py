"""The ways to take an integral apart that are taught in class, in the order in which a teacher tries them.

Each method looks at one integrand and answers with a Move (what is integrated already and what remains), a Change of
variable, or None when it does not fit. `moves(f, x)` gives those that fit.
"""

import sympy as sp
from sympy import Add, Mul, Pow, S

from tv_board import equal
from tv_core import fresh_letter, spoken, step, to_latex as L
from tv_forms import effort, fraction
from tv_fractions import split_fraction
from tv_integral_moves import (
    BY_PARTS,
    CHOOSE_PARTS,
    COMPLETE_SQUARE,
    DOUBLE_ANGLE,
    FIND_PARTS,
    NEW_VARIABLE,
    Change,
    Move,
    bracketed,
    differential,
    equal_pair,
    fresh,
    integral,
    slope as slope_at,
)
from tv_integral_roots import by_bars, by_completed_square, by_conjugate, by_reciprocal, by_root, by_triangle
from tv_integral_table import immediate, log_abs, quadratic, slope_of
from tv_integral_waves import (
    by_half_angle,
    by_odd_power,
    by_products_of_angles,
    by_reduction,
    by_tangent,
    by_tangents_and_secants,
    by_waves_beside_polynomial,
)


def moves(f, x, history=()):
    """What each method that fits makes of the integrand. `history` names the methods that led here."""
    constant, plain = f.as_independent(x, as_Add=False)
    for method in _METHODS:
        whole = method in _KEEP_THE_NUMBER
        found = method(f if whole else plain, x, history)
        if found:
            yield found if whole else found.times(constant)


def _by_terms(f, x, history):
    if not f.is_Add:
        return None
    terms = [term.as_independent(x, as_Add=False) for term in f.as_ordered_terms()]
    scaled = any(constant not in (1, -1) for constant, _ in terms)
    why = 'La integral de una suma se reparte' + (', y los números que multiplican salen fuera.' if scaled else '.')
    return Move('Separar la integral', why, rest=tuple(terms), method='terms')


def _by_plain_substitution(f, x, history):
    return _by_substitution(f, x, history, to_the_table=True)


def _by_substitution(f, x, history, to_the_table=False):
    """f = h(g(x))·g′(x). With `to_the_table`, only when h needs no other method; without, only when it does."""
    best = None
    u = fresh(x)
    for g in _inner_functions(f, x):
        slope = slope_at(g, x)
        h = _in_terms_of(f / slope, g, u, x)
        if h is None and f.is_rational_function(x):
            h = _in_terms_of(sp.factor(f) / sp.factor(slope), g, u, x)
        if h is None:
            continue
        constant, h = h.as_independent(u, as_Add=False)
        rank = (not _easy(h, u), h == 1, effort(h))
        if best is None or rank < best[0]:
            best = rank, g, slope, constant, h
    if best is None:
        return None
    (unknown, _, size), g, slope, constant, h = best
    if unknown == to_the_table or unknown and f.is_rational_function(x) and not slope.has(x):
        return None
    if unknown and x.name not in 'tu':  # u is kept for the parts that follow
        t = fresh_letter('twsq', x, u)
        u, h = t, h.subs(u, t)
    if (
        unknown
        and (size >= effort(f) or 'change' in history[-2:])
        and not (h.is_rational_function(u) and not f.is_rational_function(x))
    ):
        return None
    visible = slope.as_independent(x, as_Add=False)[1]
    present = (
        ('la ' if visible.is_Symbol else '') + spoken(visible)
        if fraction(visible)[1] == 1
        else f'1/{spoken(fraction(visible)[1])}'
    )
    if visible == 1:
        why = 'Lo de dentro es de primer grado: su derivada es un número.'
    elif set(Mul.make_args(visible)) <= set(Mul.make_args(f)) and len(spoken(g)) + len(spoken(slope)) < 40:
        why = f'La derivada de {spoken(g)} es {spoken(slope)}, y {present} ya está multiplicando en el integrando.'
    else:
        why = f'Con {u} = {spoken(g)} el integrando queda más sencillo.'
    aside = (step(NEW_VARIABLE, equal_pair(f'{u} = {L(g)}', f'd{u} = {differential(slope, x)}'), why),)
    return Change(
        u,
        constant,
        h,
        lambda F: F.subs(u, g),
        aside,
        f'Escribir todo en {u}',
        f'No puede quedar ninguna {spoken(x)}.',
        told=f'{u} = {spoken(g)}',
    )


def _easy(f, x):
    return immediate(f, x) is not None or all(immediate(term, x) for term in Add.make_args(sp.expand(f)))


def _by_parts(f, x, history):
    chosen = _parts(f, x)
    if chosen is None:
        return None
    u, dv, why = chosen
    entry = immediate(dv, x)
    if entry is None:
        return None
    v, du = entry.value, slope_at(u, x)
    inner = (
        sp.together(v * du)
        if (v * du).is_rational_function(x)
        else sp.powsimp(v * du) if v.has(Pow) and not f.has(sp.sin, sp.cos) else v * du
    )
    constant, _ = inner.as_independent(x, as_Add=False)
    sign = -1 if constant.could_extract_minus_sign() else 1
    if 'parts' in history and u.is_polynomial(x):
        why = 'Queda una integral del mismo tipo, con un grado menos. Se deriva otra vez la potencia: al revés se desharía lo hecho.'
    elif 'parts' in history and f.has(sp.exp) and f.has(sp.sin, sp.cos):
        why = 'Se elige igual que antes: al revés se desharía lo hecho.'
    aside = (
        step(CHOOSE_PARTS, equal_pair(f'u = {L(u)}', f'dv = {differential(dv, x)}'), why),
        step(FIND_PARTS, equal_pair(f'du = {differential(du, x)}', f'v = {L(v)}')),
    )
    return Move(BY_PARTS, '∫u dv = u·v − ∫v du.', u * v, ((S(-sign), sign * inner),), aside, 'parts')


def _by_parts_in_a_circle(f, x, history):
    """e^(ax)·sen bx and sen(ln x): no change of variable makes them simpler."""
    factors = [factor for factor in Mul.make_args(f) if factor.has(x)]
    waves = [factor for factor in factors if isinstance(factor, (sp.sin, sp.cos))]
    if len(waves) != 1:
        return None
    growth = f / waves[0]
    if growth.has(x):
        fits = slope_of(waves[0].args[0], x) and not (growth.diff(x) / growth).has(x)
    else:
        fits = not (x * waves[0].args[0].diff(x)).has(x)
    return _by_parts(f, x, history) if fits else None


def _by_short_expansion(f, x, history):
    return _by_expansion(f, x, history, 3)


def _by_expansion(f, x, history, most=12):
    """Products of sums that become a sum of powers."""
    if 'expand' in history or f.has(sp.exp, sp.log, sp.sin, sp.cos, sp.tan):
        return None
    flat = sp.expand(f)
    if not flat.is_Add or len(flat.args) > most or not all(immediate(term, x) for term in flat.args):
        return None
    return Move(
        'Desarrollar',
        'Así queda una suma de potencias, y cada una es de la tabla.',
        rest=((S.One, flat),),
        method='expand',
    )


def _by_distribution(f, x, history):
    """A product of sums whose terms each need a method of their own."""
    if 'expand' in history or f.is_polynomial(x):
        return None
    flat = sp.expand(f, log=False, power_exp=False)
    if not flat.is_Add or len(flat.args) > 6:
        return None
    return Move('Desarrollar', 'Cada término se integra por su lado.', rest=((S.One, flat),), method='expand')


def _by_quadratic(f, x, history):
    """(p·x + q) / (a·x² + b·x + c) without real roots: a logarithm and an arctangent."""
    above, below = fraction(f)
    found = quadratic(below, x)
    if not found or not above.is_polynomial(x) or sp.degree(above, x) > 1:
        return None
    a, b, c = found
    if not (b**2 - 4 * a * c).is_negative:
        return _between_irrational_roots(f, above, below, found, x)
    slope, half = below.diff(x), -b / (2 * a)
    p = above.coeff(x)
    share = p / (2 * a)
    rest = sp.expand(above - share * slope)
    if rest == 0:
        return None
    aside, done = [], S.Zero
    if p:
        split = (
            f'{bracketed(slope)}'
            if share == 1
            else rf'{L(share)} {"" if slope.is_Add else chr(92) + "cdot "}{bracketed(slope)}'
        )
        split += f' {L(rest)}' if L(rest).startswith('-') else f' + {L(rest)}'
        if share == 1 and not slope.is_Add:  # 2x + 1 = 2x + 1 would separate nothing
            parts = sp.Add(slope / below, rest / below, evaluate=False)
            separated = equal(L(f), L(parts))
        else:
            separated = equal(L(above), split)
        aside.append(
            step(
                'Separar el numerador',
                separated,
                f'{spoken(slope)} es la derivada del denominador, y esa parte da un logaritmo.',
            )
        )
        done = share * log_abs(below)
        aside.append(
            step(
                'Primera parte',
                equal(
                    integral(
                        share * slope / below if share == 1 else sp.Mul(share, slope, 1 / below, evaluate=False), x
                    ),
                    L(done),
                ),
                'Sin valor absoluto, porque el denominador es siempre positivo. La C se pone al final.',
            )
        )
    radius = sp.sqrt((c - b**2 / (4 * a)) / a)
    shifted = x - half
    value = rest / (a * radius) * sp.atan(sp.together(shifted / radius))
    if b:
        square = rf'\left({L(shifted)}\right)^{{2}} + ' + (
            f'{L(radius)}^{{2}}' if radius.is_Integer and radius != 1 else L(radius**2)
        )
        if a != 1:
            square = rf'{L(a)} \left({square}\right)'
        aside.append(
            step(
                COMPLETE_SQUARE,
                equal(L(below), square),
                'No tiene raíces reales. Como suma de cuadrados, lleva a un arco tangente.',
            )
        )
    formula = '∫du/(u² + a²) = (1/a)·arctan(u/a)' + (
        f', con u = {spoken(shifted)} y a = {spoken(radius)}.' if b else f', con a = {spoken(radius)}.'
    )
    if not p:
        return Move('Integral inmediata', formula, value, aside=tuple(aside), method='quadratic')
    aside.append(step('Segunda parte', equal(integral(rest / below, x), L(value)), formula))
    return Move('Sumar las dos partes', done=done + value, aside=tuple(aside), method='quadratic')


def _between_irrational_roots(f, above, below, coefficients, x):
    a, b, c = coefficients
    discriminant = b**2 - 4 * a * c
    if above.has(x) and discriminant.is_positive and not sp.sqrt(discriminant).is_rational:
        return _split_numerator(above, below, x)
    if not discriminant.is_positive or sp.sqrt(discriminant).is_rational:
        return None
    centre, radius = -b / (2 * a), sp.sqrt(discriminant) / (2 * abs(a))
    square = rf'\left({L(x - centre)}\right)^{{2}} - {L(radius**2)}'
    value = above / (2 * a * radius) * sp.log(sp.Abs((x - centre - radius) / (x - centre + radius)))
    return Move(
        'Integral inmediata',
        '∫du/(u² − a²) = (1/(2a))·ln|(u − a)/(u + a)|.',
        value,
        method='quadratic',
        aside=(
            step(
                COMPLETE_SQUARE,
                equal(
                    L(below),
                    rf'{L(a)} \left({square}\right)' if a != 1 else square,
                ),
                'Sus raíces no son racionales: como resta de cuadrados, lleva a un logaritmo.',
            ),
        ),
    )


def _split_numerator(above, below, x):
    share = above.coeff(x) / below.diff(x).coeff(x)
    rest = sp.expand(above - share * below.diff(x))
    why = f'{spoken(below.diff(x))} es la derivada del denominador, y esa parte da un logaritmo.'
    return Move('Separar el numerador', why, share * log_abs(below), ((rest, 1 / below),), method='quadratic')


def _by_one_angle(f, x, history):
    """sin 2x/(1 + sin² x): without the double angle, a change of variable fits."""
    angles = {part.args[0] for part in f.atoms(sp.sin, sp.cos, sp.tan)}
    doubles = {2 * angle: angle for angle in angles} if len(angles) > 1 else {}
    plain = f.replace(
        lambda part: isinstance(part, (sp.sin, sp.cos)) and part.args[0] in doubles,
        lambda part: sp.expand_trig(part.func(2 * doubles[part.args[0]])),
    )
    if plain == f or not (_by_plain_substitution(plain, x, history) or _by_substitution(plain, x, history)):
        return None
    why = 'Así todo depende del mismo ángulo.'
    return Move(DOUBLE_ANGLE, why, rest=((S.One, plain),), method='angle')


def _by_line(f, x, history):
    """1/(2 − sin 3x): where everything depends on 3x, that takes the place of x."""
    lines = {part for g in f.atoms(sp.Function, Pow) for part in g.args if part.has(x) and slope_of(part, x)} - {x}
    u = fresh(x)
    for line in sorted(lines, key=sp.default_sort_key):
        slope, inside = slope_of(line, x), f.subs(x, (u - line.subs(x, 0)) / slope_of(line, x))
        inside = inside.replace(lambda part: part.is_Add and part.has(u), sp.expand)
        if effort(inside) < effort(f):
            aside = (step(NEW_VARIABLE, equal_pair(f'{u} = {L(line)}', f'd{u} = {differential(slope, x)}')),)
            return Change(u, 1 / slope, inside, lambda F, line=line: F.subs(u, line), aside, told=f'{u} = {spoken(line)}')
    return None


def _by_irrational_roots(f, x, history):
    """1/(x² − 2)²: fractions over x − √2 and x + √2."""
    above, below = fraction(f)
    if not (above.is_polynomial(x) and below.is_polynomial(x)) or f.free_symbols != {x}:
        return None
    for factor, times in sp.factor_list(below, x)[1]:
        found = quadratic(factor, x)
        if times == 1 or not found or not (found[1] ** 2 - 4 * found[0] * found[2]).is_positive:
            continue
        root = sp.sqrt(found[1] ** 2 - 4 * found[0] * found[2])
        rest = sp.apart(f, x, extension=root)
        roots = ' y '.join(spoken(value) for value in sp.roots(factor, x))
        aside = (step('Separar en fracciones', equal(L(f), L(rest)), f'El denominador se anula en {roots}.'),)
        terms = tuple(term.as_independent(x, as_Add=False) for term in Add.make_args(rest))
        return Move('Separar la integral', rest=terms, aside=aside, method='roots')
    return None


def _by_division(f, x, history):
    """A quotient whose numerator has the higher degree is divided before anything else."""
    above, below = fraction(f)
    if not (below.has(x) and above.is_polynomial(x) and below.is_polynomial(x)) or sp.degree(above, x) < sp.degree(
        below, x
    ):
        return None
    return _by_fractions(f, x, history)


def _by_fractions(f, x, history):
    if 'fractions' in history:
        return None
    if not f.is_rational_function(x) or sp.degree(sp.denom(sp.together(f)), x) > 12:
        return None
    found = split_fraction(f, x, sums_up=False)
    if found is None:
        return None
    pieces = [found.whole] if found.whole != 0 else []
    terms = tuple((S.One, piece) for piece in (*pieces, *found.parts))
    if all(immediate(piece, x) for _, piece in terms):
        value = Add(*(immediate(piece, x).value for _, piece in terms))
        logs = [part for part in found.parts if slope_of(fraction(part)[1], x) is not None]
        return Move(
            'Integrar cada fracción',
            f'∫d{spoken(x)}/({spoken(x)} − a) = ln|{spoken(x)} − a|.' if logs else '',
            value,
            aside=found.steps,
            method='fractions',
        )
    return Move(
        'Separar en fracciones',
        rest=tuple(piece.as_independent(x, as_Add=False) for _, piece in terms),
        aside=found.steps,
        method='fractions',
    )


_METHODS = (
    _by_terms,
    by_odd_power,
    by_reduction,
    by_products_of_angles,
    by_waves_beside_polynomial,
    _by_parts_in_a_circle,
    _by_division,
    _by_short_expansion,
    _by_plain_substitution,
    by_conjugate,
    by_root,
    _by_one_angle,
    by_tangents_and_secants,
    _by_substitution,
    _by_expansion,
    _by_parts,
    _by_quadratic,
    _by_fractions,
    _by_irrational_roots,
    by_reciprocal,
    by_completed_square,
    by_triangle,
    by_bars,
    _by_distribution,
    _by_line,
    by_tangent,
    by_half_angle,
)
# These use a number in front, as the 2 of 2x·(x² + 1)⁵; the others are shown the integrand without it.
_KEEP_THE_NUMBER = (
    _by_parts_in_a_circle,
    _by_division,
    _by_short_expansion,
    _by_plain_substitution,
    _by_substitution,
    _by_expansion,
    _by_parts,
    _by_quadratic,
    _by_fractions,
    _by_distribution,
)


def _inner_functions(f, x):
    """What could be called u: insides of functions and powers, and the functions themselves."""
    found = {}
    for part in sp.preorder_traversal(f):
        if part == f and not part.is_Pow or not part.has(x):
            if not part.is_Function:
                continue
        if part.is_Function and not isinstance(part, sp.Piecewise) or isinstance(part, sp.exp):
            found.update({argument: None for argument in part.args if argument.has(x)})
            found[part] = None
        elif part.is_Pow:
            if part.base.has(x):
                found[part.base] = None
                if part.exp.is_Rational and part.exp.q != 1:
                    found[Pow(part.base, S.One / part.exp.q)] = None
            if part.exp.has(x):
                found[part.exp] = None
                found[part] = None
    for factor in Mul.make_args(f):  # x/(x⁴ + 1): the x is the derivative of x²
        base, power = factor.as_base_exp()
        if base == x and power.is_Integer and power > 0:
            found.setdefault(x ** (power + 1))
    return [g for g in found if g != x and g != f and g.diff(x) != 0]


def _in_terms_of(h, g, u, x):
    """h with g(x) written as u, or None when some x remains."""
    replaced = h.subs(g, u)
    if replaced.has(x) and isinstance(g, (sp.tan, sp.cot)):  # 1/cos² = 1 + tan²
        wave = (sp.cos if isinstance(g, sp.tan) else sp.sin)(*g.args)
        replaced = replaced.replace(
            lambda part: part.is_Pow and part.base == wave and part.exp.is_even,
            lambda part: (1 + u**2) ** (-part.exp / 2),
        )
    if replaced.has(x) and g.is_Add and g.is_polynomial(x):
        constant = g.subs(x, 0)
        rest = g - constant
        if not rest.is_Add:
            scale, power = rest.as_independent(x, as_Add=False)
            replaced = replaced.subs(power, (u - constant) / scale)
    if (
        replaced.has(x)
        and g.is_Pow
        and g.exp.is_Rational
        and g.exp.p == 1
        and g.base.is_Add
        and g.base.is_polynomial(x)
    ):
        constant = g.base.subs(x, 0)
        rest = g.base - constant
        if not rest.is_Add:
            scale, power = rest.as_independent(x, as_Add=False)
            replaced = replaced.subs(power, (u**g.exp.q - constant) / scale)
    if replaced.has(x) and g.is_Pow and g.base == x and g.exp.is_Rational and 0 < g.exp < 1:
        replaced = sp.powdenest(replaced.subs(x, u ** (1 / g.exp)), force=True)
    if replaced.has(x) and isinstance(g, sp.exp):
        replaced = sp.expand_power_exp(replaced).subs(g, u)
    if replaced.has(x):
        return None
    return sp.factor(replaced) if replaced.is_rational_function(u) and sp.denom(replaced).has(u) else replaced


_TO_DIFFERENTIATE = {
    sp.log: 'Se deriva el logaritmo, porque su derivada 1/x se simplifica con lo demás.',
    sp.asin: 'El arcoseno no se sabe integrar directamente, pero sí derivar.',
    sp.acos: 'El arcocoseno no se sabe integrar directamente, pero sí derivar.',
    sp.atan: 'El arcotangente no se sabe integrar directamente, pero sí derivar.',
    sp.asinh: 'Esta función inversa no se sabe integrar directamente, pero sí derivar.',
    sp.acosh: 'Esta función inversa no se sabe integrar directamente, pero sí derivar.',
    sp.atanh: 'Esta función inversa no se sabe integrar directamente, pero sí derivar.',
}


def _parts(f, x):
    """(u, dv, why), or None when parts do not fit."""
    factors = list(Mul.make_args(f))
    for factor in factors:
        base = factor.base if factor.is_Pow and factor.exp.is_Integer and factor.exp > 0 else factor
        if type(base) in _TO_DIFFERENTIATE and base.has(x):
            rest = Mul(*(other for other in factors if other != factor))
            if not rest.is_algebraic_expr(x) and rest.as_base_exp()[0] != x:
                return None
            return (
                factor,
                rest,
                (
                    _TO_DIFFERENTIATE[type(base)].replace('1/x', f'1/{spoken(x)}')
                    if base.args == (x,) or not isinstance(base, sp.log)
                    else 'Se deriva el logaritmo, que al derivar desaparece.'
                ),
            )
    polynomial = Mul(*(factor for factor in factors if factor.is_polynomial(x)))
    rest = Mul(*(factor for factor in factors if not factor.is_polynomial(x)))
    if polynomial.has(x) and rest != 1:
        if not immediate(rest, x) or rest.is_algebraic_expr(x):
            return None
        kind = (
            'la exponencial'
            if rest.has(sp.exp) or rest.is_Pow and rest.exp.has(x)
            else 'el seno' if rest.has(sp.sin) else 'el coseno' if rest.has(sp.cos) else 'lo demás'
        )
        return polynomial, rest, f'Al derivar, {spoken(polynomial)} baja de grado; al integrar, {kind} no se complica.'
    if isinstance(wave := f.as_independent(x, as_Add=False)[1], (sp.sin, sp.cos)) and wave.args[0].has(sp.log):
        return (
            f,
            S.One,
            'Al derivar sale 1/x, que se simplifica con la x de v; tras dos veces vuelve la integral del principio.',
        )
    waves = [factor for factor in factors if isinstance(factor, (sp.sin, sp.cos))]
    growth = [factor for factor in factors if factor.as_base_exp()[1].has(x) and not factor.as_base_exp()[0].has(x)]
    if len(waves) == len(growth) == 1 and sum(factor.has(x) for factor in factors) == 2:
        return (
            f / waves[0],
            waves[0],
            'Ninguna de las dos se simplifica, pero tras dos veces vuelve la integral del principio.',
        )
    return None
