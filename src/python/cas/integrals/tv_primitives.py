"""Antiderivatives that can be trusted: by the methods of the classroom, else by a general algorithm, and always checked."""

from itertools import combinations, product

import sympy as sp
from sympy import S
from sympy.core.relational import Relational

from tv_board import equal
from tv_core import UserError, step, to_latex as L, value_at
from tv_corners import stretches
from tv_forms import shortest_number
from tv_integral_moves import has_corners, integral, slope, without_bars
from tv_integral_story import NoMethod, told
from tv_integral_table import always_positive, immediate, quadratic
from tv_limit_values import Way
from tv_limits import limit_of
from tv_patience import within
from tv_values import exact_at, has_value, is_real_throughout

FIRST_MOVES = 3  # how many are tried before the classroom gives up
# Titles of what the general algorithm found.
NOT_ELEMENTARY = 'Sin primitiva elemental'
WITH_A_NAME = 'Función con nombre propio'
BY_ALGORITHM = 'Sin método de clase'


def antiderivative(f, x, constant=True, patience=8):
    """An antiderivative of f with its steps. With `constant`, the steps carry the C. Raises UserError.

    Letters without a sign may have either; values that make a denominator 0 are the caller's to name.
    `patience` is the seconds given to the general algorithm.
    """
    return (
        school_antiderivative(f, x, constant)
        or _by_stretches(f, x, constant, patience)
        or general_antiderivative(f, x, constant, patience)
    )


def school_antiderivative(f, x, constant=True):
    """The same by the methods of the classroom alone; None when they do not lead there."""
    for passed_over in range(0 if f.has(sp.Piecewise) else FIRST_MOVES):
        try:
            found, steps = told(f, x, constant, passed_over)
        except NoMethod:
            continue
        if differentiates_back(found, f, x):
            return found, steps
    return None


def differentiates_back(F, f, x):
    """Whether F is real and F′ = f at points all over the domain of f, for each sign that its letters may have.

    Where a part of f isn't real, as √x in cos √x for x < 0, nobody asks for a primitive.
    """
    letters = sorted((F.free_symbols | f.free_symbols) - {x}, key=str)
    derivative = slope(F, x).replace(sp.DiracDelta, lambda *_: S.Zero)
    signs = [[1] if letter.is_positive else [-1] if letter.is_negative else [1, -1] for letter in letters]
    is_complex, compared = f.has(S.ImaginaryUnit), 0
    for chosen in list(product(*signs))[:16]:
        values = {letter: sign * (1.31 + 0.43 * i) for i, (letter, sign) in enumerate(zip(letters, chosen))}
        for point in (*_POINTS, *_between_changes(f + F, x, values)):
            if point <= 0 and x.is_positive:
                continue
            values[x] = point
            wanted = value_at(f, values)
            if wanted is None or isinstance(wanted, complex) and not is_complex:
                continue
            found = value_at(derivative, values)
            if found is None:
                continue
            agrees = abs(found - wanted) <= 1e-7 * max(abs(wanted), _rounding(derivative, values))
            if not agrees or not is_complex and not is_real_throughout(F, values):
                if is_complex or is_real_throughout(f, values):
                    return False
                continue
            compared += 1
    return compared > 0 or not f.has(sp.I) and sp.simplify(derivative - f) == 0


def _between_changes(total, x, values):
    """A point of each stretch between the places where something in bars, a root or a logarithm changes its sign."""
    sources = {part.base for part in total.atoms(sp.Pow) if part.exp.is_Rational and part.exp.q > 1}
    sources |= {part.args[0] for part in total.atoms(sp.Abs, sp.sign, sp.Heaviside, sp.log)}
    sources |= {one - other for part in total.atoms(sp.Max, sp.Min) for one, other in combinations(part.args, 2)}
    sources |= {part.lhs - part.rhs for part in total.atoms(Relational)}
    zeros = set()
    for source in sources:
        plain = source.xreplace({letter: sp.Float(number) for letter, number in values.items() if letter != x})
        if plain.free_symbols == {x} and plain.is_polynomial(x) and sp.degree(plain, x) <= 6 and not plain.has(S.ImaginaryUnit):
            zeros |= {round(root, 9) for root in _real_zeros(sp.Poly(plain, x))}
    zeros = sorted(zeros)
    inner = [low + 0.437 * (high - low) for low, high in zip(zeros, zeros[1:])]
    return [zeros[0] - 1.37, *inner, zeros[-1] + 1.37] if zeros else []


_POINTS = (0.7312, 1.4189, 2.2361, 0.2718, 3.6055, 5.099, 11.3, 0.0913, -0.618, -0.2113, -1.7321, -3.3166, -7.9)


def _rounding(total, values):
    """The size of the terms of a sum, which may cancel."""
    return max(1e-3, *(1e-3 * abs(value_at(term, values) or 0) for term in sp.Add.make_args(total)))


def _by_stretches(f, x, constant, patience):
    """|u|, max and the like: a primitive on each stretch, joined wherever both have a value. None without corners."""
    if not has_corners(f) or f.free_symbols != {x}:
        return None
    pieces = within(patience, lambda: stretches(f, x, -S.Infinity, S.Infinity))
    if not pieces or len(pieces) < 2:
        return None
    branches, shift, last = [], S.Zero, None
    for start, end, plain in pieces:
        F = antiderivative(plain, x, constant=False, patience=patience)[0]
        if last is not None:
            left, right = (limit_of(side, Way(x, start, sign)) for side, sign in ((last, '-'), (F, '+')))
            if left is None or right is None:
                return None
            joins = has_value(left) and has_value(right)
            shift = shortest_number(left - right) if joins else S.Zero
            branches[-1] = (last, x <= start if joins and has_value(exact_at(last, {x: start})) else x < start)
        last = F + shift
        branches.append((last, True))
    found = sp.Piecewise(*branches)
    if not differentiates_back(found, f, x):
        return None
    why = 'En cada tramo la función se escribe de una sola manera. Las constantes se eligen para que los tramos empalmen.'
    return found, [step('Integrar cada tramo', equal(integral(f, x), L(found) + (' + C' if constant else '')), why)]


SPECIAL = (
    sp.erf,
    sp.erfi,
    sp.erfc,
    sp.Si,
    sp.Ci,
    sp.Ei,
    sp.li,
    sp.Shi,
    sp.Chi,
    sp.fresnels,
    sp.fresnelc,
    sp.polylog,
    sp.expint,
    sp.uppergamma,
    sp.lowergamma,
    sp.elliptic_f,
    sp.elliptic_e,
    sp.LambertW,
    sp.gamma,
)


# Liouville's theorem shows that none of these is made of elementary functions.
_PROVED = {sp.erf, sp.erfi, sp.Si, sp.Ci, sp.Ei, sp.li, sp.Shi, sp.Chi, sp.fresnels, sp.fresnelc}
_UNREADABLE = (sp.Integral, S.NaN, sp.hyper, sp.meijerg, sp.exp_polar, sp.RootSum, sp.lerchphi)


def general_antiderivative(f, x, constant, patience):
    """The same by a general algorithm alone."""
    try:
        found = within(patience, lambda: _with_a_name(f, x) or sp.unpolarify(sp.integrate(without_bars(f), x)))
    except Exception:  # it fails in every way
        found = None
    if found is None or found.has(sp.Integral):
        raise UserError('No encontré una primitiva de esta función.')
    found = sp.gammasimp(found) if found.has(sp.gamma) else found
    forms = (form for branch in _branches(found, f) for form in (_with_bars(branch, x), branch))
    readable = (form for form in forms if not form.has(*_UNREADABLE) and form.has(sp.I) <= f.has(sp.I))
    found = next((form for form in readable if differentiates_back(form, f, x)), None)
    if found is None:
        raise UserError('No encontré una primitiva que supere la comprobación.')
    formula = equal(integral(f, x), L(found) + (' + C' if constant else ''))
    names = {type(part) for part in sp.preorder_traversal(found) if isinstance(part, SPECIAL)}
    if names:
        name = sorted(kind.__name__ for kind in names)[0]
        if len(names) == 1 and names <= _PROVED:
            why = (
                'Ninguna combinación de potencias, exponenciales, logaritmos y senos tiene esta derivada. '
                f'A la primitiva se le dio nombre propio: {name}.'
            )
            return found, [step(NOT_ELEMENTARY, formula, why)]
        why = f'No encontré una primitiva con las funciones de clase. Esta lleva una con nombre propio: {name}.'
        return found, [step(WITH_A_NAME, formula, why)]
    why = 'El resultado se obtuvo con un algoritmo general, y se comprueba derivándolo.'
    return found, [step(BY_ALGORITHM, formula, why)]


def _real_zeros(polynomial):
    if polynomial.degree() > 2:
        return [float(root) for root in polynomial.nroots(10) if root.is_real]
    a, b, c = [0.0] * (2 - polynomial.degree()) + [float(number) for number in polynomial.all_coeffs()]
    if a == 0:
        return [-c / b] if b else []
    square = b * b - 4 * a * c
    return [(-b + side * square**0.5) / (2 * a) for side in (1, -1)] if square >= 0 else []


# ∫ sen x/x dx and its like
_OVER_X = {sp.sin: sp.Si, sp.cos: lambda u: sp.Ci(abs(u)), sp.exp: sp.Ei}


def _with_a_name(f, x):
    """The few that every course meets, on which the general algorithm spends seconds: Si, Ci, Ei and erf."""
    terms = sp.Add.make_args(sp.expand(f, trig=False))
    if len(terms) > 1:
        found = [_with_a_name(term, x) or (entry := immediate(term, x)) and entry.value for term in terms]
        return None if None in found else sp.Add(*found)
    constant, g = f.as_independent(x, as_Add=False)
    wave = next((part for part in sp.Mul.make_args(g) if type(part) in _OVER_X), S.One)
    base, power = (g / wave).as_base_exp()
    if wave != 1 and base == x and power.is_Integer and power < 0 and not (wave.args[0] / x).has(x):
        if power == -1:
            return constant * _OVER_X[type(wave)](wave.args[0])
        return constant * (wave * x ** (power + 1) - _with_a_name(wave.diff(x) * x ** (power + 1), x)) / (power + 1)
    a, b, c = isinstance(g, sp.exp) and quadratic(-g.args[0], x) or (S.Zero,) * 3
    if a.is_positive:
        return (
            constant
            * sp.sqrt(sp.pi / a)
            / 2
            * sp.exp(sp.cancel(b**2 / (4 * a) - c))
            * sp.erf(sp.sqrt(a) * (x + b / (2 * a)))
        )
    return None


def _branches(found, f):
    """The formulas of an answer in cases; for a function that has some itself, they stay together."""
    folded = sp.piecewise_fold(found)
    if has_corners(f) or not isinstance(folded, sp.Piecewise):
        yield found
    else:
        yield from (branch for branch, _ in reversed(folded.args))


def _with_bars(found, x):
    """ln|u| where a general algorithm writes ln u."""

    def is_bare(part):
        return isinstance(part, sp.log) and part.has(x) and not always_positive(part.args[0]) and not part.has(sp.Abs)

    return found.replace(is_bare, lambda part: sp.log(sp.Abs(part.args[0])))
