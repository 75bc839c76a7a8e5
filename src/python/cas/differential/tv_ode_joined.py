"""Arc tangents that go on without a jump.

arctan(2·tan x) leaps at π/2, where what it is a primitive of has nothing special. As the angle of a point that moves
around 0, it is x + arctan(…), whose fraction never has a pole.
"""

import sympy as sp
from sympy import S

from tv_core import simplest, sym, value_at
from tv_ode_form import conditions_of
from tv_ode_solutions import said

ARC_TANGENTS = (sp.atan, sp.acot)


def joined(expression, x, start=S.Zero, fixed=()):
    """The expression with each of its arc tangents continuous in x, and as it was around the start.

    `fixed`: letters that somebody still has to isolate, and that are to stay inside one arc only.
    """

    def begun(integral):
        (letter, low, high), = integral.limits
        return sp.Integral(joined(integral.function, letter, low if low.is_comparable else S.Zero), (letter, low, high))

    def plain(arc):
        inside = arc.args[0] if isinstance(arc, sp.atan) else 1 / arc.args[0]
        found = _angle(sp.together(inside), x, fixed)
        return arc if found is None else found + _turns(sp.atan(inside) - found, x, start)

    expression = expression.replace(lambda part: isinstance(part, sp.Integral) and len(part.limits[0]) == 3, begun)
    return expression.replace(lambda part: isinstance(part, ARC_TANGENTS) and part.has(x), plain)


def go_on(solutions, ode, y=None):
    """Joins the branches of the solutions in x, and says so in a step; gives whether there were some.

    With `y`, they are the final ones. Without, their constants are still to be isolated, and so is y.
    """
    x = ode.variable
    _, at, height = next(iter(conditions_of(ode)), (0, S.Zero, S.Zero))
    at, height = (place if place.is_comparable else S.Zero for place in (at, height))
    fixed = () if y else solutions.constants
    explicit = [joined(value, x, at, fixed) for value in solutions.explicit]
    implicit = solutions.implicit and tuple(joined(side, x, at, fixed) for side in solutions.implicit)
    if y and implicit:
        implicit = tuple(joined(side, y, height) for side in implicit)
    if explicit == solutions.explicit and implicit == solutions.implicit:
        return False
    solutions.explicit, solutions.implicit = explicit, implicit
    name = sym(ode.functions[0].func.__name__)
    solutions.add(
        'Unir las ramas',
        said(solutions, name),
        'El arco tangente salta donde lo de dentro se hace infinito, y la solución no. Escrita así, sigue sin saltos.',
    )
    return True


def _turns(gap, x, start):
    """The number that the two differ by around the start, beside which the arc may leap."""
    for step in (0, 1e-6, -1e-6):
        here = value_at(gap, dict.fromkeys(gap.free_symbols, 0.3) | {x: float(start) + step})
        if isinstance(here, (int, float)):
            return sp.pi * sp.Rational(round(here / float(sp.pi) * 2), 2)
    return S.Zero


def _angle(inside, x, fixed):
    """A continuous function that differs from arctan(inside) by multiples of π/2; None where it has no such form."""
    t = sp.Dummy('t')
    for base, written in _ways(inside, x, t):
        parts = _quotient_of_lines(written, t)
        if parts is None:
            continue
        a, b, c, d = parts
        turning = sp.simplify(a * d - b * c)
        if not turning.is_comparable or turning == 0:
            continue
        if turning < 0:
            return None if (found := _angle(-inside, x, fixed)) is None else -found
        if isinstance(base, sp.tan):
            angle = base.args[0]
            return None if angle.has(*fixed) or not sp.Tuple(*parts).free_symbols <= set() else _around(angle, *parts)
        if c == 0 or isinstance(base, sp.exp) and (d / c).is_nonnegative:
            return None
        slope, height = (simplest(sp.cancel(part / turning)) for part in (a**2 + c**2, a * b + c * d))
        return sp.atan(slope * base + height) + sp.atan(a / c)
    return None


def _ways(inside, x, t):
    """What the quotient may be one of lines in, with the quotient written so."""
    waves = {part.args[0] for part in inside.atoms(sp.sin, sp.cos, sp.tan, sp.cot, sp.sec, sp.csc) if part.has(x)}
    if len(waves) == 1:
        (angle,) = waves
        sine, cosine = sym('s_'), sym('c_')
        flat = inside.rewrite(sp.tan) if inside.has(sp.cot) else inside
        flat = flat.subs({sp.tan(angle): t})
        if not flat.has(x):
            yield sp.tan(angle), flat
        flat = inside.subs({sp.sec(angle): 1 / cosine, sp.csc(angle): 1 / sine, sp.cot(angle): cosine / sine})
        flat = flat.subs({sp.tan(angle): sine / cosine, sp.sin(angle): sine, sp.cos(angle): cosine})
        if not flat.has(x):
            yield sp.tan(angle), flat.subs(sine, t * cosine)
            yield sp.tan(angle / 2), flat.subs({sine: 2 * t / (1 + t**2), cosine: (1 - t**2) / (1 + t**2)})
        return
    if waves:
        return
    powers = {part for part in inside.atoms(sp.exp) if part.has(x)}
    for base in [*powers, x]:
        written = inside.subs(base, t)
        if not written.has(x):
            yield base, written


def _quotient_of_lines(written, t):
    """a, b, c and d of (a·t + b)/(c·t + d), or None."""
    above, below = sp.fraction(sp.cancel(written))
    if not (above.is_polynomial(t) and below.is_polynomial(t)) or max(sp.degree(above, t), sp.degree(below, t)) != 1:
        return None
    above, below = sp.expand(above), sp.expand(below)
    return above.coeff(t, 1), above.coeff(t, 0), below.coeff(t, 1), below.coeff(t, 0)


def _around(u, a, b, c, d):
    """The angle of the point (c·sen u + d·cos u, a·sen u + b·cos u), which goes around 0 as u does, for a·d > b·c.

    Turned back by u, the point runs along a circle around `middle` that leaves 0 outside.
    """
    middle, arm = ((a + d) / 2, (b - c) / 2), ((d - a) / 2, (b + c) / 2)
    if middle[0] < 0:
        middle, arm = [tuple(-part for part in pair) for pair in (middle, arm)]
    ahead = S.Zero
    if middle[0] ** 2 <= arm[0] ** 2 + arm[1] ** 2:  # seen from the middle's direction, it always is in front
        ahead = sp.atan2(middle[1], middle[0])
        size = middle[0] ** 2 + middle[1] ** 2
        arm = (arm[0] * middle[0] + arm[1] * middle[1], arm[1] * middle[0] - arm[0] * middle[1])
        middle = (size, S.Zero)
    sine, cosine = sp.sin(sp.expand(2 * u)), sp.cos(sp.expand(2 * u))
    height = middle[1] + arm[1] * cosine - arm[0] * sine
    width = middle[0] + arm[0] * cosine + arm[1] * sine
    scales = {S.One, *(abs(part) for part in (*arm, *middle) if part != 0)}
    forms = (sp.Mul(*(sp.expand(sp.radsimp(side / scale)) ** power for side, power in ((height, 1), (width, -1)))) for scale in scales)
    return u + ahead + sp.atan(min(forms, key=lambda form: (len(str(form)), str(form))))
