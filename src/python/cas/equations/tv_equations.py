"""One equation with one unknown, solved by the first method of school that fits it.

What the unknown stands in decides: `kernels` are the largest parts that no sum, product or whole power takes apart.
x² + 3x has the kernel x; ln x + 2 = 0 has ln x; √(x + 7) = x − 5 has x and √(x + 7).
"""

from collections.abc import Callable
from dataclasses import dataclass

import sympy as sp
from sympy import Abs, Mul, Pow, S, exp, log

from tv_absolute_equations import absolute_way
from tv_fraction_equations import fractions_way
from tv_radical_equations import radical_way
from tv_approximate import searched_way
from tv_core import UserError, parse, same_value, simplest, spoken, to_latex as L
from tv_exponential_equations import exponential_way
from tv_logarithm_equations import logarithm_way
from tv_perfect_powers import out_of_roots
from tv_periods import TRIGONOMETRIC
from tv_polynomials import polynomial_way, real_root
from tv_root_checks import discard, kernels, outcomes_of, satisfies
from tv_solutions import Way, either, equation, statement
from tv_substitution import FACTORS_WHY, each_factor, letter_for, through
from tv_trig_equations import trigonometric_way

DEEPEST = 6
HYPERBOLIC = (sp.sinh, sp.cosh, sp.tanh, sp.coth, sp.sech, sp.csch)


@dataclass(frozen=True)
class Rule:
    """A method: which kernels it can deal with, and the way it finds (None when it does not fit after all)."""

    fits: Callable
    way: Callable


def solve_equation(left, right, unknown, brackets=False, brief=False, depth=0):
    """The way from left = right to its solutions.

    `brackets`: the equation was typed with parentheses. `brief`: it belongs to a longer derivation and takes few steps.
    At `depth` 0 every root found is put back into the equation.
    """
    x = unknown.symbol
    found = kernels(left, x) | kernels(right, x)
    if way := _bracket_power_way(left, right, unknown, depth):
        return way
    if (found <= {x} and (left - right).is_polynomial(x)) or not sp.expand(left - right).has(x):
        way = polynomial_way(left, right, unknown, brackets, brief)
        return _by_numbers(left, right, unknown) if way is None else way
    if depth == 0 and same_value(left, right) and sp.simplify(left - right) == 0:
        return _identity(left, right, unknown)
    for rule in RULES if depth <= DEEPEST else ():
        if rule.fits(found, left, right, x):
            way = rule.way(left, right, unknown, solve_equation, depth)
            if way is not None:
                return way if depth else _checked(way, left, right, unknown)
    return _by_numbers(left, right, unknown)


def _identity(left, right, unknown):
    way = Way(always=rf'{L(unknown.symbol)}\in {unknown.numbers}')
    if (left - right).has(log, *TRIGONOMETRIC[2:]) or any(
        sp.denom(sp.together(side)).free_symbols for side in (left, right)
    ):
        way.warnings.append('Se cumple donde los dos lados están definidos.')
    return way.add('Identidad', way.always, 'Los dos lados son la misma función, escrita de dos maneras.')


def _checked(way, left, right, unknown):
    false = [root for root in way.roots if not satisfies(left, right, unknown, root)]
    if any(False in outcomes_of(left, right, unknown, root) for root in false):
        return discard(way, unknown, false, 'Al sustituir en la ecuación original, no se cumple.')
    return discard(way, unknown, false, 'Ahí la ecuación original no está definida.')


def _with_unknown(product, x):
    return [factor for factor in Mul.make_args(product) if factor.has(x)]


def _is_divisor(part):
    return part.as_base_exp()[0] is not S.Exp1 and part.as_base_exp()[1].is_negative


def _product_way(left, right, unknown, solve, depth):
    """x·ln x = 0 as it is; x·eˣ = 2eˣ after factoring."""
    x, way = unknown.symbol, Way()
    written = left if right == 0 and left.is_Mul else sp.factor(left - right)
    parts = _with_unknown(written, x)
    if len(parts) < 2 or kernels(written, x) <= {x}:
        return None
    if written != left:
        why = 'No se divide entre lo que tiene la incógnita: se perdería una solución.'
        way.add('Factorizar', equation(written), why)
    never = [part for part in parts if part.as_base_exp()[0].is_positive]
    factors = list(
        dict.fromkeys(
            part.as_base_exp()[0] if part.as_base_exp()[1].is_positive else part
            for part in parts
            if part not in never and not _is_divisor(part)
        )
    )
    why = FACTORS_WHY if not never else FACTORS_WHY[:-1] + f', y {spoken(never[0])} nunca es 0.'
    each_factor(way, factors, unknown, solve, depth, why)
    false = [root for root in way.roots if not satisfies(left, right, unknown, root)]
    return discard(way, unknown, false, 'Ahí la ecuación original no está definida.')


# function → its inverse, what the function can be, and how that is said
_INVERSES = {
    log: (exp, lambda value: True, ''),
    sp.asin: (sp.sin, lambda value: abs(value) <= sp.pi / 2, 'El arcoseno va de −π/2 a π/2.'),
    sp.acos: (sp.cos, lambda value: 0 <= value <= sp.pi, 'El arcocoseno va de 0 a π.'),
    sp.atan: (sp.tan, lambda value: abs(value) < sp.pi / 2, 'El arcotangente está entre −π/2 y π/2.'),
    sp.sinh: (lambda value: sp.asinh(value).rewrite(log), lambda value: True, ''),
    sp.cosh: (
        lambda value: sp.acosh(value).rewrite(log),
        lambda value: value >= 1,
        'El coseno hiperbólico nunca es menor que 1.',
    ),
    sp.tanh: (
        lambda value: sp.atanh(value).rewrite(log),
        lambda value: abs(value) < 1,
        'La tangente hiperbólica está entre −1 y 1.',
    ),
    sp.asinh: (sp.sinh, lambda value: True, ''),
    sp.acosh: (sp.cosh, lambda value: value >= 0, 'Un arcocoseno hiperbólico nunca es negativo.'),
    sp.atanh: (sp.tanh, lambda value: True, ''),
}


def _one_kernel_way(left, right, unknown, solve, depth):
    """The unknown stands only inside one function."""
    x, way = unknown.symbol, Way()
    whole = sp.expand(left - right)
    kernel = next(iter(kernels(whole, x)))
    t = letter_for(unknown)
    inner = whole.subs(kernel, t)
    if inner.has(x):
        return None
    factor, rest = inner.coeff(t, 1), inner.coeff(t, 0)
    if factor.has(t) or sp.expand(factor * t + rest - inner) != 0:
        return through(way, kernel, t, inner, unknown, solve, depth, f'{spoken(kernel)} no puede valer eso.')
    if kernel.func in (sp.floor, sp.ceiling):
        return _rounded_way(way, kernel, simplest(-rest / factor), unknown)
    if kernel.is_Pow and not kernel.exp.has(x):
        return _letter_power_way(way, kernel, simplest(-rest / factor), (left, right), unknown, solve, depth)
    if kernel.func not in _INVERSES:
        return None
    back, possible, range_why = _INVERSES[kernel.func]
    value = simplest(-rest / factor)
    # An angle is shown in the request's unit.
    unit = 2 * parse('asin(1)') / sp.pi if kernel.func in (sp.asin, sp.acos, sp.atan) else S.One
    if equation(left, right) != equation(unit * kernel, unit * value):
        way.add('Despejar la función', equation(unit * kernel, unit * value))
    if value.is_number and not unknown.complex and not possible(value):
        return way.add('Conclusión', statement(way, unknown), range_why)
    targets = [back(value)]
    if kernel.func is sp.cosh and value != 1:
        targets.append(-targets[0])
    argument = kernel.args[0]
    way.add('Función inversa', either(argument, targets), range_why)
    if argument == x:
        way.roots = targets
        return way
    solved = [solve(argument, target, unknown, brief=True, depth=depth + 1) for target in targets]
    way.roots = [root for inner in solved for root in inner.roots]
    way.warnings += [warning for inner in solved for warning in inner.warnings]
    if len(solved) == 1:
        way.steps += solved[0].steps
        return way
    return way.add(f'Despejar {x}', statement(way, unknown))


def _bracket_power_way(left, right, unknown, depth):
    """M = C(1 + i/12)¹² and B = k/(r² + R²)^(3/2): beside letters, the unknown stands only in one power of a bracket."""
    x, whole = unknown.symbol, left - right
    powers = [part for part in whole.atoms(Pow) if part.has(x)]
    if unknown.complex or not powers or not whole.free_symbols - {x}:
        return None
    power, t = max(powers, key=lambda part: part.count_ops()), letter_for(unknown)
    (base, n), inner = power.args, whole.subs(power, t)
    if base == x or not n.is_Rational or abs(n.p) < 3 or inner.has(x) or (factor := sp.simplify(inner.diff(t))).has(t):
        return None
    value = simplest(-inner.subs(t, 0) / factor)
    if n < 0:
        power, value, n = 1 / power, simplest(1 / value), -n
    way = Way()
    if {left, right} != {power, value}:
        way.add('Despejar la potencia', equation(power, value))
    root = real_root(value, n)
    targets = [root] if n.p % 2 else [root, -root]
    why = None if n.p % 2 else f'Con los dos signos, y solo si {spoken(value)} ≥ 0.'
    way.add(f'Raíz de índice {n}' if n.is_Integer else f'Elevar a {1 / n}', either(base, targets), why)
    way.roots = [found for target in targets for found in solve_equation(base, target, unknown, brief=True, depth=depth + 1).roots]
    return way.add(f'Despejar {x}', statement(way, unknown))


def _letter_power_way(way, power, value, sides, unknown, solve, depth):
    """(1 + r)ⁿ = A/P, where n is a letter."""
    base, exponent = power.args
    if set(sides) != {power, value}:
        way.add('Despejar la potencia', equation(power, value))
    root = value ** (1 / exponent)
    way.add(f'Raíz de índice {spoken(exponent)}', equation(base, root), f'Se supone {spoken(base)} > 0.')
    way.warnings.append(f'Se supone {spoken(base)} > 0.')
    if base == unknown.symbol:
        way.roots = [root]
        return way
    return way.follow(solve(base, root, unknown, brief=True, depth=depth + 1))


def _rounded_way(way, kernel, value, unknown):
    """⌊A⌋ = k holds for k ≤ A < k + 1."""
    x, inside = unknown.symbol, kernel.args[0]
    if value.free_symbols:
        return None
    if not value.is_integer:
        return way.add('Conclusión', statement(way, unknown), 'Redondear da siempre un número entero.')
    down = kernel.func is sp.floor
    low, high = (value, value + 1) if down else (value - 1, value)
    signs = (r'\le', '<') if down else ('<', r'\le')
    way.add(
        'Quitar el redondeo',
        f'{L(low)} {signs[0]} {L(inside)} {signs[1]} {L(high)}',
        'Todos esos números se redondean al mismo.',
    )
    slope = inside.coeff(x, 1)
    if not (inside.is_polynomial(x) and sp.degree(inside, x) == 1 and slope.is_positive):
        return None
    start = inside.coeff(x, 0)
    way.always = f'{L((low - start) / slope)} {signs[0]} {L(x)} {signs[1]} {L((high - start) / slope)}'
    return way if inside == x else way.add(f'Despejar {x}', way.always)


def _hyperbolic_way(left, right, unknown, solve, depth):
    """sinh x = cosh x in powers of e."""
    if not (left - right).has(*HYPERBOLIC):
        return None
    whole = sp.expand((left - right).rewrite(exp))
    way = Way().add('Escribir con exponenciales', equation(whole), 'sinh x = (eˣ − e⁻ˣ)/2 y cosh x = (eˣ + e⁻ˣ)/2.')
    return way.follow(solve(whole, S.Zero, unknown, brief=True, depth=depth + 1))


def _by_numbers(left, right, unknown):
    """Nothing else fits: the zeros of the difference, as decimals."""
    x = unknown.symbol
    whole = left - right
    if unknown.complex or whole.free_symbols != {x}:
        raise UserError(f'No encontré la forma de despejar {spoken(x)} en esta ecuación.')
    return searched_way(whole, unknown)


def _perfect_powers_way(left, right, unknown, solve, depth):
    """√(x² − 2x + 1) is |x − 1|."""
    sides = out_of_roots(left), out_of_roots(right)
    # √(x³) = |x|·√x still has a root.
    if unknown.complex or _count_roots(sides, unknown.symbol) == _count_roots((left, right), unknown.symbol):
        return None
    way = Way().add('Sacar de la raíz', equation(*sides), 'El radicando es una potencia exacta, y √(a²) = |a|.')
    return way.follow(solve(*sides, unknown, brief=True, depth=depth + 1))


def _count_roots(sides, x):
    return sum(kernel.is_Pow for side in sides for kernel in kernels(side, x))


def _all_in(*kinds, beside_x=False):
    """Every kernel is of these kinds; `beside_x` allows x itself among them."""

    def fits(found, left, right, x):
        others = found - {x} if beside_x else found
        return bool(others) and all(isinstance(kernel, kinds) for kernel in others)

    return fits


def _in_roots(found, left, right, x):
    others = found - {x}
    return bool(others) and all(kernel.is_Pow and kernel.exp.is_Rational for kernel in others)


def _in_exponents(found, left, right, x):
    return all(not kernel.as_base_exp()[0].has(x) and kernel.as_base_exp()[1].has(x) for kernel in found)


RULES = (
    Rule(lambda found, left, right, x: found <= {x}, fractions_way),
    Rule(lambda found, left, right, x: right == 0 and len(_with_unknown(left, x)) > 1, _product_way),
    Rule(_all_in(Abs, beside_x=True), absolute_way),
    Rule(_in_roots, _perfect_powers_way),
    Rule(_in_roots, radical_way),
    Rule(_all_in(log), logarithm_way),
    Rule(
        lambda found, left, right, x: len(found) > 1 and _all_in(*HYPERBOLIC, exp)(found, left, right, x),
        _hyperbolic_way,
    ),
    Rule(_in_exponents, exponential_way),
    Rule(_all_in(*TRIGONOMETRIC), trigonometric_way),
    Rule(lambda found, left, right, x: len(found) == 1, _one_kernel_way),
    Rule(lambda found, left, right, x: True, _product_way),
)
