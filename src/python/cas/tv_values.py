"""Numerical values of expressions in the real reading, fast enough to check every answer in silence."""

import cmath
import math
import operator
from itertools import product

from sympy import Abs, AccumBounds, Add, And, Float, Mul, Or, Piecewise, Pow, Rational, S, Subs, log, sign
from sympy.core.evalf import PrecisionExhausted
from sympy.core.relational import Relational


def _evaluated(self, prec=None, **options):
    """SymPy's own calls itself for ever where `doit` changes nothing, as in the derivative of a function without one."""
    found = self.doit()
    return found if isinstance(found, Subs) else found.evalf(prec, **options)


Subs.evalf = _evaluated


def value_at(expression, values):
    """The value at a point as a float (complex when it is not real), or None where it has none.

    Odd roots of negative numbers are real here, as students know them: (−8)^(1/3) is −2.
    """
    try:
        found = _number(expression, values)
        return None if found != found or abs(found) == math.inf else found
    except (ValueError, ZeroDivisionError, OverflowError, TypeError, AttributeError, StopIteration):
        return None


def exact_at(expression, values):
    """The expression with exact values for some letters. Odd roots are real here too, and a sum worth 0 is 0."""
    if expression in values:
        return values[expression]
    if not expression.has(*values):
        return expression
    parts = [exact_at(part, values) for part in expression.args]
    found = real_power(*parts) if expression.is_Pow and not parts[0].is_Matrix else expression.func(*parts)
    return S.Zero if found.is_Add and _is_hidden_zero(found) else found


def real_power(base, exponent):
    """base^exponent as a student reads it: ∛(−8) is −2, and √(∛(x²)) is ∛|x|."""
    if not (exponent.is_Rational and exponent.q > 1 and exponent.q % 2 and base.is_extended_real):
        return Pow(base_for(base, exponent), exponent)
    if base.is_Pow and base.exp.is_Integer:
        inner = base.base if base.exp % 2 or not (base.exp * exponent).is_Integer else Abs(base.base)
        return real_power(inner, base.exp * exponent)
    if base.is_extended_negative or (base.is_Mul and base.as_coeff_Mul()[0].is_negative):
        return S.NegativeOne**exponent.p * Pow(-base, exponent)
    return Pow(base, exponent)


def base_for(base, exponent):
    """The base with x^(2/3) as |x|^(2/3), where SymPy would multiply the exponents and lose its sign."""
    if exponent.is_Rational and exponent.q % 2:
        return base
    hidden = [
        part
        for part in Mul.make_args(base)
        if is_odd_root(part) and part.exp.p % 2 == 0 and all(letter.is_real for letter in part.free_symbols)
    ]
    return base.xreplace({part: Abs(part.base) ** part.exp for part in hidden})


def has_value(expression):
    """Whether it is free of infinities and undefined parts. SymPy's `is_finite` does not know that of Si(1)."""
    return not expression.has(S.NaN, S.Infinity, S.NegativeInfinity, S.ComplexInfinity, AccumBounds)


def is_real_throughout(expression, values):
    """Whether every root and logarithm in it is real at the point: arctan(x/√a)/√a is real for a < 0 only by luck."""
    parts = (expression, *(() if expression.has(Piecewise) else expression.atoms(Pow, log)))
    return not any(isinstance(value_at(part, values), complex) for part in parts)


def is_odd_root(part):
    return part.is_Pow and part.exp.is_Rational and part.exp.q > 1 and part.exp.q % 2 == 1


def with_real_roots(expression):
    """The same in a form that SymPy and mpmath evaluate as a student would: their (−8)^(1/3) is complex."""
    return expression.replace(is_odd_root, _real_root)


def decimal_value(expression, digits=15):
    """The number as its formula shows it: ∛(ln 2 − ln 3) is real."""
    return expression.replace(lambda part: is_odd_root(part) and part.base.is_real, _real_root).evalf(digits)


def _real_root(root):
    return sign(root.base) ** (root.exp.p % 2) * Abs(root.base) ** root.exp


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
        agree = abs(left - right) <= tolerance * max(1, abs(left), abs(right)) or abs(left - right) <= _noise(a, b, values)
        (complex_ if isinstance(left, complex) or isinstance(right, complex) else real).append(agree)
        if len(real) == 5 or real and (not agree or not symbols):
            break
    compared = real or complex_
    return all(compared) if compared else None


def can_replace(form, expression):
    """Whether the form has the expression's value wherever that is real: 2·ln x cannot stand for ln x²."""
    letters = sorted(expression.free_symbols, key=str)
    for size, signs in product((0.7312, 2.2361, 13.38), product((1, -1), repeat=min(len(letters), 4))):
        values = {letter: signs[at % 4] * size * (1 + 0.37 * at) for at, letter in enumerate(letters)}
        wanted, found = value_at(expression, values), value_at(form, values)
        if wanted is None or found is None or not is_real_throughout(expression, values):
            continue
        if not is_real_throughout(form, values) or abs(found - wanted) > 1e-6 * max(1, abs(wanted)) + _noise(expression, form, values):
            return False
    return same_value(form, expression) is not False


def _noise(a, b, values):
    """The rounding that is left where terms of that size cancel."""
    return 1e-12 * max((abs(value_at(part, values) or 0) for part in _terms_in(a, b)), default=0)


def _is_hidden_zero(total):
    """Whether a sum of modest numbers cancels to a thousand digits, as tan(arcsen(1/3)/2) − 3 + 2√2 does.

    Left as it is, its logarithm or its inverse would pass for a number.
    """
    if total.free_symbols or total.has(Float) or any(max(abs(n.p), n.q) > 10**9 for n in total.atoms(Rational)):
        return False
    terms = [value_at(term, {}) for term in total.args]
    if not all(isinstance(term, (int, float)) for term in terms) or abs(sum(terms)) >= 1e-10 * max(map(abs, terms)):
        return False
    try:
        return with_real_roots(total).evalf(15, maxn=1000, strict=True) == 0
    except PrecisionExhausted:
        return True


def _terms_in(*expressions):
    return (term for expression in expressions for total in expression.atoms(Add) for term in total.args)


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
    if isinstance(expression, Piecewise):
        for branch, condition in expression.args:
            if _holds(condition, values):
                return _number(branch, values)
        raise ValueError  # between two pieces there is nothing
    name = expression.func.__name__
    if name in _VALUES:
        return _VALUES[name](*(_number(part, values) for part in expression.args))
    if expression is S.ImaginaryUnit:
        return 1j
    return complex(expression.evalf(15, subs=values))


_COMPARED = {'<': operator.lt, '<=': operator.le, '>': operator.gt, '>=': operator.ge, '==': operator.eq, '!=': operator.ne}


def _holds(condition, values):
    if isinstance(condition, Relational):
        return _COMPARED[condition.rel_op](*(_number(side, values) for side in condition.args))
    if isinstance(condition, (And, Or)):
        return (all if isinstance(condition, And) else any)(_holds(part, values) for part in condition.args)
    return bool(condition.subs(values))


def _power_value(base, exponent, values):
    if isinstance(base, complex) or base >= 0:
        return base ** _number(exponent, values)
    if exponent.is_Rational and exponent.q % 2:
        return _number(S.NegativeOne**exponent.p, values) * (-base) ** (exponent.p / exponent.q)
    return complex(base) ** _number(exponent, values)
