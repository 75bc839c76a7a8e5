"""Continuity and differentiability of a function given in pieces, join by join."""

import sympy as sp
from sympy import S, nan

from tv_board import rows
from tv_calc_lab_base import mark, num, section
from tv_core import UserError, result, step
from tv_core import to_latex as L
from tv_discontinuities import kind_of_point, value_line
from tv_function import STEP, Function, number_of
from tv_side_limits import limit_line, side_limit
from tv_spans import compare, is_, said, shown


def op_piecewise(request):
    """`pieces`: n expressions; `breaks`: the n − 1 points between them; `sides`: "L" when a break belongs to its left piece."""
    texts, breaks = request.get('pieces') or [], request.get('breaks') or []
    if len(texts) < 2 or len(breaks) != len(texts) - 1:
        raise UserError('Escribe al menos dos tramos y un punto de empalme entre cada par.')
    pieces = [Function({'expr': text}, description='cada tramo') for text in texts]
    joins = [number_of({'at': text}, 'at', 'el empalme') for text in breaks]
    if any(compare(left, right) >= 0 for left, right in zip(joins, joins[1:])):
        raise UserError('Los puntos de empalme deben ir en orden creciente.')
    sides = [*(request.get('sides') or []), *['L'] * len(joins)][: len(joins)]

    sections, points = [], []
    for c, left, right, side in zip(joins, pieces, pieces[1:], sides):
        steps, marks = _join(c, left, right, side)
        sections.append(section(f'Empalme x = {said(c)}', steps))
        points += marks
    ends = [None, *map(num, joins), None]
    curves = [{**piece.curve(f'tramo {i}'), 'domain': ends[i - 1 : i + 1]} for i, piece in enumerate(pieces, 1)]
    conditions = _conditions(pieces[0].x, joins, sides)
    cases = r' \\ '.join(rf'{piece.latex} & \text{{si }} {latex}' for piece, (_, latex) in zip(pieces, conditions))
    return result(
        sp.Piecewise(*((piece.f, holds) for piece, (holds, _) in zip(pieces, conditions)), evaluate=False),
        latex=rf'f(x) = \begin{{cases}}{cases}\end{{cases}}',
        sections=sections,
        plot={'curves': curves, 'points': points},
        numeric=False,
    )


def _conditions(x, joins, sides):
    """Where each piece holds, and the same in LaTeX."""
    ends = [x < c if side == 'R' else x <= c for c, side in zip(joins, sides)]
    starts = [end.negated for end in ends]
    inner = [
        (sp.And(start, end), L(start.reversed) + L(end).removeprefix(L(x))) for start, end in zip(starts, ends[1:])
    ]
    return [(ends[0], L(ends[0])), *inner, (starts[-1], L(starts[-1]))]


def _join(c, left, right, side):
    """The steps of one join and its marks in the plot."""
    x, where = left.x, f'en x = {said(c)}'
    value = (right if side == 'R' else left).value(c)
    before, after = side_limit(left.f, x, c, '-'), side_limit(right.f, x, c, '+')
    if before is None or after is None:
        raise UserError(f'El tramo de la {"izquierda" if before is None else "derecha"} no toma valores reales junto a x = {said(c)}.')
    kind, why = kind_of_point(c, before, after, value)
    owner = f'Se usa el tramo {"derecho" if side == "R" else "izquierdo"} (el que incluye x = {said(c)}).'
    steps = [
        step('Valor en el empalme', value_line(c, value), owner),
        step('Límites laterales', rows(limit_line(x, c, '-', before), limit_line(x, c, '+', after))),
        step(
            f'Continua {where}' if kind == 'continua' else f'Discontinuidad {kind} {where}',
            rf'\lim_{{x\to {shown(c)}}} f(x) = {value_line(c, value)}' if kind == 'continua' else rf'\text{{{kind}}}',
            'Se cumplen las tres condiciones de continuidad.' if kind == 'continua' else why,
        ),
    ]
    if value is not None:
        slopes = [side_limit((piece.f.subs(x, c + STEP) - value) / STEP, STEP, S.Zero, way) for piece, way in ((left, '-'), (right, '+'))]
        lines = [
            f"f'_{way}({shown(c)})" + (r'\ \text{no existe}' if slope in (None, nan) else f' {is_(slope)}')
            for way, slope in zip('-+', slopes)
        ]
        quotient = r"f'_{\pm}(a) = \lim_{h\to 0^{\pm}}\frac{f(a+h)-f(a)}{h}"
        steps.append(step('Derivadas laterales', rows(quotient, *lines), 'Cociente incremental con el tramo de cada lado.'))
    if kind == 'continua':
        verdict, label = _derivability(c, *slopes, where)
    else:
        verdict = step(f'No derivable {where}', r'\text{no es continua}', 'Si no es continua, tampoco es derivable.')
        label = 'salto'
    open_ends = [limit for limit in dict.fromkeys((before, after)) if limit.is_finite and (value is None or compare(limit, value))]
    marks = [] if value is None else [mark(c, value, 'closed', label)]
    return [*steps, verdict], marks + [mark(c, limit, 'open') for limit in open_ends]


def _derivability(c, left, right, where):
    """The verdict at a continuous join, and the label of its point."""
    at = shown(c)
    if {left, right} & {None, nan}:
        why = 'El cociente incremental oscila sin acercarse a ningún valor.'
        return step(f'No derivable {where}', r'\text{alguna derivada lateral no existe}', why), 'no derivable'
    if left.is_infinite or right.is_infinite:
        latex = r'\text{alguna derivada lateral es infinita}'
        return step(f'No derivable {where}', latex, 'Tangente vertical o cúspide.'), 'cúspide'
    if not compare(left, right):
        why = 'Las derivadas laterales coinciden: empalme «suave».'
        return step(f'Derivable {where}', f"f'({at}) {is_(left)}", why), 'derivable'
    why = 'Continua pero no derivable: dos rectas tangentes distintas.'
    return step(f'Punto anguloso (pico) {where}', rf"f'_-({at}) \ne f'_+({at})", why), 'pico'
