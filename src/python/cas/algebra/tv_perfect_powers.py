"""Roots of perfect powers with letters: √(x² − 6x + 9) is |x − 3|, and ∛(x³ + 3x² + 3x + 1) is x + 1."""

import sympy as sp
from sympy import Abs, Mul, Pow

from tv_names import power


def out_of_roots(expression):
    """The expression with the perfect powers taken out of its roots, wherever that leaves its domain as it was."""
    return expression.replace(_is_root, _taken_out)


def _is_root(part):
    return part.is_Pow and part.exp.is_Rational and part.exp.q > 1 and bool(part.base.free_symbols)


def _taken_out(root):
    index, outside, inside = root.exp.q, [], []
    is_safe = True
    for factor in Mul.make_args(sp.factor(root.base)):
        base, times = factor.as_base_exp()
        out = times // index if times.is_Integer and times > 0 and base.free_symbols else 0
        if out and base.is_extended_real is not False and (times % index == 0 or index % 2 == 0):
            is_safe = is_safe and times % index > 0  # the rest is still 0 where the base is
            outside.append(Pow(base if index % 2 else Abs(base), out))
            inside.append(Pow(base, times % index))
        else:
            inside.append(factor)
    rest = Mul(*inside)
    # √(x²·(x − 1)) has a value at 0, and |x|·√(x − 1) has none; √(x³) and |x|·√x both have one.
    if not outside or not (is_safe or index % 2 or rest.is_nonnegative):
        return root
    return Mul(*outside) ** root.exp.p * power(rest, root.exp)
