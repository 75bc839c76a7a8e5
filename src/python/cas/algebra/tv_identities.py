"""Proofs of trigonometric identities: moves that a class knows, tried from both sides until they meet."""

from dataclasses import dataclass
from typing import Callable

import sympy as sp
from sympy import Add, Pow, S, cos, cosh, sin, sinh
from sympy.simplify.fu import TR1, TR2, TR5, TR6, TR8, TR9

import tv_patience
from tv_board import equal
from tv_core import UserError, parse, result, step, to_latex as L, typed_latex

MOST_FORMS = 60
SECONDS = 2


@dataclass(frozen=True)
class Move:
    title: str
    why: str
    gives: Callable[[sp.Expr], sp.Expr]


def op_identity(request):
    """The two sides led to one expression. `proved` is absent when no way was found, which says nothing of the identity."""
    sides = [parse(str(request.get(key) or '')) for key in ('lhs', 'rhs')]
    if not all(isinstance(side, sp.Expr) for side in sides):
        raise UserError('Escribe una expresión en cada miembro.')
    typed = [typed_latex(str(request[key])) for key in ('lhs', 'rhs')]
    moves = _moves(*sides)
    # What a class tries first, and then the formulas that it looks up.
    tried = (moves, moves + BETWEEN_SUMS_AND_PRODUCTS)
    found = (tv_patience.within(SECONDS, lambda known=known: _meeting(sides, known)) for known in tried)
    ways = next((way for way in found if way), None)
    if ways is None:
        return result(S.Zero, text=' ', latex=r'\text{—}', numeric=False, steps=[])
    return result(sides[1], latex=equal(*typed), numeric=False, steps=_told(typed, sides, ways), proved=True)


def _told(typed, sides, ways):
    """The way of the left side, that of the right one, and what both have come to."""
    steps = []
    for at, (written, side, way) in enumerate(zip(typed, sides, ways, strict=True)):
        known = _read_at_once(written, L(side))
        moves = [*([(*known, side)] if known else ()), *way]
        for number, (title, why, form) in enumerate(moves, 1):
            # Where the other side has not moved, it stands as it was typed.
            shown = typed[1 - at] if number == len(moves) and not _moved(typed, sides, ways, 1 - at) else L(form)
            steps.append(step(title, f'= {shown}' if number > 1 else equal(written, shown), why))
    if not steps:
        return [step('Los dos miembros son iguales', equal(*typed), 'Solo cambia el orden.')]
    if all(_moved(typed, sides, ways, at) for at in (0, 1)):
        end = L((ways[0] or ways[1])[-1][2] if any(ways) else sides[0])
        steps.append(step('Los dos miembros coinciden', equal(typed[0], end, typed[1])))
    return steps


def _moved(typed, sides, ways, at):
    return bool(ways[at] or _read_at_once(typed[at], L(sides[at])))


def _read_at_once(written, read):
    """The reader turns sen(−x) and sen(π/2 − x) into what they are: a move too."""
    if any(sign in written and sign not in read for sign in (r'\pi', '90', '100', '180', '200')):
        return 'Ángulos relacionados', 'En π/2 − x cada razón es la cofunción de x. Media vuelta solo cambia signos.'
    if r'\left(-' in written and r'\left(-' not in read:
        return 'Ángulo opuesto', 'sen(−x) = −sen x y tan(−x) = −tan x, pero cos(−x) = cos x.'
    return None


def _meeting(sides, moves):
    """For each side, its moves to a common form; None when they do not meet. The fewest moves win, then those of one side."""
    known = [{side: ()} for side in sides]
    fronts = [[side] for side in sides]
    while any(fronts):
        common = known[0].keys() & known[1].keys()
        if common:
            # A way on one side alone reads best.
            return min(
                ([side[form] for side in known] for form in common),
                key=lambda ways: (len(ways[0]) + len(ways[1]), all(ways), len(ways[1])),
            )
        # The longer side has more to be done.
        at = max((0, 1), key=lambda i: (bool(fronts[i]), -len(known[i])))
        found = []
        for form in fronts[at]:
            for move in moves:
                new = move.gives(form)
                if new in known[at] or new.has(S.NaN, S.ComplexInfinity) or len(known[at]) > MOST_FORMS:
                    continue
                known[at][new] = (*known[at][form], (move.title, move.why, new))
                found.append(new)
        fronts[at] = found
    return None


def _moves(*sides):
    angles = set().union(*({part.args[0] for part in side.atoms(sp.Function) if part.args} for side in sides))
    tripled = {angle for angle in angles if angle / 3 in angles}
    halved = {angle for angle in angles if angle / 2 in angles} | {2 * angle / 3 for angle in tripled}
    is_hyperbolic = any(side.has(sinh, cosh) for side in sides)
    fundamental = (
        'cosh² x − senh² x = 1, como se ve al escribirlas con exponenciales.'
        if is_hyperbolic
        else 'sen² x + cos² x = 1: es Pitágoras en el círculo de radio 1.'
    )
    return (
        Move('Identidad fundamental', fundamental, _pythagoras),
        Move('Pasar a senos y cosenos', 'tan = sen/cos, cot = cos/sen, sec = 1/cos, csc = 1/sen.', _ratios),
        Move('Ángulo doble', 'sen 2t = 2·sen t·cos t, cos 2t = 1 − 2·sen² t.', _halving(halved, lambda t: 1 - 2 * sin(t) ** 2)),
        Move('Ángulo doble', 'sen 2t = 2·sen t·cos t, cos 2t = 2·cos² t − 1.', _halving(halved, lambda t: 2 * cos(t) ** 2 - 1)),
        Move('Fórmulas de adición', 'Dan el seno y el coseno de una suma, y los de 2x, que es x + x.', _splitting(tripled) if tripled else sp.expand_trig),
        Move('Común denominador', None, _together),
        Move('Quitar paréntesis', None, sp.expand),
        Move('Factorizar y simplificar', None, sp.factor),
        Move('Usar sen² x = 1 − cos² x', 'Es la identidad fundamental, despejada.', _replacing(TR5)),
        Move('Usar cos² x = 1 − sen² x', 'Es la identidad fundamental, despejada.', _replacing(TR6)),
        Move('Multiplicar por el conjugado', 'Arriba y abajo: (1 + a)(1 − a) = 1 − a².', _conjugated),
    )


BETWEEN_SUMS_AND_PRODUCTS = (
    Move('Producto en suma', 'Sale de sumar o restar las fórmulas de adición.', TR8),
    Move('Suma en producto', 'Sale de sumar o restar las fórmulas de adición.', TR9),
)


def _ratios(form):
    form = TR2(TR1(form))
    return form.replace(sp.tanh, lambda u: sinh(u) / cosh(u))


def _together(form):
    return sp.together(form) if form.is_Add else form


def _replacing(rule):
    """The rule in a numerator and in a denominator that is a sum, multiplied out. Fractions are added before."""

    def replace(form):
        if form.is_Add and sp.fraction(sp.together(form))[1] != 1 and any(sp.fraction(term)[1].free_symbols for term in form.args):
            return form
        above, below = sp.fraction(form)
        return sp.expand(rule(above)) / (sp.expand(rule(below)) if below.is_Add else below)

    return replace


def _conjugated(form):
    above, below = sp.fraction(form)
    if not (below.is_Add and len(below.args) == 2 and below.free_symbols):
        return form
    first, second = below.args
    return above * (first - second) / sp.expand(below * (first - second))


def _pythagoras(form):
    return form.replace(lambda part: part.is_Add, _without_squares)


def _without_squares(total):
    """k·sen² u + k·cos² u becomes k, and k·cosh² u − k·sinh² u too."""
    terms = list(total.args)
    for term in total.args:
        for square in term.atoms(Pow):
            if square.exp != 2 or not isinstance(square.base, (cos, cosh)):
                continue
            u = square.base.args[0]
            partner = term / square * (sin(u) ** 2 if isinstance(square.base, cos) else -(sinh(u) ** 2))
            if term in terms and partner in terms:
                terms.remove(term)
                terms.remove(partner)
                terms.append(term / square)
    return Add(*terms)


def _halving(angles, cosine):
    def halve(form):
        for u in angles:
            form = form.replace(sin(u), 2 * sin(u / 2) * cos(u / 2)).replace(cos(u), cosine(u / 2))
        return form

    return halve


def _splitting(angles):
    """3u as 2u + u: the formula of sen 3u is nothing to know by heart."""

    def split(form):
        for u in angles:
            a, b = 2 * u / 3, u / 3
            form = form.replace(sin(u), sin(a) * cos(b) + cos(a) * sin(b)).replace(cos(u), cos(a) * cos(b) - sin(a) * sin(b))
        return form

    return split
