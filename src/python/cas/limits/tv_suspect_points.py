"""Where a function may be undefined or may jump."""

from sympy import (
    Abs,
    ComplexRootOf,
    FiniteSet,
    Heaviside,
    ImageSet,
    Integer,
    Piecewise,
    Pow,
    S,
    Union,
    ceiling,
    cos,
    cot,
    csc,
    floor,
    frac,
    log,
    sec,
    sign,
    simplify,
    sin,
    solveset,
    tan,
)
from sympy.core.relational import Relational

from tv_core import parse
from tv_patience import within

MOST_POINTS = 8


# Where it can go wrong: the function is undefined, or jumps, where one of these vanishes.
SUSPECT = {
    log: lambda u: u,
    sign: lambda u: u,
    Heaviside: lambda u: u,
    Abs: lambda u: u,
    tan: cos,
    sec: cos,
    cot: sin,
    csc: sin,
}


def suspect_points(text, x):
    """Where the function as typed may be undefined or may jump, in order, and the period when they repeat for ever."""
    typed = parse(text, evaluate=False)
    sources = {power.base for power in typed.atoms(Pow) if power.exp.could_extract_minus_sign()}
    sources |= {SUSPECT[part.func](part.args[0]) for part in typed.atoms(*SUSPECT)}
    steps_of = [part.args[0] - whole for part in typed.atoms(floor, ceiling, frac) for whole in range(-2, 3)]
    points, period = set(), S.One if steps_of else None
    for source in [*sources, *steps_of]:
        own, every = zeros(source.doit(), x)
        points |= set(own)
        period = every or period
    for part in typed.atoms(Piecewise):
        for _, condition in part.args:
            points |= {side for relation in condition.atoms(Relational) for side in relation.args if side.is_number}
    points = sorted(points, key=lambda point: (abs(float(point)), float(point)))[
        : MOST_POINTS // 2 if period else MOST_POINTS
    ]
    return sorted(points, key=float), period


def zeros(f, x):
    """The real zeros of f (the ones closest to 0 when there is no end of them) and the distance at which they repeat."""
    if not f.has(x):
        return [], None
    found = within(1, lambda: solveset(f, x, S.Reals))
    parts = found.args if isinstance(found, Union) else [found]
    points, period, repeats = [], None, False
    for part in parts:
        if isinstance(part, FiniteSet):
            points += [point for point in part if point.is_number and point.is_real]
        elif isinstance(part, ImageSet) and len(part.lamda.variables) == 1:
            points += [simplify(part.lamda(Integer(n))) for n in range(-2, 3)]
            repeats = True
    if repeats:
        points.sort(key=float)
        period = min((simplify(b - a) for a, b in zip(points, points[1:])), key=float)
    return [point.evalf(10) if point.has(ComplexRootOf) else point for point in points], period
