"""The moves that undo ∞/∞ and ∞ − ∞."""

from sympy import Add, Mul, Pow, S, exp, expand, factor, fraction, log, logcombine, together

from tv_core import spoken
from tv_core import to_latex as L
from tv_limit_moves import Move, has_root
from tv_limit_values import (
    EXPONENTIAL,
    LOGARITHM,
    POWER,
    Way,
    compare_rates,
    endless_waves,
    growth,
    leaders_of,
    sign_near,
    with_positive_radicands,
)


def divide_by_largest(f, way):
    if not way.a.is_infinite:
        return None
    above, below = fraction(f)
    if below == 1:
        return None
    x = way.x
    top, bottom = (Add.make_args(expand(side) if side.is_polynomial(x) else side) for side in (above, below))
    if len(top) == 1 and len(bottom) == 1 and not has_root(f, x):
        if not f.is_rational_function(x):
            return None
    rate, leaders = leaders_of(bottom, x)
    if rate is None or any(rate[:EXPONENTIAL]):
        return None
    largest = bottom[leaders[0]]
    if rate[EXPONENTIAL] != 0:
        if compare_growth(f, way):  # dividing would leave x·e^(−x), as open as before
            return None
        unit = largest.as_independent(x)[1]
    elif rate[POWER] > 0 and rate[LOGARITHM] == 0:
        unit = x ** rate[POWER]
    elif endless_waves(f, way):  # where L'Hôpital's rule says nothing
        unit = largest.as_independent(x)[1]
    else:
        return None
    if way.a is S.NegativeInfinity and not f.is_rational_function(x):
        return None
    top = [_over(term, unit, x) for term in top]
    bottom = [_over(term, unit, x) for term in bottom]
    if None in top or None in bottom:
        return None
    then = Add(*top) / Add(*bottom)
    if then == f:
        return None
    kind = 'la mayor potencia' if unit.as_base_exp()[0] == x else 'lo que más crece'
    if rate[EXPONENTIAL] != 0:
        kind = 'la exponencial que más crece'
    return Move(
        (
            (
                f'Dividir entre {spoken(unit)}',
                [way.lim_quotient(Add(*top), Add(*bottom))],
                f'Arriba y abajo, entre {kind} del denominador: lo que no cuenta tenderá a 0.',
            ),
        ),
        then,
    )


def _over(term, unit, x):
    """term/unit with the division carried inside a root or an exponential, for x > 0."""
    constant, moving = term.as_independent(x, as_Add=False)
    if unit.is_Pow and unit.exp.has(x) or isinstance(unit, exp):
        base, power = unit.as_base_exp()
        rest, own = [], None
        for part in Mul.make_args(moving):
            if (isinstance(part, exp) or part.is_Pow) and part.as_base_exp()[1].has(x):
                if own is not None:
                    return None
                own = part.as_base_exp()
            else:
                rest.append(part)
        if own is None:
            return term / unit
        if own[0] == base:
            return constant * Mul(*rest) * Pow(base, expand(own[1] - power))
        lines = [one.as_poly(x) for one in (own[1], power)]
        if not (own[0].is_Rational and base.is_Rational and all(line and line.degree() == 1 for line in lines)):
            return None
        (rate, more), (pace, less) = (line.all_coeffs() for line in lines)  # 2^(x + 1)/4ˣ is 2·(2/4)ˣ
        return constant * Mul(*rest) * own[0] ** more / base**less * (own[0] ** rate / base**pace) ** x
    parts = Mul.make_args(moving)
    roots = [part for part in parts if part.is_Pow and part.exp.is_Rational and part.exp.q > 1 and part.base != x]
    if not roots:
        return constant * expand(moving / unit)
    if len(roots) > 1 or not roots[0].base.is_polynomial(x):
        return None
    root = roots[0]
    degree = growth(root.base, x)[POWER]
    outside = moving / root * x ** (degree * root.exp) / unit
    return constant * outside * expand(root.base / x**degree) ** root.exp


def compare_growth(f, way):
    if way.a is not S.Infinity:
        return None
    above, below = fraction(f)
    top, bottom = growth(above, way.x), growth(below, way.x)
    if top is None or bottom is None or (order := compare_rates(top, bottom)) == 0:
        return None
    value = S.Zero if order < 0 else S.Infinity * sign_near(f, way)
    return Move(
        (
            (
                'Comparar crecimientos',
                [L(value)],
                'De menos a más crecen: logaritmos, potencias, exponenciales, factoriales y xˣ. Manda el que más crece.',
            ),
        ),
        value,
    )


def turn_around(f, way):
    """x → −∞ becomes x → ∞, where roots and exponentials are easier to handle."""
    if way.a is not S.NegativeInfinity or f.is_rational_function(way.x):
        return None
    forward = Way(way.x, S.Infinity)
    turned = with_positive_radicands(f.subs(way.x, -way.x), forward)
    roots = ', y no hay que cuidar signos al entrar en las raíces' if has_root(f, way.x) else ''
    return Move(
        (
            (
                'Cambiar x por −x'.replace('x', str(way.x)),
                [forward.lim_of(turned)],
                f'Así {way.x} tiende a +∞{roots}.',
            ),
        ),
        turned,
        forward,
    )


def common_denominator(f, way):
    if not f.is_Add:
        return None
    then = together(f)
    above, below = fraction(then)
    if below == 1 or not below.has(way.x) or then.is_Add:
        return None
    if above.is_polynomial(way.x):
        above = factor(above) if way.a.is_infinite is False and len(expand(above).args) > 3 else expand(above)
    then = above / below
    return Move((('Reunir en una fracción', [way.lim_quotient(above, below)], ''),), then)


def join_exponent(f, way):
    """ln(eˣ + 1) − x as the logarithm of (eˣ + 1)/eˣ."""
    logs = [term for term in Add.make_args(f) if isinstance(term.as_coeff_Mul()[1], log)]
    if len(logs) != 1 or abs(logs[0].as_coeff_Mul()[0]) != 1 or not logs[0].has(exp):
        return None
    sign, whole = logs[0].as_coeff_Mul()
    rest = sign * (f - logs[0])
    if not rest.is_polynomial(way.x):
        return None
    then = sign * log(expand(whole.args[0] * exp(rest)))
    shown = rf'{"-" if sign < 0 else ""}\ln\left(\frac{{{L(whole.args[0])}}}{{{L(exp(-rest))}}}\right)'
    why = f'{spoken(-rest)} es el logaritmo de {spoken(exp(-rest))}, y una resta de logaritmos es el del cociente.'
    return Move((('Reunir los logaritmos', [way.lim(shown, sign < 0), way.lim_of(then)], why),), then)


def join_logarithms(f, way):
    if len(f.atoms(log)) < 2:
        return None
    then = f
    for total in f.atoms(Add):
        if sum(term.has(log) for term in total.args) > 1:
            then = then.subs(total, logcombine(total, force=True))
    if then == f:
        return None
    return Move(
        (('Reunir los logaritmos', [way.lim_of(then)], 'Una resta de logaritmos es el logaritmo del cociente.'),),
        then,
    )


def split_fraction(f, way):
    """(a + b)/c as a/c + b/c, where L'Hôpital's rule would meet waves without end."""
    above, below = fraction(f)
    if not above.is_Add or below.is_Add or not endless_waves(f, way):
        return None
    then = Add(*(term / below for term in above.args))
    return Move((('Repartir la fracción', [way.lim_of(then)], 'Cada término, entre el denominador.'),), then)
