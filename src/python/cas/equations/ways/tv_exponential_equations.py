"""Equations with the unknown in an exponent."""

import math

import sympy as sp
from sympy import Add, Integer, Mul, Pow, Rational, S, log

from tv_board import equal, rows
from tv_core import simplest, spoken, to_latex as L
from tv_root_checks import kernels
from tv_solutions import Way, equation, statement
from tv_substitution import letter_for, through


def exponential_way(left, right, unknown, solve, depth):
    x = unknown.symbol
    for power, value in ((left, right), (right, left)):
        if isinstance(power, (Pow, sp.exp)) and not power.as_base_exp()[0].has(x) and not value.has(x):
            return _one_power(Way(), power, simplest(sp.radsimp(value)), left, right, unknown, solve, depth)
    whole = sp.expand(left - right, power_exp=False, power_base=False)
    powers = [kernel for kernel in kernels(whole, x)]
    terms = {}
    for term in Add.make_args(whole):
        factor, rest = term.as_independent(x, as_Add=False)
        terms[rest] = terms.get(rest, 0) + factor
    constant = terms.pop(S.One, S.Zero)
    merged = {}
    for power, factor in terms.items():
        start, rest = _without_start(power, x)
        merged[rest] = merged.get(rest, 0) + factor * start
    if len(merged) == 1 < len(terms):
        terms = merged
    (power, factor), *others = terms.items()
    if not others and isinstance(power, (Pow, sp.exp)) and not power.as_base_exp()[0].has(x):
        way = _gathered(power, factor, -constant, left - right, x)
        return _one_power(way, power, simplest(sp.radsimp(-constant / factor)), left, right, unknown, solve, depth)
    if len(terms) == 2 and constant == 0 and all(term in powers for term in terms):
        way = _two_powers(terms, left, right, unknown, solve, depth)
        if way is not None:
            return way
    return _in_a_kernel_power(whole, powers, unknown, solve, depth)


def _without_start(power, x):
    """2ˣ⁺¹ as 2 and 2ˣ."""
    return sp.expand(power, power_exp=True).as_independent(x, as_Add=False)


def _gathered(power, factor, value, typed, x):
    """2ˣ⁺¹ + 2ˣ = 24 is 3·2ˣ = 24."""
    way = Way()
    if sum(term.has(x) for term in Add.make_args(typed)) > 1:
        parts = {kernel: _without_start(kernel, x)[0] for kernel in sorted(kernels(typed, x), key=str)}
        split = [f'{spoken(kernel)} = {spoken(start)}·{spoken(power)}' for kernel, start in parts.items() if start != 1]
        way.add('Reunir las potencias', equation(factor * power, value), f'{", ".join(split)}.' if split else '')
    return way


def _one_power(way, power, value, left, right, unknown, solve, depth):
    x = unknown.symbol
    base, exponent = power.as_base_exp()
    if {left, right} != {power, value}:
        way.add('Despejar la potencia', equation(power, value))
    if unknown.complex:
        turn = 2 * sp.pi * S.ImaginaryUnit * unknown.n
        if value == 0:
            return way.add('Conclusión', statement(way, unknown), 'Una exponencial nunca es 0, tampoco en ℂ.')
        first = log(sp.Abs(value)) + S.ImaginaryUnit * sp.arg(value) if value.is_number else log(value)
        target = sp.expand((sp.expand_log(first) + turn) / log(base))
        way.add(
            'Tomar logaritmos',
            equation(exponent, target),
            'En ℂ el logaritmo tiene infinitos valores: se repite cada 2πi.',
        )
        return (
            way.follow(solve(exponent, target, unknown, brief=True, depth=depth + 1))
            if exponent != x
            else _ending(way, [target], unknown)
        )
    if value.is_number and not value.is_positive:
        return way.add(
            'Conclusión', statement(way, unknown), f'Una potencia de base {spoken(base)} es siempre positiva.'
        )
    target, root = _as_power_of(value, base)
    if target is not None:
        root_base, times = root
        exponents = sp.expand(times * exponent)
        base_name = spoken(root_base) if root_base.is_Integer or root_base == S.Exp1 else f'({spoken(root_base)})'
        base_name = 'e' if root_base == S.Exp1 else base_name
        why = f'{spoken(value)} = {base_name}{_raised(target * times)}, y con la misma base los exponentes coinciden.'
        way.add('Igualar exponentes', equation(exponents, target * times), why)
        if exponents == x:
            return _ending(way, [target * times], unknown)
        return way.follow(solve(exponents, target * times, unknown, brief=True, depth=depth + 1))
    target = simplest(log(value) / log(base))
    way.add(
        'Tomar logaritmos',
        equation(exponent, target),
        f'El logaritmo natural baja el exponente. {_log_note(base)}'.strip(),
    )
    if exponent == x:
        return _ending(way, [target], unknown)
    return way.follow(solve(exponent, target, unknown, brief=True, depth=depth + 1))


def _log_note(base):
    return 'Se divide entre ' + spoken(log(base)) + '.' if base != S.Exp1 else ''


def _raised(power):
    return (
        str(power).translate(str.maketrans('-0123456789', '⁻⁰¹²³⁴⁵⁶⁷⁸⁹')) if power.is_Integer else f'^({spoken(power)})'
    )


def _ending(way, roots, unknown):
    way.roots = roots
    return way


def _as_power_of(value, base):
    """The exponent q with base^q = value, and the base written as a power of the smallest one: (root, times)."""
    if base == S.Exp1:
        exponent = value.as_base_exp()[1] if value.as_base_exp()[0] == S.Exp1 else S.Zero if value == 1 else None
        return exponent, (base, S.One)
    if not (base.is_Rational and base > 0):
        return (S.Zero if value == 1 else S.One if value == base else None), (base, S.One)
    root, times = _smallest_base(base)
    if value == 1:
        return S.Zero, (base, S.One)
    inner, outer = value.as_base_exp()
    if not (inner.is_Rational and inner > 0 and outer.is_Rational):
        return None, None
    other, count = _smallest_base(inner)
    if other != root:
        return None, None
    return count * outer / times, (root, times)


def _smallest_base(value):
    """8 is 2³, 4/9 is (3/2)⁻²: the base above 1 that is no power itself, and the exponent."""
    primes = sp.factorint(value.p)
    for prime, times in sp.factorint(value.q).items():
        primes[prime] = -times
    primes.pop(1, None)
    if not primes:
        return S.One, S.One
    shared = Integer(math.gcd(*(int(times) for times in primes.values())))
    root = Mul(*(Rational(prime) ** (times / shared) for prime, times in primes.items()))
    return (root, shared) if root > 1 else (1 / root, -shared)


def _two_powers(terms, left, right, unknown, solve, depth):
    """a·bᶠ = c·dᵍ: one base when there is one, logarithms otherwise."""
    (first, a), (second, c) = terms.items()
    ratio = simplest(-c / a)
    if ratio.is_number and ratio.is_negative and not unknown.complex:
        return Way().add('Conclusión', statement(Way(), unknown), 'La suma de dos potencias positivas no puede ser 0.')
    (b, f), (d, g) = first.as_base_exp(), second.as_base_exp()
    way = Way()
    if {left, right} != {first, second}:
        way.add('Despejar', equation(first, ratio * second))
    same = b == d
    if not same and b.is_Rational and d.is_Rational and b > 0 and d > 0:
        (root, times), (other, count) = _smallest_base(b), _smallest_base(d)
        if root == other:
            b, d, same, f, g = root, root, True, sp.expand(times * f), sp.expand(count * g)
            way.add(
                'Escribir con la misma base',
                equal(f'{L(root)}^{{{L(f)}}}', (L(ratio) + r' \cdot ' if ratio != 1 else '') + f'{L(root)}^{{{L(g)}}}'),
            )
    if same:
        extra, _ = (None, None) if unknown.complex else _as_power_of(ratio, b)
        if extra is not None:
            way.add(
                'Igualar exponentes',
                equation(f, sp.expand(g + extra)),
                'Con la misma base, las potencias son iguales si lo son los exponentes.',
            )
            return way.follow(solve(f, sp.expand(g + extra), unknown, brief=True, depth=depth + 1))
        apart = sp.expand(f - g)
        single = (Pow(b, -apart), 1 / ratio) if apart.could_extract_minus_sign() else (Pow(b, apart), ratio)
        way.add('Reunir las potencias', equation(*single), 'Una potencia nunca es 0: se puede dividir entre ella.')
        return way.follow(solve(*single, unknown, brief=True, depth=depth + 1))
    turn = 2 * sp.pi * S.ImaginaryUnit * unknown.n if unknown.complex else 0
    logs = sp.expand(f * log(b)), sp.expand(g * log(d)) + log(ratio) + turn
    if not (f.is_polynomial(unknown.symbol) and g.is_polynomial(unknown.symbol)):
        return None
    way.add('Tomar logaritmos', equation(*logs), 'Las bases son distintas: el logaritmo baja los exponentes.')
    return way.follow(solve(*logs, unknown, brief=True, depth=depth + 1))


def _in_a_kernel_power(whole, powers, unknown, solve, depth):
    """4ˣ − 3·2ˣ − 4 = 0 is of second degree in t = 2ˣ."""
    x = unknown.symbol
    parts = {}
    for power in powers:
        base, exponent = power.as_base_exp()
        if not exponent.is_polynomial(x) or sp.degree(exponent, x) != 1:
            return None
        slope, start = exponent.coeff(x, 1), exponent.coeff(x, 0)
        root, times = (base, S.One) if not base.is_Rational else _smallest_base(base)
        parts[power] = (root, times * slope, Pow(base, start))
    roots = {root for root, _, _ in parts.values()}
    if len(roots) > 1:
        return _homogeneous(whole, powers, unknown, solve, depth)
    root = roots.pop()
    slopes = [slope for _, slope, _ in parts.values()]
    ratios = [slope / slopes[0] for slope in slopes]
    if not all(ratio.is_Rational for ratio in ratios):
        return None
    fine = math.lcm(*(int(ratio.q) for ratio in ratios))
    unit = slopes[0] * Rational(math.gcd(*(int(ratio * fine) for ratio in ratios)), fine)
    unit = -unit if unit.could_extract_minus_sign() else unit
    t = letter_for(unknown)
    shown, in_t = [], {}
    for power, (_, slope, start) in parts.items():
        count = slope / unit
        in_t[power] = start * t**count
        if count != 1 or start != 1:
            shown.append(equation(power, start * t**count))
    main = Pow(root, unit * x)
    way = Way().add(
        'Cambio de variable',
        rows(r',\quad '.join([f'{L(t)} = {L(main)}' + ('' if unknown.complex else ' > 0'), *shown[:2]]), *shown[2:]),
        f'Todas son potencias de {spoken(main)}.',
    )
    return through(
        way,
        main,
        t,
        sp.expand(whole.xreplace(in_t)),
        unknown,
        solve,
        depth,
        f'Una potencia de {spoken(root)} es siempre positiva.',
    )


def _homogeneous(whole, powers, unknown, solve, depth):
    """9ˣ − 2·6ˣ + 4ˣ = 0: divided by 4ˣ, only powers of 3/2 are left."""
    x = unknown.symbol
    terms = Add.make_args(whole)
    if (
        len(powers) != 3
        or len(terms) != 3
        or not all(power.as_base_exp()[1] == x and power.as_base_exp()[0].is_Rational for power in powers)
    ):
        return None
    bases = sorted(power.as_base_exp()[0] for power in powers)
    if bases[0] * bases[2] != bases[1] ** 2:
        return None
    factors = {term.as_independent(x)[1].as_base_exp()[0]: term.as_independent(x)[0] for term in terms}
    ratio = bases[1] / bases[0]
    t = letter_for(unknown)
    way = Way().add(
        f'Dividir entre {spoken(bases[0] ** x)}',
        f'{L(t)} = {L(ratio**x)} > 0',
        'Nunca es 0, y deja potencias de una sola base.',
    )
    return through(
        way,
        ratio**x,
        t,
        factors[bases[2]] * t**2 + factors[bases[1]] * t + factors[bases[0]],
        unknown,
        solve,
        depth,
        'Una potencia de base positiva es siempre positiva.',
    )
