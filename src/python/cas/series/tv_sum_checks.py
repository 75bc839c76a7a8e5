"""What adding the terms one by one says about a sum or a product."""

from itertools import accumulate
from operator import add, mul

from sympy import Pow, Rational, S, Sum, fraction, log, solve, together
from sympy.core.relational import Relational

from tv_convergence import converges
from tv_core import UserError, to_text, value_at
from tv_patience import within
from tv_values import exact_at

LOOKED_AT = 120


def refuse_undefined_terms(term, k, lower, upper):
    """Raises UserError naming the first term that has no value. A limit that is a letter may lie beyond any of them."""

    def in_range(index):
        return not ((index - lower).is_extended_negative or (upper - index).is_extended_negative)

    if not lower.is_number:
        return
    suspects = {
        index
        for part in (fraction(together(term))[1], *(part.args[0] for part in term.atoms(log)))
        for index in _zeros(part, k)
        if index.is_Integer
    }
    if lower.is_Integer and term.free_symbols == {k}:
        indices = range(lower, min(lower + LOOKED_AT, upper + 1) if upper.is_number else lower + LOOKED_AT)
        suspects |= {S(index) for index in indices if _is_suspect(value_at(term, {k: float(index)}))}
    for index in sorted(filter(in_range, suspects)):
        parts = [part.subs(k, index) for part in (term, *term.atoms(Pow, log))]
        if any(part.has(S.NaN, S.ComplexInfinity, S.Infinity, S.NegativeInfinity) for part in parts):
            divides = any(part.exp.is_negative and part.base.subs(k, index) == 0 for part in term.atoms(Pow))
            raise UserError(
                f'El término no está definido en {k} = {to_text(index)}{" (división entre cero)" * divides}.'
            )
        if parts[0].is_number and not term.has(S.ImaginaryUnit) and exact_at(term, {k: index}).is_real is False:
            raise UserError(f'El término no tiene un valor real en {k} = {to_text(index)}.')


def _is_suspect(value):
    return value is None or isinstance(value, complex) or abs(value) > 1e12


def _zeros(part, letter):
    try:
        roots = within(1, lambda: solve(part, letter), []) if part.has(letter) else []
    except (NotImplementedError, ValueError, TypeError, AttributeError):
        return []
    return [root for root in roots if getattr(root, 'is_number', False)]


def refuted(value, whole):
    """Whether the terms, taken one by one, give something other than this value. False when they cannot tell."""
    term, (k, lower, upper) = whole.function, whole.limits[0]
    if not lower.is_Integer or upper.has(k):
        return False
    if upper is S.Infinity:
        if whole.free_symbols:
            return value.is_infinite is not True and value.has(S.Infinity, S.NegativeInfinity)
        return converges(whole) is True if value.is_infinite else _strays(whole, value)
    others = sorted(whole.free_symbols - upper.free_symbols, key=str)
    for count in (1, 2, 5) if upper.free_symbols else (0,):
        numbers = {letter: Rational(3 + 4 * i, 11) for i, letter in enumerate(others)}
        numbers |= {letter: S(count + max(lower - 1, 0)) for letter in upper.free_symbols}
        last = upper.subs(numbers)
        if not last.is_Integer or not 0 <= last - lower <= LOOKED_AT:
            continue
        parts = [value_at(term.subs(numbers).subs(k, index), {}) for index in range(lower, last + 1)]
        found = value_at(value.subs(numbers).evalf(17), {})
        if found is not None and None not in parts:
            total = _partial_results(whole, parts)[-1]
            if abs(found - total) > 1e-8 * max(abs(total), *map(abs, parts)):
                return True
    return False


def samples_around(condition, whole):
    """Numbers for the letters of a series. With one letter: the edges of the condition, and one in every stretch."""
    letters = sorted(whole.free_symbols, key=str)
    if len(letters) != 1:
        sizes = (Rational(3, 11), Rational(-5, 13), Rational(17, 7))
        return [{letter: size * (1 + Rational(at, 3)) for at, letter in enumerate(letters)} for size in sizes]
    edges = {S.Zero}
    for side in condition.atoms(Relational):
        edges |= {root for root in _zeros(side.lhs - side.rhs, letters[0]) if root.is_real}
    edges = sorted(edges, key=float)
    between = [low + (high - low) * Rational(5, 11) for low, high in zip(edges, edges[1:])]
    numbers = [edges[0] - Rational(10, 7), *edges, *between, edges[-1] + Rational(10, 7)]
    return [{letters[0]: number} for number in numbers]


def converges_at(whole, sample):
    """True, False, or None when it is not known or the terms have no real value there."""
    term, (k, lower, _) = exact_at(whole.function, sample), whole.limits[0]
    if term == (0 if isinstance(whole, Sum) else 1):
        return True
    first = [value_at(term, {k: int(lower) + i}) for i in range(3)] if lower.is_Integer else [None]
    if not all(isinstance(value, (int, float)) for value in first):
        return None
    late = value_at(term, {k: int(lower) + 200})
    if isinstance(whole, Sum) and late is not None and abs(late) < 1e-30:
        return True
    return within(0.5, lambda: converges(whole.func(term, *whole.limits)))


def fails_at(value, whole, sample):
    """Whether, with these numbers for its letters, the series diverges or has another value."""
    verdict = converges_at(whole, sample)
    if not verdict:
        return verdict is False
    return _strays(whole.func(exact_at(whole.function, sample), *whole.limits), exact_at(value, sample))


def _strays(whole, value):
    """Whether the partial results of an infinite sum or product do not come closer to its value."""
    term, (k, lower, _) = whole.function, whole.limits[0]
    target, parts = value_at(value, {}), [value_at(term, {k: index}) for index in range(lower, lower + LOOKED_AT)]
    if target is None or None in parts:
        return False
    gaps = [abs(partial - target) for partial in _partial_results(whole, parts)]
    early, late = max(gaps[20:30]), max(gaps[-10:])
    still_moving = abs(parts[-1]) > 0.25 * abs(parts[29]) and isinstance(whole, Sum) and converges(whole)  # 0.999ᵏ
    return late > 1e-9 * max(1, abs(target)) and late > 0.9 * early and not still_moving


def _partial_results(whole, parts):
    return list(accumulate(parts, add if isinstance(whole, Sum) else mul))
