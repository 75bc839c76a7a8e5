"""The moves that undo an indeterminate form, in the order in which a teacher would try them."""

from collections.abc import Callable
from dataclasses import dataclass

from sympy import (
    Abs,
    Add,
    Expr,
    Mul,
    Pow,
    S,
    acos,
    asin,
    asinh,
    atan,
    cancel,
    cos,
    cot,
    csc,
    diff,
    exp,
    expand,
    factor,
    factor_list,
    factor_terms,
    factorial,
    fraction,
    log,
    logcombine,
    sec,
    sin,
    sinh,
    tan,
    tanh,
    together,
)

from tv_core import spoken
from tv_core import to_latex as L
from tv_limit_values import (
    EXPONENTIAL,
    JUMPS,
    LOGARITHM,
    POWER,
    Open,
    Way,
    growth,
    order,
    sign_near,
    tends,
    with_positive_radicands,
)
from tv_power_series import NoSeries, taylor
from tv_values import is_odd_root


@dataclass(frozen=True)
class Move:
    """Lines that carry the main line on (title, LaTeX values, reason), and the expression whose limit is left."""

    lines: tuple
    then: Expr
    way: Way | None = None  # where the variable goes from here on, when that changed


@dataclass(frozen=True)
class Rule:
    """One way out of some indeterminate forms: gives a Move, or None when it does not fit."""

    forms: tuple
    gives: Callable[[Expr, Way], Move | None]


def next_move(f, way, form, derived=False):
    """The first move that fits; once derivatives are being taken, one goes on with them."""
    for rule in RULES:
        if form in rule.forms and not (derived and rule.gives in BY_TABLE):
            move = rule.gives(f, way)
            if move:
                return move
    return None


def quotient(above, below):
    return L(above) if below == 1 else rf'\frac{{{L(above)}}}{{{L(below)}}}'


def _goes_to_zero(f, way):
    try:
        return tends(f, way) == 0
    except Open:
        return False


# 0/0


def _drop_bars(f, way):
    bars = [
        part for part in f.atoms(Abs) if part.has(way.x) and (way.a.is_infinite or _goes_to_zero(part.args[0], way))
    ]
    if not bars:
        return None
    inside = bars[0].args[0]
    opposite = sign_near(inside, way) < 0
    value = -inside if opposite else inside
    then = f.subs(bars[0], value)
    above, below = fraction(f)
    shown = quotient(above.subs(bars[0], value), below.subs(bars[0], value))
    reason = f'De ese lado {spoken(inside)} es {"negativo" if opposite else "positivo"}: |{spoken(inside)}| = {spoken(value)}.'
    if inside == way.x:
        reason = 'Si x < 0, |x| = −x.' if opposite else 'Si x > 0, |x| = x.'
        reason = reason.replace('x', str(way.x))
    return Move((('Quitar el valor absoluto', [way.lim(shown)], reason),), then)


def _cancel_factor(f, way):
    above, below = fraction(together(f))
    x, a = way.x, way.a
    if not (above.is_polynomial(x) and below.is_polynomial(x)) or a.is_infinite:
        return None
    extension = {} if a.is_rational or a.free_symbols else {'extension': a}
    (first, top), (second, bottom) = _factored(above, x, extension), _factored(below, x, extension)
    then = first * top / second / bottom
    top, bottom = (
        Mul(number, part, evaluate=False) if number != 1 else part for number, part in ((first, top), (second, bottom))
    )
    if then == f and top == above and bottom == below:
        return None
    reason = f'Si un polinomio se anula en {spoken(a)}, tiene el factor {spoken(x - a)}.'
    lines = [('Factorizar', [way.lim_quotient(top, bottom)], reason)] if (top, bottom) != (above, below) else []
    lines.append(
        (
            'Simplificar',
            [way.lim_of(then) if then.has(x) else L(then)],
            f'{x} se acerca a {spoken(a)} sin llegar: {spoken(x - a)} no es 0 y se puede simplificar.',
        )
    )
    return Move(tuple(lines), then)


def _factored(polynomial, x, extension):
    """A number and a product whose factors lead with a positive coefficient, so that 1 - x and x - 1 cancel."""
    if not polynomial.has(x):
        return polynomial, S.One
    number, factors = factor_list(polynomial, x, *sorted(polynomial.free_symbols - {x}, key=str), **extension)
    return number, Mul(*(base**power for base, power in factors))


def _has_root(f, x):
    return any(power.exp.is_Rational and power.exp.q == 2 and power.has(x) for power in f.atoms(Pow))


def _conjugate(f, way):
    above, below = fraction(f)
    for part in Mul.make_args(above) + Mul.make_args(below):
        if not part.is_Add or not any(_has_root(term, way.x) for term in part.args):
            continue
        if below != 1 and not _goes_to_zero(part, way):
            continue
        roots = [term for term in part.args if _has_root(term, way.x)]
        root = next((term for term in roots if not term.could_extract_minus_sign()), roots[0])
        rest = part - root
        if rest == 0 or _has_root(expand(root**2), way.x):
            continue
        first, second = (rest, root) if root.could_extract_minus_sign() else (root, rest)
        partner = first - second
        squares = f'{_squared(first)} - {_squared(second)}'
        product = expand(first**2) - expand(second**2)
        if part in Mul.make_args(above):
            top, bottom = above / part, below * partner
            shown = rf'\frac{{{_times(top, squares)}}}{{{L(bottom)}}}'
            top, bottom = top * factor(expand(product)), factor(below) * partner
        else:
            top, bottom = above * partner, below / part
            shown = rf'\frac{{{L(top)}}}{{{_times(bottom, squares)}}}'
            top, bottom = factor(above) * partner, bottom * factor(expand(product))
        then = top / bottom
        raw, short = way.lim_quotient(top, bottom), way.lim_of(then)
        reason = f'Arriba y abajo, por {spoken(partner)}. Como (a − b)(a + b) = a² − b², la raíz desaparece.'
        return Move(
            (
                ('Multiplicar por el conjugado', [way.lim(shown)], reason),
                ('Simplificar', [short] if raw == short else [raw, short], ''),
            ),
            then,
        )
    return None


def _cubic_conjugate(f, way):
    """∛u − v, through a³ − b³."""
    above, below = fraction(f)
    for part in Mul.make_args(above):
        roots = [
            term for term in Add.make_args(part) if term.has(way.x) and any(is_odd_root(p) for p in term.atoms(Pow))
        ]
        if not part.is_Add or not roots or not way.a.is_infinite:
            continue
        a, b = roots[0], roots[0] - part
        difference = expand(a**3) - expand(b**3)
        if not difference.is_polynomial(way.x):
            continue
        top, bottom = above / part * difference, below * (a**2 + a * b + b**2)
        reason = 'Con raíces cúbicas se usa a³ − b³ = (a − b)(a² + ab + b²).'
        return Move((('Multiplicar por el conjugado', [way.lim_quotient(top, bottom)], reason),), top / bottom)
    return None


def _squared(term):
    if term.could_extract_minus_sign():
        term = -term
    return L(term**2) if term.is_number or term.is_Symbol else rf'\left({L(term)}\right)^2'


def _times(factor_, shown):
    if factor_ == 1:
        return shown
    return (rf'\left({L(factor_)}\right)' if factor_.is_Add else L(factor_)) + rf'\left({shown}\right)'


ALIKE = (sin, tan, asin, atan, sinh, tanh, asinh)


def _equivalent(part, way):
    """What a factor that tends to 0 behaves like there: sin u like u, 1 - cos u like u²/2."""
    if part.is_Pow and part.exp.is_Integer and part.exp > 0:
        inner = _equivalent(part.base, way)
        return inner and inner**part.exp
    if isinstance(part, ALIKE) and _goes_to_zero(part.args[0], way):
        return part.args[0]
    if isinstance(part, log):
        near = expand(part.args[0] - 1)
        return near if _goes_to_zero(near, way) else None
    if part.is_Add and len(part.args) == 2:
        number = next((term for term in part.args if term.is_number), None)
        if number is None:
            return None
        scale, moving = (part - number).as_coeff_Mul()
        if scale != -number:
            return None
        if isinstance(moving, cos) and _goes_to_zero(moving.args[0], way):
            return -scale * moving.args[0] ** 2 / 2
        if (isinstance(moving, exp) or moving.is_Pow) and not moving.as_base_exp()[0].has(way.x):
            base, power = moving.as_base_exp()
            return scale * power * log(base) if _goes_to_zero(power, way) else None
    return None


NOTABLE = {
    'sin': 'Cerca de 0, sen u y u casi coinciden (en radianes): su cociente tiende a 1.',
    'tan': 'Cerca de 0, tan u y u casi coinciden (en radianes): su cociente tiende a 1.',
    'log': 'ln(1 + u)/u tiende a 1 cuando u tiende a 0.',
    'exp': '(e^u − 1)/u tiende a 1 cuando u tiende a 0.',
    'cos': '(1 − cos u)/u² tiende a 1/2 cuando u tiende a 0.',
    'pow': '(a^u − 1)/u tiende a ln a cuando u tiende a 0.',
}


def _notable_reason(part):
    for kind, name in ((cos, 'cos'), (exp, 'exp'), (log, 'log'), (tan, 'tan'), (sin, 'sin')):
        if isinstance(part, kind) or (
            part.is_Add and any(isinstance(term.as_coeff_Mul()[1], kind) for term in part.args)
        ):
            return NOTABLE[name]
    if part.is_Add:
        return NOTABLE['pow']
    return 'Cerca de 0, esa función de u y u casi coinciden: su cociente tiende a 1.'


def _one_minus_cosine(f, way):
    """(1 - cos u)/u², led back to sin u / u."""
    above, below = fraction(f)
    scale, above = factor_terms(above).as_coeff_Mul()
    if not (above.is_Add and len(above.args) == 2 and not below.is_Add and _equivalent(above, way)):
        return None
    wave = next((part for part in above.args if isinstance(part.as_coeff_Mul()[1], cos)), None)
    if wave is None:
        return None
    if wave.could_extract_minus_sign():
        wave = -wave
    else:
        scale, above = -scale, -above
    angle = wave.args[0]
    ratio = angle / way.x
    rest = below / way.x**2
    if ratio.has(way.x) or rest.has(way.x):
        return None
    outside = '' if scale == 1 else '-' if scale == -1 else L(scale)
    value = scale * ratio**2 / (2 * rest)
    other = f'1+{L(wave)}'
    front = scale / rest
    factor_ = '' if front == 1 else '-' if front == -1 else L(front)
    sine = rf'\left(\frac{{{L(sin(angle))}}}{{{L(way.x)}}}\right)^2\cdot\frac{{1}}{{{other}}}'
    product = rf'\frac{{1-{L(wave**2)}}}{{{_times(below, other)}}}'
    lead = '' if front == 1 else '-' if front == -1 else L(front) + r'\cdot '
    return Move(
        (
            (
                (
                    f'Multiplicar por 1 + cos {spoken(angle)}'
                    if angle.is_Symbol or len(spoken(angle)) < 4
                    else 'Multiplicar por el conjugado'
                ),
                [outside + way.lim(product)],
                'Arriba y abajo. Se busca un seno, para usar el límite notable.',
            ),
            ('Pasar a senos', [f'{factor_}{way.lim(sine)}'], '1 − cos² u = sen² u.'),
            (
                'Límite notable',
                [
                    (
                        rf'{lead}{L(ratio)}^2\cdot\frac{{1}}{{1+1}}'
                        if ratio.is_Integer and ratio > 0
                        else rf'{lead}\left({L(ratio)}\right)^2\cdot\frac{{1}}{{1+1}}'
                    ),
                    L(value),
                ],
                'sen u / u tiende a 1 cuando u tiende a 0.',
            ),
        ),
        value,
    )


def _notable(f, way):
    """A single F(u)/u, up to a constant."""
    above, below = fraction(f)
    for side, sign in ((above, 1), (below, -1)):
        parts = [part for part in Mul.make_args(side) if part.has(way.x) and not part.is_polynomial(way.x)]
        other = below if sign == 1 else above
        if len(parts) != 1 or not other.is_polynomial(way.x):
            continue
        like = _equivalent(parts[0], way)
        if like is None:
            continue
        rate = cancel(f / (parts[0] / like) ** sign)
        if rate.has(way.x):
            continue
        reason = _notable_reason(parts[0].base if parts[0].is_Pow else parts[0])
        pair = (parts[0], like) if sign == 1 else (like, parts[0])
        if rate == 1 or f.is_Add:
            return Move((('Límite notable', ['1'], reason),), S.One)
        if parts[0].is_Add and parts[0].has(cos):
            return None
        if isinstance(like, Mul) and like.has(log) and not parts[0].has(log):
            return Move((('Límite notable', [L(rate)], reason),), rate)
        front = '-' if rate == -1 else L(rate)
        return Move((('Límite notable', [f'{front}{way.lim_quotient(*pair)}', L(rate)], reason),), rate)
    return None


def _equivalents(f, way):
    above, below = fraction(f)
    found = []

    def replace(side):
        parts = []
        for part in Mul.make_args(side):
            like = None if part.is_polynomial(way.x) else _equivalent(part, way)
            if like is not None:
                found.append((part, like))
            parts.append(part if like is None else like)
        return Mul(*parts)

    top, bottom = replace(above), replace(below)
    if not found:
        return None
    then = cancel(top / bottom) if (top / bottom).is_rational_function(way.x) else top / bottom
    raw = way.lim_quotient(top, bottom)
    short = way.lim_of(then) if then.has(way.x) else L(then)
    pairs = ', '.join(f'{spoken(part)} ≈ {spoken(like)}' for part, like in found[:2])
    return Move(
        (
            (
                'Infinitésimos equivalentes',
                [raw] if raw == short else [raw, short],
                f'En un producto o cociente, cada factor que tiende a 0 se cambia por uno equivalente: {pairs}.',
            ),
        ),
        then,
    )


# ∞/∞


def _largest(terms, x):
    """The term that grows most, when the growth of all is known."""
    rates = [growth(term, x) for term in terms]
    if None in rates:
        return None, None
    best = max(range(len(terms)), key=lambda i: order(rates[i]))
    return terms[best], rates[best]


def _divide_by_largest(f, way):
    if not way.a.is_infinite:
        return None
    above, below = fraction(f)
    if below == 1:
        return None
    x = way.x
    top, bottom = (Add.make_args(expand(side) if side.is_polynomial(x) else side) for side in (above, below))
    if len(top) == 1 and len(bottom) == 1 and not _has_root(f, x):
        if not f.is_rational_function(x):
            return None
    largest, rate = _largest(bottom, x)
    if largest is None or any(rate[:EXPONENTIAL]) or rate[LOGARITHM] != 0:
        return None
    if rate[EXPONENTIAL] != 0:
        unit = largest.as_independent(x)[1]
    elif rate[POWER] > 0:
        unit = x ** rate[POWER]
    else:
        return None
    if way.a is S.NegativeInfinity and not f.is_rational_function(x):
        return None
    top = [_over(term, unit, x) for term in top]
    bottom = [_over(term, unit, x) for term in bottom]
    if None in top or None in bottom:
        return None
    then = Add(*top) / Add(*bottom)
    kind = 'la mayor potencia' if rate[EXPONENTIAL] == 0 else 'la exponencial que más crece'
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
        if own[1] == power and own[0].is_Rational and base.is_Rational:
            return constant * Mul(*rest) * (own[0] / base) ** power
        return None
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


def _compare_growth(f, way):
    if way.a is not S.Infinity:
        return None
    above, below = fraction(f)
    top, bottom = growth(above, way.x), growth(below, way.x)
    if top is None or bottom is None or top == bottom:
        return None
    if order(top) < order(bottom):
        value = S.Zero
    else:
        value = S.Infinity * sign_near(f, way)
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


def _turn_around(f, way):
    """x → −∞ becomes x → ∞, where roots and exponentials are easier to handle."""
    if way.a is not S.NegativeInfinity or f.is_rational_function(way.x):
        return None
    forward = Way(way.x, S.Infinity)
    turned = with_positive_radicands(f.subs(way.x, -way.x), forward)
    return Move(
        (
            (
                'Cambiar x por −x'.replace('x', str(way.x)),
                [forward.lim_of(turned)],
                f'Así {way.x} tiende a +∞, y no hay que cuidar signos al entrar en las raíces.',
            ),
        ),
        turned,
        forward,
    )


# Derivatives


def _hopital(f, way):
    if f.has(*JUMPS, Abs, factorial):
        return None
    above, below = fraction(together(f)) if f.is_Add else fraction(f)
    if below == 1:
        return None
    return _derive_both(above, below, way, ())


def _derive_both(above, below, way, before):
    x = way.x
    top, bottom = diff(above, x), diff(below, x)
    if bottom == 0 or (top / bottom).count_ops() > 40 + 2 * (above / below).count_ops():
        return None
    then = top / bottom
    if any(power.exp.is_negative for power in top.atoms(Pow) | bottom.atoms(Pow)):
        then = cancel(together(then)) if then.is_rational_function(x) else factor_terms(together(then))
    raw = way.lim_quotient(top, bottom)
    short = way.lim_of(then) if then.has(x) else L(then)
    return Move(
        (
            *before,
            (
                'Regla de L’Hôpital',
                [raw] if raw == short or not then.has(x) else [raw, short],
                'Con 0/0 o ∞/∞ se puede derivar arriba y abajo por separado. No es la derivada del cociente.',
            ),
        ),
        then,
    )


def _by_taylor(f, way):
    """Where derivatives would grow out of hand: the first term of each series."""
    above, below = fraction(together(f)) if f.is_Add else fraction(f)
    x, a = way.x, way.a
    if a.is_infinite or diff(above, x, 3).count_ops() + diff(below, x, 3).count_ops() < 12:
        return None
    leads, lines = [], []
    for part in (above, below):
        if part.is_polynomial(x):
            leads.append(part)
            continue
        try:
            coefficients = taylor(part, x, a, 8)
        except NoSeries:
            return None
        power = next((k for k, coefficient in enumerate(coefficients) if coefficient != 0), None)
        if power is None:
            return None
        leads.append(coefficients[power] * (x - a) ** power)
        lines.append(f'{spoken(part)} ≈ {spoken(leads[-1])}')
    then = cancel(leads[0] / leads[1])
    shown = [way.lim_quotient(*leads)] + ([way.lim_of(then)] if then.has(x) else [])
    return Move((('Desarrollar en serie', shown, f'Cerca de {spoken(a)}, {" y ".join(lines)}.'),), then)


def _product_as_quotient(f, way):
    if f.has(*JUMPS, Abs, factorial):
        return None
    above, below = fraction(f)
    logs = [part for part in Mul.make_args(above) if part.has(log, acos, atan, asin) and part.has(way.x)]
    if logs:
        top = Mul(*logs)
    else:
        top = next((part for part in Mul.make_args(above) if part.has(way.x) and _goes_to_zero(part, way)), None)
        if top is None:
            return None
    bottom = 1 / (f / top)
    line = (
        'Escribir como cociente',
        [way.lim_quotient(top, bottom)],
        'Multiplicar por algo es dividir entre su inverso. Así 0·∞ pasa a ser 0/0 o ∞/∞.',
    )
    return _derive_both(top, bottom, way, (line,))


def _to_sines(f, way):
    if not f.has(tan, cot, sec, csc):
        return None
    then = f
    for kind, value in (
        (tan, lambda u: sin(u) / cos(u)),
        (cot, lambda u: cos(u) / sin(u)),
        (sec, lambda u: 1 / cos(u)),
        (csc, lambda u: 1 / sin(u)),
    ):
        then = then.replace(kind, value)
    then = together(then)
    return Move((('Pasar a senos y cosenos', [way.lim_of(then)], ''),), then)


# ∞ − ∞


def _common_denominator(f, way):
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


def _join_logarithms(f, way):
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


BY_TABLE = (_conjugate, _one_minus_cosine, _notable, _equivalents)
ZERO, INFINITE, PRODUCT, DIFFERENCE = '0/0', '∞/∞', '0·∞', '∞−∞'

RULES = (
    Rule((ZERO, PRODUCT, INFINITE), _drop_bars),
    Rule((ZERO, INFINITE), _common_denominator),
    Rule((ZERO,), _cancel_factor),
    Rule((DIFFERENCE,), _join_logarithms),
    Rule((ZERO, DIFFERENCE), _conjugate),
    Rule((DIFFERENCE,), _cubic_conjugate),
    Rule((ZERO,), _one_minus_cosine),
    Rule((ZERO, PRODUCT), _notable),
    Rule((ZERO, PRODUCT), _equivalents),
    Rule((INFINITE, DIFFERENCE), _divide_by_largest),
    Rule((INFINITE, PRODUCT, DIFFERENCE), _turn_around),
    Rule((INFINITE, PRODUCT), _compare_growth),
    Rule((PRODUCT, DIFFERENCE), _to_sines),
    Rule((DIFFERENCE,), _common_denominator),
    Rule((ZERO,), _by_taylor),
    Rule((ZERO, INFINITE), _hopital),
    Rule((PRODUCT,), _product_as_quotient),
)
