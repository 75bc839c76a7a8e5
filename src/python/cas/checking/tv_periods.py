"""What repeats: the period of an expression, and the members of a family of roots α + p·n."""

import math

import sympy as sp
from sympy import Rational

from tv_measure import size_of

TRIGONOMETRIC = (sp.sin, sp.cos, sp.tan, sp.cot, sp.sec, sp.csc)


def waves(expression, x):
    """The trigonometric functions of a·x + b in an expression, each with its period."""
    found = {}
    for part in expression.atoms(*TRIGONOMETRIC):
        angle = sp.expand(part.args[0].doit())
        slope = angle.coeff(x, 1)
        if slope != 0 and slope.is_number and not (angle - slope * x).has(x):
            found[part] = (1 if isinstance(part, (sp.tan, sp.cot)) else 2) * sp.pi / abs(slope)
    return found


def period_of(expression, x):
    """A period, when x stands only inside waves that have one in common; else None."""
    found = waves(expression, x)
    if not found or _stands_outside(expression, found, x):
        return None
    first = next(iter(found.values()))
    ratios = [period / first for period in found.values()]
    if not all(ratio.is_Rational for ratio in ratios):
        return None
    return first * Rational(math.lcm(*(ratio.p for ratio in ratios)), math.gcd(*(ratio.q for ratio in ratios)))


def counts_within(family, n, span):
    """The n whose members lie in a bounded span, and one more on each side."""
    start, period = size_of(family.subs(n, 0)), size_of(sp.expand(family).coeff(n, 1))
    if start is None or not period:
        return range(0)
    low, high = sorted((size_of(end) - start) / period for end in (span.inf, span.sup))
    return range(math.floor(low), math.ceil(high) + 1)


def members(roots, n, span):
    """The single roots as they are, and the members of each family that lie in a bounded span or on its ends."""
    found = []
    for root in roots:
        if root.has(n):
            points = (sp.expand(root.subs(n, count)) for count in counts_within(root, n, span))
            found += [point for point in points if lies_in(point, span.closure)]
        else:
            found.append(root)
    return found


def lies_in(point, numbers):
    """Whether a real number belongs to a union of intervals and points; SymPy's own test gives up on hidden equalities."""
    if isinstance(numbers, sp.Union):
        return any(lies_in(point, part) for part in numbers.args)
    if isinstance(numbers, sp.FiniteSet):
        return any(size_of(point - other) == 0 for other in numbers)
    if numbers.is_empty or size_of(point) is None:
        return False
    above = sp.oo if numbers.inf.is_infinite else size_of(point - numbers.inf)
    below = sp.oo if numbers.sup.is_infinite else size_of(numbers.sup - point)
    return (above > 0 or (above == 0 and not numbers.left_open)) and (
        below > 0 or (below == 0 and not numbers.right_open)
    )


def is_bounded(span):
    return bool(span.inf.is_finite and span.sup.is_finite)


def _stands_outside(node, found, x):
    return node == x or (node not in found and any(_stands_outside(part, found, x) for part in node.args))
