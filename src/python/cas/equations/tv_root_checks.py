"""What an unknown stands in, and whether a root fulfils its equation."""

import sympy as sp
from sympy import Pow, log

from tv_core import spoken, value_at
from tv_solutions import listed, statement

TRIGONOMETRIC = (sp.sin, sp.cos, sp.tan, sp.cot, sp.sec, sp.csc)


def kernels(expression, x):
    if not expression.has(x):
        return set()
    if expression.is_Add or expression.is_Mul:
        return set().union(*(kernels(part, x) for part in expression.args))
    if expression.is_Pow and expression.exp.is_Integer:
        return kernels(expression.base, x)
    return {expression}


def satisfies(left, right, unknown, root):
    """Whether a root fulfils the equation, in the real reading; with letters, at sample values.

    A family of roots may have members where the equation is not defined: see `defined_members`.
    """
    x, n = unknown.symbol, unknown.n
    letters = sorted((left.free_symbols | right.free_symbols | root.free_symbols) - {x, n}, key=str)
    outcomes = set()
    for count in (0, 1, -2, 7) if root.has(n) else (0,):
        for first in (1.37, 4.1, 0.23) if letters else (0,):
            values = {letter: first + 0.61 * at for at, letter in enumerate(letters)}
            value = value_at(root, {**values, n: count})
            if value is None or (isinstance(value, complex) and not unknown.complex):
                if not letters:
                    return False
                continue
            outcomes.add(_holds_at(left, right, {**values, x: value}, unknown))
    if root.has(n):
        outcomes.discard(None)
    return True if not outcomes and letters else outcomes == {True}


def _holds_at(left, right, values, unknown):
    """None where a side has no value."""
    a, b = value_at(left, values), value_at(right, values)
    if a is None or b is None or not (unknown.complex or all(is_defined(side, values) for side in (left, right))):
        return None
    return abs(a - b) <= 1e-7 * max(1, abs(a), abs(b))


def defined_members(left, right, unknown, root):
    """A family of roots as (families where the equation is defined, single members left out).

    sin 2x/cos x = 0 has πn/2 as a family, but at its odd members the cosine is 0: only πn remains.
    """
    n = unknown.n

    def undefined(family):
        points = [(family.subs(n, count), value_at(family.subs(n, count), {})) for count in range(-4, 5)]
        return [point for point, value in points if _holds_at(left, right, {unknown.symbol: value}, unknown) is None]

    lost = undefined(root)
    if not lost:
        return [root], []
    for every in (2, 3, 4):
        parts = [sp.expand(root.subs(n, every * n + first)) for first in range(every)]
        counts = [len(undefined(part)) for part in parts]
        if set(counts) == {0, 9}:
            return [part for part, count in zip(parts, counts) if count == 0], []
    return [root], lost


def is_defined(expression, values):
    """No logarithm and no even root of a negative number, even where their imaginary parts cancel; no tangent of 90°."""
    for part in expression.atoms(*TRIGONOMETRIC[2:]):
        below = (sp.cos if isinstance(part, (sp.tan, sp.sec)) else sp.sin)(part.args[0])
        if abs(value_at(below, values) or 0) < 1e-9:
            return False
    for part in expression.atoms(log, Pow):
        inside = part.args[0]
        if inside.is_number:
            continue
        is_log, divides = isinstance(part, log), isinstance(part, Pow) and part.exp.is_negative
        needs_sign = is_log or (part.exp.is_Rational and part.exp.q % 2 == 0)
        if not (needs_sign or divides):
            continue
        value = value_at(inside, values)
        if value is None or (divides and abs(value) < 1e-11):
            return False
        if needs_sign and (isinstance(value, complex) or value < -1e-9 or (is_log and value <= 0)):
            return False
    return True


def discard(way, unknown, false, why):
    """Takes false solutions out, with the step that says so."""
    if not false:
        return way
    way.roots = [root for root in way.roots if root not in false]
    titles = listed([f'{unknown.symbol} = {spoken(root)}' for root in false])
    return way.add(f'Descartar {titles}' if len(titles) < 22 else 'Descartar soluciones', statement(way, unknown), why)


def has_value(side, unknown, root):
    values = {unknown.symbol: value_at(root.subs(unknown.n, 0), {})}
    return None not in values.values() and value_at(side, values) is not None and is_defined(side, values)
