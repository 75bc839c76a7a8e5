"""How the pieces of a derivation are written: primes, factors and products."""

from sympy import Mul

from tv_core import factor_latex, to_latex as L


def primed(f):
    return _grouped(f) + "'"


def product_latex(a, b):
    if a == 1 or b == 1:
        other = b if a == 1 else a
        return factor_latex(other) if other.is_Add else L(other)
    if 0 in (a, b):
        return '0'
    return L(Mul(*Mul.make_args(a), *Mul.make_args(b), evaluate=False)) if a.is_Add or b.is_Add else L(a * b)


def _grouped(f):
    text = L(f)
    return rf'\left({text}\right)' if not f.is_Symbol else text
