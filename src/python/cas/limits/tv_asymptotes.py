"""The vertical, horizontal and oblique asymptotes of a function."""

from sympy import Dummy, S, cancel, expand, fraction, nan, oo, sign, together

from tv_board import equal, rows
from tv_core import parse, result, spoken, step, to_text, typed_latex
from tv_core import to_latex as L
from tv_limits import read_function
from tv_measure import Measure
from tv_periods import period_of
from tv_side_limits import Undecided, limit_line, side_limit
from tv_spans import if_approximate, is_, listed, said
from tv_suspect_points import suspect_points

NONE_FOUND = r'\text{no se halló ninguna}'


def asymptotes(request):
    """The asymptotes of `expr`, with the limits that show them."""
    text, f, x = read_function(request)
    told, found, doubts = [], [], []
    points, more = suspect_points(text, x)
    if points:
        why = 'Una asíntota vertical solo puede estar donde la función deja de estar definida.'
        told.append(step('Puntos sospechosos', listed(f'{L(x)} {is_(point)}' for point in points), why))
    for point in points:
        try:
            sides = {side: limit for side in '-+' if (limit := side_limit(f, x, point, side)) is not None}
        except Undecided as doubt:
            doubts.append(f'{doubt} Ahí puede haber una asíntota.')
            continue
        lines = [limit_line(x, point, side, limit) for side, limit in sides.items()]
        if {oo, -oo} & set(sides.values()):
            found.append(point)
            told.append(step(f'Asíntota vertical {x} = {said(point)}', rows(*lines), 'Algún límite lateral es infinito.'))
        elif lines:
            told.append(step(f'En {x} = {said(point)} no hay', rows(*lines), 'Ningún límite lateral es infinito.'))
    lines, at_infinity, far_doubts = lines_at_infinity(f, parse(text, evaluate=False), x)
    # In a function that repeats itself, one period without asymptotes settles the matter.
    doubts += far_doubts + [more] * bool(more and (found or not period_of(f, x)))
    shown = [f'{L(x)} {is_(point)}' for point in found] + [f'y = {L(line)}' for line in lines]
    texts = [f'x={to_text(point)}' for point in found] + [f'y={to_text(line.subs(x, parse("x")))}' for line in lines]
    latex = listed(shown) if shown else NONE_FOUND if doubts else r'\text{No tiene asíntotas}'
    return result(
        S.Zero,
        text='; '.join(texts) or ('no se halló ninguna' if doubts else 'ninguna'),
        latex=latex,
        numeric=False,
        steps=[*told, *at_infinity, step('Asíntotas', latex)],
        warnings=doubts + if_approximate(*found),
        inputLatex=f'f({L(x)}) = {typed_latex(text)}',
    )


def lines_at_infinity(f, typed, x):
    """The horizontal and oblique asymptotes, the steps that look for them, and a warning for each end left undecided."""
    ends, doubts = {}, []
    for goal in (oo, -oo):
        try:
            ends[goal] = _line_at(f, typed, x, goal)
        except Undecided as doubt:
            doubts.append(f'{doubt} Ahí puede haber una asíntota.')
    straight = [goal for goal, end in ends.items() if end and _ends_as(f, x, goal, *end)]
    ends = {goal: end for goal, end in ends.items() if end and goal not in straight}
    if len(ends) == 2 and ends[oo] == ends[-oo]:
        told = [_told_line(*ends[oo], x, r'\pm\infty', 'en ±∞')]
    else:
        told = [_told_line(*end, x, L(goal), f'en {spoken(goal)}') for goal, end in ends.items()]
    if straight:
        latex = listed(rf'{L(x)} \to {L(goal)}' for goal in straight)
        told.append(step('Acaba siendo una recta', latex, 'Ahí la gráfica no se acerca a una recta: coincide con ella.'))
    lines = dict.fromkeys(slope * x + height for slope, height in ends.values() if height is not None)
    return list(lines), told, doubts


def _line_at(f, typed, x, goal):
    """Slope and height of the line that f approaches at ±∞; (limit, None) when there is none, None when f has no values there."""
    if not _reaches(typed, x, goal):
        return None
    value = side_limit(f, x, goal, None)
    if value is None:
        return None
    if value is nan or value.is_finite:
        return (value, None) if value is nan else (S.Zero, value)
    above, below = fraction(together(f))
    slope = side_limit(above / (below * x), x, goal, None)
    if slope in (None, nan, 0) or slope.is_infinite:
        return value, None
    height = _height(f, slope, x, goal)
    return (value, None) if height in (None, nan) or height.is_infinite else (slope, height)


def _reaches(typed, x, goal):
    """Whether the function as it was typed has values far out: e^(ln x) has none at −∞, though it is x elsewhere.

    Not at whole numbers: xˣ has values at the negative ones, and no graph there.
    """
    measure, side = Measure(typed), 1 if goal is oo else -1
    return any(measure.look(x, side * far) is not None for far in (50.0714, 1000.2143, 1_000_000.0714))


def _ends_as(f, x, goal, slope, height):
    """Whether far out f is that very line, as |x| is."""
    if height is None:
        return False
    beyond = Dummy(positive=True)
    rest = (f - slope * x - height).xreplace({x: sign(goal) * (beyond + 1000)})
    return rest.is_rational_function(beyond) and cancel(rest) == 0


def _told_line(slope, height, x, goal, where):
    def limit(inside, value):
        shown = r'\lim_{' + f'{L(x)}\\to {goal}' + f'}} {inside}'
        return rf'{shown}\ \text{{no existe}}' if value is nan else equal(shown, L(value))

    if height is None:
        return step(f'Sin asíntota {where}', limit('f', slope), 'La función no se acerca a ninguna recta.')
    if slope == 0:
        return step(
            f'Horizontal {where}', limit('f', height), f'Límite finito: la recta y = {spoken(height)} es asíntota.'
        )
    part = L(abs(slope) * x)
    return step(
        f'Oblicua {where}',
        rows(
            'm = ' + limit(rf'\frac{{f}}{{{L(x)}}}', slope),
            'b = ' + limit(rf'\left(f{"-" if slope > 0 else "+"}{part}\right)', height),
        ),
        f'f no tiene límite finito: se prueba con una recta y = m{x} + b.',
    )


def _height(f, slope, x, goal):
    """The limit of f − m·x, over one denominator where f has one: of x/(1 + eˣ) − x, −x·eˣ/(1 + eˣ) is left."""
    rest = f - slope * x
    above, below = fraction(together(rest))
    if below.has(x):
        try:
            return side_limit(together(expand(above) / below), x, goal, None)
        except Undecided:
            if rest.is_rational_function(x):
                raise
    return side_limit(rest, x, goal, None)
