"""Differential equations that become one of first order by lowering the order."""

import re

import sympy as sp
from sympy import Add, S

from tv_core import simplest, to_latex as L
from tv_ode_linear import constants
from tv_ode_solutions import PATIENCE, C, FirstOrder, Solutions, primitive, said
from tv_ode_steps import first_order
from tv_patience import within


LETTER_C = re.compile(r'(?<![A-Za-z\\])C(?![A-Za-z_₁₂])')


def repeated_integration(g, order, x, y):
    """y″ = g(x): integrate once for each prime."""
    found = Solutions(technique='Integración directa', constants=constants(order))
    value = g
    for k in range(order):
        value = (
            sp.expand(primitive(value, x)) + found.constants[k]
            if k == 0
            else primitive(value - _constant_part(value, found.constants), x)
            + primitive(_constant_part(value, found.constants), x)
            + found.constants[k]
        )
        primes = "'" * (order - k - 1)
        found.add(
            f'Integrar{"" if k == 0 else " otra vez"}',
            f'{L(y)}{primes} = {L(value)}',
            f'El lado derecho solo tiene {x}.' if k == 0 else None,
        )
    found.explicit = [value]
    return found


def _constant_part(value, letters):
    return Add(*(term for term in Add.make_args(sp.expand(value)) if term.has(*letters)))


def without_y(form):
    """y″ = f(x, y′) is of first order in p = y′."""
    x, y, p = form.x, form.y, form.slope_letter
    slope = simplest(form.highest.subs(form.slots[1], p))
    inner = first_order(FirstOrder(x, p, slope, -slope, S.One))
    speeds = _branches(inner, p)
    if not speeds:
        return None
    c1, c2 = constants(2)
    found = Solutions(technique='Reducción de orden', constants=(c1, c2))
    found.add(
        f'Cambio {p} = {y}′', f"{L(p)}' = {L(slope)}", f'Falta {y}: con {p} = {y}′ la ecuación es de primer orden.'
    )
    found.steps += inner.steps
    found.explicit = [primitive(speed.subs(C, c1), x) + c2 for speed in speeds]
    if any(value.has(sp.Integral) for value in found.explicit):
        return None
    found.singular = [primitive(speed, x) + c2 for speed in inner.singular]
    _note_roots_of_constants(found)
    return found.add(f'Deshacer {p} = {y}′', said(found, y), f'Se integra {p} respecto de {x}.')


def without_x(form):
    """y″ = f(y, y′) is of first order in p = y′ as a function of y."""
    x, y, p = form.x, form.y, form.slope_letter
    force = simplest(form.highest.subs({form.slots[0]: y, form.slots[1]: p}))
    slope = simplest(force / p)
    inner = first_order(FirstOrder(y, p, slope, -slope, S.One))
    speeds = _branches(inner, p)
    if not speeds:
        return None
    c1, c2 = constants(2)
    found = Solutions(technique='Reducción de orden', constants=(c1, c2))
    found.add(
        f'Cambio {p}({y}) = {y}′',
        rf'{L(p)}\,\frac{{d{L(p)}}}{{d{L(y)}}} = {L(force)}',
        f'Falta {x}: por la regla de la cadena, {y}″ = {p}·d{p}/d{y}, y la ecuación es de primer orden.',
    )
    # The second integration brings a C of its own.
    found.steps += [{name: LETTER_C.sub('K', text) for name, text in told.items()} for told in inner.steps]
    k = sp.Symbol('K', positive=True)
    for speed in (speed.subs(C, k) for speed in speeds):
        outer = first_order(FirstOrder(x, y, speed, -speed, S.One))
        values = _branches(outer, y)
        if not values:
            return None
        if not found.explicit:
            why = 'El otro signo se trata igual.' if len(speeds) > 1 else None
            found.add(f'Deshacer {p} = {y}′', f"{L(y)}' = {L(speed)}", why)
            found.steps += outer.steps
        found.explicit += [value.subs({k: c1, C: c2}) for value in values]
    at_rest = [value.subs(c1, 0) for value in found.explicit]
    if force.subs(p, 0) == 0 and not any(value.has(c2) and not value.has(x, S.ComplexInfinity) for value in at_rest):
        found.singular = [c2]
    _note_roots_of_constants(found)
    return found.add('Nombrar las constantes', said(found, y), 'K y C pasan a llamarse C₁ y C₂.')


def _branches(solutions, y):
    """The values of y, where it is isolated or can be; else none."""
    if solutions is None:
        return []
    values = solutions.explicit
    if solutions.implicit and not sp.Tuple(*solutions.implicit).has(sp.Integral):
        left, right = solutions.implicit
        values = [sp.sqrt(right), -sp.sqrt(right)] if left == y**2 else isolated(left - right, y)
    return [] if sp.Tuple(*values).has(sp.Integral, sp.I, sp.Piecewise, sp.LambertW) else values


def isolated(zero, letter):
    """The values of the letter that SymPy finds soon."""
    try:
        return within(PATIENCE, lambda: sp.solve(zero, letter), [])
    except (NotImplementedError, ValueError, TypeError):
        return []


def _note_roots_of_constants(found):
    if sp.Tuple(*found.explicit).has(sp.sqrt(found.constants[0]), 1 / sp.sqrt(found.constants[0])):
        found.warnings.append('La fórmula vale con C₁ > 0: con C₁ ≤ 0 puede haber otras soluciones.')
