"""Conditions at x < 0 where the formula of the solutions only holds for x > 0."""

from dataclasses import replace

import sympy as sp

from tv_core import UserError, fresh_letter, step, sym
from tv_ode_check import check
from tv_ode_form import conditions_of, quadrant
from tv_ode_solutions import said
from tv_solutions import equation, listed


def solved_beside_conditions(kind, form, ode):
    """The solutions by that type, or None. Where the conditions lie at x < 0 and need it, they are found with t = −x."""
    found = _with_real_letters(kind.solve(form), form.letters)
    if found is None or found.parametric or _holds_there(found, ode, form.y):
        return found
    x, y = form.x, form.y
    t = fresh_letter('tuvs', x, y)
    turned = form.zero.subs({x: -t, **{slot: (-1) ** k * slot for k, slot in enumerate(form.slots)}}, simultaneous=True)
    differentials = form.differentials and tuple(
        sign * side.subs(x, -t) for sign, side in zip((-1, 1), form.differentials)
    )
    inner = _with_real_letters(kind.solve(replace(form, x=t, zero=turned, differentials=differentials)), form.letters)
    if inner is None:
        return found
    typed = {slot: sym(y.name + "'" * k) for k, slot in enumerate(form.slots)}
    mirrored = replace(
        inner,
        steps=[step(f'Cambio {t} = −{x}', equation(turned.subs(typed)), f'La condición está en {x} < 0.'), *inner.steps],
        explicit=[value.subs(t, -x) for value in inner.explicit],
        singular=[value.subs(t, -x) for value in inner.singular],
        implicit=inner.implicit and tuple(side.subs(t, -x) for side in inner.implicit),
    )
    return mirrored.add('Deshacer el cambio', said(mirrored, y)) if _holds_there(mirrored, ode, y) else found


def _with_real_letters(found, letters):
    if found is None:
        return None
    back = {positive: letter for letter, positive in letters.items()}
    found.explicit = [value.subs(back) for value in found.explicit]
    found.singular = [value.subs(back) for value in found.singular]
    found.nonzero = found.nonzero.subs(back)
    found.implicit = found.implicit and tuple(side.subs(back) for side in found.implicit)
    found.parametric = [tuple((name, value.subs(back)) for name, value in curve) for curve in found.parametric]
    if letters and found.roots_of_letters:
        found.warnings.append(
            f'Se supone que {listed([str(letter) for letter in sorted(letters, key=str)])} '
            f'{"son positivas" if len(letters) > 1 else "es positiva"}.'
        )
    return found


def _holds_there(found, ode, y):
    """Whether the formula solves the equation at the conditions; ln x and √x have no value at x < 0."""
    x = ode.variable
    if quadrant(ode)[0] > 0:
        return True
    start = conditions_of(ode)[0][1]
    whole = sp.Tuple(*found.explicit)
    insides = [part.args[0] for part in whole.atoms(sp.log)]
    insides += [part.base for part in whole.atoms(sp.Pow) if not part.exp.is_integer]
    if any(inside.free_symbols == {x} and inside.subs(x, start).is_negative for inside in insides):
        return False
    try:
        check(replace(found), ode, y)
    except UserError:
        return False
    return True
