"""The Fourier transform F(ω) = ∫ f(t) e^(−iωt) dt, by the table and its properties."""

import cmath

from sympy import (
    Abs,
    Add,
    DiracDelta,
    Heaviside,
    I,
    Mul,
    Poly,
    S,
    cos,
    diff,
    exp,
    expand,
    factor,
    factor_terms,
    fourier_transform,
    fraction,
    pi,
    simplify,
    sign,
    sin,
    sqrt,
)

from tv_board import equal
from tv_core import UserError, spoken, step, sym, value_at
from tv_core import to_latex as L
from tv_forms import effort
from tv_integral_moves import bracketed
from tv_laplace import NoConvergence, table_form
from tv_laplace import transform as laplace
from tv_patience import within

PATIENCE = 5  # seconds for what SymPy knows beyond this table


def transform(f, t, w, told):
    """F(ω) for f(t), with the moves in `told`."""
    pulse = _pulse(f, t, w, told)
    if pulse is not None:
        return pulse
    if f.has(sin, cos) and not f.has(exp, Heaviside, DiracDelta):
        f = _in_sums(f, t, told)
    terms = Add.make_args(expand(f, power_exp=False))
    total, parts = S.Zero, []
    for term in terms:
        number, moving = term.as_independent(t, as_Add=False)
        parts.append(number * _one(moving, t, w, told))
        total += parts[-1]
    total = _tidy(total, w)
    if len(terms) > 1 or total != parts[0] or terms[0].as_independent(t, as_Add=False)[0] != 1:
        told.append(
            step(
                'Sumar' if len(terms) > 1 else 'Sacar el número',
                equal(_sign(f), L(total)),
                'La transformada es lineal: las sumas y los números que multiplican se conservan.',
            )
        )
    return total


def _sign(f):
    return rf'\mathcal{{F}}\left\{{{L(f)}\right\}}'


def _tidy(total, w):
    """Pairs of e^(iaω) and e^(−iaω) as sines and cosines."""
    if sum(part.has(w) and part.has(I) for part in total.atoms(exp)) < 2 or total.has(DiracDelta):
        return total
    real = simplify(expand(total.rewrite(exp, cos)))
    return real if real.count_ops() <= total.count_ops() else total


def _in_sums(f, t, told):
    """cos² 2t as (1 + cos 4t)/2."""
    plain = table_form(f, t)
    if plain != f and expand(f) != plain:
        told.append(step('Pasar a sumas', equal(L(f), L(plain)), 'En la tabla solo hay senos y cosenos sueltos.'))
    return plain


def _pulse(f, t, w, told):
    """The integral itself, piece by piece, of what is made of polynomials and 0 outside an interval."""
    turns = [part.args[0] for part in f.atoms(Heaviside, Abs, sign)]
    if not f.has(Heaviside) or f.free_symbols != {t} or not all(u.is_polynomial(t) and Poly(u, t).degree() == 1 for u in turns):
        return None
    places = sorted({-u.coeff(t, 0) / u.coeff(t, 1) for u in map(expand, turns)})

    def plain(at):
        sides = {part: sign(part.args[0].subs(t, at)) for part in f.atoms(Heaviside, Abs, sign)}
        return expand(
            f.xreplace(
                {
                    part: (1 + side) / 2 if isinstance(part, Heaviside) else side * part.args[0] if isinstance(part, Abs) else side
                    for part, side in sides.items()
                }
            )
        )

    if plain(places[0] - 1) != 0 or plain(places[-1] + 1) != 0:
        return None
    pieces = [(plain((a + b) / 2), a, b) for a, b in zip(places, places[1:])]
    pieces = [piece for piece in pieces if piece[0] != 0]
    if not pieces or not all(g.is_polynomial(t) for g, _, _ in pieces):
        return None
    total = S.Zero
    for g, a, b in pieces:
        # By parts again and again, until nothing is left of the polynomial.
        whole = sum(diff(g, t, k) / (I * w) ** (k + 1) for k in range(Poly(g, t).degree() + 1))
        total += whole.subs(t, a) * exp(-I * w * a) - whole.subs(t, b) * exp(-I * w * b)
    total = expand(total)
    power = max(Poly(g, t).degree() for g, _, _ in pieces) + 1
    forms = [expand(total * w**power) / w**power, factor_terms(total), factor(total), factor_terms(simplify(expand(total.rewrite(exp, cos))))]
    waves = total.atoms(exp)
    found = min(forms, key=lambda form: (form.has(I), not form.atoms(exp) <= waves, effort(form)))
    body = ' + '.join(rf'\int_{{{L(a)}}}^{{{L(b)}}} {bracketed(g)} e^{{-i {L(w)} {L(t)}}}\,d{L(t)}' for g, a, b in pieces)
    told.append(step('Plantear la integral', equal(_sign(f), body), 'Fuera de ahí la función vale 0.'))
    told.append(step('Integrar', equal('', L(found)), 'Las potencias de t bajan al integrar por partes.' if f.has(t) and any(g.has(t) for g, _, _ in pieces) else None))
    return found


def _one(g, t, w, told):
    for rule in (
        _constant,
        _impulse,
        _half_line,
        _gaussian,
        _two_sided,
        _bell,
        _wave,
        _sinc,
        _sign_function,
        _times_power,
        _modulated,
    ):
        found = rule(g, t, w, told)
        if found is not None:
            value, title, why = found
            told.append(step(title, equal(_sign(g), L(value)), why))
            return value
    if any(abs(value_at(g, {t: end}) or 0) > 1e3 for end in (-60.0, 60.0)):
        raise NoConvergence(f'La integral no converge: {spoken(g)} no se apaga en los dos sentidos.')
    k = sym('k')
    found = within(PATIENCE, lambda: fourier_transform(g, t, k))
    if found is None or found.func.__name__ == 'FourierTransform' or found.has(fourier_transform):
        raise UserError(f'No conozco la transformada de Fourier de {spoken(g)}.')
    value = simplify(found.subs(k, w / (2 * pi)))
    told.append(
        step('Resultado sin deducción', equal(_sign(g), L(value)), 'No está en la tabla de clase: se da sin deducirla.')
    )
    return value


def _constant(g, t, w, told):
    return (
        (2 * pi * DiracDelta(w), 'Transformada de 1', 'Una constante solo tiene frecuencia 0: un impulso en ω = 0.')
        if g == 1
        else None
    )


def _impulse(g, t, w, told):
    if not isinstance(g, DiracDelta) or expand(g.args[0] - t).has(t):
        return None
    return exp(-I * w * expand(t - g.args[0])), 'Impulso', 'La integral solo recoge el valor de e^(−iωt) en el impulso.'


def _half_line(g, t, w, told):
    """h(t)·u(t − a) with h dying out: a Laplace transform at s = iω."""
    jump = next((part for part in Mul.make_args(g) if isinstance(part, Heaviside)), None)
    if jump is None or expand(jump.args[0] - t).has(t):
        return None
    at, rest = expand(t - jump.args[0]), g / jump
    if rest == 1:
        return (
            exp(-I * w * at) / (I * w) + pi * DiracDelta(w),
            'Escalón',
            'El escalón no se apaga: aporta también un impulso en ω = 0.',
        )
    far = value_at(rest, {t: 200.0})
    if far is None or abs(far) > 1e-3:
        return None
    s = sym('s')
    found = exp(-I * w * at) * laplace(expand(rest.subs(t, t + at)), t, s, []).subs(s, I * w)
    return found, 'Función de un solo lado', 'Como es 0 antes del escalón, es su transformada de Laplace con s = iω.'


def _gaussian(g, t, w, told):
    """e^(−at² + bt + c)."""
    if not isinstance(g, exp) or not g.args[0].is_polynomial(t) or Poly(g.args[0], t).degree() != 2:
        return None
    a, b, c = Poly(-g.args[0], t).all_coeffs()
    if not a.is_positive:
        return None
    return (
        sqrt(pi / a) * exp(expand((b + I * w) ** 2 / (4 * a) - c)),
        'Transformada de la gaussiana',
        'Al completar el cuadrado en el exponente queda otra gaussiana: cuanto más estrecha es una, más ancha es la otra.',
    )


def _two_sided(g, t, w, told):
    """e^(−a|t − b|)."""
    if not isinstance(g, exp):
        return None
    rate, bars = (-g.args[0]).as_independent(t, as_Add=False)
    if not isinstance(bars, Abs) or not rate.is_positive or expand(bars.args[0] - t).has(t):
        return None
    shift = expand(t - bars.args[0])
    return (
        exp(-I * w * shift) * 2 * rate / (rate**2 + w**2),
        'Exponencial de dos lados',
        'Se integra por separado antes y después del pico.',
    )


def _bell(g, t, w, told):
    """1/(t² + bt + c), always positive."""
    above, below = fraction(g)
    if above.has(t) or not below.is_polynomial(t) or Poly(below, t).degree() != 2:
        return None
    lead, middle, last = Poly(below, t).all_coeffs()
    square = last / lead - (middle / lead) ** 2 / 4
    if not square.is_positive:
        return None
    rate, shift = sqrt(square), -middle / (2 * lead)
    return (
        above / lead * exp(-I * w * shift) * pi / rate * exp(-rate * Abs(w)),
        'Dualidad',
        'Es la pareja de e^(−a|t|): la tabla se lee al revés, cambiando t por ω.',
    )


def _wave(g, t, w, told):
    if not isinstance(g, (sin, cos)):
        return None
    rate = g.args[0] / t
    if rate.has(t):
        return None
    if isinstance(g, cos):
        value = pi * (DiracDelta(w - rate) + DiracDelta(w + rate))
    else:
        value = I * pi * (DiracDelta(w + rate) - DiracDelta(w - rate))
    return value, 'Onda pura', 'Una sola frecuencia: dos impulsos, en ω y en −ω.'


def _sinc(g, t, w, told):
    if not isinstance(expand(g * t), sin) or (expand(g * t).args[0] / t).has(t):
        return None
    rate = expand(g * t).args[0] / t
    return pi * (Heaviside(w + rate) - Heaviside(w - rate)), 'Dualidad', 'Es la pareja del pulso rectangular.'


def _sign_function(g, t, w, told):
    return (2 / (I * w), 'Función signo', '') if g == sign(t) else None


def _times_power(g, t, w, told):
    """tⁿ·h(t): iⁿ times the n-th derivative."""
    power = next(
        (
            part
            for part in Mul.make_args(g)
            if part == t or part.is_Pow and part.base == t and part.exp.is_Integer and part.exp > 0
        ),
        None,
    )
    if power is None:
        return None
    n = int(power.as_base_exp()[1])
    inner = _one(g / power, t, w, told)
    if inner.has(Abs, DiracDelta):
        return None
    return (
        I**n * diff(inner, w, n),
        'Multiplicar por t' if n == 1 else f'Multiplicar por {spoken(t**n)}',
        'Cada factor t deriva la transformada y la multiplica por i.',
    )


def _modulated(g, t, w, told):
    """h(t)·cos(at) or h(t)·sin(at)."""
    wave = next(
        (part for part in Mul.make_args(g) if isinstance(part, (sin, cos)) and not (part.args[0] / t).has(t)), None
    )
    if wave is None or wave == g:
        return None
    rate = wave.args[0] / t
    inner = _one(g / wave, t, w, told)
    low, high = inner.subs(w, w - rate), inner.subs(w, w + rate)
    value = (low + high) / 2 if isinstance(wave, cos) else (low - high) / (2 * I)
    return value, 'Modulación', 'Multiplicar por una onda reparte el espectro entre ω − a y ω + a.'


def strays(f, t, found, w):
    """Whether the integral, added up numerically at one frequency, speaks against the transform."""
    if (
        found.has(DiracDelta)
        or f.has(DiracDelta)
        or any(abs(value_at(f, {t: end}) or 0) > 1e-7 for end in (-30.0, 30.0))
    ):
        return False
    frequency, parts, total = 0.7, 1500, 0
    width = 60 / parts
    for i in range(parts):
        point = -30 + (i + 0.5) * width
        value = value_at(f, {t: point})
        if value is None:
            return False
        total += value * cmath.exp(-1j * frequency * point) * width
    expected = value_at(found, {w: frequency})
    return expected is not None and abs(expected - total) > 0.02 * max(1, abs(total))
