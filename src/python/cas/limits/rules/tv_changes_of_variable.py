"""The moves that write a limit in other words: one base for all exponentials, a new variable, fewer factorials."""

from math import gcd

from sympy import (
    Add,
    Function,
    Matrix,
    Mul,
    Pow,
    S,
    Symbol,
    binomial,
    combsimp,
    cosh,
    coth,
    csch,
    exp,
    expand,
    expand_log,
    factorial,
    factorrat,
    gamma,
    log,
    pi,
    sech,
    sinh,
    sqrt,
    tanh,
)
from sympy.functions.combinatorial.factorials import CombinatorialFunction

from tv_core import spoken
from tv_core import to_latex as L
from tv_limit_moves import Move
from tv_limit_values import Open, Way, tends
from tv_measure import vanishes

HYPERBOLIC = (sinh, cosh, tanh, coth, sech, csch)


def same_base(f, way):
    """4ˣ as 2²ˣ beside 2ˣ, 6ˣ as 2ˣ·3ˣ beside both."""
    then = on_common_bases(f, way.x)
    if then == f:
        return None
    why = 'Las exponenciales se comparan mejor con la misma base.'
    return Move((('Misma base', [way.lim_of(then)], why),), then)


def on_common_bases(f, x):
    """f with its exponentials on bases none of which is a product of powers of the others."""
    plain = f.replace(lambda part: isinstance(part, exp) and part.has(x), _without_logarithm)
    powers = [part for part in plain.atoms(Pow) if part.exp.has(x) and part.base.is_Rational and part.base.is_positive]
    bases = sorted({part.base for part in powers})
    factors = {base: factorrat(base) for base in bases}
    primes = sorted(set().union(*factors.values()))
    if len(bases) < 2 or Matrix([[factors[base].get(prime, 0) for prime in primes] for base in bases]).rank() == len(bases):
        return plain
    shares = [{prime: count / S(gcd(*own.values())) for prime, count in own.items()} for own in factors.values()]
    if all(own in (shares[0], {prime: -count for prime, count in shares[0].items()}) for own in shares):
        root = Mul(*(prime**count for prime, count in shares[0].items()))
        factors = {base: {root: log(base) / log(root)} for base in bases}
        factors = {base: {root: S(round(float(times)))} for base, own in factors.items() for root, times in own.items()}
    return plain.xreplace(
        {part: Mul(*(base ** expand(times * part.exp) for base, times in factors[part.base].items())) for part in powers}
    )


def _without_logarithm(part):
    """e^(x·ln 4) as 4ˣ."""
    inside = expand(part.args[0])
    logs = [one for one in inside.atoms(log) if one.args[0].is_Rational]
    power = expand(inside / logs[0]) if len(logs) == 1 else None
    return part if power is None or power.has(log) else logs[0].args[0] ** power


def cancel_out(f, way):
    """A sum that is 0 however it is written: to look for its first term would have no end."""
    if not f.is_Add or not vanishes(f):
        return None
    return Move((('Simplificar', ['0'], 'Los términos se cancelan: la función vale siempre 0.'),), S.Zero)


def exponential_as_variable(f, way):
    """A function of one exponential alone, in a letter of its own."""
    return _changed(f, way, _exponential)


def inverse_as_variable(f, way):
    """A function of 1/x, in a letter of its own."""
    return _changed(f, way, _inverse)


def gap_as_variable(f, way):
    """Exponentials that grow at a point, as e^(1/x) does at 0: far out in 1/x they are compared as usual."""
    if way.a.is_infinite or way.side == '+-':
        return None
    gap = way.x - way.a if way.side == '+' else way.a - way.x
    t = _new_letter(f)
    then = f.subs(way.x, way.a + (1 if way.side == '+' else -1) / t)
    powers = [part.as_base_exp()[1] for part in then.atoms(exp, Pow) if part.as_base_exp()[1].has(t)]
    if not powers or not all(power.is_polynomial(t) for power in powers):
        return None
    onward = Way(t, S.Infinity)
    why = f'Cuando {way.x} se acerca a {spoken(way.a)}, {spoken(1 / gap)} crece sin límite.'
    return Move(((f'Cambio {t} = {spoken(1 / gap)}', [onward.lim_of(then)], why),), then, onward)


def _new_letter(f):
    return Symbol(next(name for name in 'tuvw' if name not in {letter.name for letter in f.free_symbols}), positive=True)


def _changed(f, way, change):
    if not way.a.is_infinite:
        return None
    t = _new_letter(f)
    found = change(f, way, t)
    if not found:
        return None
    value, then, goal = found
    onward = Way(t, goal, '+')
    why = f'La función solo depende de {spoken(value)}, que tiende a {spoken(goal)}.'
    return Move(((f'Cambio {t} = {spoken(value)}', [onward.lim_of(then)], why),), then, onward)


def _exponential(f, way, t):
    x = way.x
    powers = [part for part in f.atoms(Pow, exp) if part.as_base_exp()[1].has(x)]
    lines = [part.as_base_exp()[1].as_poly(x) for part in powers]
    if not powers or len({part.as_base_exp()[0] for part in powers}) > 1:
        return None
    if any(line is None or line.degree() > 1 or not line.LC().is_Rational for line in lines):
        return None
    rates = [line.LC() for line in lines]
    unit = S(gcd(*(rate.p for rate in rates))) / max(rate.q for rate in rates)
    base = powers[0].as_base_exp()[0]
    then = f.xreplace({part: base ** line.nth(0) * t ** (line.LC() / unit) for part, line in zip(powers, lines)})
    grows = (base > 1) == (way.a is S.Infinity)
    return None if then.has(x) else (base ** (unit * x), then, S.Infinity if grows else S.Zero)


def _inverse(f, way, t):
    """Where x = ±1/t leaves nothing infinite inside a function."""
    x = way.x
    parts = [part for part in f.atoms(Function, Pow) if part.has(x) and not (part.is_Pow and part.base == x)]
    if way.a is S.NegativeInfinity or not any(isinstance(part, Function) for part in parts):
        return None
    then = f.subs(x, 1 / t)
    onward = Way(t, S.Zero, '+')
    try:
        settled = all(tends(part.args[0], onward).is_finite for part in then.atoms(Function))
    except Open:
        return None
    return (1 / x, then, S.Zero) if settled else None


def without_hyperbolic(f, way):
    if not f.has(*HYPERBOLIC) or not way.a.is_infinite:
        return None
    then = f.rewrite(HYPERBOLIC, exp)
    then = expand(then) if f.is_Add else then
    return Move((('Pasar a exponenciales', [way.lim_of(then)], 'sh x = (eˣ − e⁻ˣ)/2 y ch x = (eˣ + e⁻ˣ)/2.'),), then)


def cancel_factorials(f, way):
    if not f.has(CombinatorialFunction):
        return None
    plain = f.replace(binomial, lambda n, k: binomial(n, k).expand(func=True) if k.is_Integer else _chosen(n, k))
    then = combsimp(plain)
    if then.has(gamma, binomial) or then.count_ops() >= plain.count_ops():
        then = plain
    if then == f:
        return None
    shown = [way.lim_of(then) if then.has(way.x) else L(then)]
    if then == plain:
        return Move((('Pasar a factoriales', shown, ''),), then)
    return Move((('Simplificar factoriales', shown, 'Un factorial contiene a los menores: (n + 1)! = (n + 1)·n!.'),), then)


def _chosen(n, k):
    return factorial(n) / (factorial(k) * factorial(n - k))


def by_stirling(f, way):
    """Factorials in products, powers and logarithms; in a sum they might cancel."""
    n = way.x
    if way.a is not S.Infinity or not f.has(factorial) or any(part.has(factorial) for part in f.atoms(Add)):
        return None
    lines = {part: part.args[0].as_poly(n) for part in f.atoms(factorial)}
    if not all(line and line.degree() == 1 and line.LC().is_positive for line in lines.values()):
        return None
    near = {}
    for part, line in lines.items():
        most, more = line.LC() * n, line.nth(0)
        near[part] = (most / S.Exp1) ** most * sqrt(2 * pi * most) * most**more
    plain = f.xreplace(near)
    then = expand_log(plain, force=True) if f.has(log) else exp(expand(expand_log(log(plain), force=True)))
    why = 'n! se parece cada vez más a (n/e)ⁿ·√(2πn): su cociente tiende a 1.'
    return Move((('Fórmula de Stirling', [way.lim_of(then) if then.has(n) else L(then)], why),), then)


def join_powers(f, way):
    """aⁿ/bⁿ as (a/b)ⁿ."""
    moving = [part for part in Mul.make_args(f) if part.is_Pow and part.exp.has(way.x) and part.base.has(way.x)]
    if len(moving) != 2 or moving[0].exp != -moving[1].exp:
        return None
    upper, lower = sorted(moving, key=lambda part: part.exp.could_extract_minus_sign())
    then = f / (upper * lower) * Pow(upper.base / lower.base, upper.exp)
    why = 'Dos potencias con el mismo exponente se dividen entre sí.'
    return Move((('Reunir las potencias', [way.lim_of(then)], why),), then)
