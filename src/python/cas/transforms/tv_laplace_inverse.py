"""The inverse Laplace transform, by partial fractions and the table read backwards. The moves are added to `told`."""

from sympy import (
    Abs,
    Add,
    DiracDelta,
    Dummy,
    Heaviside,
    I,
    Mul,
    Poly,
    S,
    apart,
    atan,
    cancel,
    cos,
    cosh,
    exp,
    expand,
    factor_list,
    factorial,
    fraction,
    gamma,
    inverse_laplace_transform,
    log,
    radsimp,
    roots,
    simplify,
    sin,
    sinh,
    sqrt,
    together,
)

from tv_board import equal, rows
from tv_core import UserError, current, spoken, step
from tv_core import to_latex as L
from tv_laplace import PATIENCE, laplace_sign
from tv_limit_values import Way
from tv_limits import limit_of
from tv_patience import within


def invert(F, s, t, told):
    """f(t) for F(s)."""
    if not F.has(exp):
        return _undelayed(F, s, t, told)
    delayed = _by_delay(F, s)
    if delayed is None:
        return _unknown(F, s, t, told)
    total = S.Zero
    for delay, part in delayed:
        inner = _undelayed(part, s, t, told)
        total += inner if delay == 0 else inner.subs(t, t - delay) * Heaviside(t - delay)
    told.append(
        step(
            'Segunda traslación',
            equal(laplace_sign(F, True), L(total)),
            'El factor e^(−as) retrasa la función: f(t − a)·u(t − a).',
        )
    )
    return total


def _by_delay(F, s):
    """F as a sum of e^(−as)·G(s): pairs (a, G) in order, or None."""
    delays = {part: Dummy(positive=True) for part in F.atoms(exp) if part.has(s)}
    rates = {letter: -part.args[0] / s for part, letter in delays.items()}
    above, below = fraction(together(F.xreplace(delays)))
    if below.has(*rates) or any(rate.has(s) or not rate.is_nonnegative for rate in rates.values()):
        return None
    if not above.is_polynomial(*rates):
        return None
    found = {}
    for powers, factor_ in Poly(above, *rates).terms():
        delay = sum(power * rate for power, rate in zip(powers, rates.values()))
        found[delay] = cancel(found.get(delay, 0) + factor_ / below)
    return sorted(found.items(), key=lambda item: float(item[0]) if item[0].is_number else 0)


def _undelayed(F, s, t, told):
    if not F.is_rational_function(s):
        return _unknown(F, s, t, told)
    above, below = fraction(cancel(together(F)))
    extension = _needed_roots(below, s)
    number, factors = factor_list(below, s, **extension) if below.has(s) else (below, [])
    product = number * Mul(*(base**power for base, power in factors))
    parts = sorted(
        Add.make_args(apart(above / below, s, **extension)),
        key=lambda part: (part.could_extract_minus_sign(), str(part)),
    )
    if len(parts) > 1:
        if len(factors) > 1 and below.is_Add:
            told.append(step('Factorizar el denominador', equal(L(below), L(product))))
        told.append(
            step(
                'Fracciones parciales' if len(factors) > 1 else 'Separar en fracciones',
                equal(L(above / product), _sum(parts)),
                'El cociente entero no está en la tabla, pero cada fracción sí.',
            )
        )
    entries, total, alone = [], S.Zero, len(parts) == 1 and not told
    for part in parts:
        found, *entry = _fraction_back(part, s, t, told)
        total += found
        if entry[0] not in [why for why, _ in entries]:
            entries.append(entry)
    if alone and len(told) == 0:
        told.append(step('Reconocer la forma', entries[0][1], entries[0][0]))
        entries = []
    told.append(step('Leer la tabla al revés', equal(laplace_sign(F, True), L(total)), _reasons(entries)))
    return total


def _reasons(entries):
    found = [why for why, _ in entries if why]
    return ' '.join(found) if len(' '.join(found)) <= 140 else found[0]


def _sum(parts):
    text = ''
    for part in parts:
        minus = part.could_extract_minus_sign()
        text += (' - ' if text else '-') + L(-part) if minus else (' + ' if text else '') + L(part)
    return text


def _needed_roots(below, s):
    """The square roots that split s⁴ + p·s² + q, as an option for SymPy's factorisation."""
    for base, _ in factor_list(below, s)[1] if below.free_symbols == {s} else ():
        if Poly(base, s).degree() != 4:
            continue
        _, odd, middle, other, last = Poly(base, s).monic().all_coeffs()
        if odd == 0 and other == 0 and last > 0 and sqrt(last).is_rational and 2 * sqrt(last) > middle:
            return {'extension': sqrt(2 * sqrt(last) - middle)}
    return {}


def _fraction_back(part, s, t, told):
    """(f(t), reason, the entry of the table) for one partial fraction."""
    above, below = fraction(together(part))
    if not below.has(s):
        power = max(Poly(part, s).degree(), 0)  # the degree of 0 is −∞
        return (
            part / s**power * (DiracDelta(t, power) if power else DiracDelta(t)),
            'Una constante viene de un impulso.',
            r'\mathcal{L}\{\delta(t)\} = 1',
        )
    _, factors = factor_list(below, s)
    base, power = factors[0] if len(factors) == 1 else (below, 1)
    polynomial = Poly(base, s)
    above = above / cancel(below / base**power)
    if polynomial.degree() > 2 or polynomial.degree() == 2 and power > 2:
        return _by_residues(above, polynomial, power, t, told)
    if polynomial.degree() == 1:
        lead, rest = polynomial.all_coeffs()
        at = -rest / lead
        found = above / lead**power * t ** (power - 1) * exp(at * t) / factorial(power - 1)
        if power == 1 and at == 0:
            return found, '', r'\mathcal{L}\{1\} = \frac{1}{s}'
        if power == 1:
            return (
                found,
                '1/(s − a) es la transformada de e^(at).',
                rf'\mathcal{{L}}\{{e^{{at}}\}} = \frac{{1}}{{s-a}},\quad a = {L(at)}',
            )
        return (
            found,
            'n!/(s − a)^(n+1) es la transformada de tⁿ·e^(at).',
            rf'\mathcal{{L}}\{{t^n e^{{at}}\}} = \frac{{n!}}{{(s-a)^{{n+1}}}},\quad n = {power - 1},\ a = {L(at)}',
        )
    lead, middle, last = polynomial.all_coeffs()
    above, middle, last = above / lead**power, middle / lead, last / lead
    centre, square = -middle / 2, last - middle**2 / 4
    slope, height = (Poly(above, s).all_coeffs() if above.has(s) else [S.Zero, above])[-2:]
    height = height + slope * centre
    rate = sqrt(abs(square) if square.is_negative else square)
    rate = rate.args[0] if isinstance(rate, Abs) else rate
    if power == 2:
        if square.is_negative:
            return _by_residues(above * lead**power, polynomial, power, t, told)
        found = slope * t * sin(rate * t) / (2 * rate) + height * (sin(rate * t) - rate * t * cos(rate * t)) / (
            2 * rate**3
        )
        return (
            exp(centre * t) * found,
            'Un denominador (s² + ω²)² viene de t·sen ωt y t·cos ωt.',
            rf'\mathcal{{L}}\{{t\sin\omega t\}} = \frac{{2\omega s}}{{(s^2+\omega^2)^2}},\quad \omega = {L(rate)}',
        )
    up, along = (sinh, cosh) if square.is_negative else (sin, cos)
    why = 'Un denominador s² + ω² es de un seno o de un coseno. ' + (
        'Sin s en el numerador, es un seno.' if slope == 0 else ''
    )
    if square.is_negative:
        why = 's² − a² es de un seno o un coseno hiperbólico.'
    if centre != 0:
        told.append(
            step(
                'Completar el cuadrado',
                equal(L(base / lead), rf'{L((s - centre) ** 2)} {"-" if square.is_negative else "+"} {L(abs(square))}'),
            )
        )
        why = 'Con s − a en lugar de s, la función lleva el factor e^(at).'
    name, letter = (r'\sinh', 'a') if square.is_negative else (r'\sin', r'\omega')
    top = letter
    if height == 0:
        name, top = name.replace('sin', 'cos'), 's'
    below = f's^2{"-" if square.is_negative else "+"}{letter}^2'
    entry = rf'\mathcal{{L}}\{{{name} {letter} t\}} = \frac{{{top}}}{{{below}}},\quad {letter} = {L(rate)}'
    found = exp(centre * t) * (slope * along(rate * t) + height / rate * up(rate * t))
    return expand(found) if centre == 0 else found, why.strip(), entry


def _by_residues(above, base, power, t, told):
    """The same as `_fraction_back` for above/base^power, pole by pole. Past degree 2 the poles are decimals."""
    s, is_exact = base.gen, base.degree() == 2
    if base.free_symbols != {s}:
        raise UserError(f'No encontré las raíces de {spoken(base.as_expr())}: prueba con números.')
    poles = list(roots(base)) if is_exact else base.nroots(n=30, maxsteps=500)
    shown = radsimp if is_exact else (lambda number: number.evalf(10))
    found, lines = S.Zero, []
    for pole in poles:
        decay, turn = (shown(part) for part in pole.as_real_imag())
        if turn < 0:
            continue
        sign = '=' if is_exact else r'\approx'
        lines.append(f's {sign} {L(decay)}' + (rf' \pm {L(turn * I)}' if turn else ''))
        rest = above / (base.LC() * Mul(*(s - other for other in poles if other != pole))) ** power
        for k in range(power):
            weight = rest.diff(s, power - 1 - k).subs(s, pole) / factorial(k) / factorial(power - 1 - k)
            real, imaginary = (shown(part) for part in expand(weight).as_real_imag())
            wave = 2 * real * cos(turn * t) - 2 * imaginary * sin(turn * t) if turn else real
            found += t**k * exp(decay * t) * wave
    told.append(step('Hallar los polos', rows(*lines), f'Son las raíces de {spoken(base.as_expr())}.'))
    if not is_exact:
        current.warnings.append('Los polos son valores aproximados, y con ellos el resultado.')
    return found, 'Cada polo a aporta su residuo por e^(at); dos conjugados, un seno y un coseno.', ''


def _unknown(F, s, t, told):
    """Beyond the table: powers of s that are not whole, logarithms and arctangents, and what SymPy knows."""
    number, moving = F.as_independent(s, as_Add=False)
    if moving.is_Pow and moving.base == s and moving.exp.is_negative:
        found = number * t ** (-moving.exp - 1) / gamma(-moving.exp)
        told.append(
            step(
                'Leer la tabla al revés',
                equal(laplace_sign(F, True), L(found)),
                'Γ(p)/s^p es la transformada de t^(p−1).',
            )
        )
        return found
    if isinstance(moving, atan) and not (moving.args[0] * s).has(s):
        found = number * sin(moving.args[0] * s * t) / t
        told.append(
            step(
                'Leer la tabla al revés',
                equal(laplace_sign(F, True), L(found)),
                'arctan(a/s) es la transformada de sen(at)/t.',
            )
        )
        return found
    if F.has(log, atan) and F.diff(s).is_rational_function(s) and limit_of(F, Way(s, S.Infinity)) == 0:
        slope = cancel(-F.diff(s))
        told.append(
            step('Derivar', equal(r'-F^{\prime}(s)', L(slope)), 'Queda una fracción: es la transformada de t·f(t).')
        )
        found = _undelayed(slope, s, t, told) / t
        told.append(step('Dividir entre t', equal(laplace_sign(F, True), L(found))))
        return found
    found = within(PATIENCE, lambda: inverse_laplace_transform(F, s, t))
    if (
        found is None
        or found.func.__name__ == 'InverseLaplaceTransform'
        or found.atoms(inverse_laplace_transform)
        or found.has(I)
    ):
        raise UserError(f'No conozco ninguna función cuya transformada sea {spoken(F)}.')
    found = simplify(found.subs(Heaviside(t), 1))
    told.append(
        step(
            'Resultado sin deducción',
            equal(laplace_sign(F, True), L(found)),
            'No está en la tabla de clase: se da sin deducirla.',
        )
    )
    return found
