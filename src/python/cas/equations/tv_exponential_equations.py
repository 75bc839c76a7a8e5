"""Equations with logarithms and with the unknown in an exponent."""

import math

import sympy as sp
from sympy import Add, Integer, Mul, Pow, Rational, S, exp, log

from tv_board import equal, rows
from tv_core import simplest, spoken, to_latex as L
from tv_root_checks import discard, kernels, satisfies
from tv_solutions import Way, equation, plain, statement
from tv_substitution import letter_for, through

# --- logarithms ----------------------------------------------------------------------------------------------------


def logarithm_way(left, right, unknown, solve, depth):
    x = unknown.symbol
    whole = sp.expand(_plain_bases(left - right))
    bases = {below.args[0] for term in Add.make_args(whole) if term.has(x) for below in _log_divisors(term)}
    base = bases.pop() if len(bases) == 1 else S.Exp1
    terms, constant = {}, S.Zero
    for term in Add.make_args(sp.expand(whole * (log(base) if base != S.Exp1 else 1))):
        if not term.has(x):
            constant -= term
            continue
        factor, rest = term.as_independent(x)
        if not isinstance(rest, log) or not factor.is_Rational:
            return None
        terms[rest.args[0]] = terms.get(rest.args[0], 0) + factor
    terms = [(factor, inside) for inside, factor in terms.items() if factor != 0]
    scale = math.lcm(*(int(factor.q) for factor, _ in terms)) if len(terms) > 1 else 1 / terms[0][0] if terms else 1
    terms = [(factor * scale, inside) for factor, inside in terms]
    constant = sp.expand(constant * scale)
    way = Way()
    write = (
        (lambda value: L(log(value)))
        if base == S.Exp1
        else (
            lambda value: (
                rf'\log_{{{L(base)}}}'
                + (f' {L(value)}' if value.is_Symbol or value.is_Integer else rf'\left({L(value)}\right)')
            )
        )
    )
    inside = list(dict.fromkeys(argument for _, argument in terms))
    inside = [part for part in inside if not (part.is_Pow and part.base in inside)]  # x > 0 says more than x² > 0
    if not unknown.complex:
        conditions = r',\quad '.join(f'{L(argument)} > 0' for argument in inside)
        bound = _shared_bound(inside, x)
        way.add(
            'Dominio',
            conditions + (rf' \;\Rightarrow\; {bound}' if bound and bound != conditions else ''),
            'Solo los números positivos tienen logaritmo real.',
        )
    above = Mul(*(argument**factor for factor, argument in terms if factor > 0))
    below = Mul(*(argument**-factor for factor, argument in terms if factor < 0))
    number, logs = S.Zero, S.One
    for term in Add.make_args(constant):
        factor, rest = term.as_coeff_Mul()
        if isinstance(rest, log) and factor.is_Rational and base == S.Exp1:
            logs *= rest.args[0] ** factor
        else:
            number += term
    number = sp.simplify(number / log(base)) if base != S.Exp1 else number
    if number == 0:
        target = below * logs
        if above == 1:
            above, target = target, above
        said = equal(write(above), write(target) if target != 1 else '0')
        if said != equal(L(left), L(right)):
            way.add('Reunir los logaritmos', said, _gathering(terms))
        way.add('Igualar los argumentos', equation(above, target), 'El logaritmo no toma dos veces el mismo valor.')
        way.follow(solve(above, target, unknown, brief=True, depth=depth + 1))
    else:
        if above == 1:
            above, below, number = below, above, -number
        joined = above / below / logs
        said = equal(write(joined), L(number))
        if len(terms) > 1 or said != equal(write(terms[0][1]), L(right)) or not isinstance(left, (log, Mul)):
            way.add(
                'Reunir los logaritmos' if len(terms) > 1 else 'Despejar el logaritmo',
                said,
                _gathering(terms) if len(terms) > 1 else None,
            )
        target = sp.simplify(Pow(base, number)) if base != S.Exp1 else exp(number)
        way.add(
            'Pasar a exponencial',
            equation(joined, target),
            f'El logaritmo es el exponente al que se eleva {"e" if base == S.Exp1 else spoken(base)}.',
        )
        if joined != x:
            way.follow(solve(joined, target, unknown, brief=True, depth=depth + 1))
        else:
            way.roots = [target]
    if way.always and not unknown.complex:
        way.always = bound or conditions
        return way.add('Solución', way.always, 'Los dos lados coinciden donde hay logaritmos.')
    false = [root for root in way.roots if not satisfies(left, right, unknown, root)]
    return discard(
        way,
        unknown,
        false,
        (
            f'No cumple {plain(bound)}.'
            if not unknown.complex and bound
            else 'Daría el logaritmo de un número que no es positivo.'
        ),
    )


def _gathering(terms):
    if any(abs(factor) != 1 for factor, _ in terms):
        return 'Un número que multiplica pasa a exponente; sumas y restas pasan a productos y cocientes.'
    if any(factor < 0 for factor, _ in terms):
        return 'Una resta de logaritmos es el logaritmo del cociente.'
    return 'Una suma de logaritmos es el logaritmo del producto.'


def _plain_bases(expression):
    """log 8 as 3·log 2, so that logarithms in bases 2 and 8 can be joined."""

    def smaller(value):
        found = sp.perfect_power(value) if value.is_Integer and value > 1 else False
        return found[1] * log(found[0]) if found else log(value)

    return expression.replace(
        lambda part: isinstance(part, log) and part.args[0].is_Integer, lambda part: smaller(part.args[0])
    )


def _log_divisors(term):
    return [
        factor.base
        for factor in Mul.make_args(term)
        if factor.is_Pow and factor.exp == -1 and isinstance(factor.base, log)
    ]


def _shared_bound(positives, x):
    """x > 3 for x > 0 and x − 3 > 0; None when they are not all of first degree."""
    low, high = -S.Infinity, S.Infinity
    for value in positives:
        if not value.is_polynomial(x) or sp.degree(value, x) != 1 or value.free_symbols != {x}:
            return None
        slope = value.coeff(x, 1)
        edge = -value.coeff(x, 0) / slope
        low, high = (max(low, edge), high) if slope > 0 else (low, min(high, edge))
    if low.is_infinite:
        return f'{L(x)} < {L(high)}'
    return f'{L(x)} > {L(low)}' if high.is_infinite else f'{L(low)} < {L(x)} < {L(high)}'


# --- exponentials --------------------------------------------------------------------------------------------------


def exponential_way(left, right, unknown, solve, depth):
    x = unknown.symbol
    whole = sp.expand(left - right, power_exp=False, power_base=False)
    powers = [kernel for kernel in kernels(whole, x)]
    terms = {}
    for term in Add.make_args(whole):
        factor = Mul(*(part for part in Mul.make_args(term) if not part.has(x)))
        terms[term / factor] = terms.get(term / factor, 0) + factor
    constant = terms.pop(S.One, S.Zero)
    merged = {}
    for power, factor in terms.items():
        start, rest = power.as_independent(x)
        merged[rest] = merged.get(rest, 0) + factor * start
    if len(merged) == 1 < len(terms):
        terms = merged
    if len(terms) == 1 and next(iter(terms)) in powers:
        power, factor = next(iter(terms.items()))
        return _one_power(power, simplest(-constant / factor), left, right, unknown, solve, depth)
    if len(terms) == 2 and constant == 0 and all(term in powers for term in terms):
        way = _two_powers(terms, left, right, unknown, solve, depth)
        if way is not None:
            return way
    return _in_a_kernel_power(whole, powers, unknown, solve, depth)


def _one_power(power, value, left, right, unknown, solve, depth):
    x = unknown.symbol
    base, exponent = power.as_base_exp()
    way = Way()
    if (left, right) != (power, value):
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
    if ratio.is_number and ratio.is_negative:
        return Way().add('Conclusión', statement(Way(), unknown), 'La suma de dos potencias positivas no puede ser 0.')
    (b, f), (d, g) = first.as_base_exp(), second.as_base_exp()
    way = Way()
    if {left, right} != {first, second}:
        way.add('Despejar', equation(first, ratio * second))
    same = b == d
    if not same and b.is_Rational and d.is_Rational and b > 0 and d > 0:
        (root, times), (other, count) = _smallest_base(b), _smallest_base(d)
        if root == other:
            b, same, f, g = root, True, sp.expand(times * f), sp.expand(count * g)
            way.add(
                'Escribir con la misma base',
                equal(f'{L(root)}^{{{L(f)}}}', (L(ratio) + r' \cdot ' if ratio != 1 else '') + f'{L(root)}^{{{L(g)}}}'),
            )
    if same:
        extra, _ = _as_power_of(ratio, b)
        if extra is not None:
            way.add(
                'Igualar exponentes',
                equation(f, sp.expand(g + extra)),
                'Con la misma base, las potencias son iguales si lo son los exponentes.',
            )
            return way.follow(solve(f, sp.expand(g + extra), unknown, brief=True, depth=depth + 1))
    logs = sp.expand(f * log(b)), sp.expand(g * log(d)) + (log(ratio) if ratio != 1 else 0)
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
