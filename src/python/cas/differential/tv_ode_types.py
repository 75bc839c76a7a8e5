"""The types of differential equation that are taught: how each is recognised, and the method that solves it."""

from collections.abc import Callable
from dataclasses import dataclass
from functools import cached_property

import sympy as sp

import tv_ode_reduction as reduction
from tv_core import UserError, simplest, sym, to_latex as L
from tv_ode_changes import homogeneous, is_homogeneous, line_parts, of_a_line
from tv_ode_euler import cauchy_euler, euler_parts
from tv_ode_exact import crossed_derivatives, exact, factor_rate, with_factor
from tv_ode_integrating_factor import bernoulli, bernoulli_parts, linear, linear_parts
from tv_ode_linear import LinearEquation, constant_coefficients
from tv_ode_separable import only_x, parted, separable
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


def types_for(form):
    """The types of its order, the one that a teacher would try first in front."""
    if form.order > 1:
        return HIGHER_ORDER
    if form.differentials:  # M dx + N dy = 0 is how exact equations are set
        return sorted(FIRST_ORDER, key=lambda kind: kind.id not in ('direct', 'separable', 'exact'))
    return FIRST_ORDER


def fitting_types(form):
    return (kind for kind in types_for(form) if kind.test(form)[0])


def _no(sentence):
    return False, rf'\text{{{sentence}}}'


def _lacks(shape):
    return False, rf'\text{{no tiene la forma }} {shape}'


def _named(**values):
    return r',\ '.join(f'{name} = {L(value)}' for name, value in values.items())


# --- first order ---------------------------------------------------------------------------------------------------


def _of_first_degree(id, name, test, method):
    """A type whose test and method look at y′ = f(x, y)."""
    return Type(
        id,
        name,
        lambda form: test(form.first) if form.first else _no('no es de primer grado en la derivada'),
        lambda form: method(form.first),
    )


def _direct(problem):
    return (not problem.f.has(problem.y), f"{L(problem.y)}' = {L(problem.f)}" + _holds(problem.f, problem.y))


def _holds(expression, letter):
    return rf'\text{{ {"contiene" if expression.has(letter) else "no contiene"} }} {L(letter)}'


def _separable(problem):
    x, y = L(problem.x), L(problem.y)
    shape, parts = rf"{y}' = g({x})\,h({y})", parted(problem.f, problem.x, problem.y)
    return (True, rf'{shape}:\ {_named(g=parts[0], h=parts[1])}') if parts else _lacks(shape)


def _linear(problem):
    x, y = L(problem.x), L(problem.y)
    shape, parts = rf"{y}' + p({x})\,{y} = q({x})", linear_parts(problem)
    return (True, rf'{shape}:\ {_named(p=parts[0], q=parts[1])}') if parts else _lacks(shape)


def _homogeneous(problem):
    x, y, fits = L(problem.x), L(problem.y), is_homogeneous(problem)
    sign = '=' if fits else r'\ne'
    return fits, rf'f(\lambda {x}, \lambda {y}) {sign} f({x}, {y}),\ {_named(f=problem.f)}'


def _bernoulli(problem):
    x, y = L(problem.x), L(problem.y)
    shape, parts = rf"{y}' + p({x})\,{y} = q({x})\,{y}^n,\ n \ne 0, 1", bernoulli_parts(problem)
    return (True, rf'{shape}:\ {_named(p=parts[0], q=parts[1], n=parts[2])}') if parts else _lacks(shape)


def _exact(problem):
    x, y = problem.x, problem.y
    a, b, fits = crossed_derivatives(problem.m, problem.n, x, y)
    between = '=' if fits else rf'\ne {L(b)} ='
    return fits, rf'{_named(M=problem.m, N=problem.n)}:\ M_{{{L(y)}}} = {L(a)} {between} N_{{{L(x)}}}'


def _factor(problem):
    if _exact(problem)[0]:
        return _no('ya es exacta')
    rate = factor_rate(problem)
    if rate is None:
        return _no('ningún factor de una sola variable la hace exacta')
    return True, rf"\mu'/\mu = {L(rate[1])} \text{{ solo depende de }} {L(rate[0])}"


def _line(problem):
    x, y = L(problem.x), L(problem.y)
    shape, parts = rf"{y}' = F(a{{{x}}} + b{{{y}}}),\ a, b \ne 0", line_parts(problem)
    return (True, rf'{shape}:\ {_named(a=parts[0], b=parts[1])}') if parts else _lacks(shape)


def _by_slope(form, wants_clairaut):
    x, y, p = L(form.x), L(form.y), form.slope_letter
    if form.first:
        return _no('es de primer grado en la derivada')
    parts = reduction.slope_parts(form)
    factor = f"{y}'" if wants_clairaut else rf"\varphi({y}')"
    shape = rf"{y} = {x}\,{factor} + \psi({y}')" + ('' if wants_clairaut else rf",\ \varphi({y}') \ne {y}'")
    if parts is None or (parts[0] == p) != wants_clairaut:
        return _lacks(shape)
    return True, rf'{shape}:\ \varphi({L(p)}) = {L(parts[0])},\ \psi({L(p)}) = {L(parts[1])}'


FIRST_ORDER = (
    _of_first_degree('direct', 'Integración directa', _direct, only_x),
    _of_first_degree('separable', 'Separable', _separable, separable),
    _of_first_degree('linear', 'Lineal', _linear, linear),
    _of_first_degree('homogeneous', 'Homogénea', _homogeneous, homogeneous),
    _of_first_degree('bernoulli', 'Bernoulli', _bernoulli, bernoulli),
    _of_first_degree('exact', 'Exacta', _exact, exact),
    _of_first_degree('factor', 'Factor integrante', _factor, with_factor),
    _of_first_degree('line', 'Cambio u = ax + by', _line, of_a_line),
    Type('clairaut', 'Clairaut', lambda form: _by_slope(form, True), reduction.clairaut),
    Type('lagrange', 'Lagrange', lambda form: _by_slope(form, False), reduction.lagrange),
)


# --- higher order --------------------------------------------------------------------------------------------------


def _repeated(form):
    shape = f'{L(form.y)}^{{({form.order})}} = g({L(form.x)})'
    return (True, shape) if form.linear and not form.zero.has(*form.slots[:-1]) else _lacks(shape)


def _integrate_repeatedly(form):
    return reduction.repeated_integration(simplest(form.highest), form.order, form.x, form.y)


def _constant(form):
    if not form.linear:
        return _no('no es lineal')
    coefficients = sp.Tuple(*form.linear.coefficients)
    listed = _named(**{f'a_{{{k}}}': value for k, value in enumerate(coefficients)})
    return not coefficients.has(form.x), listed


def _euler(form):
    x, y = L(form.x), L(form.y)
    shape = rf"{x}^2{y}'' + a\,{x}\,{y}' + b\,{y} = g({x})"
    parts = form.linear and euler_parts(form.linear)
    return (True, rf'{shape}:\ {_named(a=parts[1], b=parts[0])}') if parts else _lacks(shape)


def _variation(form):
    if form.order != 2 or not (_constant(form)[0] or _euler(form)[0]):
        return _no('pide orden 2 y una homogénea de coeficientes constantes o de Euler')
    if form.linear.g == 0:
        return _no('es homogénea: no hace falta solución particular')
    return True, rf'\text{{la homogénea se sabe resolver, y }} {_named(g=form.linear.g)}'


def _vary_parameters(form):
    found = constant_coefficients(form.linear, True) or cauchy_euler(form.linear, True)
    if found is not None:
        found.technique = 'Variación de parámetros'
    return found


def _without_y(form):
    shape = f"{L(form.y)}'' = f({L(form.x)}, {L(form.y)}')"
    fits = form.order == 2 and form.highest is not None and not form.zero.has(form.slots[0])
    return (True, shape) if fits else _lacks(shape)


def _without_x(form):
    if form.linear:
        return _no('es lineal')
    shape = f"{L(form.y)}'' = f({L(form.y)}, {L(form.y)}')"
    fits = form.order == 2 and form.highest is not None and not form.zero.has(form.x)
    return (True, shape) if fits else _lacks(shape)


HIGHER_ORDER = (
    Type('direct', 'Integración directa', _repeated, _integrate_repeatedly),
    Type('constant', 'Coeficientes constantes', _constant, lambda form: constant_coefficients(form.linear)),
    Type('euler', 'Cauchy-Euler', _euler, lambda form: cauchy_euler(form.linear)),
    Type('variation', 'Variación de parámetros', _variation, _vary_parameters),
    Type('without_y', 'Sin y', _without_y, reduction.without_y),
    Type('without_x', 'No lineal sin x', _without_x, reduction.without_x),
)
