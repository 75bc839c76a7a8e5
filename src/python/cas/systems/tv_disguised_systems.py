"""Systems of logarithms, powers and roots that hide a plain one: unwrapped equation by equation, or by new letters."""

import math
from itertools import product as every

import sympy as sp
from sympy import Add, Mul, Pow, S, log

from tv_board import rows
from tv_core import sym, to_latex as L
from tv_polynomial_systems import counters_beside, single_solutions
from tv_root_checks import kernels
from tv_solutions import equation, follows
from tv_system_answers import Answers, braced, ordered_system, system_latex


def by_new_letters(sides, unknowns, solve):
    """2ˣ + 3ʸ = 7 and 2ˣ⁺¹ − 3ʸ⁺¹ = −1 are linear in u = 2ˣ and v = 3ʸ. None when no such change fits."""
    taken = {symbol.name for side in sides for symbol in side.free_symbols}
    letters = [sym(name) for name in 'uvwpqrs' if name not in taken][: len(unknowns)]
    sides = [_separated(side, unknowns) for side in sides]
    change = {}
    for unknown, letter in zip(unknowns, letters):
        found = _common_kernel(sides, unknown, letter)
        if found is None or found[0].has(*(set(unknowns) - {unknown})):
            return None
        change[unknown] = (found[0], unknown if found[0] == unknown else letter)
        sides = sides if found[0] == unknown else [sp.expand(side.xreplace(found[1])) for side in sides]
    renamed = {kernel: letter for kernel, letter in change.values() if kernel != letter}
    if (
        not renamed
        or len(change) < len(unknowns)
        or any(side.has(*(set(unknowns) - set(dict(change.values())))) for side in sides)
    ):
        return None
    letters = [letter for _, letter in change.values()]
    answers = Answers().add(
        'Cambio de variables',
        r',\quad '.join(f'{L(letter)} = {_kernel_latex(kernel)}' for kernel, letter in renamed.items()),
        'Cada incógnita aparece solo dentro de una misma función.',
    )
    inner = solve([(side, S.Zero) for side in sides], letters)
    if any(len(values) < len(letters) for values in inner.found):
        return None
    answers.add('Escribir el sistema nuevo', ordered_system(sides, letters))
    answers.steps += inner.steps
    lines = []
    for values in inner.found:
        roots = []
        for (unknown, (kernel, letter)), counter in zip(change.items(), counters_beside(*sides, *unknowns)):
            roots.append(single_solutions(kernel, values[letter], unknown, False, counter).roots)
            lines += follows(f'{_kernel_latex(kernel)} = {L(values[letter])}', unknown, roots[-1])
        answers.found += [dict(zip(unknowns, combination)) for combination in every(*roots)]
    if lines:
        answers.add('Deshacer el cambio', rows(*dict.fromkeys(lines)))
    return answers.add('Solución' if len(answers.found) < 2 else 'Soluciones', system_latex(answers, unknowns))


def unwrapped(equations, unknowns, solve):
    """log x + log y = 3 is x·y = 1000, and 2ˣ·4ʸ = 8 is x + 2y = 3. None when no equation is of such a kind."""
    plain, reasons = [], []
    for left, right in equations:
        for unwrap, why in _UNWRAPPINGS:
            sides = unwrap(left - right, unknowns)
            if sides is not None:
                left, right = sides
                reasons.append(why)
                break
        plain.append((left, right))
    if not reasons:
        return None
    answers = solve(plain, unknowns)
    told = Answers().add(
        'Pasar a un sistema sencillo', braced(equation(*pair) for pair in plain), ' '.join(dict.fromkeys(reasons))
    )
    answers.steps = told.steps + answers.steps
    return answers


def _separated(side, unknowns):
    """2^(x + y) as 2ˣ·2ʸ, and log(x²/y) as 2·log x − log y where log x and log y say that both are positive."""
    side = side.replace(
        lambda part: isinstance(part, log) and part.has(*unknowns) and _keeps_signs(part, unknowns),
        lambda part: sp.expand_log(part, force=True),
    )
    return sp.expand(side)


def _keeps_signs(logarithm, unknowns):
    """ln x³ is 3·ln x, but ln x² and ln(x·y) also have values where x is negative."""
    letters = logarithm.free_symbols & set(unknowns)
    return len(letters) == 1 and not logarithm.args[0].subs(letters.pop(), -sp.Dummy(positive=True)).is_positive


def _common_kernel(sides, x, letter):
    """The function in which alone x stands, with what each of its appearances is in terms of the letter."""
    found = set().union(*(kernels(side, x) for side in sides))
    if found == {x}:
        powers = {part for side in sides for part in side.atoms(Pow) if part.base == x}
        bare = any(side.xreplace(dict.fromkeys(powers, letter)).has(x) for side in sides)
        return (x, {}) if bare or len(powers) != 1 else (next(iter(powers)), dict.fromkeys(powers, letter))
    if len(found) == 1 and isinstance(next(iter(found)), log):
        kernel = found.pop()
        bases = {
            part.base for side in sides for part in side.atoms(Pow) if isinstance(part.base, log) and part.is_number
        }
        base = min(bases, key=sp.default_sort_key) if bases else S.One
        return kernel / base, {kernel: letter * base}
    if len(found) == 1:
        return next(iter(found)), dict.fromkeys(found, letter)
    if found and all(kernel.as_base_exp()[0] == x and kernel.as_base_exp()[1].is_Rational for kernel in found):
        index = math.lcm(*(kernel.as_base_exp()[1].q for kernel in found))
        return Pow(x, S.One / index), {kernel: letter ** (index * kernel.as_base_exp()[1]) for kernel in found}
    rates = {kernel: sp.expand(_logarithm(kernel) / x) for kernel in found}
    if not rates or not all(rate.is_number and rate.is_real for rate in rates.values()):
        return None
    first = min(found, key=lambda kernel: (bool(rates[kernel] < 0), abs(rates[kernel])))
    ratios = {kernel: sp.cancel(rate / rates[first]) for kernel, rate in rates.items()}
    if not all(ratio.is_Rational for ratio in ratios.values()):
        return None
    index = math.lcm(*(ratio.q for ratio in ratios.values()))
    return first ** (S.One / index), {kernel: letter ** (index * ratio) for kernel, ratio in ratios.items()}


def _kernel_latex(kernel):
    """ln x/ln 2 as log₂ x."""
    above, below = sp.fraction(kernel)
    if not (isinstance(above, log) and isinstance(below, log)):
        return L(kernel)
    return L(above).replace(r'\ln', rf'\log_{{{L(below.args[0])}}}', 1)


def _logarithm(product):
    """Of a product of powers with positive bases, in logarithms of primes: those of 4 and 8 must be seen to be alike."""
    powers = [factor.as_base_exp() for factor in Mul.make_args(product)]
    return sp.expand(Add(*(times * _in_primes(log(base)) for base, times in powers)))


def _in_primes(expression):
    def split(part):
        return Add(*(times * log(prime) for prime, times in sp.factorrat(part.args[0]).items()))

    return expression.replace(lambda part: isinstance(part, log) and part.args[0].is_Rational, split)


def _without_logarithms(whole, unknowns):
    """A sum of multiples of logarithms, as an equation of their arguments."""
    whole = sp.expand(sp.numer(sp.together(whole)), log=False)
    factors, constant = {}, S.Zero
    for term in Add.make_args(whole):
        number, rest = term.as_independent(*unknowns)
        if rest == 1 or not term.has(*unknowns):
            constant -= term
        elif isinstance(rest, log):
            factors[rest.args[0]] = factors.get(rest.args[0], 0) + number
        else:
            return None
    first = next(iter(factors.values()), None)
    ratios = {inside: sp.cancel(_in_primes(number / first)) for inside, number in factors.items()}
    if not ratios or not all(ratio.is_Rational for ratio in ratios.values()):
        return None
    scale = math.lcm(*(ratio.q for ratio in ratios.values()))
    number = sp.exp(sp.expand(sp.cancel(_in_primes(constant * scale / first))))
    above = Mul(*(inside ** (ratio * scale) for inside, ratio in ratios.items() if ratio > 0))
    below = Mul(*(inside ** (-ratio * scale) for inside, ratio in ratios.items() if ratio < 0))
    return sp.expand(above * sp.denom(number)), sp.expand(sp.numer(number) * below)


def _without_powers(whole, unknowns):
    """One product of powers equal to another, as an equation of their exponents."""
    constant, rest = whole.as_independent(*unknowns, as_Add=True)
    terms = [*Add.make_args(rest), *([constant] if constant != 0 else [])]
    if len(terms) != 2:
        return None
    first, second = sorted(terms, key=lambda term: not term.is_positive)
    bases = [factor.as_base_exp()[0] for term in (first, -second) for factor in Mul.make_args(term)]
    if not all(base.is_number and base.is_positive for base in bases):
        return None
    exponents = _logarithm(first) - _logarithm(-second)
    unit = sp.gcd_list([term.as_independent(*unknowns)[0] for term in Add.make_args(exponents) if term.has(*unknowns)])
    constant, rest = sp.expand(sp.cancel(exponents / unit)).as_independent(*unknowns, as_Add=True)
    return (-rest, constant) if rest.could_extract_minus_sign() else (rest, -constant)


_UNWRAPPINGS = (
    (_without_logarithms, 'Se reúnen los logaritmos y se igualan sus argumentos; habrá que comprobar.'),
    (_without_powers, 'Con la misma base, se igualan los exponentes.'),
)
