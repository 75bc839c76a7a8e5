"""Complex expressions as pairs of real ones: what conj z, |z| or arg z are in x and y, where z = x + iy."""

import mpmath
import sympy as sp
from sympy import S

from tv_core import UserError

PARTS = (sp.conjugate, sp.re, sp.im, sp.arg)  # what only complex numbers are asked for
NO_METHOD = 'No conozco un método para esta ecuación en los complejos.'
LARGEST_POWER = 12

Digits = mpmath.mp.clone()
Digits.dps = 70


class Parts:
    """`letters` gives each unknown its two real letters: {z: (x, y)}.

    A root of a real expression, as |z| = √(x² + y²), becomes a letter too; `roots` maps it to what stands under it.
    `turning` gathers the expressions at whose zeros such a root, or an angle, may stop fitting its equation.
    """

    def __init__(self, letters):
        self.letters, self.roots, self.turning = letters, {}, []

    def equations(self, whole):
        """The real expressions that are 0 where whole = 0 holds; where there are angles, also at their opposite ones."""
        if whole.has(sp.arg):
            whole = sp.expand(whole.doit())
        if whole.has(sp.arg):
            return [self._of_angles(whole)]
        return [self._reduced(sp.expand(sp.numer(sp.together(part)))) for part in self.of(whole)]

    def of(self, node):
        """The real and the imaginary part."""
        if node in self.letters:
            return self.letters[node]
        if not node.has(*self.letters):
            return node.doit().as_real_imag()
        if node.is_Add:
            pairs = [self.of(part) for part in node.args]
            return tuple(sp.expand(sum(column)) for column in zip(*pairs))
        if node.is_Mul:
            return self._product(node.args)
        if node.is_Pow and node.exp.is_Integer and abs(node.exp) <= LARGEST_POWER:
            a, b = self._product([node.base] * abs(node.exp))
            return (a, b) if node.exp > 0 else (1 / a, b) if b == 0 else (a / (a**2 + b**2), -b / (a**2 + b**2))
        if isinstance(node, (sp.conjugate, sp.re, sp.im, sp.Abs)):
            a, b = self.of(node.args[0])
            if isinstance(node, sp.conjugate):
                return a, -b
            return {sp.re: a, sp.im: b}.get(node.func, self._root(a**2 + b**2)), S.Zero
        if node.is_Pow and node.exp == S.Half and self.of(node.base)[1] == 0:
            return self._root(self.of(node.base)[0]), S.Zero
        raise UserError(NO_METHOD)

    def shown(self, side):
        """With the roots in the place of their letters."""
        for letter, inside in reversed(self.roots.items()):
            side = side.subs(letter, sp.sqrt(inside))
        return side

    def polynomial(self, side):
        """A polynomial in the letters of the unknowns that is 0 wherever the side is: A = B·s gives A² = B²·s²."""
        for letter, inside in reversed(self.roots.items()):
            even, odd = _halves(side, letter, inside)
            if odd != 0:
                self.turning.append(self.polynomial(sp.numer(sp.together(even))))
            side = sp.expand(sp.numer(sp.together(even**2 - odd**2 * inside if odd != 0 else even)))
        return sp.expand(side)

    def _reduced(self, side):
        """With no root to a higher power than the first: |z|² is x² + y²."""
        for letter, inside in reversed(self.roots.items()):
            even, odd = _halves(side, letter, inside)
            side = sp.expand(sp.numer(sp.together(even + odd * letter)))
        return side

    def _product(self, factors):
        a, b = S.One, S.Zero
        for factor in factors:
            c, d = self.of(factor)
            a, b = sp.expand(a * c - b * d), sp.expand(a * d + b * c)
        return a, b

    def _root(self, inside):
        """√((x − 1)²·(x² + y²)) is |x − 1|·√(x² + y²): equal parts get one letter."""

        def letter_of(base):
            known = next((letter for letter, other in self.roots.items() if sp.expand(base - other) == 0), None)
            if known is None:
                known = sp.Dummy('s', nonnegative=True)
                self.roots[known] = sp.expand(base)
            return known

        root = sp.sqrt(sp.factor(sp.together(inside)))
        root = root.replace(
            lambda part: part.is_Pow and part.exp.is_Rational and part.exp.q == 2 and not part.base.is_number,
            lambda part: letter_of(part.base) ** (2 * part.exp),
        )
        return root.replace(sp.Abs, lambda part: letter_of(part**2))

    def _of_angles(self, whole):
        """arg u − arg v = θ puts u·v̄ on the line with the angle θ."""
        angles = sorted(whole.atoms(sp.arg), key=sp.default_sort_key)
        factors = [whole.coeff(angle) for angle in angles]
        rest = sp.expand(whole - sum(factor * angle for factor, angle in zip(factors, angles)))
        if sp.Tuple(rest, *factors).has(*self.letters) or rest.free_symbols or not rest.is_real:
            raise UserError(NO_METHOD)
        unit = min(factors, key=abs)
        times = [sp.nsimplify(factor / unit) for factor in factors]
        if not all(count.is_Integer for count in times):
            raise UserError(NO_METHOD)
        turned = [
            sp.conjugate(angle.args[0]) if count < 0 else angle.args[0]
            for angle, count in zip(angles, times)
            for _ in range(abs(count))
        ]
        a, b = self._product(turned)
        cosine, sine = (function(-rest / unit) for function in (sp.cos, sp.sin))
        self.turning.append(self.polynomial(sp.numer(sp.together(a * cosine + b * sine))))
        return sp.expand(sp.numer(sp.together(b * cosine - a * sine)))


def _halves(side, letter, inside):
    """A and B of the side A + B·s, where s² is `inside`."""
    halves = [S.Zero, S.Zero]
    for (power,), factor in sp.Poly(side, letter).terms():
        halves[power % 2] += factor * inside ** (power // 2)
    return halves


def holds_at(typed, values):
    """Whether an expression, as it was typed, is 0 where its letters have these values; it needs to have a value there."""
    inexact = any(value.has(sp.Float) for value in values.values())
    slack = Digits.mpf(10) ** (-9 if inexact else -45)
    try:
        return _value(typed, {letter: _number(value) for letter, value in values.items()}, slack) == 0
    except (ZeroDivisionError, ValueError, TypeError):
        return False


def _value(node, known, slack):
    """With seventy digits; what is left of a sum that cancels is taken away, for an angle may hang on its sign."""
    if node in known:
        return known[node]
    parts = [_value(part, known, slack) for part in node.args]
    if node.is_Add:
        return _cleaned(Digits.fsum(parts), sum(map(abs, parts)) * slack)
    if node.is_Mul:
        found = Digits.fprod(parts)
        return _cleaned(found, abs(found) * slack)
    if node.is_Pow:
        if parts[0] == 0 and parts[1].real <= 0:
            raise ZeroDivisionError
        found = Digits.power(*parts)
        return _cleaned(found, abs(found) * slack)
    if isinstance(node, sp.arg) and parts[0] == 0:
        raise ZeroDivisionError
    if node.func in _FUNCTIONS:
        return Digits.mpc(_FUNCTIONS[node.func](parts[0]))
    return _number(node.doit())


def _number(value):
    return Digits.mpc(*(Digits.mpmathify(part.evalf(70)) for part in value.as_real_imag()))


def _cleaned(value, least):
    return Digits.mpc(*(0 if abs(part) <= least else part for part in (value.real, value.imag)))


_FUNCTIONS = {
    sp.conjugate: Digits.conj,
    sp.re: lambda value: value.real,
    sp.im: lambda value: value.imag,
    sp.Abs: abs,
    sp.arg: lambda value: Digits.atan2(value.imag, value.real),
}
