"""The value of a one-sided limit, for tools that draw conclusions from it. "Not found" is never taken for "none"."""

from sympy import Float, S, factor, nan, oo

from tv_core import UserError
from tv_limit_evidence import agrees, by_sympy, checked_limit, narrowed
from tv_limit_values import Way
from tv_measure import Measure
from tv_patience import within
from tv_spans import is_, said, tidy


class Undecided(UserError):
    """No method found the limit, nor showed that there is none."""


def side_limit(f, x, point, side):
    """A number or ±∞; nan when there is no limit, None when f has no values on that side. Raises Undecided."""
    if point.has(Float):
        return _by_numbers(f, x, point, side)
    way = Way(x, point, side) if point.is_finite else Way(x, point)
    if narrowed(f, way)[0] is None:
        return None
    # The rules are quick or very slow, and no steps are wanted here: SymPy gets its turn before they get more time.
    value = within(0.3, lambda: checked_limit(f, way)[0])
    if value is None:
        value = within(1, lambda: _confirmed(_with_factored_radicands(f, x), way))
    if value is None:
        value = within(2, lambda: checked_limit(f, way)[0])
    if value is None:
        raise Undecided(f'No sé calcular el límite cuando {x} tiende a {said(point)}.')
    return value if value is nan else tidy(value)


def limit_line(x, point, side, limit):
    """LaTeX that states such a limit of f."""
    asked = Way(x, Float(f'{float(point):.6g}', 15) if point.has(Float) else point, side).lim('f')
    return rf'{asked}\ \text{{no existe}}' if limit in (None, nan) else f'{asked} {is_(limit)}'


def _confirmed(f, way):
    value = by_sympy(f, way)[0]
    return value if value is not None and agrees(f, way, value) else None


def _with_factored_radicands(f, x):
    """√(1 − 4x²/(1 + x²)²) hides the square that it is."""
    return f.replace(
        lambda part: part.is_Pow and not part.exp.is_Integer and part.base.is_rational_function(x),
        lambda part: factor(part.base) ** part.exp,
    )


def _by_numbers(f, x, point, side):
    """At a point that is known only by its decimals: values that settle, or whose strides do not shrink."""
    onward = (abs(float(point)) or 1) * (1 if side == '+' else -1)
    far, near, nearest = (Measure(f).look(x, float(point) + onward * gap) for gap in (1e-5, 1e-7, 1e-9))
    if nearest is None:
        return None
    try:
        if abs(nearest - near) <= 1e-6 * max(abs(far), abs(nearest)):
            return Float(nearest, 15)
        if (nearest - near) / (near - far) >= 0.9:
            return oo if nearest > near else -oo
        if 0 <= nearest / near < 0.5 and 0 < near / far < 0.5:
            return S.Zero
    except (TypeError, ZeroDivisionError):
        pass
    raise Undecided(f'No sé calcular el límite cuando {x} tiende a {said(point)}.')
