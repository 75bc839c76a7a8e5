"""The Laplace transform and its inverse, by the table and the properties taught in class.

`transform(f, t, s, told)` and `invert(F, s, t, told)` add the moves that they make to the list `told`.
"""

import math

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
    diff,
    exp,
    expand,
    factor,
    factor_list,
    factorial,
    fraction,
    gamma,
    inverse_laplace_transform,
    laplace_transform,
    log,
    oo,
    simplify,
    sin,
    sinh,
    sqrt,
    together,
)
from sympy.simplify.fu import TR8

from tv_board import equal
from tv_core import UserError, spoken, step, value_at
from tv_core import to_latex as L
from tv_patience import within

PATIENCE = 5  # seconds for what SymPy knows beyond this table


def laplace_sign(f, inverse=False):
    return rf'\mathcal{{L}}{"^{-1}" if inverse else ""}\left\{{{L(f)}\right\}}'


# Forward. Each rule takes g(t) and gives G(s), or None when it does not fit.


def transform(f, t, s, told):
    """F(s) for f(t), with the moves in `told`: the parts first, then what joins them."""
    typed, f = f, _table_form(f, t)
    if f != typed and f.has(sin, cos) and expand(typed) != f:
        told.append(
            step('Pasar a sumas', equal(L(typed), L(f)), 'En la tabla solo hay senos y cosenos de ωt, sueltos.')
        )
    terms = Add.make_args(f)
    if len(terms) > 1:
        found = []
        for term in terms:
            number, moving = term.as_independent(t, as_Add=False)
            found.append(number * _one(moving, t, s, told, whole=False))
        total = Add(*found)
        told.append(
            step(
                'Sumar',
                equal(laplace_sign(f), L(total)),
                'La transformada es lineal: las sumas y los números que multiplican se conservan.',
            )
        )
        return total
    number, moving = f.as_independent(t, as_Add=False)
    found = _one(moving, t, s, told, whole=number == 1)
    if number != 1:
        found = found * number
        told.append(step('Sacar el número', equal(laplace_sign(f), L(found)), 'La transformada es lineal.'))
    return found


def _table_form(f, t):
    """Everything multiplied out, sin(ωt + φ) and products of waves as sums; what a step switches on stays in one piece."""
    found = S.Zero
    for term in Add.make_args(f):
        if any(isinstance(part, Heaviside) for part in Mul.make_args(term)):
            found += term
            continue
        term = expand(term.replace(lambda part: isinstance(part, (sin, cos)), lambda wave: _without_phase(wave, t)))
        if any(sum(_wave_power(part, t) for part in Mul.make_args(piece)) > 1 for piece in Add.make_args(term)):
            term = expand(TR8(term))
        found += term
    return found


def _without_phase(wave, t):
    phase, moving = expand(wave.args[0]).as_independent(t, as_Add=True)
    if phase == 0 or moving == 0:
        return wave
    other = cos if isinstance(wave, sin) else sin
    sign = 1 if isinstance(wave, sin) else -1
    return wave.func(moving) * cos(phase) + sign * other(moving) * sin(phase)


def _wave_power(part, t):
    base, power = (part.base, part.exp) if part.is_Pow and part.exp.is_Integer and part.exp > 0 else (part, 1)
    return int(power) if isinstance(base, (sin, cos)) and base.has(t) else 0


def _one(g, t, s, told, whole):
    """The transform of one term without a numerical factor."""
    for rule in (_impulse, _delayed, _from_table, _shifted, _times_power, _over_t):
        found = rule(g, t, s, told, whole)
        if found is not None:
            return found
    rates = [math.log(abs(value_at(g, {t: at}) or 1)) / at for at in (8.0, 16.0)]
    if rates[1] > 1.5 * rates[0] > 1.5:
        raise UserError(f'La integral no converge: {spoken(g)} crece más que cualquier exponencial.')
    found = within(PATIENCE, lambda: laplace_transform(g, t, s, noconds=True))
    if found is None or found.has(laplace_transform) or found.func.__name__ == 'LaplaceTransform' or found.has(oo):
        raise UserError(f'No conozco la transformada de Laplace de {spoken(g)}.')
    found = simplify(found)
    told.append(
        step(
            'Resultado sin deducción',
            equal(laplace_sign(g), L(found)),
            'No está en la tabla de clase: se da sin deducirla.',
        )
    )
    return found


TABLE = (
    # name, what the textbook calls it, its general formula
    ('1', 'Transformada de 1', r'\mathcal{L}\{1\} = \frac{1}{s}', ''),
    ('t', 'Transformada de t', r'\mathcal{L}\{t\} = \frac{1}{s^2}', ''),
    ('power', 'Transformada de una potencia', r'\mathcal{L}\{t^n\} = \frac{n!}{s^{n+1}}', 'n'),
    ('exp', 'Transformada de la exponencial', r'\mathcal{L}\{e^{at}\} = \frac{1}{s-a}', 'a'),
    ('sin', 'Transformada del seno', r'\mathcal{L}\{\sin\omega t\} = \frac{\omega}{s^2+\omega^2}', 'ω'),
    ('cos', 'Transformada del coseno', r'\mathcal{L}\{\cos\omega t\} = \frac{s}{s^2+\omega^2}', 'ω'),
    ('sinh', 'Seno hiperbólico', r'\mathcal{L}\{\sinh at\} = \frac{a}{s^2-a^2}', 'a'),
    ('cosh', 'Coseno hiperbólico', r'\mathcal{L}\{\cosh at\} = \frac{s}{s^2-a^2}', 'a'),
    ('root', 'Potencia no entera', r'\mathcal{L}\{t^p\} = \frac{\Gamma(p+1)}{s^{p+1}}', 'p'),
)


def _entry(g, t, s):
    """(name in the table, its parameter, the transform), or None."""
    if g == 1:
        return '1', None, 1 / s
    if g == t:
        return 't', None, 1 / s**2
    if g.is_Pow and g.base == t and g.exp.is_number and g.exp > -1:
        kind = 'power' if g.exp.is_Integer else 'root'
        return kind, g.exp, gamma(g.exp + 1) / s ** (g.exp + 1)
    if isinstance(g, exp) or g.is_Pow and not g.base.has(t):
        base, power = g.as_base_exp()
        rate = expand(power * (log(base) if base != S.Exp1 else 1)) / t
        return None if rate.has(t) else ('exp', rate, 1 / (s - rate))
    if isinstance(g, (sin, cos, sinh, cosh)):
        rate = g.args[0] / t
        if expand(rate).has(t):
            return None
        square = s**2 + rate**2 if isinstance(g, (sin, cos)) else s**2 - rate**2
        return g.func.__name__, rate, (rate if isinstance(g, (sin, sinh)) else s) / square
    return None


def _from_table(g, t, s, told, whole):
    entry = _entry(g, t, s)
    if entry is None:
        return None
    name, value, found = entry
    _, title, formula, letter = next(row for row in TABLE if row[0] == name)
    if not whole or value is None:
        told.append(step(title, equal(laplace_sign(g), L(found))))
        return found
    why = 'Es de la tabla. Sale de integrar e^(−st)·f(t) entre 0 e ∞, con s bastante grande.'
    told.append(step(title, formula, why))
    told.append(step(f'Sustituir {letter} = {spoken(value)}', equal(laplace_sign(g), L(found))))
    return found


def _impulse(g, t, s, told, whole):
    """δ(t − a)·h(t)."""
    delta = next((part for part in Mul.make_args(g) if isinstance(part, DiracDelta)), None)
    if delta is None:
        return None
    at = expand(t - delta.args[0])
    if at.has(t) or at.is_negative:
        return None
    order = delta.args[1] if len(delta.args) > 1 else 0
    if order != 0 and (g / delta).has(t):
        return None
    found = exp(-at * s) * s**order * (g / delta).subs(t, at)
    told.append(
        step('Impulso', equal(laplace_sign(g), L(found)), f'El impulso solo deja el valor en t = {spoken(at)}.')
    )
    return found


def _delayed(g, t, s, told, whole):
    """u(t − a)·h(t): e^(−as) times the transform of h(t + a)."""
    jump = next((part for part in Mul.make_args(g) if isinstance(part, Heaviside)), None)
    if jump is None:
        return None
    at = expand(t - jump.args[0])
    if at.has(t):
        return None
    rest = g / jump
    if at.is_nonpositive:
        return transform(rest, t, s, told)
    moved = expand(rest.subs(t, t + at), trig=rest.has(sin, cos))
    inner = transform(moved, t, s, told)
    found = exp(-at * s) * inner
    told.append(
        step(
            'Segunda traslación',
            equal(laplace_sign(g), L(found)),
            f'Retrasar una función a unidades multiplica su transformada por e^(−as); aquí a = {spoken(at)}.',
        )
    )
    return found


def _shifted(g, t, s, told, whole):
    """e^(at)·h(t): the transform of h at s − a."""
    for part in Mul.make_args(g):
        if part == g or not (isinstance(part, exp) or part.is_Pow and not part.base.has(t)):
            continue
        entry = _entry(part, t, s)
        if entry is None:
            continue
        rate = entry[1]
        inner = _one(g / part, t, s, told, False)
        found = inner.subs(s, s - rate)
        told.append(
            step(
                'Primera traslación',
                equal(laplace_sign(g), L(found)),
                f'Multiplicar por e^(at) cambia s por s − a; aquí a = {spoken(rate)}.',
            )
        )
        return found
    return None


def _times_power(g, t, s, told, whole):
    """tⁿ·h(t): (−1)ⁿ times the n-th derivative."""
    power = next(
        (
            part
            for part in Mul.make_args(g)
            if part == t or part.is_Pow and part.base == t and part.exp.is_Integer and part.exp > 0
        ),
        None,
    )
    if power is None or power == g:
        return None
    n = int(power.as_base_exp()[1])
    inner = _one(g / power, t, s, told, False)
    found = (
        factor((-1) ** n * diff(inner, s, n))
        if inner.is_rational_function(s)
        else simplify((-1) ** n * diff(inner, s, n))
    )
    formula = r'-F^{\prime}(s)' if n == 1 else rf'{"-" if n % 2 else ""}F^{{({n})}}(s)'
    told.append(
        step(
            'Multiplicar por t' if n == 1 else f'Multiplicar por {spoken(t**n)}',
            equal(laplace_sign(g), formula, L(found)),
            'Cada factor t deriva la transformada y le cambia el signo.',
        )
    )
    return found


def _over_t(g, t, s, told, whole):
    """sin(at)/t."""
    if isinstance(expand(g * t), sin):
        rate = expand(g * t).args[0] / t
        if not rate.has(t):
            found = atan(rate / s)
            told.append(
                step(
                    'Dividir entre t',
                    equal(laplace_sign(g), r'\int_s^{\infty}F(u)\,du', L(found)),
                    'Dividir entre t integra la transformada desde s hasta ∞.',
                )
            )
            return found
    return None


def strays(f, t, found, s):
    """Whether the integral, added up numerically at one s, speaks against the transform."""
    far = value_at(f, {t: 30.0})
    if f.has(DiracDelta) or far is None:
        return False
    at = 1.5 + max(0, math.log(abs(far) + 1) / 30)
    parts, end, total = 800, 24 / (at - max(0, math.log(abs(far) + 1) / 30)), 0
    for i in range(parts):
        point = (i + 0.5) * end / parts
        value = value_at(f, {t: point})
        if value is None:
            return False
        total += value * math.exp(-at * point) * end / parts
    expected = value_at(found, {s: at})
    return expected is not None and abs(expected - total) > 0.02 * max(0.1, abs(total))


# Inverse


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
    above, below = fraction(together(F.subs(delays)))
    if below.has(*rates) or any(rate.has(s) or not rate.is_nonnegative for rate in rates.values()):
        return None
    if not above.is_polynomial(*rates):
        return None
    found = {}
    for powers, factor_ in Poly(above, *rates).terms():
        delay = sum(power * rate for power, rate in zip(powers, rates.values()))
        found[delay] = found.get(delay, 0) + factor_ / below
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
    polynomial = Poly(below, s) if below.has(s) else None
    if polynomial is None or polynomial.degree() != 4 or not polynomial.is_irreducible or below.free_symbols != {s}:
        return {}
    lead, odd, middle, other, last = polynomial.all_coeffs()
    if odd != 0 or other != 0 or last / lead <= 0 or not sqrt(last / lead).is_rational:
        return {}
    return {'extension': sqrt(2 * sqrt(last / lead) - middle / lead)}


def _fraction_back(part, s, t, told):
    """(f(t), reason, the entry of the table) for one partial fraction."""
    above, below = fraction(together(part))
    if not below.has(s):
        power = Poly(part, s).degree()
        return (
            part / s**power * (DiracDelta(t, power) if power else DiracDelta(t)),
            'Una constante viene de un impulso.',
            r'\mathcal{L}\{\delta(t)\} = 1',
        )
    _, factors = factor_list(below, s)
    base, power = factors[0] if len(factors) == 1 else (below, 1)
    polynomial = Poly(base, s)
    if polynomial.degree() > 2 or polynomial.degree() == 2 and power > 2:
        raise UserError(f'No se puede factorizar {spoken(below)} con números exactos.')
    above = above / cancel(below / base**power)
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
            raise UserError(f'No se puede factorizar {spoken(below)} con números exactos.')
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


def _unknown(F, s, t, told):
    """Beyond the table: powers of s that are not whole, an arctangent, and what SymPy knows."""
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
