"""The types of higher order: how each is recognised, and the method that solves it."""

import sympy as sp

from tv_core import simplest, to_latex as L
from tv_ode_euler import cauchy_euler, euler_parts
from tv_ode_form import Type, lacks_shape, named_parts, ruled_out
from tv_ode_linear import constant_coefficients
from tv_ode_reduction import repeated_integration, without_x, without_y


def _repeated(form):
    shape = f'{L(form.y)}^{{({form.order})}} = g({L(form.x)})'
    return (True, shape) if form.linear and not form.zero.has(*form.slots[:-1]) else lacks_shape(shape)


def _integrate_repeatedly(form):
    return repeated_integration(simplest(form.highest), form.order, form.x, form.y)


def _constant(form):
    if not form.linear:
        return ruled_out('no es lineal')
    coefficients = sp.Tuple(*form.linear.coefficients)
    listed = named_parts(**{f'a_{{{k}}}': value for k, value in enumerate(coefficients)})
    return not coefficients.has(form.x), listed


def _euler(form):
    x, y = L(form.x), L(form.y)
    shape = rf"{x}^2{y}'' + a\,{x}\,{y}' + b\,{y} = g({x})"
    parts = form.linear and euler_parts(form.linear)
    return (True, rf'{shape}:\ {named_parts(a=parts[1], b=parts[0])}') if parts else lacks_shape(shape)


def _variation(form):
    if form.order != 2 or not (_constant(form)[0] or _euler(form)[0]):
        return ruled_out('pide orden 2 y una homogénea de coeficientes constantes o de Euler')
    if form.linear.g == 0:
        return ruled_out('es homogénea: no hace falta solución particular')
    return True, rf'\text{{la homogénea se sabe resolver, y }} {named_parts(g=form.linear.g)}'


def _vary_parameters(form):
    found = constant_coefficients(form.linear, True) or cauchy_euler(form.linear, True)
    if found is not None:
        found.technique = 'Variación de parámetros'
    return found


def _without_y(form):
    shape = f"{L(form.y)}'' = f({L(form.x)}, {L(form.y)}')"
    fits = form.order == 2 and form.highest is not None and not form.zero.has(form.slots[0])
    return (True, shape) if fits else lacks_shape(shape)


def _without_x(form):
    if form.linear:
        return ruled_out('es lineal')
    shape = f"{L(form.y)}'' = f({L(form.y)}, {L(form.y)}')"
    fits = form.order == 2 and form.highest is not None and not form.zero.has(form.x)
    return (True, shape) if fits else lacks_shape(shape)


HIGHER_ORDER = (
    Type('direct', 'Integración directa', _repeated, _integrate_repeatedly),
    Type('constant', 'Coeficientes constantes', _constant, lambda form: constant_coefficients(form.linear)),
    Type('euler', 'Cauchy-Euler', _euler, lambda form: cauchy_euler(form.linear)),
    Type('variation', 'Variación de parámetros', _variation, _vary_parameters),
    Type('without_y', 'Sin y', _without_y, without_y),
    Type('without_x', 'No lineal sin x', _without_x, without_x),
)
