"""The Z transform X(z) = Σ x[n] z^(−n), n ≥ 0, by the geometric series and its properties."""

from sympy import (
    Add,
    Heaviside,
    KroneckerDelta,
    Mul,
    Pow,
    S,
    cancel,
    cos,
    diff,
    exp,
    expand,
    factor,
    factorial,
    fraction,
    sin,
)

from tv_board import equal
from tv_core import UserError, spoken, step, value_at
from tv_core import to_latex as L


def transform(f, n, z, told):
    """X(z) for x[n], with the moves in `told`."""
    f = expand(f)
    terms = Add.make_args(f)
    total, plain = S.Zero, True
    for term in terms:
        number, moving = term.as_independent(n, as_Add=False)
        plain = number == 1
        total += number * _one(moving, n, z, told, whole=len(terms) == 1 and plain)
    if len(terms) > 1 or not plain:
        told.append(
            step(
                'Sumar' if len(terms) > 1 else 'Sacar el número',
                equal(_sign(f), L(total)),
                'La transformada es lineal: las sumas y los números que multiplican se conservan.',
            )
        )
    return total


def _sign(f):
    return rf'\mathcal{{Z}}\left\{{{L(f)}\right\}}'


def _one(g, n, z, told, whole=False):
    for rule in (_single, _delayed, _geometric, _exponential_series, _times_n, _wave, _scaled):
        found = rule(g, n, z, told, whole)
        if found is not None:
            return found
    raise UserError(f'No conozco la transformada Z de {spoken(g)}.')


def _base(g, n):
    """a when g = a^n, else None."""
    if g == 1:
        return S.One
    if not (isinstance(g, exp) or g.is_Pow) or g.as_base_exp()[0].has(n):
        return None
    base, power = g.as_base_exp()
    rate = expand(power) / n
    return None if rate.has(n) else Pow(base, rate)


def _geometric(g, n, z, told, whole):
    base = _base(g, n)
    if base is None:
        return None
    found = factor(cancel(z / (z - base))) if base.is_Rational else z / (z - base)
    if not whole:
        told.append(step('Serie geométrica', equal(_sign(g), L(found))))
        return found
    ratio = base / z
    told.append(
        step(
            'Definición',
            equal(
                'X(z)',
                rf'\sum_{{{L(n)}=0}}^{{\infty}} {"" if g == 1 else L(g)} z^{{-{L(n)}}}',
                rf'\sum_{{{L(n)}=0}}^{{\infty}}\left({L(ratio)}\right)^{{{L(n)}}}',
            ),
        )
    )
    told.append(
        step(
            'Serie geométrica',
            equal('X(z)', rf'\frac{{1}}{{{L(1 - ratio)}}}'),
            f'La razón es {spoken(ratio)}. Converge si |z| > {spoken(abs(base)) if base.is_number else "|" + spoken(base) + "|"}.',
        )
    )
    told.append(
        step(
            'Simplificar',
            equal('X(z)', L(found)),
            f'Se multiplica arriba y abajo por {spoken(fraction(ratio)[1] if base.is_Rational else z)}.',
        )
    )
    return found


def _single(g, n, z, told, whole):
    """A single non-zero term."""
    delta = next((part for part in Mul.make_args(g) if isinstance(part, KroneckerDelta)), None)
    if delta is None:
        return None
    gap = expand(delta.args[0] - delta.args[1])
    at = expand(n - gap * gap.coeff(n))
    if at.has(n) or at.is_negative or at.is_integer is False:
        return None
    found = (g / delta).subs(n, at) * z**-at
    told.append(step('Impulso', equal(_sign(g), L(found)), f'De la suma solo queda el término n = {spoken(at)}.'))
    return found


def _delayed(g, n, z, told, whole):
    jump = next((part for part in Mul.make_args(g) if isinstance(part, Heaviside)), None)
    if jump is None or expand(jump.args[0] - n).has(n):
        return None
    at, rest = expand(n - jump.args[0]), g / jump
    if not at.is_Integer:
        return None
    inner = transform(rest.subs(n, n + max(at, 0)), n, z, told)
    if at <= 0:
        return inner
    found = z**-at * inner
    told.append(
        step(
            'Retraso',
            equal(_sign(g), L(found)),
            f'Retrasar la sucesión k lugares multiplica por z^(−k); aquí k = {spoken(at)}.',
        )
    )
    return found


def _exponential_series(g, n, z, told, whole):
    """a^n/n!."""
    rest = g * factorial(n)
    base = _base(rest, n)
    if base is None:
        return None
    found = exp(base / z)
    told.append(step('Serie de la exponencial', equal(_sign(g), L(found)), 'Σ xⁿ/n! = eˣ, con x = a/z.'))
    return found


def _times_n(g, n, z, told, whole):
    """n·x[n]: −z times the derivative."""
    if not any(
        part == n or part.is_Pow and part.base == n and part.exp.is_Integer and part.exp > 0
        for part in Mul.make_args(g)
    ):
        return None
    inner = _one(g / n, n, z, told)
    found = factor(-z * diff(inner, z)) if inner.is_rational_function(z) else -z * diff(inner, z)
    told.append(
        step(
            'Multiplicar por n',
            equal(_sign(g), r'-z\,X^{\prime}(z)', L(found)),
            'Derivar z^(−n) baja el factor n: por eso se deriva y se multiplica por −z.',
        )
    )
    return found


def _wave(g, n, z, told, whole):
    if not isinstance(g, (sin, cos)):
        return None
    angle = g.args[0] / n
    if angle.has(n):
        return None
    below = z**2 - 2 * z * cos(angle) + 1
    found = z * (z - cos(angle)) / below if isinstance(g, cos) else z * sin(angle) / below
    told.append(
        step(
            'Seno y coseno',
            equal(_sign(g), L(found)),
            'e^(iωn) es una serie geométrica de razón e^(iω)/z; se toma su parte real o imaginaria.',
        )
    )
    return found


def _scaled(g, n, z, told, whole):
    """a^n·x[n]: z becomes z/a."""
    for part in Mul.make_args(g):
        base = _base(part, n)
        if base is not None and part != g:
            inner = _one(g / part, n, z, told)
            found = inner.subs(z, z / base)
            found = factor(found) if found.is_rational_function(z) and not found.has(sin, cos) else cancel(found)
            told.append(
                step('Multiplicar por aⁿ', equal(_sign(g), L(found)), f'Cambia z por z/a; aquí a = {spoken(base)}.')
            )
            return found
    return None


def strays(f, n, found, z):
    """Whether the first terms of the series speak against the transform."""
    f = f.replace(
        Heaviside, lambda inside, *_: Heaviside(inside + S.Half)
    )  # in a sequence the step is 1 from its start
    last = value_at(f, {n: 60})
    if last is None:
        return False
    point = 3 * max(1, abs(last) ** (1 / 60))
    total = 0
    for at in range(60):
        value = value_at(f, {n: at})
        if value is None:
            return False
        total += value * point**-at
    expected = value_at(found, {z: point})
    return expected is not None and abs(expected - total) > 1e-6 * max(1, abs(total))
