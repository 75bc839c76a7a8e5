"""Continuity and differentiability of a function given in pieces, join by join."""

import sympy as sp
from sympy import S

from tv_calc_lab_base import L, is_inf, num, only_var, ptext, safe_limit, var_of
from tv_core import UserError, parse, result, simplest, step, sym, to_text
from tv_values import exact_at

MISSING = r'\text{no existe}'
MARKS = {'smooth': 'derivable', 'corner': 'pico', 'cusp': 'cúspide', 'jump': 'salto'}


def op_piecewise(request):
    """`pieces`: n expressions; `breaks`: the n − 1 points between them; `sides`: "L" when a break belongs to its left piece."""
    texts, breaks = request.get('pieces') or [], request.get('breaks') or []
    if len(texts) < 2 or len(breaks) != len(texts) - 1:
        raise UserError('Escribe al menos dos tramos y un punto de empalme entre cada par.')
    pieces = [_read(text, 'un tramo') for text in texts]
    x = var_of(request, pieces[0] if pieces[0].free_symbols else pieces[-1])
    for piece in pieces:
        only_var(piece, x, 'Cada tramo')
    joins = [_constant(text) for text in breaks]
    if any(num(left) >= num(right) for left, right in zip(joins, joins[1:])):
        raise UserError('Los puntos de empalme deben ir en orden creciente.')
    sides = [*(request.get('sides') or []), *['L'] * len(joins)][: len(joins)]
    function = _function(pieces, joins, sides, x)

    sections, points = [], []
    for c, left, right, side in zip(joins, pieces, pieces[1:], sides):
        steps, marks = _join(c, left, right, side, x)
        sections.append({'title': f'Empalme {x} = {to_text(c)}', 'steps': steps})
        points += marks
    ends = [None, *(num(c) for c in joins), None]
    curves = [
        {'expr': ptext(piece.subs(x, sym('x'))), 'label': f'tramo {i}', 'role': 'f', 'domain': [ends[i - 1], ends[i]]}
        for i, piece in enumerate(pieces, 1)
    ]
    return result(
        function,
        latex=f'f({L(x)}) = {L(function)}',
        sections=sections,
        plot={'curves': curves, 'points': points},
        numeric=False,
    )


def _read(text, description):
    piece = parse(text)
    if not isinstance(piece, sp.Expr):
        raise UserError(f'No entiendo {description}: debe ser una expresión, como x^2 + 1.')
    return piece


def _constant(text):
    value = parse(text)
    if not isinstance(value, sp.Expr) or value.free_symbols or not value.is_real:
        raise UserError('El empalme debe ser un número.')
    return value


def _function(pieces, joins, sides, x):
    branches = []
    for i, piece in enumerate(pieces):
        conditions = []
        if i:
            conditions.append(x >= joins[i - 1] if sides[i - 1] == 'R' else x > joins[i - 1])
        if i < len(joins):
            conditions.append(x < joins[i] if sides[i] == 'R' else x <= joins[i])
        branches.append((piece, sp.And(*conditions)))
    return sp.Piecewise(*branches, evaluate=False)


def _join(c, left, right, side, x):
    """The steps of one join and its marks in the plot."""
    at, name = L(c), to_text(c)
    value = simplest(exact_at(right if side == 'R' else left, {x: c}))
    defined = value.is_finite is not False and not value.has(S.NaN, S.ComplexInfinity) and bool(value.is_real)
    before, after = safe_limit(left, x, c, '-'), safe_limit(right, x, c, '+')
    steps = [
        step(
            'Valor en el empalme',
            f'f({at}) = {L(value)}' if defined else rf'f({at})\ {MISSING}',
            f'Se usa el tramo {"derecho" if side == "R" else "izquierdo"} (el que incluye {x} = {name}).',
        ),
        step(
            'Límites laterales',
            rf'\lim_{{{L(x)}\to {at}^-}} f = {_shown(before)},\quad \lim_{{{L(x)}\to {at}^+}} f = {_shown(after)}',
        ),
    ]
    finite = before is not None and after is not None and not is_inf(before) and not is_inf(after)
    continuous = defined and finite and sp.simplify(before - value) == 0 and sp.simplify(after - value) == 0
    if continuous:
        steps.append(
            step(
                f'Continua en {x} = {name}',
                rf'\lim_{{{L(x)}\to {at}}} f({L(x)}) = f({at}) = {L(value)}',
                'Se cumplen las tres condiciones de continuidad.',
            )
        )
    else:
        equal = finite and sp.simplify(before - after) == 0
        kind = 'evitable' if equal else 'de salto' if finite else 'esencial (infinita)'
        steps.append(
            step(
                f'Discontinuidad {kind} en {x} = {name}',
                rf'\lim_{{{L(x)}\to {at}^-}} f \ne \lim_{{{L(x)}\to {at}^+}} f \;\text{{ o }} \ne f({at})',
                'Si no es continua, tampoco es derivable.',
            )
        )
    from_left = from_right = None
    if defined:
        from_left, from_right = _slope(left, value, x, c, '-'), _slope(right, value, x, c, '+')
        steps.append(
            step(
                'Derivadas laterales',
                rf"f'_-({at}) = \lim_{{h\to 0^-}}\frac{{f({at}+h)-f({at})}}{{h}} = {_shown(from_left)},\quad f'_+({at}) = {_shown(from_right)}",
                'Cociente incremental con el tramo de cada lado.',
            )
        )
    told, kind = _differentiable(continuous, from_left, from_right, x, at, name)
    steps.append(told)

    points = []
    if defined:
        points.append(
            {'x': num(c), 'y': num(value), 'label': MARKS[kind], 'kind': 'closed', 'latex': rf'({at},\ {L(value)})'}
        )
    for limit in (before, after):
        if limit is not None and not is_inf(limit) and not (defined and sp.simplify(limit - value) == 0):
            points.append({'x': num(c), 'y': num(limit), 'label': '', 'kind': 'open', 'latex': ''})
    return steps, points


def _slope(piece, value, x, c, side):
    h = sp.Dummy('h', real=True)
    return safe_limit((piece.subs(x, c + h) - value) / h, h, S.Zero, side)


def _differentiable(continuous, from_left, from_right, x, at, name):
    if not continuous:
        return step(f'No derivable en {x} = {name}', r'\text{no es continua}'), 'jump'
    if from_left is None or from_right is None or is_inf(from_left) or is_inf(from_right):
        return (
            step(
                f'No derivable en {x} = {name}',
                r'\text{alguna derivada lateral es infinita}',
                'Tangente vertical o cúspide.',
            ),
            'cusp',
        )
    if sp.simplify(from_left - from_right) == 0:
        return (
            step(
                f'Derivable en {x} = {name}',
                f"f'({at}) = {L(from_left)}",
                'Las derivadas laterales coinciden: empalme «suave».',
            ),
            'smooth',
        )
    return (
        step(
            f'Punto anguloso (pico) en {x} = {name}',
            rf"f'_-({at}) = {L(from_left)} \ne {L(from_right)} = f'_+({at})",
            'Continua pero no derivable: dos rectas tangentes distintas.',
        ),
        'corner',
    )


def _shown(value):
    return MISSING if value is None else L(value)
