"""|y|, max(y, 1) and the like: on each side of their corners the equation has none, and is solved there."""

from dataclasses import replace

import sympy as sp

from tv_corners import plain_around
from tv_core import same_value, step, sym
from tv_ode_check import put_in
from tv_ode_form import conditions_of
from tv_ode_solutions import members
from tv_solutions import equation

CORNERS = (sp.Abs, sp.sign, sp.Max, sp.Min)
_HEIGHTS = (1000, sp.Rational(1, 10), -1000)  # above, between and below what bars in a school problem hold


def sides_of(form, ode):
    """The equation as it is at the conditions, or, without them, on each side of its corners in y; by itself without corners."""
    corners = [part for part in form.zero.atoms(*CORNERS) if part.has(*form.slots)]
    if not corners:
        return [form]
    wanted = conditions_of(ode)
    tiny = sp.Rational(1, 10**9)  # in the corner itself, what is above counts
    if all(part.is_comparable for _, *pair in wanted for part in pair) and wanted:
        _, start, _ = max((one for one in wanted if one[0] == wanted[0][0]), key=lambda one: abs(one[2]))  # off the corner
        places = [{form.x: start} | {form.slots[order]: value + tiny for order, point, value in wanted if point == start}]
    else:
        places = [{form.x: sp.S.One, form.slots[0]: height} for height in _HEIGHTS]
    plain = [{part: plain_around(part, place) for part in corners} for place in places]
    found = dict.fromkeys(form.zero.xreplace(parts) for parts in plain if None not in parts.values())
    return [replace(form, zero=sp.expand(zero), differentials=()) for zero in found] or [form]


def all_sides(found, sides, ode):
    """One answer of those for each side, with the constants that solve the equation itself."""
    first = found[0]
    why = 'Sin barras ni máximos, la ecuación es así a un lado de donde cambian.'
    first.steps.insert(0, step('Mirar un lado', _typed(sides[0]), why))
    if len(found) > 1 and all(one.explicit for one in found):
        first.explicit = list(dict.fromkeys(value for one in found for value in one.explicit))
        first.singular = list(dict.fromkeys(value for one in found for value in one.singular))
        others = r',\quad '.join(map(_typed, sides[1:]))
        first.add('Mirar el otro lado', others, 'Se resuelve igual.')
    first.singular = [value for value in first.singular if all(same_value(*put_in(one, ode)) for one in members([value], (1, 2)))]
    return first


def _typed(side):
    names = {slot: sym(side.y.name + "'" * k) for k, slot in enumerate(side.slots)}
    return equation(names[side.slots[-1]], side.highest.xreplace(names)) if side.highest is not None else equation(side.zero.xreplace(names))
