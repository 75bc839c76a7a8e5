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
    for factor in Mul.make_args(sp.factor(root.base)):
        base, times = factor.as_base_exp()
        if times.is_Integer and times % index == 0 and base.free_symbols and base.is_extended_real is not False:
            outside.append(Pow(base if index % 2 else Abs(base), times / index))
        else:
            inside.append(factor)
    rest = Mul(*inside)
    # √(x²·(x − 1)) has a value at 0, and |x|·√(x − 1) has none.
    if not outside or (index % 2 == 0 and not rest.is_nonnegative):
        return root
    return Mul(*outside) ** root.exp.p * power(rest, root.exp)
