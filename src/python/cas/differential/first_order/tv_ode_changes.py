"""Equations of first order that a change of variable makes separable."""

import sympy as sp
from sympy import Abs, S, exp, log

from tv_board import equal, rows
from tv_core import fresh_letter, same_value, simplest, spoken, sym, to_latex as L
from tv_ode_isolating import from_inverse, from_logarithms, from_power, gives_back, why_implicit, without_logarithms
from tv_ode_separable import differential_latex, zeros_of
from tv_ode_solutions import PATIENCE, C, FirstOrder, Solutions, in_few_waves, primitive, said, without_bars
from tv_patience import within
from tv_solutions import equation


def is_homogeneous(problem):
    x, y, f = problem.x, problem.y, problem.f
    return f != 0 and bool(same_value(S.One, f.subs({x: 2 * x, y: 2 * y}, simultaneous=True) / f))


def homogeneous(problem):
    x, y = problem.x, problem.y
    if not is_homogeneous(problem):
        return None
    v = fresh_letter('vwzs', x, y)
    ratio = (
        sp.cancel(sp.powdenest(sp.expand(problem.f.subs(y, v * x)), force=True))
        if not problem.f.has(sp.Function, exp)
        else simplest(problem.f.subs(y, v * x))
    )
    if ratio.has(x):
        ratio = without_bars(sp.simplify(ratio.subs(x, sp.Dummy('p', positive=True))))
        if ratio.free_symbols - {v} - problem.f.free_symbols:
            return None
    found = Solutions(technique='Ecuación homogénea', constants=(C,))
    spread = sp.apart(ratio, v) if ratio.is_rational_function(v) else ratio
    found.add(
        f'Escribir con {y}/{x}',
        f"{L(y)}' = {L(spread.subs(v, y / x))}",
        f'El lado derecho depende solo del cociente {y}/{x}: la ecuación es homogénea.',
    )
    found.add(
        f'Cambio {y} = {v}·{x}',
        f"{L(v)} + {L(x)} {L(v)}' = {L(spread)}",
        f'{v} también depende de {x}, así que {y}′ = {v} + {x}·{v}′.',
    )
    speed = sp.factor(sp.together(ratio - v))
    if speed == 0:
        found.explicit = [C * x]
        return found.add(f'Despejar {y}', said(found, y), f'{v}′ = 0: el cociente {y}/{x} es constante.')
    found.add(
        'Separar variables',
        f'{differential_latex(simplest(1 / speed), v)} = {differential_latex(1 / x, x)}',
        f'Las {v} sueltas se reúnen a la izquierda.',
    )
    left, right = primitive(simplest(1 / speed), v), log(Abs(x))
    found.add('Integrar los dos lados', equal(L(left), f'{L(right)} + C'))
    lost = [root * x for root in zeros_of(speed, v, x, y)]
    power = from_power(left, right, x, v)
    logs = from_logarithms(left, right, x, v)
    if logs is not None and not logs[0].has(Abs):
        found.explicit = [simplest(sp.expand(x * logs[0])) if logs[0].is_Add else sp.factor_terms(x * logs[0])]
        found.singular = [value for value in lost if not gives_back(y - found.explicit[0], value, y, x)]
        return found.add('Deshacer el cambio', said(found, y), f'{v} = {y}/{x}, y C reúne las constantes.')
    closed = _level_curve(left, right, x, y, v)
    if logs is None and closed is not None:
        found.implicit = closed
        found.singular = [value for value in lost if not gives_back(closed[0] - closed[1], value, y, x)]
        return found.add('Deshacer el cambio', said(found, y), f'{v} = {y}/{x}. Al quitar el logaritmo, C reúne ±e^C.')
    if power is not None and power[2] is not None:
        inside, exponent = power[2].as_base_exp()
        if inside == v:
            found.implicit = (y**exponent, x**exponent * sp.factor_terms(power[0]))
            found.singular = [value for value in lost if not gives_back(found.implicit[0] - found.implicit[1], value, y, x)]
            return found.add(
                'Deshacer el cambio',
                said(found, y),
                f'Se deja {spoken(y**exponent)}: al despejar habría que elegir un signo.',
            )
    if power is not None and power[2] is None:
        found.explicit = [sp.factor_terms(x * power[0])]
        found.singular = [value for value in lost if not gives_back(y - found.explicit[0], value, y, x)]
        return found.add('Deshacer el cambio', said(found, y), f'{v} = {y}/{x}.')
    found.implicit = (left.subs(v, y / x), right + C)
    found.singular = lost
    return found.add('Deshacer el cambio', said(found, y), f'{v} = {y}/{x}. {why_implicit(found.implicit[0], y)}')


def _level_curve(left, right, x, y, v):
    """Both sides without logarithms, as polynomials: from −ln|v² − 1| = ln|x| + C comes y² − x² = C·x. Else None."""
    level = without_logarithms(left, right, v)
    if level is None:
        return None
    above, below = sp.fraction(sp.together(level[0].subs(v, y / x) / level[1]))
    if not above.is_polynomial(x, y) or not below.is_polynomial(x, y):
        return None
    above, below = (sp.expand(side).primitive()[1] for side in (above, below))
    return (-above if above.could_extract_minus_sign() else above), C * below


def centre_of(problem):
    """Where the lines above and below in y′ = (a·x + b·y + c)/(d·x + e·y + f) cross, unless it is the origin."""
    x, y = problem.x, problem.y
    sides = sp.fraction(sp.together(problem.f))
    if not all(side.is_polynomial(x, y) and sp.Poly(side, x, y).total_degree() == 1 for side in sides):
        return None
    found = sp.linsolve(sides, x, y)
    centre = next(iter(found), None) if found else None
    return None if centre is None or centre == (0, 0) or sp.Tuple(*centre).has(x, y) else centre


def shifted(problem):
    """With the origin where the two lines cross, the equation is homogeneous."""
    centre = centre_of(problem)
    if centre is None:
        return None
    x, y, (h, k), (X, Y) = problem.x, problem.y, centre, (sym('X'), sym('Y'))
    above, below = sp.fraction(sp.together(problem.f.subs({x: X + h, y: Y + k}, simultaneous=True)))
    f = sp.expand(above) / sp.expand(below)
    inner = homogeneous(FirstOrder(X, Y, f, -f, S.One))
    if inner is None:
        return None
    found = Solutions(technique='Reducible a homogénea', constants=(C,))
    lines = [f'{L(side)} = 0' for side in sp.fraction(sp.together(problem.f))]
    found.add('Corte de las rectas', rows(*lines, rf'{equation(x, h)},\quad {equation(y, k)}'), 'Son las de arriba y abajo de la fracción.')
    found.add(
        'Trasladar el origen',
        rows(rf'{equation(x, X + h)},\quad {equation(y, Y + k)}', f"Y' = {L(f)}"),
        'Sin términos independientes, la ecuación es homogénea.',
    )
    found.steps += inner.steps
    back = {X: x - h, Y: y - k}
    found.explicit = [sp.expand(k + value.subs(back, simultaneous=True)) for value in inner.explicit]
    found.singular = [sp.expand(k + value.subs(back, simultaneous=True)) for value in inner.singular]
    found.implicit = inner.implicit and tuple(side.subs(back, simultaneous=True) for side in inner.implicit)
    return found.add('Deshacer el traslado', said(found, y))


def line_parts(problem):
    """a, b and F(u) of y′ = F(a·x + b·y), or None."""
    x, y, f = problem.x, problem.y, problem.f
    if not (f.has(x) and f.has(y)):
        return None
    slopes = sp.cancel(sp.diff(f, x) / sp.diff(f, y))
    if slopes.has(x, y):
        if not same_value(slopes, slopes.subs({x: x + 1, y: 2 * y}, simultaneous=True)):
            return None
        slopes = within(PATIENCE, lambda: sp.simplify(slopes), x)
        if slopes.has(x, y):
            return None
    a, b = sp.fraction(slopes)
    inner = within(PATIENCE, lambda: sp.simplify(f.subs(y, (_line_letter(problem) - a * x) / b)), x)
    return None if inner.has(x) else (a, b, inner)


def _line_letter(problem):
    return fresh_letter('uvws', problem.x, problem.y)


def of_a_line(problem):
    x, y, u = problem.x, problem.y, _line_letter(problem)
    parts = line_parts(problem)
    if parts is None:
        return None
    a, b, inner = parts
    line = a * x + b * y
    found = Solutions(technique='Cambio de variable', constants=(C,))
    speed = simplest(sp.expand(a + b * inner))
    found.add(
        f'Cambio {u} = {spoken(line)}',
        f"{u}' = {L(a) + ' + ' if a != 0 else ''}{L(b) + ' ' if b != 1 else ''}{L(y)}' = {L(speed)}",
        f'El lado derecho depende solo de {spoken(line)}.',
    )
    constants = zeros_of(speed, u, x, y)
    slowness = in_few_waves(1 / speed)
    found.add('Separar variables', f'{differential_latex(slowness, u)} = d{L(x)}')
    left = primitive(simplest(slowness), u)
    found.add('Integrar los dos lados', equal(L(left), f'{L(x)} + C'))
    back = next(
        (
            result
            for way in (from_logarithms, from_power, from_inverse)
            if (result := way(left, x, x, u)) is not None
        ),
        None,
    )
    lost = [sp.expand((root - a * x) / b) for root in constants]
    if back is not None and back[2] is None:
        found.explicit = [simplest(back[0] / b) - sp.expand(a * x / b)]
        found.singular = [value for value in lost if not gives_back(y - found.explicit[0], value, y, x)]
    else:
        whole = left.subs(u, line)
        short = sp.expand(whole - x)
        found.implicit = (short, C) if short.count_ops() < whole.count_ops() + 1 else (whole, x + C)
        found.singular = lost
    return found.add('Deshacer el cambio', said(found, y))
