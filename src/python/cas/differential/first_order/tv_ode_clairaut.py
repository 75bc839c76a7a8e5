"""Equations of Clairaut and of Lagrange, which are solved by deriving them."""

import sympy as sp
from sympy import S

from tv_board import rows
from tv_core import simplest, to_latex as L, value_at
from tv_ode_integrating_factor import linear
from tv_ode_reduction import isolated
from tv_ode_separable import zeros_of
from tv_ode_solutions import C, FirstOrder, Solutions, said
from tv_solutions import equation


def slope_parts(form):
    """φ and ψ of y = x·φ(p) + ψ(p), for an equation of first order that is not of first degree in p = y′; or None."""
    x, (y0, y1) = form.x, form.slots
    factor = sp.diff(form.zero, y0)
    if form.first or factor == 0 or factor.has(y0):
        return None
    value = sp.expand(-form.zero.subs(y0, 0) / factor).subs(y1, form.slope_letter)
    phi = sp.diff(value, x)
    return None if phi.has(x) else (simplest(phi), simplest(value.subs(x, 0)))


def clairaut(form):
    x, y, p = form.x, form.y, form.slope_letter
    _, psi = slope_parts(form)
    found = Solutions(technique='Ecuación de Clairaut', constants=(C,), many_through_a_point=True)
    along = -sp.diff(psi, p)
    found.add(f'Cambio {p} = {y}′', equation(y, x * p + psi), f'Tiene la forma {y} = {x}·{p} + ψ({p}).')
    found.add(
        f'Derivar respecto de {x}',
        rf"\left({L(x - along)}\right){L(p)}' = 0",
        f'A la izquierda queda {y}′ = {p}, que se cancela. Uno de los dos factores ha de ser 0.',
    )
    found.explicit = [C * x + psi.subs(p, C)]
    found.add('Familia de rectas', said(found, y), f'Si {p}′ = 0, la pendiente {p} es una constante C.')
    height = simplest(along * p + psi)
    found.add(
        'Envolvente',
        rows(equation(x, along), equation(y, height)),
        'Si es 0 el otro factor, sale la curva a la que todas las rectas son tangentes: la solución singular.',
    )
    roots = (root.replace(_is_root_of_inverse, lambda power: power.base.base**-power.exp) for root in isolated(x - along, p))
    curves = (simplest((x * p + psi).subs(p, root)) for root in roots)
    found.singular = [curve for curve in dict.fromkeys(curves) if _runs_along(curve, x, p, along, height)]
    if not found.singular:
        found.warnings.append(f'La envolvente también es solución: en los pasos se da con el parámetro {p}.')
    return found


def _is_root_of_inverse(part):
    """√(1/x), which is 1/√x."""
    return part.is_Pow and part.exp.is_Rational and part.base.is_Pow and part.base.exp == -1


def _runs_along(curve, x, p, along, height):
    """Whether y = curve(x) is a branch of (along(p), height(p)), and none that squaring has added."""
    letters = dict.fromkeys((along.free_symbols | height.free_symbols) - {p}, 1.3)
    for slope in (-1.7, -0.6, 0.6, 1.7):
        a, b = (value_at(side, {**letters, p: slope}) for side in (along, height))
        here = value_at(curve, {**letters, x: a}) if isinstance(a, (int, float)) else None
        if None not in (b, here) and abs(here - b) <= 1e-9 * max(1, abs(b)):
            return not curve.has(sp.I)
    return False


def lagrange(form):
    x, y, p = form.x, form.y, form.slope_letter
    phi, psi = slope_parts(form)
    found = Solutions(technique='Ecuación de Lagrange', constants=(C,), many_through_a_point=True)
    found.add(f'Cambio {p} = {y}′', equation(y, x * phi + psi), f'Tiene la forma {y} = {x}·φ({p}) + ψ({p}).')
    growth = x * sp.diff(phi, p) + sp.diff(psi, p)
    found.add(
        f'Derivar respecto de {x}',
        rf'\left({L(p - phi)}\right)\frac{{d{L(x)}}}{{d{L(p)}}} = {L(growth)}',
        f'Con {x} como función de {p}, la ecuación es lineal. Las rectas con {p} = φ({p}) se añaden aparte.',
    )
    inner = linear(FirstOrder(p, x, growth / (p - phi), -growth, p - phi))
    found.steps += inner.steps
    along = inner.explicit[0]
    found.parametric = [((x, along), (y, simplest(sp.expand(along * phi + psi))))]
    lines = [(x * phi + psi).subs(p, root) for root in zeros_of(p - phi, p, psi, x, y)]
    found.singular = [line for line in lines if not line.has(S.NaN, S.ComplexInfinity)]
    return found.add('Solución paramétrica', said(found, y), f'{y} sale de poner {x}({p}) en la ecuación.')
