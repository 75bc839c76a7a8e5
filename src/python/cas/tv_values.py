"""Numerical values of expressions in the real reading, fast enough to check every answer in silence."""

import cmath
import math

from sympy import Abs, Piecewise, Pow, S, log, sign


def value_at(expression, values):
    """The value at a point as a float (complex when it is not real), or None where it has none.

    Odd roots of negative numbers are real here, as students know them: (−8)^(1/3) is −2.
    """
    try:
        found = _number(expression, values)
        return None if found != found or abs(found) == math.inf else found
    except (ValueError, ZeroDivisionError, OverflowError, TypeError, AttributeError):
        return None


def exact_at(expression, values):
    """The expression with exact values in the place of some letters. Odd roots are real here too."""
    if expression in values:
        return values[expression]
    if not expression.has(*values):
        return expression
    parts = [exact_at(part, values) for part in expression.args]
    if expression.is_Pow and is_odd_root(Pow(*parts, evaluate=False)) and parts[0].is_extended_negative:
        return S.NegativeOne ** parts[1].p * Pow(-parts[0], parts[1])
    return expression.func(*parts)


def has_value(expression):
    """Whether it is free of infinities and undefined parts. SymPy's `is_finite` does not know that of Si(1)."""
    return not expression.has(S.NaN, S.Infinity, S.NegativeInfinity, S.ComplexInfinity)


def is_real_throughout(expression, values):
    """Whether every root and logarithm in it is real at the point: arctan(x/√a)/√a is real for a < 0 only by luck."""
    parts = (expression, *(() if expression.has(Piecewise) else expression.atoms(Pow, log)))
    return not any(isinstance(value_at(part, values), complex) for part in parts)


def is_odd_root(part):
    return part.is_Pow and part.exp.is_Rational and part.exp.q > 1 and part.exp.q % 2 == 1


def with_real_roots(expression):
    """The same in a form that SymPy and mpmath evaluate as a student would: their (−8)^(1/3) is complex."""
    return expression.replace(
        is_odd_root, lambda root: sign(root.base) ** (root.exp.p % 2) * Abs(root.base) ** root.exp
    )


def same_value(a, b, tolerance=1e-8):
    """Whether two expressions agree at several points. None when no point could be compared.

    Only points where both are real count, as long as there are any: ln x² − ln x is ln x, whatever happens left of 0.
    """
    symbols = sorted(a.free_symbols | b.free_symbols, key=str)
    real, complex_ = [], []
    for at, start in enumerate(_POINTS):
        values = {symbol: start + 0.37 * i * (1 + at / 7) for i, symbol in enumerate(symbols)}
        left, right = value_at(a, values), value_at(b, values)
        if left is None or right is None:
            continue
        agree = abs(left - right) <= tolerance * max(1, abs(left), abs(right))
        (complex_ if isinstance(left, complex) or isinstance(right, complex) else real).append(agree)
        if len(real) == 5 or real and (not agree or not symbols):
            break
    compared = real or complex_
    return all(compared) if compared else None


_POINTS = (0.7312, 1.4189, 2.2361, 0.2718, 3.6055, -0.6180, -1.7321, 5.0990, 0.0913, -3.3166)


def _sign(x):
    return (x > 0) - (x < 0)


def _real_if_possible(function, complex_function):
    def call(x):
        if not isinstance(x, complex):
            try:
                return function(x)
            except ValueError:
                pass
        return complex_function(x)

    return call


_VALUES = {
    'sin': _real_if_possible(math.sin, cmath.sin),
    'cos': _real_if_possible(math.cos, cmath.cos),
    'tan': _real_if_possible(math.tan, cmath.tan),
    'cot': lambda x: 1 / cmath.tan(x),
    'sec': lambda x: 1 / cmath.cos(x),
    'csc': lambda x: 1 / cmath.sin(x),
    'asin': _real_if_possible(math.asin, cmath.asin),
    'acos': _real_if_possible(math.acos, cmath.acos),
    'atan': _real_if_possible(math.atan, cmath.atan),
    'acot': lambda x: cmath.atan(1 / x),
    'asec': lambda x: cmath.acos(1 / x),
    'acsc': lambda x: cmath.asin(1 / x),
    'sinh': cmath.sinh,
    'cosh': cmath.cosh,
    'tanh': cmath.tanh,
    'coth': lambda x: 1 / cmath.tanh(x),
    'sech': lambda x: 1 / cmath.cosh(x),
    'csch': lambda x: 1 / cmath.sinh(x),
    'asinh': cmath.asinh,
    'acosh': _real_if_possible(math.acosh, cmath.acosh),
    'atanh': _real_if_possible(math.atanh, cmath.atanh),
    'exp': _real_if_possible(math.exp, cmath.exp),
    'log': _real_if_possible(math.log, cmath.log),
    'Abs': abs,
    'sign': _sign,
    'floor': math.floor,
    'ceiling': math.ceil,
    'erf': math.erf,
    'erfc': math.erfc,
    'gamma': math.gamma,
    'Heaviside': lambda x, *_: 0.5 * (1 + _sign(x)),
}


def _number(expression, values):
    found = _raw_number(expression, values)
    return found.real if isinstance(found, complex) and abs(found.imag) <= 1e-12 * max(1, abs(found.real)) else found


def _raw_number(expression, values):
    if expression in values:
        return values[expression]
    if expression.is_Rational:
        return expression.p / expression.q
    if expression.is_Add:
        return sum(_number(part, values) for part in expression.args)
    if expression.is_Mul:
        return math.prod(_number(part, values) for part in expression.args)
    if expression.is_Pow:
        return _power_value(_number(expression.base, values), expression.exp, values)
    name = expression.func.__name__
    if name in _VALUES:
        return _VALUES[name](*(_number(part, values) for part in expression.args))
    if expression is S.ImaginaryUnit:
        return 1j
    value = complex(expression.evalf(15, subs=values))
    return value


def _power_value(base, exponent, values):
    if isinstance(base, complex) or base >= 0:
        return base ** _number(exponent, values)
    if exponent.is_Rational and exponent.q % 2:
        return _number(S.NegativeOne**exponent.p, values) * (-base) ** (exponent.p / exponent.q)
    return complex(base) ** _number(exponent, values)
