"""The Laplace transform, by the table and the properties taught in class.

`transform(f, t, s, told)` adds the moves that it makes to the list `told`.
"""

import math

from sympy import (
    Abs,
    Add,
    DiracDelta,
    Dummy,
    Heaviside,
    I,
    Max,
    Min,
    Mul,
    Rational,
    S,
    atan,
    cos,
    cosh,
    denom,
    diff,
    exp,
    expand,
    factor,
    gamma,
    gcd,
    laplace_transform,
    log,
    oo,
    simplify,
    sin,
    sinh,
    together,
)
from sympy.simplify.fu import TR8

from tv_board import equal
from tv_core import UserError, spoken, step, value_at
from tv_core import to_latex as L
from tv_limit_evidence import by_sympy
from tv_limit_values import Way
from tv_limits import limit_of
from tv_patience import within
from tv_primitives import antiderivative
from tv_quadrature import confirms

PATIENCE = 5  # seconds for what SymPy knows beyond this table


class NoConvergence(UserError):
    """The integral of a transform is infinite."""


def laplace_sign(f, inverse=False):
    return rf'\mathcal{{L}}{"^{-1}" if inverse else ""}\left\{{{L(f)}\right\}}'


def transform(f, t, s, told):
    """F(s) for f(t), with the moves in `told`: the parts first, then what joins them."""
    plain = _without_corners(f, t)
    if plain != f:
        told.append(step('Escribir con escalones', equal(L(f), L(plain)), 'Un escalón enciende el cambio donde la función dobla.'))
    typed, f = plain, table_form(plain, t)
    if f != typed and f.has(sin, cos) and expand(typed) != f:
        told.append(
            step('Pasar a sumas', equal(L(typed), L(f)), 'En la tabla solo hay senos y cosenos de ωt, sueltos.')
        )
    terms = Add.make_args(f)
    if any(_is_over_t(term, t) for term in terms):
        over = Add(*(term for term in terms if _is_over_t(term, t)))
        found = _over_t(together(over), t, s, told)
        if over != f:
            found += transform(f - over, t, s, told)
            told.append(step('Sumar', equal(laplace_sign(typed), L(found)), 'La transformada es lineal.'))
        return found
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


def _is_over_t(term, t):
    powers = [part.exp for part in Mul.make_args(term) if part.is_Pow and part.base == t]
    return any(power.is_Integer and power < 0 for power in powers) and not term.has(Heaviside, DiracDelta)


def _without_corners(f, t):
    """|t − 3| for t > 0 as 3 − t + 2(t − 3)·u(t − 3); max and min are made of bars."""

    def bent(u):
        slope, start = u.coeff(t, 1), u.coeff(t, 0)
        if not (slope.is_real and start.is_real and slope != 0 and expand(u - slope * t - start) == 0):
            return Abs(u)
        at, rising = -start / slope, u if slope > 0 else -u
        return -rising + 2 * rising * Heaviside(t - at) if at.is_positive else rising if at.is_nonpositive else Abs(u)

    pairs = {one: (sum(one.args) + (1 if isinstance(one, Max) else -1) * Abs(one.args[0] - one.args[1])) / 2
             for one in f.atoms(Max, Min) if len(one.args) == 2}
    return f.xreplace(pairs).replace(Abs, bent)


def table_form(f, t):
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
    """The transform of one term without a numerical factor. Each rule gives G(s), or None when it does not fit."""
    for rule in (_impulse, _delayed, _from_table, _shifted, _times_power):
        found = rule(g, t, s, told, whole)
        if found is not None:
            return found
    rates = [math.log(abs(value_at(g, {t: at}) or 1)) / at for at in (8.0, 16.0)]
    if rates[1] > 1.5 * rates[0] > 1.5:
        raise NoConvergence(f'La integral no converge: {spoken(g)} crece más que cualquier exponencial.')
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
    if g.is_Pow and g.base == t and g.exp.is_number and g.exp.is_real and g.exp > -1:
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
    if spoken(value) == letter:
        told.append(step(title, equal(laplace_sign(g), L(found)), why))
        return found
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


def _over_t(g, t, s, told):
    """h(t)/tⁿ, whose terms may have no transform each by itself: the transform of h, integrated n times."""
    h = expand(g * t)
    start = limit_of(h, Way(t, S.Zero, '+'))
    if start is not None and start != 0:
        raise NoConvergence(f'La integral no converge: cerca de {t} = 0, {spoken(g)} crece como 1/{t} o más.')
    inner = transform(h, t, s, told)
    positive = {letter: Dummy(letter.name, positive=True) for letter in inner.free_symbols}
    u = positive[s]
    primitive = within(PATIENCE, lambda: sum(_far_primitive(part, u) for part in Add.make_args(inner.subs(positive))))
    end = None if primitive is None else by_sympy(primitive, Way(u, oo))[0]
    if end is None or end.has(oo, -oo, S.NaN):
        raise UserError(f'No conozco la transformada de Laplace de {spoken(g)}.')
    found = _one_logarithm(expand(end - primitive, log=False)).subs(
        {dummy: letter for letter, dummy in positive.items()}
    )
    why = 'Dividir entre t integra la transformada desde s hasta ∞.'
    told.append(step('Dividir entre t', equal(laplace_sign(g), r'\int_s^{\infty}F(u)\,du', L(found)), why))
    return found


def _far_primitive(F, s):
    """A primitive for large s: without bars, and with −arctan(a/s), which vanishes at ∞, for arctan(s/a)."""
    found = antiderivative(F, s, constant=False, patience=2)[0].replace(Abs, lambda inside: inside)
    return found.replace(
        atan, lambda inside: atan(inside) if denom(together(inside)).has(s) else -atan(together(1 / inside))
    )


def _one_logarithm(total):
    """ln(s² + 1)/2 − ln s as ln((s² + 1)/s²)/2."""
    logs = [term.as_coeff_Mul() for term in Add.make_args(total) if isinstance(term.as_coeff_Mul()[1], log)]
    if len(logs) < 2:
        return total
    share = gcd([number for number, _ in logs])
    joined = share * log(Mul(*(part.args[0] ** (number / share) for number, part in logs)))
    return total - Add(*(number * part for number, part in logs)) + joined


def strays(f, t, found, s):
    """Whether the integral, added up numerically at one s, speaks against the transform."""
    letters = sorted(f.free_symbols - {t}, key=str)
    numbers = {letter: Rational(7 + 4 * i, 9) for i, letter in enumerate(letters)}
    f, found = f.subs(numbers), found.subs(numbers)
    far = value_at(f, {t: 30.0})
    if f.has(DiracDelta, I) or far is None:
        return False
    at = Rational(3, 2) + math.ceil(math.log(abs(far) + 1) / 30)
    return confirms(found.subs(s, at), f * exp(-at * t), t, S.Zero, oo) is False
