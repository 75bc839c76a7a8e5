"""Scalar and vector potentials. None is given that has not been checked by differentiating it."""

import sympy as sp

from tv_coordinates import CYCLES, dot, returns_after_turn
from tv_core import UserError
from tv_field_forms import singular_places, tidy, vanishes
from tv_iterated import numeric_iterated
from tv_patience import within
from tv_values import has_value

PATIENCE = 1.5


def scalar_potential(system, F):
    """φ with ∇φ = F, or None."""

    def find():
        potential = sp.S.Zero
        for q, h, component in zip(system.q, system.h, F):
            potential += _primitive(h * component - potential.diff(q), q)
        return tidy(potential)

    found = _attempt(find)
    return _with_bars(found) if found is not None and _same(system.grad(found), F) else None


def vector_potential(system, F):
    """A with ∇×A = F, or None. Of the gauges with one zero component, the first that is single-valued."""
    q, fluxes, angles = system.q, system.fluxes(F), system.angles()

    def without_component(k, i, j):
        a = [sp.S.Zero] * 3
        a[i], a[j] = _primitive(fluxes[j], q[k]), -_primitive(fluxes[i], q[k])
        a[j] += _primitive(fluxes[k] - a[j].diff(q[i]) + a[i].diff(q[j]), q[i])
        return sp.Tuple(*(tidy(part / h) for part, h in zip(a, system.h)))

    def find():
        many_valued = None
        for cycle in CYCLES[: 1 if system.dims == 2 else 3]:  # in the plane, the stream function
            A = without_component(*cycle)
            if _is_closed(A) and _same(system.curl(A), F):
                if is_single_valued(A, angles):
                    return A
                many_valued = many_valued or A
        return many_valued

    found = _attempt(find)
    return found and [_with_bars(part) for part in found]


def is_single_valued(parts, angles):
    return all(returns_after_turn(part, angle) for part in parts for angle in angles)


def is_conservative(system, F, potential, valued):
    """Of an irrotational field: whether no closed curve has circulation. None when that could not be decided."""
    angles = system.angles()
    knows_its_turns = system.position or not sp.Tuple(*system.h).has(*system.q)
    if potential is not None:
        if not is_single_valued([potential], angles):
            return False
        arcs = [part.args[0] for part in potential.atoms(sp.atan, sp.acot)]
        if knows_its_turns and not potential.has(sp.atan2) and not singular_places(arcs, system.q):
            return True
    elif knows_its_turns and not angles and not singular_places(F, system.q):
        return True
    return False if within(PATIENCE, lambda: _circulates(system, F, angles, valued)) else None


def _circulates(system, F, angles, valued):
    """Looks for a closed curve with circulation: a turn of each angle, or else circles about the three axes."""
    t = sp.Dummy('t', real=True)
    start = [sp.Rational(n, 100) for n in (83, 61, 47)]
    loops = [[t if q == angle else at for q, at in zip(system.q, start)] for angle in angles]
    for radius in () if angles else (sp.Rational(3, 2), 23):
        circle = (radius * sp.cos(t), radius * sp.sin(t), start[2])
        loops += [[circle[k] for k in cycle] for cycle in CYCLES]
    for loop in loops:
        work = dot([system.at(part, loop) for part in F], system.tangent(loop, t))
        try:
            if not numeric_iterated(valued(work, [t]), [(t, sp.S.Zero, 2 * sp.pi)]).agrees(0):
                return True
        except UserError:  # it runs through a singularity, or a constant has no value
            continue
    return False


def _primitive(f, q):
    f = tidy(f)
    if q.is_positive or f.is_polynomial(q) or not f.is_rational_function(q):
        return sp.integrate(f, q, conds='none')
    # Only with letters known not to be zero does x/(x² + y²) give an arctangent, and no complex logarithms.
    positive = {letter: sp.Dummy(positive=True) for letter in f.free_symbols - {q}}
    found = sp.integrate(f.xreplace(positive), q, conds='none')
    return found.xreplace({dummy: letter for letter, dummy in positive.items()})


def _attempt(find):
    try:
        found = within(PATIENCE, find)
    except Exception:  # the integrator fails in every way
        return None
    return found if found is not None and _is_closed(found) else None


def _is_closed(expression):
    return has_value(expression) and not expression.has(sp.Integral, sp.I, sp.meijerg, sp.hyper, sp.RootSum)


def _same(F, G):
    return all(vanishes(a - b) for a, b in zip(F, G))


def _with_bars(expression):
    """ln|g| has the derivative of ln g, and a value on both sides of g = 0."""
    return expression.replace(sp.log, lambda g: sp.log(sp.Abs(g)))
