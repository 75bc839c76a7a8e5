"""The exact number behind a decimal: 0.333333333 is 1/3 and 1.41421356 is √2, while 9.80665 is its own fraction."""

import re
from math import prod

import sympy as sp
from mpmath import MPContext
from sympy import Rational, S

from tv_forms import effort

# A number is named only where its digits would agree by chance less often than this; fractions are met more often.
RAREST_FRACTION = Rational(1, 1000)
RAREST = Rational(3, 10000)


def exact_number(decimal, typed, doubt=1):
    """The number that all typed digits speak for; where they may agree by chance, the decimal as it stands.

    With a smaller `doubt` the digits must speak so much more clearly."""
    written = [(Rational(text), Rational(1, 10 ** len(text.partition('.')[2]))) for text in _DECIMAL.findall(typed)]
    shares = [unit / number for number, unit in written if number]
    if not shares or decimal.q <= 10**4:
        return decimal
    sign, size = (1 if decimal > 0 else -1), abs(decimal)
    unit = size * max(min(shares), Rational(1, 2**50))  # a long decimal was computed, and its last digits are rounded
    fraction = _between(size - unit, size + unit)
    if fraction.q**2 * unit < doubt * RAREST_FRACTION:
        return sign * fraction
    found = [_related(terms, size, unit, doubt * RAREST) for terms in _TERMS] if Rational(1, 1000) < size < 10**4 else []
    return sign * min((form for form in found if form is not None), key=effort, default=size)


_DECIMAL = re.compile(r'\d*\.\d+')


def _between(low, high):
    """The fraction with the smallest denominator between two positive numbers."""
    whole = sp.floor(low)
    if whole + 1 < high:
        return whole + 1
    return whole + 1 / _between(1 / (high - whole), 1 / (low - whole) if low > whole else S.Infinity)


# A closed form makes a sum of these with small whole coefficients 0.
_x = sp.Dummy('x', positive=True)
_TERMS = (
    (_x, S.One, sp.pi),
    (_x, S.One, S.Exp1),
    (_x, S.One, sp.log(2)),
    (_x, sp.pi**2),
    (_x, sp.pi**4),
    (_x, sp.zeta(3)),
    (_x, sp.pi * sp.log(2)),
    (_x * sp.pi, S.One),
    (_x**2, _x, S.One),
    (_x**2, sp.pi),
    (_x**2, sp.pi**2),
    (_x**3, S.One),
    (_x**4, _x**2, S.One),
    (sp.exp(_x), S.One),
    (sp.log(_x), S.One),
)
_INVERSES = {sp.exp(_x): sp.log, sp.log(_x): sp.exp}
_MP = MPContext()
_MP.dps = 30


def _related(terms, size, unit, rarest):
    """The closed form near `size` by one kind of relation, if its coefficients are small for so many digits."""
    values = [_MP.mpf(term.subs(_x, size).evalf(30)._mpf_) for term in terms]
    slope = max(abs(term.diff(_x).subs(_x, size).evalf()) for term in terms)
    if slope * unit > 1:
        return None
    for looseness in (1, 10, 100):
        relation = _MP.pslq(values, tol=_MP.mpf(str(float(looseness * slope * unit))), maxcoeff=1000, maxsteps=1000)
        if not relation or not relation[0] or unit * prod(2 * abs(n) + 1 for n in relation) > rarest:
            continue
        equation = sum(n * term for n, term in zip(relation, terms))
        if terms[0] in _INVERSES:
            roots = [_INVERSES[terms[0]](Rational(-relation[1], relation[0]))]
        else:
            roots = sp.roots(equation, _x)
        for root in roots:
            if root.is_real and not root.is_Rational and abs(root.evalf(30) - size) < unit:
                return sp.sqrtdenest(sp.radsimp(root))
    return None
