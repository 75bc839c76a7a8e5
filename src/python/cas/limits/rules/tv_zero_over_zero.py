"""The moves that undo 0/0 by algebra and by the notable limits."""

from sympy import (
    Abs,
    Add,
    Mul,
    Pow,
    S,
    asin,
    asinh,
    atan,
    cancel,
    cos,
    count_ops,
    exp,
    expand,
    factor,
    factor_list,
    factor_terms,
    fraction,
    log,
    signsimp,
    sin,
    sinh,
    tan,
    tanh,
    together,
)

from tv_core import spoken
from tv_core import to_latex as L
from tv_limit_moves import Move, goes_to_zero, has_root, quotient
from tv_limit_values import sign_near
from tv_values import is_odd_root

NOTABLE_LIMIT = 'Límite notable'


def drop_bars(f, way):
    bars = [
        part for part in f.atoms(Abs) if part.has(way.x) and (way.a.is_infinite or goes_to_zero(part.args[0], way))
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


def cancel_factor(f, way):
    above, below = fraction(together(f))
    x, a = way.x, way.a
    if not (above.is_polynomial(x) and below.is_polynomial(x)) or a.is_infinite:
        return None
    extension = {'extension': a} if a.is_algebraic and not a.is_rational else {}
    (first, top), (second, bottom) = _factored(above, x, extension), _factored(below, x, extension)
    then = top / bottom * first / second
    top, bottom = (
        Mul(number, part, evaluate=False) if number != 1 else part for number, part in ((first, top), (second, bottom))
    )
    if then == f and top == above and bottom == below:
        return None
    gap = f'{x} − {a}' if a.is_Symbol else spoken(x - a)
    reason = f'Si un polinomio se anula en {spoken(a)}, tiene el factor {gap}.'
    lines = [('Factorizar', [way.lim_quotient(top, bottom)], reason)] if (top, bottom) != (above, below) else []
    lines.append(
        (
            'Simplificar',
            [way.lim_of(then) if then.has(x) else L(then)],
            f'{x} se acerca a {spoken(a)} sin llegar: {gap} no es 0 y se puede simplificar.',
        )
    )
    return Move(tuple(lines), then)


def _factored(polynomial, x, extension):
    """A number and a product whose factors lead with a positive coefficient, so that 1 - x and x - 1 cancel."""
    if not polynomial.has(x):
        return polynomial, S.One
    number, factors = factor_list(polynomial, x, *sorted(polynomial.free_symbols - {x}, key=str), **extension)
    return number, Mul(*(base**power for base, power in factors))


def by_conjugate(f, way):
    above, below = fraction(f)
    for part in Mul.make_args(above) + Mul.make_args(below):
        if not part.is_Add or not any(has_root(term, way.x) for term in part.args):
            continue
        if below != 1 and not goes_to_zero(part, way):
            continue
        roots = [term for term in part.args if has_root(term, way.x)]
        root = next((term for term in roots if not term.could_extract_minus_sign()), roots[0])
        rest = part - root
        if rest == 0 or has_root(expand(root**2), way.x):
            continue
        first, second = (rest, root) if root.could_extract_minus_sign() else (root, rest)
        partner = first - second
        squares = f'{_squared(first)} - {_squared(second)}'
        product = expand(first**2) - expand(second**2)
        if has_root(product, way.x) and not (part.is_algebraic_expr(way.x) and _is_next(product, way)):
            continue
        if part in Mul.make_args(above):
            top, bottom = above / part, below * partner
            shown = rf'\frac{{{_times(top, squares)}}}{{{L(bottom)}}}'
            top, bottom = top * factor(expand(product)), factor(below) * partner
        else:
            top, bottom = above * partner, below / part
            shown = rf'\frac{{{L(top)}}}{{{_times(bottom, squares)}}}'
            top, bottom = factor(above) * partner, bottom * factor(expand(product))
        # Written alike, 1 - x and x - 1 cancel.
        then = min(top / bottom, signsimp(top / bottom), key=count_ops)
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


def _is_next(product, way):
    """Whether one more conjugate frees it of roots. Where a root stands in several terms, there would always be another."""
    sums = [part for part in Mul.make_args(factor(product)) if part.is_Add]
    return all(sum(has_root(term, way.x) for term in part.args) < 2 for part in sums)


def cubic_conjugate(f, way):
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


ALIKE = {sin: 'sen', tan: 'tan', asin: 'arcsen', atan: 'arctan', sinh: 'senh', tanh: 'tanh', asinh: 'arcsenh'}


def _equivalent(part, way):
    """What a factor that tends to 0 behaves like there: sin u like u, 1 - cos u like u²/2."""
    if part.is_Pow and part.exp.is_Integer and part.exp > 0:
        inner = _equivalent(part.base, way)
        return inner and inner**part.exp
    if part.func in ALIKE and goes_to_zero(part.args[0], way):
        return part.args[0]
    if isinstance(part, log):
        near = expand(part.args[0] - 1)
        return near if goes_to_zero(near, way) else None
    if part.is_Add and len(part.args) == 2:
        number = next((term for term in part.args if term.is_number), None)
        if number is None:
            return None
        scale, moving = (part - number).as_coeff_Mul()
        if scale != -number:
            return None
        if isinstance(moving, cos) and goes_to_zero(moving.args[0], way):
            return -scale * moving.args[0] ** 2 / 2
        if (isinstance(moving, exp) or moving.is_Pow) and not moving.as_base_exp()[0].has(way.x):
            base, power = moving.as_base_exp()
            return scale * power * log(base) if goes_to_zero(power, way) else None
    return None


NOTABLE = {
    'log': 'ln(1 + u)/u tiende a 1 cuando u tiende a 0.',
    'exp': '(e^u − 1)/u tiende a 1 cuando u tiende a 0.',
    'cos': '(1 − cos u)/u² tiende a 1/2 cuando u tiende a 0.',
    'pow': '(a^u − 1)/u tiende a ln a cuando u tiende a 0.',
}


def _notable_reason(part):
    if part.func in ALIKE:
        unit = ' (en radianes)' if isinstance(part, (sin, tan)) else ''
        return f'Cerca de 0, {ALIKE[part.func]} u y u casi coinciden{unit}: su cociente tiende a 1.'
    for kind, name in ((cos, 'cos'), (exp, 'exp'), (log, 'log')):
        if isinstance(part, kind) or (
            part.is_Add and any(isinstance(term.as_coeff_Mul()[1], kind) for term in part.args)
        ):
            return NOTABLE[name]
    return NOTABLE['pow']


def one_minus_cosine(f, way):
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
                NOTABLE_LIMIT,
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


def by_notable_limit(f, way):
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
            return Move(((NOTABLE_LIMIT, ['1'], reason),), S.One)
        if parts[0].is_Add and parts[0].has(cos):
            return None
        if isinstance(like, Mul) and like.has(log) and not parts[0].has(log):
            return Move(((NOTABLE_LIMIT, [L(rate)], reason),), rate)
        front = '-' if rate == -1 else L(rate)
        return Move(((NOTABLE_LIMIT, [f'{front}{way.lim_quotient(*pair)}', L(rate)], reason),), rate)
    return None


def by_equivalents(f, way):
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


def join_roots(f, way):
    """√a/√b as √(a/b), where a and b have a factor in common."""
    constant, moving = f.as_independent(way.x, as_Add=False)
    parts = Mul.make_args(moving)
    orders = {part.exp.q if part.is_Pow and part.exp.is_Rational else 1 for part in parts}
    if len(parts) < 2 or orders != {2} or not all(part.base.is_rational_function(way.x) for part in parts):
        return None
    inside = factor(cancel(Mul(*(part.base ** (2 * part.exp) for part in parts))))
    then = constant * Pow(inside, S.Half)
    why = 'Un cociente de raíces es la raíz del cociente.'
    return Move((('Reunir las raíces', [way.lim_of(then) if then.has(way.x) else L(then)], why),), then)
