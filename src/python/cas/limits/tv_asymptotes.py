"""The vertical, horizontal and oblique asymptotes of a function."""

from sympy import S, expand, fraction, nan, oo, together

from tv_board import equal, rows
from tv_core import parse, result, spoken, step, to_text, typed_latex
from tv_core import to_latex as L
from tv_limit_values import Way
from tv_limits import limit_of, read_function
from tv_suspect_points import suspect_points


def asymptotes(request):
    """The asymptotes of `expr`, with the limits that show them."""
    text, f, x = read_function(request)
    told, found = [], []
    points, more = suspect_points(text, x)
    if points:
        told.append(
            step(
                'Puntos sospechosos',
                r',\quad '.join(f'{L(x)} = {L(point)}' for point in points),
                'Una asíntota vertical solo puede estar donde la función deja de estar definida.',
            )
        )
    for point in points:
        sides = {side: limit_of(f, Way(x, point, side)) for side in '-+'}
        infinite = {side: value for side, value in sides.items() if value is not None and value.is_infinite}
        lines = [
            equal(Way(x, point, side).lim('f'), L(value)) for side, value in sides.items() if value not in (None, nan)
        ]
        if infinite:
            found.append((x, point))
            told.append(
                step(f'Asíntota vertical {x} = {spoken(point)}', rows(*lines), 'Algún límite lateral es infinito.')
            )
        elif lines:
            told.append(
                step(
                    f'En {x} = {spoken(point)} no hay', rows(*lines), 'Los límites son finitos: es un hueco o un salto.'
                )
            )
    lines, at_infinity = lines_at_infinity(f, x)
    told += at_infinity
    shown = [f'{L(x)} = {L(point)}' for _, point in found] + [f'y = {L(line)}' for line in lines]
    listed = [f'x={to_text(point)}' for _, point in found] + [
        f'y={to_text(line.subs(x, parse("x")))}' for line in lines
    ]
    latex = r',\quad '.join(shown) or r'\text{No tiene asíntotas}'
    told.append(step('Asíntotas', latex))
    warnings = (
        [f'Hay infinitas asíntotas verticales: se dan las más cercanas a 0, y se repiten cada {spoken(more)}.']
        if more and found
        else []
    )
    return result(
        S.Zero,
        text='; '.join(listed) or 'ninguna',
        latex=latex,
        numeric=False,
        steps=told,
        warnings=warnings,
        inputLatex=f'f({L(x)}) = {typed_latex(text)}',
    )


def lines_at_infinity(f, x, goals=(oo, -oo)):
    """The horizontal and oblique asymptotes, and the steps that look for them."""
    told = []
    ends = {goal: _line_at(f, x, goal) if goal in goals else None for goal in (oo, -oo)}
    if ends[oo] and ends[oo] == ends[-oo]:
        told.append(_told_line(*ends[oo], x, r'\pm\infty', 'en ±∞'))
    else:
        told += [_told_line(*end, x, L(goal), f'en {spoken(goal)}') for goal, end in ends.items() if end]
    lines = list(dict.fromkeys(end[0] * x + end[1] for end in ends.values() if end and end[1] not in (None, nan)))
    return lines, told


def _line_at(f, x, goal):
    """Slope and height of the line that f approaches at ±∞; (limit, None) when there is none, None when f has no values there."""
    way = Way(x, goal)
    value = limit_of(f, way)
    if value is None:
        return None
    if value is nan or value.is_finite:
        return (value, None) if value is nan else (S.Zero, value)
    above, below = fraction(together(f))
    slope = limit_of(above / (below * x), way)
    if slope in (None, nan, 0) or slope.is_infinite:
        return value, None
    height = limit_of(_remainder(f, slope, x), way)
    return (value, None) if height in (None, nan) or height.is_infinite else (slope, height)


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


def _remainder(f, slope, x):
    """f − m·x, over one denominator when that is a fraction of polynomials."""
    rest = f - slope * x
    return together(expand(together(rest))) if rest.is_rational_function(x) else rest
