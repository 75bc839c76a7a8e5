"""Equations with logarithms."""

import math

import sympy as sp
from sympy import Add, Mul, Pow, S, exp, log

from tv_board import equal
from tv_core import spoken, to_latex as L
from tv_root_checks import discard, satisfies
from tv_solutions import Way, equation, plain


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
    if not terms and constant != 0:  # 1/ln x = 0
        return None
    if base.has(x) and any(term != 0 and not term.has(log) for term in Add.make_args(constant)):  # 5/ln x = 2
        return None
    scale = math.lcm(*(int(factor.q) for factor, _ in terms))
    if len(terms) == 1:
        factor, argument = terms[0]
        # log_x 16 = 2 asks for x² = 16. Of (x − 1)³ = 5 there would be only a decimal answer, where x − 1 = ∛5 has an exact one.
        is_power = base.has(x) and argument.diff(x).is_number and abs(factor.p) <= (10 if argument == x else 2)
        scale = scale * sp.sign(factor) if is_power else 1 / factor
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
    inside = list(dict.fromkeys([argument for _, argument in terms] + [base] * base.has(x)))
    inside = [part for part in inside if not (part.is_Pow and part.base in inside)]  # x > 0 says more than x² > 0
    if not unknown.complex:
        conditions = r',\quad '.join(f'{L(argument)} > 0' for argument in inside)
        bound = _shared_bound(inside, x)
        if base.has(x):
            conditions += rf',\quad {L(base)} \ne 1'
            root, _ = base.as_base_exp()
            bound = bound and rf'{bound},\quad {L(x)} \ne {L((1 - root.coeff(x, 0)) / root.coeff(x, 1))}'
        way.add(
            'Dominio',
            conditions + (rf' \;\Rightarrow\; {bound}' if bound and bound != conditions else ''),
            f'Solo los números positivos tienen logaritmo real{", y la base no es 1" if base.has(x) else ""}.',
        )
    above = Mul(*(argument**factor for factor, argument in terms if factor > 0))
    below = Mul(*(argument**-factor for factor, argument in terms if factor < 0))
    number, logs = S.Zero, S.One
    for term in Add.make_args(constant):
        factor, rest = term.as_coeff_Mul()
        if base.has(x):
            logs *= exp(term)
        elif isinstance(rest, log) and factor.is_Rational and base == S.Exp1:
            logs *= rest.args[0] ** factor
        else:
            number += term
    number = sp.simplify(number / log(base)) if base != S.Exp1 else number
    if number == 0:
        target = below * logs
        if above == 1:
            above, target = target, above
        said = equal(write(above), write(target) if target != 1 else '0')
        if [argument for _, argument in terms] == [base]:
            way.add('Pasar a exponencial', equation(above, target), _exponent_of(base))
        else:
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
        way.add('Pasar a exponencial', equation(joined, target), _exponent_of(base))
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


def _exponent_of(base):
    return f'El logaritmo es el exponente al que se eleva {"e" if base == S.Exp1 else spoken(base)}.'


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
