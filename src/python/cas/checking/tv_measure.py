"""The sign of an expression among the reals, measured with numbers that carry their own rounding error.

Zero is judged against the terms that cancelled, never against a fixed size; 5⁻⁹⁰⁰ is positive, and tan 90° has no
value. An expression has a value only where each of its parts has a real one; odd roots are real.
"""

import math
from functools import cached_property, lru_cache

import mpmath
import sympy as sp
from sympy import Mul, Pow, Rational, S
from sympy.core.evalf import PrecisionExhausted, evalf

from tv_core import value_at

# What a look gives where rounding hides the answer.
UNCLEAR = object()
# How far a decimal root may lie from the true one, as a share of its size.
SLACK = 1e-12


class Measure:
    """One expression, ready to be asked at many points."""

    def __init__(self, expression):
        self.expression = expression
        self._exacting = {}  # digits → the function that reckons with so many

    def sign(self, values):
        """−1, 0 or 1; None where there is no value. `values` gives each letter a number, or a formula in those before it."""
        try:
            known = {}
            for letter, value in values.items():
                known[letter] = _compiled(value, _FINE)(known)
            value, error = self._fine(known)
        except _FAILURES:
            return None
        return 0 if abs(value) <= error else 1 if value > 0 else -1

    def glance(self, x, point):
        """The value at a float, None where there is none, UNCLEAR where doubles are not enough."""
        try:
            value, error = self._quick({x: (point, 0.0)})
        except _Undefined:
            return None
        except _FAILURES:
            return UNCLEAR
        return value if math.inf > abs(value) > 100 * error else UNCLEAR

    def look(self, x, point):
        """The same, with a hundred digits where they are needed: 0 when even these cannot tell it from 0."""
        value = self.glance(x, point)
        if value is not UNCLEAR:
            return value
        try:
            value, error = self._fine({x: (_MP.mpf(point), 0)})
        except _Undefined:
            return None
        except _FAILURES:
            return UNCLEAR
        return value if abs(value) > error else 0

    def bounds(self, x, point, digits):
        """(value, error) at an exact point, reckoned with so many digits; None where there is no value, UNCLEAR where it is
        not known whether there is one."""
        arithmetic = _with_digits(digits)
        try:
            if digits not in self._exacting:
                self._exacting[digits] = _compiled(self.expression, arithmetic)
            return self._exacting[digits]({x: arithmetic.exactly(point)})
        except _Undefined:
            return None
        except _FAILURES:
            return UNCLEAR

    @cached_property
    def _quick(self):
        return _compiled(self.expression, _QUICK)

    @cached_property
    def _fine(self):
        return _compiled(self.expression, _FINE)


def size_of(number):
    """A real number with a hundred digits, for comparing and ordering; None when it is not real."""
    if number.is_infinite:
        return _MP.inf if number.is_extended_positive else -_MP.inf if number.is_extended_negative else None
    try:
        value, error = _compiled(number, _FINE)({})
    except _FAILURES:
        return None
    return value if abs(value) > error else _MP.zero


def difference(left, right):
    """left − right with nothing cancelled, so that it has a value only where both sides have one."""
    return sp.Add(left, Mul(-1, right, evaluate=False), evaluate=False)


def vanishes(expression):
    """Whether a real or complex expression is 0 whatever its letters are, however it is written: ln 6 − ln 2 − ln 3."""
    if expression.is_Atom:
        return expression == 0
    if not expression.atoms(sp.Function) and all(part.exp.is_Integer for part in expression.atoms(Pow)):
        return sp.cancel(expression) == 0
    letters = sorted(expression.free_symbols, key=str)
    for start in (Rational(137, 101), Rational(-311, 107), Rational(29, 103)) if letters else (0,):
        number = expression.subs({letter: start + Rational(61, 97) * at**2 for at, letter in enumerate(letters)})
        if _has_size(number):
            return False
    return True


def _has_size(number):
    """Whether a part of a complex number keeps correct digits, however much of its terms cancels.

    The digits of a hidden 0 are noise at every precision."""
    if number.has(S.NaN, S.ComplexInfinity, S.Infinity, S.NegativeInfinity):
        return False
    try:
        real, imaginary, real_bits, imaginary_bits = evalf(number, 60, {'maxprec': 2000})
    except (NotImplementedError, ValueError):
        return False
    return bool(real and real_bits > 20) or bool(imaginary and imaginary_bits > 20)


class _Undefined(Exception):
    pass


class _Doubt(Exception):
    """Too near an edge, or too large, for this arithmetic."""


_FAILURES = (_Undefined, _Doubt, ArithmeticError, ValueError, KeyError)  # a letter without a value


class _Arithmetic:
    def __init__(self, library, number, rounding, largest=1e18):
        self.library, self.number, self.rounding = library, number, rounding
        self.largest = largest  # what an exponent, or the argument of a costly function, may be

    def rounded(self, value, error):
        if self is _QUICK and not 1e-290 < abs(value) < 1e290:
            raise _Doubt
        return value, error + self.rounding * abs(value)


_MP = mpmath.mp.clone()
_MP.dps = 100
_QUICK = _Arithmetic(math, float, 1e-15)
_FINE = _Arithmetic(_MP, _MP.mpf, _MP.mpf(10) ** -95)


class _Exacting(_Arithmetic):
    """As many digits as somebody asks for, and the numbers that go with them."""

    def __init__(self, digits):
        library = mpmath.mp.clone()
        library.dps = digits + 5
        super().__init__(library, library.mpf, library.mpf(10) ** -digits, library.mpf(10) ** digits)

    def exactly(self, number):
        if number.is_Integer:
            return self.library.mpf(number.p), 0
        value = self.library.mpf(number.evalf(self.library.dps)._mpf_)
        return value, abs(value) * self.rounding


_with_digits = lru_cache(16)(_Exacting)

_ANYWHERE = (-math.inf, math.inf, True)
# function → where it has a value: from, to, and whether at those ends too
_DOMAINS = {
    **dict.fromkeys('sin cos atan sinh cosh tanh asinh exp erf erfc gamma'.split(), _ANYWHERE),
    'log': (0, math.inf, False),
    'asin': (-1, 1, True),
    'acos': (-1, 1, True),
    'acosh': (1, math.inf, True),
    'atanh': (-1, 1, False),
}
# Their cost grows with the size of the argument.
_COSTLY = frozenset('sin cos sinh cosh tanh exp erf erfc gamma'.split())


def _over(above, below):
    return Mul(above, Pow(below, -1, evaluate=False), evaluate=False)


def _plain(function, argument):
    return function(argument, evaluate=False)


_WRITTEN_OUT = {
    'tan': lambda u: _over(_plain(sp.sin, u), _plain(sp.cos, u)),
    'cot': lambda u: _over(_plain(sp.cos, u), _plain(sp.sin, u)),
    'sec': lambda u: _over(1, _plain(sp.cos, u)),
    'csc': lambda u: _over(1, _plain(sp.sin, u)),
    'coth': lambda u: _over(1, _plain(sp.tanh, u)),
    'sech': lambda u: _over(1, _plain(sp.cosh, u)),
    'csch': lambda u: _over(1, _plain(sp.sinh, u)),
    'factorial': lambda u: sp.Add(
        _plain(sp.gamma, u + 1), Mul(0, Pow(u, S.Half, evaluate=False), evaluate=False), evaluate=False
    ),
    'asec': lambda u: _plain(sp.acos, _over(1, u)),
    'acsc': lambda u: _plain(sp.asin, _over(1, u)),
}
# Functions that jump: a value within its error of the jump stands on it.
_STEPS = {
    'floor': lambda library, value, error: library.floor(value + error),
    'ceiling': lambda library, value, error: library.ceil(value - error),
    'sign': lambda library, value, error: (value > error) - (value < -error),
    'Heaviside': lambda library, value, error: ((value >= -error) + (value > error)) / 2,
}


def _compiled(node, arithmetic):
    """A function from {letter: (value, error)} to the (value, error) of the node."""
    if node.is_Add and all(part.is_Rational for part in node.args):
        node = node.doit()  # 4 − 4 is 0 without a doubt
    name = node.func.__name__
    if node.is_Symbol:
        return lambda known: known[node]
    if node.is_Rational or node.is_Float or node.is_NumberSymbol:
        return _constant(node, arithmetic)
    if name in _WRITTEN_OUT:
        return _compiled(_WRITTEN_OUT[name](node.args[0]), arithmetic)
    if node.is_Pow:
        return _power(node.base, node.exp, arithmetic)
    if node.is_Piecewise:
        return _in_pieces(node, arithmetic)
    if not (node.is_Add or node.is_Mul or name in _DOMAINS or name in _STEPS or name in ('Abs', 'Max', 'Min')):
        return _any_other(node, arithmetic)
    parts = [_compiled(part, arithmetic) for part in node.args]
    if node.is_Add or node.is_Mul:
        return (_sum if node.is_Add else _product)(parts, arithmetic)
    if name in ('Max', 'Min'):
        return lambda known: (max if name == 'Max' else min)(part(known) for part in parts)
    if name in _DOMAINS:
        return lambda known: _function(name, *parts[0](known), arithmetic)

    def piecewise(known):
        value, error = parts[0](known)
        if name == 'Abs':
            return abs(value), error
        return arithmetic.number(_STEPS[name](arithmetic.library, value, error)), 0

    return piecewise


def _constant(node, arithmetic):
    exact = arithmetic.library if isinstance(arithmetic, _Exacting) else _MP
    fine = exact.mpf(node.p) / node.q if node.is_Rational else exact.mpf(node.evalf(exact.dps + 5)._mpf_ if node else 0)
    value = arithmetic.number(fine)
    if arithmetic is _QUICK and fine and not 1e-290 < abs(value) < 1e290:
        return lambda known: arithmetic.rounded(value, 0)
    pair = value, abs(value) * (SLACK if node.is_Float else arithmetic.rounding)
    return lambda known: pair


def _sum(parts, arithmetic):
    def add(known):
        total = error = 0
        for part in parts:
            value, its_error = part(known)
            total += value
            error += its_error + arithmetic.rounding * abs(value)
        return total, error

    return add


def _product(parts, arithmetic):
    def multiply(known):
        total, error = 1, 0
        for part in parts:
            value, its_error = part(known)
            error = error * (abs(value) + its_error) + abs(total) * its_error
            total, error = arithmetic.rounded(total * value, error) if total and value else (0, error)
        return total, error

    return multiply


def _power(base_node, exponent_node, arithmetic):
    base = _compiled(base_node, arithmetic)
    fixed = exponent_node.doit() if exponent_node.is_number else exponent_node
    exponent = _compiled(fixed, arithmetic)

    def raised(known):
        (value, error), (times, times_error) = base(known), exponent(known)
        size = abs(value)
        if size <= error:
            if times <= times_error or (arithmetic is _QUICK and error):
                raise _Doubt if error else _Undefined
            return 0, (2 * error) ** times
        if abs(times) > arithmetic.largest:
            raise _Doubt
        sign = 1
        if value < 0:
            whole = fixed if fixed.is_Rational else S(int(_MP.nint(times)))
            if whole.q % 2 == 0 or (not fixed.is_Rational and abs(times - whole.p) > times_error):
                raise _Undefined
            sign = -1 if whole.p % 2 else 1
        power = size**times
        share = abs(times) * error / (size - error) + times_error * _logarithm_at_most(size)
        if share > 0.1 and not fixed.is_Rational:
            raise _Doubt
        return arithmetic.rounded(sign * power, 2 * power * share)

    return raised


def _logarithm_at_most(size):
    return abs(math.log(size)) if isinstance(size, float) else abs(_MP.mag(size)) + 1


def _in_pieces(node, arithmetic):
    pieces = [(_test(condition, arithmetic), _compiled(value, arithmetic)) for value, condition in node.args]

    def evaluate(known):
        for holds, value in pieces:
            if holds(known):
                return value(known)
        raise _Undefined  # between two pieces there is nothing

    return evaluate


def _test(condition, arithmetic):
    """A function from {letter: (value, error)} to whether the condition of a piece holds."""
    if isinstance(condition, (sp.And, sp.Or)):
        every, parts = all if isinstance(condition, sp.And) else any, [_test(part, arithmetic) for part in condition.args]
        return lambda known: every(part(known) for part in parts)
    if not condition.is_Relational:
        return lambda _: condition == True  # noqa: E712 (a SymPy truth value)
    gap = _compiled(difference(*condition.args), arithmetic)

    def holds(known):
        value, error = gap(known)
        if abs(value) <= error and arithmetic is _QUICK:
            raise _Doubt
        sign = 0 if abs(value) <= error else 1 if value > 0 else -1
        return condition.func(sign, 0) == True  # noqa: E712

    return holds


def _function(name, value, error, arithmetic):
    low, high, closed = _DOMAINS[name]
    if value < low - error or value > high + error or (not closed and not error and value in (low, high)):
        raise _Undefined
    if not low + error < value < high - error and (not closed or arithmetic is _QUICK):
        raise _Doubt
    if name in _COSTLY and (abs(value) > arithmetic.largest or error > 0.1):
        raise _Doubt
    function = getattr(arithmetic.library, name)
    found = function(min(max(value, low), high))
    if error:
        error = max(abs(function(max(value - error, low)) - found), abs(function(min(value + error, high)) - found))
    return arithmetic.rounded(found, error)


def _any_other(node, arithmetic):
    """Rarer functions are left to SymPy, near enough to 0 for it to be quick, and trusted to ten digits."""
    if isinstance(arithmetic, _Exacting):
        plain = node.rewrite(sp.gamma) if isinstance(node, sp.binomial) else node
        return _by_sympy(node, arithmetic) if plain == node else _compiled(plain, arithmetic)

    def evaluate(known):
        values = {letter: float(value) for letter, (value, _) in known.items()}
        if any(abs(value) > 1000 for value in values.values()):
            raise _Doubt
        value = value_at(node, values)
        if value is None or isinstance(value, complex):
            raise _Undefined
        return arithmetic.number(value), 1e-11 * abs(value)

    return evaluate


def _by_sympy(node, arithmetic):
    """The same to as many digits as are asked for, or none."""
    digits = arithmetic.library.dps

    def evaluate(known):
        values = {letter: sp.Float._new(value._mpf_, arithmetic.library.prec) for letter, (value, _) in known.items()}
        try:
            found = node.evalf(digits, subs=values, maxn=2 * digits, strict=True)
        except (PrecisionExhausted, TypeError, AttributeError, NotImplementedError):
            raise _Doubt from None
        if not (found.is_Float or found.is_Rational):
            raise _Undefined if found.is_number else _Doubt
        value = arithmetic.library.mpf(found._mpf_ if found.is_Float else found.p) / (1 if found.is_Float else found.q)
        return value, abs(value) * arithmetic.rounding * 100

    return evaluate
