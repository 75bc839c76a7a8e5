"""An answer that depends on other letters, case by case: ∫₁^∞ x^(−p) dx is 1/(p − 1) if p > 1, and diverges if p ≤ 1.

The signs of a few expressions in the letters cut their values into regions. The question is answered with numbers at
samples of each region, and a formula is given only for the regions where it agrees with them.

A question is any object with
    f                    its function
    letters              the letters beside the variable
    given(values)        the same question with some letters replaced
    turning()            expressions in the letters at whose zeros the answer may change; idle ones do no harm
    value()              the answer when no letter is left: a number, ±∞, nan (there is none), UNDEFINED or ANY
    formula(sample)      (value, steps) for letters that carry signs, or None; `sample` gives each a typical number
"""

from contextlib import suppress
from dataclasses import dataclass
from itertools import product

import sympy as sp
from sympy import Rational, S

from tv_conditions import condition_for
from tv_patience import within
from tv_values import exact_at, has_value, is_real_throughout, value_at

UNDEFINED = sp.Symbol('undefined')  # the question has no sense there
ANY = sp.Symbol('any')  # a degenerate question, which may go with whichever case reads best
MOST_REGIONS = 45
MOST_ALTERNATIVES = 5
PATIENCE = 8  # seconds for a whole discussion


class Undecided(Exception):
    """The cases cannot be told apart, or one of them cannot be answered."""


@dataclass(frozen=True)
class Case:
    """The value (nan where there is none) while the condition holds."""

    value: sp.Expr
    condition: sp.Basic
    steps: list


def discuss(question):
    """The cases in which the question has a sense, the most telling first, and the letters that were assumed positive.

    That is assumed only when the whole discussion fails or is too long to read. Raises Undecided.
    """
    try:
        cases = within(PATIENCE, lambda: _cases(question))
        if cases and sum(len(sp.Or.make_args(case.condition)) for case in cases) <= MOST_ALTERNATIVES:
            return cases, []
    except Undecided:
        pass
    positive = {letter: sp.Symbol(letter.name, positive=True) for letter in question.letters}
    cases = within(PATIENCE / 2, lambda: _cases(question.given(positive)))
    if not cases:
        raise Undecided
    return cases, sorted(positive, key=str)


def function_given(f, x, values):
    """f with values for some letters; nan when that makes it no real function of x, as aˣ with a ≤ 0."""
    bases = [exact_at(part.base, values) for part in f.atoms(sp.Pow) if part.exp.has(x)]
    return S.NaN if any(base.is_nonpositive for base in bases) else exact_at(f, values)


@dataclass
class _Region:
    fixed: dict  # the equalities that hold in it: letter → expression in the others
    samples: list
    values: list = ()


def _cases(question, more=()):
    turning = sorted({*_all_turning(question), *more}, key=_in_order)
    regions = _regions(turning, sorted(question.letters, key=str))
    for region in regions.values():
        values = [question.given(sample).value() for sample in region.samples]
        region.samples = [sample for sample, value in zip(region.samples, values) if value is not ANY]
        region.values = [value for value in values if value is not ANY]
    regions = {signs: region for signs, region in regions.items() if region.samples}
    for region in regions.values():
        _look_farther(region, question, turning)
    left = {signs: region for signs, region in regions.items() if set(region.values) != {UNDEFINED}}
    if all(region.fixed for region in left.values()):
        raise Undecided  # single values, as n = −1 in xⁿ for x < 0: there are more of them than were tried
    cases = []
    while left:
        region = min(left.values(), key=lambda region: (not _is_number(region.values[0]), len(region.fixed)))
        value, steps = _answer_in(region, question, turning)
        hidden = set(_factors(sp.denom(sp.together(value)))) if _is_number(value) else set()
        if not more and not {-part for part in turning} | set(turning) >= hidden:
            return _cases(question, hidden)  # the formula has none where it divides by 0, but the question may
        held = [signs for signs, other in left.items() if _holds(value, other)]
        cases.append(Case(value, condition_for(held, list(regions), turning), steps))
        left = {signs: other for signs, other in left.items() if signs not in held}
    return cases


def _look_farther(region, question, turning):
    """Adds samples beyond the numbers of the question: a turn that the list misses may lie as far out as they do."""
    sizes = [max(abs(number), 1 / abs(number)) for number in question.f.atoms(Rational) if number != 0]
    reach, first = 2 * max(sizes, default=0) + Rational(3, 8), region.samples[0]
    for letter in first if reach > 7 and not region.fixed else ():
        for number in (reach, -reach):
            sample = {**first, letter: number}
            if _signs_at(turning, sample) == _signs_at(turning, first) and (number > 0 or not letter.is_positive):
                with suppress(Undecided):
                    value = within(0.3, lambda sample=sample: question.given(sample).value(), ANY)
                    if value is not ANY:
                        region.samples.append(sample)
                        region.values.append(value)


def _is_number(value):
    return value is not UNDEFINED and has_value(value)


def _holds(answer, region):
    for sample, value in zip(region.samples, region.values):
        if not _is_number(value):
            if answer != value:
                return False
            continue
        if not is_real_throughout(answer, {letter: float(number) for letter, number in sample.items()}):
            return False
        found, wanted = value_at(exact_at(answer, sample), {}), value_at(value, {})
        if found is None or wanted is None or abs(found - wanted) > 1e-7 * abs(wanted) + 1e-11:
            return False
    return True


def _answer_in(region, question, turning):
    if not _is_number(region.values[0]):
        if _holds(region.values[0], region):
            return region.values[0], []
        raise Undecided
    if len(region.values) > 1 and not region.values[0].is_Float and _holds(region.values[0], region):
        return within(0.7, lambda: _formula_in(region, question, turning)) or (region.values[0], [])  # for its steps
    found = _formula_in(region, question, turning)
    if found is None:
        raise Undecided
    return found


def _formula_in(region, question, turning):
    question = question.given(region.fixed)
    sample = {letter: number for letter, number in region.samples[0].items() if letter in question.letters}
    for signed, back in _with_signs(sample, [exact_at(part, region.fixed) for part in turning]):
        numbers = {symbol: meaning.subs(sample) for symbol, meaning in back.items()}
        found = question.given(signed).formula(numbers)
        if found is not None and _holds(value := exact_at(found[0], back), region):
            return value, found[1] if all(meaning.is_Symbol for meaning in back.values()) else []
    return None


def _with_signs(sample, turning):
    """Ways to tell SymPy where the letters lie, each with the way back: a > 0, or a = 1 + p with p > 0."""
    signed = {
        letter: sp.Symbol(letter.name, **{'positive' if number > 0 else 'negative': True})
        for letter, number in sample.items()
    }
    back = {symbol: letter for letter, symbol in signed.items()}
    yield signed, back
    for part in turning:
        for letter, root in _solutions(part):
            if letter in sample and root.free_symbols <= set(sample):
                gap, side = sp.Dummy('p', positive=True), sp.sign((letter - root).subs(sample))
                others = {symbol: meaning for symbol, meaning in back.items() if meaning != letter}
                yield {**signed, letter: root.subs(signed) + side * gap}, {**others, gap: side * (letter - root)}


def _all_turning(question, depth=0):
    """The question's turning expressions, and those that appear only where one of them is 0."""
    found = [factor for part in question.turning() for factor in _factors(part)]
    for part in dict.fromkeys(found if depth < 2 else ()):
        for letter, root in _solutions(part):
            narrower = question.given({letter: root})
            if narrower.letters:
                found += _all_turning(narrower, depth + 1)
    return sorted(set(found), key=_in_order)


def _in_order(part):
    return len(part.free_symbols), sp.default_sort_key(part)


def _factors(part):
    """Simple expressions, one of which vanishes wherever `part` changes sign or stops being real."""
    if not part.free_symbols or part.has(S.NaN, S.ComplexInfinity):
        return
    for inner in part.atoms(sp.Pow, sp.log, sp.Abs):
        if not (inner.is_Pow and inner.exp.is_Integer):
            yield from _factors(inner.args[0])
    for side in sp.fraction(sp.together(part)):
        for factor in sp.Mul.make_args(sp.factor(side)):
            base = factor.as_base_exp()[0]
            if base.is_positive:
                continue
            if len(base.free_symbols) == 1 or not base.is_polynomial() and len(_solutions(base)) == 1:
                yield from (letter - root for letter, root in _solutions(base))
            elif base.is_nonnegative:
                yield from base.free_symbols
            elif base.free_symbols:
                yield -base if base.could_extract_minus_sign() else base


def _solutions(part):
    """(letter, value) for each way in which the expression is 0."""
    letters = sorted(part.free_symbols, key=str, reverse=True)
    if not letters:
        return []
    for letter in letters:
        slope = part.diff(letter)
        if slope.is_number and slope != 0:
            root = sp.expand(letter - part / slope)
            return [] if letter.is_positive and root.is_nonpositive else [(letter, root)]
    try:
        if len(letters) > 1:
            return [(letters[0], root) for root in sp.solve(part, letters[0])]
        roots = sp.solveset(part, letters[0], S.Reals)
    except (NotImplementedError, ValueError, TypeError):
        raise Undecided from None
    if not roots.is_FiniteSet and roots is not S.EmptySet:
        raise Undecided
    return [(letters[0], root) for root in roots if root.is_positive or not letters[0].is_positive]


def _regions(turning, letters):
    """Signs of the turning expressions → the region that has them, with its first and last sample."""
    regions = {}
    for sample in _samples(turning, letters):
        signs = _signs_at(turning, sample)
        if signs not in regions:
            regions[signs] = _Region(_equalities(turning, signs, sample), [sample])
        elif sample != regions[signs].samples[0]:
            regions[signs].samples[1:] = [sample]
        if len(regions) > MOST_REGIONS:
            raise Undecided
    return regions


def _signs_at(turning, sample):
    numbers = [value_at(part.subs(sample), {}) for part in turning]
    return tuple(
        None if number is None or isinstance(number, complex) else (number > 1e-12) - (number < -1e-12)
        for number in numbers
    )


def _equalities(turning, signs, sample):
    fixed = {}
    for part, sign in zip(turning, signs):
        for letter, root in _solutions(sp.expand(part.subs(fixed))) if sign == 0 else ():
            if sp.simplify((letter - root).subs(sample)) == 0:
                fixed = {**{other: value.subs(letter, root) for other, value in fixed.items()}, letter: root}
                break
    return fixed


def _samples(turning, letters):
    """Points in every region: between the zeros of each letter, and on and beside each zero."""
    turning = [part for part in turning if part.free_symbols]
    roots = [solution for part in turning for solution in _solutions(part)]
    lines = [
        _between([root for other, root in roots if other == letter and root.is_number], place, letter)
        for place, letter in enumerate(letters)
    ]
    samples = [dict(zip(letters, numbers)) for numbers in product(*lines)]
    for letter, root in roots:
        rest = [other for other in letters if other != letter]
        for sample in _samples([sp.expand(part.subs(letter, root)) for part in turning], rest):
            number = root.subs(sample)
            if number.is_real:
                beside = (0,) if root.is_number else (0, Rational(3, 16), -Rational(3, 16))
                samples += [{**sample, letter: number + shift} for shift in beside]
    return [sample for sample in samples if all(number > 0 for letter, number in sample.items() if letter.is_positive)]


def _between(roots, place, letter):
    """Two numbers in each stretch, near its ends, from the right. Each letter has its own, and none is special."""
    near, far = Rational(3 + 2 * (place % 3), 16), Rational(37 - 6 * (place % 5), 8)
    roots = [*roots, S.Zero] if letter.is_positive else roots
    if not roots:
        return [near, -far]
    roots = sorted(set(roots), key=float, reverse=True)
    inner = [low + (high - low) * share for high, low in zip(roots, roots[1:]) for share in (1 - near / 2, near)]
    return [roots[0] + far, roots[0] + near, *inner, roots[-1] - near, roots[-1] - far]
