"""Antiderivatives that can be trusted: by the methods of the classroom, else by a general algorithm, and always checked."""

from itertools import product

import sympy as sp
from sympy import S

from tv_board import equal
from tv_core import UserError, step, to_latex as L, value_at
from tv_corners import WITH_CORNERS
from tv_integral_moves import integral
from tv_integral_story import NoMethod, told
from tv_integral_table import always_positive, quadratic
from tv_patience import within
from tv_values import is_real_throughout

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
    return school_antiderivative(f, x, constant) or general_antiderivative(f, x, constant, patience)


def school_antiderivative(f, x, constant=True):
    """The same by the methods of the classroom alone; None when they do not lead there."""
    for passed_over in range(FIRST_MOVES):
        try:
            found, steps = told(f, x, constant, passed_over)
        except NoMethod:
            continue
        if differentiates_back(found, f, x):
            return found, steps
    return None


def differentiates_back(F, f, x):
    """Whether F is real and F′ = f at points all over the domain of f, for each sign that its letters may have."""
    letters = sorted((F.free_symbols | f.free_symbols) - {x}, key=str)
    # ln|u| has the derivative of ln u, and SymPy would look for an imaginary part in ∛x.
    barred = {part.args[0].args[0] for part in F.atoms(sp.log) if isinstance(part.args[0], sp.Abs)}
    slope = sp.diff(_without_bars(F), x).replace(sp.DiracDelta, lambda *_: S.Zero)
    slope = slope.replace(lambda part: isinstance(part, sp.log) and part.args[0] in barred, lambda part: sp.log(abs(part.args[0])))
    signs = [[1] if letter.is_positive else [-1] if letter.is_negative else [1, -1] for letter in letters]
    is_complex, compared = f.has(S.ImaginaryUnit), 0
    for chosen in list(product(*signs))[:16]:
        values = {letter: sign * (1.31 + 0.43 * i) for i, (letter, sign) in enumerate(zip(letters, chosen))}
        for point in (point for point in _POINTS if point > 0 or not x.is_positive):
            values[x] = point
            wanted = value_at(f, values)
            if wanted is None or isinstance(wanted, complex) and not is_complex:
                continue
            found = value_at(slope, values)
            if found is None:
                continue
            if abs(found - wanted) > 1e-7 * max(abs(wanted), _rounding(slope, values)):
                return False
            if not is_complex and not is_real_throughout(F, values):
                return False
            compared += 1
    return compared > 0 or not f.has(sp.I) and sp.simplify(slope - f) == 0


_POINTS = (0.7312, 1.4189, 2.2361, 0.2718, 3.6055, 5.099, 11.3, 0.0913, -0.618, -0.2113, -1.7321, -3.3166, -7.9)


def _rounding(total, values):
    """The size of the terms of a sum, which may cancel."""
    return max(1e-3, *(1e-3 * abs(value_at(term, values) or 0) for term in sp.Add.make_args(total)))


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
        found = within(patience, lambda: _with_a_name(f, x) or sp.unpolarify(sp.integrate(_without_bars(f), x)))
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


def _with_a_name(f, x):
    """The few that every course meets, on which the general algorithm spends seconds: Si, Ci, Ei and erf."""
    constant, g = f.as_independent(x, as_Add=False)
    named = {sp.sin: sp.Si, sp.cos: lambda u: sp.Ci(abs(u)), sp.exp: sp.Ei}.get((g * x).func)
    if named and not ((g * x).args[0] / x).has(x):
        return constant * named((g * x).args[0])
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
    """The formulas of an answer in cases; the cases themselves only for a function that has some."""
    folded = sp.piecewise_fold(found)
    if isinstance(folded, sp.Piecewise):
        yield from (branch for branch, _ in reversed(folded.args))
    if f.has(*WITH_CORNERS) or not found.has(sp.Piecewise):
        yield found


def _without_bars(f):
    """ln u for ln|u|, which the algorithm would take apart into cases."""
    return f.replace(
        lambda part: isinstance(part, sp.log) and isinstance(part.args[0], sp.Abs),
        lambda part: sp.log(part.args[0].args[0]),
    )


def _with_bars(found, x):
    """ln|u| where a general algorithm writes ln u."""

    def is_bare(part):
        return isinstance(part, sp.log) and part.has(x) and not always_positive(part.args[0]) and not part.has(sp.Abs)

    return found.replace(is_bare, lambda part: sp.log(sp.Abs(part.args[0])))
