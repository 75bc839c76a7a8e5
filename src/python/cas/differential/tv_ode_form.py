"""A differential equation as the tests of its type see it, and how those tests give their verdict."""

from collections.abc import Callable
from dataclasses import dataclass
from functools import cached_property

import sympy as sp

from tv_core import UserError, simplest, sym, to_latex as L
from tv_ode_linear import LinearEquation
from tv_ode_solutions import FirstOrder


@dataclass(frozen=True)
class Form:
    """An equation as `zero` = 0, with the plain symbols `slots` for y, y′, y″… Its other letters are taken as positive."""

    x: sp.Symbol
    y: sp.Symbol
    zero: sp.Expr
    slots: list
    letters: dict  # as typed → positive
    slope_letter: sp.Symbol
    differentials: tuple

    @property
    def order(self):
        return len(self.slots) - 1

    @cached_property
    def highest(self):
        """What the highest derivative equals; None when the equation is not of first degree in it."""
        top = self.slots[-1]
        if not self.zero.is_polynomial(top) or sp.degree(self.zero, top) != 1:
            return None
        return -self.zero.coeff(top, 0) / self.zero.coeff(top, 1)

    @cached_property
    def first(self):
        """It as M + N·y′ = 0, or None."""
        if self.order != 1 or self.highest is None:
            return None
        x, y, (y0, y1) = self.x, self.y, self.slots
        m, n = (self.zero.coeff(y1, k).subs(y0, y) for k in (0, 1))
        if self.differentials:
            m, n = (side.subs(self.letters) for side in self.differentials)
        f = simplest(-m / n) if (m / n).is_rational_function(x, y) else -m / n
        return FirstOrder(x, y, f, m, n, bool(self.differentials))

    @cached_property
    def linear(self):
        """It as a linear equation, or None."""
        zero, slots = self.zero, self.slots
        if not zero.is_polynomial(*slots) or sp.Poly(zero, *slots).total_degree() > 1:
            return None
        coefficients = tuple(zero.coeff(slot, 1) for slot in slots)
        return LinearEquation(self.x, self.y, coefficients, -zero.subs(dict.fromkeys(slots, 0)))


def plain_form(ode):
    """The `Form` of an equation that `read_ode` gave."""
    if len(ode.equations) > 1 or len(ode.functions) > 1:
        raise UserError('Escribe una sola ecuación diferencial con una sola función.')
    function, x = ode.functions[0], ode.variable
    y = sym(function.func.__name__)
    zero = sp.expand(ode.equations[0].lhs - ode.equations[0].rhs)
    order = max((derivative.derivative_count for derivative in zero.atoms(sp.Derivative)), default=0)
    if order == 0:
        raise UserError('La ecuación no tiene ninguna derivada.')
    slots = [sp.Dummy(f'y{k}', real=True) for k in range(order + 1)]
    for k in range(order, 0, -1):
        zero = zero.subs(sp.Derivative(function, (x, k)), slots[k])
    zero = sp.expand(zero.subs(function, slots[0]))
    if zero.has(sp.Derivative) or zero.has(function.func):
        raise UserError(f'La función {y} solo puede aparecer como {y}({x}) y sus derivadas.')
    letters = {letter: sp.Symbol(letter.name, positive=True) for letter in zero.free_symbols - {x, y, *slots}}
    return Form(x, y, zero.subs(letters), slots, letters, slope_letter(ode), ode.differentials)


def conditions_of(ode):
    """Each condition as (order of the derivative, point, value)."""
    return sorted(
        ((*_condition(side), value) for side, value in ode.conditions.items()),
        key=lambda item: (item[0], str(item[1])),
    )


def _condition(side):
    """(order of the derivative, point) of y(0) or y′(0)."""
    if isinstance(side, sp.Subs):
        return int(side.expr.derivative_count), side.point[0]
    return 0, side.args[0]


def quadrant(ode):
    """The signs of x and of y at the first condition, 1 or −1."""
    _, *place = next(iter(conditions_of(ode)), (0, sp.S.Zero, sp.S.Zero))
    return [-1 if value.is_negative else 1 for value in place]


def slope_letter(ode):
    """What y′ is called when it becomes an unknown."""
    taken = {ode.functions[0].func.__name__, *map(str, ode.equations[0].free_symbols)}
    return sym(next((name for name in 'pqwm' if name not in taken), 'p_1'))


@dataclass(frozen=True)
class Type:
    id: str
    name: str
    test: Callable  # Form → (whether it is of this type, why or why not in LaTeX)
    solve: Callable  # Form → Solutions, or None when the method does not get to the end


def ruled_out(sentence):
    return False, rf'\text{{{sentence}}}'


def lacks_shape(shape):
    return False, rf'\text{{no tiene la forma }} {shape}'


def named_parts(**values):
    return r',\ '.join(f'{name} = {L(value)}' for name, value in values.items())
