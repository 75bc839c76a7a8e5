"""For which values of its other letters the solutions of an equation hold, and what happens at the exceptions."""

from contextlib import suppress
from dataclasses import replace

import sympy as sp
from sympy import S

from tv_cases import factors_of, zeros_of
from tv_core import UserError, spoken
from tv_domain import conditions
from tv_equations import solve_equation
from tv_measure import Measure
from tv_periods import lies_in
from tv_real_solutions import real_solutions
from tv_regions import SPOKEN_SIGNS, Region, region_spoken
from tv_root_checks import discard, kernels, outcomes_at, plugged, satisfies
from tv_scan import scan
from tv_signs import Signs
from tv_solutions import Unknown, in_order, in_reading_order, listed
from tv_values import exact_at, has_value

NEVER = 'No cumple la ecuación con ningún valor de las letras.'
NEVER_ALL = 'No cumple todas las condiciones con ningún valor de la letra.'
ALONE = 'Con letras, resuelve la ecuación sola: qué soluciones cumplen lo demás depende de ellas.'
SEAMED = (sp.Abs, sp.sign, sp.floor, sp.ceiling, sp.Max, sp.Min, sp.Heaviside)
# From a number of the equation to where it is tried, and from there to a place with which no wave has much in common.
GAP, BESIDE = sp.Rational(3, 8), sp.Rational(1, 97)
SIGNS_OF = {'!=': (-1, 1), '>': (1,), '>=': (0, 1)}
CHECK_IT = 'Según los valores de las letras, alguna solución puede no valer: compruébala en la ecuación.'


def add_provisos(way, equation, typed, unknown, others=()):
    """Says it in the way's warnings: completely when there is one letter, else for the general case.

    `others` are further relations (relation, typed) that the solutions must fulfil.
    """
    x, letter, unknown = unknown.symbol, unknown.letter, replace(unknown, letter=None)
    polynomial = _polynomial(equation, x)
    leading = factors_of(polynomial.LC())
    if others and (way.always or not way.roots or any(root.has(unknown.n, sp.I) for root in way.roots)):
        raise UserError(ALONE)
    if any(root.has(sp.I) for root in way.roots) and polynomial.degree() > 2:
        more = [said for part in _divisors(typed, x) if _may_vanish(part, polynomial, x) for said in _excluded(part, x)]
        way.warnings += _said(way, [(factor, '!=') for factor in [*leading, *_beside_cardano(polynomial)]], more)
        return  # Cardano's formulas pass through complex numbers, and have their own warning
    sentences, whole = None, []
    plain = (equation.lhs - equation.rhs).is_rational_function(x)  # its leading coefficient tells
    if letter is not None:
        whole = [] if plain else _holding_on_intervals(equation, typed, x, letter)
        with suppress(UserError):
            sentences = _of_one_letter(way, equation, typed, leading, whole, Unknown(letter, n=unknown.n), unknown, others)
    if others and sentences is None:
        raise UserError(ALONE)
    if sentences is None:
        equal = [(letter, value) for value in whole] if letter is not None or plain or way.always else _equalities(typed, x)
        sentences = _of_any_letters(way, typed, leading, equal, unknown)
    way.warnings += sentences


def _of_any_letters(way, typed, leading, equal, unknown):
    x = unknown.symbol
    discard(way, unknown, [root for root in way.roots if not satisfies(typed, S.Zero, unknown, root)], NEVER)
    letters = typed.free_symbols - {x}
    needs = [(factor, '!=') for factor in leading]
    own, excluded = {root: [] for root in way.roots}, []
    for part in _divisors(typed, x):
        at = {root: [(factor, '!=') for factor in factors_of(exact_at(part, {x: root}))] for root in way.roots}
        if all({*_strongest(found)} == {*_strongest(at[way.roots[0]])} for found in at.values()):
            needs += [need for found in at.values() for need in found]
            continue
        # Where one solution is excluded, the others hold: k ≠ −1.
        excluded += _excluded(part, x)
        for root, found in at.items():
            own[root] += found
    of_letters = [(inside, sign) for inside, sign in conditions(typed, *letters) if not inside.has(x)]
    for inside, sign in [*of_letters, *conditions(sp.Tuple(*way.roots), *letters)]:
        needs += [(factor, sign) for factor in factors_of(inside)] if sign == '!=' else [(inside, sign)]
    needs += _not_negative(typed, way.roots, x)
    fails = any(_fails_somewhere(typed, unknown, root, [*needs, *own[root]]) for root in way.roots)
    more = [*excluded, *(f'{spoken(letter)} ≠ {spoken(value)}' for letter, value in equal)]
    return [*_said(way, needs, more), CHECK_IT if fails else '']


def _divisors(typed, x):
    return [inside for inside, sign in conditions(typed, x) if sign == '!=']


def _excluded(part, x):
    """What makes a denominator 0, as a need of the solutions: k ≠ −1, x² − a ≠ 0."""
    found = []
    for factor in factors_of(part):
        if factor.has(x):
            rest, slope = factor.subs(x, 0), factor.diff(x)
            is_plain = slope.is_number and factor.is_polynomial(x)
            found.append(f'{spoken(x)} ≠ {spoken(-rest / slope)}' if is_plain else f'{spoken(factor)} ≠ 0')
    return found


def _said(way, needs, more=()):
    said = [f'{spoken(inside)} {SPOKEN_SIGNS[sign]} 0' for inside, sign in _strongest(needs)]
    return [f'{_verb(way)} si {listed([*dict.fromkeys([*said, *more])])}.'] if said or more else []


def _strongest(needs):
    """The needs without those that are always fulfilled or follow from others: of n ≠ 0, n ≥ 0 and n > 0 only the last."""
    needs = list(dict.fromkeys(needs))
    bases = {inside: _bases(inside) for inside, _ in needs}
    differing = {factor for inside, sign in needs if sign == '!=' for factor in bases[inside]}
    signed = {}
    for inside, sign in needs:
        if sign == '>' and not inside.is_positive or sign == '>=' and not inside.is_nonnegative:
            same = sp.expand(inside)
            written, known = signed.get(same, (inside, sign))
            signed[same] = written, '>' if '>' in (sign, known) or {*bases[inside]} <= differing else '>='
    told = {factor for inside, sign in signed.values() if sign == '>' for factor in [*bases[inside], *_bases(1 / inside)]}
    found = []
    for inside, sign in needs:
        if sign == '!=':
            found += [(factor, sign) for factor in bases[inside] if factor not in told and not factor.is_positive]
        elif (same := sp.expand(inside)) in signed:
            found.append(signed[same])
    return list(dict.fromkeys(found))


def _is_even_root(part):
    return part.is_Pow and part.exp.is_Rational and part.exp.q % 2 == 0


def _bases(inside):
    """What is 0 where the expression is: the factors of its numerator, without the bars of an absolute value."""
    return [factor.args[0] if isinstance(factor, sp.Abs) else factor for factor in factors_of(inside)]


def _not_negative(typed, roots, x):
    """What an even root or an absolute value with the unknown equals: in v = ω√(A² − x²), v/ω ≥ 0.

    Only where it is the same for all solutions.
    """
    left, right, found = typed, S.Zero, []
    while len(inner := kernels(left, x) - {x}) == 1:
        kernel, t = inner.pop(), sp.Dummy('t')
        whole = sp.numer(sp.together((left - right).xreplace({kernel: t})))
        if not whole.is_polynomial(t) or sp.degree(whole, t) != 1:
            break
        factor, rest = sp.Poly(whole, t).all_coeffs()
        value = -rest / factor
        if isinstance(kernel, sp.Abs) or _is_even_root(kernel):
            values = {_at_least_0(exact_at(value, {x: root})) for root in roots}
            found += [
                (inside, sign) for inside, sign in values if len(values) == 1 and has_value(inside) and not _is_even_root(inside)
            ]
        if value.has(x) or not kernel.is_Pow or not kernel.exp.is_Rational:
            break
        left, right = kernel.base, value ** (1 / kernel.exp)
    return found


def _at_least_0(value):
    """The need for a value not to be negative, without its positive factors: f > 0 for 1/(2πf)."""
    above, below = (
        sp.Mul(*(factor for factor in sp.Mul.make_args(sp.factor(part)) if not factor.is_positive))
        for part in sp.fraction(sp.together(value))
    )
    return (above * below, '>') if above.is_number and above != 0 else (above / below, '>=')


def _beside_cardano(polynomial):
    """What else must not be 0: the general formulas may divide by b² − 3ac."""
    if polynomial.degree() != 3:
        return []
    a, b, c, _ = polynomial.all_coeffs()
    return factors_of(b**2 - 3 * a * c)


def _may_vanish(part, polynomial, x):
    return part.is_polynomial(x) and bool(factors_of(sp.resultant(polynomial, part, x)))


def _fails_somewhere(typed, unknown, root, needs):
    """Whether a root is none, or the equation has no value there, though its letters fulfil the needs."""
    signs = [(Measure(inside), SIGNS_OF[sign]) for inside, sign in needs] + [(Measure(root), (-1, 0, 1))]
    return any(
        outcome is not True and all(measure.sign(values) in allowed for measure, allowed in signs)
        for values, outcome in outcomes_at(typed, S.Zero, unknown, root)
    )


def _verb(way):
    return 'Vale' if way.roots or way.always else 'No hay solución'


def _polynomial(equation, x):
    """The equation without denominators, as a polynomial in x; 1 when it is none."""
    above = sp.expand(sp.numer(sp.together(equation.lhs - equation.rhs)))
    return sp.Poly(above if above != 0 and above.is_polynomial(x) else 1, x)


def _of_one_letter(way, equation, typed, leading, whole, letter, unknown, others):
    x, a = unknown.symbol, letter.symbol
    if any(root.has(sp.I) for root in way.roots):  # x² + a² = 0: real only where they meet
        leading = [*leading, *factors_of(_polynomial(equation, x).discriminant())]
    exceptions = [zeros_of(factor) for factor in leading]
    if None in exceptions:
        return None
    values = {*whole, *(value for zeros in exceptions for _, value in zeros)}
    regions = {}
    for root in way.roots:
        # Of a family, one member or the other: where a single one is undefined, the rest still hold.
        tried = [Signs(plugged(typed, x, member), [], letter) for member in _two_members(root, unknown.n)]
        if any(signs.period is not None for signs in tried):
            return None
        wheres = [signs.where('==') for signs in tried]
        regions[root] = sp.Union(*wheres)
        if any(numbers != wheres[0] for numbers in wheres):
            way.warnings.append('Salvo donde la ecuación no está definida.')
        for relation, other in others:
            bound = Signs(plugged(other, x, root), [], letter)
            if bound.period is not None:
                return None
            regions[root] &= bound.where(relation.rel_op)
        values.update(
            end
            for signs in tried
            for end, *beside in zip(signs.ends[1:], signs.between, signs.between[1:])
            if beside == [0, 0] and not lies_in(end, regions[root])
        )
    cases = {value: _case(equation, typed, a, value, unknown, others) for value in in_order(values)}
    cases = {value: said for value, said in cases.items() if said}
    discard(
        way, unknown, [root for root, numbers in regions.items() if numbers.is_empty], NEVER_ALL if others else NEVER
    )
    groups = {}
    for root, numbers in ({root: regions[root] for root in way.roots} or {None: S.Reals}).items():
        groups.setdefault(numbers - sp.FiniteSet(*cases), []).append(root)
    sentences = []
    for numbers, roots in groups.items():
        if numbers != S.Reals and not numbers.is_empty:
            which = '' if len(groups) == 1 else listed([f'{x} = {in_reading_order(root, spoken)}' for root in roots])
            verb = _verb(way) if not which else f'{which} vale' if len(roots) == 1 else f'{which} valen'
            sentences.append(f'{verb} si {region_spoken(Region(numbers), letter)}.')
    return [*sentences, *(f'Si {spoken(a)} = {spoken(value)}, {said}.' for value, said in cases.items())]


def _two_members(root, n):
    members = [root.subs(n, count) for count in (0, 1, 2)] if root.has(n) else [root]
    return [member for member in members if member != 0][:2] or [S.Zero]


def _holding_on_intervals(equation, typed, x, letter):
    """The values of the letter at which the equation is true of whole intervals: |x − m| = |x − 3| with m = 3.

    They solve it at every x there: at two close ones, both differences are 0.
    """
    found, places = set(), {1 + GAP}
    if typed.has(*SEAMED) or any(sign != '!=' for _, sign in conditions(typed, x)):  # else one place speaks for all
        sizes = {S.Zero, S.One, *map(abs, typed.atoms(sp.Rational))}
        places = {side * (size + GAP) for size in sizes for side in (1, -1)}
    for place in places:
        pair = [sp.Abs(plugged(typed, x, value), evaluate=False) for value in (place, place + BESIDE)]
        both = Measure(sp.Add(*pair, evaluate=False))
        with suppress(UserError):
            values = [value for value in scan(both, letter, S.Reals).turns if both.sign({letter: value}) == 0]
            found.update(_exact(value, equation.subs(x, 1), both, letter) for value in values)
    return found


def _equalities(typed, x):
    """Simple ones between its letters that make an equation true of whole intervals: √(x + a) = √(x + b) with a = b."""
    letters, found = sorted(typed.free_symbols - {x}, key=str), []
    for at, letter in enumerate(letters):
        others = letters[at + 1 :]
        for value in (S.Zero, S.One, S.NegativeOne, *others, *(-other for other in others)):
            measure = Measure(plugged(typed, letter, value))
            tries = [
                {x: place, **{other: start + GAP * i for i, other in enumerate(letters)}, letter: S.One}
                for start in (S(7) / 5, S(23) / 9)
                for place in (1 + GAP, 1 + GAP + BESIDE)
            ]
            if all(measure.sign(values) == 0 for values in tries):
                found.append((letter, value))
    return found


def _exact(value, equation, both, letter):
    """A decimal value of the letter as the formula that it is: 2^(m·x) = 3^x holds with m = ln 3/ln 2."""
    if not value.has(sp.Float) or not isinstance(equation, sp.Eq):
        return value
    with suppress(UserError):
        for root in solve_equation(*equation.args, Unknown(letter), brief=True).roots:
            if not root.free_symbols and both.sign({letter: root}) == 0 and abs(root - value).evalf() < 1e-9 * abs(value):
                return root
    return value


def _case(equation, typed, letter, value, unknown, others):
    """What the equation gives for one value of its letter; nothing where it has no meaning."""
    x = unknown.symbol
    sides = [exact_at(side, {letter: value}) for side in equation.args]
    if any(side.has(S.NaN, S.ComplexInfinity, sp.I) for side in sides):
        return None
    links = [
        (
            link.func(*(exact_at(side, {letter: value}) for side in link.args), evaluate=False),
            plugged(whole, letter, value),
        )
        for link, whole in others
    ]
    found = real_solutions(sp.Eq(*sides, evaluate=False), plugged(typed, letter, value), links, unknown)
    if isinstance(found, Region) and not found.set.is_empty:
        return (
            f'cualquier {x} es solución' if found.set == S.Reals else f'se cumple con {region_spoken(found, unknown)}'
        )
    if not found.roots:
        return 'no hay solución'
    return listed([f'{x} = {in_reading_order(root, spoken)}' for root in in_order(found.roots)], 'o')
