"""|u|, sign, floor, max and the like on an interval: where they change, and what they are in between."""

import sympy as sp

from tv_values import value_at

_MOST_PIECES = 24
WITH_CORNERS = (sp.Abs, sp.sign, sp.Heaviside, sp.Max, sp.Min, sp.floor, sp.ceiling, sp.frac, sp.Piecewise)


def stretches(f, x, a, b):
    """(start, end, plain expression) for each stretch of [a, b], or None when it cannot be told apart into a few."""
    if not f.has(*WITH_CORNERS) or not (a.is_comparable or a.is_infinite) or not (b.is_comparable or b.is_infinite):
        return None
    span = sp.Interval(a, b)
    cuts = set()
    for part in f.atoms(*WITH_CORNERS):
        found = _changes(part, x, span)
        if found is None:
            return None
        cuts |= {point for point in found if a < point < b}
    cuts = [a, *sorted(cuts, key=float), b]
    if len(cuts) > _MOST_PIECES:
        return None
    pieces = [(start, end, _plain_between(f, x, start, end)) for start, end in zip(cuts, cuts[1:])]
    return None if any(piece is None or piece.has(*WITH_CORNERS) for *_, piece in pieces) else pieces


def without_square_roots(f, x):
    """√(u²) written as |u|, also where trigonometry hides the square: √(1 + cos 2x) is √2·|cos x|."""

    def plain(root):
        base = sp.factor_terms(sp.trigsimp(root.base))
        scale, rest = base.as_independent(x, as_Add=False)
        if scale.is_negative:
            scale, rest = -scale, -rest
        square = _square_root(sp.expand(rest), x)
        return root if square is None else (sp.sqrt(scale) * sp.Abs(square)) ** (2 * root.exp)

    def is_root_of_waves(part):
        return part.is_Pow and part.exp.is_Rational and part.exp.q == 2 and part.base.has(sp.sin, sp.cos)

    return f.replace(is_root_of_waves, plain).replace(lambda part: part.is_Pow, lambda part: _squares_out(part, x))


def _squares_out(root, x):
    """√(1 + 1/x²) is √(x² + 1)/|x|, and √(4/(4 − x²)) 2/√(4 − x²), as the lengths of arcs need it."""
    if not (root.exp.is_Rational and root.exp.q == 2 and root.base.is_rational_function(x)):
        return root
    above, below = sp.fraction(sp.cancel(root.base))
    if above.is_number and below.has(x):
        return (sp.sqrt(abs(above)) / sp.sqrt(sp.sign(above) * below)) ** (2 * root.exp)
    if not root.base.is_Add:
        return root
    factors = [factor.as_base_exp() for factor in sp.Mul.make_args(sp.factor(root.base))]
    square = sp.Mul(*(sp.Abs(base) ** (power / 2) for base, power in factors if power.is_even and base.has(x)))
    rest = sp.Mul(*(base**power for base, power in factors if not (power.is_even and base.has(x))))
    return root if square == 1 else square ** (2 * root.exp) * rest**root.exp


def _square_root(g, x):
    """u with u² = g for g = cos² v, sin² v, 1 ± cos v or 1 ± sin v; None for any other."""
    if g.is_Pow and g.exp == 2:
        return g.base
    one, wave = g.as_independent(x, as_Add=True)
    sign, wave = wave.as_independent(x, as_Add=False)
    if one != 1 or abs(sign) != 1 or not isinstance(wave, (sp.sin, sp.cos)):
        return None
    half = wave.args[0] / 2
    if isinstance(wave, sp.sin):  # 1 ± sin v = 2 cos²(v/2 ∓ π/4)
        return sp.sqrt(2) * sp.cos(half - sign * sp.pi / 4)
    return sp.sqrt(2) * (sp.cos(half) if sign == 1 else sp.sin(half))


def _changes(part, x, span):
    if isinstance(part, (sp.floor, sp.ceiling, sp.frac)):
        u = part.args[0]
        slope = u.diff(x)
        if slope.has(x) or slope == 0 or not (span.start.is_finite and span.end.is_finite):
            return None
        ends = sorted(float(u.subs(x, end)) for end in (span.start, span.end))
        if ends[1] - ends[0] > _MOST_PIECES:
            return None
        return {(k - u.subs(x, 0)) / slope for k in range(int(ends[0]) - 1, int(ends[1]) + 2)}
    if isinstance(part, sp.Piecewise):
        zeros = [
            side.lts - side.gts for _, condition in part.args for side in condition.atoms(sp.core.relational.Relational)
        ]
    elif isinstance(part, (sp.Max, sp.Min)):
        zeros = [one - other for i, one in enumerate(part.args) for other in part.args[:i]]
    else:
        zeros = [part.args[0]]
    found = set()
    for zero in zeros:
        if not zero.has(x):
            continue
        solutions = sp.solveset(zero, x, span)
        if not isinstance(solutions, sp.FiniteSet) and solutions != sp.S.EmptySet:
            return None
        found |= set(solutions)
    return found


def _plain_between(f, x, start, end):
    """What f is there, seen from a point where it is real: |ln x| has none left of 0."""
    for share in (0.437, 0.937, 0.063):
        if start.is_infinite and end.is_infinite:
            point = share
        elif start.is_infinite or end.is_infinite:
            point = float(end) - 3 * share if start.is_infinite else float(start) + 3 * share
        else:
            point = float(start) + share * float(end - start)
        plain = plain_around(f, {x: point})
        if plain is not None:
            return plain
    return None


def plain_around(f, point):
    """The expression without corners that agrees with f around a point, which gives each letter a number; or None."""

    def value(u):
        found = value_at(u, {letter: float(number) for letter, number in point.items()})
        return None if found is None or isinstance(found, complex) else found

    def plain(part):
        if isinstance(part, (sp.Max, sp.Min)):
            choose = max if isinstance(part, sp.Max) else min
            return choose(part.args, key=value)
        if isinstance(part, sp.Piecewise):
            return next(branch for branch, condition in part.args if condition.subs(point) == True)  # noqa: E712
        u = value(part.args[0])
        if isinstance(part, (sp.floor, sp.ceiling)):
            return sp.Integer(int(u // 1) + (isinstance(part, sp.ceiling) and u % 1 > 0))
        if isinstance(part, sp.frac):
            return part.args[0] - int(u // 1)
        sign = 1 if u > 0 else -1
        return {sp.Abs: sign * part.args[0], sp.sign: sp.Integer(sign)}.get(type(part), sp.Integer(u > 0))

    try:
        return f.replace(lambda part: isinstance(part, WITH_CORNERS), plain)
    except (TypeError, StopIteration):
        return None
