"""A real function as it was typed: its value, its derivatives, and its slopes at a point."""

import re
from functools import cached_property

import sympy as sp
from sympy import S, nan

from tv_board import equal
from tv_calc_lab_base import expr_of, only_var, ptext, value_of
from tv_core import UserError, parse, same_value, simplest, step, sym, to_latex, typed_latex
from tv_diff_steps import derivative
from tv_domain import seams
from tv_forms import effort
from tv_measure import Measure, size_of
from tv_names import SMOOTH
from tv_side_limits import side_limit
from tv_spans import compare, said, tidy
from tv_values import exact_at

STEP = sp.Symbol('h', real=True)


class Function:
    """The function in a field of a request. (x² − 1)/(x − 1) keeps its hole, though `f` may have lost it."""

    def __init__(self, request, key='expr', letter='x', description='la función'):
        self.x, self.f = sym(letter), expr_of(request, key, description)
        only_var(self.f, self.x, description[0].upper() + description[1:])
        self.text = str(request[key])
        self.typed = parse(self.text, evaluate=False)
        self.latex = typed_latex(self.text)
        self.measure = Measure(self.typed)
        self._derived = [(self.f, [])]

    @cached_property
    def seams(self):
        """Where one of these vanishes, the function may lack a value or a derivative."""
        powers = (part for part in self.typed.atoms(sp.Pow) if not part.exp.doit().is_Integer)
        bases = [part.base.doit() for part in powers if part.base.has(self.x)]
        return list(dict.fromkeys([*seams(self.typed, self.x), *bases]))

    def value(self, a):
        """f(a), or None where there is none."""
        return _signed(self.measure.sign({self.x: a}), self.f, {self.x: a})

    def needed_value(self, a):
        value = self.value(a)
        if value is None:
            raise UserError(f'La función no está definida en {self.x} = {said(a)}.')
        return value

    def derived(self, order=1):
        """The derivative of that order, and for the first two the steps that lead to it from the one before."""
        while len(self._derived) <= order:
            last = self._derived[-1][0]
            is_told = len(self._derived) <= 2
            self._derived.append(checked_derivative(last, self.x) if is_told else (_untold_derivative(last, self.x), []))
        return self._derived[order]

    def is_smooth_at(self, a):
        if not is_plain(self.f, self.x) or not all(Measure(seam).sign({self.x: a}) for seam in self.seams):
            return False
        # xˣ has a value at −8, and none beside it.
        return all(self.measure.sign({self.x: a + sp.Rational(gap, 10**9)}) is not None for gap in (-1, 1))

    def quotient(self, a):
        """(f(a + h) − f(a))/h."""
        return (self.f.subs(self.x, a + STEP) - self.needed_value(a)) / STEP

    def slopes(self, a):
        """The derivative from each side on which there is a function: a number or ±∞, nan when there is none.

        Where the function is not continuous it has no slopes, and the answer is None.
        """
        value = self.needed_value(a)
        if self.is_smooth_at(a):
            return dict.fromkeys('-+', value_in(self.derived()[0], {self.x: a}))
        slopes = {}
        for side, gap in (('-', -1), ('+', 1)):
            if self.measure.sign({self.x: a + sp.Rational(gap, 10**9)}) is None:
                continue
            reached = side_limit(self.f, self.x, a, side)
            if reached in (None, nan) or compare(reached, value):
                return None
            slopes[side] = side_limit(self.quotient(a), STEP, S.Zero, side)
        return slopes

    def slope(self, a):
        """f′(a), or None where there is none."""
        slopes = list((self.slopes(a) or {}).values())
        is_finite = len(slopes) == 2 and all(slope.is_finite for slope in slopes)
        return slopes[0] if is_finite and compare(*slopes) == 0 else None

    def curve(self, label='f', role='f', order=0):
        """Its curve for a plot, or that of a derivative: only where the function itself has values."""
        text = f'{ptext(self.derived(order)[0])} + 0*({self.text})' if order else self.text
        return {'expr': re.sub(rf'\b{self.x}\b', 'x', text), 'label': label, 'role': role}


def is_plain(f, x):
    return all(part.func in SMOOTH for part in f.atoms(sp.Function, sp.Max, sp.Min) if part.has(x))


def require_plain(f, x):
    if not is_plain(f, x):
        raise UserError(
            'Esta herramienta admite polinomios, cocientes, raíces, valores absolutos, exponenciales, logaritmos y '
            'funciones trigonométricas. Para una función por tramos usa «Función a trozos».'
        )


def checked_derivative(f, x):
    """f′ and its steps; without steps when numbers do not confirm them."""
    require_plain(f, x)
    if f.has(sp.sign):
        return _untold_derivative(f, x), []
    found, steps = derivative(f, x)
    if same_value(found, sp.diff(f, x)) is False:
        return _untold_derivative(f, x), []
    if found.is_rational_function(x) and effort(factored := sp.factor(found)) < effort(found) - 3:
        return factored, [*steps, step('Factorizar', equal('', to_latex(factored)))]
    return found, steps


def value_in(f, values):
    """A formula at numbers, tidied; None where it has no real value."""
    return _signed(Measure(f).sign(values), f, values)


def number_of(request, key, description):
    """The finite real number in a field."""
    value = value_of(request, key, description)
    if not value.is_finite or size_of(value) is None:
        raise UserError(f'{description[0].upper()}{description[1:]} debe ser un número real.')
    return value


def interval_of(request, low='a', high='b'):
    a, b = number_of(request, low, 'el extremo a'), number_of(request, high, 'el extremo b')
    if compare(a, b) >= 0:
        raise UserError('Se necesita a < b.')
    return a, b


def _signed(sign, f, values):
    return None if sign is None else tidy(exact_at(f, values)) if sign else S.Zero


def _untold_derivative(f, x):
    """Away from its jump a sign is a constant."""
    level = {part: sp.Dummy(real=True) for part in f.atoms(sp.sign)}
    found = sp.diff(f.xreplace(level), x).xreplace({flat: part for part, flat in level.items()})
    return min(simplest(found), sp.factor(found), key=effort)
