"""A particular solution by variation of parameters."""

import sympy as sp
from sympy import Add, cos, sin

from tv_board import equal, rows
from tv_core import simplest, to_latex as L
from tv_ode_solutions import in_cases, primitive


def variation_of_parameters(problem, basis, found):
    if problem.order != 2:
        return None
    x, y = problem.x, problem.y
    y1, y2 = basis
    g = simplest(problem.g / problem.coefficients[-1])
    wronskian = simplest(sp.trigsimp(sp.expand(y1 * sp.diff(y2, x) - y2 * sp.diff(y1, x))))
    found.add(
        'Variación de parámetros',
        rf'{y}_p = u_1 {_grouped(y1)} + u_2 {_grouped(y2)}',
        'Las constantes de la homogénea pasan a ser funciones. Sirve sea cual sea el lado derecho.',
    )
    found.add(
        'Wronskiano',
        equal(
            'W',
            rf'\begin{{vmatrix}}{L(y1)} & {L(y2)}\\ {L(sp.diff(y1, x))} & {L(sp.diff(y2, x))}\end{{vmatrix}}',
            L(wronskian),
        ),
    )
    slopes = [_integrable(-y2 * g / wronskian), _integrable(y1 * g / wronskian)]
    parts = [primitive(slope, x) for slope in slopes]
    found.add(
        'Hallar u₁ y u₂',
        rows(
            rf"u_1' = {L(slopes[0])} \;\Rightarrow\; u_1 = {L(parts[0])}",
            rf"u_2' = {L(slopes[1])} \;\Rightarrow\; u_2 = {L(parts[1])}",
        ),
        'u₁′ = −y₂·g/W y u₂′ = y₁·g/W, con g el lado derecho.',
    )
    particular = sp.expand(parts[0] * y1 + parts[1] * y2)
    if particular.has(sp.Piecewise):
        return in_cases(particular)
    tidy = sp.expand(sp.trigsimp(particular)) if particular.has(cos, sin) else particular
    particular = simplest(min(particular, tidy, key=lambda form: form.count_ops()))
    kept = [
        term for term in Add.make_args(sp.expand(particular)) if not any((term / part).is_number for part in (y1, y2))
    ]
    return Add(*kept) if len(kept) < len(Add.make_args(sp.expand(particular))) else particular


def _integrable(f):
    """The integrand in the form that an integral table knows: sin x tan x is 1/cos x − cos x."""
    if not f.has(cos, sin, sp.tan, sp.sec):
        return simplest(sp.powsimp(sp.expand(f)))
    flat = sp.expand(
        sp.together(f.replace(sp.sec, lambda angle: 1 / cos(angle))).replace(sp.tan, lambda angle: sin(angle) / cos(angle))
    )
    for angle in {part.args[0] for part in flat.atoms(sin)}:
        flat = sp.expand(flat.subs(sin(angle) ** 2, 1 - cos(angle) ** 2))
    return flat if flat.count_ops() <= f.count_ops() + 6 else simplest(f)


def _grouped(function):
    return rf'\left({L(function)}\right)' if function.is_Add else L(function)
